#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/things.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/campaign_module/tower_pages.h"
#include "kite/module/data_window.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/step_window.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/gates.h"
#include "look/widgets/panel.h"

// Where pieces are bought, and materials exchanged for others.
namespace kite {
namespace {

using namespace engine;

std::vector<EquipTableCfg> loosePieces() {
  std::vector<EquipTableCfg> rows;
  for (const auto* row :
       the<CommanderEquipManager>().getEquipShopCfg(CommanderEquipManager::Kind::Loose))
    rows.push_back(*row);
  return rows;
}

std::vector<EquipTableCfg> piecesOfSuits() {
  std::vector<EquipTableCfg> rows;
  for (const auto* suit : the<CommanderEquipManager>().getShopEquipSuitList())
    for (const auto* row : suitPieces(suit->id))
      if (row->shop == 1) rows.push_back(*row);
  return rows;
}

std::vector<EquipCailiaoCfg> exchanges() {
  std::vector<EquipCailiaoCfg> rows;
  for (const auto& row : config<EquipCailiaoCfg>()) rows.push_back(row);
  return rows;
}

NodeRef exchangeRow(const EquipCailiaoCfg& exchange) {
  InfoRow row = itemRow({exchange.daojuID, itemThing(exchange.daojuID).owned});
  row.right = look::button(getLang("install_exchange"),
                           [id = exchange.id] { open(MaterialExchangeMod{id}); },
                           {.kind = look::ButtonKind::Green, .width = 140});
  return infoRow(std::move(row));
}

const auto shop = dataWindow<CommanderEquipShopMod>(
    {.title = "commander_10226",
     .header = [] { return row({.height = 48}, {balance({GameDef::ITEM_GOLD})}); },
     .tabs = {{"equip_tab_suits", listPage(piecesOfSuits, shopPieceRow)},
              {"equip_tab_loose", listPage(loosePieces, shopPieceRow)},
              {"commander_10215", expeditionShopPage},
              {"equip_tab_materials", listPage(exchanges, exchangeRow)}},
     .refreshOn = messages<BagChangeNotify>()},
    {.number = 821});

}  // namespace

// One exchange: which of its materials the player gives, and how often.
class MaterialExchangeModule final : public DialogModule {
 public:
  MaterialExchangeModule() { setTitle(getLang("commander_10218")); }

 private:
  static constexpr std::int64_t mostAtOnce = 999;
  const EquipCailiaoCfg* exchange() const {
    return config<EquipCailiaoCfg>().find(loadData<MaterialExchangeMod>().id);
  }
  void registerAll() override {
    refreshOn<BagChangeNotify>();
    addEvent<CmderEquipExchangeRsp>([this] { close(); });
  }
  NodeRef initUI() override {
    return sheet({_choice, _amount, look::sectionHead(getLang("kit_cost")), _price,
                  row({wideButton("install_exchange", [this] { confirm(); })})});
  }

  void doRefresh() override {
    const auto* exchange = this->exchange();
    if (!exchange) return close();
    Nodes options;
    for (const auto& material : exchange->cost1) {
      if (!the<RoleManager>().checkLevelXianzhi(LevelGate::Item, material.id).open) continue;
      if (_material == 0) _material = material.id;
      options.push_back(option(material));
    }
    if (options.empty()) return close();
    _choice->removeChildren();
    _choice->add(infoRow(itemRow({exchange->daojuID, 0})));
    _choice->add(look::sectionHead(getLang("commander_10219")));
    _choice->add(inColumns(std::move(options), 2));
    auto most = mostAtOnce;
    for (const auto& need : exchangePrice(*exchange, _material, 1))
      most =
          std::min(most, ownedAmount(need.kind, need.id) / std::max<std::int64_t>(1, need.count));
    _amount->setRange(1, int(std::max<std::int64_t>(1, most)));
    showPrice(_amount->value());
  }

  NodeRef option(const ItemCount& material) {
    const Thing thing = itemThing(material.id);
    const bool isChosen = material.id == _material;
    auto icon =
        look::item(thing.quality, thing.icon, "×" + formatNumber(double(material.count)), 64);
    icon->setSelected(isChosen);
    auto line = look::listRow(
        {icon, grow(richText(thing.name, look::bodyText(18, isChosen ? COLOR_5 : COLOR_7)))},
        isChosen ? look::picture::RowKind::New : look::picture::RowKind::Normal, 84);
    onTap(*line, [this, id = material.id] {
      _material = id;
      refresh();
    });
    return line;
  }
  void showPrice(int times) {
    _price->removeChildren();
    if (const auto* row = exchange()) _price->add(costStrip(exchangePrice(*row, _material, times)));
  }
  void confirm() const {
    const auto* row = exchange();
    if (!row) return;
    const auto times = _amount->value();
    const auto price = exchangePrice(*row, _material, times);
    payFor(price, [&] {
      ask({.name = "CommanderEquipExchangeItemModule.onClickBtnUpgrade",
           .text = getLang("commander_10223", priceText(price),
                           priceText(needsOf({{row->daojuID, times}}))),
           .yes =
               [times, material = _material, item = row->daojuID] {
                 the<CommanderEquipManager>().reqCmderEquipExchangeReq(material, times, item);
               },
           .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
    });
  }

  std::int32_t _material = 0;
  const BoxRef _choice = column({.gap = 12, .across = Lie::Fill}, {});
  const BoxRef _price = column({.across = Lie::Fill}, {});
  const Ref<AmountPicker> _amount = amountPicker(1, 1, 1, [this](int times) { showPrice(times); });
};
const ModuleRow<MaterialExchangeModule, MaterialExchangeMod> materialExchange;

}  // namespace kite
