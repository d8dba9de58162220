/*
 * Checks the rows of tasks, picks the reward of chests and milestones by level and open days, and
 * turns development into a pace and then a state from 1 to 6.
 */
#include "kite/rule/service/task.h"

#include "kite/config/armory/armory.h"

namespace kite {

void RenWuCfg::check(TableCheck& check) const {
  check.that(!deed.empty() && target_value > 0, "it counts nothing");
  check.that(!award.empty(), "it has no reward");
  for (const auto& item : award)
    if (!config<WuQiCfg>().find(item.id)) check.exists("DaoJbiaoCfg", item.id);
  check.exists("RWhuoyueCfg", huoyue_style);
  check.that((task_type == TaskType::Active) == (huoyue_style != 0),
             "daily tasks, and only they, have a group");
}

const std::vector<ItemCount>& weekReward(const weekjiangliCfg& chest, std::int64_t level,
                                         std::int32_t openDays) {
  // The highest step is tried first, and both its limits must hold: if it asks for day 30 and
  // level 40, level 50 on day 10 falls through to the next.
  if (openDays >= chest.open_day1 && level >= chest.level1) return chest.jiangli2;
  return openDays >= chest.open_day && level >= chest.level ? chest.jiangli1 : chest.jiangli;
}

const std::vector<ItemCount>& milestoneReward(const ActiveTaskCfg& milestone, std::int64_t level,
                                              std::int32_t openDays) {
  if (openDays >= milestone.openday_2 && level >= milestone.level_2) return milestone.reward_2;
  return openDays >= milestone.openday_1 && level >= milestone.level_1 ? milestone.reward_1
                                                                       : milestone.reward;
}

double developPace(std::int64_t marches, std::int64_t builders, std::int64_t factories) {
  const auto weight = [](std::int32_t id) {
    const auto* row = config<fazhansuduCfg>().find(id);
    return row ? row->xishu : 0;
  };
  // The fourth weight is a fixed amount, added even when all three counts are 0. A missing row
  // weighs 0.
  return weight(1) * double(marches) + weight(2) * double(builders) +
         weight(3) * double(factories) + weight(4);
}

int developState(double pace, double bestPace) {
  if (pace <= 0) return 1;
  // Also keeps a bestPace of 0 away from the division, since any pace that gets here is above 0.
  if (pace >= bestPace) return 6;
  const double ratio = pace / bestPace;
  // A pace of 60 with a best of 100 gives 0.6 and so state 4.
  return ratio <= 0.2 ? 2 : ratio <= 0.5 ? 3 : ratio <= 0.8 ? 4 : 5;
}

}  // namespace kite
