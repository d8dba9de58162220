/*
 * Builds the chat sender from the player's record and adds what RoleManager and the pub know.
 */
#include "kite/manager/role/chat_identity.h"

#include "kite/event/role/identity.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/role/looks.h"

namespace kite {

ChatPlayerInfo createChatPlayerInfo() {
  const auto& player = the<RoleManager>();
  ChatPlayerInfo sender = chatSenderOf(player.getRoleId(), role());
  sender.isInstructor = player.getInstr();
  sender.isLeader = player.getLeader();
  sender.chatBoxId = player.getPlayerChatBoxBG();
  // Listeners write cityId into this event during the dispatch, so it is read afterwards.
  EventName::SITTING_PUB pub;
  dispatchEvent(pub);
  sender.pubCityId = pub.cityId;
  return sender;
}

}  // namespace kite
