#pragma once
#include <cstdint>
#include <memory>
#include <string>

namespace engine {

// One track of music and any number of effects. Where a file is missing or the machine has no
// sound, everything works in silence, handles included. Handles are never reused. A missing file
// that is named as in sounds.cpp, such as "click", gets a computed sound.
class Audio {
 public:
  using Handle = std::int64_t;
  enum class Release { Keep, Unload };
  static std::unique_ptr<Audio> open(bool silent);
  virtual ~Audio() = default;

  virtual void playMusic(const std::string& file, bool loop) = 0;
  virtual void stopMusic(Release release) = 0;
  virtual Handle playEffect(const std::string& file, bool loop) = 0;
  virtual void stopEffect(Handle handle) = 0;
  virtual void stopEffects() = 0;
  virtual void pauseEffects() = 0;   // on the way to the background; what begins there is silent
  virtual void resumeEffects() = 0;  // only what that paused
  virtual void unload(const std::string& file) = 0;
  virtual bool playing(Handle handle) const = 0;
};

}  // namespace engine
