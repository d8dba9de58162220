/*
 * Builds the pictures of fighting units for battles, cards and lists. Kind, grade and side become
 * a color and a name; the drawing then puts down a shadow or barge where one is due and the unit
 * from drawUnit over it. Battle pictures choose the heading by side and the height by what carries
 * the unit, while figures and cards go through drawAlone. Those two run the same drawing twice,
 * first on an Iso without a canvas to learn its size.
 */
#include "look/scenery/units.h"

#include "look/scenery/props.h"
#include "look/scenery/unit_models.h"

namespace look {

namespace {

Color unitColor(UnitKind kind, Side side) {
  bool own = side == Side::Own;
  switch (kind) {
    case UnitKind::Tank:
      return own ? rgb(0x86A05A) : rgb(0x9C5C56);
    case UnitKind::Infantry:
      return own ? rgb(0x7C9A62) : rgb(0xA8645A);
    case UnitKind::Rockets:
      return own ? rgb(0x8C9A5E) : rgb(0xA87A4E);
    case UnitKind::Helicopter:
      return own ? rgb(0x6FB2D2) : rgb(0xB4664E);
    case UnitKind::Warship:
      return own ? rgb(0x6C86A0) : rgb(0x8A5A58);
    case UnitKind::Carrier:
      break;
  }
  return own ? rgb(0x5F7488) : rgb(0x7A5254);
}

bool isOnLand(UnitKind kind) {
  return kind == UnitKind::Tank || kind == UnitKind::Infantry || kind == UnitKind::Rockets;
}

void barge(Iso& iso, Color color, Bow heading) {
  Color side = darker(color, 0.15);
  // The top at 12 is the height that fightUnit and wreck give to what stands on the barge; change
  // them together.
  hull(iso, {{-54, -27, 0, 108, 54, 12}, 20, side, rgb(0x7F93A5), heading});
  iso.edge({{-40, -22, 12}, {40, -22, 12}, {40, 22, 12}, {-40, 22, 12}, {-40, -22, 12}},
           palette::brass3.fade(0.5), 1.2f, {6, 5});
}

// Better models wear sand, steel, slate, teal and ivory; hostile ones stay red.
Color modelColor(UnitModel model, Side side) {
  // One coat for each grade from 2 to bestGrade, so a higher bestGrade needs more entries. Grade 2
  // takes coats[0], grade 6 takes coats[4], and anything above is held at 6 to stay inside the
  // array.
  constexpr Color coats[] = {rgb(0xC2AE72), rgb(0x8CA3B8), rgb(0x66709A), rgb(0x4F8C86),
                             rgb(0xDDD6C2)};
  const Color plain = unitColor(model.kind, side);
  if (model.grade < 2) return plain;
  return mix(plain, coats[std::min(model.grade, bestGrade) - 2], side == Side::Own ? 0.75 : 0.2);
}

std::string key(UnitModel model, Side side) {
  return std::to_string(int(model.kind)) + "." + std::to_string(model.grade) +
         (side == Side::Own ? "/own" : "/hostile");
}

void groundShadow(Iso& iso) {
  for (float r : {50.0f, 44.0f}) iso.ellipse({2, 5}, r, r * 0.45f, rgb(0x030810, 0.25));
}

// The helicopter isn't lifted here, so its shadow lies 34 below the origin; fightUnit lifts it by
// 28 and puts the shadow at 16.
void drawAlone(Iso& iso, UnitModel model, Color color) {
  if (isOnLand(model.kind))
    groundShadow(iso);
  else if (model.kind == UnitKind::Helicopter)
    iso.ellipse({4, 34}, 50, 9, rgb(0x030810, 0.4));
  drawUnit(iso, model, color, Bow::Near, 0);
}

}  // namespace

Art fightUnit(UnitModel model, Side side, Afloat afloat) {
  const Color color = modelColor(model, side);
  const Bow heading = side == Side::Own ? Bow::Far : Bow::Near;
  // Ships and helicopters ignore `afloat`: they get the same name and drawing for both values.
  const bool onBarge = isOnLand(model.kind) && afloat == Afloat::Yes;
  return art((onBarge ? "unit/afloat/" : "unit/") + key(model, side),
             [=](Iso& iso) {
               float z = 0;
               if (onBarge) {
                 barge(iso, color, heading);
                 z = 12;
               } else if (isOnLand(model.kind)) {
                 groundShadow(iso);
               } else if (model.kind == UnitKind::Helicopter) {
                 iso.ellipse({4, 16}, 46, 15, rgb(0x030810, 0.35));
                 z = 28;
               }
               drawUnit(iso, model, color, heading, z);
             },
             isOnLand(model.kind) && !onBarge ? 1.3f : 1.12f);
}

Art wreck(Afloat afloat) {
  return art(
      afloat == Afloat::Yes ? "unit/afloat/wreck" : "unit/wreck",
      [afloat](Iso& iso) {
        const Color burnt = rgb(0x3A3236);
        const float z = afloat == Afloat::Yes ? 12 : 0;
        if (afloat == Afloat::Yes)
          barge(iso, burnt, Bow::Near);
        else
          for (float r : {58.0f, 48.0f, 38.0f})
            iso.ellipse({0, 3}, r, r * 0.48f, rgb(0x14100E, 0.3));
        wedge(iso, {-28, -18, z, 54, 36, 9}, 5, burnt);
        wedge(iso, {-14, -10, z + 9, 26, 20, 7}, 5, darker(burnt, 0.3));
        iso.edge({{4, 2, z + 12}, {30, 14, z + 4}}, darker(burnt, 0.4), 5);
        heap(iso, 12, 10, 12, rgb(0x4A4246), 3);
      },
      1.12f);
}

engine::PictureRef unitFigure(UnitModel model, Side side, float square) {
  const auto drawing = [=](Iso& iso) { drawAlone(iso, model, modelColor(model, side)); };
  return engine::painted("unit-figure/" + key(model, side), {square, square}, [=](Canvas& canvas) {
    Iso measured;
    drawing(measured);
    const Rect area = measured.area();
    // The longer side fills the square: an area of 100 by 50 in a square of 60 gives the scale 0.6
    // and a drawing of 60 by 30.
    const float scale = square / std::max(area.width, area.height);
    // Points pass through these steps from the last to the first: the area's middle moves to 0, is
    // scaled, and lands in the middle of the square.
    canvas.translate(square / 2, square / 2);
    canvas.scale(scale, scale);
    canvas.translate(-area.x - area.width / 2, -area.y - area.height / 2);
    Iso iso(&canvas);
    drawing(iso);
  });
}

// The color isn't part of the picture's name itself; callers put what it comes from, the side or
// the quality, into `name`. A bare kind turns into a model of grade 1.
static engine::PictureRef cardPicture(UnitKind kind, const std::string& name, Color color,
                                      float width) {
  const auto drawing = [=](Iso& iso) { drawAlone(iso, kind, color); };
  Iso measured;
  drawing(measured);
  // The 4 leaves a small gap: a drawing 96 wide on a card of 50 gets the scale 0.5 and takes up
  // 48.
  float scale = width / (measured.area().width + 4);
  return art("unit-card/" + name + "/" + std::to_string(int(width)), drawing, scale).picture;
}

engine::PictureRef unitPicture(UnitKind kind, Side side, float width) {
  return cardPicture(kind, key(kind, side), unitColor(kind, side), width);
}

engine::PictureRef shipPicture(UnitKind kind, int quality, float width) {
  const Color color = mix(unitColor(kind, Side::Own), qualityColors(quality).mid, 0.4);
  return cardPicture(kind, std::to_string(int(kind)) + "/quality" + std::to_string(quality), color,
                     width);
}

}  // namespace look
