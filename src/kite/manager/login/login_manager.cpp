/*
 * Runs a login as a chain of events: a connection opens, the role list comes, the first role logs
 * in, pictures and player data load, the main screen opens. Each handler sends the request that
 * leads to the next one, so the order lies in the handlers together, not in one function. The
 * timer reqLoginTime doubles as the mark of a login under way, and answers that find it gone are
 * dropped. What belongs to one attempt is in _session, which logout() resets; the server, the
 * account and the version outlive it in _lasting.
 */
#include "kite/manager/login/login_manager.h"

#include "engine/settings.h"
#include "engine/storage.h"
#include "kite/data/serialize.h"
#include "kite/event/event_name.h"
#include "kite/event/main/main.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/login/connection_manager.h"
#include "kite/manager/login/login_load_manager.h"
#include "kite/manager/login/login_reports.h"
#include "kite/manager/login/remote_log.h"
#include "kite/manager/login/res_manager.h"
#include "kite/manager/login/split_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/error.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

// The constructor reads both keys from the storage; setCurServer() and login() write them. Under
// other names the stored choice of the player would not be found again.
constexpr auto serverKey = "LastServer", accountKey = "LastAccount";
constexpr auto restartAlert = "LoginManager:needBackToLogin";
constexpr auto testChannel = "480261";
constexpr auto loginTimer = "reqLoginTime";  // runs while the server considers the login
// Seconds, counted from the open connection and not from login().
constexpr double longestLogin = 10;
// Managers have their part of a message by then, screens have not yet heard it.
constexpr int afterManagers = HIGH_LEVEL - 1;

std::vector<NameString> deviceInfo() {
  std::vector<NameString> info;
  for (const auto& [name, value] : the<sdk::SDKManager>().getDeviceInfo())
    info.push_back({name, value});
  return info;
}

// Both alerts about a restart lead here when the player agrees.
void changeAccount() {
  the<sdk::SDKManager>().switchAccount();
  the<LoginManager>().backToLogin(true);
}

}  // namespace

// If the stored server cannot be read, the first row of the table takes its place. With an empty
// table curServer stays as it was made.
LoginManager::LoginManager() {
  _lasting->account = the<engine::Storage>().text(accountKey);
  if (readStored(the<engine::Storage>().text(serverKey), _lasting->curServer)) return;
  const auto servers = config<ServerCfg>();
  if (servers.size() != 0) _lasting->curServer = *servers.begin();
}

void LoginManager::setCurServer(const ServerCfg& server) {
  // Another server may give the same id to somebody else.
  if (server.id != getCurServer().id) Game::current().setRoleId(0);
  // Comes after the comparison above, which would otherwise find the new server equal to itself
  // and keep the old role id.
  _lasting->curServer = server;
  the<engine::Storage>().setText(serverKey, storedText(server));
}

void LoginManager::registerAll() {
  using namespace EventName;
  const Hearing last{.priority = afterManagers};
  on<NET_CONNECT_OK>(&LoginManager::reqRoleList);
  on<FetchRoleListRes>(&LoginManager::resRoleList);
  addEvent<PlayerLoginRes>([this](PlayerLoginRes& record) { resLogin(record); }, last);
  addEvent<PlayerEnterMainRsp>(
      [this] {
        _session->enterSceneComplete = true;
        if (_session->loadResourceComplete) the<AlertManager>().clearAlertAll();
        enterWhenReady();
      },
      last);
  // The wait ends in two ways: SplitManager has the package ready, or it gives up after its fifth
  // failure on the loading screen.
  const auto stopWaiting = [this] {
    _session->awaitsPackage = false;
    enterWhenReady();
  };
  on<SPLI_LOAD_COMPLETE>(stopWaiting);
  on<GO_ON_UPDATE>(stopWaiting);
  on<PayIdentifiersRsp>([this](auto& answer) { _session->payIdentifiers = answer; });
  on<ClientUpdateNotify>(&LoginManager::notifyClientUpdate);
  // An error code ends the login only while the server considers it; at other times it is left
  // alone here.
  on<ErrCodeNotify>([this] {
    if (isLoggingIn()) stay();
  });
  on<LOGIN_IS_SHOW_LOSE_CONN>(set(_session->isShowLoseConn, &LOGIN_IS_SHOW_LOSE_CONN::show));
}

void LoginManager::login(const std::string& account) {
  logout();
  Game::current().reinitAll();
  the<RoleManager>().awaitRecord();
  _lasting->account = account;
  the<engine::Storage>().setText(accountKey, account);
  // Set after logout(), which would reset it, and before the connection opens, because
  // reqRoleList() does nothing while it is 0.
  _session->startLoginTime = getTimerS();
  dispatchEvent(EventName::OPEN_WAITING_LAYER{});
  const auto [host, port] = serverAddress();
  the<Net>().doConnect(host, port);
}

void LoginManager::relogin() {
  backToLogin(false);
  if (getRoleAccount().empty()) return;
  login(getRoleAccount());
  // Set last, since the logout() within login() resets the session. resLogin() needs the flag:
  // backToLogin() has opened LoginMod, so the open screen alone does not show a fresh login.
  _session->isRelogin = true;
}

// Host and port come from the same source: a server without a host of its own takes both from the
// settings, even if it names a port. NewPlayerProbe connects to this address too.
std::pair<std::string, int> LoginManager::serverAddress() const {
  const auto& server = getCurServer();
  if (!server.server.empty()) return {server.server, server.port};
  return {the<engine::Settings>().host, the<engine::Settings>().port};
}

void LoginManager::reqRoleList() {
  if (_session->startLoginTime == 0) return;
  const auto& server = getCurServer();
  // The server goes by its sid if that is positive, otherwise by its area_id: sid 0 with area_id 7
  // sends 7.
  request(FetchRoleListReq{getRoleAccount(), deviceInfo(),
                           server.sid > 0 ? server.sid : server.area_id});
  // A further connection starts the time span anew.
  removeCaller(loginTimer);
  addCaller(loginTimer, [this] { onLoginTime(); }, 0, longestLogin);
}

// Answers to the login that come at another time are not for this one.
bool LoginManager::isLoggingIn() const {
  return the<SchedulerCaller>().hasCaller(timerOwner(), loginTimer);
}

// The player may try again.
void LoginManager::stay() {
  logout();
  dispatchEvent(EventName::CLOSE_WAITING_LAYER{});
}

// A single time span covers the role list and the login record.
void LoginManager::onLoginTime() {
  // The event is a question, and listeners answer in the object itself. SplitManager says yes
  // while it downloads or unpacks, and then a slow login is not given up.
  EventName::LOGIN_IS_LOADING loading;
  dispatchEvent(loading);
  if (!loading.yes) loseConnection(NetError::NoLogin);
}

// Only the first role counts. RoleManager gets its data before the next request goes out, because
// resLogin() later asks there whether the player is new.
void LoginManager::resRoleList(FetchRoleListRes& answer) {
  if (!isLoggingIn()) return;
  if (answer.roleList.empty()) {
    showTip("login_noRole");
    return stay();
  }
  const auto& first = answer.roleList.front();
  auto& player = the<RoleManager>();
  player.setRoleId(first.roleId);
  player.setRoleName(first.roleName);
  player.setIsNewPlayer(first.newCreate == 1);
  request(PlayerLoginReq{first.roleId, deviceInfo()});
}

void LoginManager::resLogin(PlayerLoginRes& record) {
  if (!isLoggingIn()) return;
  // From here on isLoggingIn() is false, so a repeated record or a late error code no longer
  // touches this login.
  removeCaller(loginTimer);
  auto& sdk = the<sdk::SDKManager>();
  request(PlayerLoginDataReq{sdk.getIsReward(), languageCode()});
  // A client that logs in from within the game is as old as its first login.
  auto& loginVersion = _lasting->loginVersion;
  const bool isFresh = isOpen<LoginMod>() && !_session->isRelogin;
  if (isFresh || loginVersion.empty()) loginVersion = record.serverVersion;
  // If the first login found version "6" and a relogin finds "7", the old value was kept above and
  // the player must restart. Nothing has begun to load by then.
  if (record.serverVersion != loginVersion) return restart();

  reportLogin(getCurServer());
  dispatchEvent(EventName::CLOSE_WAITING_LAYER{});
  // Opened before SplitManager is asked, which decides by this screen whether a failed download
  // shows an alert or is quietly tried again.
  open(LoginLoadingMod{});
  // From here on a dead connection shows: the answers of a moment ago prove nothing.
  the<ConnectionManager>().reqServerTime();
  the<ConnectionManager>().addServerTimeSch();
  // A new player starts at once and gets the split package in the background.
  const bool isNew = the<RoleManager>().isNewPlayer();
  // Told before the package is asked for, as that may start the download, whose events depend on
  // it.
  the<SplitManager>().setIsNewPlayer(isNew);
  // For a new player the right side is not evaluated, so the download does not start here but in
  // enterMain().
  _session->awaitsPackage =
      !isNew && !the<SplitManager>().isSplitPkgLoaded(SplitManager::AutoStart::Yes);
  the<ResManager>().beginLoadRes();
  the<LoginLoadManager>().beginLoad();
}

// The server speaks of things that this client does not know.
void LoginManager::restart() {
  // Logs out before the player answers, while the milder notice in notifyClientUpdate() leaves the
  // game running until the player agrees.
  stay();
  closeModule<LoginLoadingMod>();
  ask({.name = restartAlert,
       .text = getLang("login_tips15"),
       .yes = changeAccount,
       .mode = AlertMode::OK,
       .layer = PLOT_LAYER});
}

void LoginManager::notifyClientUpdate(ClientUpdateNotify& notice) {
  if (notice.isForceReLogin == 1) return restart();
  ask({.name = restartAlert,
       .text = getLang("login_tips16"),
       .yes = changeAccount,
       .yesLabel = getLang("login_tips17"),
       .noLabel = getLang("login_tips18"),
       .layer = PLOT_LAYER});
}

// Sends the whole seconds since login(), rounded: 12.6 becomes 13. The answer sets
// enterSceneComplete.
void LoginManager::reqEnterMain() {
  request(PlayerEnterMainReq{std::int32_t(std::lround(getTimerS() - _session->startLoginTime))});
}

void LoginManager::setLoadResourceCompelte() {
  _session->loadResourceComplete = true;
  enterWhenReady();
}

// Called whenever one of the three conditions may have changed, so they may be met in any order.
void LoginManager::enterWhenReady() {
  if (!_session->loadResourceComplete || !_session->enterSceneComplete || _session->awaitsPackage)
    return;
  // Reset before the screen opens, so that a later event does not open it a second time.
  _session->loadResourceComplete = _session->enterSceneComplete = false;
  enterMain();
}

void LoginManager::enterMain() {
  // Comes before the modules are disposed, because it looks for an open LoginMod.
  reportEntry();
  auto& modules = the<ModuleManager>();
  if (the<sdk::SDKManager>().getChannelId() == testChannel) {
    modules.open("CheatMod");
    the<RemoteLog>().setOn(true);
  }
  dispatchEvent(EventName::STAR_PLAY_OPEN_EFFECT{});
  _lasting->isInMain = true;
  modules.disposeAllModules({"ChatMod", "CheatMod", "NetErrorMod", "NewPlayerMod", "WaitMod"});
  if (the<RoleManager>().isNewPlayer()) {
    the<ResManager>().beginLoadNewbeeAudio();
    open(NewPlayerMod{});
  } else {
    open(MainMod{});
    open(World{});
  }
  modules.open("ChatNoticeMod");
  dispatchEvent(EventName::CLOSE_WAITING_LAYER{});
  the<ResManager>().beginLoadAfterEnterScene();
  // For a new player this starts the package for the first time. For others it does nothing if the
  // package is ready or on its way, and tries again if the login went on without it.
  the<SplitManager>().isSplitPkgLoaded(SplitManager::AutoStart::Yes);
  Game::current().reached(When::Entry);
  addCaller("getPiaoZi", [] { request(PlayerGainTipsReq{}); }, 1, 1);
}

void LoginManager::logout() {
  for (auto* socket :
       std::initializer_list<NetSocket*>{&the<Net>(), &the<ChatNet>(), &the<ChatReportNet>()})
    socket->close();
  the<ConnectionManager>().stop();
  the<LoginLoadManager>().stop();
  the<ResManager>().stop();
  // Resets _session but not _lasting, so that relogin() still finds the account, the server and
  // the version.
  reinit(Lifetime::Login);
}

void LoginManager::backToLogin(bool isSwitch) {
  logout();
  the<ModuleManager>().disposeAllModules({"CheatMod", "WaitMod"});
  Game::current().reinitAll();
  // Opened after the disposal, which would otherwise take the new screen along with the old ones.
  open(LoginMod{isSwitch});
}

void LoginManager::loseConnection(NetError type) {
  // Read before logout(), which sets it back to true. It only silences the report and the notice;
  // the player is logged out either way.
  const bool isShown = _session->isShowLoseConn;
  logout();
  dispatchEvent(EventName::CLOSE_WAITING_LAYER{});
  if (!isShown) return;
  dispatchEvent(EventName::NET_ERROR_REPORT{type});
  open(NetErrorMod{type});
}

const ManagerRow<LoginManager> loginManagerRow{Hears::Late};

}  // namespace kite
