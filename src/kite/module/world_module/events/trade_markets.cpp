#include "kite/event/troop/army.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/manager/commander/commander_prosperity.h"
#include "kite/manager/world/port_trade_manager.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/module/world_module/events/trade_parts.h"
#include "kite/module/world_module/map_checks.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/rule/build/build.h"
#include "kite/rule/world/tile_map.h"
#include "kite/rule/world/trade.h"

// The harbors of others, and the cities that convoys sail to.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;
using look::ButtonKind;

// The goods of a place, and the convoys that trade there.
class MarketModule : public EventWindow {
 protected:
  struct Offer {
    std::string name;
    std::int32_t pos = 0;
    TradePlace place;
    std::vector<TradeGoods> goods;
    bool maySetTax = false;
    std::int64_t ownerId = anybody;
  };
  MarketModule()
      : EventWindow("trade_title",
                    {{"trade_goods", scrollPage([this] { return goods(); })},
                     {.label = "trade_convoys",
                      .page = listPage([this] { return _traffic.convoys; },
                                       [this](auto& convoy) { return visitorRow(convoy); },
                                       "trade_no_convoys"),
                      .chosen = [this] { trade().reqTradeDetailInfo(_offer.pos); }}}) {}

  void registerAll() override {
    _offer = {};
    _traffic = {};
    on<TradeDetailRsp>([this](auto& traffic) {
      if (traffic.pos != _offer.pos) return;
      _traffic = traffic;
      refresh();
    });
    refreshOn<TradeTimeNotify>();
  }
  void doLoad() override {
    EventWindow::doLoad();
    the<Answers>().forgetAskedNow();
  }
  void show(Offer offer) {
    _offer = std::move(offer);
    setTitle(_offer.name);
    refresh();
  }

 private:
  NodeRef header() override { return tradeHeader("trade_place", tileText(_offer.pos), link()); }
  virtual NodeRef link() const { return nullptr; }
  NodeRef goods() const {
    Nodes parts;
    for (const auto& goods : _offer.goods) {
      const auto whyNot = [isSoldOut = goods.amount <= 0] {
        return CommanderProsperity::getHighestBuilding(Harbour) == 0 ? "trade_53"
               : trade().getRemainCount().tradeTimeLeft <= 0         ? "trade_none_left"
               : isSoldOut                                           ? "error_22360"
                                                                     : "";
      };
      auto send = pressUnless(whyNot, rowButton("protTrade_1001", {}),
                              [this, goods] { sendConvoy(goods); });
      send->setName("goods" + std::to_string(goods.key));
      const auto setTax = [pos = _offer.pos, key = goods.key](std::int32_t tax) {
        trade().reqTradeCityTaxSetting(pos, key, tax);
      };
      parts.push_back(goodsRow(
          _offer.place, goods,
          {_offer.maySetTax ? taxButton(*this, _offer.place, goods.tax, setTax) : nullptr, send}));
    }
    parts.push_back(note(getLang("trade_visit_hint")));
    return pageOfRows(std::move(parts));
  }
  void sendConvoy(const TradeGoods& goods) const {
    open(ArmyMod{.enemyType = Trade,
                 .targetXY = _offer.pos,
                 .name = _offer.name,
                 .seenId = _offer.ownerId,
                 .tradeInfo = goods,
                 .harborLv = _offer.place.harborLv,
                 .isCity = _offer.place.isCity});
  }
  NodeRef visitorRow(const ConvoyInfo& convoy) {
    const auto atZero = [this] { tabs().askAgain(); };  // it has arrived, or sails home
    const auto relation = relationTo(convoy.roleId, convoy.corpsId);
    if (convoy.type != TROOP_IN_TRADE || relation == Relation::Own || relation == Relation::Ally)
      return convoyRow(convoy, nullptr, atZero);
    const auto raid = [convoy] {
      raidConvoy({.playerId = convoy.roleId,
                  .teamId = convoy.id,
                  .startPos = convoy.pos,
                  .type = convoy.type,
                  .junTuanId = convoy.corpsId,
                  .playerName = convoy.name,
                  .playerLv = convoy.lv});
    };
    return convoyRow(convoy, rowButton("property_gongji", raid, ButtonKind::Red), atZero);
  }

  Offer _offer;
  TradeDetailRsp _traffic;
};

class TradeOtherModule final : public MarketModule {
  NodeRef link() const override {
    return rowButton(
        "port_title",
        [id = loadData<TradeOtherMod>().playerId] {
          if (checkHarbor("trade_53")) the<PortTradeManager>().reqTradeInfo(id);
        },
        ButtonKind::Blue);
  }
  void askServer() override { trade().reqOtherTradeInfo(loadData<TradeOtherMod>().playerId); }
  void registerAll() override {
    MarketModule::registerAll();
    on<TradeDealRsp>([this] { askServer(); });  // the trading post sells the same goods
    on<PlayerTradeCenterInfoRsp>([this](auto& harbor) {
      if (harbor.roleId == loadData<TradeOtherMod>().playerId)
        show({.name = harbor.name,
              .pos = harbor.pos,
              .place = {.harborLv = harbor.harborLv},
              .goods = harbor.itemList,
              .ownerId = harbor.roleId});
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
