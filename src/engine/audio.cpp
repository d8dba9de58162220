#include "engine/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <atomic>
#include <filesystem>

#include "engine/log.h"
#include "engine/sounds.h"

namespace engine {
namespace {

constexpr int mostEffects = 32;             // at once; the oldest gives way
constexpr std::uint64_t retryPause = 2000;  // milliseconds between two attempts to find a device

struct CloseSound {
  void operator()(Mix_Chunk* sound) const { Mix_FreeChunk(sound); }
  void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
};

class Mixer : public Audio {
 public:
  explicit Mixer(bool silent) {
    if (silent) return;
    openDevice();
    SDL_AddEventWatch(noteLoss, this);
  }

  ~Mixer() override {
    SDL_DelEventWatch(noteLoss, this);
    closeDevice();
  }

  void playMusic(const std::string& file, bool loop) override {
    replaceLostDevice();
    _endlessMusic = loop ? file : "";
    if (!_device) return;
    if (file != _musicFile) _music.reset(Mix_LoadMUS(file.c_str()));
    _musicFile = file;
    Mix_HaltMusic();
    if (_music) Mix_PlayMusic(_music.get(), loop ? -1 : 1);
  }

  void stopMusic(Release release) override {
    _endlessMusic.clear();
    if (!_device) return;
    Mix_HaltMusic();
    if (release == Release::Keep) return;
    _music.reset();
    _musicFile.clear();
  }

  Handle playEffect(const std::string& file, bool loop) override {
    replaceLostDevice();
    if (_isPaused) return ++_lastHandle;
    std::erase_if(_effects, [](auto& effect) { return !effect.sounds(); });
    if (_effects.size() == mostEffects) stopEffect(_effects.front().handle);
    int channel = silence;
    if (Mix_Chunk* sound = load(file)) channel = Mix_PlayChannel(-1, sound, loop ? -1 : 0);
    // An effect may have ended just now and left its channel to this one.
    if (channel != silence)
      std::erase_if(_effects, [&](auto& effect) { return effect.channel == channel; });
    _effects.push_back({++_lastHandle, channel});
    return _lastHandle;
  }

  void stopEffect(Handle handle) override {
    auto effect = std::ranges::find(_effects, handle, &Effect::handle);
    if (effect == _effects.end()) return;
    if (effect->channel != silence) Mix_HaltChannel(effect->channel);
    _effects.erase(effect);
  }

  void stopEffects() override {
    if (_device) Mix_HaltChannel(-1);
    _effects.clear();
  }

  void pauseEffects() override {
    _isPaused = true;
    if (_device) Mix_Pause(-1);
  }
  void resumeEffects() override {
    _isPaused = false;
    if (_device) Mix_Resume(-1);
  }

  void unload(const std::string& file) override { _sounds.erase(file); }

  bool playing(Handle handle) const override {
    auto effect = std::ranges::find(_effects, handle, &Effect::handle);
    return effect != _effects.end() && effect->sounds();
  }

 private:
  static constexpr int silence = -1;
  struct Effect {
    Handle handle;
    int channel;  // silence: nothing to hear, and it lasts until it is stopped or gives way
    bool sounds() const { return channel == silence || Mix_Playing(channel); }
  };

  struct Sound {
    std::vector<std::int16_t> computed = {};
    std::unique_ptr<Mix_Chunk, CloseSound> chunk = {};
  };

  void openDevice() {
    const bool isReady = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    _device = isReady && Mix_OpenAudioDevice(soundRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0;
    if (_device) {
      Mix_AllocateChannels(mostEffects);
      _retryAt = 0;
      return;
    }
    if (_retryAt == 0) logLine(std::string("No sound: ") + SDL_GetError());
    _retryAt = SDL_GetTicks64() + retryPause;
    if (isReady) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  void closeDevice() {
    if (!_device) return;
    _music.reset();
    _musicFile.clear();
    _sounds.clear();
    _effects.clear();
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  // The device is gone when headphones are unplugged or the system's sound service restarts. SDL
  // tells so from a thread of its own.
  static int SDLCALL noteLoss(void* mixer, SDL_Event* event) {
    if (event->type == SDL_AUDIODEVICEREMOVED && !event->adevice.iscapture)
      static_cast<Mixer*>(mixer)->_isLost = true;
    return 0;
  }

  void replaceLostDevice() {
    if (SDL_GetTicks64() < _retryAt || !_isLost.exchange(false)) return;
    closeDevice();
    openDevice();
    _isLost = !_device;
    if (const auto music = _endlessMusic; _device && !music.empty()) playMusic(music, true);
  }

  // Nothing for a file that is missing or cannot be decoded, unless its name is a computed sound.
  Mix_Chunk* load(const std::string& file) {
    if (!_device) return nullptr;
    auto [entry, added] = _sounds.try_emplace(file);
    auto& [computed, chunk] = entry->second;
    if (!added) return chunk.get();
    if (SDL_RWops* stream = SDL_RWFromFile(file.c_str(), "rb")) {
      chunk.reset(Mix_LoadWAV_RW(stream, 0));  // told to close, it forgets some broken files
      SDL_RWclose(stream);
    }
    if (!chunk) computed = computeSound(std::filesystem::path(file).stem().string());
    if (!computed.empty())
      chunk.reset(Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(computed.data()),
                                    Uint32(computed.size() * sizeof(computed[0]))));
    return chunk.get();
  }

  bool _device = false;
  bool _isPaused = false;
  std::atomic<bool> _isLost = false;
  std::uint64_t _retryAt = 0;  // in milliseconds; 0 unless the last attempt found no device
  std::unique_ptr<Mix_Music, CloseSound> _music;
  std::string _musicFile;
  std::string _endlessMusic;  // goes on when the device is replaced
  std::unordered_map<std::string, Sound> _sounds;
  std::vector<Effect> _effects;  // oldest first
  Handle _lastHandle = 0;
};

}  // namespace

std::unique_ptr<Audio> Audio::open(bool silent) { return std::make_unique<Mixer>(silent); }

}  // namespace engine
