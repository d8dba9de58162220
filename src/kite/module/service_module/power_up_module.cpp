#include "kite/event/armory/armory.h"
#include "kite/event/service/helper.h"
#include "kite/event/service/rank.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/power_up_manager.h"
#include "kite/manager/service/task_jump.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/rank_board.h"
#include "kite/rule/deed.h"
#include "look/widgets/bar.h"

namespace kite {
namespace {

using namespace engine;

// From which level on the player can follow it.
std::int32_t levelOf(const ZDLpromoteCfg& hint) {
  if (hint.deed == Deed::EquipmentStrengthened) return CommanderEquipManager::getFirstLevel();
  return jumpNumbers(hint.gomod, 2)[1];
}

NodeRef hintRow(const ZDLpromoteCfg& hint) {
  const auto* entry = the<PowerUpManager>().getPowerUpInfo(hint.id);
  const double value = entry ? double(entry->curValue) : 0;
  // Breakthroughs of the commander don't count: most of these things end where levels do.
  const double aim = std::max(1.0, std::ceil(hint.perLevel * double(role().dengJi)));
  const auto kind = value >= aim       ? look::BarKind::Green
                    : value >= aim / 2 ? look::BarKind::Yellow
                                       : look::BarKind::Red;
  return infoRow({.left = look::item(3, hint.icon),
                  .title = getLang(hint.name),
                  .under = look::bar({kind, 350}, std::min(value, aim), aim,
                                     formatNumber(value) + " / " + formatNumber(aim)),
                  .right = look::button(getLang("kit_go"),
                                        [id = hint.id] { PowerUpManager::goToModeleById(id); },
                                        {.kind = look::ButtonKind::Blue, .width = 116})});
}

// Units of the advanced catalog are marked; the others could be replaced by better ones.
NodeRef troopPlace(const WeaponRecord& place) {
  const auto* unit = ArmoryManager::getWeaponCfgById(place.id);
  if (!unit) {
    auto empty = look::freePlace();
    onTap(*empty, [] { open(ArmoryMod{.id = the<BuildManager>().getNewMaxArmoryId()}); });
    return empty;
  }
  auto icon = itemIcon({place.id, place.amount});
  if (ArmoryManager::boolWeaponOrder(2, *unit)) icon->setRibbon(getLang("powerUp_advanced"));
  return icon;
}

NodeRef content() {
  auto& hints = the<PowerUpManager>();
  Nodes parts{infoRow({.left = look::item(5, "power-lightning"),
                       .title = colored(getLang("powerUp_power", role().zhanDouLi), COLOR_5),
                       .text = getLang("rank_my_rank", rankText(hints.getPowerRank())),
                       .right = look::button(getLang("rank_title"), [] { open(RankMod{}); },
                                             {.kind = look::ButtonKind::Blue, .width = 150})}),
              row({grow(note(getLang("powerUp_help"))),
                   helpButton("PowerUpModule:power", "main_power_text")})};
  const auto addHints = [&](std::int32_t type, const char* title) {
    parts.push_back(look::sectionHead(getLang(title)));
    for (const auto* hint : hints.getPowerUpCfg(type))
      if (the<RoleManager>().getLevel() >= levelOf(*hint)) parts.push_back(hintRow(*hint));
  };
  addHints(1, "powerUp_commander");
  Nodes places;
  for (const auto& place : PowerUpManager::getTroop()) places.push_back(troopPlace(place));
  parts.push_back(look::sectionHead(getLang("powerUp_troop")));
  parts.push_back(row({.padding = {8, 6}, .along = Align::Fill}, std::move(places)));
  addHints(2, "powerUp_forces");
  return section(std::move(parts));
}

const auto window = dataWindow<PowerUpMod>(
    {.title = "powerUp_title",
     .tabs = {{.label = "powerUp_title",
               .page = scrollPage(content),
               .chosen = [] { the<PowerUpManager>().PowerPromoteReqInfoList(); }}},
     .refreshOn = messages<PowerPromoteRsp, PlayerAttrNotify>()},
    {.number = 706});

}  // namespace
}  // namespace kite
