#pragma once
#include <cstdint>
#include <string>

namespace kite {

// Codes that some code decides on; the text of each is in GameErrstr. A feature adds its own, in
// its own header, to this namespace.
namespace Code {
constexpr std::int32_t NoGold = 10004;
constexpr std::int32_t LoggedInElsewhere = 10105;
constexpr std::int32_t NoIron = 10110;
constexpr std::int32_t NoCopper = 10111;
constexpr std::int32_t NoPetroleum = 10112;
constexpr std::int32_t NoGems = 10113;
constexpr std::int32_t NoSilicon = 10114;
constexpr std::int32_t NoMoreGold = 10115;
constexpr std::int32_t Wait = 16395;  // with the server time until which
constexpr std::int32_t WaitToo = 16396;

constexpr std::int32_t Unreadable = 20001;
constexpr std::int32_t Impossible = 20002;
constexpr std::int32_t NotLoggedIn = 20003;
constexpr std::int32_t Maintenance = 20004;
}  // namespace Code

struct ErrCodeNotify {
  std::int32_t code = 0;
};

struct ErrCodeArgNotify {
  std::int32_t code = 0;
  std::string arg1;  // the arguments, separated by "#"
};

struct ErrTextNotify {
  std::string errText;
};

}  // namespace kite
