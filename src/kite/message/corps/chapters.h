#pragma once
#include "kite/message/corps/corps.h"
#include "kite/message/troop/formation.h"

// The chapters that a corps fights together. What one member destroys stays destroyed for all of
// them until midnight.
namespace kite {

struct CorpsCopy {
  enum State : std::int32_t { Alive = 1, RewardWaits, Claimed };
  std::int32_t id = 0;  // the battle
  std::int32_t state = Alive;
  std::int32_t hisState = 0;         // 1: it was won on some day, which opens the next battle
  std::vector<WeaponUnit> unitList;  // what is left of the enemy; empty while it is untouched
};

struct CorpsChapterRecord {
  std::int32_t chapterId = 0;
  std::int32_t isPass = 0;
  std::vector<CorpsCopy> copyList;
};

struct CorpsChapterInfoReq {};
struct CorpsChapterInfoRsp {
  std::vector<CorpsChapterRecord> chapterList;
};

struct CorpsCopyNotify {
  CorpsCopy corpscopy;
};
struct CorpsChapterNotify {
  std::int32_t chapterId = 0;
};

struct CorpsCopyCounterReq {};
struct CorpsCopyCounterRsp {
  std::int32_t curCount = 0;  // attempts left today
  std::int32_t totalCount = 0;
};

struct CorpsCopyRewardReq {
  std::int32_t id = 0;
};
struct CorpsCopyRewardRsp {
  std::int32_t id = 0;
};

struct CorpsCopyGetAllRewardReq {};
struct CorpsCopyGetAllRewardRsp {};

struct CorpsCopyRewardListReq {};
struct CorpsCopyRewardNotify {
  std::vector<std::int32_t> idList;  // the battles whose rewards wait
};

}  // namespace kite
