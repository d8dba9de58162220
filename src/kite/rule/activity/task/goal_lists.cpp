/*
 * Describes activities whose main content is a list of goals, mostly by naming the columns that
 * hold needs and rewards. The `adjust` functions rewardOfGrade, readRequirement and readChipDeed
 * then fill in what a column name can't express, one goal at a time. milestones and huntGoals
 * build descriptors that differ only in a few values, and chipOffer makes a pack for sale from the
 * row of the grade and the player's parameters.
 */
#include "kite/config/armory/armory.h"
#include "kite/rule/activity/task/goals.h"

// Activities that are little more than a list of goals.
namespace kite::activity {
namespace {

using namespace GameDef;

const ActivityRow officerTraining({
    .id = 12175,
    .period = Period::Whole,
    .isUtcAbroad = true,
    .parts = {Goals{.title = "activity_1912",
                    .rule = GoalRule::RowValue,
                    .counts = during(Deed::OfficerSkillRaised)},
              Link{.way = {.screen = "CommanderListMod", .label = "commanderList_1001"}}},
});

// The subject ITEM_GOLD narrows the deed to gold, so other spending does not move these goals.
const ActivityRow spendingGoals({
    .id = 12179,
    .isUtcAbroad = true,
    .parts = {Goals{.title = "activity_1320",
                    .counts = during(Deed::Spent, ITEM_GOLD),
                    .counterIn = 1,
                    .heading = "activity_1427"}},
});

// The star takes the column from all rows, so each row is a goal: rows with the conditions 10 and
// 20 give two goals. Without it, only the one row of the grade would be read.
const ActivityRow levelGifts({
    .id = YYHD_ROLE_LEVEL_ID,
    .period = Period::Whole,
    .ignoresGrade = true,
    .parts = {Goals{.need = "*condition",
                    .reward = "*cumreward",
                    .title = "activity_1126",
                    .rule = GoalRule::RowStatus,
                    .counts = inAll(Deed::Level),
                    .showsProgress = false}},
});

// Both conquests and collectionRoad come from here, so a change to the parts reaches both. The
// rewards are the numbered columns cumreward_1, cumreward_2 and so on.
Activity milestones(std::int32_t id, DeedName deed, std::string title, std::string counter) {
  return {.id = id,
          .period = Period::Whole,
          .parts = {TextLine{"activity_tab_goals", std::move(counter), 1},
                    TextLine{"activity_tab_goals", "activity_1128"},
                    Goals{.reward = "cumreward_",
                          .title = std::move(title),
                          .rule = GoalRule::RowStatus,
                          .counts = during(deed),
                          .counterIn = 1,
                          .go = {.scene = WORLD_SCENE},
                          .heading = "activity_1064"}}};
}

const ActivityRow conquests(milestones(YYHD_FIGHTING_ID, Deed::BaseBeaten, "activity_1027",
                                       "activity_1026"));
const ActivityRow collectionRoad(milestones(YYHD_COLLECT_ROAD, Deed::GatheringDone, "activity_1083",
                                            "activity_1142"));

// The grade picks a column here, not a row.
void rewardOfGrade(const ActivityState& state, Goal& stage) {
  // Stage 2 at grade 3 takes ranreward_3 from row 2. If that cell is absent, the stage keeps the
  // reward it was read with, which is that of ranreward_1.
  if (const Cell reward = state.table()[stage.number].at("ranreward_", state.grade()))
    stage.reward = reward.items();
}

// Reading ranreward_1 over all rows settles how many stages there are; rewardOfGrade then puts in
// the reward of the player's grade. `gradesIn` names the same group of columns, since the grades
// are columns in this table.
const ActivityRow holdThePosition({
    .id = YYHD_JIANSHOU_ZHENDI,
    .period = Period::Whole,
    .gradesIn = "ranreward_",
    .parts = {Goals{.need = "",
                    .reward = "*ranreward_1",
                    .title = "common_10064",
                    .rule = GoalRule::RowStatus,
                    .counts = daysWith(Deed::BattleWon),
                    .showsProgress = false,
                    .adjust = rewardOfGrade},
              Link{.way = {.screen = "ChapterMod", .label = "activity_1175"}}},
});

Way toFactoryOf(std::int32_t unitId) {
  const auto* unit = config<WuQiCfg>().find(unitId);
  // A unit that is not in WuQiCfg gives index 0 instead of a null access.
  return {.index = unit ? unit->leixing : 0, .module = 6};
}

void readRequirement(const ActivityState& state, Goal& goal) {
  // A cell names the unit first and the number second: unit 7 with 50 makes a goal of 50 units,
  // counts only the production of unit 7 and leads to the factory for its kind.
  const Cell required = state.row().at("require_", goal.number);
  goal.need = required[2].number();
  goal.counts = during(Deed::UnitsProduced, required[1].id());
  goal.go = toFactoryOf(required[1].id());
}

// `need` is empty and no `counts` is given because readRequirement sets both, along with the way
// to go, from the require_ column of each goal.
const ActivityRow armsRace({
    .id = YYHD_ARMS_RACE,
    .period = Period::Whole,
    .parts = {OwnPart{"activity_tab_goals", "records"}, Goals{.need = "",
                                                              .title = "activity_1241",
                                                              .rule = GoalRule::RowStatus,
                                                              .adjust = readRequirement}},
});

// Kind 1 reads cishu_1 and reward_1 with keyBase 0 and parameter 2; kind 2 reads cishu_2 and
// reward_2 with keyBase 10 and parameter 3. These names don't end in an underscore, so each is one
// column with a list of entries. The step of 10 leaves room for ten goals of a kind before the
// keys meet.
Goals huntGoals(int kind, std::string tab, std::string title, std::string counter) {
  return {.tab = std::move(tab),
          .need = "cishu_" + std::to_string(kind),
          .reward = "reward_" + std::to_string(kind),
          .title = std::move(title),
          .keyBase = 10 * (kind - 1),
          .rule = GoalRule::RowStatus,
          .counts = during(Deed::TreasureHunted, kind),
          .counterIn = kind + 1,
          .heading = std::move(counter)};
}

const ActivityRow huntCounts({
    .id = YYHD_TREASURE_COUNTS,
    .period = Period::Whole,
    .parts = {huntGoals(1, "activity_1129", "activity_1114", "activity_1122"),
              huntGoals(2, "activity_1130", "activity_1115", "activity_1123"),
              Link{.way = {.screen = "WeaponTreasureMod", .label = "common_10056"}}},
});

const ActivityRow officerDraws({
    .id = 12068,
    .period = Period::Whole,
    .parts = {Goals{.title = "activity_1296", .counts = during(Deed::OfficerDrawn), .counterIn = 1},
              Link{.way = {.screen = "CommanderListMod", .index = 2, .label = "activity_1193"}}},
});

std::vector<Pack> chipOffer(const ActivityState& state) {
  const auto limit = state.cell("number").number();
  // Parameter 2 holds what is left, not what was bought. With a limit of 5 and 3 left, `bought` is
  // 2; before the detail arrives the whole limit counts as left, so it is 0.
  const auto left = state.hasDetail ? state.param(2) : limit;
  return {{.key = 1,
           .goods = {{state.cell("daoju").id(), 1}},
           .price = {{ITEM_GOLD, state.cell("xianjia").number()}},
           .fullPrice = state.cell("yuanjia").number(),
           .limit = limit,
           .bought = limit - left}};
}

void readChipDeed(const ActivityState& state, Goal& goal) {
  // The table itself picks the deed: the first entry is its name and the second its subject. The
  // name must therefore match that of a deed which is really counted, or the goal never moves.
  const Cell deed = state.row().at("deed_", goal.number);
  goal.counts = during(deed[1].text(), deed[2].id());
}

// The pack has key 1, so the tasks start from a keyBase of 10 to stay clear of it.
const ActivityRow chipTasks({
    .id = YYHD_CHIP_TASKS,
    .period = Period::Whole,
    .parts = {Offers{.tab = "activity_tab_goals", .question = "activity_1357", .read = chipOffer},
              Goals{.title = "actdesc_",
                    .keyBase = 10,
                    .rule = GoalRule::RowValue,
                    .go = {.screen = "SkillChipMod", .closes = "ActivityAllMod"},
                    .adjust = readChipDeed}},
    .claimed =
        [](auto& claim, auto& state) {
          // chipOffer works out `bought` from this parameter, so the pack shows the new number the
          // next time it is read.
          state.detail.param2 = claim.subIndex;  // offers that are left
          return false;
        },
});

}  // namespace
}  // namespace kite::activity
