#pragma once
#include "server/activity/run.h"

namespace server {

// Cards that lie face down until a draw turns them. The run keeps what each of them shows, and the
// detail marks those of the last draw once.
class CardBoard {
 public:
  CardBoard(const Run& run, int cards);
  std::vector<int> covered() const;  // numbers from 1
  void turn(int card, kite::ItemCount prize);
  void cover() { std::ranges::fill(_items, 0); }  // all of them
  void keep(Run& run) const;

 private:
  friend void showCards(Run& run, int cards);
  std::vector<std::int64_t> _items, _counts, _turned;  // an item of 0 lies face down
};

void showCards(Run& run, int cards);  // for ActivityRules::detail

}  // namespace server
