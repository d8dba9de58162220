/*
 * Loads a board's prizes and counts from the run, lets a draw change these copies, and writes them
 * back only in keep, which also stamps the time. showCards builds its own board from the stored
 * lists and marks a card new only while the clock still shows the stamped millisecond.
 */
#include "server/activity/draw/card_board.h"

#include "server/answer.h"

namespace server {
namespace {

std::int64_t milliseconds(const Run& run) { return std::int64_t(run.p.world.now * 1000); }

}  // namespace

CardBoard::CardBoard(const Run& run, int cards)
    : _items(run.list("items")), _counts(run.list("counts")) {
  // A run without stored lists yields zeros here, so its cards all lie face down.
  _items.resize(std::size_t(cards));
  _counts.resize(std::size_t(cards));
}

std::vector<int> CardBoard::covered() const {
  std::vector<int> cards;
  for (int card = 1; card <= std::ssize(_items); ++card)
    if (_items[std::size_t(card) - 1] == 0) cards.push_back(card);
  return cards;
}

void CardBoard::turn(int card, ItemCount prize) {
  _items[std::size_t(card) - 1] = prize.id;
  _counts[std::size_t(card) - 1] = prize.count;
  // Lists only the turns made on this object, so keep replaces the marks of the draw before.
  _turned.push_back(card);
}

void CardBoard::keep(Run& run) const {
  run.setList("items", _items);
  run.setList("counts", _counts);
  run.setList("turned", _turned);
  run.set("turnedAt", milliseconds(run));
}

void showCards(Run& run, int cards) {
  const CardBoard board(run, cards);
  const auto turned = run.list("turned");
  const bool isFresh = run.number("turnedAt") == milliseconds(run);
  for (int card = 1; card <= cards; ++card) {
    const auto place = std::size_t(card) - 1;
    if (board._items[place] == 0) continue;
    ActDetailRow& row = run.state.put(card);
    row.status = std::int32_t(board._items[place]);
    row.value = board._counts[place];
    if (isFresh && std::ranges::count(turned, card) > 0) row.value1 = "new";
  }
}

}  // namespace server
