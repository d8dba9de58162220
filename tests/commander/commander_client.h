/*
 * Starts each commander test with a connected, logged-in client, so a test only has to feed it
 * server messages and read what the managers make of them.
 */
#pragma once
#include <gtest/gtest.h>

#include "client.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/unit_properties.h"
#include "kite/message/login/login.h"
#include "kite/message/role/role.h"

namespace kite {

constexpr std::int32_t tank = 11010001, squad = 11020001;

// A client whose player has logged in.
struct CommanderClient : testing::Test, Client {
  CommanderClient() {
    PlayerLoginRes record{.guideId = -1};
    record.playerData.numbers = {{"dengJi", 5}, {"jinBi", 1000}};
    receive(record);
  }
  // The level travels as player attribute 8, so it takes the same path as a change from the
  // server.
  void setLevel(std::int64_t level) { receive(PlayerAttrNotify{{{8, level}}}); }
  // In hundredths, also of a percent.
  static std::int64_t bonusOf(std::int32_t unit, const std::string& name = "gongji") {
    return the<UnitProperties>().bonuses(*config<WuQiCfg>().find(unit)).of(name);
  }
};

}  // namespace kite
