/*
 * Moves pictures of drawn items across a stage, and makes the button that assembles parts. send()
 * adds to a flight and notes when its last picture is done; then() waits that long, clears up and
 * calls back. Since then() uses up the noted time, it has to follow the send() calls of its
 * flight.
 */
#include "kite/module/activity_module/draw/flight.h"

#include "kite/kit/unit_figure.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/rule/activity/draw/assembly.h"

namespace kite::activity {

using namespace engine;

void Flight::send(ItemCount item, int order, Point from, Node& to) {
  constexpr double apart = 0.1, flying = 0.35;
  constexpr std::int64_t most = 8;
  constexpr float side = 56;
  const Point end = _stage.fromScreen(to.toScreen({to.size().width / 2, to.size().height / 2}));
  for (std::int64_t i = 1; i <= std::min(item.count, most); ++i) {
    auto picture = thingPicture(itemThing(item.id), side);
    const double delay = apart * double(i + order);
    picture->setPosition(from)->setOpacity(0);
    picture->run(sequence({wait(delay), fadeTo(0.05, 255), eased(moveTo(flying, end), Ease::Out),
                           scaleTo(0.1, 1.4f), fadeTo(0.1, 0), hide()}));
    _stage.add(picture, 100);
    _pictures.push_back(picture);
    // The 0.25 covers two fades and the growing: 0.05 + 0.1 + 0.1. Three units with order 1 start
    // at 0.2, 0.3 and 0.4, so the flight lasts 0.4 + 0.35 + 0.25 = 1 second.
    _longest = std::max(_longest, delay + flying + 0.25);
  }
}

void Flight::then(std::function<void()> landed) {
  _stage.run(sequence({wait(std::exchange(_longest, 0)), call([this, landed = std::move(landed)] {
                         const auto called = landed;  // this function ends with the flight
                         stop();
                         called();
                       })}),
             "flight");
}

void Flight::stop() {
  _stage.stop("flight");
  _longest = 0;
  for (const auto& picture : std::exchange(_pictures, {})) picture->remove();
}

Ref<look::Button> assembleButton(const Context& context, std::int32_t key, const char* label,
                                 bool isComplete) {
  // The id and key are copied, so a later tap doesn't depend on the context.
  const auto assemble = [id = context.state.id(), key] {
    the<ActivityManager>().reqActRewardDrawReq(id, key);
  };
  auto button = look::button(getLang(label), assemble, {.height = 48, .width = 170});
  button->setName("assemble" + std::to_string(key));
  // Without details, isComplete isn't consulted, and the button turns gray without naming missing
  // parts.
  if (!context.state.hasDetail)
    button->setGray(true);
  else if (!isComplete)
    block(*button, getLang("activity_parts_missing"));
  blockAfterPlay(*button, context.state.id());
  return button;
}

}  // namespace kite::activity
