/*
 * Runs the remodel hall: a page that orders variants of base units, their queue, and a list of
 * skills that can be raised or reset. Levels and orders are held by the repack manager; the views
 * read them there and send requests through it, and the replies refresh the window. A skill is
 * raised in a window of its own, which works out one step from the level held now.
 */
#include "kite/config/commander/skill.h"
#include "kite/event/build/research.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/kit/text/list_text.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/repack_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/armory_module/produce_page.h"
#include "kite/module/build_module/plant_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/step_window.h"

// The remodel hall of the refit plant, and the skills of remodeled units.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;

RepackManager& plant() { return the<RepackManager>(); }
Thing skillThing(std::int32_t id) { return the<Things>().find(NeedKind::Skill, id); }

class RemodelPage final : public PlantPage {
 public:
  RemodelPage() : PlantPage(BUILDING_ARMS_REFIT, 1) {}

 private:
  std::vector<Product> products() override {
    std::vector<Product> all;
    // A base unit is not offered itself; its variants are, base by base.
    for (const auto* base : plant().getArmsIdList(_kind))
      for (const auto variant : base->ziWuQi)
        all.push_back({variant, plant().getArmsActiveState(variant)});
    return all;
  }
  std::string conditions(std::int32_t id) override {
    const auto* variant = config<WQGZCfg>().find(id);
    if (!variant) return {};
    const auto& [skill, level] = variant->openjineng;
    // The level goes through linesOf, which drops it once it is met, so an empty text leaves the
    // skill as the reason to name.
    const auto levels = linesOf({{NeedKind::Level, BUILDING_PEPACK, variant->lv_2}});
    return levels.empty() ? getLang("refit_needs_skill", skillThing(skill).name, level) : levels;
  }
  OrderSheet order(std::int32_t id) override {
    return {.terms = plant().getOrderTerms(id),
            .button = "refit_remodel",
            .allowed =
                [this] {
                  return pressCounts(0.5) &&
                         checkPlace(TimerKind::Remodel, plant().getRemodelList());
                },
            .send = [id](int amount, Pay) { plant().reqRemodelReq(id, amount); }};
  }
};

NodeRef skillIconAt(std::int32_t id, std::int32_t level) {
  return look::item(skillThing(id).quality, skillThing(id).icon, getLang("codeWord_132", level));
}

// The effect grows evenly with the level: a first entry with a count of 5 gives 15 at level 3.
// Further entries are ignored, and a skill without a row or an entry gives an empty count.
ItemCount effectOf(std::int32_t skill, std::int32_t level) {
  const auto* row = config<SkillCfg>().find(skill);
  return row && !row->xiaoguo.empty()
             ? ItemCount{row->xiaoguo.front().id, row->xiaoguo.front().count * level}
             : ItemCount{};
}

void askToReset(std::int32_t unit) {
  // The levels are copied when the question is put. If one changes while it is open, the
  // comparison fails and the question no longer holds, as the refund depends on the levels.
  const auto levels = plant().remodelLevels();
  ask({.name = "RemodelModule:onResetClick",
       .text = getLang("refit_reset_ask", itemThing(unit).name),
       .still = [=] { return plant().remodelLevels() == levels; },
       .yes = [=] { plant().reqRemodelSkillResetReq(unit); }});
}

NodeRef skillsOf(const WQGZCfg& base) {
  // The variants are copied into the check, so it doesn't lean on base later, while the queue is
  // read anew whenever it runs.
  const auto whyNot = [variants = base.ziWuQi] {
    // One order for a variant of this unit is enough to refuse the reset.
    const bool runs = std::ranges::any_of(plant().getRemodelList(), [&](auto& order) {
      return std::ranges::count(variants, order.weaponId) > 0;
    });
    return runs ? "error_21460" : "";
  };
  auto reset =
      look::button(getLang("refit_reset"), {}, {.kind = look::ButtonKind::Blue, .height = 44});
  // With no skill points to give back the button turns gray and gets no action.
  if (remodelRefund(base.id, plant().remodelLevels()).empty())
    reset->setGray(true);
  else
    pressUnless(whyNot, reset, [id = base.id] { askToReset(id); });
  Nodes rows{
      row({.gap = 12}, {itemIcon({base.id, 0}, 64),
                        grow(make<Label>(itemThing(base.id).name, look::bodyText(24))), reset})};
  for (const auto* skill : remodelSkillsOf(base.id)) {
    const auto level = plant().getArmsSkillLv(skill->id);
    auto raise = look::button(getLang("common_upgrade_text"),
                              [id = skill->id] { open(RemodelSkillMod{id}); }, {.width = 150});
    // No cost for the next level means that there is none, so the button is gray; skillStep makes
    // the same test.
    raise->setGray(!remodelSkillCost(skill->id, level + 1));
    // At level 0 the row shows the effect of level 1, since the count times 0 would tell nothing.
    rows.push_back(
        infoRow({.left = skillIconAt(skill->id, level),
                 .title = skillThing(skill->id).name,
                 .text = effectAt(level, propertyText({effectOf(skill->id, std::max(level, 1))})),
                 .right = raise}));
  }
  return column({.gap = 8, .padding = {0, 0, 0, 12}, .across = Align::Fill}, std::move(rows));
}

std::vector<WQGZCfg> remodelBases() {
  std::vector<WQGZCfg> bases;
  // These are the same four kinds that PlantPage allows.
  for (int kind = 1; kind <= 4; ++kind)
    for (const auto* base : plant().getArmsIdList(kind)) bases.push_back(*base);
  return bases;
}

std::optional<Step> skillStep(const RemodelSkillMod& mod) {
  const auto level = plant().getArmsSkillLv(mod.id);
  const auto cost = remodelSkillCost(mod.id, level + 1);
  // Without a next level there is no step to show, and the skill's row below is not read.
  if (!cost) return {};
  const auto* base = config<WQGZCfg>().find(config<WQGZskillCfg>().find(mod.id)->belongwuqi);
  // At level 0 the present value is 0, so a count of 5 reads as 0 to 5, and at level 1 as 5 to 10.
  const auto [property, next] = effectOf(mod.id, level + 1);
  // The blocked text is empty once the plant's level is met; without a base row the level asked
  // for is 0.
  return Step{
      .now = skillIconAt(mod.id, level),
      .next = skillIconAt(mod.id, level + 1),
      .lines = {centred(skillThing(mod.id).name, look::bodyText(24)),
                propertyLine(property, double(effectOf(mod.id, level).count), double(next))},
      .needs = *cost,
      .blocked = linesOf({{NeedKind::Level, BUILDING_PEPACK, base ? base->lv_2 : 0}})};
}

class RemodelModule final : public PlantWindow {
  std::vector<Tab> getTabs() override {
    // The order counts: showProducts selects tab 1 and showQueue tab 2, so the skills must stay
    // behind both.
    return {
        {"refit_remodel", [] { return std::make_unique<RemodelPage>(); }},
        queueOf(TimerKind::Remodel, plant().getRemodelList()),
        {"refit_skills", listPage(remodelBases, skillsOf, {},
                                  {.heights = ListStyle::Heights::Own, .gap = 8, .padding = 14})}};
  }
  void registerAll() override {
    PlantWindow::registerAll();
    refreshOn<RemodelInfoRsp, RemodelSkillUpgradeRsp, RemodelSkillResetRsp>();
    // The queue is brought up by the reply to an order, not by the press.
    on<RemodelRsp>(ifStillWanted([this] { showQueue(); }));
    setTitle(getLang("build_refit"));
    the<ArmoryManager>().reqProducerActiveInfo();
    // The reply is among the messages registered above, so the window refreshes when the data
    // comes in.
    plant().reqRemodelInfoReq();
  }
};

const ModuleRow<RemodelModule, RemodelMod> remodels{{.number = 402}};
// The upgrade reply and changes in the bag both refresh the window, so that the step follows the
// new level and stock.
const auto remodelSkill = stepWindow<RemodelSkillMod>(
    {.title = "refit_skill",
     .button = "common_upgrade_text",
     .step = skillStep,
     .send = [](auto& mod) { plant().reqRemodelSkillUpgradeReq(mod.id); },
     .refreshOn = messages<RemodelSkillUpgradeRsp, BagChangeNotify>()});

}  // namespace
}  // namespace kite
