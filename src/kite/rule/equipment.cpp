/*
 * Works out what worn equipment and collections add to the commander's properties, and answers
 * questions about holes, stones and raised quality. equipmentBonuses leads the way: it takes each
 * worn piece with its stones, then each suit in the table, then the tiers that were activated in
 * collections. The results are strung together without merging, so one property can appear in
 * several entries. Everything is read from the tables and the arguments, and the sole state kept
 * is the index behind suitSize.
 */
#include "kite/rule/equipment.h"

#include <algorithm>

#include "kite/config/table_index.h"
#include "kite/rule/rates.h"

namespace kite {
namespace {

constexpr std::int32_t starRate = 8000;  // of the base value, in 1/10000
constexpr std::int32_t starsToRaise = 6, upgradesToRaise = 50;

// The quality picks the column and counts from 1. Anything outside the table adds 0, also a
// quality of 0, whose index wraps beyond every size.
std::int32_t upgradeRate(const EquipTableCfg& row, std::int32_t upgrades) {
  const auto* level = config<EquipQianghuaCfg>().find(upgrades);
  const auto quality = std::size_t(row.pinzhi) - 1;
  return level && quality < level->value.size() ? level->value[quality] : 0;
}

void add(std::vector<ItemCount>& sum, const std::vector<ItemCount>& more) {
  sum.insert(sum.end(), more.begin(), more.end());
}

// Adds just the lines that the worn pieces have reached. Raised pieces count for the normal steps
// as well, since they are worn pieces of the suit like the others.
void addSuit(std::vector<ItemCount>& sum, const TaozhuangCfg& suit, const Worn& worn) {
  const auto count = suitWorn(suit.id, worn);
  const auto raised = std::count_if(worn.begin(), worn.end(), [&](const auto& entry) {
    const auto* row = config<EquipTableCfg>().find(entry.second.itemId);
    return row && row->tztype == suit.id && raisedQuality(entry.second) != 0;
  });
  for (std::size_t at = 0; at < suit.jihuoshuxing.size(); ++at) {
    const auto& normal = suit.jihuoshuxing[at];
    // Matches the two lists by position. If the normal step needs 4 pieces and the raised one too,
    // four worn pieces with three raised give the normal value; the fourth raised piece brings the
    // higher one.
    const bool isRaised =
        at < suit.shengpinjihuoshuxing.size() && suit.shengpinjihuoshuxing[at].needs <= raised;
    if (normal.needs <= count)
      sum.push_back(
          {normal.property, isRaised ? suit.shengpinjihuoshuxing[at].value : normal.value});
  }
  // These bonuses ask for the whole suit, with each piece at the given stars: in a suit of six,
  // five pieces with enough stars give nothing.
  for (const auto& [property, value, stars] : suit.qianghuashuxing)
    if (suitWorn(suit.id, worn, stars) >= suitSize(suit.id)) sum.push_back({property, value});
}

}  // namespace

// The first hole is number 1. Numbers outside the list, 0 among them, count as Closed.
std::int32_t holeOf(const ItemData& piece, std::int32_t hole) {
  const auto at = std::size_t(hole) - 1;
  return at < piece.extList2.size() ? piece.extList2[at] : Closed;
}

bool stoneFits(std::int32_t stone, std::int32_t part, std::int32_t hole) {
  const auto* row = config<EquipStoneCfg>().find(stone);
  return row && std::any_of(row->InlayPos.begin(), row->InlayPos.end(), [=](const auto& place) {
           return place.part == part && place.hole == hole;
         });
}

// Searches the whole table for a stone one level up whose first property is the same; further
// properties are not compared.
std::int32_t nextStone(std::int32_t stone) {
  const auto* now = config<EquipStoneCfg>().find(stone);
  if (!now || now->Property.empty()) return 0;
  for (const auto& row : config<EquipStoneCfg>())
    if (row.Level == now->Level + 1 && !row.Property.empty() &&
        row.Property[0].id == now->Property[0].id)
      return row.id;
  return 0;
}

Needs stonePrice(std::int32_t stone) { return needsOf({{stone, 2}}); }

std::int32_t raisedQuality(const ItemData& piece) {
  return piece.extList1.empty() ? 0 : piece.extList1[0];
}

bool mayRaiseQuality(const ItemData& piece) {
  return raisedQuality(piece) == 0 && piece.level >= starsToRaise && piece.diy >= upgradesToRaise;
}

// The order matters: a raised quality first swaps the base value, then the rate multiplies it, and
// the extra bonuses come last and unmultiplied. At one star and no upgrades a base of 50 becomes
// 90.
std::vector<ItemCount> pieceBonuses(const ItemData& piece) {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  if (!row) return {};
  const bool isRaised = raisedQuality(piece) != 0;
  const auto rate = 10000 + starRate * piece.level + upgradeRate(*row, piece.diy);
  std::vector<ItemCount> bonuses = row->shuxing0;
  for (auto& [property, value] : bonuses) {
    const auto raised = std::find_if(row->shengpinaddshuxing.begin(), row->shengpinaddshuxing.end(),
                                     [id = property](const auto& bonus) { return bonus.id == id; });
    if (isRaised && raised != row->shengpinaddshuxing.end()) value = raised->count;
    value = part(value, rate, Round::Nearest);
  }
  if (isRaised) add(bonuses, row->shengpinextrashuxing);
  return bonuses;
}

// Counts the table's rows of the suit, which equals its number of parts as long as it has one
// piece for each.
std::int32_t suitSize(std::int32_t suit) {
  static TableIndex<EquipTableCfg> suits{{.group = &EquipTableCfg::tztype}};
  return std::int32_t(suits[suit].size());
}

// With the default of 0 stars it counts the worn pieces of the suit whatever their stars.
std::int32_t suitWorn(std::int32_t suit, const Worn& worn, std::int32_t stars) {
  return std::int32_t(std::count_if(worn.begin(), worn.end(), [=](const auto& entry) {
    const auto* row = config<EquipTableCfg>().find(entry.second.itemId);
    return row && row->tztype == suit && entry.second.level >= stars;
  }));
}

std::vector<ItemCount> equipmentBonuses(const Worn& worn,
                                        const std::vector<EquipCollect>& collections) {
  std::vector<ItemCount> sum;
  for (const auto& [part, piece] : worn) {
    add(sum, pieceBonuses(piece));
    // Relies on no stone having the id 0 or 1, which stand for a closed and an empty hole.
    for (std::int32_t hole = 1; hole <= equipHoles; ++hole)
      if (const auto* stone = config<EquipStoneCfg>().find(holeOf(piece, hole)))
        add(sum, stone->Property);
  }
  for (const auto& suit : config<TaozhuangCfg>()) addSuit(sum, suit, worn);
  for (const auto& collection : collections) {
    const auto* suit = config<TaozhuangCfg>().find(collection.suitType);
    if (!suit) continue;
    // A tier counts once its state is 1, regardless of what is worn now.
    for (const auto& [property, value, tier] : suit->collectshuxing)
      for (const auto& [key, active] : collection.suitState)
        if (key == tier && active == 1) sum.push_back({property, value});
  }
  return sum;
}

}  // namespace kite
