#include "kite/kit/screen/free_room.h"

#include "engine/stage.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;

Rect overlap(Rect one, Rect other) {
  const float x = std::max(one.x, other.x), y = std::max(one.y, other.y);
  return {x, y, std::max(0.f, std::min(one.x + one.width, other.x + other.width) - x),
          std::max(0.f, std::min(one.y + one.height, other.y + other.height) - y)};
}

Rect placed(const Affine& place, Rect area) {
  const Point one = place.apply({area.x, area.y});
  const Point other = place.apply({area.x + area.width, area.y + area.height});
  return {std::min(one.x, other.x), std::min(one.y, other.y), std::abs(other.x - one.x),
          std::abs(other.y - one.y)};
}

// The texts that can be read now, and what can be tapped.
struct ReadableTexts {
  static constexpr float highestButton = 200;  // what is higher is a list or a map

  const Node& floating;
  std::vector<Rect> areas = {};
  float titleBar = Node::unlimited;  // its lower edge, if a full window is foremost

  void gather(const Node& node, const Affine& above, Rect clip) {
    if (!node.visible() || &node == &floating) return;
    const Affine place = above * node.local();
    const Rect area = placed(place, {0, 0, node.size().width, node.size().height});
    if (node.clipped()) clip = overlap(clip, area);
    const bool isWindow = dynamic_cast<const look::FullWindow*>(&node);
    if (isWindow || dynamic_cast<const look::Backdrop*>(&node)) {
      areas.clear();
      titleBar = isWindow ? area.y + area.height - look::measure::titleBar : Node::unlimited;
    }
    if (!node.text().empty() || (node.touches() && area.height < highestButton))
      areas.push_back(overlap(area, clip));
    for (const NodeRef& child : node.children()) gather(*child, place, clip);
  }

  // On a page without any free room, its title is what the player can best do without for a moment.
  float hiddenBy(Rect plate) const {
    float sum = 0;
    for (const Rect& area : areas) {
      const Rect part = overlap(area, plate);
      if (part.width > 0 && part.height > 0) sum += 20 + (area.y >= titleBar ? 0 : part.width);
    }
    return sum;
  }
};

}  // namespace

float freeRoom(const Node& floating, Size size, std::optional<float> present) {
  constexpr float step = 4, margin = 4;
  Stage& stage = *floating.stage();
  const Size screen = stage.size();
  stage.layout();
  ReadableTexts texts{floating};
  texts.gather(stage.root(), {}, {0, 0, screen.width, screen.height});
  const auto hidden = [&](float floor) {
    return texts.hiddenBy({(screen.width - size.width) / 2, floor, size.width, size.height});
  };

  // Tips stand as near as they can to the title bar of a page, or to the upper part of the screen.
  const bool onPage = texts.titleBar < screen.height;
  const float highest = screen.height - size.height - margin;
  const float usual =
      onPage ? std::min(highest, texts.titleBar + (look::measure::titleBar - size.height) / 2)
             : std::min(highest, screen.height * 0.7f);
  const auto cost = [&](float floor) { return hidden(floor) + std::abs(floor - usual) / 50; };
  float best = usual, least = cost(usual);
  for (float floor = highest; floor >= margin; floor -= step)
    if (const float now = cost(floor); now < least) best = floor, least = now;
  return present && *present <= highest && hidden(*present) <= 2 * hidden(best) ? *present : best;
}

}  // namespace kite
