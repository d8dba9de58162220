#pragma once
#include <cstdint>

#include "kite/message/bag/red_packet.h"

// The windows of red packets and of the horn.
namespace kite {

// For whom a red packet is.
struct RedPackTypeMod {
  ItemData info;
  std::int64_t id = 0;  // of the role that gets it; 0: not chosen yet
};
// Fills a packet and sends it.
struct RedSendMod {
  ItemData itemInfo;
  std::int32_t type = CorpsPacket;
  std::int64_t roleId = 0;  // of a personal packet
};
// Hands packets to chosen corps members or friends.
struct GiveRedPacketsMod {
  ItemData info;
};

struct RedPacketListMod {};
struct GrabRedPacketMod {
  RedpacketInfoRsp packet;
};
struct GrabResultMod {
  RedpacketGradRsp result;
};

// One short text for everybody: with a horn, or with item 0 as the notice of a city office.
struct SmallHornMod {
  std::int32_t itemId = GameDef::ITEM_HORN;
  std::int32_t officeId = 0, noticesLeft = 0;
};

namespace EventName {

// The city's manager sends this notice, and closes the horn window when it has gone out.
struct SEND_OFFICE_NOTICE {
  std::int32_t officeId;
  std::string context;
};

}  // namespace EventName
}  // namespace kite
