#include "sdk/sdk_stand_in.h"

#include "engine/log.h"

namespace sdk {

std::string SDKStandIn::invokeSDK(const std::string& name, const Table& arguments) {
  // Screens ask many questions, which would hide all else in the log. Arguments name the player.
  if (!name.starts_with("is") && !name.starts_with("get")) engine::logRoutine("SDK: " + name);
  calls.push_back({name, arguments});
  if (calls.size() > 100) calls.pop_front();
  if (name == "exitGame") _events.push_back({name});
  if (name == "loadFantiIsBind")
    _events.push_back(
        {"REAL_BIND_STATUS",
         {{"user_id", answers["getUID"]}, {"user_bind", answers[name] == "1" ? "1" : "0"}}});
  auto answer = answers.find(name);
  return answer == answers.end() ? std::string() : answer->second;
}

}  // namespace sdk
