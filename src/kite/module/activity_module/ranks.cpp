#include "kite/kit/parts/rewards.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/rank_board.h"

namespace kite::activity {
namespace {

using namespace engine;

ActTopRankRsp rankingOf(const ActivityState& state) {
  const auto* ranking = the<ActivityManager>().getActRankInfo(state.id());
  return ranking ? *ranking : ActTopRankRsp();
}

std::int64_t ownRank(const ActivityState& state, const Ranks& ranks) {
  return ranks.rankIn != 0 ? std::max<std::int64_t>(state.param(ranks.rankIn), 0)
                           : rankingOf(state).selfRank.rank;
}

NodeRef hintOf(const ActivityState& state, const Ranks& ranks) {
  const auto least = state.common().wuziban;
  if (least <= 0 || ranks.hint.empty()) return nullptr;
  return row({.padding = {0, 4}},
             {richText(getLang(ranks.hint, colored(amountText(least), COLOR_5, COLOR_7)))});
}

class RankingPage final : public ActivityPage {
 public:
  RankingPage(const Context& context, const Ranks& ranks) : ActivityPage(context), _ranks(ranks) {}

 private:
  NodeRef initUI() override {
    return grow(column({.across = Lie::Fill}, {hintOf(state(), _ranks), grow(_board)}));
  }

  void doRefresh() override {
    const auto ranking = rankingOf(state());
    const auto& self = ranking.selfRank;
    const auto score = self.value1 != 0 ? self.value1 : state().param(_ranks.scoreIn);
    const auto lineOf = [isOfCorps = _ranks.isOfCorps, ownId = self.id](const RankData& row) {
      return RankLine{.rank = row.rank,
                      .name = row.name,
                      .playerId = isOfCorps ? 0 : row.id,
                      .cells = {std::to_string(row.level), amountText(row.value1)},
                      .isOwn = row.id == ownId};
    };
    _board->show({.nameTitle = _ranks.isOfCorps ? "rank_team_name" : "rank_role_name",
                  .columns = {{"common_lv", 80}, {_ranks.scoreTitle, 120}},
                  .lines = rankLines(ranking.rankList, lineOf),
                  .own = RankLine{.rank = self.rank,
                                  .name = self.name,
                                  .cells = {std::to_string(self.level), amountText(score)}},
                  .cap = _ranks.cap,
                  .action = rankClaimButton(state(), _ranks),
                  .none = "cityBattle_1070"});
  }

  const Ranks& _ranks;
  const Ref<RankBoard> _board = make<RankBoard>();
};

NodeRef standing(const ActivityState& state, const Ranks& ranks) {
  const auto rank = rankText(ownRank(state, ranks), ranks.cap);
  auto texts =
      column({.gap = 4, .across = Lie::Start},
             {richText(getLang("activity_1210", colored(rank, COLOR_5)), look::bodyText(20)),
              ranks.scoreIn == 0
                  ? nullptr
                  : richText(getLang(ranks.ownScore, amountText(state.param(ranks.scoreIn))))});
  return look::panel(
      {.padding = {16, 12}, .across = Lie::Fill},
      {row({.gap = 8}, {grow(texts), ranks.fullRanking ? wayButton(ranks.fullRanking) : nullptr,
                        rankClaimButton(state, ranks)})});
}

}  // namespace

NodeRef rankClaimButton(const ActivityState& state, const Ranks& ranks) {
  if (ranks.claimKey == 0) return nullptr;
  const auto status = std::clamp<std::int32_t>(rankRewardStatus(state, ranks), 0, ActClaimed);
  const auto send = [id = state.id(), key = ranks.claimKey] {
    the<ActivityManager>().reqActRewardDrawReq(id, key);
  };
  auto button = claimButton(Claim(status), send, {.claim = getLang("common_10014")});
  button->setName("rankReward");
  return button;
}

NodeRef bandsNode(const Context& context, const Ranks& ranks) {
  const auto& state = context.state;
  const auto holders = rankingOf(state).rankList;
  Nodes rows{standing(state, ranks), hintOf(state, ranks)};
  for (auto& [band, reward, chiefReward] : bandsOf(state, ranks)) {
    BandRow row{.band = band, .rewards = std::move(reward), .ownRank = ownRank(state, ranks)};
    row.chiefRewards = std::move(chiefReward);
    if (band.isSingle() && band.first <= 3) {
      const auto holder = std::ranges::find(holders, band.first, &RankData::rank);
      row.holder = holder != holders.end() ? holder->name : getLang("chess_0015");
    }
    rows.push_back(bandRow(std::move(row)));
  }
  return column({.gap = 8, .across = Lie::Fill}, std::move(rows));
}

std::unique_ptr<ActivityPage> rankingPage(const Context& context, const Ranks& ranks) {
  return std::make_unique<RankingPage>(context, ranks);
}

}  // namespace kite::activity
