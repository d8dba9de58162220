#include "engine/renderer.h"

#include <SDL.h>

#include <numbers>

namespace engine {
namespace {

SDL_BlendMode modeOf(Blend blend) {
  return blend == Blend::Additive ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
}

std::size_t nameOf(const Picture& picture) { return std::hash<std::string>()(picture.name); }

std::uint8_t byte(float value) { return std::uint8_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); }

}  // namespace

Renderer::Renderer(SDL_Renderer* target, SDL_Surface* memory)
    : _target(target), _memory(memory), _textures(target) {
  SDL_RendererInfo info;
  _wholePixels = SDL_GetRendererInfo(target, &info) == 0 && (info.flags & SDL_RENDERER_SOFTWARE);
}

void Renderer::draw(const Node& root, double density) {
  _textures.nextFrame();
  walk(root, density);
  SDL_RenderSetClipRect(_target, nullptr);
  prepareSoon();
}

bool Renderer::changed(const Node& root, double density) {
  _digest = std::hash<double>()(density);
  walk(root, density);
  const std::size_t digest = *std::exchange(_digest, {});
  const bool differs = std::exchange(_lastDigest, digest) != digest;
  if (!differs) prepareSoon();
  return differs;
}

// Prepares one picture a frame, so that scrolling never waits for many at once.
void Renderer::prepareSoon() {
  if (const auto soon = std::exchange(_soon, {}))
    _textures.find(*soon->picture, soon->stretch, soon->tone);
}

// While changed() runs, a stroke only goes into the digest, with all that is in force for it.
template <class... Facts>
void Renderer::note(const Facts&... facts) {
  const auto add = [this](const auto& fact) {
    const std::string_view bytes(reinterpret_cast<const char*>(&fact), sizeof fact);
    *_digest = *_digest * 1'000'003 ^ std::hash<std::string_view>()(bytes);
  };
  const auto& [place, clip, opacity, filter] = *_scope;
  add(place), add(clip), add(std::array{opacity, filter.r, filter.g, filter.b, float(filter.gray)});
  (add(facts), ...);
}

void Renderer::walk(const Node& root, double density) {
  _textures.setDensity(density);
  _soon.reset();
  _density = float(density);
  Scope whole;
  int height = int(std::lround(root.size().height * density));
  whole.clip = {0, 0, int(std::lround(root.size().width * density)), height};
  whole.place = {_density, 0, 0, -_density, 0, float(height)};
  _clip = {};
  show(root, whole);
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

// Whether nothing of an area would show; if something does, the target's clipping is set for it.
bool Renderer::clipped(Rect area) {
  const PixelBox& clip = _scope->clip;
  Rect pixels = boundsOf(_scope->place, area);
  if (pixels.x >= float(clip.right) || pixels.y >= float(clip.bottom) ||
      pixels.x + pixels.width <= float(clip.left) || pixels.y + pixels.height <= float(clip.top))
    return true;
  if (_digest || _clip == clip) return false;
  _clip = clip;
  SDL_Rect cut{clip.left, clip.top, clip.right - clip.left, clip.bottom - clip.top};
  SDL_RenderSetClipRect(_target, &cut);
  return false;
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

void Renderer::picture(const PictureRef& picture, Rect area, Color tint, Blend blend) {
  if (area.width <= 0 || area.height <= 0) return;
  if (clipped(area)) return expect(picture, area);
  if (_digest) return note(nameOf(*picture), picture->size, area, tint, blend);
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
  }
  passes(tint, blend, [&](Color color, Blend mode) {
    if (!upright()) return slant(*picture, larger, columns, rows, color, mode);
    SDL_SetTextureColorMod(texture.pixels, color.r, color.g, color.b);
    SDL_SetTextureAlphaMod(texture.pixels, color.a);
    SDL_SetTextureBlendMode(texture.pixels, modeOf(mode));
    copy(texture.pixels, columns, rows);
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

// At its own size a texture is copied pixel by pixel, or letters and fine lines would blur.
void Renderer::toPixels(Edges& edges, float scale, float offset) const {
  auto& [from, at, cells] = edges;
  for (float& each : at) each = each * scale + offset;
  if (!_wholePixels && std::abs(scale) != _density) return;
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

void Renderer::copy(SDL_Texture* texture, const Edges& columns, const Edges& rows) {
  for (std::size_t row = 0; row < std::size_t(rows.cells); ++row)
    for (std::size_t column = 0; column < std::size_t(columns.cells); ++column) {
      float u = columns.texture[column], v = rows.texture[row];
      float x = columns.at[column], y = rows.at[row];
      SDL_Rect from{int(u), int(v), int(columns.texture[column + 1] - u),
                    int(rows.texture[row + 1] - v)};
      SDL_FRect to{x, y, columns.at[column + 1] - x, rows.at[row + 1] - y};
      if (from.w > 0 && from.h > 0 && to.w > 0 && to.h > 0)
        SDL_RenderCopyF(_target, texture, &from, &to);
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

void Renderer::sector(const PictureRef& picture, Rect area, double from, double to) {
  if (to <= from || area.width <= 0 || area.height <= 0 || clipped(area)) return;
  if (_digest) return note(nameOf(*picture), picture->size, area, from, to);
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

void Renderer::fill(Rect area, Color color) {
  if (color.a == 0 || area.width <= 0 || area.height <= 0 || clipped(area)) return;
  if (_digest) return note(area, color);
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
