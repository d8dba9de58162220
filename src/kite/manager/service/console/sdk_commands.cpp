#include "engine/files.h"
#include "engine/settings.h"
#include "kite/event/login/login.h"
#include "kite/manager/role/sdk_account.h"
#include "kite/manager/service/console/console_manager.h"

// The console's words that try out the phone's services, each with fixed arguments.
namespace kite {
namespace {

using Line = ConsoleManager::Line;
using Commands = ConsoleManager::Commands;

constexpr auto shareText = "This is a shared text", shareTitle = "Shared title";

const ConsoleSettings& settings() { return the<ConsoleManager>().settings; }
void call(const std::string& operation, const sdk::Table& arguments = {}) {
  the<sdk::SDKManager>().invokeSDKOnGLThread(operation, arguments);
}

void addFixedCalls(Commands& words) {
  const std::pair<const char*, sdk::Call> calls[] = {
      {"7", {"checkBindPhone"}},
      {"8", {"showBindPhoneView"}},
      {"9", {"showPersonView"}},
      {"10", {"showUserCenter"}},
      {"12", {"setLang", {{"lang", "en_US"}}}},
      {"i", {"japanContactCustomer"}},
      {"j", {"japanShowPersonalCenter"}},
      {"k", {"japanShowFeedback"}},
      {"l", {"japanShowMenu", {{"isShow", "1"}, {"location", "5"}}}},
      {"m", {"japanOpenLoginStyleForLine", {{"isShow", "1"}}}},
      {"n", {"japanShareWithTextByTwitter", {{"content", "content"}, {"imgPath", "imgPath"}}}},
      {"o",
       {"japanShareByFacebook",
        {{"caption", ""}, {"description", ""}, {"link", ""}, {"name", ""}, {"picture", ""}}}},
      {"p", {"japanSharePicByFacebook", {{"imagePath", ""}}}},
      {"q", {"japanSwitchUser"}},
  };
  for (const auto& [word, fixed] : calls)
    words[word] = [fixed](const Line&) { call(fixed.name, fixed.arguments); };
}

void addQuestions(Commands& words) {
  const auto tipAnswer = [](const char* operation, std::string before) {
    return [=](const Line&) {
      the<TipsWordManager>().showWord(before + the<sdk::SDKManager>().invokeSDK(operation));
    };
  };
  words["13"] = tipAnswer("pimoIsBind", "IsBind, ret = ");
  words["15"] = tipAnswer("pimoGetCountry", "pimoGetCountry = ");
  words["16"] = tipAnswer("pimoGetLanguage", "pimoGetLanguage = ");
}

void addAccountCalls(Commands& words) {
  words["11"] = [](const Line&) { call("pimoAccountSetting", sdkAccount()); };
  words["14"] = [](const Line&) {
    auto account = sdkAccount();
    account.erase("rolePhoto");
    account["remark"] = "";
    call("pimoCustomerService", account);
  };
  words["h"] = [](const Line&) {
    auto account = sdkAccount();
    call("japanSetUserInfo", {{"serverType", "all"},
                              {"serverID", account["serverCode"]},
                              {"serverName", account["serverName"]},
                              {"userName", account["roleName"]},
                              {"roleID", account["roleId"]}});
  };
  words["x"] = [](const Line&) {
    call("fantiShareFbByImage", {{"desc", shareText},
                                 {"title", shareTitle},
                                 {"url", ""},
                                 {"imagePath", sdkAccount()["rolePhoto"]}});
  };
  words["y"] = [](const Line&) {
    call("japanShareTw",
         {{"desc", shareText}, {"title", shareTitle}, {"url", settings().testShareUrl}});
  };
}

void addAnalytics(Commands& words) {
  const auto event = [](const char* name, std::size_t token) {
    return [=](const Line&) {
      call("fantiEvent", {{"name", name}, {"value", ""}});
      call("fantiAdjustEvent", {{"name", settings().attributionTokens[token]}, {"value", ""}});
    };
  };
  const auto standardEvent = [](std::string type) {
    return [=](const Line&) {
      call("fantiStandardEvent", {{"type", type}});
      call("fantiAdjustEvent", {{"name", type}});
    };
  };
  words["a"] = event("open", 0);
  words["b"] = event("event4", 1);
  words["c"] = event("event5", 2);
  words["d"] = standardEvent("levelAchieved");
  words["e"] = standardEvent("rate");
  words["f"] = standardEvent("search");
  words["g"] = [](const Line&) {
    call("fantiStandardEvent", {{"type", "purchase"}, {"amount", "99.8"}});
    call("fantiAdjustRevenueEvent", {{"amount", "99.8"}, {"name", "purchase"}});
  };
}

}  // namespace

void addSdkCommands(Commands& words) {
  for (const auto add : {addFixedCalls, addQuestions, addAccountCalls, addAnalytics}) add(words);
  words["4"] = [](const Line&) {
    call("loadInitialData", {{"loginUrl", settings().testLoginUrl}});
    dispatchEvent(EventName::CLOSE_WAITING_LAYER{});
  };
  words["crp"] = [](const Line&) {
    call("putErrorMessage", {{"log", "Test error"}, {"stack", "Test stack!!!!!!!!!"}});
  };
}

}  // namespace kite
