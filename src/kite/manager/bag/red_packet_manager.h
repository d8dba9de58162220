#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/bag/red_packet.h"

namespace kite {

// The red packets that the player was last told of, and the requests that send and open them.
class RedPacketManager final : public BaseManager {
 public:
  static constexpr std::int32_t helperTopic = 2039;  // the assistant lists the player's packets

  const std::vector<RedPacketEntry>& getRedPacketList() const { return *_list; }
  std::int32_t getRedPacketIconState() const { return *_iconState; }
  bool isOpened(std::int64_t id) const;                                      // by the player
  bool hasExpired(std::int64_t id) const { return _expired->contains(id); }  // as a tap has shown
  static std::vector<ItemData> getOwnedPackets();                            // in the bag

  void reqRedpacketListReq(std::int32_t openType) { request(RedpacketListReq{openType}); }
  void reqRedpacketInfoReq(std::int64_t id) {
    *_asked = id;
    request(RedpacketInfoReq{id});
  }
  void reqRedpacketGradReq(std::int64_t id) {
    requestOnce<RedpacketGradRsp>(RedpacketGradReq{id}, id);
  }
  void reqRedpacketSendReq(const RedpacketSendReq& packet) {
    requestOnce<RedpacketSendRsp>(packet);
  }
  void reqBagUseRedpacketReq(std::int32_t itemId, std::vector<Key64Int32> idList) {
    requestOnce<BagUseRedpacketRsp>(BagUseRedpacketReq{itemId, std::move(idList)});
  }
  void reqBagUseSmallHornReq(std::int32_t id, std::string content) {
    requestOnce<BagUseSmallHornRsp>(BagUseSmallHornReq{id, std::move(content)});
  }

 private:
  void registerAll() override;
  void rspRedpacketGradRsp(RedpacketGradRsp& answer);

  PerRole<std::vector<RedPacketEntry>> _list{this};
  PerRole<std::set<std::int64_t>> _opened{this}, _expired{this};
  PerLogin<std::int64_t> _asked{this};  // the packet that was last looked at
  PerLogin<std::int32_t> _iconState{this};
};

}  // namespace kite
