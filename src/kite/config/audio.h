#pragma once
#include "kite/config/table.h"

namespace kite {

enum AudioType : std::int32_t { effect = 0, music = 1 };

// What a sound id stands for.
struct gameAudioCfg {
  std::int32_t id = 0;
  std::int32_t audioType = effect;
  std::vector<std::string> fileName;
  std::int32_t loop = 0;            // the steps begin anew after the last one
  std::vector<std::int32_t> group;  // sounds that play instead of this one
  std::int32_t stopOther = 0;       // 1: silences all others of its type first
  std::int32_t stopgroup = 0;       // silences the others of the same number; 0: none
  std::int32_t preloadType = 0;     // loaded ahead: 1 at the login, 2 for a new role
  std::vector<double> playTime;     // seconds; each odd step starts the next file, each even one
                                    // stops it
};

}  // namespace kite
