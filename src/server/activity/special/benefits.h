#pragma once
#include "kite/core/item_count.h"
#include "server/player.h"

// What running activities add to fights, gathering and daily attempts. Rates are in 1/10000. The
// bonuses of returning players last for a number of uses, of which a call takes one.
namespace server {

// Today as it is now, yesterday as it was until midnight.
enum class BonusDay : std::uint8_t { Today, Yesterday };

struct BattleBonus {
  std::int64_t experience = 0;
  std::vector<kite::ItemCount> finds = {};
};
BattleBonus bonusForVictory(Player& p, std::int32_t chapterId);
// To the attack in a battle of that chapter.
std::int64_t attackBonusIn(const World& world, std::int32_t chapterId);
// More attempts a day at the chapters of a type.
std::int32_t extraAttempts(const World& world, std::int32_t counterType,
                           BonusDay day = BonusDay::Today);

std::int64_t meritBonus(const World& world);

std::int32_t extraPirateAttacks(const World& world, BonusDay day);
// For everybody who had a part in beating a pirate: more of what it brings, and finds.
void addPirateBonus(Player& p, std::vector<kite::ItemCount>& items);

std::int64_t gatheringSpeedBonus(const World& world);
std::int64_t gatheredLoadBonus(Player& p);

}  // namespace server
