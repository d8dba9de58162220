/*
 * Builds the tab that lists the player's marches, the carriers ready to go, the next slot to
 * unlock and the garrison troop. Two builder functions, one for each section, are handed to the
 * scroll page and read the managers afresh whenever they run. They hold no state, so whatever
 * changes on screen has to come from the managers. The page itself registers the messages after
 * which the sections are out of date, and opens the detail view when an answer to its own question
 * arrives.
 */
#include "kite/module/troop_module/march/army_action_page.h"

#include "kite/game/answers.h"
#include "kite/kit/screen/jump.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/role/role.h"
#include "kite/module/node_page.h"
#include "kite/module/troop_module/line_up.h"
#include "kite/rule/ship/ship.h"
#include "kite/rule/world/raid.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

NodeRef berth(NodeRef picture, const std::string& title, const std::string& text,
              NodeRef button = nullptr) {
  constexpr float textWidth = 300;
  auto style = look::quietText();
  style.width = textWidth;
  return look::panel({.padding = {16, 12}, .across = Align::Fill},
                     {row({.gap = 18}, {stack({.width = 240, .height = 130}, {std::move(picture)}),
                                        grow(column({.gap = 8, .across = Align::Start},
                                                    {richText(title, look::bodyText(21)),
                                                     richText(text, style), std::move(button)}))})},
                     look::picture::PanelKind::Brackets);
}

// A carrier in port, where the next march can start.
NodeRef idleBerth(const ShipData& ship, const char* buttonKey) {
  // A ship id that the table does not know gives no berth at all.
  const auto* cfg = ShipManager::getShipCfgById(ship.id);
  if (!cfg) return nullptr;
  const auto name = subColorStr(ShipManager::getShipName(*cfg, ship.name, ship.grade));
  return berth(carrierPicture(*cfg, 230), colored(name, getQualityColor3b(cfg->color)),
               getLang(ship.status == 0 ? "world_carrier_home" : "world_carrier_away"),
               look::button(getLang(buttonKey), [] { go({.scene = WORLD_SCENE}); },
                            {.kind = look::ButtonKind::Blue, .width = 170}));
}

// The level that brings another slot; 0: none does.
std::int32_t levelOfNextSlot() {
  const auto& now = the<RoleManager>().getRoleUpLevelCfg();
  // The first row above the player's level with more slots wins, so this relies on the table being
  // in ascending order. With 2 slots now and rows of 2, 3 and 3 above, it returns the level of the
  // first 3.
  for (const auto& row : config<ShengJiCfg>())
    if (row.id > now.id && row.xingJunDL > now.xingJunDL) return row.id;
  return 0;
}

// The next slot, and what unlocks it; nothing once the player has them all.
NodeRef lockedBerth() {
  const auto level = levelOfNextSlot();
  const auto vip = VipManager::getNextVipOpen(MarchPlaces);
  if (level == 0 && vip == 0) return nullptr;
  // Past the check above at least one way is open. Level 0 with VIP 5 names only the VIP rank,
  // level 30 with VIP 0 only the level, and two non-zero values name both.
  const auto text = level == 0 ? getLang("troop_slot_vip", vip)
                    : vip == 0 ? getLang("common_10082", level)
                               : getLang("troop_slot_level_or_vip", level, vip);
  return berth(brassIcon("padlock", 84), getLang("troop_next_slot"), text);
}

NodeRef slotsLine(const char* captionKey, std::int64_t busy, std::int64_t all, NodeRef hint,
                  NodeRef help = nullptr) {
  // The count turns amber as soon as nothing is free, as at 3 of 3.
  return row({.gap = 10, .height = 44},
             {make<Label>(getLang(captionKey), look::bodyText(20)),
              make<Label>(getLang("troop_1012", busy, all),
                          look::bodyText(20, busy >= all ? look::palette::amber : COLOR_2)),
              space(), std::move(hint), std::move(help)});
}

std::vector<ShipData> carriers() {
  return the<ShipManager>().getShipDatasInOrder(ShipManager::Order::HomeFirst);
}

NodeRef marchSlots() {
  const auto troops = the<WorldManager>().marches.getTroopsByDeparture();
  const auto slots = the<ShipManager>().getTotalXingJunNum();
  Nodes rows;
  for (const auto& troop : troops) rows.push_back(marchRow(troop));
  // Only marches are in the rows so far, so their number is the number of slots in use. With 3
  // slots, 2 marches and 2 carriers at home, one idle berth is added and the second carrier is
  // left out.
  for (const auto& ship : carriers())
    if (ship.status == 0 && std::ssize(rows) < slots) rows.push_back(idleBerth(ship, "troop_1014"));
  const bool hasBothWays = levelOfNextSlot() > 0 && VipManager::getNextVipOpen(MarchPlaces) > 0;
  auto hint = hasBothWays ? richText(getLang("troop_1013"), look::quietText(16)) : nullptr;
  // The caption goes in front only now; added earlier, it would count as a slot in the loop above.
  rows.insert(rows.begin(), slotsLine("troop_1011", std::ssize(troops), slots, std::move(hint)));
  rows.push_back(lockedBerth());
  if (troops.empty()) rows.push_back(note(getLang("army_marches_hint")));
  return section(std::move(rows));
}

NodeRef garrisonSlot() {
  const auto& troop = the<WorldManager>().marches.getGarrisonTroop();
  // A garrison entry with id 0 stands for no troop.
  const bool isBusy = troop && troop->id != 0;
  const auto ships = carriers();
  NodeRef shown;
  if (isBusy) {
    shown = marchRow(*troop);
  } else if (std::ssize(ships) > the<ShipManager>().getTotalXingJunNum()) {
    // Reached only when there are more carriers than march slots, as with 4 carriers and 3 slots.
    // The order puts carriers at home first, so the last one is the least likely to be needed for
    // a march.
    shown = idleBerth(ships.back(), "world_troop7");
  }
  auto hint = the<RoleManager>().getLevel() < garrisonSlotLevel
                  ? richText(getLang("troop_1021"), look::quietText(16))
                  : nullptr;
  // The flag serves as the count here: 0 of 1, or 1 of 1.
  return section({slotsLine("troop_1020", isBusy, 1, hint,
                            helpButton("ArmyActionPage:onInfoClick", "garrisonstips")),
                  shown});
}

class ArmyActionPage final : public ScrollPage {
 public:
  ArmyActionPage() : ScrollPage(marchSlots, garrisonSlot) {}

 private:
  void registerAll() override {
    refreshOn<TaskTroopRsp, TaskTroopNotify, ShipInfoNotify, CorpsMineListNotify,
              PlayerAttrNotify>();
    // The answer is opened only if this page asked, because other places can ask for the same
    // details.
    on<TaskTroopDetailRsp>(ifAskedHere(
        [](auto& answer) { open(ArmyActionInfoView{answer.detailInfo}, Reopen::Yes); }));
  }
};

}  // namespace

std::unique_ptr<BasePage> armyActionPage() { return std::make_unique<ArmyActionPage>(); }

}  // namespace kite
