/*
 * Plays the opening of a result pop-up on a table of fixed size. A glow grows in the middle for
 * half a second; then the prizes fly out to their places while title and foot fade in. Each node
 * runs its own sequence, and these stay in step only because they begin with the same wait.
 */
#include "kite/module/officer_module/draw/staff_draw.h"
#include "kite/module/showcase.h"
#include "look/pictures.h"

namespace kite {

using namespace engine;

namespace {

constexpr Size lightSize{640, 460};
constexpr double flashSeconds = 0.5, dealSeconds = 0.2;

// Rows of three, each centered.
Point placeOf(int index, int count) {
  constexpr int columns = 3;
  constexpr Size cell{190, 190};
  // With five prizes, index 4 is in the second of two lines, which holds two. It lands half a cell
  // right of the middle and half a cell below, at 415, 135.
  const int line = index / columns, lines = (count + columns - 1) / columns;
  const int inLine = std::min(columns, count - line * columns);
  return {lightSize.width / 2 + cell.width * (float(index % columns) - float(inLine - 1) / 2),
          lightSize.height / 2 - cell.height * (float(line) - float(lines - 1) / 2)};
}

NodeRef rim() {
  auto line = make<Sprite>(look::picture::brassLine());
  line->setSize({lightSize.width, line->size().height});
  return line;
}

}  // namespace

NodeRef prizeStage(Nodes prizes, NodeRef foot, double fadeSeconds, std::function<void()> shown) {
  const Point middle{lightSize.width / 2, lightSize.height / 2};
  auto table = make<Node>(lightSize);
  auto flash = make<Sprite>(look::picture::glow());
  flash->setBlend(Blend::Additive);
  flash->setTint(look::palette::brass3);
  flash->setPosition(middle);
  // The glow removes itself after 0.7 seconds, when the prizes have landed.
  flash->run(sequence({scaleTo(flashSeconds, 6), fadeOut(dealSeconds), removeSelf()}));
  table->add(flash);
  for (int index = 0; const auto& prize : prizes) {
    prize->setPosition(middle)->setVisible(false);
    prize->run(sequence(
        {wait(flashSeconds), show(), moveTo(dealSeconds, placeOf(index++, int(prizes.size())))}));
    table->add(prize);
  }

  NodeRef title = make<Label>(getLang("officer_draw_won"), look::headlineText(40));
  for (const auto& late : {title, foot})
    late->setOpacity(0)->run(sequence({wait(flashSeconds), fadeIn(fadeSeconds)}));
  const auto band = [](NodeRef content) {
    return stack({.padding = {0, 14}, .width = lightSize.width},
                 {grow(make<Sprite>(look::picture::band())), std::move(content)});
  };
  auto stage =
      column({band(title), rim(), showcase(3, lightSize, stack({}), {table}), rim(), band(foot)});
  // Counts only the flash and the fade, so `fadeSeconds` must not be shorter than `dealSeconds`,
  // or `shown` comes while prizes are still moving.
  stage->run(sequence({wait(flashSeconds + fadeSeconds), call(std::move(shown))}), "shown");
  return stage;
}

}  // namespace kite
