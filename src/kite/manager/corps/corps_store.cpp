/*
 * Tracks what the corps's shops hold, how often the player bought each item, and the player's
 * title and frames. Stock arrives through several answers that all pass through stock, so the
 * items, the gift list and the purchase counts change together. The ordinary and wage lists come
 * from the config table instead and need no answer from the server.
 */
#include "kite/manager/corps/corps_store.h"

#include "kite/kit/screen/gain.h"
#include "kite/rule/corps/title.h"

namespace kite {
namespace {

using Goods = JunTuanShangdianCfg;

CorpsStore::Keys keysOf(std::int32_t Goods::* column, std::int32_t value) {
  // Built on the first call and shared by all later ones. Filtering in this order is what gives
  // the returned keys their display order.
  static TableIndex<Goods> inOrder{{.order = &Goods::order}};
  CorpsStore::Keys keys;
  for (const auto* row : inOrder[0])
    if (row->*column == value) keys.push_back(row->id);
  return keys;
}

}  // namespace

void CorpsStore::registerArea() {
  on<CorpsStoreInfoRsp>(&CorpsStore::rspStoreInfo);
  on<CorpsBuyRsp>([this](auto& answer) { stock(answer.info, answer.times); },
                  set(_session->contribution, &CorpsBuyRsp::donate), tip("store_buy_suc"),
                  received());
  on<CorpsWageShopBuyRsp>(&CorpsStore::rspWageShopBuy, tip("store_buy_suc"), received());
  // Newly added stock starts with a purchase count of 0, replacing an earlier count for that key.
  on<CorpsAddItemsNotify>([this](auto& added) { stock(added.info, 0); });
  on<DonateChangeNotify>(set(_session->contribution, &DonateChangeNotify::donate));
  // The title and frames come with the corps's own information, so rspStoreInfo does not touch
  // them.
  on<CorpsInfoRsp>(set(_session->title, &CorpsInfoRsp::corpsTitle),
                   set(_session->frame, &CorpsInfoRsp::titBorder),
                   set(_session->frames, &CorpsInfoRsp::titleBorderList));
  on<CorpsSetTitleRsp>(&CorpsStore::rspSetTitle);
}

void CorpsStore::stock(const CorpsStoreItem& item, std::int32_t bought) {
  const auto* row = getTeamStoreCfg(item.key);
  // This has to run before the merge below: once the item is merged it would be found, and a new
  // gift would never be listed. The test also keeps restocked gifts from being listed twice.
  if (row && row->biaoqian == Goods::Gifts && !_session->items.find(item.key))
    _session->gifts.push_back(item.key);
  _session->items.merge({item});
  _session->bought[item.key] = bought;
}

// Everything is emptied first so that stock sees each gift as new. The purchase counts come last
// because stock writes 0 for each item: a key 7 bought 2 times goes to 0, then to 2.
void CorpsStore::rspStoreInfo(CorpsStoreInfoRsp& info) {
  _session->items.replace({});
  _session->bought.clear();
  _session->gifts.clear();
  _session->contribution = info.donate;
  for (const auto& item : info.itemList) stock(item, 0);
  for (const auto& [key, times] : info.buyList) _session->bought[key] = times;
}

void CorpsStore::rspWageShopBuy(CorpsWageShopBuyRsp& answer) {
  stock({answer.key, answer.info.left}, answer.times);
  const auto* row = getTeamStoreCfg(answer.key);
  // Only rows with leixing 1 add a frame, and one already owned is not added again.
  if (row && row->leixing == 1 && !getIsHasBuyTeamCh(row->item_id))
    _session->frames.push_back(row->item_id);
}

void CorpsStore::rspSetTitle(CorpsSetTitleRsp& answer) {
  // Any result but 1 leaves the title and frame as they were. On success both are stored before
  // the events go out, so listeners read the new values.
  if (answer.result != 1) return;
  _session->title = answer.corpsTitle;
  _session->frame = answer.titleBorder;
  showTip("codeWord_47");
  dispatchEvent(EventName::TEAM_CHENGHAO_SET{});
  dispatchEvent(EventName::TEAM_CHENGHAOIMG_SET{});
}

const Goods* CorpsStore::getTeamStoreCfg(std::int32_t key) { return config<Goods>().find(key); }

CorpsStore::Keys CorpsStore::getPuTongItemList() {
  return keysOf(&Goods::biaoqian, Goods::Ordinary);
}

CorpsStore::Keys CorpsStore::getGongziItemList() { return keysOf(&Goods::biaoqian, Goods::Wages); }

CorpsStore::Keys CorpsStore::getTeamStoreCHCfg() { return keysOf(&Goods::leixing, 1); }

// Uses find, so that asking about a key never bought gives 0 without adding an entry.
std::int32_t CorpsStore::getRoleBuyTimes(std::int32_t key) const {
  const auto found = _session->bought.find(key);
  return found == _session->bought.end() ? 0 : found->second;
}

void CorpsStore::reqGongziBuyReq(std::int32_t key) {
  requestOnce<CorpsWageShopBuyRsp>(CorpsWageShopBuyReq{key}, key);
}

bool CorpsStore::getIsHasBuyTeamCh(std::int32_t itemId) const {
  return std::ranges::count(_session->frames, itemId) > 0;
}

bool CorpsStore::isTeamCH(std::int32_t itemId) { return isCorpsTitle(itemId); }

void CorpsStore::reqCorpsSetTitleReq(std::string title, std::int32_t frame) {
  request(CorpsSetTitleReq{std::move(title), frame});
}

}  // namespace kite
