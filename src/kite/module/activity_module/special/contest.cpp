/*
 * Draws the contest from two sources: the activity state holds the player's points and the status
 * of the rewards, and the shared standings hold the lists of servers and players. The standings
 * are requested when the activity is selected and when the ranking page loads, and the views read
 * them back through standings(). ContestRanking puts the leading server, its reward and the gap to
 * the next place above a board of players, while rivals lists the servers in two columns. One
 * static ViewRow ties the page, the part and the badge to the activity.
 */
#include "kite/rule/activity/special/contest.h"

#include "kite/event/activity/rank.h"
#include "kite/game/game.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/activity/activity_services.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/module/rank_board.h"
#include "kite/rule/activity/special/ids.h"

// The contest between servers: who takes part, and the ranking of all their players.
namespace kite::activity {
namespace {

using namespace engine;
using GameDef::YYHD_ACT_12154_ID;

// This hands out a reference to what the service holds, so a caller that wants to change a list
// has to copy it first, as doRefresh does.
const ActTopRankFormSyncRsp& standings() {
  return the<ActivityServices>().getActTopRankFormSyncInfo();
}

// The detail knows the points of the player's server sooner than the standings.
NodeRef rival(const ActServerScore& server, std::int64_t ownPoints, float width) {
  // The player's server is recognised by its name. It shows the larger of the two figures: 500 in
  // the standings and 620 in the detail give 620, and an older detail cannot lower it. Other
  // servers have only the figure of the standings.
  const bool isOwn = server.value == standings().srvName;
  const auto points =
      getLang("activity_1078", amountText(isOwn ? std::max(server.key, ownPoints) : server.key));
  return look::listRow(
      {look::item(isOwn ? 5 : 3, "flying-flag", {}, 48),
       grow(column({.gap = 2, .across = Align::Start},
                   {make<Label>(server.value, look::bodyText(20, isOwn ? COLOR_5 : COLOR_1)),
                    make<Label>(points, look::fitted(points, look::quietText(17), width))})),
       isOwn ? look::festive::tag(getLang("act12154_own"), look::ButtonKind::Green,
                                  look::type::smallest)
             : nullptr},
      isOwn ? look::picture::RowKind::New : look::picture::RowKind::Normal, 70);
}

// The points that are earned after this time no longer count.
NodeRef timeLeft(const ActivityState& state) {
  const auto end = double(state.icon.time2);
  // The end is tested twice: a time that has already passed gets a plain label without a
  // countdown, and a countdown that runs out while the page is open changes to the same text.
  auto left = getServerTime() >= end ? make<Label>(getLang("activity_1756"))
                                     : countdownTo(end, [](double seconds) {
                                         return seconds > 0
                                                    ? getLang("activity_1747", formatTime(seconds))
                                                    : getLang("activity_1756");
                                       });
  left->setStyle(look::bodyText(17));
  return look::festive::timeTag(left);
}

NodeRef slogans(const ActivityState& state) {
  return framed({row({.gap = 8}, {make<Label>(getLang("activity_1745"), look::titleText(26)),
                                  make<Label>(getLang("activity_1748"), look::titleText(26))}),
                 note(getLang("activity_1746")), row({timeLeft(state)})});
}

NodeRef rivals(const Context& context) {
  Nodes servers;
  // Each server gets half the width because of the two columns, and the 120 are kept for what
  // stands beside its texts.
  const float width = context.width / 2 - 120;
  for (const auto& server : standings().scoreList)
    servers.push_back(rival(server, context.state.param(2), width));
  return below({slogans(context.state), look::sectionHead(getLang("activity_1749")),
                inColumns(std::move(servers), 2), look::sectionHead(getLang("activity_1750"))});
}

void askForStandings() { request(ActTopRankFormSyncReq{}); }

class ContestRanking final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

  void load() override {
    // Once the activity has stopped, no request is sent and the page draws whatever the service
    // still holds.
    if (the<ActivityManager>().isRunning(id())) askForStandings();
    ActivityPage::load();
  }

 private:
  NodeRef initUI() override { return grow(column({.across = Align::Fill}, {_head, grow(_board)})); }

  void doRefresh() override {
    const auto& rows = standings().rankList;
    // The player's own row is the one with 1 in value3; neither name nor id is compared.
    const auto own = std::ranges::find(rows, 1, &RankData::value3);
    // The points come from the detail even if the list has a row for the player, so the heading
    // and the player's own line show the same figure.
    const auto points = state().param(1);
    const auto& player = the<RoleManager>();
    RankLine line{.name = getLang("activity_1753", player.getRoleName(), player.getLevel()),
                  .cells = {std::to_string(player.getLevel()), standings().srvName, ""}};
    // This has to happen before showLeader, because the gap to the next place is worked out from
    // the rank. A player who is not in the list keeps the default rank of RankLine.
    if (own != rows.end()) line.rank = own->rank;
    // The cell was left empty above, so the points have to remain the last column.
    line.cells.back() = amountText(points);
    showLeader(points, pointsToNext(rows, line.rank, points));
    constexpr std::size_t listed = 20;
    // The list is shortened in a copy, after pointsToNext has seen all rows, so a player far below
    // the listed ones still gets a gap. The minimum keeps resize from adding blank rows: 35 become
    // 20, but 7 stay 7.
    auto shown = rows;
    shown.resize(std::min(shown.size(), listed));
    const auto lineOf = [](const RankData& row) {
      return RankLine{.rank = row.rank,
                      .name = row.name,
                      .playerId = row.id,
                      .cells = {std::to_string(row.level), row.value2, amountText(row.value)}};
    };
    _board->show({.nameTitle = "rank_role_name",
                  .columns = {{"common_lv", 56}, {"act12154_server", 90}, {"common_score", 104}},
                  .lines = rankLines(std::move(shown), lineOf),
                  .own = line,
                  .action = rankClaimButton(state(), *state().activity().ranks()),
                  .none = "cityBattle_1070"});
  }

  // The first of several equal ones leads; without any points nobody does.
  void showLeader(std::int64_t points, std::int64_t gap) {
    _head->removeChildren();
    const auto& servers = standings().scoreList;
    const auto best = std::ranges::max_element(servers, {}, &ActServerScore::key);
    // The list may be empty, and then max_element returns end(), so this has to be tested before
    // the key is read.
    const bool isLed = best != servers.end() && best->key > 0;
    const Goal prize = goalWithKey(state(), serverReward);
    // The status is cast straight to a Chest, so the values of the two have to match. Anything
    // above ActClaimed is drawn like ActClaimed.
    auto chest = chestPicture(Chest(std::min<std::int32_t>(prize.status, ActClaimed)), 84);
    chest->setName("serverReward");
    onTap(*chest, [prize] {
      // It stays empty unless the reward can be claimed, and the sheet then receives no action.
      // The goal is captured by value because the local is gone by the time of the tap.
      std::function<void()> take;
      if (prize.status == ActClaimable) take = [prize] { claim(YYHD_ACT_12154_ID, prize); };
      rewardSheet(getLang("siege_24"), {{getLang("act12154_server_reward"), prize.reward}}, take);
    });
    auto texts =
        column({.gap = 4, .across = Align::Start},
               {make<Label>(getLang("activity_1752"), look::quietText()),
                make<Label>(isLed ? best->value : getLang("common_10068"), look::titleText(30)),
                make<Label>(getLang("activity_1078", amountText(isLed ? best->key : 0)),
                            look::bodyText(18, COLOR_5))});
    auto bands = look::button(getLang("siege_24"), [this] { showBands(); },
                              {.kind = look::ButtonKind::Blue, .width = 130});
    bands->setName("rankRewards");
    _head->add(framed(
        {row({.gap = 14}, {chest, grow(texts), bands}),
         gap > 0 ? note(getLang("activity_1758", amountText(points), getLang("activity_1757", gap)))
                 : nullptr}));
  }

  void showBands() {
    CommonRankRewardMod rewards;
    for (const auto& [band, reward, chief] : bandsOf(state(), *state().activity().ranks()))
      rewards.rewardArr.push_back({bandText(band), reward});
    open(std::move(rewards));
  }

  const BoxRef _head = column({.padding = {14, 10}, .across = Align::Fill}, {});
  const Ref<RankBoard> _board = make<RankBoard>();
};

// The rewards of the ranking open with the final standings.
int waitingOn(const ActivityState& state, const std::string& tab) {
  // Without a 1 in param 3 there is no badge, even if a status is already claimable. After that,
  // the two comparisons add up to 0, 1 or 2.
  if (tab != contestRankTab || state.param(3) != 1) return 0;
  return (state.status(contestRankReward) == ActClaimable) +
         (state.status(serverReward) == ActClaimable);
}

const ViewRow contest(YYHD_ACT_12154_ID, {.pages = {{contestRankTab, pageOf<ContestRanking>}},
                                          .parts = {{"rivals", rivals}},
                                          .badge = waitingOn,
                                          .selected = [](auto&) { askForStandings(); }});

}  // namespace
}  // namespace kite::activity
