#include "engine/scroll.h"
#include "engine/sprite.h"
#include "kite/event/armory.h"
#include "kite/event/role.h"
#include "kite/kit/colors.h"
#include "kite/kit/item_compoment.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/armory_manager.h"
#include "kite/manager/build_manager.h"
#include "kite/manager/owned.h"
#include "kite/manager/role_manager.h"
#include "kite/message/bag.h"
#include "kite/message/build.h"
#include "kite/module/armory_module/order_sheet.h"
#include "kite/module/data_window.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/bar.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

// The units of one factory: one of them large, and what it takes to have more of it.
class ArmoryClassifyPanel final : public BasePage {
 public:
  ArmoryClassifyPanel(int kind, int page) : _kind(kind), _chosen(page) {}

 private:
  std::int32_t factory() const { return factoryIds[_kind - 1]; }

  NodeRef initUI() override { return grow(make<Scroll>(_content)); }
  void doRefresh() override {
    const auto weapons = the<ArmoryManager>().getWeaponCfgByLeiXingAndSort(_kind);
    _content->removeChildren();
    if (weapons.empty()) return;
    if (_chosen < 1 || _chosen > int(weapons.size()))
      _chosen = the<ArmoryManager>().getMaxWeaponIndex(_kind);
    std::vector<NodeRef> tiles;
    for (int i = 1; i <= int(weapons.size()); ++i) tiles.push_back(tile(*weapons[i - 1], i));
    _content->add(row({.gap = 16}, std::move(tiles)));
    const auto& weapon = *weapons[_chosen - 1];
    _content->add(portrait(weapon));
    _content->add(step(weapon));
  }

  bool isActive(const WuQiCfg& weapon) const {
    return the<ArmoryManager>().getCurSelectWpState(weapon.id, factory());
  }
  NodeRef tile(const WuQiCfg& weapon, int place) {
    auto icon = itemIcon({weapon.id, 0}, 96);
    icon->setSelected(place == _chosen);
    icon->onIconClickCallBack([this, place] {
      _chosen = place;
      refresh();
    });
    if (isActive(weapon)) return icon;
    setGray(icon->ground(), true);
    setGray(icon->icon(), true);
    const bool ready = the<ArmoryManager>().canActivate(weapon);
    auto lock = make<Sprite>(look::icon(ready ? "key" : "padlock", 40, {look::brassShades, 2, 2}));
    if (ready) lock->run(forever(sequence({scaleTo(0.3, 1.15f), scaleTo(0.5, 0.9f)})));
    return stack({icon, lock});
  }

  static NodeRef portrait(const WuQiCfg& weapon) {
    const auto& colors = look::qualityColors(weapon.pinzhi);
    auto glow = make<Sprite>(look::picture::glow());
    glow->setTint(colors.mid);
    glow->setBlend(Blend::Additive);
    glow->setScale(1.9f);
    auto picture = stack(
        {.width = 230, .height = 250},
        {glow, make<Sprite>(look::icon(weapon.icon, 150, {{colors.light, colors.mid}, 2, 4}))});
    auto text = look::quietText();
    text.lines = 2;
    std::vector<NodeRef> lines{
        make<Label>(getLang(weapon.name), look::bodyText(look::type::title, colors.light)),
        make<Label>(getLang(weapon.name + "_text"), text)};
    const auto properties = the<UnitProperties>().of(weapon);
    for (std::size_t i = 0; i < std::min<std::size_t>(properties.size(), 5); ++i)
      lines.push_back(propertyBar(weapon, properties[i]));
    lines.push_back(
        make<Label>(getLang("armory_newOwn", the<ArmoryManager>().getWeaponAmount(weapon.id)),
                    look::bodyText(look::type::body, COLOR_5)));
    return look::panel(
        {.padding = 14, .across = Lie::Fill},
        {row({.gap = 10},
             {picture, grow(column({.gap = 7, .across = Lie::Fill}, std::move(lines)))})});
  }
  // As long as the property is great among all units.
  static NodeRef propertyBar(const WuQiCfg& weapon, const UnitProperty& property) {
    std::int64_t greatest = property.value;
    for (const auto& other : config<WuQiCfg>()) {
      for (const auto& its : UnitProperties::bare(other))
        if (its.key == property.key) greatest = std::max(greatest, its.value);
    }
    auto name =
        make<Label>(getLang("property_" + property.key), look::quietText(look::type::count));
    return row({.gap = 8},
               {stack({.along = Lie::Start, .across = Lie::Start, .width = 92}, {name}),
                grow(look::bar({.kind = look::BarKind::Blue, .height = 18}, double(property.value),
                               double(greatest), valueText(property)))});
  }

  // What comes next for the unit: a condition, its activation, or an order.
  NodeRef step(const WuQiCfg& weapon) {
    const auto unmet = missing(conditionsOf(weapon), ownedAmount);
    if (!unmet.empty()) return conditions(weapon);
    if (!isActive(weapon)) {
      const auto activate = [id = weapon.id, factory = factory()] {
        the<ArmoryManager>().reqProducerActiveReq(factory, id);
      };
      return row({look::button(
          getLang("commanderList_1039"), activate,
          {.kind = look::ButtonKind::Green, .height = look::measure::hugeButton, .width = 300})});
    }
    const auto* building = the<BuildManager>().getBuildDataById(factory());
    return orderSheet({.cap = batchCap(the<RoleManager>().getLevel()),
                       .price = weapon.shengjie_cost,
                       .pieceTime = pieceTime(weapon.time, building ? building->type : 0,
                                              building ? building->lv : 0),
                       .order = [id = weapon.id, factory = factory()](int amount, Pay pay) {
                         auto& armory = the<ArmoryManager>();
                         const auto orders = armory.getProduceUnitsByBuildId(factory).size();
                         if (hasOrderPlace(std::int64_t(orders)))
                           armory.reqProduceWeapon(factory, id, amount, pay);
                       }});
  }
  static NodeRef conditions(const WuQiCfg& weapon) {
    std::vector<NodeRef> lines{look::sectionHead(getLang("build_requirements"))};
    for (const auto& need : conditionsOf(weapon)) {
      const Thing thing = the<Things>().find(need.kind, need.id);
      if (need.count == 0) continue;
      const bool met = thing.owned >= need.count;
      auto level = make<Label>("", look::bodyText());
      level->setRich(
          colored(getLang("codeWord_132", thing.owned), met ? COLOR_2 : COLOR_6, COLOR_7) + " / " +
          getLang("codeWord_132", need.count));
      lines.push_back(
          look::listRow({make<Sprite>(look::icon(thing.icon, 34, {look::brassShades, 1.3f, 2})),
                         grow(make<Label>(thing.name, look::bodyText())), level},
                        look::picture::RowKind::Normal, 52));
    }
    return column({.gap = 8, .across = Lie::Fill}, std::move(lines));
  }

  const int _kind;
  int _chosen;
  const BoxRef _content = column({.gap = 16, .padding = 16, .across = Lie::Fill}, {});
};

// The orders of a factory, the running one first.
class ArmoryProducingPanel final : public BasePage {
 public:
  explicit ArmoryProducingPanel(std::int32_t buildId) : _buildId(buildId) {}

 private:
  NodeRef initUI() override { return grow(make<Scroll>(_content)); }
  void doRefresh() override {
    showQueue(*_content, TimerKind::Weapon,
              the<ArmoryManager>().getProduceUnitsByBuildId(_buildId));
  }

  const std::int32_t _buildId;
  const BoxRef _content = column({.gap = 8, .padding = 14, .across = Lie::Fill}, {});
};

}  // namespace

// The window of the four factories. Icons at its lower edge lead from one to the other.
class ArmoryModule final : public TabUIModule {
  int kind() const {
    const auto& mod = loadData<ArmoryMod>();
    return mod.index >= 1 && mod.index <= 4 ? mod.index : std::max(1, factoryKind(mod.id));
  }
  std::vector<Tab> getTabs() override {
    return {
        {"armory_tab" + std::to_string(kind()),
         [this] {
           return std::make_unique<ArmoryClassifyPanel>(kind(), loadData<ArmoryMod>().page);
         }},
        {.label = "armory_producing",
         .page = [this] { return std::make_unique<ArmoryProducingPanel>(factoryIds[kind() - 1]); },
         .badge =
             [this] {
               return int(
                   the<ArmoryManager>().getProduceUnitsByBuildId(factoryIds[kind() - 1]).size());
             }}};
  }
  int firstTab() const override { return loadData<ArmoryMod>().tabIndex; }
  void registerAll() override {
    refreshOn<WeaponInfoNotify, EventName::BASE_RESOURCE_CHANGE, ProducerActiveInfoRsp,
              ProducerActiveRsp, BuildUpgrateNotify, BagChangeNotify>();
    // A new order shows itself among the others.
    on<ProduceNotify>([this](auto& push) {
      const bool isNew = push.type == 1 && push.updateUnit.buildId == factoryIds[kind() - 1] &&
                         the<ArmoryManager>().getProduceUnit(push.updateUnit.index);
      isNew ? tabs().setSelectedIndex(2) : void();
      refresh();
    });
    on<DeproduceRsp>(tip("build_cancel"));
  }
  NodeRef initUI() override {
    const auto& base = the<BuildManager>();
    const auto id = factoryIds[kind() - 1];
    setTitle(base.getBuildName(id) + "  " +
             getLang("codeWord_132", base.getArmoryBuildLevelById(id)));
    std::vector<NodeRef> factories;
    for (int other = 1; other <= 4; ++other) factories.push_back(factoryButton(other));
    return column({.across = Lie::Fill}, {grow(TabUIModule::initUI()), look::bottomBar(factories)});
  }
  NodeRef factoryButton(int other) const {
    const auto id = factoryIds[other - 1];
    const auto* type = BuildManager::getBuildingTypeCfg(the<BuildManager>().getBuildType(id));
    const bool isThis = other == kind();
    return look::button(getLang("armory_tab" + std::to_string(other)),
                        [=] {
                          if (isThis) return;
                          if (!the<BuildManager>().isBuilt(id))
                            return the<TipsWordManager>().showKey("commanderList_1044");
                          closeModule<ArmoryMod>();  // another one is built anew
                          open(ArmoryMod{.index = other});
                        },
                        {.kind = isThis ? look::ButtonKind::Yellow : look::ButtonKind::Blue,
                         .width = 146,
                         .icon = type ? type->icon : ""});
  }
};
const ModuleRow<ArmoryModule, ArmoryMod> row{{.number = 6}};

// The orders of one factory in a window of their own.
class ArmoryProducingModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("armory_producing"));
    return _content;
  }
  void registerAll() override { refreshOn<ProduceNotify>(); }
  void doRefresh() override {
    const auto factory = loadData<ArmoryProducingMod>().buildId;
    showQueue(*_content, TimerKind::Weapon, the<ArmoryManager>().getProduceUnitsByBuildId(factory));
  }
  const BoxRef _content = column({.gap = 8, .padding = 14, .across = Lie::Fill}, {});
};
const ModuleRow<ArmoryProducingModule, ArmoryProducingMod> producing;

}  // namespace kite
