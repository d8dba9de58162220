/*
 * Moves voice clips between the microphone, the record folder, the chat server and the audio
 * player. A recording is cut, packed and saved under a new id, then sent and shown in the chat
 * like a received message. Playback takes the player's own clip from its file or asks the server
 * and waits for rspChatVoiceData(). The session's playingId ties these steps together: an answer
 * is played only if its clip is still the chosen one.
 */
#include "kite/manager/chat/recorder_manager.h"

#include "engine/files.h"
#include "kite/event/event_name.h"
#include "kite/event/role/role.h"
#include "kite/kit/audio_manager.h"
#include "kite/manager/chat/chat_manager.h"

namespace kite {
namespace {

constexpr std::int64_t firstRecordId = 1000;
constexpr auto recordFolder = "record", playedFile = "record/playing.wav";
constexpr auto playTimer = "PlayerVoiceAnm";

// Nothing on a device that keeps no files.
const engine::Files* files() { return Game::current().find<engine::Files>(); }

bool write(const std::string& path, std::string_view bytes) {
  return files() && files()->write(path, bytes);
}

// Prefix self_ and id 1003 give record/self_1003.mp4.
std::string clipFile(const char* prefix, std::int64_t voiceId) {
  return std::string(recordFolder) + "/" + prefix + std::to_string(voiceId) + ".mp4";
}

}  // namespace

void RecorderManager::registerAll() {
  on<ChatVoiceDataRsp>(&RecorderManager::rspChatVoiceData);
  on<EventName::ROLE_ID_INIT>([] {
    if (files()) files()->remove(recordFolder);
  });
  addEvent<EventName::NET_CONNECT_CLOSED>(
      [this] {
        // This check must come before the set is cleared, since isVoiceLoading() looks there. A
        // clip that is already sounding plays on.
        if (isVoiceLoading(getPlayingId())) stopPlaying();
        _session->loading.clear();  // their answers will never come
      },
      {.channel = ChatNet::channel});
}

// Playback ends first, which may bring the music back; the music is then stopped only if a
// microphone was opened.
bool RecorderManager::startRecorder() {
  stopPlaying();
  _session->microphone = engine::Microphone::open(longestClipSeconds);
  if (_session->microphone) the<AudioManager>().stopAudioByType(music);
  return _session->microphone != nullptr;
}

// The exchange makes a second call do nothing, so the music resumes once per recording.
void RecorderManager::stopRecorder() {
  if (std::exchange(_session->microphone, nullptr)) the<AudioManager>().playCurMusic();
}

std::optional<ChatVoiceContentInfo> RecorderManager::stopRecorderReturnData(double seconds) {
  if (!_session->microphone) return {};
  // This is a view into the microphone's samples, so they must be packed before stopRecorder()
  // lets the microphone go.
  const std::span<const std::int16_t> heard = _session->microphone->recorded();
  // Samples beyond the given time are cut off. For 2.5 seconds, 2.5 times voiceRate samples are
  // kept at most, and the duration is shown as 2.
  const auto held = std::size_t(seconds * engine::voiceRate);
  ChatVoiceContentInfo clip{
      .voiceData = engine::packVoice(heard.first(std::min(heard.size(), held))),
      .duration = std::min(std::int32_t(seconds), longestClipSeconds),
      .sendTime = std::int64_t(getServerTime())};
  stopRecorder();
  // An empty recording uses up no id and leaves no file.
  if (clip.voiceData.empty()) return {};
  clip.voiceId = firstRecordId + (*_recordings)++;
  write(clipFile("self_", clip.voiceId), clip.voiceData);
  return clip;
}

bool RecorderManager::sendClip(const ChatTarget& to, ChatVoiceContentInfo clip) {
  auto& chat = the<ChatManager>();
  // Built before the clip is moved into the request. It carries the id and duration but no sound,
  // which playRecord() finds by the id.
  const ChatData own{
      .channel = to.channel,
      .toId = to.roleId,
      .toName = to.roleName,
      .senderInfo = ChatManager::createChatPlayerInfo(),
      .contentInfo = {
          .sendTime = clip.sendTime, .voiceId = clip.voiceId, .duration = clip.duration}};
  if (!chat.checkConnection() ||
      !the<ChatNet>().send(ChatVoiceReq{to.channel, to.roleId, own.senderInfo, std::move(clip)}))
    return false;
  chat.receive(own);
  return true;
}

bool RecorderManager::playRecord(std::int64_t voiceId) {
  if (isVoiceLoading(voiceId)) {
    showTip("codeWord_41");
    return false;
  }
  const auto own = files() ? files()->readWritable(clipFile("self_", voiceId)) : std::nullopt;
  if (voiceId <= 0 || (!own && !the<ChatManager>().checkConnection())) return false;
  // stopPlaying() resets playingId, so the new id is set after it.
  stopPlaying();
  _session->playingId = voiceId;
  if (own) {
    _session->heard.insert(voiceId);
    play(*own);
  } else {
    _session->loading.insert(voiceId);
    the<ChatNet>().send(ChatVoiceDataReq{voiceId});
  }
  return true;
}

void RecorderManager::rspChatVoiceData(ChatVoiceDataRsp& answer) {
  // Drops an answer nobody waits for, such as one whose request was forgotten when the connection
  // closed.
  if (_session->loading.erase(answer.voiceId) == 0) return;
  _session->heard.insert(answer.voiceId);
  // If clip 5 is requested and then clip 6, the answer for 5 marks it as heard but stays silent.
  if (answer.voiceId != getPlayingId()) return;  // the player has turned to something else
  if (answer.result == 0) write(clipFile("", answer.voiceId), answer.voiceData);
  play(answer.result == 0 ? answer.voiceData : "");
}

void RecorderManager::play(std::string_view clip) {
  const auto samples = engine::unpackVoice(clip, longestClipSeconds);
  if (!samples || !write(playedFile, engine::waveFile(*samples))) {
    _session->playingId = 0;
    return showTip("chat_voice_gone");
  }
  the<AudioManager>().stopAllAudio();
  auto& audio = the<engine::Audio>();
  // All clips are played from the same path, so the sound loaded from it before is unloaded first.
  audio.unload(files()->writable(playedFile));
  _session->sound = audio.playEffect(files()->writable(playedFile), false);
  // The timer outlasts the clip by 0.2 seconds: three seconds of samples end after 3.2, and
  // stopPlaying() then brings the music back.
  addCaller(
      playTimer, [this] { stopPlaying(); }, 1, double(samples->size()) / engine::voiceRate + 0.2);
}

void RecorderManager::stopPlaying() {
  // Without this, the timer of an earlier clip could cut off the next one.
  removeCaller(playTimer);
  _session->playingId = 0;
  // While a clip is only being fetched there is no sound, and the music is left alone.
  if (const auto sound = std::exchange(_session->sound, std::nullopt)) {
    the<engine::Audio>().stopEffect(*sound);
    the<AudioManager>().playCurMusic();
  }
}

const ManagerRow<RecorderManager> recorderManagerRow;

}  // namespace kite
