/*
 * Fills one player's state with top levels from the configuration and checks that the goals read
 * from state ask for no more than that. Each helper writes one part of the Player directly, and
 * buildings and officers add prosperity to the shared role as they go. Prosperity levels are
 * claimed after that, since they depend on both. A second change then compares each target with
 * what counted() reads from the state.
 */
#include <gtest/gtest.h>

#include "kite/config/activity/task.h"
#include "kite/config/armory/army_tech.h"
#include "kite/config/armory/weapon_part.h"
#include "kite/config/build/research.h"
#include "kite/config/campaign/chapter.h"
#include "kite/config/campaign/tower.h"
#include "kite/config/commander/achievement.h"
#include "kite/config/commander/breakthrough.h"
#include "kite/config/commander/city.h"
#include "kite/config/commander/commander.h"
#include "kite/config/commander/honors.h"
#include "kite/config/commander/skill.h"
#include "kite/config/officer/officer.h"
#include "kite/config/role/role.h"
#include "kite/config/service/helper.h"
#include "kite/config/service/task.h"
#include "kite/config/service/vip.h"
#include "kite/config/ship/device.h"
#include "kite/rule/armory/army_tech.h"
#include "kite/rule/armory/weapon_part.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/build/research.h"
#include "kite/rule/campaign/chapter.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/commander/prosperity.h"
#include "kite/rule/commander/talent.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/role/role.h"
#include "kite/rule/ship/device.h"
#include "kite/rule/ship/ship.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/build/research.h"
#include "server/campaign/chapter.h"
#include "server/command.h"
#include "server/commander/commander.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/officer/officers.h"
#include "server/phone.h"
#include "server/ship/device.h"
#include "server/ship/ship.h"

namespace server {
namespace {

using namespace kite;

// A player who has the last level of everything. No goal may be out of reach then.

void buildAll(Player& p) {
  int mine = 0;
  for (const auto& place : config<JianZhuCfg>()) {
    // Empty lots take five types in turn: the first five get IronMine to IronMine + 4, and the
    // sixth gets IronMine again.
    const auto type = place.type == EmptyLot ? IronMine + mine++ % 5 : place.type;
    BuildingRecord building{.id = place.id, .type = type, .lv = 1};
    // A step that brings no higher level is a breakthrough, which is marked Done so that the next
    // step can lead upwards. The loop ends when nextStep has nothing left, so each round has to
    // change the state it looks at.
    while (const auto next = nextStep(building)) {
      if (awaitsBreakThrough(building) || next->lv <= building.lv)
        building.isTuPo = Done;
      else
        building.lv = next->lv;
    }
    p.get<Base>().buildings[place.id] = building;
    // Prosperity is added once, for the final level: a building that ends at 30 brings 30 times
    // prosperityOfLevel, however many steps it took.
    gainProsperity(p.role, prosperityOfLevel * building.lv);
  }
}

void raiseRole(Player& p) {
  auto& role = p.role;
  role.dengJi = MaxLv;
  role.SilingDengJi = config<RenwuTupoCfg>().last()->id;
  role.jingYan = role.jingYanMax = upLevelCfg(MaxLv).jingYan;
  role.vip = config<vipDengjiCfg>().last()->id;
  role.junXian = std::int64_t(config<JunXianCfg>().size());
  role.tongShuai = config<TongShuaiCfg>().last()->id;
  auto& own = p.get<Commander>();
  for (const auto& row : config<XinPianSkillCfg>()) {
    // The skill climbs from level 1 until nextLevelOf comes back empty, with p1 to p4 staying at
    // 1.
    ChipSkill skill{.id = row.id, .lv = 1, .p1 = 1, .p2 = 1, .p3 = 1, .p4 = 1};
    while (!nextLevelOf(skill).empty()) ++skill.lv;
    own.skills[row.id] = skill;
  }
  for (int tree = TroopTalent; tree <= LogisticsTalent; ++tree)
    own.talents[tree] = highestTalentLevel(tree);
  for (const auto& row : config<SilingTianfuCfg>())
    own.talents[row.id] = highestTalentLevel(row.id);
}

void research(Player& p) {
  for (const auto& row : config<SkillCfg>()) {
    // The top level is found by asking for the cost of the next one: with costs for 1 to 20 the
    // loop stops at 20. Rows that are no technology stay at 0 and get no entry.
    int level = 0;
    while (isTechnology(row.id) && techCost(row.id, level + 1)) ++level;
    if (level > 0) p.get<Research>().levels[row.id] = level;
  }
}

void recruitAll(Player& p) {
  int steps = 0;
  while (levelBreakthrough(steps + 1)) ++steps;
  for (const auto& row : config<JunguanCfg>()) {
    auto officer = newOfficer(row.id);
    if (!officer || !row.isshow) continue;
    officer->info.tuPoNum = steps;
    officer->info.lv = highestOfficerLevel();
    officer->info.qual = highestQuality(*officer);
    p.get<Officers>().serving[row.id] = officer->info;
    // Prosperity is taken from the officer at the highest quality, not from the new one, and a
    // logistics officer adds that of the post.
    const auto best = atQuality(*officer, highestQuality(*officer));
    gainProsperity(p.role, prosperityOf(best) + (best.isLogistics() ? prosperityOfPost(best) : 0));
  }
}

// Claims one level after another until the next is refused. It needs the role's prosperity and the
// buildings in place, so it has to follow buildAll and recruitAll.
void activateProsperity(Player& p) {
  // Of several buildings of one type the highest counts, and a type without any counts as level 0.
  const auto highest = [&](std::int32_t type) {
    std::int32_t level = 0;
    for (const auto& [id, building] : p.get<Base>().buildings)
      if (building.type == type) level = std::max(level, building.lv);
    return level;
  };
  while (canActivateProsperity(std::int32_t(p.role.fanRongLv) + 1, p.role, highest))
    ++p.role.fanRongLv;
}

void equip(Player& p) {
  for (const auto& row : config<HangMuCfg>()) {
    auto ship = newShip(row);
    // The last two digits of the id choose an index from 100 to 199, so id 1203 goes to 103. Ids
    // that end alike share an index, and the later ship replaces the earlier.
    ship.index = 100 + row.id % 100;
    ship.level = row.gaijin_max;
    p.get<Fleet>().ships[ship.index] = ship;
  }
  for (const auto& row : config<DeviceCfg>()) {
    auto device = newDevice(row);
    device.jinjie = row.pinzhi;
    device.level = getDeviceMaxLv();
    // A top level for the quality lowers the general maximum: 100 and a top of 80 give 80, while a
    // top of 0 leaves 100.
    if (const auto top = getTopLvByQuality(row.pinzhi); top > 0)
      device.level = std::min(device.level, top);
    p.get<Devices>().owned[row.id] = device;
  }
  for (const auto& row : config<PeiJianCfg>()) {
    // Parts that share a position overwrite each other, so the last row for each position is the
    // one worn.
    const auto pos = wornPosition(row.postfix, row.type_1);
    p.get<Bag>().equip[pos] = {.pos = pos,
                               .itemId = row.id,
                               .count = 1,
                               .level = config<PJqianghuaCfg>().last()->id,
                               .diy = config<PJgaizaoCfg>().last()->id};
  }
  for (const auto& unit : config<WuQiCfg>())
    if (unit.index) p.get<Armory>().stock[unit.id] = 999'999;
}

void winAll(Player& p) {
  for (const auto& row : config<ZhangJieCfg>()) {
    if (kindOf(row.id) == ChapterKind::Corps) continue;
    auto& chapter = p.get<Campaign>().chapters[row.id];
    // A chapter just made by the map's [] has no id yet, so it is set before mainLine and
    // recordWin receive the chapter.
    chapter.chapterId = row.id;
    for (const auto& entry : mainLine(chapter))
      recordWin(chapter, entry.battle.battleId, mostStars);
    chapter.isPass = 1;
  }
}

TEST(Reach, EveryGoalThatIsReadFromTheStateCanBeReached) {
  LocalServer server;
  Phone anna(server, "anna");
  server.change(anna.id, [](Player& p) {
    raiseRole(p), buildAll(p), research(p), equip(p), recruitAll(p), winAll(p);
    activateProsperity(p);
    foundCorps(p, "Anna");
    EXPECT_EQ(p.role.fanRongLv, config<FanRongDuLvLCfg>().last()->id)
        << "the highest level of prosperity; all buildings and officers bring "
        << p.role.fanRongMax;
  });
  server.pass(1);  // power is counted after the change
  server.change(anna.id, [](Player& p) {
    // These lie in crystals and floors, whose state this player lacks.
    const std::set<std::string, std::less<>> elsewhere{"CrystalsSet", "TowerFloor"};
    // A target equal to the count is still in reach: 80 of 80 passes and 81 fails. Deeds that are
    // not read from the state are passed over, and the goal's name goes into the message to point
    // at its row.
    const auto check = [&](const std::string& goal, const std::string& deed, std::int32_t subject,
                           std::int64_t target) {
      if (isReadFromState(deed) && !elsewhere.contains(deed))
        EXPECT_LE(target, counted(p.state(), {deed, subject})) << goal << ": " << deed;
    };
    for (const auto& row : config<RenWuCfg>())
      check("task " + std::to_string(row.id), row.deed, row.subject, row.target_value);
    for (const auto& row : config<Act_RenWuCfg>())
      check("task of an event " + std::to_string(row.id), row.deed, row.subject, row.canshu);
    for (const auto& row : config<AchieveTypeCfg>())
      for (const auto step : row.relateid)
        check("achievement " + std::to_string(step), row.renwu, 0,
              config<AchieveShowCfg>().find(step)->jindu);
    for (const auto& row : config<ChengHaoCfg>())
      for (const auto& condition : row.condition)
        check("title " + std::to_string(row.id), condition.deed, 0, condition.target);
    for (const auto& row : config<MingZiKuangCfg>())
      check("name box " + std::to_string(row.id), row.condition.deed, 0, row.condition.target);
    // These aims grow with the role's level and are rounded up: 2.5 a level at level 99 asks for
    // 248.
    for (const auto& row : config<ZDLpromoteCfg>())
      check("aim of the power page " + std::to_string(row.id), row.deed, row.subject,
            std::int64_t(std::ceil(row.perLevel * double(p.role.dengJi))));
  });
}

}  // namespace
}  // namespace server
