/*
 * Draws the cards, strips and rows of the formation screens from plain data. The larger cells
 * share one scheme: card() lays its layers over a ground plate, and atTop() and atBottom() make
 * layers that hold a row at one edge. Names, pictures and colours come from the Thing or the
 * config row of an id, so callers pass ids and amounts. Nodes are built afresh at each call and
 * keep no link to the data, so a change is shown by building the cell again.
 */
#include "kite/module/troop_module/army_cells.h"

#include "engine/stage.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/unit_figure.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/module/showcase.h"
#include "kite/rule/officer/officer.h"
#include "look/formation.h"
#include "look/scenery/officer.h"
#include "look/scenery/units.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;
namespace parts = look::formation;

namespace {

// Ammunition is looked up as NeedKind::Weapon too, so ammoBox() and pickerCard() can use this with
// the id of a piece.
Thing thingOf(std::int32_t weaponId) { return the<Things>().find(NeedKind::Weapon, weaponId); }

// Each layer covers the whole card.
BoxRef card(PictureRef ground, Size size, std::vector<NodeRef> layers) {
  // The ground has to be the first child to lie beneath the others. Later layers cover earlier
  // ones, so the order in which callers list them matters.
  layers.insert(layers.begin(), make<look::Plate>(std::move(ground)));
  for (auto& layer : layers) grow(layer);
  return stack({.width = size.width, .height = size.height}, std::move(layers));
}

// The column fills the card as a layer, and Align::Start holds its one row at the upper edge.
// atBottom() does the same with Align::End.
NodeRef atTop(Padding padding, std::vector<NodeRef> parts) {
  return column({.padding = padding, .along = Align::Start, .across = Align::Fill},
                {row({.gap = 4}, std::move(parts))});
}

NodeRef atBottom(float height, std::vector<NodeRef> parts) {
  return column({.along = Align::End, .across = Align::Fill},
                {row({.gap = 2, .padding = {13, 0, 13, 4}, .height = height}, std::move(parts))});
}

Ref<Label> fittedLabel(const std::string& text, TextStyle style, float width) {
  return make<Label>(text, look::fitted(text, std::move(style), width));
}

NodeRef nameOf(const Thing& thing, float width) {
  return fittedLabel(thing.name, look::outlinedText(15, getQualityColor3b(thing.quality)), width);
}

NodeRef placeTag(int loc) {
  return stack(
      {make<look::Plate>(parts::placeTag()),
       row({.padding = {0, 0, 8, 0}}, {make<Label>(std::to_string(loc), look::brassText(17))})});
}

NodeRef addSign(float diameter) { return make<look::Plate>(parts::addSign(diameter)); }

}  // namespace

Ref<Sprite> figureOf(std::int32_t weaponId, float size) {
  return thingPicture(thingOf(weaponId), size);
}

NodeRef slotCell(int loc, const TroopSlot& slot, std::int64_t capacity, EmptyPlace empty) {
  constexpr Size size{199, 128};
  constexpr float strip = 38;  // along the lower edge
  // The amount alone decides that a place is empty; weaponId is not looked at.
  if (slot.num == 0) {
    auto call = make<Label>(getLang("army_add_unit"), look::bodyText(look::type::body, COLOR_2));
    auto number = make<Label>(std::to_string(loc), look::bodyText(17, look::palette::steel4));
    auto invitation = column({.gap = 10}, {addSign(std::round(size.height * 0.4f)), call});
    // A plain empty place hides the sign and the call to add a unit, but still shows its number.
    invitation->setVisible(empty == EmptyPlace::Inviting);
    return card(parts::emptyPlace(size), size, {invitation, atTop({14, 6}, {number, space()})});
  }
  const Thing unit = thingOf(slot.weaponId);
  // The power of the whole place, not of one unit: 40 units of power 250 give 10000.
  const auto power = the<ArmoryManager>().getWeaponPower(slot.weaponId) * slot.num;
  const auto amount =
      getLang("army_amount", formatNumber(double(slot.num)), formatNumber(double(capacity)));
  // Amber tells that there is still room: 80 of 100 is amber, 100 of 100 takes COLOR_2.
  const Color fullness = slot.num < capacity ? look::palette::amber : COLOR_2;
  // The figure stands 38 - 12 = 26 above the lower edge, so its foot reaches 12 into the strip.
  // The strip's texts are listed last and stay readable over it.
  return card(parts::unitCard(unit.quality, size, strip), size,
              {column({.padding = {0, 0, 0, strip - 12}, .along = Align::End},
                      {figureOf(slot.weaponId, 96)}),
               atTop({6, 6, 12, 0}, {placeTag(loc), space(), nameOf(unit, 140)}),
               atBottom(strip, {fittedLabel(amount, look::bodyText(19, fullness), 94), space(),
                                brassIcon("power-lightning", 18),
                                fittedLabel(formatNumber(double(power)),
                                            look::bodyText(17, COLOR_5), 54)})});
}

// The glow is 180 by 116, a little inside the 199 by 128 of slotCell(). Additive blending
// brightens the cell below it instead of covering it.
NodeRef withFocus(NodeRef cell) {
  auto glow = make<Sprite>(look::picture::glow());
  glow->setTint(look::palette::cyan);
  glow->setBlend(Blend::Additive);
  glow->setName("focus")->setSize({180, 116})->setOpacity(130);
  return stack({std::move(cell), glow});
}

NodeRef enemyCell(const WeaponUnit& unit, CellSize cellSize) {
  const bool isLarge = cellSize == CellSize::Large;
  const Size size = isLarge ? Size{199, 112} : Size{95, 76};
  // An id or an amount of zero or less means an empty place: a faded card that shows nothing and
  // takes no tap.
  if (unit.id <= 0 || unit.amount <= 0) {
    auto empty = card(parts::enemyCard(size), size, {});
    empty->setOpacity(90);
    return empty;
  }
  const Color pale = look::lighter(look::palette::red, 0.8);
  const auto* row = ArmoryManager::getWeaponCfgById(unit.id);
  // An id without a config row still gets a figure, that of a tank.
  const auto model = row ? unitModel(row->leixing, row->pinzhi) : look::UnitKind::Tank;
  auto figure = make<Sprite>(look::unitFigure(model, look::Side::Hostile, isLarge ? 96 : 66));
  auto amount =
      make<Label>(formatNumber(double(unit.amount)), look::outlinedText(isLarge ? 20 : 17, pale));
  auto cell = card(parts::enemyCard(size), size, {atTop({}, {figure}), atBottom(28, {amount})});
  // The unit is captured by value, as the tap can come after the caller's data are gone.
  onTap(*cell, [unit] { the<AlertManager>().showThingTipsAlert(NeedKind::Weapon, unit.id); });
  return cell;
}

NodeRef officerIcon(const std::optional<OfficerView>& officer, EmptyPlace empty) {
  constexpr Size size{95, 92};
  if (!officer) {
    // For a plain place the sign is a nullptr among the children, so column() has to accept null
    // nodes.
    auto cap = make<Sprite>(
        look::icon("police-officer-head", size.height / 2, {{look::palette::navy6}, 0, 0}));
    return card(parts::emptyPlace(size), size,
                {column({}, {cap, empty == EmptyPlace::Inviting ? addSign(26) : nullptr})});
  }
  const auto& info = officer->info;
  auto level = getLang("codeWord_132", info.lv);
  // Qualities above GENERAL_MAX_QUALITY are told apart by a star after the level.
  if (info.qual > GENERAL_MAX_QUALITY) level += getLang("common_star");
  return stack({make<Sprite>(look::officerPortrait(officer->cfg->touxiang, info.qual, size)),
                grow(atBottom(28, {make<Label>(level, look::outlinedText(16))}))});
}

std::string carrierBonusText(const Carrier& carrier) {
  constexpr std::size_t shown = 2;
  std::vector<ItemCount> bonuses;
  // The first two entries are taken in the order getKeysAndValues() gives them; of three bonuses
  // the third is not shown. The cast to a whole number drops any fraction.
  for (const auto& [id, value, scale] : getKeysAndValues(carrier))
    if (bonuses.size() < shown) bonuses.push_back({id, std::int64_t(value)});
  return propertyText(bonuses);
}

NodeRef carrierStrip(const std::optional<Carrier>& carrier, NodeRef button) {
  constexpr float pictureWidth = 180, textWidth = 270;
  constexpr Size size{612, 88};
  // Shared by the empty and the filled strip. Only one of them is built in a call, so the button
  // gets a single parent. Of the width of 612, padding takes 22, the picture 180 and the gaps 16;
  // a text of 270 leaves 124 for the button.
  const auto line = [&](NodeRef picture, const std::string& title, Color color,
                        const std::string& text) {
    auto texts = column({.gap = 4, .across = Align::Start},
                        {fittedLabel(title, look::bodyText(20, color), textWidth),
                         fittedLabel(subColorStr(text), look::quietText(16), textWidth)});
    return row({.gap = 8, .padding = {8, 0, 14, 0}},
               {stack({.width = pictureWidth}, {picture}), grow(texts), button});
  };
  if (!carrier) {
    auto shape =
        make<Sprite>(look::icon("carrier", size.height - 12, {{look::palette::navy6}, 0, 0}));
    return card(parts::emptyPlace(size), size,
                {line(shape, getLang("army_no_carrier"), COLOR_1, getLang("army_carrier_hint"))});
  }
  const auto& data = carrier->data;
  const int quality = carrier->row->color;
  const auto name = subColorStr(ShipManager::getShipName(*carrier->row, data.name, data.grade));
  return card(parts::carrierStrip(quality, size), size,
              {line(make<Sprite>(look::shipPicture(look::UnitKind::Carrier, quality,
                                                   size.height * 1.5f - 2)),
                    name + "  " + getLang("codeWord_132", data.level), getQualityColor3b(quality),
                    carrierBonusText(*carrier))});
}

std::string durabilityText(std::string_view textKey, const AmmoEntry& piece) {
  // The text gets the piece's own value and the full one from its config: value1 7 and naijiu 20
  // are passed as 7 and 20. Without a config row value1 stands for both, so the piece reads as
  // full.
  const auto* ammo = AmmoManager::getAmmoCfg(piece.id);
  return getLang(textKey, piece.value1, ammo ? ammo->naijiu : piece.value1);
}

NodeRef ammoBox(const AmmoEntry& piece, NodeRef button) {
  constexpr float height = 62, side = height - 14;
  const auto line = [&](NodeRef icon, const std::string& title, Color color,
                        const std::string& text) {
    return look::listRow({icon, make<Label>(title, look::bodyText(19, color)),
                          grow(make<Label>(text, look::quietText(16))), button},
                         look::picture::RowKind::Normal, height);
  };
  // An id of 0 stands for no ammunition and must not reach thingOf().
  if (piece.id == 0) {
    auto shape = make<Sprite>(look::icon("heavy-bullets", side - 8, {{look::palette::steel5}}));
    return line(stack({.width = side}, {shape}), getLang("ammunition_14"), COLOR_5,
                getLang("common_none"));
  }
  const Thing ammo = thingOf(piece.id);
  return line(look::item(ammo.quality, ammo.icon, {}, side), ammo.name,
              getQualityColor3b(ammo.quality), durabilityText("ammunition_23", piece));
}

NodeRef pickerCard(std::int32_t weaponId, const std::string& figure, bool isMarked) {
  constexpr float foot = 56;
  const Thing thing = thingOf(weaponId);
  auto more = stack({.width = look::measure::touch, .height = look::measure::touch},
                    {make<Sprite>(look::icon("info", 22, {{look::palette::steel3}, 1, 1}))});
  // The info sign has a tap of its own inside the card, apart from the one a caller may put on the
  // whole card. Its box has the size of a touch target, though the icon is only 22.
  onTap(*more, [=] { the<AlertManager>().showThingTipsAlert(NeedKind::Weapon, weaponId); });
  auto mark = make<Sprite>(look::icon("check-mark", 30, {look::shades(COLOR_2), 2, 2}));
  mark->setVisible(isMarked);
  auto words = column({}, {nameOf(thing, unitCardSize.width - 16),
                           make<Label>(figure, look::bodyText(18, isMarked ? COLOR_2 : COLOR_1))});
  // The row with the info sign is the last layer, so neither the figure nor the words lie over it.
  // The figure's padding of 56 - 8 = 48 lets it dip 8 into the foot.
  auto whole = card(parts::unitCard(thing.quality, unitCardSize, foot), unitCardSize,
                    {column({.padding = {0, 0, 0, foot - 8}, .along = Align::End},
                            {figureOf(weaponId, thing.figure ? 98 : 84)}),
                     atBottom(foot, {words}), atTop({0, 0, 8, 0}, {more, space(), mark})});
  if (isMarked) whole->setFilter({1.25f, 1.25f, 1.25f});
  return whole;
}

}  // namespace kite
