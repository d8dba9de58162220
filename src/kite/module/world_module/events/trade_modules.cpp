#include "kite/event/troop/army.h"
#include "kite/kit/parts/inputs.h"
#include "kite/manager/world/trade_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/module/world_module/map_checks.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/rule/world/tile_map.h"
#include "kite/rule/world/trade.h"

// The player's harbor, and the harbors and cities that convoys sail to.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;
using look::ButtonKind;

TradeManager& trade() { return the<TradeManager>(); }

NodeRef tradeHeader(const char* caption, std::string value, NodeRef right = {}) {
  const auto& left = trade().getRemainCount();
  return withFigures(featureBanner("ocean sea cargo-ship", "trade_title",
                                   isEventRunning(ACT_TRADE_DAY_ID) ? "act1213_desc" : "trade_text",
                                   "trade_rules"),
                     {{caption, std::move(value)},
                      {"trade_trades_left", grouped(left.tradeTimeLeft)},
                      {"trade_raids_left", grouped(left.attackTimeLeft)}},
                     std::move(right));
}

NodeRef goodsRow(TradePlace place, const TradeGoods& goods, Nodes buttons) {
  const auto item = itemOfGoods(place, goods.key);
  const auto capacity = stockCapacity(place, goods.key);
  return infoRow(
      {.left = itemIcon({item, 0}),
       .title = itemThing(item).name,
       .text = getLang("trade_tax", goods.tax / 100),
       .under = look::bar({.kind = look::BarKind::Blue, .width = 210}, double(goods.amount),
                          double(capacity), formatNumber(double(goods.amount))),
       .right = row({.gap = 8}, std::move(buttons))});
}

NodeRef taxButton(const engine::Owner& owner, std::int32_t tax,
                  std::function<void(std::int32_t)> send) {
  return look::button(
      getLang("trade_set_tax"),
      [&owner, tax, send] {
        auto picker =
            amountPicker(0, settingsOf<MaoYiCfg>().highestTax / 100, tax / 100, [](int) {});
        picker->setCaption("trade_tax_percent");
        choiceSheet(owner, "trade_set_tax", {note(getLang("trade_tax_hint")), picker},
                    "common_sure", [picker, send] { send(picker->value() * 100); });
      },
      {.kind = ButtonKind::Blue,
       .height = look::measure::largeButton,
       .width = 110,
       .textSize = 18});
}

NodeRef convoyRow(const ConvoyInfo& convoy, NodeRef right) {
  const auto state = getLang(convoy.type == TROOP_TRADE      ? "trade_outbound"
                             : convoy.type == TROOP_IN_TRADE ? "trade_39"
                                                             : "trade_40");
  return infoRow({.left = itemIcon(convoy.cargo),
                  .title = subColorStr(convoy.name),
                  .text = state + "  " + tileText(convoy.pos),
                  .under = countdownLabel(convoy.leftTime),
                  .right = std::move(right)});
}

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
    const auto left = entry.limit - trade().getExchangeNumById(entry.id);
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

// Of the bases that the player has seen on the map, the nearest first.
std::vector<MapViewData> harborsInView() {
  constexpr std::size_t listed = 8;
  const auto& world = the<WorldManager>();
  std::vector<MapViewData> bases;
  for (const auto& [pos, base] : world.view.getViewPlayers())
    if (base.harborLv > 0 && pos != world.getSelfPos()) bases.push_back(base);
  std::ranges::sort(bases, {}, [&](auto& base) {
    return std::pair(WorldUtil::squaredDistance(world.getSelfPos(), base.pos), base.pos);
  });
  bases.resize(std::min(bases.size(), listed));
  return bases;
}

NodeRef ownConvoysPage() {
  Nodes parts;
  for (const auto& convoy : trade().getMyInTradeList())
    parts.push_back(convoyRow(convoy, goButton(convoy.pos)));
  parts.insert(parts.end(),
               {look::sectionHead(getLang("trade_markets")), note(getLang("trade_markets_hint"))});
  for (const auto& city : config<ChengShiCfg>()) {
    if (!isTradeCity(city)) continue;
    const auto pos = WorldUtil::tileToNum(city.zuobiao[0], city.zuobiao[1]);
    parts.push_back(infoRow({.left = emblemIcon("harbor-dock"),
                             .title = getLang(city.name),
                             .text = whereText(pos),
                             .right = rowButton("protTrade_1001", [pos, id = city.id] {
                               open(TradeCityMod{pos, id});
                             })}));
  }
  for (const auto& base : harborsInView()) {
    parts.push_back(infoRow(
        {.left = portrait(base.head),
         .title = subColorStr(base.playerName),
         .text = getLang("army_46", base.harborLv) + "  " + whereText(base.pos),
         .right = rowButton("protTrade_1001", [id = base.playerId] { open(TradeOtherMod{id}); })}));
  }
  return pageOfRows(std::move(parts));
}

class TradeModule final : public EventWindow {
 public:
  TradeModule()
      : EventWindow("trade_title",
                    {{"trade_goods", scrollPage([this] { return goods(); })},
                     {.label = "trade_taxes",
                      .page = listPage(&TradeManager::getDealRecords, dealRow, "trade_no_taxes"),
                      .badge = [] { return trade().getCanTaskTaxCount(); }},
                     {"trade_convoys", scrollPage(ownConvoysPage)},
                     {"trade_shop", scrollPage(shopPage)}}) {}

 private:
  int firstTab() const override { return loadData<TradeMod>().index; }
  void registerAll() override {
    refreshOn<TradeCenterInfoRsp, TradeHarborInfoRsp, TradeTaxSettingRsp, TradeAddItemAmountRsp,
              TradeAddHisDataNotify, TradeTimeNotify, InTradeListNotify, TradeShopInfoRsp>();
    on<TradeTakeTaxRsp>(received(), [this] { refresh(); });
    on<TradeShopItemExchangeRsp>(received(), [this] { refresh(); });
  }
  void askServer() override {
    trade().reqTradeCenterInfo();
    trade().reqTradeHarborInfo();
    trade().reqTradeShopInfo();
  }
  NodeRef header() override {
    return tradeHeader(
        "trade_harbor_level", grouped(trade().getHarborLevel()),
        trade().getCanTaskTaxCount() > 0
            ? rowButton(
                  "trade_collect", [] { trade().reqTradeTakeTax(0, true); }, ButtonKind::Green)
            : nullptr);
  }
  NodeRef goods() const {
    const auto settings = settingsOf<MaoYiCfg>();
    const auto level = trade().getHarborLevel();
    Nodes parts;
    for (const auto& goods : trade().getGoods()) {
      const auto gold = settings.refillPrice * (goods.refreshTimes + 1);
      auto refill = pricedButton("trade_refill", {ITEM_GOLD, gold}, [gold, key = goods.key] {
        spendGold("trade_refill_ask", gold, [key] { trade().reqAddAmount(key); });
      });
      refill->setGray(goods.refreshTimes >= settings.refills ||
                      refilledStock(level, goods) <= goods.amount);
      const auto setTax = [key = goods.key](std::int32_t tax) {
        trade().reqTradeTaxSetting(key, tax);
      };
      parts.push_back(
          goodsRow({.harborLv = level}, goods, {taxButton(*this, goods.tax, setTax), refill}));
    }
    parts.push_back(note(getLang(level == 0 ? "trade_53" : "trade_goods_hint")));
    return pageOfRows(std::move(parts));
  }
};

const ModuleRow<TradeModule, TradeMod> ownHarbor{{.number = 1210}};

// The goods of a place, and the convoys that trade there.
class MarketModule : public EventWindow {
 protected:
  struct Offer {
    std::string name;
    std::int32_t pos = 0;
    TradePlace place;
    std::vector<TradeGoods> goods;
    bool maySetTax = false;
  };
  MarketModule()
      : EventWindow(
            "trade_title",
            {{"trade_goods", scrollPage([this] { return goods(); })},
             {.label = "trade_convoys",
              .page = listPage([this] { return _traffic.convoys; }, visitorRow, "trade_no_convoys"),
              .chosen = [this] { trade().reqTradeDetailInfo(_offer.pos); }}}) {}

  void registerAll() override {
    _offer = {};
    keepAnswer(_traffic);
    refreshOn<TradeTimeNotify>();
  }
  void show(Offer offer) {
    _offer = std::move(offer);
    setTitle(_offer.name);
    refresh();
  }

 private:
  NodeRef header() override { return tradeHeader("trade_place", tileText(_offer.pos)); }
  NodeRef goods() const {
    Nodes parts;
    for (const auto& goods : _offer.goods) {
      auto send = rowButton("protTrade_1001", [this, goods] { sendConvoy(goods); });
      send->setName("goods" + std::to_string(goods.key));
      send->setGray(goods.amount <= 0);
      const auto setTax = [pos = _offer.pos, key = goods.key](std::int32_t tax) {
        trade().reqTradeCityTaxSetting(pos, key, tax);
      };
      parts.push_back(
          goodsRow(_offer.place, goods,
                   {_offer.maySetTax ? taxButton(*this, goods.tax, setTax) : nullptr, send}));
    }
    parts.push_back(note(getLang("trade_visit_hint")));
    return pageOfRows(std::move(parts));
  }
  void sendConvoy(const TradeGoods& goods) const {
    if (!checkHarbor("trade_53")) return;
    if (trade().getRemainCount().tradeTimeLeft <= 0)
      return the<TipsWordManager>().showKey("trade_none_left");
    open(ArmyMod{.enemyType = Trade,
                 .targetXY = _offer.pos,
                 .name = _offer.name,
                 .tradeInfo = goods,
                 .harborLv = _offer.place.harborLv,
                 .isCity = _offer.place.isCity});
  }
  static NodeRef visitorRow(const ConvoyInfo& convoy) {
    const auto relation = relationTo(convoy.roleId, convoy.corpsId);
    if (convoy.type != TROOP_IN_TRADE || relation == Relation::Own || relation == Relation::Ally)
      return convoyRow(convoy, nullptr);
    return convoyRow(convoy,
                     rowButton(
                         "property_gongji",
                         [convoy] {
                           if (!checkHarbor("trade_53")) return;
                           const ArmyMod raid{.enemyType = MapTarget,
                                              .type = TROOP_TRADE_ATTACK,
                                              .targetXY = convoy.pos,
                                              .name = convoy.name,
                                              .lv = convoy.lv,
                                              .playerId = convoy.roleId,
                                              .teamId = convoy.id};
                           if (!the<WorldManager>().checkProtect([raid] { open(raid); }, WorldMap))
                             open(raid);
                         },
                         ButtonKind::Red));
  }

  Offer _offer;
  TradeDetailRsp _traffic;
};

class TradeOtherModule final : public MarketModule {
  void askServer() override { trade().reqOtherTradeInfo(loadData<TradeOtherMod>().playerId); }
  void registerAll() override {
    MarketModule::registerAll();
    on<PlayerTradeCenterInfoRsp>([this](auto& harbor) {
      if (harbor.roleId == loadData<TradeOtherMod>().playerId)
        show({harbor.name, harbor.pos, {.harborLv = harbor.harborLv}, harbor.itemList});
    });
  }
};

const ModuleRow<TradeOtherModule, TradeOtherMod> otherHarbor;

class TradeCityModule final : public MarketModule {
  void askServer() override { trade().reqCityTradeInfo(loadData<TradeCityMod>().pos); }
  void registerAll() override {
    MarketModule::registerAll();
    on<CityTradeItemsRsp>([this](auto& market) {
      const auto city = tileMap().getPosInfo(market.pos);
      if (city && market.pos == loadData<TradeCityMod>().pos)
        show({getLang(city->name),
              market.pos,
              {.isCity = true},
              market.itemList,
              market.maySetTax == 1});
    });
  }
};

const ModuleRow<TradeCityModule, TradeCityMod> tradeCity;

}  // namespace
}  // namespace kite
