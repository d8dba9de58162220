#include "kite/event/role/kona.h"
#include "kite/event/role/role.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {

// Keeps an icon on the main screen for as long as an offer waits for the player.
class KonaManager final : public BaseManager {
  void registerAll() override {
    on<EventName::UPDATE_KONA_ICON>([] { showIcon(); });
    on<PlayerEnterMainRsp>([] { showIcon(); });  // offers outlive a login, icons do not
  }
  static int offers() { return int(the<RoleManager>().getKonaInfo().size()); }
  static void showIcon() {
    if (offers() == 0) return the<MainIconsManager>().cleanIcon(typeName<KonaMod>());
    the<MainIconsManager>().addIcon({.name = "kona_icon",
                                     .icon = "life-buoy",
                                     .place = MainPlace::Side,
                                     .order = 90,
                                     .badge = offers,
                                     .moduleName = std::string(typeName<KonaMod>())});
  }
};
const ManagerRow<KonaManager> konaManagerRow;

}  // namespace kite
