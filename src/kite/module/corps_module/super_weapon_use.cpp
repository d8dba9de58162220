// The small windows in which a super weapon is aimed and used, and the alarm of a missile.
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/corps/super_weapon_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/corps_module/super_weapon_row.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/rule/world/world_util.h"

namespace kite {

using namespace engine;

namespace {

std::string nameOf(const SuperWeaponCfg& weapon) {
  return colored(getLang(weapon.name), getQualityColor3b(weapon.color));
}

}  // namespace

// An unknown id gives an empty row instead of failing. A count of 1 is still written out; only 0
// and below leave the icon without a number.
InfoRow superWeaponRow(std::int32_t weaponId, std::int32_t count) {
  const auto* weapon = SuperWeaponManager::getSuperWeaponCfgById(weaponId);
  if (!weapon) return {};
  return {.left = look::item(weapon->color, weapon->icon, count > 0 ? std::to_string(count) : ""),
          .title = nameOf(*weapon),
          .text = getLang(weapon->desc)};
}

namespace {

SuperWeaponManager& weapons() { return the<SuperWeaponManager>(); }

// Searches backwards from effect to weapon. The first weapon in the table with this effect wins,
// and null means that the effect comes from no super weapon.
const SuperWeaponCfg* sourceOf(const PlayerBuff& effect) {
  for (const auto& weapon : config<SuperWeaponCfg>())
    if (weapon.buff == effect.id) return &weapon;
  return nullptr;
}

// The player has one effect of each type at most, so a weapon may end another one's.
void useAtOnce(const SuperWeaponCfg& weapon) {
  const auto send = [id = weapon.id] { weapons().reqUse({id}); };
  // The effect found may have another id than weapon.buff, which is why its own weapon is looked
  // up and compared below.
  const auto* running = the<CommanderManager>().buffs.getSkillBuffInfo(weapon.buff);
  const auto* former = running ? sourceOf(*running) : nullptr;
  const double left = running ? CommanderBuffs::buffLeft(*running) : 0;
  // Asks only when another weapon's effect would be lost. With effect 7 running for 600 more
  // seconds, a weapon of effect 5 asks first, while one of effect 7 is sent at once. So is a
  // weapon when nothing runs, when the time is over or when the effect has another source.
  if (!former || former->buff == weapon.buff || left <= 0) return send();
  ask({.name = "SuperUseItemMod:replace",
       .text = getLang("super_replace_ask", nameOf(weapon), nameOf(*former), formatTime(left)),
       .yes = send});
}

NodeRef atOnceSheet(const SuperUseItemMod& mod) {
  auto button = dialogButton("team_use", [id = mod.id] {
    if (const auto* weapon = SuperWeaponManager::getSuperWeaponCfgById(id)) useAtOnce(*weapon);
  });
  button->setName("useWeapon");
  return sheet(
      {infoRow(superWeaponRow(mod.id)), note(getLang("commander_boostTroopsOut")), button});
}

NodeRef tileSheet(const SuperUsePosMod& mod) {
  // A negative coordinate in the mod means that none was given and leaves the field blank for the
  // player to fill in.
  const auto coordinate = [](const char* hint, std::int32_t value) {
    return textField(hint, value < 0 ? "" : std::to_string(value), 3);
  };
  const auto x = coordinate("super_x", mod.posX), y = coordinate("super_y", mod.posY);
  // Holds the fields themselves, not their text, so it reads what stands in them at the press.
  const auto send = [x, y, id = mod.id] {
    // Text that is empty or has anything but digits, a minus sign included, reads as
    // WORLD_MAX_TILE, the first number off the map. The one comparison below thus refuses bad text
    // and too large numbers alike.
    const auto read = [](const look::EditField& field) {
      const auto& text = field.value();
      const bool isNumber = !text.empty() && text.find_first_not_of("0123456789") == text.npos;
      return isNumber ? std::atoi(text.c_str()) : WorldUtil::WORLD_MAX_TILE;
    };
    if (std::max(read(*x), read(*y)) >= WorldUtil::WORLD_MAX_TILE)
      return showTip("super_no_tile", WorldUtil::WORLD_MAX_TILE - 1);
    weapons().reqUse({id, {WorldUtil::tileToNum(read(*x), read(*y))}});
  };
  return sheet({infoRow(superWeaponRow(mod.id)), row({.gap = 12}, {grow(x), grow(y)}),
                dialogButton("team_use", send)});
}

NodeRef nameSheet(const SuperSearchNameMod& mod) {
  const auto name = textField("member_name_hint", weapons().getLastName(), 12);
  // The field stores this action through setEnter, so it captures a plain reference; a NodeRef
  // here would make the field hold itself.
  const auto send = [&name = *name, id = mod.id] {
    const std::string text = name.value();
    if (text.empty()) return showTip("member_name_hint");
    // Kept for the next opening, when the field starts with it. The empty check comes first, so a
    // blank press does not wipe the remembered name.
    weapons().setLastName(text);
    weapons().reqUse({id, {}, {text}});
  };
  name->setEnter(send);
  return sheet({infoRow(superWeaponRow(mod.id)), name, dialogButton("team_use", send)});
}

NodeRef missileSheet(const SuperQuickUseMod& target) {
  // Can be null when nothing is known at that position; the title then has no name and the request
  // carries anybody as the id.
  const auto base = the<WorldManager>().view.objectAt(target.pos);
  Nodes parts{note(getLang("super_fire_at", base ? base->name : ""))};
  for (const auto& family : weapons().getSuperWeaponBgList()) {
    for (const auto& [id, count] : family.list) {
      const auto* weapon = SuperWeaponManager::getSuperWeaponCfgById(id);
      if (!weapon || weapon->usetype != UsedAsMissile) continue;
      auto line = superWeaponRow(id, count);
      line.right = rowButton(
          "super_fire",
          [id, pos = target.pos, seenId = base ? base->id : anybody] {
            weapons().reqUse({id, {pos}, {}, seenId});
          },
          look::ButtonKind::Red);
      parts.push_back(infoRow(std::move(line)));
    }
  }
  // The note about the target is always the first part, so a size of 1 means that no missile was
  // found. The whole list is then replaced by a hint and a button to the weapon window.
  if (parts.size() == 1) {
    parts = {note(getLang("super_no_missiles")), dialogButton("kit_go", [] {
               open(SuperWeaponMod{});
               closeModule<SuperQuickUseMod>();
             })};
  }
  return sheet(std::move(parts));
}

NodeRef alarmSheet(const MissileAlarmMod& mod) {
  const auto& missile = mod.info;
  // closeModule is handed to the countdown as its end action, so the alarm goes away by itself
  // when the time is up.
  auto countdown = countdownLabel(missile.leftTime, formatTime, closeModule<MissileAlarmMod>);
  countdown->setStyle(look::outlinedText(44, look::palette::red));
  const auto locate = [id = missile.id, target = missile.defId] {
    weapons().reqMissileLocation(id, target);
  };
  return sheet({note(getLang("super_incoming", missile.atkName)), row({countdown}),
                infoRow(superWeaponRow(missile.weaponId)), note(getLang("super_incoming_text")),
                dialogButton("super_locate", locate)});
}

const auto atOnce = sheetWindow<SuperUseItemMod>({.title = "super_use", .content = atOnceSheet});
const auto onTile = sheetWindow<SuperUsePosMod>({.title = "super_use", .content = tileSheet});
const auto onName = sheetWindow<SuperSearchNameMod>({.title = "super_use", .content = nameSheet});
// The bag is requested on opening, and its reply refreshes the sheet. Until then the rows, or the
// hint that there are no missiles, come from what the manager already holds.
const auto quick = sheetWindow<SuperQuickUseMod>({.title = "super_use",
                                                  .content = missileSheet,
                                                  .refreshOn = messages<SuperWeaponBagRsp>(),
                                                  .opened = [](auto&) { weapons().reqBag(); }});
const auto alarm = sheetWindow<MissileAlarmMod>({.title = "super_alarm", .content = alarmSheet});

}  // namespace
}  // namespace kite
