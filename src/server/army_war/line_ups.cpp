// The order in which the troops of a squad fight.
#include "server/army_war/squads.h"
#include "server/officer/officers.h"
#include "server/ship/ship.h"
#include "server/war/conquest.h"

namespace server {
namespace {

// A slot key is the member's id times ten plus the troop number: troop 3 of member 4711 has key
// 47113, where division gives back 4711 and the remainder 3. This holds only while troop numbers
// stay below 10.
constexpr std::int64_t slotsOfMember = 10;  // in the keys of the slots

const WarSquad& squadWith(const World& world, std::int64_t id) {
  const auto* squad = world.all<WarSquad>().find(id);
  if (!squad) refuse(Code::SquadGone);
  return *squad;
}

ArmyWarFormationInfoRsp lineUpView(const World& world, std::int64_t key) {
  const State& owner = look(world, key / slotsOfMember);
  const auto lineUp = tournamentLineUp(owner, std::int32_t(key % slotsOfMember));
  ArmyWarFormationInfoRsp view;
  if (const auto carrier = owner.get<Fleet>().carrier(lineUp.shipIndex))
    view.shipId = carrier->row->id;
  const auto& serving = owner.get<Officers>().serving;
  // An officer who is no longer serving is left out of the view; the others keep their places.
  for (const auto& [place, id] : lineUp.generalUnitList)
    if (const auto officer = serving.find(std::int32_t(id)); officer != serving.end())
      view.generList.push_back({officer->first, officer->second.qual, officer->second.lv, place});
  for (const auto& units : lineUp.unitList)
    view.armyList.push_back({units.index, units.id, units.amount});
  return view;
}

const Feature lineUps([] {
  answer<ArmyWarDuiLieReq>([](Player& p, auto& m) {
    const auto& squad = squadWith(p.world, m.id);
    if (!squad.has(p.id)) refuse(Code::NotInSquad);
    ArmyWarDuiLieRsp list;
    for (const auto& slot : slotsOf(p.world, squad)) {
      // A member without troops still gets a line with its key, but with member 0 and an empty
      // name.
      const bool isSet = slot.number != 0;
      list.list.push_back({slot.key, isSet ? slot.member : 0,
                           isSet ? roleAt(p.world, slot.member).jueSeMing : "",
                           slot.troop.power()});
    }
    return list;
  });
  answer<ArmyWarFormationInfoReq>([](Player& p, auto& m) {
    const auto& squad = squadWith(p.world, m.id);
    // The batId of this request is a slot key, so the member inside it must belong to the same
    // squad as the player who asks.
    if (!squad.has(p.id) || !squad.has(m.batId / slotsOfMember)) refuse(Code::NotInSquad);
    return lineUpView(p.world, m.batId);
  });
  answer<ArmyWarSaveFormationReq>([](Player& p, auto& m) {
    const auto* squad = squadOf(p.world, p.id);
    if (!squad) refuse(Code::NotInSquad);
    if (squad->leader() != p.id) refuse(Code::NotSquadLeader);
    const auto stage = armyWarStage(p.world).state;
    if (!isLineUpOpen(stage)) refuse(Code::LineUpLocked);
    if (m.list.size() > std::size_t(squadSize * troopsOfMember)) refuse(Code::Impossible);
    // The new order replaces the old one as a whole. A key that matches no slot has no effect,
    // because slotsOf only looks up the keys of the slots it has built.
    p.world.all<WarSquad>().change(squad->id).order = m.list;
    return ArmyWarSaveFormationRsp{};
  });
});

}  // namespace

std::vector<SquadSlot> slotsOf(const World& world, const WarSquad& squad) {
  std::vector<SquadSlot> slots;
  for (const auto member : squad.members) {
    auto troops = tournamentTroops(look(world, member));
    if (troops.empty()) slots.push_back({member * slotsOfMember, member});
    for (auto& [number, troop] : troops)
      slots.push_back({member * slotsOfMember + number, member, number, std::move(troop)});
  }
  // Troops that are new since the order was set come last.
  std::ranges::stable_sort(slots, {}, [&](const SquadSlot& slot) {
    return std::ranges::find(squad.order, slot.key) - squad.order.begin();
  });
  return slots;
}

}  // namespace server
