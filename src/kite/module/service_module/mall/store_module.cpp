#include "kite/event/role/role.h"
#include "kite/event/service/mall.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/store_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/dialog_module.h"
#include "kite/module/service_module/mall/purchase.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/commander/breakthrough.h"
#include "kite/rule/service/mall.h"

namespace kite {
namespace {

using namespace engine;
using GameDef::ITEM_GOLD;

StoreManager& store() { return the<StoreManager>(); }

// All rows of a list are equally high, so a long description is cut.
NodeRef offerRow(ItemCount goods, const std::string& remark, NodeRef button,
                 bool standsOut = false) {
  const Thing thing = itemThing(goods.id);
  TextStyle style = look::quietText(16);
  style.lines = 2;
  auto name = make<Label>(thing.name,
                          look::bodyText(look::type::rowTitle, getQualityColor3b(thing.quality)));
  auto head =
      row({.gap = 8},
          {grow(name), remark.empty() ? nullptr : richText(remark, look::bodyText(16, COLOR_5))});
  auto words = column({.gap = 3, .across = Align::Fill}, {head, richText(thing.text, style)});
  using look::picture::RowKind;
  return look::listRow({itemIcon(goods), grow(words), std::move(button)},
                       standsOut ? RowKind::New : RowKind::Normal);
}

NodeRef notForSale(const char* why) {
  auto button = look::button(getLang(why), {}, {.height = 62, .width = 136});
  button->setGray(true);
  return button;
}

NodeRef goodsRow(const ShopCfg* goods) {
  if (usefulCount(role(), goods->id, 1) == 0)
    return offerRow({goods->id}, "", notForSale("build_highest"));
  return offerRow({goods->id}, "",
                  buyButton({ITEM_GOLD, StoreManager::getLevelPrice(*goods)},
                            [id = goods->id] { open(StoreBuyMod{id}); }));
}

NodeRef weeklyRow(const ShopWeekLimitCfg& offer) {
  const auto left = std::max(offer.limit - store().getTeHuiHasBuyNum(offer.id), 0);
  const ItemCount price{ITEM_GOLD, offer.price};
  const auto buy = [=] {
    askToBuy("StoreModule:weekly", itemsText(offer.item), price, [id = offer.id] {
      store().reqBuyItems(id, 1, StoreManager::Use::Later, MallBuyItemReq::weekly);
    });
  };
  return offerRow(offer.item, getLang("store_leftThisWeek", left, offer.limit),
                  left == 0 ? notForSale("store_soldOut") : buyButton(price, buy));
}

NodeRef marketRow(const StoreManager::MarketOffer& offer) {
  const auto buy = [goods = offer.goods] {
    askToBuy("StoreModule:market", itemsText(goods.item), goods.price,
             [key = goods.id] { store().reqHeishiBuyReq(key); });
  };
  const bool isPremium = offer.goods.quality == 2;
  return offerRow(
      offer.goods.item, isPremium ? getLang("store_premium") : "",
      offer.bought > 0 ? notForSale("store_soldOut") : buyButton(offer.goods.price, buy),
      isPremium);
}

NodeRef marketClock() {
  store().clearRedIconState();
  if (store().getFlushTime().sent <= 0) return nullptr;
  auto clock = countdownLabel(
      store().getFlushTime(),
      [](double left) { return getLang("store_newGoodsIn", formatTime(left)); },
      [] { store().reqHeishiInfoReq(); });
  return row({.gap = 8, .padding = {0, 12, 0, 0}}, {brassIcon("hourglass"), clock});
}

Tab goodsTab(const char* label, std::int32_t tab) {
  return {label,
          listPage([tab] { return store().getShopItemsBySort(tab); }, goodsRow, "store_none")};
}

const auto window = dataWindow<StoreMod>(
    {.title = "store_title",
     .header = resourceStrip,
     .tabs = {goodsTab("store_resources", 1),
              goodsTab("store_boosts", 2),
              goodsTab("store_growth", 3),
              goodsTab("store_special", 4),
              {.label = "store_weekly",
               .page = listPage(StoreManager::getShopWeekLimitList, weeklyRow, "store_none"),
               .chosen = [] { store().reqMallItemListReq(); }},
              {.label = "store_market",
               .page = listPage([] { return store().getFlushItemList(); }, marketRow, "store_none",
                                {.gap = 8, .padding = 14}, marketClock),
               .chosen = [] { store().reqHeishiInfoReq(); },
               .badge = [] { return int(store().getRedIconState()); },
               .dotOnly = true}},
     .refreshOn = messages<PlayerAttrNotify, MallItemListRsp, HeishiInfoRsp, HeishiBuyRsp>()},
    {.number = 705});
const MainEntry<StoreMod> entry{{.name = "store_title",
                                 .icon = "shopping-cart",
                                 .place = MainPlace::Side,
                                 .order = 31,
                                 .badge = [] { return int(store().getRedIconState()); },
                                 .light = Color::hex(0x7FE7FF)}};

// Asks how many of the mall's goods to buy.
class StoreBuyModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("store_buy"));
    const auto [id, count] = loadData<StoreBuyMod>();
    const auto* goods = StoreManager::getShopConfig(id);
    const auto* item = BagManager::getItemConfig(id);
    if (!goods || !item) return sheet({note(getLang("store_none"))});
    _price = StoreManager::getLevelPrice(*goods);
    const auto affordable = role().jinBi / std::max<std::int64_t>(_price, 1);
    const auto useful = item->itemType == ITEM_TYPE_PORTRAIT ? 1 : mostInOnePurchase;
    const auto most = int(std::clamp<std::int64_t>(affordable, 1, useful));
    auto total = row({.gap = 8}, {});
    const auto first = int(std::clamp<std::int64_t>(count, 1, most));
    auto picker = amountPicker(1, most, first, [this, &total = *total](int count) {
      _count = count;
      total.removeChildren();
      total.add(make<Label>(getLang("store_total"), look::bodyText(20, COLOR_7)));
      total.add(priceTag({ITEM_GOLD, _price * count}));
    });
    NodeRef andUse;
    if (canBeUsedAtOnce(*item))
      andUse = wideButton(
          "store_buyAndUse", [this] { buy(StoreManager::Use::AtOnce); }, look::ButtonKind::Blue);
    return sheet({infoRow(itemRow({id})), picker,
                  row({.padding = {8, 0}}, {total, space(), balance({ITEM_GOLD})}),
                  row({.gap = 16}, {andUse, wideButton("store_buy", [this] {
                                      buy(StoreManager::Use::Later);
                                    })})});
  }
  void buy(StoreManager::Use use) {
    const ItemCount cost{ITEM_GOLD, _price * _count};
    if (role().jinBi < cost.count) {
      close();
      return doNotEnoughItem(cost);
    }
    store().reqBuyItems(loadData<StoreBuyMod>().id, _count, use);
  }
  void registerAll() override {
    on<MallBuyItemRsp>(ifAskedHere([this] { close(); }));
    on<EventName::MAIN_ROLELEVEL_CHANGE>([this] { close(); });  // the price may have changed
  }
  void outsideClick() override { close(); }

  std::int64_t _price = 0;
  int _count = 1;
};
const ModuleRow<StoreBuyModule, StoreBuyMod> buyRow{{.onLayer = ALERT_LAYER}};

}  // namespace
}  // namespace kite
