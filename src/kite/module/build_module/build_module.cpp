/*
 * Shows the window of one building, with its summary, the needs of its next step and buttons to
 * start, hurry, cancel or complete work. doLoad() moves the scene to the building and hides the
 * main screen's controls, and doUnLoad() takes both back. doRefresh() rebuilds the details from
 * the current record, so the buttons show the state of that moment, and upgrade() checks it again
 * on a press. While no builder is free, showQueue() adds a list of the running work.
 */
#include "engine/list.h"
#include "kite/event/build/build.h"
#include "kite/event/main/main.h"
#include "kite/event/role/role.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/corps/corps.h"
#include "kite/module/build_module/build_details.h"
#include "kite/module/build_module/building_views.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"
#include "look/widgets/pulse.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

constexpr double glideSeconds = 0.3;
constexpr float closeZoom = 1.5f;

// Finishing is not free yet in the very second in which the free time begins.
Offer offerOf(const Timer& timer) {
  // Strictly less: with 300 free seconds, 300 left still means help or gold, and 299 is free.
  if (timer.left.left() < timer.freeSeconds) return Offer::Free;
  return offerFor(timer, {Offer::Help, Offer::Gold});
}

NodeRef notice(const char* key) {
  auto style = look::bodyText(look::type::body, look::palette::brass3);
  style.align = TextAlign::Centre;
  return look::inset({.padding = 16, .across = Align::Fill}, {make<Label>(getLang(key), style)});
}

// One building: what its next level brings and takes, and the step itself. The scene behind it
// moves close to the building meanwhile.
class BuildModule final : public DialogModule {
  std::int32_t id() const {
    const auto& [buildId, index] = loadData<BuildMod>();
    // buildId goes before index, and the Command Center stands in for both: {0, 104} gives
    // building 104, {0, 0} the Command Center.
    return buildId != 0 ? buildId : index != 0 ? index : ControlCentre;
  }
  const BuildingRecord* building() const { return the<BuildManager>().getBuildDataById(id()); }

  void registerAll() override {
    // The bag and the player's attributes count as well, since the needs and the button's text
    // depend on what the player has.
    refreshOn<BuildUpgrateNotify, BuildAddQueueRsp, BagChangeNotify, PlayerAttrNotify,
              CorpsHelpNotify, EventName::BUILD_HELPED>();
    // An answer with result 1 closes the window, except while the guide is at its beginning.
    on<BuildUpgrateRes>(&View::refresh, ifAskedHere([this](auto& answer) {
      if (answer.result == 1 && !the<GuideManager>().isBeginning()) close();
    }));
  }
  NodeRef initUI() override {
    return column({.gap = 12, .padding = 18, .across = Align::Fill}, {_details, _queuePanel});
  }
  NodeRef frame(NodeRef content) override {
    // Moves the dialog to the end of the column, which leaves the part above it to the building
    // that doLoad() brings into view.
    return grow(column({.padding = {0, 0, 0, 12}, .along = Align::End},
                       {DialogModule::frame(std::move(content))}));
  }
  void outsideClick() override { close(); }

  void doLoad() override {
    // Comes before anything touches the scene, so that a building without a record leaves zoom and
    // main screen as they were.
    if (!building()) {
      the<BuildManager>().showNotOpenTip(id());
      return close();
    }
    auto& scenes = the<SceneManager>();
    scenes.stopScroll();
    // The coordinates below belong to the base, so any other scene is left first.
    if (scenes.getSceneId() != BASE_SCENE) the<WorldManager>().changeScene(BASE_SCENE);
    const auto& [x, y] = BuildManager::getBuildingCfgById(id())->coordinate;
    _place = {float(x), float(y)};
    // Only the first zoom is kept: when the window reopens for another building, the scale is
    // already the close one and would replace the player's own.
    if (!_formerZoom) _formerZoom = scenes.getScale();
    // The building stands in the upper quarter of the screen, clear of the window.
    const Point focus =
        _place -
        Point{0, the<LayerManager>().getLayer(FRAME_LAYER)->size().height / 4 / closeZoom + 50};
    // The height is divided by the zoom to get from the screen to the scene. With a layer 1,200
    // high, the focus lies 1,200 / 4 / 1.5 + 50 = 250 below the building.
    dispatchEvent(EventName::SCENE_FOCUS_AND_SCALE_TO{focus, glideSeconds, closeZoom});
    dispatchEvent(EventName::MAIN_SHOW_OR_HIDE_ALL{false});
    DialogModule::doLoad();
  }
  void doUnLoad(Reopen reopen) override {
    DialogModule::doUnLoad(reopen);
    // When the window is to reopen, zoom and hidden controls stay for the next showing. Without a
    // stored zoom, doLoad() had not changed them.
    if (reopen == Reopen::Yes || !_formerZoom) return;
    // In another scene there is no view of the base to move back, but the main screen still has to
    // return.
    if (the<SceneManager>().getSceneId() == BASE_SCENE)
      dispatchEvent(EventName::SCENE_FOCUS_AND_SCALE_TO{_place, glideSeconds, *_formerZoom});
    // Emptied so that the next opening stores the zoom of its own time.
    _formerZoom.reset();
    dispatchEvent(EventName::MAIN_SHOW_OR_HIDE_ALL{true});
  }

  void doRefresh() override {
    const auto* shown = building();
    if (!shown) return close();
    const auto next = the<BuildManager>().getNextStep(*shown);
    setTitle(the<BuildManager>().getBuildName(id()));
    _details->removeChildren();
    _details->add(buildingSummary(*shown, next));
    // Asked before the next step, so that a finished breakthrough shows its button instead of a
    // price.
    if (the<BuildManager>().getBuildState(*shown) == BuildState::BreakThroughWaits) {
      _details->add(notice("build_tupo_waits"));
      _details->add(row({completeButton()}));
    } else if (next) {
      _details->add(upgradeCostPanel(*next));
      // Work that is running takes the place of the button that would start the step.
      _details->add(shown->leftTime.left() > 0 ? work(timerOf(*shown))
                                               : row({upgradeButton(*shown, *next)}));
    } else {
      // Without a next step, the building is an empty lot, awaits a breakthrough that is still
      // locked, or is at its highest level.
      _details->add(notice(shown->type == EmptyLot      ? "build_lot_hint"
                           : awaitsBreakThrough(*shown) ? "build_tupo_locked"
                                                        : "common_full"));
    }
    showQueue();
  }

  static NodeRef work(const Timer& timer) {
    constexpr float height = 70;
    auto stop = look::button(getLang("common_cancel"),
                             [timer] { cancel(timer, "BuildModule:onCancelClick"); },
                             {.kind = ButtonKind::Red, .height = height});
    // The offer is worked out again at the press, as the time has run on since the caption was
    // set.
    auto speed =
        look::button("", [timer] { hurry(timer, offerOf(timer), "BuildModule:onSpeedClick"); },
                     {.height = height});
    // The offer can turn free just by time passing, without a notify. The reference is to the
    // button itself, not to the local handle, which is gone once work() returns.
    const auto tick = [timer, &speed = *speed] {
      const Offer offer = offerOf(timer);
      speed.setText(getLang(offer == Offer::Free   ? "build_free_speed"
                            : offer == Offer::Help ? "common_help"
                                                   : "armory_speed_up"));
      speed.setKind(offer == Offer::Free ? ButtonKind::Green : ButtonKind::Blue);
      // Only gold has a price; the other offers clear it.
      speed.setDetail(offer == Offer::Gold ? grouped(finishPrice(timer)) : "", "gold-bar");
    };
    return column({.gap = 12, .across = Align::Fill},
                  {timerBar(timer, tick, " " + getLang("build_upgrading"), 30),
                   row({.gap = 12}, {grow(stop), grow(speed, 1.6f)})});
  }

  NodeRef completeButton() const {
    return look::button(getLang("build_tupo_ready"),
                        [id = id()] { the<BuildManager>().reqBuildTupoReq(id); },
                        {.height = look::measure::hugeButton, .width = 460});
  }
  NodeRef upgradeButton(const BuildingRecord& building, const BuildStep& step) {
    const auto missing = the<BuildManager>().canBuild(step);
    const bool breaksThrough = awaitsBreakThrough(building);
    const bool leadsToCentre = lacksControlCentre(missing);
    const bool lacksLevel =
        std::ranges::any_of(missing, [](const Need& need) { return need.kind == NeedKind::Level; });
    // With nothing missing there is nothing to buy, whatever goldFor() says of an empty list.
    const bool buys = !missing.empty() && goldFor(missing);
    // The first match wins, in the order in which upgrade() decides: the Command Center's level,
    // then gold, then the step itself. Change both together, or the text promises something else
    // than the press does.
    const auto* text = leadsToCentre      ? "build_control_center"
                       : buys             ? "build_money_build"
                       : breaksThrough    ? "commanderList_1092"
                       : building.lv == 0 ? "build_build"
                                          : "common_upgrade_text";
    auto button = look::button(getLang(text), [this] { upgrade(); },
                               {.height = look::measure::hugeButton, .width = 460});
    button->setDetail(formatTime(double(BuildManager::getUpgradeTime(step))), "stopwatch");
    // Gray marks a missing level, but not when the press leads on to the Command Center.
    button->setGrayLook(!leadsToCentre && lacksLevel);
    if (missing.empty() && breaksThrough) look::pulse(*button);
    return button;
  }

  // Everything is looked at again: the button may be older than the player's resources.
  void upgrade() {
    auto& base = the<BuildManager>();
    const auto step = base.getNextStep(*building());
    if (!step) return;
    const auto missing = base.canBuild(*step);
    if (missing.empty()) {
      base.reqBuildUpgrade(id(), building()->type);
    } else if (lacksControlCentre(missing)) {
      open(BuildMod{ControlCentre}, Reopen::Yes);
    } else if (goldFor(missing)) {
      base.askUpgradeForGold(*building(), "BuildModule:onUpgradeClick");
    } else {
      // Resources stand last and gold would buy them: the first other thing is in the way.
      const Need first =
          *std::ranges::find_if(missing, [](auto& need) { return !goldFor({need}); });
      if (first.kind == NeedKind::Level || first.kind == NeedKind::Skill)
        return the<TipsWordManager>().showWord(BuildManager::textOf(first));
      // The count of a missing need is what is still lacking, so the owned amount is added to get
      // the whole: 30 owned and 20 lacking make 50.
      doNotEnoughItem(ItemCount{first.id, ownedAmount(first.kind, first.id) + first.count});
    }
  }

  // While nobody is free to build: what could be hurried, the shortest first.
  void showQueue() {
    // At the most 2.3 rows show: five running works get a height of 2.3 steps, a single one gets
    // 1.
    constexpr float step = look::measure::row + look::measure::gap, mostRows = 2;
    auto running = the<BuildManager>().getBuildDatas();
    // A sent value of 0 stands for a building without running work.
    std::erase_if(running, [](auto& each) { return each.leftTime.sent == 0; });
    std::ranges::stable_sort(running, {}, [](auto& each) { return each.leftTime.left(); });
    _queuePanel->setVisible(the<BuildManager>().getFreeListNum() == 0);
    // Nothing is listed while the panel is hidden.
    if (!_queuePanel->visible()) running.clear();
    _queueHead->removeChildren();
    // Both numbers are the same, as the panel shows only when all builders are busy, such as 2 of
    // 2.
    _queueHead->add(look::sectionHead(getLang("build_2", role().jianZaoDL, role().jianZaoDL)));
    // The edge of a further row tells that the list scrolls.
    _queue->setSize({0, step * std::min(float(running.size()), mostRows + 0.3f)});
    _queue->show(std::move(running));
  }

  // These boxes outlive each refresh; only what they hold is replaced.
  const BoxRef _details = column({.gap = 12, .across = Align::Fill}, {});
  const BoxRef _queueHead = column({.across = Align::Fill}, {});
  const Ref<List<BuildingRecord>> _queue =
      make<List<BuildingRecord>>(ListStyle{.gap = look::measure::gap}, buildQueueCell);
  const BoxRef _queuePanel = column({.gap = 8, .across = Align::Fill}, {_queueHead, _queue});
  // Where the building stands in the scene, without the shift of the focus; doUnLoad() centres on
  // it.
  Point _place;
  // The zoom from before the window opened. A value means that the scene was moved and the
  // controls hidden, which doUnLoad() has to take back.
  std::optional<float> _formerZoom;
};
const ModuleRow<BuildModule, BuildMod> table{
    {.number = 80, .keepsWhenReopened = true, .closeWhenOpen = {"TaskMod"}}};

}  // namespace
}  // namespace kite
