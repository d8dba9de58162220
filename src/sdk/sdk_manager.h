#pragma once
#include <map>
#include <string>
#include <vector>

namespace sdk {

using Table = std::map<std::string, std::string>;  // arguments by name, numbers as text too

// An operation that was called, or an event that the phone reports.
struct Call {
  std::string name;
  Table arguments = {};
};

enum class PlayerData { NewRole = 1, Login = 2, LevelChange = 3 };

// The way to the phone's publisher and store services. Which operations exist differs by edition;
// one that does not exist answers nothing.
class SDKManager {
 public:
  virtual ~SDKManager() = default;

  virtual bool isHasApi(const std::string& name) const = 0;
  virtual std::string invokeSDK(const std::string& name, const Table& arguments = {}) = 0;
  void invokeSDKOnGLThread(const std::string& name, const Table& arguments = {}) {
    invokeSDK(name, arguments);
  }
  virtual Table getDeviceInfo() = 0;  // holds at least "deviceId"
  // What the phone reported since the last call: client events by name, and "exitGame".
  virtual std::vector<Call> takeEvents() = 0;

  std::string getUID() { return invokeSDK("getUID"); }
  std::string getChannelId() { return invokeSDK("getChannelId"); }
  std::string getClientUpdateUrl() { return invokeSDK("getClientUpdateUrl"); }
  bool getIsReward() { return yes("getIsReward"); }
  bool isIosReviewServer() { return yes("isIosReviewServer"); }
  bool isAccessSDK() { return yes("isAccessSDK"); }  // whether anything can be paid
  bool hasPersonView() { return yes("hasPersonView"); }

  void switchAccount() { invokeSDK("switchAccount"); }
  void putPlayerData(PlayerData kind) { give("putPlayerData", "kind", int(kind)); }
  void loadFantiIsBind() { invokeSDK("loadFantiIsBind"); }  // answered by REAL_BIND_STATUS
  void showPersonView() { invokeSDK("showPersonView"); }
  void realNameCallback(int age) { give("realNameCallback", "age", age); }
  void sendPushInfo(const Table& info) { invokeSDK("sendPushInfo", info); }
  void sendLoginTraceTime(int step) { give("sendLoginTraceTime", "step", step); }
  void sendTraceErrMsg(const std::string& text) { invokeSDK("sendTraceErrMsg", {{"text", text}}); }
  void loadFantiEvaluateLink() { invokeSDK("loadFantiEvaluateLink"); }
  void clickBackButton() { invokeSDK("clickBackButton"); }  // the phone's own answer to the key
  void exitGame() { invokeSDK("exitGame"); }
  void doPay(int amount, const std::string& tag, int fromType) {
    invokeSDK("doPay", {{"amount", std::to_string(amount)},
                        {"chargeMount", "0"},
                        {"ext", tag},
                        {"fromType", std::to_string(fromType)}});
  }

 private:
  bool yes(const std::string& name) { return invokeSDK(name) == "1"; }
  void give(const std::string& name, const std::string& argument, int value) {
    invokeSDK(name, {{argument, std::to_string(value)}});
  }
};

}  // namespace sdk
