/*
 * Checks how officers grow, how the staff is sorted and counted, and how its windows follow server
 * messages. Growth replaces tables with single rows, so results can be worked out by hand, while
 * Staff sends a client a fixed list of five officers and asks the shared manager about them. A
 * staff message stands for the whole list: officers it does not name are gone.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/data/resources.h"
#include "kite/event/officer.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/commander_list_manager.h"
#include "kite/message/bag.h"

namespace kite {
namespace {

using Ids = std::vector<std::int32_t>;

Ids idsOf(const std::vector<OfficerView>& officers) {
  Ids ids;
  for (const auto& officer : officers) ids.push_back(officer.info.id);
  return ids;
}

// Tables that hold nothing but the case. All others come back with the next test.
struct Growth : testing::Test {
  ~Growth() override { useResources("res"); }

  OfficerView officer(const std::string& columns) {
    replaceConfig("JunguanCfg", "{[1] = {" + columns + "}}");
    return *officerView({.id = 1});
  }
};

// The bonus is the base times the sum of level and quality in ten-thousandths: 100 * (5000 + 6000)
// / 10000 is exactly 110, while 6001 makes it 110.01, rounded up to 111. In floating point 100 *
// 1.1 lies a hair above 110 and would wrongly round up as well. The capacity is 101 * 1.5 = 151.5,
// hence 152.
TEST_F(Growth, RoundsUpInWholeNumbers) {
  const struct {
    std::int64_t base, level, quality, bonus;
  } cases[] = {
      {1500, 2000, 3000, 750}, {100, 5000, 6000, 110}, {100, 5000, 6001, 111}, {0, 1, 1, 0}};
  for (const auto& [base, level, quality, bonus] : cases) {
    replaceConfig("JunGuanShengJiCfg", "{[1] = {gongji = " + std::to_string(level) + "}}");
    replaceConfig("ShengPinCfg",
                  "{[1] = {daibing = 15000, gongji = " + std::to_string(quality) + "}}");
    const auto view = officer("daibing = 101, gongji = " + std::to_string(base));
    EXPECT_EQ(propertiesOf(view)[0].bonus, bonus);
    EXPECT_EQ(capacityOf(view), 152);
  }
}

TEST_F(Growth, TakesStrategyFromTheFourthPositionOnly) {
  replaceConfig("SkillCfg", "{[7] = {xiaoguo = {{38, 60}}}}");
  replaceConfig("JinengShengjiCfg", "{[7] = {lv = 10}}");
  auto view = officer("skill = {7}, skill_zhanlve = 7");
  // With only the first skill learned, its level 9 adds nothing. Once position 4 has level 3, the
  // effect of 60 counts three times and gives 180.
  view.info.skill = {{1, 9}};
  EXPECT_EQ(strategicEffect(view, MARCH_SPEED), 0);
  view.info.skill = {{1, 9}, {4, 3}};
  EXPECT_EQ(strategicEffect(view, MARCH_SPEED), 180);
  EXPECT_EQ(strategicEffect(view, INITIATIVE, Learned::Top), 0);
}

// Whatever other players write into links and shares.
TEST(SharedOfficers, StayWithinTheTables) {
  // Each value lies beyond its range and must end at the limit; 65535 is the most that 16 bits
  // hold. An id without a row, such as 100, gives no view at all.
  const auto top = *officerView({.id = 101, .lv = 1'000'000, .qual = 99, .skill = {{1, 65535}}});
  EXPECT_EQ(top.info.lv, highestOfficerLevel());
  EXPECT_EQ(top.info.qual, highestQuality());
  EXPECT_EQ(skillsOf(top)[0].lv, skillsOf(top)[0].top);
  EXPECT_EQ(officerView({.id = 101, .lv = -5, .qual = 0})->info.lv, 1);
  EXPECT_FALSE(officerView({.id = 100}));

  Client client;
  open(NewCommanderRecruitMod{.shared = {.id = 100}});
  EXPECT_FALSE(isOpen<NewCommanderRecruitMod>());
  open(NewCommanderRecruitMod{.isShareType = 1, .shared = {.id = 101, .lv = -9, .qual = 77}});
  EXPECT_TRUE(client.showing(getLang("commanderList_1079")));
  EXPECT_FALSE(client.showing(getLang("commanderList_1004")));
}

struct Staff : testing::Test {
  Staff() {
    client.receive(GeneralInfoRsp{{{.id = 101, .lv = 3},
                                   {.id = 102, .lv = 9},
                                   {.id = 103, .lv = 3, .qual = 2},
                                   {.id = 104, .lv = 3, .qual = 2, .status = 2},
                                   {.id = 106, .lv = 1, .qual = 4, .status = 1}}});
  }
  Client client;
  CommanderListManager& manager = the<CommanderListManager>();
};

TEST_F(Staff, StandsInOrder) {
  const auto listed = [this](OfficerOrder order) {
    return idsOf(manager.getRecruited(OfficerKind::All, order));
  };
  // Ties matter here: 103, 104 and 101 share level 3, so quality puts 101 behind the others and
  // the id puts 103 before 104. In the order by quality, the level puts 102 before 101.
  EXPECT_EQ(listed(OfficerOrder::Level), (Ids{102, 103, 104, 101, 106}));
  EXPECT_EQ(listed(OfficerOrder::Quality), (Ids{106, 103, 104, 102, 101}));
  EXPECT_EQ(listed(OfficerOrder::Picker), (Ids{103, 104, 101, 102, 106}));
  EXPECT_EQ(idsOf(manager.getRecruited(OfficerKind::Logistics, OfficerOrder::Level)), Ids{102});
}

TEST_F(Staff, LeadsTroopsWhileFree) {
  const auto free = [this](Formation purpose, std::set<std::int32_t> elsewhere = {}) {
    return manager.getCommanderCanFightList(purpose, elsewhere).size();
  };
  // Officer 104 makes the difference between the two counts: its status 2 keeps it from an attack
  // but leaves it free for home defence.
  EXPECT_EQ(free(Formation::Attack), 2);
  EXPECT_EQ(free(Formation::HomeDefence), 3);
  EXPECT_EQ(free(Formation::HomeDefence, {101}), 2);
  EXPECT_TRUE(manager.getCommanderRenMingData(104, Formation::Attack));
  EXPECT_FALSE(manager.getCommanderRenMingData(104, Formation::HomeDefence));

  const auto one = manager.getCommanderDaiBingCount({101});
  EXPECT_GT(one, 0);
  // Empty places and the ids 120 and 999, which are not on the staff, add nothing.
  EXPECT_EQ(manager.getCommanderDaiBingCount({0, 101, 120, 999, 0, 0}), one);
}

TEST_F(Staff, StrengthensAllUnitsFromTheBase) {
  const auto attack = [] { return the<UnitProperties>().bonuses({.id = 1}).of("gongji"); };
  const auto before = attack();
  // This replaces a staff without skills, so the difference is what the new skills add: three
  // levels from 109, and nothing from level 9 of 101.
  client.receive(GeneralInfoRsp{{{.id = 109, .skill = {{1, 3}}}, {.id = 101, .skill = {{1, 9}}}}});
  const auto munitions = config<SkillCfg>().find(1021)->xiaoguo.front().count;
  EXPECT_EQ(attack() - before, 3 * munitions) << "only of logistics";
}

TEST_F(Staff, WindowsSurviveWhoLeaves) {
  open(NewCommanderDetailMod{103});
  EXPECT_TRUE(client.showing(getLang("officer_reyes")));
  client.receive(GeneralUpgradeRsp{103, 4});
  EXPECT_TRUE(client.showing("4"));
  client.receive(GeneralInfoRsp{{{.id = 101}}});
  client.play(0.5);
  EXPECT_FALSE(isOpen<NewCommanderDetailMod>());
}

TEST(FirstOfficer, IsPresentedAndRemembered) {
  Client client;
  const auto remembered = [] { return the<engine::Storage>().flag("newCommander0"); };
  client.receive(GeneralRecruitRsp{101, 0, 1});
  EXPECT_TRUE(isOpen<NewCommanderMod>());
  EXPECT_FALSE(remembered()) << "the server has not told yet who serves";
  // Even an empty list will do: once the server has told who serves, the next recruit is known to
  // be the first and the flag is kept.
  client.receive(GeneralInfoRsp{});
  client.receive(GeneralRecruitRsp{101, 0, 1});
  EXPECT_TRUE(remembered());
}

TEST(LevelUp, AsksOnceAndOnlyWithEnoughManuals) {
  Client client;
  client.receive(GeneralInfoRsp{{{.id = 101}}});
  open(NewCommanderUpgradeMod{101});
  client.tap(getLang("commanderList_1009"));
  EXPECT_TRUE(client.sent<GeneralUpgradeReq>().empty());

  client.receive(BagChangeNotify{.baseBagList = {{.pos = 1, .itemId = 24000200, .count = 99}}});
  client.play(1);
  client.tap(getLang("commanderList_1009"));
  // The second tap comes before any answer, so a window that did not lock itself would send two
  // requests.
  client.tap(getLang("commanderList_1009"));
  EXPECT_EQ(client.sent<GeneralUpgradeReq>().size(), 1);
  client.receive(GeneralUpgradeRsp{101, highestOfficerLevel()});
  EXPECT_FALSE(isOpen<NewCommanderUpgradeMod>()) << "there is no further level";
}

}  // namespace
}  // namespace kite
