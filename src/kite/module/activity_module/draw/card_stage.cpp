/*
 * Keeps a table of cards in step with the rows of the activity and turns a tap on a card into a
 * draw. A refresh turns the marked cards, remembers what each one shows and then clears the marks.
 * Whoever leaves while cards are turning is told of their prizes from that memory.
 */
#include "kite/module/activity_module/draw/card_stage.h"

#include "kite/kit/screen/gain.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/pieces.h"

namespace kite::activity {

using namespace engine;

CardStage::CardStage(const Context& context, Table table)
    : DrawStage(context), _cards(std::move(table)), _shown(std::size_t(_cards.cards)) {
  _table = make<CardTable>(_cards.cards, _cards.columns, Card::Look{.side = _cards.side},
                           recipeOf(state()).palette, [this](int card) { draw(card); });
  setContent(_table);
}

void CardStage::refresh() {
  const auto glowing = highlightsOf(state(), drawPart());
  for (int number = 1; number <= _cards.cards; ++number) {
    Card& card = _table->card(number);
    const auto* row = state().find(number);
    // A card without a row has not been drawn, or was covered again.
    if (!row) {
      card.cover();
      continue;
    }
    const ItemCount prize{row->status, row->value};
    const bool isNew = !row->value1.empty();
    ItemCount& shown = _shown[std::size_t(number) - 1];
    // An open card whose prize is unchanged keeps its face. Only new, changed or covered ones get
    // another.
    if (card.isOpen() && !isNew && sameFields(shown, prize)) continue;
    // Stored before the card turns, because turning() reads the prize from here.
    shown = prize;
    auto face = prizeFace(prize, _cards.side, std::ranges::count(glowing, prize.id) > 0);
    isNew ? card.turn(std::move(face)) : card.show(std::move(face));
  }
  forgetMarks();
}

std::vector<ItemCount> CardStage::turning() const {
  std::vector<ItemCount> prizes;
  for (int number = 1; number <= _cards.cards; ++number)
    if (_table->card(number).isTurning()) prizes.push_back(_shown[std::size_t(number) - 1]);
  return prizes;
}

void CardStage::left() { showGain(turning()); }

// Forgets which cards have turned, or they would turn again at the next refresh.
void CardStage::forgetMarks() {
  if (auto* detail = the<ActivityManager>().changeDetail(state().id()))
    for (auto& row : detail->detailList)
      if (row.index <= _cards.cards) row.value1.clear();
}

void CardStage::draw(int card) {
  // The card that was tapped last stands out.
  for (int number = 1; number <= _cards.cards; ++number)
    _table->card(number).setScale(number == card ? 1.08f : 1);
  // The first offer for this card. Its question is replaced only where there is one, so a draw
  // that asks nothing still asks nothing.
  auto offer = drawOffersOf(state().id(), card).front();
  if (!offer.alert.empty()) offer.alert = _cards.alert;
  startDraw(offer);
  poolChanged();  // the free draw may be used up
}

}  // namespace kite::activity
