/*
 * Connects a role's attributes with the rest of the server. It has all powers counted at the
 * start, adds the rank to the units' bonuses, names the strongest roles and reports changed
 * attributes to the client. What is reported is decided by the rows of ShuXingBiaoCfg, not by the
 * fields of Role.
 */
#include "kite/rule/role/role.h"

#include "server/answer.h"
#include "server/armory/unit_bonus.h"
#include "server/board.h"

namespace server {

// Ranks only the roles on the player's own server and returns the ids on the first page of three,
// or fewer if there are fewer roles.
static std::vector<std::int64_t> strongestRoles(const Player& p) {
  constexpr std::int64_t named = 3;
  const Board byPower = board(p.world, onServer(serverOf(p.state())),
                              [](const State& role) { return role.get<Role>().zhanDouLi; });
  std::vector<std::int64_t> ids;
  for (const auto& entry : byPower.page(1, named)) ids.push_back(entry.id);
  return ids;
}

const Feature role([] {
  // Power is counted anew only when a role changes, and this version may count it in another way.
  atStart([](World& world) {
    for (const auto& [id, role] : world.roles) world.touch(id);
    world.countPowers();
  });
  command("setLevel", [](Player& p, auto& words) { p.role.dengJi = words.number(0, 1); });
  addsToUnits([](const State& role, auto&, auto& sum) { addRank(sum, role.get<Role>()); });
  atLogin([](Player& p, PlayerLoginRes& record) { record.powerTopIds = strongestRoles(p); });
  answer<PowerTopPlayerIdsReq>(
      [](Player& p, auto&) { return PowerTopPlayerIdsRsp{strongestRoles(p)}; });
  changed<Role>([](Player& p, const Role& before) {
    Role was = before;
    PlayerAttrNotify changes;
    for (const auto& row : config<ShuXingBiaoCfg>()) {
      // Looks the field up by its name, as a number and as a text; a lookup that finds nothing
      // gives null. An attribute without a row in the table is never reported.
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
