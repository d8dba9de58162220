#pragma once
#include "kite/message/armory/ammo.h"
#include "server/player.h"

namespace server {

// Units by id, and what each factory may make.
struct Armory {
  static constexpr std::int32_t firstTank = 11010001, firstSquad = 11020001;
  std::map<std::int32_t, std::int64_t> stock = {{firstTank, 20}, {firstSquad, 20}};
  std::map<std::int32_t, std::int64_t> injured;
  std::map<std::int32_t, std::int64_t> away;  // on marches; they still count for power
  std::map<std::int32_t, std::vector<std::int32_t>> active = {
      {102, {11010001}}, {103, {11020001}}, {117, {11030001}}, {118, {11040001}}};
};

// Injured units go back to the stock, for the item gold or gems. A unit of 0 stands for all.
std::int64_t repairPrice(Player& p, std::int32_t money, std::int32_t unitId = 0);
void repair(Player& p, std::int32_t money, std::int32_t unitId = 0);
void heal(Player& p, std::int32_t unitId, std::int64_t amount);  // free of charge

// Ammunition piece by piece, and what may be made of it.
struct Ammunition {
  std::map<std::int32_t, kite::AmmoEntry> pieces;
  std::vector<std::int32_t> active;
  std::int32_t last = 0;  // number of the newest piece
};

}  // namespace server
