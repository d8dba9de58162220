/*
 * Tests what a commander can use, learn, wear and buy, each time on a server of its own with a
 * player who has just been created. A phone's ask sends one request and returns all that was heard
 * in answer, from which get takes one message and refusal the code. Most tests go on until some
 * supply, limit or order of steps makes the server refuse. After a restart the player logs in with
 * a new Phone, which shows what was stored.
 */
#include "kite/message/commander.h"

#include "kite/message/bag.h"
#include "kite/message/cheat.h"
#include "kite/message/commander_equip.h"
#include "kite/message/role.h"
#include "kite/rule/talent.h"
#include "server/phone.h"

namespace server {
namespace {

constexpr std::int32_t salvo = 61000001, wall = 61000002, eye = 61000003;
constexpr std::int32_t power = 21, gold = 93;  // attributes
constexpr std::int32_t gunnery = 61000011, helm = 61000012;

TEST(Commander, UsesASkillAgainOnceItHasCooled) {
  LocalServer server;
  Phone anna(server, "anna");
  const auto used = anna.ask(PlayerSkillUseReq{salvo});
  const auto buff = used.get<PlayerBuffAddNotify>().info;
  // The buff lasts 600 seconds but the skill cools for 3600, so using it again at once is refused.
  EXPECT_EQ(buff.time, std::int64_t(server.clock.seconds()) + 600);
  EXPECT_EQ(used.get<PlayerSkillUseRsp>().time, std::int64_t(server.clock.seconds()) + 3600);
  EXPECT_EQ(anna.ask(PlayerSkillUseReq{salvo}).refusal(), Code::Impossible);

  // 601 seconds are enough to end the buff but not the cooling, so the buff list is empty while
  // the skill still has its entry in cdList.
  server.restart(601);
  Phone again(server, "anna");
  EXPECT_TRUE(again.ask(PlayerBuffInfoReq{}).get<PlayerBuffInfoRsp>().buffList.empty());
  EXPECT_EQ(again.ask(ChipSkillInfoReq{}).get<ChipSkillInfoRsp>().cdList.size(), 1);
  // Together with the 601 seconds before, this makes 3601, just past the cooling time.
  server.pass(3000);
  again.ask(PlayerSkillUseReq{salvo}).get<PlayerSkillUseRsp>();
  server.pass(600);
  // Nobody asked for this: the server tells a player who is online when a buff runs out. The
  // second buff has the same id as the first.
  EXPECT_EQ(again.heard().get<PlayerBuffRemoveNotify>().id, buff.id);
}

TEST(Commander, LearnsWithChipsAndManuals) {
  LocalServer server;
  Phone anna(server, "anna");
  // The skill cannot be used before its four chips are in and it has been raised to level 1, as
  // happens below.
  EXPECT_EQ(anna.ask(PlayerSkillUseReq{wall}).refusal(), Code::Impossible);
  for (int position = 1; position <= 4; ++position)
    anna.ask(ChipSkillActivateReq{wall, position}).get<ChipSkillActivateRsp>();
  // 0 and 5 lie outside the positions 1 to 4, and position 1 is filled already.
  for (int position : {0, 1, 5})
    EXPECT_EQ(anna.ask(ChipSkillActivateReq{wall, position}).refusal(), Code::Impossible);
  EXPECT_NE(anna.ask(ChipSkillActivateReq{eye, 1}).refusal(), 0) << "no chip is left";

  EXPECT_EQ(anna.ask(ChipSkillUpgradeReq{wall}).get<ChipSkillUpgradeRsp>().lv, 1);
  anna.ask(PlayerSkillUseReq{wall}).get<PlayerSkillUseRsp>();
  for (int level : {1, 2})
    EXPECT_EQ(anna.ask(ChipSkillUpgradeReq{gunnery}).get<ChipSkillUpgradeRsp>().lv, level)
        << "general skills need no chips";
  EXPECT_NE(anna.ask(ChipSkillUpgradeReq{helm}).refusal(), 0) << "no manual is left";
  EXPECT_EQ(anna.ask(ChipSkillUpgradeReq{1001}).refusal(), Code::Impossible) << "an officer's";
}

TEST(Talents, TakeAPointOfEachLevel) {
  LocalServer server;
  Phone anna(server, "anna");
  const auto fresh = anna.ask(TalentInfoReq{}).get<TalentInfoRsp>();
  EXPECT_EQ(std::pair(fresh.dbPoint, fresh.weaponPoint), std::pair(5, 5));
  anna.ask(TalentAddPointReq{TroopTalent, 2}).get<TalentAddPointRsp>();
  const auto tanks = anna.ask(TalentAddPointReq{TankTalent, 5}).get<TalentAddPointRsp>();
  // The two kinds of points are separate: 2 of 5 went to the troops, which leaves 3, and all 5
  // weapon points went to the tanks.
  EXPECT_EQ(std::tuple(tanks.value, tanks.dbPoint, tanks.weaponPoint), std::tuple(5, 3, 0));
  // In turn: no weapon point is left, 4 is more than the 3 that remain, a negative number, zero,
  // and two ids that cannot be learned.
  for (const auto& wrong : {TalentAddPointReq{TankTalent, 1},
                            {TroopTalent, 4},
                            {TroopTalent, -1},
                            {TroopTalent, 0},
                            {7, 1},
                            {1001, 1}})
    EXPECT_EQ(anna.ask(wrong).refusal(), Code::Impossible) << wrong.id << " by " << wrong.point;

  const auto higher = anna.ask(CheatReq{"setLevel 6"});
  // All five weapon points were spent, so the one that is free now came with the sixth level.
  EXPECT_EQ(higher.get<TalentStatusNotify>().weaponPoint, 1);
}

TEST(Talents, AreTakenBackForGoldFromTheSecondTimeOn) {
  LocalServer server;
  Phone anna(server, "anna");
  EXPECT_EQ(anna.ask(TalentResetReq{}).get<TalentResetRsp>().result, 0) << "none was learned";
  // The reset above, with nothing learned, does not use up the free one. So the first round costs
  // nothing and the second 200.
  for (int price : {0, 200}) {
    anna.ask(TalentAddPointReq{TankTalent, 5});
    const auto reset = anna.ask(TalentResetReq{});
    EXPECT_EQ(reset.get<TalentResetRsp>().weaponPoint, 5);
    // The server sends gold just when it changes, so a missing value stands for the 5000 that the
    // player began with.
    EXPECT_EQ(reset.attribute(gold).value_or(5000), 5000 - price);
  }
}

TEST(Equipment, IsBoughtWornAndStrengthened) {
  constexpr std::int32_t cap = 25000101, ruby = 24000150;
  LocalServer server;
  Phone anna(server, "anna");
  const auto bought = anna.ask(CmderEquipBuyReq{cap}).get<CmderEquipBagNotify>().itemList;
  ASSERT_EQ(bought.size(), 1);
  EXPECT_EQ(anna.ask(CmderEquipOnOffReq{bought[0].pos, 1}).refusal(), Code::LevelTooLow);
  anna.ask(CheatReq{"setLevel 30"});
  const auto worn = anna.ask(CmderEquipOnOffReq{bought[0].pos, 1}).get<CmderEquipBagNotify>();
  ASSERT_EQ(worn.itemList.size(), 2) << "the emptied place and the part of the body";
  EXPECT_EQ(std::pair(worn.itemList[0].count, worn.itemList[1].pos), std::pair(0L, 1));

  anna.ask(CheatReq{"addItem 24000203 8"});
  // Eight pieces pay for one step and no more, as the next request shows.
  EXPECT_EQ(anna.ask(CmderEquipStrengthReq{1}).get<CmderEquipBagNotify>().itemList[0].level, 1);
  EXPECT_NE(anna.ask(CmderEquipStrengthReq{1}).refusal(), 0) << "the alloy is gone";
  EXPECT_EQ(anna.ask(CmderEquipUpQualityReq{1}).refusal(), Code::Impossible);

  anna.ask(CheatReq{"addItem 24000150 1"});
  // These holes do not take the stone. There is a single ruby, so a refusal that used it up would
  // make the request after the loop fail.
  for (int hole : {0, 2, 3, 5})
    EXPECT_EQ(anna.ask(CmderEquipMagnetOnOffReq{1, cap, 1, hole, ruby}).refusal(),
              Code::Impossible);
  anna.ask(CmderEquipMagnetOnOffReq{1, cap, 1, 1, ruby}).get<CmderEquipMagnetOnOffRsp>();

  // Another one takes its place, and the stone with it.
  anna.ask(CmderEquipBuyReq{cap});
  // The second cap lies at place 10 of the bag. The last 1 asks for the stone to move along, which
  // autoTrans confirms.
  EXPECT_EQ(anna.ask(CmderEquipOnOffReq{10, 1, 1}).get<CmderEquipOnOffRsp>().autoTrans, 1);
  server.restart();
  Phone again(server, "anna");
  // The worn cap has the ruby and the one taken off shows 1 in that place, so the stone was moved
  // and not copied.
  for (const auto& piece : again.ask(CmderEquipBagReq{}).get<CmderEquipBagRsp>().bagList)
    EXPECT_EQ(piece.extList2[0], piece.pos == 1 ? ruby : 1) << "at " << piece.pos;
}

TEST(Prosperity, RisesByBuildingsAndIsActivatedStepByStep) {
  LocalServer server;
  Phone anna(server, "anna");
  EXPECT_EQ(anna.ask(ProsperActivateReq{2}).refusal(), Code::Impossible) << "a low control centre";
  anna.ask(CheatReq{"setBuildLevel 101 9"});
  // Step 2 is not active yet, and no step may be left out.
  EXPECT_EQ(anna.ask(ProsperActivateReq{3}).refusal(), Code::Impossible) << "one after the other";
  const auto risen = anna.ask(ProsperActivateReq{2});
  EXPECT_EQ(risen.get<ProsperActivateRsp>().lv, 2);
  // The login tells the rating by its name and later changes come by attribute number, so the
  // value to compare with is looked up in the login record.
  std::int64_t before = 0;
  for (const auto& number : anna.record.playerData.numbers)
    if (number.name == "zhanDouLi") before = number.value;
  EXPECT_EQ(risen.attribute(power), before + 20) << "two bonuses of half a percent";
  EXPECT_EQ(anna.ask(ProsperActivateReq{3}).refusal(), Code::Impossible) << "too few buildings";
}

TEST(Energy, IsSoldAsOftenAsTheTableSays) {
  LocalServer server;
  Phone anna(server, "anna");
  for (int bought = 0; bought < 2; ++bought)
    EXPECT_EQ(anna.ask(PlayerBuyEnergyReq{}).get<PlayerBuyEnergyRsp>().result, 1);
  EXPECT_EQ(anna.ask(PlayerBuyEnergyReq{}).refusal(), Code::Impossible);
  server.pass(86400);
  // Takes what arrived while the day went by, before the next request is sent.
  anna.heard();
  anna.ask(PlayerBuyEnergyReq{}).get<PlayerBuyEnergyRsp>();
}

}  // namespace
}  // namespace server
