/*
 * Builds a small plate from a painted ground, a level, a name and a lamp, with a work bar hanging
 * below it. The constructor makes all the parts once and hides the lamp and the bar. setName and
 * setRaisable then pass through arrange, which picks the ground and computes the width from the
 * text, while setWork only fills and shows the bar. Until arrange has run, the plate wears no
 * picture.
 */
#include "look/widgets/name_plate.h"

#include "engine/action.h"
#include "look/icons.h"

namespace look {

using namespace engine;
using namespace palette;

namespace {

constexpr float height = 24, narrowTag = 28, wideTag = 36;  // the level's brass ground
constexpr float lampSize = 24;
constexpr Size workSize{136, 26};
constexpr float hammerSize = 34;  // at the end of the work's bar, half beside it

enum class Ground { Name, Level, LevelAndLamp };

// Kind and tag both go into the part's name because the painting depends on both: Level with the
// narrow tag is "name-plate/1/28". Whatever else the painting comes to depend on belongs in the
// name too.
PictureRef ground(Ground kind, float tag) {
  constexpr float width = 64;
  return picture::part(
      "name-plate/" + std::to_string(int(kind)) + "/" + std::to_string(int(tag)), {width, height},
      [=](Canvas& canvas) {
        Rect area{0, 0, width, height};
        plate(canvas, {0, 2, width, height}, 5, shadow.fade(0.45));
        plate(canvas, area, 5, vertical(0, height, {Color::hex(0x1B3A5B), Color::hex(0x0C1D33)}),
              {abyss, 2});
        plate(canvas, inner(area, 1), 4, {},
              {kind == Ground::LevelAndLamp ? green : brass4.fade(0.75), 1.3f});
        if (kind == Ground::Name) return;
        canvas.polygon(
            {{2, 5}, {5, 2}, {tag, 2}, {tag - 5, height - 2}, {5, height - 2}, {2, height - 5}},
            vertical(0, height, {brass3, brass4, brass5}));
      },
      {kind == Ground::Name ? 8 : tag + 4, 0, 8, 0});
}

PictureRef lamp() {
  return picture::part("name-plate/lamp", {lampSize, lampSize}, [](Canvas& canvas) {
    constexpr float middle = lampSize / 2;
    canvas.circle({middle, middle}, 11,
                  vertical(0, lampSize, {Color::hex(0x9BF09A), Color::hex(0x2C9C4C)}), {abyss, 2});
    canvas.polygon({{middle, 5},
                    {middle + 6, 12},
                    {middle + 2.5f, 12},
                    {middle + 2.5f, 18},
                    {middle - 2.5f, 18},
                    {middle - 2.5f, 12},
                    {middle - 6, 12}},
                   white);
  });
}

PictureRef workGround() {
  return picture::part("name-plate/work", workSize, [](Canvas& canvas) {
    auto [width, low] = workSize;
    Rect area{0, 0, width, low};
    plate(canvas, {0, 2, width, low}, {0, 0, 9, 9}, shadow.fade(0.4));
    plate(canvas, area, {0, 0, 9, 9}, Color::hex(0x0A1627, 0.94), {abyss, 2});
    // The line is left open, so the edge at y 0, which meets the name plate, has no brass rim.
    canvas.line({{1, 0},
                 {1, low - 9},
                 {9, low - 1},
                 {width - 9, low - 1},
                 {width - 1, low - 9},
                 {width - 1, 0}},
                {brass4.fade(0.85), 1.3f});
  });
}

PictureRef hammer() {
  constexpr float size = hammerSize, middle = size / 2;
  return picture::part("name-plate/hammer", {size, size}, [](Canvas& canvas) {
    canvas.circle({middle, middle + 2}, middle + 1, shadow.fade(0.5));
    canvas.circle({middle, middle}, middle, vertical(0, size, {brass1, brass4, brass5, brass7}),
                  {abyss, 2.5f});
    paintIcon(canvas, "hammer-drop", {middle, middle}, 22, {{onBrass}, 0, 0});
  });
}

}  // namespace

NamePlate::NamePlate() {
  setAnchor(0.5f, 1);
  auto work = make<Plate>(workGround());
  auto bar =
      make<Bar>(BarStyle{.kind = BarKind::Yellow, .width = workSize.width - 14, .height = 16});
  auto sign = make<Plate>(hammer());
  bar->setPosition(workSize.width / 2, workSize.height / 2 + 1);
  sign->setPosition(workSize.width + 4, workSize.height / 2 + 2);
  work->add(_bar = bar.get());
  work->add(sign);
  work->setAnchor(0.5f, 1)->setVisible(false);
  // Order -1 puts the bar behind the plate's other children.
  add(_work = work.get(), -1);

  TextStyle onTag = bodyText(15, onBrass);
  onTag.edge = TextStyle::Edge::None;
  auto level = make<Label>("", onTag);
  auto name = make<Label>("", bodyText(15));
  name->setAnchor(0, 0.5f);
  add(_level = level.get());
  add(_name = name.get());

  auto light = make<Plate>(lamp());
  light->setName("arrow")->setVisible(false);
  // The lamp swells and shrinks in a cycle of 1.4 seconds. This is started once, here, and arrange
  // only switches its visibility.
  light->run(forever(sequence({scaleTo(0.7, 1.12f), scaleTo(0.7, 1)})));
  add(_lamp = light.get());
}

bool NamePlate::hit(Point own) const {
  if (Plate::hit(own)) return true;
  // Moves the point into the bar's own space. The bar's position is the middle of its upper edge,
  // so a point exactly there becomes (68, 26). The area tested is 157 wide: the hammer's centre is
  // at 140 and its radius is 17.
  const Point inWork = own - _work->position() + Point{workSize.width / 2, workSize.height};
  return _work->visible() &&
         Rect{0, 0, workSize.width + 4 + hammerSize / 2, workSize.height}.contains(inWork);
}

void NamePlate::setName(int level, std::string name) {
  // The empty text is also the mark by which arrange knows that there is no level.
  _level->setText(level > 0 ? std::to_string(level) : "");
  _name->setText(std::move(name));
  arrange();
}

void NamePlate::setRaisable(bool raisable) {
  _raisable = raisable;
  arrange();
}

void NamePlate::arrange() {
  bool leveled = !_level->text().empty();
  // Three digits or more need the wide tag; an empty text counts as narrow but gets no tag
  // painted.
  const float tag = _level->text().size() > 2 ? wideTag : narrowTag;
  // With level 12, a name 80 wide and the lamp, left is 33 and right is 30. The plate becomes 143
  // wide and the lamp's centre is at 131.
  float left = leveled ? tag + 5 : 10, right = _raisable ? lampSize + 6 : 10;
  wear(ground(!leveled ? Ground::Name : _raisable ? Ground::LevelAndLamp : Ground::Level, tag));
  setSize({std::round(left + _name->textWidth() + right), height});
  _level->setPosition(tag / 2, height / 2);
  _name->setPosition(left, height / 2);
  // The lamp and the work bar are placed by the new width, so this has to follow setSize.
  _lamp->setPosition(size().width - lampSize / 2, height / 2);
  _lamp->setVisible(_raisable);
  // The bar's upper edge lies 1 above the plate's lower edge, so no gap shows between them.
  _work->setPosition(std::round(size().width / 2), 1);
}

void NamePlate::setWork(double done, double total, std::string timeLeft) {
  _work->setName("work")->setVisible(true);
  _bar->setProgress(done, total, Bar::Motion::Jump);
  _bar->setText(std::move(timeLeft));
}

}  // namespace look
