#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "kite/core/reflect.h"
#include "kite/kit/screen/badges.h"
#include "look/theme.h"

namespace kite {

enum class MainPlace : std::uint8_t { Bar, Side };  // along the lower edge, down the right one

// An icon on the main screen that opens a window.
struct MainIcon {
  std::string name;  // key of its text
  std::string icon;
  MainPlace place = MainPlace::Bar;
  int order = 0;  // the lower ones come first
  // The number on the icon's badge. By default it is the sum of the badges of the window's tabs.
  std::function<int()> badge = {};
  look::Color light = look::palette::brass4;  // of icons at the side
  std::int64_t until = 0;  // server seconds; an icon at the side counts down to them

  std::string moduleName = {};  // filled by MainEntry
};

// Puts a window on the main screen, beside the window's row in the module table:
//   const MainEntry<BagMod> entry{{.name = "main_bag", .icon = "duffel-bag", .order = 4}};
std::vector<MainIcon>& mainEntries();

template <class Mod>
struct MainEntry {
  MainEntry(MainIcon icon, std::source_location where = std::source_location::current()) {
    icon.moduleName = typeName<Mod>();
    if (icon.badge) Waits<Mod>(icon.badge, where);
    mainEntries().push_back(std::move(icon));
  }
};

}  // namespace kite
