#include <algorithm>

#include "kite/core/random.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "server/chat/chat.h"
#include "server/corps/corps.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"
#include "server/war/warlord.h"
#include "server/world/map.h"
#include "server/world/marches.h"

// Stand-ins of all servers take part in the warlord war. They move in beside their corps, attack
// bases of about their own strength, and come to the rescue when a member calls in the corps chat.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t lowestLevel = 15;
constexpr double roundSeconds = 600;
constexpr int attacksPerRound = 16;
constexpr double talkPause = 300;  // seconds

// Gives the tile of the first ally who has joined, or a random free one if there is none. The
// ally's tile is taken, of course, but joinWarlordWar looks for a free one near it.
std::int32_t placeFor(const World& world, const Role& role) {
  for (const auto id : warlords(world))
    if (areAllies(role, roleAt(world, id)))
      return basePos(look(world, id), CrossServerMap).value_or(0);
  return randomFreeTile(world, CrossServerMap);
}

void moveIn(World& world) {
  for (const auto id : standIns(world, 0)) {
    // Those who have joined are passed over, since a second base would be refused.
    if (levelOf(roleAt(world, id)) < lowestLevel || warlordBase(world, id).hasJoined) continue;
    Player standIn(world, id);
    act(standIn, WarlordJoinMapReq{placeFor(world, standIn.role)});
  }
}

bool canFight(const World& world, RoleId id) {
  return isStandIn(id) && !warlordBase(world, id).isOut && canMarch(world, id);
}

void send(World& world, RoleId id, std::int32_t kind, RoleId target) {
  const auto pos = basePos(look(world, target), CrossServerMap);
  if (!pos) return;
  auto lineUp = strongestLineUp(look(world, id));
  const auto full = settingsOf<JunFaFenZhengCfg>().fanrong;
  for (auto& units : lineUp.unitList)
    units.amount = warlordCapacity(units.amount, warlordBase(world, id).fanRong, full);
  // Places that the cut has emptied are dropped, and if none is left nobody marches.
  std::erase_if(lineUp.unitList, [](auto& units) { return units.amount == 0; });
  if (lineUp.unitList.empty()) return;
  auto march = marchRequest(kind, *pos, lineUp);
  // The tile belongs to the cross-server map, so the march has to name that map.
  march.mapId = CrossServerMap;
  Player standIn(world, id);
  act(standIn, march);
}

bool mayAttack(const World& world, RoleId attacker, RoleId id) {
  const auto& base = warlordBase(world, id);
  return id != attacker && !base.isOut && !isShieldedWarlord(world, base) &&
         !areAllies(roleAt(world, attacker), roleAt(world, id));
}

// The stand-in whose power is closest, among those whom the attacker may attack.
RoleId equalOf(const World& world, RoleId attacker, std::vector<RoleId> ids) {
  std::erase_if(ids, [&](RoleId id) { return !isStandIn(id) || !mayAttack(world, attacker, id); });
  const auto power = roleAt(world, attacker).zhanDouLi;
  // The minimum needs at least one candidate; 0 says that there is none. An attacker with a power
  // of 500 prefers 560 to 420, as 60 is less than 80.
  return ids.empty() ? 0 : std::ranges::min(ids, {}, [&](RoleId id) {
    return std::abs(roleAt(world, id).zhanDouLi - power);
  });
}

std::vector<RoleId> someOf(std::vector<RoleId> ids, std::size_t most) {
  // Shuffles only as far as needed: each step brings a random one of those not yet drawn to place
  // i, so nobody is drawn twice. For 2 out of 5, the first comes from places 0 to 4 and the second
  // from 1 to 4. If there are fewer than wanted, all are returned.
  for (std::size_t i = 0; i < std::min(most, ids.size()); ++i)
    std::swap(ids[i], ids[std::size_t(random(std::int64_t(i), std::ssize(ids) - 1))]);
  ids.resize(std::min(most, ids.size()));
  return ids;
}

void fightRound(World& world) {
  if (warlordState(world) != WarlordFighting) return;
  const auto all = warlords(world);
  // The draw includes humans and those who can't march, so fewer than 16 attacks may set out. Each
  // attacker compares itself with 12 others drawn anew, not with all, so its targets vary from
  // round to round.
  for (const auto id : someOf(all, attacksPerRound))
    if (canFight(world, id))
      if (const auto target = equalOf(world, id, someOf(all, 12)))
        send(world, id, TROOP_PLAYER, target);
}

// Every second raider can win, being up to half as strong again as the base's defense. The others
// have half its strength at most. A base that is never repaired is a ruin after some hours.
void raidHuman(Player& human) {
  const World& world = human.world;
  const auto& base = warlordBase(world, human.id);
  // A ruin is left alone, which gives its owner the time to repair it.
  if (warlordState(world) != WarlordFighting || !base.hasJoined || base.ruinedUntil != 0) return;
  // The count goes up with each turn, even if nobody sets out. The first turn is a harmless one,
  // the second a dangerous one, and so on.
  const bool isDangerous = changeWarlordBase(human).raids++ % 2 == 1;
  const auto defense = defenceOf(human.state(), CrossServerMap).power();
  // Against a defense of 1000, a dangerous raider has up to 1500 and a harmless one up to 500. If
  // nobody is weak enough, a harmless turn passes without a raid.
  const auto most = isDangerous ? defense * 3 / 2 : defense / 2;
  auto ids = warlords(world);
  std::erase_if(ids,
                [&](RoleId id) { return !canFight(world, id) || !mayAttack(world, id, human.id); });
  std::ranges::sort(ids, {}, [&](RoleId id) { return roleAt(world, id).zhanDouLi; });
  const auto tooStrong = std::ranges::partition_point(
      ids, [&](RoleId id) { return strongestTroopOf(look(world, id)).power() <= most; });
  if (tooStrong != ids.begin()) {
    send(human.world, *std::prev(tooStrong), TROOP_PLAYER, human.id);
  } else if (isDangerous && !ids.empty()) {
    send(human.world, ids.front(), TROOP_PLAYER, human.id);  // there is hardly a defense
  }
}

// A call for help names the tile of the base.
void hearCall(Player& speaker, const ChatData& line) {
  constexpr std::size_t mostRescuers = 2;
  const auto pos = basePos(speaker.state(), CrossServerMap);
  const auto& base = warlordBase(speaker.world, speaker.id);
  // The tile looked for in the text is the speaker's own, so players can call help only for their
  // own base.
  if (line.channel != CorpsChannel || !isHuman(speaker.id) || !pos || !base.hasJoined ||
      warlordState(speaker.world) != WarlordFighting ||
      line.contentInfo.msg.find(std::to_string(*pos)) == std::string::npos)
    return;
  auto ids = warlords(speaker.world);
  std::erase_if(ids, [&](RoleId id) {
    return !canFight(speaker.world, id) || !areAllies(speaker.role, roleAt(speaker.world, id));
  });
  // A base can be rescued only a few times, so those come who restore the most.
  std::ranges::sort(ids, std::greater(),
                    [&](RoleId id) { return roleAt(speaker.world, id).zhanDouLi; });
  ids.resize(std::min(ids.size(), mostRescuers));
  for (const auto id : ids) {
    Player rescuer(speaker.world, id);
    // The rescuer sets out later, and the handler of this timer checks again whether there is
    // still something to do.
    rescuer.later(replyDelay(), "warlordRescue", speaker.id);
  }
}

// A warlord says something in the chat of the map, one line after the other.
void talk(World& world) {
  constexpr const char* lines[] = {"Who left a base unguarded? Thank you! <e>15</e>",
                                   "Hands off my copper! <e>11</e>",
                                   "Ceasefire until lunch, anyone? <e>40</e>",
                                   "Hold the line, everyone. <e>26</e>",
                                   "The first ten are easy to find. <e>34</e>",
                                   "Repairs cost me a fortune today. <e>4</e>",
                                   "Well fought, whoever that was! <e>20</e>",
                                   "My score was higher yesterday. <e>10</e>",
                                   "A truce with the north, war with the rest.",
                                   "I can see your carrier from here. <e>25</e>",
                                   "One more attack, then I'm out of units. <e>37</e>",
                                   "Whoever holds the middle, enjoy it while it lasts.",
                                   "That was my last shield. <e>33</e>",
                                   "See you all in the rankings! <e>35</e>"};
  auto ids = warlords(world);
  std::erase_if(ids, [](RoleId id) { return !isStandIn(id); });
  if (!isWarlordOpen(warlordState(world)) || ids.empty()) return;
  Player standIn(world, someOf(ids, 1).front());
  // The time picks the line, so no position has to be stored. At 3000 seconds it is the one with
  // index 10, at 3300 the next, and after the last the first follows again.
  act(standIn,
      ChatReq{{.channel = WorldChannel,
               .mapId = CrossServerMap,
               .contentInfo = {TypedContent,
                               lines[std::size_t(world.now / talkPause) % std::size(lines)]}}});
}

const Feature warlordStandIns([] {
  onStage(warlordEvent, [](World& world, const Stage& stage) {
    if (stage.state == WarlordMovingIn) world.later(0, "warlordsMoveIn");
    if (stage.state == WarlordFighting) world.later(0, "warlordRound");
  });
  due("warlordsMoveIn", [](World& world, auto) {
    if (isWarlordOpen(warlordState(world))) moveIn(world);
  });
  // Two handlers, so that the war goes on after a march that is refused.
  due("warlordRound", [](World& world, auto) {
    // The chain of rounds ends by itself: when the fighting is over, no further timer is set.
    if (warlordState(world) == WarlordFighting) world.later(roundSeconds, "warlordRound");
  });
  due("warlordRound", [](World& world, auto) { fightRound(world); });
  habit("warlordRaid", 1200, raidHuman);
  serverHabit("warlordTalk", talkPause, talk);
  onChat(hearCall);
  due("warlordRescue", [](Player& rescuer, RoleId id) {
    const auto& base = warlordBase(rescuer.world, id);
    const auto settings = settingsOf<JunFaFenZhengCfg>();
    // Since the call, the base may have been repaired, knocked out or rescued by others, and the
    // rescuer may have become busy. Then nobody is sent, as the march would be in vain.
    if (warlordState(rescuer.world) == WarlordFighting && canFight(rescuer.world, rescuer.id) &&
        !base.isOut && base.fanRong < settings.fanrong && base.rescues < settings.other_recovery &&
        areAllies(rescuer.role, roleAt(rescuer.world, id)))
      send(rescuer.world, rescuer.id, TROOP_RESCUE, id);
  });
});

}  // namespace
}  // namespace server
