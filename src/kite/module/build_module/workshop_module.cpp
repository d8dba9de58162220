/*
 * Offers the workshop's goods for production and shows the queue of what is being made. GoodsPage
 * answers the questions ProducePage asks about a product, with the level of the workshop deciding
 * what is open and DiyManager sending the order. DiyModule joins that page with the queue and
 * turns to the queue when an order is answered.
 */
#include "kite/event/build/research.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/build/diy_manager.h"
#include "kite/module/armory_module/produce_page.h"
#include "kite/module/build_module/plant_parts.h"
#include "kite/rule/build/refit.h"

// The workshop.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;

class GoodsPage final : public ProducePage {
 public:
  // Preselects the first product that either is the wanted item or uses wanted.itemId among its
  // costs. Without a match nothing is chosen here.
  explicit GoodsPage(const DiyMod& wanted) {
    const auto all = products();
    const auto at = std::ranges::find_if(all, [&](const Product& product) {
      return product.id == wanted.item ||
             std::ranges::count(goods(product.id).cost, wanted.itemId, &ItemCount::id) > 0;
    });
    if (at != all.end()) choose(int(at - all.begin()));
  }

 private:
  // The result of find is used unchecked, so the id must be one from the table, as those given by
  // products() are.
  static const ZhiZGCgongnengCfg& goods(std::int32_t id) {
    return *config<ZhiZGCgongnengCfg>().find(id);
  }

  std::vector<Product> products() override {
    std::vector<Product> all;
    for (const auto* row : the<DiyManager>().getDiyGoodsCfgArr()) {
      const bool isOpen = ownedAmount(NeedKind::Level, BUILDING_WORKSHOP) >= row->lv;
      // The last value is the level still needed, or 0 if open: a workshop at 4 and a row with lv
      // 6 give Locked and 6.
      all.push_back(
          {row->id, isOpen ? Activation::Active : Activation::Locked, isOpen ? 0 : row->lv});
    }
    return all;
  }
  NodeRef facts(std::int32_t id, Growth) override {
    return column(
        {.gap = 8, .across = Align::Fill},
        {attributeLine(getLang("diy_time"),
                       formatTime(double(termsOf(goods(id), ownedAmount).timeOf(1))), "", "",
                       "stopwatch"),
         attributeLine(getLang("diy_most"), std::to_string(goods(id).max), "", "", "cargo-crate"),
         attributeLine(getLang("diy_free"), std::to_string(the<DiyManager>().getFreeList()), "", "",
                       "gears")});
  }
  void explain(std::int32_t id) override { the<AlertManager>().showItemTipsAlert(id); }
  std::string conditions(std::int32_t id) override {
    return linesOf({{NeedKind::Level, BUILDING_WORKSHOP, goods(id).lv}});
  }
  void activate(std::int32_t) override {}  // goods open by the workshop's level alone
  OrderSheet order(std::int32_t id) override {
    return {.terms = termsOf(goods(id), ownedAmount),
            .allowed =
                [this] {
                  // pressCounts is asked first; if it refuses, checkPlace isn't called at all.
                  return pressCounts(0.5) &&
                         checkPlace(TimerKind::Workshop, the<DiyManager>().getDiyGoodsList());
                },
            .send = [id](int amount, Pay) { the<DiyManager>().diyGoods(id, amount); }};
  }
};

class DiyModule final : public PlantWindow {
  std::vector<Tab> getTabs() override {
    // The page is built inside the function, so the wanted item is read when the page is made and
    // not when the tabs are listed.
    return {{"diy_goods", [this] { return std::make_unique<GoodsPage>(loadData<DiyMod>()); }},
            queueOf(TimerKind::Workshop, the<DiyManager>().getDiyGoodsList())};
  }
  void registerAll() override {
    PlantWindow::registerAll();
    refreshOn<DiyProductionNotify>();
    on<DiyProductionMakeRsp>(ifStillWanted([this] { showQueue(); }));
    setTitle(getLang("build_workshop"));
  }
};

const ModuleRow<DiyModule, DiyMod> workshop{{.number = 403}};

}  // namespace
}  // namespace kite
