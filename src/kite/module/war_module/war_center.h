#pragma once
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "kite/kit/screen/badges.h"
#include "kite/kit/screen/base_page.h"
#include "kite/message/war/war_times.h"

namespace kite {

// One war in "WarCenterMod".
struct WarCenterEntry {
  std::string name;
  std::string title, text;        // text keys
  std::string picture;            // palette, motif and hero, as for banners: "ocean city capitol"
  int order = 0;                  // the lower ones come first
  std::int32_t event = 0;         // in CalendarCfg; its stage and a countdown are shown. 0: none
  std::function<void()> go = {};  // absent: opens the window
  std::function<std::string(std::int32_t state)> stageName = {};  // a key; absent: "In progress"
  std::function<std::string()> status = {};  // beside the stage, or alone for a war without event
  // What waits there, for every way into the window. Without it: what the window's tabs count.
  std::function<int()> badge = {};
  std::function<bool()> shown = {};
  std::string moduleName = {};  // filled by WarCenterRow
};
void addToWarCenter(WarCenterEntry entry);

// Adds a war, in the file of its window:
//   const WarCenterRow<ArenaMod> row{{.name = "arena", ...}};
// A war that is only a part of a window names none, and says where to `go`.
template <class Mod = void>
struct WarCenterRow {
  WarCenterRow(WarCenterEntry entry, std::source_location where = std::source_location::current()) {
    if constexpr (!std::is_void_v<Mod>) {
      entry.moduleName = typeName<Mod>();
      if (entry.badge) Waits<Mod>(entry.badge, where);
    }
    addToWarCenter(std::move(entry));
  }
};

// Where a war stands, as its cell tells it: "Battle: 12:07 left".
engine::NodeRef warStageLine(const WarTime& time);

// A page with the cells of these wars, or of all if none is named.
std::unique_ptr<BasePage> warCenterPage(std::vector<std::string> names = {});

}  // namespace kite
