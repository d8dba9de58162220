#pragma once
#include "kite/message/records.h"
#include "kite/module/build_module/timed_row.h"

// A building in windows and lists.
namespace kite {

// The building as it stands in the scene, or will once it is built; as large as fits.
engine::NodeRef buildingArt(std::int32_t type, std::int32_t lv, engine::Size room);
// The building in a frame, for rows.
engine::NodeRef buildingIcon(const BuildingRecord& building);
std::string buildingTitle(const BuildingRecord& building);  // "Iron Mine Lv 3"
// The row of a building that is being worked on.
engine::NodeRef buildQueueCell(const BuildingRecord& building);

}  // namespace kite
