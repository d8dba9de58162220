/*
 * Drives the managers of buildings, research, units and ammunition with server messages and
 * compares what they then report. The fixture is a test and a client at once: login() receives a
 * player record, further messages change it, and the<...>() reaches the manager under test. Where
 * a sign or a message on the screen is expected, play() has to run first, because it appears with
 * time and not with the message itself. The aliases of the fixture only sort the tests into suites
 * by topic.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/config/build/research.h"
#include "kite/event/armory/armory.h"
#include "kite/event/build/build.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/build/research_manager.h"
#include "kite/manager/build/timed_work.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/build/research.h"
#include "kite/message/login/login.h"

namespace kite {
namespace {

// The first is the id of a building, the others are ids of units.
constexpr std::int32_t tanks = 102, ranger = 11010001, bulwark = 11010002, titan = 11010003;

// GoogleTest makes a new fixture for each test, so no test sees the buildings or orders of
// another.
struct BaseManagers : testing::Test, Client {
  // The record of a player with these attributes, buildings and units.
  void login(std::vector<NameInt64> attributes, std::vector<BuildingRecord> buildings,
             std::vector<WeaponRecord> weapons = {}) {
    // May be called again within a test: loops log in anew for each row, and the new record has to
    // replace the old one.
    PlayerLoginRes record;
    record.playerData.numbers = std::move(attributes);
    record.buildData = std::move(buildings);
    record.weaponData = std::move(weapons);
    receive(record);
  }
  // What the base shows above a building.
  static std::string sign(std::int32_t id) {
    for (const auto& building : the<SceneManager>().getBuildings())
      if (building.id == id) return building.sign;
    // This differs from an empty sign, which means that the building stands there with nothing
    // above it.
    return "none";
  }
};
using BuildManagerTest = BaseManagers;
using ArmoryManagerTest = BaseManagers;

TEST_F(BuildManagerTest, KeepsKnownBuildingsAndCountsWhoIsBusy) {
  // Building 5 is not known and is dropped along with its 60 seconds. Of the three builders, 102
  // takes one by its remaining time and 103 one by its breakthrough, which leaves one free.
  login({{"jianZaoDL", 3}}, {{.id = 101, .type = 1, .lv = 4},
                             {.id = 5, .type = 2, .lv = 9, .leftTime = {60}},
                             {.id = 102, .type = 2, .lv = 2, .leftTime = {5}},
                             {.id = 103, .type = 24, .lv = 80, .isTuPo = 1}});
  auto& base = the<BuildManager>();
  EXPECT_EQ(base.getBuildDatas().size(), 3);
  EXPECT_EQ(base.getFreeListNum(), 1);
  // Six seconds outlast the five of building 102, yet its builder stays busy.
  play(6);
  EXPECT_EQ(base.getFreeListNum(), 1) << "only the server ends work";
  receive(BuildUpgrateRes{0, {}});  // a refusal without a record
  // Building 102 comes back without remaining time, which frees its builder. The unknown building
  // 6 must not be added.
  receive(BuildUpgrateNotify{{{.id = 102, .type = 2, .lv = 3}, {.id = 6, .lv = 1}}, 1});
  EXPECT_EQ(base.getBuildDatas().size(), 3);
  EXPECT_EQ(base.getFreeListNum(), 2);
  EXPECT_EQ(base.getArmoryBuildLevelById(102), 3);
}

TEST_F(BuildManagerTest, AnUpgradeOfTheCommandCenterUnlocksBuildingsOnlyAtItsEnd) {
  login({}, {{.id = 101, .type = 1, .lv = 1}});
  std::vector<std::int32_t> levels;
  Disposable listener;
  // Registered after the login, so the levels collected come from the two messages below. The
  // first still carries level 1 with 60 seconds to go and must not count as a new level.
  the<EventManager>().addEventListener<EventName::BUILD_CONTROL_LEVEL_UP>(
      listener, [&](auto& center) { levels.push_back(center.level); });
  receive(BuildUpgrateNotify{{{.id = 101, .type = 1, .lv = 1, .leftTime = {60}}}});
  receive(BuildUpgrateNotify{{{.id = 101, .type = 1, .lv = 2}}, BuildUpgrateNotify::Finished});
  EXPECT_EQ(levels, std::vector{2});
}

TEST_F(BuildManagerTest, EachResearchIsAnnouncedAtItsEnd) {
  const auto tell = [&](std::int32_t id, std::int32_t lv, ResearchListInfo::Status status) {
    receive(ResearchListNotify{{{ResearchListInfo::Technology, id, lv, status}}});
  };
  // The first and the last row of the table stand for all research.
  const std::int32_t both[] = {(*config<YJSjinengCfg>().begin()).id,
                               config<YJSjinengCfg>().last()->id};
  login({}, {});
  // Both are started before either ends, so the end of one must be told while the other is still
  // running.
  for (const auto id : both) tell(id, 0, ResearchListInfo::Researching);
  for (const auto id : both) {
    tell(id, 1, ResearchListInfo::Idle);
    play(1);
    const auto name = the<Things>().find(NeedKind::Skill, id).name;
    EXPECT_TRUE(showing(getLang("research_tech_complete", name))) << name;
  }
}

// The expected order runs from 104, whose breakthrough waits, to the jobs with the least time
// left, 102 with 300 seconds before 106 with 900, and on to the lot 209. The idle ones follow by
// level: 103 and 115 at level 1, then 118, also at 1 but short of iron, then 117 at 2 and 101 at
// 3.
TEST_F(BuildManagerTest, QuickBuildListsTheMostUrgentFirst) {
  login({{"tie", 5500}, {"you", 1000000}, {"tong", 1000000}, {"gui", 1000000}, {"dengJi", 9}},
        {{.id = 118, .type = 26, .lv = 1},  // lacks iron
         {.id = 117, .type = 25, .lv = 2},
         {.id = 103, .type = 24, .lv = 1},
         {.id = 106, .type = 5, .lv = 1, .leftTime = {900}},
         {.id = 102, .type = 2, .lv = 1, .leftTime = {300}},
         {.id = 104, .type = 3, .lv = 80, .isTuPo = 1},
         {.id = 209, .type = 15},
         {.id = 115, .type = AmmoPlant, .lv = 1},
         {.id = 208, .type = 2, .lv = 80},  // no next step before its breakthrough
         {.id = 101, .type = 1, .lv = 3}});
  std::vector<std::int32_t> ids;
  for (const auto& building : the<BuildManager>().getQuickBuildInfo(QuickList::All))
    ids.push_back(building.id);
  EXPECT_EQ(ids, (std::vector<std::int32_t>{104, 102, 106, 209, 103, 115, 118, 117, 101}));
}

TEST_F(BuildManagerTest, NothingIsThereForAmmunitionWhereNoTroopLoadsIt) {
  for (const auto& [edition, isUsed] : {std::pair{"domestic", true}, {"japanese", false}}) {
    // Chosen before the login, so that the plant in the record meets the rules of this edition.
    useEdition(edition);
    login({}, {{.id = 101, .type = 1, .lv = 4}, {.id = 115, .type = AmmoPlant, .lv = 1}});
    const auto techs = the<ResearchManager>().getTechList();
    EXPECT_EQ(the<BuildManager>().isBuilt(115), isUsed) << edition;
    EXPECT_EQ(sign(115) != "none", isUsed) << edition;
    // The technology must occur once or not at all; the count is compared with the bool as 1 or 0.
    EXPECT_EQ(std::ranges::count(techs, ammoTech, [](auto& tech) { return tech.info.id; }), isUsed);
  }
}

TEST_F(ArmoryManagerTest, OrdersFollowThePushes) {
  // Type is the kind of message and index the order it is about; factory, unit and amount stay the
  // same.
  const auto push = [&](std::int32_t type, std::int32_t index, std::int32_t status) {
    receive(ProduceNotify{type, {tanks, index, ranger, 5, status, {30}, 30}});
  };
  // Counts the completions as a listener of the event, since the list of orders cannot tell a
  // finished order from a removed one.
  struct Finished : Processable {
    int count = 0;
    void registerAll() override {
      on<EventName::ARMORY_PRODUCE_COMPLETE>([this] { ++count; });
    }
  } finished;
  finished.load();
  const struct {
    int type, index, status;
    std::string orders;
    int finished;
  } cases[] = {
      {1, 7, 1, "7", 0}, {1, 8, 0, "78", 0}, {5, 9, 1, "789", 0}, {3, 8, 2, "79", 0},
      {2, 7, 2, "9", 1}, {2, 7, 2, "9", 2},  {1, 9, 1, "9", 2},
  };
  // Types 1 and 5 add an order, 3 takes one away in silence, and 2 takes it away as finished. A
  // repeated 2 for order 7 finds nothing to remove but is announced again, and a repeated 1 for
  // order 9 adds no second entry.
  for (const auto& [type, index, status, orders, count] : cases) {
    push(type, index, status);
    // Writes the indices one after the other, so "79" means orders 7 and 9. This works as long as
    // the indices have one digit.
    std::string found;
    for (const auto& order : the<ArmoryManager>().getProduceUnitsByBuildId(tanks))
      found += std::to_string(order.index);
    EXPECT_EQ(found, orders);
    EXPECT_EQ(finished.count, count);
  }
}

TEST_F(ArmoryManagerTest, FactoriesOpenOnTheBestUnitThatCanBeMade) {
  const struct {
    std::int32_t factory;
    std::vector<std::int32_t> active;
    int place;
  } cases[] = {{1, {}, 1},
               {2, {}, 2},
               {1, {ranger}, 1},
               {2, {ranger}, 2},
               {4, {bulwark}, 3},
               {3, {ranger, bulwark}, 2},
               {9, {titan, ranger}, 4}};
  for (const auto& [level, active, place] : cases) {
    login({{"dengJi", 10}}, {{.id = tanks, .type = 2, .lv = level}});
    // The active units arrive by their own message after the login, so the place depends on both.
    // A factory at level 2 opens on place 2 whether the ranger is active or nothing is.
    receive(ProducerActiveInfoRsp{{{tanks, active}}});
    EXPECT_EQ(the<ArmoryManager>().getMaxWeaponIndex(1), place) << "factory level " << level;
  }
}

TEST_F(ArmoryManagerTest, RepairOfAllIsDiscountedOnce) {
  // 5000 takes half off, as the prices below show.
  login({{"xiuli", 5000}}, {});
  receive(WeaponInfoRsp{{}, {{titan, 1}, {11010004, 1}, {ranger, 1}, {5, 1}}});  // 1, 2 and 1 gold
  using Money = ArmoryManager::Money;
  auto& armory = the<ArmoryManager>();
  // The full prices add up to 4, and half of that is 2. Halving and rounding up each price first
  // would give 3. A single unit at 1 gold still costs 1.
  EXPECT_EQ(armory.getInjureCost(Money::Gold), 2);
  EXPECT_EQ(armory.getWeaponRepairCost(titan, 1, Money::Gold), 1);
  receive(FixInjuredRsp{titan});
  EXPECT_EQ(armory.getInjureWeaponData().size(), 3);
  // Id 0 stands for all units, so nothing is left to pay for.
  receive(FixInjuredRsp{0});
  EXPECT_EQ(armory.getInjureCost(Money::Gold), 0);
}

TEST_F(ArmoryManagerTest, AmmunitionThatIsGoneIsNotTakenAlong) {
  using State = AmmoManager::State;
  constexpr std::int32_t piercers = 26000102;
  auto& ammo = the<AmmoManager>();
  // Arrives before any login, when no building is known yet. The real check is in the loop, where
  // the same ammunition is locked at plant level 2 and active at 3.
  receive(AmmoActiveInfoRsp{{piercers}});
  for (const auto& [level, state] : {std::pair(2, State::Locked), std::pair(3, State::Active)}) {
    login({}, {{.id = 115, .type = 37, .lv = level}});
    receive(AmmoActiveInfoRsp{{piercers}});
    EXPECT_EQ(ammo.getAmmoActiveState(piercers), state);
  }
  receive(AmmoInfoRsp{{{1, piercers, 10}, {2, piercers, 4}}});
  EXPECT_EQ(ammo.getAllAmmoList().front().index, 2) << "the worn one first";
  // An amount of 0 removes the entry. The result is 1 because entries are counted, not the 10 left
  // in the other one.
  receive(AmmoInfoNotify{{{2, piercers, 0}}});
  EXPECT_EQ(ammo.getAmmoAmount(piercers), 1);
  receive(AmmoProduceNotify{{{115, 3, piercers, 1, 1, {45}, 45}}});
  EXPECT_TRUE(ammo.getAmmoProduceList().empty()) << "orders join only by their own answer";
}

TEST_F(ArmoryManagerTest, SweepsTakeWhatTheStockHas) {
  login({}, {}, {{ranger, 5}, {bulwark, 0}});
  // Places are served in order from one stock. Place 1 takes 3 of the 5 rangers and place 3 the 2
  // that remain of its 4. Place 5 finds none left, and bulwark and titan are not in stock, so
  // three places drop out.
  const auto taken = the<ArmoryManager>().getSweepUnitList(
      {{1, ranger, 3}, {2, bulwark, 1}, {3, ranger, 4}, {4, titan, 1}, {5, ranger, 1}});
  ASSERT_EQ(taken.size(), 2);
  EXPECT_EQ(taken[0].amount, 3);
  EXPECT_EQ(taken[1].amount, 2);
}

TEST_F(BaseManagers, TimersOfferWhatHoldsNow) {
  const struct {
    double left;
    bool helped;
    std::int64_t corps;
    Offer offer;
  } cases[] = {{31, true, 0, Offer::Gold},  {30, true, 0, Offer::Free},
               {0, true, 0, Offer::None},   {31, false, 7, Offer::Help},
               {31, false, 0, Offer::Gold}, {30, false, 7, Offer::Free}};
  // With 30 free seconds, 31 left is still too long and 30 is free, even if help could be asked
  // for. Help needs a corps and a timer not yet helped; otherwise gold is next. A timer at 0 gets
  // no offer.
  for (const auto& [left, helped, corps, offer] : cases) {
    login({{"junTuanId", corps}}, {});
    const Timer timer{.left = {std::int64_t(left)}, .freeSeconds = 30, .helped = helped};
    EXPECT_EQ(offerFor(timer, {Offer::Free, Offer::Help, Offer::Gold}), offer) << left;
  }
}

TEST_F(BaseManagers, EverySourceStrengthensUnits) {
  // Added before the login, and it has to count together with what the attributes of the login
  // bring.
  the<UnitProperties>().add([](PropertySum& sum) {
    sum.add(136, 1000);
    sum.add(65, 150);
  });
  login({{"junXian", 1}, {"shiQi", 10000}}, {});
  const auto* tank = ArmoryManager::getWeaponCfgById(ranger);
  std::string texts;
  for (const auto& property : the<UnitProperties>().of(*tank))
    texts += property.key + " " + valueText(property) + "; ";
  EXPECT_EQ(texts, "gongji 66; hp 160; mingzhong 4%; baoji 5.5%; kangbao 2%; zaizhong 40; ");
}

TEST_F(BuildManagerTest, ShowsWhatWaitsInAWindowBehindARing) {
  login({}, {{.id = 111, .type = 16, .lv = 1}});
  ItemData part{.pos = 1001, .itemId = 70511011, .count = 1, .level = 1};
  EXPECT_EQ(sign(111), "");
  receive(BagInfoRsp{.equipBagList = {part}});
  // The sign does not change with the message itself, so a little over a second has to pass.
  play(1.1);
  EXPECT_EQ(sign(111), "gears");
  // A count of 0 tells that the item has left the bag.
  part.count = 0;
  receive(BagChangeNotify{.equipBagList = {part}});
  play(1.1);
  EXPECT_EQ(sign(111), "");
}

TEST_F(BuildManagerTest, WorkOfWhichTheRestIsFreeSaysSoAfterASleepToo) {
  login({}, {{.id = 102, .type = 2, .lv = 2, .leftTime = {600}}});
  EXPECT_EQ(sign(102), "");
  // Moves the clock without playing any frames, as when the device sleeps. Of 600 seconds 10 are
  // left, which is within the free time, and no server message says so.
  clock.advance(590);
  play(1.1);
  EXPECT_EQ(sign(102), "stopwatch");
}

}  // namespace
}  // namespace kite
