#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/slant.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

// Paints pictures for the display and keeps what was painted. Pictures of the same name and size
// share it. Textures whose pictures are gone are freed after a while. Beyond the memory limit,
// those that were not drawn for longest go first.
class Textures {
 public:
  enum class Tone { Full, Gray };
  struct Texture {
    SDL_Texture* pixels = nullptr;
    int width = 0, height = 0;
  };

  explicit Textures(SDL_Renderer* renderer);
  ~Textures();
  Textures(const Textures&) = delete;

  // Pixels a point; another density than before paints everything anew.
  void setDensity(double density);
  void nextFrame();
  // `stretch` tells how many times larger than its own size the picture is shown: one that is
  // shown much larger or smaller gets pixels of its own.
  Texture find(const Picture& picture, float stretch, Tone tone) {
    return versionOf(picture, stretch, tone).texture;
  }
  // The pixels of such a version, for drawing in memory.
  const Pixels& inMemory(const Picture& picture, float stretch, Tone tone);
  // Such a version, stretched to whole pixels; the edges then are those of the result. For drawing
  // in memory: there SDL stretches anew for each copy, and gaps are left where it clips one.
  Texture stretched(const Picture& picture, float stretch, Tone tone, Edges& columns, Edges& rows);
  // It is still on the screen, though this frame did not paint it anew.
  void keep(const Picture& picture) { entryOf(picture).drawn = _frame; }
  void forget();  // all that the last frame did not show
  std::size_t bytes() const { return _bytes + _stretchedBytes; }
  std::size_t count() const { return _entries.size(); }

 private:
  struct Stretched {
    Edges columns, rows;
    Texture texture;
    std::int64_t drawn = 0;  // the frame
  };
  struct Version {
    float level;
    Tone tone;
    Texture texture;
    Pixels memory;  // empty unless asked for
    std::vector<Stretched> stretched = {};
  };
  struct Entry : Counted {
    const Textures* home;
    std::vector<Version> versions;
    std::int64_t drawn = 0;  // the frame
  };

  Entry& entryOf(const Picture& picture);
  Version& versionOf(const Picture& picture, float stretch, Tone tone);
  Pixels paint(const Picture& picture, float level, Tone tone) const;
  Texture upload(Pixels pixels);
  Texture copyStretched(const Texture& from, const Edges& columns, const Edges& rows);
  void drop(Entry& entry);
  void dropStretched(Version& version, std::int64_t before);
  template <class Condition>
  void dropIf(Condition condition);

  SDL_Renderer* _renderer;
  std::unordered_map<std::string, Ref<Entry>> _entries;
  std::size_t _bytes = 0, _stretchedBytes = 0;
  std::int64_t _frame = 0;
  double _density = 1;
  float _largest = 4096;  // pixels a side
};

// Copies each cell of a texture to its place.
void copyCells(SDL_Renderer* target, SDL_Texture* texture, const Edges& columns, const Edges& rows);

}  // namespace engine
