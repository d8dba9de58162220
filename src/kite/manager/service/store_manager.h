/*
 * Joins two shops in one manager: config lookups and purchases for the mall, and a list that
 * expires for the black market. Requests only send; what the getters return changes when an answer
 * reaches the session or the countdown runs out. The mall's tabs come from the config alone and
 * lie outside the session.
 */
#pragma once
#include <map>

#include "kite/config/service/shop.h"
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/message/service/mall.h"

namespace kite {

// The mall with its weekly offers, and the black market.
class StoreManager final : public BaseManager {
 public:
  static const ShopCfg* getShopConfig(std::int32_t itemId) {
    return config<ShopCfg>().find(itemId);
  }
  const TableIndex<ShopCfg>::Rows& getShopItemsBySort(std::int32_t tab) { return _tabs[tab]; }
  static std::int64_t getLevelPrice(const ShopCfg& goods);
  enum class Use : bool { Later, AtOnce };
  void reqBuyItems(std::int32_t id, std::int32_t count, Use use = Use::Later,
                   std::int32_t type = MallBuyItemReq::regular) {
    requestOnce<MallBuyItemRsp>(MallBuyItemReq{id, count, use == Use::AtOnce, type}, id);
  }

  static std::vector<ShopWeekLimitCfg> getShopWeekLimitList();  // those that the player may see
  std::int32_t getTeHuiHasBuyNum(std::int32_t id) const;
  void reqMallItemListReq() { request(MallItemListReq{}); }

  struct MarketOffer {
    // A copy of the config row, so an offer can be kept without holding on to the table.
    HSshangpinCfg goods;
    std::int32_t bought = 0;
  };
  std::vector<MarketOffer> getFlushItemList() const;  // premium goods first
  const Countdown& getFlushTime() const { return _session->flushTime; }
  // Two causes light the icon. clearRedIconState() removes only the first, so with outdated goods
  // it stays lit until a new list has come.
  bool getRedIconState() const { return _session->hasNewGoods || areGoodsOutdated(); }
  void clearRedIconState() { _session->hasNewGoods = false; }
  void reqHeishiInfoReq() { request(HeishiInfoReq{}); }
  void reqHeishiBuyReq(std::int32_t key) { requestOnce<HeishiBuyRsp>(HeishiBuyReq{key}, key); }

 private:
  struct Session {
    // In both lists the key is a config id and the value the number bought.
    KeyedList<KeyInt32> market{{.key = &KeyInt32::key}}, weeklyBought{{.key = &KeyInt32::key}};
    Countdown flushTime;
    bool hasNewGoods = false;
  };
  void registerAll() override;
  bool areGoodsOutdated() const;  // others have taken their place

  PerLogin<Session> _session{this};
  // Only types 1 to 4 form tabs, each ordered by paixu; goods of other types can be found by id
  // alone.
  TableIndex<ShopCfg> _tabs{{.group = &ShopCfg::type,
                             .order = &ShopCfg::paixu,
                             .only = [](auto& row) { return row.type >= 1 && row.type <= 4; }}};
};

}  // namespace kite
