/*
 * Keeps for each role which gifts it has had, and tells the client at login. Vip experience is
 * given once; gold comes at the second of two steps of rating.
 */
#include "kite/message/build/build.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/service/vip.h"

namespace server {

// What some editions give to each role once.
struct OneTimeGifts {
  bool vipTaken = false;
  std::int32_t rating = 0;  // 0 not rated, 1 rated, 2 thanked for it
};

const Feature oneTimeGifts([] {
  atLogin([](Player& p, PlayerLoginRes& record) {
    record.happenState = p.read<OneTimeGifts>().vipTaken;
    record.evaluateState = p.read<OneTimeGifts>().rating;
  });
  answer<ExtraGiveVipExpReq>([](Player& p, auto&) {
    // Sets the mark and tests its old value in one step, so a second request is refused.
    if (std::exchange(p.get<OneTimeGifts>().vipTaken, true)) refuse(Code::GiftTaken);
    gainVipExperience(p, commonCfg("extra_vip_exp"));
  });
  answer<EvaluateGameStateReq>([](Player& p, auto& m) {
    constexpr std::int32_t thanked = 2;
    auto& rating = p.get<OneTimeGifts>().rating;
    // The state can only rise by one: 0 to 1, then 1 to 2. A request for 2 while the rating is 0
    // is refused, and so is everything after 2.
    if (rating == thanked || m.state != rating + 1) refuse(Code::GiftTaken);
    if (++rating == thanked) give(p, GameDef::ITEM_GOLD, commonCfg("evaluate_gold"));
    return EvaluateGameStateRsp{rating};
  });
});

}  // namespace server
