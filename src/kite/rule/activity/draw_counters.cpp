#include "kite/rule/activity/draw_counters.h"

#include "kite/core/sum.h"
#include "kite/rule/activity/ids.h"

namespace kite::activity {
namespace {

// The parameters of the detail that the answer's fields stand for.
struct Carried {
  int param1 = 0, param2 = 0, wuZi = 0;
};

constexpr std::int32_t cardFlip = 12034, timeShip = GameDef::YYHD_TIME_SHIP, tankWheel = 12083,
                       nineCards = 12169;

bool hasChestPoints(std::int32_t id) { return id == 12103 || id == 12114 || id == 12190; }

Carried carriedBy(const ActLotteryRsp& answer) {
  if (hasChestPoints(answer.id)) return {answer.type >= 1 && answer.type <= 3 ? answer.type : 0};
  switch (answer.id) {
    case 12012:
    case 12018:
    case tankWheel:
    case 12118:
      return {.param2 = 2};
    case 12013:
    case 12160:
      return {3, 4};
    case cardFlip:
      return {2, 4};
    case timeShip:
      return {2, 3};
    case 12058:
    case 12066:
    case 12076:
    case 12100:
    case 12104:
    case 12133:
    case 12170:
    case 12171:
    case 12188:
    case 12203:
      return {1, 2};
    case nineCards:
      return {.wuZi = answer.type != 1};
    case 12193:
    case 12207:
      return {.wuZi = 1};
    default:
      return {};
  }
}

// The parts of the time ship have a row each.
void addParts(const std::vector<ActItem>& items, std::vector<ActDetailRow>& rows) {
  for (const auto& [itemId, count] : items)
    for (auto& row : rows)
      if (row.index == itemId) addFitted(row.value, double(count));
}

}  // namespace

void copyIntoDetail(const ActLotteryRsp& answer, ActivityState& state) {
  const Carried carried = carriedBy(answer);
  state.setParam(carried.param1, answer.param1);
  state.setParam(carried.param2, answer.param2);
  state.setParam(carried.wuZi, answer.wuZi);
  if (answer.id == cardFlip) state.detail.param1 = answer.type;
  if (answer.id == tankWheel) addFitted(state.detail.param3, double(answer.wuZi));
  if (answer.id == timeShip) addParts(answer.itemList, state.detail.detailList);
  if (hasChestPoints(answer.id) && answer.num == 1) state.detail.param4 = 0;  // the free draw
}

void copyIntoAnswer(const ActivityState& state, ActLotteryRsp& answer) {
  const Carried carried = carriedBy(answer);
  if (carried.param1 != 0) answer.param1 = state.param(carried.param1);
  if (carried.param2 != 0) answer.param2 = state.param(carried.param2);
  if (carried.wuZi != 0) answer.wuZi = state.param(carried.wuZi);
}

}  // namespace kite::activity
