#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/records.h"

// Red packets, and the horn.
namespace kite {

namespace Code {
constexpr std::int32_t RedPacketGone = 22520;
}  // namespace Code

namespace GameDef {
constexpr std::int32_t ITEM_HORN = 71400001;
}  // namespace GameDef

constexpr std::int32_t fewestPacketShares = 5, mostPacketShares = 10;
constexpr std::int32_t hornLevel = 30;
constexpr std::size_t longestHornText = 30;  // characters

// For whom a packet is. One for a single player travels as BagUseRedpacketReq.
enum RedPacketKind : std::int32_t { CorpsPacket, WorldPacket, PersonalPacket };
// What it holds.
enum RedPacketContent : std::int32_t { GemPacket, GoldPacket };

struct RedPacketEntry {
  std::int64_t redId = 0;
  std::int64_t roleId = 0;  // of the sender; 0: the quiz master
  std::string name;
  std::int32_t head = 0, maoZi = 0, yanJing = 0;
  std::int32_t remainNum = 0;
  std::int32_t status = 0;  // 1: the player has a share of it
};

struct RedPacketGrab {
  std::int64_t roleId = 0;
  std::string name;
  std::int32_t head = 0, maoZi = 0, yanJing = 0;
  std::int64_t num = 0;
  std::int64_t time = 0;
};

struct RedpacketListReq {
  static constexpr std::int32_t openList = 0, onlyRefresh = 1;
  std::int32_t type = openList;
};
struct RedpacketListRsp {
  std::int32_t type = 0;
  std::vector<RedPacketEntry> infoList;
};

struct RedpacketInfoReq {
  std::int64_t redId = 0;
};
struct RedpacketInfoRsp {
  RedPacketEntry info;
  std::int32_t type = GoldPacket;
};

struct RedpacketGradReq {
  std::int64_t redId = 0;
};
struct RedpacketGradRsp {
  RedPacketEntry sender;
  std::int32_t type = GoldPacket;
  std::int32_t ttlNum = 0;  // shares in all
  std::vector<RedPacketGrab> infoList;
  std::int64_t time = 0;       // seconds until the last share was taken
  std::int32_t isGradMax = 0;  // the player may open no more packets today
};

// All shares of a packet that have been taken so far, for those who are looking at the packets.
struct RedpacketSharesNotify {
  std::int64_t redId = 0;
  std::vector<RedPacketGrab> infoList;
  std::int64_t time = 0;  // seconds until the last of them was taken
};

struct RedpacketNotify {
  std::int32_t status = 0;  // 1: a packet waits for the player
};

struct RedpacketSendReq {
  std::int32_t type = CorpsPacket;
  std::int32_t id = 0;      // of the item
  std::int32_t setNum = 1;  // items that go into it
  std::int32_t giveNum = fewestPacketShares;
};
struct RedpacketSendRsp {
  std::int32_t result = 0;  // 0: refused
};

struct BagUseRedpacketReq {
  std::int32_t itemId = 0;
  std::vector<Key64Int32> idList;  // each receiver, with a number of items
};
struct BagUseRedpacketRsp {
  std::int32_t result = 0;  // 1: given
};

struct BagUseSmallHornReq {
  std::int32_t id = 0;
  std::string content;
};
struct BagUseSmallHornRsp {};

}  // namespace kite
