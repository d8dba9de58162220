/*
 * Describes four draws and keeps what they share in two local builders. The goals for all four
 * come from drawGoals, and featuredOfficer makes the two activities that differ only in their id.
 */
#include "kite/rule/activity/descriptor.h"

// Draws that offer officers, and the three pools of the war council.
namespace kite::activity {
namespace {

// The default column suits the officer draws. The war council has to pass `conreward_`, since
// `reward_` holds its prize pools.
Goals drawGoals(std::string title, std::string reward = "reward_") {
  return {.reward = std::move(reward),
          .title = std::move(title),
          .counts = own("draws"),
          .counterIn = 1};
}

// One officer is the subject of the whole draw.
Activity featuredOfficer(std::int32_t id) {
  // With one pool, `creward` and `price` are whole column names and carry no number.
  return {.id = id,
          .parts = {Draw{.tab = "commanderList_1004",
                         .pool = "creward",
                         .one = "price",
                         .freeIn = 2,
                         .highlights = "speShow"},
                    TextLine{"commanderList_1004", "activity_1008"}, drawGoals("activity_1310")}};
}

const ActivityRow newTalent(featuredOfficer(12028));
const ActivityRow risingStar(featuredOfficer(12155));

const ActivityRow threeOfficers({
    .id = 12031,
    .parts = {Draw{.tab = "commanderList_1004",
                   .pool = "creward_",
                   .pools = 3,
                   .one = "price_",
                   .freeIn = 2,
                   .highlights = "speShow"},
              TextLine{"commanderList_1004", "activity_1559"}, drawGoals("activity_1456")},
});

// With three pools, `reward_` and `cost_` are beginnings of column names, completed by the number
// of the pool.
const ActivityRow warCouncil({
    .id = 12032,
    .parts =
        {Draw{.tab = "activity_1365", .pool = "reward_", .pools = 3, .one = "cost_", .freeIn = 2},
         TextLine{"activity_1365", "activity_1008"}, drawGoals("activity_1309", "conreward_")},
});

}  // namespace
}  // namespace kite::activity
