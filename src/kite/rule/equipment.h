#pragma once
#include <cstdint>
#include <map>
#include <vector>

#include "kite/config/commander_equip.h"
#include "kite/message/commander_equip.h"
#include "kite/rule/need.h"

// What the commander wears is worth. An ItemData tells the stars of a piece in `level`, its
// upgrades in `diy`, the quality it was raised to in extList1 and its holes in extList2.
namespace kite {

constexpr std::int32_t bodyParts = 6, equipHoles = 4;
// Places below it are parts of the body.
constexpr std::int32_t firstEquipBagPlace = 10;
inline bool isWorn(const ItemData& piece) { return piece.pos < firstEquipBagPlace; }

enum Hole : std::int32_t { Closed, Empty };  // any other value is the stone in it
std::int32_t holeOf(const ItemData& piece, std::int32_t hole);
bool stoneFits(std::int32_t stone, std::int32_t part, std::int32_t hole);
// The stone of the next level; 0: there is none.
std::int32_t nextStone(std::int32_t stone);
Needs stonePrice(std::int32_t stone);  // of that step: more of the same

std::int32_t raisedQuality(const ItemData& piece);  // 0: never raised
// It has all stars and upgrades that a higher quality asks for.
bool mayRaiseQuality(const ItemData& piece);
// {property, value} of a piece with its stars, upgrades and quality, without stones.
std::vector<ItemCount> pieceBonuses(const ItemData& piece);

using Worn = std::map<std::int32_t, ItemData>;  // by part
std::int32_t suitSize(std::int32_t suit);
std::int32_t suitWorn(std::int32_t suit, const Worn& worn, std::int32_t stars = 0);

// Pieces, stones, suits and collections together.
std::vector<ItemCount> equipmentBonuses(const Worn& worn,
                                        const std::vector<EquipCollect>& collections);

}  // namespace kite
