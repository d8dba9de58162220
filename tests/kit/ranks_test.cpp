/*
 * Checks the rules behind ranking lists: how pages join into one list, which prize belongs to a
 * day and rank, and how scores are written. PagedList is fed pages in and out of turn, and its
 * rows are compared after each one.
 */
#include <gtest/gtest.h>

#include "kite/game/paged_list.h"
#include "kite/module/rank_board.h"
#include "kite/rule/bands.h"

namespace kite {
namespace {

using Numbers = std::vector<int>;

TEST(PagedList, TakesOnlyTheFirstOrTheNextPage) {
  struct Step {
    int page;
    Numbers rows, shown;
  };
  // One list goes through all the steps, so their order matters. A full page leaves the marker -1
  // at the end as long as more may follow; the limit of 6 or a short page takes it away. Page 0
  // starts the list anew, as page 1 does.
  const Step steps[] = {
      {2, {3, 4}, {}},  // a late page of a list that was cleared
      {1, {1, 2}, {1, 2, -1}},
      {2, {3, 4}, {1, 2, 3, 4, -1}},
      {2, {3, 4}, {1, 2, 3, 4, -1}},    // a double tap
      {3, {5, 6}, {1, 2, 3, 4, 5, 6}},  // the limit
      {4, {7, 8}, {1, 2, 3, 4, 5, 6}},
      {0, {9}, {9}},  // a short page ends the list
  };
  PagedList<int> list{{.pageSize = 2, .limit = 6, .more = -1}};
  for (const auto& step : steps) {
    list.onPage(step.page, step.rows);
    EXPECT_EQ(list.rows(), step.shown) << step.page;
  }
}

TEST(PagedList, ShowsOnePageBetweenTwoMarkers) {
  // With a previous marker the list shows a single page, so page 3 is taken without the pages
  // before it. Page 1 has nothing before it and is short, so both markers go.
  PagedList<int> list{{.pageSize = 2, .more = -1, .previous = -2}};
  list.onPage(3, {5, 6});
  EXPECT_EQ(list.rows(), (Numbers{-2, 5, 6, -1}));
  list.onPage(1, {1});
  EXPECT_EQ(list.rows(), Numbers{1});
}

TEST(Bands, ChooseTheDayFirstAndIncludeBothEnds) {
  struct Prize {
    int id, day;
    RankBand band;
  };
  const std::vector<Prize> prizes{{1, 2, {1}}, {2, 9, {1, 3}}, {3, 2, {2, 5}}, {4, 9, {4, -1}}};
  // Each case is day, rank and expected id, 0 for none. The rows of the latest day that has begun
  // count: day 8 still uses those of day 2, where rank 5 is inside {2, 5} and rank 6 has no prize.
  // From day 9, {4, -1} has no upper end, so rank 900 gets prize 4.
  const int cases[][3] = {{1, 1, 0}, {2, 1, 1}, {8, 2, 3},   {8, 5, 3},
                          {8, 6, 0}, {9, 3, 2}, {9, 900, 4}, {9, 0, 0}};
  for (const auto& [day, rank, expected] : cases) {
    const auto today = rowsForDay(prizes, day, &Prize::day);
    const Prize* prize = bandOf(today, rank, &Prize::band);
    EXPECT_EQ(prize ? prize->id : 0, expected) << "day " << day << ", rank " << rank;
  }
}

TEST(Ranks, ScoresAreGroupedByThousands) {
  // The minus sign isn't counted as a digit, so -999 gets no comma.
  const std::pair<std::int64_t, const char*> cases[] = {
      {0, "0"}, {999, "999"}, {-999, "-999"}, {1000, "1,000"}, {-4984560, "-4,984,560"}};
  for (const auto& [number, text] : cases) EXPECT_EQ(groupedNumber(number), text);
}

}  // namespace
}  // namespace kite
