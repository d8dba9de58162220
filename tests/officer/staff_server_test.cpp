/*
 * Checks the server's side of officer draws, adjutants, tactics and the camp. The tests set the
 * scene with cheats or by changing the Player directly, send requests through a Phone and compare
 * the answers with what the player then owns or fights with. Most rules are shown as a pair: a
 * request that is refused, and the same request accepted once its one missing condition is met.
 * For that reason the order of the steps is part of each test.
 */
#include "kite/config/role/role.h"
#include "kite/data/layout.h"
#include "kite/data/resources.h"
#include "kite/kit/text/lang.h"
#include "kite/message/bag/bag.h"
#include "kite/message/officer/adjutant.h"
#include "kite/message/officer/camp.h"
#include "kite/message/officer/tactic.h"
#include "kite/message/service/cheat.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/officer/adjutant.h"
#include "kite/rule/officer/camp.h"
#include "kite/rule/officer/draw.h"
#include "kite/rule/officer/tactic.h"
#include "server/armory/unit_bonus.h"
#include "server/attempts.h"
#include "server/officer/officers.h"
#include "server/pay.h"
#include "server/phone.h"

namespace server {
namespace {

constexpr std::int32_t hale = 115, haleMedal = 70600115, haleCard = 70600215, commission = 70600001;

struct StaffServer : testing::Test {
  LocalServer server;
  // Logs in to the server, so it has to stand after it.
  Phone anna{server, "anna"};

  Heard add(std::int32_t itemId, int count) {
    return anna.ask(CheatReq{"addItem " + std::to_string(itemId) + " " + std::to_string(count)});
  }
  bool refuses(const auto& request) { return anna.ask(request).refusal() != 0; }
  std::int64_t amount(std::int32_t itemId) {
    std::int64_t count = 0;
    // The player can be reached only inside the callback, so the number is carried out by
    // reference.
    server.change(anna.id, [&](Player& p) { count = owned(p, NeedKind::Item, itemId); });
    return count;
  }
  // The attack bonus that the server fights with.
  std::int64_t attackUnder(std::int32_t officer) {
    WeaponFormation troop;
    troop.generalUnitList.emplace_back().id = officer;
    const auto& tank = *config<WuQiCfg>().find(11010001);
    return bonusesFor(tank, look(server.world(), anna.id), troop).of("gongji");
  }
};

// One free draw and twice five make eleven, and exactly one prize of the last five comes doubled.
// The board has eight different prizes. Two resets a day are allowed and the third is refused.
TEST_F(StaffServer, TheOfficerDrawIsFreeOnceADayAndGivesWhatTheBoardShows) {
  constexpr auto gold = GameDef::ITEM_GOLD;
  const GeneralDrawReq one{int(StaffDraw::Gold)}, five{int(StaffDraw::FiveGold)};
  EXPECT_TRUE(refuses(one)) << "the Academy is too low";
  anna.ask(CheatReq{"setBuildLevel 108 18"});
  const auto board = anna.ask(GeneralDrawPrizesReq{}).get<GeneralDrawPrizesRsp>().prizeIdList;
  EXPECT_EQ(std::set(board.begin(), board.end()).size(), 8);

  const auto before = amount(gold);
  anna.ask(one);
  EXPECT_EQ(amount(gold), before);
  anna.ask(five);
  int doubled = 0;
  const auto upToEleventh = anna.ask(five).get<GeneralDrawRsp>();
  for (const auto& [id, count] : upToEleventh.prizes) {
    const auto* prize = config<JunguanCJCfg>().find(id);  // none: the medals of who serves already
    // A prize from the table must be on the board once. Medals that stand in for an officer who
    // already serves have no row and are not on the board.
    EXPECT_EQ(std::ranges::count(board, id), prize ? 1 : 0);
    doubled += count == 2 * (prize ? prize->num : commonCfg("junguanCardMedals"));
  }
  EXPECT_EQ(doubled, 1);
  // The first five are priced with none drawn before and the second with 5, so the free draw does
  // not make the later ones dearer.
  const auto paid = officerDrawPrice(StaffDraw::FiveGold, 0, 0).count +
                    officerDrawPrice(StaffDraw::FiveGold, 0, 5).count;
  EXPECT_EQ(amount(gold), before - paid);

  for (const bool isRefused : {false, false, true})
    EXPECT_EQ(refuses(GeneralDrawResetReq{}), isRefused);
  // A day later the free draw is back, and the draws and resets are counted from 0 again.
  server.restart(86400);
  const auto next = Phone(server, "anna").ask(GeneralDrawPrizesReq{}).get<GeneralDrawPrizesRsp>();
  EXPECT_EQ(std::tuple(next.jinbiFreeTimes, next.jinbiDrawTimes, next.resetTimes),
            std::tuple(1, 0, 0));
}

TEST_F(StaffServer, EveryOfficerCanBeDrawnAndComesOnlyOnce) {
  std::set<std::int32_t> prizes;
  for (const auto& prize : config<JunguanCJCfg>()) prizes.insert(prize.item_id);
  for (const auto& officer : config<JunguanCfg>())
    EXPECT_TRUE(prizes.contains(officer.card) && prizes.contains(officer.shengpin_item));
  // The first card brings the officer and the second turns into 20 medals, so no card is left in
  // the bag.
  EXPECT_EQ(add(haleCard, 2).all<GeneralRecruitRsp>().size(), 1);
  EXPECT_EQ(amount(haleMedal), 20);
  EXPECT_EQ(amount(haleCard), 0);
}

TEST_F(StaffServer, TheDrawShowsTheMedalsThatAnOfficerBringsWhoServesAlready) {
  std::string prizes;
  // Keeps each row's id and leixing but makes every prize the same card. Whatever is drawn, the
  // first of the five brings the officer and the others must turn into medals.
  for (const auto& row : config<JunguanCJCfg>())
    prizes += formatText("[%d] = {leixing = %d, item_id = %d, num = 1, weight = 1}, ", row.id,
                         row.leixing, haleCard);
  replaceConfig("JunguanCJCfg", "{" + prizes + "}");
  anna.ask(CheatReq{"setBuildLevel 108 18"});
  const auto drawn = anna.ask(GeneralDrawReq{int(StaffDraw::FiveGold)}).get<GeneralDrawRsp>();
  // The real tables have to be back before the key is looked up. A key that is found there is a
  // prize's id, not the item of the medals.
  useResources("res");
  EXPECT_TRUE(config<JunguanCJCfg>().find(drawn.prizes.at(0).key)) << "the officer himself";
  std::int64_t medals = 0;
  for (const auto& [key, count] : drawn.prizes) medals += key == haleMedal ? count : 0;
  EXPECT_EQ(medals, amount(haleMedal));
}

TEST_F(StaffServer, OnlySixSpareAdjutantsOfOneQualityAreCombined) {
  add(haleCard, 1);
  // The seven equal adjutants take positions 1 to 7 and the better one position 8, which the
  // requests below rely on.
  add(70600301, 7);
  add(70600305, 1);
  add(commission, 1);
  const auto bare = attackUnder(hale);
  anna.ask(GeneralAdjutantUseReq{hale, int(AdjutantUse::Wear), 1, 7});
  // Worn by the officer, the adjutant in position 7 adds 200 to the attack. Worn once, it cannot
  // fill a second place.
  EXPECT_EQ(attackUnder(hale) - bare, 200);
  EXPECT_EQ(attackUnder(0), 0) << "only in the troop that he leads";
  EXPECT_TRUE(refuses(GeneralAdjutantUseReq{hale, int(AdjutantUse::Wear), 2, 7}));

  const std::vector<std::int32_t> six{1, 2, 3, 4, 5, 6};
  for (const auto last : {7 /* worn */, 8 /* better */, 9 /* none */, 1 /* twice */})
    EXPECT_TRUE(refuses(GeneralAdjutantComposeReq{{1, 2, 3, 4, 5, last}, 1})) << last;
  EXPECT_TRUE(refuses(GeneralAdjutantComposeReq{{1, 2, 3, 4, 5}, 1}));
  // One commission does not cover the price. The last value of the request agrees to gold for the
  // rest: with 0 it is refused, with 1 it takes 10 gold.
  EXPECT_TRUE(refuses(GeneralAdjutantComposeReq{six, 0})) << "gold was not agreed to";

  const auto gold = amount(GameDef::ITEM_GOLD);
  const auto heard = anna.ask(GeneralAdjutantComposeReq{six, 1});
  const auto won = heard.get<GeneralAdjutantBagNotify>().itemList.back();
  EXPECT_EQ(won.pos, heard.get<GeneralAdjutantComposeRsp>().pos);
  EXPECT_EQ(config<FuguanCfg>().find(won.itemId)->quality, 2);
  EXPECT_EQ(amount(GameDef::ITEM_GOLD), gold - 10);
  // Of eight adjutants six are used up and one is won, so the worn one, the better one and the new
  // one remain.
  EXPECT_EQ(anna.ask(GeneralAdjutantBagReq{}).get<GeneralAdjutantBagRsp>().bagList.size(), 3);
}

TEST_F(StaffServer, ATacticIsTrainedByTheVictoriesThatFollowItsStart) {
  add(haleCard, 1);
  for (const auto item : {haleMedal, 24000200, 24000040}) add(item, 1000);
  const GeneralTacticLearnReq spearhead{1, hale, 1};
  EXPECT_TRUE(refuses(spearhead)) << "he has no seventh star";
  // Set directly, to skip the way to quality 7. It comes before the attack is measured, so that
  // the quality does not pass for an effect of the tactic.
  server.change(anna.id, [](Player& p) { p.get<Officers>().serving.at(hale).qual = 7; });
  const auto win = [&](int count) {
    return anna.ask(CheatReq{"deed Won " + std::to_string(count)});
  };
  // These victories come before the training and must not count: after the start, two more are
  // told as 2, not 52.
  win(50);
  const auto untrained = attackUnder(hale);
  EXPECT_FALSE(refuses(spearhead));

  // Again, in another slot, of the same type, in a full slot, for another branch, in no slot.
  for (const auto& request :
       {spearhead, {1, hale, 2}, {2, hale, 2}, {4, hale, 1}, {6, hale, 2}, {4, hale, 4}})
    EXPECT_TRUE(refuses(request)) << request.id << ' ' << request.index;
  EXPECT_EQ(win(2).get<GeneralTacticNotify>().tacticList.at(0).value, 2);
  EXPECT_TRUE(refuses(GeneralTacticCompleteReq{1, hale}));
  // The third victory completes the level. From here on it can be finished but no longer
  // cancelled.
  win(1);
  EXPECT_TRUE(refuses(GeneralTacticCancelReq{1, hale})) << "a finished level is not thrown away";
  EXPECT_FALSE(refuses(GeneralTacticCompleteReq{1, hale}));
  const auto trained = attackUnder(hale);
  EXPECT_GT(trained, untrained);

  // Cancelling the second level gives back the attack of the first, and forgetting the tactic
  // gives back that of before.
  anna.ask(spearhead);
  EXPECT_FALSE(refuses(GeneralTacticCancelReq{1, hale}));
  EXPECT_EQ(attackUnder(hale), trained);
  anna.ask(GeneralTacticForgetReq{1, hale});
  EXPECT_EQ(attackUnder(hale), untrained);
}

// An attack names the seconds it will take, and the target falls only when enough of them were
// named and have also passed. One second stays too short however long one waits. The wave cannot
// end before its target has fallen.
TEST_F(StaffServer, ACampTargetFallsOnlyToEnoughAttacks) {
  const HunterKillMonsterReq kill{11};
  anna.ask(HunterAsstAttackReq{1});
  server.pass(2);
  EXPECT_TRUE(refuses(kill)) << "one second is too short";
  anna.ask(HunterAsstAttackReq{2});
  EXPECT_TRUE(refuses(kill)) << "the time has not passed";
  EXPECT_TRUE(refuses(HunterWaveEndReq{1, 1, 1}));
  server.pass(2);
  EXPECT_FALSE(refuses(kill));
  EXPECT_TRUE(refuses(kill));
  // The target may be fought again, but the experience for it was paid the first time.
  anna.ask(HunterAsstAttackReq{2});
  server.pass(2);
  EXPECT_EQ(anna.ask(kill).get<HunterKillMonsterRsp>().addExp, 0) << "a wave pays once";
  EXPECT_EQ(anna.ask(HunterWaveEndReq{1, 1, 1}).get<HunterWaveEndRsp>().wave, 2);
  EXPECT_TRUE(refuses(HunterChallengeReq{}));
  EXPECT_EQ(anna.ask(HunterSkillUpReq{1}).refusal(), Code::NoCampExperience);
}

TEST_F(StaffServer, TheCampSellsATalentOnceAndLimitsAnAttack) {
  server.restart();  // since only what nobody has read yet can be restored
  server->change([this](World& world) {
    world.restore("role/" + std::to_string(anna.id) + "/CampProgress",
                  R"({["info"] = {["exp"] = 1000,},})");
  });
  Phone again(server, "anna");
  // The entries are sent in order: the first buys the talent with the restored experience and is
  // not refused, so the second finds it taken. An attack one second over the limit is refused.
  expectRefusals({{again, frame(HunterTalentActReq{1}), 0},
                  {again, frame(HunterTalentActReq{1}), Code::Impossible},
                  {again, frame(HunterAsstAttackReq{campFightSeconds + 1}), Code::Impossible},
                  {again, frame(GeneralAdjutantDrawReq{int(StaffDraw::Gold)}), Code::Impossible}});
}

}  // namespace
}  // namespace server
