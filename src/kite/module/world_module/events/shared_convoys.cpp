#include "kite/event/world/map_events.h"
#include "kite/kit/world_pixels.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/world_module/map_checks.h"
#include "kite/module/world_module/map_rows.h"

// Links in the chat to harbors, convoys and tiles.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;

void openSharedHarbor(const ChatLink& link) {
  if (!checkHarbor("trade_44")) return;
  link.id(3) == the<RoleManager>().getRoleId() ? open(TradeMod{}) : open(TradeOtherMod{link.id(3)});
}

// The link has the convoy's start and speed in points of the map, and its times in milliseconds.
void followSharedConvoy(const ChatLink& link) {
  constexpr double flippedHeight = 120800, farthest = 1e6;
  const auto number = [&](int field) { return std::strtod(link.text(field).c_str(), nullptr); };
  const double passed = getTimerS() * 1000 - number(6);
  if (number(7) * 1000 < passed) {
    if (link.value(2) == TROOP_TRADE_BACK) showTip("trade_46");
    if (link.value(2) == TROOP_TRADE) showTip("trade_47");
    return;
  }
  const double x = number(9) + passed * number(11), y = number(10) + passed * number(12);
  if (!(std::abs(x) < farthest && std::abs(y) < farthest)) return;
  const auto tile = tileMap().nearestOnMap(
      WorldUtil::pixToTile({float(x), float(link.text(13).empty() ? y : flippedHeight - y)}));
  visitTile(WorldUtil::tileToNum(tile.x, tile.y));
}

const ChatLinkRow links[] = {{'m', 1, openSharedHarbor},
                             {'m', 2, followSharedConvoy},
                             {'m', 3, [](const ChatLink& link) {
                                if (tileMap().contains(link.value(4))) visitTile(link.value(4));
                              }}};

}  // namespace
}  // namespace kite
