/*
 * Builds six races from one template: each row passes an OpeningRace with what differs to opening,
 * which returns the full Activity with a ranking, a text line and goals. Three races are between
 * players and three between corps, and isOfCorps switches between the two. A change in opening
 * therefore reaches all six at once.
 */
#include "kite/message/world/troop_kind.h"
#include "kite/rule/activity/rank/deeds.h"
#include "kite/rule/activity/rank/races.h"

// The races of a server's first week. Their rank rewards are not claimed, but come by mail.
namespace kite::activity {
namespace {

// The rows below fill this by position, so a field added in the middle shifts the values after it.
// The two Way fields are neighbours of the same type: swapping them still compiles, but sends the
// ranking's link and the goals' link to each other's screens. The flag stands last with a default
// so that races between players can leave it out.
struct OpeningRace {
  std::int32_t id;
  Count counts;
  std::string scoreTitle;  // beside the leaders
  Way fullRanking;
  Way go;
  bool isOfCorps = false;
};

// The counts of the race go to the ranking only. The goals get none and follow GoalRule::RowStatus
// instead, with an empty need, so changing a race's counts leaves its goals as they are.
Activity opening(const OpeningRace& race) {
  return {.id = race.id,
          .ignoresGrade = true,
          .keepsTab = true,
          .parts = {Ranks{.tab = "",
                          .bandsTab = "rank_title",
                          .reward = "reward_",
                          .counts = race.counts,
                          .isOfCorps = race.isOfCorps,
                          .pace = 1,
                          .claimKey = 0,
                          .cap = 100,
                          .scoreTitle = race.scoreTitle,
                          .ownRank = race.isOfCorps ? "rank_my_team" : "activity_1210",
                          .fullRanking = race.fullRanking,
                          .isToldInDetail = true},
                    TextLine{"rank_title", "activity_ranks_by_mail"},
                    Goals{.tab = "activity_1097",
                          .need = "",
                          .reward = "item_1",
                          .task = "renwu_1",
                          .rule = GoalRule::RowStatus,
                          .go = race.go}}};
}

const ActivityRow power(opening({12199,
                                 inAll(Deed::Power),
                                 "activity_power",
                                 toRanking(RankType::Power),
                                 {.screen = "WildRageAlertMod"}}));
const ActivityRow campaign(opening({12200,
                                    inAll(Deed::Stars),
                                    "rank_self_2",
                                    toRanking(RankType::Stars),
                                    {.screen = "ChapterMod"}}));
// The empty braces stand for fullRanking, as this race links to no full ranking. They can't be
// dropped, or the base scene would land in that field instead of go.
const ActivityRow buildings(
    opening({12201, inAll(Deed::BuildingLevels), "activity_levels", {}, {.scene = BASE_SCENE}}));
// Counts the same deed as the power race above; the corps flag and the Corps ranking are what set
// it apart.
const ActivityRow corpsPower(opening({12204,
                                      inAll(Deed::Power),
                                      "activity_power",
                                      toRanking(RankType::Corps),
                                      {.screen = "TeamDonateMod"},
                                      true}));
// The id is given twice, the second time as the index of the ranking screen, so the two must stay
// equal. The same holds for corpsWar.
const ActivityRow cityWar(opening({12205,
                                   during(Deed::DuelWon, GameDef::TROOP_CITY),
                                   "common_score",
                                   toOwnRanking(12205),
                                   {.scene = WORLD_SCENE},
                                   true}));
const ActivityRow corpsWar(opening({12206,
                                    during(Deed::CorpsWarFought),
                                    "common_score",
                                    toOwnRanking(12206),
                                    {.screen = "WarCenterMod"},
                                    true}));

}  // namespace
}  // namespace kite::activity
