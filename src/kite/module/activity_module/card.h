#pragma once
#include "engine/box.h"
#include "engine/sprite.h"
#include "kite/core/item_count.h"

namespace kite::activity {

// A card that lies face down until it is turned over.
class Card final : public engine::Node {
 public:
  struct Look {
    float side = 100;
    std::string palette = "crimson";  // of its back, one of look::festive::colorsOf()
    std::string icon = "anchor";
    double shuts = 0.3, opens = 0.2;  // the seconds of both halves of a turn
  };
  explicit Card(const Look& look);

  // Turns it over after a while. It counts as open from now on.
  void turn(engine::NodeRef face, double after = 0);
  void show(engine::NodeRef face);  // open at once; a turn that runs goes on, and shows this
  void cover();                     // face down at once
  bool isOpen() const { return bool(_face); }
  bool isTurning() const { return _card->running("turn"); }

 private:
  const Look _look;
  const engine::BoxRef _card;
  engine::NodeRef _face;
};

// A face with a prize. One that glows is among the best.
engine::NodeRef prizeFace(ItemCount prize, float side, bool glows);

// Cards in lines on a table. They count from 1, line by line from the top left, and are named
// "card1" and so on. `tapped` hears of those that lie face down.
class CardTable final : public engine::Node {
 public:
  CardTable(int count, int columns, const Card::Look& look, const std::string& palette,
            std::function<void(int card)> tapped);
  Card& card(int number) { return *_cards[std::size_t(number) - 1]; }
  int count() const { return int(_cards.size()); }

 private:
  std::vector<engine::Ref<Card>> _cards;
};

}  // namespace kite::activity
