/*
 * Declares five corps races as constant rows of data, each made of parts such as a ranking, goals,
 * texts and links. No code here refers to the rows by name, so they take effect through their
 * construction alone, which runs during static initialization. Two of them hand over a read
 * callback that builds the reward bands from the activity's state with podium, and one adjusts its
 * goals through countByKind. These callbacks run later, when a state is passed in, so they must
 * not count on anything known at construction.
 */
#include "kite/message/campaign/fight.h"
#include "kite/message/world/troop_kind.h"
#include "kite/rule/activity/rank/deeds.h"
#include "kite/rule/activity/rank/races.h"
#include "kite/rule/world/treasure_map.h"

// Races between corps. What their members score is added up.
namespace kite::activity {
namespace {

// Places 1 to 3, one for each reward that is not empty.
template <class Reward>
std::vector<Band> podium(const ActivityState& state, Reward rewardOf) {
  // The place comes from the number of bands so far, not from the row's position, so a row without
  // a reward uses up no place. If the first and third rows have rewards and the second has none,
  // the bands are 1 to 1 and 2 to 2. Without any rewards the result is empty. The order of the
  // rows decides who gets what.
  std::vector<Band> bands;
  for (Cell row : state.rows()) {
    const auto place = std::int32_t(bands.size()) + 1;
    if (auto reward = rewardOf(row); !reward.empty()) bands.push_back({{place, place}, reward, {}});
  }
  return bands;
}

// The callback wraps the gold amount in a list of exactly one item, so podium never finds this
// reward empty: each row yields a band, even one whose jbreward is zero.
const ActivityRow corpsPowerRace({
    .id = 12017,
    .period = Period::Phases,
    .ignoresGrade = true,
    .parts = {Ranks{.tab = "",
                    .bandsTab = "rank_1",
                    .counts = inAll(Deed::Power),
                    .isOfCorps = true,
                    .oneRank = "activity_1069",
                    .fullRanking = toRanking(RankType::Corps),
                    .read =
                        [](const ActivityState& state) {
                          return podium(state, [](Cell row) {
                            return std::vector<ItemCount>{
                                {GameDef::ITEM_GOLD, row["jbreward"].number()}};
                          });
                        }},
              OwnPart{"rank_1", "tips"}},
});

// Here items() may well give an empty list, and podium then skips the row. The id is repeated in
// toOwnRanking, which passes it on as the screen's index, so both numbers have to change together.
// The goals count own("stages"), while the ranking counts fights of the corps chapter: progress in
// one says nothing about the other.
const ActivityRow corpsCampaignRace({
    .id = 12014,
    .period = Period::Phases,
    .ignoresGrade = true,
    .keepsTab = true,
    .parts = {Ranks{.tab = "",
                    .bandsTab = "rank_1",
                    .counts = during(Deed::Fought, CorpsChapterFight),
                    .isOfCorps = true,
                    .pace = 3,
                    .scoreTitle = "activity_1076",
                    .fullRanking = toOwnRanking(12014),
                    .read =
                        [](const ActivityState& state) {
                          return podium(state, [](Cell row) { return row["khdshow"].items(); });
                        }},
              OwnPart{"rank_1", "drops"},
              raceGoals("activity_1233", own("stages"), "activity_1232"),
              Link{.way = {.screen = "JTChapterMod", .label = "activity_1065"}}},
});

// Sets what a goal of raiderRace counts, since one Goals part there holds goals of different
// kinds. The goal's number selects the type_ cell of the activity's row, and that cell selects the
// entry below. Only counts is changed; the rest of the goal stays as it was passed in.
void countByKind(const ActivityState& state, Goal& goal) {
  // The order is that of the values in type_, counted from 1, so a new kind belongs at the end.
  const Count kinds[] = {
      during(Deed::DuelFought, GameDef::TROOP_PIRATE), during(Deed::DuelWon, GameDef::TROOP_PIRATE),
      during(Deed::DuelFought, GameDef::TROOP_MONSTER), during(Deed::TreasureFound)};
  const auto kind = state.row().at("type_", goal.number).number();
  // Kind 2 gives index 1, duels won against pirates. The clamp keeps the index inside the array
  // for other values: 0 is taken as 1, and 9 as 4, treasures found. Its type is spelled out
  // because the arguments differ in type.
  goal.counts = kinds[std::clamp<std::int64_t>(kind, 1, std::ssize(kinds)) - 1];
}

// The goals have no counts of their own because countByKind fills them in for each goal. The
// ranking is counted apart from them, by MonsterBeaten alone.
const ActivityRow raiderRace({
    .id = 12144,
    .period = Period::Phases,
    .isUtcAbroad = true,
    .ignoresGrade = true,
    .keepsTab = true,
    .parts = {Goals{.tab = "activity_1157",
                    .title = "des_",
                    .rule = GoalRule::RowStatus,
                    .go = {.scene = WORLD_SCENE},
                    .adjust = countByKind},
              TextLine{"activity_1157", "activity_1668"},
              Link{
                  "activity_1157",
                  {.screen = "TechMod", .index = 2, .label = "refit_22", .values = {{"param", 2}}}},
              Ranks{.tab = "world_pirate_rank_team",
                    .bandsTab = "",
                    .band = "gcondition_",
                    .reward = "greward_",
                    .counts = during(Deed::MonsterBeaten),
                    .isOfCorps = true,
                    .pace = 2,
                    .claimKey = 200,
                    .cap = 50,
                    .ownRank = "activity_1011",
                    .stateIn = 2,
                    .places = 10}},
});

const ActivityRow leaderRace({
    .id = 12071,
    .period = Period::Phases,
    .parts = {Ranks{.tab = "world_pirate_rank_team",
                    .bandsTab = "activity_1311",
                    .counts = during(Deed::CorpsWarFought),
                    .isOfCorps = true,
                    .pace = 1,
                    .rankIn = 2,
                    .cap = 20,
                    .ownRank = "activity_1011",
                    .nameTitle = "team_1350",
                    .hint = "activity_1146",
                    .namesChiefs = true},
              Link{.way = {.screen = "WarCenterMod",
                           .label = "activity_1312",
                           .closes = "ActivityAllMod"}}},
});

// Goals and ranking both count Deed::Gathered without naming an item, whereas gatheringRanks
// narrows the same deed to one resource.
const ActivityRow collectionContest({
    .id = 12073,
    .period = Period::Phases,
    .parts = {OwnPart{"activity_1265", "poster"},
              Goals{.tab = "activity_1265",
                    .title = "activity_1314",
                    .keyBase = 10,
                    .counts = during(Deed::Gathered),
                    .counterIn = 1,
                    .go = {.scene = WORLD_SCENE},
                    .heading = "activity_1313"},
              Ranks{.tab = "rank_title",
                    .bandsTab = "activity_1207",
                    .counts = during(Deed::Gathered),
                    .isOfCorps = true,
                    .pace = 3000000,
                    .paceIsOfTroops = true}},
});

}  // namespace
}  // namespace kite::activity
