#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/main/main.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/message/login/login.h"
#include "kite/message/role/role.h"

namespace kite {
namespace {

// Ids under which PlayerAttrNotify carries these attributes.
constexpr std::int32_t level = 8, power = 21, vip = 102, rechargeTotal = 314;

struct RoleReportsTest : testing::Test, Client {
  RoleReportsTest() {
    for (const auto* name :
         {"putPlayerData", "fantiEvent", "fantiAdjustEvent", "fantiStandardEvent",
          "fantiAdjustRevenueEvent", "japanEvent", "pimoEventTrack"})
      sdk.answers[name] = "";
    receive(PlayerLoginRes{.guideId = -1});
    open(World{});
  }
  // The events that a message causes, each with its amount if it has one.
  std::string reported(const auto& message) {
    // Drops what the login and earlier messages called, so that the text holds only the effects of
    // this one.
    sdk.calls.clear();
    receive(message);
    std::string events;
    for (auto [name, arguments] : sdk.calls) {
      // The order of the fields puts an amount after its event, as in "finish_purchase 49.99 ".
      for (const auto* field : {"event", "eventName", "name", "amount"})
        if (arguments.contains(field)) events += arguments[field] + ' ';
      if (name == "putPlayerData") events += "level ";
    }
    return events;
  }
};

TEST_F(RoleReportsTest, EachEditionHearsOfItsOwnMilestones) {
  // The rows build on each other: power falls to 50 and then jumps to 1'000'000, which passes two
  // thresholds at once, and both are reported, the lower first.
  const struct {
    const char* edition;
    std::int32_t attribute;
    std::int64_t value;
    const char* events;
  } cases[] = {{"domestic", level, 9, "level "},
               {"japanese", level, 5, ""},
               {"japanese", level, 6, "lv.6 "},
               {"german", level, 9, "commander_9 "},
               {"traditional", level, 7, "level event2 q3mz7p "},
               {"traditional-global", level, 10, "level TYPE_EVENT3_GLOALl "},
               {"traditional", vip, 3, "TYPE_ADD_TO_CARD_ADJSUT "},
               {"traditional-global", vip, 3, ""},
               {"domestic", power, 100'000, ""},
               {"japanese", power, 50, ""},
               {"japanese", power, 1'000'000, "power_100k power_1M "}};
  for (const auto& [edition, attribute, value, events] : cases) {
    useEdition(edition);
    EXPECT_EQ(reported(PlayerAttrNotify{.attrList = {{attribute, value}}}), events)
        << edition << ' ' << attribute;
  }
}

TEST_F(RoleReportsTest, OnlyRealPaymentsAreReportedAndEachThresholdOnce) {
  useEdition("german");
  EXPECT_EQ(reported(ChargeCompleteNotify{4999}), "");
  sdk.answers["isAccessSDK"] = "1";
  // The payment that went unreported above is reported once the SDK answers "1". Cents become
  // whole units: 4999 is sent as 49.99, and 1500 as 15 without decimals.
  EXPECT_EQ(reported(ChargeCompleteNotify{4999}), "purchase_50_100 finish_purchase 49.99 ");
  EXPECT_EQ(reported(ChargeCompleteNotify{1500}), "finish_purchase 15 ");
  useEdition("traditional-global");
  const auto total = [this](std::int64_t cents) {
    return reported(PlayerAttrNotify{.attrList = {{rechargeTotal, cents}}});
  };
  // The first and the last total each pass a threshold. 90'000 lies between them and must not
  // repeat the event of 40'000.
  EXPECT_EQ(total(40'000), "TYPE_CONTENT_VIEW_GLOAL ");
  EXPECT_EQ(total(90'000), "");
  EXPECT_EQ(total(100'000), "TYPE_INITIATED_CHECKOUT_GLOAL ");
}

}  // namespace
}  // namespace kite
