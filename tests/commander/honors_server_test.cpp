/*
 * Plays achievements, ranks, titles, uniforms and the key lottery against a local server through a
 * phone, which asks and gets answers or a refusal code. Cheat requests bring a player quickly to
 * the state that a test needs; the effects are then read from the server's own role and not only
 * from the answers. Refused requests are part of each test, as they show that nothing is paid or
 * shown too early or twice. Time moves only by server.pass.
 */
#include "kite/config/equip/key_lottery.h"
#include "kite/message/commander/achievement.h"
#include "kite/message/commander/fashion.h"
#include "kite/message/commander/title.h"
#include "kite/message/equip/key_lottery.h"
#include "kite/message/service/cheat.h"
#include "server/deeds.h"
#include "server/phone.h"

namespace server {
namespace {

struct HonorsServer : testing::Test {
  // Looks the role up anew at each call. Tests copy single numbers from it before a request to
  // compare them afterwards.
  const Role& role() const { return roleAt(server.world(), anna.id); }
  LocalServer server;
  Phone anna{server, "anna"};
};

TEST_F(HonorsServer, PaysEachTierAndStageOnceItIsReached) {
  EXPECT_NE(anna.ask(AchieveDrawReq{1, 1001}).refusal(), 0);
  // 1500 attacks reach all five tiers of family 1 at once, and they wait as five separate prizes.
  EXPECT_EQ(anna.ask(CheatReq{"deed BaseAttacked 1500"}).get<AchieveHintNotify>().num1, 5);
  anna.ask(CheatReq{"deed BaseBeaten 800"});
  const auto gold = role().jinBi;
  for (std::int32_t place = 1; place <= 5; ++place) {
    // Asked before the draws of each round, so even the 8 prizes taken before the last round don't
    // reach the stage. All 10 bring the 200 points.
    EXPECT_NE(anna.ask(AchievePointDrawReq{1}).refusal(), 0);
    for (const std::int32_t family : {1, 2})
      anna.ask(AchieveDrawReq{family, family * 1000 + place}).get<AchieveDrawRsp>();
  }
  EXPECT_EQ(anna.ask(AchieveInfoReq{}).get<AchieveInfoRsp>().point, 200);
  EXPECT_EQ(anna.ask(AchievePointDrawReq{1}).get<AchieveHintNotify>().num2, 0);
  EXPECT_NE(anna.ask(AchieveDrawReq{1, 1001}).refusal(), 0);
  EXPECT_NE(anna.ask(AchievePointDrawReq{1}).refusal(), 0);
  // The sum covers the ten tiers and the stage, so a refused or repeated draw that still paid
  // would show here.
  EXPECT_EQ(role().jinBi, gold + 600);
}

TEST_F(HonorsServer, GivesAServerFirstToOnePlayerOnly) {
  Phone boris(server, "boris");
  // The order matters: boris reaches level 50 first. Anna is refused although she has the level
  // and asks before he collects.
  for (auto* phone : {&boris, &anna}) phone->ask(CheatReq{"setLevel 50"});
  EXPECT_NE(anna.ask(AchieveDrawReq{33, 33001}).refusal(), 0);
  EXPECT_EQ(boris.ask(AchieveDrawReq{33, 33001}).refusal(), 0);
}

TEST_F(HonorsServer, PromotesByMeritAndLevel) {
  const auto troops = role().daiBing;
  // Rank needs both values. 599 merit gives rank 2, level 14 lifts it to 3, and the 600th merit to
  // 4. Then 9000 more change nothing while the level stays. Each rank adds 5 troops, so rank 4 has
  // 15 more.
  const std::pair<const char*, std::int64_t> steps[] = {
      {"addJunGong 599", 2}, {"setLevel 14", 3}, {"addJunGong 1", 4}, {"addJunGong 9000", 4}};
  for (const auto& [line, rank] : steps) {
    anna.ask(CheatReq{line});
    EXPECT_EQ(std::pair(role().junXian, role().daiBing), std::pair(rank, troops + 5 * (rank - 1)))
        << line;
  }
}

TEST_F(HonorsServer, LetsAPlayerShowOnlyWhatWasEarned) {
  // Sends the three requests anew at each call, in the order written. The second call therefore
  // also puts on what the level has earned.
  const auto refusals = [&] {
    return std::array{anna.ask(ChengHaoJdSetReq{1}).refusal(),
                      anna.ask(PlayerNameBoxSetReq{2}).refusal(),
                      anna.ask(PlayerChatBoxSetReq{2}).refusal()};
  };
  EXPECT_EQ(refusals(),
            (std::array{Code::TitleNotEarned, Code::FashionNotOwned, Code::FashionNotOwned}));
  anna.ask(CheatReq{"setLevel 22"});
  EXPECT_EQ(refusals(), (std::array{0, 0, 0}));
  EXPECT_EQ(std::tuple(role().chengHao, role().mingZiKuang, role().qiPao), std::tuple(1, 2, 2));
  EXPECT_EQ(anna.ask(ChengHaoDetailReq{1}).get<ChengHaoRedPointNotify>().num, 0);
}

TEST_F(HonorsServer, TakesAUniformBackWhenItsDaysAreOver) {
  const auto power = role().zhanDouLi;
  EXPECT_EQ(anna.ask(FashionUseReq{2}).refusal(), Code::FashionNotOwned);
  anna.ask(FashionExchangeReq{2});
  anna.ask(FashionUseReq{2});
  EXPECT_GT(role().zhanDouLi, power);
  EXPECT_NE(anna.ask(FashionExchangeReq{2}).refusal(), 0);
  // One second past the seven days, so that the uniform has surely ended.
  server.pass(7 * 86400 + 1);
  EXPECT_EQ(describe(anna.ask(FashionInfoReq{}).last<FashionInfoRsp>()),
            describe(FashionInfoRsp{}));
  EXPECT_EQ(role().zhanDouLi, power);
}

TEST_F(HonorsServer, HandsOutEachLotteryPrizeOnceWithItsMultiplier) {
  constexpr std::int64_t boards = 20, price = 25;
  anna.ask(CheatReq{"addItem 70800001 " + std::to_string(boards * price - 1)});  // one is free
  for (int board = 0; board < boards; ++board) {
    // Lists of counts, as one item may lie on a board more than once. They are sorted before the
    // comparison because the draws come in another order.
    std::map<std::int32_t, std::vector<std::int64_t>> onShow, won;
    for (const auto& prize :
         anna.ask(CmderEquipLotteryInfoReq{}).get<CmderEquipLotteryInfoRsp>().itemList)
      onShow[prize.itemId].push_back(prize.count);
    EXPECT_NE(anna.ask(CmderEquipLotteryDrawReq{1}).refusal(), 0) << "not shuffled yet";
    anna.ask(CmderEquipLotteryRelocateReq{});
    std::int32_t last = 0, beforeLast = 0;
    for (std::int32_t place = 1; place <= 9; ++place) {
      EXPECT_NE(anna.ask(CmderEquipLotteryResetReq{}).refusal(), 0) << "chests are left";
      const auto prize =
          anna.ask(CmderEquipLotteryDrawReq{place}).get<CmderEquipLotteryDrawRsp>().item;
      // A multiplier is itself paid as shown. Other prizes are divided by what the two draws
      // before them give, which leads back to the count on the board: 10 shown and doubled arrive
      // as 20, and 20 / 2 is 10.
      const bool isMultiplier = prizeMultiplier(prize.itemId, 0) > 1;
      won[prize.itemId].push_back(prize.count /
                                  (isMultiplier ? 1 : prizeMultiplier(last, beforeLast)));
      // Moves both along: beforeLast takes the old last, and last takes the new prize.
      beforeLast = std::exchange(last, prize.itemId);
      EXPECT_NE(anna.ask(CmderEquipLotteryDrawReq{place, PayGoldForKeys}).refusal(), 0);
    }
    EXPECT_EQ(prizeMultiplier(last, 0), 1) << "nothing is left to multiply";
    for (auto* prizes : {&onShow, &won})
      for (auto& [item, counts] : *prizes) std::ranges::sort(counts);
    EXPECT_EQ(won, onShow);
    EXPECT_EQ(anna.ask(CmderEquipLotteryResetReq{}).refusal(), 0);
  }
  // The 499 keys added and the free one make 500, and all are counted as spent.
  EXPECT_EQ(counted(look(server.world(), anna.id), measure(Deed::Spent, GameDef::ITEM_LOTTERY_KEY)),
            boards * price);
}

TEST_F(HonorsServer, AMultiplierOfTheLotteryWaitsOvernight) {
  anna.cheat("addItem 70800001 50");
  std::int32_t last = 0;
  for (int day = 0; day < 40; ++day) {
    const auto prizes =
        anna.ask(CmderEquipLotteryInfoReq{}).get<CmderEquipLotteryInfoRsp>().itemList;
    // A chest with drawIdx 0 is still closed. One is left even on a kept board, since a multiplier
    // is not the last prize.
    const auto closed = std::ranges::find(prizes, 0, &LotteryPrize::drawIdx);
    const bool isNew = std::ranges::none_of(prizes, &LotteryPrize::drawIdx);
    // A board begun yesterday is replaced overnight, unless its last prize was a multiplier that
    // still waits for a draw. On day 0 last is 0, which multiplies by 1, so a new board is
    // expected.
    EXPECT_EQ(isNew, prizeMultiplier(last, 0) == 1) << "on day " << day;
    anna.ask(CmderEquipLotteryRelocateReq{});
    last = anna.ask(CmderEquipLotteryDrawReq{closed->sortType})
               .get<CmderEquipLotteryDrawRsp>()
               .item.itemId;
    server.pass(secondsOfDay);
  }
}

}  // namespace
}  // namespace server
