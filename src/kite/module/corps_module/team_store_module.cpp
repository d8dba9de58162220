/*
 * Sells the corps' goods in three tabs: ordinary goods, gifts, and goods paid from wages. The
 * lists hold keys, and goodsRow looks up each key's goods, works out how many the player may still
 * buy and chooses between a button and a reason. Store data is requested once as the window loads,
 * not per tab, and purchases or changed funds refresh the rows.
 */
#include "kite/message/role/role.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/rule/bag/item.h"

namespace kite {
namespace {

using namespace engine;
using Goods = JunTuanShangdianCfg;

NodeRef buyButton(const Goods& goods) {
  const auto key = goods.id;
  // Wage goods have their own request and aren't paid with an item, so their button gets an empty
  // price and shows the cost as a detail. It turns grey below the price; a wage equal to the price
  // is enough.
  if (goods.biaoqian != Goods::Wages)
    return pricedButton("team_buy", {GameDef::ITEM_JUNTUAN_GONGXIAN, goods.price},
                        [key] { team().store.reqCorpsBuyReq(key); });
  auto button = pricedButton("team_buy", {}, [key] { team().store.reqGongziBuyReq(key); });
  button->setDetail(formatNumber(double(goods.price)), "banknote");
  button->setGrayLook(corpsRecord().wage < goods.price);
  return button;
}

NodeRef goodsRow(std::int32_t key) {
  const auto& store = team().store;
  const auto* goods = CorpsStore::getTeamStoreCfg(key);
  if (!goods) return make<Node>();
  // Starts from the player's own limit and, for gifts, is cut to what the corps has left. With a
  // limit of 5, 2 bought and 1 shared gift left, 3 becomes 1. Without a shared record the own
  // limit stands.
  std::int64_t left = std::int64_t(goods->limit) - store.getRoleBuyTimes(key);
  if (const auto* shared = store.getItemBuyInfo(key); shared && goods->biaoqian == Goods::Gifts)
    left = std::min<std::int64_t>(left, shared->left);
  const auto instead = [](const std::string& text) {
    return stack({.width = 132}, {richText(text)});
  };
  auto line = itemRow({goods->item_id, goods->count});
  // The difference can fall below 0, which is shown as 0 and counts as sold out below.
  line.text = getLang("team_goods_left", std::max<std::int64_t>(left, 0));
  // The order decides which reason shows: already owned comes before a corps level that is too
  // low, and that before sold out.
  if (goods->leixing == 1 && store.getIsHasBuyTeamCh(goods->item_id))
    line.right = instead(getLang("common_amount"));
  else if (goods->level > team().getTeamLevel())
    line.right = instead(getLang("team_corps_level", goods->level));
  else
    line.right = left > 0 ? buyButton(*goods) : instead(getLang("team_sold_out"));
  return infoRow(std::move(line));
}

NodeRef wallet() {
  return figureHeader({{"team_my_contribution", grouped(team().store.getPerGongXian())},
                       {"team_wage", grouped(corpsRecord().wage)}},
                      helpButton("TeamStoreModule:help", "team_store_help"));
}

const DataWindow window{
    .title = "team_store_title",
    .header = wallet,
    .tabs = {{"team_store", listPage(CorpsStore::getPuTongItemList, goodsRow)},
             {"team_gift_goods", listPage([] { return team().store.getZenPinItemList(); }, goodsRow,
                                          "team_no_gift_goods")},
             {"team_wage_shop", listPage(CorpsStore::getGongziItemList, goodsRow)}}};

class TeamStoreModule final : public DataModule {
 public:
  TeamStoreModule() : DataModule(window) {}

 private:
  // The opening tab comes from the index that was passed when the window was opened.
  int firstTab() const override { return loadData<TeamStoreMod>().index; }
  void doLoad() override {
    team().store.reqCorpsStoreInfoReq();
    DataModule::doLoad();
  }
  void registerAll() override {
    refreshOn<CorpsStoreInfoRsp, CorpsAddItemsNotify, CorpsInfoRsp, DonateChangeNotify, CorpsBuyRsp,
              CorpsWageShopBuyRsp>();
  }
};

const ModuleRow<TeamStoreModule, TeamStoreMod> table{{.number = 70}};
const MembersOnly<TeamStoreMod> membersOnly;
const CorpsEntry<TeamStoreMod> entry{{"team_store", "royal city chest", 40}};

}  // namespace
}  // namespace kite
