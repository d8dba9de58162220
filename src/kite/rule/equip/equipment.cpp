/*
 * Values and checks the commander's equipment from the config tables: what a piece, its stones, a
 * worn suit and a collection give, and what comes back when a piece is decomposed. Pieces that
 * others tell of go through checkedWorn, which cuts each one to the limits of the tables, and the
 * map it yields suits suitBonuses and equipmentBonuses. Bonuses are gathered as plain lists in
 * which a property can stand several times, so whoever wants totals has to add them up. Apart from
 * the index of suits, nothing is kept between calls.
 */
#include "kite/rule/equip/equipment.h"

#include <algorithm>

#include "kite/config/table_index.h"
#include "kite/rule/rates.h"

namespace kite {
namespace {

// Counted for each star: two stars without upgrades make a rate of 10000 + 16000 = 26000, which is
// 2.6 times the base value.
constexpr std::int64_t starRate = 8000;  // of the base value, in 1/10000

// The row is found by the number of upgrades, the column by the quality, which counts from 1. A
// quality of 0 wraps to a huge index, fails the size check and adds nothing, as does a missing
// row.
std::int32_t upgradeRate(const EquipTableCfg& row, std::int32_t upgrades) {
  const auto* level = config<EquipQianghuaCfg>().find(upgrades);
  const auto quality = std::size_t(row.pinzhi) - 1;
  return level && quality < level->value.size() ? level->value[quality] : 0;
}

void add(std::vector<ItemCount>& sum, const std::vector<ItemCount>& more) {
  sum.insert(sum.end(), more.begin(), more.end());
}

// Sums up by item. Each entry of each price is rounded by itself.
struct Returns {
  // The map keeps its keys in order, so returnsOf lists the items by ascending id.
  std::map<std::int32_t, std::int64_t> counts;
  // Three entries of 1 at a rate of 4000 give 0, since each 0.4 is rounded before it is added;
  // rounding the sum of 1.2 would give 1.
  void add(const std::vector<ItemCount>& paid, std::int32_t rate = 10000) {
    for (const auto& [id, count] : paid) counts[id] += part(count, rate, Round::Nearest);
  }
};

void addSteps(Returns& returns, const ItemData& piece, const EquipTableCfg& row,
              const FenjieCfg& rates) {
  // The table may hold fewer steps than the piece has stars; the smaller number keeps the index in
  // range.
  const auto stars = std::min(std::size_t(piece.level), row.qianghua_cost.size());
  for (std::size_t star = 0; star < stars; ++star)
    returns.add(row.qianghua_cost[star], rates.shengxing_back);
  const auto quality = std::size_t(row.pinzhi) - 1;
  // Takes the steps already made: with 3 upgrades, the rows with ids up to 3 are paid back, each
  // from the column of the piece's quality.
  for (const auto& upgrade : config<EquipQianghuaCfg>())
    if (upgrade.id <= piece.diy && quality < upgrade.cost.size())
      returns.add(upgrade.cost[quality], rates.qianghua_back);
  if (raisedQuality(piece) != 0) returns.add(row.shengpin_cost1, rates.shengpin_back);
}

}  // namespace

// Holes count from 1. Hole 0 wraps to a huge index and, like a hole beyond the list, reads as
// Closed.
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

// Stones form a line by their first property: the next one has the same property id and a level
// higher by one. The first such row in the table is taken.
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

// An empty price in the table marks a piece that cannot be raised. One that was raised before is
// refused, so this step happens once in the life of a piece.
bool mayRaiseQuality(const ItemData& piece) {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  return row && !row->shengpin_cost1.empty() && raisedQuality(piece) == 0 &&
         piece.level >= starsToRaise && piece.diy >= upgradesToRaise;
}

// With a base value of 100, one star and no upgrades, the rate is 18000 and the bonus 180. If the
// raised quality sets that value to 120, the same star makes it 216.
std::vector<ItemCount> pieceBonuses(const ItemData& piece) {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  if (!row) return {};
  const bool isFiner = raisedQuality(piece) != 0;
  const auto rate = 10000 + starRate * piece.level + upgradeRate(*row, piece.diy);
  std::vector<ItemCount> bonuses = row->shuxing0;
  for (auto& [property, value] : bonuses) {
    const auto raised = std::find_if(row->shengpinaddshuxing.begin(), row->shengpinaddshuxing.end(),
                                     [id = property](const auto& bonus) { return bonus.id == id; });
    // The value of the raised quality replaces the base before the rate is applied, so stars and
    // upgrades count on it too.
    if (isFiner && raised != row->shengpinaddshuxing.end()) value = raised->count;
    value = part(value, rate, Round::Nearest);
  }
  // Added after the loop, so these extra bonuses are not multiplied by stars and upgrades.
  if (isFiner) add(bonuses, row->shengpinextrashuxing);
  return bonuses;
}

std::optional<ItemData> checkedPiece(ItemData piece) {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  if (!row) return {};
  // The inner max keeps the bounds in order, as std::clamp requires a highest value that is not
  // below the lowest.
  piece.level = std::clamp(piece.level, 0, std::max(0, row->qianghua_max));
  // The number of rows serves as the highest upgrade, which holds as long as their ids run from 1
  // without gaps.
  piece.diy = std::clamp(piece.diy, 0, std::int32_t(config<EquipQianghuaCfg>().size()));
  const bool isFiner = raisedQuality(piece) > 0 && !row->shengpin_cost1.empty();
  // The bool is the length here: one entry or none. Whatever quality was told, a raised piece gets
  // exactly one above that of its row.
  piece.extList1.assign(isFiner, row->pinzhi + 1);
  // Cuts surplus holes and adds missing ones as Closed, so the loop below meets exactly equipHoles
  // entries.
  piece.extList2.resize(equipHoles, Closed);
  for (std::int32_t hole = 1; auto& set : piece.extList2) {
    if (set != Closed && !stoneFits(set, row->buwei, hole)) set = Empty;
    ++hole;
  }
  return piece;
}

// Without a row for the piece or for the rates the list is empty, so a caller should not take that
// for a piece worth nothing and delete it.
std::vector<ItemCount> returnsOf(const ItemData& piece) {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  const auto* rates = config<FenjieCfg>().find(1);
  if (!row || !rates) return {};
  Returns returns;
  if (isRaised(piece)) {
    addSteps(returns, piece, *row, *rates);
  } else {
    returns.add(row->fenjie_green);
    returns.add(row->buy_cost, rates->goumai_back);
  }
  // An opened hole pays back its full cost, whether or not a stone is in it.
  for (const auto& hole : config<EquipStoneOpenCfg>())
    if (holeOf(piece, hole.id) != Closed) returns.add(hole.Cost);
  // Closed and Empty are 0 and 1, so anything above them is the id of a stone.
  for (const auto set : piece.extList2)
    if (set > Empty) returns.add({{set, 1}});
  std::vector<ItemCount> items;
  for (const auto& [id, count] : returns.counts)
    if (count > 0) items.push_back({id, count});
  return items;
}

ItemData newPiece(std::int32_t itemId, std::int32_t pos) {
  return {.pos = pos, .itemId = itemId, .count = 1, .extList2 = {Empty, Empty, Closed, Closed}};
}

// The entries of cost1 are alternatives, of which one is paid, together with cost2. With 5 of the
// material and 2 of the other, three exchanges take 15 and 6. An empty result means refused, not
// free.
Needs exchangePrice(const EquipCailiaoCfg& row, std::int32_t material, std::int64_t times) {
  const auto chosen = std::ranges::find(row.cost1, material, &ItemCount::id);
  return chosen == row.cost1.end() ? Needs{} : needsOf({*chosen, row.cost2}, times);
}

Worn checkedWorn(const std::vector<ItemData>& pieces) {
  Worn worn;
  for (const auto& told : pieces) {
    const auto piece = checkedPiece(told);
    // The row surely exists here, because checkedPiece returns nothing without it. If two pieces
    // claim the same part, the later one stays.
    if (piece && piece->pos == config<EquipTableCfg>().find(piece->itemId)->buwei)
      worn[piece->pos] = *piece;
  }
  return worn;
}

const std::vector<const EquipTableCfg*>& suitPieces(std::int32_t suit) {
  // Pieces with a tztype of 0 belong to no suit and are kept out of the index.
  static TableIndex<EquipTableCfg> suits{{.group = &EquipTableCfg::tztype,
                                          .order = &EquipTableCfg::buwei,
                                          .only = [](auto& row) { return row.tztype != 0; }}};
  return suits[suit];
}

std::int32_t suitWorn(std::int32_t suit, const Worn& worn, std::int32_t stars) {
  return std::int32_t(std::count_if(worn.begin(), worn.end(), [=](const auto& entry) {
    const auto* row = config<EquipTableCfg>().find(entry.second.itemId);
    return row && row->tztype == suit && entry.second.level >= stars;
  }));
}

// Returns the inactive lines too, marked as such, so that a list can show what is still to be
// reached.
std::vector<SuitBonus> suitBonuses(const TaozhuangCfg& suit, const Worn& worn) {
  Worn finer = worn;
  std::erase_if(finer, [](const auto& entry) { return raisedQuality(entry.second) == 0; });
  const auto count = suitWorn(suit.id, worn), finerCount = suitWorn(suit.id, finer);
  std::vector<SuitBonus> bonuses;
  for (std::size_t at = 0; at < suit.jihuoshuxing.size(); ++at) {
    // Copies the entry, so that replacing the value leaves the table as it is.
    auto [property, value, pieces] = suit.jihuoshuxing[at];
    // Say both lists need 2 and 4 pieces, and of four worn pieces two are raised: the first line
    // takes the higher value, the second is active with the normal one.
    if (at < suit.shengpinjihuoshuxing.size() && suit.shengpinjihuoshuxing[at].needs <= finerCount)
      value = suit.shengpinjihuoshuxing[at].value;
    bonuses.push_back({SuitBonus::For::Pieces, pieces, {property, value}, pieces <= count});
  }
  // At least 1, or a suit without pieces in the table would count as complete with nothing worn.
  const auto all = std::max<std::int32_t>(1, std::int32_t(suitPieces(suit.id).size()));
  for (const auto& [property, value, stars] : suit.qianghuashuxing)
    bonuses.push_back(
        {SuitBonus::For::Stars, stars, {property, value}, suitWorn(suit.id, worn, stars) >= all});
  return bonuses;
}

// Activation is read from suitState alone; the length of suitList decides the rest. With three
// entries in it, an inactive tier 3 is Ready and tier 4 Unmet.
Tier tierOf(const EquipCollect& collection, std::int32_t tier) {
  for (const auto& [key, active] : collection.suitState)
    if (key == tier && active == 1) return Tier::Active;
  return std::ssize(collection.suitList) >= tier ? Tier::Ready : Tier::Unmet;
}

std::vector<ItemCount> equipmentBonuses(const Worn& worn,
                                        const std::vector<EquipCollect>& collections) {
  std::vector<ItemCount> sum;
  for (const auto& [part, piece] : worn) {
    add(sum, pieceBonuses(piece));
    // A Closed or Empty hole finds no stone, provided that the table has no rows with the ids 0
    // and 1.
    for (std::int32_t hole = 1; hole <= equipHoles; ++hole)
      if (const auto* stone = config<EquipStoneCfg>().find(holeOf(piece, hole)))
        add(sum, stone->Property);
  }
  for (const auto& suit : config<TaozhuangCfg>())
    for (const auto& line : suitBonuses(suit, worn))
      if (line.isActive) sum.push_back(line.bonus);
  for (const auto& collection : collections) {
    const auto* suit = config<TaozhuangCfg>().find(collection.suitType);
    if (!suit) continue;
    // A tier that is merely Ready gives nothing yet. What is worn at the moment plays no part
    // here.
    for (const auto& [property, value, tier] : suit->collectshuxing)
      if (tierOf(collection, tier) == Tier::Active) sum.push_back({property, value});
  }
  return sum;
}

}  // namespace kite
