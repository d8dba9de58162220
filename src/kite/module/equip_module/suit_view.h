#pragma once
#include "engine/node.h"
#include "kite/rule/equip/equipment.h"

// How a suit is shown, measured against a set of worn pieces.
namespace kite {

// Which values the bonuses of a suit show: the plain ones, those of raised quality, or for each
// bonus the one that the worn pieces have earned.
enum class SuitValues : std::uint8_t { Plain, Raised, AsWorn };

struct SuitLine {
  std::string text;
  engine::Color color;
};
// One line for each number of pieces, and one for each number of stars, in ascending order.
std::vector<SuitLine> suitBonusLines(const TaozhuangCfg& suit, const Worn& worn, SuitValues values);
std::vector<SuitLine> suitStarLines(const TaozhuangCfg& suit, const Worn& worn);
std::int32_t raisedSuitPieces(std::int32_t suit, Worn worn);

engine::NodeRef suitTexts(const std::vector<SuitLine>& lines);
engine::NodeRef suitHeading(const TaozhuangCfg& suit, const Worn& worn);  // "Marshal's Set 2/6"
engine::NodeRef suitMembers(const TaozhuangCfg& suit, const Worn& worn, std::size_t columns);
// All of the above, one below the other.
engine::NodeRef suitBlock(const TaozhuangCfg& suit, const Worn& worn, SuitValues values,
                          std::size_t columns = 3);
engine::NodeRef suitBadge(const TaozhuangCfg& suit, float side);

}  // namespace kite
