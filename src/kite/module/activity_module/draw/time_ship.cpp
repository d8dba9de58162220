/*
 * The trade for the time ship runs through three steps that hand each other a small message. The
 * stage shows the parts as a puzzle and, once they are complete, opens TimeShipChangeMod with the
 * id of the offered carrier. The window for that message lists the player's carriers and opens
 * ShipExchangeMod for the one picked. The last window sets the old and the new carrier side by
 * side, asks once more and sends the request. Ship data can change between the steps, so the later
 * ones look the ship up again by its index.
 */
#include "engine/sprite.h"
#include "kite/event/activity/draw.h"
#include "kite/event/ship/ship.h"
#include "kite/game/open_requests.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/message/activity/services.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/rule/activity/draw/assembly.h"
#include "kite/rule/activity/recharge/packs.h"
#include "look/scenery/spotlight.h"
#include "look/scenery/units.h"

// The time ship: its parts uncover its picture, and all of them together are traded for a carrier.
namespace kite::activity {
namespace {

using namespace engine;

std::string coloredName(const Carrier& ship) {
  return colored(shipName(ship), getQualityColor3b(ship.row->color));
}

// The text grows line by line: name, level with power, then the skill and the bonuses. The last
// two are left out when there are none, so no empty lines appear.
void showCarrier(const Carrier& ship) {
  std::string text =
      coloredName(ship) + "\n" +
      getLang("ship_lv_power", ship.data.level, formatNumber(double(getShipPower2(ship))));
  if (const auto* skill = shipSkill(ship)) text += "\n" + getLang(skill->name);
  if (const auto bonuses = propertyText(equipmentBonuses(ship)); !bonuses.empty())
    text += "\n" + bonuses;
  the<AlertManager>().showPureTextTipsAlert({"TimeShipChangeCell:showShipTip", text});
}

class TimeShipStage final : public DrawStage {
 public:
  // The stage fills itself here, so it has content before anyone calls refresh on it.
  explicit TimeShipStage(const Context& context) : DrawStage(context) { refresh(); }

  void refresh() override {
    const auto parts = timeShipParts(state());
    const auto carrier = finestCarrier(timeCarrier(state()));
    // Without a carrier the content stays as it was; after the constructor that means none has
    // been set.
    if (!carrier) return;
    // The held counts tell nothing before the detail has arrived, so the parts count as incomplete
    // until then. Afterwards every part needs its full count: 4 held of 5 keeps the button
    // blocked. An empty list would pass all_of, so hasDetail is the only guard in that case.
    const bool isComplete = state().hasDetail && std::ranges::all_of(parts, [&](auto& part) {
                              return state().value(part.id) >= part.count;
                            });
    // Only the id is captured, because the carrier found above is gone when refresh returns, while
    // the button lives on.
    const auto change = [buyId = carrier->row->id] { open(TimeShipChangeMod{timeShip, buyId}); };
    auto assemble = look::button(getLang("activity_1187"), change, {.height = 48, .width = 150});
    assemble->setName("assemble");
    if (!isComplete) block(*assemble, getLang("activity_parts_missing"));
    blockAfterEnd(*assemble, timeShip);
    auto card = shipCard(carrier->data, 100);
    card->setLevel("");
    card->setName("timeShip");
    // The tap handler takes a copy of the carrier for the same reason.
    onTap(*card, [ship = *carrier] { showCarrier(ship); });
    auto points = getLang("activity_1189", colored(amountText(state().param(3)), COLOR_5));
    auto name = make<Label>(getLang(carrier->row->name),
                            look::bodyText(19, getQualityColor3b(carrier->row->color)));
    auto names = column({.gap = 4, .across = Align::Start, .width = 170},
                        {make<Label>(getLang("activity_1188"), look::titleText(22)), name});
    setContent(
        column({.gap = 12}, {row({.gap = 14}, {card, names, assemble}), puzzle(*carrier, parts),
                             richText(points, look::outlinedText(19)),
                             richText(getLang("activity_1556"), look::quietText(16, COLOR_1))}));
  }

 private:
  // A tile for each part. Those that are missing hide their share of the picture.
  NodeRef puzzle(const Carrier& carrier, const std::vector<ItemCount>& parts) {
    // Three tiles of 138 and two gaps of 2 make the picture 418 wide, and as high.
    constexpr int columns = 3;
    constexpr float tile = 138, gap = 2, whole = columns * tile + (columns - 1) * gap;
    auto picture = make<Node>(Size{whole, whole});
    const Point middle{whole / 2, whole / 2};
    const int quality = carrier.row->color;
    picture->add(make<Sprite>(look::spotlight(quality, {whole, whole}))->setPosition(middle));
    picture->add(make<Sprite>(look::shipPicture(look::UnitKind::Carrier, quality, whole * 0.94f))
                     ->setPosition(middle));
    // Tiles fill the rows from left to right and from the top down, while y grows upward. Tile 0
    // has its corner at (0, 280), tile 4 at (140, 140) and tile 8 at (280, 0). Nine parts cover
    // the picture exactly; a tenth would lie below it.
    for (std::size_t i = 0; i < parts.size(); ++i) {
      const auto held = state().value(parts[i].id);
      const Point corner{float(i % columns) * (tile + gap),
                         whole - tile - float(i / columns) * (tile + gap)};
      auto count = look::pill({make<Label>(grouped(held), look::bodyText(17))}, 25);
      // One held piece is enough to lift the dark cover and the icon from a tile. The trade asks
      // for more, namely part.count of each, so a picture that is wholly uncovered may still have
      // its button blocked.
      auto cell =
          stack({.width = tile, .height = tile},
                {held > 0 ? nullptr : grow(make<Fill>(Size{}, look::palette::abyss.fade(0.82))),
                 held > 0 ? nullptr : brassIcon(itemThing(parts[i].id).icon, 60),
                 grow(row({.padding = 4, .along = Align::End, .across = Align::End}, {count}))});
      cell->giveSize({tile, tile});
      // The corner worked out above is the lower left one, hence the anchor at zero.
      cell->setAnchor(0, 0)->setPosition(corner);
      // Layer 1 keeps the tiles over the spotlight and the ship.
      picture->add(cell, 1);
    }
    return look::panel({.padding = 6}, {picture}, look::picture::PanelKind::Brackets);
  }
};

// The points stand above the list, since all articles cost nothing else.
NodeRef article(const Context& context, const Pack& pack) {
  // Only the first article of the pack is shown and named, so a pack must hold at least one.
  const Thing thing = itemThing(pack.goods[0].id), points = itemThing(timePoint);
  auto button = buyButton(context, offersOf(context.state), pack);
  // The price is read only while the pack can be bought. It is the first entry of pack.price,
  // drawn with the icon and colour of the points.
  if (!pack.isSoldOut())
    button->setPrice(amountText(pack.price[0].count), points.icon,
                     getQualityColor3b(points.quality), pack.lacksHeldItems());
  auto texts =
      column({.gap = 6, .across = Align::Start},
             {make<Label>(thing.name, look::bodyText(20, getQualityColor3b(thing.quality))),
              limitLine(pack)});
  return look::listRow({itemIcon(pack.goods[0]), grow(texts), button});
}

const ViewRow view(timeShip, {.stage = stageOf<TimeShipStage>, .packRow = article});

// The carriers that could be traded, those at home first.
NodeRef tradeRow(const ShipData& ship, const TimeShipChangeMod& mod) {
  const auto carrier = the<ShipManager>().carrier(ship.index);
  // An index that gives no carrier gets no row.
  if (!carrier) return nullptr;
  auto pieces = row({.gap = 4}, {});
  for (const auto piece : ship.weaponList) pieces->add(itemIcon({piece}, 44));
  // Status 0 means at home. Any other status turns the button gray and adds the tag, and
  // askToTrade checks the same status again.
  const bool isAway = ship.status != 0;
  auto trade = look::button(getLang("activity_1191"),
                            [index = ship.index, mod] {
                              // The data are fetched at the tap and not when the row was built,
                              // since the ship may have changed in the meantime. If it is gone,
                              // nothing opens.
                              if (const auto* now = the<ShipManager>().getShipDataByIndex(index))
                                open(ShipExchangeMod{*now, mod.buyId, mod.actId});
                            },
                            {.width = 110});
  trade->setName("trade" + std::to_string(ship.index));
  trade->setGray(isAway);
  // A carrier that is already of the offered kind cannot be traded for itself.
  if (ship.id == mod.buyId) block(*trade, getLang("activity_time_ship_held"));
  blockAfterEnd(*trade, mod.actId);
  auto card = shipCard(ship, 96);
  onTap(*card, [shown = *carrier] { showCarrier(shown); }, {.through = true});
  return infoRow(
      {.left = card,
       .title = coloredName(*carrier),
       .text = getLang("ship_lv_power", ship.level, formatNumber(double(getShipPower2(*carrier)))),
       .under =
           column({.gap = 6, .across = Align::Start},
                  {pieces, isAway ? look::festive::tag(getLang("ship_away"), look::ButtonKind::Red)
                                  : nullptr}),
       .right = trade});
}

NodeRef tradeList(const TimeShipChangeMod& mod) {
  Nodes rows;
  // Each ship goes through tradeRow in the order that the manager gives.
  for (const auto& ship : the<ShipManager>().getShipDatasInOrder(ShipManager::Order::HomeFirst))
    rows.push_back(tradeRow(ship, mod));
  return scrollBeyond(760, section(std::move(rows)));
}

// A notice about ships rebuilds the list, so status, level and power in the rows follow it.
const auto choosing = sheetWindow<TimeShipChangeMod>(
    {.title = "activity_1190", .content = tradeList, .refreshOn = messages<ShipInfoNotify>()});

// The two names arrive as finished, coloured texts. The handlers keep a copy of mod, as they run
// long after this function has returned.
void askToTrade(const ShipExchangeMod& mod, const std::string& from, const std::string& to) {
  ask({.name = "ShipExchangeModule:onTrade",
       .text = getLang("time_ship_question", from, to),
       .still =
           [mod] {
             // The question holds only as long as the ship under this index exists, has the same
             // id as when it was picked and is at home. The id matters because a trade changes the
             // kind of ship behind an index.
             const auto* now = the<ShipManager>().getShipDataByIndex(mod.shipData.index);
             return now && now->id == mod.shipData.id && now->status == 0;
           },
       .yes =
           [mod] {
             // The request names the ship by its index, along with the activity. The id of the
             // wanted carrier is not sent.
             requestOnce<ActTimeShipPurchaseRsp>(
                 ActTimeShipPurchaseReq{mod.shipData.index, 0, mod.actId});
           }});
}

// What becomes of the chosen carrier.
NodeRef tradeSheet(const ShipExchangeMod& mod) {
  // The sheet draws the ship as the manager knows it now, not the copy in mod, so a refresh shows
  // current values.
  const auto old = the<ShipManager>().carrier(mod.shipData.index);
  const auto* kind = ShipManager::getShipCfgById(mod.toId);
  // There is nothing to compare if the old ship is gone or the new kind is unknown.
  if (!old || !kind) return nullptr;
  // The new carrier is worked out here for display only. tradedFor derives its data from the new
  // kind and the old ship, and the warships of the old one are put under it, so both power figures
  // are reckoned with the same escort.
  const auto next = carrierOf(tradedFor(*kind, old->data), old->warships);
  // Both halves come from one function and one width, so that they stand evenly beside the
  // chevrons.
  const auto side = [](const Carrier& ship) {
    return column({.gap = 8, .width = 220},
                  {shipCard(ship.data, 128), richText(coloredName(ship), look::bodyText(20)),
                   powerFigure(shipStrength(ship))});
  };
  auto trade = wideButton(
      "activity_1191",
      [mod, from = coloredName(*old), to = coloredName(*next)] { askToTrade(mod, from, to); });
  trade->setName("trade");
  blockAfterEnd(*trade, mod.actId);
  return sheet(
      {row({.gap = 14}, {side(*old), make<Sprite>(look::picture::chevrons()), side(*next)}),
       note(getLang("time_ship_keeps")), row({trade})});
}

const auto trading = sheetWindow<ShipExchangeMod>(
    {.title = "activity_1190", .content = tradeSheet, .refreshOn = messages<ShipInfoNotify>()});

}  // namespace
}  // namespace kite::activity
