// The squads of the server, and the player's own.
#include "kite/core/clock.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/name_box.h"
#include "kite/kit/screen/player_card.h"
#include "kite/message/arena/arena.h"
#include "kite/module/army_war_module/army_war_parts.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/node_page.h"
#include "kite/module/page_banner.h"
#include "kite/module/sheet_window.h"

namespace kite {

// Shows the squads of the server and the player's own as two tabs, with a rename box and a card
// for any squad beside them. The page functions read the shared state behind armyWar() and squad()
// each time they are built and keep no copy of it. Buttons send requests or open other windows;
// the answers come to registerAll of the tab window, which redraws, changes the tab or asks for
// the squads again. A bar or page function returns null when it has nothing to offer in the
// present state.
struct ArmyWarNameMod {};

namespace {

using namespace engine;
using look::ButtonKind;

// The squads of the server.

NodeRef squadRow(const ArmyWarRankRow& row) {
  // In this list value holds the number of members, value1 whether the player has applied, and
  // value3 whether joining needs no approval. memberOf reads the same record type with other
  // meanings, so the two must not share field logic.
  const bool isFull = row.value >= squadSize;
  const auto members = std::to_string(row.value) + "/" + std::to_string(squadSize);
  auto text = getLang("armyWar_36", row.value2);
  if (armyWar().isOwnSquad(row.id)) text = getLang("armyWar_30") + "  " + text;
  // The own squad is tested before fullness, so a full squad of the player's gets picture 5 and
  // not 1. Applying needs all three: squads still forming, a player without a squad, and a free
  // seat.
  return squadMemberWindows().groupRow(
      {.id = row.id,
       .name = row.name,
       .text = text,
       .picture = look::item(armyWar().isOwnSquad(row.id) ? 5
                             : isFull                     ? 1
                                                          : 3,
                             "allied-star", members),
       .applied = row.value1 != 0,
       .joinsAtOnce = row.value3 != 0,
       .canApply = areSquadsForming() && !armyWar().isInSquad() && !isFull});
}

// The seats of the squad that nobody has formed yet.
NodeRef emptySeats() {
  // Stands in for the rows when the list is empty: as many pictures as a squad has seats, the
  // first in the look that squadRow gives the own squad.
  Nodes seats;
  for (int seat = 0; seat < squadSize; ++seat)
    seats.push_back(grow(row({}, {look::item(seat == 0 ? 5 : 1, "character", {}, 96)})));
  return look::panel({.gap = 18, .padding = {10, 26}, .across = Align::Fill},
                     {row({}, std::move(seats)), note(getLang("armyWar_no_squads"))},
                     look::picture::PanelKind::Brackets);
}

NodeRef squadList() {
  Nodes rows{row({.padding = {4, 4}, .along = Align::Start},
                 {make<Label>(getLang("armyWar_31", squad().list.size()), look::bodyText())})};
  // A leader value other than 1 means that the player may not form a squad yet. The note is for
  // those who could otherwise do so now, under the same conditions that show listBar.
  if (areSquadsForming() && !armyWar().isInSquad() && squad().leader != 1)
    rows.push_back(note(getLang("error_22807")));
  for (const auto& each : squad().list) rows.push_back(squadRow(each));
  if (squad().list.empty()) rows.push_back(emptySeats());
  return column({.across = Align::Fill},
                {pageBanner("royal city allied-star",
                            {getLang("armyWar_22"),
                             getLang(areSquadsForming() ? "armyWar_seats_free" : "armyWar_103")}),
                 section(std::move(rows))});
}

NodeRef listBar() {
  // Without a bar there is no way to form or join from here, so this condition must agree with
  // canApply in squadRow.
  if (!areSquadsForming() || armyWar().isInSquad()) return nullptr;
  // Stays null without the right to form a squad; the bar then offers the way to the arena in its
  // place, where that right is earned.
  NodeRef lead;
  if (squad().leader == 1)
    lead = wideButton("armyWar_33", [] { armyWar().reqArmyWarBackTeamReq(); });
  // Id 0 stands for no single squad but for an application to all. It is offered only when the
  // list has at least one, and the answer with id 0 is handled apart in registerAll.
  NodeRef all;
  if (!squad().list.empty())
    all = wideButton("armyWar_80", [] { armyWar().reqArmyWarJoinReq(0); }, ButtonKind::Blue);
  return look::bottomBar({lead ? lead : wayTo("ArenaMod", 1, "armyWar_to_arena"), all});
}

// The player's own squad.

PersonInfo memberOf(const ArmyWarRankRow& row) {
  // For a member, rank is the head and value3 the glasses, while level, value and value1 are the
  // powers of troops 1 to 3.
  Looks looks;
  looks.head = row.rank;
  looks.glasses = std::int32_t(row.value3);
  std::string troops;
  // The number goes up outside the condition, so a troop without power is left out and the later
  // ones keep their names: powers 500, 0 and 300 give lines for troops 1 and 3. Three empty troops
  // leave the text empty, and a fixed phrase replaces it below.
  for (std::int32_t number = 1; const auto power : {row.level, row.value, row.value1}) {
    if (power > 0)
      troops +=
          (troops.empty() ? "" : "   ") + troopName(number) + ": " + formatNumber(double(power));
    ++number;
  }
  return {.id = row.id,
          .name = row.name,
          .looks = looks,
          .text = troops.empty() ? getLang("armyWar_19") : troops};
}

void askToLeave() {
  // The text is settled when the question is put, with its own wording for a leader. Membership is
  // passed as a function, so it can be tested later, when the squad may already be gone.
  ask({.name = "ArmyWarTeamControlPanel:onClickButton",
       .text = getLang(armyWar().isLeader() ? "armyWar_leave_leader" : "armyWar_71"),
       .still = [] { return armyWar().isInSquad(); },
       .yes = [] { armyWar().reqArmyWarExitReq(); }});
}

NodeRef freeSeat() {
  // Everyone in the squad sees the free seat, but only the leader gets the button to fill it.
  NodeRef button;
  if (armyWar().isLeader()) button = rowButton("armyWar_78", [] { open(ArmyWarInviteMod{}); });
  return infoRow({.left = look::item(1, "character", ""),
                  .title = getLang("armyWar_free_seat"),
                  .text = getLang("armyWar_seats_free"),
                  .right = button});
}

NodeRef ownSquad() {
  if (!armyWar().isInSquad()) return nullptr;
  auto rename = look::roundButton("quill", [] { open(ArmyWarNameMod{}); });
  // The quill is part of the row for everyone and merely hidden from those who don't lead.
  rename->setVisible(armyWar().isLeader());
  rename->setName("renameSquad");
  Nodes rows{look::panel(
      {.gap = 8, .padding = 14, .across = Align::Fill},
      {row({.gap = 10}, {make<Label>(squad().teamName, look::titleText(28)), rename}),
       figureLine(
           {{"armyWar_14", squad().leaderName},
            {"army_45", formatNumber(double(squad().power))},
            {"rank_role_num", outOf(std::int64_t(squad().memberList.size()), squadSize)}})})};
  for (const auto& each : squad().memberList) {
    // The button below takes its own copy of this, so its question doesn't depend on memberList,
    // which a later answer may change.
    const auto member = memberOf(each);
    // Stays null for a member whom mayRemove refuses, and the row then has no button.
    NodeRef remove;
    if (squadMemberWindows().mayRemove(each.id))
      remove = rowButton(
          "armyWar_39", [member] { squadMemberWindows().askToRemove(member); }, ButtonKind::Red);
    rows.push_back(personRow(member, {remove}));
  }
  // The count starts at the number of members, so three members leave squadSize - 3 free seats. It
  // is signed like squadSize, and a full squad adds none. Once forming is over, open seats are no
  // longer shown.
  for (auto seat = std::ssize(squad().memberList); areSquadsForming() && seat < squadSize; ++seat)
    rows.push_back(freeSeat());
  return section(std::move(rows));
}

NodeRef ownBar() {
  // Leaving, inviting and handling applications all end with the forming phase, so the whole bar
  // goes then.
  if (!areSquadsForming() || !armyWar().isInSquad()) return nullptr;
  constexpr float width = 190;
  auto leave = wideButton("armyWar_38", askToLeave, ButtonKind::Red, width);
  if (!armyWar().isLeader()) return look::bottomBar({leave});
  auto applications =
      wideButton("team_1255", [] { open(ArmyWarApplyMod{}); }, ButtonKind::Blue, width);
  // The number is read when the bar is built; the window redraws on ArmyWarApplyListRsp and
  // ArmyWarProcessApplyRsp, which keeps it current.
  applications->setBadge(int(armyWar().getApplyList().size()));
  return look::bottomBar(
      {leave, applications,
       wideButton("armyWar_78", [] { open(ArmyWarInviteMod{}); }, ButtonKind::Yellow, width)});
}

class ArmyWarFreeTeamModule final : public TabUIModule {
 public:
  ArmyWarFreeTeamModule() { setTitle(getLang("armyWar_22")); }

 private:
  // Positions of the tabs, counted from 1, as setSelectedIndex takes them. They must follow the
  // order in getTabs.
  enum Page { ListPage = 1, OwnPage };

  std::vector<Tab> getTabs() override {
    // Bars the own tab only when the base information has come and shows no squad. Before that the
    // tab opens, and the handler of ArmyWarZuDuiInfoRsp corrects the choice if need be.
    const auto hasSquad = [] {
      const bool isOut = armyWar().getBaseInfo() && !armyWar().isInSquad();
      if (isOut) showTip("armyWar_41");
      return !isOut;
    };
    // Choosing a tab asks the server for what it shows: the squads for the first, the applications
    // for the second. The badge is forced to 0 after the forming phase, even if applications
    // remain in the list.
    return {
        {.label = "armyWar_29",
         .page = scrollPage(squadList, listBar),
         .chosen = [] { armyWar().reqArmyWarZuDuiInfoReq(); }},
        {.label = "armyWar_30",
         .page = scrollPage(ownSquad, ownBar),
         .gate = hasSquad,
         .chosen = [] { armyWar().reqArmyWarApplyListReq(); },
         .badge = [] { return areSquadsForming() ? int(armyWar().getApplyList().size()) : 0; }}};
  }
  int firstTab() const override { return loadData<ArmyWarFreeTeamMod>().index; }

  void registerAll() override {
    // These answers need no more than a redraw, since they move the player to no other tab.
    refreshOn<ArmyWarKickOutRsp, ArmyWarTeamRenameRsp, ArmyWarApplyListRsp,
              ArmyWarProcessApplyRsp>();
    // Some squads have requirements that the player doesn't meet, and got no application.
    on<ArmyWarJoinRsp>([this](auto& answer) {
      // After an application to all, the list is asked for again to learn which squads took it. An
      // answer for one squad needs only the redraw.
      if (answer.id == 0) armyWar().reqArmyWarZuDuiInfoReq();
      refresh();
    });
    // Whoever has lost the squad is back at the list; its new leader sees the squad.
    on<ArmyWarZuDuiInfoRsp>([this] {
      // The tab changes before the redraw, because ownSquad returns null for a player without a
      // squad.
      if (!armyWar().isInSquad() && tabs().getSelectedIndex() == OwnPage)
        tabs().setSelectedIndex(ListPage);
      refresh();
    });
    // The first visit to the arena earns the rank that a leader needs.
    on<ArenaInfoRsp>([] {
      // The new right shows in squad().leader only after the squad information is fetched again. A
      // player who has it already causes no request.
      if (squad().leader != 1) armyWar().reqArmyWarZuDuiInfoReq();
    });
    // Forming a squad leads straight to it, and leaving one leads back to the list.
    on<ArmyWarBackTeamRsp>([this] { tabs().setSelectedIndex(OwnPage); });
    on<ArmyWarExitRsp>([this] { tabs().setSelectedIndex(ListPage); });
    // Notices about other events are ignored; one about this war may mean a new phase, on which
    // most buttons here depend.
    on<KfzStateNotify>([](auto& notice) {
      if (notice.id == KfzEvent::ArmyWar) armyWar().reqArmyWarZuDuiInfoReq();
    });
  }
};
const ModuleRow<ArmyWarFreeTeamModule, ArmyWarFreeTeamMod> teams;

// The box closes when the server has answered the renaming, and the squad window redraws on the
// same answer. The squad's id is read at sending, not when the box opens.
class ArmyWarNameModule final : public NameBox {
  void registerAll() override { closeOn<ArmyWarTeamRenameRsp>("install_1005"); }
  NameQuestion question() override {
    return {.title = getLang("armyWar_rename"),
            .prompt = getLang("armyWar_rename_prompt"),
            .name = squad().teamName,
            .longest = 16,
            .words = true,
            .send = [](auto& name) { armyWar().reqArmyWarTeamRenameReq(squad().id, name); }};
  }
};
const ModuleRow<ArmyWarNameModule, ArmyWarNameMod> naming;

// The card of any squad.

NodeRef squadCard(const ArmyWarTeamInfoMod& mod) {
  // Everything comes from the data given to the window and not from squad(), so the card works for
  // squads the player isn't in.
  const auto& info = mod.info;
  Nodes lines{
      row({}, {make<Label>(info.name, look::titleText(28))}),
      figureLine({{"armyWar_14", info.leaderName}, {"army_45", formatNumber(double(info.power))}})};
  for (const auto& [name, id] : info.list) {
    auto line = look::listRow(
        {honoredName(id, name, look::bodyText(21)), space(), brassIcon("magnifying-glass")},
        look::picture::RowKind::Normal, 58);
    // The id is copied into the handler, which runs long after this loop has ended.
    onTap(*line, [id = id] { lookAtPlayer(id); });
    lines.push_back(line);
  }
  return sheet(std::move(lines));
}
const auto card = sheetWindow<ArmyWarTeamInfoMod>({.title = "armyWar_34", .content = squadCard});

}  // namespace
}  // namespace kite
