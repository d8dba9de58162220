#include "kite/module/troop_module/march/army_action_page.h"

#include "kite/kit/screen/jump.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/node_page.h"
#include "kite/module/troop_module/line_up.h"
#include "kite/rule/world/raid.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

NodeRef idleRow(const ShipData& ship, const char* buttonKey) {
  const auto* cfg = ShipManager::getShipCfgById(ship.id);
  if (!cfg) return nullptr;
  const auto name = subColorStr(ShipManager::getShipName(*cfg, ship.name, ship.grade));
  return infoRow({.left = carrierPicture(*cfg, 120),
                  .title = colored(name, getQualityColor3b(cfg->color)),
                  .text = getLang(ship.status == 0 ? "world_carrier_home" : "world_carrier_away"),
                  .right = look::button(getLang(buttonKey), [] { go({.scene = WORLD_SCENE}); },
                                        {.kind = look::ButtonKind::Blue, .width = 150})});
}

NodeRef slotsLine(const char* captionKey, std::int64_t busy, std::int64_t all, NodeRef hint,
                  NodeRef help = nullptr) {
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
  for (const auto& ship : carriers())
    if (ship.status == 0 && std::ssize(rows) < slots) rows.push_back(idleRow(ship, "troop_1014"));
  rows.insert(rows.begin(), slotsLine("troop_1011", std::ssize(troops), slots,
                                      richText(getLang("troop_1013"), look::quietText(16))));
  if (troops.empty()) rows.push_back(note(getLang("army_marches_hint")));
  return section(std::move(rows));
}

NodeRef garrisonSlot() {
  const auto& troop = the<WorldManager>().marches.getGarrisonTroop();
  const bool isBusy = troop && troop->id != 0;
  const auto ships = carriers();
  NodeRef shown;
  if (isBusy) {
    shown = marchRow(*troop);
  } else if (std::ssize(ships) > the<ShipManager>().getTotalXingJunNum()) {
    shown = idleRow(ships.back(), "world_troop7");
  }
  auto hint = the<RoleManager>().getLevel() < garrisonSlotLevel
                  ? richText(getLang("troop_1021"), look::quietText(16))
                  : nullptr;
  return section({slotsLine("troop_1020", isBusy, 1, hint,
                            helpButton("ArmyActionPage:onInfoClick", "garrisonstips")),
                  shown});
}

class ArmyActionPage final : public ScrollPage {
 public:
  ArmyActionPage() : ScrollPage(marchSlots, garrisonSlot) {}

 private:
  void registerAll() override {
    refreshOn<TaskTroopRsp, TaskTroopNotify, ShipInfoNotify, CorpsMineListNotify>();
    on<TaskTroopDetailRsp>(
        [](auto& answer) { open(ArmyActionInfoView{answer.detailInfo}, Reopen::Yes); });
  }
};

}  // namespace

std::unique_ptr<BasePage> armyActionPage() { return std::make_unique<ArmyActionPage>(); }

}  // namespace kite
