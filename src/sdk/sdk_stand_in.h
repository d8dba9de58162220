#pragma once
#include <deque>

#include "sdk/sdk_manager.h"

namespace sdk {

// Serves where no phone does: there is no store and no account is bound. It notes what is called
// and answers by a table, whose operations are those that exist.
class SDKStandIn : public SDKManager {
 public:
  explicit SDKStandIn(const std::string& userId) : answers{{"getUID", userId}} {}

  bool isHasApi(const std::string& name) const override { return answers.contains(name); }
  std::string invokeSDK(const std::string& name, const Table& arguments = {}) override;
  Table getDeviceInfo() override { return {{"deviceId", "desktop-" + getUID()}}; }
  std::vector<Call> takeEvents() override { return std::exchange(_events, {}); }

  Table answers;
  std::deque<Call> calls;  // the last hundred

 private:
  std::vector<Call> _events;
};

}  // namespace sdk
