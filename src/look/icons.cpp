#include "look/icons.h"

#include <cstdio>
#include <fstream>
#include <iterator>

#include "engine/font.h"
#include "engine/text.h"

namespace look {
namespace {

constexpr float unitsOfIcon = 512;

// The outlines of icons.json. The file holds 4,000 icons and only some are ever shown, so it is
// searched for names and outlines instead of being read as a tree.
class Outlines {
 public:
  explicit Outlines(std::string folder) : _file(std::move(folder) + "/icons.json") {}

  std::string_view find(std::string_view name) {
    if (!_read) read();
    auto found = _byName.find(name);
    return found == _byName.end() ? std::string_view() : found->second;
  }

 private:
  // "name": {"body": "<path ... d=\"outline\"/>"}
  void read() {
    _read = true;
    std::ifstream file(_file, std::ios::binary);
    _text.assign(std::istreambuf_iterator<char>(file), {});
    std::string_view text = _text;
    constexpr std::string_view body = "\"body\"", start = " d=\\\"";
    for (std::size_t at = 0; (at = text.find(body, at)) != text.npos;) {
      std::size_t nameEnd = text.rfind('"', at - 1);
      std::size_t nameStart = nameEnd == text.npos ? nameEnd : text.rfind('"', nameEnd - 1);
      std::size_t outline = text.find(start, at);
      if (nameStart == text.npos || outline == text.npos) return;
      outline += start.size();
      at = text.find('\\', outline);
      if (at == text.npos) return;
      _byName.emplace(text.substr(nameStart + 1, nameEnd - nameStart - 1),
                      text.substr(outline, at - outline));
    }
  }

  std::string _file, _text;
  std::unordered_map<std::string_view, std::string_view> _byName;
  bool _read = false;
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

void setIconFolder(std::string folder) { outlines = Outlines(std::move(folder)); }

std::vector<Color> shades(Color color) {
  return {lighter(color, 0.55), color, darker(color, 0.25)};
}

void paintIcon(Canvas& canvas, std::string_view name, Point centre, float size,
               const IconStyle& style) {
  std::string_view outline = outlines.find(name);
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

engine::PictureRef icon(std::string_view name, float size, IconStyle style) {
  std::string key = "icon/" + std::string(name) + "/" + std::to_string(int(size * 4)) + "/" +
                    std::to_string(int(style.outline * 10)) + "/" +
                    std::to_string(int(style.shadow * 10));
  for (Color color : style.shades) key += "/" + hex(color);
  float below = std::max(style.outline, style.shadow);
  float side = size - style.outline - below;
  return engine::painted(
      std::move(key), {size, size}, [name = std::string(name), size, side, style](Canvas& canvas) {
        paintIcon(canvas, name, {size / 2, style.outline + side / 2}, side, style);
      });
}

}  // namespace look
