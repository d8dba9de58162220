#include <gtest/gtest.h>

#include "engine/log.h"
#include "sdk/sdk_stand_in.h"

namespace sdk {
namespace {

TEST(SDKStandIn, SellsNothingBindsNobodyAndKeepsSecretsOutOfTheLog) {
  SDKStandIn phone("4711");
  SDKManager& manager = phone;
  EXPECT_EQ(manager.getUID(), "4711");
  EXPECT_FALSE(manager.isAccessSDK() || manager.isHasApi("fantiShare") || manager.hasPersonView());
  EXPECT_EQ(manager.invokeSDK("pimoIsBind"), "");

  manager.doPay(600, "tag-secret", 6);
  EXPECT_EQ(
      phone.calls.back().arguments,
      (Table{{"amount", "600"}, {"chargeMount", "0"}, {"ext", "tag-secret"}, {"fromType", "6"}}));
  // The name of the call may stand in the log, but the tag passed as ext must not.
  EXPECT_EQ(engine::logCount("doPay"), 1u);
  EXPECT_EQ(engine::logCount("tag-secret"), 0u);

  manager.loadFantiIsBind();
  auto events = manager.takeEvents();
  ASSERT_EQ(events.size(), 1u);
  EXPECT_EQ(events[0].arguments, (Table{{"user_bind", "0"}, {"user_id", "4711"}}));
  // Taking the events empties the queue, so a second call finds nothing.
  EXPECT_TRUE(manager.takeEvents().empty());

  phone.answers["fantiShare"] = "1";
  EXPECT_TRUE(manager.isHasApi("fantiShare"));
}

}  // namespace
}  // namespace sdk
