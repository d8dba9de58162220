/*
 * Builds the chat's pictures and small nodes from shapes drawn in code. A paint lambda goes to the
 * engine together with a name and a size, and the name carries values that change the drawing,
 * such as colors or a quality. Grounds made with picture::part keep their borders and stretch in
 * the middle, so bubbles and tags can fit their text. The red packet is the one part that goes on
 * changing after it is built: an action on its label keeps asking for the hint.
 */
#include "look/chat.h"

#include "engine/box.h"
#include "engine/sprite.h"
#include "look/icons.h"
#include "look/texts.h"
#include "look/widgets/plate.h"

namespace look::chat {
namespace {

using engine::make;
using engine::painted;
using engine::Sprite;

constexpr Color crimsonLight = Color::hex(0xFF6A58), crimson = Color::hex(0xB81F2E),
                crimsonDeep = Color::hex(0x4A0A1E);

// Two colorings must not get the same name, so all three colors go into it as decimal numbers:
// 0x2A4E76 becomes "/2772598". Opacity is left out, so colors that differ in nothing else would
// share a name.
std::string nameOf(const BubbleColors& colors) {
  std::string name;
  for (const Color color : {colors.top, colors.bottom, colors.edge})
    name += "/" + std::to_string(color.r << 16 | color.g << 8 | color.b);
  return name;
}

// The body is a stretched ground and the pointer a child sprite, because the pointer must keep its
// shape while the body takes any size.
class Bubble final : public Plate {
 public:
  Bubble(const BubbleColors& colors, Pointer pointer) : _pointer(pointer) {
    const auto paintBody = [colors](Canvas& canvas) {
      plate(canvas, {0, 0, 64, 44}, 9, vertical(0, 44, {colors.top, colors.bottom}),
            {palette::abyss, 2.5f});
      plate(canvas, {1.5f, 1.5f, 61, 41}, 8, {}, {colors.edge, 1.3f});
    };
    // The borders of 12 hold the whole corner cut of 9, so stretching the middle does not distort
    // the corners.
    wear(picture::part("chat/bubble" + nameOf(colors), {64, 44}, paintBody, {12, 12, 12, 12}));
    if (pointer == Pointer::None) return;
    const auto paintTip = [colors](Canvas& canvas) {
      canvas.polygon({{14, 2}, {1, 2}, {11, 15}, {14, 15}}, mix(colors.top, colors.bottom, 0.35));
      // The outline leaves out the side that touches the body, so no line shows between the two.
      canvas.line({{12, 2}, {1, 2}, {12, 16}}, {colors.edge, 1.3f});
    };
    auto tip = make<Sprite>(painted("chat/pointer" + nameOf(colors), {14, 18}, paintTip));
    // The tip is drawn pointing left; the right one is its mirror image and needs no second
    // picture.
    if (pointer == Pointer::Right) tip->setScale(-1, 1);
    add(tip);
  }

  // Runs on the size the bubble has been given. Each child is placed as if it were the pointer, so
  // text belongs over the bubble in a stack and not inside it. The tip is 14 wide and its middle
  // lies 4 outside, so it overlaps the body by 3. Its height is counted from size().height, which
  // keeps it at the same distance from that edge when the bubble grows.
  void layout() override {
    const float x = _pointer == Pointer::Left ? -4 : size().width + 4;
    for (const auto& tip : children()) tip->setPosition(x, size().height - 19);
  }

 private:
  const Pointer _pointer;
};

enum class Eyes { Open, Shut, Wink, Angry, Shades, Wide };
// One row of the table below. emoji() finds it by name, and paintFace() draws it from these values
// alone.
struct Mood {
  std::string_view name;
  Eyes eyes;
  float smile;  // below 0 the mouth turns down
  bool isOpen = false, hasTear = false;
  std::uint32_t skin = 0xFFC93F;
};
constexpr Mood moods[] = {
    {"smile", Eyes::Open, 1},
    {"grin", Eyes::Open, 1.3f, true},
    {"laugh", Eyes::Shut, 1.3f, true},
    {"joy", Eyes::Shut, 1.3f, true, true},
    {"wink", Eyes::Wink, 1},
    {"cool", Eyes::Shades, 0.7f},
    {"shy", Eyes::Shut, 0.6f, false, false, 0xFFA98A},
    {"neutral", Eyes::Open, 0},
    {"wow", Eyes::Wide, -1.1f, true},
    {"sad", Eyes::Open, -0.8f},
    {"cry", Eyes::Shut, -0.8f, false, true},
    {"angry", Eyes::Angry, -0.7f, false, false, 0xF0624A},
    {"sick", Eyes::Shut, -0.4f, false, false, 0x9BD65B},
    {"cold", Eyes::Wide, 0, false, false, 0x7FC7FF},
};

// On a sheet from -10 to 10.
void paintFace(Canvas& canvas, const Mood& mood) {
  const Color skin = Color::hex(mood.skin), ink = palette::onBrass;
  const Stroke pen{ink, 1.3f, true};
  canvas.circle({0, 0}, 9.2f, vertical(-9, 9, {lighter(skin, 0.55), skin, darker(skin, 0.2)}),
                {palette::abyss, 1.1f});
  // Both halves of the face come from one pass each: side is -1 on the left and 1 on the right,
  // and mirrors each x.
  for (const float side : {-1.f, 1.f}) {
    const float x = side * 3.3f;
    if (mood.eyes == Eyes::Shades) {
      canvas.roundRect({x - 3, -4.2f, 6, 4.2f}, 1.4f, palette::abyss);
      // From the middle outward, so that the two passes together make the bridge and both arms of
      // the glasses.
      canvas.line({{0, -3.4f}, {side * 8, -3.4f}}, {palette::abyss, 1});
    } else if (mood.eyes == Eyes::Shut || (mood.eyes == Eyes::Wink && side > 0)) {
      // A wink shuts the right eye only; the left one falls through to the open eye below.
      canvas.line({{x - 1.7f, -1.6f}, {x, -3}, {x + 1.7f, -1.6f}}, pen);
    } else {
      if (mood.eyes == Eyes::Wide) canvas.circle({x, -2.4f}, 2.4f, palette::white);
      canvas.ellipse({x, -2.2f}, 1.1f, 1.7f, ink);
    }
    // The brow comes on top of an ordinary open eye. It is lower at its inner end, which gives the
    // frown.
    if (mood.eyes == Eyes::Angry) canvas.line({{side * 1.2f, -3.4f}, {side * 5.4f, -5.4f}}, pen);
    if (mood.hasTear) canvas.ellipse({side * 6.6f, 1.6f}, 1.3f, 2.3f, palette::cyan);
  }
  // The ends of the mouth move against its curve, so that it stays about the same place on the
  // face. With a smile of 1 the ends lie at 2.3 and the curve reaches down to 5.45; with -0.8 they
  // lie at 5 and it reaches up to 2.48; with 0 it is a straight line at 3.8.
  const float mouth = 3.8f - mood.smile * 1.5f;
  canvas.moveTo({-4.4f, mouth});
  canvas.quadTo({0, mouth + 6.3f * mood.smile}, {4.4f, mouth});
  // An open mouth needs the closing line as its lip and gets a dark filling; a shut one is a bare
  // stroke.
  if (mood.isOpen) canvas.close();
  canvas.finish(mood.isOpen ? Paint(crimsonDeep) : Paint(), pen);
}

// Everything but the line widths follows from the radius, so the packet's small seal and the large
// one of seal() look alike.
void paintSeal(Canvas& canvas, Point centre, float radius) {
  canvas.circle(centre, radius, vertical(centre.y - radius, centre.y + radius, brassShades),
                {palette::abyss, 2.5f});
  canvas.circle(centre, radius * 0.76f, {}, {palette::brass7.fade(0.7), 1.5f});
  paintIcon(canvas, "round-star", centre, radius, {{crimson}, 0, 0});
}

}  // namespace

NodeRef bubble(const BubbleColors& colors, Pointer pointer) {
  return make<Bubble>(colors, pointer);
}

PictureRef emoji(const std::string& name, int quality, float side) {
  // Points into the constant table, so the lambda below can keep the pointer by value.
  const auto* mood = std::ranges::find(moods, name, &Mood::name);
  // Names outside the table are taken for icons. The quality matters only here, which is why the
  // name of a face does not carry it.
  if (mood == std::end(moods))
    return icon(name, side, {shades(qualityColors(quality).mid), 1.2f, 0});
  return painted("chat/face/" + name, {side, side}, [=](Canvas& canvas) {
    canvas.translate(side / 2, side / 2);
    // Brings the sheet of 20 units to the wanted side, so a side of 40 draws at double size. It
    // has to follow the move to the middle, or that move would be scaled too.
    canvas.scale(side / 20, side / 20);
    paintFace(canvas, *mood);
  });
}

PictureRef sign(const std::string& icon, int quality, float side) {
  // Inside this function "icon" is the parameter and hides the function of that name.
  const auto name = "chat/sign/" + icon + "/" + std::to_string(quality);
  return painted(name, {side, side}, [=](Canvas& canvas) {
    const auto colors = qualityColors(quality);
    const Point centre{side / 2, side / 2};
    const Rect area = inner({0, 0, side, side}, 1.5f);
    plate(canvas, area, 10, radial(centre, side * 0.7f, {{0, colors.mid}, {1, colors.dark}}),
          {palette::abyss, 2.5f});
    plate(canvas, inner(area, 2), 9, {}, {palette::brass4, 2.5f});
    paintIcon(canvas, icon, centre, side * 0.62f, {brassShades, 1.5f, 2});
  });
}

// The hint is called once at the start, for the first text, and then every half second.
NodeRef redPacket(const std::string& title, const std::function<std::string()>& hint) {
  constexpr Size size{300, 100};
  auto card = make<Sprite>(painted("chat/packet", size, [=](Canvas& canvas) {
    const Rect area = inner({0, 0, size.width, size.height}, 1.5f);
    plate(canvas, area, 12, linear({0, 0}, {size.width, 0}, {{0, crimson}, {1, crimsonDeep}}));
    canvas.save();
    canvas.clip(cutCorners(area, 12));
    glow(canvas, {66, 50}, 130, crimsonLight, 0.7);
    // Three sides of the flap run 4 beyond the card, where the clip hides their outline; only the
    // slanted sides toward the seal keep theirs.
    canvas.polygon({{-4, -4}, {34, -4}, {76, 50}, {34, 104}, {-4, 104}},
                   vertical(0, 100, {crimsonLight, crimson}), {palette::brass3, 2.5f});
    canvas.restore();
    // The edges come after the clip is lifted, since it would cut off the outer half of their
    // lines.
    plate(canvas, area, 12, {}, {palette::abyss, 3});
    plate(canvas, inner(area, 2), 11, {}, {palette::brass4, 2});
    paintSeal(canvas, {66, 50}, 29);
  }));
  const auto write = [&](const std::string& text, const TextStyle& style, float y) {
    // Text starts at 108, clear of the seal that ends at 95, and may take 176, which leaves 16
    // free at the right.
    auto label = make<Label>(text, fitted(text, style, 176));
    label->setAnchor(0, 0.5f)->setPosition(108, y);
    card->add(label);
    return label;
  };
  write(title, headlineText(26), 64);
  const auto shown = write(hint(), outlinedText(17, palette::brass1), 32);
  // The action copies the hint, because the caller's function may be gone when it runs. The label
  // is the node that runs the action, so a plain reference to it is enough. The text is set only
  // when it differs, to spare needless work.
  shown->run(
      engine::forever(engine::sequence({engine::wait(0.5), engine::call([hint, &label = *shown] {
                                          if (const auto now = hint(); now != label.text())
                                            label.setText(now);
                                        })})));
  return card;
}

// flapHeight is how far down the flap's point reaches; its sides end 56 higher. With 200 the sides
// end at 144. The name carries it because the size does not tell it.
PictureRef envelope(Size size, float flapHeight) {
  const auto name = "chat/envelope/" + std::to_string(int(flapHeight));
  return painted(name, size, [=](Canvas& canvas) {
    const Rect area = inner({0, 0, size.width, size.height}, 1.5f);
    plate(canvas, area, 18, vertical(0, size.height, {crimson, crimsonDeep}));
    canvas.save();
    canvas.clip(cutCorners(area, 18));
    glow(canvas, {size.width / 2, flapHeight}, size.width * 0.6f, crimsonLight, 0.35);
    canvas.polygon({{-4, -4},
                    {size.width + 4, -4},
                    {size.width + 4, flapHeight - 56},
                    {size.width / 2, flapHeight},
                    {-4, flapHeight - 56}},
                   vertical(0, flapHeight, {crimsonLight, crimson}), {palette::brass3, 3});
    canvas.restore();
    plate(canvas, area, 18, {}, {palette::abyss, 3});
    plate(canvas, inner(area, 2.5f), 17, {}, {palette::brass4, 2.5f});
  });
}

PictureRef seal(float diameter) {
  const Size size{diameter, diameter};
  return painted("chat/seal", size, [=](Canvas& canvas) {
    // The radius stays 2 short of the picture's edge, as half of the 2.5 wide outline lies outside
    // the circle.
    paintSeal(canvas, {diameter / 2, diameter / 2}, diameter / 2 - 2);
  });
}

NodeRef tag(const std::string& text) {
  const auto paint = [](Canvas& canvas) {
    canvas.polygon({{5, 0}, {40, 0}, {35, 20}, {0, 20}}, vertical(0, 20, brassShades),
                   {palette::abyss, 1.5f});
  };
  // The slant takes 5 at each end and fits within the fixed 8, so a long text widens the tag
  // without flattening its slant.
  auto ground = make<Plate>(picture::part("chat/tag", {40, 20}, paint, {8, 0, 8, 0}));
  return engine::stack({.padding = {9, 0}, .height = 20},
                       {engine::grow(ground), make<Label>(text, brassText(type::smallest))});
}

PictureRef chosenChannel() {
  const auto paint = [](Canvas& canvas) {
    plate(canvas, {0, 0, 60, 88}, {0, 0, 12, 12},
          vertical(0, 88, {Color::hex(0xFFE6A0), Color::hex(0xE3AE48), Color::hex(0xA06E22)}),
          {palette::abyss, 3});
    plate(canvas, {2, 2, 56, 84}, {0, 0, 11, 11}, {}, {palette::brass1.fade(0.8), 1.5f});
  };
  // The corners of 12 fit within the fixed 16 at each side; the height is not stretched.
  return picture::part("chat/channel", {60, 88}, paint, {16, 0, 16, 0});
}

}  // namespace look::chat
