#pragma once
#include <optional>

#include "kite/config/corps/war.h"
#include "kite/message/corps/war.h"

// What tells the three wars between corps apart, and the rules that both sides apply to them.
namespace kite {

enum CorpsWarKind : std::int32_t { LocalWar = 1, CrossServerWar, ContestWar };
inline constexpr CorpsWarKind corpsWarKinds[] = {LocalWar, CrossServerWar, ContestWar};

constexpr std::int32_t warEventOf(CorpsWarKind war) { return 130 + war; }          // in CalendarCfg
constexpr int warTroopsOf(CorpsWarKind war) { return war == ContestWar ? 3 : 1; }  // per member

// A technology's key is its branch times 1000, plus its level.
inline constexpr std::int32_t warTechBranches = 4, warTechStep = 1000;
std::optional<ZhanZhengKeJiCfg> warTech(CorpsWarKind war, std::int32_t key);
// The branch's key among the learned ones; that of level 0 if there is none.
std::int32_t learnedWarTech(const std::vector<std::int32_t>& learned, std::int32_t branch);
void learnWarTech(std::vector<std::int32_t>& learned, std::int32_t key);

// A troop in the local war costs one in a hundred of its units. This is what a new troop costs
// beyond the last one, by unit type in the order of their first appearance.
std::vector<ItemCount> warEntryFee(const std::vector<WeaponUnit>& troop,
                                   const std::vector<WeaponUnit>& last = {});

enum class WarRewards : std::uint8_t { Corps, Member, Leader };
struct WarRewardBand {
  RankBand ranks;
  std::vector<ItemCount> reward;
  std::string title = {};  // a text key, in place of the ranks
};
std::vector<WarRewardBand> warRewardBands(CorpsWarKind war, WarRewards table);  // may be empty
std::vector<ItemCount> warReward(CorpsWarKind war, WarRewards table, std::int32_t rank);

WeaponFormation formationOf(const CorpsWarTroop& troop);

}  // namespace kite
