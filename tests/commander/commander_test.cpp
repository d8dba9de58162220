#include "kite/manager/commander_manager.h"

#include "client.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/armory_manager.h"

namespace kite {
namespace {

constexpr std::int32_t salvo = 61000001, wall = 61000002, eye = 61000003, tanks = 61000021;
constexpr std::int32_t salvoBuff = 20101, betterSalvo = 20102, salvoType = 201;
constexpr std::int32_t tank = 11010001, squad = 11020001;

struct Commander : testing::Test, Client {
  CommanderManager& manager = the<CommanderManager>();
  std::int64_t now = std::int64_t(getServerTime());

  // In hundredths of a percent.
  std::int64_t attackOf(std::int32_t unit) {
    return the<UnitProperties>().bonuses(*config<WuQiCfg>().find(unit)).of("gongji");
  }
};

TEST_F(Commander, HoldsOneBuffOfEachType) {
  const auto before = attackOf(tank);
  receive(PlayerBuffInfoRsp{{{salvoBuff, now + 100}}});
  EXPECT_EQ(attackOf(tank) - before, 500);
  receive(PlayerBuffAddNotify{{betterSalvo, now + 500, now + 400}});
  EXPECT_EQ(attackOf(tank) - before, 1000);
  EXPECT_EQ(manager.getSkillBuffInfo(salvoBuff)->id, betterSalvo) << "whatever covers the type";
  EXPECT_EQ(manager.getBuffTypeList(), std::vector<std::int32_t>{salvoType});
  EXPECT_EQ(manager.buffLeft(*manager.getBuffInfoByType(salvoType)), 100) << "it is paused";
  receive(PlayerBuffAddNotify{{1, now + 500}});  // nobody knows it
  receive(PlayerBuffRemoveNotify{salvoBuff});
  EXPECT_EQ(attackOf(tank), before);
  EXPECT_TRUE(manager.getBuffTypeList().empty());
}

TEST_F(Commander, ListsReadySkillsFirst) {
  receive(ChipSkillInfoRsp{.skillInfoList = {{salvo, 1, 1, 1, 1, 1}, {eye, 1, 1, 1, 1, 0}},
                           .cdList = {{std::uint32_t(salvo), std::uint32_t(now + 60)}}});
  using State = CommanderManager::SkillState;
  EXPECT_EQ(manager.getZhuDongSkillsList(CommanderManager::usedSkills),
            (std::vector{eye, salvo, wall}));
  EXPECT_EQ(manager.checkZhuDongSkillIsUse(salvo), State::Cooling);
  EXPECT_EQ(manager.checkZhuDongSkillIsUse(eye), State::NotLearned) << "a chip is missing";
  receive(PlayerSkillUseRsp{salvo, now - 1});
  EXPECT_EQ(manager.checkZhuDongSkillIsUse(salvo), State::Ready);
  EXPECT_EQ(manager.isCanUseSkill(CommanderManager::usedSkills), 2);
}

TEST_F(Commander, CountsSkillsAndTalentsForTheirUnitsOnly) {
  const auto tankBefore = attackOf(tank), squadBefore = attackOf(squad);
  receive(ChipSkillInfoRsp{.skillInfoList = {{tanks, 3, 1, 1, 1, 0}}});
  EXPECT_EQ(attackOf(tank) - tankBefore, 50) << "one chip for attack, but no level without all";
  receive(ChipSkillActivateRsp{tanks, 4});
  EXPECT_EQ(attackOf(tank) - tankBefore, 100 + 3 * 150);
  receive(TalentAddPointRsp{.id = TankTalent, .value = 4});
  EXPECT_EQ(attackOf(tank) - tankBefore, 100 + 3 * 150 + 4 * 25);
  EXPECT_EQ(attackOf(squad), squadBefore);
}

TEST_F(Commander, TakesBackTalentsOfOneTree) {
  receive(TalentInfoRsp{.list = {{TroopTalent, 3}, {TankTalent, 2}, {FirstOfTree, 1}}});
  receive(TalentResetRsp{.result = 0});
  EXPECT_EQ(manager.getTalentInfo(TankTalent), 2) << "it was refused";
  receive(TalentResetRsp{.result = 1, .resetType = 1});
  EXPECT_EQ(manager.getTalentInfo(FirstOfTree), 0);
  EXPECT_FALSE(manager.getTalentReset());
  receive(TalentResetRsp{.result = 1, .resetType = 0, .weaponPoint = 2});
  EXPECT_EQ(manager.getTalentInfo(TankTalent), 0);
  EXPECT_EQ(manager.getTalentInfo(TroopTalent), 3);
  EXPECT_EQ(manager.getTalentPoint(UnitPoints), 2);
  EXPECT_TRUE(manager.getTalentReset()) << "the next one costs gold";
}

}  // namespace
}  // namespace kite
