// Forming squads: joining, leaving, inviting, and what stand-ins do about it.
#include "server/army_war/squads.h"

#include "kite/core/find.h"
#include "kite/message/corps/congress.h"
#include "kite/rule/role/looks.h"
#include "kite/rule/role/name.h"
#include "kite/rule/role/role.h"
#include "server/arena/ladder.h"
#include "server/corps/corps.h"
#include "server/service/friends.h"
#include "server/service/mail.h"
#include "server/stand_ins.h"
#include "server/war/conquest.h"

namespace server {
namespace {

constexpr std::size_t mostApplicants = 30, mostInvited = 60;
// The values count up from 1803, so Accepted is 1806; Declined then jumps to 1809.
enum SquadMail : std::int32_t { Invited = 1803, Removed, Disbanded, Accepted, Declined = 1809 };
// These names tie each delayed call made with later() to its handler registered with due(), so
// both sides must use the same constant.
constexpr auto applied = "squadApplied", founded = "squadFounded", wasInvited = "squadInvited";

// Turns a squad that has vanished in the meantime into a refusal before the store is asked for a
// changeable entry.
WarSquad& change(World& world, std::int64_t id) {
  if (!world.all<WarSquad>().find(id)) refuse(Code::SquadGone);
  return world.all<WarSquad>().change(id);
}

void requireForming(const World& world) {
  if (armyWarStage(world).state != ArmyWarForming) refuse(Code::SquadStageOver);
}

const WarSquad& ownSquad(const Player& p) {
  const auto* squad = squadOf(p.world, p.id);
  if (!squad) refuse(Code::NotInSquad);
  return *squad;
}

// Looks the squad up read-only first and asks for the changeable one only after the leader check,
// so a refused request leaves the squad alone.
WarSquad& ledSquad(Player& p) {
  const auto& squad = ownSquad(p);
  if (squad.leader() != p.id) refuse(Code::NotSquadLeader);
  return change(p.world, squad.id);
}

// Both limits are inclusive, and limits of 0 shut nobody out.
bool meetsLimits(const Role& role, const WarSquad& squad) {
  return levelOf(role) >= squad.leastLevel && role.zhanDouLi >= squad.leastPower;
}

// An invitation outweighs everything else: the player gets in even after a removal and below the
// limits. Otherwise the squad must admit at once, the player must meet the limits and must not
// have been removed.
bool takesAtOnce(const WarSquad& squad, const State& role) {
  return contains(squad.invited, role.roleId) ||
         (squad.joinsAtOnce && !contains(squad.removed, role.roleId) &&
          meetsLimits(role.get<Role>(), squad));
}

ArmyWarZuDuiInfoRsp squadInfo(const World& world, RoleId id) {
  ArmyWarZuDuiInfoRsp info;
  const auto server = serverOf(look(world, id));
  for (const WarSquad& squad : world.all<WarSquad>()) {
    if (squad.server != server) continue;
    info.list.push_back({.id = squad.id,
                         .name = squad.name,
                         .value = std::int64_t(squad.members.size()),
                         .value1 = contains(squad.applicants, id),
                         .value2 = roleAt(world, squad.leader()).jueSeMing,
                         .value3 = takesAtOnce(squad, look(world, id))});
  }
  const auto* own = squadOf(world, id);
  // The flag has two meanings. In a squad it tells whether the player leads it; without one,
  // whether an arena rank allows the player to found one, as lead() demands.
  info.leader = own ? own->leader() == id : arenaRankOf(world, id) != 0;
  if (!own) return info;
  info.id = own->id;
  info.isIn = 1;
  info.teamName = own->name;
  info.leaderName = roleAt(world, own->leader()).jueSeMing;
  info.power = squadPower(world, *own);
  info.index = own->segment;
  for (const auto member : own->members) {
    const State& state = look(world, member);
    const Role& role = state.get<Role>();
    // A copy, because the lookups by number below add an empty troop where the member has none.
    auto troops = tournamentTroops(state);
    info.memberList.push_back({.id = member,
                               .rank = std::int32_t(role.touXiang),
                               .name = role.jueSeMing,
                               .value = troops[2].power(),
                               .value1 = troops[3].power(),
                               .value3 = role.yanJing,
                               .level = troops[1].power()});
  }
  return info;
}

Topic squadsWindow(std::int32_t server) { return {TopicKind::Squads, server}; }

void tellRole(World& world, RoleId id) {
  // The view depends on who receives it, so it is built anew for each one, and not at all for
  // those offline.
  if (isOnline(world, id)) tell(world, id, squadInfo(world, id));
}

// Tells everybody who is looking at the list of squads. The members are told anyway.
void tellLookers(World& world, const WarSquad& squad) {
  // Whoever asked for the squad info watches the window of their own server, so a change reaches
  // no lookers on other servers.
  for (const auto id : watching(world, squadsWindow(squad.server)))
    if (!squad.has(id)) tellRole(world, id);
}

ArmyWarApplyListRsp applicantsOf(const World& world, const WarSquad& squad) {
  ArmyWarApplyListRsp list;
  for (const auto id : squad.applicants) {
    const Role& role = roleAt(world, id);
    list.list.push_back(
        {id, role.jueSeMing, std::int32_t(levelOf(role)), role.zhanDouLi, looksOf(role)});
  }
  return list;
}

void enter(World& world, WarSquad& squad, RoleId id) {
  if (squadOf(world, id)) refuse(Code::AlreadyInSquad);
  if (squad.isFull()) refuse(Code::SquadFull);
  squad.members.push_back(id);
  std::erase(squad.invited, id);  // who leaves again needs another invitation
  // Entering withdraws the player's applications everywhere, this squad included. The ids are
  // gathered first and the squads changed afterwards, so that the loop over the store is finished
  // by then.
  std::vector<std::int64_t> others;
  for (const WarSquad& each : world.all<WarSquad>())
    if (contains(each.applicants, id)) others.push_back(each.id);
  for (const auto other : others) {
    auto& left = change(world, other);
    std::erase(left.applicants, id);
    tell(world, left.leader(), applicantsOf(world, left));
  }
  tellSquad(world, squad);
}

// The sequence of checks matters: a full squad refuses even the invited, and the invited are let
// in before the limits are tested. A removed player who meets the limits ends up among the
// applicants.
void apply(Player& p, WarSquad& squad) {
  if (squad.isFull()) refuse(Code::SquadFull);
  if (takesAtOnce(squad, p.state())) return enter(p.world, squad, p.id);
  if (!meetsLimits(p.role, squad)) refuse(Code::SquadLimitsUnmet);
  // Applying twice is not an error; the first application simply stands.
  if (contains(squad.applicants, p.id)) return;
  if (squad.applicants.size() >= mostApplicants) refuse(Code::TooManyApplicants);
  squad.applicants.push_back(p.id);
  if (isStandIn(squad.leader()))
    return Player(p.world, squad.leader()).later(replyDelay(), applied, p.id);
  tell(p.world, squad.leader(), applicantsOf(p.world, squad));
}

// To every squad that would have the player, until one takes them at once.
void applyToAll(Player& p) {
  // The filter repeats the conditions of apply(), so that one full or choosy squad does not refuse
  // the whole request. Ids are kept because entering a squad changes others.
  std::vector<std::int64_t> open;
  for (const WarSquad& squad : p.world.all<WarSquad>())
    if (squad.server == serverOf(p.state()) && !squad.isFull() &&
        (takesAtOnce(squad, p.state()) ||
         (meetsLimits(p.role, squad) && squad.applicants.size() < mostApplicants)))
      open.push_back(squad.id);
  if (open.empty()) refuse(Code::SquadLimitsUnmet);
  for (const auto id : open)
    if (!squadOf(p.world, p.id)) apply(p, change(p.world, id));
}

std::string freeName(const World& world, std::string wanted) {
  // Captures the name by reference, so each test sees the lengthened one: if "Corsairs" and
  // "Corsairs2" are taken, the result is "Corsairs22".
  const auto isTaken = [&] {
    return std::ranges::any_of(world.all<WarSquad>(),
                               [&](const WarSquad& squad) { return sameWord(squad.name, wanted); });
  };
  while (isTaken()) wanted += '2';
  return wanted;
}

void lead(Player& p) {
  requireForming(p.world);
  if (squadOf(p.world, p.id)) refuse(Code::AlreadyInSquad);
  if (arenaRankOf(p.world, p.id) == 0) refuse(Code::MayNotLeadSquad);
  const auto name = freeName(p.world, p.role.jueSeMing);
  // The new squad has no members until enter() adds the founder, and leader() needs at least one.
  // Nothing in between may ask for its leader. All checks come earlier, so a refusal leaves no
  // empty squad behind.
  WarSquad& squad = p.world.all<WarSquad>().add();
  squad.server = serverOf(p.state());
  squad.name = name;
  enter(p.world, squad, p.id);
  constexpr int applicants = 2;
  for (int each = 0; each < applicants; ++each) p.later(replyDelay(), founded, each);
}

// Without its leader a squad is no more.
void leave(World& world, RoleId id) {
  const auto* squad = squadOf(world, id);
  if (!squad) refuse(Code::NotInSquad);
  if (squad->leader() != id) {
    auto& left = change(world, squad->id);
    std::erase(left.members, id);
    tellSquad(world, left);
    return;
  }
  // A copy, as the name, members and applicants are still needed once the squad is erased. Erasing
  // comes first so that the views sent below no longer show it.
  const auto gone = *squad;
  world.all<WarSquad>().erase(gone.id);
  tellLookers(world, gone);
  for (const auto member : gone.members) {
    if (member == id) continue;
    // tellLookers skips everybody in the copied member list, so the former members are told here.
    tellRole(world, member);
    sendMail(world, member, {Disbanded, {roleAt(world, id).jueSeMing, gone.name}});
  }
  for (const auto applicant : gone.applicants)  // nobody else will answer them
    sendMail(world, applicant, {Disbanded, {roleAt(world, id).jueSeMing, gone.name}});
}

ArmyWarProcessApplyRsp process(Player& p, const ArmyWarProcessApplyReq& m) {
  requireForming(p.world);
  auto& squad = ledSquad(p);
  const bool accepts = m.isPass == AcceptSquadApplicant;
  if (m.roleId != 0 && !contains(squad.applicants, m.roleId)) refuse(Code::ApplicationGone);
  // Refuses only if the squad is full from the start. Filling up midway ends the loop instead:
  // with one seat free and three applicants accepted together, the first enters and the other two
  // stay on the list.
  if (accepts && squad.isFull()) refuse(Code::SquadFull);
  // A roleId of 0 stands for all applicants. The list is copied because enter() and the erase
  // below shorten the original during the loop.
  const auto handled = m.roleId == 0 ? squad.applicants : std::vector{m.roleId};
  for (const auto id : handled) {
    if (accepts && squad.isFull()) break;
    // enter() would refuse somebody who already has a squad and so break off the whole batch; such
    // an applicant is just dropped from the list.
    if (accepts && !squadOf(p.world, id)) {
      enter(p.world, squad, id);
      sendMail(p.world, id, {Accepted, {squad.name}});
    } else if (!accepts) {
      if (isStandIn(id)) squad.removed.push_back(id);  // so that another one applies next
      sendMail(p.world, id, {Declined, {squad.name}});
    }
    std::erase(squad.applicants, id);
    tellRole(p.world, id);
  }
  return {m.roleId, m.isPass};
}

// The invited player is told by mail, and needs no approval.
void invite(Player& p, RoleId id, const std::string& comment) {
  requireForming(p.world);
  checkCorpsText(comment);
  auto& squad = ledSquad(p);
  const State* guest = findRole(p.world, id);
  if (!guest || serverOf(*guest) != squad.server) refuse(Code::NoSuchCitizen);
  checkBlocks(p.state(), *guest);
  if (squadOf(p.world, id)) refuse(Code::AlreadyInSquad);
  if (squad.isFull()) refuse(Code::SquadFull);
  if (contains(squad.invited, id)) return;  // one letter is enough
  // New invitations are appended, so the first entry is the oldest. Whoever is pushed out loses
  // the right to enter at once.
  if (squad.invited.size() >= mostInvited) squad.invited.erase(squad.invited.begin());
  // This entry is what lets the guest in without approval, through takesAtOnce.
  squad.invited.push_back(id);
  if (isStandIn(id)) return Player(p.world, id).later(replyDelay(), wasInvited, squad.id);
  sendMail(p.world, id, {Invited, {p.role.jueSeMing, squad.name, comment}});
}

// The stand-in without a squad whose power comes closest to the player's.
void attractApplicant(Player& p) {
  const auto* squad = squadOf(p.world, p.id);
  // Runs from timers, when the stage or the squad may have changed since, so it returns quietly
  // instead of refusing.
  if (armyWarStage(p.world).state != ArmyWarForming || !squad || squad->leader() != p.id ||
      squad->isFull())
    return;
  RoleId best = 0;
  std::int64_t least = INT64_MAX;
  for (const RoleId id : standIns(p.world, squad->server)) {
    const Role& role = roleAt(p.world, id);
    const auto distance = std::abs(role.zhanDouLi - p.role.zhanDouLi);
    if (distance >= least || squadOf(p.world, id) || contains(squad->applicants, id) ||
        contains(squad->removed, id) || !meetsLimits(role, *squad))
      continue;
    best = id;
    least = distance;
  }
  if (best == 0) return;
  Player standIn(p.world, best);
  act(standIn, ArmyWarJoinReq{squad->id});
}

void answerMembership() {
  answer<ArmyWarZuDuiInfoReq>([](Player& p, auto&) {
    // Asking for the info also subscribes the player to the squads of their server, which is how
    // tellLookers finds them later.
    watch(p, squadsWindow(serverOf(p.state())));
    return squadInfo(p.world, p.id);
  });
  answer<ArmyWarJoinReq>([](Player& p, auto& m) {
    requireForming(p.world);
    if (squadOf(p.world, p.id)) refuse(Code::AlreadyInSquad);
    if (m.id == 0) {
      applyToAll(p);
    } else {
      auto& squad = change(p.world, m.id);
      // A squad of another server is treated as gone, in line with squadInfo, which does not list
      // it.
      if (squad.server != serverOf(p.state())) refuse(Code::SquadGone);
      apply(p, squad);
    }
    return ArmyWarJoinRsp{m.id};
  });
  answer<ArmyWarBackTeamReq>([](Player& p, auto&) {
    lead(p);
    return ArmyWarBackTeamRsp{};
  });
  answer<ArmyWarExitReq>([](Player& p, auto&) {
    requireForming(p.world);
    leave(p.world, p.id);
    return ArmyWarExitRsp{};
  });
  answer<ArmyWarKickOutReq>([](Player& p, auto& m) {
    requireForming(p.world);
    auto& squad = ledSquad(p);
    // The leader is excluded because leave() with the leader's id would disband the squad.
    if (!squad.has(m.id) || m.id == p.id) refuse(Code::NotInSquad);
    // A removed player needs approval to come back.
    squad.removed.push_back(m.id);
    leave(p.world, m.id);
    // No longer a member, the removed player is not reached by the tellSquad inside leave().
    tellRole(p.world, m.id);
    sendMail(p.world, m.id, {Removed, {p.role.jueSeMing, squad.name}});
    return ArmyWarKickOutRsp{m.id};
  });
  answer<ArmyWarTeamInfoReq>([](Player& p, auto& m) {
    const auto* squad = p.world.all<WarSquad>().find(m.id);
    if (!squad) refuse(Code::SquadGone);
    ArmyWarTeamInfoRsp card{squad->name, squadPower(p.world, *squad),
                            roleAt(p.world, squad->leader()).jueSeMing};
    for (const auto id : squad->members) card.list.push_back({roleAt(p.world, id).jueSeMing, id});
    return card;
  });
}

void answerLeader() {
  answer<ArmyWarTeamRenameReq>([](Player& p, auto& m) {
    auto& squad = ledSquad(p);
    checkCorpsName(m.teamName);
    // freeName returns its argument unchanged only if the name is free. The squad's own name would
    // count as taken, so a new spelling that sameWord regards as equal is let through first.
    if (!sameWord(m.teamName, squad.name) && freeName(p.world, m.teamName) != m.teamName)
      refuse(Code::SquadNameTaken);
    squad.name = m.teamName;
    tellSquad(p.world, squad);
    return ArmyWarTeamRenameRsp{squad.id, squad.name};
  });
  answer<ArmyWarApplyListReq>([](Player& p, auto&) {
    const auto* squad = squadOf(p.world, p.id);
    // Anyone but the leader gets an empty list instead of a refusal.
    return squad && squad->leader() == p.id ? applicantsOf(p.world, *squad) : ArmyWarApplyListRsp{};
  });
  answer<ArmyWarProcessApplyReq>(process);
  answer<ArmyWarApplyLimitReq>([](Player& p, auto&) {
    const auto& squad = ownSquad(p);
    return ArmyWarApplyLimitRsp{squad.joinsAtOnce, squad.leastLevel, squad.leastPower};
  });
  answer<ArmyWarSettingLimitReq>([](Player& p, auto& m) {
    auto& squad = ledSquad(p);
    squad.joinsAtOnce = m.joinType == SquadByLimits;
    // Negative limits become 0. The new settings apply to later requests; players already on the
    // list of applicants stay there.
    squad.leastLevel = std::max(m.lvLimit, 0);
    squad.leastPower = std::max<std::int64_t>(m.powerLimit, 0);
    // The list shows each looker whether the squad would take them at once, and that may have
    // changed with the settings.
    tellLookers(p.world, squad);
    return ArmyWarSettingLimitRsp{squad.id, squad.joinsAtOnce, squad.leastLevel, squad.leastPower};
  });
  answer<ArmyWarInviteTeamReq>([](Player& p, auto& m) {
    invite(p, m.roleId, m.comment);
    return ArmyWarInviteTeamRsp{};
  });
}

const Feature squads([] {
  answerMembership();
  answerLeader();
  due(applied, [](Player& leader, std::int64_t applicant) {
    const auto* squad = squadOf(leader.world, leader.id);
    // During the delay the squad may have been disbanded, or the applicant may have entered
    // another one and been taken off this list.
    if (!squad || !contains(squad->applicants, applicant)) return;
    act(leader, ArmyWarProcessApplyReq{
                    applicant, squad->isFull() ? RefuseSquadApplicant : AcceptSquadApplicant});
  });
  due(wasInvited, [](Player& guest, std::int64_t id) {
    const auto* squad = guest.world.all<WarSquad>().find(id);
    // Goes through the normal join request, where the stage is checked again.
    if (squad && !squad->isFull() && !squadOf(guest.world, guest.id))
      act(guest, ArmyWarJoinReq{id});
  });
  due(founded, [](Player& p, auto) { attractApplicant(p); });
  // The checks inside attractApplicant make it do nothing for anyone who does not lead a squad
  // with room while squads are forming.
  habit("applyToSquad", 240, attractApplicant);
});

}  // namespace

// Searches all squads and returns null if none has the player. The pointer leads into the store,
// so leave() copies the squad before erasing it.
const WarSquad* squadOf(const World& world, RoleId id) {
  for (const WarSquad& squad : world.all<WarSquad>())
    if (squad.has(id)) return &squad;
  return nullptr;
}

// Adds up every troop of every member anew on each call, so the sum follows the present troops.
std::int64_t squadPower(const World& world, const WarSquad& squad) {
  std::int64_t sum = 0;
  for (const auto id : squad.members)
    for (const auto& [number, troop] : tournamentTroops(look(world, id))) sum += troop.power();
  return sum;
}

void tellSquad(World& world, const WarSquad& squad) {
  for (const auto id : squad.members) tellRole(world, id);
  tellLookers(world, squad);
}

// Squads of neighbors in power, spread over the whole server, so that every player finds equals.
// Each run gives them other names, or the strongest would always have the same.
void makeStandInSquads(World& world, std::int32_t run) {
  static constexpr std::string_view names[] = {
      "Storm Gulls",  "Corsairs",    "Iron Tide",   "Night Watch", "Wolf Pack",   "Typhoon",
      "Vanguard",     "Breakers",    "Sea Foxes",   "Red Anchors", "Long Shots",  "Deep Current",
      "Steel Herons", "Harbor Cats", "Cold Front",  "Old Salts",   "Lightships",  "Thunderheads",
      "Mavericks",    "Blue Lance",  "Ice Runners", "Fog Horns",   "Reef Sharks", "Last Buoy"};
  constexpr std::size_t membersOfEach = 4;
  constexpr std::size_t movesOn = 7;
  // Run 1 starts at name 7 and run 3 at name 21. As 7 and 24 share no divisor, the start comes
  // back to the same name only after 24 runs.
  std::size_t made = std::size_t(run) * movesOn;
  for (std::int32_t server = homeServer; server < homeServer + serverCount; ++server) {
    auto ids = standIns(world, server);
    std::ranges::stable_sort(ids, std::greater(),
                             [&](RoleId id) { return roleAt(world, id).zhanDouLi; });
    const std::size_t count = server == homeServer ? 9 : 5;
    for (std::size_t each = 0; each < count && ids.size() >= count * membersOfEach; ++each) {
      const auto first = ids.begin() + std::ptrdiff_t(ids.size() / count * each);
      WarSquad& squad = world.all<WarSquad>().add();
      squad.server = server;
      // The counter runs on across servers and wraps around after the last name; freeName then
      // lengthens a name already in use.
      squad.name = freeName(world, std::string(names[made++ % std::size(names)]));
      // The list is sorted by falling power, so the strongest of the four comes first and is the
      // leader.
      squad.members.assign(first, first + membersOfEach);
      // True for squads 2, 5 and 8 on the home server and for squad 2 elsewhere. Their least level
      // is half the leader's, rounded down: 61 gives 30.
      squad.joinsAtOnce = each % 3 == 2;
      if (squad.joinsAtOnce) squad.leastLevel = std::int32_t(levelOf(roleAt(world, *first)) / 2);
    }
  }
}

}  // namespace server
