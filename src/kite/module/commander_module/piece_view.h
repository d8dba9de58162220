#pragma once
#include "engine/node.h"
#include "kite/message/records.h"

// How a piece of the commander's equipment is shown.
namespace kite {

// Its icon with stars and upgrades. Without a piece: the empty place on that part of the body.
engine::NodeRef pieceIcon(const ItemData* piece, std::int32_t part, float side);
std::string pieceName(const ItemData& piece);       // in the colour of its quality
engine::NodeRef pieceLines(const ItemData& piece);  // what it gives
// Its four holes; a tap on one offers stones for it.
engine::NodeRef holes(const ItemData& piece, float side);

}  // namespace kite
