/*
 * Fills the session's market and weekly purchases from the server's answers, and builds the sorted
 * lists of offers by joining them with the config tables. The lists are made anew at each call, so
 * they follow the player's level, the open days and the countdown without being told of changes.
 */
#include "kite/manager/service/store_manager.h"

#include "kite/kit/edition.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/rule/service/mall.h"

namespace kite {

void StoreManager::registerAll() {
  // Each market list raises the flag for new goods, including the one asked for at entry.
  on<HeishiInfoRsp>(replace(_session->market, &HeishiInfoRsp::itemList),
                    set(_session->flushTime, &HeishiInfoRsp::leftTime),
                    [this] { _session->hasNewGoods = true; });
  on<MallBuyItemRsp>(received());
  // The answer carries the item's new state, which replaces the held one only if the goods are
  // still listed.
  on<HeishiBuyRsp>(received(), [this](auto& answer) {
    if (auto* held = _session->market.find(answer.item.key)) *held = answer.item;
  });
  on<MallItemListRsp>(replace(_session->weeklyBought, &MallItemListRsp::shopList));
  askAt(When::Entry, HeishiInfoReq{});
  askAt(When::Midnight, MallItemListReq{});
}

std::int64_t StoreManager::getLevelPrice(const ShopCfg& goods) {
  return levelPrice(goods, the<RoleManager>().getLevel());
}

std::vector<ShopWeekLimitCfg> StoreManager::getShopWeekLimitList() {
  std::vector<ShopWeekLimitCfg> offers;
  for (const auto& row : config<ShopWeekLimitCfg>()) {
    // Rows with pingtai 1 need the edition test as well; other values pass in each edition.
    if (row.level <= the<RoleManager>().getLevel() &&
        row.kaifu_day <= the<VipManager>().getOpenDays() && (row.pingtai != 1 || isvorqa16()))
      offers.push_back(row);
  }
  std::ranges::stable_sort(offers, {}, &ShopWeekLimitCfg::paixu);
  return offers;
}

std::int32_t StoreManager::getTeHuiHasBuyNum(std::int32_t id) const {
  const auto* bought = _session->weeklyBought.find(id);
  return bought ? bought->value : 0;
}

bool StoreManager::areGoodsOutdated() const {
  // The test of `sent` keeps a countdown that hasn't been set yet from counting as run out.
  return getFlushTime().sent > 0 && getFlushTime().left() <= 0;
}

std::vector<StoreManager::MarketOffer> StoreManager::getFlushItemList() const {
  std::vector<MarketOffer> offers;
  if (areGoodsOutdated()) return offers;
  for (const auto& [key, bought] : _session->market.rows()) {
    const auto* goods = config<HSshangpinCfg>().find(key);
    if (goods && (goods->quality == 1 || goods->quality == 2)) offers.push_back({*goods, bought});
  }
  // Negating the quality puts 2 before 1: quality 2 with paixu 9 precedes quality 1 with paixu 1.
  // Equal pairs keep their order in the market list.
  std::ranges::stable_sort(offers, {}, [](const MarketOffer& offer) {
    return std::pair(-offer.goods.quality, offer.goods.paixu);
  });
  return offers;
}

const ManagerRow<StoreManager> storeManagerRow;

}  // namespace kite
