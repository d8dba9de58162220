#pragma once
#include "kite/config/login/login.h"
#include "kite/event/login/login.h"
#include "kite/game/base_manager.h"
#include "kite/message/login/login.h"

namespace kite {

// The road from a chosen server to the main screen, and back. A screen calls login(); everything up
// to the main screen follows by itself:
//   connection, role list, login record, loading list (LoginLoadManager), main screen.
// Managers take their part of the login record by listening for PlayerLoginRes. The player's record
// stands by then; the loading begins after them.
class LoginManager final : public BaseManager {
 public:
  LoginManager();

  // The server chosen last, also in an earlier run.
  const ServerCfg& getCurServer() const { return _lasting->curServer; }
  void setCurServer(const ServerCfg& server);
  std::pair<std::string, int> serverAddress() const;  // host and port

  // With the first role of the account. Whoever was logged in is logged out.
  void login(const std::string& account);
  const std::string& getRoleAccount() const { return _lasting->account; }
  void relogin();  // back into the game after a lost connection
  bool isRelogin() const { return _session->isRelogin; }  // this login is such a return
  // Ends all connections. What the managers know of the player stays, and so do the screens.
  void logout();
  void backToLogin(bool isSwitch);
  // After a failure: the player is logged out and told.
  void loseConnection(NetError type);

  void reqEnterMain();
  void setLoadResourceCompelte();  // one of the two things that the main screen waits for
  bool getIsInMain() const { return _lasting->isInMain; }  // it was reached in this run

 private:
  struct Session {
    double startLoginTime = 0;
    bool loadResourceComplete = false, enterSceneComplete = false;
    bool awaitsPackage = false, isRelogin = false;
    bool isShowLoseConn = true;
    PayIdentifiersRsp payIdentifiers;  // the store's products; only iOS asks for them
  };
  struct AllRuns {
    ServerCfg curServer;
    std::string account;
    std::string loginVersion;  // the server's, when the player came from the login screen
    bool isInMain = false;
  };
  void registerAll() override;
  void reqRoleList();
  bool isLoggingIn() const;
  void stay();
  void onLoginTime();
  void resRoleList(FetchRoleListRes& answer);
  void resLogin(PlayerLoginRes& record);
  void restart();
  void notifyClientUpdate(ClientUpdateNotify& notice);
  void enterWhenReady();
  void enterMain();

  PerLogin<Session> _session{this};
  Lasting<AllRuns> _lasting{this};
};

}  // namespace kite
