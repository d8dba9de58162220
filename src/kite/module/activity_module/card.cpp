/*
 * Turns cards by squeezing them to no width, changing the child and widening them again, and lays
 * such cards out on a table. _face is set as soon as a turn is asked for, but joins the card only
 * halfway through, and show() relies on that difference.
 */
#include "kite/module/activity_module/card.h"

#include "kite/kit/parts/item_compoment.h"
#include "look/festive/boxes.h"

namespace kite::activity {

using namespace engine;
namespace festive = look::festive;

Card::Card(const Look& look) : Node({look.side, look.side}), _look(look), _card(stack({})) {
  _card->setSize(size());
  _card->setPosition(size().width / 2, size().height / 2);
  add(_card);
  cover();
}

void Card::turn(NodeRef face, double after) {
  // This stops a former turn and restores the full width, so each turn starts from a whole back.
  cover();
  _face = std::move(face);
  _card->run(sequence({wait(after), scaleTo(_look.shuts, 0, 1), call([this] {
                         _card->removeChildren();
                         _card->add(_face);
                       }),
                       scaleTo(_look.opens, 1, 1)}),
             "turn");
}

void Card::show(NodeRef face) {
  // A face without a parent means that the turn has not reached its middle. The step there reads
  // _face when it runs, so replacing the pointer is enough.
  const bool isBackUp = isTurning() && !_face->parent();
  _face = std::move(face);
  if (isBackUp) return;
  _card->removeChildren();
  _card->add(_face);
}

void Card::cover() {
  _card->stop("turn");
  _card->setScale(1);
  _card->removeChildren();
  _card->add(make<Sprite>(festive::cardBack(_look.side, _look.palette, _look.icon)));
  _face = nullptr;
}

NodeRef prizeFace(ItemCount prize, float side, bool glows) {
  auto face = stack({make<Sprite>(festive::cardFace(side)), itemIcon(prize, side * 0.84f)});
  if (glows) {
    auto light = festive::lit({side, side}, side * 0.12f);
    light->run(forever(sequence({fadeTo(0.5, 130), fadeTo(0.5, 255)})));
    face->add(light);
  }
  return face;
}

CardTable::CardTable(int count, int columns, const Card::Look& look, const std::string& palette,
                     std::function<void(int card)> tapped) {
  constexpr float gap = 12, rim = 22;
  // Rounds up: 7 cards in 3 columns make (7 + 2) / 3 = 3 lines. The columns must not be 0.
  const int lines = (count + columns - 1) / columns;
  // There is one gap fewer than cards: 3 cards of side 100 take 3 * 112 - 12 + 44 = 368.
  const auto length = [&](int cards) { return float(cards) * (look.side + gap) - gap + 2 * rim; };
  const Size all{length(columns), length(lines)};
  setSize(all);
  add(make<Sprite>(festive::cardTable(all, palette))->setPosition(all.width / 2, all.height / 2));
  for (int number = 1; number <= count; ++number) {
    auto card = make<Card>(look);
    // The middle of a card, at 72, 184 and 296 for side 100. Lines are taken off the height, as
    // they count from the top.
    const auto place = [&](int at) { return rim + look.side / 2 + float(at) * (look.side + gap); };
    card->setName("card" + std::to_string(number))
        ->setPosition(place((number - 1) % columns), all.height - place((number - 1) / columns));
    onTap(*card,
          [&card = *card, number, tapped] {
            if (!card.isOpen()) tapped(number);
          },
          {.limit = 20});
    _cards.push_back(card);
    add(card);
  }
}

}  // namespace kite::activity
