/*
 * Turns what is told about a carrier into one that the tables allow, and derives its ratings,
 * listed stats, fleet attack and bonuses for units. carrierOf comes first: it limits levels,
 * qualities and refits, drops unknown equipment and picks the escort, and the functions that take
 * a Carrier read its row pointer without a test. Stats combine the carrier's aptitudes with the
 * values of its level, while bonuses from equipment come only from the best piece of each kind.
 * The functions near the end answer questions of cost and limits, such as refits, berths,
 * dismantling and transfer. Nothing is cached, so each result follows the carrier as it is passed
 * in.
 */
#include "kite/rule/ship/ship.h"

#include <algorithm>
#include <numeric>

#include "kite/config/role/role.h"
#include "kite/config/service/vip.h"
#include "kite/rule/campaign/fight.h"
#include "kite/rule/common.h"
#include "kite/rule/need.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/vip.h"
#include "kite/rule/ship/battle_ship.h"

namespace kite {
namespace {

// Equipment names hit and dodge by other ids than aptitudes do.
constexpr std::int32_t asEquipment(std::int32_t aptitude) {
  return aptitude == 62 ? 61 : aptitude == 64 ? 63 : aptitude;
}
constexpr std::int32_t FleetAttack = 150, FleetAttackRate = 170, LoadRate = 60;

template <class Map>
auto valueIn(const Map& map, std::int32_t id) {
  // Unlike operator[], this works on a const map and inserts nothing; an absent id yields an empty
  // value, which is 0 for numbers.
  const auto found = map.find(id);
  return found == map.end() ? typename Map::mapped_type{} : found->second;
}

std::int64_t statOfLevel(const Carrier& carrier, const ShipAptitude& aptitude) {
  const auto* level = config<HMzizhiCfg>().find(carrier.data.level);
  if (!level) return 0;
  // The aptitude brings a pointer to the column it reads. Classes count from 1, so class 3 reads
  // entry 2, and a class outside the list gives 0.
  const auto& classes = level->*aptitude.stat;
  const auto own = std::size_t(carrier.row->zizhi);
  return own >= 1 && own <= classes.size() ? classes[own - 1] : 0;
}

// What refits added counts like what was rolled.
std::int64_t aptitudeOf(const ShipData& ship, std::int32_t proId) {
  for (const auto& quality : ship.qualityList) {
    if (quality.proId == proId) return std::int64_t(quality.qualityValue) + quality.gaizaoValue;
  }
  return 1;  // it lacks the aptitude
}

double ofLevel(const Carrier& carrier, const ShipAptitude& aptitude) {
  // The product is formed in whole numbers and divided only then: 5000 with an aptitude of 120
  // gives 60. A lacking aptitude counts as 1 and still gives 0.5.
  return double(statOfLevel(carrier, aptitude) * aptitudeOf(carrier.data, aptitude.id)) / 10000;
}

Properties ofEquipment(const Carrier& carrier) {
  Properties sum;
  for (const auto id : getActiveWeapons(carrier.data.weaponList)) {
    // The result of find needs no test, as getActiveWeapons returns only ids that have a row.
    for (const auto& [property, value] : config<HangMuSkillCfg>().find(id)->shuxing)
      sum[property] += value;
  }
  return sum;
}

// The order is that of the bar columns in the carrier's row, and every id must occur in
// SHIP_PROPERTY, because getKeysAndValues dereferences what it finds there.
constexpr std::int32_t listedStats[] = {136, 135, 38, 62, 64};

double barScale(const std::vector<std::int64_t>& least, const std::vector<std::int64_t>& perLevel,
                std::size_t at, std::int32_t level) {
  if (at >= least.size() || at >= perLevel.size()) return 0;
  // The scale has a floor and grows with the level above it: with 500 and 20 per level it is 500
  // at level 10 and 800 at level 40.
  return double(std::max(least[at], perLevel[at] * level));
}

std::int64_t sumOf(const HangMuSkillCfg& piece) {
  std::int64_t sum = 0;
  for (const auto& property : piece.shuxing) sum += property.count;
  return sum;
}

const std::map<std::int32_t, std::int64_t>& ratingRates() {
  static const std::map<std::int32_t, std::int64_t> none;
  const auto* row = config<HMxishuCfg>().find(1);
  return row ? row->rate : none;
}

// One known warship for each kind of slot, at a level that it has.
WarShips possibleEscort(const WarShips& told) {
  WarShips escort;
  for (auto ship : told) {
    const auto* row = config<ZhanjianCfg>().find(ship.id);
    // The first known ship of a kind takes the slot; later ones of that kind are passed over, even
    // with a higher level.
    if (!row || std::ranges::count(escort, row->caowei, &WarShipInfo::index) > 0) continue;
    // The slot is taken from the table, whatever index was told. It must be set before the ship
    // joins the escort, because the test above compares it.
    ship.index = row->caowei;
    ship.lv = std::clamp(ship.lv, 0, std::int32_t(row->lvluprate.size()));
    escort.push_back(ship);
  }
  return escort;
}

}  // namespace

std::optional<Carrier> carrierOf(ShipData data, std::vector<WarShipInfo> warships) {
  const auto* row = config<HangMuCfg>().find(data.id);
  if (!row) return {};
  // The inner max keeps the bounds in order, since std::clamp is undefined if the upper one lies
  // below the lower.
  data.level = std::clamp(data.level, 1, std::max(1, row->gaijin_max));
  data.grade = std::clamp(data.grade, 0, row->generation);
  // Unknown pieces go before the list is cut to its limit; otherwise they would take the places of
  // valid ones.
  std::erase_if(data.weaponList, [](auto id) { return !config<HangMuSkillCfg>().find(id); });
  if (data.weaponList.size() > std::size_t(row->jinengshangxian))
    data.weaponList.resize(std::size_t(row->jinengshangxian));
  // The list is rebuilt in the order of SHIP_PROPERTY. This drops unknown ids and keeps only the
  // first entry of each aptitude. It needs the grade that was limited above, because the highest
  // quality depends on it.
  std::vector<ShipQuality> qualities;
  for (const auto& aptitude : SHIP_PROPERTY) {
    const auto told = std::find_if(data.qualityList.begin(), data.qualityList.end(),
                                   [&](auto& quality) { return quality.proId == aptitude.id; });
    if (told == data.qualityList.end()) continue;
    qualities.push_back(
        {told->proId,
         std::clamp(told->qualityValue, 0, highestQuality(*row, told->proId, data.grade)),
         std::clamp(told->gaizaoValue, 0, highestRefit(told->proId))});
  }
  data.qualityList = std::move(qualities);
  data.resetExp = std::clamp(data.resetExp, 0, 100);
  return Carrier{row, std::move(data), possibleEscort(warships)};
}

ShipData newShip(const HangMuCfg& row) {
  ShipData ship{.id = row.id, .level = 1};
  // An aptitude that the row doesn't name is still listed, with quality 0.
  for (const auto& aptitude : SHIP_PROPERTY)
    ship.qualityList.push_back({aptitude.id, valueIn(row.zzjc, aptitude.id)});
  return ship;
}

const SkillCfg* shipSkill(const Carrier& carrier) {
  const auto& skills = carrier.row->add_skill;
  return skills.empty() ? nullptr : config<SkillCfg>().find(skills.front());
}

std::int64_t shipSkillLevel(const Carrier& carrier) {
  // One skill level for every x_skill carrier levels: with 10, level 25 has skill level 2. The
  // test also prevents a division by 0.
  return carrier.row->x_skill > 0 ? carrier.data.level / carrier.row->x_skill : 0;
}

std::int64_t getShipPower(const Carrier& carrier) {
  // The factors make colour weigh most, then level, then grade and rating together: colour 3,
  // level 20, grade 2 and rating 5000 give 3,200,005,002. This order holds only while levels stay
  // below 100 and the last two together below 10 million.
  return carrier.row->color * 1'000'000'000LL + carrier.data.level * 10'000'000LL +
         carrier.data.grade + getShipPower2(carrier);
}

std::int64_t getShipPower2(const Carrier& carrier) {
  const auto& rates = ratingRates();
  std::int64_t rating = 0;
  for (const auto& quality : carrier.data.qualityList)
    rating += valueIn(rates, quality.proId) * (quality.qualityValue + quality.gaizaoValue);
  // Every piece adds its rating here, also those that getActiveWeapons would leave out.
  for (const auto piece : carrier.data.weaponList) {
    if (const auto* row = config<HangMuSkillCfg>().find(piece)) rating += row->pingfen;
  }
  // The skill is rated by its id alone, so its level makes no difference.
  if (const auto* skill = shipSkill(carrier)) {
    const auto* row = config<HMpingfenCfg>().find(skill->id);
    rating += row ? row->value : 0;
  }
  for (const auto& [id, value] : getTotalPropArr(carrier.warships, carrier.row->zuhe))
    rating += valueIn(rates, id) * value;
  return rating;
}

std::int64_t shipStrength(const Carrier& carrier) {
  const auto* level = config<HMzizhiCfg>().find(carrier.data.level);
  return getShipPower2(carrier) + (level ? level->zhanli : 0);
}

double getShipSudu(const Carrier& carrier) {
  constexpr ShipAptitude speed{38, &HMzizhiCfg::sudu};
  return ofLevel(carrier, speed) / 100;
}

double getShipRate(const Carrier& carrier) {
  const auto* skill = shipSkill(carrier);
  if (!skill) return 0;
  std::int64_t sum = 0;
  for (const auto& [id, value] : skill->xiaoguo) sum += id == LoadRate ? value : 0;
  // The effects are in 1/10000 for each skill level: skill level 2 with a sum of 500 gives 0.1.
  return double(shipSkillLevel(carrier) * sum) / 10000;
}

std::vector<ShipStat> getKeysAndValues(const Carrier& carrier) {
  const auto pieces = ofEquipment(carrier);
  const auto& row = *carrier.row;
  std::vector<ShipStat> stats;
  for (std::size_t at = 0; const auto id : listedStats) {
    const auto& aptitude = *std::ranges::find(SHIP_PROPERTY, id, &ShipAptitude::id);
    const double value = ofLevel(carrier, aptitude) + double(valueIn(pieces, asEquipment(id)));
    // The column advances for skipped stats too; otherwise the stats after one without a value
    // would get the wrong bar.
    const auto scale = barScale(row.shuxingzhu, row.shuxingzhu_lv, at++, carrier.data.level);
    if (value > 0) stats.push_back({id, value, scale});
  }
  if (const auto attack = fleetAttack(carrier); attack > 0)
    stats.push_back(
        {FleetAttack, attack, barScale(row.jianduizhu, row.jianduizhu_lv, 0, carrier.data.level)});
  return stats;
}

// The aptitude for it counts only in battle, and the rates of several pieces do not add up.
double fleetAttack(const Carrier& carrier) {
  std::int64_t rate = 0;
  // The pieces come in rising order of their kind and each rate replaces the one before, so the
  // highest kind that has a rate decides.
  for (const auto id : getActiveWeapons(carrier.data.weaponList)) {
    for (const auto& [property, value] : config<HangMuSkillCfg>().find(id)->shuxing)
      if (property == FleetAttackRate) rate = value;
  }
  const auto level = statOfLevel(carrier, {FleetAttack, &HMzizhiCfg::jdgongji});
  // A base of 2000 and a level value of 5000 make 1000; a rate of 1500 raises this to 1150.
  return double(carrier.row->jianduigongji * level) / 10000 * (1 + double(rate) / 10000);
}

double fleetForce(const Carrier& carrier) {
  const auto usual = valueIn(carrier.row->zzjc, FleetAttack);
  const auto& aptitudes = carrier.data.qualityList;
  const auto own = std::ranges::find(aptitudes, FleetAttack, &ShipQuality::proId);
  // Without a usual value there is nothing to compare with, and dividing by 0 must be avoided, so
  // the plain attack is returned.
  if (usual <= 0 || own == aptitudes.end()) return fleetAttack(carrier);
  // The attack is scaled by the carrier's aptitude against the usual one: 1150 with 120 against
  // 100 gives 1380.
  return fleetAttack(carrier) * (own->qualityValue + own->gaizaoValue) / usual;
}

void addBonuses(PropertySum& sum, const Carrier& carrier) {
  // Each aptitude loses its fraction before it is added. Aptitudes and warships need asEquipment
  // for their ids; equipment has the right ones already.
  for (const auto& aptitude : SHIP_PROPERTY)
    sum.add(asEquipment(aptitude.id), std::int64_t(ofLevel(carrier, aptitude)));
  for (const auto& [id, value] : ofEquipment(carrier)) sum.add(id, value);
  for (const auto& [id, value] : getTotalPropArr(carrier.warships, carrier.row->zuhe))
    sum.add(asEquipment(id), value);

  const auto addSkill = [&](const SkillCfg* skill, std::int64_t level) {
    if (!skill) return;
    for (const auto& [id, value] : skill->xiaoguo) sum.add(id, value, level);
  };
  addSkill(shipSkill(carrier), shipSkillLevel(carrier));
  const auto& hidden = carrier.row->yincang_skill;
  // The grade opens the hidden skills from the front: at grade 2 the first two count, each with
  // level 1.
  for (std::size_t i = 0; i < hidden.size() && i < std::size_t(carrier.data.grade); ++i)
    addSkill(config<SkillCfg>().find(hidden[i]), 1);
}

double strengthUnder(const Carrier& carrier) {
  // A made-up unit with a strength of 1 takes the place of a real one, so the result depends on
  // the carrier's bonuses and not on a player's units.
  const WuQiCfg unit{.zhanli = 1};
  PropertySum sum(unit);
  addBonuses(sum, carrier);
  return squadOf({}, unit, sum).strength;
}

std::vector<std::int32_t> getActiveWeapons(const std::vector<std::int32_t>& weaponList) {
  std::map<std::int32_t, const HangMuSkillCfg*> best;  // by kind
  for (const auto id : weaponList) {
    const auto* piece = config<HangMuSkillCfg>().find(id);
    if (!piece) continue;
    // This is a reference to the pointer in the map, null for a new kind, so assigning to it below
    // updates the map.
    const auto*& held = best[piece->leixing2];
    // Pairs compare quality first and the sum of the values only on a tie: quality 4 with a sum of
    // 100 beats quality 3 with 900. If both are equal, the earlier piece stays.
    const auto worth = [](const auto& row) { return std::pair(row.pinzhi, sumOf(row)); };
    if (!held || worth(*piece) > worth(*held)) held = piece;
  }
  std::vector<std::int32_t> active;
  // The map sorts by kind, so the order of the weapon list is lost; fleetAttack depends on this
  // order.
  for (const auto& [kind, piece] : best) active.push_back(piece->id);
  return active;
}

std::vector<ItemCount> equipmentBonuses(const Carrier& carrier) {
  return listed(ofEquipment(carrier));
}

std::int32_t highestQuality(const HangMuCfg& row, std::int32_t proId, std::int32_t grade) {
  const auto steps = valueIn(row.gene, proId);
  // The steps are totals for a grade and are not added up: with steps 5 and 12, grade 2 adds 12.
  // Grade 0 and grades beyond the list add nothing.
  const bool raised = grade >= 1 && std::size_t(grade) <= steps.size();
  return valueIn(row.inte, proId).highest + (raised ? steps[std::size_t(grade) - 1] : 0);
}

const HMgaizhuangCfg* getShipGaiZaoCfg(std::int32_t proId, std::int32_t value) {
  for (const auto& row : config<HMgaizhuangCfg>()) {
    const auto span = valueIn(row.range, proId);
    // Both ends belong to the range, and the first row that fits is taken.
    if (value >= span.lowest && value <= span.highest) return &row;
  }
  return nullptr;
}

std::int32_t highestRefit(std::int32_t proId) {
  // The upper end of the last row is the limit for refits, so that row must hold the highest
  // range.
  const auto* last = config<HMgaizhuangCfg>().last();
  return last ? valueIn(last->range, proId).highest : 0;
}

std::int32_t refitted(std::int32_t proId, std::int32_t value, std::int32_t adds) {
  return std::min(value + adds, highestRefit(proId));
}

std::int32_t generationChance(const HangMuCfg& row, std::int32_t grade) {
  if (grade < 0 || std::size_t(grade) >= row.generation_tax.size()) return 0;
  const auto& parts = row.generation_tax[std::size_t(grade)];
  // The chance for a grade is stored in parts: 3000 and 2000 give 5000. The index is the current
  // grade, and past the list there is no chance.
  return std::accumulate(parts.begin(), parts.end(), 0);
}

std::int32_t shipPlaces(std::int64_t vip) {
  const auto* row = config<vipDengjiCfg>().find(std::int32_t(vip));
  return vipGives(vip, ShipPlaces) + (row ? row->hangmujiesuo : 0);
}

std::optional<std::int64_t> berthPrice(std::int32_t opened) {
  const auto* row = config<CommonCfg>().find("hangmukaiqi");
  // The number of opened berths is the index of the next price: with 2 opened, the third is read.
  // A negative number becomes huge in the cast and gets no price either.
  if (!row || row->list.empty() || std::size_t(opened) >= row->list[0].size()) return {};
  return row->list[0][std::size_t(opened)];
}

std::vector<ItemCount> leftOfDismantling(const Carrier& carrier) {
  std::map<std::int32_t, std::int64_t> paid, pieces;
  if (const auto* offer = config<HMshangchengCfg>().find(carrier.data.id))
    for (const auto& [id, count] : offer->cost_item) paid[id] += count;
  for (const auto& level : config<HMzizhiCfg>()) {
    // Stopping here needs rows in rising order of level. The cost of the current level's own row
    // is still included.
    if (level.id > carrier.data.level) break;
    for (const auto& [id, count] : level.cost) paid[id] += count;
  }
  // Pieces are counted apart from what was paid, because they come back one for one and don't pass
  // through the refund.
  for (const auto id : carrier.data.weaponList) ++pieces[id];
  auto left = refund(listed(paid), commonCfg("hangmuchaijie"));
  std::ranges::copy(listed(pieces), std::back_inserter(left));
  return left;
}

bool canTransfer(const Carrier& one, const Carrier& other) {
  // Each carrier must be able to hold the other's level: level 60 can't go to one that ends at 50,
  // even if the reverse would fit. Equal indices mean the same carrier.
  return one.data.index != other.data.index && one.data.level <= other.row->gaijin_max &&
         other.data.level <= one.row->gaijin_max;
}

const HMzizhiCfg* nextShipLevel(const Carrier& carrier) {
  return carrier.data.level < carrier.row->gaijin_max
             ? config<HMzizhiCfg>().find(carrier.data.level + 1)
             : nullptr;
}

std::int32_t weaponSlot(const Carrier& carrier, const std::vector<std::int32_t>& lockList) {
  // Slots count from 1, and one free slot after the filled ones is included up to the limit. With
  // two pieces, a limit of 4 and slots 1 and 2 locked, the result is 3; 0 means that all are
  // locked.
  const auto slots =
      std::min(std::int32_t(carrier.data.weaponList.size()) + 1, carrier.row->jinengshangxian);
  for (std::int32_t slot = 1; slot <= slots; ++slot) {
    if (std::find(lockList.begin(), lockList.end(), slot) == lockList.end()) return slot;
  }
  return 0;
}

}  // namespace kite
