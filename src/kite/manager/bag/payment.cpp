#include "kite/manager/bag/payment.h"

#include "kite/game/game.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/login/login_manager.h"
#include "kite/message/service/cheat.h"
#include "sdk/sdk_manager.h"

namespace kite {

Payment payment() {
  if (the<sdk::SDKManager>().isAccessSDK()) return Payment::Store;
  // The stored record of the last server may be older than the table.
  const auto* server = config<ServerCfg>().find(the<LoginManager>().getCurServer().id);
  return server && server->practiceStore == 1 ? Payment::Practice : Payment::None;
}

std::string priceText(std::int64_t price) {
  return price == 1 ? getLang("recharge_oneCredit") : getLang("recharge_price", price);
}

void payMoney(int price, const std::string& tag, int fromType) {
  switch (payment()) {
    case Payment::Store:
      return the<sdk::SDKManager>().doPay(price, tag, fromType);
    case Payment::Practice:
      return ask({.name = "payMoney",
                  .text = getLang("recharge_practice", priceText(price)),
                  .yes = [line = "chongZhi " + std::to_string(price) + " 0 " + tag] {
                    request(CheatReq{line});
                  }});
    case Payment::None:
      return the<TipsWordManager>().showKey("recharge_noStore");
  }
}

}  // namespace kite
