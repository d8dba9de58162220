#pragma once
#include <cstdint>
#include <vector>

namespace kite {

struct BattleInfo {
  std::int32_t battleId = 0;
  std::int32_t battleStar = 0;
  std::int32_t isPass = 0;
};

struct ChapterInfo {
  std::int32_t chapterId = 0;
  std::int32_t isPass = 0;
  std::vector<BattleInfo> battleList;
  std::vector<std::int32_t> starRewardFlag;  // one for each star box; not 0: claimed
};

struct ChapterListReq {};

struct ChapterListRsp {
  std::vector<ChapterInfo> chapterList;
};

}  // namespace kite
