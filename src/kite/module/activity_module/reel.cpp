/*
 * Draws reels as symbols placed around the middle of a clipped node. The state of a reel is
 * _position, counted in symbols, and show() alone turns it into coordinates. Timed spins, plans
 * and sudden rests all end in show(), and the two that move share the action name "spin", which is
 * what rest() stops. The slotMachine function builds the reels and sets them into a cabinet.
 */
#include "kite/module/activity_module/reel.h"

#include "look/shapes.h"

namespace kite::activity {

using namespace engine;

namespace {

PictureRef drum(Size size, bool isShade) {
  return painted(isShade ? "reel/shade" : "reel", size, [=](Canvas& canvas) {
    const Color dark = look::palette::abyss, clear = dark.fade(0);
    const Rect all{0, 0, size.width, size.height};
    if (!isShade) return canvas.rect(all, look::palette::brass1);
    // Dark at both ends and clear in the middle, which makes the flat strip look round.
    canvas.rect(
        all,
        vertical(0, size.height,
                 {dark.fade(0.92), dark.fade(0.4), clear, clear, dark.fade(0.4), dark.fade(0.92)}),
        {look::palette::brass5, 4});
  });
}

}  // namespace

Reel::Reel(Size size, float step, std::vector<NodeRef> symbols)
    : Node(size), _step(step), _symbols(std::move(symbols)) {
  setClipped(true);
  // The flag doubles as the layer: the drum goes to 0 and the shade to 2, so the symbols at 1 lie
  // between them.
  for (bool isShade : {false, true})
    add(make<Sprite>(drum(size, isShade))->setPosition(size.width / 2, size.height / 2),
        2 * isShade);
  for (const auto& symbol : _symbols) add(symbol, 1);
  show(0);
}

void Reel::spin(int place, double seconds, std::function<void()> rested) {
  constexpr double symbolsPerSecond = 9;
  const double count = double(std::max<std::size_t>(_symbols.size(), 1));
  const double index = place >= 1 && place <= count ? place - 1 : 0;
  // The end is a number of whole turns plus the index, so the reel rests exactly on the symbol.
  // With 6 symbols, place 3, position 1 and 2 seconds, the turns are ceil(19 / 6) = 4 and the end
  // is 26, which is index 2 again.
  const double end = index + count * std::ceil((_position + seconds * symbolsPerSecond) / count);
  run(sequence({eased(change(seconds, _position, end, [this](double at) { show(at); }), Ease::Out),
                call(rested ? std::move(rested) : [] {})}),
      "spin");
}

void Reel::follow(Plan plan, double tick, std::function<void()> rested) {
  const auto next = [this, plan = std::move(plan), rested = std::move(rested)] {
    if (const auto position = plan()) return show(*position);
    const auto then = rested;  // this function ends with the run
    stop("spin");
    if (then) then();
  };
  // The plan is asked once right away and then after each tick.
  run(forever(sequence({call(next), wait(tick)})), "spin");
}

void Reel::rest(int place) {
  // Must come first, or the running action would move the reel on after it was set.
  stop("spin");
  show(place >= 1 && place <= std::ssize(_symbols) ? place - 1 : 0);
}

void Reel::show(double position) {
  if (_symbols.empty()) return;
  const double count = double(_symbols.size());
  // Keeps the position below one turn, so it does not grow from spin to spin.
  _position = std::fmod(position, count);
  for (std::size_t i = 0; i < _symbols.size(); ++i) {
    // The remainder picks the shorter way round, which closes the strip into a ring. With 6
    // symbols and position 5, symbol 0 gets 1 and sits one step above the middle, while symbol 4
    // gets -1. A growing position lowers the value, so symbols roll downwards.
    const auto above = float(std::remainder(double(i) - _position, count));
    _symbols[i]->setPosition(size().width / 2, size().height / 2 + above * _step);
    // A symbol is at most one step high, so at this distance it is wholly outside and can jump to
    // the other end unseen.
    _symbols[i]->setVisible(std::abs(above) * _step < size().height / 2 + _step);
  }
}

SlotMachine slotMachine(const look::festive::Recipe& recipe, float width,
                        std::vector<Nodes> symbols, std::function<void()> tapped) {
  constexpr float rim = look::festive::cabinetRim, height = 340, apart = 118, gap = 6;
  const float count = float(symbols.size());
  // Rounded down to whole units, so the reels together never exceed the space between the rims.
  const float wide = std::floor((width - 2 * rim - 4 - gap * count) / count);
  const Size size{width, height + 2 * rim};
  SlotMachine machine;
  auto reels = row({.gap = gap}, {});
  for (auto& each : symbols) {
    machine.reels.push_back(make<Reel>(Size{wide, height}, apart, std::move(each)));
    reels->add(machine.reels.back());
  }
  machine.tapZone = make<Node>(size);
  machine.tapZone->setName("stopReels")->setVisible(false);
  onTap(*machine.tapZone, std::move(tapped), {.look = TapStyle::Look::None});
  machine.node =
      stack({make<Sprite>(look::festive::cabinet(recipe, size)),
             make<Sprite>(look::festive::bulbs(size, true)), reels,
             look::festive::lit({count * (wide + gap) - gap, apart + 2}, 8), machine.tapZone});
  return machine;
}

}  // namespace kite::activity
