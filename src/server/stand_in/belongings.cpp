#include "server/stand_in/belongings.h"

#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/commander/prosperity.h"
#include "kite/rule/equip/equipment.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/armory/unit_bonus.h"
#include "server/build/base.h"
#include "server/campaign/chapter.h"
#include "server/days.h"
#include "server/deeds.h"
#include "server/equip/equipment.h"
#include "server/login/beginner.h"
#include "server/officer/officers.h"
#include "server/ship/ship.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/marches.h"

namespace server {
namespace {

constexpr auto restock = "restockStandIns", turn = "standInsTurn", repairs = "repairStandIn";
// Belongings::amounts is matched to this list by index, so a new field belongs at the end;
// elsewhere it would shift amounts already noted.
constexpr std::int64_t Role::* restocked[] = {&Role::jinBi,   &Role::baoShi, &Role::tie,
                                              &Role::you,     &Role::tong,   &Role::gui,
                                              &Role::fanRong, &Role::shiQi,  &Role::nengLiang};

// The last midnight, who comes next in the minute after it, and the days that have passed for them.
struct StandInTurns {
  // At 0 no midnight has been noted yet, and the first one counts as a single day.
  std::int32_t day = 0;
  std::int64_t next = 0, days = 1;
};

struct Belongings {
  std::vector<std::int64_t> amounts;  // of what is restocked, in that order
  std::map<std::int32_t, std::int64_t> units;
};

// How many more units it commands in each place to match the strongest player.
struct Reinforcement {
  // This amount is contained in Role::daiBing. It is kept here so that rearm can take it off again
  // before it measures anew.
  std::int64_t troops = 0;
};

Belongings belongingsOf(const State& role) {
  Belongings now{.units = role.get<Armory>().stock};
  for (const auto field : restocked) now.amounts.push_back(role.get<Role>().*field);
  return now;
}

void furnishRole(Role& role, Dice& dice) {
  const auto level = levelOf(role);
  const auto ranks = std::int64_t(config<JunXianCfg>().size());
  role.jingYanMax = upLevelCfg(level).jingYan;
  // The rank grows evenly with the level: of 10 ranks, half of MaxLv gives 6. At MaxLv the sum
  // would be 11, which the clamp brings back to 10.
  role.junXian = std::clamp<std::int64_t>(1 + ranks * level / MaxLv, 1, ranks);
  role.junGong = std::max(role.junGong, level * level * dice.between(5, 15));
  role.vip = std::max(role.vip, dice.chance(40) ? dice.between(1, 1 + level / 10) : 0);
  // daiBing contains the share that comes from tongShuai. The old share is taken off before
  // tongShuai changes and the new one added after, or it would count twice.
  role.daiBing -= commandTroops(role.tongShuai);
  const std::int64_t mostCommand = config<TongShuaiCfg>().last()->id;
  role.tongShuai = std::min(std::max(role.tongShuai, dice.between(level / 2, level)), mostCommand);
  role.daiBing += commandTroops(role.tongShuai);
  // Unlike the values above, these are drawn anew and may fall. Level 20 gives from 320000 to
  // 640000 of each.
  for (const auto field : {&Role::baoShi, &Role::tie, &Role::you, &Role::tong, &Role::gui})
    role.*field = level * level * dice.between(800, 1600);
}

void furnishBase(Player& p, Dice& dice) {
  // Two thirds of the role's level, at least 1: level 30 gives 20. Places that open later than
  // that are left out below.
  const auto centre = std::int32_t(std::max<std::int64_t>(1, p.role.dengJi * 2 / 3));
  auto& buildings = p.get<Base>().buildings;
  std::int64_t levels = 0;
  for (const auto& place : config<JianZhuCfg>()) {
    if (place.lv_1 > centre || place.type == EmptyLot) continue;
    // The control centre gets exactly this level, the others at least half of it. A level for
    // which the type has no build step is halved until there is one or 1 is reached.
    auto lv = place.id == ControlCentre ? centre : std::int32_t(dice.between(centre / 2, centre));
    while (lv > 1 && !buildStep(place.type, lv)) lv /= 2;
    auto& building = buildings[place.id];
    // The record is written anew, but its level never falls below the one already built.
    building = {.id = place.id, .type = place.type, .lv = std::max({lv, building.lv, 1})};
    levels += lv;
  }
  // Only the difference to the prosperity due for these levels is gained, so a second run does not
  // add it all again.
  gainProsperity(p.role,
                 std::max<std::int64_t>(
                     0, beginner.fanRongMax + levels * prosperityOfLevel - p.role.fanRongMax));
}

void furnishOfficers(Player& p, Dice& dice) {
  const auto level = std::int32_t(p.role.dengJi);
  // One officer for every eight levels, so level 40 wants five.
  const auto wanted = std::size_t(level / 8);
  auto& serving = p.get<Officers>().serving;
  for (const auto& row : config<JunguanCfg>()) {
    // Officers who already serve skip the tests and are only raised. A new one has to find room,
    // must not be of logistics and can still be passed over by chance.
    const auto officer = newOfficer(row.id);
    if (!serving.contains(row.id) &&
        (serving.size() >= wanted || !officer || officer->isLogistics() || dice.chance(25)))
      continue;
    const auto lv = std::min(std::int32_t(dice.between(level / 2, level)), levelCap());
    auto& info = serving[row.id];
    const auto status = info.status;  // he may be on a march
    // atLevel gives a whole new record, so the level is kept from falling and the status is put
    // back afterwards.
    info = atLevel(*officer, std::max(lv, std::int32_t(info.lv))).info;
    info.status = status;
  }
}

// One kind of unit for each place, of the quality that goes with the level.
void furnishUnits(Player& p, Dice& dice) {
  // Quality rises by one every 15 levels: level 45 allows up to 4.
  const auto level = levelOf(p.role), quality = 1 + level / 15;
  std::map<std::int32_t, const WuQiCfg*> bestOfKind;
  for (const auto& unit : config<WuQiCfg>()) {
    if (unit.index == 0 || unit.pinzhi > quality) continue;
    if (unit.shifoutupo == 1 && p.role.SilingDengJi == 0) continue;
    // For each leixing only the unit with the highest zhanli stays in the choice.
    auto& best = bestOfKind[unit.leixing];
    if (!best || unit.zhanli > best->zhanli) best = &unit;
  }
  if (bestOfKind.empty()) return;
  auto& stock = p.get<Armory>().stock = {};
  // Level 40 gives at most 404 units for a place and the full six places. The same unit may be
  // picked for several of them, and then the amounts add up.
  const auto perPlace = level * level / 4 + 4;
  const auto places = std::min<std::int64_t>(2 + level / 5, 6);
  for (std::int64_t place = 0; place < places; ++place)
    stock[dice.pick(bestOfKind).second->id] += dice.between(perPlace * 3 / 4, perPlace);
}

void furnishCarrier(Player& p, Dice& dice) {
  // The best offer is the one with the highest zhihui_lv up to half the role's level: at level 60
  // that is 30.
  const HMshangchengCfg* best = nullptr;
  for (const auto& offer : config<HMshangchengCfg>())
    if (offer.zhihui_lv * 2 <= p.role.dengJi && (!best || offer.zhihui_lv > best->zhihui_lv))
      best = &offer;
  const auto* row = best ? config<HangMuCfg>().find(best->id) : nullptr;
  if (!row) return;
  auto& ship = p.get<Fleet>().ships[1];
  // A copy, because newShip may overwrite the record; status and level are taken from it
  // afterwards.
  const auto former = ship;
  if (ship.id != row->id) ship = newShip(*row);
  ship.index = 1;
  ship.status = former.status;
  const auto level = std::int32_t(dice.between(1, 1 + p.role.dengJi / 4));
  ship.level = std::min(std::max(level, former.level), row->gaijin_max);
  constexpr std::int32_t ofOneKit = 10;
  // Seeded with the id, so each call starts from the same draws. With fresh ones, the maximum
  // below would creep upwards at every call.
  Dice refits(std::uint64_t(p.id));
  for (auto& [aptitude, rolled, added] : ship.qualityList) {
    const auto kits = std::int32_t(refits.between(0, p.role.dengJi / 6));
    // Worked out from 0 and not from the present value, so that repeated calls do not pile refits
    // on refits.
    added = std::max(added, refitted(aptitude, 0, kits * ofOneKit));
  }
}

void furnishEquipment(Player& p, Dice& dice) {
  constexpr std::int32_t firstLevel = 35;  // most editions sell no equipment before level 30
  std::map<std::int32_t, std::int32_t> worn;
  // A piece is worn five levels after its own, at firstLevel at the earliest: a level 40 piece
  // from 45 on. If several pass for one part, the last in the table wins.
  for (const auto& piece : config<EquipTableCfg>())
    if (std::max(piece.level + 5, firstLevel) <= p.role.dengJi && dice.chance(60))
      worn[piece.buwei] = piece.id;
  auto& places = p.get<Equipment>().places;
  const auto levelOfPiece = [](std::int32_t id) { return config<EquipTableCfg>().find(id)->level; };
  // A part changes only if it is empty or the new piece has a higher level, so a later draw cannot
  // make it worse.
  for (const auto& [part, id] : worn)
    if (!places.contains(part) || levelOfPiece(places[part].itemId) < levelOfPiece(id))
      places[part] = newPiece(id, part);
}

// As far as an honest player has come at that level; some are a little behind, more are ahead.
void furnishCampaign(Player& p, Dice& dice) {
  const auto fewestStars = dice.between(1, 3), zeal = dice.between(97, 109);
  // About two wins for each level above the lowest: ten levels above it, 21 wins become 20 to 22,
  // depending on zeal.
  auto wins = (2 * (p.role.dengJi - lowestStandInLevel) + 1) * zeal / 100;
  for (const auto& row : config<ZhangJieCfg>()) {
    if (wins <= 0 || kindOf(row.id) != ChapterKind::Common) continue;
    auto& chapter = p.get<Campaign>().chapters[row.id];
    chapter.chapterId = row.id;
    // wins goes down for every battle of the chapter, also past zero. Battles beyond the supply
    // are not recorded.
    for (const auto& entry : mainLine(chapter))
      if (wins-- > 0)
        recordWin(chapter, entry.battle.battleId, std::int32_t(dice.between(fewestStars, 3)));
    // With 5 wins left and 5 battles the count ends at 0 and the chapter is passed. With 3 it ends
    // at -2, so it is not, and the loop skips the chapters that follow.
    chapter.isPass = wins >= 0;
  }
}

// What lifts a stand-in in the rankings for merit and for pirates. The latter is that of a week.
void fightFor(Player& standIn, std::int64_t days) {
  const auto level = levelOf(standIn.role);
  const auto today = dayOf(standIn.world.now);
  Dice dice(std::uint64_t(standIn.id * 31 + today));
  standIn.role.junGong += days * level * dice.between(1, 5);
  // Days before this week must not count: after five days with a weekdayOf of 2, only two are
  // credited.
  if (const auto victories = dice.between(0, 1 + level / 12))
    did(standIn, Deed::MonsterBeaten, std::min<std::int64_t>(days, weekdayOf(today)) * victories);
}

void awaitMidnight(World& world) { world.again(timeOn(dayOf(world.now) + 1) - world.now, restock); }

// Units on a march come back by themselves.
void replaceUnits(Player& standIn) {
  auto& armory = standIn.get<Armory>();
  // The noted units include those on a march, so these are taken off: of 100 noted with 30 away,
  // 70 are put in stock. Otherwise they would count twice once they return.
  armory.stock = standIn.read<Belongings>().units;
  for (const auto& [unit, amount] : armory.away)
    armory.stock[unit] = std::max<std::int64_t>(0, armory.stock[unit] - amount);
  armory.injured.clear();
}

// Stand-ins repair after an hour, when the war for the city that they guard is over. A day of wars
// would leave most of them without a troop otherwise.
void awaitRepairs(Player& p, const Armory& before) {
  const auto& now = p.read<Armory>();
  // Only a change in the injured starts the hour, and only if no repair is due yet, so further
  // losses do not put it off.
  if (isStandIn(p) && !now.injured.empty() && !sameFields(now.injured, before.injured) &&
      !p.world.deadlines.when(p.id, repairs, 0))
    p.later(secondsOfHour, repairs);
}

// A base whose units have all fallen or left for a war would be easy prey. Raiders go without a
// shield, as players do.
void shieldEmptyBase(Player& p, const Armory& before) {
  if (!isStandIn(p)) return;
  const auto isEmpty = [](const Armory& armory) {
    return std::ranges::none_of(armory.stock, [](auto& units) { return units.second > 0; });
  };
  const bool isEmptyNow = isEmpty(p.read<Armory>());
  // Only the change between empty and not empty matters; other changes to the armory leave the
  // shield alone.
  if (isEmptyNow == isEmpty(before)) return;
  if (!isEmptyNow) return dropShield(p);
  for (const auto& march : p.world.all<MarchingTroop>())
    if (march.roleId == p.id && march.kind == GameDef::TROOP_PLAYER) return;
  raiseShield(p);
}

void restore(Player& standIn) {
  const auto& full = standIn.read<Belongings>();
  // Nothing has been spent or lost, so the state is left untouched.
  if (sameFields(full, belongingsOf(standIn.state()))) return;
  replaceUnits(standIn);
  // An amount that the note does not contain, because it was made with a shorter list, leaves its
  // field as it is.
  for (std::size_t i = 0; i < std::min(std::size(restocked), full.amounts.size()); ++i)
    standIn.role.*restocked[i] = full.amounts[i];
}

const Feature restocking([] {
  changed<Armory>(awaitRepairs);
  changed<Armory>(shieldEmptyBase);
  due(repairs, [](Player& standIn, auto) { replaceUnits(standIn); });
  // Notes the current day and sets the first deadline; from then on each midnight sets the next.
  populates([](World& world, Dice&) {
    world.shared.get<StandInTurns>().day = dayOf(world.now);
    awaitMidnight(world);
  });
  due(restock, [](World& world, auto) {
    constexpr std::int64_t most = 30;
    // Set before anything can return, or a skipped midnight would end the chain.
    awaitMidnight(world);
    const auto last = world.read<StandInTurns>().day, today = dayOf(world.now);
    // After some days without the server, the last midnight makes up for all of them.
    if (today < dayOf(world.present)) return;
    // At least one day and at most 30 count: after 40 days away, 30 are made up for.
    const auto days = last == 0 ? 1 : std::clamp<std::int64_t>(today - last, 1, most);
    world.shared.get<StandInTurns>() = {.day = today, .days = days};
    followPlayers(world, days);
    world.again(1, turn);
  });
  due(turn, [](World& world, auto) {
    constexpr int atOnce = 4;  // all of them in one moment would stop the game for a second
    auto& turns = world.shared.get<StandInTurns>();
    const auto ids = standIns(world, 0);
    for (int count = 0; count < atOnce && turns.next < std::ssize(ids); ++count) {
      Player standIn(world, ids[std::size_t(turns.next++)]);
      // Restoring goes first, so that growUp finds the full stock and not what fights have left.
      restore(standIn);
      fightFor(standIn, turns.days);
      growUp(standIn);
    }
    if (turns.next < std::ssize(ids)) return world.again(1, turn);
    world.later(0, standInsReady);
  });
});

}  // namespace

// All steps draw from the same dice, so a change in their order gives other belongings for the
// same seed.
void furnishBasics(Player& standIn, Dice& dice) {
  furnishRole(standIn.role, dice);
  for (const auto furnish : {furnishBase, furnishOfficers, furnishUnits, furnishCarrier,
                             furnishEquipment, furnishCampaign})
    furnish(standIn, dice);
}

// To be called once the furnishing is complete, since restore goes back to exactly this state.
void noteBelongings(Player& standIn) { standIn.get<Belongings>() = belongingsOf(standIn.state()); }

Strength strengthOf(const State& role) {
  auto power = role.get<Role>().zhanDouLi;
  // The injured are added to the role's power, so a lost fight does not make it look weaker than
  // it is when repaired. Units without a row are left out.
  for (const auto& [id, amount] : role.get<Armory>().injured)
    if (const auto* unit = config<WuQiCfg>().find(id)) power += unitPower(*unit, role) * amount;
  return {double(strongestTroop(role, Muster::Everybody).power), double(power)};
}

void rearm(Player& standIn, const Strength& least, Dice& dice) {
  auto& stock = standIn.get<Armory>().stock;
  auto& reinforcement = standIn.get<Reinforcement>().troops;
  // The former reinforcement is taken off first; otherwise the troop measured below would contain
  // it, and each call would add to the last.
  standIn.role.daiBing -= std::exchange(reinforcement, 0);
  furnishUnits(standIn, dice);
  const auto own = strongestTroop(standIn.state(), Muster::Everybody);
  if (own.lineUp.unitList.empty()) return;
  const double form = double(dice.between(85, 115)) / 100;
  // With 300 to match, a troop of 100 and a form of 0.9, units grow by 2.7. A troop that is
  // already stronger is scaled by form alone, which may make it a little smaller.
  const double growth = std::max(1.0, least.troop / double(own.power)) * form;
  for (auto& [unit, amount] : stock) amount = std::llround(double(amount) * growth);
  const auto inPlace = double(own.lineUp.unitList.front().amount);
  // What the places must hold beyond now: 200 in the first place and a growth of 2.7 make 340
  // more.
  reinforcement = std::max<std::int64_t>(0, std::llround(inPlace * (growth - 1)));
  standIn.role.daiBing += reinforcement;
  const auto weakest = own.lineUp.unitList.back().id;
  const auto worth = double(unitPower(*config<WuQiCfg>().find(weakest), standIn.state()));
  // What is still missing in total power after the growth is made up with units of the last place.
  // For 1000 at a form of 0.9, a troop of 100 grown to 270 leaves 630; at a worth of 7 each, that
  // is 90 units.
  const double reserves = least.power * form - double(own.power) * growth;
  stock[weakest] += std::max<std::int64_t>(0, std::llround(reserves / worth));
  // The full stock is noted first, because replaceUnits starts from that note and takes off the
  // units that are away.
  noteBelongings(standIn);
  replaceUnits(standIn);
}

}  // namespace server
