#include "engine/voice.h"

#include "server/chat/chat.h"
#include "server/deeds.h"

namespace server {

// Ids begin far above those that a client gives to its own recordings.
struct ClipCounter {
  std::int64_t lastId = 1'000'000;
};

namespace {

constexpr std::size_t mostClips = 100;

struct Clip {
  std::string bytes;
  RoleId speaker, listener;  // the listener is 0 in a corps
  std::int64_t corpsId;
};

// Voices are only relayed: the latest clips stay in memory and are never saved.
std::map<std::int64_t, Clip> clips;

bool mayHear(const Player& p, const Clip& clip) {
  return p.id == clip.speaker || p.id == clip.listener ||
         (clip.corpsId != 0 && clip.corpsId == p.role.junTuanId);
}

const Feature voice([] {
  atStart([](World&) { clips.clear(); });

  answer<ChatVoiceReq>([](Player& p, auto& m) {
    const bool isPrivate = m.channel == PrivateChannel;
    if ((!isPrivate && m.channel != CorpsChannel) ||
        !engine::unpackVoice(m.contentInfo.voiceData, longestClipSeconds))
      refuse(Code::ClipUnfit);
    checkChatLevel(p, m.channel);
    const auto id = ++p.world.shared.get<ClipCounter>().lastId;
    const auto duration = std::clamp(m.contentInfo.duration, 1, longestClipSeconds);
    say(p,
        {.channel = m.channel,
         .toId = m.toId,
         .contentInfo = {.voiceId = id, .duration = duration}},
        Echo::None);
    did(p, Deed::Chatted, 1, m.channel);
    clips[id] = {std::move(m.contentInfo.voiceData), p.id, isPrivate ? m.toId : 0,
                 isPrivate ? 0 : p.role.junTuanId};
    if (clips.size() > mostClips) clips.erase(clips.begin());
  });

  answer<ChatVoiceDataReq>([](Player& p, auto& m) {
    const auto found = clips.find(m.voiceId);
    if (found == clips.end() || !mayHear(p, found->second)) return ChatVoiceDataRsp{1, m.voiceId};
    return ChatVoiceDataRsp{0, m.voiceId, found->second.bytes};
  });
});

}  // namespace
}  // namespace server
