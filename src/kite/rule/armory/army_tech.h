#pragma once
#include "kite/config/armory/army_tech.h"
#include "kite/rule/need.h"
#include "kite/rule/property_sum.h"

namespace kite {

inline constexpr std::int32_t techSlots = 6;

// What a player has learned and equipped of war-industry technology.
struct ArmyTechState {
  std::map<std::int32_t, std::int32_t> levels;  // by skill
  std::map<std::int32_t, std::int32_t> slots;   // skills, by tree * 10 + slot

  struct Place {
    std::int32_t treeId = 0, pos = 0;
  };
  struct Points {
    std::int32_t current = 0, most = 0;
  };

  std::int32_t levelOf(std::int32_t skill) const;
  std::int32_t skillIn(std::int32_t tree, std::int32_t slot) const;  // 0: the slot is empty
  std::optional<Place> placeOf(std::int32_t skill) const;
  void equip(std::int32_t tree, std::int32_t slot, std::int32_t skill);  // 0 empties the slot

  bool meetsPrerequisites(std::int32_t skill, std::int32_t level) const;
  bool isOpen(const JG_kejishuCfg& tree) const;
  bool hasReached(std::int64_t techKey) const;  // skill * 100 + level
  Points pointsOf(std::int32_t tree) const;
  // The skills that may stand in a slot which holds `held` now: at most one of each kind.
  std::vector<std::int32_t> candidates(std::int32_t tree, std::int32_t held) const;
  void addTo(PropertySum& sum) const;
};

const jungongKJCfg* techLevelRow(std::int32_t skill, std::int32_t level);

struct TechAchievement {
  std::int32_t points = 0;
  std::string title;  // text key
  std::vector<std::int32_t> units;
  std::vector<ItemCount> bonus;
};
// Always three; one that the tree does not have needs 0 points.
std::vector<TechAchievement> achievementsOf(const JG_kejishuCfg& tree);
// The text key of the title that so many points earn; it may be empty.
std::string achievementTitle(const JG_kejishuCfg& tree, std::int32_t points);

// The resources, and last the consumed units, for so many reformed units.
Needs reformCost(const JG_gaizhuangCfg& recipe, std::int64_t amount);

}  // namespace kite
