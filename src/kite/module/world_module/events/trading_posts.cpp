/*
 * Shows another player's trading post, where offers are bought in lots, and builds the page on
 * which the player sells gold. A visit starts on a player's card, which asks the server for the
 * post. The open window then keeps asking, since the stock can change at any time, and draws from
 * the last answer it accepted. The player's own page reads PortTradeManager directly and belongs
 * to the harbor's window, which does the refreshing.
 */
#include "engine/sprite.h"
#include "kite/event/world/trade.h"
#include "kite/game/answers.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/screen/player_card.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/port_trade_manager.h"
#include "kite/message/role/role.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/module/world_module/events/trade_parts.h"
#include "kite/module/world_module/map_checks.h"

// The trading posts of others, and what the player's own one has on sale.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;
using look::ButtonKind;

PortTradeManager& posts() { return the<PortTradeManager>(); }

std::string unitsOf(ItemCount item) {
  return getLang("port_units", item.count, nameInText(item.id));
}

NodeRef priceLine(const char* key, ItemCount price) {
  return row({.gap = 10}, {make<Label>(getLang(key), look::quietText()), priceTag(price, 21)});
}

// Bounds the picker, and so lets a 64-bit number of lots be cast to int without loss.
constexpr std::int64_t mostLotsAtOnce = 999;

// Lets the player choose a number of lots, and shows the goods and the full price for it. The most
// that can be chosen is the smallest of what the player can pay, what is on offer and
// mostLotsAtOnce.
void askToDeal(const engine::Owner& owner, std::int64_t roleId, const PortOffer& offer) {
  // The divisor is at least 1, so that a price of 0 can't divide by zero. Owning 2500 at 600 a lot
  // gives 4 payable lots, and with 3 on offer the picker ends at 3.
  const auto payable =
      itemThing(offer.price.id).owned / std::max<std::int64_t>(offer.price.count, 1);
  const auto most =
      int(std::clamp<std::int64_t>(std::min(payable, offer.amount), 1, mostLotsAtOnce));
  auto deal = column({.gap = 14, .across = Align::Fill}, {});
  // Holds the column by reference, so the column must live as long as the picker that calls this.
  // The sheet takes both of them. Each call empties the column first, or the old rows would pile
  // up.
  const auto show = [&deal = *deal, offer](int lots) {
    deal.removeChildren();
    deal.add(infoRow(itemRow({offer.goods.id, offer.goods.count * lots})));
    deal.add(priceLine("port_you_pay", {offer.price.id, offer.price.count * lots}));
  };
  auto picker = amountPicker(1, most, 1, show);
  // Fills the column for one lot, as the picker's callback is there for later changes.
  show(1);
  // With a single possible lot the picker is left out of the sheet, but the callback still holds
  // it and reads 1 from it. The capture also copies the offer, although the parameter is a
  // reference, so a redraw of the window can't change it midway.
  choiceSheet(owner, "port_deal", {deal, most > 1 ? picker : nullptr}, "port_buy", [=] {
    const auto lots = picker->value();
    // Sends the total beside the number of lots: 3 lots at 600 give 1800, the same sum that the
    // sheet showed.
    posts().reqTradeDeal({roleId, offer.id, lots, offer.price.count * lots});
  });
}

NodeRef offerRow(const engine::Owner& owner, std::int64_t roleId, const PortOffer& offer,
                 bool isSold) {
  auto buy = pricedButton("port_buy", offer.price,
                          [&owner, roleId, offer] { askToDeal(owner, roleId, offer); });
  // Named by the offer's id and not by its row, so the name stays with the offer when the list
  // changes.
  buy->setName("offer" + std::to_string(offer.id));
  // The caller decides when an offer is closed, while the text goes by the amount alone. A gold
  // offer can therefore be grey and still show its lots.
  buy->setGray(isSold);
  return infoRow(
      {.left = itemIcon(offer.goods),
       .title = itemThing(offer.goods.id).name,
       .text = offer.amount > 0 ? getLang("port_lots", offer.amount) : getLang("port_sold"),
       .right = buy});
}

class PortTradeModule final : public EventWindow {
 public:
  PortTradeModule() : EventWindow("port_title", {{"", scrollPage([this] { return offers(); })}}) {}

 private:
  void registerAll() override {
    // The window opens with the post it was given, so there is something to draw before the first
    // answer.
    _info = loadData<PortTradeMod>().infoData;
    on<TradeInfoRsp>(ifAskedHere([this](auto& info) {
      // Answers about the player's own post come as the same message and must not replace the
      // visited one. A post without a harbor level is dropped too, and the last good one stays on
      // screen.
      if (info.roleId == the<RoleManager>().getRoleId() || info.buildLv <= 0) return;
      _info = info;
      refresh();
    }));
    on<TradeDealRsp>([this] { askServer(); });
    // These two refusals mean that the shown offers are out of date, so the post is asked for
    // again. Other codes change nothing here.
    on<ErrCodeNotify>([this](auto& refusal) {
      if (refusal.code == Code::TradeSoldOut || refusal.code == Code::TradeTaxChanged) askServer();
    });
    refreshOn<PlayerAttrNotify>();
  }
  // The owner may offer gold or take it back, and other visitors buy too.
  void doLoad() override {
    constexpr double askEvery = 5;
    EventWindow::doLoad();
    addCaller("offers", [this] { askServer(); }, 0, askEvery, askEvery);
  }
  // The id comes from the opening data and not from _info, so it stays fixed whichever answers
  // arrive.
  void askServer() override { posts().renewTradeInfo(loadData<PortTradeMod>().roleId); }

  NodeRef header() override {
    auto figures =
        withFigures(featureBanner("ocean sea harbor-dock", "port_title", "port_text",
                                  getLang("port_rules", settingsOf<MaoYiCfg>().goldDeals)),
                    {{"port_owner", _info.name},
                     {"trade_harbor_level", grouped(_info.buildLv)},
                     {"port_gold_left", grouped(_info.goldLeft)}});
    return column({.across = Align::Fill}, {figures, resourceStrip()});
  }
  NodeRef offers() const {
    Nodes parts{look::sectionHead(getLang("port_goods"))};
    for (const auto& offer : _info.normalList)
      parts.push_back(offerRow(*this, _info.roleId, offer, offer.amount <= 0));
    parts.push_back(look::sectionHead(getLang("port_gold")));
    // Gold offers have a second condition: once the post's goldLeft is used up, all of them are
    // grey, even those with lots left.
    for (const auto& offer : _info.goldList)
      parts.push_back(
          offerRow(*this, _info.roleId, offer, offer.amount <= 0 || _info.goldLeft <= 0));
    if (_info.goldList.empty()) parts.push_back(note(getLang("port_no_gold")));
    return pageOfRows(std::move(parts));
  }

  // The last accepted state of the visited post, read by both the header and the offers. It is
  // replaced as a whole, so the two can't disagree.
  TradeInfoRsp _info;
};

const ModuleRow<PortTradeModule, PortTradeMod> post;

// Offers gold for one of the payments in GoodsKucunCfg. The tabs choose the payment, one picker
// the amount of gold, the other the price for each, and the total below follows every change.
void askToSellGold(const engine::Owner& owner) {
  struct Offer {
    std::int32_t payment = 0;
    std::int64_t gold = 0, price = 0;
  };
  // Shared by all the callbacks, which run after this function has returned. The confirm button
  // sends what is in here and doesn't ask the pickers again.
  const auto offer = std::make_shared<Offer>();
  // Both lists are filled in the same loop and must stay in step, as a tab's place among the names
  // finds its payment.
  std::vector<std::int32_t> payments;
  std::vector<std::string> names;
  for (const auto& row : config<GoodsKucunCfg>()) {
    payments.push_back(row.itemId);
    names.push_back(itemThing(row.itemId).name);
  }
  auto total = row({}, {});
  const auto show = [offer, &total = *total] {
    total.removeChildren();
    const ItemCount asked{offer->payment, offer->gold * offer->price};
    total.add(make<Label>(getLang("port_asks", unitsOf(asked)), look::bodyText(21)));
  };
  // Starts at the most that can be offered: 300 gold under a limit of 1000 gives 300. With no gold
  // it is still 1, which keeps the picker's range in order.
  const auto most = std::clamp<std::int64_t>(role().jinBi, 1, settingsOf<MaoYiCfg>().goldAtOnce);
  auto gold = amountPicker(1, int(most), int(most), [=](int amount) {
    offer->gold = amount;
    show();
  });
  gold->setCaption("port_gold_amount");
  // Set by hand before the tabs are built, so that the first total isn't reckoned with 0 gold.
  offer->gold = most;
  // The range of 1 to 1 only holds the place until a payment is chosen, since each payment has
  // price limits of its own.
  auto price = amountPicker(1, 1, 1, [=](int each) {
    offer->price = each;
    show();
  });
  price->setCaption("port_gold_price");
  // Tabs count from 1 and the list from 0, hence the minus one. The range is set before the value,
  // and the value is the middle: limits of 10 and 15 give 12. The price is then read back from the
  // picker, so the offer matches what is shown.
  auto choice = look::tabs(names, [=, &price = *price](int index) {
    offer->payment = payments.at(std::size_t(index - 1));
    const auto [low, high] = goldPrices(offer->payment);
    price.setRange(int(low), int(high));
    price.setValue(int((low + high) / 2));
    offer->price = price.value();
    show();
  });
  // The tab callback is the only place that sets the payment, so a first tab is chosen here. It
  // has to come after both pickers exist and the gold is set.
  choice->setSelectedIndex(1);
  choiceSheet(owner, "port_sell_gold",
              {note(getLang("port_sell_hint")), choice, gold, price, total}, "port_offer", [offer] {
                // The last value is the price of the whole offer, not of one gold: 100 gold at 12
                // each sends 1200.
                posts().reqTradeGold(offer->payment, offer->gold, offer->gold * offer->price);
              });
}

// "18,000 iron → 19,800 oil"
NodeRef swapRow(ItemCount given, ItemCount taken) {
  const auto side = [](ItemCount item) {
    const Thing thing = itemThing(item.id);
    // An item without a color of its own takes the one of its quality.
    const auto color = thing.color.value_or(getQualityColor3b(thing.quality));
    return grow(
        row({.gap = 10}, {make<Sprite>(look::icon(thing.icon, 32, {look::shades(color), 1.4f, 2})),
                          make<Label>(unitsOf(item), look::bodyText())}));
  };
  auto arrow = make<Sprite>(look::icon("plain-arrow", 24, {look::shades(COLOR_2), 0, 1}));
  arrow->setRotation(-90);
  return look::listRow({side(given), arrow, side(taken)}, look::picture::RowKind::Normal, 60);
}

// An amount above 0 means that the gold is still on sale and can be taken back. Otherwise the row
// only says that it was sold.
NodeRef ownOffer(const PortOffer& offer) {
  NodeRef right = make<Label>(getLang("port_sold"), look::bodyText());
  if (offer.amount > 0)
    right = rowButton(
        "port_take_back", [id = offer.id] { posts().reqTradeBack(id); }, ButtonKind::Blue);
  return infoRow({.left = itemIcon(offer.goods),
                  .title = itemThing(offer.goods.id).name,
                  .text = getLang("port_asks", unitsOf(offer.price)),
                  .right = right});
}

// Visiting takes a harbor of one's own. The press only sends the request and doesn't open the
// window itself.
const PlayerCardEntry visit{{.name = "port_title", .order = 42, .pressed = [](auto& card) {
                               if (checkHarbor("trade_53")) posts().reqTradeInfo(card.info.id);
                             }}};

}  // namespace

NodeRef ownTradingPost(const engine::Owner& owner) {
  Nodes parts{look::sectionHead(getLang("port_gold"))};
  for (const auto& offer : posts().getMyGoldDatas()) parts.push_back(ownOffer(offer));
  // Counts by the uploads made and not by the offers listed, so with 3 allowed and 1 made, 2 are
  // left whatever the list shows.
  const auto left = std::int64_t(settingsOf<MaoYiCfg>().goldDeals) - posts().getGoldUpTimes();
  auto sell = wideButton("port_sell_gold", [&owner] { askToSellGold(owner); });
  sell->setGray(left <= 0);
  parts.push_back(note(getLang("port_offers_left", left)));
  parts.push_back(row({sell}));
  parts.push_back(look::sectionHead(getLang("port_earned")));
  const auto& earned = posts().getMyRevenueList();
  parts.push_back(earned.empty() ? note(getLang("port_no_earnings")) : smallRewards(earned));
  parts.push_back(look::sectionHead(getLang("port_prices")));
  for (const auto& offer : posts().getMyNormalDatas())
    parts.push_back(swapRow(offer.goods, offer.price));
  parts.push_back(note(getLang("port_own_hint")));
  return pageOfRows(std::move(parts));
}

}  // namespace kite
