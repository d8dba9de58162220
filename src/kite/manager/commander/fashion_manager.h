#pragma once
#include "kite/config/commander/honors.h"
#include "kite/game/base_manager.h"
#include "kite/message/commander/fashion.h"

namespace kite {

// The commander's looks: uniforms, which are bought for some days, name frames and chat bubbles.
class FashionManager final : public BaseManager {
 public:
  std::int32_t getCurFashionId() const { return _skins->inUse; }  // 0: none
  // In seconds; -1 for a uniform that is not owned. One that the server told with 0 stays at 0; any
  // other falls below 0 once it has run out.
  double getFashionRemainTime(std::int32_t id) const;
  void reqFashionInfo() { request(FashionInfoReq{}); }
  void reqFashionExchange(std::int32_t id) {
    requestOnce<FashionExchangeRsp>(FashionExchangeReq{id}, id);
  }
  void reqFashionUse(std::int32_t id) { request(FashionUseReq{id}); }

  struct Boxes {
    std::vector<ChatBox> owned;
    std::int32_t newCount = 0;
  };
  const Boxes& getNameFrames() const { return *_frames; }
  const Boxes& getChatBubbles() const { return *_bubbles; }
  std::int32_t getPlayerBoxRedNum() const { return _frames->newCount + _bubbles->newCount; }
  std::int32_t getPlayerNameBoxResult() const { return *_lastResult; }
  static const liaotianqipaoCfg* getBubbleFrameCfg(std::int32_t id) {
    return config<liaotianqipaoCfg>().find(id);
  }
  void reqPlayerNameBoxInfoReq() { request(PlayerNameBoxInfoReq{}); }
  void reqPlayerNameBoxSetReq(std::int32_t boxId) { request(PlayerNameBoxSetReq{boxId}); }
  void reqPlayerNameBoxAffirmReq(std::int32_t boxId) { request(PlayerNameBoxAffirmReq{boxId}); }
  void reqPlayerChatBoxInfoReq() { request(PlayerChatBoxInfoReq{}); }
  void reqPlayerChatBoxSetReq(std::int32_t boxId, std::int32_t type = 0) {
    request(PlayerChatBoxSetReq{boxId, type});
  }
  void reqPlayerChatBoxAffirmReq(std::int32_t boxId) { request(PlayerChatBoxAffirmReq{boxId}); }

 private:
  void registerAll() override;

  struct Skins {
    std::map<std::int64_t, Countdown> owned;
    std::int32_t inUse = 0;
  };
  PerLogin<Skins> _skins{this};
  PerLogin<Boxes> _frames{this}, _bubbles{this};
  PerLogin<std::int32_t> _lastResult{this};
};

}  // namespace kite
