#include "kite/config/commander/skill.h"
#include "kite/event/armory/armory.h"
#include "kite/event/build/research.h"
#include "kite/event/role/role.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/build/diy_manager.h"
#include "kite/manager/build/repack_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/armory_module/armory_change_ui.h"
#include "kite/module/armory_module/order_queue.h"
#include "kite/module/armory_module/order_sheet.h"
#include "kite/module/armory_module/produce_page.h"
#include "kite/module/armory_module/unit_sheet.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/step_window.h"

// The refit plant, its remodel hall, and the workshop.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;

constexpr int queueTab = 2;

RepackManager& plant() { return the<RepackManager>(); }
Thing skillThing(std::int32_t id) { return the<Things>().find(NeedKind::Skill, id); }

bool hasPlace(TimerKind kind, const std::vector<ProduceUnit>& orders) {
  return hasOrderPlace(kind, orders.size(),
                       [] { the<TipsWordManager>().showKey("build_buy_list_tips"); });
}

Tab queueOf(TimerKind kind, const std::vector<ProduceUnit>& orders) {
  return {.label = "armory_producing",
          .page = nodePage([kind, &orders] { return queuePage(kind, orders); }),
          .badge = [&orders] { return int(orders.size()); }};
}

std::string linesOf(const Needs& conditions) {
  std::string text;
  for (const auto& need : missing(conditions, ownedAmount))
    text += (text.empty() ? "" : "\n") + BuildManager::textOf(need);
  return text;
}

// Units of one kind at a time, made from other units.
class PlantPage : public ProducePage {
 protected:
  PlantPage(std::int32_t building, int kind) : _kind(std::clamp(kind, 1, 4)), _building(building) {}

  NodeRef initUI() override {
    return grow(column({.across = Lie::Fill}, {ProducePage::initUI(), _kinds}));
  }
  void doRefresh() override {
    ProducePage::doRefresh();
    _kinds->removeChildren();
    _kinds->add(kindBar(_kind, [this](int kind) {
      _kind = kind;
      choose(0);
    }));
  }
  NodeRef facts(std::int32_t id) override { return propertyBars(*config<WuQiCfg>().find(id)); }
  void explain(std::int32_t id) override { open(WeaponTipsMod{id}); }
  void activate(std::int32_t id) override {
    the<ArmoryManager>().reqProducerActiveReq(_building, id);
  }

  int _kind;

 private:
  const std::int32_t _building;
  const BoxRef _kinds = column({.across = Lie::Fill}, {});
};

class RepackPage final : public PlantPage {
 public:
  explicit RepackPage(int line) : PlantPage(BUILDING_PEPACK, line) {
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
    const auto levels = linesOf(conditionsOf(refit));
    return levels.empty() ? getLang("repack_needs_talent", skillThing(talent).name, level) : levels;
  }
  NodeRef order(std::int32_t id) override {
    return orderSheet(
        {.terms = plant().getOrderTerms(id),
         .button = "repack_repack",
         .allowed =
             [this] {
               return pressCounts(0.5) && hasPlace(TimerKind::Refit, plant().getRepackList());
             },
         .send = [id](int amount, Pay) { plant().reqRepackWeapon(BUILDING_PEPACK, id, amount); }});
  }
};

class RemodelPage final : public PlantPage {
 public:
  RemodelPage() : PlantPage(BUILDING_ARMS_REFIT, 1) {}

 private:
  std::vector<Product> products() override {
    std::vector<Product> all;
    for (const auto* base : plant().getArmsIdList(_kind))
      for (const auto variant : base->ziWuQi)
        all.push_back({variant, plant().getArmsActiveState(variant)});
    return all;
  }
  std::string conditions(std::int32_t id) override {
    const auto* variant = config<WQGZCfg>().find(id);
    if (!variant) return {};
    const auto& [skill, level] = variant->openjineng;
    const auto levels = linesOf({{NeedKind::Level, BUILDING_PEPACK, variant->lv_2}});
    return levels.empty() ? getLang("refit_needs_skill", skillThing(skill).name, level) : levels;
  }
  NodeRef order(std::int32_t id) override {
    return orderSheet({.terms = plant().getOrderTerms(id),
                       .button = "refit_remodel",
                       .allowed =
                           [this] {
                             return pressCounts(0.5) &&
                                    hasPlace(TimerKind::Remodel, plant().getRemodelList());
                           },
                       .send = [id](int amount, Pay) { plant().reqRemodelReq(id, amount); }});
  }
};

NodeRef skillIconAt(std::int32_t id, std::int32_t level) {
  return look::item(skillThing(id).quality, skillThing(id).icon, getLang("codeWord_132", level));
}

ItemCount effectOf(std::int32_t skill, std::int32_t level) {
  const auto* row = config<SkillCfg>().find(skill);
  return row && !row->xiaoguo.empty()
             ? ItemCount{row->xiaoguo.front().id, row->xiaoguo.front().count * level}
             : ItemCount{};
}

void askToReset(std::int32_t unit) {
  const auto levels = plant().getArmsSkillLevels();
  ask({.name = "RemodelModule:onResetClick",
       .text = getLang("refit_reset_ask", itemThing(unit).name),
       .still = [=] { return plant().getArmsSkillLevels() == levels; },
       .yes = [=] { plant().reqRemodelSkillResetReq(unit); }});
}

NodeRef skillsOf(const WQGZCfg& base) {
  auto reset = look::button(getLang("refit_reset"), [id = base.id] { askToReset(id); },
                            {.kind = look::ButtonKind::Blue, .height = 44});
  reset->setGray(remodelRefund(base.id, plant().getArmsSkillLevels()).empty());
  Nodes rows{
      row({.gap = 12}, {itemIcon({base.id, 0}, 64),
                        grow(make<Label>(itemThing(base.id).name, look::bodyText(24))), reset})};
  for (const auto* skill : remodelSkillsOf(base.id)) {
    const auto level = plant().getArmsSkillLv(skill->id);
    auto raise = look::button(getLang("common_upgrade_text"),
                              [id = skill->id] { open(RemodelSkillMod{id}); }, {.width = 150});
    raise->setGray(!remodelSkillCost(skill->id, level + 1));
    rows.push_back(infoRow({.left = skillIconAt(skill->id, level),
                            .title = skillThing(skill->id).name,
                            .text = propertyText({effectOf(skill->id, std::max(level, 1))}),
                            .right = raise}));
  }
  return column({.gap = 8, .padding = {0, 0, 0, 12}, .across = Lie::Fill}, std::move(rows));
}

std::vector<WQGZCfg> remodelBases() {
  std::vector<WQGZCfg> bases;
  for (int kind = 1; kind <= 4; ++kind)
    for (const auto* base : plant().getArmsIdList(kind)) bases.push_back(*base);
  return bases;
}

std::optional<Step> skillStep(const RemodelSkillMod& mod) {
  const auto level = plant().getArmsSkillLv(mod.id);
  const auto cost = remodelSkillCost(mod.id, level + 1);
  if (!cost) return {};
  const auto* base = config<WQGZCfg>().find(config<WQGZskillCfg>().find(mod.id)->belongwuqi);
  const auto [property, next] = effectOf(mod.id, level + 1);
  return Step{
      .now = skillIconAt(mod.id, level),
      .next = skillIconAt(mod.id, level + 1),
      .lines = {centred(skillThing(mod.id).name, look::bodyText(24)),
                propertyLine(property, double(effectOf(mod.id, level).count), double(next))},
      .needs = *cost,
      .blocked = linesOf({{NeedKind::Level, BUILDING_PEPACK, base ? base->lv_2 : 0}})};
}

class GoodsPage final : public ProducePage {
  static const ZhiZGCgongnengCfg& goods(std::int32_t id) {
    return *config<ZhiZGCgongnengCfg>().find(id);
  }

  std::vector<Product> products() override {
    std::vector<Product> all;
    for (const auto* row : the<DiyManager>().getDiyGoodsCfgArr()) {
      const bool isOpen = ownedAmount(NeedKind::Level, BUILDING_WORKSHOP) >= row->lv;
      all.push_back(
          {row->id, isOpen ? Activation::Active : Activation::Locked, isOpen ? 0 : row->lv});
    }
    return all;
  }
  NodeRef facts(std::int32_t id) override {
    return column(
        {.gap = 8, .across = Lie::Fill},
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
  NodeRef order(std::int32_t id) override {
    return orderSheet({.terms = termsOf(goods(id), ownedAmount),
                       .allowed =
                           [this] {
                             return pressCounts(0.5) &&
                                    hasPlace(TimerKind::Workshop,
                                             the<DiyManager>().getDiyGoodsList());
                           },
                       .send = [id](int amount, Pay) { the<DiyManager>().diyGoods(id, amount); }});
  }
};

// A window whose first tab places orders and whose second is their queue.
class PlantWindow : public TabUIModule {
 protected:
  void registerAll() override {
    refreshOn<WeaponInfoNotify, BagChangeNotify, EventName::BASE_RESOURCE_CHANGE,
              ProducerActiveInfoRsp, ProducerActiveRsp, BuildUpgrateNotify>();
  }
  void showQueue() {
    tabs().setSelectedIndex(queueTab);
    refresh();
  }
};

// The refit queue, with the switcher that leads to the factories' queues.
class RepackQueuePage final : public BasePage {
  NodeRef initUI() override { return grow(column({.across = Lie::Fill}, {grow(_queue), _foot})); }
  void load() override {
    BasePage::load();
    _switcher.setContainer(_foot);
    _switcher.load();
  }
  void unload() override {
    _switcher.unload();
    BasePage::unload();
  }
  void doRefresh() override {
    _queue->removeChildren();
    _queue->add(queuePage(TimerKind::Refit, plant().getRepackList()));
    _switcher.refresh();
  }

  const BoxRef _queue = stack({}), _foot = column({.across = Lie::Fill}, {});
  ArmoryChangeUI _switcher;
};

class RepackModule final : public PlantWindow {
  std::vector<Tab> getTabs() override {
    Tab queue = queueOf(TimerKind::Refit, plant().getRepackList());
    queue.page = [] { return std::make_unique<RepackQueuePage>(); };
    return {{"repack_repack",
             [this] { return std::make_unique<RepackPage>(loadData<RepackMod>().index); }},
            queue};
  }
  void registerAll() override {
    PlantWindow::registerAll();
    on<ReformNotify>([this](auto& push) { isOver(push.updateUnit) ? refresh() : showQueue(); });
    setTitle(getLang("build_refit"));
    the<ArmoryManager>().reqProducerActiveInfo();
  }
};

class RemodelModule final : public PlantWindow {
  std::vector<Tab> getTabs() override {
    return {
        {"refit_remodel", [] { return std::make_unique<RemodelPage>(); }},
        queueOf(TimerKind::Remodel, plant().getRemodelList()),
        {"refit_skills", listPage(remodelBases, skillsOf, {},
                                  {.heights = ListStyle::Heights::Own, .gap = 8, .padding = 14})}};
  }
  void registerAll() override {
    PlantWindow::registerAll();
    refreshOn<RemodelInfoRsp, RemodelSkillUpgradeRsp, RemodelSkillResetRsp>();
    on<RemodelRsp>([this] { showQueue(); });
    setTitle(getLang("refit_title"));
    the<ArmoryManager>().reqProducerActiveInfo();
    plant().reqRemodelInfoReq();
  }
};

class DiyModule final : public PlantWindow {
  std::vector<Tab> getTabs() override {
    return {{"diy_goods", [] { return std::make_unique<GoodsPage>(); }},
            queueOf(TimerKind::Workshop, the<DiyManager>().getDiyGoodsList())};
  }
  void registerAll() override {
    PlantWindow::registerAll();
    refreshOn<DiyProductionNotify>();
    on<DiyProductionMakeRsp>([this] { showQueue(); });
    setTitle(getLang("build_workshop"));
  }
};

const ModuleRow<RepackModule, RepackMod> refits{{.number = 401}};
const ModuleRow<RemodelModule, RemodelMod> remodels{{.number = 402}};
const ModuleRow<DiyModule, DiyMod> workshop{{.number = 403}};
const auto remodelSkill = stepWindow<RemodelSkillMod>(
    {.title = "refit_skill",
     .button = "common_upgrade_text",
     .step = skillStep,
     .send = [](auto& mod) { plant().reqRemodelSkillUpgradeReq(mod.id); },
     .refreshOn = messages<RemodelSkillUpgradeRsp, BagChangeNotify>()});

}  // namespace
}  // namespace kite
