#pragma once
#include "kite/kit/parts/page_parts.h"
#include "kite/message/service/report.h"
#include "kite/rule/ship/ship.h"

// A troop to look at: its six places, its officers and its carrier. Ids that no table knows are
// left out or shown as empty frames.
namespace kite {

// One kind of unit with a text in place of its count.
engine::NodeRef unitTile(std::int32_t unitId, const std::string& count, float side);
engine::NodeRef unitTiles(const std::vector<WeaponUnit>& units);  // in two rows of three
engine::NodeRef officerHeads(const std::vector<ReportOfficer>& officers, const char* noneKey,
                             const std::function<void(std::int32_t id)>& tapped = {});
engine::NodeRef carrierPicture(const HangMuCfg& row, float width);

}  // namespace kite
