#pragma once
#include <cstdint>

#include "kite/config/bag/item.h"
#include "kite/message/bag/bag.h"
#include "kite/message/error.h"
#include "kite/message/role/role.h"

namespace kite {

// Items that rules know by name.
namespace GameDef {
enum Item : std::int32_t {
  ITEM_FREE_SPEEDUP = 20000000,  // no item: the free end of a building's timer
  ITEM_GOLD = 20000001,
  ITEM_GEM,
  ITEM_IRON,
  ITEM_PETROLEUM,
  ITEM_COPPER,
  ITEM_SILICON,
  ITEM_EXPERIENCE,
  ITEM_ENERGY,
  ITEM_MEDAL = 20000010,
  ITEM_JUNTUAN_GONGXIAN = 20000014,  // contribution to the corps

  ITEM_ENERGY_1 = 24000011,  // drinks
  ITEM_ENERGY_2,
  ITEM_ENERGY_3,
  ITEM_MIGRATE_TEAM,  // to the area of the corps
  ITEM_MIGRATE_TEAM_LIMIT_LV,
  ITEM_MIGRATE_RANDOM,
  ITEM_VIP_TIYANKA = 24000019,
  ITEM_RENAME = 24000098,
  ITEM_NEWPLAYER,  // the name card of newcomers
};
}  // namespace GameDef

// An item that is an attribute of the player and never lies in a bag.
struct ResourceItem {
  std::int32_t itemId;
  std::int64_t Role::* attribute;
  std::int32_t shortage;  // what the server refuses with
};
inline constexpr ResourceItem resourceItems[] = {
    {GameDef::ITEM_GOLD, &Role::jinBi, Code::NoGold},
    {GameDef::ITEM_GEM, &Role::baoShi, Code::NoGems},
    {GameDef::ITEM_IRON, &Role::tie, Code::NoIron},
    {GameDef::ITEM_PETROLEUM, &Role::you, Code::NoPetroleum},
    {GameDef::ITEM_COPPER, &Role::tong, Code::NoCopper},
    {GameDef::ITEM_SILICON, &Role::gui, Code::NoSilicon},
    {GameDef::ITEM_ENERGY, &Role::nengLiang, Code::NoEnergy},
    {GameDef::ITEM_EXPERIENCE, &Role::jingYan, Code::NoExperience},
};
constexpr const ResourceItem* resourceItem(std::int32_t itemId) {
  for (const auto& resource : resourceItems)
    if (resource.itemId == itemId) return &resource;
  return nullptr;
}

constexpr bool isBaseResource(std::int32_t itemId) {
  return itemId >= GameDef::ITEM_GEM && itemId <= GameDef::ITEM_SILICON;
}

// What a new name costs: the card of a newcomer goes first, up to its level.
std::int32_t nameCard(std::int64_t level, auto owns) {
  const auto* card = config<DaoJbiaoCfg>().find(GameDef::ITEM_NEWPLAYER);
  return card && level <= card->lv_2 && owns(card->id) ? card->id : GameDef::ITEM_RENAME;
}

// What a box lets the player choose from: each is the entry of that place in its package.
struct BoxChoice {
  std::string name;  // text key
  Bounds bounds;
  bool open = true;
};
struct BoxChoices {
  enum class By : std::uint8_t { Nothing, Days, Level } by = By::Nothing;
  std::vector<BoxChoice> choices;
};
BoxChoices boxChoices(const DaoJbiaoCfg& box, std::int64_t level, std::int32_t openDays);

}  // namespace kite
