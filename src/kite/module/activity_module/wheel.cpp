/*
 * Draws the wheel with its prizes and moves the pointer. Angles are in degrees clockwise from the
 * right, and sector n lies at n * _step. spin sets the aim and steps a PointerRun 30 times a
 * second; its end, skip and cancel all pass through cancel, which puts the pointer on the aim.
 */
#include "kite/module/activity_module/wheel.h"

#include "kite/rule/activity/pointer_run.h"
#include "look/festive/wheel.h"

namespace kite::activity {

using namespace engine;
namespace festive = look::festive;

namespace {

constexpr Point middle{festive::wheelSide / 2, festive::wheelSide / 2};

NodeRef centred(PictureRef picture) {
  auto sprite = make<Sprite>(std::move(picture));
  sprite->setPosition(middle);
  return sprite;
}

}  // namespace

Wheel::Wheel(const Nodes& prizes, int best)
    : Node({festive::wheelSide, festive::wheelSide}),
      _step(360. / double(std::max<std::size_t>(prizes.size(), 1))),
      _sectors(int(prizes.size())) {
  add(centred(festive::wheel(std::max(_sectors, 1), best)));
  add(_pointed = centred(festive::pointedSector(std::max(_sectors, 1))));
  auto bulbs = make<Sprite>(festive::wheelBulbs(false));
  bulbs->setPosition(middle);
  const auto turn = [&sprite = *bulbs](bool odd) {
    return sequence(
        {wait(0.4), call([&sprite, odd] { sprite.setPicture(festive::wheelBulbs(odd)); })});
  };
  bulbs->run(forever(sequence({turn(true), turn(false)})));
  add(bulbs);
  for (int number = 1; const NodeRef& prize : prizes) {
    constexpr float distance = 172;
    // With 8 prizes the step is 45: prize 1 lies at 45 degrees and prize 8 at 360, on the right.
    // The sine is negated because y grows upwards while the sectors run clockwise.
    const auto angle = float(_step * number++ / 360 * 2 * M_PI);
    prize->giveSize(prize->wantedSize(unlimited));
    prize->setPosition(middle + Point{std::cos(angle), -std::sin(angle)} * distance);
    add(prize, 1);
  }
  add(_pointer = centred(festive::wheelPointer()), 2);
  show(-90);
}

void Wheel::setHub(NodeRef hub) {
  hub->giveSize(hub->wantedSize(unlimited));
  hub->setPosition(middle);
  add(std::move(hub), 3);
}

void Wheel::spin(int sector, std::function<void()> done) {
  _done = std::move(done);
  _aim = sector >= 1 && sector <= _sectors ? sector : 0;
  // With an aim of 0 the pointer stays where it is, and `done` is still called.
  if (_aim == 0) return skip();
  const double angle = _step * _aim;
  // A spin under way gets the new aim, and the new `done` has already replaced the former, which
  // is then never called.
  if (_run) return _run->aimAt(angle);
  constexpr double stepsPerSecond = 30;
  _run = std::make_shared<PointerRun>(_pointer->rotation(), angle);
  const auto step = [this] {
    _run->step();
    _run->isOver() ? skip() : show(_run->angle());
  };
  run(forever(sequence({call(step), wait(1 / stepsPerSecond)})), "spin");
}

void Wheel::skip() {
  // Taken out first, because cancel clears it, and called last, so that it may start another spin.
  const auto done = std::exchange(_done, nullptr);
  cancel();
  if (done) done();
}

void Wheel::cancel() {
  stop("spin");
  _run = nullptr;
  _done = nullptr;
  // The last sector's 360 becomes 0.
  if (_aim != 0) show(std::fmod(_step * _aim, 360));
}

// With 8 sectors an angle of 100 lights sector 2 at 90, and 115 lights sector 3 at 135.
void Wheel::show(double angle) {
  _pointer->setRotation(float(angle));
  // Bright is the sector in which the pointer stands.
  _pointed->setRotation(float(std::round(angle / _step) * _step));
}

}  // namespace kite::activity
