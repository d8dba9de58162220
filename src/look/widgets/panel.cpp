#include "look/widgets/panel.h"

#include <optional>

#include "engine/pen.h"
#include "engine/scroll.h"
#include "engine/sprite.h"
#include "look/scenery/anchorage.h"

namespace look {

using namespace engine;
namespace {

// A plate whose picture depends on its height.
class Ground : public Plate {
 public:
  explicit Ground(std::function<PictureRef(float height)> paint) : _paint(std::move(paint)) {}
  void layout() override { wear(_paint(size().height)); }

 private:
  std::function<PictureRef(float)> _paint;
};

BoxRef on(NodeRef ground, BoxRef content) {
  return stack({.along = Align::Fill, .across = Align::Fill}, {grow(std::move(ground)), content});
}

class Chart : public Node {
 public:
  explicit Chart(double strength) : _strength(strength) {
    auto rings = make<Sprite>(picture::chartRings());
    add(_rings = rings.get());
    rings->setOpacity(int(strength * 255));
    setClipped(true);
  }
  void layout() override {
    _rings->setSize({724, 724});
    _rings->setPosition(size().width * 0.78f, size().height * 0.7f);
  }
  void draw(Pen& pen) const override {
    // No line comes so close to an edge that it would show beside a cut corner.
    constexpr float step = 32, corner = 16;
    auto [width, height] = size();
    for (float x = step; x < width - corner; x += step)
      pen.fill({x, 0, 1, height}, palette::steel3.fade(_strength));
    for (float y = height - step; y > corner; y -= step)
      pen.fill({0, y, width, 1}, palette::steel3.fade(_strength));
  }

 private:
  double _strength;
  Node* _rings;
};

constexpr float roomForScene = 300;

// How low a page reaches on the screen, by its list or, without one, by its last text.
struct Reach {
  std::optional<float> list;
  float text;
  float end() const { return list.value_or(text); }
};

// False if what the page scrolls leaves little room, or if it fills the room by itself.
bool leavesRoom(Node& node, Reach& reach) {
  constexpr float bars = 200;  // at the foot of the screen; their texts don't count
  if (!node.visible()) return true;
  if (node.name() == pageFill) return false;
  if (auto* scroll = dynamic_cast<Scroll*>(&node); scroll && scroll->size().height > roomForScene) {
    const float left = scroll->size().height - scroll->children().front()->size().height;
    if (left < roomForScene) return false;
    const float foot = scroll->toScreen({0, left}).y;
    reach.list = std::min(reach.list.value_or(foot), foot);
  } else if (auto* label = dynamic_cast<Label*>(&node); label && !label->text().empty()) {
    if (const float foot = label->toScreen({0, 0}).y; foot > bars)
      reach.text = std::min(reach.text, foot);
  }
  return std::ranges::all_of(node.children(),
                             [&reach](auto& child) { return leavesRoom(*child, reach); });
}

// What shows below a short list. On a full page only specks of the scene would show between the
// rows, so there it stays away.
class Foot : public Node {
 public:
  Foot() {
    auto scene = make<Sprite>(anchorage());
    add(_scene = scene.get());
    scene->setAnchor(0.5f, 0)->setVisible(false);
    const auto look = [this] {
      constexpr float heightOfMoon = 450;  // it must not shine through a text
      Node* window = parent()->parent();   // above the layers of the background
      Reach reach{.list = {}, .text = toScreen({0, size().height}).y};
      const bool shows = window && leavesRoom(*window, reach) && reach.end() > roomForScene;
      // The scene appears with a delay, since many a list is filled a moment after it opens.
      if (shows && !_scene->visible()) {
        _scene->setOpacity(0);
        _scene->run(sequence({wait(0.15), fadeTo(0.25, 170)}), "rise");
      }
      _scene->setVisible(shows);
      _scene->setPosition(size().width / 2,
                          std::min(0.f, fromScreen({0, reach.end()}).y - heightOfMoon));
    };
    run(forever(sequence({call(look), wait(0.1)})));
  }

 private:
  Node* _scene;
};

}  // namespace

BoxRef panel(BoxStyle style, std::vector<NodeRef> children, picture::PanelKind kind) {
  return on(make<Plate>(picture::panel(kind), Size{}), column(style, std::move(children)));
}

BoxRef inset(BoxStyle style, std::vector<NodeRef> children) {
  return on(make<Plate>(picture::inset(), Size{}), column(style, std::move(children)));
}

BoxRef listRow(std::vector<NodeRef> children, picture::RowKind kind, float height) {
  return on(make<Ground>([kind](float tall) { return picture::row(tall, kind); }),
            row({.gap = 12, .padding = {10, 0, 14, 0}, .height = height}, std::move(children)));
}

BoxRef pill(std::vector<NodeRef> children, float height) {
  return on(make<Ground>([](float tall) { return picture::pill(tall); }),
            row({.gap = 6, .padding = {12, 0}, .height = height}, std::move(children)));
}

BoxRef bottomBar(std::vector<NodeRef> children) {
  auto ground = make<Sprite>(picture::band());
  return on(ground, row({.gap = 12, .padding = {measure::screenMargin, 14}, .height = 90},
                        std::move(children)));
}

NodeRef sectionHead(std::string text) {
  auto line = make<Sprite>(picture::sectionLine());
  return row({.gap = 8},
             {make<Sprite>(picture::sectionMark()),
              make<Label>(std::move(text), bodyText(type::rowTitle, palette::brass3)), grow(line)});
}

NodeRef honour(const std::string& name, int quality) {
  constexpr float widest = 400;
  auto style = titleText(type::windowTitle);
  if (quality > 0) style = outlinedText(type::windowTitle, qualityColors(quality).light);
  auto label = make<Label>(name, fitted(name, style, widest));
  auto ground = make<Plate>(picture::honourPlate(), Size{});
  return stack({.width = std::max(260.f, label->textWidth() + 90), .height = 50},
               {grow(ground), label});
}

NodeRef screenBackground() {
  return stack({.along = Align::Fill, .across = Align::Fill},
               {grow(make<Sprite>(picture::screenShade())), grow(chart(0.06)), grow(make<Foot>())});
}

NodeRef chart(double strength) { return make<Chart>(strength); }

}  // namespace look
