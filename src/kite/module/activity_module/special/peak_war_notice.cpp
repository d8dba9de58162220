/*
 * Builds the info tab of the peak war activity: a picture, the servers that take part, a box with
 * the opening time and three buttons, and the rules. Loading the page requests the server table,
 * and its response brings a redraw that reads the table from TopWarManager. The opening time is
 * the icon's param, compared with the server's clock both when drawing and when the enter button
 * is pressed.
 */
#include "kite/event/war/peak_war.h"
#include "kite/event/war/rules.h"
#include "kite/kit/parts/rows.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/war/top_war_manager.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/special/ids.h"

// Announces the peak war: who takes part, when the battles open, and the ways to it.
namespace kite::activity {
namespace {

using namespace engine;
using GameDef::YYHD_ACT_12142_ID;

bool isBattleOpen(double opens) {
  return the<ActivityManager>().isRunning(YYHD_ACT_12142_ID) && getServerTime() >= opens;
}

void enter(double opens) {
  // The time is checked again at the press, since the grey look of the button dates from the last
  // draw.
  if (!isBattleOpen(opens)) return showTip("topWar_67");
  open(TopWarCoreMod{});
  for (auto name : {"ActivityAllMod", "CoreOperationsMod"}) the<ModuleManager>().close(name);
}

NodeRef opening(double opens) {
  if (getServerTime() >= opens)
    return make<Label>(getLang("common_10113"), look::bodyText(22, COLOR_2));
  // At the end of the countdown the activity's info is requested anew. The label does not change
  // by itself: text or countdown is chosen only when this node is built.
  auto left = countdownTo(
      opens, [](double seconds) { return getLang("topWar_66", formatTime(seconds)); },
      [] { the<ActivityManager>().reqActInfoReq(YYHD_ACT_12142_ID); });
  left->setStyle(look::bodyText(22));
  return left;
}

NodeRef war(const Context& context) {
  Nodes servers;
  // A null table leaves the list empty, and the heading then stands alone.
  if (const auto& table = the<TopWarManager>().getWarServerStateInfo())
    for (const auto& name : table->serverName)
      servers.push_back(look::listRow({grow(make<Label>(name, look::bodyText(20)))},
                                      look::picture::RowKind::Normal, 52));
  const auto opens = double(context.state.icon.param);
  auto enterButton = wideButton("teamBattle_1015", [opens] { enter(opens); });
  enterButton->setName("enterPeakWar");
  enterButton->setGrayLook(!isBattleOpen(opens));
  const auto side = [](const char* label, std::function<void()> pressed) {
    return look::button(getLang(label), std::move(pressed),
                        {.kind = look::ButtonKind::Blue, .width = 150});
  };
  return below(
      {look::sectionHead(getLang("conquest_5")), inColumns(std::move(servers), 4),
       framed({row({opening(opens)}),
               row({.gap = 14}, {side("topWar_2", [] { open(TopWarRuleMod{}); }), enterButton,
                                 side("activity_1098", [] { open(TopWarRewardsMod{}); })})})});
}

class PeakWarNotice final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

  void load() override {
    the<TopWarManager>().reqPeakWarServerTableReq();
    ActivityPage::load();
  }

 private:
  void registerAll() override { refreshOn<PeakWarServerTableRsp>(); }
  NodeRef initUI() override { return grow(make<Scroll>(_room)); }

  void doRefresh() override {
    _room->removeChildren();
    _room->add(heroOn("crimson", "mountains", {context().width - 28, grownHeight(250)}));
    _room->add(war(context()));
    _room->add(rulesText(context()));
  }

  // initUI puts this box into the scroll once; doRefresh replaces only its children, so the scroll
  // itself stays.
  const BoxRef _room =
      column({.gap = 10, .padding = {14, 10}, .along = Align::Start, .across = Align::Fill}, {});
};

const ViewRow view(YYHD_ACT_12142_ID, {.pages = {{"activity_tab_info", pageOf<PeakWarNotice>}}});

}  // namespace
}  // namespace kite::activity
