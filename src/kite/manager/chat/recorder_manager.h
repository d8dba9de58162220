#pragma once
#include "engine/audio.h"
#include "engine/voice.h"
#include "kite/event/chat/chat.h"
#include "kite/game/base_manager.h"

namespace kite {

// Records, sends, fetches and plays voice clips. The music pauses meanwhile. Clips lie in the
// record folder, which is emptied at every login.
class RecorderManager final : public BaseManager {
 public:
  bool startRecorder();  // false: there is no microphone
  int getRecordDB() { return _session->microphone ? _session->microphone->level() : 0; }
  void stopRecorder();
  // Nothing if the microphone has heard nothing.
  std::optional<ChatVoiceContentInfo> stopRecorderReturnData(double seconds);
  bool sendClip(const ChatTarget& to, ChatVoiceContentInfo clip);

  // Plays the player's own clip at once, and any other when it has been fetched. False, after a
  // tip, if the clip is still on its way or the chat server can't be reached.
  bool playRecord(std::int64_t voiceId);
  void stopPlaying();
  std::int64_t getPlayingId() const { return _session->playingId; }  // also while it is fetched
  bool isVoiceLoading(std::int64_t voiceId) const { return _session->loading.contains(voiceId); }
  bool isVoiceRead(std::int64_t voiceId) const { return _session->heard.contains(voiceId); }

 private:
  struct Session {
    std::shared_ptr<engine::Microphone> microphone;
    std::set<std::int64_t> loading, heard;
    std::int64_t playingId = 0;
    std::optional<engine::Audio::Handle> sound;
  };

  void registerAll() override;
  void rspChatVoiceData(ChatVoiceDataRsp& answer);
  void play(std::string_view clip);

  PerLogin<Session> _session{this};
  Lasting<std::int64_t> _recordings{this};
};

}  // namespace kite
