/*
 * Collects the player, the current server and the SDK's user id into one table for the publisher,
 * with numbers written as text. Each call also paints the player's portrait into a file and passes
 * its path.
 */
#include "kite/manager/role/sdk_account.h"

#include <filesystem>

#include "engine/settings.h"
#include "engine/snapshot.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/role/role_manager.h"
#include "look/scenery/officer.h"

namespace kite {

// Faces are painted, and the publisher wants a file. Empty where none can be written.
static std::string rolePhoto() {
  const auto& folder = the<engine::Settings>().writable;
  if (folder.empty()) return {};
  // With an error code, absolute() reports a failure there instead of throwing. The file name is
  // the same for every role, and a picture that can't be saved gives an empty path.
  std::error_code ignored;
  const auto path = (std::filesystem::absolute(folder, ignored) / "role_photo.png").string();
  return engine::savePicture(look::officerBust(int(role().touXiang), 256), 1, path) ? path : "";
}

sdk::Table sdkAccount() {
  const auto& player = the<RoleManager>();
  const auto& server = the<LoginManager>().getCurServer();
  return {{"userId", the<sdk::SDKManager>().getUID()},
          {"roleId", std::to_string(player.getRoleId())},
          {"rolePhoto", rolePhoto()},
          {"serverName", server.name},
          {"serverCode", std::to_string(server.area_id)},
          {"roleName", player.getRoleName()},
          {"roleLevel", std::to_string(player.getLevel())},
          {"vipLevel", std::to_string(player.getVipLevel())}};
}

}  // namespace kite
