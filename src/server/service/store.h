#pragma once
#include <functional>

#include "server/player.h"

// The practice store: what a phone would buy with money is handed out, and nothing is paid. The
// client sends "chongZhi PRICE 0 TAG"; a tag such as 3_12131_1 holds kind, activity and index.
namespace server {

struct Purchase {
  std::int32_t price = 0;  // as the client names it
  std::int32_t kind = 0, id = 0, index = 0;
};

// The handler refuses what is unknown or sold out, delivers, and returns what the offer really
// costs; at any other price all is undone. Several features may share a kind: a handler returns 0
// for an id that is not its own. VIP experience, the deeds and the notice follow by themselves.
void sells(std::int32_t kind, std::function<std::int32_t(Player& p, const Purchase&)> handler);
// Called after every purchase with money, whatever was bought.
void afterPurchase(std::function<void(Player& p, std::int32_t price)> handler);

}  // namespace server
