#pragma once
#include "kite/module/activity_module/card.h"
#include "kite/module/activity_module/view.h"

namespace kite::activity {

// Cards whose prizes are known from the detail that follows a draw: in the row of a card, `status`
// is the item, `value` its amount, and `value1` marks those that have just been turned. The draw
// buttons turn any card, a tap on one turns that one.
class CardStage : public DrawStage {
 public:
  struct Table {
    int cards = 9, columns = 3;
    float side = 104;
    std::string alert;  // the name of the question before a tapped card is turned
  };
  CardStage(const Context& context, Table table);
  void refresh() override;
  void left() override;

 protected:
  engine::Ref<CardTable> table() const { return _table; }
  std::vector<ItemCount> turning() const;  // the prizes of cards that nobody has seen yet

 private:
  void forgetMarks();
  void draw(int card);

  const Table _cards;
  engine::Ref<CardTable> _table;
  std::vector<ItemCount> _shown;
};

}  // namespace kite::activity
