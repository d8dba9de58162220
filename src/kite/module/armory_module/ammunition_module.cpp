/*
 * Runs the ammunition window with a produce tab and a queue tab, and a separate dialog for the
 * units that a kind of ammunition serves. The produce panel takes its list and states from
 * AmmoManager and turns presses into requests. Replies and notices come back as messages, which
 * refresh the window or move it to the queue. Only ids pass between the panel's methods, and each
 * looks up the row it needs.
 */
#include "kite/event/armory/armory.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_kinds.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/build/build.h"
#include "kite/message/role/role.h"
#include "kite/module/armory_module/order_queue.h"
#include "kite/module/armory_module/produce_page.h"
#include "kite/module/dialog_module.h"
#include "kite/module/node_page.h"
#include "kite/module/tab_ui_module.h"
#include "kite/rule/campaign/fight.h"

namespace kite {

using namespace engine;

namespace {

// The ammunition for one kind of units after the other.
class AmmunitionProducePanel final : public ProducePage {
  // The lookup is dereferenced at once, so callers may pass only ids that have a row, such as
  // those products() hands out.
  static const DanYaoCfg& ammo(std::int32_t id) { return *AmmoManager::getAmmoCfg(id); }

  NodeRef initUI() override {
    return grow(column({.across = Align::Fill}, {ProducePage::initUI(), _kinds}));
  }
  void doRefresh() override {
    ProducePage::doRefresh();
    // The bar is built anew at each refresh, so the old one has to go first or a second would pile
    // up below it.
    _kinds->removeChildren();
    _kinds->add(kindBar(_kind, [this](int kind) {
      // The kind is set before choose(), because products() lists by _kind and index 0 is meant
      // for the new list.
      _kind = kind;
      choose(0);
    }));
  }

  std::vector<Product> products() override {
    auto& store = the<AmmoManager>();
    std::vector<Product> all;
    for (const auto* row : store.getAmmoListByType(_kind))
      all.push_back({row->id, store.getAmmoActiveState(row->id)});
    return all;
  }
  NodeRef facts(std::int32_t id, Growth) override {
    const auto kind = kindName(ammo(id).bingzhong);
    const auto& served = ammo(id).shiyongwuqi;
    // The bonus against the first served unit stands for the whole kind. An empty list gives 0, as
    // it has no first entry to read. The text shows a hundredth of it, so 1500 becomes 15.
    const auto bonus = served.empty() ? 0 : ammoBonus(ammo(id), served.front());
    return column(
        {.gap = 2, .across = Align::Fill},
        {attributeLine(getLang("capital_25"), std::to_string(ammo(id).naijiu), "", "", "anvil"),
         attributeLine(getLang("ammunition_3"), kind, "", "", "on-target"),
         attributeLine(getLang("ammunition_4"), getLang("ammunition_effect", bonus / 100), "", "",
                       "sword-wound"),
         row({look::button(getLang("ammunition_units"), [id] { open(AmmoApplyMod{id}); },
                           {.kind = look::ButtonKind::Blue})})});
  }
  void explain(std::int32_t) override {
    the<AlertManager>().showPureTextTipsAlert(
        {"AmmunitionProducePanel:onClickTips", getLang("ammunition_help")});
  }
  std::string conditions(std::int32_t id) override {
    return getLang("ammunition_11", ammo(id).lv_2);
  }
  void activate(std::int32_t id) override { the<AmmoManager>().reqAmmoActiveReq(id); }
  const char* activateLabel() const override { return "ammunition_9"; }
  OrderSheet order(std::int32_t id) override {
    // The press is checked first, so one that does not count never gets as far as checkPlace().
    // The way of payment is ignored in send, since the request carries only the id and the amount.
    return {.terms = termsOf(ammo(id), ownedAmount),
            .least = 0,
            .allowed = [this] { return pressCounts(0.5) && checkPlace(); },
            .send = [id](int amount, Pay) { the<AmmoManager>().reqAmmoProduceReq(id, amount); }};
  }
  // Counts the orders at the moment of the press, as the list may have changed since the order
  // sheet was built.
  static bool checkPlace() {
    return checkOrderPlace(TimerKind::Ammo, the<AmmoManager>().getAmmoProduceList().size(),
                           tip("build_buy_list_tips"));
  }

  int _kind = 1;
  // Goes into the page empty in initUI(); doRefresh() fills it.
  const BoxRef _kinds = column({.across = Align::Fill}, {});
};

// The window of the ammunition plant.
class AmmunitionModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    // Tabs count from 1, so index 1 leads from the queue back to the produce panel.
    const auto queue = [this] {
      return queuePage(TimerKind::Ammo, the<AmmoManager>().getAmmoProduceList(),
                       [this] { tabs().setSelectedIndex(1); });
    };
    return {{"ammunition_2", [] { return std::make_unique<AmmunitionProducePanel>(); }},
            {"task_1048", scrollPage(queue)}};
  }
  void registerAll() override {
    refreshOn<AmmoInfoNotify, AmmoActiveRsp, AmmoProduceInfoRsp, AmmoProduceNotify, BagChangeNotify,
              BuildUpgrateNotify, PlayerAttrNotify>();
    // AmmoProduceRsp is not among the messages above that refresh by themselves, so this handler
    // does it after moving to the queue.
    on<AmmoProduceRsp>(ifStillWanted([this] {
      tabs().setSelectedIndex(2);
      refresh();
    }));
  }
  void doLoad() override {
    setTitle(getLang("ammunition_1"));
    TabUIModule::doLoad();
    // The answer, AmmoProduceInfoRsp, is on the refresh list and brings the window up to date when
    // it arrives.
    the<AmmoManager>().reqAmmoProduceInfoReq();
  }
};
const ModuleRow<AmmunitionModule, AmmunitionMod> plant{{.number = 81}};

// The units that a kind of ammunition serves.
class AmmoApplyModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("ammunition_5"));
    std::vector<NodeRef> rows;
    // An id without a row leaves the list empty, and the dialog still opens with its heading.
    if (const auto* ammo = AmmoManager::getAmmoCfg(loadData<AmmoApplyMod>().ammoId))
      for (const auto weapon : ammo->shiyongwuqi) rows.push_back(infoRow(itemRow({weapon, 0})));
    return column({.gap = 12, .padding = 16, .across = Align::Fill},
                  {make<Label>(getLang("ammunition_6"), look::quietText()),
                   scrollBeyond(690, column({.gap = 8, .across = Align::Fill}, std::move(rows)))});
  }
};
const ModuleRow<AmmoApplyModule, AmmoApplyMod> apply;

}  // namespace
}  // namespace kite
