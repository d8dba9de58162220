// Members shorten each other's timers.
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

// None once it has ended.
const Order* orderOf(const World& world, const HelpRequest& request) {
  const auto& orders = look(world, request.asker).get<Orders>().all;
  const auto found = std::ranges::find(orders, request.order, &Order::index);
  return found == orders.end() ? nullptr : &*found;
}

CorpsHelpInfo infoOf(const World& world, const Corps& corps, const HelpRequest& request) {
  const Order& order = *orderOf(world, request);
  const auto asker = playerLine(world, request.asker);
  const bool isBuilding = TimerKind(order.kind) == TimerKind::Building;
  return {asker.roleId,
          isBuilding ? HelpBuilding : HelpResearch,
          order.place,
          asker.name,
          asker.looks,
          std::int32_t(request.helpers.size()),
          mostHelpers(corps),
          isBuilding ? look(world, request.asker).get<Base>().buildings.at(order.place).type : 0};
}

bool canHelp(const Player& p, const Corps& corps, const HelpRequest& request) {
  return request.asker != p.id && orderOf(p.world, request) &&
         std::ranges::count(request.helpers, p.id) == 0 &&
         std::ssize(request.helpers) < mostHelpers(corps);
}

void dropEnded(const World& world, Corps& corps) {
  std::erase_if(corps.helpRequests, [&](auto& request) { return !orderOf(world, request); });
}

CorpsHelpRsp askForHelp(Player& p, const CorpsHelpReq& m) {
  Corps& corps = changeCorps(p);
  if (m.type != HelpBuilding && m.type != HelpResearch) refuse(Code::Impossible);
  Order& order =
      orderAt(p, m.type == HelpBuilding ? TimerKind::Building : TimerKind::Research, m.buildId);
  if (order.waits()) refuse(Code::NothingRuns);
  if (std::exchange(order.helped, true)) refuse(Code::AlreadyAskedForHelp);
  dropEnded(p.world, corps);
  corps.helpRequests.push_back({p.id, order.index});
  tellCorps(p.world, corps, CorpsAddHelpNotify{infoOf(p.world, corps, corps.helpRequests.back())});
  double delay = 0;
  for (const auto& seat : corps.members)
    if (isHuman(p.id) && isStandIn(seat.roleId) && awaySeconds(p.world, seat.roleId) == 0)
      Player(p.world, seat.roleId).later(delay += replyDelay(), "corpsHelps", p.id);
  return {m.buildId};
}

void help(Player& p, const Corps& corps, HelpRequest& request) {
  request.helpers.push_back(p.id);
  const auto info = infoOf(p.world, corps, request);
  Player asker(p.world, request.asker);
  Order& order = *std::ranges::find(asker.get<Orders>().all, request.order, &Order::index);
  const auto seconds = std::max(commonCfg("corpsHelpSeconds"), order.total / 100);
  const auto left = std::max<std::int64_t>(order.timeLeft(p.world).sent - seconds, 0);
  asker.push(CorpsHelpNotify{info.type, info.buildId, {left}, p.role.jueSeMing});
  asker.push(CorpsAddHelpNotify{info});
  shorten(asker, order, seconds);
  did(p, Deed::CorpsHelped);
  if (ofToday<CorpsDay>(p).helps++ < commonCfg("corpsPaidHelps"))
    earnContribution(p, commonCfg("corpsHelpContribution"));
}

CorpsHelpInfoRsp requestsFor(const Player& p, const Corps& corps) {
  CorpsHelpInfoRsp list;
  for (const auto& request : corps.helpRequests)
    if (canHelp(p, corps, request) || (request.asker == p.id && orderOf(p.world, request)))
      list.helpList.push_back(infoOf(p.world, corps, request));
  return list;
}

void tellRequests(World& world, const Corps& corps) {
  tellEach(world, corps, [&](Player& member) { member.push(requestsFor(member, corps)); });
}

// An order for which the player has asked for help has ended, or somebody has helped with it.
void tellProgress(Player& asker) {
  auto all = asker.world.all<Corps>();
  const auto* found = all.find(asker.role.junTuanId);
  if (!found || std::ranges::count(found->helpRequests, asker.id, &HelpRequest::asker) == 0) return;
  Corps& corps = all.change(found->id);
  dropEnded(asker.world, corps);
  tellRequests(asker.world, corps);
}

// Who has helped with an order, while its owner has no corps.
struct FormerHelpers {
  std::map<std::int32_t, std::vector<RoleId>> byOrder;
};

// Players who change corps take their requests along. Nobody helps twice with the same order.
void takeRequestsAlong(Player& p, std::int64_t corpsId) {
  auto all = p.world.all<Corps>();
  const auto* corps = all.find(corpsId);
  if (!corps || std::ranges::count(corps->helpRequests, p.id, &HelpRequest::asker) == 0) return;
  auto& former = p.get<FormerHelpers>().byOrder = {};
  std::erase_if(all.change(corpsId).helpRequests, [&](auto& request) {
    if (request.asker == p.id) former[request.order] = request.helpers;
    return request.asker == p.id;
  });
  tellRequests(p.world, *corps);
}

void bringRequests(Player& p) {
  const auto wasAsked = [](const Order& order) { return order.helped && !order.waits(); };
  if (std::ranges::none_of(p.read<Orders>().all, wasAsked)) return;
  auto former = p.read<FormerHelpers>().byOrder;
  Corps& corps = changeCorps(p);
  for (const auto& order : p.read<Orders>().all)
    if (wasAsked(order)) corps.helpRequests.push_back({p.id, order.index, former[order.index]});
  tellRequests(p.world, corps);
}

const Feature helping([] {
  answer<CorpsHelpReq>(askForHelp);
  answer<CorpsHelpInfoReq>([](Player& p, auto&) { return requestsFor(p, corpsOf(p)); });
  afterwards<Orders>([](Player& p, auto&) { tellProgress(p); });
  onLeavingCorps(takeRequestsAlong);
  changed<Role>([](Player& p, const Role& was) {
    if (was.junTuanId != p.role.junTuanId && p.role.junTuanId != 0) bringRequests(p);
  });
  // A request that has ended meanwhile is no reason to refuse.
  answer<CorpsHelpOtherReq>([](Player& p, auto& m) {
    Corps& corps = changeCorps(p);
    for (auto& request : corps.helpRequests) {
      if (!canHelp(p, corps, request)) continue;
      const auto info = infoOf(p.world, corps, request);
      if (m.isOneKey == 1 ||
          (info.playerId == m.playerId && info.type == m.type && info.buildId == m.buildId))
        help(p, corps, request);
    }
  });
  due("corpsHelps", [](Player& standIn, auto) { act(standIn, CorpsHelpOtherReq{.isOneKey = 1}); });
});

}  // namespace
}  // namespace server
