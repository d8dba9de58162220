#include "look/widgets/panel.h"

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
  return stack({.along = Lie::Fill, .across = Lie::Fill}, {grow(std::move(ground)), content});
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

// A page is full when what it scrolls leaves little room, or when it fills the room by itself.
bool isFull(Node& node) {
  constexpr float roomForScene = 260;
  if (!node.visible()) return false;
  if (node.name() == "pageFill") return true;
  if (auto* scroll = dynamic_cast<Scroll*>(&node); scroll && scroll->size().height > roomForScene) {
    const float content = scroll->children().front()->size().height;
    if (scroll->size().height - content < roomForScene) return true;
  }
  return std::ranges::any_of(node.children(), [](auto& child) { return isFull(*child); });
}

// What shows below a short list. On a full page only specks of the scene would show between the
// rows, so there it stays away.
class Foot : public Node {
 public:
  Foot() {
    auto scene = make<Sprite>(anchorage());
    add(_scene = scene.get());
    scene->setAnchor(0.5f, 0)->setOpacity(170)->setVisible(false);
    const auto look = [this] {
      Node* window = parent()->parent();  // above the layers of the background
      _scene->setVisible(window && !isFull(*window));
    };
    run(forever(call(look)));
  }
  void layout() override { _scene->setPosition(size().width / 2, 0); }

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
  return stack({.along = Lie::Fill, .across = Lie::Fill},
               {grow(make<Sprite>(picture::screenShade())), grow(chart(0.06)), grow(make<Foot>())});
}

NodeRef chart(double strength) { return make<Chart>(strength); }

}  // namespace look
