#include "kite/manager/bag/payment.h"

#include "kite/game/game.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/message/service/cheat.h"
#include "sdk/sdk_manager.h"

namespace kite {

Payment payment() {
  if (the<sdk::SDKManager>().isAccessSDK()) return Payment::Store;
#ifdef KITE_CHECKED
  return Payment::Developer;
#else
  return Payment::None;
#endif
}

void payMoney(int price, const std::string& tag, int fromType) {
  switch (payment()) {
    case Payment::Store:
      return the<sdk::SDKManager>().doPay(price, tag, fromType);
    case Payment::Developer:
      request(CheatReq{"chongZhi " + std::to_string(price) + " 0 " + tag});
      return;
    case Payment::None:
      return the<TipsWordManager>().showKey("recharge_noStore");
  }
}

}  // namespace kite
