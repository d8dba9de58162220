#include "engine/scroll.h"
#include "engine/sprite.h"
#include "kite/event/armory.h"
#include "kite/event/role.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/item_compoment.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/manager/ammo_manager.h"
#include "kite/manager/build_manager.h"
#include "kite/message/bag.h"
#include "kite/message/build.h"
#include "kite/module/armory_module/order_sheet.h"
#include "kite/module/data_window.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/role.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

// The ammunition for each kind of units.
class AmmunitionProducePanel final : public BasePage {
  using State = AmmoManager::State;

  NodeRef initUI() override {
    std::vector<std::string> kinds;
    for (int kind = 1; kind <= 4; ++kind)
      kinds.push_back(getLang("armory_tab" + std::to_string(kind)));
    auto tabs = look::tabs(kinds, [this](int kind) { choose(kind); });
    tabs->setSelectedIndex(1);
    return grow(column({.across = Lie::Fill}, {tabs, grow(make<Scroll>(_content))}));
  }
  void choose(int kind) {
    if (std::exchange(_kind, kind) == kind) return;
    _chosen = 0;
    refresh();
  }
  void doRefresh() override {
    _content->removeChildren();
    const auto& all = the<AmmoManager>().getAmmoListByType(_kind);
    if (all.empty()) return;
    std::vector<NodeRef> tiles;
    for (std::size_t i = 0; i < all.size(); ++i) tiles.push_back(tile(*all[i], i));
    const auto help = [] {
      the<AlertManager>().showPureTextTipsAlert(
          {"AmmunitionProducePanel:onClickTips", getLang("ammunition_help")});
    };
    tiles.push_back(space());
    tiles.push_back(look::helpButton(help));
    _content->add(row({.gap = 16}, std::move(tiles)));
    const auto& ammo = *all[std::min(_chosen, all.size() - 1)];
    _content->add(facts(ammo));
    _content->add(step(ammo));
  }

  NodeRef tile(const DanYaoCfg& ammo, std::size_t place) {
    auto icon = itemIcon({ammo.id, 0}, 96);
    icon->setSelected(place == _chosen);
    icon->onIconClickCallBack([this, place] {
      _chosen = place;
      refresh();
    });
    const auto state = the<AmmoManager>().getAmmoActiveState(ammo.id);
    if (state == State::Active) return icon;
    setGray(icon->ground(), true);
    setGray(icon->icon(), true);
    const auto* sign = state == State::Locked ? "padlock" : "key";
    return stack({icon, make<Sprite>(look::icon(sign, 40, {look::brassShades, 2, 2}))});
  }
  static NodeRef facts(const DanYaoCfg& ammo) {
    const auto line = [](const char* name, std::int64_t value) {
      return attributeLine(getLang(name), std::to_string(value));
    };
    return look::panel(
        {.gap = 8, .padding = 16, .across = Lie::Fill},
        {make<Label>(getLang(ammo.name),
                     look::bodyText(look::type::title, getQualityColor3b(ammo.pinzhi))),
         make<Label>(getLang(ammo.name + "_text"), look::quietText()),
         line("common_amount", the<AmmoManager>().getAmmoAmount(ammo.id)),
         line("capital_25", ammo.naijiu),
         row({look::button(getLang("ammunition_5"), [id = ammo.id] { open(AmmoApplyMod{id}); },
                           {.kind = look::ButtonKind::Blue, .height = 40})})});
  }
  static NodeRef step(const DanYaoCfg& ammo) {
    auto& store = the<AmmoManager>();
    switch (store.getAmmoActiveState(ammo.id)) {
      case State::Locked:
        return make<Label>(getLang("ammunition_11", ammo.lv_2),
                           look::bodyText(look::type::body, COLOR_6));
      case State::Unlocked:
        return row({look::button(
            getLang("ammunition_9"), [id = ammo.id] { the<AmmoManager>().reqAmmoActiveReq(id); },
            {.kind = look::ButtonKind::Green, .height = look::measure::hugeButton, .width = 300})});
      case State::Active:
        break;
    }
    const auto level = the<BuildManager>().getArmoryBuildLevelById(ammoFactoryId);
    return orderSheet({.cap = commonCfg("produce_danyao_max"),
                       .price = ammo.shengchancost,
                       .pieceTime = pieceTime(ammo.time, AmmoPlant, level),
                       .order = [id = ammo.id](int amount, Pay) {
                         auto& queue = the<AmmoManager>();
                         if (hasOrderPlace(std::int64_t(queue.getAmmoProduceList().size())))
                           queue.reqAmmoProduceReq(id, amount);
                       }});
  }

  int _kind = 1;
  std::size_t _chosen = 0;
  const BoxRef _content = column({.gap = 16, .padding = 16, .across = Lie::Fill}, {});
};

class AmmunitionQueuePanel final : public BasePage {
  NodeRef initUI() override { return grow(make<Scroll>(_content)); }
  void doRefresh() override {
    showQueue(*_content, TimerKind::Ammo, the<AmmoManager>().getAmmoProduceList());
  }
  const BoxRef _content = column({.gap = 8, .padding = 14, .across = Lie::Fill}, {});
};

}  // namespace

// The window of the ammunition plant.
class AmmunitionModule final : public TabUIModule {
 public:
  AmmunitionModule() { setTitle(getLang("ammunition_1")); }

 private:
  std::vector<Tab> getTabs() override {
    return {{"ammunition_2", [] { return std::make_unique<AmmunitionProducePanel>(); }},
            {"task_1048", [] { return std::make_unique<AmmunitionQueuePanel>(); }}};
  }
  void registerAll() override {
    refreshOn<AmmoInfoNotify, AmmoActiveRsp, AmmoProduceInfoRsp, AmmoProduceNotify, BagChangeNotify,
              EventName::BASE_RESOURCE_CHANGE, BuildUpgrateNotify>();
    on<AmmoProduceRsp>([this] {
      tabs().setSelectedIndex(2);
      refresh();
    });
  }
};
const ModuleRow<AmmunitionModule, AmmunitionMod> row{{.number = 81}};

// The units that a kind of ammunition serves.
class AmmoApplyModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("ammunition_5"));
    std::vector<NodeRef> rows;
    if (const auto* ammo = AmmoManager::getAmmoCfg(loadData<AmmoApplyMod>().ammoId))
      for (const auto weapon : ammo->shiyongwuqi) rows.push_back(infoRow(itemRow({weapon, 0})));
    return column({.gap = 8, .padding = 16, .across = Lie::Fill}, std::move(rows));
  }
};
const ModuleRow<AmmoApplyModule, AmmoApplyMod> apply;

}  // namespace kite
