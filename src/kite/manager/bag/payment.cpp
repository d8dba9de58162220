/*
 * Settles how a price in money can be paid on this device and server, and starts the purchase that
 * way. The choice is worked out anew at each call and kept nowhere.
 */
#include "kite/manager/bag/payment.h"

#include "engine/settings.h"
#include "kite/game/game.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/login/login_manager.h"
#include "kite/message/service/cheat.h"
#include "sdk/sdk_manager.h"

namespace kite {

Payment payment() {
  // The phone's store wins: with it, a practice mark on the server has no effect.
  if (the<sdk::SDKManager>().isAccessSDK()) return Payment::Store;
  // The stored record of the last server may be older than the table.
  const auto* server = config<ServerCfg>().find(the<LoginManager>().getCurServer().id);
  return server && server->practiceStore == 1 ? Payment::Practice : Payment::None;
}

std::string priceText(std::int64_t price) { return getLang("limitTimeGift_8", price); }

bool payMoney(int price, const std::string& tag, int fromType) {
  if (payment() == Payment::Practice) {
    // For price 6 and tag "3_12131_1" the line is "chongZhi 6 0 3_12131_1". It is built now and
    // kept by the lambda until the player says yes.
    ask({.name = "payMoney",
         .text = getLang("recharge_practice", priceText(price)),
         .yes = [line = "chongZhi " + std::to_string(price) + " 0 " + tag] {
           request(CheatReq{line});
         }});
    // True already while the question is open, whatever the answer will be.
    return true;
  }
  if (payment() == Payment::None || the<engine::Settings>()._cusInfo9 == 1) {
    showTip(payment() == Payment::None ? "recharge_noStore" : "common_10090");
    return false;
  }
  the<sdk::SDKManager>().doPay(price, tag, fromType);
  return true;
}

}  // namespace kite
