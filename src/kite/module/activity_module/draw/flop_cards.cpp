#include "kite/rule/activity/draw/flop_cards.h"

#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/card.h"
#include "kite/module/activity_module/pieces.h"

namespace kite::activity {
namespace {

using namespace engine;

// Twenty cards. The buttons turn any of them, a tap on a card turns that one. The prizes are known
// from the detail that follows a draw.
class FlopBoard final : public DrawStage {
 public:
  explicit FlopBoard(const Context& context) : DrawStage(context) {
    const auto palette = recipeOf(state()).palette;
    _table = make<CardTable>(flopCards, 5, Card::Look{.side = 104}, palette,
                             [this](int card) { draw(card); });
    setContent(_table);
  }

  void refresh() override {
    const auto glowing = highlightsOf(state(), drawPart());
    for (int number = 1; number <= flopCards; ++number) {
      Card& card = _table->card(number);
      const auto* row = state().find(number);
      if (!row) {
        card.cover();
        continue;
      }
      const ItemCount prize{row->status, row->value};
      const bool isNew = !row->value1.empty();
      ItemCount& shown = _shown[std::size_t(number) - 1];
      if (card.isOpen() && !isNew && sameFields(shown, prize)) continue;
      shown = prize;
      auto face = prizeFace(prize, 104, std::ranges::count(glowing, prize.id) > 0);
      isNew ? card.turn(std::move(face)) : card.show(std::move(face));
    }
    forgetMarks();
  }

 private:
  // Otherwise the same cards would turn again at the next refresh.
  void forgetMarks() {
    if (auto* detail = the<ActivityManager>().changeDetail(state().id()))
      for (auto& row : detail->detailList)
        if (row.index <= flopCards) row.value1.clear();
  }

  void draw(int card) {
    auto offer = drawOffersOf(state().id(), card).front();
    if (!offer.alert.empty()) offer.alert = "Draw12077Panel:onClickCellFun";
    startDraw(offer);
    poolChanged();  // the free draw may be used up
  }

  Ref<CardTable> _table;
  std::array<ItemCount, flopCards> _shown;
};

const OwnView cards{.stage = stageOf<FlopBoard>};
const ViewRow refit(refitCards, cards);
const ViewRow supply(supplyCards, cards);

}  // namespace
}  // namespace kite::activity
