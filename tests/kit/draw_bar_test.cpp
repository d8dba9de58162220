/*
 * Presses a draw bar with a single offer and counts the draws it sends. The offer costs 28 unless
 * the FreeUses object has a free draw left, and a paid draw asks first unless that question is
 * silenced. The last test calls startDraw directly, to check that one draw waits for the answer to
 * another.
 */
#include "kite/kit/parts/draw_bar.h"

#include <gtest/gtest.h>

#include "client.h"
#include "kite/data/layout.h"

namespace kite {
namespace {

struct DrawBarTest : testing::Test, Client {
  // The offer holds a pointer to this, so it is declared before the bar and outlives the fixture's
  // reference to it.
  FreeUses free;
  int draws = 0;
  engine::Ref<DrawBar> bar = engine::make<DrawBar>([this] {
    return DrawOffers{
        {.label = "activity_1016", .price = 28, .alert = "one", .free = &free, .send = [this] {
           ++draws;
         }}};
  });

  DrawBarTest() {
    const auto room = engine::column({.width = 640, .height = 200}, {bar});
    room->setPosition(320, 100);
    stage.root().add(room);
  }
  void count(int left) {
    free.counted(left);
    bar->refresh();
  }
  void press() {
    pass();
    // With one offer, the middle of the bar is its button.
    tap(bar->toScreen({bar->size().width / 2, bar->size().height / 2}));
    play(0.3);
  }
  bool asks() { return showing("Spend 28 gold on \"Draw once\"?"); }
};

TEST_F(DrawBarTest, ASecondTapOnAFreeDrawAsksEvenIfTheQuestionIsSilenced) {
  press();
  tap("Don't ask again today");
  tap("Confirm");
  play(0.3);
  press();
  EXPECT_EQ(draws, 2);

  count(1);
  press();
  EXPECT_EQ(draws, 3);
  // The only free draw is on its way, so this press would cost 28. It asks although the player
  // silenced the question, since the tap may have been meant for the free draw.
  press();
  EXPECT_EQ(draws, 3);
  EXPECT_TRUE(asks());
}

TEST_F(DrawBarTest, FreeDrawsGoOutOneAtATimeAndComeBackWhenRefused) {
  count(2);
  press();
  press();
  // The second press is held back until the first is answered. The new count releases the next
  // draw, and refused() gives that one back, which makes three draws without a question.
  EXPECT_EQ(draws, 1);
  count(1);
  press();
  free.refused();
  press();
  EXPECT_EQ(draws, 3);
  EXPECT_FALSE(asks());
}

struct DrawRsp {};

TEST_F(DrawBarTest, OneDrawAtATimeHoweverLateItsAnswerComes) {
  const auto draw = [this] {
    startDraw({.price = 28, .send = [this] { ++draws; }, .answer = opcodeOf<DrawRsp>()});
    return draws;
  };
  EXPECT_EQ(draw(), 1);
  play(2);
  // Time alone doesn't release the next draw, not even two seconds; the DrawRsp does.
  EXPECT_EQ(draw(), 1);
  receive(DrawRsp{});
  play(0.4);
  EXPECT_EQ(draw(), 2);
}

}  // namespace
}  // namespace kite
