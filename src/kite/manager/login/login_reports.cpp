/*
 * Passes the milestones of a player, from the login to the first recharge reward, to the
 * publisher's SDK. Operations called by name go through tell(), which drops those that the SDK
 * lacks, so a function can list the operations of several editions one after the other. Role and
 * server data are read from the managers at the moment of the call, so these must be up to date by
 * then. Numbers travel as text.
 */
#include "kite/manager/login/login_reports.h"

#include "kite/event/login/login.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/role/role_manager.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

void tell(const std::string& name, const sdk::Table& arguments = {}) {
  auto& sdk = the<sdk::SDKManager>();
  if (sdk.isHasApi(name)) sdk.invokeSDKOnGLThread(name, arguments);
}

// Adds the user, the role and the server of the moment to an event, so callers give only its name.
void trackEvent(const std::string& event) {
  const auto& player = the<RoleManager>();
  const auto& server = the<LoginManager>().getCurServer();
  tell("pimoEventTrack", {{"event", event},
                          {"userId", the<sdk::SDKManager>().getUID()},
                          {"roleId", std::to_string(player.getRoleId())},
                          {"roleName", player.getRoleName()},
                          {"roleLevel", std::to_string(player.getLevel())},
                          {"serverCode", std::to_string(server.area_id)},
                          {"serverName", server.name}});
}

}  // namespace

// resLogin() calls this once the version is accepted and the managers have taken their part of the
// record, so level and money are those of this login.
void reportLogin(const ServerCfg& server) {
  auto& sdk = the<sdk::SDKManager>();
  const auto& player = the<RoleManager>();
  const auto roleId = std::to_string(player.getRoleId());
  // A new player sends both, the new role ahead of the login. The Japanese edition sends neither.
  if (!isJapan()) {
    if (player.isNewPlayer()) sdk.putPlayerData(sdk::PlayerData::NewRole);
    sdk.putPlayerData(sdk::PlayerData::Login);
  }
  sdk.sendPushInfo({{"roleId", roleId}});
  // The operations differ in their keys and in what they take for the server: server_id here,
  // area_id in pimoRoleLogin, name_info in fantiLoadSucceed. One cannot stand in for another.
  tell("japanSetUserInfo", {{"serverType", "all"},
                            {"serverID", server.server_id},
                            {"serverName", server.name},
                            {"userName", player.getRoleName()},
                            {"roleID", roleId}});
  tell("qxvLoadSucceed");
  tell("pimoRoleLogin", {{"roleId", roleId},
                         {"serverCode", std::to_string(server.area_id)},
                         {"userId", sdk.getUID()}});
  tell("fantiLoadSucceed", {{"roleId", roleId},
                            {"roleName", player.getRoleName()},
                            {"roleLevel", std::to_string(player.getLevel())},
                            {"serverId", server.name_info},
                            {"serverName", server.name},
                            {"userMoney", std::to_string(player.getJinBi())}});
}

void reportEntry() {
  if (isOpen<LoginMod>()) {
    tell("sendLoginTraceTime", {{"step", "4"}});
    tell("japanEvent", {{"eventName", "EnterG"}});
  }
  tell("pimoAdsWall", {{"beforeLogin", "0"}});
  // The publisher then checks how long this player may play, as minors may not play for long. Two
  // channels do so without being asked.
  const auto channel = the<sdk::SDKManager>().getChannelId();
  if (!isAbroad() && channel != "0" && channel != "74") tell("realNameCallback");
}

// Every level sends "levelup_city"; level 6 then also sends "city_6", and level 9 "city_9". The
// second event bypasses trackEvent() and carries only the role's id and level.
void reportControlCentre(std::int32_t level) {
  const auto& player = the<RoleManager>();
  const auto roleId = std::to_string(player.getRoleId());
  const auto roleLevel = std::to_string(player.getLevel());
  trackEvent("levelup_city");
  if (level != 6 && level != 9) return;
  tell("pimoEventTrack",
       {{"event", "city_" + std::to_string(level)}, {"roleId", roleId}, {"roleLevel", roleLevel}});
}

// Day 7 sends "sign_in_7" through two operations. The global edition sends the Adjust event first,
// the other Fanti editions send it last.
void reportSignInDay(std::int32_t day) {
  if (!isFanti() || (day != 2 && day != 7 && day != 30)) return;
  const auto event = "sign_in_" + std::to_string(day);
  if (isFantiGloal()) tell("fantiAdjustEvent", {{"name", event}});
  tell("fantiStandardEvent", {{"type", event}});
  if (!isFantiGloal()) tell("fantiAdjustEvent", {{"name", event}});
}

void reportFirstRechargeReward() {
  constexpr auto globalStandardEvent = "5", globalEvent = "event5", attributionToken = "f1rstp";
  // Asked before isFanti(), which may hold for the global edition too, as reportSignInDay() shows;
  // the other way round this branch could be missed. Editions that are not abroad and not Fanti
  // send nothing.
  if (isFantiGloal()) {
    tell("fantiStandardEvent", {{"type", globalStandardEvent}});
    tell("fantiAdjustEvent", {{"name", globalEvent}});
  } else if (isFanti()) {
    tell("fantiEvent", {{"name", "event5"}, {"value", ""}});
    tell("fantiAdjustEvent", {{"name", attributionToken}, {"value", ""}});
  } else if (isAbroad()) {
    trackEvent("first_purchase_reward");
  }
}

}  // namespace kite
