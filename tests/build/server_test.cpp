/*
 * Checks upgrades, production orders, speed-ups and ammunition against exact costs and times, with
 * the server running and stopped. Requests go out over a phone, while the helpers of the fixture
 * log in anew and read the record that the server sends at login. Amounts are therefore compared
 * before and after an action as the server knows them, not as an earlier phone remembers them.
 */
#include "kite/message/armory/ammo.h"
#include "kite/message/armory/armory.h"
#include "kite/message/bag/bag.h"
#include "kite/message/build/build.h"
#include "kite/message/role/role.h"
#include "kite/message/service/cheat.h"
#include "kite/rule/build/build.h"
#include "server/phone.h"

namespace server {
namespace {

constexpr std::int32_t tanks = 102, ranger = 11010001;

// The helpers open a further phone for the same player and leave the one in use connected to the
// test, which goes on asking with it.
struct BaseTest : testing::Test {
  LocalServer server;
  Phone anna{server, "anna"};

  // Gives -1 for a name that the record lacks, so a missing attribute can't be mistaken for an
  // empty store.
  std::int64_t has(const std::string& attribute) {
    const Phone again(server, "anna");
    for (const auto& [name, value] : again.record.playerData.numbers)
      if (name == attribute) return value;
    return -1;
  }
  // A building that isn't there yields a default record. That is why the test for the lab compares
  // the id itself.
  BuildingRecord building(std::int32_t id) {
    const Phone again(server, "anna");
    for (const auto& each : again.record.buildData)
      if (each.id == id) return each;
    return {};
  }
  // A kind of unit that isn't listed counts as 0, which lets a test compare sums without caring
  // whether the player owned it before.
  std::int64_t units(std::int32_t id) {
    const Phone again(server, "anna");
    for (const auto& each : again.record.weaponData)
      if (each.id == id) return each.amount;
    return 0;
  }
};

TEST_F(BaseTest, AnUpgradeIsPaidRunsAndEndsAlsoWhileTheServerIsOff) {
  const auto iron = has("tie");
  Phone phone(server, "anna");
  const auto begun = phone.ask(BuildUpgrateReq{ControlCentre, 1}).get<BuildUpgrateRes>();
  EXPECT_EQ(begun.result, 1);
  EXPECT_EQ(begun.buildData.leftTime.sent, 60);
  EXPECT_EQ(phone.ask(BuildUpgrateReq{ControlCentre, 1}).refusal(), Code::Impossible);
  // Paid once, although the request was sent twice: the second was refused and must not cost
  // anything.
  EXPECT_EQ(has("tie"), iron - 9000);
  // The stop counts towards the upgrade: 60 - 59 leaves 1 second. The second stop is far longer
  // than needed, and the level must still rise by just one.
  server.restart(59);
  EXPECT_EQ(building(ControlCentre).leftTime.sent, 1);
  server.restart(1000);
  const auto ended = building(ControlCentre);
  EXPECT_EQ(ended.lv, 2);
  EXPECT_EQ(ended.leftTime.sent, 0);
  EXPECT_EQ(building(105).id, 105) << "the second level opens the lab";
}

TEST_F(BaseTest, TheLastSecondsAreFreeAndAllBeforeCostGold) {
  anna.ask(BuildUpgrateReq{ControlCentre, 1});
  const auto paid = anna.ask(BuildAccUpgrateReq{ControlCentre});
  EXPECT_EQ(paid.get<BuildUpgrateNotify>().buildDatas[0].lv, 2);
  constexpr std::int32_t gold = 93;
  // Finishing right at the start costs 2 gold. The upgrade of the tanks below has run for 20
  // seconds and ends free, so no message names a total of gold.
  EXPECT_EQ(paid.attribute(gold), 5000 - 2);
  anna.ask(BuildUpgrateReq{tanks, 2});
  server.pass(20);
  const auto free = anna.ask(BuildAccUpgrateReq{tanks});
  EXPECT_EQ(free.get<BuildUpgrateNotify>().reason, 1);
  EXPECT_EQ(free.attribute(gold), std::nullopt);
  EXPECT_EQ(anna.ask(BuildAccUpgrateReq{tanks}).refusal(), Code::NothingRuns);
}

TEST_F(BaseTest, RefusalsCostNothing) {
  anna.ask(CheatReq{"setBuildLevel 101 30"});
  const auto iron = has("tie");
  Phone phone(server, "anna");
  // None of these may touch the stores or take a builder, because the sum at the end allows for
  // just the two upgrades begun after them.
  const std::pair<BuildUpgrateReq, std::int32_t> cases[] = {
      {{ControlCentre, 1}, Code::NotAllowed},  // the commander's level
      {{ControlCentre, 1, 1}, Code::NotAllowed},
      {{5, 1}, Code::Impossible},
      {{211, 2}, Code::Impossible},  // a factory on a lot
  };
  for (const auto& [request, code] : cases)
    EXPECT_EQ(phone.ask(request).refusal(), code) << describe(request);
  phone.ask(BuildUpgrateReq{102, 2});
  phone.ask(BuildUpgrateReq{103, 24});
  // Both builders are busy with 102 and 103, so a valid third upgrade finds no queue.
  EXPECT_EQ(phone.ask(BuildUpgrateReq{117, 25}).refusal(), Code::NoQueue);
  phone.ask(BuildAddQueueReq{}).get<BuildAddQueueRsp>();
  EXPECT_EQ(phone.ask(BuildAddQueueReq{}).refusal(), Code::NoQueue) << "VIP 0 can buy only one";
  EXPECT_EQ(has("tie"), iron - 6000 - 5000);
}

TEST_F(BaseTest, CancellingGivesMostOfItBack) {
  const auto iron = has("tie");
  Phone phone(server, "anna");
  phone.ask(BuildUpgrateReq{209, 8});
  phone.ask(BuildCancelUpgrateReq{209});
  EXPECT_EQ(building(209).type, EmptyLot);
  // Net loss after the refund: something is kept, but less than 600 iron. The lot must be empty
  // again, since the building was only being put up.
  const auto paid = iron - has("tie");
  EXPECT_GT(paid, 0);
  EXPECT_LT(paid, 600);
}

TEST_F(BaseTest, OrdersFollowEachOtherAlsoWhileTheServerIsOff) {
  const auto owned = units(ranger);
  Phone phone(server, "anna");
  // Two units take 10 seconds, so 5 each. The three orders therefore need 10, 15 and 100 seconds,
  // and a fourth finds no place.
  const auto first = phone.ask(ProduceReq{tanks, {ranger, 2}}).get<ProduceNotify>().updateUnit;
  EXPECT_EQ(first.status, 1);
  EXPECT_EQ(first.leftTime.sent, 10);
  const auto second = phone.ask(ProduceReq{tanks, {ranger, 3}}).get<ProduceNotify>().updateUnit;
  EXPECT_EQ(second.status, 0);
  phone.ask(ProduceReq{tanks, {ranger, 20}});
  EXPECT_EQ(phone.ask(ProduceReq{tanks, {ranger, 1}}).refusal(), Code::NoQueue);
  server.pass(10);
  const auto heard = phone.heard();
  EXPECT_EQ(heard.get<WeaponInfoNotify>().weaponList[0].amount, owned + 2);
  const auto pushes = heard.all<ProduceNotify>();
  // One push removes the finished order and one starts the next, in this order.
  ASSERT_EQ(pushes.size(), 2);
  EXPECT_EQ(pushes[0].type, 2);
  EXPECT_EQ(pushes[1].updateUnit.index, second.index);
  EXPECT_EQ(pushes[1].updateUnit.status, 1);
  // Of the 30 seconds the second order takes 15, and the third gets the other 15, so 100 - 15 = 85
  // remain.
  server.restart(30);
  server.step();
  EXPECT_EQ(units(ranger), owned + 5);
  const auto left = Phone(server, "anna").ask(ProducerInfoReq{}).get<ProducerInfoRsp>().unitArray;
  ASSERT_EQ(left.size(), 1);
  EXPECT_EQ(left[0].leftTime.sent, 85) << "it began when the second one ended";
}

TEST_F(BaseTest, ItemsShortenWhatTheyFit) {
  constexpr std::int32_t anyTimer = 24000001, production = 24000101, building = 24000103;
  for (const auto* item : {"24000001 2", "24000101 1", "24000103 1"})
    anna.ask(CheatReq{std::string("addItem ") + item});
  anna.ask(CheatReq{"setBuildLevel 101 9"});
  anna.ask(BuildUpgrateReq{tanks, 2});
  const auto order = anna.ask(ProduceReq{tanks, {ranger, 20}}).get<ProduceNotify>().updateUnit;
  // The cases run in order on one bag. Those refused must use up nothing, or the last two would
  // lack their items. Only one production item is owned, so asking for 2 is TooFew while 1 is
  // accepted right after.
  const struct {
    CommonSpeedUpReq request;
    std::int32_t refusal;
  } cases[] = {
      {{3, tanks, order.index, building, 1}, Code::Impossible},
      {{1, tanks, 2, production, 1}, Code::Impossible},
      {{1, ControlCentre, 1, building, 1}, Code::NothingRuns},
      {{9, tanks, 2, anyTimer, 1}, Code::Impossible},
      {{4, 115, order.index, anyTimer, 1}, Code::Impossible},
      {{3, tanks, order.index, production, 2}, Code::TooFew},
      {{3, tanks, order.index, production, 1}, 0},
      {{1, tanks, 2, anyTimer, 1}, 0},
  };
  for (const auto& [request, refusal] : cases)
    EXPECT_EQ(anna.ask(request).refusal(), refusal) << describe(request);
  // Needs this-> because the constant of the same name above hides the method.
  EXPECT_EQ(this->building(tanks).lv, 2) << "more than was left ends it";
}

TEST_F(BaseTest, AmmunitionComesPieceByPiece) {
  const std::int32_t shells = 26000101;
  // The same kind of ammunition is refused until AmmoActiveReq has opened it.
  EXPECT_EQ(anna.ask(AmmoProduceReq{shells, 1}).refusal(), Code::Impossible);
  anna.ask(AmmoActiveReq{shells}).get<AmmoActiveRsp>();
  EXPECT_EQ(anna.ask(AmmoProduceReq{shells, 3}).get<AmmoProduceRsp>().unit.status, 1);
  server.pass(60);
  const auto heard = anna.heard();
  EXPECT_EQ(heard.get<AmmoInfoNotify>().list.size(), 3);
  EXPECT_EQ(heard.get<AmmoProduceNotify>().unitList[0].status, 2);
}

}  // namespace
}  // namespace server
