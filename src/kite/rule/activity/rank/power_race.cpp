/*
 * Declares a power race as data: a ranking and goals that both count Deed::Power over all time or
 * state as inAll defines it, and a link to a helper screen.
 */
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

constexpr std::int32_t RANK_POWER = 1;

// Places and goals draw on separate columns: *rangrade with *ranreward, and grmubiao with
// grreward.
const ActivityRow powerRace({
    .id = 12003,
    .period = Period::Phases,
    .ignoresGrade = true,
    .parts =
        {Ranks{.tab = "",
               .bandsTab = "rank_1",
               .band = "*rangrade",
               .reward = "*ranreward",
               .counts = inAll(Deed::Power),
               .rankIn = 1,
               .cap = 0,
               .fullRanking = {.screen = "RankMod", .index = RANK_POWER, .label = "activity_1009"}},
         Goals{.tab = "activity_1097",
               .need = "grmubiao",
               .reward = "grreward",
               .title = "activity_1229",
               .keyBase = 10,
               .counts = inAll(Deed::Power),
               .counterIn = 4},
         Link{.way = {.screen = "HelperMod", .label = "activity_1137"}}},
});

}  // namespace
}  // namespace kite::activity
