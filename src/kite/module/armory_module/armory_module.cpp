/*
 * Runs the window of one factory, where one tab picks and orders units and the other shows the
 * orders under way; a separate dialog shows the orders alone. The kind is settled when the window
 * loads, and the factory, the title and the unit panel follow from it. Switching to another
 * factory closes the window and opens a new one with the other index. Requests go out through
 * ArmoryManager, and the messages that answer them refresh the window, move it to the queue or
 * show a tip.
 */
#include "kite/event/armory/armory.h"
#include "kite/event/bag/recharge.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_kinds.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/message/role/role.h"
#include "kite/module/armory_module/order_queue.h"
#include "kite/module/armory_module/produce_page.h"
#include "kite/module/armory_module/unit_sheet.h"
#include "kite/module/dialog_module.h"
#include "kite/module/node_page.h"
#include "kite/module/tab_ui_module.h"

namespace kite {

using namespace engine;

namespace {

std::vector<ProduceUnit> ordersOf(std::int32_t factory) {
  return the<ArmoryManager>().getProduceUnitsByBuildId(factory);
}

// A skill is spelled out with its name and level, and the player level has a text of its own.
// Anything else uses a key that ends in the kind, such as repack_condition3 for kind 3.
std::string conditionText(const Need& need, int kind) {
  if (need.kind == NeedKind::Skill)
    return formatText("%s %s %s (%s)", getLang("main_1028"), getLang("commanderList_1159"),
                      the<Things>().find(need.kind, need.id).name,
                      getLang("common_role_level", need.count));
  if (need.id == PlayerLevel) return getLang("armory_condition1", need.count);
  return getLang("repack_condition" + std::to_string(kind), need.count);
}

// The units of one factory.
class ArmoryClassifyPanel final : public ProducePage {
 public:
  // Kinds and pages count from 1, while the factory table and choose() count from 0, hence the two
  // subtractions. Page 3 chooses index 2. Without a page the manager's highest index for the kind
  // is taken, so 7 chooses 6.
  ArmoryClassifyPanel(int kind, int page) : _kind(kind), _factory(factoryIds[kind - 1]) {
    choose((page > 0 ? page : the<ArmoryManager>().getMaxWeaponIndex(kind)) - 1);
  }

 private:
  static const WuQiCfg& unit(std::int32_t id) { return *ArmoryManager::getWeaponCfgById(id); }

  std::vector<Product> products() override {
    auto& armory = the<ArmoryManager>();
    std::vector<Product> all;
    for (const auto* weapon : armory.getWeaponCfgByLeiXingAndSort(_kind)) {
      // The first unit counts as next, and so does one whose predecessor in the list is not
      // locked.
      const bool isNext = all.empty() || all.back().state != Activation::Locked;
      const bool isFar = ownedAmount(NeedKind::Level, _factory) < weapon->lv_2;
      // Active units are sorted out first, so canActivate() decides only about the others.
      if (armory.getCurSelectWpState(weapon->id, _factory)) {
        all.push_back({weapon->id, Activation::Active});
      } else if (armory.canActivate(*weapon)) {
        all.push_back({weapon->id, Activation::Unlocked});
      } else {
        // Only the first of several locked units in a row carries the level that the factory still
        // lacks. With the factory at level 5, two neighbours that ask for 8 and 12 get 8 and 0.
        all.push_back({weapon->id, Activation::Locked, isNext && isFar ? weapon->lv_2 : 0});
      }
    }
    return all;
  }
  NodeRef facts(std::int32_t id, Growth growth) override {
    constexpr int shown = 3022;
    // The sound belongs to the animated growth, so drawing the bars in another way stays silent.
    if (growth == Growth::Animated) the<AudioManager>().playAudio(shown);
    return propertyBars(unit(id), growth);
  }
  void explain(std::int32_t id) override { open(WeaponTipsMod{id}); }
  // Lists only the needs that are not met yet, one to a line. The text is empty when nothing is
  // lacking.
  std::string conditions(std::int32_t id) override {
    std::string text;
    for (const auto& need : conditionsOf(unit(id))) {
      if (ownedAmount(need.kind, need.id) < need.count)
        text += (text.empty() ? "" : "\n") + conditionText(need, _kind);
    }
    return text;
  }
  void activate(std::int32_t id) override {
    the<ArmoryManager>().reqProducerActiveReq(_factory, id);
  }
  OrderSheet order(std::int32_t id) override {
    // The event is read right after the dispatch, so a handler has to fill in the discount and the
    // speed during the call, not later.
    EventName::PRODUCTION_BONUS bonus;
    dispatchEvent(bonus);
    OrderTerms terms = the<ArmoryManager>().getOrderTerms(unit(id));
    // The event's discount comes on top of the one already in the terms, so 10 and 5 make 15.
    terms.discount += bonus.discount;
    // In these two editions gold can stand in for missing items; elsewhere the payment stays with
    // items.
    const bool buys = isFanti() || isJapan();
    return {.terms = std::move(terms),
            .eventSpeed = bonus.speed,
            .whenShort = buys ? Pay::GoldForMissing : Pay::Items,
            .allowed = [this] { return pressCounts(1) && checkPlace(); },
            .send =
                [id, factory = _factory](int amount, Pay pay) {
                  the<ArmoryManager>().reqProduceWeapon(factory, id, amount, pay);
                }};
  }
  bool checkPlace() const {
    return checkOrderPlace(TimerKind::Weapon, ordersOf(_factory).size(),
                           [] { open(NoGoldMod{.from = "ArmoryModule"}); });
  }

  const int _kind;
  const std::int32_t _factory;
};

// The window of the four factories. Buttons at its lower edge lead from one to the other.
class ArmoryModule final : public TabUIModule {
  // Whoever comes for the orders and names no factory sees one that is at work.
  static int kindFor(const ArmoryMod& mod) {
    // A valid index wins over everything else. Otherwise the building id decides, or the working
    // factory when no id is given and the orders tab is asked for. The lower bound of 1 turns a
    // result of 0 into the first kind.
    if (mod.index >= 1 && mod.index <= 4) return mod.index;
    const bool comesForOrders = mod.id == 0 && firstTabOf(mod) == ordersTab;
    return std::max(
        1, factoryKind(comesForOrders ? the<BuildManager>().getWorkingArmoryId() : mod.id));
  }
  static int firstTabOf(const ArmoryMod& mod) {
    // A tabIndex of 0 counts as not given, and param1 names the tab instead.
    return mod.tabIndex != 0 ? mod.tabIndex : mod.param1;
  }
  std::int32_t factory() const { return factoryIds[_kind - 1]; }

  std::vector<Tab> getTabs() override {
    const auto units = [this] {
      return std::make_unique<ArmoryClassifyPanel>(_kind, loadData<ArmoryMod>().page);
    };
    const auto queue = [this] {
      return queuePage(TimerKind::Weapon, ordersOf(factory()),
                       [this] { tabs().setSelectedIndex(1); });
    };
    return {{unitKind(_kind).name, units}, {"armory_producing", scrollPage(queue)}};
  }
  int firstTab() const override { return firstTabOf(loadData<ArmoryMod>()); }
  void registerAll() override {
    refreshOn<WeaponInfoNotify, ProducerActiveInfoRsp, ProducerActiveRsp, ProduceNotify,
              BuildUpgrateNotify, PlayerAttrNotify>();
    on<ProduceRsp>(ifStillWanted([this] { tabs().setSelectedIndex(ordersTab); }));
    on<DeproduceRsp>(tip("build_cancel"));
  }
  void doLoad() override {
    // Comes before the base class loads, because the tabs, the title and the panel read _kind and
    // should not start from its default of 1.
    _kind = kindFor(loadData<ArmoryMod>());
    TabUIModule::doLoad();
    the<ArmoryManager>().reqProducerActiveInfo();
  }
  void doRefresh() override {
    const auto& base = the<BuildManager>();
    // The title shows the building's level, which can rise while the window is open, so it is set
    // again at each refresh.
    setTitle(base.getBuildName(factory()) + " " +
             getLang("codeWord_132", base.getArmoryBuildLevelById(factory())));
    TabUIModule::doRefresh();
  }
  NodeRef initUI() override {
    return column(
        {.across = Align::Fill},
        {grow(TabUIModule::initUI()), kindBar(_kind, [this](int other) { switchTo(other); })});
  }
  void switchTo(int other) {
    // A factory that is not built ends the switch here, and the present window stays open.
    if (!the<BuildManager>().isBuilt(factoryIds[other - 1])) return showTip("commanderList_1044");
    // Whoever leaves a full queue for an idle factory is about to order there.
    const bool isIdle = ordersOf(factoryIds[other - 1]).empty();
    // Put together before close(), since it reads the selected tab of this window. A factory with
    // orders keeps that tab, so 2 stays 2; an idle one opens on 1.
    const ArmoryMod next{.index = other, .tabIndex = isIdle ? 1 : tabs().getSelectedIndex()};
    close();  // another one is built anew
    open(next);
  }

  static constexpr int ordersTab = 2;
  int _kind = 1;
};
const ModuleRow<ArmoryModule, ArmoryMod> factories{{.number = 6}};

// The orders of one factory in a window of their own, as they were when it opened.
class ArmoryProducingModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("armory_producing"));
    const auto orders = ordersOf(loadData<ArmoryProducingMod>().buildId);
    return column({.gap = 10, .padding = {0, 0, 0, 20}, .across = Align::Fill},
                  {scrollBeyond(720, orderQueue(TimerKind::Weapon, orders, QueuePlace::Dialog)),
                   row({make<Label>(getLang("armory_produce_newTips"), look::quietText())}),
                   dialogButton("common_10037", [this] { close(); })});
  }
  void registerAll() override {
    // The notice brings a sound for types 2 and 4 and leaves the list on screen as it is.
    on<ProduceNotify>([](auto& push) {
      constexpr int done = 3075;
      if (push.type == 2 || push.type == 4) the<AudioManager>().playAudio(done);
    });
  }
};
const ModuleRow<ArmoryProducingModule, ArmoryProducingMod> producing;

}  // namespace
}  // namespace kite
