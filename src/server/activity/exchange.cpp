/*
 * Answers the requests of an exchange shop with the packs from those parts of the activity whose
 * offers are marked isExchange. The list has a row for each pack with the number bought, then a
 * row for each material with the number owned. A purchase finds its pack by key, buys it, and
 * reads the run again before it answers.
 */
#include "kite/message/activity/services.h"
#include "kite/message/service/mall.h"
#include "server/activity/claims.h"
#include "server/answer.h"
#include "server/bag/cards.h"
#include "server/pay.h"

namespace server {
namespace {

std::vector<Pack> exchangePacks(const Run& run) {
  std::vector<Pack> all;
  for (const Part& part : run.activity.parts) {
    if (!part.offers || !part.offers->isExchange) continue;
    for (Pack& pack : packsOf(run.state, *part.offers)) all.push_back(std::move(pack));
  }
  return all;
}

const Feature exchange([] {
  answer<ActTimeShipShopInfoReq>([](Player& p, auto& m) {
    const Run run(p, m.id);
    ActTimeShipShopInfoRsp shop{.id = m.id};
    std::set<std::int32_t> materials;
    for (const Pack& pack : exchangePacks(run)) {
      shop.infoList.push_back({pack.key, pack.bought});
      // Packs with something in held add no materials. The set lists a material once, even if
      // several packs cost it.
      if (pack.held.empty())
        for (const auto& item : pack.price) materials.insert(item.id);
    }
    for (auto id : materials) shop.infoList.push_back({id, owned(p, NeedKind::Item, id)});
    return shop;
  });
  answer<ActTimeShipShopBuyReq>([](Player& p, auto& m) {
    Run run(p, m.id);
    const auto packs = exchangePacks(run);
    const auto pack = std::ranges::find(packs, m.index, &Pack::key);
    if (pack == packs.end()) refuse(Code::ActivityLocked);
    buyPack(run, *pack);
    for (const auto& item : pack->goods)
      if (hasSparePortrait(p, item.id)) refuse(Code::OfferOwned);
    // Without this, the answer would have the values from before the purchase.
    run.read();
    tellAgain(p, m.id);
    return ActTimeShipShopBuyRsp{m.id, m.index, run.state.value(m.index), run.state.detail.param3};
  });
});

}  // namespace
}  // namespace server
