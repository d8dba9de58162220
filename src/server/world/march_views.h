#pragma once
#include "server/world/marches.h"

// What clients are told of marches. Only marches.cpp needs it.
namespace server {

enum class Leg : bool { Ended, Running };
void showLine(World& world, const MarchingTroop& march, Leg leg);
void showAlarms(World& world, const MarchingTroop& march, const std::vector<RoleId>& to, Leg leg);

const MarchKind& marchRulesOf(std::int32_t kind);
const MarchingTroop& ownTroop(const Player& p, std::int64_t id);  // or refuses

}  // namespace server
