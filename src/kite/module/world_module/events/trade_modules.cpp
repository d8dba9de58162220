/*
 * Fills the window of the player's own harbor with its goods, income, trading post, convoys and
 * shop. Pages are drawn afresh from what TradeManager and PortTradeManager hold, and presses only
 * send requests. The server's answers change the managers' data, and the handlers in registerAll
 * then redraw the window or ask for more. A harbor level of 0 means that there is no harbor, and
 * two of the pages then show a notice instead. Two static rows at the end tie the window and its
 * waiting count to TradeMod.
 */
#include "kite/kit/screen/badges.h"
#include "kite/manager/world/port_trade_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/build/build.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/module/world_module/events/trade_parts.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/rule/build/build.h"
#include "kite/rule/world/tile_map.h"
#include "kite/rule/world/trade.h"

// The player's harbor.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;
using look::ButtonKind;

// A deal in state 0 still has its tax to collect, and any other state shows as done. The button
// keeps a copy of the id, since it is pressed long after the record's reference has gone. It
// passes false to take this one deal, where the header's button passes 0 and true.
NodeRef dealRow(const TradeDealRecord& deal) {
  return infoRow({.left = itemIcon(deal.tax),
                  .title = subColorStr(deal.name),
                  .text = formatDateTime(double(deal.time)),
                  .right = claimButton(deal.state == 0 ? Claim::Ready : Claim::Done,
                                       [id = deal.id] { trade().reqTradeTakeTax(id, false); })});
}

NodeRef shopPage() {
  Nodes parts{balance({settingsOf<MaoYiCfg>().bonus.id})};
  for (const auto& entry : config<TradeShopCfg>()) {
    // The limit is widened to 64 bits before the subtraction. With a limit of 5 and 3 exchanges
    // made, 2 are left. At 0 or below the button turns grey.
    const auto left = std::int64_t(entry.limit) - trade().getExchangeNumById(entry.id);
    auto exchange = pricedButton("map_event_buy", entry.price,
                                 [id = entry.id] { trade().reqTradeShopItemExchange(id); });
    exchange->setGray(left <= 0);
    auto shown = itemRow(entry.item);
    shown.text = getLang("map_event_left_today", left);
    shown.right = exchange;
    parts.push_back(infoRow(shown));
  }
  return pageOfRows(std::move(parts));
}

// The harbors of bases that the player has seen on the map, the nearest first.
std::vector<MapViewData> harborsInView() {
  // Caps the list, as the map may hold far more bases than a page should show.
  constexpr std::size_t listed = 8;
  const auto& world = the<WorldManager>();
  std::vector<MapViewData> bases;
  // Leaves out bases without a harbor and the player's own base, which is known by its position.
  for (const auto& [pos, base] : world.view.getViewPlayers())
    if (base.harborLv > 0 && pos != world.getSelfPos()) bases.push_back(base);
  // Sorts by squared distance, which gives the same order as the distance without a root. Bases
  // equally far away go by position: at tiles 100 and 200, the one at 100 comes first. So the
  // order doesn't change from one redraw to the next.
  std::ranges::sort(bases, {}, [&](auto& base) {
    return std::pair(WorldUtil::squaredDistance(world.getSelfPos(), base.pos), base.pos);
  });
  // The smaller of both sizes is needed because resize also grows a vector. With 3 bases and a
  // plain 8, five blank bases would be added.
  bases.resize(std::min(bases.size(), listed));
  return bases;
}

// Lists the player's convoys first, then the cities that trade, then the harbors of other players
// nearby. The convoys get no atZero callback, so a countdown that runs out here asks for nothing.
NodeRef ownConvoysPage() {
  Nodes parts;
  for (const auto& convoy : the<PortTradeManager>().getMyInTradeList())
    parts.push_back(convoyRow(convoy, goButton(convoy.pos)));
  parts.insert(parts.end(),
               {look::sectionHead(getLang("trade_markets")), note(getLang("trade_markets_hint"))});
  for (const auto& city : config<ChengShiCfg>()) {
    if (!isTradeCity(city)) continue;
    // The configured pair of coordinates becomes one tile number, which both the shown place and
    // the opened TradeCityMod use.
    const auto pos = WorldUtil::tileToNum(city.zuobiao[0], city.zuobiao[1]);
    parts.push_back(infoRow({.left = emblemIcon("harbor-dock"),
                             .title = getLang(city.name),
                             .text = whereText(pos),
                             .right = rowButton("protTrade_1001", [pos, id = city.id] {
                               open(TradeCityMod{pos, id});
                             })}));
  }
  // A player's harbor is opened by the player's id alone, while a city needs its tile and its id.
  for (const auto& base : harborsInView()) {
    parts.push_back(infoRow(
        {.left = portrait(base.head),
         .title = subColorStr(base.playerName),
         .text = getLang("army_46", base.harborLv) + "  " + whereText(base.pos),
         .right = rowButton("protTrade_1001", [id = base.playerId] { open(TradeOtherMod{id}); })}));
  }
  return pageOfRows(std::move(parts));
}

NodeRef noHarbor() {
  return column({.gap = 24, .padding = {0, 80}},
                {brassIcon("harbor-dock", 160), note(getLang("trade_53"))});
}

class TradeModule final : public EventWindow {
 public:
  // The tab order matters, because TradeMod's index picks the first tab by it. The goods and sales
  // pages capture this, as their tax and selling sheets need the window as owner. The sales page
  // checks the harbor level at each drawing, so it changes over once a harbor stands.
  TradeModule()
      : EventWindow("trade_title",
                    {{"trade_goods", scrollPage([this] { return goods(); })},
                     {.label = "trade_income",
                      .page = listPage(&TradeManager::getDealRecords, dealRow, "trade_no_income"),
                      .badge = [] { return trade().getCanTaskTaxCount(); }},
                     {"trade_sales", scrollPage([this] {
                        return trade().getHarborLevel() == 0 ? noHarbor() : ownTradingPost(*this);
                      })},
                     {"trade_convoys", scrollPage(ownConvoysPage)},
                     {"trade_shop", scrollPage(shopPage)}}) {}

 private:
  int firstTab() const override { return loadData<TradeMod>().index; }
  void registerAll() override {
    refreshOn<TradeCenterInfoRsp, TradeHarborInfoRsp, TradeTaxSettingRsp, TradeAddItemAmountRsp,
              TradeAddHisDataNotify, TradeTimeNotify, InTradeListNotify, TradeShopInfoRsp,
              TradeInfoRsp, TradeListNotify, TradeTakeTaxRsp, TradeShopItemExchangeRsp>();
    // Offering gold or taking it back doesn't redraw by itself. Both answers make the window ask
    // for the player's trade info again, so that the list comes from the server and isn't patched
    // here.
    on<TradeGoldRsp>(tip("port_offered"), [] { the<PortTradeManager>().reqMyTradeInfo(); });
    on<TradeBackRsp>([] { the<PortTradeManager>().reqMyTradeInfo(); });
    // The notice isn't checked for which building it concerns, so each one leads here. The first
    // harbor turns the level from 0 to 1, and the data that the pages need is then requested.
    // Without a harbor only the redraw happens.
    on<BuildUpgrateNotify>([this] {
      if (trade().getHarborLevel() > 0) askServer();
      refresh();
    });
  }
  void askServer() override {
    trade().reqTradeCenterInfo();
    trade().reqTradeHarborInfo();
    trade().reqTradeShopInfo();
    the<PortTradeManager>().reqMyTradeInfo();
  }
  NodeRef header() override {
    const auto level = trade().getHarborLevel();
    // There is room for one button beside the figures. Without a harbor it offers to build one,
    // but taxes waiting to be collected take its place.
    NodeRef right = level == 0 ? buildButton(Harbour) : nullptr;
    if (trade().getCanTaskTaxCount() > 0)
      right =
          rowButton("trade_collect", [] { trade().reqTradeTakeTax(0, true); }, ButtonKind::Green);
    return tradeHeader("trade_harbor_level", grouped(level), right);
  }
  NodeRef goods() const {
    const auto level = trade().getHarborLevel();
    if (level == 0) return noHarbor();
    const auto settings = settingsOf<MaoYiCfg>();
    Nodes parts;
    for (const auto& goods : trade().getGoods()) {
      // The price grows with each refill: at a refillPrice of 50 and 2 refills made, the next
      // costs 50 * 3 = 150 gold. The request carries only the key, so this sum serves for showing
      // and asking.
      const auto gold = settings.refillPrice * (std::int64_t(goods.refreshTimes) + 1);
      auto refill = pricedButton("trade_refill", {ITEM_GOLD, gold}, [gold, key = goods.key] {
        spendGold("trade_refill_ask", gold, [key] { trade().reqAddAmount(key); });
      });
      // Grey once the refills are used up, or when a refill would add nothing. If it would bring
      // the stock to 500 and 500 are there already, the player would pay for no gain.
      refill->setGray(goods.refreshTimes >= settings.refills ||
                      refilledStock(level, goods) <= goods.amount);
      // Copies the key, because the sheet calls this after the loop has moved on.
      const auto setTax = [key = goods.key](std::int32_t tax) {
        trade().reqTradeTaxSetting(key, tax);
      };
      parts.push_back(goodsRow({.harborLv = level}, goods,
                               {taxButton(*this, {.harborLv = level}, goods.tax, setTax), refill}));
    }
    parts.push_back(note(getLang("trade_goods_hint")));
    return pageOfRows(std::move(parts));
  }
};

// Nothing refers to these two constants by name: constructing them at start is what makes them
// count. The second gives the same number as the income tab's badge, so both must keep using
// getCanTaskTaxCount.
const ModuleRow<TradeModule, TradeMod> ownHarbor{{.number = 1210}};
const Waits<TradeMod> income{[] { return trade().getCanTaskTaxCount(); }};

}  // namespace
}  // namespace kite
