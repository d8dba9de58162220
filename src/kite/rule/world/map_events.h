#pragma once

#include "kite/config/table.h"
#include "kite/config/world/map.h"
#include "kite/config/world/map_events.h"
#include "kite/message/world/battlefield.h"

// The rules of the world map's events that client and server share.
namespace kite {
namespace GameDef {

inline constexpr std::int32_t ITEM_PIRATE_FLAG = 71200010;

}  // namespace GameDef

// The only row of a table of settings; all zero while the table is empty.
template <class Row>
Row settingsOf() {
  const auto* row = config<Row>().find(1);
  return row ? *row : Row();
}

std::vector<WeaponUnit> placedUnits(const std::vector<ItemCount>& units);

struct RankPrize {
  RankBand band;
  std::vector<ItemCount> reward;
};

using RankPrizes = std::vector<RankPrize>;
template <class Row>
RankPrizes rankPrizes(RankBand Row::* band, std::vector<ItemCount> Row::* reward = &Row::reward) {
  RankPrizes prizes;
  for (const auto& row : config<Row>()) prizes.push_back({row.*band, row.*reward});
  return prizes;
}

std::vector<ItemCount> prizeOfRank(const RankPrizes& prizes,
                                   std::int64_t rank);  // empty outside of all bands

// What an event pays to players, and to each member of a corps.
struct EventPrizes {
  RankPrizes players, corps = {};
};

EventPrizes bossPrizes(std::int32_t kind, std::int32_t level);
EventPrizes piratePrizes();
EventPrizes siegePrizes();
EventPrizes zonePrizes(std::int32_t wzzd);

// `kind` is a BossKind. The rows of the super boss come in the form of the ordinary ones.
BossShuXingCfg bossAt(std::int32_t kind, std::int32_t level);
std::vector<BossZhanShuCfg> bossTactics(std::int32_t kind);
std::int64_t bossSpeedUpPrice(std::int32_t kind, std::int32_t used);
const ZengYuanBuDuiCfg* getZengYuanCfg(std::int32_t openDays);

inline constexpr int pirateAttacksVip = 22;  // the function of VIP levels
std::vector<RankBand> pirateBands();
std::int32_t pirateBandOf(std::int32_t level);  // from 1; 0: none holds it
std::vector<ItemCount> getHaidaojiangli(std::int32_t pirateId, std::int32_t paiming = 2);

const JunTuanLingDiCfg* territoryAt(std::int32_t pos);
std::int32_t towerOf(const JunTuanLingDiCfg& territory);
std::vector<std::int32_t> tilesOfTerritory(const JunTuanLingDiCfg& territory);

inline constexpr std::int32_t noMansLandOpenDay = 60;
inline constexpr std::int32_t prisonType = 21;  // of the building
ZFYkaiqiCfg prisonAt(std::int32_t level);
ZHYquanhuaCfg capitulationOf(std::int32_t unitId,
                             std::int64_t amount);  // time and price of all of them

// The shooting game. `imgCenPt` is the point of a picture that stands at `monsterPt`; hurt points
// are in the picture's own coordinates. The box excludes its border, and the circle includes it.
inline constexpr double shootingWidth = 612, shootingHeight = 640;
bool checkCollision(FieldPoint monsterPt, FieldPoint imgCenPt, FieldPoint targetPt,
                    FieldPoint hurtLeftPt, FieldPoint hurtRightPt, double r);
bool checkCircleCollision(FieldPoint monsterPt, FieldPoint imgCenPt, FieldPoint hurtPt,
                          double hurtR, FieldPoint targetPt, double targetR);
FieldPoint targetPlace(const MoniZcMonster& monster, double time);
bool isTargetHit(const MoniZcMonster& monster, FieldPoint shot, double time);

}  // namespace kite
