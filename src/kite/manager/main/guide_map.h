#pragma once
#include "kite/message/world/march.h"

// Marches and a base that only a guide knows of. The map's model takes them as the server's pushes.
namespace kite {

namespace GameDef {
constexpr std::int32_t NEW_SELF_POS = 5005;  // the player's base in the area for newcomers
}  // namespace GameDef

struct GuideMarch {
  std::int32_t targetPos = 0;
  std::int32_t startPos = GameDef::NEW_SELF_POS;
  bool moves = true;
  std::int64_t valueCur = 3, valueMax = 10;
  std::int64_t id = 1;
};
void addSelfXingJun(const GuideMarch& march);
void removeSelfXingJun(std::int32_t targetPos);
void addEnemyXingJun();
void changePosToSelf();

}  // namespace kite
