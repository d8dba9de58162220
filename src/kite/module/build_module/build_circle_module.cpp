/*
 * Shows a ring of action buttons around a tapped building and carries out the one that is pressed.
 * getBtnIds() picks the buttons, shownAs() swaps some for what they mean at the moment, and
 * addButton() gives them icon, caption and colour. A press goes to onBtnClick(), which looks the
 * building up afresh. The ring is built anew only when the resulting ids differ from those in
 * _shown.
 */
#include "kite/event/build/build.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/arena/fair_play_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/build/building_news.h"
#include "kite/manager/build/timed_work.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/ship/battle_ship_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/module/ring_module.h"

namespace kite {
namespace {

using namespace engine;

// Buttons with a meaning of their own; JianZhuOperateCfg says how they look.
enum Operate : std::int32_t {
  FirstMine = 1,
  LastMine = 5,
  Upgrade = 6,
  Dismantle = 7,
  Research = 11,
  Officers = 13,
  Info = 30,
  SpeedUp = 31,
  Free = 36,
  BreakThroughButton = 50,
  ResearchBreakThrough = 51,
};

// askUpgradeForGold() gets this key and staysOpen() looks for it, so both must use the same text.
constexpr auto upgradeAlert = "BuildCircleModule:onUpgradeHandler";
constexpr float raised = 24;  // the middle of a building, above that of its ground

// Maps the mine buttons 1 to 5 to consecutive building types: button 3 gives IronMine + 2. The
// types must keep the order of the buttons.
std::int32_t mineOf(std::int32_t operate) { return operate - FirstMine + IronMine; }

int soundOf(std::int32_t type) {
  constexpr int usual = 20001;
  static const std::map<std::int32_t, int> sounds = {{ControlCentreType, 3008},
                                                     {IronMine, 3050},
                                                     {CopperMine, 3028},
                                                     {OilWell, 3064},
                                                     {SiliconMine, 3032}};
  return sounds.contains(type) ? sounds.at(type) : usual;
}

look::ButtonKind kindOf(std::int32_t operate) {
  using enum look::ButtonKind;
  if (operate == Upgrade || operate == BreakThroughButton || operate == SpeedUp) return Yellow;
  return operate == Free ? Green : operate == Dismantle ? Red : Blue;
}

// The ring of actions around a building that was tapped.
class BuildCircleModule final : public RingModule {
  std::int32_t id() const { return loadData<BuildCircleMod>().id; }
  const BuildingRecord* building() const { return the<BuildManager>().getBuildDataById(id()); }

  // The gold question of onUpgradeHandler() reports back to this ring, so the ring has to outlast
  // it.
  bool staysOpen() const override { return isGuided() || the<Popups>().isOpen(upgradeAlert); }
  // The scene hears of every change, also of the moment from which on work ends for nothing.
  void registerAll() override { refreshOn<EventName::SCENE_BUILDINGS_CHANGE>(); }

  void doLoad() override {
    // The code below uses building() without a check, so a missing record has to end here.
    if (!building() || the<SceneManager>().getSceneId() != BASE_SCENE) return close();
    // Forgets the buttons of an earlier showing, so that the next refresh finds a difference and
    // fills the ring.
    _shown.clear();
    UIModule::doLoad();
    the<AudioManager>().playAudio(soundOf(building()->type));
    dispatchEvent(EventName::OPEN_BUILD_CIRCLE{true, id()});
  }
  void doUnLoad(Reopen reopen) override {
    dispatchEvent(EventName::OPEN_BUILD_CIRCLE{false, id()});
    UIModule::doUnLoad(reopen);
  }
  Point centre() const override {
    const auto& [x, y] = BuildManager::getBuildingCfgById(id())->coordinate;
    return {float(x), float(y) + raised};
  }
  // The guide's steps 13 to 15 build on the first three lots.
  bool isGuided() const {
    constexpr std::int32_t firstStep = 13, lastStep = 15, firstLot = 208;
    const auto step = the<GuideManager>().getCurGuideId();
    // Step 13 goes with lot 208, step 14 with 209 and step 15 with 210.
    return step >= firstStep && step <= lastStep && id() == firstLot + step - firstStep;
  }

  // Buttons that stay as they are keep the finger that is on them.
  void doRefresh() override {
    if (!building()) return close();
    auto wanted = getBtnIds();
    // Translated before the comparison: when Upgrade turns into SpeedUp, the configured ids are
    // the same but the ring must change.
    for (auto& button : wanted) button.id = shownAs(button.id);
    const auto idOf = &JianZhuCfg::Operate::id;
    // Only the ids are compared, not the angles.
    if (std::ranges::equal(wanted, _shown, {}, idOf, idOf)) return;
    _shown = std::move(wanted);
    clearRing();
    for (const auto& [operate, angle] : _shown) addButton(operate, angle);
  }

  std::vector<JianZhuCfg::Operate> getBtnIds() const {
    // Mines get this fixed set, whatever their configuration lists.
    if (isMine(building()->type)) return {{Upgrade, 0}, {Dismantle, 90}, {Info, 180}};
    auto buttons = BuildManager::getBuildingCfgById(id())->operate;
    const auto leadsInside = [](auto& button) {
      return button.id > LastMine && button.id != Upgrade && button.id != Info;
    };
    // At level 0 only the mine buttons, Upgrade and Info remain, as the others lead to work that
    // the building can't do yet.
    if (building()->lv == 0) std::erase_if(buttons, leadsInside);
    return buttons;
  }
  // What a button means at the moment.
  std::int32_t shownAs(std::int32_t operate) const {
    if (operate == Research && the<CommanderTuPoManager>().getTaskStateByType(Chain::Research))
      return ResearchBreakThrough;
    if (operate != Upgrade) return operate;
    const Timer timer = timerOf(*building());
    // While work runs, Upgrade gives way to Free if offerFor() grants that, and otherwise to
    // SpeedUp.
    if (timer.left.left() > 0)
      return offerFor(timer, {Offer::Free}) == Offer::Free ? Free : SpeedUp;
    // Both must hold: a building that awaits its breakthrough but has no next step keeps the
    // Upgrade button.
    const bool breaksThrough =
        awaitsBreakThrough(*building()) && the<BuildManager>().getNextStep(*building());
    return breaksThrough ? BreakThroughButton : Upgrade;
  }

  void addButton(std::int32_t operate, double angle) {
    const auto* row = BuildManager::getBuildingOperateCfg(operate);
    // An id without a configuration row gets no button, though it stays in _shown.
    if (!row) return;
    RingButton button{operate, row->pic, getLang(row->btnnum), kindOf(operate), angle};
    if (operate == Upgrade && building()->lv == 0) button.caption = getLang("build_build");
    // No next step means the highest level only if no breakthrough is awaited; a building whose
    // breakthrough has no step yet keeps the usual look.
    if (operate == Upgrade && !awaitsBreakThrough(*building()) &&
        !the<BuildManager>().getNextStep(*building())) {
      button.icon = "check-mark";
      button.caption = getLang("build_highest");
      button.kind = look::ButtonKind::Blue;  // it only shows the building
    }
    button.waits = waitsBehind(operate);
    if (operate <= LastMine) {
      const int owned = the<BuildManager>().getMineBuildingCount(mineOf(operate));
      button.detail = getLang("world_has_build", owned);
    }
    addToRing(button, [this, operate] { onBtnClick(operate); });
  }

  void onBtnClick(std::int32_t operate) {
    // A case that breaks closes the ring below. One that returns skips this: the ring stays, as
    // after the tip for a busy building, or the called method decides.
    switch (operate) {
      case Upgrade:
      case BreakThroughButton:
        return onUpgradeHandler();
      case Free:
        return the<BuildManager>().reqSpeedUpUpgrade(id());
      case SpeedUp:
        onSpeedHandler();
        break;
      case Dismantle:
        if (isBusy(*building())) return showTip("build_dismantle_busy");
        // Takes a copy of the id, so that the call needs nothing of this ring, which closes right
        // after.
        behindLock([id = id()] { open(DismantleMod{id}); });
        break;
      case Officers:
        onOfficers();
        break;
      case ResearchBreakThrough:
        dispatchEvent(EventName::COMMANDER_TUPO_GUIDE_5{});
        openModByOperateId(operate);
        break;
      default:
        // Ids up to LastMine build that mine on this lot; the rest follow their configured openId.
        operate <= LastMine ? buildMine(mineOf(operate)) : openModByOperateId(operate);
    }
    close();
  }

  // Small and short steps begin at once; the window shows all others first.
  void onUpgradeHandler() {
    constexpr std::int32_t lastSmall = 6;
    auto& base = the<BuildManager>();
    // A copy, so that all checks below see the same state of the building.
    const BuildingRecord record = *building();
    if (record.isTuPo == Running) {  // its time is over, and it may keep the last builder busy
      base.reqBuildTupoReq(id());
      return close();
    }
    const auto step = base.getNextStep(record);
    // With no free builder or no next step nothing can start from here, so the window takes over.
    if (base.getFreeListNum() == 0 || !step) return openWindow();
    if (awaitsBreakThrough(record)) dispatchEvent(EventName::COMMANDER_TUPO_GUIDE_3{});
    const auto missing = base.canBuild(*step);
    // Short means that the whole step fits into the free time: with 300 free seconds, a step of
    // 250 is short and one of 400 is not.
    const bool isShort = BuildManager::getUpgradeTime(*step) <= base.getFreeTime(record);
    // A building at level 6 is still small, one at level 7 is not, and a Harbour never is.
    const bool isSmall = record.lv <= lastSmall && record.type != Harbour;
    // For this one step the ring closes even though the step may be short.
    const bool isFirst = record.id == ControlCentre && record.lv == 1;
    // After a short step it stays open to offer the free finish.
    const auto requested = [=, this](bool isSent) {
      if (!isSent || !isShort || isFirst) close();
    };
    // A complete step starts if it is short or small. With something missing, only small steps get
    // the tip or the gold question; a short step of a higher level goes to the window.
    if (missing.empty() && (isShort || isSmall)) {
      requested(base.reqBuildUpgrade(id(), record.type));
    } else if (isSmall && lacksControlCentre(missing)) {
      showTip("build_control_center");
    } else if (isSmall && goldFor(missing)) {
      base.askUpgradeForGold(record, upgradeAlert, guard(requested));
    } else {
      openWindow();
    }
  }
  void openWindow() {
    // The id comes from this module's load data, so it is read before close().
    const BuildMod window{id()};
    close();
    open(window);
  }

  void onSpeedHandler() {
    const Timer timer = timerOf(*building());
    // The work may have ended since the button was drawn; the building's window opens instead.
    if (timer.left.left() <= 0) return open(BuildMod{id()});
    // Wider than the choice in shownAs(): the press leads to items, a free finish, help or gold,
    // whichever offerFor() picks.
    hurry(timer, offerFor(timer, {Offer::Items, Offer::Free, Offer::Help, Offer::Gold}),
          "BuildCircleModule:onSpeedHandler");
  }

  void buildMine(std::int32_t type) {
    if (!the<BuildManager>().canBuildMineByType(type)) return showTip("build_follow_task");
    the<BuildManager>().reqBuildUpgrade(id(), type);
  }

  void onOfficers() {
    constexpr std::int32_t breakThroughTab = 2;
    EventName::OFFICER_TUPO_CHECK ready;
    // The event is also a question: whoever handles it may fill in an id, and 0 after the dispatch
    // means that no officer is ready.
    dispatchEvent(ready);
    if (ready.id == 0) return openModByOperateId(Officers);
    open(NewCommanderDetailMod{.id = ready.id, .index = breakThroughTab});
  }

  void openModByOperateId(std::int32_t operate) {
    constexpr int warships = 209, fairPlay = 199;
    // The row is there, as addButton() draws no button without one. An openId of "209|1" gives
    // module 209 and index 1; with any other number of parts the module is 0.
    const auto parts = getStringSplit(BuildManager::getBuildingOperateCfg(operate)->openId, "|");
    const int module = parts.size() == 2 ? std::atoi(parts[0].c_str()) : 0;
    if (the<ModuleManager>().nameOf(module).empty()) return showTip("common_not_open2");
    if (module == warships && !the<BattleShipManager>().isOpen()) return;
    if (module == fairPlay && !the<FairPlayManager>().isOpen()) return;
    go({.building = operate == Info ? 0 : building()->type,  // what is not built does no work
        .module = module,
        .loadData = {{"index", std::atoi(parts[1].c_str())}, {"id", id()}, {"buildId", id()}}});
  }

  // The buttons now in the ring, with their ids as shownAs() gave them.
  std::vector<JianZhuCfg::Operate> _shown;
};
const ModuleRow<BuildCircleModule, BuildCircleMod> table;

}  // namespace
}  // namespace kite
