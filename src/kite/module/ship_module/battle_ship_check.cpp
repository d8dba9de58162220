// The sheet of one warship: the player's own, to be shared, or one that somebody has shared.
#include "kite/event/ship/ship.h"
#include "kite/kit/parts/rows.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/ship/battle_ship_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/module/share_chooser.h"
#include "kite/module/sheet_window.h"
#include "kite/module/ship_module/battle_ship_tabs.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/module/showcase.h"

namespace kite {
namespace {

// Levels are clamped to 0 through this before use, since a shared link can carry another number:
// 1200 is shown as 999.
constexpr std::int32_t highestLevel = 999;

// Packs the warship for a chat link. The quality is read without a check, so the id must have a
// config; warshipSheet makes its share button only after it has found one.
Share shareOfWarship(const BattleShipCheckMod& mod) {
  const auto& ship = mod.info;
  std::vector<SpanValue> squadrons;
  // Each squadron becomes three fields: its id, 1 or 0 for complete, and a 0 that fills the third
  // place. Squadron 3 complete and squadron 5 not give "3&1&0&5&0&0", and the link reader below
  // steps through the list by the same three.
  for (const auto& [squadron, isComplete] : mod.combinateList)
    squadrons.insert(squadrons.end(), {squadron, int(isComplete), 0});
  return shareOf({GameDef::SHARE_TYPE_30,
                  {ship.id, ship.lv, BattleShipManager::getZhanJianCfg(ship.id)->pinzhi, ship.index,
                   ship.shipIdx, SpanValue::raw(joinFields(squadrons, '&'))}});
}

// The warship's skill, or the level that brings one.
engine::NodeRef skillLine(const ZhanjianCfg& ship, std::int32_t level) {
  // A level past the end of the skill table uses the last entry: with 10 entries, level 12 reads
  // entry 9.
  if (const auto* skill = warshipSkill(ship, std::min(level, std::int32_t(ship.skill.size()) - 1)))
    return condition(getLang(skill->name) + ": " + propertyText(skill->xiaoguo), true);
  // Without a skill yet, the search goes up from the present level, and the first level that has
  // one is named as a condition still unmet.
  for (std::int32_t next = level; next < std::ssize(ship.skill); ++next)
    if (const auto* skill = warshipSkill(ship, next))
      return condition(getLang("warship_skill_at", getLang(skill->name), next), false);
  return nullptr;
}

// Returns null for an unknown warship, which makes the sheet window close instead of showing an
// empty sheet.
engine::NodeRef warshipSheet(const BattleShipCheckMod& mod) {
  const auto* row = BattleShipManager::getZhanJianCfg(mod.info.id);
  if (!row) return nullptr;
  const auto level = std::clamp(mod.info.lv, 0, highestLevel);
  Nodes parts{presented(row->pinzhi, warshipIcon(row, level, 116), getLang(row->name))};
  for (const auto& [property, value] : getParsePropArr(*row, level))
    parts.push_back(propertyLine(property, double(value)));
  parts.push_back(skillLine(*row, level));
  // Squadrons that the config doesn't know are left out, which can happen to ids read from a link.
  for (const auto& [id, isComplete] : mod.combinateList)
    if (const auto* squadron = config<JianduiCfg>().find(id))
      parts.push_back(condition(getLang(squadron->name), isComplete));
  // A sheet opened from a link offers no further sharing. The button keeps its own copy of mod, as
  // it is pressed after this function has returned.
  if (!mod.isShareChat)
    parts.push_back(dialogButton("common_10024", [mod] {
      showShareChooser(the<BattleShipManager>(), shareOfWarship(mod));
    }));
  return sheet(std::move(parts));
}

// Nothing is given to refresh on, so the sheet is made once for each load and shows the warship as
// it was then.
const auto window =
    sheetWindow<BattleShipCheckMod>({.title = "ship_warships", .content = warshipSheet});

// 160, id, name, level, quality, slot, carrier, "squadron&complete&value&..."
const ChatLinkRow link{'E', 160, [](const ChatLink& shared) {
                         BattleShipCheckMod mod{.info = {.shipIdx = shared.value(7),
                                                         .index = shared.value(6),
                                                         .id = shared.value(2),
                                                         .lv = shared.value(4)},
                                                .isShareChat = true};
                         const auto squadrons = shared.list(8, '&');
                         // Positions in the list count from 1. With six fields the loop stops at 1
                         // and 4, taking the id there and the flag right after it; the third field
                         // is skipped.
                         for (std::size_t at = 1; at <= squadrons.size(); at += 3)
                           mod.combinateList[squadrons.value(at)] = squadrons.value(at + 1) == 1;
                         // A link with an unknown warship id opens nothing.
                         if (BattleShipManager::getZhanJianCfg(mod.info.id))
                           open(std::move(mod), Reopen::Yes);
                       }};

}  // namespace

// Collects the squadrons that this kind of warship belongs to, and whether each is complete where
// the ship is now. Complete takes three things: the ship has a carrier, that carrier's zuhe lists
// the squadron, and the warships aboard make it active. Without a carrier each squadron shows as
// incomplete.
void showWarship(const WarShipInfo& ship) {
  BattleShipCheckMod mod{.info = ship};
  const auto carrier = the<ShipManager>().carrier(ship.shipIdx);
  for (const auto& squadron : config<JianduiCfg>()) {
    if (std::ranges::count(squadron.zucheng, ship.id) == 0) continue;
    mod.combinateList[squadron.id] =
        carrier && std::ranges::count(carrier->row->zuhe, squadron.id) > 0 &&
        getCombinateIsActivity(squadron.zucheng, carrier->warships).active;
  }
  open(std::move(mod), Reopen::Yes);
}

}  // namespace kite
