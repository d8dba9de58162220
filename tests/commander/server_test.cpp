/*
 * Sends a client's requests to a LocalServer and checks the answers, refusals and attribute
 * changes that come back. A Phone is one logged-in player: ask() returns what a request brought,
 * heard() what came in between. Time moves by server.pass() or server.restart(), and after a
 * restart the tests log in with a new Phone, which also shows that the state was stored. Expected
 * figures rest on the game's tables and on what a newcomer owns, such as 5000 gold, so a change of
 * either changes them. A few tests call the rules directly, without a server.
 */
#include "kite/message/commander/commander.h"

#include "kite/config/equip/commander_equip.h"
#include "kite/data/resources.h"
#include "kite/message/bag/bag.h"
#include "kite/message/commander/breakthrough.h"
#include "kite/message/equip/commander_equip.h"
#include "kite/message/role/role.h"
#include "kite/message/service/cheat.h"
#include "kite/rule/build/build.h"
#include "kite/rule/commander/talent.h"
#include "server/attempts.h"
#include "server/commander/commander.h"
#include "server/phone.h"

namespace server {
namespace {

// A newcomer can use salvo at once, while wall needs four chips first. gunnery and helm, below,
// are learned with manuals and need no chips.
constexpr std::int32_t salvo = 61000001, wall = 61000002, eye = 61000003;
constexpr std::int32_t troops = 18, power = 21, energy = 40, gold = 93;  // attributes
constexpr std::int32_t gunnery = 61000011, helm = 61000012;
// Without a newcomer's units the power shows what a bonus itself is worth.
constexpr auto noTanks = "delItem 11010001 20", noSquads = "delItem 11020001 20";

// A player who follows what the server tells of the player's attributes.
struct Anna : Phone {
  // The server tells changes only, so the starting values are read from the player's record. Names
  // other than these two give id 0 and are skipped, which leaves power and gold as the attributes
  // that are followed.
  explicit Anna(LocalServer& server) : Phone(server, "anna") {
    for (const auto& [name, value] : record.playerData.numbers)
      if (const auto id = name == "zhanDouLi" ? power : name == "jinBi" ? gold : 0)
        told[id] = value;
  }
  void cheat(std::initializer_list<const char*> lines) {
    // Cheats go through gain() so that told keeps up with them. A plain ask() would leave it
    // behind and falsify the next difference.
    for (const auto* line : lines) gain(power, CheatReq{line});
  }
  // By how much a request that is not refused changes an attribute.
  template <class Req>
  std::int64_t gain(std::int32_t attribute, const Req& request) {
    // Meaningful for power and gold alone: any other attribute would start here from a new entry
    // of 0.
    const auto before = told[attribute];
    const auto heard = ask(request);
    EXPECT_EQ(heard.refusal(), 0) << describe(request);
    // Each followed attribute is refreshed, not just the one asked about, or a later gain() would
    // include this request's side effects. One the answer doesn't mention keeps its value, which
    // makes the difference 0.
    for (auto& [id, value] : told) value = heard.attribute(id).value_or(value);
    return told[attribute] - before;
  }
  std::map<std::int32_t, std::int64_t> told;
};

TEST(CommanderServer, AddsEveryBonusToThePower) {
  constexpr std::int32_t armour = 61000021, tank = 11010001, cap = 25000101;
  LocalServer server;
  Anna anna(server);
  // Level 30 is needed to wear the equipment further down. The items are the stock that the
  // following steps draw on.
  anna.cheat({"setLevel 30", "addItem 24300001 6", "addItem 24000203 1", "addItem 25000101 1",
              "addItem 25000102 1", "addItem 24300010 1", noTanks, noSquads});
  // One percent is worth 20, one more unit in each place 2.
  EXPECT_EQ(anna.gain(power, PlayerSkillUseReq{salvo}), 100);
  // At 20 for one percent, the 100 of salvo are five percent and the 10 here half a percent.
  EXPECT_EQ(anna.gain(power, ChipSkillUpgradeReq{gunnery}), 10);
  EXPECT_EQ(anna.gain(power, TalentAddPointReq{TankTalent, 2}), 20);
  EXPECT_EQ(anna.gain(power, TalentAddPointReq{TroopTalent, 1}), 4);
  EXPECT_EQ(anna.gain(power, CaptainUpgradeReq{}), 10);
  EXPECT_EQ(anna.gain(power, ChipExUpgradeReq{tank, 1}), 16);
  for (int position = 1; position <= 4; ++position) {
    // The aura is tried before each of the four chips, so it must stay refused until the last one
    // is in place.
    EXPECT_EQ(anna.ask(ChipAuraActivateReq{11}).refusal(), Code::Impossible) << "chips are missing";
    EXPECT_GT(anna.gain(power, ChipSkillActivateReq{armour, position}), 0);
  }
  // Both readings are taken without tanks. The 50 that come and go in between cancel out, leaving
  // the 20 of the aura itself.
  const auto withoutUnits = anna.told[power];
  anna.cheat({"addItem 11010001 50"});  // an aura asks for them, and leaves them in stock
  EXPECT_GT(anna.gain(power, ChipAuraActivateReq{11}), 20) << "it also strengthens the troop";
  anna.cheat({"delItem 11010001 50"});
  EXPECT_EQ(anna.told[power] - withoutUnits, 20);
  // Places from 10 on are the bag, lower ones the body. The cap was the first piece added and
  // therefore lies at 10.
  EXPECT_EQ(anna.gain(power, CmderEquipOnOffReq{10, 1}), 24);
  EXPECT_EQ(anna.gain(power, CmderEquipActivateReq{2, 1}), 10);

  // The list is filled from left to right before the first check runs. A refused request must not
  // report a new power either, or something was changed before the refusal.
  for (const auto& refused :
       {anna.ask(ChipAuraActivateReq{11}), anna.ask(ChipAuraActivateReq{12}),
        anna.ask(ChipExUpgradeReq{tank, 1}), anna.ask(ChipExUpgradeReq{tank + 1, 1}),
        anna.ask(CmderEquipActivateReq{2, 1}), anna.ask(CmderEquipActivateReq{1, 1}),
        anna.ask(CmderEquipActivateReq{4, 1}), anna.ask(CmderEquipBuyReq{cap + 50})})
    EXPECT_TRUE(refused.refusal() != 0 && !refused.attribute(power));
}

// Asks the rule directly, so that one unit's sum can be read without a battle.
TEST(CommanderServer, TakesModificationsAndAurasIntoFights) {
  constexpr std::int32_t tank = 11010001, squad = 11020001;
  const Commander own{.auras = {11, 31}, .modifications = {{tank, 2}}};
  const auto hitPoints = [&](std::int32_t unit, const std::vector<WeaponUnit>& troop) {
    // The sum holds what is added to the unit, not its own hit points, which is why a squad
    // without bonuses gives 0.
    PropertySum sum(*config<WuQiCfg>().find(unit));
    own.addTo(sum);
    // Modifications depend on the unit, but auras on the whole troop, so they are looked up for
    // each troop.
    for (const auto* aura : own.aurasOf(troop)) sum.add(aura->shuxing, aura->shuzhi);
    return sum.of("hp");
  };
  EXPECT_EQ(hitPoints(squad, {{1, squad, 5}}), 0);
  EXPECT_EQ(hitPoints(squad, {{1, squad, 5}, {2, tank, 5}, {3, tank, 5}}), 100);
  // The 100 come from an aura, as for the squad above. The other 80 are the tank's modification,
  // which the squad doesn't get even beside tanks.
  EXPECT_EQ(hitPoints(tank, {{1, tank, 5}}), 100 + 80);
}

TEST(CommanderServer, BuysMissingBooksOnlyWhenToldAndGivesThemBack) {
  LocalServer server;
  Anna anna(server);
  // Without leave to buy, a missing book is not a refusal but a result of 2, so that the client
  // can offer the purchase. With leave it costs 20 gold.
  EXPECT_EQ(anna.ask(CaptainUpgradeReq{0}).get<CaptainUpgradeRsp>().result, 2);
  EXPECT_EQ(anna.gain(gold, CaptainUpgradeReq{1}), -20);
  EXPECT_EQ(anna.ask(ChipSkillUpgradeReq{wall, 1}).refusal(), Code::Impossible) << "without chips";
  // The newcomer's manuals last for these three levels, so permission to buy must not cost
  // anything while there is stock.
  for (auto skill : {gunnery, gunnery, helm})
    EXPECT_EQ(anna.gain(gold, ChipSkillUpgradeReq{skill, 1}), 0);
  // The second level of helm takes three manuals. None is left, so all three are bought at 20
  // each.
  EXPECT_EQ(anna.gain(gold, ChipSkillUpgradeReq{helm, 1}), -3 * 20);
  EXPECT_NE(anna.ask(ChipSkillUpgradeReq{helm, 1}).refusal(), 0) << "gold buys no level";

  const auto reset = anna.ask(PlayerSkillResetReq{});
  // ask() doesn't touch told, which still holds the gold from before the reset: the price is 100.
  EXPECT_EQ(reset.attribute(gold), anna.told[gold] - 100);
  // gunnery and helm give back four manuals each, one for the first level and three for the
  // second, including those that were bought.
  EXPECT_EQ(reset.get<BagChangeNotify>().baseBagList.at(0).count, 1 + 4 + 4);
  EXPECT_EQ(anna.ask(PlayerSkillResetReq{}).refusal(), Code::Impossible) << "nothing is learned";
}

TEST(CommanderServer, UsesASkillAgainOnceItHasCooled) {
  LocalServer server;
  Phone anna(server, "anna");
  const auto used = anna.ask(PlayerSkillUseReq{salvo});
  const auto buff = used.get<PlayerBuffAddNotify>().info;
  // The effect lasts 600 seconds and the skill cools for 3600, both given as points in time on the
  // server's clock.
  EXPECT_EQ(buff.time, std::int64_t(server.clock.seconds()) + 600);
  EXPECT_EQ(used.get<PlayerSkillUseRsp>().time, std::int64_t(server.clock.seconds()) + 3600);
  EXPECT_EQ(anna.ask(PlayerSkillUseReq{salvo}).refusal(), Code::Impossible);

  // Time goes on while the server is down: 601 seconds end the effect but not the cooling, so one
  // entry remains in cdList.
  server.restart(601);
  Phone again(server, "anna");
  EXPECT_TRUE(again.ask(PlayerBuffInfoReq{}).get<PlayerBuffInfoRsp>().buffList.empty());
  EXPECT_EQ(again.ask(ChipSkillInfoReq{}).get<ChipSkillInfoRsp>().cdList.size(), 1);
  // Together with the restart 3601 seconds have passed, one more than the skill needs. get() on
  // the next line expects the use to succeed.
  server.pass(3000);
  again.ask(PlayerSkillUseReq{salvo}).get<PlayerSkillUseRsp>();
  server.pass(600);
  // The second use gives the same buff id, and its end after 600 seconds is announced without a
  // request.
  EXPECT_EQ(again.heard().get<PlayerBuffRemoveNotify>().id, buff.id);
}

TEST(CommanderServer, LetsABuffThatStillRunsLastLonger) {
  LocalServer server;
  Phone anna(server, "anna");
  const auto first = anna.ask(CheatReq{"shield"}).get<PlayerBuffAddNotify>().info;
  const auto longer = anna.ask(CheatReq{"shield"}).get<PlayerBuffChangeNotify>().info;
  EXPECT_EQ(longer.id, first.id);
  // The full length is added to the old end, not to the present time, so nothing of the first
  // shield is lost.
  EXPECT_EQ(longer.time - first.time, config<BuffCfg>().find(first.id)->time);
  // Stops one second before the later end, where the buff must still run. The two seconds after
  // that lead one second past it.
  server.pass(double(longer.time) - server.clock.seconds() - 1);
  EXPECT_TRUE(anna.heard().all<PlayerBuffRemoveNotify>().empty());
  server.pass(2);
  EXPECT_EQ(anna.heard().get<PlayerBuffRemoveNotify>().id, first.id);
}

TEST(CommanderServer, LearnsWithChipsAndManuals) {
  LocalServer server;
  Phone anna(server, "anna");
  EXPECT_EQ(anna.ask(PlayerSkillUseReq{wall}).refusal(), Code::Impossible);
  for (int position = 1; position <= 4; ++position)
    anna.ask(ChipSkillActivateReq{wall, position}).get<ChipSkillActivateRsp>();
  // Chips go into positions 1 to 4. Position 1 is refused because it is filled, 0 and 5 because
  // they don't exist.
  for (int position : {0, 1, 5})
    EXPECT_EQ(anna.ask(ChipSkillActivateReq{wall, position}).refusal(), Code::Impossible);
  EXPECT_NE(anna.ask(ChipSkillActivateReq{eye, 1}).refusal(), 0) << "no chip is left";

  EXPECT_EQ(anna.ask(ChipSkillUpgradeReq{wall}).get<ChipSkillUpgradeRsp>().lv, 1);
  // The same request was refused at the start of the test; the four chips are what makes it
  // possible.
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
  // Two separate pools, each with one point for each of the newcomer's five levels.
  EXPECT_EQ(std::pair(fresh.dbPoint, fresh.weaponPoint), std::pair(5, 5));
  anna.ask(TalentAddPointReq{TroopTalent, 2}).get<TalentAddPointRsp>();
  const auto tanks = anna.ask(TalentAddPointReq{TankTalent, 5}).get<TalentAddPointRsp>();
  // Two points for troops leave 5 - 2 = 3 in the first pool, and five for tanks empty the second.
  // Neither purchase touches the other pool.
  EXPECT_EQ(std::tuple(tanks.value, tanks.dbPoint, tanks.weaponPoint), std::tuple(5, 3, 0));
  // The tank pool is empty and the troop pool holds 3, so 1 and 4 are too many. A negative number
  // would hand points back, and 0 would change nothing. The ids 7 and 1001 are no talents that can
  // be learned this way.
  for (const auto& wrong : {TalentAddPointReq{TankTalent, 1},
                            {TroopTalent, 4},
                            {TroopTalent, -1},
                            {TroopTalent, 0},
                            {7, 1},
                            {1001, 1}})
    EXPECT_EQ(anna.ask(wrong).refusal(), Code::Impossible) << wrong.id << " by " << wrong.point;

  const auto higher = anna.ask(CheatReq{"setLevel 6"});
  EXPECT_EQ(higher.get<TalentStatusNotify>().weaponPoint, 1);

  const Role veteran{.dengJi = MaxLv, .SilingDengJi = 11};
  // The further 11 levels add points for units but none for troops, whose pool stops at MaxLv.
  EXPECT_EQ(pointsLeft(TroopPoints, {}, veteran), MaxLv) << "what the troop talent can take";
  EXPECT_EQ(pointsLeft(UnitPoints, {}, veteran), MaxLv + 11);
}

TEST(Talents, AreTakenBackForGoldFromTheSecondTimeOn) {
  LocalServer server;
  Phone anna(server, "anna");
  // A reset with nothing to take back must not use up the free one; the loop still finds its first
  // reset at price 0.
  EXPECT_EQ(anna.ask(TalentResetReq{}).get<TalentResetRsp>().result, 0) << "none was learned";
  for (int price : {0, 200}) {
    anna.ask(TalentAddPointReq{TankTalent, 5});
    const auto reset = anna.ask(TalentResetReq{});
    EXPECT_EQ(reset.get<TalentResetRsp>().weaponPoint, 5);
    // The answer names gold only if it changed, so the free reset falls back to the newcomer's
    // 5000. The second one leaves 4800.
    EXPECT_EQ(reset.attribute(gold).value_or(5000), 5000 - price);
  }
}

TEST(Equipment, IsBoughtWornAndStrengthened) {
  constexpr std::int32_t cap = 25000101, ruby = 24000150;
  LocalServer server;
  Phone anna(server, "anna");
  const auto bought = anna.ask(CmderEquipBuyReq{cap}).get<CmderEquipBagNotify>().itemList;
  ASSERT_EQ(bought.size(), 1);
  // Buying is allowed at the newcomer's level, wearing is not. The same request succeeds at level
  // 30.
  EXPECT_EQ(anna.ask(CmderEquipOnOffReq{bought[0].pos, 1}).refusal(), Code::LevelTooLow);
  anna.ask(CheatReq{"setLevel 30"});
  const auto worn = anna.ask(CmderEquipOnOffReq{bought[0].pos, 1}).get<CmderEquipBagNotify>();
  ASSERT_EQ(worn.itemList.size(), 2) << "the emptied place and the part of the body";
  // A count of 0 tells the client to clear the place in the bag. The same piece is then reported
  // at body place 1.
  EXPECT_EQ(std::pair(worn.itemList[0].count, worn.itemList[1].pos), std::pair(0L, 1));

  anna.ask(CheatReq{"addItem 24000203 8"});
  // The first level uses up the eight alloys just added, so the next attempt has nothing to pay
  // with.
  EXPECT_EQ(anna.ask(CmderEquipStrengthReq{1}).get<CmderEquipBagNotify>().itemList[0].level, 1);
  EXPECT_NE(anna.ask(CmderEquipStrengthReq{1}).refusal(), 0) << "the alloy is gone";
  EXPECT_EQ(anna.ask(CmderEquipUpQualityReq{1}).refusal(), Code::Impossible);

  anna.ask(CheatReq{"addItem 24000150 1"});
  // On this cap only hole 1 takes a stone. The others must be refused before the ruby is spent,
  // because the request after the loop still needs it.
  for (int hole : {0, 2, 3, 5})
    EXPECT_EQ(anna.ask(CmderEquipMagnetOnOffReq{1, cap, 1, hole, ruby}).refusal(),
              Code::Impossible);
  anna.ask(CmderEquipMagnetOnOffReq{1, cap, 1, 1, ruby}).get<CmderEquipMagnetOnOffRsp>();

  // Another one takes its place, and the stone with it.
  anna.ask(CmderEquipBuyReq{cap});
  // The second cap went to place 10, which the first had left empty. The last 1 asks for the stone
  // to be moved, and autoTrans confirms it.
  EXPECT_EQ(anna.ask(CmderEquipOnOffReq{10, 1, 1}).get<CmderEquipOnOffRsp>().autoTrans, 1);
  server.restart();
  Phone again(server, "anna");
  // Read after a restart, so the move must have been stored for both pieces: the worn cap holds
  // the ruby, and the hole of the old one reads 1, without a stone.
  for (const auto& piece : again.ask(CmderEquipBagReq{}).get<CmderEquipBagRsp>().bagList)
    EXPECT_EQ(piece.extList2[0], piece.pos == 1 ? ruby : 1) << "at " << piece.pos;
}

TEST(Equipment, IsSoldAndExchangedFromItsLevelOn) {
  constexpr std::int32_t cap = 25000101, iron = 20000003, alloy = 24000203;
  LocalServer server;
  Phone anna(server, "anna");
  // Replaces the table of unlock levels by one that locks exactly these two items until level 9.
  // Both requests are then sent unchanged below and above that level.
  replaceConfig(
      "xianzhiCfg",
      "{{style = 5, mubiao = 25000101, level = 9}, {style = 5, mubiao = 20000003, level = 9}}");
  const auto buy = frame(CmderEquipBuyReq{cap}),
             exchange = frame(CmderEquipExchangeReq{iron, 2, alloy});
  expectRefusals({{anna, buy, Code::LevelTooLow}, {anna, exchange, Code::LevelTooLow}});
  anna.cheat("setLevel 9");
  expectRefusals({{anna, buy, 0}, {anna, exchange, 0}});
  // The table is shared by the whole process, so the real one has to come back before other tests
  // run.
  useResources("res");
}

TEST(Equipment, FindsThePiecesOfALoadoutWhereverTheyHaveGone) {
  constexpr std::int32_t cap = 25000101, vest = 25000102, looseCap = 25000001;
  LocalServer server;
  Anna anna(server);
  const auto pieces = [&] { return anna.ask(CmderEquipBagReq{}).get<CmderEquipBagRsp>().bagList; };
  // Lists what lies on the body, in the order in which the server reports it. Places from 10 on
  // belong to the bag and are left out.
  const auto worn = [&] {
    std::vector<std::int32_t> items;
    for (const auto& piece : pieces())
      if (piece.pos < 10) items.push_back(piece.itemId);
    return items;
  };
  anna.cheat({"setLevel 30", "addItem 25000101 1", "addItem 25000102 1", "addItem 25000001 1"});
  EXPECT_EQ(anna.ask(CmderEquipFormationUseReq{1}).refusal(), Code::EmptyLoadout);
  // The pieces lie at 10, 11 and 12 in the order of the cheats. Loadout 1 is saved with the cap
  // alone. Then the vest goes on and the loose cap takes the cap's place, which makes loadout 2.
  anna.ask(CmderEquipOnOffReq{10, 1});
  anna.ask(CmderEquipFormationSettingReq{1});
  for (int pos : {11, 12}) anna.ask(CmderEquipOnOffReq{pos, 1});
  anna.ask(CmderEquipFormationSettingReq{2});
  anna.ask(CmderEquipFormationUseReq{1});
  // Using a loadout also takes off what doesn't belong to it, here the vest.
  EXPECT_EQ(worn(), std::vector{cap});
  anna.ask(CmderEquipFormationUseReq{2});
  EXPECT_EQ(worn(), (std::vector{looseCap, vest}));

  // The cap lies in the bag; another piece in its place is not meant.
  EXPECT_EQ(anna.ask(CmderEquipDecomposeReq{1}).refusal(), Code::Impossible) << "it is worn";
  // Loadout 2 is on, so the first cap is back in the bag at place 10. Taking it apart removes the
  // only piece of loadout 1.
  EXPECT_EQ(anna.gain(gold, CmderEquipDecomposeReq{10}), 150);
  anna.cheat({"addItem 25000101 1"});
  // A loadout remembers the piece, not the kind of item: the new cap has the same item id but
  // can't stand in for the old one.
  EXPECT_EQ(anna.ask(CmderEquipFormationUseReq{1}).refusal(), Code::EmptyLoadout);
  EXPECT_EQ(anna.ask(CmderEquipFormationListReq{}).get<CmderEquipFormationListRsp>().emptyList,
            std::vector{1});
  anna.ask(CmderEquipOnOffReq{1, 2});
  // Which bag place the loose cap went to is not assumed, so it is looked up by its item.
  for (const auto& piece : pieces())
    if (piece.itemId == looseCap) anna.ask(CmderEquipDecomposeReq{piece.pos});
  // The vest is still there, so the loadout can be used, and the answer counts the one piece that
  // is gone.
  EXPECT_EQ(anna.ask(CmderEquipFormationUseReq{2}).get<CmderEquipFormationUseRsp>().dismantled, 1);

  // Refused are an empty name, one with a colour code, one with markup and one of 14 characters.
  for (const char* name : {"", "#ff0000red", "<p>1#x</p>", "thirteen signs"})
    EXPECT_NE(anna.ask(CmderEquipFormationRenameReq{2, name}).refusal(), 0) << name;
  anna.ask(CmderEquipFormationRenameReq{2, "Parade"});
  EXPECT_EQ(
      anna.ask(CmderEquipFormationListReq{}).get<CmderEquipFormationListRsp>().curFormationName,
      "Parade");
}

TEST(Equipment, ExchangesMaterialsAsTheTableSays) {
  constexpr std::int32_t iron = 20000003, oil = 20000004, alloy = 24000203, ironAttribute = 26;
  LocalServer server;
  Phone anna(server, "anna");
  // The first three amounts are wrong: none, a negative one, and one so large that its price must
  // be refused rather than overflow. The last two pairs are not in the exchange table.
  for (const auto& wrong : {CmderEquipExchangeReq{iron, 0, alloy},
                            {iron, -1, alloy},
                            {iron, INT32_MAX, alloy},
                            {oil, 1, alloy},
                            {iron, 1, oil}})
    EXPECT_NE(anna.ask(wrong).refusal(), 0) << describe(wrong);
  const auto done = anna.ask(CmderEquipExchangeReq{iron, 2, alloy});
  // A newcomer has 200000 iron, and the price of one alloy is read from the table and paid twice.
  EXPECT_EQ(done.attribute(ironAttribute),
            200000 - 2 * config<EquipCailiaoCfg>().find(1)->cost1.at(0).count);
  EXPECT_EQ(done.get<BagChangeNotify>().baseBagList.at(0).count, 2);
}

TEST(Prosperity, TakesItsTroopsAlongWhenItIsLostAndRepaired) {
  LocalServer server;
  Phone anna(server, "anna");
  EXPECT_EQ(anna.ask(ProsperRecoverReq{1}).refusal(), Code::Impossible) << "nothing is lost";
  // Lost prosperity shrinks the troops to 90. Paying with gold brings back 100 and costs 10 of the
  // 5000.
  EXPECT_EQ(anna.ask(CheatReq{"setFanRong 400"}).attribute(troops), 90);
  const auto repaired = anna.ask(ProsperRecoverReq{1});
  EXPECT_EQ(std::pair(repaired.attribute(troops).value(), repaired.attribute(gold).value()),
            std::pair(100L, 4990L));
}

TEST(Square, PutsOneQuestionADayAndCountsTheFirstReply) {
  LocalServer server;
  Phone anna(server, "anna");
  // An answer can hold more than one notice about the question, and the last one is current. An id
  // of 0 means that none is pending.
  const auto pending = [&] { return anna.ask(AskAnswerInfoReq{}).last<AskAnswerInfoNotify>().id; };
  EXPECT_EQ(pending(), 1);
  const auto wrong = anna.ask(AskAnswerReplyReq{1});
  EXPECT_EQ(wrong.get<AskAnswerReplyRsp>().result, 0);
  // The second reply would be right but comes after a wrong one, so neither may bring a reward.
  for (const auto& heard : {wrong, anna.ask(AskAnswerReplyReq{2})})
    EXPECT_TRUE(heard.all<BagChangeNotify>().empty());
  EXPECT_EQ(pending(), 0);
  server.pass(86400);
  // The next day's question arrives without being asked for. This time the first reply is right
  // and brings two kinds of items.
  EXPECT_EQ(anna.heard().get<AskAnswerInfoNotify>().id, 2);
  EXPECT_EQ(anna.ask(AskAnswerReplyReq{1}).get<BagChangeNotify>().baseBagList.size(), 2);

  server.pass(86400);
  // The time starts when the question is opened: 15 seconds later 5 of the 20 are left, and after
  // 15 more a reply is too late.
  anna.ask(AskAnswerOpenReq{});
  server.pass(15);
  EXPECT_EQ(anna.ask(AskAnswerInfoReq{}).get<AskAnswerInfoNotify>().leftTime.sent, 5);
  server.pass(15);
  EXPECT_EQ(anna.ask(AskAnswerReplyReq{1}).get<AskAnswerInfoNotify>().id, 0) << "too late";

  // Seconds until the next day begins, worked out anew at each call because the clock has moved in
  // between.
  const auto midnight = [&] { return timeOn(dayOf(server.world()) + 1) - server.world().now; };
  server.pass(midnight() + 1);
  const auto question = pending();
  // Stops five seconds before midnight. The question opened there is ten seconds old at the next
  // check, five of them in the new day, and must not be swapped under the player.
  server.pass(midnight() - 5);
  anna.ask(AskAnswerOpenReq{});
  server.pass(10);
  EXPECT_EQ(pending(), question) << "it is open at midnight";
  anna.ask(AskAnswerReplyReq{1});
  // The new day's question follows once the old one is answered and its time is over.
  server.pass(20);
  EXPECT_EQ(pending(), question + 1) << "that of the new day";

  EXPECT_EQ(anna.ask(PlayerDecorateReq{2}).refusal(), Code::Impossible) << "of a higher level";
}

TEST(Energy, ComesBackUpToItsLimitAlsoWhileTheServerRests) {
  LocalServer server;
  Phone anna(server, "anna");
  anna.ask(CheatReq{"delItem 20000008 10"});
  server.pass(299);
  // One second before the first point comes back: 100 - 10 - 1 = 89.
  EXPECT_EQ(anna.ask(CheatReq{"delItem 20000008 1"}).attribute(energy), 89);
  // The 300 seconds for a point run from the first spending. Had the second one restarted them,
  // nothing would have come yet.
  server.pass(1);
  EXPECT_EQ(anna.heard().attribute(energy), 90) << "spending does not set the clock back";
  // The 1100 seconds of rest are worth three points and leave 200 seconds over. The next 100
  // complete a fourth, so 90 + 3 + 1 = 94.
  server.restart(3 * 300 + 200);
  Phone again(server, "anna");
  server.pass(100);
  EXPECT_EQ(again.heard().attribute(energy), 94);
  // Ten more points would make 104, but the limit of 100 holds.
  server.pass(3000);
  EXPECT_EQ(again.heard().attribute(energy), 100);
}

TEST(Prosperity, RisesByBuildingsAndIsActivatedStepByStep) {
  LocalServer server;
  Anna anna(server);
  EXPECT_EQ(anna.ask(ProsperActivateReq{2}).refusal(), Code::Impossible) << "a low control centre";
  // Raises the control centre, which lifts the first refusal. The units go so that the gain in
  // power below is that of the bonuses alone.
  anna.cheat({"setBuildLevel 101 9", noTanks, noSquads});
  EXPECT_EQ(anna.ask(ProsperActivateReq{3}).refusal(), Code::Impossible) << "one after the other";
  const auto risen = anna.ask(ProsperActivateReq{2});
  EXPECT_EQ(risen.get<ProsperActivateRsp>().lv, 2);
  // told still has the power from before, since ask() doesn't update it. Half a percent is worth
  // 10, so two make 20.
  EXPECT_EQ(risen.attribute(power), anna.told[power] + 20) << "two bonuses of half a percent";
  EXPECT_EQ(anna.ask(ProsperActivateReq{3}).refusal(), Code::Impossible) << "too few buildings";
}

TEST(Energy, IsSoldAsOftenAsTheTableSays) {
  LocalServer server;
  Phone anna(server, "anna");
  for (int bought = 0; bought < 2; ++bought)
    EXPECT_EQ(anna.ask(PlayerBuyEnergyReq{}).get<PlayerBuyEnergyRsp>().result, 1);
  EXPECT_EQ(anna.ask(PlayerBuyEnergyReq{}).refusal(), Code::Impossible);
  // The number of purchases counts for a day, so the next day allows them again.
  server.pass(86400);
  anna.heard();
  anna.ask(PlayerBuyEnergyReq{}).get<PlayerBuyEnergyRsp>();
}

TEST(Breakthroughs, LeadBeyondTheHighestLevelTaskByTask) {
  constexpr std::int32_t own = 1, ironWill = 62000001;
  LocalServer server;
  Phone anna(server, "anna");
  EXPECT_EQ(anna.ask(CommandTuPoActiveTaskReq{own}).refusal(), Code::Impossible) << "too early";
  anna.ask(CheatReq{"setLevel 80"});
  // The level alone is not enough: the step also asks for experience, which the next cheat
  // supplies.
  EXPECT_EQ(anna.ask(CommandTuPoActiveTaskReq{own}).refusal(), Code::Impossible) << "experience";
  anna.ask(CheatReq{"addItem 20000007 2000000"});
  auto task = anna.ask(CommandTuPoActiveTaskReq{own}).get<CommandTuPoTaskRsp>();
  EXPECT_EQ(anna.ask(CommandTuPoTaskCompletedReq{own, task.keyId}).refusal(), Code::Impossible);
  // Deeds count from the start of their task. The loop checks this by expecting each new task to
  // begin at 0.
  anna.ask(CheatReq{"deed MonsterBeaten 90"});  // before its task has begun
  for (std::int32_t place = 101; place <= 110; ++place)
    anna.ask(CheatReq{"setBuildLevel " + std::to_string(place) + " 80"});
  anna.ask(CheatReq{"addItem 24000202 40"});
  EXPECT_EQ(anna.ask(CommandTuPoUpgradeReq{}).refusal(), Code::Impossible);
  // Each round completes the task in hand, fetches the next and does the deed it asks for. Two
  // deeds and the empty last entry make three completions; after the third there is no task to
  // fetch.
  for (const char* deed : {"MonsterBeaten 40", "Gathered 20000000", ""}) {
    anna.ask(CommandTuPoTaskCompletedReq{own, task.keyId}).get<CommandTuPoTaskCompletedRsp>();
    if (!*deed) break;
    task = anna.ask(CommandTuPoTaskReq{own}).get<CommandTuPoTaskRsp>();
    EXPECT_EQ(task.curVal, 0);
    const auto told = anna.ask(CheatReq{std::string("deed ") + deed});
    // The server has to send the new progress along with the deed, as the client doesn't ask for
    // it.
    EXPECT_GT(told.get<CommandTuPoTaskRsp>().curVal, 0) << "without being asked";
  }
  EXPECT_EQ(anna.ask(CommandTuPoUpgradeReq{}).get<TalentStatusNotify>().tupoPoint, 2);
  // Points alone don't open this talent. Chain 4 has to be complete, after which one of the two
  // points is spent.
  EXPECT_EQ(anna.ask(TalentAddPointReq{ironWill, 1}).refusal(), Code::Impossible) << "its chain";
  anna.ask(CheatReq{"completeChain 4"});
  EXPECT_EQ(anna.ask(TalentAddPointReq{ironWill, 1}).get<TalentAddPointRsp>().tupoPoint, 1);
  EXPECT_EQ(anna.ask(TalentResetReq{1}).attribute(gold), 5000 - 500);
  // Taking back breakthrough talents costs 500 and must not use up the free reset of the ordinary
  // ones; the two are counted apart.
  EXPECT_EQ(anna.ask(TalentInfoReq{}).get<TalentInfoRsp>().state, 0) << "the other stays free";
}

}  // namespace
}  // namespace server
