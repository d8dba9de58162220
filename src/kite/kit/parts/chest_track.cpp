/*
 * Draws chests in their three states and sets them along a progress bar. chestTrack asks the track
 * for the bar's fill and each chest's state, builds the pictures with chestPicture and reports
 * taps by chest number, counted from 1. The nodes show the state at the time of the call; a later
 * change needs a new track.
 */
#include "kite/kit/parts/chest_track.h"

#include "engine/box.h"
#include "kite/kit/colors.h"
#include "look/widgets/bar.h"

namespace kite {

using namespace engine;

NodeRef chestPicture(Chest state, float side) {
  auto all = make<Node>(Size{side, side});
  const auto put = [&](PictureRef picture) {
    auto sprite = make<Sprite>(std::move(picture));
    sprite->setPosition(side / 2, side / 2);
    all->add(sprite);
    return sprite;
  };
  if (state != Chest::Locked) {
    auto glow = put(look::picture::glow());
    glow->setTint(look::palette::amber);
    glow->setBlend(Blend::Additive);
    glow->setScale(side / 64)->setOpacity(state == Chest::Waiting ? 255 : 110);
  }
  auto chest = put(look::icon(
      state == Chest::Claimed ? "open-chest" : "locked-chest", side,
      {state == Chest::Locked ? look::shades(look::palette::steel4) : look::brassShades, 1.6f}));
  if (state == Chest::Waiting)
    chest->run(forever(sequence({scaleTo(0.4, 1.15f), scaleTo(0.4, 1)})));
  return all;
}

NodeRef chestTrack(const ChestTrack& track, const std::function<void(int chest)>& tapped,
                   const ChestTrackStyle& style) {
  constexpr float height = 88, side = 56;
  // Half a chest is left free at the right end, and at the left too if the bar begins at the first
  // chest. A width of 360 gives a length of 332, or 304 starting at 28.
  const float start = style.fromFirst ? side / 2 : 0, length = style.width - side / 2 - start;
  auto all = make<Node>(Size{style.width, height});
  auto bar = look::bar({look::BarKind::Yellow, length, 16},
                       style.fromFirst ? track.fillFromFirst() : track.fill());
  bar->setAnchor(0, 0.5f)->setPosition(start, height - side / 2 - 4);
  all->add(bar);
  const int count = int(track.marks.size());
  for (int number = 1; number <= count; ++number) {
    const Chest state = track.state(number);
    auto mark = make<Label>(grouped(track.marks[std::size_t(number) - 1].at),
                            look::bodyText(18, state == Chest::Locked ? COLOR_6 : COLOR_1));
    auto chest =
        column({.gap = 4, .width = side + 12, .height = height},
               {chestPicture(state, side), row({.gap = 2}, {make<Sprite>(style.sign), mark})});
    chest->setName("chest" + std::to_string(number));
    // Chests stand at equal distances, whatever their marks. Four of them stand at 1/4, 2/4, 3/4
    // and 1 of the length, or from the first chest at 0, 1/3, 2/3 and 1. A single chest skips
    // nothing, which avoids dividing by zero, and stands at the end.
    const int skipped = style.fromFirst && count > 1;
    chest->setPosition(start + length * float(number - skipped) / float(count - skipped),
                       height / 2);
    // The handler takes its own copy of `tapped`, since the caller's function may be gone by the
    // time of a tap.
    onTap(*chest, [tapped, number] { tapped(number); });
    all->add(chest);
  }
  return all;
}

}  // namespace kite
