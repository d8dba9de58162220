// The formation editor's side of the corps wars.
#include "kite/kit/colors.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/corps/war/army_group_vie_war_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/corps_module/war/war_pages.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/banner_view.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;
using News = EventName::CORPS_WAR_NEWS;

// The enemy type alone tells the contest; the other two wars share one, so only isKfTeamBattle
// separates them.
CorpsWarModel& warOf(const ArmyMod& mode) {
  return corpsWar(mode.enemyType == CorpsContest ? ContestWar
                  : mode.isKfTeamBattle          ? CrossServerWar
                                                 : LocalWar);
}

ArmyGroupVieWarManager& contest() { return the<ArmyGroupVieWarManager>(); }

void showDialog(const char* name, const char* titleKey, Nodes parts) {
  popup(corpsPopups(), name,
        look::dialog({.title = getLang(titleKey), .closed = [name] { closePopup(name); }},
                     sheet(std::move(parts))));
}

// Shows what the troop costs beyond the one that was registered before.
void confirmEntryFee(const CorpsWarTroop& troop) {
  static constexpr auto name = "JTSigninSurePanel";
  const auto& last = corpsWar(LocalWar).getMyArmTable().unitList;
  Nodes cards;
  for (const auto& [id, count] : warEntryFee(troop.unitList, last)) {
    cards.push_back(
        column({.gap = 4}, {itemIcon({id, 0}), make<Label>(itemThing(id).name, look::quietText()),
                            make<Label>("-" + grouped(count), look::bodyText(22, COLOR_6))}));
  }
  // Three cases: nothing to pay, a first fee because the registered troop had none, or an addition
  // to the fee of the registered troop.
  const auto* line = cards.empty()               ? "teamBattle_1095"
                     : warEntryFee(last).empty() ? "teamBattle_1093"
                                                 : "teamBattle_1094";
  // The troop is copied into the callback, because the dialog stays open after onSetDefence() has
  // returned and its local troop is gone.
  const auto confirm = [troop] {
    corpsWar(LocalWar).setMyArmTable(troop);
    closePopup(name);
  };
  showDialog(name, "teamBattle_1092",
             {cards.empty() ? nullptr : inColumns(cards, 3), note(getLang(line)),
              row({.gap = 16},
                  {wideButton(
                       "common_cancel", [] { closePopup(name); }, look::ButtonKind::Blue, 220),
                   wideButton("common_sure", confirm, look::ButtonKind::Yellow, 220)})});
}

// The effect of a tactic or a landform.
std::string effectOf(const auto& source) {
  // The kind picks the text and the bonus is divided by 100: kind 3 with 250 reads contest_bonus_3
  // with 2.5.
  return getLang("contest_bonus_" + std::to_string(source.kind), source.bonus / 100.0);
}

// A troop exists three times: in the war's model, in _shown as last copied from there, and as
// placed in the editor, which getTroopInfo() returns. Saving passes the placed troop to
// setMyArmTable(), and the TroopSaved news brings the stored one back through showStored(). The
// editor's troop info supplies no tactic here, so _tactic carries it.
class WarTroopView final : public BannerView {
 public:
  explicit WarTroopView(ArmySettingPage& editor)
      : BannerView(editor), _shown(war().getMyArmTable()), _tactic(_shown.tactId) {}

 private:
  static constexpr auto tacticPopup = "ContestTactics";

  CorpsWarModel& war() const { return warOf(_editor.loadData()); }
  bool isReadOnly() const { return _editor.mode().page == PageType::ReadOnly; }

  // News of a saved troop reloads even if the fields are equal. Other news reloads only if the
  // stored troop differs from _shown, so that a mere change of stage doesn't disturb a player who
  // is placing units.
  void registerAll() override {
    const auto keepUp = [this] {
      if (!sameFields(_shown, war().getMyArmTable())) showStored();
    };
    on<News>([this, keepUp](auto& news) {
      if (news.war == war().kind) news.what == News::TroopSaved ? showStored() : keepUp();
    });
    // Catches a change that came between the copy in the constructor and this registration.
    keepUp();
  }

  // Both copies are renewed before reload(), as doRefresh() and whyNot() read them. A tactic that
  // was chosen but not saved is dropped.
  void showStored() {
    _shown = war().getMyArmTable();
    _tactic = _shown.tactId;
    _editor.reload();
  }

  NodeRef initTop() override {
    const auto* hint = isReadOnly() ? "army_35" : "teamBattle_troop_hint";
    // On this path _tabs and _tacticButton stay null; doRefresh() stops at the missing tabs before
    // it touches the button.
    if (war().kind != ContestWar)
      return banner(
          "crimson rays crossed-swords", hint,
          isReadOnly() ? nullptr : row({.padding = {18, 0}, .height = 28}, {space(), _deadline}));
    const auto choose = [this](int index) {
      // Choosing the open troop again would otherwise reload the editor and drop an unsaved
      // tactic.
      if (index == war().getCurIndex()) return;
      war().setCurIndex(index);
      showStored();
    };
    std::vector<std::string> names;
    for (int index = 1; index <= warTroopsOf(ContestWar); ++index)
      names.push_back(getLang("contest_troop", index));
    _tabs = look::tabs(names, choose, {.height = 48});
    _tacticButton =
        look::button("", [this] { chooseTactic(); },
                     {.kind = look::ButtonKind::Blue, .height = 44, .width = 230, .textSize = 18});
    _tacticButton->setName("tactic");
    return banner("gold peaks crossed-swords", hint,
                  column({.across = Align::Fill},
                         {row({.gap = 8, .padding = {18, 0}},
                              {column({.across = Align::Start}, {_landform, _deadline}), space(),
                               _tacticButton}),
                          tabBar(_tabs)}));
  }

  std::vector<NodeRef> initButtons() override {
    return storeButton("army_42", "save", [this] { onSetDefence(); }, [this] { return whyNot(); });
  }

  void doRefresh() override {
    const bool isMissing = isReadOnly() && _shown.unitList.empty();
    show(getLang(isMissing ? "army_36" : "army_34"), formationOf(_shown));
    if (_store) _store->setText(getLang(_editor.isLocked() ? "teamBattle_1096" : "army_42"));
    _deadline->removeChildren();
    if (auto deadline = isReadOnly() ? nullptr : warDeadline(war())) _deadline->add(deadline);
    if (!_tabs) return;
    _tabs->setSelectedIndex(war().getCurIndex());
    for (int index = 1; index <= warTroopsOf(ContestWar); ++index)
      _tabs->getButtonAtIndex(index)->badge().setDot(!isReadOnly() &&
                                                     index == contest().isTroopsSave());
    const auto* ground = contest().getDiXing(war().getCurIndex());
    _landform->setText(ground ? getLang(ground->name) + ": " + effectOf(*ground) : "");
    // Reads _tactic and not _shown.tactId, so that a choice still waiting to be saved already
    // shows.
    const auto* tactic = config<ContestTacticCfg>().find(_tactic);
    _tacticButton->setText(getLang(tactic         ? tactic->name
                                   : isReadOnly() ? "contest_no_tactic"
                                                  : "contest_choose_tactic"));
    _tacticButton->setGray(isReadOnly());
  }

  void chooseTactic() {
    Nodes rows;
    for (const auto& tactic : config<ContestTacticCfg>()) {
      // The index of the contest troop that uses the tactic, or 0. With troop 1 open, a 2 puts
      // that troop's name in place of the button, while 0 and 1 leave the button.
      const auto user = contest().judgeStrateyUse(tactic.id);
      NodeRef action = rowButton("team_choose", guard([this, id = tactic.id] { useTactic(id); }));
      if (user != 0 && user != war().getCurIndex())
        action = make<Label>(getLang("contest_troop", user), look::quietText());
      rows.push_back(infoRow({.left = look::item(4, tactic.icon, ""),
                              .title = getLang(tactic.name),
                              .text = effectOf(tactic),
                              .right = action}));
    }
    showDialog(tacticPopup, "contest_choose_tactic", std::move(rows));
  }

  // A troop that is registered changes its tactic at once; any other when it is saved.
  void useTactic(std::int32_t id) {
    // This branch leaves _tactic alone, since showStored() sets it when the TroopSaved news
    // arrives. Picking the current tactic again sends nothing.
    if (id != _tactic && _editor.isLocked()) {
      auto troop = _shown;
      troop.tactId = id;
      war().setMyArmTable(troop);
    } else {
      _tactic = id;
      doRefresh();
    }
    closePopup(tacticPopup);
  }

  // Gives the text key of what stands against pressing the store button. On a locked troop the
  // button starts a change, which needs a running war with sign-up still open; otherwise it saves,
  // which normally needs units in the editor.
  std::string whyNot() const {
    if (_editor.isLocked())
      return war().isRunning() && !war().isSignUpOver() ? "" : "teamBattle_1097";
    // Saving an empty contest troop frees its units for the other two.
    const bool freesUnits = war().kind == ContestWar && !_shown.unitList.empty();
    return freesUnits || !_editor.getTroopInfo().unitList.empty() ? "" : "army_50";
  }

  // The button works in two steps: on a locked troop it only calls modify(), and a press on an
  // unlocked one saves. LocalWar asks about the fee first; the other wars save at once.
  void onSetDefence() {
    if (_editor.isLocked()) return _editor.modify();
    const auto placed = _editor.getTroopInfo();
    const CorpsWarTroop troop{
        placed.unitList, placed.generalUnitList, placed.shipIndex, placed.ammoInfo, 0, _tactic};
    war().kind == LocalWar ? confirmEntryFee(troop) : war().setMyArmTable(troop);
  }

  CorpsWarTroop _shown;
  // The choice in progress, which may differ from _shown.tactId until the troop is saved.
  std::int32_t _tactic;
  Ref<look::Tabs> _tabs;
  Ref<look::Button> _tacticButton;
  const BoxRef _deadline = stack({});
  const Ref<Label> _landform = make<Label>("", look::bodyText(18, COLOR_5));
};

// The callbacks ask the model at each call instead of keeping a troop, so the editor counts as
// locked whenever the stored troop has units.
FormationMode warMode(EnemyType enemyType, PageType page) {
  FormationMode mode{
      .enemyType = enemyType,
      .page = page,
      .view = makeView<WarTroopView>,
      .stored = [](const ArmyMod& of) { return formationOf(warOf(of).getMyArmTable()); },
      .placing = Placing::Whole,
      .isLocked = [](const ArmyMod& of) { return !warOf(of).getMyArmTable().unitList.empty(); },
      .hidden = {.bottomBar = page == PageType::ReadOnly, .officerGuide = true}};
  if (enemyType == CorpsContest)
    mode.committed = [](const ArmyMod&) { return contest().getCommitted(contest().getCurIndex()); };
  return mode;
}

// CrossServerWar has no row of its own, as it shares the CorpsWar enemy type with LocalWar.
const FormationModeRow modes[] = {warMode(CorpsWar, PageType::Defence),
                                  warMode(CorpsContest, PageType::Stored)};

auto editorOf(CorpsWarKind war, PageType page) {
  return [=] {
    const auto enemyType = war == ContestWar ? CorpsContest : CorpsWar;
    // The flag has to be set here, or warOf() would take an editor for CrossServerWar as one for
    // LocalWar.
    return std::make_unique<ArmySettingPage>(
        warMode(enemyType, page),
        ArmyMod{.enemyType = enemyType, .isKfTeamBattle = war == CrossServerWar});
  };
}

}  // namespace

// Refuses the tab only if the sign-up is known to be missing; while that is still unknown, the tab
// opens.
Tab warTroopEditorTab(CorpsWarKind war) {
  const auto isSignedUp = [war] {
    if (corpsWar(war).isKnownNotSignedUp()) showTip("teamBattle_1087");
    return !corpsWar(war).isKnownNotSignedUp();
  };
  return {"worldBoss_1008", editorOf(war, war == ContestWar ? PageType::Stored : PageType::Defence),
          isSignedUp};
}

// Asks for the troops whenever the tab is chosen; the page reloads once news finds that the stored
// troop has changed.
Tab warTroopViewTab(CorpsWarKind war) {
  return {.label = "teamBattle_1019",
          .page = editorOf(war, PageType::ReadOnly),
          .chosen = [war] { corpsWar(war).reqTroops(); },
          .again = Again::Run};
}

}  // namespace kite
