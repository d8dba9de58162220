#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "kite/config/equip/commander_equip.h"
#include "kite/message/equip/commander_equip.h"
#include "kite/rule/need.h"

// What the commander wears is worth. An ItemData tells the stars of a piece in `level`, its
// upgrades in `diy`, the quality it was raised to in extList1 and its holes in extList2.
namespace kite {

constexpr std::int32_t bodyParts = 6, equipHoles = 4, loadouts = 3;
constexpr std::size_t longestLoadoutName = 12;  // characters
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
// Whether the piece has all stars and upgrades that a higher quality requires.
constexpr std::int32_t starsToRaise = 6, upgradesToRaise = 50;
bool mayRaiseQuality(const ItemData& piece);
// {property, value} of a piece with its stars, upgrades and quality, without stones.
std::vector<ItemCount> pieceBonuses(const ItemData& piece);

// A piece that others tell of, within what the tables allow: stars, upgrades and quality are cut to
// their highest, stones that do not belong there leave their holes empty. None if it is no piece.
std::optional<ItemData> checkedPiece(ItemData piece);

// Decomposing: a piece that has stars or upgrades becomes as new, any other falls apart.
inline bool isRaised(const ItemData& piece) { return piece.level > 0 || piece.diy > 0; }
std::vector<ItemCount> returnsOf(const ItemData& piece);  // by item, its stones among them
ItemData newPiece(std::int32_t itemId, std::int32_t pos = 0);

// What so many exchanges of a material take; nothing if the row does not accept it.
Needs exchangePrice(const EquipCailiaoCfg& row, std::int32_t material, std::int64_t times);

using Worn = std::map<std::int32_t, ItemData>;  // by part
// The pieces of another player's list that can be worn where it says.
Worn checkedWorn(const std::vector<ItemData>& pieces);
const std::vector<const EquipTableCfg*>& suitPieces(std::int32_t suit);  // by part
std::int32_t suitWorn(std::int32_t suit, const Worn& worn, std::int32_t stars = 0);

// The bonuses of a suit as they stand with what is worn.
struct SuitBonus {
  enum class For : std::uint8_t { Pieces, Stars } counted;
  std::int32_t needs;
  ItemCount bonus;
  bool isActive;
};
std::vector<SuitBonus> suitBonuses(const TaozhuangCfg& suit, const Worn& worn);

enum class Tier : std::uint8_t { Unmet, Ready, Active };
Tier tierOf(const EquipCollect& collection, std::int32_t tier);

// Pieces, stones, suits and collections together.
std::vector<ItemCount> equipmentBonuses(const Worn& worn,
                                        const std::vector<EquipCollect>& collections);

}  // namespace kite
