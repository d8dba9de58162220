/*
 * Lists what to build next under a header for automatic building. Each row picks its text and
 * button from the state of one building, while the header works from the status and the time left.
 * Both read the build manager when they are drawn, and the window refreshes on the messages named
 * in its setup. Presses send a request through the manager, jump to the building or open another
 * window.
 */
#include "kite/event/build/build.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/build_module/building_views.h"
#include "kite/module/data_window.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/common.h"
#include "kite/rule/role/role.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

constexpr float buttonWidth = 132;

// The cases are tried in order: a timer that runs, a lot or breakthrough that needs a visit, a
// possible next step, and last a building without one.
NodeRef buildingRow(const BuildingRecord& building) {
  if (building.leftTime.sent > 0) return buildQueueCell(building);
  const auto& base = the<BuildManager>();
  InfoRow info{.left = buildingIcon(building), .title = buildingTitle(building)};
  // The lambda fills info by reference, so it has to be called before info is moved into the row.
  const auto offer = [&](const char* text, ButtonKind kind, std::function<void()> press) {
    info.right =
        look::button(getLang(text), std::move(press), {.kind = kind, .width = buttonWidth});
  };
  const auto id = building.id;
  const auto step = base.getNextStep(building);
  // A breakthrough marked Running gets here without a timer, since timed buildings have already
  // left with the queue row.
  if (building.type == EmptyLot || building.isTuPo == Running) {
    info.text = getLang(building.type == EmptyLot ? "build_lot_text" : "build_tupo_waits");
    offer("kit_go", ButtonKind::Blue, [id] { the<BuildManager>().jumpToBuilding(id); });
  } else if (step) {
    const auto missing = base.canBuild(*step);
    // With nothing missing the row tells the building time; otherwise it names just the first
    // unmet need. Both buttons open the same window, so the need can be looked up there.
    info.text = missing.empty() ? getLang("build_ready",
                                          formatTime(double(BuildManager::getUpgradeTime(*step))))
                                : colored(BuildManager::textOf(missing.front()), COLOR_6);
    const auto* raise = building.lv > 0 ? "common_upgrade_text" : "build_build";
    offer(missing.empty() ? raise : "build_detail",
          missing.empty() ? ButtonKind::Yellow : ButtonKind::Blue, [id] { open(BuildMod{id}); });
  } else {
    info.text = getLang(awaitsBreakThrough(building) ? "build_tupo_locked" : "common_full");
  }
  return infoRow(std::move(info));
}

void buyAutoBuild() {
  // The config holds seconds and the question shows hours: 7200 would read as 2.
  ask({.name = "QuickBuildModule:buyAuto",
       .text = getLang("build_auto_buy", commonCfg("auto_build_time") / 3600,
                       commonCfg("auto_build_cost")),
       .yes = [] { the<BuildManager>().reqBuyAutoBuild(); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, commonCfg("auto_build_cost")}});
}

// Why automatic building would do nothing within so many seconds; empty: it would.
std::string whyIdle(double seconds) {
  // This is checked first, so with nothing to upgrade that is the reason given even if the
  // builders are busy too.
  const auto& buildings = the<BuildManager>().getBuildDatas();
  if (std::ranges::none_of(buildings, [](auto& one) { return isUpgradable(one, ownedAmount); }))
    return "error_21406";
  return isBuilderFree(buildings, role().jianZaoDL, seconds) ? "" : "error_21407";
}

NodeRef autoBuildRow() {
  const auto& [time, status] = the<BuildManager>().getAutoBuildInfo();
  // A status of standing still counts as on but not as running, so it can be stopped although no
  // time passes.
  const bool on = status != AutoBuildOff, runs = status == AutoBuildOn;
  // A running time is counted down from what was sent; otherwise the sent value holds as it is.
  const double seconds = runs ? time.left() : double(time.sent);
  // The time is judged as it would be after the purchase: with 600 seconds left and 3600 to buy, a
  // builder must come free within 4200.
  const auto whyNoMore = [=] { return whyIdle(seconds + double(commonCfg("auto_build_time"))); };
  // Stopping is not refused; the check applies to a start.
  const auto whyNoStart = [=] { return on ? "" : whyIdle(seconds); };
  InfoRow info{
      .left = look::item(on ? 2 : 1, "crane"), .title = getLang("build_auto"), .isNew = on};
  NodeRef toggle;
  // Without any time there is nothing to start or stop, so the toggle stays empty and just the
  // purchase is offered.
  if (time.sent <= 0) {
    const auto why = whyNoMore();
    info.text = getLang(why.empty() ? "build_auto_text" : why);
  } else {
    // One reason is shown at most. While it is off, it tells why a start would do nothing; while
    // it is on, a free list number above 0 goes before standing still.
    const auto why = !on                                        ? whyIdle(seconds)
                     : the<BuildManager>().getFreeListNum() > 0 ? "build_auto_short"
                     : status == AutoBuildStands                ? "build_auto_waits"
                                                                : "";
    if (!why.empty()) info.text = getLang(why);
    const auto left = [](double seconds) {
      return getLang("build_auto_left", formatTime(seconds));
    };
    // A time that stands still gets a plain label, so it doesn't seem to run out.
    info.under =
        runs ? countdownLabel(time, left) : make<Label>(left(double(time.sent)), look::quietText());
    toggle =
        pressUnless(whyNoStart,
                    look::button(getLang(on ? "build_auto_stop" : "build_auto_start"), {},
                                 {.kind = on ? ButtonKind::Blue : ButtonKind::Yellow, .width = 96}),
                    [] { the<BuildManager>().reqBuildSetAuto(); });
  }
  // The button's own press is empty; the purchase is attached below, behind the check.
  auto buy = look::button(getLang("build_auto_more"), {},
                          {.kind = ButtonKind::Blue, .width = buttonWidth});
  setPrice(*buy, {GameDef::ITEM_GOLD, commonCfg("auto_build_cost")});
  auto more = pressUnless(whyNoMore, buy, buyAutoBuild);
  info.right = column({.gap = 4}, {row({.gap = 8}, {toggle, more}), balance({GameDef::ITEM_GOLD})});
  return column({.padding = {14, 12, 14, 6}, .across = Align::Fill}, {infoRow(std::move(info))});
}

// The time of automatic building can stand still while the server sleeps, so it is asked for again.
Tab tab(std::string label, QuickList list) {
  return {.label = std::move(label),
          .page = listPage([=] { return the<BuildManager>().getQuickBuildInfo(list); }, buildingRow,
                           "build_nothing"),
          .chosen = [] { the<BuildManager>().reqGetBuildAutoInfo(); }};
}

// What to build next, the most urgent first.
const auto quickBuild = dataWindow<QuickBuildMod>(
    {.title = "build_quick_title",
     .header = autoBuildRow,
     .tabs = {tab("build_tab_all", QuickList::All), tab("build_tab_base", QuickList::Base),
              tab("build_tab_resources", QuickList::Resources)},
     .refreshOn = messages<BuildUpgrateRes, BuildUpgrateNotify, BagChangeNotify, PlayerAttrNotify,
                           BuildAutoInfoRsp, BuildAutoSetRsp, BuildAutoBuyRsp>()},
    {.number = 30});

const MainEntry<QuickBuildMod> entry{
    {.name = "build_entry", .icon = "crane", .place = MainPlace::Side, .order = 50, .badge = [] {
       // The comparison becomes 1 or 0. It rests on the order of BuildState, so a value added
       // after Running would light the badge too.
       return int(the<BuildManager>().getBuildState() > BuildState::Running);
     }}};

}  // namespace
}  // namespace kite
