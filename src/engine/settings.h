#pragma once
#include <string>

namespace engine {

// What one run is told from outside: by the build, the command line or a test. The names in
// capitals are those of the build's global flags.
struct Settings {
  std::string resources = "res";
  std::string writable = {};  // empty: nothing is kept
  std::string host = "127.0.0.1";
  int port = 0;  // 0: the local server's

  std::string INSTALL_VERSION = "300";
  std::string edition = "domestic";  // a row of the edition table
  int DEBUG = 0;                     // above 0: timings are logged
  bool OPEN_CHEAT = false;           // the developer console
  std::string REMOTE_LOG_ADDR = {};  // "host:port"; empty in every build for players
  // Where the split package comes from on a test server and on a preview server.
  std::string testUpdateAddress = {}, previewUpdateAddress = {};
  int _cusInfo9 = 0;  // 1: the publisher has closed the store
};

}  // namespace engine
