/*
 * Holds the look as compile-time values: plain constants for colors, type sizes and measures, and
 * functions that pick a set of colors for a quality, a button kind or a bar kind. Nothing here has
 * state, so calls can come in any order. The picking functions also answer for values out of
 * range: the quality is clamped, and the kinds end in a last set. lighter() and darker() derive
 * further tones, so that these follow when a base color changes.
 */
#pragma once
#include <algorithm>
#include <array>

#include "engine/geometry.h"

// Every color, type size and measure of the game's look.
namespace look {

using engine::Color;

constexpr Color lighter(Color color, double by) { return mix(color, Color::hex(0xFFFFFF), by); }
// The color mixed in equals palette::abyss, which is declared only further down; change both
// together.
constexpr Color darker(Color color, double by) { return mix(color, Color::hex(0x050B14), by); }

namespace palette {
inline constexpr Color abyss = Color::hex(0x050B14);  // outlines
inline constexpr Color shadow = Color::hex(0x030810);
inline constexpr Color ink = Color::hex(0x0A1524);
inline constexpr Color navy9 = Color::hex(0x0E1C2F);
inline constexpr Color navy8 = Color::hex(0x13273F);
inline constexpr Color navy7 = Color::hex(0x1A3553);
inline constexpr Color navy6 = Color::hex(0x23476D);
inline constexpr Color steel5 = Color::hex(0x3A6491);
inline constexpr Color steel4 = Color::hex(0x5F8DB8);
inline constexpr Color steel3 = Color::hex(0xA9C8E2);  // second text
inline constexpr Color ice = Color::hex(0xE4F0FA);     // text
inline constexpr Color shine = Color::hex(0xCFE6F8);   // hairlines under upper edges
inline constexpr Color white = Color::hex(0xFFFFFF);

inline constexpr Color brass1 = Color::hex(0xFFF4CF);
inline constexpr Color brass3 = Color::hex(0xF7DC92);
inline constexpr Color brass4 = Color::hex(0xDFAF4E);
inline constexpr Color brass5 = Color::hex(0xB9862F);
inline constexpr Color brass7 = Color::hex(0x7C5619);
inline constexpr Color onBrass = Color::hex(0x3B2205);  // text on brass

// Button mixes it before writing a short price: darker by 0.3 on yellow, lighter by 0.35 on the
// other kinds.
inline constexpr Color red = Color::hex(0xF0524A);    // short, enemy, danger
inline constexpr Color green = Color::hex(0x5BD67A);  // enough, better, free
inline constexpr Color amber = Color::hex(0xFFB534);  // time running out
inline constexpr Color cyan = Color::hex(0x4FD6EE);   // links, gems

inline constexpr Color gold = Color::hex(0xFFD35A);
inline constexpr Color gem = Color::hex(0x7FE7FF);
inline constexpr Color iron = Color::hex(0xC3D2DF);
inline constexpr Color oil = Color::hex(0xF08A4B);
inline constexpr Color copper = Color::hex(0xF0A277);
inline constexpr Color silicon = Color::hex(0x9BE58B);

inline constexpr Color dimmer = Color::hex(0x040911, 0.74);  // behind windows
// titleText() copies them in this order. The length of the array follows from the list, so a shade
// can be added here alone.
inline constexpr std::array titleShades{brass1, brass3, brass4};
}  // namespace palette

// The six qualities of items and officers. Names of things take the light color.
struct QualityColors {
  Color light, mid, dark, deep;
};
constexpr QualityColors qualityColors(int quality) {
  constexpr std::array<QualityColors, 6> all{{
      {Color::hex(0xF2F6FA), Color::hex(0xA9B8C6), Color::hex(0x4A5968), Color::hex(0x202B36)},
      {Color::hex(0xA6F2B0), Color::hex(0x43B863), Color::hex(0x1B6B38), Color::hex(0x0C3320)},
      {Color::hex(0xA5DBFF), Color::hex(0x3A93EA), Color::hex(0x1B4E94), Color::hex(0x0C2648)},
      {Color::hex(0xE2BEFF), Color::hex(0xA05FF0), Color::hex(0x56299A), Color::hex(0x28124C)},
      {Color::hex(0xFFE9A0), Color::hex(0xEDAA2C), Color::hex(0x8C5A10), Color::hex(0x402705)},
      {Color::hex(0xFFB8AC), Color::hex(0xEE4B45), Color::hex(0x8E1B20), Color::hex(0x420A10)},
  }};
  // Clamping comes before the subtraction, so every number gives a valid index: 0 becomes 1 and
  // index 0, 3 gives index 2, 9 becomes 6 and index 5.
  return all[std::clamp(quality, 1, 6) - 1];
}

enum class ButtonKind { Yellow, Blue, Green, Red, Gray };
struct ButtonColors {
  std::array<Color, 3> face;  // from top to bottom
  // `text` colors the words and those icons that have no color of their own, except that words on
  // Yellow take theirs from brassText(). `lip`, darkened, edges the letters on the other kinds.
  Color lip, edge, text;
};
constexpr ButtonColors buttonColors(ButtonKind kind) {
  auto hex = [](std::uint32_t rgb) { return Color::hex(rgb); };
  switch (kind) {
    case ButtonKind::Yellow:  // the main step
      return {{hex(0xFFE9A6), hex(0xF2BE4C), hex(0xC98521)},
              hex(0x8A5512),
              hex(0xFFF7DC),
              palette::onBrass};
    case ButtonKind::Blue:  // the second choice
      return {{hex(0x6FB9F2), hex(0x2F7FCB), hex(0x1D5596)},
              hex(0x123A6B),
              hex(0xC4E6FF),
              palette::white};
    case ButtonKind::Green:  // claim, go
      return {{hex(0x86E08C), hex(0x35A857), hex(0x1E7A40)},
              hex(0x11502A),
              hex(0xD3FFD2),
              palette::white};
    case ButtonKind::Red:  // attack
      return {{hex(0xFF8F7C), hex(0xDB3F39), hex(0x9E2228)},
              hex(0x651219),
              hex(0xFFD2C6),
              palette::white};
    // Leaves the switch for the return below it, which also serves a value outside the enum, so
    // that every path has a result.
    case ButtonKind::Gray:
      break;  // refused
  }
  return {
      {hex(0x8798A8), hex(0x5B6C7D), hex(0x42505F)}, hex(0x2A3542), hex(0xC3D0DB), hex(0xD3DDE6)};
}

enum class BarKind { Green, Blue, Yellow, Red, Cyan };
// The order matters beyond the fill: Bar tints the glow at its tip with the first color.
constexpr std::array<Color, 3> barColors(BarKind kind) {
  auto hex = [](std::uint32_t rgb) { return Color::hex(rgb); };
  switch (kind) {
    case BarKind::Green:
      return {hex(0xB6F5A6), hex(0x46BE5F), hex(0x1F8041)};
    case BarKind::Blue:
      return {hex(0xA9E4FF), hex(0x3B9BE4), hex(0x1F5FA8)};
    case BarKind::Yellow:
      return {hex(0xFFEBA9), hex(0xF0B23B), hex(0xB97416)};
    case BarKind::Red:
      return {hex(0xFFAB98), hex(0xE2473F), hex(0x98212A)};
    case BarKind::Cyan:
      // Cyan shares the return after the switch with values outside the enum.
      break;
  }
  return {hex(0xC6F8FF), hex(0x3FC4DC), hex(0x1B7C98)};
}

// Type sizes. Bold everywhere; descriptions are regular. Nothing is smaller than 14.
namespace type {
inline constexpr float title = 30;
inline constexpr float windowTitle = 27;
inline constexpr float rowTitle = 21;
inline constexpr float body = 18;
inline constexpr float description = 18;
inline constexpr float count = 16;
// The floor when Button shrinks its words, and the least size of figures on bars lower than 20;
// higher bars use `count` for that.
inline constexpr float smallest = 14;
}  // namespace type

// Points. Everything sits on a grid of 4.
namespace measure {
inline constexpr float gap = 8;
inline constexpr float screenMargin = 14;
inline constexpr float titleBar = 72;
inline constexpr float tabs = 54;
inline constexpr float row = 98;
inline constexpr float itemInRow = 80;
inline constexpr float itemAsReward = 104;
// A button's height also decides its text size unless the style names one: for a single line, 36
// gives 19, 48 gives 22, and both 62 and 78 give 26.
inline constexpr float smallButton = 36, button = 48, largeButton = 62, hugeButton = 78;
inline constexpr float touch = 44;  // nothing that is tapped is smaller
}  // namespace measure

}  // namespace look
