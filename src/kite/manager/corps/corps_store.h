/*
 * Offers the shops' goods, the player's purchases and the corps title to the windows. Goods are
 * named by their key in the config table; the static getters read that table, while the others
 * read what the server has sent during this login. Requests return nothing: their results show up
 * in the getters once the answer has been handled.
 */
#pragma once
#include "kite/config/corps/corps.h"
#include "kite/manager/corps/corps_area.h"
#include "kite/message/corps/benefits.h"

namespace kite {

// The corps's three shops, and the title with the frames that the wage shop sells.
class CorpsStore final : public CorpsArea {
 public:
  using Keys = std::vector<std::int32_t>;  // of rows in JunTuanShangdianCfg, as they are shown

  static const JunTuanShangdianCfg* getTeamStoreCfg(std::int32_t key);
  static Keys getPuTongItemList();
  static Keys getGongziItemList();
  static Keys getTeamStoreCHCfg();  // the title frames
  // Unlike the lists above, this one holds only gifts that the server has stocked, in the order
  // they arrived.
  const Keys& getZenPinItemList() const { return _session->gifts; }
  // Null for a key that is not in stock.
  const CorpsStoreItem* getItemBuyInfo(std::int32_t key) const { return _session->items.find(key); }
  std::int32_t getRoleBuyTimes(std::int32_t key) const;
  std::int64_t getPerGongXian() const { return _session->contribution; }

  void reqCorpsStoreInfoReq() { request(CorpsStoreInfoReq{}); }
  void reqCorpsBuyReq(std::int32_t key) { requestOnce<CorpsBuyRsp>(CorpsBuyReq{key}, key); }
  void reqGongziBuyReq(std::int32_t key);

  const std::string& getCorpsTitle() const { return _session->title; }
  std::int32_t getTitleBorderID() const { return _session->frame; }
  const std::vector<std::int32_t>& getTitleBorderList() const { return _session->frames; }
  bool getIsHasBuyTeamCh(std::int32_t itemId) const;
  static bool isTeamCH(std::int32_t itemId);  // it is a title frame
  void reqCorpsSetTitleReq(std::string title, std::int32_t frame);

 private:
  struct Session {
    KeyedList<CorpsStoreItem> items{{.key = &CorpsStoreItem::key}};
    // Times bought by goods key; a missing key means 0.
    std::map<std::int32_t, std::int32_t> bought;
    Keys gifts;
    std::int64_t contribution = 0;
    std::string title;
    std::int32_t frame = 0;
    // Holds item ids (item_id in the table), not goods keys, so the two must not be compared.
    std::vector<std::int32_t> frames;
  };
  void registerArea() override;
  // bought replaces the stored count and is not added to it.
  void stock(const CorpsStoreItem& item, std::int32_t bought);
  void rspStoreInfo(CorpsStoreInfoRsp& info);
  void rspWageShopBuy(CorpsWageShopBuyRsp& answer);
  void rspSetTitle(CorpsSetTitleRsp& answer);

  PerLogin<Session> _session{this};
};

}  // namespace kite
