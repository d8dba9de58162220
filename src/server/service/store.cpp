#include "kite/config/bag/recharge.h"
#include "kite/rule/bag/item.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/deeds.h"
#include "server/service/vip.h"

namespace server {

const Feature store([] {
  command("chongZhi", [](Player& p, const Words& words) {
    const auto* offer = config<ChongZhiCfg>().find(words.number(0));
    if (!offer) refuse(Code::Impossible);
    give(p, GameDef::ITEM_GOLD, offer->jinBi);
    gainVipExperience(p, offer->jinBi);
    p.role.chongZhi += offer->id * 100;
    did(p, Deed::Recharged, offer->jinBi);
    p.push(ChargeCompleteNotify{offer->id * 100});
  });
});

}  // namespace server
