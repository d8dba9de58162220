/*
 * Draws what an expanded tree row holds on the two tabs, and the icons and points bar that the
 * alerts share with it. The skill panel places a tree's skills by one of five fixed shapes and
 * links them to the skills they depend on; taps there go out as events for the window to answer.
 * The reform panel works out how many reforms the player can pay for, keeps the choice in the
 * caller's variable and sends the request itself.
 */
#include "kite/module/armory_module/tech/tech_panels.h"

#include "kite/event/armory/armory.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/unit_properties.h"
#include "kite/module/armory_module/unit_sheet.h"
#include "look/widgets/bar.h"

namespace kite {
namespace {

using namespace engine;

// Four columns share the width, 117.5 each, and an icon of 76 in a tier of 104 leaves 28 between
// tiers for the links.
constexpr float drawingWidth = 470, tierHeight = 104, skillSide = 76;

const ArmyTechState& tech() { return the<ArmyTechManager>().state(); }

// A place in a tree's drawing: its column from 0 to 3, its tier, and the places that lead to it.
struct TreePlace {
  // A fraction stands between two columns: 1.5 is halfway between columns 1 and 2.
  float column;
  int tier;
  // Counted from 1, so treeDrawing subtracts one before looking a place up.
  std::vector<int> from = {};
};

// The order matters twice: the skill at an index of tree.keji takes the place at the same index,
// and the last place of a shape must lie in its lowest tier, because treeDrawing takes the height
// from it.
const std::vector<TreePlace>& placesOf(std::int32_t shape) {
  static const std::vector<TreePlace> shapes[] = {
      {{0, 0}, {1.5, 0}, {3, 0}, {0.75, 2, {1, 2}}, {3, 1, {3}}, {1.875, 3, {4, 5}}},
      {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {0.5, 1, {1, 2}}, {2.5, 1, {3, 4}}, {1.5, 2, {5, 6}}},
      {{0, 0},
       {1, 0},
       {2, 0},
       {3, 0},
       {0, 1, {1}},
       {1, 1, {2}},
       {0.5, 2, {5, 6}},
       {2.5, 2, {3, 4}},
       {1.5, 3, {7, 8}}},
      {{0, 0},
       {1, 0},
       {2, 0},
       {3, 0},
       {0, 1, {1}},
       {1, 1, {2}},
       {2.5, 1, {3, 4}},
       {0.5, 2, {5, 6}},
       {1.5, 3, {8, 7}},
       {3, 3, {7}}},
      {{0, 0},
       {1.5, 0},
       {3, 0},
       {0, 1, {1}},
       {1.5, 1, {2}},
       {3, 1, {3}},
       {0.75, 2, {4, 5}},
       {3, 2, {6}},
       {1.875, 3, {7, 8}}}};
  // Shapes are numbered from 1. A number outside 1 to 5 gets the nearest one, so 0 draws the first
  // shape and 9 the fifth.
  return shapes[std::clamp(shape, 1, 5) - 1];
}

// Down from one skill, across, and down into the other.
void connect(Node& drawing, Point from, Point to, Color color) {
  constexpr float thickness = 4;
  // The bend lies half a tier above the lower skill, on the border between two tiers. From a
  // centre at height 364 to one at 260 it turns at 312. A link that skips a tier first runs
  // straight down through it.
  const Point corners[] = {
      from, {from.x, to.y + tierHeight / 2}, {to.x, to.y + tierHeight / 2}, to};
  for (int i = 0; i < 3; ++i) {
    const Point a = corners[i], b = corners[i + 1];
    // Neighbouring corners differ in one coordinate at most, so adding the thickness to both sides
    // gives a line its width and closes the corners. The drop from 364 to 312 becomes 4 by 56.
    auto piece =
        make<Fill>(Size{std::abs(a.x - b.x) + thickness, std::abs(a.y - b.y) + thickness}, color);
    piece->setPosition((a.x + b.x) / 2, (a.y + b.y) / 2);
    drawing.add(piece);
  }
}

NodeRef treeDrawing(const JG_kejishuCfg& tree) {
  const auto& places = placesOf(tree.xingzhuang);
  const float height = tierHeight * float(places.back().tier + 1);
  // Heights grow upwards, so tier 0 is at the top. In a drawing of four tiers, 416 high, column
  // 1.5 in tier 2 is centred at 235, 156.
  const auto centre = [&](const TreePlace& place) {
    return Point{drawingWidth / 4 * (place.column + 0.5f),
                 height - tierHeight * (float(place.tier) + 0.5f)};
  };
  auto drawing = make<Node>(Size{drawingWidth, height});
  // The table may list more or fewer skills than the shape has places; whatever has no counterpart
  // is not drawn.
  for (std::size_t i = 0; i < std::min(places.size(), tree.keji.size()); ++i) {
    const auto skill = tree.keji[i];
    // Links are lit by the skill they lead to: once it is learned or its first level could be.
    const bool isLit = tech().levelOf(skill) > 0 || tech().meetsPrerequisites(skill, 1);
    for (const int from : places[i].from)
      connect(*drawing, centre(places[std::size_t(from - 1)]), centre(places[i]),
              isLit ? look::palette::brass3 : look::palette::steel5);
    auto icon = techSkillIcon(skill, skillSide);
    icon->setName("skill" + std::to_string(i + 1))->setPosition(centre(places[i]));
    onTap(*icon, [skill] { dispatchEvent(EventName::ARMY_TECH_SHOW_UPGRADE{skill}); });
    // Links run from centre to centre, and those to later skills are added after this icon, so
    // icons go one layer above them.
    drawing->add(icon, 1);
  }
  return row({drawing});
}

NodeRef reformUnit(std::int32_t id, std::int64_t stock) {
  const auto* unit = config<WuQiCfg>().find(id);
  // An unknown unit leaves a gap, so the rest of the row still has something to stand beside.
  if (!unit) return space();
  const Thing thing = itemThing(id);
  Nodes parts{row({itemIcon({id, stock}, 104)}),
              centred(thing.name, look::bodyText(19, getQualityColor3b(thing.quality)))};
  for (const auto& property : UnitProperties::bare(*unit)) {
    // The picture and the name are already in `parts`, so its size less 2 is the index of the next
    // property. With five lengths in shuxingzhu the loop stops at seven parts.
    if (parts.size() >= 2 + unit->shuxingzhu.size()) break;
    auto bar = look::bar({.kind = look::BarKind::Blue, .height = 22},
                         unit->shuxingzhu[parts.size() - 2], WuQiCfg::longestBar,
                         getLang("property_" + property.key) + " " + valueText(property));
    onTap(*bar, [key = property.key] { explainProperty(key); });
    parts.push_back(bar);
  }
  return grow(column({.gap = 5, .along = Align::Start, .across = Align::Fill}, std::move(parts)));
}

}  // namespace

NodeRef treeIcon(const JG_kejishuCfg& tree, float side) {
  auto icon = itemIcon({tree.icon, 0}, side);
  icon->setName("tree" + std::to_string(tree.id));
  icon->onIconClickCallBack([id = tree.id] {
    // The points are read at the tap, not when the icon is drawn.
    dispatchEvent(EventName::OPEN_TARGET_ALERT{id, tech().pointsOf(id).current});
  });
  return icon;
}

NodeRef treePointsBar(const JG_kejishuCfg& tree) {
  const auto [current, most] = tech().pointsOf(tree.id);
  return look::bar({.kind = look::BarKind::Yellow}, current, most,
                   formatText("%d/%d", current, most));
}

NodeRef techSkillIcon(std::int32_t skill, float side) {
  const auto level = tech().levelOf(skill);
  // A skill at level 0 borrows the row of level 1 for its picture and its highest level, while the
  // text still says 0.
  const auto* row = techLevelRow(skill, std::max(level, 1));
  if (!row) return look::freePlace(side);
  const auto* tree = config<JG_kejishuCfg>().find(row->kejishu);
  auto icon = look::item(tree ? tree->pinzhi : 1, row->tubiao,
                         formatText("%d/%d", level, row->lvl_max), side);
  // A learned skill keeps its colours whatever its prerequisites, and an unlearned one is gray
  // only while they are unmet.
  setGray(*icon, level == 0 && !tech().meetsPrerequisites(skill, 1));
  return icon;
}

NodeRef techSkillPanel(const JG_kejishuCfg& tree) {
  auto slots = look::button(getLang("army_tech_3"),
                            [id = tree.id] { dispatchEvent(EventName::OPEN_ARMYEQUIP_ALERT{id}); });
  return look::inset(
      {.gap = 6, .padding = 10, .across = Align::Fill},
      {row({.gap = 10},
           {treeIcon(tree, 60),
            grow(column({.gap = 4, .across = Align::Fill},
                        {richText(the<ArmyTechManager>().getTreeName(tree), look::bodyText(18)),
                         treePointsBar(tree)})),
            slots}),
       treeDrawing(tree)});
}

// `wanted` is held by reference in the picker's callback, so it must outlive the panel.
NodeRef techReformPanel(const JG_kejishuCfg& tree, int& wanted) {
  const auto* recipe = config<JG_gaizhuangCfg>().find(tree.gaizhuang.id);
  // The first weapon cost is drawn below as the unit to be consumed, so a recipe without one gets
  // no panel.
  if (!recipe || recipe->weapon_cost.empty()) return nullptr;
  std::int64_t most = 999999999;
  // The scarcest cost decides: 1000 owned at 300 each allows 3, 500 at 100 allows 5, so the most
  // is 3. The starting value also keeps the result within an int for the picker.
  for (const auto& [kind, id, each] : reformCost(*recipe, 1))
    most = std::min(most, ownedAmount(kind, id) / each);
  // When not even one can be paid, the picker still gets a valid range and the costs of one reform
  // can be shown.
  most = std::max<std::int64_t>(most, 1);

  // Made before the picker, whose callback fills it.
  auto costs = column({.across = Align::Fill}, {});
  auto picker = amountPicker(1, int(most), wanted > 0 ? wanted : int(most),
                             [recipe = *recipe, most, &wanted, &costs = *costs](int chosen) {
                               // Choosing the largest number is stored as 0, so after the stocks
                               // change the new largest is preselected. With a most of 3, choosing
                               // 3 stores 0 and choosing 2 stores 2.
                               wanted = chosen == most ? 0 : chosen;
                               costs.removeChildren();
                               costs.add(costStrip(reformCost(recipe, chosen)));
                             });
  // The number is read when the button is pressed, so it is the picker's latest.
  auto reform = wideButton("repack_repack", [id = recipe->id, &picker = *picker] {
    the<ArmyTechManager>().reqDiyWeaponTech(id, picker.value());
  });
  reform->setName("reform");
  const auto consumed = recipe->weapon_cost.front().id;
  return look::inset({.gap = 12, .padding = 10, .across = Align::Fill},
                     {row({.gap = 8, .across = Align::Start},
                          {reformUnit(consumed, ownedAmount(NeedKind::Weapon, consumed)),
                           column({.height = 104}, {brassIcon("fast-forward-button", 36)}),
                           reformUnit(recipe->weapon_id, 0)}),
                      row({.gap = 8}, {brassIcon("stopwatch"),
                                       make<Label>(getLang("codeWord_36"), look::bodyText())}),
                      picker, costs, row({reform})});
}

}  // namespace kite
