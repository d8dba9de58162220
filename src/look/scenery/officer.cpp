/*
 * Paints officers whose looks follow from a number alone. person() turns the number into a Person,
 * and paintBust() draws that person at a chosen place and size with the painters of uniform, head
 * and headgear. The bust, the medal and the portrait differ only in what they put around that bust
 * and how they cut it off. Nothing is stored or drawn by chance here, so a change to a list or a
 * remainder in person() gives existing numbers new faces.
 */
#include "look/scenery/officer.h"

#include <array>
#include <cmath>

#include "look/scenery/iso.h"
#include "look/scenery/person.h"

namespace look {

namespace {

using palette::abyss;

Person person(int number) {
  constexpr std::array<Skin, 5> skins{{{rgb(0xFFE3C2), rgb(0xE9B98E), rgb(0xB97F57)},
                                       {rgb(0xF2CBA0), rgb(0xD39A6A), rgb(0x9C6640)},
                                       {rgb(0xC98F62), rgb(0xA06A42), rgb(0x6B4228)},
                                       {rgb(0xFFEBD6), rgb(0xF2C8A6), rgb(0xC48F6C)},
                                       {rgb(0x9A6A48), rgb(0x744A2F), rgb(0x4A2D1C)}}};
  constexpr std::array hairs{rgb(0x2E1D14), rgb(0x6B3F22), rgb(0xC98B3A), rgb(0x1A1C22),
                             rgb(0xA8ADB3), rgb(0x9C4A26), rgb(0x4A2A1C)};
  constexpr std::array uniforms{rgb(0x24466E), rgb(0x3F5A3A), rgb(0x5B4A34), rgb(0x2B2F45),
                                rgb(0x5B2A2E), rgb(0x3E5F78), rgb(0x4B3A5E), rgb(0x6B7480)};
  // A negative number gives the same person as its positive one: -3 looks like 3.
  if (number < 0) number = -number;
  if (number == 0)
    return {false,         skins[0],         hairs[0],         uniforms[0],
            rgb(0xF4F8FB), Headgear::Peaked, Beard::Moustache, Eyes::DarkGlasses};
  Person p;
  p.woman = number % 5 == 2 || number % 5 == 4;
  // The factors 3 and 5 share no divisor with the list sizes 5 and 7, so neighbors differ in skin
  // and hair and every entry gets used. Skins run 0, 3, 1, 4, 2. Skin, hair and uniform together
  // repeat after 5 * 7 * 8 = 280 numbers. Adding an entry to a list can break this.
  p.skin = skins[number * 3 % skins.size()];
  p.hair = hairs[number * 5 % hairs.size()];
  p.uniform = uniforms[number % uniforms.size()];
  constexpr std::array gears{Headgear::Peaked, Headgear::Peaked, Headgear::Beret, Headgear::None,
                             Headgear::Peaked, Headgear::Pilot,  Headgear::Beret};
  p.headgear = gears[number % gears.size()];
  // Every third number wears a cap in a lighter shade of the uniform, and this comes before the
  // rule for berets: 16 has a beret in the color of the uniform, 9 a red one.
  p.cap = number % 3 == 1                 ? lighter(p.uniform, 0.25)
          : p.headgear == Headgear::Beret ? rgb(0x8E2F33)
                                          : rgb(0xF4F8FB);
  constexpr std::array beards{Beard::None, Beard::Full, Beard::Moustache, Beard::Stubble,
                              Beard::None};
  // The division drops the remainder, so 2 and 3 both pick the full beard. Number 2 is a woman and
  // gets none, 3 wears it.
  p.beard = p.woman ? Beard::None : beards[number / 2 % beards.size()];
  // The patch is tested first: 15 meets both conditions and gets the patch. Women can have a patch
  // but never dark glasses.
  p.eyes = number % 9 == 6               ? Eyes::Patch
           : number % 7 == 1 && !p.woman ? Eyes::DarkGlasses
                                         : Eyes::Open;
  return p;
}

void paintBust(Canvas& canvas, Point capTop, float head, const Person& who) {
  canvas.save();
  // From here on the painters work in units of the head: x = 0 is the middle of the face, y = 0
  // the top of the cap, and y grows downward. The restore at the end gives callers their own
  // coordinates back.
  canvas.translate(capTop.x, capTop.y);
  canvas.scale(head, head);
  // From back to front: the head covers the collar, and the headgear covers the top of the head.
  paintUniform(canvas, who);
  paintHead(canvas, who);
  paintHeadgear(canvas, who);
  canvas.restore();
}

}  // namespace

static engine::PictureRef bustOf(const std::string& name, const Person& who, float width) {
  Size size{width, width * 0.98f};
  // The capture copies the person, so the painter does not depend on the caller's object.
  return engine::painted("officer/" + name, size, [=](Canvas& canvas) {
    // The shoulders are 2.06 units wide, so 2.15 leaves a narrow margin at both sides. The uniform
    // reaches down to 2.2 units and the picture only to about 2.08, so the lower edge of the cloth
    // never shows.
    float head = width / 2.15f;
    paintBust(canvas, {width / 2, head * 0.03f}, head, who);
  });
}

engine::PictureRef officerBust(int number, float width) {
  return bustOf(std::to_string(number), person(number), width);
}

engine::PictureRef officerBust(int number, float width, Color uniform, Color cap) {
  Person who = person(number);
  who.uniform = uniform;
  who.cap = cap;
  std::string name = std::to_string(number);
  // Both colors go into the name, so that the same officer in other colors does not share a name
  // with the plain bust.
  for (const Color color : {uniform, cap})
    for (const auto channel : {color.r, color.g, color.b}) name += "-" + std::to_string(channel);
  return bustOf(name, who, width);
}

engine::PictureRef officerMedal(int number, float side) {
  const std::string name = "medal/" + std::to_string(number);
  return engine::painted(name, {side, side}, [=](Canvas& canvas) {
    const Person who = person(number);
    const Point middle{side / 2, side * 0.6f};
    const float radius = side * 0.36f, edge = std::max(1.5f, side * 0.022f);
    // The lower end is drawn in toward the middle, since x * 0.6 + 0.2 leaves 0.5 in place: the
    // ribbon runs from 0.2 to 0.8 at the top and from 0.32 to 0.68 at the bottom. The stripes use
    // the same rule and so follow the slant.
    const auto band = [&](float left, float right, const Paint& cloth, const Stroke& seam = {}) {
      canvas.polygon({{side * left, side * 0.03f},
                      {side * right, side * 0.03f},
                      {side * (right * 0.6f + 0.2f), side * 0.36f},
                      {side * (left * 0.6f + 0.2f), side * 0.36f}},
                     cloth, seam);
    };
    band(0.2f, 0.8f, vertical(0, side * 0.36f, {lighter(who.uniform, 0.35), who.uniform}),
         {abyss, edge});
    for (const float left : {0.28f, 0.64f}) band(left, left + 0.08f, palette::brass3);
    // The disc begins at 0.6 - 0.36 = 0.24 of the side and the ribbon ends at 0.36, so the disc
    // has to come later to hide the ribbon's end.
    canvas.circle(middle, radius,
                  vertical(middle.y - radius, middle.y + radius,
                           {palette::brass1, palette::brass4, palette::brass7}),
                  {abyss, edge});
    // A circle as 48 points, because the same outline is both filled and used to clip the bust. At
    // 0.84 of the radius it leaves a brass rim around it.
    std::array<Point, 48> disc;
    for (std::size_t i = 0; i < disc.size(); ++i) {
      const float angle = float(i) * 6.2831853f / float(disc.size());
      disc[i] = middle + Point{std::cos(angle), std::sin(angle)} * (radius * 0.84f);
    }
    canvas.polygon(
        disc, vertical(middle.y - radius, middle.y + radius, {palette::steel5, palette::navy8}));
    canvas.save();
    canvas.clip(disc);
    // The shoulders and the chest are larger than the disc at this size; the clip cuts them to its
    // outline.
    paintBust(canvas, {middle.x, middle.y - radius * 0.74f}, radius * 1.35f, who);
    canvas.restore();
  });
}

engine::PictureRef officerPortrait(int number, int quality, Size size) {
  const auto name = "portrait/" + std::to_string(number) + "/" + std::to_string(quality);
  return engine::painted(name, size, [=](Canvas& canvas) {
    QualityColors colors = qualityColors(quality);
    Rect all{1.5f, 1.5f, size.width - 3, size.height - 3};
    float cut = std::min(all.width, all.height) * 0.13f, frame = std::max(3.0f, all.width * 0.04f);
    Rect area = inner(all, frame);
    float bottom = area.y + area.height;
    Point middle{size.width / 2, size.height * 0.42f};
    plate(canvas, all, cut, vertical(all.y, bottom, {colors.light, colors.mid, colors.dark}),
          {abyss, 2.5f});
    canvas.save();
    // Rays, glow, bust and the dark band all reach beyond the inner area, and this keeps them off
    // the frame. The shoulders alone are 2.06 * 0.54, or about 1.11 times the width of the
    // picture.
    canvas.clip(cutCorners(area, cut - 1));
    canvas.rect(area, vertical(area.y, bottom,
                               {mix(colors.dark, colors.deep, 0.4), colors.deep, palette::ink}));
    for (int i = 0; i < 9; ++i) {
      // Nine rays, 0.698 or a ninth of a turn apart and each 0.28 wide, so the gaps are somewhat
      // wider than the rays.
      float turn = i * 0.698f, far = size.width * 1.4f;
      canvas.polygon({middle, middle + Point{std::cos(turn), std::sin(turn)} * far,
                      middle + Point{std::cos(turn + 0.28f), std::sin(turn + 0.28f)} * far},
                     colors.mid.fade(0.12));
    }
    glow(canvas, middle, size.width * 0.62f, colors.mid, 0.55);
    paintBust(canvas, {size.width / 2, size.height * 0.12f}, size.width * 0.54f, person(number));
    // Dark enough for a name over the medals.
    canvas.rect(
        {area.x, size.height * 0.66f, area.width, bottom - size.height * 0.66f},
        vertical(size.height * 0.66f, bottom, {abyss.fade(0), abyss.fade(0.75), abyss.fade(0.9)}));
    canvas.restore();
    // Drawn after the restore, so the clip does not cut into this thin line along the inner edge
    // of the frame.
    plate(canvas, inner(area, 0.5f), cut - 1.5f, {}, {palette::shadow.fade(0.6), 1});
  });
}

}  // namespace look
