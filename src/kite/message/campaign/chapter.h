#pragma once
#include <cstdint>
#include <vector>

// The campaign: what the player has won, the star boxes, and the attempts of a day.
namespace kite {

namespace Code {
constexpr std::int32_t BattleClosed = 22101;
constexpr std::int32_t NoAttempts = 22102;
constexpr std::int32_t NoMoreAttemptsSold = 22103;
constexpr std::int32_t TooFewStars = 22104;
constexpr std::int32_t BoxClaimed = 22105;
constexpr std::int32_t EnemyDestroyed = 22140;
constexpr std::int32_t BattleWon = 22109;
}  // namespace Code

struct BattleInfo {
  std::int32_t battleId = 0;
  std::int32_t battleStar = 0;
  std::int32_t isPass = 0;
};

struct ChapterInfo {
  std::int32_t chapterId = 0;
  std::int32_t isPass = 0;
  std::vector<BattleInfo> battleList;        // only those that were won
  std::vector<std::int32_t> starRewardFlag;  // one for each star box; not 0: claimed
};

struct ChapterListReq {};

struct ChapterListRsp {
  std::vector<ChapterInfo> chapterList;
};

struct ChapterFinishNotify {
  std::int32_t chapterId = 0;
};

// A chapter of the corps is passed.
struct ChapterInfoNotify {
  std::int32_t chapterId = 0;
};

struct ChapterStarRewardReq {
  std::int32_t chpId = 0;
  std::int32_t index = 0;  // box 1 to 3
};

struct ChapterStarRewardRsp {
  std::int32_t chpId = 0;
  std::int32_t index = 0;
};

// Today's attempts at the chapters of a type.
struct ChapterCountInfo {
  std::int32_t typeId = 0;
  std::int32_t curCount = 0;  // left
  std::int32_t totalCount = 0;
  std::int32_t curBuyCount = 0;  // purchases
};

struct ChapterCountReq {};

struct ChapterCountRsp {
  std::vector<ChapterCountInfo> chapterCountList;
};

struct ChapterCountNotify {
  ChapterCountInfo countInfo;
};

struct ChapterCountBuyReq {
  std::int32_t chapterId = 0;  // despite its name, the type of the chapters
};

struct ChapterCountBuyRsp {};

// Which list the explore page shows: 1 explore chapters, 2 foggy ones.
struct ChapterFoggyStateReq {
  std::int32_t index = 0;
};

struct ChapterFoggyStateRsp {
  std::int32_t index = 0;
};

}  // namespace kite
