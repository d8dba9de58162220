/*
 * Merges the fixed entries of the main screen with icons added at run time into one sorted list
 * per place. Adding or removing an icon dispatches MAIN_ICONS_CHANGE, after which getIcons gives
 * the new list.
 */
#include "kite/manager/main/main_icons_manager.h"

#include "kite/event/main/main.h"
#include "kite/kit/screen/badges.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/message/login/login.h"

namespace kite {

void MainIconsManager::registerAll() {
  // The check goes back to the server just as it came.
  on<NetworkCheckNotify>([](auto& check) { request(check); });
}

void MainIconsManager::addIcon(MainIcon icon) {
  (*_added)[icon.moduleName] = std::move(icon);
  dispatchEvent(EventName::MAIN_ICONS_CHANGE{});
}

void MainIconsManager::cleanIcon(std::string_view moduleName) {
  const auto found = _added->find(moduleName);
  // Removing an icon that isn't there raises no event.
  if (found == _added->end()) return;
  _added->erase(found);
  dispatchEvent(EventName::MAIN_ICONS_CHANGE{});
}

std::vector<MainIcon> MainIconsManager::getIcons(MainPlace place) const {
  std::vector<MainIcon> icons;
  const auto take = [&](const MainIcon& icon) {
    if (icon.place == place) icons.push_back(icon);
  };
  for (const auto& icon : mainEntries()) {
    // An added icon hides the fixed one of its module in every place, even if it stands elsewhere
    // itself.
    if (!_added->contains(icon.moduleName)) take(icon);
  }
  for (const auto& [name, icon] : *_added) take(icon);
  // The name settles equal orders, since std::sort alone would leave their sequence open.
  std::sort(icons.begin(), icons.end(), [](auto& a, auto& b) {
    return std::tie(a.order, a.moduleName) < std::tie(b.order, b.moduleName);
  });
  return icons;
}

int MainIconsManager::badgeOf(const MainIcon& icon) {
  // An icon's own counter goes before the general count for its module.
  return icon.badge ? icon.badge() : the<Badges>().waitingIn(icon.moduleName);
}

const ManagerRow<MainIconsManager> mainIconsManagerRow{Hears::Late};

}  // namespace kite
