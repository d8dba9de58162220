/*
 * Keeps which skins of the board game a player owns and which one is worn, and answers the
 * requests to list, buy and wear them. The list for a race gives the worn skin of each piece's
 * owner, while the detail list goes through the configured skins and marks them for one player. A
 * purchase or a change answers with the fresh detail list, and a change is also told to the corps.
 */
#include "kite/rule/arena/board.h"
#include "server/answer.h"
#include "server/arena/board_race.h"
#include "server/bag/bag.h"
#include "server/claims.h"
#include "server/pay.h"
#include "server/stand_ins.h"
#include "server/topics.h"

namespace server {
namespace {

struct BoardSkins {
  std::vector<std::int32_t> owned = {defaultSkin()};
  std::int32_t worn = defaultSkin();
};

CorpsBigRicherSkinDetailRsp skinsOf(Player& p) {
  const auto& skins = p.read<BoardSkins>();
  CorpsBigRicherSkinDetailRsp detail;
  for (const auto& row : config<DaFuWengMoXingCfg>()) {
    const auto price = needsOf(std::vector<ItemCount>{{row.param, 1}}).front();
    detail.skinDetailList.push_back({row.id, contains(skins.owned, row.id), skins.worn == row.id,
                                     owned(p, price.kind, price.id)});
  }
  return detail;
}

const Feature boardSkins([] {
  furnishes([](Player& standIn, Dice& dice) {
    std::vector<std::int32_t> all;
    for (const auto& row : config<DaFuWengMoXingCfg>()) all.push_back(row.id);
    if (!all.empty() && dice.chance(60)) standIn.get<BoardSkins>().worn = dice.pick(all);
  });
  answer<CorpsBigRicherSkinListReq>([](Player& p, auto&) {
    CorpsBigRicherSkinListRsp list;
    for (const auto& piece : raceOf(p).pieces)
      list.skinList.push_back({piece.roleId, look(p.world, piece.roleId).get<BoardSkins>().worn});
    return list;
  });
  answer<CorpsBigRicherSkinDetailReq>([](Player& p, auto&) { return skinsOf(p); });
  answer<CorpsBigRicherSkinOperReq>([](Player& p, auto& m) {
    const auto* row = config<DaFuWengMoXingCfg>().find(m.id);
    auto& skins = p.get<BoardSkins>();
    if (!row) refuse(Code::Impossible);
    if (m.type == UseSkin) {
      if (!contains(skins.owned, m.id)) refuse(Code::SkinNotOwned);
      skins.worn = m.id;
      tell(p.world, Topic{TopicKind::Board, p.role.junTuanId},
           CorpsBigRicherSkinListRsp{{{p.id, m.id}}});
    } else if (!contains(skins.owned, m.id)) {
      // Buying a skin does not put it on. A request to buy one that is already owned costs nothing
      // and just returns the details.
      take(p, row->param, row->value);
      skins.owned.push_back(m.id);
    }
    return skinsOf(p);
  });
});

}  // namespace
}  // namespace server
