#include "look/scenery/units.h"

#include "look/scenery/props.h"
#include "look/scenery/vehicles.h"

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
  hull(iso, {{-54, -27, 0, 108, 54, 12}, 20, side, rgb(0x7F93A5), heading});
  iso.edge({{-40, -22, 12}, {40, -22, 12}, {40, 22, 12}, {-40, 22, 12}, {-40, -22, 12}},
           palette::brass3.fade(0.5), 1.2f, {6, 5});
}

void draw(Iso& iso, UnitKind kind, Color color, Bow heading, float z) {
  switch (kind) {
    case UnitKind::Tank:
      return tank(iso, color, heading, z);
    case UnitKind::Infantry:
      return riflemen(iso, color, heading, z);
    case UnitKind::Rockets:
      return rocketTruck(iso, color, heading, z);
    case UnitKind::Helicopter:
      return helicopter(iso, Iso::at(0, 0, z), 112, color,
                        heading == Bow::Near ? Nose::Right : Nose::Left);
    case UnitKind::Warship:
      return destroyer(iso, color, heading);
    case UnitKind::Carrier:
      return carrier(iso, color, heading);
  }
}

std::string key(UnitKind kind, Side side) {
  return std::to_string(int(kind)) + (side == Side::Own ? "/own" : "/hostile");
}

}  // namespace

Art fightUnit(UnitKind kind, Side side) {
  Color color = unitColor(kind, side);
  Bow heading = side == Side::Own ? Bow::Far : Bow::Near;
  return art(
      "unit/" + key(kind, side),
      [=](Iso& iso) {
        float z = 0;
        if (isOnLand(kind)) {
          barge(iso, color, heading);
          z = 12;
        } else if (kind == UnitKind::Helicopter) {
          iso.ellipse({4, 16}, 46, 15, rgb(0x030810, 0.35));
          z = 28;
        }
        draw(iso, kind, color, heading, z);
      },
      1.12f);
}

Art wreck() {
  return art(
      "unit/wreck",
      [](Iso& iso) {
        Color burnt = rgb(0x3A3236);
        barge(iso, burnt, Bow::Near);
        wedge(iso, {-28, -18, 12, 54, 36, 9}, 5, burnt);
        wedge(iso, {-14, -10, 21, 26, 20, 7}, 5, darker(burnt, 0.3));
        iso.edge({{4, 2, 24}, {30, 14, 16}}, darker(burnt, 0.4), 5);
        heap(iso, 12, 10, 12, rgb(0x4A4246), 3);
      },
      1.12f);
}

static engine::PictureRef cardPicture(UnitKind kind, const std::string& name, Color color,
                                      float width) {
  auto drawing = [=](Iso& iso) {
    if (isOnLand(kind))
      for (float r : {50.0f, 44.0f}) iso.ellipse({2, 5}, r, r * 0.45f, rgb(0x030810, 0.25));
    else if (kind == UnitKind::Helicopter)
      iso.ellipse({4, 34}, 50, 9, rgb(0x030810, 0.4));
    draw(iso, kind, color, Bow::Near, 0);
  };
  Iso measured;
  drawing(measured);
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
