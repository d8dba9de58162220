#include "engine/voice.h"

#include "server/chat/chat.h"
#include "server/deeds.h"

namespace server {

// Ids begin far above those that a client gives to its own recordings.
struct ClipCounter {
  std::int64_t lastId = 1'000'000;
};

// The latest are kept, since the lines that they belong to stay in the history.
struct VoiceClip {
  std::int64_t id = 0;
  std::string bytes;
  RoleId speaker = 0, listener = 0;  // the listener is 0 in a corps
  std::int64_t corpsId = 0;
};

namespace {

constexpr std::size_t mostClips = 100;

bool mayHear(const Player& p, const VoiceClip& clip) {
  return p.id == clip.speaker || p.id == clip.listener ||
         (clip.corpsId != 0 && clip.corpsId == p.role.junTuanId);
}

const Feature voice([] {
  answer<ChatVoiceReq>([](Player& p, auto& m) {
    const bool isPrivate = m.channel == PrivateChannel;
    if ((!isPrivate && m.channel != CorpsChannel) ||
        !engine::unpackVoice(m.contentInfo.voiceData, longestClipSeconds))
      refuse(Code::ClipUnfit);
    checkChatLevel(p, m.channel);
    if (!checkPeer(p, m.channel, m.toId)) return;
    const auto id = ++p.world.shared.get<ClipCounter>().lastId;
    const auto duration = std::clamp(m.contentInfo.duration, 1, longestClipSeconds);
    say(p,
        {.channel = m.channel,
         .toId = m.toId,
         .contentInfo = {.voiceId = id, .duration = duration}},
        Echo::None);
    did(p, Deed::Chatted, 1, m.channel);
    auto clips = p.world.all<VoiceClip>();
    clips.put(id) = {id, std::move(m.contentInfo.voiceData), p.id, isPrivate ? m.toId : 0,
                     isPrivate ? 0 : p.role.junTuanId};
    if (clips.size() > mostClips) clips.erase((*clips.begin()).id);
  });

  answer<ChatVoiceDataReq>([](Player& p, auto& m) {
    const auto* clip = p.world.all<VoiceClip>().find(m.voiceId);
    if (!clip || !mayHear(p, *clip)) return ChatVoiceDataRsp{1, m.voiceId};
    return ChatVoiceDataRsp{0, m.voiceId, clip->bytes};
  });
});

}  // namespace
}  // namespace server
