#pragma once
#include "kite/event/login/login.h"
#include "kite/game/base_manager.h"
#include "kite/message/role/role.h"

namespace kite {

// Keeps the server's time and its midnight (getServerTime, getZeroTime) and notices when the
// connection is dead: no answer to a question for the time, or nothing at all after some request.
// After 3 seconds the player sees that the connection is in doubt, after 3 more comes the logout.
class ConnectionManager final : public BaseManager {
 public:
  void addServerTimeSch();  // asks for the time every 10 seconds from now on
  void reqServerTime();
  // Stops waiting for answers. Called when the connection ends.
  void stop() { reinit(Lifetime::Login); }

 private:
  struct Session {
    double timeHeardAt = 0;   // by the clock of the device
    bool timeOwed = false;    // a question for the time has no answer yet
    bool isChecking = false;  // a request waits for any sign of life
    bool silent = false;      // there was none since
    bool inDoubt = false;
  };
  void registerAll() override;
  void keepTime(std::int64_t serverTime);
  void keepMidnight(const TimeTriggerNotify& trigger);
  void checkConnection();
  void setCheckCanSend();
  void checkSendConnection();
  void updateReceiveTime();
  void doubt(std::string_view timer, NetError type);

  PerLogin<Session> _session{this};
};

}  // namespace kite
