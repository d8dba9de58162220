/*
 * Shows the sign-up page and the member list of a corps war, and supplies the table rows,
 * countdown and prize row that other war pages use too. The tab builders at the end tie a war kind
 * to its page and to the requests sent when the tab is chosen. What is shown comes from the war's
 * model, except for the stage times: the sign-up panel asks for those itself and keeps the last
 * matching answer. Its header and footer are made anew at each refresh.
 */
#include "kite/core/clock.h"
#include "kite/core/number.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/parts/rewards.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/corps_module/war/war_pages.h"
#include "kite/module/data_window.h"
#include "kite/module/war_module/war_center.h"
#include "look/festive/banner.h"
#include "look/widgets/pulse.h"

namespace kite {
namespace {

using namespace engine;

const ListStyle tableStyle{.gap = 4, .padding = {14, 4}};

// Texts are fitted to 6 less than their column, so a width of 90 leaves 84 and neighbours do not
// touch. A cell without a color takes that of the style.
NodeRef tableCells(const std::vector<WarTableCell>& cells, TextStyle style) {
  Nodes columns;
  for (const auto& cell : cells) {
    auto own = look::fitted(cell.text, style, cell.width - 6);
    own.color = cell.color.value_or(style.color);
    columns.push_back(stack({.width = cell.width}, {make<Label>(cell.text, own)}));
  }
  return row({}, std::move(columns));
}

// The order of the tests matters: a war that is not running or whose sign-up is over says so
// whatever the corps did. The sign-up state is an optional, so the third test catches a state that
// is not known yet and shows nothing, while a known 0 passes on to the tests below.
std::string stateText(const CorpsWarModel& war) {
  if (!war.isRunning()) return colored(getLang("teamBattle_state3"), COLOR_6);
  if (war.isSignUpOver()) return colored(getLang("teamBattle_state4"), COLOR_6);
  if (!war.getSignUpState()) return {};
  if (war.isKnownNotSignedUp()) return colored(getLang("teamBattle_state0"), COLOR_6);
  if (war.isTroopMissing()) return colored(getLang("teamBattle_troop_missing"), COLOR_6);
  return colored(getLang(war.getSignUpState() == 1 ? "teamBattle_state1" : "teamBattle_state2"),
                 COLOR_2);
}

// The end of the sign-up or the beginning of the battle once it is near, and then what goes on.
NodeRef progressLine(const CorpsWarModel& war, const WarTime& time) {
  constexpr double halfAnHour = 1800;
  const bool isKnown = time.event != 0;  // the server has answered
  const bool isPreparing = time.state == WarSignUp || time.state == WarMuster;
  // Until the times are known, the line falls back on the model's own deadline, the same as during
  // sign-up and muster. The stage line takes over in the other stages.
  return isKnown && !isPreparing ? warStageLine(time) : warDeadline(war, halfAnHour);
}

NodeRef signUpHeader(CorpsWarKind kind, const WarTime& time) {
  const auto& war = corpsWar(kind);
  const auto& look = lookOfWar(kind);
  auto state = look::festive::timeTag(
      richText(getLang("teamBattle_1002") + " " + stateText(war), look::bodyText(17)));
  auto count =
      make<Label>(getLang("teamBattle_1003", war.getSignUpCorpsList().size()), look::bodyText(19));
  // The column widths 90, 230, 110 and 150 are repeated in corpsRow; change both together or the
  // heads no longer stand above their columns.
  return column({.across = Align::Fill},
                {look::festive::banner(look::festive::recipeOf(look.picture, kind), {640, 180},
                                       {getLang(look.title), getLang(look.text), {state}}),
                 row({.gap = 12, .padding = {18, 6, 14, 0}, .height = 54},
                     {count, space(), progressLine(war, time),
                      helpButton("TeamSignUpPanel1:InfoClick", look.rules)}),
                 warTableHead({{"teamBattle_1005", 90},
                               {"teamBattle_1006", 230},
                               {"teamBattle_1007", 110},
                               {"teamBattle_1080", 150}})});
}

NodeRef corpsRow(const SignUpCorpsRow& corps) {
  const auto color = TeamManager::checkIsSameTeam(corps.corpsId) ? COLOR_2 : COLOR_1;
  return warTableRow({{std::to_string(corps.lv), 90, color},
                      {corps.name, 230, color},
                      {grouped(corps.memberAmount), 110, color},
                      {formatNumber(double(corps.powerTtl)), 150, color}});
}

NodeRef signUpFooter(CorpsWarKind kind) {
  using enum look::ButtonKind;
  const auto& war = corpsWar(kind);
  const bool isOpen = war.isRunning() && !war.isSignUpOver();
  const auto button = [](const char* key, look::ButtonKind color, std::function<void()> pressed) {
    return wideButton(key, std::move(pressed), color, 196);
  };
  const bool isSignedUp = war.getSignUpState().value_or(0) != 0;
  // Gives the text key of what prevents a sign-up, or an empty string. The closed sign-up comes
  // before the missing office, so a plain member is told the former when both apply. The model is
  // looked up again so that the answer fits the moment of the call.
  const auto whyNot = [kind] {
    const auto& war = corpsWar(kind);
    if (!war.isRunning() || war.isSignUpOver()) return "error_22460";
    return TeamManager::isTeamOfficial() ? "" : "team_1125";
  };
  // A corps that is signed up gets the way to its troops, but just while the sign-up is open.
  // Afterwards it sees the sign-up button like the others, and whyNot then names the closed
  // sign-up.
  auto main = isOpen && isSignedUp
                  ? button(war.isTroopMissing() ? "teamBattle_set_troop" : "teamBattle_1096",
                           Yellow, [] { dispatchEvent(EventName::GOTO_SETUP_ARM{}); })
                  : pressUnless(whyNot, button("teamBattle_1014", Yellow, {}),
                                [kind] { corpsWar(kind).reqSignUp(); });
  main->setName("signUp");
  // Pulses when this player has something to do: set the missing troop after the sign-up, or sign
  // up as an official before it. An unknown state counts as not signed up.
  if (isOpen && (isSignedUp ? war.isTroopMissing() : TeamManager::isTeamOfficial()))
    look::pulse(*main);
  const auto best =
      warReward(kind, kind == CrossServerWar ? WarRewards::Leader : WarRewards::Corps, 1);
  auto prize = war.hasReward()
                   ? warPrizeRow(kind)
                   : column({.gap = 6, .across = Align::Fill},
                            {look::sectionHead(getLang("teamBattle_champion_prize")),
                             row({rewards(best, {.side = 72, .gap = 60, .names = true})})});
  return column(
      {.across = Align::Fill},
      {column({.padding = {14, 6}, .across = Align::Fill}, {prize}),
       look::bottomBar({button("teamBattle_1074", Blue, [kind] { open(TeamBattleMod{kind, 3}); }),
                        main,
                        button("teamBattle_1015", Blue, [kind] { open(TeamBattleMod{kind}); })})});
}

class TeamSignUpPanel final : public BasePage {
 public:
  explicit TeamSignUpPanel(CorpsWarKind kind) : _kind(kind) {
    _list->setPlaceholder(make<Label>(getLang("teamBattle_1042"), look::quietText()));
  }

  // The tab's `chosen` asks for the sign-up and the last result but not for the stage times, so
  // the page asks for them here.
  void load() override {
    BasePage::load();
    askTime();
  }

 private:
  void registerAll() override {
    on<EventName::CORPS_WAR_NEWS>([this](auto& news) {
      if (news.war == _kind && news.what == EventName::CORPS_WAR_NEWS::Stage) askTime();
    });
    // An answer may list the times of several wars; the one for this war's event is kept. If it is
    // not among them, the earlier time stays, and the page is refreshed all the same.
    on<WarTimesRsp>([this](auto& answer) {
      for (const auto& time : answer.list)
        if (time.event == warEventOf(_kind)) _time = time;
      refresh();
    });
  }

  void askTime() const { request(WarTimesReq{{warEventOf(_kind)}}); }

  NodeRef initUI() override {
    return grow(column({.across = Align::Fill}, {_head, grow(_list), _foot}));
  }

  // Head and foot are boxes that initUI places once. They are emptied before they are filled, or
  // each refresh would add another header and footer.
  void doRefresh() override {
    _head->removeChildren();
    _head->add(signUpHeader(_kind, _time));
    _list->show(corpsWar(_kind).getSignUpCorpsList());
    _foot->removeChildren();
    _foot->add(signUpFooter(_kind));
  }

  const CorpsWarKind _kind;
  WarTime _time;
  const BoxRef _head = column({.across = Align::Fill}, {}),
               _foot = column({.across = Align::Fill}, {});
  // Made together with the panel, so the constructor can already set the placeholder and initUI
  // just puts the list in its place.
  const Ref<List<SignUpCorpsRow>> _list = make<List<SignUpCorpsRow>>(tableStyle, corpsRow);
};

NodeRef memberRow(const MemberSignUpRow& member) {
  const bool isIn = member.state == 1;
  return warTableRow(
      {{std::to_string(member.lv), 80},
       {member.name, 210},
       {formatNumber(double(member.power)), 130},
       {getLang(isIn ? "teamBattle_state1" : "teamBattle_state0"), 160, isIn ? COLOR_2 : COLOR_6}});
}

NodeRef membersHeader(CorpsWarKind kind) {
  const auto& members = corpsWar(kind).getMemberSignUpInfo();
  // Just state 1 counts as signed up, as in memberRow: states 1, 0 and 1 give 2 of 3.
  const auto signedUp = std::ranges::count(members, 1, &MemberSignUpRow::state);
  return column(
      {.across = Align::Fill},
      {row({.height = 56}, {make<Label>(getLang("teamBattle_1009", signedUp, members.size()),
                                        look::bodyText(21, COLOR_5))}),
       warTableHead({{"teamBattle_1011", 80},
                     {"teamBattle_1012", 210},
                     {"teamBattle_1008", 130},
                     {"teamBattle_1013", 160}})});
}

}  // namespace

NodeRef warDeadline(const CorpsWarModel& war, double lastStretch) {
  const auto deadline = war.nextDeadline();
  if (!deadline) return nullptr;
  const auto* key = deadline->isWarStart ? "teamBattle_1088" : "teamBattle_1086";
  // The seconds left are turned into a fixed point in server time: 300 seconds left at 1000 count
  // down to 1300. The text is empty at 0 and outside the last stretch; with a stretch of 1800 it
  // shows at 1799 but not yet at 1800.
  return countdownTo(getServerTime() + deadline->seconds, [=](double left) {
    return left > 0 && left < lastStretch ? getLang(key, formatTime(left)) : std::string();
  });
}

NodeRef warTableHead(const std::vector<WarTableCell>& cells) {
  // Works on a copy, since the text keys are replaced by their translations.
  auto titles = cells;
  for (auto& title : titles) title.text = getLang(title.text);
  return stack({.height = 36}, {tableCells(titles, look::quietText())});
}

NodeRef warTableRow(const std::vector<WarTableCell>& cells) {
  return look::listRow({grow(tableCells(cells, look::bodyText(20)))},
                       look::picture::RowKind::Normal, 56);
}

NodeRef warPrizeRow(CorpsWarKind kind) {
  const auto& war = corpsWar(kind);
  const auto& prize = war.getRewardInfo();
  // A result without items gives no row. A claimed prize keeps its row, with the claim shown as
  // done.
  if (prize.items.empty()) return nullptr;
  return infoRow({.title = getLang("kf_battle_last_result", prize.corpsRank, prize.rank),
                  .under = rewards(prize.items, {.side = 64, .got = war.isRewardClaimed()}),
                  .right = claimButton(war.hasReward() ? Claim::Ready : Claim::Done,
                                       [kind] { corpsWar(kind).reqGetReward(); })});
}

Tab warSignUpTab(CorpsWarKind war) {
  return {.label = "kf_battle_2",
          .page = [war] { return std::make_unique<TeamSignUpPanel>(war); },
          .chosen =
              [war] {
                corpsWar(war).reqSignUpInfo();
                corpsWar(war).reqLastInfo();
              },
          .badge = [war] { return int(corpsWar(war).hasReward()); }};
}

Tab warMembersTab(CorpsWarKind war) {
  // The lambda's return type is deduced without a reference, so the page gets its own copy of the
  // model's rows.
  return {.label = "team_1250",
          .page = listPage([war] { return corpsWar(war).getMemberSignUpInfo(); }, memberRow, "",
                           tableStyle, [war] { return membersHeader(war); }),
          .chosen = [war] { corpsWar(war).reqMemberSignUpInfo(); }};
}

}  // namespace kite
