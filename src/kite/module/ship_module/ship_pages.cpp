#include "kite/module/ship_module/ship_pages.h"

#include "engine/sprite.h"
#include "kite/kit/colors.h"
#include "kite/kit/costs.h"
#include "kite/kit/lang.h"
#include "kite/kit/rows.h"
#include "kite/manager/role_manager.h"
#include "kite/manager/ship_manager.h"
#include "kite/module/step_window.h"
#include "look/widgets/bar.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

const ShuXingBiaoCfg& propertyRow(std::int32_t id) {
  static const ShuXingBiaoCfg none;
  const auto* row = RoleManager::getPropertyCfgById(id);
  return row ? *row : none;
}

// An aptitude with its value, which may have colours, and something to do with it.
NodeRef aptitudeLine(std::int32_t proId, const std::string& value, NodeRef right = nullptr) {
  const auto& property = propertyRow(proId);
  auto number = make<Label>("", look::bodyText());
  number->setRich(value);
  const float height = right ? 48 : 34;
  return look::pill({make<Sprite>(look::icon(property.icontype, 26, {look::brassShades, 1, 2})),
                     make<Label>(getLang(property.attrDes), look::bodyText(18, COLOR_7)), space(),
                     number, std::move(right)},
                    height);
}

NodeRef page(std::vector<NodeRef> content) {
  return grow(column({.gap = 8, .padding = {14, 12}, .along = Lie::Start, .across = Lie::Fill},
                     std::move(content)));
}

}  // namespace

NodeRef shipUpgradePage(const Carrier& ship) {
  const auto* next = nextShipLevel(ship);
  auto raised = ship;
  if (next) raised.data.level = next->id;
  const auto then = getKeysAndValues(raised);

  const auto line = [&](const char* name, std::int64_t now, std::int64_t later, const char* icon) {
    const auto text = [](std::int64_t number) { return formatNumber(double(number)); };
    return next
               ? attributeLine(getLang(name), text(now), text(later), "+" + text(later - now), icon)
               : attributeLine(getLang(name), text(now), "", "", icon);
  };
  Step step{.lines = {line("attr_dengJi", ship.data.level, raised.data.level, "upgrade"),
                      line("attr_zhanDouLi", shipStrength(ship), shipStrength(raised),
                           "power-lightning")}};
  for (const auto& [id, value] : getKeysAndValues(ship)) {
    const auto same =
        std::find_if(then.begin(), then.end(), [&](auto& stat) { return stat.id == id; });
    step.lines.push_back(propertyLine(id, value, next ? std::optional(same->value) : std::nullopt));
  }
  if (!next) {
    step.lines.push_back(
        row({.height = 60}, {make<Label>(getLang("ship_top"), look::quietText())}));
    return page(std::move(step.lines));
  }
  step.needs = needsOf(next->cost);
  return page({stepPart(step, "ship_upgrade",
                        [index = ship.data.index] { the<ShipManager>().reqUpgradeShip(index); })});
}

NodeRef shipQualityPage(const Carrier& ship) {
  auto& manager = the<ShipManager>();
  const auto index = ship.data.index;
  const auto* offer = manager.getRemainQualityList(index);
  std::vector<NodeRef> content;
  for (const auto& quality : ship.data.qualityList) {
    std::string value = std::to_string(quality.qualityValue);
    for (const auto& other : offer ? offer->qualityList : std::vector<ShipQuality>()) {
      if (other.proId != quality.proId) continue;
      value += "  >  " + colored(std::to_string(other.qualityValue),
                                 other.qualityValue < quality.qualityValue ? COLOR_6 : COLOR_2);
    }
    const auto highest = highestQuality(*ship.row, quality.proId, ship.data.grade);
    content.push_back(
        aptitudeLine(quality.proId, value + colored(" / " + std::to_string(highest), COLOR_7)));
  }
  if (offer) {
    const auto answer = [=](ShipManager::Recover what) {
      return [=] { the<ShipManager>().reqShipQualityRecover(index, what); };
    };
    content.push_back(row(
        {.gap = 16, .padding = {0, 12}},
        {look::button(
             getLang("ship_keep"), answer(ShipManager::Recover::Drop),
             {.kind = look::ButtonKind::Blue, .height = look::measure::largeButton, .width = 250}),
         look::button(getLang("ship_take"), answer(ShipManager::Recover::Take),
                      {.height = look::measure::largeButton, .width = 250})}));
    return page(std::move(content));
  }

  if (ship.data.grade < ship.row->generation) {
    content.push_back(look::sectionHead(getLang("ship_next_mark")));
    auto progress = look::bar({.kind = look::BarKind::Yellow}, ship.data.resetExp, 100,
                              std::to_string(ship.data.resetExp) + "%");
    auto change = look::button(getLang("ship_change_mark"),
                               [=] { the<ShipManager>().reqShipChangeGenerationReq(index); });
    change->setGray(ship.data.resetExp < 100);
    content.push_back(row({.gap = 14}, {grow(progress), change}));
  }
  const auto* materials = config<HMgzcailiaoCfg>().find(ship.data.id);
  if (materials) {
    content.push_back(stepPart({.needs = needsOf(materials->xilian)}, "ship_reroll",
                               [=] { the<ShipManager>().reqShipQualityChange(index, 0); }));
  }
  return page(std::move(content));
}

NodeRef shipRefitPage(const Carrier& ship) {
  const auto* materials = config<HMgzcailiaoCfg>().find(ship.data.id);
  if (!materials || materials->cailiao.empty()) return nullptr;
  const auto& [cost, adds] = materials->cailiao.front();
  const auto needs = needsOf(cost);
  std::vector<NodeRef> content;
  for (const auto& quality : ship.data.qualityList) {
    const auto* stage = getShipGaiZaoCfg(quality.proId, quality.gaizaoValue);
    const std::string value =
        std::to_string(quality.qualityValue) + colored(" +" + std::to_string(quality.gaizaoValue),
                                                       getQualityColor3b(stage ? stage->id : 1));
    auto raise = look::roundButton(
        "health-normal",
        [=, index = ship.data.index, proId = quality.proId] {
          payFor(needs, [=] { the<ShipManager>().reqShipGaiZao(index, proId, 1); });
        },
        look::ButtonKind::Green);
    raise->setGray(refitted(quality.proId, quality.gaizaoValue, adds) <= quality.gaizaoValue);
    content.push_back(aptitudeLine(quality.proId, value, raise));
  }
  content.push_back(look::sectionHead(getLang("ship_refit_cost", adds)));
  content.push_back(costStrip(needs));
  return page(std::move(content));
}

}  // namespace kite
