/*
 * Turns the record of a fight into formations and a limited number of beats. The constructor sets
 * up both sides, then applies the salvos in their order, so each one meets the squads as the
 * earlier ones left them. What can't have happened is dropped on the way, and `left` in the places
 * ends as the final strength.
 */
#include "kite/module/campaign_module/fight_script.h"

#include <algorithm>

#include "kite/config/table.h"

namespace kite {
namespace {

using Places = std::array<FightScript::Place, troopPlaces>;

// The record counts places from 1, the arrays from 0; hence the - 1 wherever a location passes
// this test.
bool isPlace(std::int32_t location) { return location >= 1 && location <= troopPlaces; }

Places placesOf(const FightSide& side) {
  Places places;
  for (const auto& [location, id, amount] : side.unitList) {
    if (!isPlace(location)) continue;
    const auto* unit = config<WuQiCfg>().find(id);
    // An unknown unit is shown as a tank. If two entries name the same place, the later one
    // replaces the earlier.
    places[location - 1] = {id, unit ? unit->leixing : TankKind, credible(amount),
                            credible(amount)};
  }
  return places;
}

// Takes the losses of a salvo, and keeps those of its hits that can have happened.
std::vector<FightScript::Shot> shotsOf(const FightSalvo& salvo, std::array<Places, 2>& sides) {
  std::vector<FightScript::Shot> shots;
  if (salvo.side < 0 || salvo.side > 1 || !isPlace(salvo.location)) return shots;
  // A squad that has already fallen can't fire.
  if (sides[salvo.side][salvo.location - 1].left == 0) return shots;
  for (const auto& hit : salvo.hitList) {
    if (!isPlace(hit.location)) continue;
    auto& left = sides[1 - salvo.side][hit.location - 1].left;
    if (left == 0) continue;
    // A loss of 500 on a squad of 300 takes 300, and later hits on that place are skipped.
    left -= std::min(credible(hit.lost), left);
    shots.push_back({salvo.side, salvo.location - 1, hit.location - 1, salvo.critical,
                     credible(hit.damage), left});
  }
  return shots;
}

// Shots at the same place become one.
void join(std::vector<FightScript::Shot>& shots, FightScript::Shot shot) {
  const auto earlier = std::ranges::find_if(
      shots, [&](auto& other) { return other.side == shot.side && other.to == shot.to; });
  // The joined shot keeps the origin and the units left of the later one, as these are the latest
  // state.
  if (earlier == shots.end()) return shots.push_back(shot);
  shot.damage = credible(shot.damage + earlier->damage);
  shot.critical |= earlier->critical;
  *earlier = shot;
}

}  // namespace

std::int64_t credible(std::int64_t count) {
  return std::clamp<std::int64_t>(count, 0, 999'999'999'999);
}

FightScript::FightScript(const FightRecord& record)
    : places{placesOf(record.attacker), placesOf(record.defender)} {
  constexpr std::int32_t highestRound = 999;
  std::vector<Beat> salvos;
  for (const auto& salvo : record.salvoList)
    if (auto shots = shotsOf(salvo, places); !shots.empty())
      salvos.push_back({std::clamp(salvo.round, 1, highestRound), std::move(shots)});

  beats.resize(std::min(salvos.size(), mostBeats));
  for (std::size_t i = 0; i < salvos.size(); ++i) {
    // Spreads the salvos evenly and in order: of 50 over 22 beats, 0 to 2 fall into beat 0, 3 and
    // 4 into beat 1, and 49 into beat 21. Up to 22 salvos get a beat each.
    Beat& beat = beats[i * beats.size() / salvos.size()];
    beat.round = salvos[i].round;
    for (const auto& shot : salvos[i].shots) join(beat.shots, shot);
  }
}

std::int64_t FightScript::total(std::int32_t side, std::int64_t Place::* count) const {
  std::int64_t sum = 0;
  for (const auto& place : places[side]) sum += place.*count;
  return sum;
}

}  // namespace kite
