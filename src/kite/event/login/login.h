#pragma once
#include <cstdint>
#include <string>

// The road from the choice of a server to the main screen, and back.
namespace kite {

struct LoginMod {
  bool isSwitch = false;  // the player wants another account
};
struct LoginLoadingMod {};
// A new role gets one of these instead of the main screen: editions know it by different names.
struct NewPlayerMod {};
struct NewPlayerMod1 {};
struct NewPlayerAbroadMod {};
struct CreatePlayerMod {};

enum class NetError : std::uint8_t {
  NoLogin = 0,       // nobody answered the login
  Disconnected = 1,  // by the other side, or by the net
  Silence = 88,      // nothing came after a request
  NoTime = 99,       // no answer to a question for the time
};
struct NetErrorMod {  // the connection is lost; the way back is LoginManager::backToLogin()
  NetError type = NetError::NoLogin;
};

namespace EventName {

// The player was logged out; NetErrorMod opens.
struct NET_ERROR_REPORT {
  NetError type;
};
// Another message already tells why the connection ends: no screen for lost connections.
struct LOGIN_IS_SHOW_LOSE_CONN {
  bool show;
};

struct OPEN_WAITING_LAYER {
  bool showReconn = false;  // the connection is in doubt
};
struct CLOSE_WAITING_LAYER {};

// The pictures that are painted ahead fill the loading bar up to 99.
struct LOGIN_PRELOAD_PERCENT {
  double percent;
};
struct LOGIN_UPDATE_PERCENT {
  std::string tips;
  double percent;
};
// The split package: its state as SplitManager counts it, and how far that step is.
struct SPLI_PKG_PROGRESS {
  int state;
  int percent = 0, reloadCount = 0;
};
struct SPLI_LOAD_COMPLETE {};
struct GO_ON_UPDATE {};  // the package fails again and again, so the player enters without it
// Question before a login without answer is given up: whoever still loads for it says so.
struct LOGIN_IS_LOADING {
  bool yes = false;
};
struct STAR_PLAY_OPEN_EFFECT {};  // the main screen comes

struct SERVER_TIME_CORRECTED {};  // the client's clock was wrong

}  // namespace EventName
}  // namespace kite
