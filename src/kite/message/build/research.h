#pragma once
#include <cstdint>
#include <vector>

namespace kite {

struct ResearchListInfo {
  std::int32_t type = 0;  // 1 technology, else agent
  std::int32_t id = 0;
  std::int32_t lv = 0;
  std::int32_t status = 0;
  std::int32_t isHelped = 0;
  std::int64_t beginTime = 0;  // in server seconds
};

struct ResearchListReq {};

struct ResearchListRsp {
  std::int32_t agentRemainNum = 0;
  std::vector<ResearchListInfo> researchList;
  std::vector<std::int32_t> scientistList;
};

}  // namespace kite
