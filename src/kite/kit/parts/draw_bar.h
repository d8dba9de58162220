#pragma once
#include "engine/box.h"
#include "kite/game/free_uses.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/button.h"

// The buttons of a lucky draw, with their prices, free draws and questions:
//
//   _bar = make<DrawBar>([id] {
//     auto& draws = the<SomeManager>();
//     return DrawOffers{{.label = "activity_1016", .price = draws.price(id, 1),
//                        .alert = "Draw12076Panel:onClickOnece", .free = &draws.freeDraws(id),
//                        .send = [id] { the<SomeManager>().reqDraw(id, 1); }},
//                       {.label = "activity_1015", .price = draws.price(id, 10),
//                        .alert = "Draw12076Panel:onClickTen",
//                        .send = [id] { the<SomeManager>().reqDraw(id, 10); }}};
//   });
namespace kite {

// One way to draw, at its present price. Its functions may outlive the screen, like those of an
// Alert.
struct DrawOffer {
  std::string label;       // text key
  std::int64_t price = 0;  // 0: none is shown
  std::int32_t currency = GameDef::ITEM_GOLD;
  // The question before a paid draw can be silenced for the day under this name. Empty: none.
  std::string alert = {};
  std::string question = "activity_1045";  // text key, filled with price and label
  // The manager's count of free draws. It calls counted() at each new counter from the server, and
  // refused() at a refusal.
  FreeUses* free = nullptr;
  std::string freeNote = "activity_1012";  // below the label of a free draw, in place of the price
  std::string tag = {};                    // a few letters on the corner of the button: "-10%"
  std::function<bool()> still = {};        // false: the price that was agreed to no longer holds
  std::function<void()> send = {};         // absent while the state is unknown: a tap does nothing
  // Opcode of the answer. While it is on its way, further taps draw nothing and pay nothing.
  std::uint32_t answer = 0;
  // Text key of what is in the way: a tap only tells it. Without `send` the button looks gray.
  std::string missing = {};
  bool beats = false;  // it calls for attention as long as nothing is in the way
};
using DrawOffers = std::vector<DrawOffer>;

// Draws at once if it is free, otherwise after the question. The server checks what the player
// owns.
void startDraw(const DrawOffer& offer);

// A button for each offer, side by side. The offers are read again at each refresh and each tap.
class DrawBar : public engine::Box {
 public:
  explicit DrawBar(std::function<DrawOffers()> offers, float buttonWidth = 240);
  void refresh();
  // Gray buttons take no taps. Use it while a board runs.
  void setGray(bool gray);

 protected:
  void cleaned() override { _offers = nullptr; }

 private:
  struct Place {
    engine::Ref<look::Button> button;
    engine::BoxRef tag;
  };
  void addPlace();
  void press(std::size_t index);

  std::function<DrawOffers()> _offers;
  std::vector<Place> _places;
  float _buttonWidth;
  bool _gray = false;
};

}  // namespace kite
