/*
 * Runs a board game in which clearing groups of icons wins prizes and fills a red and a blue
 * score. layFirstBoard lays the board, and clearGroup checks each move against that stored board,
 * pays for it, updates emblem, scores and goals, and refills the gaps. openChest turns a full
 * score into a prize. Places are counted from 1 between client and server, while the lists count
 * from 0.
 */
#include "kite/rule/activity/game/elimination.h"

#include "kite/rule/activity/game/ids.h"
#include "kite/rule/item_sum.h"
#include "server/activity/claims.h"
#include "server/activity/draws.h"
#include "server/answer.h"

// The run keeps the board, both scores, the emblem and what the goals count.
namespace server {
namespace {

// clearGroup picks the entry by the distance of the kind from RedIcon, so red must stay first and
// blue second.
constexpr const char* scores[] = {"redScore", "blueScore"};

// pickPrize returns an index from 0, while kinds count from 1: index 0 becomes kind 1.
std::int64_t newIcon(const Run& run) {
  return std::int64_t(pickPrize(run.state.cell("icons").prizes())) + 1;
}

// Does nothing once a board is there, so later updates leave the player's game alone.
void layFirstBoard(Run& run) {
  if (!run.list("board").empty()) return;
  std::vector<std::int64_t> board;
  for (int place = 1; place <= boardPlaces; ++place) board.push_back(newIcon(run));
  run.setList("board", std::move(board));
}

// Each new place names the old place that its icon comes from, or 0 for a newly drawn one. A
// source of 7 copies before[6].
void refill(Run& run, const std::vector<int>& group) {
  const auto before = run.list("board");
  std::vector<std::int64_t> after;
  for (int source : sourcesAfter(group))
    after.push_back(source == 0 ? newIcon(run) : before[std::size_t(source) - 1]);
  run.setList("board", std::move(after));
}

// Draws once for each icon, so a group of 4 can win four different prizes.
void addPrizes(const Run& run, std::int64_t kind, std::size_t count, std::vector<ItemCount>& won) {
  const auto prizes = run.state.row().at("xcreward_", kind).prizes();
  for (; count > 0; --count) addItems(won, {prizes[pickPrize(prizes)].item});
}

Emblem halfLitBy(std::int64_t kind, std::size_t icons) {
  if (icons < fillsHalf || kind == GoldIcon) return NoHalf;
  return kind == RedIcon ? RedHalf : BlueHalf;
}

// Goals numbered by kind add up the cleared icons, while goals 6 to 8 hold the largest group so
// far: after groups of 5, 3 and 7 they stand at 7. Goals 4 and 5 belong to openChest, so a kind
// must not take those numbers.
void countForGoals(Run& run, std::int64_t kind, std::size_t icons) {
  constexpr int firstOfSizes = 6, lastOfSizes = 8;
  run.add("goal" + std::to_string(kind), std::int64_t(icons));
  for (int goal = firstOfSizes; goal <= lastOfSizes; ++goal) {
    const auto name = "goal" + std::to_string(goal);
    run.set(name, std::max(run.number(name), std::int64_t(icons)));
  }
}

bool clearGroup(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  const auto board = boardOf(run.state);
  const auto group = groupOf(board, request.type);
  // Another size means that the client shows another board.
  if (group.empty() || std::ssize(group) != request.num) refuse(Code::Impossible);
  // Taken after the checks, so a refused move costs nothing.
  run.takeGold(run.state.cell("price").number());
  const auto kind = board[std::size_t(request.type) - 1];
  std::vector<ItemCount> won;
  addPrizes(run, kind, group.size(), won);
  // A lit emblem pays with the next move.
  const bool isLit = run.number("emblem") == BothHalves;
  if (isLit) addPrizes(run, GoldIcon, 1, won);
  // A lit emblem starts again from no half, but the group cleared now can light one at once. For
  // example, a large red group played on a lit emblem leaves RedHalf.
  run.set("emblem", (isLit ? NoHalf : run.number("emblem")) | halfLitBy(kind, group.size()));
  if (kind == RedIcon || kind == BlueIcon)
    run.add(scores[kind - RedIcon], std::int64_t(group.size()));
  countForGoals(run, kind, group.size());
  refill(run, group);
  run.give(won);
  for (const auto& [item, count] : won) answer.itemList.push_back({item, count});
  did(run.p, Deed::Drew, 1, run.id);
  noteWin(run.p, run.id, answer.itemList);
  return true;
}

// A full chest can be opened again and again; what is left over counts for the next one.
bool openChest(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index != redChest && request.index != blueChest) return false;
  const bool isRed = request.index == redChest;
  const char* score = scores[isRed ? 0 : 1];
  if (run.number(score) < chestAt(run.state)) refuse(Code::ActivityGoalUnmet);
  // Takes off one chest's worth only. If a chest needs 50, a score of 120 opens two and leaves 20.
  run.add(score, -chestAt(run.state));
  run.add(isRed ? "goal4" : "goal5");
  const auto prizes = run.state.cell(isRed ? "chreward_1" : "chreward_2").prizes();
  run.give({prizes[pickPrize(prizes)].item});
  return true;
}

// Board rows go out in order from place 1, and the client names the same places in its moves. The
// icon counts each full score once, however many chests it would open.
void showBoard(Run& run) {
  run.state.setParam(2, run.number(scores[0]));
  run.state.setParam(3, run.number(scores[1]));
  run.state.setParam(4, run.number("emblem"));
  for (std::int32_t place = 0; auto kind : run.list("board"))
    run.state.putRankRow(++place).value = kind;
  for (const char* score : scores) run.state.icon.num += run.number(score) >= chestAt(run.state);
}

const RulesRow elimination(GameDef::YYHD_ACT_12137_ID,
                           {.update = layFirstBoard,
                            .detail = showBoard,
                            .claim = openChest,
                            .draw = clearGroup,
                            .ends = byClaims({{redChest, 0}, {blueChest, 0}})});

}  // namespace
}  // namespace server
