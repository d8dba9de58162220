#include "kite/rule/activity/draw/flop_cards.h"

#include "kite/core/random.h"
#include "server/activity/draws.h"
#include "server/answer.h"

// The run keeps the item and the amount of each card; an item of 0 lies face down.
namespace server {
namespace {

using Numbers = std::vector<std::int64_t>;

struct CardBoard {
  Numbers items, counts;

  explicit CardBoard(const Run& run) : items(run.list("items")), counts(run.list("counts")) {
    items.resize(flopCards);
    counts.resize(flopCards);
  }

  std::vector<int> covered() const {
    std::vector<int> cards;
    for (int card = 1; card <= flopCards; ++card)
      if (items[std::size_t(card) - 1] == 0) cards.push_back(card);
    return cards;
  }
};

void showCards(Run& run) {
  const CardBoard board(run);
  const auto turned = run.list("turned");
  const bool isFresh = double(run.number("turnedAt")) == std::floor(run.p.world.now * 1000);
  for (int card = 1; card <= flopCards; ++card) {
    const auto place = std::size_t(card) - 1;
    if (board.items[place] == 0) continue;
    ActDetailRow& row = run.state.put(card);
    row.status = std::int32_t(board.items[place]);
    row.value = board.counts[place];
    if (isFresh && std::ranges::count(turned, card) > 0) row.value1 = "new";
  }
}

// A draw of more cards than lie face down gets a new board.
bool turnCards(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  const Draw& draw = *run.activity.draw();
  payForDraw(run, draw, request);
  CardBoard board(run);
  auto covered = board.covered();
  if (std::ssize(covered) < request.num) {
    board.items.assign(flopCards, 0);
    covered = board.covered();
  }
  if (request.type != 0) {
    if (request.num != 1 || std::ranges::count(covered, request.type) == 0)
      refuse(Code::Impossible);
    covered = {request.type};
  }
  const auto prizes = prizesOf(run.state, draw);
  Numbers turned;
  for (auto left = request.num; left > 0; --left) {
    const auto picked = covered.begin() + random(0, std::ssize(covered) - 1);
    const ItemCount won = prizes[pickPrize(prizes)].item;
    const auto place = std::size_t(*picked) - 1;
    board.items[place] = won.id;
    board.counts[place] = won.count;
    turned.push_back(*picked);
    answer.itemList.push_back({won.id, won.count});
    covered.erase(picked);
  }
  run.setList("items", std::move(board.items));
  run.setList("counts", std::move(board.counts));
  run.setList("turned", std::move(turned));
  run.set("turnedAt", std::int64_t(std::floor(run.p.world.now * 1000)));
  awardDraw(run, draw, answer);
  return true;
}

const ActivityRules rules{.detail = showCards, .draw = turnCards};
const RulesRow refit(refitCards, rules);
const RulesRow supply(supplyCards, rules);

}  // namespace
}  // namespace server
