#pragma once
#include "engine/node.h"
#include "kite/rule/equip/equipment.h"

// How a piece of the commander's equipment is shown.
namespace kite {

// The piece's icon with stars and upgrades, or the empty slot for that part of the body.
engine::NodeRef pieceIcon(const ItemData* piece, std::int32_t part, float side);
int pieceQuality(const ItemData& piece);
std::string pieceName(const ItemData& piece);  // in the color of its quality
// What it gives, perhaps beside what it would give as `next`. The extras of a suit piece follow,
// gray until its quality is raised.
std::vector<engine::NodeRef> pieceLines(const ItemData& piece, const ItemData* next = nullptr);
// Icon, name, body part, source and required level.
engine::NodeRef pieceHead(const ItemData& piece);
engine::NodeRef requiredLevel(std::int32_t level);  // red while the player is below it
// The player's piece at the position of this one, as it is now; none if another kind lies there.
const ItemData* currentPiece(const ItemData& piece);
void openPiece(const ItemData& piece);                   // the pop-up of one of the player's own
engine::NodeRef holeIcon(std::int32_t set, float side);  // closed, empty, or the stone in it
// The four sockets of a piece. A tap on one of the player's own offers stones for it.
enum class Whose : std::uint8_t { Own, Foreign };
engine::NodeRef holes(const ItemData& piece, float side, Whose whose = Whose::Own);
// Rows of a piece in the bag, and of one in the shop. A tap tells more.
engine::NodeRef bagPieceRow(const ItemData& piece);
engine::NodeRef shopPieceRow(const EquipTableCfg& row);
std::string priceText(const Needs& price);  // "300 gold, Steel Alloy ×2"

// Takes a worn piece off and puts any other on, asking first whether stones should move along.
void putOnOrOff(const ItemData& piece);

}  // namespace kite
