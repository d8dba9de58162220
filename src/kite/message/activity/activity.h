#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace kite {

struct ActHotUpdateInfoReq {};

struct HotUpdateFile {
  std::string fileName;
  std::string content;
};

struct ActHotUpdateInfoRsp {
  std::vector<HotUpdateFile> infoList;
};

struct ActIconInfo {
  std::int32_t id = 0;
  std::int32_t status = 0;  // 0 ended, 1 running
  std::int32_t num = 0;     // rewards that can be claimed
  std::int32_t dangCi = 0;
  std::int64_t param = 0;
  std::int64_t time1 = 0;  // start, end of play and end, in server seconds
  std::int64_t time2 = 0;
  std::int64_t time3 = 0;
};

struct ActStateListReq {};

struct ActStateListRsp {
  std::vector<ActIconInfo> infoList;
};

}  // namespace kite
