#include "look/icons.h"

#include <cstdio>
#include <fstream>

#include "engine/font.h"
#include "engine/text.h"

namespace look {
namespace {

constexpr float unitsOfIcon = 512;

// The outlines of icons.json. The file is large and few of its icons are ever shown, so only the
// places of the outlines are kept. Each icon has two lines, its name and its body:
//   "battle-tank": {
//     "body": "<path fill=\"currentColor\" d=\"M10 20...\"/>"
class Outlines {
 public:
  explicit Outlines(const std::string& folder) : _file(folder + "/icons.json", std::ios::binary) {}

  std::string find(const std::string& name) {
    if (_places.empty()) read();
    auto found = _places.find(name);
    if (found == _places.end()) return {};
    std::string outline(found->second.length, '\0');
    _file.clear();
    _file.seekg(found->second.start);
    _file.read(outline.data(), std::streamsize(outline.size()));
    return outline;
  }

 private:
  struct Place {
    std::streamoff start;
    std::size_t length;
  };

  void read() {
    constexpr std::string_view mark = " d=\\\"";
    std::string line, name;
    for (std::streamoff at = 0; std::getline(_file, line); at += std::streamoff(line.size()) + 1) {
      std::size_t begin = line.find(mark);
      if (begin == line.npos) {
        begin = line.find('"') + 1;
        name = line.substr(begin, line.find('"', begin) - begin);
      } else {
        begin += mark.size();
        _places[name] = {at + std::streamoff(begin), line.find('\\', begin) - begin};
      }
    }
  }

  std::ifstream _file;
  std::unordered_map<std::string, Place> _places;
};

Outlines outlines("node_modules/@iconify-json/game-icons");

// A frame with the first letters of the name: "BT" for "battle-tank".
void paintTile(Canvas& canvas, std::string_view name, float side, const Paint& paint) {
  std::string letters(name.substr(0, 1));
  if (std::size_t dash = name.find('-'); dash != name.npos) letters += name.substr(dash + 1, 1);
  for (char& letter : letters) letter = char(std::toupper(static_cast<unsigned char>(letter)));
  plate(canvas, inner({0, 0, side, side}, side * 0.1f), side * 0.13f, {},
        {paint, std::max(1.5f, side * 0.05f)});
  float size = side * 0.4f, width = engine::textWidth(letters, size);
  engine::traceText(canvas, letters, {(side - width) / 2, side / 2 + size * 0.366f}, size,
                    engine::Weight::Bold);
  canvas.finish(paint);
}

std::string hex(Color color) {
  char text[9];
  std::snprintf(text, sizeof text, "%02x%02x%02x%02x", color.r, color.g, color.b, color.a);
  return text;
}

}  // namespace

std::vector<Color> shades(Color color) {
  return {lighter(color, 0.55), color, darker(color, 0.25)};
}

std::optional<Color> resourceIconColor(std::string_view name) {
  static constexpr std::pair<std::string_view, Color> colors[] = {
      {"gold-bar", palette::gold}, {"cut-diamond", palette::gem},  {"i-beam", palette::iron},
      {"oil-drum", palette::oil},  {"wire-coil", palette::copper}, {"microchip", palette::silicon}};
  for (const auto& [icon, color] : colors)
    if (icon == name) return color;
  return {};
}

static void paintPlainIcon(Canvas& canvas, std::string_view name, Point centre, float size,
                           const IconStyle& style) {
  // In a price, the sparkles of the package's gold would leave only a blot: three plain bars, then.
  constexpr auto smallGold =
      "M186 90H326L370 240H142Z M54 268H200L244 424H10Z M312 268H458L502 424H268Z";
  std::string outline =
      name == "gold-bar" && size < 40 ? smallGold : outlines.find(std::string(name));
  float unit = unitsOfIcon / size;  // one point
  canvas.save();
  canvas.translate(centre.x - size / 2, centre.y - size / 2);
  if (outline.empty()) {
    paintTile(canvas, name, size, vertical(0, size, style.shades));
    canvas.restore();
    return;
  }
  canvas.scale(1 / unit, 1 / unit);
  if (style.outline > 0) canvas.path(outline, {}, {palette::abyss, 2 * style.outline * unit, true});
  if (style.shadow > 0) {
    canvas.translate(0, style.shadow * unit);
    canvas.path(outline, palette::shadow.fade(0.6));
    canvas.translate(0, -style.shadow * unit);
  }
  canvas.path(outline, vertical(20, 492, style.shades));
  canvas.restore();
}

// Up to two small signs tell the members of a family apart: "battle-tank+microchip" is a chip for
// tanks, "battle-tank+electric+jigsaw-piece" a piece of an energy card.
void paintIcon(Canvas& canvas, std::string_view name, Point centre, float size,
               const IconStyle& style) {
  const std::size_t end = name.find('+');
  if (end == name.npos) return paintPlainIcon(canvas, name, centre, size, style);
  // The signs stand in the upper right and lower left corner, apart from the icon by a dark edge.
  constexpr float iconShare = 0.86f, signShare = 0.5f;
  const float aside = size * (1 - iconShare) / 2, corner = size * (1 - signShare) / 2;
  paintPlainIcon(canvas, name.substr(0, end), centre + Point{-aside, aside}, size * iconShare,
                 style);
  const IconStyle sign{
      {lighter(style.shades.front(), 0.5), style.shades.front()}, std::max(1.3f, size * 0.05f), 0};
  name.remove_prefix(end + 1);
  const std::size_t second = name.find('+');
  paintPlainIcon(canvas, name.substr(0, second), centre + Point{corner, -corner}, size * signShare,
                 sign);
  if (second != name.npos)
    paintPlainIcon(canvas, name.substr(second + 1), centre + Point{-corner, corner},
                   size * signShare, sign);
}

engine::PictureRef icon(std::string_view name, float size, IconStyle style) {
  std::string key = "icon/" + std::string(name) + "/" + std::to_string(int(style.outline * 10)) +
                    "/" + std::to_string(int(style.shadow * 10));
  for (Color color : style.shades) key += "/" + hex(color);
  float below = std::max(style.outline, style.shadow);
  float side = size - style.outline - below;
  return engine::painted(
      std::move(key), {size, size}, [name = std::string(name), size, side, style](Canvas& canvas) {
        paintIcon(canvas, name, {size / 2, style.outline + side / 2}, side, style);
      });
}

}  // namespace look
