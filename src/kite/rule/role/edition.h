#pragma once
#include "kite/rule/deed.h"

// What only some editions of the game have. Client and server ask by the language code.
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

constexpr bool hasFairPlay(int language) { return language != GameDef::JAPAN; }
constexpr bool hasTalentTree(int language) { return language != GameDef::JAPAN; }
constexpr bool hasTrialField(int language) {
  return language != GameDef::JAPAN && language != GameDef::FANTI;
}
constexpr bool hasAmmunition(int language) {
  return language != GameDef::JAPAN && language != GameDef::FANTI;
}
// Whether officers can reach their seventh star.
constexpr bool hasFinalPromotion(int language) { return language != GameDef::FANTI; }
bool hasBuilding(int language, std::int32_t type);
bool hasTechnology(int language, std::int32_t tech);
// Whether tasks and achievements can ask for a deed.
bool hasDeed(int language, DeedName deed, std::int32_t subject = 0);

}  // namespace kite
