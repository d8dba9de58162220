/*
 * Gives tests a client that is already logged in. Town fills a login record with attributes and
 * buildings and receives it as if the server had sent it, so the managers hold their data before a
 * test's first step. The free functions make building records to hand to it.
 */
#pragma once
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/build/build.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/message/commander/breakthrough.h"
#include "kite/message/login/login.h"
#include "kite/rule/commander/breakthrough.h"

namespace kite {

// A client with a base. Its player is rich and has one builder, unless the attributes differ.
struct Town : Client {
  explicit Town(std::vector<BuildingRecord> buildings, std::vector<NameInt64> attributes = {},
                PlayerLoginRes record = {.guideId = -1}) {
    constexpr std::int64_t plenty = 4'000'000'000;
    auto& numbers = record.playerData.numbers;
    numbers = {{"jianZaoDL", 1}, {"dengJi", 5},    {"tie", plenty},
               {"you", plenty},  {"tong", plenty}, {"gui", plenty}};
    // Later entries have to win over the defaults: a test that passes {"tie", 0} leaves two
    // entries for "tie" and counts on having no iron.
    numbers.insert(numbers.end(), attributes.begin(), attributes.end());
    for (auto& building : buildings) building.leftTime.at = getTimerS();  // by this client's clock
    record.buildData = std::move(buildings);
    receive(record);
  }
  void complete(Chain chain) {
    receive(CommandTuPoTaskListRsp{.taskList = {{std::int32_t(chain), 1}}});
  }

  BuildManager& base = the<BuildManager>();
};

inline BuildingRecord centre(std::int32_t lv) {
  return {.id = ControlCentre, .type = ControlCentreType, .lv = lv};
}
inline BuildingRecord factory(std::int32_t lv, std::int64_t left = 0, std::int32_t isTuPo = None) {
  return {.id = 102, .type = 2, .lv = lv, .leftTime = {left}, .isTuPo = isTuPo};
}

}  // namespace kite
