// What the peak war pays, and what of it the player has earned.
#include "kite/event/war/peak_war.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/war/event_state.h"
#include "kite/message/war/open_day.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/node_page.h"
#include "kite/module/rank_board.h"
#include "kite/module/war_module/peak_war_parts.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// The day decides which rows of the reward tables apply. It is read whenever a page is built, so
// the answer to the request for the day corrects pages that were drawn earlier.
std::int32_t today() { return the<EventState>().getKfActOpenDay(KfzEvent::PeakWar); }

// What the reward is for, as far as it is known.
std::string reasonFor(std::int32_t reward) {
  const auto& result = topWar().getResult();
  // Each reward is explained from another part of the same result, so the text may say that the
  // player took no part while the row still stands.
  switch (reward) {
    case QualifierReward:
      return getLang(result.preselectType == 1   ? "topWar_has_qualified"
                     : result.preselectType == 2 ? "topWar_has_tried"
                                                 : "topWar_no_part");
    case BattleReward:
      return getLang("topWar_battles", result.wins, result.losses);
    case CorpsReward:
      // A place wins over the battles: corpsType 2 reads "topWar_place_2" whatever the wins are.
      // Without a place, 0 wins and 0 losses mean no part, and a single battle is enough for
      // "topWar_left".
      return getLang(result.corpsType != 0 ? "topWar_place_" + std::to_string(result.corpsType)
                     : result.wins + result.losses == 0 ? "topWar_no_part"
                                                        : "topWar_left");
    // A reward that is not named above is explained by the merit rank, so a new kind of reward
    // needs its own case.
    default:
      return getLang("rank_my_rank", rankText(result.meritRank));
  }
}

// Joins three sources by the reward's number: the items computed from result and day, the reason,
// and the claim state. The state is cast straight to Claim, so the values of that enum must match
// the numbers that getRewardState returns. The same number goes back in the request when the
// button is pressed.
NodeRef ownReward(std::int32_t reward) {
  const auto items = peakWarReward(reward, topWar().getResult(), today());
  return infoRow({.title = getLang("topWar_reward_" + std::to_string(reward)),
                  .text = reasonFor(reward),
                  .under = items.empty() ? nullptr : rewards(items, {.side = 64, .gap = 8}),
                  .right = claimButton(Claim(topWar().getRewardState(reward)),
                                       [reward] { topWar().reqPeakWarRewardsGetReq(reward); })});
}

// The order of peakWarRewards is the order of the rows.
NodeRef ownRewards() {
  Nodes rows;
  for (const auto reward : peakWarRewards) rows.push_back(ownReward(reward));
  rows.push_back(note(getLang("topWar_rewards_note")));
  return pageOf(std::move(rows));
}

// Row is the config type whose rows are listed. It must have a title key and an award, and the day
// filters the rows before they are drawn.
template <class Row>
NodeRef table(const char* text) {
  Nodes rows{note(getLang(text))};
  for (const auto& row : peakRewardRows<Row>(today()))
    rows.push_back(infoRow(
        {.title = getLang(row.title), .under = rewards(row.award, {.side = 68, .gap = 8})}));
  return pageOf(std::move(rows));
}

// Unlike the other tables, this one has bands of ranks instead of titles. Each row is given the
// player's merit rank as well, so that it can be matched with the band.
NodeRef meritTable() {
  Nodes rows{note(getLang("topWar_merit_note"))};
  for (const auto& row : peakRewardRows<DFDJgongjiCfg>(today()))
    rows.push_back(bandRow(
        {.band = row.rank, .rewards = row.award, .ownRank = topWar().getResult().meritRank}));
  return pageOf(std::move(rows));
}

// The first tab shows what the player has earned, and the others list what can be earned. The
// "topWar_reward_" labels use the same numbered keys as the titles in ownReward, so both pages
// name a reward alike.
class TopWarRewardsModule final : public TabUIModule {
  int firstTab() const override { return loadData<TopWarRewardsMod>().index; }

  std::vector<Tab> getTabs() override {
    setTitle(getLang("topWar_rewards"));
    return {
        {"topWar_own", scrollPage(ownRewards)},
        {"topWar_reward_3", scrollPage([] { return table<DFDJteamrankCfg>("topWar_corps_note"); })},
        {"topWar_reward_4", scrollPage(meritTable)},
        {"topWar_reward_2", scrollPage([] { return table<DFDJzhandouCfg>("topWar_battle_note"); })},
        {"topWar_reward_1",
         scrollPage([] { return table<DFDJyuxuanCfg>("topWar_qualifier_note"); })}};
  }

  // The day, the rewards and the finals' rewards come in separate answers. Each one redraws the
  // window, so they may arrive in any order.
  void doLoad() override {
    the<EventState>().reqKfActOpenDayReq(KfzEvent::PeakWar);
    topWar().reqPeakWarRewardsInfoReq();
    topWar().reqPeakWarFinalsRewardsInfoReq();
    TabUIModule::doLoad();
  }

  void registerAll() override {
    refreshOn<KfActOpenDayRsp, PeakWarRewardsInfoRsp, PeakWarFinalsRewardsInfoRsp>();
    // A change of stage can change what has been earned. There is no refresh here, since the
    // answer to this request brings it.
    on<KfzStateNotify>([] { topWar().reqPeakWarFinalsRewardsInfoReq(); });
  }
};
const ModuleRow<TopWarRewardsModule, TopWarRewardsMod> window;

}  // namespace
}  // namespace kite
