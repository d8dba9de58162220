#include "kite/rule/activity/rank/races.h"

namespace kite::activity {
namespace {

constexpr std::int32_t powerTab = 1, campaignTab = 2;

Way toRanking(std::int32_t tab) {
  return {.screen = "RankMod", .index = tab, .label = "activity_1009"};
}

const ActivityRow powerRace({
    .id = 12003,
    .period = Period::Phases,
    .ignoresGrade = true,
    .parts = {raceBands("rank_1", inAll(Deed::Power), toRanking(powerTab)),
              raceGoals("activity_1229", inAll(Deed::Power)),
              Link{.way = {.screen = "HelperMod", .label = "activity_1137"}}},
});

const ActivityRow campaignRace({
    .id = 12006,
    .period = Period::Phases,
    .ignoresGrade = true,
    .parts = {raceBands("rank_2", inAll(Deed::Stars), toRanking(campaignTab)),
              raceGoals("activity_1230", inAll(Deed::Stars)),
              Link{.way = {.screen = "ChapterMod", .label = "activity_1175"}}},
});

Ranks corpsBands() {
  Ranks ranks = raceBands("rank_3", {});
  ranks.reward = "*yreward";
  ranks.chiefReward = "*zreward";
  ranks.isOfCorps = true;
  return ranks;
}

const ActivityRow corpsLevelRace({
    .id = 12008,
    .period = Period::Phases,
    .ignoresGrade = true,
    .parts = {TextLine{"rank_3", "activity_1019"}, corpsBands(),
              raceGoals("activity_1231", own("corpsLevel"), "activity_1232")},
});

}  // namespace

Ranks raceBands(std::string tab, Count counts, Way fullRanking) {
  return {.tab = "",
          .bandsTab = std::move(tab),
          .band = "*rangrade",
          .reward = "*ranreward",
          .counts = std::move(counts),
          .rankIn = 1,
          .cap = 0,
          .fullRanking = std::move(fullRanking)};
}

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
