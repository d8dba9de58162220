#include "engine/renderer.h"

#include <SDL.h>

#include <numbers>

namespace engine {
namespace {

SDL_BlendMode modeOf(Blend blend) {
  return blend == Blend::Additive ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
}

std::uint8_t byte(float value) { return std::uint8_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); }

PixelBox common(const PixelBox& a, const PixelBox& b) {
  return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
          std::min(a.bottom, b.bottom)};
}

PixelBox around(const PixelBox& a, const PixelBox& b) {
  return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
          std::max(a.bottom, b.bottom)};
}

int pixelsIn(const PixelBox& box) { return (box.right - box.left) * (box.bottom - box.top); }

SDL_Rect rectOf(const PixelBox& box) {
  return {box.left, box.top, box.right - box.left, box.bottom - box.top};
}

bool isSame(const Affine& one, const Affine& other) {
  const auto numbers = [](const Affine& a) { return std::array{a.a, a.b, a.c, a.d, a.tx, a.ty}; };
  return numbers(one) == numbers(other);
}

bool isStretched(const Edges& edges) {
  for (std::size_t i = 0; i < std::size_t(edges.cells); ++i)
    if (edges.at[i + 1] - edges.at[i] != edges.texture[i + 1] - edges.texture[i]) return true;
  return false;
}

}  // namespace

Renderer::Renderer(SDL_Renderer* target, SDL_Surface* memory)
    : _target(target), _memory(memory), _textures(target) {}

std::span<const PixelBox> Renderer::changes(const Node& root, double density) {
  _textures.setDensity(density);
  _density = float(density);
  _soon.reset();
  _strokes.swap(_drawn);
  _strokes.clear();
  Scope all;
  const int height = int(std::lround(root.size().height * density));
  all.clip = {0, 0, int(std::lround(root.size().width * density)), height};
  all.place = {_density, 0, 0, -_density, 0, float(height)};
  show(root, all);

  _outdated.clear();
  if (std::exchange(_whole, all.clip) == all.clip)
    compare();
  else
    _outdated = {all.clip};
  if (_outdated.empty()) prepareSoon();
  return _outdated;
}

void Renderer::draw() {
  _textures.nextFrame();
  for (const Stroke& stroke : _strokes)
    if (stroke.picture) _textures.keep(*stroke.picture);
  for (const PixelBox& part : _outdated) {
    clipTo(part);
    const SDL_Rect area = rectOf(part);
    SDL_SetRenderDrawBlendMode(_target, SDL_BLENDMODE_NONE);
    SDL_SetRenderDrawColor(_target, 0, 0, 0, 255);
    SDL_RenderFillRect(_target, &area);
    for (const Stroke& stroke : _strokes) {
      if (common(stroke.reach, part).empty()) continue;
      Scope scope = stroke.scope;
      scope.clip = common(scope.clip, part);
      _scope = &scope;
      if (scope.clip != _clip) clipTo(scope.clip);
      paint(stroke);
    }
  }
  SDL_RenderSetClipRect(_target, nullptr);
  prepareSoon();
}

void Renderer::clipTo(const PixelBox& clip) {
  _clip = clip;
  const SDL_Rect area = rectOf(clip);
  SDL_RenderSetClipRect(_target, &area);
}

// Where every stroke is the same as before, in the same order, so is what they painted.
void Renderer::compare() {
  const std::size_t shorter = std::min(_strokes.size(), _drawn.size());
  std::size_t first = 0, last = 0;  // that differ, from either end
  while (first < shorter && same(_strokes[first], _drawn[first])) ++first;
  while (last < shorter - first && same(_strokes.end()[-1 - last], _drawn.end()[-1 - last])) ++last;
  const bool inPairs = _strokes.size() == _drawn.size();
  for (std::size_t i = first; i + last < std::max(_strokes.size(), _drawn.size()); ++i) {
    if (inPairs && same(_strokes[i], _drawn[i])) continue;
    if (i + last < _strokes.size()) addOutdated(_strokes[i].reach);
    if (i + last < _drawn.size()) addOutdated(_drawn[i].reach);
  }
}

bool Renderer::same(const Stroke& one, const Stroke& other) {
  const auto facts = [](const Stroke& s) {
    return std::tie(s.area, s.color, s.blend, s.from, s.to, s.scope.clip, s.scope.opacity,
                    s.scope.filter);
  };
  if (facts(one) != facts(other) || !isSame(one.scope.place, other.scope.place)) return false;
  const Picture *a = one.picture.get(), *b = other.picture.get();
  return a == b || (a && b && a->size == b->size && a->name == b->name);
}

// Keeps the parts few: two are put together where that paints hardly more.
void Renderer::addOutdated(PixelBox box) {
  constexpr int spare = 2000;  // pixels that cost as much as one more part
  constexpr std::size_t most = 16;
  for (std::size_t i = 0; i < _outdated.size();) {
    const PixelBox both = around(box, _outdated[i]);
    if (_outdated.size() < most &&
        pixelsIn(both) > pixelsIn(box) + pixelsIn(_outdated[i]) + spare) {
      ++i;
      continue;
    }
    box = both;
    _outdated[i] = _outdated.back();
    _outdated.pop_back();
    i = 0;
  }
  _outdated.push_back(box);
}

// Prepares one picture a frame, so that scrolling never waits for many at once.
void Renderer::prepareSoon() {
  if (const auto soon = std::exchange(_soon, {}))
    _textures.find(*soon->picture, soon->stretch, soon->tone);
}

void Renderer::show(const Node& node, const Scope& above) {
  if (!node.visible() || node.opacity() == 0) return;
  Scope scope = above;
  scope.place = above.place * node.local();
  scope.opacity *= float(node.opacity()) / 255;
  const Node::Filter& own = node.filter();
  scope.filter = {above.filter.r * own.r, above.filter.g * own.g, above.filter.b * own.b,
                  above.filter.gray || own.gray};
  if (node.clipped()) {
    Rect area = boundsOf(scope.place, {0, 0, node.size().width, node.size().height});
    PixelBox& clip = scope.clip;
    clip = {std::max(clip.left, int(std::lround(area.x))),
            std::max(clip.top, int(std::lround(area.y))),
            std::min(clip.right, int(std::lround(area.x + area.width))),
            std::min(clip.bottom, int(std::lround(area.y + area.height)))};
    if (clip.empty()) return;
  }
  _scope = &scope;
  node.draw(*this);
  for (const NodeRef& child : node.children()) show(*child, scope);
}

// Returns false if nothing of the stroke would show.
bool Renderer::add(Stroke stroke) {
  constexpr float margin = 2;  // smooth edges and whole pixels reach a little further
  const PixelBox& clip = _scope->clip;
  const Rect pixels = boundsOf(_scope->place, stroke.area);
  const float right = pixels.x + pixels.width, bottom = pixels.y + pixels.height;
  if (pixels.x >= float(clip.right) || pixels.y >= float(clip.bottom) ||
      right <= float(clip.left) || bottom <= float(clip.top))
    return false;
  stroke.reach = {int(std::max(float(clip.left), pixels.x - margin)),
                  int(std::max(float(clip.top), pixels.y - margin)),
                  int(std::min(float(clip.right), right + margin)),
                  int(std::min(float(clip.bottom), bottom + margin))};
  stroke.scope = *_scope;
  _strokes.push_back(std::move(stroke));
  return true;
}

void Renderer::picture(const PictureRef& picture, Rect area, Color tint, Blend blend) {
  if (area.width <= 0 || area.height <= 0) return;
  if (!add({.picture = picture, .area = area, .color = tint, .blend = blend}))
    expect(picture, area);
}

void Renderer::sector(const PictureRef& picture, Rect area, double from, double to) {
  if (to > from && area.width > 0 && area.height > 0)
    add({.picture = picture, .area = area, .from = from, .to = to});
}

void Renderer::fill(Rect area, Color color) {
  if (color.a > 0 && area.width > 0 && area.height > 0) add({.area = area, .color = color});
}

void Renderer::paint(const Stroke& stroke) {
  if (!stroke.picture) return paintArea(stroke);
  if (stroke.from == stroke.to) return paintPicture(stroke);
  paintSector(stroke);
}

void Renderer::expect(const PictureRef& picture, Rect area) {
  if (_soon || picture->texture) return;
  const float reach = 300 * _density;
  const PixelBox& clip = _scope->clip;
  Rect pixels = boundsOf(_scope->place, area);
  if (pixels.x < float(clip.right) + reach && pixels.y < float(clip.bottom) + reach &&
      pixels.x + pixels.width > float(clip.left) - reach &&
      pixels.y + pixels.height > float(clip.top) - reach)
    _soon = {picture, stretch(*picture, area), tone()};
}

bool Renderer::upright() const {
  const Affine& place = _scope->place;
  return place.b == 0 && place.c == 0 && place.a > 0 && place.d < 0;
}

// A picture that is stretched one way only, such as a run of colors, needs no more pixels.
float Renderer::stretch(const Picture& picture, Rect area) const {
  const Affine& place = _scope->place;
  float x = std::hypot(place.a, place.b) / _density, y = std::hypot(place.c, place.d) / _density;
  if (!picture.border.any())
    x *= area.width / picture.size.width, y *= area.height / picture.size.height;
  return std::clamp(1.f, std::min(x, y), std::max(x, y));
}

Textures::Tone Renderer::tone() const {
  return _scope->filter.gray ? Textures::Tone::Gray : Textures::Tone::Full;
}

// What is brighter than the texture itself takes a second, additive pass.
template <class Draw>
void Renderer::passes(Color tint, Blend blend, Draw draw) {
  const Node::Filter& filter = _scope->filter;
  float r = filter.r * float(tint.r) / 255, g = filter.g * float(tint.g) / 255;
  float b = filter.b * float(tint.b) / 255;
  std::uint8_t opacity = byte(_scope->opacity * float(tint.a) / 255);
  draw(Color{byte(r), byte(g), byte(b), opacity}, blend);
  if (r > 1 || g > 1 || b > 1)
    draw(Color{byte(r - 1), byte(g - 1), byte(b - 1), opacity}, Blend::Additive);
}

void Renderer::paintPicture(const Stroke& stroke) {
  const auto& [picture, area, tint, blend, from, to, scope, reach] = stroke;
  float larger = stretch(*picture, area);
  Textures::Texture texture = _textures.find(*picture, larger, tone());
  const Border& border = picture->border;
  Edges columns = edges(float(texture.width), picture->size.width, area.x, area.x + area.width,
                        border.left, border.right);
  Edges rows = edges(float(texture.height), picture->size.height, area.y + area.height, area.y,
                     border.top, border.bottom);
  if (upright()) {
    toPixels(columns, _scope->place.a, _scope->place.tx);
    toPixels(rows, _scope->place.d, _scope->place.ty);
    if (_memory && (isStretched(columns) || isStretched(rows)))
      texture = _textures.stretched(*picture, larger, tone(), columns, rows);
  }
  passes(tint, blend, [&](Color color, Blend mode) {
    if (!upright()) return slant(*picture, larger, columns, rows, color, mode);
    SDL_SetTextureColorMod(texture.pixels, color.r, color.g, color.b);
    SDL_SetTextureAlphaMod(texture.pixels, color.a);
    SDL_SetTextureBlendMode(texture.pixels, modeOf(mode));
    copyCells(_target, texture.pixels, columns, rows);
  });
}

Edges Renderer::edges(float pixels, float points, float from, float to, float low,
                      float high) const {
  if (low + high <= 0) return {{0, pixels}, {from, to}, 1};
  // Borders that do not fit shrink together.
  float shrink = std::min(1.f, std::abs(to - from) / (low + high)) * (to > from ? 1.f : -1.f);
  return {
      {0, std::round(low / points * pixels), pixels - std::round(high / points * pixels), pixels},
      {from, from + low * shrink, to - high * shrink, to},
      3};
}

// At its own size a texture is copied pixel by pixel, or letters and fine lines would blur. In
// memory only whole pixels can be copied.
void Renderer::toPixels(Edges& edges, float scale, float offset) const {
  auto& [from, at, cells] = edges;
  for (int i = 0; i <= cells; ++i) at[std::size_t(i)] = at[std::size_t(i)] * scale + offset;
  if (!_memory && std::abs(scale) != _density) return;
  float& end = at[std::size_t(cells)];
  at[0] = std::round(at[0]), end = std::round(end);
  auto fit = [](float length, float own) {
    return std::abs(length - own) <= 1 ? own : std::round(length);
  };
  if (cells == 1) {
    end = at[0] + fit(end - at[0], from[1]);
  } else {
    at[1] = at[0] + fit(at[1] - at[0], from[1]);
    at[2] = end - fit(end - at[2], from[3] - from[2]);
  }
}

void Renderer::slant(const Picture& picture, float larger, const Edges& columns, const Edges& rows,
                     Color color, Blend blend) {
  Affine place = _scope->place;
  if (place.b == 0 && place.c == 0) {  // mirrored only: whole pixels keep it sharp
    Point corner = place.apply({columns.at[0], rows.at[0]});
    place.tx += std::round(corner.x) - corner.x;
    place.ty += std::round(corner.y) - corner.y;
  }
  if (_memory) {
    SDL_RenderFlush(_target);
    return drawSlanted(*_memory, _scope->clip, _textures.inMemory(picture, larger, tone()), columns,
                       rows, place, color, blend);
  }
  Textures::Texture texture = _textures.find(picture, larger, tone());
  for (std::size_t row = 0; row < std::size_t(rows.cells); ++row)
    for (std::size_t column = 0; column < std::size_t(columns.cells); ++column) {
      float u0 = columns.texture[column] / float(texture.width);
      float u1 = columns.texture[column + 1] / float(texture.width);
      float v0 = rows.texture[row] / float(texture.height);
      float v1 = rows.texture[row + 1] / float(texture.height);
      float x0 = columns.at[column], x1 = columns.at[column + 1];
      float y0 = rows.at[row], y1 = rows.at[row + 1];
      fan(&texture, place,
          {{{x0, y0}, {u0, v0}}, {{x1, y0}, {u1, v0}}, {{x1, y1}, {u1, v1}}, {{x0, y1}, {u0, v1}}},
          color, blend);
    }
}

void Renderer::fan(const Textures::Texture* texture, const Affine& place,
                   const std::vector<Corner>& corners, Color color, Blend blend) {
  std::vector<SDL_Vertex> vertices;
  std::vector<int> order;
  for (const Corner& corner : corners) {
    Point at = place.apply(corner.at);
    vertices.push_back(
        {{at.x, at.y}, {color.r, color.g, color.b, color.a}, {corner.texture.x, corner.texture.y}});
  }
  for (int i = 2; i < int(corners.size()); ++i) order.insert(order.end(), {0, i - 1, i});
  if (texture) {
    SDL_SetTextureColorMod(texture->pixels, 255, 255, 255);
    SDL_SetTextureAlphaMod(texture->pixels, 255);
    SDL_SetTextureBlendMode(texture->pixels, modeOf(blend));
  }
  SDL_SetRenderDrawBlendMode(_target, modeOf(blend));
  SDL_RenderGeometry(_target, texture ? texture->pixels : nullptr, vertices.data(),
                     int(vertices.size()), order.data(), int(order.size()));
}

void Renderer::paintSector(const Stroke& stroke) {
  const auto& [picture, area, tint, blend, from, to, scope, reach] = stroke;
  Textures::Texture texture = _textures.find(*picture, stretch(*picture, area), tone());

  // The edge of the rectangle as seen from its middle, from one angle to the other over all
  // corners between them.
  constexpr double turn = 2 * std::numbers::pi;
  float halfWidth = area.width / 2, halfHeight = area.height / 2;
  std::vector<Corner> corners{{{area.x + halfWidth, area.y + halfHeight}, {0.5f, 0.5f}}};
  auto add = [&](double angle) {
    float x = float(std::sin(angle)), y = float(std::cos(angle));
    float reach = std::min(halfWidth / std::max(std::abs(x), 1e-6f),
                           halfHeight / std::max(std::abs(y), 1e-6f));
    x *= reach, y *= reach;
    corners.push_back(
        {corners[0].at + Point{x, y}, {0.5f + x / area.width, 0.5f - y / area.height}});
  };
  double corner = std::atan2(halfWidth, halfHeight), end = from + std::min(to - from, 1.0);
  add(from * turn);
  for (double round = std::floor(from); round <= end; ++round)
    for (double angle : {corner, turn / 2 - corner, turn / 2 + corner, turn - corner}) {
      double share = round + angle / turn;
      if (share > from && share < end) add(angle);
    }
  add(end * turn);
  passes({}, Blend::Normal,
         [&](Color color, Blend mode) { fan(&texture, _scope->place, corners, color, mode); });
}

void Renderer::paintArea(const Stroke& stroke) {
  const Rect area = stroke.area;
  Color color = stroke.color;
  if (_scope->filter.gray) {
    auto value = std::uint8_t((color.r * 77 + color.g * 150 + color.b * 29) >> 8);
    color = {value, value, value, color.a};
  }
  passes(color, Blend::Normal, [&](Color shown, Blend mode) {
    if (!upright() && _memory) {
      SDL_RenderFlush(_target);
      return fillSlanted(*_memory, _scope->clip, area, _scope->place, shown, mode);
    }
    if (!upright()) {
      float right = area.x + area.width, top = area.y + area.height;
      return fan(
          nullptr, _scope->place,
          {{{area.x, top}, {}}, {{right, top}, {}}, {{right, area.y}, {}}, {{area.x, area.y}, {}}},
          shown, mode);
    }
    Rect pixels = boundsOf(_scope->place, area);
    SDL_FRect to{std::round(pixels.x), std::round(pixels.y), 0, 0};
    to.w = std::max(1.f, std::round(pixels.x + pixels.width) - to.x);
    to.h = std::max(1.f, std::round(pixels.y + pixels.height) - to.y);
    SDL_SetRenderDrawBlendMode(_target, modeOf(mode));
    SDL_SetRenderDrawColor(_target, shown.r, shown.g, shown.b, shown.a);
    SDL_RenderFillRectF(_target, &to);
  });
}

}  // namespace engine
