#pragma once
#include "kite/message/build/timer.h"
#include "kite/message/records.h"
#include "kite/module/armory_module/produce_page.h"
#include "kite/module/tab_ui_module.h"

// What the windows of the refit plant, its remodel hall and the workshop share.
namespace kite {

// Whether the queue takes one more order; a tip tells that it doesn't.
bool checkPlace(TimerKind kind, const std::vector<ProduceUnit>& orders);
std::string linesOf(const Needs& conditions);  // the unmet ones, a line each

// Units of one kind at a time, made from other units.
class PlantPage : public ProducePage {
 protected:
  PlantPage(std::int32_t building, int kind);

  engine::NodeRef initUI() override;
  void doRefresh() override;
  engine::NodeRef facts(std::int32_t id, Growth growth) override;
  void explain(std::int32_t id) override;
  void activate(std::int32_t id) override;

  int _kind;

 private:
  const std::int32_t _building;
  const engine::BoxRef _kinds;
};

// A window whose first tab places orders and whose second is their queue.
class PlantWindow : public TabUIModule {
 protected:
  void registerAll() override;
  Tab queueOf(TimerKind kind, const std::vector<ProduceUnit>& orders);
  void showProducts() { tabs().setSelectedIndex(1); }
  void showQueue();
};

}  // namespace kite
