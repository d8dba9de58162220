/*
 * Lists the exchange packs with their keys and the number bought, and sells them through the same
 * claim steps as other rewards. A purchase uses the activity's own claim rule if that accepts it,
 * and claimByDescriptor otherwise; then the claimed hook runs and the run is read again for the
 * answer.
 */
#include "kite/message/activity/services.h"
#include "server/activity/claims.h"
#include "server/answer.h"

// Offers that are bought with messages of their own (Offers::isExchange). The purchase itself is
// that of any pack.
namespace server {
namespace {

std::vector<Pack> exchangesOf(const Run& run) {
  std::vector<Pack> all;
  for (const Part& part : run.activity.parts)
    if (part.offers && part.offers->isExchange)
      std::ranges::move(packsOf(run.state, *part.offers), std::back_inserter(all));
  return all;
}

const Feature exchangeShops([] {
  answer<ActTimeShipShopInfoReq>([](Player& p, auto& m) {
    ActTimeShipShopInfoRsp answer{m.id};
    for (const Pack& pack : exchangesOf(Run(p, m.id)))
      answer.infoList.push_back({pack.key, pack.bought});
    return answer;
  });
  answer<ActTimeShipShopBuyReq>([](Player& p, auto& m) {
    Run run(p, m.id);
    // The client orders by claimIndex, though the list above names packs by key.
    const auto isOffered = [&](const Pack& pack) { return pack.claimIndex == m.index; };
    // The claim steps get just an index, so this check limits the message to exchange offers.
    if (std::ranges::none_of(exchangesOf(run), isOffered)) refuse(Code::ActivityLocked);
    const ActRewardDrawReq request{m.id, m.index};
    ActRewardDrawRsp claim{m.id, m.index};
    const bool isOwn = run.rules.claim && run.rules.claim(run, request, claim);
    // claimByDescriptor returns the key under which the purchase was counted, and taken() needs
    // that key below.
    const auto key = isOwn ? m.index : claimByDescriptor(run, request);
    if (run.rules.claimed) run.rules.claimed(run, request, claim);
    run.read();
    tellAgain(p, m.id);
    constexpr int pointsIn = 3;
    return ActTimeShipShopBuyRsp{m.id, m.index, run.taken(key), run.state.param(pointsIn)};
  });
});

}  // namespace
}  // namespace server
