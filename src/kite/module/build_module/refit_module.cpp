/*
 * Runs the window of the refit plant: the first tab orders refits of the chosen kind, the second
 * shows the refit queue and the switcher. Both read the repack manager. A push about refits
 * refreshes the window, and if the queue has grown since the last one, the queue tab is brought
 * up.
 */
#include "kite/config/commander/commander.h"
#include "kite/event/build/research.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/repack_manager.h"
#include "kite/module/armory_module/armory_change_ui.h"
#include "kite/module/armory_module/order_queue.h"
#include "kite/module/armory_module/produce_page.h"
#include "kite/module/build_module/plant_parts.h"

// The refit plant.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;

RepackManager& plant() { return the<RepackManager>(); }

class RepackPage final : public PlantPage {
 public:
  explicit RepackPage(int line) : PlantPage(BUILDING_PEPACK, line) {
    // The base class has already clamped the kind, so _kind is used and not line. The manager's
    // index counts from 1 and choose from 0: index 3 chooses product 2.
    choose(plant().getMaxWeaponIndex(_kind) - 1);
  }

 private:
  std::vector<Product> products() override {
    std::vector<Product> all;
    for (const auto* refit : plant().getWeaponCfgByLeiXingAndSort(_kind))
      all.push_back({refit->id, plant().getWeaponOpenState(refit->id)});
    return all;
  }
  std::string conditions(std::int32_t id) override {
    const auto& refit = *config<GZGCshengchanCfg>().find(id);
    const auto& [talent, level] = refit.jihuo_skillidlv;
    // Unmet level conditions go first; the talent is named when none of them is left.
    const auto levels = linesOf(conditionsOf(refit));
    // The id is looked up among the commander's talents, and failing that among the skills.
    const auto* own = config<RoleTianfuCfg>().find(talent);
    return levels.empty() ? getLang("repack_needs_talent",
                                    own ? getLang(own->name)
                                        : the<Things>().find(NeedKind::Skill, talent).name,
                                    level)
                          : levels;
  }
  OrderSheet order(std::int32_t id) override {
    return {
        .terms = plant().getOrderTerms(id),
        .button = "repack_repack",
        .allowed =
            [this] {
              // The press is checked first, so one that doesn't count brings up no tip about the
              // queue.
              return pressCounts(0.5) && checkPlace(TimerKind::Refit, plant().getRepackList());
            },
        .send = [id](int amount, Pay) { plant().reqRepackWeapon(BUILDING_PEPACK, id, amount); }};
  }
};

// The refit queue, with the switcher that leads to the factories' queues.
class RepackQueuePage final : public BasePage {
 public:
  explicit RepackQueuePage(std::function<void()> toProducts) : _toProducts(std::move(toProducts)) {}

 private:
  NodeRef initUI() override {
    return grow(column({.across = Align::Fill}, {grow(make<Scroll>(_queue)), _foot}));
  }
  void load() override {
    BasePage::load();
    // The switcher gets its container before it loads.
    _switcher.setContainer(_foot);
    _switcher.load();
  }
  void unload() override {
    // This undoes load in reverse order, so the switcher goes before the page does.
    _switcher.unload();
    BasePage::unload();
  }
  void doRefresh() override {
    _queue->removeChildren();
    _queue->add(queuePage(TimerKind::Refit, plant().getRepackList(), _toProducts));
    _switcher.refresh();
  }

  const std::function<void()> _toProducts;
  // Both boxes exist before initUI places them. A refresh swaps just what is inside _queue, so the
  // scroll around it stays.
  const BoxRef _queue = column({.across = Align::Fill}, {}),
               _foot = column({.across = Align::Fill}, {});
  ArmoryChangeUI _switcher;
};

class RepackModule final : public PlantWindow {
  std::vector<Tab> getTabs() override {
    Tab queue = queueOf(TimerKind::Refit, plant().getRepackList());
    // The tab keeps its label from queueOf, but its page is replaced by the one with the switcher.
    queue.page = [this] { return std::make_unique<RepackQueuePage>([this] { showProducts(); }); };
    return {{"repack_repack",
             [this] { return std::make_unique<RepackPage>(loadData<RepackMod>().index); }},
            queue};
  }
  void registerAll() override {
    PlantWindow::registerAll();
    on<ReformNotify>([this](auto& push) {
      refresh();
      const auto orders = plant().getRepackList().size();
      // The new count is stored whether or not it has grown. From 2 to 3 the queue is shown; from
      // 3 to 2 the mark just drops, so the next order counts as new again.
      if (orders > std::exchange(_orders, orders))
        the<Visits>().lookAt(the<Answers>().askedAt(push), [this] { showQueue(); });
    });
    setTitle(getLang("build_refit"));
    the<ArmoryManager>().reqProducerActiveInfo();
    // Orders that wait when the window opens are counted here, so they don't pass for new ones.
    _orders = plant().getRepackList().size();
  }

  std::size_t _orders = 0;  // a new one shows the queue
};

const ModuleRow<RepackModule, RepackMod> refits{{.number = 401}};
}  // namespace
}  // namespace kite
