/*
 * Keeps painted pictures as SDL textures and decides when to let them go. A picture leads to an
 * entry by its name and size; the entry holds a version for each level of zoom and tone, and a
 * version may hold stretched copies and its pixels in memory. What is asked for is painted when
 * missing and marked with the current frame, and nextFrame() drops by those marks when things lie
 * unused or memory runs over. _bytes and _stretchedBytes must change together with what is created
 * and destroyed.
 */
#include "engine/texture.h"

#include <SDL.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace engine {
namespace {

constexpr std::size_t mostBytes = 256u << 20;
constexpr int framesKept = 600;  // unused ones
// At one pixel a point. Beyond it, only what the last frame painted stays.
constexpr double mostStretchedBytes = 32 << 20;

// Whole steps of two, with some play so that a pulse or an overshoot paints nothing anew.
float levelFor(float stretch) {
  const float play = stretch > 1 ? 1.501f : 1;  // the closest zoom of a scene, and a rounding error
  if (stretch > 0.5f && stretch <= play) return 1;
  // Rounds up to the next power of two: 2 gives 2 / 1.501 = 1.33 and so level 2, while 0.4 gives
  // 0.5. The 0.01 keeps a stretch of zero away from the logarithm.
  return std::clamp(std::exp2(std::ceil(std::log2(std::max(stretch / play, 0.01f)))), 0.125f, 4.f);
}

std::uint32_t gray(std::uint32_t pixel) {
  std::uint32_t r = pixel >> 16 & 255, g = pixel >> 8 & 255, b = pixel & 255;
  // The weights add up to 256, so white stays 255.
  std::uint32_t value = (r * 77 + g * 150 + b * 29) >> 8;
  return (pixel & 0xFF000000) | value * 0x010101;
}

// The renderer wants colors that are not multiplied by their opacity. Invisible pixels take the
// color of a neighbor, or edges would turn dark wherever a picture is stretched.
void straighten(Pixels& pixels) {
  auto& data = pixels.data;
  for (std::uint32_t& pixel : data) {
    const std::uint32_t alpha = pixel >> 24;
    if (alpha == 0 || alpha == 255) continue;
    auto part = [&](int shift) {
      // Adding half of alpha rounds the division: 64 at alpha 128 becomes (16320 + 64) / 128 =
      // 128. The cap keeps a channel from running into the next.
      return std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift;
    };
    pixel = alpha << 24 | part(16) | part(8) | part(0);
  }
  std::size_t width = std::size_t(pixels.width);
  for (std::size_t i = 0; i < data.size(); ++i) {
    if (data[i] >> 24) continue;
    // Before the first pixel the index wraps to a huge number and fails the size check. A pixel
    // filled here keeps opacity 0, so it does not pass its color on.
    for (std::size_t other : {i - 1, i + 1, i - width, i + width})
      if (other < data.size() && data[other] >> 24) {
        data[i] = data[other] & 0xFFFFFF;
        break;
      }
  }
}

// Painting takes and frees large blocks all the time. Given back to the system each time, every
// page of them would have to be fetched anew.
void keepFreedMemory() {
#ifdef __GLIBC__
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, 64 << 20);
#endif
}

template <class Texture>
std::size_t bytesOf(const Texture& texture) {
  return std::size_t(texture.width) * std::size_t(texture.height) * 4;
}

}  // namespace

Textures::Textures(SDL_Renderer* renderer) : _renderer(renderer) {
  keepFreedMemory();
  SDL_RendererInfo info;
  if (SDL_GetRendererInfo(renderer, &info) == 0 && info.max_texture_width > 0)
    _largest = float(std::min(info.max_texture_width, info.max_texture_height));
}

Textures::~Textures() {
  // Must run while the renderer lives, as SDL destroys a renderer's textures with it.
  dropIf([](const Entry&) { return true; });
}

void Textures::setDensity(double density) {
  if (density == _density) return;
  _density = density;
  dropIf([](const Entry&) { return true; });
}

void Textures::nextFrame() {
  ++_frame;
  if (_frame % 32 == 0)
    // The entry itself is one of its users.
    dropIf([&](const Entry& entry) {
      return entry.users() == 1 && entry.drawn + framesKept < _frame;
    });
  // The budget grows with the pixels of a point: 32 MiB at density 1, 128 at density 2. When it is
  // full, copies stay only if the frame just ended, _frame - 1, drew them; otherwise a look every
  // 32 frames removes those unused for longer than that.
  const bool isFull = double(_stretchedBytes) > mostStretchedBytes * _density * _density;
  if (isFull || _frame % 32 == 0)
    for (auto& [name, entry] : _entries)
      for (Version& version : entry->versions) dropStretched(version, _frame - (isFull ? 1 : 32));
  if (_bytes <= mostBytes) return;
  std::vector<std::int64_t> ages;
  for (auto& [name, entry] : _entries) ages.push_back(entry->drawn);
  std::nth_element(ages.begin(), ages.begin() + std::ptrdiff_t(ages.size() / 2), ages.end());
  // About the older half goes, even if pictures still use it. The cap at _frame - 2 spares what
  // the last frame drew, which would probably have to be painted anew at once.
  std::int64_t middle = std::min(ages[ages.size() / 2], _frame - 2);
  dropIf([&](const Entry& entry) { return entry.drawn <= middle; });
}

void Textures::forget() {
  dropIf([&](const Entry& entry) { return entry.drawn < _frame; });
}

template <class Condition>
void Textures::dropIf(Condition condition) {
  std::erase_if(_entries, [&](auto& each) {
    if (!condition(*each.second)) return false;
    drop(*each.second);
    return true;
  });
}

void Textures::dropStretched(Version& version, std::int64_t before) {
  std::erase_if(version.stretched, [&](const Stretched& each) {
    if (each.drawn >= before) return false;
    SDL_DestroyTexture(each.texture.pixels);
    _stretchedBytes -= bytesOf(each.texture);
    return true;
  });
}

void Textures::drop(Entry& entry) {
  for (Version& version : entry.versions) {
    dropStretched(version, _frame + 1);
    SDL_DestroyTexture(version.texture.pixels);
    _bytes -= bytesOf(version.texture);
    _bytes -= version.memory.data.size() * 4;
  }
  entry.versions.clear();
  entry.home = nullptr;  // pictures may still hold it
}

Textures::Entry& Textures::entryOf(const Picture& picture) {
  auto* known = static_cast<Entry*>(picture.texture.get());
  // An entry that was dropped, or that belongs to other Textures, has a different home; the name
  // then leads to a shared or a new one.
  if (known && known->home == this) return *known;
  std::string name = picture.name;
  name.append(reinterpret_cast<const char*>(&picture.size), sizeof picture.size);
  Ref<Entry>& entry = _entries[name];
  if (!entry) {
    entry = make<Entry>();
    entry->home = this;
  }
  picture.texture = entry;
  return *entry;
}

Textures::Version& Textures::versionOf(const Picture& picture, float stretch, Tone tone) {
  Entry& entry = entryOf(picture);
  entry.drawn = _frame;
  float level = levelFor(stretch);
  for (Version& version : entry.versions)
    if (version.level == level && version.tone == tone) return version;
  return entry.versions.emplace_back(Version{level, tone, upload(paint(picture, level, tone)), {}});
}

const Pixels& Textures::inMemory(const Picture& picture, float stretch, Tone tone) {
  Version& version = versionOf(picture, stretch, tone);
  if (version.memory.data.empty()) {
    // Painted again because upload() keeps no pixels. It takes the version's level, not the
    // stretch, so both have the same size.
    version.memory = paint(picture, version.level, tone);
    _bytes += version.memory.data.size() * 4;
  }
  return version.memory;
}

Textures::Texture Textures::stretched(const Picture& picture, float stretch, Tone tone,
                                      Edges& columns, Edges& rows) {
  Version& version = versionOf(picture, stretch, tone);
  const Point corner{columns.at[0], rows.at[0]};
  // Moved to start at 0, so one copy serves the same shape anywhere on the screen.
  columns.move(-corner.x), rows.move(-corner.y);
  auto found = std::ranges::find_if(version.stretched, [&](const Stretched& each) {
    return each.columns == columns && each.rows == rows;
  });
  if (found == version.stretched.end())
    found = version.stretched.insert(
        found, {columns, rows, copyStretched(version.texture, columns, rows)});
  found->drawn = _frame;
  const Texture& texture = found->texture;
  // The caller gets back a single cell at the old place: edges at 100, 110, 190 and 200 become one
  // cell from 100 to 200, with the whole copy as its source.
  columns = {{0, float(texture.width)}, {corner.x, corner.x + float(texture.width)}, 1};
  rows = {{0, float(texture.height)}, {corner.y, corner.y + float(texture.height)}, 1};
  return texture;
}

Textures::Texture Textures::copyStretched(const Texture& from, const Edges& columns,
                                          const Edges& rows) {
  Texture texture{nullptr, int(columns.end()), int(rows.end())};
  texture.pixels = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET,
                                     texture.width, texture.height);
  if (!texture.pixels) return {};
  // The source is shared, and other drawing may have left it tinted. Without blending, the copy
  // takes colors and opacity as they are, not mixed with whatever the new target holds. These
  // settings stay on the source afterwards.
  SDL_SetTextureColorMod(from.pixels, 255, 255, 255);
  SDL_SetTextureAlphaMod(from.pixels, 255);
  SDL_SetTextureBlendMode(from.pixels, SDL_BLENDMODE_NONE);
  SDL_SetRenderTarget(_renderer, texture.pixels);
  copyCells(_renderer, from.pixels, columns, rows);
  // Back to the default target, whichever was set before.
  SDL_SetRenderTarget(_renderer, nullptr);
  _stretchedBytes += bytesOf(texture);
  return texture;
}

Pixels Textures::paint(const Picture& picture, float level, Tone tone) const {
  double largestSide = std::max({picture.size.width, picture.size.height, 1.f});
  // A side too long for the renderer lowers the scale: 3000 points at density 2 with a limit of
  // 4096 are painted at about 1.37.
  Pixels pixels = paintPixels(picture, std::min(_density * level, _largest / largestSide));
  if (tone == Tone::Gray)
    std::transform(pixels.data.begin(), pixels.data.end(), pixels.data.begin(), gray);
  return pixels;
}

Textures::Texture Textures::upload(Pixels pixels) {
  straighten(pixels);
  SDL_Texture* texture = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_ARGB8888,
                                           SDL_TEXTUREACCESS_STATIC, pixels.width, pixels.height);
  SDL_UpdateTexture(texture, nullptr, pixels.data.data(), pixels.width * 4);
  SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
  _bytes += pixels.data.size() * 4;
  return {texture, pixels.width, pixels.height};
}

void copyCells(SDL_Renderer* target, SDL_Texture* texture, const Edges& columns,
               const Edges& rows) {
  // Both lists of edges need one value more than there are cells, as each cell reads the edge
  // after it.
  for (std::size_t row = 0; row < std::size_t(rows.cells); ++row)
    for (std::size_t column = 0; column < std::size_t(columns.cells); ++column) {
      float u = columns.texture[column], v = rows.texture[row];
      float x = columns.at[column], y = rows.at[row];
      SDL_Rect from{int(u), int(v), int(columns.texture[column + 1] - u),
                    int(rows.texture[row + 1] - v)};
      SDL_FRect to{x, y, columns.at[column + 1] - x, rows.at[row + 1] - y};
      if (from.w > 0 && from.h > 0 && to.w > 0 && to.h > 0)
        SDL_RenderCopyF(target, texture, &from, &to);
    }
}

}  // namespace engine
