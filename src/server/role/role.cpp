#include "kite/rule/role/role.h"

#include "server/answer.h"
#include "server/armory/unit_bonus.h"
#include "server/board.h"

namespace server {

const Feature role([] {
  command("setLevel", [](Player& p, auto& words) { p.role.dengJi = words.number(0, 1); });
  addsToUnits([](const State& role, auto&, auto& sum) { addRank(sum, role.get<Role>()); });
  answer<PowerTopPlayerIdsReq>([](Player& p, auto&) {
    const Board strongest = board(p.world, onServer(serverOf(p.state())),
                                  [](const State& role) { return role.get<Role>().zhanDouLi; });
    PowerTopPlayerIdsRsp top;
    for (const auto& entry : strongest.page(1, 3)) top.powerTopIds.push_back(entry.id);
    return top;
  });
  changed<Role>([](Player& p, const Role& before) {
    Role was = before;
    PlayerAttrNotify changes;
    for (const auto& row : config<ShuXingBiaoCfg>()) {
      const auto* number = numberOf(p.role, row.attrName);
      const auto* text = textOf(p.role, row.attrName);
      if (number && *number != *numberOf(was, row.attrName))
        changes.attrList.push_back({row.id, *number});
      if (text && *text != *textOf(was, row.attrName))
        changes.attrStrList.push_back({row.id, *text});
    }
    p.push(changes);
  });
});

}  // namespace server
