#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

namespace Code {
constexpr std::int32_t ResearchRuns = 21450;
constexpr std::int32_t AtHighestLevel = 21451;
constexpr std::int32_t AgentIsOut = 21452;
constexpr std::int32_t NoMissionsLeft = 21453;
}  // namespace Code

// The state of one technology or agent.
struct ResearchListInfo {
  enum Type : std::int32_t { Technology = 1, Agent };
  enum Status : std::int32_t { Idle, OnMission, Researching, Back };

  std::int32_t type = 0;
  std::int32_t id = 0;
  std::int32_t lv = 0;
  std::int32_t status = Idle;
  std::int32_t isHelped = 0;
  std::int64_t beginTime = 0;  // in server seconds; a speed-up moves it back
  std::int64_t totalTime = 0;
};

struct ResearchListReq {};

struct ResearchListRsp {
  std::int32_t agentRemainNum = 0;
  std::vector<ResearchListInfo> researchList;
  std::vector<std::int32_t> scientistList;
};

struct ResearchListNotify {
  std::vector<ResearchListInfo> researchList;
};

struct ResearchTechReq {
  std::int32_t skillId = 0;
};

// Finishes the research at once, for gold.
struct ResearchTechSpeedReq {
  std::int32_t id = 0;
};

struct ResearchTechCancelReq {
  std::int32_t id = 0;
};

struct ResearchAgentReq {
  std::int32_t id = 0;
};

struct ResearchAgentRsp {
  std::int32_t agentRemainNum = 0;
};

struct ResearchReceiveReq {
  std::int32_t id = 0;
};

struct ResearchReceiveRsp {
  std::vector<KeyInt32> rewardList;
};

// Trades intelligence for one of the items that a row of TeShuJiangLiCfg offers.
struct ResearchRewardReq {
  std::int32_t id = 0;
  std::int32_t rewardId = 0;  // the chosen item
  std::int32_t type = 0;      // 0: pays with intelligence, the only way that is offered
};

struct ResearchRewardRsp {
  KeyInt32 reward;
};

struct ActiveScientistReq {
  std::int32_t id = 0;
  std::int32_t useType = 0;  // 1: gold buys the resources that are missing
};

struct ActiveScientistRsp {
  std::int32_t id = 0;
};

}  // namespace kite
