/*
 * Plays arena ladder, corps board and fair play on a local server with two equal players, and
 * compares answers, pushed news and the stored world. A phone's ask() returns what a request
 * brings, heard() what has arrived unasked, and server.change() alters a player directly where no
 * request could. Time moves only with server.pass(), which brings cooldowns, recovery and the end
 * of a day. Many steps depend on the order of first visits, because a player gets a rank on asking
 * for the ladder.
 */
#include "kite/config/arena/arena.h"
#include "kite/data/resources.h"
#include "kite/message/arena/fair_play.h"
#include "kite/message/campaign/fight.h"
#include "kite/message/service/mail.h"
#include "kite/rule/arena/board.h"
#include "kite/rule/armory/weapon_part.h"
#include "kite/rule/bag/item.h"
#include "server/arena/board_race.h"
#include "server/arena/ladder.h"
#include "server/armory/armory.h"
#include "server/attempts.h"
#include "server/bag/bag.h"
#include "server/phone.h"
#include "server/stand_ins.h"

namespace server {
namespace {

constexpr std::int32_t titan = 11010003;

struct Rivals : testing::Test {
  LocalServer server;
  Phone anna{server, "anna"}, boris{server, "boris"};

  // Both start with the same level, gold, corps and 40 units, so differences in a test come from
  // what it does. The name uses the last digit of the id to tell them apart.
  Rivals() {
    for (Phone* phone : {&anna, &boris}) {
      server.change(phone->id, [](Player& p) {
        p.role.jueSeMing = "Player" + std::to_string(p.id % 10);
        p.role.dengJi = 20;
        p.role.jinBi = 1000;
        p.role.junTuanId = 7;
        p.get<Armory>().stock = {{titan, 40}};
      });
    }
  }
  // Listening at the end discards the news caused by the command, so a later heard() holds only
  // what the test itself sets off.
  void cheat(Phone& phone, const std::string& line) {
    server.change(phone.id, [&](Player& p) { runCommand(p, line); });
    phone.heard();
  }
  std::int64_t gold(const Phone& phone) { return roleAt(server.world(), phone.id).jinBi; }
  std::int32_t rank(const Phone& phone) { return arenaRankOf(server.world(), phone.id); }
  static WeaponFormation titans(std::int64_t amount) { return {.unitList = {{1, titan, amount}}}; }
};

// Anna stores a defense of one unit and asks for the ladder first, so Boris comes in one rank
// below her. His challenge must meet that one unit and not the 40 she owns, it exchanges the two
// ranks, and her stock loses nothing.
TEST_F(Rivals, AChallengeMeetsTheStoredDefenseAndSwapsRanks) {
  anna.ask(ArenaInfoReq{});
  anna.ask(ArenaFormationSettingReq{titans(1)});
  boris.ask(ArenaInfoReq{});
  const auto upper = rank(anna);
  const auto fight = boris.ask(ArenaChallengeReq{upper}).get<FightResV2>();
  EXPECT_EQ(fight.record.defender.unitList.at(0).amount, 1);
  // The amount in the settings is multiplied by the winner's level, which is 20 here.
  EXPECT_EQ(fight.fightReward.itemList.at(0).count, 20 * arenaSettings().winAward[0].count);
  EXPECT_EQ(std::pair(rank(boris), rank(anna)), std::pair(upper, upper + 1));
  EXPECT_EQ(look(server.world(), anna.id).get<Armory>().stock.at(titan), 40);

  // Each has a copy of the report to read, share and delete.
  const auto news = anna.heard();
  std::vector<std::int32_t> told;  // both ranks, so that the client can tell of the loss
  for (const auto& info : news.all<ArenaInfoRsp>())
    for (const auto& entry : info.arenaRank)
      if (entry.roleId == anna.id) told.push_back(entry.rank);
  EXPECT_EQ(told, (std::vector{upper, upper + 1}));
  const auto id = news.get<ArenaReportRsp>().privateReportBriefList.at(0).id;
  EXPECT_EQ(
      anna.ask(ArenaReadReportReq{id}).get<ArenaReadReportRsp>().reportDetail.at(0).reportType, 1);
  // Deleting removes Anna's copy alone; Boris can still share his.
  anna.ask(ArenaDelReportReq{id});
  EXPECT_EQ(anna.ask(ArenaReadReportReq{id}).refusal(), Code::ReportGone);
  EXPECT_TRUE(
      anna.ask(ArenaShareReportReq{boris.id, id}).get<ArenaShareReportRsp>().info.itemList.empty());
  // A third player cannot open the report by knowing its id. The link has to be posted where she
  // can read it, after which the same request succeeds.
  Phone clara(server, "clara");
  const auto opened = [&] { return clara.ask(ArenaShareReportReq{boris.id, id}).refusal(); };
  EXPECT_EQ(opened(), Code::ReportGone);
  const auto link = markupSpan('z', {3, boris.id, id, "A victory", int(ArenaReport)});
  server.change(boris.id, [&](Player& p) { posted(p, link, Audience::of({TopicKind::Everyone})); });
  EXPECT_EQ(opened(), 0);
}

TEST_F(Rivals, AReportRatesOnlyTheWeaponPartsThatAreWorn) {
  const ItemData part{.itemId = (*config<PeiJianCfg>().begin()).id, .count = 1, .level = 1};
  server.change(boris.id, [&](Player& p) {
    // Two parts are worn on the same kind of weapon and the third lies loose. The position is both
    // the key in the bag and a field of the item, and the two have to agree.
    for (const auto pos : {wornPosition(2, 1), wornPosition(2, 2), firstLoosePart})
      (p.get<Bag>().equip[pos] = part).pos = pos;
  });
  for (Phone* phone : {&anna, &boris}) phone->ask(ArenaInfoReq{});
  boris.ask(ArenaChallengeReq{rank(anna)});
  const auto id = anna.heard().get<ArenaReportRsp>().privateReportBriefList.at(0).id;
  const auto report = anna.ask(ArenaReadReportReq{id}).get<ArenaReadReportRsp>().reportDetail.at(0);
  ASSERT_EQ(report.atkPjScore.size(), 1u);
  EXPECT_EQ(report.atkPjScore[0].key, 2);
  // Two worn parts count twice the score of one; the loose one would make it three times. The
  // tolerance of 1 allows for rounding to a whole number.
  EXPECT_NEAR(double(report.atkPjScore[0].value), 2 * partScore(part), 1);
  EXPECT_TRUE(report.defPjScore.empty());
}

TEST_F(Rivals, ARefusedChallengeCostsNothing) {
  // Wraps each refused request in a comparison of the gold, so that no refusal can charge anything
  // unnoticed.
  const auto refusalOf = [&](std::int32_t target) {
    const auto before = gold(anna);
    const auto refusal = anna.ask(ArenaChallengeReq{target}).refusal();
    EXPECT_EQ(gold(anna), before);
    return refusal;
  };
  anna.ask(ArenaFormationSettingReq{titans(1)});
  anna.ask(ArenaInfoReq{});
  boris.ask(ArenaInfoReq{});
  // Boris takes the rank just above Anna after she has fetched her list. Her challenge to it is
  // then refused, since she would meet someone other than the one she saw; so is one to her own
  // rank.
  const auto robot = rank(anna) - 1;
  boris.ask(ArenaChallengeReq{robot});
  ASSERT_EQ(rank(boris), robot);
  EXPECT_EQ(refusalOf(robot), Code::OpponentMoved);
  EXPECT_EQ(refusalOf(rank(anna)), Code::OpponentMoved);

  const auto stronger = ranksInReach(rank(anna), rank(anna)).front();
  // Five challenges leave 4 down to 0. Right after each, the troop rests; after the fifth, the
  // lack of challenges is reported before the rest. 300 seconds are enough for the next one to be
  // accepted.
  for (int left = 4; left >= 0; --left) {
    EXPECT_EQ(anna.ask(ArenaChallengeReq{stronger}).get<ArenaInfoRsp>().times, left);
    EXPECT_EQ(refusalOf(stronger), left > 0 ? Code::TroopIsResting : Code::NoChallengesLeft);
    server.pass(300);
  }
  // The cooldown has already run out, so clearing it is free. Two further challenges are sold for
  // 10 and 20, and a third is not, which leaves 970.
  anna.ask(ArenaCleanCdTimeReq{});
  for (const auto refusal : {0, 0, Code::NoMoreChallengesSold})
    EXPECT_EQ(anna.ask(ArenaBuyTimesReq{}).refusal(), refusal);
  EXPECT_EQ(gold(anna), 1000 - 10 - 20);
}

// The stock is emptied after ten units were stored. The same ten may be saved again, as they are
// counted as already in the troop, but an eleventh would have to come from the stock.
TEST_F(Rivals, AStoredTroopKeepsLostUnitsButGainsNone) {
  anna.ask(ArenaFormationSettingReq{titans(10)});
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock = {}; });
  EXPECT_EQ(anna.ask(ArenaFormationSettingReq{titans(10)}).refusal(), 0);
  EXPECT_EQ(anna.ask(ArenaFormationSettingReq{titans(11)}).refusal(), Code::TooFewUnits);
}

// Tried for each rank of a ladder of 140. Seven ranks are offered, among them the own one and the
// one above exactly once; beyond rank 10 none is better than half the own rank, so from 50 nobody
// reaches past 25.
TEST(ArenaLadder, ListsTheOwnRankAndTheOneAboveAndIsClimbedInSteps) {
  for (std::int32_t own = 1; own <= 140; ++own) {
    const auto ranks = ranksInReach(own, 140);
    EXPECT_EQ(ranks.size(), 7) << own;
    EXPECT_TRUE(own <= 10 || ranks.front() >= own / 2) << own;
    for (const auto wanted : {std::max(own - 1, 1), own})
      EXPECT_EQ(std::ranges::count(ranks, wanted), 1) << own;
  }
}

// A scene gives the grids of Anna and Boris and then, if present, a grid with its item; the dice
// give the throw and both sides of the duel. From 10 a throw of 2 leads to Boris on 12: a win
// sends him to 10, a tie leaves both there, and a loss puts Anna on 11.
TEST_F(Rivals, AMoveRunsThroughDuelsItemsAndTraps) {
  const struct {
    const char *scene, *dice;
    std::vector<std::int32_t> legs;
    std::int32_t own, other;
  } cases[] = {
      {"10 12", "2 6 1", {12}, 12, 10},
      {"10 12", "2 3 3", {12}, 12, 12},
      {"10 12", "2 1 6", {12}, 11, 12},
      {"7 12", "2 6 1", {9, 12}, 12, 10},
      {"10 0 12 2", "2", {12, 9, 12}, 12, 0},  // the mine is gone when the open road leads back to
                                               // it
      {"15 0", "2", {17, 24}, 24, 0},
      {"60 62", "6", {62}, 62, 62},
  };
  // From 60 a throw of 6 stops at 62, and no duel is fought there although Boris stands on it.
  // From 15 the throw leads to 17 and the item there on to 24.
  anna.ask(BfSceneNotify{1});
  for (const auto& [scene, dice, legs, own, other] : cases) {
    cheat(anna, std::string("boardScene ") + scene);
    cheat(anna, std::string("dice ") + dice);
    std::vector<std::int32_t> walked;
    const auto move = anna.ask(BfDiceReq{}).get<BfDiceNotify>();
    for (const auto& leg : move.roundList) walked.push_back(leg.diceNum);
    EXPECT_EQ(walked, legs) << scene;
    // The race is kept by corps, here 7, the one that both players belong to.
    const auto& race = server.world().all<BoardRace>().at(7);
    EXPECT_EQ(std::pair(race.find(anna.id)->grid, race.find(boris.id)->grid), std::pair(own, other))
        << scene;
  }
}

TEST_F(Rivals, RecordsOfTheBoardTellWhenOthersMovedWhileNobodyLooked) {
  server->change([](World& world) {
    constexpr int others = 12;
    populateBy(world, others);
    for (int number = 0; number < others; ++number) {
      Player other(world, firstStandInId + number);
      other.role.dengJi = highestStandInLevel;
      other.role.junTuanId = 7;
    }
  });
  for (int visits = 0; visits < 2; ++visits) {
    server.pass(4 * secondsOfHour);
    anna.ask(BfnStepReq{});
    const auto records = anna.ask(BfRecordReq{}).get<BfRecordRsp>().rList;
    ASSERT_FALSE(records.empty());
    EXPECT_TRUE(std::ranges::is_sorted(records, std::greater(), &BfRecordInfo::recordTime));
    EXPECT_GT(records.front().recordTime - records.back().recordTime, secondsOfHour);
  }
}

TEST_F(Rivals, TheFinishPaysOnceADayEvenIfNobodyClaimsOrWatches) {
  const auto prize = finishRewards(1, 1).front().count;
  // One grid before the finish, any throw reaches it.
  cheat(anna, "boardScene 61 0");
  anna.ask(BfDiceReq{});
  // A change of corps must not open a second race on the same day, neither by rolling nor by
  // buying power.
  server.change(anna.id, [](Player& p) { p.role.junTuanId = 8; });
  EXPECT_EQ(anna.ask(BfDiceReq{}).refusal(), Code::AlreadyAtFinish);
  EXPECT_EQ(anna.ask(BfDiceReq{BuyActionPower}).refusal(), Code::AlreadyAtFinish);
  // The day ends without a claim, so the prize comes by mail and can no longer be claimed. Gold
  // from all mails is added up; other pay may be among it, hence at least the prize.
  server.pass(86400);
  const auto mails = anna.ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
  std::int64_t mailed = 0;
  for (const auto& mail : mails)
    for (const auto& [id, count] : mail.itemList) mailed += id == GameDef::ITEM_GOLD ? count : 0;
  EXPECT_GE(mailed, prize) << "the pay for the day comes with it";
  EXPECT_EQ(anna.ask(BfRewardReq{}).refusal(), Code::NoBoardReward);
}

TEST_F(Rivals, ActionPowerIsSoldOnlyWhenItHasRunOutAndRecovers) {
  // Rolls until the server refuses. After each roll the piece goes back to grid 0 with a throw of
  // 1, as a piece at the finish would be refused for that reason while power was still left.
  const auto useUp = [&] {
    while (anna.ask(BfDiceReq{}).refusal() == 0)
      cheat(anna, "boardScene 0 0"), cheat(anna, "dice 1");
  };
  anna.ask(BfSceneNotify{1});
  cheat(anna, "dice 1");
  useUp();
  // After exactly one recovery time a single point arrives unasked. A purchase is then answered
  // with the power unchanged and costs nothing; once the point is used up, the same request sells
  // a full portion for 10 gold.
  server.pass(boardSettings().recovery);
  EXPECT_EQ(anna.heard().get<BfBUffPowerRsp>().power, 1);
  EXPECT_EQ(anna.ask(BfDiceReq{BuyActionPower}).get<BfDiceRsp>().power, 1);
  EXPECT_EQ(gold(anna), 1000);
  useUp();
  EXPECT_EQ(anna.ask(BfDiceReq{BuyActionPower}).get<BfDiceRsp>().power,
            boardSettings().powerBought);
  EXPECT_EQ(gold(anna), 990);
}

// A season that is closed refuses everybody; once it is open, level 1 is too low. The reward and
// the skin are asked for without having been earned or bought.
TEST_F(Rivals, NothingIsHadUnearnedUnboughtOrOutOfSeason) {
  cheat(anna, "stage fairPlay 3");
  expectRefusals({{anna, frame(BfRewardReq{DailyTargetReward, 1}), Code::NoBoardReward},
                  {anna, frame(CorpsBigRicherSkinOperReq{UseSkin, 11010004}), Code::SkinNotOwned},
                  {anna, frame(FairPlayMatchReq{}), Code::FairPlayClosed}});
  cheat(anna, "stage fairPlay 1");
  server.change(anna.id, [](Player& p) { p.role.dengJi = 1; });
  expectRefusals({{anna, frame(FairPlayMatchReq{}), Code::FairPlayLevelTooLow}});
}

TEST_F(Rivals, FairPlayLendsOfficersAndCarriersButNoUnits) {
  cheat(anna, "stage fairPlay 1");
  const auto season = anna.ask(FairPlayInfoReq{}).get<FairPlayInfoRsp>().season;
  // One officer from the list lent for the season and one who is not on it.
  const std::int64_t lent = 120, notLent = 101;
  // The rows fail in turn on one unit more than the 40 owned, an officer who is not lent, an
  // unknown kind of troop and an empty troop. The last row is accepted with all 40 units.
  const std::pair<FairPlayArmySetReq, std::int32_t> cases[] = {
      {{{{1, titan, 41}}, {{1, lent}}}, Code::TooFewUnits},
      {{{{1, titan, 5}}, {{1, notLent}}}, Code::Impossible},
      {{{{1, titan, 5}}, {}, 9}, Code::Impossible},
      {{}, Code::NoTroop},
      {{{{1, titan, 40}}, {{1, lent}}, 2}, 0},
  };
  for (const auto& [troop, refusal] : cases)
    EXPECT_EQ(anna.ask(troop).refusal(), refusal) << season;
  // A fight needs a match first, and a match needs somebody with a stored defense; Boris sets one
  // up just below.
  EXPECT_EQ(anna.ask(FairPlayFightReq{}).refusal(), Code::NoOpponentMatched);
  EXPECT_EQ(anna.ask(FairPlayMatchReq{}).refusal(), Code::NoOpponentFound);

  boris.ask(FairPlayArmySetReq{.unitList = {{1, titan, 40}}, .armyType = FairDefense});
  anna.ask(FairPlayMatchReq{});
  const auto id = anna.ask(FairPlayFightReq{}).get<FairPlayReportRsp>().reportList.at(0).id;
  const auto readBy = [id](Phone& phone) {
    const ArenaReadReportReq request{id, FairPlayReport};
    return phone.ask(request).get<ArenaReadReportRsp>().reportDetail.at(0);
  };
  const auto report = readBy(anna);
  // Officer and carrier come with the season: neither player was given any, yet the report shows
  // quality 6 and a carrier above level 1.
  EXPECT_EQ(report.atkGeneral.at(0).qual, 6);
  EXPECT_GT(report.atkShipLv, 1);
  EXPECT_EQ(report.defList.at(0).amount, 40);
  EXPECT_EQ(report.result, 1);
  EXPECT_EQ(readBy(boris).loseReason, 0) << "recruiting officers would not have helped him";
  // Another opponent may be looked for at once, but the troop that has just fought has to rest.
  anna.ask(FairPlayMatchReq{});
  EXPECT_EQ(anna.ask(FairPlayFightReq{}).refusal(), Code::TroopIsResting);
}

TEST_F(Rivals, OfTwoWithTheSameFairPlayScoreTheOneWhoHadItFirstLeads) {
  cheat(anna, "stage fairPlay 1");
  // Both defend with a single unit, so each attack with 40 is won and earns the same score.
  for (Phone* phone : {&anna, &boris})
    phone->ask(FairPlayArmySetReq{.unitList = {{1, titan, 1}}, .armyType = FairDefense});
  for (Phone* phone : {&boris, &anna}) {
    // A second passes before each attack, so Boris has the score earlier than Anna. Without it the
    // equal scores would have equal times as well.
    server.pass(1);
    phone->ask(FairPlayArmySetReq{.unitList = {{1, titan, 40}}, .armyType = FairAttack});
    phone->ask(FairPlayMatchReq{});
    phone->ask(FairPlayFightReq{FairAttack});
  }
  const auto ranking = anna.ask(FairPlayRankReq{}).get<FairPlayRankRsp>().rankList;
  ASSERT_EQ(ranking.size(), 2);
  EXPECT_EQ(ranking[0].value, ranking[1].value);
  EXPECT_EQ(ranking[0].id, boris.id);
}

// The list of lent officers is replaced in the middle of a season. Officer 120 is no longer on it,
// but the stored troop may be saved with him again; closing and opening the season drops the
// troop, and he is refused.
TEST_F(Rivals, AFairPlayTroopKeepsItsOfficersUntilTheSeasonEnds) {
  const auto save = [&](std::int64_t officer) {
    return anna.ask(FairPlayArmySetReq{{{1, titan, 40}}, {{1, officer}}}).refusal();
  };
  cheat(anna, "stage fairPlay 1");
  EXPECT_EQ(save(120), 0);
  replaceConfig("GPsaijiCfg", "{{junguan = {119}}}");  // as an update can
  EXPECT_EQ(save(120), 0);
  cheat(anna, "stage fairPlay 0");
  cheat(anna, "stage fairPlay 1");
  EXPECT_EQ(save(120), Code::Impossible);
  // The replaced table would otherwise stay for the tests that follow.
  useResources("res");
}

// Five opponents own 40 units and five own one, yet all defend with a single unit. The match must
// go by what somebody owns and not by the troop shown.
TEST_F(Rivals, FairPlayFindsEqualsAlsoForWhoHidesUnits) {
  cheat(anna, "stage fairPlay 1");
  for (int i = 0; i < 10; ++i) {
    const bool isEqual = i % 2 == 0;
    Phone other(server, "other" + std::to_string(i));
    server.change(other.id, [&](Player& p) {
      p.role.jueSeMing = isEqual ? "Equal" : "Weak";
      p.role.dengJi = 20;
      p.get<Armory>().stock = {{titan, isEqual ? 40 : 1}};
    });
    other.ask(FairPlayArmySetReq{.unitList = {{1, titan, 1}}, .armyType = FairDefense});
  }
  // Anna keeps one unit in stock and has 39 away, then 39 injured. Both still count, 1 + 39 = 40,
  // so an equal is found each time and never a weak one.
  for (const auto hidden : {&Armory::away, &Armory::injured}) {
    server.change(anna.id, [&](Player& p) {
      p.get<Armory>() = {.stock = {{titan, 1}}};
      p.get<Armory>().*hidden = {{titan, 39}};
    });
    EXPECT_EQ(anna.ask(FairPlayMatchReq{}).get<FairPlayMatchRsp>().enemyName, "Equal");
  }
  // The first searches of a day for another opponent are free.
  for (const auto price : {0, 5, 10, 20, 20}) {
    const auto had = gold(anna);
    EXPECT_EQ(anna.ask(FairPlayMatchReq{}).refusal(), 0);
    EXPECT_EQ(gold(anna), had - price);
  }
  // One gold short of that highest price.
  server.change(anna.id, [](Player& p) { p.role.jinBi = 19; });
  EXPECT_EQ(anna.ask(FairPlayMatchReq{}).refusal(), Code::NoGold);
}

}  // namespace
}  // namespace server
