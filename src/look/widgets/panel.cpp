#include "look/widgets/panel.h"

#include <cmath>
#include <numbers>

#include "engine/pen.h"
#include "engine/sprite.h"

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

// A compass rose, as on sea charts.
PictureRef compassRose() {
  using namespace palette;
  constexpr float side = 440, middle = side / 2, ring = middle - 34;
  return painted("chart/rose", {side, side}, [](Canvas& canvas) {
    const auto at = [](float radius, float degrees) {
      const float angle = degrees * std::numbers::pi_v<float> / 180;
      return Point{middle + radius * std::sin(angle), middle - radius * std::cos(angle)};
    };
    const Stroke line{steel3, 1.5f};
    for (const float radius : {ring, ring - 16, 70.f})
      canvas.circle({middle, middle}, radius, {}, line);
    for (int degrees = 0; degrees < 360; degrees += 5)
      canvas.line(
          {at(ring - 16, float(degrees)), at(degrees % 15 == 0 ? ring : ring - 8, float(degrees))},
          line);
    // Every point of the star has a light and a dark half; the four long ones lie on top.
    for (const bool isLong : {false, true})
      for (int quarter = 0; quarter < 4; ++quarter) {
        const float way = float(quarter) * 90 + (isLong ? 0 : 45);
        for (const float half : {-45.f, 45.f})
          canvas.polygon({{middle, middle},
                          at(isLong ? 44 : 36, way + half),
                          at(isLong ? middle - 4 : ring - 50, way)},
                         half < 0 ? steel3 : steel5, line);
      }
  });
}

// What shows below a short list.
class Compass : public Node {
 public:
  Compass() {
    auto rose = make<Sprite>(compassRose());
    add(_rose = rose.get());
    rose->setOpacity(30);
  }
  void layout() override { _rose->setPosition(size().width / 2, size().height * 0.3f); }

 private:
  Node* _rose;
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
  return stack(
      {.along = Lie::Fill, .across = Lie::Fill},
      {grow(make<Sprite>(picture::screenShade())), grow(chart(0.06)), grow(make<Compass>())});
}

NodeRef chart(double strength) { return make<Chart>(strength); }

}  // namespace look
