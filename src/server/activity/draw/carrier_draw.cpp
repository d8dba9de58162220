#include "kite/rule/activity/draw/carrier_draw.h"

#include "server/activity/run.h"
#include "server/answer.h"
#include "server/pay.h"

namespace server {
namespace {

// A red dot tells of materials that are enough for an exchange.
void countExchanges(Run& run) {
  if (!run.isPlayed()) return;
  const auto isOwned = [&](const auto& item) {
    return owned(run.p, NeedKind::Item, item.id) >= item.count;
  };
  for (const Offers* offers : {&carrierExchange(), &commonExchange()})
    for (const Pack& pack : packsOf(run.state, *offers))
      run.state.icon.num += !pack.isSoldOut() && std::ranges::all_of(pack.price, isOwned);
}

const RulesRow rules(carrierDraw, {.detail = countExchanges});

}  // namespace
}  // namespace server
