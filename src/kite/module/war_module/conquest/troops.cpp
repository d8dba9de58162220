// The three troops that the player sets for the cross-server tournaments.
#include "kite/event/war/conquest.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/manager/war/conquest_manager.h"
#include "kite/module/arena_module/arena_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/banner_view.h"
#include "kite/rule/corps/war.h"
#include "look/widgets/tabs.h"

namespace kite {
namespace {

using namespace engine;

ConquestManager& conquest() { return the<ConquestManager>(); }
// The troop as the manager holds it, for the tab chosen now. What the player is still placing is
// in the editor instead, so the two can differ until a save is answered.
const CorpsWarTroop& currentTroop() {
  return conquest().getArmyInfoByIndex(conquest().getCurIndex());
}

class ConquestTroopView final : public BannerView {
 public:
  explicit ConquestTroopView(ArmySettingPage& editor) : BannerView(editor) {}

 private:
  // Troops are numbered from 1 here, in the tab indexes and in the requests. The labels follow:
  // troop 2 takes the text "conquest_52".
  static constexpr int troops = 3;

  void registerAll() override {
    on<ConquestArmyInfoRsp>([this] { _editor.follow(); });
    on<ConquestArmyModifyRsp>([this] { _editor.reload(); });
  }

  NodeRef initTop() override {
    std::vector<std::string> names;
    for (int index = 1; index <= troops; ++index)
      names.push_back(getLang("conquest_5" + std::to_string(index)));
    const auto choose = [this](int index) {
      // Choosing the open tab again changes nothing and so skips the reload. For another tab the
      // index has to be set first, because the callbacks of conquestMode read the troop through
      // it.
      if (index == conquest().getCurIndex()) return;
      conquest().setCurIndex(index);
      _editor.reload();
    };
    _tabs = look::tabs(names, choose, {.height = 48});
    return banner("frost peaks crossed-swords", "conquest_troop_hint", tabBar(_tabs));
  }

  std::vector<NodeRef> initButtons() override {
    // Saving an empty troop frees its units for the other two.
    const auto whyNot = [this] {
      const bool isStored = !currentTroop().unitList.empty();
      // Refused just when both sides are empty. With a stored troop and an empty editor the save
      // goes through and sends an empty unit list.
      return isStored || !_editor.getTroopInfo().unitList.empty() ? "" : "army_50";
    };
    return storeButton("army_42", "save", [this] { onSetDefence(); }, whyNot);
  }

  void doRefresh() override {
    // The banner shows the stored formation, not the one in the editor.
    show(getLang("army_34"), formationOf(currentTroop()));
    _store->setText(getLang(_editor.isLocked() ? "teamBattle_1096" : "army_42"));
    _tabs->setSelectedIndex(conquest().getCurIndex());
    // The dot marks troops that have no units stored: with only troop 1 set, tabs 2 and 3 carry
    // it.
    for (int index = 1; index <= troops; ++index)
      _tabs->getButtonAtIndex(index)->badge().setDot(
          conquest().getArmyInfoByIndex(index).unitList.empty());
  }

  // One button has two roles: on a locked troop it starts a change, otherwise it saves. Its label
  // in doRefresh tests the same lock and must stay in step.
  void onSetDefence() {
    if (_editor.isLocked()) return _editor.modify();
    const auto placed = _editor.getTroopInfo();
    // The fields are named one by one, so a formation field that is not listed here would not
    // reach the server.
    conquest().reqConquestArmyModify(conquest().getCurIndex(),
                                     {.unitList = placed.unitList,
                                      .generalUnitList = placed.generalUnitList,
                                      .shipIndex = placed.shipIndex,
                                      .ammoInfo = placed.ammoInfo,
                                      .growth = placed.growth});
  }

  Ref<look::Tabs> _tabs;
};

// The callbacks ignore the ArmyMod they get, since the current index alone tells which troop is
// meant. A troop with stored units counts as locked.
FormationMode conquestMode() {
  return {
      .enemyType = Conquest,
      .page = PageType::Stored,
      .view = makeView<ConquestTroopView>,
      .stored = [](const ArmyMod&) { return formationOf(currentTroop()); },
      .placing = Placing::Whole,
      .committed = [](const ArmyMod&) { return conquest().getCommitted(conquest().getCurIndex()); },
      .isLocked = [](const ArmyMod&) { return !currentTroop().unitList.empty(); },
      .hidden = {.officerGuide = true}};
}
// Both this row and the window below build their mode from conquestMode(), which keeps them alike.
const FormationModeRow mode(conquestMode());

// Choosing the tab asks for the troops, and hasArmyInfo tells the page whether they have come.
const auto window = dataWindow<ConquestArmyMod>(
    {.title = "conquest_troops",
     .tabs = {{.label = "conquest_troops",
               .page = storedTroopPage({conquestMode(), [] { return conquest().hasArmyInfo(); }}),
               .chosen = [] { conquest().reqConquestArmyInfo(); }}},
     .refreshOn = messages<ConquestArmyInfoRsp>()});

}  // namespace
}  // namespace kite
