#pragma once
#include <cstdint>
#include <string>

namespace kite {

struct ChatServerInfoReq {};

struct ChatServerInfoRsp {
  std::int32_t port = 0;
};

struct ChatGroupInfo {
  std::int64_t groupId = 0;
  std::string groupName;
  std::int32_t groupPosition = 0;
};

// Who speaks, as everybody sees it.
struct ChatPlayerInfo {
  std::int64_t playerId = 0;
  std::int32_t level = 0;
  std::int32_t vipLevel = 0;
  std::string name;
  std::int32_t junxian = 0;
  ChatGroupInfo groupInfo;
  std::int32_t headerId = 0;
  std::int32_t guajianId = 0;
  std::int32_t maoziId = 0;
  std::int32_t yanjingId = 0;
  std::int32_t biankuangId = 0;
  std::int32_t isInstructor = 0;
  std::int32_t isLeader = 0;
  std::string gjName;
  std::int32_t isTupo = 0;
  std::int32_t pubCityId = 0;
  std::int32_t chatBoxId = 0;
};

struct ChatRegisterReq {
  std::int32_t isFirst = 0;
  std::int32_t lggId = 0;
  ChatPlayerInfo playerInfo;
  std::int32_t transAuto = 0;
  std::string deviceId;
};

}  // namespace kite
