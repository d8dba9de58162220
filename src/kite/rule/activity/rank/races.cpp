/*
 * Declares three races and provides the builders that other races share: links to rankings, reward
 * bands and goals. It also works out from a ranking's reply which place a player can reach next
 * and what score is missing. The builders are called while rows are constructed, also from other
 * files, so they must not read globals that need construction themselves: the order between files
 * isn't fixed.
 */
#include "kite/rule/activity/rank/races.h"

#include "kite/core/number.h"

namespace kite::activity {
namespace {

const ActivityRow powerRace({
    .id = 12003,
    .period = Period::Phases,
    .ignoresGrade = true,
    .keepsTab = true,
    .parts = {raceBands("rank_1", inAll(Deed::Power), toRanking(RankType::Power)),
              raceGoals("activity_1229", inAll(Deed::Power)),
              Link{.way = {.screen = "WildRageAlertMod", .label = "activity_1137"}}},
});

const ActivityRow campaignRace({
    .id = 12006,
    .period = Period::Phases,
    .ignoresGrade = true,
    .keepsTab = true,
    .parts = {raceBands("rank_2", inAll(Deed::Stars), toRanking(RankType::Stars)),
              raceGoals("activity_1230", inAll(Deed::Stars)),
              Link{.way = {.screen = "ChapterMod", .label = "activity_1175"}}},
});

// Starts from raceBands and replaces the reward column, so changes there to the band column or
// rankIn apply here too. The chief's reward has a column of its own.
Ranks corpsBands() {
  Ranks ranks = raceBands("rank_3", {}, {.screen = "TeamRankAlertMod", .label = "activity_1009"});
  ranks.reward = "*yreward";
  ranks.chiefReward = "*zreward";
  ranks.isOfCorps = true;
  return ranks;
}

const ActivityRow corpsLevelRace({
    .id = 12008,
    .period = Period::Phases,
    .ignoresGrade = true,
    .keepsTab = true,
    .parts = {TextLine{"rank_3", "activity_1019"}, corpsBands(),
              raceGoals("activity_1231", own("corpsLevel"), "activity_1232")},
});

}  // namespace

Way toRanking(std::int32_t tab) {
  return {.screen = "RankMod", .index = tab, .label = "activity_1009"};
}

// The index is an activity id here but a RankType in toRanking. Both are plain integers, so a
// mix-up compiles.
Way toOwnRanking(std::int32_t race) {
  return {.screen = "ActivityCopyRankMod", .index = race, .label = "activity_1009"};
}

Ranks seasonRanks() {
  return {.tab = "activity_2077",
          .bandsTab = "",
          .band = "",
          .reward = "rankReward",
          .counts = own("draws"),
          .claimKey = 200,
          .scoreIn = 2,
          .cap = 0,
          .scoreTitle = "activity_2083",
          .ownScore = "activity_2087",
          .nameTitle = "activity_1924",
          .oneRank = "activity_2082",
          .preview = "activity_2081"};
}

// Expects rankList in order of rank, best first. With rank 5, a score of 900 and 1000 in row 4,
// the result is place 4 with 101 missing. With rank 30 and lastRewarded 10, it aims straight at
// place 10. The leader gets an empty result.
NextRank nextRank(const ActTopRankRsp& ranking, std::int64_t leastScore,
                  std::int64_t lastRewarded) {
  constexpr std::int64_t listed = 50;  // a longer ranking is cut
  const RankData& self = ranking.selfRank;
  const bool isRanked = self.rank > 0;
  // For a player without a rank all rows count as ahead. The count never exceeds the list's size,
  // which keeps the index below in range.
  const auto ahead =
      std::min<std::int64_t>(lastRewarded, std::ranges::count_if(ranking.rankList, [&](auto& row) {
                               return !isRanked || row.rank < self.rank;
                             }));
  const auto upTo = [&](std::int64_t score, int above) {
    // Calculating in double keeps extreme scores from overflowing the integer type.
    return fitted<std::int64_t>(double(score) + above - double(self.value1));
  };
  NextRank next;
  // With 20 rows and 50 rewarded places, a newcomer takes place 21 for leastScore alone. With 50
  // rows the list may be cut, so the next branch applies and row 50 has to be beaten.
  if (!isRanked && ahead < std::min(listed, lastRewarded))
    next = {ahead + 1, upTo(leastScore, 0)};
  else if (ahead > 0)  // whoever has only the same score stands behind
    next = {ahead, upTo(ranking.rankList[std::size_t(ahead) - 1].value1, 1)};
  // Someone who already has the score needed gets an empty result, not a zero or negative gap.
  return next.missing > 0 ? next : NextRank();
}

Ranks raceBands(std::string tab, Count counts, Way fullRanking) {
  return {.tab = "",
          .bandsTab = std::move(tab),
          .band = "*rangrade",
          .reward = "*ranreward",
          .counts = std::move(counts),
          .rankIn = 1,
          .cap = 0,
          .ownRank = "activity_1011",
          .fullRanking = std::move(fullRanking)};
}

// Races built with this need the columns grmubiao and grreward in their rows; only the title, the
// counts and the tab vary.
Goals raceGoals(std::string title, Count counts, std::string tab) {
  return {.tab = std::move(tab),
          .need = "grmubiao",
          .reward = "grreward",
          .title = std::move(title),
          .keyBase = 10,
          .counts = std::move(counts),
          .counterIn = 4};
}

}  // namespace kite::activity
