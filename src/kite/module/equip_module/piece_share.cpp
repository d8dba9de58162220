/*
 * Packs a piece into the fields of a chat share: three for a loose piece, and three more for a
 * suit piece with the owner's worn set, the shown quality, and position and holes.
 */
#include "kite/module/equip_module/piece_share.h"

#include "kite/module/equip_module/piece_view.h"

namespace kite {

SharePayload piecePayload(const ItemData& piece, const Worn& worn) {
  constexpr std::int32_t endOfWornPieces = 10000;
  const auto group = [](const std::vector<SpanValue>& numbers) {
    return "#" + joinFields(numbers);
  };
  SharePayload payload{GameDef::SHARE_TYPE_7, {piece.itemId, piece.level, piece.diy}};
  if (const auto* row = config<EquipTableCfg>().find(piece.itemId); row && row->tztype != 0) {
    std::string others;
    // Each worn piece becomes its own group opened by "#". With nothing worn the field is still
    // added, so quality and place keep their positions.
    for (const auto& [part, other] : worn)
      others += group({other.itemId, other.level, part, raisedQuality(other)});
    // This group starts with the end mark where the worn groups have an item id.
    const auto place = group({endOfWornPieces, piece.pos, holeOf(piece, 1), holeOf(piece, 2),
                              holeOf(piece, 3), holeOf(piece, 4)});
    payload.fields.insert(payload.fields.end(),
                          {SpanValue::raw(others), pieceQuality(piece), SpanValue::raw(place)});
  }
  return payload;
}

Share pieceShare(const ItemData& piece, const Worn& worn) {
  return shareOf(piecePayload(piece, worn));
}

}  // namespace kite
