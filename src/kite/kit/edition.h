#pragma once
#include "engine/settings.h"
#include "kite/game/game.h"

// What differs between the editions of the game; all of it follows from the settings of the build.
namespace kite {

// Language codes, which the servers know and which end the names of text columns (`name_1`).
namespace GameDef {
enum Language : int {
  DOMESTIC = 0,
  ENGLISH = 1,
  SPAIN = 2,
  GERMAN = 3,
  FRENCH = 4,
  RUSSIAN = 5,
  JAPAN = 101,
  FANTI = 102,
  JIANTI = 103,
};
}

inline bool isAbroad() { return the<engine::Settings>().ABROAD; }
// The traditional-Chinese edition. Set 2 only decides about layout.
inline bool isFanti(int /*set*/ = 1) { return the<engine::Settings>().LANGUAGE == GameDef::FANTI; }
inline bool isFantiGloal() { return isFanti() && the<engine::Settings>().worldwide; }
inline bool isvorqa16() { return the<engine::Settings>().vorqa16; }

}  // namespace kite
