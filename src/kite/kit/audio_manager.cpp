/*
 * Plays sounds described by rows of the sound table and keeps their state in the session.
 * playAudio filters a request, resolves groups and stops rivals, then passes music to the engine
 * at once, while an effect only enters `playing`. From there playAudioDT carries each effect
 * through its play times, starting and stopping files whose handles are kept for a later stop.
 * playAudio2 and stopAudio2 go to the engine without that timetable.
 */
#include "kite/kit/audio_manager.h"

#include "engine/settings.h"
#include "engine/storage.h"
#include "kite/data/resources.h"
#include "kite/kit/once.h"

namespace kite {
namespace {

// The interval for playAudioDT: a step that falls due between two passes waits for the next one.
constexpr double passSeconds = 0.15;
constexpr double atOnce = 0.05;  // seconds between two requests

const gameAudioCfg* rowOf(std::int32_t cfgId) { return config<gameAudioCfg>().find(cfgId); }

std::string soundFile(const std::string& name) {
  return resourcePath(the<engine::Settings>().resources, "audio/" + name);
}

}  // namespace

// Stored as a text: nothing, "true" and "false" are on, as is any number above 100.
bool AudioManager::isOpen(AudioType audioType) {
  const auto& key = audioType == music ? AUDIO_BACKMUSIC_ID : AUDIO_EFFECTMUSIC_ID;
  const auto text = the<engine::Storage>().text(key);
  // When no number can be read, strtod leaves `end` at the start of the text; that is how words
  // and an empty text count as on.
  char* end = nullptr;
  const double value = std::strtod(text.c_str(), &end);
  return end == text.c_str() || value > 100;
}

void AudioManager::registerAll() {
  the<SchedulerCaller>().addCaller(*this, "playAudioDT", [this] { playAudioDT(); }, 0, passSeconds);
}

// Switching music off here leaves curMusicId alone, so playCurMusic can start the same music again
// later.
void AudioManager::checkAudioIsOpen() {
  _session->openMusic = isOpen(music);
  _session->openEffect = isOpen(effect);
  if (!_session->openMusic) stopAudioByType(music);
  if (!_session->openEffect) stopAudioByType(effect);
}

bool AudioManager::hasMusic() {
  for (const auto& row : config<gameAudioCfg>())
    if (row.audioType == music && !row.fileName.empty()) return true;
  return false;
}

// The pause refuses music as well as effects, and an id without a row is refused too.
bool AudioManager::mayPlay(const gameAudioCfg* row) const {
  if (!row || _session->pauseEffect) return false;
  return row->audioType == music ? _session->openMusic : _session->openEffect;
}

void AudioManager::playAudio(std::int32_t cfgId) {
  const auto* row = rowOf(cfgId);
  if (!row && cfgId != 0)
    getLang("sound_" + std::to_string(cfgId));  // tests find it among the missing texts
  if (!mayPlay(row)) return;
  // A group may contain itself through its members; the guard ends such a circle at the second
  // entry of the same id.
  const Once once(_starting, cfgId, "sound " + std::to_string(cfgId));
  if (!once) return;
  if (!row->group.empty()) {
    // Each member passes through all the checks of playAudio again; the group's own row makes no
    // sound.
    for (const auto member : row->group) playAudio(member);
    return;
  }
  if (row->audioType == effect) {
    // The time is stored even if the request is then refused. With 10.00 stored, a request at
    // 10.04 is refused, and one at 10.08 as well, because it is measured from 10.04.
    const double now = getTimerS(), last = std::exchange(_session->lastAsked[cfgId], now);
    if (now - last < atOnce) return;  // ten letters at once are no louder than one
  }
  // All stopping has to come before the start below: stopping by type empties `playing`, and
  // stopping a music row ends whatever music is on, so a sound entered earlier would be silenced
  // by its own request.
  if (row->stopOther == 1) stopAudioByType(AudioType(row->audioType));
  for (const auto& other : config<gameAudioCfg>()) {
    const bool sameGroup = row->stopgroup != 0 && other.stopgroup == row->stopgroup;
    if (sameGroup && other.id != cfgId) stopAudio(other.id);
  }
  if (row->audioType == music) {
    _session->curMusicId = cfgId;
    if (!row->fileName.empty()) the<engine::Audio>().playMusic(soundFile(row->fileName[0]), true);
    return;
  }
  // A new entry starts the timetable from the beginning, even if this effect was already under
  // way.
  _session->playing[cfgId] = {getTimerS()};
  // A first step due at 0 would otherwise wait for the next pass.
  if (!row->playTime.empty() && row->playTime[0] < 0.01) playAudioDT();
}

void AudioManager::stopAudio(std::int32_t cfgId) {
  const auto* row = rowOf(cfgId);
  if (!row) return;
  const Once once(_stopping, cfgId, "sound " + std::to_string(cfgId));
  if (!once) return;
  if (!row->group.empty()) {
    for (const auto member : row->group) stopAudio(member);
  } else if (row->audioType == music) {
    if (_session->curMusicId == cfgId) _session->curMusicId = 0;
    the<engine::Audio>().stopMusic(engine::Audio::Release::Unload);
  } else {
    _session->playing.erase(cfgId);
    _session->lastAsked.erase(cfgId);  // it may start again at once
    stopEffect(cfgId);
  }
}

void AudioManager::stopEffect(std::int32_t cfgId) {
  // Taking the handle out of the map first means that it is stopped once; an effect without a
  // handle is left alone.
  if (const auto started = _session->handles.extract(cfgId))
    the<engine::Audio>().stopEffect(started.mapped());
}

void AudioManager::playAudio2(std::int32_t cfgId) {
  const auto* row = rowOf(cfgId);
  if (!mayPlay(row) || row->fileName.empty()) return;
  const auto file = soundFile(row->fileName[0]);
  if (row->audioType == music) return the<engine::Audio>().playMusic(file, true);
  if (row->loop == 1) stopEffect(cfgId);  // nothing could stop the former loop afterwards
  _session->handles[cfgId] = the<engine::Audio>().playEffect(file, row->loop == 1);
}

void AudioManager::stopAudio2(std::int32_t cfgId) {
  const auto* row = rowOf(cfgId);
  if (!row) return;
  if (row->audioType == music) return the<engine::Audio>().stopMusic(engine::Audio::Release::Keep);
  stopEffect(cfgId);
}

void AudioManager::stopAllAudio() {
  stopAudioByType(effect);
  stopAudioByType(music);
}

void AudioManager::stopAudioByType(AudioType audioType) {
  if (audioType == music) return the<engine::Audio>().stopMusic(engine::Audio::Release::Unload);
  // The engine silences every effect, so the three maps are emptied with it. An entry left in
  // `playing` would start its next file at a later pass.
  the<engine::Audio>().stopEffects();
  _session->playing.clear();
  _session->lastAsked.clear();
  _session->handles.clear();
}

void AudioManager::playAudioDT() {
  auto& playing = _session->playing;
  for (auto next = playing.begin(); next != playing.end();) {
    const auto* row = rowOf(next->first);
    // Erasing returns the following entry, so the loop goes on safely after an effect has ended or
    // its row is not found.
    next = row && advance(*row, next->second) ? std::next(next) : playing.erase(next);
  }
}

// Only the latest step that is due acts; those before it are skipped.
bool AudioManager::advance(const gameAudioCfg& row, Playing& playing) {
  const double elapsed = getTimerS() - playing.start;
  // Counts the play times that have passed. Odd steps start a file and even ones stop it: with
  // times 0, 2 and 5, step 1 starts file 0, step 2 stops it after two seconds, and step 3 starts
  // file 1.
  std::size_t step = row.playTime.size();
  while (step > 0 && row.playTime[step - 1] > elapsed) --step;
  // Nothing new is due. A row without play times ends here, without a sound.
  if (step == 0 || step == playing.step) return !row.playTime.empty();
  playing.step = step;
  if (step % 2 == 0) {
    stopEffect(row.id);
  } else if (const std::size_t file = step / 2; file < row.fileName.size()) {
    _session->handles[row.id] =
        the<engine::Audio>().playEffect(soundFile(row.fileName[file]), false);
  }
  if (step < row.playTime.size()) return true;
  // A loop begins again with a fresh clock and step 0. Otherwise the entry goes, but the handle
  // stays, so stopAudio can still end the last file.
  if (row.loop != 0) playing = {getTimerS()};
  return row.loop != 0;
}

}  // namespace kite
