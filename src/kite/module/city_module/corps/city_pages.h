#pragma once
#include "kite/module/city_module/city_view.h"
#include "kite/module/data_window.h"

// The pages and rows that the windows of the city war share.
namespace kite {

using PageMaker = std::function<std::unique_ptr<BasePage>()>;
PageMaker subTabs(std::vector<Tab> tabs, int first = 1);
engine::NodeRef pageOf(Nodes rows, const char* noneKey = "");  // for scrollPage

engine::NodeRef heldCities(std::int32_t mapId);
// A city with its holder. With `choose` its button chooses it instead of leading there.
engine::NodeRef cityListRow(std::int32_t cityId, std::function<void()> choose = {});
// A city with what it brings after a war.
engine::NodeRef cityPrizeRow(std::int32_t cityId, CityPrize whose,
                             std::int32_t edition = cityWar().getEdition());
std::vector<std::int32_t> warCities(std::int32_t mapId);  // the center or the cross-server cities

PageMaker taxPage();
PageMaker officePage();
PageMaker meritPage(std::int32_t mapId, std::int32_t type);
PageMaker helpPage(std::int32_t helpKey);

}  // namespace kite
