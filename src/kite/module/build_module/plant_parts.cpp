/*
 * Carries what the plant windows have in common. A page offers the products of the kind held in
 * _kind, and its kind bar changes that value. The window listens for the shared messages, builds
 * the queue tab and switches between tabs by number.
 */
#include "kite/module/build_module/plant_parts.h"

#include "kite/event/armory/armory.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/role/role.h"
#include "kite/module/armory_module/order_queue.h"
#include "kite/module/armory_module/produce_page.h"
#include "kite/module/armory_module/unit_sheet.h"
#include "kite/module/node_page.h"

namespace kite {

using namespace engine;

bool checkPlace(TimerKind kind, const std::vector<ProduceUnit>& orders) {
  return checkOrderPlace(kind, orders.size(), tip("build_buy_list_tips"));
}

// An empty result means that no condition is unmet, and callers take it as the sign to name
// another reason.
std::string linesOf(const Needs& conditions) {
  std::string text;
  for (const auto& need : missing(conditions, ownedAmount))
    text += (text.empty() ? "" : "\n") + BuildManager::textOf(need);
  return text;
}

// A kind outside 1 to 4 is pulled into range: 0 becomes 1 and 9 becomes 4.
PlantPage::PlantPage(std::int32_t building, int kind)
    : _kind(std::clamp(kind, 1, 4)),
      _building(building),
      _kinds(column({.across = Align::Fill}, {})) {}

NodeRef PlantPage::initUI() {
  return grow(column({.across = Align::Fill}, {ProducePage::initUI(), _kinds}));
}

void PlantPage::doRefresh() {
  ProducePage::doRefresh();
  // The bar is made anew to mark the current kind; without this the bars would pile up.
  _kinds->removeChildren();
  _kinds->add(kindBar(_kind, [this](int kind) {
    _kind = kind;
    choose(0);
  }));
}

NodeRef PlantPage::facts(std::int32_t id, Growth growth) {
  return propertyBars(*config<WuQiCfg>().find(id), growth);
}

void PlantPage::explain(std::int32_t id) { open(WeaponTipsMod{id}); }

void PlantPage::activate(std::int32_t id) {
  the<ArmoryManager>().reqProducerActiveReq(_building, id);
}

void PlantWindow::registerAll() {
  refreshOn<WeaponInfoNotify, BagChangeNotify, ProducerActiveInfoRsp, ProducerActiveRsp,
            BuildUpgrateNotify, PlayerAttrNotify>();
}

Tab PlantWindow::queueOf(TimerKind kind, const std::vector<ProduceUnit>& orders) {
  // The orders are held by reference, so the page draws the list as it is by then, and the list
  // must outlive the tab.
  return {"armory_producing", scrollPage([this, kind, &orders] {
            return queuePage(kind, orders, [this] { showProducts(); });
          })};
}

void PlantWindow::showQueue() {
  constexpr int queueTab = 2;
  tabs().setSelectedIndex(queueTab);
  refresh();
}

}  // namespace kite
