/*
 * Builds the base's square as one shared setting with an exchangeable piece in its middle. The
 * setting is a template over a drawing function, so each variant becomes a plain function that
 * fits the table of building kinds. Paving, ring and trees are drawn before the middle and the
 * lamps after it, which lets the piece cover what is behind it and be covered by what is in front.
 */
#include "look/scenery/buildings.h"
#include "look/scenery/props.h"

// The square of the base, bare and with each of its decorations.
namespace look {
namespace {

constexpr Color marble = rgb(0xDDE3E6), sandstone = rgb(0xD8C49A), water = rgb(0x5CC4E8);

// What stands in the middle comes between the far trees and the near lamps.
template <void (*middle)(Iso&)>
void square(Iso& iso, Grandeur) {
  iso.face({{-46, -46, 5}, {46, -46, 5}, {46, 46, 5}, {-46, 46, 5}}, rgb(0xC9BB9B), rgb(0xB0A182));
  groundRing(iso, {0, 0, 5}, 36, rgb(0xF2E3BE), 2.5f);
  // The near corner gets no tree, as one there would stand in front of the middle.
  for (auto [x, y] : {std::pair{-38.f, -38.f}, {38.f, -38.f}, {-38.f, 38.f}}) {
    iso.box({x - 7, y - 7, 5, 14, 14, 2}, rgb(0x6F9468));
    tree(iso, Iso::at(x, y, 7), 0.9f, 1);
  }
  middle(iso);
  streetLamp(iso, 42, 14);
  streetLamp(iso, 14, 42);
}

void flag(Iso& iso) {
  groundStar(iso, {0, 0, 5}, 26, palette::brass4);
  iso.cylinder({0, 0, 5}, 6, 4, marble);
  flagPole(iso, {0, 0, 9}, 46, tone::blueCloth);
}

void fountain(Iso& iso) {
  // The water is drawn at the rim's height, so a basin must be finished before what rises from it.
  const auto basin = [&](float z, float radius, float height) {
    iso.cylinder({0, 0, z}, radius, height, marble);
    iso.ellipse(Iso::at(0, 0, z + height), radius * 1.1f, radius * 0.55f, water);
  };
  basin(5, 26, 6);
  iso.cylinder({0, 0, 11}, 4, 14, marble);
  basin(25, 13, 3);
  // Each jet starts at a projected place and goes on in points of the picture, where up is
  // negative. The sign of way mirrors it to the left or right, and half values give the inner
  // jets.
  for (float way : {-1.f, -0.5f, 0.5f, 1.f})
    iso.line({Iso::at(0, 0, 28), {4 * way, -46}, {10 * way, -47}, {17 * way, -36}, {22 * way, -12}},
             {rgb(0xDDF6FF, 0.8), 1.6f});
  iso.glow(Iso::at(0, 0, 40), 16, water, 0.5);
}

void obelisk(Iso& iso) {
  iso.shadow({-8, -8, 5, 16, 16, 60});
  iso.box({-20, -20, 5, 40, 40, 4}, marble);
  iso.box({-13, -13, 9, 26, 26, 9}, marble);
  // The shaft tapers from 8 to 5 on each side; the two faces turned away are left out.
  iso.face({{-8, 8, 18}, {8, 8, 18}, {5, 5, 72}, {-5, 5, 72}}, sandstone);
  iso.face({{8, 8, 18}, {8, -8, 18}, {5, -5, 72}, {5, 5, 72}}, darker(sandstone, 0.35));
  iso.face({{-5, 5, 72}, {5, 5, 72}, {0, 0, 84}}, palette::brass3);
  iso.face({{5, 5, 72}, {5, -5, 72}, {0, 0, 84}}, palette::brass5);
}

void arch(Iso& iso) {
  iso.shadow({-28, -10, 5, 56, 20, 50});
  // The legs span -28 to -13 and 13 to 28, leaving a passage 26 wide. Their top at 39 is where the
  // lintel begins.
  for (float x : {-28.f, 13.f}) iso.box({x, -10, 5, 15, 20, 34}, sandstone);
  iso.box({-28, -10, 39, 56, 20, 15}, sandstone);
  iso.box({-31, -13, 54, 62, 26, 4}, marble);
  iso.polygon(star(Iso::at(0, 10, 46), 7), palette::brass3, {palette::brass7, 1});
  for (float x : {-22.f, 22.f}) flagPole(iso, {x, 0, 58}, 18, tone::redCloth);
}

constexpr BuildingKind kinds[] = {{"square", square<flag>},
                                  {"square-fountain", square<fountain>},
                                  {"square-obelisk", square<obelisk>},
                                  {"square-arch", square<arch>}};

}  // namespace

std::span<const BuildingKind> squares() { return kinds; }

}  // namespace look
