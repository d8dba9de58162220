/*
 * Builds the descriptive parts of the building window and answers questions about mines, storage
 * and unlocks. buildingSummary() joins the picture, the description and the gains of the next
 * step, while upgradeCostPanel() splits a step's needs into requirements and prices. The mine
 * questions build on each other: hasIdleMines() asks doMinesStopBelow(), which asks minesOf().
 * Nothing is kept between calls; each one reads the managers and the configuration afresh, so the
 * caller has to build the parts again after a change.
 */
#include "kite/module/build_module/build_details.h"

#include "engine/sprite.h"
#include "kite/config/officer/officer.h"
#include "kite/event/build/build.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/list_text.h"
#include "kite/kit/things.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/module/build_module/building_views.h"
#include "kite/rule/armory/armory.h"
#include "kite/rule/commander/prosperity.h"
#include "kite/rule/officer/draw.h"
#include "kite/rule/officer/officer.h"
#include "look/scenery/spotlight.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

std::vector<BuildingRecord> minesOf(std::int32_t resource) {
  auto mines = the<BuildManager>().getBuildDatas();
  std::erase_if(mines, [=](auto& building) {
    const auto* levels = config<JianZhuShengJiCfg>().find(building.type);
    // Drops what is not built yet, types without an upgrade row, and mines of other resources.
    return building.lv == 0 || !levels || levels->mined != resource;
  });
  return mines;
}

bool doMinesStopBelow(std::int64_t amount, std::int32_t resource) {
  // The limit includes the commander's storage buff, so it can lie above the plain cap.
  const auto room =
      the<CommanderManager>().buffs.withStorageBuff(storageCap(resource, ownedAmount));
  // With room for 1,000, a target of 1,000 can be reached and 1,001 can't. Without a built mine
  // for the resource nothing can stop, so the answer is false.
  return amount > room && !minesOf(resource).empty();
}

bool hasIdleMines(std::int32_t resource) {
  // Asks for one more than the player has: with 1,000 of 1,000 in store, 1,001 no longer fits, so
  // the mines are idle.
  return doMinesStopBelow(ownedAmount(NeedKind::Resource, resource) + 1, resource);
}

Storage storageToUpgrade() {
  const auto& base = the<BuildManager>();
  // Needs an existing record, so the Depot is asked only after isBuilt(); the Warehouse must
  // always have one.
  const auto levelOf = [&](Storage storage) { return base.getBuildDataById(storage)->lv; };
  // A tie goes to the Warehouse: levels 4 and 5 give the Depot, 5 and 5 the Warehouse.
  return base.isBuilt(Depot) && levelOf(Depot) < levelOf(Warehouse) ? Depot : Warehouse;
}

std::string buildingsUnlockedAt(std::int32_t centreLevel) {
  std::string names;
  for (const auto& place : config<JianZhuCfg>())
    if (place.lv_1 == centreLevel) addToList(names, the<BuildManager>().getBuildName(place.id));
  return names;
}

// A unit or an officer, and the levels besides the building's that are still missing:
// "Titan (commander level 8)".
static std::string withConditions(const std::string& name, const Needs& conditions) {
  std::string others;
  for (const auto& [kind, id, count] : conditions) {
    if (ownedAmount(kind, id) >= count) continue;
    if (kind == NeedKind::Skill)
      addToList(others, getLang("build_opens_skill", the<Things>().find(kind, id).name, count));
    // Of the missing levels only the player's and the military rank are named; a building's level
    // is passed over, as the caller already speaks of it.
    if (kind != NeedKind::Level) continue;
    if (id == PlayerLevel) addToList(others, getLang("build_opens_level", count));
    if (const auto* rank = config<JunXianCfg>().find(count); rank && id == MilitaryRank)
      addToList(others, getLang("build_opens_rank", getLang(rank->name)));
  }
  return others.empty() ? name : formatText("%s (%s)", name, others);
}

std::string unlocksText(std::int32_t buildType, std::optional<std::int32_t> lv) {
  std::string names = buildType == ControlCentreType && lv ? buildingsUnlockedAt(*lv) : "";
  for (const auto& unit : config<WuQiCfg>()) {
    // leixing counts from 1, hence the - 1. Units whose index is not above 0 are left out before
    // this lookup.
    const auto* factory =
        unit.index > 0 ? config<JianZhuCfg>().find(factoryIds[unit.leixing - 1]) : nullptr;
    if (!factory || factory->type != buildType) continue;
    // With a level, this takes units whose shifoutupo is 0 and whose lv_2 is exactly that level;
    // without one, those whose shifoutupo is 1, whatever their lv_2.
    if (lv ? unit.shifoutupo == 0 && unit.lv_2 == lv : unit.shifoutupo == 1)
      addToList(names, withConditions(getLang(unit.name), conditionsOf(unit)));
  }
  const auto* academy = config<JianZhuCfg>().find(Academy);
  // Officers come with levels only, so a breakthrough names none.
  if (lv && academy && academy->type == buildType) {
    for (const auto& officer : config<JunguanCfg>())
      if (officer.jianzhu_lvl == lv)
        addToList(names, withConditions(getLang(officer.name), recruitConditions(officer)));
    if (lv == officerDrawAcademyLevel) addToList(names, getLang("commanderList_1055"));
  }
  return names.empty() ? "" : getLang("build_opens", names);
}

namespace {

NodeRef showcase(const BuildingRecord& building) {
  constexpr Size size{232, 206};
  constexpr int blue = 3, gold = 5;
  const auto level =
      building.lv > 0 ? getLang("common_role_level", building.lv) : getLang("build_not_built");
  auto tag =
      stack({.width = 132, .height = 32}, {grow(make<look::Plate>(look::showcaseTag(), Size{})),
                                           make<Label>(level, look::brassText(look::type::body))});
  auto shown =
      stack({.width = size.width, .height = size.height},
            {make<Sprite>(look::showcase(building.isTuPo == Done ? gold : blue, size)),
             buildingArt(building.type, building.lv, {size.width - 24, size.height - 36})});
  // The negative gap lets the level tag overlap the picture by 18.
  return column({.gap = -18}, {shown, tag});
}

std::string description(const BuildingRecord& building) {
  // An awaited breakthrough has a step of its own, and its text replaces that of the present
  // level.
  const auto now = awaitsBreakThrough(building) ? breakThroughStep(building.type)
                                                : buildStep(building.type, building.lv);
  // Without a text for the step, the key is built from the type's name: "depot" would give
  // "depot_text". An unknown type gives an empty description.
  if (now && !now->des.empty()) return getLang(now->des);
  const auto* type = BuildManager::getBuildingTypeCfg(building.type);
  return type ? getLang(type->name + "_text") : "";
}

NodeRef unlocked(std::int32_t buildType, std::optional<std::int32_t> lv) {
  const auto text = unlocksText(buildType, lv);
  // Null stands for "nothing to tell"; buildingSummary() leaves such lines out.
  return text.empty() ? nullptr : make<Label>(text, look::bodyText(16, COLOR_2));
}

// What its level is good for, now and after the next step.
std::vector<NodeRef> gains(const BuildingRecord& building, const std::optional<BuildStep>& next) {
  const auto* levels = config<JianZhuShengJiCfg>().find(building.type);
  if (!levels) return {};
  // A breakthrough raises the highest level instead of the present one: with a tupo of 5 the line
  // runs from MaxLv to MaxLv + 5, and the usual gains are left out.
  if (next && awaitsBreakThrough(building)) {
    return {attributeLine(getLang("build_highest"), std::to_string(MaxLv),
                          std::to_string(MaxLv + levels->tupo)),
            unlocked(building.type, {})};
  }
  // The empty step lets the lines below work for a building that has no step at its level.
  const auto now = buildStep(building.type, building.lv).value_or(BuildStep{});
  std::vector<NodeRef> lines;
  // Applies the same text function to both steps; without a next step the second value stays
  // empty.
  const auto line = [&](const char* name, auto text) {
    lines.push_back(attributeLine(getLang(name), text(now), next ? text(*next) : ""));
  };
  line("build_level", [](auto& step) { return std::to_string(step.lv); });
  // Judged by the next step if there is one, so a bonus that only begins there is shown too.
  if (next.value_or(now).speed > 0)
    line("build_speed_bonus", [](auto& step) { return "+" + propertyValueText(2, step.speed); });
  if (levels->yield > 0) {
    line("build_yield", [&](auto& step) {
      return formatNumber(double(hourlyYield(*levels, step.lv, ownedAmount)));
    });
    // A mine at level 0 produces nothing yet, so the full storage does not concern it.
    if (building.lv > 0 && hasIdleMines(levels->mined))
      lines.push_back(make<Label>(getLang("build_storage_full", nameInText(levels->mined)),
                                  look::bodyText(16, COLOR_6)));
  }
  if (!next.value_or(now).stores.empty()) {
    line("build_stores", [](auto& step) {
      // The present step may store nothing although the next one does; it then shows 0, as front()
      // needs an entry.
      return formatNumber(step.stores.empty() ? 0 : double(step.stores.front().count));
    });
  }
  line("commander_prosperity",
       [](auto& step) { return "+" + grouped(prosperityOfLevel * step.lv); });
  if (next) lines.push_back(unlocked(building.type, next->lv));
  return lines;
}

NodeRef requirement(const Need& need) {
  const Thing thing = the<Things>().find(need.kind, need.id);
  const bool met = thing.owned >= need.count;
  const Color color = met ? COLOR_2 : COLOR_6;
  auto levels = make<Label>("", look::bodyText());
  levels->setRich(colored(getLang("codeWord_132", thing.owned), color, COLOR_7) + " / " +
                  getLang("codeWord_132", need.count));
  NodeRef end = make<Sprite>(
      look::icon(met ? "check-mark" : "cross-mark", 30, {look::shades(color), 1.3f, 2}));
  // A missing level gets a button to the window of the building it belongs to. If the id is not
  // that of a building in the base, the cross mark stays.
  if (!met && need.kind == NeedKind::Level && the<BuildManager>().getBuildDataById(need.id)) {
    end = look::button(getLang("kit_go"), [id = need.id] { open(BuildMod{id}, Reopen::Yes); },
                       {.kind = look::ButtonKind::Blue, .height = 36, .width = 84});
  }
  return look::listRow(
      {make<Sprite>(look::icon(thing.icon, 34, {look::brassShades, 1.3f, 2})),
       grow(make<Label>(thing.name, look::bodyText())), levels, stack({.width = 96}, {end})},
      look::picture::RowKind::Normal, 52);
}

}  // namespace

NodeRef buildingSummary(const BuildingRecord& building, const std::optional<BuildStep>& next) {
  auto facts = column({.gap = 6, .across = Align::Fill},
                      {look::sectionHead(getLang("build_detail")),
                       column({.padding = {0, 0, 0, 6}, .across = Align::Fill},
                              {make<Label>(description(building), look::quietText())})});
  if (next) facts->add(look::sectionHead(getLang("build_next")));
  for (auto& line : gains(building, next))
    if (line) facts->add(std::move(line));
  return row({.gap = 16, .across = Align::Start}, {showcase(building), grow(facts)});
}

NodeRef upgradeCostPanel(const BuildStep& step) {
  std::vector<NodeRef> parts;
  Needs costs;
  for (const auto& need : step.needs) {
    // Levels and skills get a line each; all other needs are gathered for a single strip of
    // prices.
    if (need.kind == NeedKind::Level || need.kind == NeedKind::Skill) {
      parts.push_back(requirement(need));
    } else {
      costs.push_back(need);
    }
  }
  // The heading is put in front only now, when it is known that there are lines to stand below it.
  if (!parts.empty()) parts.insert(parts.begin(), look::sectionHead(getLang("build_requirements")));
  if (!costs.empty())
    parts.insert(parts.end(), {look::sectionHead(getLang("build_costs")), costStrip(costs)});
  return column({.gap = 8, .across = Align::Fill}, std::move(parts));
}

}  // namespace kite
