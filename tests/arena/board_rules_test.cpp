/*
 * Compares planned board moves and the facing of pieces with expected tables. planMove() turns the
 * legs of a move into steps, and written() makes a short text of them, so that a whole plan can be
 * compared at once.
 */
#include <gtest/gtest.h>

#include "kite/rule/arena/board.h"

namespace kite {
namespace {

constexpr std::int64_t mover = 1, opponent = 2, onlooker = 3;
constexpr std::int32_t finish = 62;

// A letter for each step but the waits, with its grid; a walk is written as the grid it leads to.
std::string written(const std::vector<MoveStep>& steps) {
  // The kind of a step is the index into this string, so its letters must keep the order of the
  // enumeration.
  constexpr std::string_view letters = " ML>FDXKUISBA";
  std::string text;
  for (const auto& step : steps) {
    if (step.kind == MoveStep::Wait) continue;
    text += letters[step.kind] +
            std::to_string(step.kind == MoveStep::Walk ? step.next : step.grid) + " ";
  }
  return text;
}

BfRoundInfo duelAt(std::int32_t grid, std::int32_t own, std::int32_t other) {
  return {.diceNum = grid, .bActId = opponent, .aResult = own, .bResult = other};
}

// A duel for grid 6 is fought from grid 5, the one before it; a tie lets both stay. The same duel
// is planned differently for mover, opponent and onlooker. Targets off the road are limited: 9999
// becomes 62 and -7 becomes 0.
TEST(BoardMove, IsPlannedLegByLeg) {
  const struct {
    std::int32_t start;
    std::vector<BfRoundInfo> legs;
    std::int64_t viewer;
    const char* plan;
  } cases[] = {
      {4, {{6}, {5}}, mover, "M6 L4 >5 >6 I6 S6 M5 L6 >5 I5 S5 "},
      {4, {duelAt(6, 5, 2)}, mover, "M6 L4 >5 F5 D5 X6 K6 >6 I6 S6 B5 "},
      {4, {duelAt(6, 3, 3)}, opponent, "M6 L4 >5 F5 D5 U6 >6 I6 S6 "},
      {4, {duelAt(6, 1, 2)}, onlooker, "M6 L4 >5 F5 X5 U6 I5 S5 B5 "},
      {4, {duelAt(5, 5, 2)}, onlooker, "M5 F4 X5 K5 L4 >5 I5 S5 B4 "},
      {4, {duelAt(5, 1, 2)}, onlooker, "M5 F4 X4 U5 I4 S4 B4 "},
      {60, {{62}, {50}}, mover, "M62 L60 >61 >62 S62 A62 "},
      {61, {{9999}}, mover, "M62 L61 >62 S62 A62 "},
      {1, {{-7}}, mover, "M0 L1 >0 I0 S0 "},
      {4, {}, mover, ""},
  };
  for (const auto& [start, legs, viewer, plan] : cases)
    EXPECT_EQ(written(planMove({.roleId = mover, .roundList = legs}, start, finish, viewer)), plan);
}

// Each quadrant includes its upper bound: 90 still faces like 45, and 0 like -45.
TEST(BoardMove, APieceFacesTheQuadrantItHeadsFor) {
  const std::pair<double, PieceFacing> cases[] = {{45, {1, 1}},   {90, {1, 1}},  {135, {1, -1}},
                                                  {180, {1, -1}}, {-90, {2, 1}}, {-45, {2, -1}},
                                                  {0, {2, -1}}};
  for (const auto& [angle, facing] : cases) EXPECT_EQ(getFleetIndex(angle), facing) << angle;
}

}  // namespace
}  // namespace kite
