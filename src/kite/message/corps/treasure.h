#pragma once
#include "kite/message/corps/corps.h"

// The corps treasure: chests that a member digs up and another member helps to open.
namespace kite {

namespace Code {
constexpr std::int32_t TreasureGone = 22432;
constexpr std::int32_t TooManyTreasures = 22433;
}  // namespace Code

struct TreasureChest {
  enum Status : std::int32_t { Waiting = 1, Opening, Ready };
  std::int64_t uid = 0;
  std::int32_t treasureId = 0;  // its kind
  std::int32_t status = Waiting;
  Countdown vanishRemainingTime;
  Countdown finishRemainingTime;
  std::int64_t startTime = 0;
  std::int64_t ownerId = 0;
  std::string ownerName, helperName;
  bool asked = false;  // its owner has asked for help
  Local<std::int32_t> color;
};

struct CorpsTreasureInfoReq {};
struct CorpsTreasureInfoRsp {
  Countdown nextRefreshSec;
  std::int32_t reFreshNum = 0;  // paid refreshes today
  std::int32_t helpNum = 0;     // helps left today
  std::int32_t helpingCount = 0;
  std::int32_t exploringCount = 0;
  std::int32_t exploreNum = 0;  // explorations left today
};

enum TreasureList : std::int32_t { CorpsChests = 1, MyChests, HelpChests };
struct CorpsTreasureListReq {
  std::int32_t type = CorpsChests;
};
struct CorpsTreasureListRsp {
  std::int32_t type = CorpsChests;
  std::vector<TreasureChest> treasureList;
};

enum TreasureAction : std::int32_t {
  ExploreChest = 1,
  HelpWithChest,
  ClaimChest,
  RefreshChests,
  HurryChest,
  AskHelpWithChest,
};
struct CorpsTreasureOperaReq {
  std::int32_t type = 0;
  std::int64_t uid = 0;
  std::int32_t treasureId = 0;
  std::int64_t ownerId = 0;
};
struct CorpsTreasureOperaRsp {
  std::int32_t type = 0;
  std::int32_t result = 0;
  std::int32_t treasureId = 0;
};

}  // namespace kite
