#pragma once
#include <cstdint>
#include <string>

namespace kite {

// Why the server refuses a request. The player reads the text `error_<code>`. A feature adds its
// codes to this namespace in its own message header, from the hundred that belongs to its area:
//
//   21000 login      21100 role       21200 main       21300 bag        21400 build
//   21500 armory     21600 officer    21700 commander  21800 equip      21900 ship
//   22000 troop      22100 campaign   22200 world      22300 service    22400 corps
//   22500 chat       22600 city       22700 war        22800 army_war   22900 arena
//   23000 circle     23100 activity
//
// The families of activities have 24000 to 24999.
namespace Code {
constexpr std::int32_t NoGold = 10004;
constexpr std::int32_t LoggedInElsewhere = 10105;
constexpr std::int32_t NoIron = 10110;
constexpr std::int32_t NoCopper = 10111;
constexpr std::int32_t NoPetroleum = 10112;
constexpr std::int32_t NoGems = 10113;
constexpr std::int32_t NoSilicon = 10114;
constexpr std::int32_t NoMoreGold = 10115;
constexpr std::int32_t NoMedals = 10116;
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
