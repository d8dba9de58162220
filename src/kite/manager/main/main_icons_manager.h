#pragma once
#include <map>

#include "kite/game/base_manager.h"
#include "kite/kit/screen/main_icon.h"

namespace kite {

// The ways from the main screen into windows: those that always stand there (MainEntry), and those
// that come and go, such as activities.
class MainIconsManager final : public BaseManager {
 public:
  void addIcon(MainIcon icon);  // instead of the one of the same module
  void cleanIcon(std::string_view moduleName);
  // In their order. One whose window does not exist is left out.
  std::vector<MainIcon> getIcons(MainPlace place) const;
  static int badgeOf(const MainIcon& icon);

 private:
  void registerAll() override;
  PerLogin<std::map<std::string, MainIcon, std::less<>>> _added{this};
};

}  // namespace kite
