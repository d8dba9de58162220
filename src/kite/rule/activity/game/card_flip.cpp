/*
 * Works out what the two buttons of the card flip offer and what a hand pays. The parameters of
 * the detail carry the state: 1 is the kind of the running hand, with 0 for none, 2 the free
 * starts and 4 the reflips left. A draw writes the kind, which turns handSteps from its two starts
 * to ending and flipping, and a claim clears it again.
 */
#include "kite/rule/activity/game/card_flip.h"

#include "kite/rule/activity/ids.h"

namespace kite::activity {
namespace {

using Act = HandStep::Act;

const ActivityRow cardFlip({.id = GameDef::YYHD_ZSYT_PANEL,
                            .period = Period::Phases,
                            .parts = {OwnPart{.tab = "activity_tab_draw"}},
                            .counters = {.param1 = 2, .param2 = 4},
                            .drawn = [](auto& draw,
                                        auto& state) { state.detail.param1 = draw.type; },
                            .claimed = [](auto&, auto& state) {  // a new hand begins
                              state.detail.param1 = 0;
                              // The reflips are filled up together with the clearing of the kind,
                              // since handSteps keeps the flip closed while they are 0.
                              state.detail.param4 = reflipsOfHand;
                              return true;
                            }});

}  // namespace

std::array<HandStep, 2> handSteps(const ActivityState& state, int stars) {
  const auto price = [&](int number) { return state.row().at("price_", number).number(); };
  const auto kind = std::int32_t(state.param(1));
  const auto freeStarts = state.param(2), reflips = state.param(4);
  if (kind == 0) {
    HandStep first{.act = Act::Start, .label = "activity_1018"};
    // Free starts belong to the first button alone. The second asks for price_2 even while some
    // are left.
    if (freeStarts <= 0) {
      first = {.act = Act::Start,
               .label = "activity_1025",
               .price = price(1),
               .question = "activity_1171",
               .asked = price(1),
               .alert = "Act12034Panel:onClickOne"};
    }
    return {first, HandStep{.act = Act::Start,
                            .label = "activity_1038",
                            .price = price(2),
                            .kind = 2,
                            .question = "activity_1173",
                            .asked = price(2),
                            .alert = "Act12034Panel:fabiaofangan"}};
  }
  HandStep end{.act = Act::End, .label = "activity_1168", .kind = kind};
  // Ending early gives up reflips, so it is asked about: with 3 left, `asked` is 3. With none left
  // the question stays empty.
  if (reflips > 0) {
    end.question = "activity_1194";
    end.asked = reflips;
    end.alert = "Act12034Panel:doOneDraw";
  }
  // Six stars close the flip even with reflips left, and so do no reflips with four stars.
  return {end, HandStep{.act = Act::Flip,
                        .label = "activity_1044",
                        .price = price(3),
                        .kind = kind,
                        .question = "activity_1173",
                        .asked = price(3),
                        .alert = "Act12034Panel:onClickTen",
                        .isOpen = stars < handCards && reflips > 0}};
}

std::vector<ItemCount> handReward(const ActivityState& state, int stars) {
  return state.row().at("reward_", stars).items();
}

}  // namespace kite::activity
