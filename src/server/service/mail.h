#pragma once
#include <concepts>

#include "kite/core/item_count.h"
#include "server/player.h"

// How any feature writes to a player, with or without a reward:
//   sendMail(p, {.cfgId = 2401, .args = {rank, MailArgument::nameOf(bossId)}, .items = prize});
// The template is a row of res/config/YouJianCfg/<feature>.txt.
namespace server {

// Fills one %s of a template.
struct MailArgument {
  MailArgument(std::string text);  // whatever a player has typed
  MailArgument(const char* text) : MailArgument(std::string(text)) {}
  MailArgument(std::integral auto number) : encoded(std::to_string(number)) {}
  static MailArgument nameOf(std::int64_t id);  // of a monster or a map object
  static MailArgument text(std::int32_t id);    // a row of ServercontentCfg
  static MailArgument items(const std::vector<kite::ItemCount>& items);

  std::string encoded;
};

struct SystemMail {
  std::int32_t cfgId = 0;
  std::vector<MailArgument> args = {};      // of its text and its preview
  std::vector<kite::ItemCount> items = {};  // wait in the mail until they are collected
};
// Stand-ins get none.
void sendMail(Player& p, const SystemMail& mail);
void sendMail(World& world, RoleId id, const SystemMail& mail);

// A letter from one player to another, as in a mail to a whole corps. Only the blacklist stops it.
void sendLetter(Player& from, RoleId to, const std::string& title, const std::string& text);
// The writer's own copy of what went to several, who have a name in common.
void keepCopy(Player& writer, const std::string& receivers, const std::string& title,
              const std::string& text);

}  // namespace server
