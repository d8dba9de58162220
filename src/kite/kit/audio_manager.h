#pragma once
#include <map>
#include <set>

#include "engine/audio.h"
#include "kite/config/audio.h"
#include "kite/game/base_manager.h"

namespace kite {

// Plays music and effects by id. Music and effects can be switched off; the device remembers it.
class AudioManager final : public BaseManager {
 public:
  // Where the switches are stored: a number up to 100 is off.
  static constexpr std::string_view AUDIO_BACKMUSIC_ID = "audioBackMusic";
  static constexpr std::string_view AUDIO_EFFECTMUSIC_ID = "audioEffectMusic";

  void playAudio(std::int32_t cfgId);  // what is asked for several times at once sounds once
  void stopAudio(std::int32_t cfgId);
  // The row's first file alone, without its group, stop group or steps, and each time.
  void playAudio2(std::int32_t cfgId);
  void stopAudio2(std::int32_t cfgId);
  void stopAllAudio();
  void stopAudioByType(AudioType audioType);

  static bool hasMusic();   // whether the table of sounds names any
  void checkAudioIsOpen();  // after the switches were stored
  bool isEffectOpen() const { return _session->openEffect; }
  void pauseEffect(bool paused) { _session->pauseEffect = paused; }  // nothing starts meanwhile
  std::int32_t getCurMusicId() const { return _session->curMusicId; }
  void playCurMusic() { playAudio(_session->curMusicId); }

 private:
  // A sound effect that is playing, and how far it has come through its steps.
  struct Playing {
    double start = 0;
    std::size_t step = 0;  // the last one carried out
  };
  struct Session {
    bool openMusic = isOpen(music), openEffect = isOpen(effect);
    bool pauseEffect = false;
    std::int32_t curMusicId = 0;
    std::map<std::int32_t, Playing> playing;
    std::map<std::int32_t, double> lastAsked;
    std::map<std::int32_t, engine::Audio::Handle> handles;  // of what each effect started last
  };
  static bool isOpen(AudioType audioType);

  void registerAll() override;
  bool mayPlay(const gameAudioCfg* row) const;
  void stopEffect(std::int32_t cfgId);
  void playAudioDT();
  bool advance(const gameAudioCfg& row, Playing& playing);  // false: it has ended

  PerLogin<Session> _session{this};
  std::set<std::int32_t> _starting, _stopping;
};

}  // namespace kite
