#pragma once
#include "kite/module/city_module/city_view.h"
#include "kite/rule/city/verdict.h"

// What the pop-ups of a city do when their buttons are pressed, and what is in the way
// (pressUnless). Each reads the city's record at that moment.
namespace kite {

std::optional<CityVerdict> verdictOn(CityPopup popup, const CityView& city);  // none: no record
std::string whyNoCityFight(CityPopup popup, const CityView& city);
void fightForCity(CityPopup popup, const CityView& city);
std::string whyNoCityScouts(CityPopup popup, const CityView& city);
void scoutCity(CityPopup popup, const CityView& city);
void askToGiveUp(const CityView& city);

// A defender who is no player is drawn with the icon, and with the words below the name.
engine::NodeRef defenderCard(const CityDefender& defender, const char* icon = "guarded-tower",
                             const char* kindKey = "city_militia");

}  // namespace kite
