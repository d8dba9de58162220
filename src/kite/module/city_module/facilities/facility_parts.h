#pragma once
#include "kite/manager/city/city_expand_manager.h"
#include "kite/module/city_module/city_view.h"

// What the windows of a city's facilities share.
namespace kite {

bool commandsCity(const CityView& city);  // the player is an official of the corps that holds it
engine::NodeRef facilityFigure(std::int32_t facility, std::int32_t level);
engine::NodeRef facilityHead(std::int32_t cityId, std::int32_t facility);  // with what it does

}  // namespace kite
