/*
 * Asks a local server through a phone and checks the campaign's refusals, prices, rewards and
 * daily changes. Two requests made for these tests frame the real ones: StandReq puts the player
 * at a chosen point, and RoleReq reads the role back. Time moves only when a test calls pass or
 * restart, both in seconds. After a restart a new phone with the same name finds the same player.
 */
#include "campaigner.h"
#include "kite/core/random.h"
#include "kite/data/layout.h"
#include "kite/message/armory/armory.h"
#include "kite/message/bag/bag.h"
#include "kite/message/service/vip.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/campaign/chapter.h"
#include "server/pay.h"
#include "server/phone.h"

namespace server {
namespace {

constexpr std::int32_t colossus = 11010004;

// Puts the player somewhere in the campaign, with units that win every battle.
struct StandReq {
  std::vector<ChapterInfo> chapters;
  std::int64_t level = 15, energy = 100, gold = 5000;
};
struct RoleReq {};
struct RoleRsp {
  Role role;
  std::int64_t firstChapterPassed = 0;
};
const Feature stand([] {
  answer<StandReq>([](Player& p, auto& m) {
    // Empties the campaign first and sets the stock instead of adding to it, so nothing from an
    // earlier case reaches the next one.
    p.get<Campaign>() = {};
    for (const auto& chapter : m.chapters) p.get<Campaign>().chapters[chapter.chapterId] = chapter;
    p.role.dengJi = m.level, p.role.nengLiang = m.energy, p.role.jinBi = m.gold;
    p.get<Armory>().stock[colossus] = 10000;
  });
  answer<RoleReq>([](Player& p, auto&) { return RoleRsp{p.role, owned(p, NeedKind::Chapter, 1)}; });
});

// Fills all six places with 100 units each.
FightReq strong(std::int32_t battleId) {
  FightReq request{.id = battleId};
  for (std::int32_t place = 1; place <= 6; ++place)
    request.fightUnit.push_back({place, colossus, 100});
  return request;
}

struct Campaigns : testing::Test {
  // Brings back the usual config after tests that replace a table. It stands in the destructor so
  // that it also runs when a check fails.
  ~Campaigns() override { useResources("res"); }
  Role role() { return anna.ask(RoleReq{}).get<RoleRsp>().role; }
  // Joins role, chapters, attempts and weapons into one string, so a single comparison notices a
  // change in any of them.
  std::string belongings() {
    return frame(role()) + frame(anna.ask(ChapterListReq{}).get<ChapterListRsp>()) +
           frame(anna.ask(ChapterCountReq{}).get<ChapterCountRsp>()) +
           frame(anna.ask(WeaponInfoReq{}).get<WeaponInfoRsp>());
  }
  // Checks the code and also that nothing was taken or given. A server that charged before it
  // refused would fail the second comparison.
  void expectRefusal(const auto& request, std::int32_t code) {
    const auto before = belongings();
    EXPECT_EQ(anna.ask(request).refusal(), code) << describe(request);
    EXPECT_EQ(belongings(), before);
  }

  // Must stand before the phone, which is built with a reference to it and has to be destroyed
  // first.
  LocalServer server;
  Phone anna{server, "anna"};
  const ChapterInfo allOfExpedition = won(expedition, {3, 3, 3, 3}, 1);
};

TEST_F(Campaigns, RefuseWhatTheMapDoesNotOfferAndChangeNothing) {
  const struct {
    StandReq stand;
    FightReq request;
    // Rows without a code of their own expect BattleClosed.
    std::int32_t code = Code::BattleClosed;
  } cases[] = {
      {{}, strong(7), Code::Impossible},
      {{}, {.type = TowerFight, .id = 1301}, Code::BattleClosed},
      {{}, {.type = 99, .id = 1301}, Code::Impossible},
      {{}, {.id = 1301}, Code::NoTroop},
      {{.energy = 0}, strong(1301), Code::NoEnergy},
      {{}, strong(1302)},
      {{{won(1, {3, 3, 3})}}, strong(1311)},
      {{{won(1, std::vector(11, 3))}}, strong(1311), Code::BattleWon},
      {{}, strong(1401)},
      {{{{2, 1}}, 10}, strong(1501)},
      {{{won(expedition, {3, 3, 3, 2}, 1)}}, strong(91011)},
      {{{allOfExpedition}}, strong(9101), Code::Impossible},
      {{{allOfExpedition}}, strong(91012)},
      {{{allOfExpedition, won(fog, {2})}}, strong(91021)},
  };
  // Two pairs show the limits best. Battle 1311 is closed after three victories, and counts as won
  // once the eleventh entry, its own, has three stars. Fog stays closed while the expedition lacks
  // one star, and then part 91012 still waits for 91011.
  for (const auto& [where, request, code] : cases) {
    anna.ask(where);
    expectRefusal(request, code);
  }
}

TEST_F(Campaigns, ChargeForADefeatAndPayOnlyForAVictory) {
  anna.ask(StandReq{.chapters = {won(1, std::vector(9, 1))}, .energy = 7});
  const Role before = role();
  const FightReq weak{.id = 1310, .fightUnit = {{1, Armory::firstSquad, 1}}};
  EXPECT_EQ(anna.ask(weak).get<FightResV2>().result, 0);
  // A fight takes 5 energy, or what is left if that is less: the defeat brings 7 down to 2, and
  // the victory below takes the last 2.
  EXPECT_EQ(role().nengLiang, 2);
  EXPECT_EQ(role().tie, before.tie);

  const auto heard = anna.ask(strong(1310));
  const auto items = heard.get<FightResV2>().fightReward.itemList;
  EXPECT_EQ(heard.back().opcode, opcodeOf<ChapterFinishNotify>());
  EXPECT_EQ(role().nengLiang, 0);
  EXPECT_EQ(role().jingYan, items.at(0).count);
  EXPECT_EQ(role().tie, before.tie + items.at(1).count);
  EXPECT_TRUE(anna.ask(RoleReq{}).get<RoleRsp>().firstChapterPassed);

  // The hour also brings back some energy, without which the fights below would be refused.
  server.restart(3600);
  Phone again(server, "anna");
  EXPECT_TRUE(again.ask(strong(1310)).all<ChapterFinishNotify>().empty());
  EXPECT_EQ(again.ask(strong(1401)).get<FightResV2>().fightReward.star, 3);
}

TEST_F(Campaigns, GiveEachStarBoxOnce) {
  anna.ask(StandReq{{won(1, {3, 3, 3})}});
  // Nine stars reach box 1 only. Boxes 0 and 4, a chapter not begun and one that does not exist
  // get the same refusal as box 2.
  for (auto [chapterId, box] : {std::pair{1, 2}, {1, 0}, {1, 4}, {2, 1}, {77, 1}})
    expectRefusal(ChapterStarRewardReq{chapterId, box}, Code::TooFewStars);
  const auto iron = role().tie;
  anna.ask(ChapterStarRewardReq{1, 1}).get<ChapterStarRewardRsp>();
  EXPECT_GT(role().tie, iron);
  expectRefusal(ChapterStarRewardReq{1, 1}, Code::BoxClaimed);
}

TEST_F(Campaigns, SpendSellAndRenewAttempts) {
  // One gold short of the price of 50. Chapter 1 has no attempts to sell, whatever the player
  // owns.
  anna.ask(StandReq{.chapters = {{1, 1}}, .gold = 49});
  expectRefusal(ChapterCountBuyReq{2}, Code::NoGold);
  expectRefusal(ChapterCountBuyReq{1}, Code::Impossible);
  // No energy on purpose: these battles use up attempts instead, five of them, counted down from 4
  // to 0.
  anna.ask(StandReq{.chapters = {{1, 1}}, .energy = 0, .gold = 500});
  for (int left = 4; left >= 0; --left)
    EXPECT_EQ(anna.ask(strong(2201)).get<ChapterCountNotify>().countInfo.curCount, left);
  expectRefusal(strong(2201), Code::NoAttempts);

  const auto heard = anna.ask(ChapterCountBuyReq{2});
  EXPECT_EQ(heard.get<ChapterCountNotify>().countInfo.curCount, 5);
  EXPECT_EQ(heard.back().opcode, opcodeOf<ChapterCountBuyRsp>()) << "after the new count";
  EXPECT_EQ(role().jinBi, 450);
  expectRefusal(ChapterCountBuyReq{2}, Code::NoMoreAttemptsSold);

  // Uses one attempt, so that the full count on the next day comes from the renewal and not from
  // the purchase.
  anna.ask(strong(2201));
  server.pass(86400);
  EXPECT_EQ(describe(anna.ask(ChapterCountReq{}).get<ChapterCountRsp>().chapterCountList.at(0)),
            describe(ChapterCountInfo{2, 5, 5, 0}));
}

TEST_F(Campaigns, GiveAFoggyStarOnlyOnTheTermsOfItsPart) {
  // It wins, but not with its first salvo. Most of its fallen are only injured, and count too.
  const FightReq request{.id = 91011, .fightUnit = {{1, colossus, 35}, {2, colossus, 35}}};
  const struct {
    std::string condition;
    std::int32_t before, after;
  } cases[] = {{"{3}", 0, 1},           {"{3}", 2, 2},          {"{1, 500}", 0, 0},
               {"{1, 9000}", 0, 1},     {"{2, 9000, 0}", 0, 0}, {"{2, 0, 30}", 0, 0},
               {"{2, 9000, 30}", 0, 1}, {"{3}, {1, 0}", 0, 0}};
  // A {3} is met by any victory, and a star already held is not lowered. Of the losses allowed by
  // {1, n}, 500 are too few and 9000 enough. For {2, ...} both numbers must hold, as a 0 in either
  // place fails. The last row shows that one unmet condition is enough to deny the star.
  for (const auto& [condition, before, after] : cases) {
    replaceConfig("MiWuZhanYiCfg",
                  "{[9101] = {ziguanqia_id = {91011}}, [91011] = {zhangjie_id = 1051, "
                  "muguanqia_id = 9101, monster_id = 91011, condition = {" +
                      condition + "}}}");
    anna.ask(StandReq{{allOfExpedition, won(fog, {before})}});
    // Gives every row the same fight, so only the condition can make the difference.
    seedRandom(1);
    const auto result = anna.ask(request).get<FightResV2>();
    EXPECT_EQ(result.result, 1);
    EXPECT_EQ(result.foggyStar, after) << condition;
  }
}

TEST_F(Campaigns, OpenAPartOnItsDayCountedFromTheFirstStart) {
  replaceConfig("MiWuZhanYiCfg",
                "{[9101] = {ziguanqia_id = {91011}}, [91011] = {zhangjie_id = 1051, "
                "muguanqia_id = 9101, monster_id = 91011, openday = 3}}");
  anna.ask(StandReq{{allOfExpedition}});
  // The day of the start counts as day 1. This makes it day 2, too early for an openday of 3, and
  // the restart below adds the missing day, which also shows that the first start is stored.
  server.pass(86400);
  expectRefusal(strong(91011), Code::BattleClosed);
  server.restart(86400);
  Phone again(server, "anna");
  EXPECT_EQ(again.ask(OpenDaysReq{}).get<OpenDaysRsp>().days, 3);
  EXPECT_EQ(again.ask(strong(91011)).refusal(), 0);
}

TEST_F(Campaigns, SweepOnlyWhatIsFullyWonAndKeepItsStars) {
  const std::vector list{won(1, {3, 2, 3, 3}), allOfExpedition, won(fog, {2})};
  anna.ask(StandReq{list, 14});
  expectRefusal(FightSweepReq{strong(1301)}, Code::LevelTooLow);
  anna.ask(StandReq{list});
  // Battle 1302 has two stars, and 1311 and 91013 have not been won at all.
  for (auto battleId : {1302, 1311, 91013})
    expectRefusal(FightSweepReq{strong(battleId)}, Code::TooFewStars);
  EXPECT_FALSE(
      anna.ask(FightSweepReq{strong(1301)}).get<FightSweepRsp>().fightReward.itemList.empty());
  EXPECT_EQ(role().nengLiang, 95);
  // The sweep reports the stars already held, 2, and adds none.
  EXPECT_EQ(anna.ask(FightSweepReq{strong(91011)}).get<FightSweepRsp>().foggyStar, 2);
}

}  // namespace
}  // namespace server
