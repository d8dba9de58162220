/*
 * Lays out the packs that an activity sells, trades or gives away, and carries a press on one
 * through to the request or payment. offersNode() hands each pack to a row or a card, whose button
 * keeps copies of the offers and the pack and calls buy(). That function first looks for a reason
 * to refuse, then pays with money, sends at once, opens the window for several pieces or asks a
 * question. The button's look follows the same conditions as those refusals, so both must change
 * together.
 */
#include "kite/game/open_requests.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/activity/pack_payments.h"
#include "kite/manager/bag/payment.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/activity/services.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/rates.h"

namespace kite::activity {
namespace {

using namespace engine;
namespace festive = look::festive;

bool costsGold(const Pack& pack) {
  // Only a price of gold alone counts. Gold together with an item is treated like a price in
  // items, and an empty price is no gold price either.
  return pack.price.size() == 1 && pack.price[0].id == GameDef::ITEM_GOLD;
}

// Empty for what is paid in items, and for what is free.
std::string priceOf(const Pack& pack) {
  // Money comes first: a pack that has both a money price and a price in items shows the money.
  if (pack.money != 0) return priceText(pack.money);
  return costsGold(pack) ? grouped(pack.price[0].count) : "";
}

std::string itemText(ItemCount item) {
  const Thing thing = itemThing(item.id);
  return colored(thing.name, getQualityColor3b(thing.quality)) + " ×" + amountText(item.count);
}

std::string listText(const std::vector<ItemCount>& items) {
  std::string text;
  for (const auto& item : items)
    text += (text.empty() ? "" : getLang("common_10034") + " ") + itemText(item);
  return text;
}

std::string nameOf(const Pack& pack) {
  // A title of its own wins; otherwise the pack is called after the first thing in it.
  if (!pack.title.empty()) return colored(getLang(pack.title), COLOR_5);
  const Thing thing = itemThing(pack.goods.empty() ? 0 : pack.goods[0].id);
  return colored(thing.name, getQualityColor3b(thing.quality));
}

// Between a question and its answer, the price may have risen or other goods may be on offer.
bool isStillOffered(std::int32_t actId, const Offers& offers, const Pack& pack) {
  if (!the<ActivityManager>().isRunning(actId)) return true;  // the server tells that it is over
  for (const Pack& now : packsOf(the<ActivityManager>().stateOf(actId), offers))
    if (now.key == pack.key)
      return sameFields(now.price, pack.price) && sameFields(now.goods, pack.goods) &&
             now.vouchers.count >= pack.vouchers.count;
  return false;
}

NodeRef tagsOf(const Pack& pack) {
  return row(
      {.gap = 2},
      {pack.isHot ? festive::tag(getLang("activity_1743"), look::ButtonKind::Red) : nullptr,
       pack.vip > 0 ? festive::tag(getLang("common_Vip_level", pack.vip), look::ButtonKind::Yellow)
                    : nullptr});
}

// What is paid in items, each with how many the player has.
NodeRef itemPrice(const Pack& pack) {
  // A price in gold stands on the button, so it isn't told a second time here.
  if (pack.price.empty() || costsGold(pack)) return nullptr;
  Nodes needs;
  for (const auto& [id, count] : pack.price) {
    const auto at = needs.size();
    // The counts in held belong to the entries of the price by position; where held is shorter,
    // the count that itemThing() reports is used.
    const auto owned = at < pack.held.size() ? pack.held[at] : itemThing(id).owned;
    needs.push_back(column(
        {.gap = 2}, {itemIcon({id}, 48), richText(costText(owned, count), look::bodyText(14))}));
  }
  return row({.gap = 8}, std::move(needs));
}

// In a sale, the player's own limit and the end of the stock are two things.
std::string soldOutText(const Pack& pack) {
  if (pack.isFree()) return getLang("common_10002");
  if (pack.stock && *pack.stock <= 0) return getLang("activity_1325");
  // The pack is sold out although stock remains, so it is the player who has reached his limit.
  if (pack.stock) return getLang("activity_bought");
  return getLang(pack.vouchers.id != 0 ? "activity_1464" : "common_10038");
}

std::string questionFor(const Offers& offers, const Pack& pack) {
  const auto goods = pack.title.empty() ? listText(pack.goods) : nameOf(pack);
  if (offers.isExchange) return getLang(offers.question, goods, listText(pack.price));
  if (!costsGold(pack)) return getLang("activity_exchange_question", listText(pack.price), goods);
  const auto price = pack.price[0].count;
  // The last value is what the player saves: a full price of 500 and a price of 300 give 200.
  if (pack.voucherShare == 0) return getLang(offers.question, price, goods, pack.fullPrice - price);
  const auto vouchers = vouchersFor(price, pack.voucherShare, pack.vouchers.count);
  // The price is split into its two parts: of 300 gold with 50 in vouchers, the question names 250
  // and 50.
  return getLang("activity_1468", price - vouchers, vouchers, goods);
}

// Lets the player choose how many pieces of one pack to buy in a single request. The price on the
// button follows the chosen amount, and the window closes itself when the activity's tables or
// terms change while it is open.
class BatchBuyItemsModule final : public DialogModule {
  NodeRef initUI() override {
    constexpr std::int64_t mostAtOnce = 999;
    const auto& pack = loadData<BatchBuyItemsMod>();
    setTitle(getLang("activity_batch_title"));
    auto button = wideButton("common_10011", [this] { send(); });
    button->setName("buyBatch");
    const auto currency = pack.currency != 0 ? pack.currency : GameDef::ITEM_GOLD;
    auto split = make<Label>("", look::quietText(18));
    // Vouchers are worked out for the whole amount and not per piece: three pieces at 100 with 60
    // in vouchers cost 240. The pack is captured as a copy, while the button is a reference, which
    // holds because picker and button stand in the same sheet.
    const auto write = [&button = *button, split, pack, currency](int amount) {
      const auto vouchers = vouchersFor(pack.price, pack.maxDaiBiUse, pack.daiBi, amount);
      // The range must hold at least one value: a rest of 0 still gives 1, and a pack without a
      // limit arrives with INT32_MAX and is cut to 999.
      setPrice(button, {currency, pack.price * amount - vouchers});
      split->setText(getLang("activity_vouchers_used", vouchers, pack.daiBi));
    };
    _picker =
        amountPicker(1, int(std::clamp<std::int64_t>(pack.max_number, 1, mostAtOnce)), 1, write);
    // Gives the button its price for the amount with which the picker starts.
    write(1);
    return sheet({infoRow(itemRow({pack.id, pack.count})), _picker,
                  pack.maxDaiBiUse > 0 ? row({split}) : nullptr, row({button})});
  }

  // The price that this window tells may no longer hold.
  void registerAll() override {
    on<EventName::ACTIVITY_TABLES_REPLACED>([this] { close(); });
    on<ActStateNotify>([this](auto& push) {
      const auto& was = _asked;
      // Other news about the same activity, such as a change of other fields, leaves the window
      // open; only these two are compared with what held when it was loaded.
      if (push.info.id == was.id && (push.info.param != was.param || push.info.time1 != was.time1))
        close();
    });
  }

  void doLoad() override {
    // Remembered before the base class loads the window, so that a push handled from then on has
    // something to be compared with.
    _asked = the<ActivityManager>().stateOf(loadData<BatchBuyItemsMod>().actId).icon;
    DialogModule::doLoad();
  }

  void send() {
    const auto& pack = loadData<BatchBuyItemsMod>();
    // The amount takes the place in which buy() passes the pack's subIndex.
    the<ActivityManager>().reqActRewardDrawReq(pack.actId, pack.listIndex, _picker->value(), 0,
                                               pack.terms);
    close();
  }

  Ref<AmountPicker> _picker;
  ActIconInfo _asked;
};

const ModuleRow<BatchBuyItemsModule, BatchBuyItemsMod> batchRow{{.onLayer = ALERT_LAYER}};

}  // namespace

NodeRef discountTag(const Pack& pack) {
  // With several entries in the price, the first alone is compared with the full price. A pack
  // without a price counts as 0 and gets no tag.
  const auto price = pack.money != 0 ? pack.money : pack.price.empty() ? 0 : pack.price[0].count;
  if (price <= 0 || pack.fullPrice <= price) return nullptr;
  const auto percent =
      pack.percent != 0 ? pack.percent : divided(price * 100, pack.fullPrice, Round::Nearest);
  const auto* text = pack.vip > 0 ? "activity_1792" : "activity_1744";
  // The percentage is the share still to be paid, and the tag shows the rest: 300 instead of 500
  // is 60 percent, so the tag says 40. A percentage given by the pack is used in place of the
  // calculated one.
  return festive::tag(getLang(text, 100 - percent), look::ButtonKind::Green);
}

NodeRef fullPriceLine(const Pack& pack) {
  // The tag serves as the test for a discount, so that the struck price never appears without it.
  if (!discountTag(pack)) return nullptr;
  TextStyle style = look::quietText(16);
  style.strike = true;
  return make<Label>(getLang("limitTimeGift_6", amountText(pack.fullPrice)), style);
}

NodeRef limitLine(const Pack& pack) {
  std::string text;
  if (pack.stock) {
    text = getLang("activity_1330", colored(std::to_string(*pack.stock),
                                            *pack.stock > 0 ? COLOR_1 : COLOR_6, COLOR_7));
  } else if (pack.limit > 0 && !pack.left.empty()) {
    // A limit of 5 with 2 bought gives "3 / 5". More bought than the limit allows is shown as 0
    // and not as a negative number. The stock of a sale, where there is one, takes precedence over
    // this limit.
    const auto left = std::max<std::int64_t>(pack.limit - pack.bought, 0);
    text = getLang(pack.left, colored(std::to_string(left) + " / " + std::to_string(pack.limit),
                                      left > 0 ? COLOR_1 : COLOR_6, COLOR_7));
  }
  if (!pack.note.empty()) text += (text.empty() ? "" : "  ") + getLang(pack.note);
  return text.empty() ? nullptr : richText(text, look::quietText(16));
}

NodeRef packRow(const Context& context, const Offers& offers, const Pack& pack,
                const std::string& name) {
  // A single thing stands as an icon at the left; several go into a line below the name, where 220
  // of the width is left to the column with the button.
  const bool isSingle = pack.goods.size() == 1;
  auto middle =
      column({.gap = roomy(6, 10), .padding = {0, roomy(12, 18)}, .across = Align::Start},
             {row({.gap = 8},
                  {richText(name.empty() ? nameOf(pack) : name, look::bodyText(20)), tagsOf(pack)}),
              isSingle ? nullptr : itemLine(pack.goods, context.width - 220, roomy(66, 76)),
              itemPrice(pack), limitLine(pack)});
  return look::listRow(
      {isSingle ? row({.padding = {0, 10}}, {itemIcon(pack.goods[0])}) : nullptr, grow(middle),
       column({.gap = 3}, {row({.gap = 6}, {discountTag(pack), fullPriceLine(pack)}),
                           buyButton(context, offers, pack)})},
      look::picture::RowKind::Normal, 0);
}

NodeRef packCard(const Pack& pack, float width, NodeRef button) {
  static const char* const palettes[] = {"ocean", "royal", "crimson", "gold", "jade", "ember"};
  const bool isSingle = pack.goods.size() == 1;
  // The box bears the icon of the first thing in it, without the small signs of that icon.
  std::string box = pack.number % 3 == 0 ? "chest" : "gift";
  if (!pack.goods.empty()) {
    const std::string icon = itemThing(pack.goods[0].id).icon;
    // Keeps what stands before the first plus sign: "sword+star" becomes "sword". Without a plus
    // sign, find() returns npos and the whole name is kept.
    box += "+" + icon.substr(0, icon.find('+'));
  }
  // Six palettes take turns from number 1 on: 1 gives the first, 6 the last and 7 the first again.
  const festive::Recipe recipe{palettes[std::size_t(pack.number + 5) % std::size(palettes)], "rays",
                               std::move(box)};
  NodeRef head =
      isSingle ? NodeRef(row({.padding = {0, 18, 0, 0}}, {itemIcon(pack.goods[0], roomy(96, 116))}))
               : make<Sprite>(festive::heroPlate(recipe, {width - 16, 150}));
  TextStyle name = look::bodyText(18);
  name.width = width - 16;
  name.align = TextAlign::Centre;
  auto card =
      look::panel({.gap = roomy(6, 11), .padding = {8, 8, 8, 12}, .along = Align::Start},
                  {head, richText(nameOf(pack), name),
                   isSingle ? nullptr : itemLine(pack.goods, width - 16, 54), space(),
                   itemPrice(pack), limitLine(pack), fullPriceLine(pack), std::move(button)});
  // The tags lie in a layer over the card and take no height from it, so cards with and without
  // tags line up.
  return stack(
      {.along = Align::Fill, .across = Align::Fill},
      {card, grow(column({.padding = {4, 2}, .along = Align::Start, .across = Align::Start},
                         {row({.gap = 2}, {tagsOf(pack), discountTag(pack)})}))});
}

// Every obstacle is answered with a tip and ends the call, so the first one that applies is the
// one the player reads. Nothing is sent or paid before all of them are passed.
void buy(std::int32_t id, const Offers& offers, const Pack& pack) {
  if (const auto why = the<ActivityManager>().whyClosed(id); !why.empty()) return showTip(why);
  if (role().vip < pack.vip) return showTip("activity_1807", pack.vip);
  if (pack.isSoldOut())
    return showTip(pack.stock && *pack.stock <= 0 ? "activity_1324" : "activity_1326");
  if (!pack.locked.empty()) return showTip(pack.locked);
  if (pack.lacksHeldItems()) return showTip("error_24800");
  if (pack.money != 0) {
    the<PackPayments>().pay({PackKind::Activity, id, pack.key}, pack.money, offers.payFrom);
    return;
  }
  // Holds copies, because it may run only when a question is answered, after the references passed
  // to buy() have ended.
  const auto send = [id, pack, isExchange = offers.isExchange] {
    if (isExchange) {
      requestOnce<ActTimeShipShopBuyRsp>(ActTimeShipShopBuyReq{pack.key, id});
    } else {
      the<ActivityManager>().reqActRewardDrawReq(id, pack.claimIndex, pack.subIndex, 0,
                                                 termsOf(pack));
    }
  };
  // A free pack is never asked about, whatever the offers say.
  if (pack.isFree() || offers.buying == Buying::AtOnce) return send();
  // The window for several pieces can show one thing and one kind of price. Packs that don't fit
  // fall through to the question below.
  if (offers.buying == Buying::Batch && pack.isSteady && pack.goods.size() == 1 &&
      pack.price.size() == 1) {
    return open(BatchBuyItemsMod{
        id, pack.goods[0].id, pack.limit > 0 ? pack.limit - pack.bought : INT32_MAX,
        pack.price[0].count, pack.claimIndex, pack.goods[0].count, pack.price[0].id,
        pack.vouchers.count, pack.voucherShare, termsOf(pack)});
  }
  ask({.name = "Act" + std::to_string(id) + "Cell:onClickCollect1",
       .text = questionFor(offers, pack),
       .still = [id, offers, pack] { return isStillOffered(id, offers, pack); },
       .yes = send,
       .noShowTip =
           offers.buying == Buying::Ask ? AlertNoShowTips::NO_TIP_TODAY : AlertNoShowTips::NONE,
       .price = pack.price.empty() ? ItemCount{} : pack.price[0]});
}

Ref<look::Button> buyButton(const Context& context, const Offers& offers, const Pack& pack,
                            float width) {
  look::ButtonStyle style{.height = 54, .width = width};
  std::string text;
  const auto price = priceOf(pack);
  const auto sign = costsGold(pack) ? itemThing(GameDef::ITEM_GOLD).icon : "";
  const bool lacksVip = role().vip < pack.vip;
  // The cases are ordered by what the player must know first: a missing VIP level hides even that
  // the pack is sold out, and its price moves to the detail line below.
  if (lacksVip) {
    text = getLang("activity_1807", pack.vip);
    style.height = look::measure::largeButton;  // the price stands below
  } else if (pack.isSoldOut()) {
    text = soldOutText(pack);
  } else if (!price.empty()) {
    // A text given by the pack goes first, then the one for a discount in gold; a money price
    // stands alone, discounted or not.
    text = !pack.buy.empty()                      ? getLang(pack.buy, price)
           : pack.money == 0 && discountTag(pack) ? getLang("limitTimeGift_7", price)
                                                  : price;
    style.icon = sign;
  } else {
    text = getLang(pack.isFree() ? "activity_free" : "activity_exchange");
    if (pack.isFree()) style.kind = look::ButtonKind::Green;
  }
  auto button =
      look::button(text, [id = context.state.id(), offers, pack] { buy(id, offers, pack); }, style);
  if (lacksVip) button->setDetail(price, sign);
  button->setName("pack" + std::to_string(pack.key));
  button->guard(pack.money != 0 ? 1 : 0.3);
  if ((pack.isSoldOut() && !offers.explainsSoldOut) || !context.state.hasDetail) {
    button->setGray(true);
  } else {
    const bool isClosed = !the<ActivityManager>().whyClosed(context.state.id()).empty();
    // Only the look is gray here: the press must still reach buy(), which tells the reason. The
    // branch above is for a button that has nothing to explain or whose activity has no details
    // yet.
    button->setGrayLook(isClosed || pack.isSoldOut() || !pack.locked.empty() || lacksVip ||
                        pack.lacksHeldItems());
  }
  return button;
}

NodeRef offersNode(const Context& context, const Offers& offers) {
  if (offers.layout == OfferLayout::Hidden) return nullptr;
  // A view's own row replaces rows and cards alike, but the number of columns still follows the
  // layout.
  const auto& ownRow = viewOf(context.state.id()).packRow;
  const auto packs = packsOf(context.state, offers);
  const bool hasCards = offers.layout == OfferLayout::Cards;
  // Four cards stand two by two, since three columns would leave one alone in the second line.
  const bool isPaired = context.width < 640 || packs.size() < 3 || packs.size() == 4;
  const std::size_t columns = !hasCards ? 1 : isPaired ? 2 : 3;
  // At a width of 700 and three columns a card is 218 wide: 680 / 3 rounded down to 226, less the
  // gap of 8.
  const float width = std::floor((context.width - 20) / float(columns)) - 8;
  Nodes lines;
  for (std::size_t i = 0; i < packs.size(); ++i) {
    if (i % columns == 0)
      lines.push_back(row({.gap = 8, .along = Align::Start, .across = Align::Fill}, {}));
    auto node = ownRow ? ownRow(context, packs[i])
                : hasCards
                    ? packCard(packs[i], width, buyButton(context, offers, packs[i], width - 32))
                    : packRow(context, offers, packs[i]);
    lines.back()->add(grow(std::move(node)));
  }
  // Fills the last line, so that its cards stay as wide as those above: five packs in three
  // columns get one space. Without packs the condition fails at once, and the empty list of lines
  // isn't touched.
  for (auto i = packs.size(); i % columns != 0; ++i) lines.back()->add(space());
  return column({.gap = roomy(9, 14), .across = Align::Fill}, std::move(lines));
}

}  // namespace kite::activity
