// Members shorten each other's timers.
#include "kite/core/find.h"
#include "kite/message/bag/bag.h"
#include "kite/rule/common.h"
#include "server/armory/orders.h"
#include "server/build/base.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/stand_ins.h"

namespace server {
namespace {

std::int32_t mostHelpers(const Corps& corps) {
  return std::int32_t(commonCfg("corpsHelpers")) + corps.level();
}

// A request belongs to the order, so it follows its owner into another corps.
bool wantsHelp(const Order& order) { return order.helped && !order.waits(); }

bool canHelp(const Player& p, const Corps& corps, RoleId asker, const Order& order) {
  return asker != p.id && wantsHelp(order) && !contains(order.helpers, p.id) &&
         std::ssize(order.helpers) < mostHelpers(corps);
}

CorpsHelpInfo infoOf(const World& world, const Corps& corps, RoleId askerId, const Order& order) {
  const auto asker = playerLine(world, askerId);
  const bool isBuilding = TimerKind(order.kind) == TimerKind::Building;
  return {asker.roleId,
          isBuilding ? HelpBuilding : HelpResearch,
          order.place,
          asker.name,
          asker.looks,
          std::int32_t(order.helpers.size()),
          mostHelpers(corps),
          isBuilding ? look(world, askerId).get<Base>().buildings.at(order.place).type : 0};
}

CorpsHelpRsp askForHelp(Player& p, const CorpsHelpReq& m) {
  const Corps& corps = corpsOf(p);
  if (m.type != HelpBuilding && m.type != HelpResearch) refuse(Code::Impossible);
  Order& order =
      orderAt(p, m.type == HelpBuilding ? TimerKind::Building : TimerKind::Research, m.buildId);
  // Comes before the flag is set, so that a waiting order can still ask once it runs.
  if (order.waits()) refuse(Code::NothingRuns);
  // Sets the flag and tests its old value in one step; a second request for the same order ends
  // here.
  if (std::exchange(order.helped, true)) refuse(Code::AlreadyAskedForHelp);
  tellCorps(p.world, corps, CorpsAddHelpNotify{infoOf(p.world, corps, p.id, order)});
  double delay = 0;
  for (const auto& seat : corps.members)
    if (isHuman(p.id) && isStandIn(seat.roleId) && awaySeconds(p.world, seat.roleId) == 0)
      Player(p.world, seat.roleId).later(delay += replyDelay(), "corpsHelps", p.id);
  return {m.buildId};
}

// The caller must have checked canHelp, and the asker must still have an order with this index,
// since the result of the search is used as it is.
void help(Player& p, const Corps& corps, RoleId askerId, std::int32_t index) {
  Player asker(p.world, askerId);
  Order& order = *std::ranges::find(asker.get<Orders>().all, index, &Order::index);
  // Comes before infoOf, so that the number of helpers sent out includes this one.
  order.helpers.push_back(p.id);
  const auto info = infoOf(p.world, corps, askerId, order);
  // One percent of the whole time, but at least the configured seconds: an order of 36000 seconds
  // loses 360 if the setting is lower.
  const auto seconds = std::max(commonCfg("corpsHelpSeconds"), order.total / 100);
  // Worked out here because the messages go out before shorten runs. With 250 seconds left and 360
  // to take off, 0 is sent.
  const auto left = std::max<std::int64_t>(order.timeLeft(p.world).sent - seconds, 0);
  asker.push(CorpsHelpNotify{info.type, info.buildId, {left}, p.role.jueSeMing});
  asker.push(CorpsAddHelpNotify{info});
  shorten(asker, order, seconds);
  did(p, Deed::CorpsHelped);
  // Compares the old count: with a limit of 10, the counts 0 to 9 are paid and the eleventh help
  // is not.
  if (ofToday<CorpsDay>(p).helps++ < commonCfg("corpsPaidHelps"))
    earnContribution(p, commonCfg("corpsHelpContribution"));
}

// A request that has ended meanwhile is no reason to refuse.
void helpOthers(Player& p, const CorpsHelpOtherReq& m) {
  const Corps& corps = corpsOf(p);
  for (const auto& seat : corps.members) {
    // Runs over a copy, because help changes the orders of this member. The index leads back to
    // the real order.
    for (const Order& order : std::vector(look(p.world, seat.roleId).get<Orders>().all)) {
      if (!canHelp(p, corps, seat.roleId, order)) continue;
      const auto info = infoOf(p.world, corps, seat.roleId, order);
      if (m.isOneKey == 1 ||
          (info.playerId == m.playerId && info.type == m.type && info.buildId == m.buildId))
        help(p, corps, seat.roleId, order.index);
    }
  }
}

// Players see their own requests too, even with all helpers found, though canHelp rejects these.
CorpsHelpInfoRsp requestsFor(const Player& p, const Corps& corps) {
  CorpsHelpInfoRsp list;
  for (const auto& seat : corps.members)
    for (const Order& order : look(p.world, seat.roleId).get<Orders>().all)
      if (canHelp(p, corps, seat.roleId, order) || (seat.roleId == p.id && wantsHelp(order)))
        list.helpList.push_back(infoOf(p.world, corps, seat.roleId, order));
  return list;
}

void tellRequests(World& world, std::int64_t corpsId) {
  // Each member gets a list of their own, since canHelp depends on who reads it.
  if (const Corps* corps = world.all<Corps>().find(corpsId))
    tellEach(world, *corps, [&](Player& member) { member.push(requestsFor(member, *corps)); });
}

const Feature helping([] {
  answer<CorpsHelpReq>(askForHelp);
  answer<CorpsHelpInfoReq>([](Player& p, auto&) { return requestsFor(p, corpsOf(p)); });
  answer<CorpsHelpOtherReq>(helpOthers);
  due("corpsHelps", [](Player& standIn, auto) { act(standIn, CorpsHelpOtherReq{.isOneKey = 1}); });
  // Looks at the orders before and after, since a request that has just ended shows only in the
  // old ones and a new one only in the new.
  afterwards<Orders>([](Player& p, const Orders& was) {
    if (std::ranges::any_of(was.all, wantsHelp) ||
        std::ranges::any_of(p.read<Orders>().all, wantsHelp))
      tellRequests(p.world, p.role.junTuanId);
  });
  changed<Role>([](Player& p, const Role& was) {
    if (was.junTuanId != p.role.junTuanId && std::ranges::any_of(p.read<Orders>().all, wantsHelp))
      for (const auto corpsId : {was.junTuanId, p.role.junTuanId}) tellRequests(p.world, corpsId);
  });
});

}  // namespace
}  // namespace server
