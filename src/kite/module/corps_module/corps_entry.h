#pragma once
#include <functional>
#include <string>
#include <vector>

#include "kite/core/reflect.h"
#include "kite/kit/screen/badges.h"

namespace kite {

// A tile on the corps's home.
struct CorpsTile {
  std::string name;     // key of its text
  std::string picture;  // palette, motif and hero, as for banners: "ocean city capitol"
  int order = 0;        // the lower ones come first; the corps's own go from 10 to 130 in tens
  // What waits there, for every way into the window; with a `tab` only for this one. Without it:
  // what the window's tabs count.
  std::function<int()> badge = {};
  int tab = 0;                       // `index` of the window's load data
  std::function<bool()> shown = {};  // absent: always
  std::string moduleName = {};       // filled by CorpsEntry
};

const std::vector<CorpsTile>& corpsTiles();
void addCorpsTile(CorpsTile tile);

// Puts a window on the corps's home, beside the window's row in the module table:
//   const CorpsEntry<TeamCityMod> entry{{"team_cities", "ocean city capitol", 75}};
template <class Mod>
struct CorpsEntry {
  CorpsEntry(CorpsTile tile, std::source_location where = std::source_location::current()) {
    tile.moduleName = typeName<Mod>();
    if (tile.badge && tile.tab == 0) Waits<Mod>(tile.badge, where);
    addCorpsTile(std::move(tile));
  }
};

}  // namespace kite
