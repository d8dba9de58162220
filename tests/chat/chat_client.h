/*
 * Logs a role in and brings its chat connection up before a test body starts. A test can then push
 * lines from Boris or Anna's peers and wait until they stand in their lists.
 */
#pragma once
#include "client.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/login/login.h"

namespace kite {

// Anna's client, connected to the chat server.
struct ChatClient : Client {
  static constexpr std::int64_t anna = 10000000001, boris = 10000000002;

  ChatClient() { logIn(anna); }

  void logIn(std::int64_t roleId) {
    the<RoleManager>().setRoleId(roleId);
    receive(PlayerLoginRes{.playerData = {{{"dengJi", 30}}, {{"jueSeMing", "Anna"}}}});
    // The chat connection is opened on this answer, so the server can accept it only afterwards.
    receive(ChatServerInfoRsp{7});
    server.accept();
  }

  static ChatData line(std::string text, std::int32_t channel = WorldChannel,
                       std::int32_t mapId = 0) {
    return {.channel = channel,
            .mapId = mapId,
            .toId = channel == PrivateChannel ? anna : 0,
            .senderInfo = {.playerId = boris, .level = 9, .name = "Boris"},
            .contentInfo = {.msg = std::move(text), .sendTime = 500}};
  }

  // A push, and the time that it takes to enter its list.
  void hear(const ChatData& data) {
    receive(ChatNotify{data});
    play(0.2);
  }

  static ChatManager& chat() { return the<ChatManager>(); }
};

}  // namespace kite
