/*
 * Takes the money for a pack and keeps its tag in a set while a store payment is open. pay() adds
 * the tags, and the handlers set up in registerAll() remove them once the server describes the
 * offer again.
 */
#include "kite/manager/activity/pack_payments.h"

#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/bag/payment.h"
#include "kite/message/activity/limit_time_gift.h"
#include "kite/message/role/role.h"

namespace kite {

using activity::PackKind;

bool PackPayments::pay(Tag tag, int price, int fromType) {
  // An open question outlives its event, and then nobody would deliver what the store charges.
  if (const auto why = the<ActivityManager>().whyClosed(tag.id);
      tag.kind == PackKind::Activity && !why.empty()) {
    showTip(why);
    return false;
  }
  if (_waiting->contains(tag)) {
    showTip("recharge_waiting");
    return false;
  }
  const auto text = std::to_string(int(tag.kind)) + "_" + std::to_string(tag.id) + "_" +
                    std::to_string(tag.index);
  if (!payMoney(price, text, fromType)) return false;
  // Only a store payment stays open, so a pack paid for in another way leaves no tag and can be
  // bought again at once.
  if (payment() == Payment::Store) _waiting->insert(tag);
  return true;
}

void PackPayments::registerAll() {
  // Fresh details free the packs of that one activity; a gift list frees those of every series.
  on<ActInfoRsp>([this](auto& detail) {
    std::erase_if(*_waiting,
                  [&](Tag tag) { return tag.kind == PackKind::Activity && tag.id == detail.id; });
  });
  on<ActGiftListRsp>([this] {
    std::erase_if(*_waiting, [](Tag tag) { return tag.kind == PackKind::LimitedGift; });
  });
  on<ChargeCompleteNotify>(received());
}

const ManagerRow<PackPayments> packPaymentsRow;

}  // namespace kite
