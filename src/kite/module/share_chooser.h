#pragma once
#include <functional>

#include "kite/manager/role/role_manager.h"
#include "kite/rule/chat/chat.h"

// Asks where to share something, and checks whether the player may do so now.
namespace kite {

inline constexpr ShareTo crossServerChat{KuaFu1Tab};
inline constexpr int shareLevel = 14;

struct Share {
  std::function<bool(ShareTo channel)> send;  // false: it was not sent
  bool hasPicture = false;                    // it can go to another app as well
  bool isPictureNew = false;                  // and the player has never done so
  int cooldown = 9;                 // shares with the same number wait for each other in world chat
  bool isPaced = true;              // it has to wait some time after the last share
  bool isAcrossServers = false;     // players of other servers may want to know it
  std::function<void()> post = {};  // opens the window for a post about it, if it can have one
};

// For a share that is a payload (manager/chat/share_manager.h).
Share shareOf(struct SharePayload payload);
// Whether any channel takes the share. If none does, there should be no button for it.
bool canShare(const Share& share);
void showShareChooser(const engine::Owner& owner, Share share);
// Shows the chooser, or tells players who may not chat yet that they can't share.
void showShareChooserIfChatting(const engine::Owner& owner, Share share);

}  // namespace kite
