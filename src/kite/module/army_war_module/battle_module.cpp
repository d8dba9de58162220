// The battles between squads, and the duels of which they consist.
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/module/army_war_module/army_war_parts.h"
#include "kite/module/base_window.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/dialog_module.h"
#include "kite/module/share_chooser.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// The state of a match in which one side had nobody to fight. It has no winner, so it gets its own
// verdict and is shared as if undecided.
constexpr std::int32_t withoutOpponent = 3;

// Maps 0 to undecided, 1 to a win of the first side and 3 to no outcome. Whatever else comes in,
// such as 2, counts as a win of the second side.
Outcome outcomeOf(std::int32_t state) {
  return state == 0                 ? Outcome::Open
         : state == withoutOpponent ? Outcome::None
         : state == 1               ? Outcome::First
                                    : Outcome::Second;
}

// The fields of such a share: view, result, the two names, battle, report, segment, the numbers of
// the two troops, type of battle.
std::string shareText(const SpanFields& fields) {
  // Fields are counted from 1 in the order in which shareBattle lists them: 3 and 4 are the names,
  // 5 the battle, 6 the report, 8 and 9 the troops. Changing that list means changing these
  // positions too.
  const auto name = [&](std::size_t at) { return spanField(fields.text(at)); };
  const auto number = [&](std::size_t at) { return std::to_string(fields.id(at)); };
  const auto result = fields.value(2);
  // With result 0 this picks the second name, but the text for an undecided squad battle returns
  // before using it.
  const auto winner = name(result == 1 ? 3 : 4);
  if (fields.value(1) == std::int32_t(BattleView::Members))
    return getLang("armyWar_93", number(6), name(3), troopName(fields.value(8)), name(4),
                   troopName(fields.value(9)), winner);
  if (result == 0) return getLang("armyWar_91", name(3), name(4), number(5), number(7), number(10));
  return getLang("armyWar_92", name(3), name(4), winner, number(5), number(7), number(10));
}
const ShareTypeRow sharedBattle{GameDef::SHARE_TYPE_28, shareText};

void pressShare(const ArmyWarReportRow& line, BattleView view) {
  // An id of 0 on either side marks a bye, which gets a tip instead of the chooser. A duel also
  // needs its report number, because the shared text quotes it.
  if (line.atkId == 0 || line.defId == 0) return showTip("armyWar_105");
  if (view == BattleView::Members && line.battleId2 == 0) return showTip("armyWar_107");
  shareBattle(line, view);
}

// A squad battle opens the window with its duels, while a duel requests its fight report. The bye
// is tested first, so the tip about a lacking report appears just for duels with two opponents.
void pressLook(const ArmyWarReportRow& line, BattleView view) {
  const bool isBye = line.atkId == 0 || line.defId == 0;
  if (view == BattleView::Squads) {
    if (isBye) return showTip("armyWar_108");
    return open(ArmyWarBattleViewMod{line.battleId, line.groupId, line.type});
  }
  if (isBye) return showTip("armyWar_106");
  if (line.battleId2 == 0) return showTip("armyWar_107");
  the<MailManager>().reports.reqFightReportReq(line.battleId2);
}

// The ids mean different things in the two views: squads are compared with the player's squad,
// members with the player's role. In the members' view winNum1 and winNum2 hold the numbers of the
// troops and become the second line of the side.
VersusSide sideOf(const ArmyWarReportRow& line, BattleView view, bool isAttacker) {
  const auto id = isAttacker ? line.atkId : line.defId;
  // The empty side of a bye gets a placeholder as its name and is not marked as the player's own.
  if (id == 0) return {getLang("conquest_42")};
  const bool isOwn =
      view == BattleView::Squads ? armyWar().isOwnSquad(id) : id == the<RoleManager>().getRoleId();
  return {isAttacker ? line.atkName : line.defName,
          view == BattleView::Members ? troopName(isAttacker ? line.winNum1 : line.winNum2)
          : isAttacker                ? line.atkJTName
                                      : line.defJTName,
          isOwn};
}

NodeRef memberNames(const std::vector<std::string>& names, Align align) {
  Nodes lines;
  for (const auto& name : names) lines.push_back(make<Label>(name, look::bodyText(17)));
  return grow(column({.gap = 2, .along = Align::Start, .across = align}, std::move(lines)));
}

// The members of both squads below their names, with the verdict.
NodeRef teamSheet(const std::array<VersusSide, 2>& sides, std::int32_t state,
                  const std::array<std::vector<std::string>, 2>& members, float width = 612) {
  // A decided battle has no text between the names, since the outcome handed to the versus picture
  // already tells the winner.
  const char* verdict = state == 0                 ? "armyWar_51"
                        : state == withoutOpponent ? "topWar_40"
                                                   : nullptr;
  return column(
      {.gap = 8, .across = Align::Fill},
      {row({},
           {versus({.sides = sides, .outcome = outcomeOf(state), .height = 84, .width = width})}),
       row({.padding = {20, 0}, .across = Align::Start},
           {memberNames(members[0], Align::Start),
            verdict ? make<Label>(getLang(verdict), look::bodyText(18, COLOR_5)) : nullptr,
            memberNames(members[1], Align::End)})});
}

// Shows the duels of one squad battle. The report stays in the manager: loading asks for it, the
// messages trigger a refresh, and the refresh draws what the manager holds at that moment.
class ArmyWarBattleViewModule final : public BaseWindow {
 public:
  ArmyWarBattleViewModule() { setTitle(getLang("armyWar_27")); }

 private:
  void doLoad() override {
    const auto& shown = loadData<ArmyWarBattleViewMod>();
    // An id of 0 asks without naming a battle, and index and type are then sent as 0 as well. The
    // stage panel opens the window this way, with default load data.
    armyWar().reqArmyWarReportReq(shown.id == 0 ? 0 : shown.index, shown.id,
                                  shown.id == 0 ? 0 : shown.type);
    armyWar().reqArmyWarModOpenReq(ArmyWarManager::BattlesShown, shown.index);
    BaseWindow::doLoad();
  }
  void registerAll() override {
    refreshOn<ArmyWarReportRsp>();
    // Pushes of type 0 cause no redraw here.
    on<ArmyWarReportNotify>([this](auto& push) {
      if (push.type != 0) refresh();
    });
  }
  NodeRef initUI() override {
    return column({.gap = 10, .padding = {14, 12}, .across = Align::Fill}, {_head, grow(_duels)});
  }
  void doRefresh() override {
    _head->removeChildren();
    const auto& report = armyWar().getMemberReportList();
    if (!report) return _duels->show({});
    // Names or duels are each enough to count as fought, so a report that has members but no duels
    // yet still shows both squads.
    const bool isFought = !report->atkName.empty() || !report->infoList.empty();
    // The text for a missed battle is kept for the request without an id. A chosen battle with an
    // empty report says that it has no duels.
    const bool isMissed = !isFought && loadData<ArmyWarBattleViewMod>().id == 0;
    _duels->setPlaceholder(
        make<Label>(getLang(isMissed ? "armyWar_28" : "armyWar_no_duels"), look::quietText()));
    if (isFought) {
      _head->add(teamSheet({{{getLang("teamBattle_1023")}, {getLang("teamBattle_1024")}}},
                           report->state, {report->atkName, report->defName}));
    }
    _duels->show(report->infoList);
  }

  // The head and the list are created once and refilled on each refresh, so initUI just has to
  // place them.
  const BoxRef _head = column({.across = Align::Fill}, {});
  const Ref<List<ArmyWarReportRow>> _duels = make<List<ArmyWarReportRow>>(
      ListStyle{.gap = 8},
      [](const ArmyWarReportRow& line) { return battleRow(line, BattleView::Members); });
};
const ModuleRow<ArmyWarBattleViewModule, ArmyWarBattleViewMod> battle{{.number = 229}};

// The day of a match and its league.
std::string dayOf(std::int64_t battle) {
  // Goes through the days until one lists the match. A day whose matches are not loaded is
  // skipped, and a match found on no day gives an empty text.
  for (std::int32_t day = 1; day <= finalsDays; ++day) {
    const auto* matches = armyWar().getMatchInfo(day);
    if (matches && std::ranges::count(*matches, battle, &ArmyWarMatchPair::btlId) > 0)
      return getLang("armyWar_83", day, segmentName(armyWar().getSegment()));
  }
  return "";
}

// One match of the finals.
class ArmyWarBattleDetailsModule final : public DialogModule {
 public:
  ArmyWarBattleDetailsModule() { setTitle(getLang("topWar_29")); }

 private:
  void doLoad() override {
    // Drops the match shown before, so that the sheet stays empty until the answer for the new one
    // arrives.
    _info.reset();
    ask();
    DialogModule::doLoad();
  }
  void ask() const {
    armyWar().reqArmyWarFinalsBatInfoReq(armyWar().getSegment(),
                                         loadData<ArmyWarBattleDetailsMod>().batId);
  }
  void registerAll() override {
    on<ArmyWarFinalsBatInfoRsp>([this](auto& info) {
      // An answer for another match, for example one asked for just before, must not replace this
      // one.
      if (info.batId != loadData<ArmyWarBattleDetailsMod>().batId) return;
      _info = info;
      refresh();
    });
    // The state of the match may have changed with the notice, so it is asked for again.
    on<KfzStateNotify>([this] { ask(); });
  }
  NodeRef initUI() override { return _room; }
  void doRefresh() override {
    _room->removeChildren();
    if (!_info) return;
    const auto& info = *_info;
    // The lambda holds a copy of the match, so it stays valid when a later answer replaces _info.
    const auto share = [info] {
      // State 3 is shared as 0. Passed on unchanged, it would make shareText name the second squad
      // as the winner.
      const bool isOpen = info.state == 0 || info.state == withoutOpponent;
      // Calls shareBattle directly, past the checks of pressShare, as this record carries no ids
      // of the two sides. The 1 for each troop is a filler that the squads' text does not read.
      shareBattle({.atkName = info.atkName,
                   .defName = info.defName,
                   .result = isOpen ? 0 : info.state,
                   .winNum1 = 1,
                   .winNum2 = 1,
                   .battleId = info.batId,
                   .battleId2 = info.batId,
                   .groupId = info.index,
                   .type = FinalsBattle},
                  BattleView::Squads);
    };
    auto bet = wideButton(
        "armyWar_11", [info] { open(ArmyWarFlowerBetMod{info.index, info.batId}); },
        ButtonKind::Yellow, 180);
    bet->setGray(info.flower == 0);
    bet->setName("betOnThis");
    _room->add(sheet(
        {note(dayOf(info.batId)),
         teamSheet({{{info.atkName, info.atkSrvName}, {info.defName, info.defSrvName}}}, info.state,
                   {info.atkMember, info.defMember}, 560),
         row({.gap = 10},
             {wideButton("common_10024", share, ButtonKind::Blue, 170), bet,
              wideButton(
                  "common_10003",
                  [info] { open(ArmyWarBattleViewMod{info.batId, info.index, FinalsBattle}); },
                  ButtonKind::Blue, 170)})}));
  }

  std::optional<ArmyWarFinalsBatInfoRsp> _info;
  const BoxRef _room = column({.across = Align::Fill}, {});
};
const ModuleRow<ArmyWarBattleDetailsModule, ArmyWarBattleDetailsMod> details;

}  // namespace

NodeRef battleRow(const ArmyWarReportRow& line, BattleView view) {
  const bool isOpen = line.result == 0, isBye = line.atkId == 0 || line.defId == 0;
  Nodes buttons;
  // An undecided duel has no share button, whereas an undecided squad battle keeps it because
  // shareText has a wording for that case.
  if (!isOpen || view == BattleView::Squads)
    buttons.push_back(
        battleButton("common_10024", [=] { pressShare(line, view); }, ButtonKind::Blue));
  buttons.push_back(battleButton(view == BattleView::Squads ? "common_10003" : "teamBattle_1049",
                                 [=] { pressLook(line, view); }));
  // A bye is recognized by its ids and not by its result. The cap at 2 turns any higher result
  // into a win of the second side, where 3 would otherwise be read as a match without an opponent.
  return battleLine({.sides = {sideOf(line, view, true), sideOf(line, view, false)},
                     .outcome = isBye ? Outcome::None : outcomeOf(std::min(line.result, 2))},
                    line.time, isOpen ? getLang("armyWar_51") : "", std::move(buttons));
}

void shareBattle(const ArmyWarReportRow& line, BattleView view) {
  // The order of this list is the format that shareText reads back by position, starting at 1 with
  // the view.
  showShareChooser(armyWar(), shareOf({GameDef::SHARE_TYPE_28,
                                       {std::int32_t(view), line.result, line.atkName, line.defName,
                                        line.battleId, line.battleId2, line.groupId, line.winNum1,
                                        line.winNum2, line.type}}));
}

}  // namespace kite
