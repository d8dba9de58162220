/*
 * Feeds server answers to a logged-in client and checks what its commander managers derive from
 * them: unit bonuses, skill states, talent points, tab counts and hints. No test calls a setter on
 * a manager; state changes only by receive, so the order of messages within a test matters and
 * later ones build on earlier ones. Bonuses are mostly compared with a value read beforehand,
 * because a unit may already have some. The last test needs no client, since it passes the
 * technology levels in itself.
 */
#include "kite/manager/commander/commander_manager.h"

#include "commander/commander_client.h"
#include "kite/event/event_name.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/message/armory/armory.h"
#include "kite/message/bag/bag.h"

namespace kite {
namespace {

constexpr std::int32_t salvo = 61000001, wall = 61000002, eye = 61000003, tanks = 61000021;
constexpr std::int32_t salvoBuff = 20101, betterSalvo = 20102, salvoType = 201;

struct Commander : CommanderClient {
  CommanderManager& manager = the<CommanderManager>();
  std::int64_t now = std::int64_t(getServerTime());
  // Names bag position 1 each time, so a test that calls this repeatedly works with one stack, not
  // a growing bag.
  void hold(std::int32_t item, std::int64_t count) {
    receive(BagChangeNotify{.baseBagList = {{.pos = 1, .itemId = item, .count = count}}});
  }
};

TEST_F(Commander, HoldsOneBuffOfEachType) {
  const auto before = bonusOf(tank);
  const auto listed = manager.buffs.getBuffTypeList();
  receive(PlayerBuffInfoRsp{{{salvoBuff, now + 100}}});
  EXPECT_EQ(bonusOf(tank) - before, 500);
  // The third number is the moment of the pause. Time left is then counted from there and not from
  // the clock: 500 - 400 = 100.
  receive(PlayerBuffAddNotify{{betterSalvo, now + 500, now + 400}});
  EXPECT_EQ(bonusOf(tank) - before, 1000);
  EXPECT_EQ(manager.buffs.getSkillBuffInfo(salvoBuff)->id, betterSalvo)
      << "whatever covers the type";
  EXPECT_EQ(manager.buffs.getBuffTypeList(), listed) << "what can be had is listed anyway";
  EXPECT_EQ(manager.buffs.buffLeft(*manager.buffs.getBuffInfoByType(salvoType)), 100)
      << "it is paused";
  receive(PlayerBuffAddNotify{{1, now + 500}});  // nobody knows it
  // The removal names the weaker buff although the better one is held. It must still empty the
  // slot, as buffs are kept by type.
  receive(PlayerBuffRemoveNotify{salvoBuff});
  EXPECT_EQ(bonusOf(tank), before);
  EXPECT_EQ(manager.buffs.getBuffInfoByType(salvoType), nullptr);
}

TEST_F(Commander, StoresMoreWhileThatBuffLasts) {
  receive(PlayerBuffAddNotify{{salvoBuff, now + 100}});
  EXPECT_EQ(manager.buffs.withStorageBuff(1001), 1001);
  receive(PlayerBuffAddNotify{{20501, now + 100}});
  // An odd amount shows the rounding: 1001 and half of it is 1501.5, and the fraction is dropped.
  EXPECT_EQ(manager.buffs.withStorageBuff(1001), 1501);
}

TEST_F(Commander, ListsReadySkillsFirst) {
  receive(ChipSkillInfoRsp{.skillInfoList = {{salvo, 1, 1, 1, 1, 1}, {eye, 1, 1, 1, 1, 0}},
                           .cdList = {{std::uint32_t(salvo), std::uint32_t(now + 60)}}});
  using State = CommanderSkills::SkillState;
  // The list does not follow checkZhuDongSkillIsUse alone: eye still lacks a chip but precedes
  // salvo, which is cooling, and wall, which the answer did not mention, comes last.
  EXPECT_EQ(manager.skills.getZhuDongSkillsList(CommanderSkills::usedSkills),
            (std::vector{eye, salvo, wall}));
  EXPECT_EQ(manager.skills.checkZhuDongSkillIsUse(salvo), State::Cooling);
  EXPECT_EQ(manager.skills.checkZhuDongSkillIsUse(eye), State::NotLearned) << "a chip is missing";
  // An end of cooling that already lies in the past makes the skill ready at once, so the clock
  // needn't be stepped.
  receive(PlayerSkillUseRsp{salvo, now - 1});
  EXPECT_EQ(manager.skills.checkZhuDongSkillIsUse(salvo), State::Ready);
  EXPECT_EQ(manager.skills.isCanUseSkill(CommanderSkills::usedSkills), 2);
}

TEST_F(Commander, CountsSkillsAndTalentsForTheirUnitsOnly) {
  const auto tankBefore = bonusOf(tank), squadBefore = bonusOf(squad);
  receive(ChipSkillInfoRsp{.skillInfoList = {{tanks, 3, 1, 1, 1, 0}}});
  EXPECT_EQ(bonusOf(tank), tankBefore) << "no level without all chips";
  const auto& unit = *config<WuQiCfg>().find(tank);
  // The share of hit points is in hundredths of a percent, hence the division by 10000. The 12
  // comes on top and is not scaled by the bonus.
  EXPECT_EQ(the<UnitProperties>().of(unit)[1].gained, unit.hp * bonusOf(tank, "hp") / 10000 + 12)
      << "but two of them add plain hit points";
  // Only the chip in position 4 was missing. The level 3 from the first answer was kept meanwhile
  // and now counts: 3 * 150 = 450.
  receive(ChipSkillActivateRsp{tanks, 4});
  EXPECT_EQ(bonusOf(tank) - tankBefore, 3 * 150);
  receive(TalentAddPointRsp{.id = TankTalent, .value = 4});
  EXPECT_EQ(bonusOf(tank) - tankBefore, 3 * 150 + 4 * 25);
  EXPECT_EQ(bonusOf(squad), squadBefore);
}

TEST_F(Commander, TakesBackTalentsOfOneTree) {
  receive(TalentInfoRsp{.list = {{TroopTalent, 3}, {TankTalent, 2}, {FirstOfTree, 1}}});
  receive(TalentResetRsp{.result = 0});
  EXPECT_EQ(manager.talents.getTalentInfo(TankTalent), 2) << "it was refused";
  // Resetting type 1 empties the tree but leaves the flag of getTalentReset alone. Only the reset
  // of type 0 further down raises it.
  receive(TalentResetRsp{.result = 1, .resetType = 1});
  EXPECT_EQ(manager.talents.getTalentInfo(FirstOfTree), 0);
  EXPECT_FALSE(manager.talents.getTalentReset());
  receive(TalentResetRsp{.result = 1, .resetType = 0, .weaponPoint = 2});
  EXPECT_EQ(manager.talents.getTalentInfo(TankTalent), 0);
  // TroopTalent keeps its 3 points through both accepted resets, so a reset must not simply clear
  // all talents.
  EXPECT_EQ(manager.talents.getTalentInfo(TroopTalent), 3);
  EXPECT_EQ(manager.talents.getTalentPoint(UnitPoints), 2);
  EXPECT_TRUE(manager.talents.getTalentReset()) << "the next one costs gold";
}

TEST_F(Commander, GivesWhatNamesAUnitToThatUnitOnly) {
  constexpr std::int32_t goliath = 11010012, victory = 62000010;
  // Read from tank alone but used for all three units, so the test relies on them starting with
  // equal bonuses.
  const auto before = bonusOf(tank);
  receive(TalentAddPointRsp{.id = victory, .value = 2, .tupoPoint = 3});
  receive(ChipExUpgradeRsp{tank, 2});
  EXPECT_EQ(bonusOf(goliath) - before, 2 * 200);
  EXPECT_EQ(bonusOf(tank) - before, 80);
  EXPECT_EQ(bonusOf(squad), before);

  EXPECT_EQ(manager.talents.getTalentPoint(TreePoints), 0);
  // The 3 points arrived with the talent answer above and were held back. An entry in taskList
  // marks a chain as complete, while activityList holds those merely begun.
  receive(CommandTuPoTaskListRsp{.taskList = {{std::int32_t(Chain::Talents), 1}}});
  EXPECT_EQ(manager.talents.getTalentPoint(TreePoints), 3) << "once its chain is complete";
}

TEST_F(Commander, TellsTheTabsWhatWaits) {
  std::map<int, int> told;
  Disposable listener;
  the<EventManager>().addEventListener<EventName::TAB_MODULE_SET_UNREAD>(listener, [&](auto& tab) {
    if (tab.modName == "SkillChipMod") told[tab.index] = tab.value;
  });
  hold(24300001, 3);
  EXPECT_EQ(told[1], 3 * 6)
      << "after the bag has them, once for each position that they suffice for";
  for (const auto& [chip, menu] :
       std::map<int, int>{{24300002, 5}, {24300004, 3}, {24300006, 6}, {GameDef::ITEM_SKILL, 0}}) {
    hold(chip, 1);
    EXPECT_EQ(manager.chips.checkChipActiveIndex(), menu) << chip;
  }

  // Weapon level 50 is enough for the aura, as the same level opens it below. What is missing here
  // is the skill.
  receive(WeaponInfoNotify{{{tank, 50}}});
  EXPECT_EQ(manager.auras.getWeaponAuraCanActive(1), 0)
      << "the skill that opens them lacks its chips";
  setLevel(23);
  receive(ChipSkillInfoRsp{.skillInfoList = {{tanks, 0, 1, 1, 1, 0}}});
  receive(ChipSkillActivateRsp{tanks, 4});
  EXPECT_EQ(manager.auras.getWeaponAuraCanActive(1), 1);
  // Asks contains and not told[2], which would insert a zero and hide whether the tab was ever
  // told.
  EXPECT_FALSE(told.contains(2) || manager.chips.checkChipAuraActive()) << "before their level";
  setLevel(24);
  // The same weapons are sent again so that something arrives after the level has risen to 24, and
  // the count is read after that.
  receive(WeaponInfoNotify{{{tank, 50}}});
  EXPECT_EQ(told[2], 1);
  receive(ChipAuraActivateRsp{11});
  // The entry was 1 just before, so this 0 must come from a new event and not from an empty map.
  EXPECT_EQ(told[2], 0);
}

TEST_F(Commander, PointsABeginnerToSkillsWhenHeHasBooksToSpare) {
  const struct {
    std::int64_t level, books;
    bool hints;
  } cases[] = {{15, 1, false}, {15, 2, true}, {16, 2, false}};
  // Two books are needed, and the hint is gone from level 16. Each case differs from a neighbour
  // in one value, so a failure points to one condition.
  for (const auto& [level, books, hints] : cases) {
    setLevel(level);
    hold(GameDef::ITEM_SKILL, books);
    EXPECT_EQ(manager.chips.checkChipIsLevel(), hints) << books << " books at level " << level;
  }
}

TEST_F(Commander, CountsTheHighestActivatedAuraOfEachKindInATroop) {
  // Aura 11 gives way to 12 of the same kind. 14 is activated too, but this troop with its three
  // 1101 units doesn't get it, so activation alone is not enough.
  receive(ChipSkillInfoRsp{.auraIdList = {11, 12, 14, 21}});
  std::vector<std::int32_t> ids;
  for (const auto* aura :
       manager.auras.getTroopAuras({11010002, tank, 11010003, squad, 11030001, 7}))
    ids.push_back(aura->id);
  EXPECT_EQ(ids, (std::vector{12, 21}));
  receive(ChipSkillInfoRsp{});
  EXPECT_FALSE(manager.auras.getAuraActiveId(11)) << "each answer names them all";
}

TEST_F(Commander, HintsAtAChainThatCanBegin) {
  constexpr std::int32_t level = 8, experience = 9, fullAt = 10, breakthroughs = 281;
  // A chain can begin at level 80 with full experience, as long as no more chains are begun than
  // there were breakthroughs: 1 begun with 0 is refused, 1 with 1 is allowed, 2 with 1 is refused.
  const struct {
    std::int64_t level, experience, breakthroughs;
    std::int32_t begun;  // so many chains
    bool hints;
  } cases[] = {{79, 100, 0, 0, false}, {80, 99, 0, 0, false}, {80, 100, 0, 0, true},
               {80, 100, 0, 1, false}, {80, 100, 1, 1, true}, {80, 100, 1, 2, false},
               {80, 100, 2, 2, true}};
  // By reference, because the message of the expectation subtracts cases from the address of each
  // to print the index of the case.
  for (const auto& each : cases) {
    receive(PlayerAttrNotify{{{level, each.level},
                              {experience, each.experience},
                              {fullAt, 100},
                              {breakthroughs, each.breakthroughs}}});
    CommandTuPoTaskListRsp chains;
    for (std::int32_t chain = 1; chain <= each.begun; ++chain)
      chains.activityList.push_back({chain, 1});
    receive(chains);
    EXPECT_EQ(the<CommanderTuPoManager>().canBeginAny(), each.hints) << &each - cases;
  }

  EXPECT_TRUE(the<CommanderTuPoManager>().isShowCommanderTuPoIcon()) << "begun, but not complete";
  // This answer has no begun chains, and it replaces the two left over from the last case.
  receive(CommandTuPoTaskListRsp{.taskList = {{2, 1}, {3, 1}}});
  EXPECT_FALSE(the<CommanderTuPoManager>().isShowCommanderTuPoIcon());
}

TEST(FutureTechnology, CountsByItsLevelAndForTheUnitsItNames) {
  constexpr std::int32_t lines = 63000001, thrift = 63000003, goliath = 11010012;
  // Answers the same level for whatever technology is asked. The inner lambda copies level, since
  // it is called after the outer one has returned.
  const auto at = [](std::int64_t level) { return [=](std::int32_t) { return level; }; };
  EXPECT_EQ(techRate(lines, TechEffect::Speed, at(3)), 600);
  EXPECT_EQ(techRate(lines, TechEffect::Cost, at(3)), 0);
  EXPECT_EQ(loadRateOf(goliath, at(3)), 300);
  EXPECT_EQ(loadRateOf(tank, at(3)), 0);
  EXPECT_EQ(futureTechs(FutureKind::Development, 2).at(0)->id, thrift);
  // One entry for each level up to lv_max, with none for level zero.
  EXPECT_EQ(std::ssize(futureTechLevels(thrift)), config<SkillCfg>().find(thrift)->lv_max);
  EXPECT_TRUE(isFutureTechOpen(thrift, at(3)));
  // Thrift opens when the levels asked for reach 3. An id without a technology stays closed at any
  // level.
  EXPECT_FALSE(isFutureTechOpen(thrift, at(2)) || isFutureTechOpen(1, at(9)));
}

}  // namespace
}  // namespace kite
