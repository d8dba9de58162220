/*
 * Lays out the prizes of a draw as cells and lets a light run over them to the one that was won.
 * build() places the cells and fills _lights in the order of the prizes, so cell n is prize n - 1.
 * play() starts the light, whose end leads through finish() to the caller's callback, and a skip
 * takes the same way earlier. stopPlaying() breaks off both the run and the wait after it, and the
 * callback is then not called.
 */
#include "kite/module/activity_module/light_board.h"

#include "kite/kit/parts/item_compoment.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/rule/activity/light_run.h"

namespace kite::activity {
namespace {

using namespace engine;
namespace festive = look::festive;

// The column and the line, from the top, of a place in a ring.
std::pair<int, int> ringPlace(int place, int columns, int lines) {
  const int right = columns - 1, bottom = lines - 1;
  if (place <= right) return {place, 0};
  if (place <= right + bottom) return {right, place - right};
  if (place <= 2 * right + bottom) return {2 * right + bottom - place, bottom};
  return {0, 2 * (right + bottom) - place};
}

NodeRef centredAt(NodeRef node, Rect area) {
  node->giveSize(node->wantedSize(area.width));
  node->setPosition(area.x + area.width / 2, area.y + area.height / 2);
  return node;
}

}  // namespace

void RunningLight::start(const Light& light, int cells, int stop, std::function<void()> done,
                         int from) {
  cancel();
  _done = std::move(done);
  _stop = stop >= 1 && stop <= cells ? stop : 0;
  // The run is shared, so that copies of this function advance the same one.
  const auto tick = [this, run = std::make_shared<LightRun>(light, cells, stop, from)] {
    run->tick();
    run->isOver() ? skip() : show(run->cell());
  };
  run(forever(sequence({call(tick), wait(light.tick)})), "light");
}

void RunningLight::skip() {
  if (!isRunning()) return;
  blink();
  // _done is emptied before the call, so a callback that starts another run keeps its new one. The
  // blink has begun by then, which lets the callback replace it with hold().
  std::exchange(_done, nullptr)();
}

void RunningLight::hold() {
  stop("light");
  show(_stop);
}

void RunningLight::blink() {
  constexpr double pause = 0.09;
  show(_stop);
  // Three rounds of two pauses take 0.54, a little less than the 0.6 that finish() waits. It bears
  // the same name as the run, so hold() and cancel() end either.
  run(repeat(3, sequence({wait(pause), call([this] { show(_stop); }), wait(pause),
                          call([this] { show(0); })})),
      "light");
}

void RunningLight::cancel() {
  stop("light");
  _done = nullptr;
  show(0);
}

void RunningLight::show(int cell) {
  // Cell 0 means dark. The old cell goes off before the new one goes on, so at most one is lit.
  // After cleaned() there is no switch left to tell.
  if (cell == _lit || !_switch) return;
  if (_lit != 0) _switch(_lit, false);
  if ((_lit = cell) != 0) _switch(cell, true);
}

// Within this constructor, virtual calls reach only the versions of this class. A board with its
// own prizeNode() or middle() therefore uses the Unbuilt constructor and calls build() itself.
LightBoard::LightBoard(const Context& context) : DrawStage(context) { build(); }

void LightBoard::build(int gridColumns, float middleHeight) {
  constexpr float gap = 6, rim = festive::cabinetRim;
  const auto prizes = prizesOf(state(), drawPart(), pool());
  const int count = int(prizes.size());
  const bool isGrid = gridColumns > 0;
  // A ring holds 2 * (columns + lines) - 4 cells, so columns and lines together make count / 2 +
  // 2. Ten prizes give 7, which is 3 lines and 4 columns. The minimum of 6 keeps a board of 3 by 3
  // for few prizes.
  const int halfway = std::max(count / 2 + 2, 6);
  const int lines = isGrid ? (count + gridColumns - 1) / gridColumns : halfway / 2;
  const int columns = isGrid ? gridColumns : halfway - lines;
  const float width = context().width - (context().width < 640 ? 16 : 48);
  const float wide = std::floor((width - 2 * rim + gap) / float(columns)) - gap;
  const float high = std::round(wide * (lines < columns ? 1.2f : 0.95f));
  // The lines between the first and the last stretch for the middle.
  const auto between = float(lines - 2);
  // With a middle of 300 and 4 lines, two inner lines of 147 and the gap of 6 fill it exactly. The
  // lower bound of 1 avoids a division by 0 when there are two lines.
  const float inner =
      std::max(high, std::round((middleHeight + gap) / std::max(between, 1.f)) - gap);
  const Size all{2 * rim + float(columns) * (wide + gap) - gap,
                 2 * rim + 2 * high + gap + between * (inner + gap)};
  setSize(all);
  const Rect whole{0, 0, all.width, all.height};
  add(centredAt(make<Sprite>(festive::cabinet(recipeOf(state()), all)), whole));
  auto bulbs = make<Sprite>(festive::bulbs(all, false));
  const auto turn = [&sprite = *bulbs](PictureRef picture) {
    return sequence({wait(0.4), call([&sprite, picture] { sprite.setPicture(picture); })});
  };
  bulbs->run(forever(sequence({turn(festive::bulbs(all, true)), turn(bulbs->picture())})));
  add(centredAt(bulbs, whole));

  const float edge = rim + wide + gap, ledge = rim + high + gap;
  const Rect well{edge, ledge, all.width - 2 * edge, all.height - 2 * ledge};
  // -1 means that no prize stands in the middle. If the first one does, the others move up one
  // place in the ring.
  const int inWell = count % 2 == 0 || isGrid                            ? -1
                     : drawPart().light.value_or(Light()).hasMiddleFirst ? 0
                                                                         : count - 1;
  if (inWell < 0 && !isGrid) add(centredAt(middle({well.width, well.height}), well));
  for (int i = 0; i < count; ++i) {
    const auto [column, line] =
        isGrid ? std::pair(i % columns, i / columns) : ringPlace(i - (inWell == 0), columns, lines);
    const bool isLast = line == lines - 1;
    // Lines count from the top but heights from the bottom, so the last line has nothing below it.
    const float below = isLast ? 0 : high + gap + float(lines - 2 - line) * (inner + gap);
    const Rect inRing{rim + float(column) * (wide + gap), rim + below, wide,
                      isLast || line == 0 ? high : inner};
    addCell(prizes[std::size_t(i)], i == inWell ? well : inRing, i == inWell);
  }

  add(_light = make<RunningLight>([this](int cell, bool isOn) { lightUp(cell, isOn); }));
  // Lies above the icons, which are at 1, and so takes their taps while it is visible. skip() also
  // reads its visibility as leave to skip.
  add(_skip = centredAt(make<Node>(all), whole), 2);
  _skip->setName("skipLight")->setVisible(false);
  onTap(*_skip, [this] { skip(); }, {.look = TapStyle::Look::None});
}

void LightBoard::addCell(const Prize& prize, Rect area, bool isNamed) {
  const Size size{area.width, area.height};
  const auto recipe = recipeOf(state());
  auto lit = stack({make<Sprite>(festive::boardCell(recipe, size, true)), festive::lit(size, 14)});
  add(centredAt(make<Sprite>(festive::boardCell(recipe, size, false)), area));
  add(centredAt(lit, area));
  lit->setVisible(false);
  _lights.push_back(lit);
  const float nameHeight = isNamed ? 30 : 0;
  // A cell of 140 by 100 without a name gets an icon of 84. A name takes 30 off the height first.
  const float side = std::round(std::min({size.width, size.height - nameHeight, 180.f}) * 0.84f);
  auto node = prizeNode(int(_lights.size()), prize, side);
  if (isNamed) {
    const Thing thing = itemThing(prize.item.id);
    const auto style = look::outlinedText(18, getQualityColor3b(thing.quality));
    node =
        column({.gap = 4},
               {node, make<Label>(thing.name, look::fitted(thing.name, style, size.width - 16))});
  }
  add(centredAt(node, area), 1);
}

NodeRef LightBoard::prizeNode(int cell, const Prize& prize, float side) {
  auto icon = itemIcon(prize.item, side);
  if (drawPart().cells.empty()) return icon;
  icon->onIconClickCallBack([this, cell] {
    const auto cells = state().series(drawPart().cells);
    if (cell <= std::ssize(cells))
      showPool(context().owner, cells[std::size_t(cell) - 1].prizes(),
               [this](const Prize& each) { return lineInPool(each); });
  });
  return icon;
}

NodeRef LightBoard::middle(Size size) {
  return make<Sprite>(festive::heroPlate(recipeOf(state()), size));
}

void LightBoard::play(const ActLotteryRsp& answer, std::function<void()> done) {
  const Light light = drawPart().light.value_or(Light());
  takeSkips(light.skips);
  _light->start(light, cellCount(), answer.index, [this, done] { finish(done); });
}

DrawStage::DrawsMeanwhile LightBoard::drawsMeanwhile() const {
  const bool skips = drawPart().light.value_or(Light()).skips;
  return skips ? DrawsMeanwhile::Skip : DrawsMeanwhile::No;
}

void LightBoard::skip() {
  if (_skip->visible()) skipLight();
}

void LightBoard::finish(std::function<void()> done) {
  constexpr double blinking = 0.6;
  takeSkips(false);
  // Runs under a name of its own, as the light is already done by now and cancel() would not hold
  // back the callback.
  run(sequence({wait(drawPart().ending == Ending::Blink ? 0 : blinking), call(std::move(done))}),
      "rest");
}

void LightBoard::stopPlaying() {
  stop("rest");
  _light->cancel();
  takeSkips(false);
}

}  // namespace kite::activity
