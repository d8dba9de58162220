#pragma once
#include <vector>

#include "kite/message/records.h"

// Weapon parts. They lie in the equipment bag, so every change arrives as a BagChangeNotify.
namespace kite {

namespace Code {
constexpr std::int32_t PartBagFull = 21550;
constexpr std::int32_t PartIsWorn = 21551;
constexpr std::int32_t NothingToCompose = 21552;
}  // namespace Code

struct EquipStrengthReq {
  std::int32_t pos = 0;
  std::int32_t costNum = 0;  // stabilizers, each of which raises the chance
};

struct EquipStrengthRsp {
  std::int32_t result = 0;  // 1: the level rose; 0: the attempt failed
};

struct EquipDiyReq {
  std::int32_t pos = 0;
  std::int32_t useType = 0;  // 1: a blueprint keeps the strengthen level
};

struct EquipDiyRsp {};

struct EquipAdvanceReq {
  std::int32_t pos = 0;
};

struct EquipAdvanceRsp {};

// Makes one part from the chips at `pos`, or all that the chips of some qualities are enough for.
struct EquipComposeReq {
  std::int32_t pos = 0;
  std::vector<std::int32_t> batchList;
  std::int32_t useType = 0;  // 1: universal chips make up for missing ones
};

struct EquipComposeRsp {
  std::vector<KeyInt32> rewardList;
};

// Takes apart `count` of what lies at `pos`, or everything at the positions of `indexList`.
struct EquipDecomposeReq {
  std::int32_t pos = 0;
  std::vector<std::int32_t> batchList;  // the qualities that those positions must have
  std::vector<std::int32_t> indexList;
  std::int32_t equipType = 0;  // the tab of the bag: parts or chips
  std::int32_t count = 0;
};

struct EquipDecomposeRsp {
  std::vector<KeyInt32> rewardList;
};

// Puts a part of the bag on, or takes a worn one off.
struct EquipWearReq {
  std::int32_t pos = 0;
};

struct EquipWearRsp {};

struct BagAddEquipCapReq {};

struct BagAddEquipCapRsp {
  std::int32_t result = 0;
  std::int32_t equipCap = 0;
};

enum RecastType : std::int32_t { PlainRecast = 1, ExpertRecast };

struct EquipRecastReq {
  std::int32_t pos = 0;
  std::int32_t type = PlainRecast;
};

// The extras that were rolled. The part keeps its old ones until they are saved, and these
// meanwhile in its extList2.
struct EquipRecastRsp {
  std::int32_t pos = 0;
  std::vector<std::int32_t> extList;
};

struct EquipRecastSaveReq {
  std::int32_t pos = 0;
};

struct EquipRecastSaveRsp {};

struct EquipRecastAutoStartReq {
  std::int32_t pos = 0;
  std::int32_t type = PlainRecast;
  std::int32_t times = 0;
  std::int32_t stopFlag = 0;  // 1: stop at the first better result
};

// One round of an automatic recast. A better result is saved at once.
struct EquipRecastAutoReq {
  std::int32_t pos = 0;
};

struct EquipRecastAutoStopReq {};

// Answers the start, every round and the stop of an automatic recast.
struct EquipRecastAutoRsp {
  std::int32_t left = 0;  // rounds
  std::int32_t improved = 0;
};

struct EquipRecastEgInfoNotify {
  std::int64_t score = 0;  // the engineer's proficiency
};

struct EquipAttrShiftReq {
  std::vector<std::int32_t> posList;  // the part that gives its levels, and the one that gets them
};

struct EquipAttrShiftRsp {};

}  // namespace kite
