#pragma once
#include "kite/module/city_module/city_view.h"
#include "kite/rule/city/verdict.h"

// What the pop-ups of a city do when their buttons are pressed. Each reads the city's record at
// that moment, and explains with a tip when it does nothing.
namespace kite {

std::optional<CityVerdict> verdictOn(CityPopup popup, const CityView& city);  // none: no record
void pressCityFight(CityPopup popup, const CityView& city);
void pressCityScout(CityPopup popup, const CityView& city);
void pressCityGiveUp(const CityView& city);
void attackCity(const CityView& city);  // closes the pop-ups and opens the editor

// A defender who is no player is drawn with the icon, and with the words below the name.
engine::NodeRef defenderCard(const CityDefender& defender, const char* icon = "guarded-tower",
                             const char* kindKey = "city_militia");

}  // namespace kite
