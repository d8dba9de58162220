// The feeds of a corps, and the calls that its members send.
#include "kite/config/world/map.h"
#include "kite/message/bag/bag.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/corps/corps.h"
#include "kite/rule/role/role.h"
#include "server/bag/bag.h"
#include "server/corps/corps.h"
#include "server/open_days.h"
#include "server/service/friends.h"
#include "server/service/mail.h"
#include "server/world/map.h"
#include "server/world/site.h"

namespace server {
namespace {

using namespace GameDef;

// Keeps three news feeds for each corps and passes alarms, calls and letters between its members.
// The fight watcher and callers of addCorpsNews() fill the feeds through putFirst(), and the page
// requests read them through feedsOf(). An alarm or a paid call first lists the maps under attack
// with attackedMaps(), then call() picks a map from that list for each member. The feeds are
// erased when a player leaves and the corps itself no longer exists.
constexpr std::size_t mostNews = 100;

// Under the id of its corps, and apart from it because it is large. The newest come first.
struct CorpsFeeds {
  std::int64_t id = 0;
  std::vector<MilitaryNews> military;
  std::vector<CivilNews> civil, honors;
};

template <class Entry>
void putFirst(std::vector<Entry>& feed, Entry entry) {
  // One insertion adds one entry, so a single pop_back() restores the limit: 100 entries become
  // 101, and the oldest goes.
  feed.insert(feed.begin(), std::move(entry));
  if (feed.size() > mostNews) feed.pop_back();
}

// Reading creates no record: a corps without news gets the shared empty feeds, which are static so
// that the returned reference stays valid.
const CorpsFeeds& feedsOf(Player& p) {
  static const CorpsFeeds none;
  const auto* feeds = p.world.all<CorpsFeeds>().find(corpsOf(p).id);
  return feeds ? *feeds : none;
}

// The maps on which the player's bases are attacked, the soonest attack first. At home while there
// is none.
std::vector<std::int32_t> attackedMaps(const Player& p) {
  std::vector<std::pair<double, std::int32_t>> attacks;
  // A march whose warned is empty is left out, so an attack that nobody has been warned of doesn't
  // show in where the call points.
  for (const auto& march : p.world.all<MarchingTroop>())
    if (march.kind == TROOP_PLAYER && march.targetId == p.id && !march.warned.empty())
      attacks.emplace_back(march.until, march.mapId);
  if (attacks.empty()) return {WorldMap};
  // Pairs sort by time and then by map id. Marches until 500 on map 2 and until 300 on map 1 give
  // {1, 2}. A map may appear twice, which does no harm since call() takes the first that fits.
  std::ranges::sort(attacks);
  std::vector<std::int32_t> maps;
  for (const auto& [until, mapId] : attacks) maps.push_back(mapId);
  return maps;
}

bool canSendTroop(const World& world, const State& member, std::int32_t mapId) {
  // WorldMap passes without a look at the base. Elsewhere the base must be tested first, because
  // an empty position can't be dereferenced.
  const auto base = basePos(member, mapId);
  return mapId == WorldMap || (base && objectAt(world, mapId, *base)->outState != 1);
}

// Each member is called to the first of these maps on which they can send a troop. False: nobody
// else who is online can.
bool call(Player& p, const std::string& words, const std::vector<std::int32_t>& maps) {
  bool canAnybodyCome = false;
  for (const auto& seat : corpsOf(p).members) {
    const State& member = look(p.world, seat.roleId);
    const auto map =
        std::ranges::find_if(maps, [&](auto id) { return canSendTroop(p.world, member, id); });
    // Without a suitable map the member is neither told nor counted.
    if (map == maps.end()) continue;
    // The caller doesn't count as help. Somebody who blocks the caller does, though no message
    // reaches them, because the block is looked at only afterwards.
    canAnybodyCome |= seat.roleId != p.id && awaySeconds(p.world, seat.roleId) == 0;
    // The position sent is that of the caller's base on the chosen map, or 0 if the caller has
    // none there.
    if (!blocks(member, p.id))
      tell(p.world, seat.roleId,
           CorpsCallNotify{p.role.jueSeMing, words, basePos(p.state(), *map).value_or(0), *map});
  }
  return canAnybodyCome;
}

const Feature news([] {
  answer<CorpsInformationReq>([](Player& p, auto& m) {
    return CorpsInformationRsp{std::max(m.page, 1), corpsPage(feedsOf(p).military, m.page)};
  });
  answer<CorpsMinQingReq>([](Player& p, auto& m) {
    const auto& feed = m.type == CivilFeed ? feedsOf(p).civil : feedsOf(p).honors;
    return CorpsMinQingRsp{m.type, std::max(m.page, 1), corpsPage(feed, m.page)};
  });
  // An attack on a base is over when it is beaten off, or once the base's own defense has fought.
  fightWatchers().push_back([](World& world, const Clash& fought) {
    // The attacker's win over a defender other than the base's owner writes nothing yet, while a
    // lost attack is written at once, whoever beat it off.
    const auto& report = fought.report;
    const RoleId victim = report.battleFieldId;
    if (report.type == TROOP_PLAYER && (!fought.won || report.defId == victim))
      addMilitaryNews(world, report.atkId, victim, fought.won);
  });
  onLeavingCorps([](Player& p, std::int64_t corpsId) {
    // The corps record has to be gone by now for the feeds to go too; while others remain in the
    // corps, they keep its news.
    if (!p.world.all<Corps>().find(corpsId)) p.world.all<CorpsFeeds>().erase(corpsId);
  });

  answer<CorpsAlarmReq>([](Player& p, auto&) {
    // This refusal tells until when it lasts.
    if (const double next = p.read<CorpsLife>().alarmAt + alarmPauseSeconds; p.world.now < next)
      return p.push(ErrCodeArgNotify{Code::Wait, std::to_string(std::int64_t(next))});
    p.get<CorpsLife>().alarmAt = p.world.now;
    if (!call(p, "", attackedMaps(p))) refuse(Code::NobodyCanCome);
  });
  answer<CorpsBuyCallupReq>([](Player& p, auto& m) {
    // Both text checks come before the gold is taken, so an unfit text costs nothing.
    if (m.context.empty()) refuse(Code::CorpsTextUnfit);
    checkCorpsText(m.context);
    take(p, ITEM_GOLD, commonCfg("corpsCallGold"));
    // canSendTroop() holds for WorldMap in every case, so with that map at the end no member is
    // skipped, and a map under attack still comes first.
    auto maps = attackedMaps(p);
    maps.push_back(WorldMap);  // so that everybody reads it
    call(p, m.context, maps);
  });
  answer<CorpsSendEMailReq>([](Player& p, auto& m) {
    if (m.content.empty()) refuse(Code::CorpsTextUnfit);
    checkCorpsText(m.content);
    const Corps& corps = corpsOf(p, CORPS_POS_2);
    if (levelOf(p.role) < levelLimit("teammaillvlmt", openDays(p.world))) refuse(Code::LevelTooLow);
    for (const auto& seat : corps.members)
      if (isHuman(seat.roleId) && seat.roleId != p.id)
        sendLetter(p, seat.roleId, corps.name, m.content);
    keepCopy(p, corps.name, corps.name, m.content);
    return CorpsSendEMailRsp{};
  });
  answer<CityWarArmyAssemblyReq>([](Player& p, auto& m) {
    const Corps& corps = corpsOf(p, CORPS_POS_2);
    if (!config<ChengShiCfg>().find(m.cityId)) refuse(Code::Impossible);
    for (const auto& seat : corps.members)
      if (seat.roleId != p.id) tell(p.world, seat.roleId, CityWarArmyAssemblyNotify{m.cityId});
    return CityWarArmyAssemblyRsp{};
  });
});

}  // namespace

void addCorpsNews(World& world, std::int64_t corpsId, std::int32_t newsId,
                  const std::vector<std::string>& parts, CorpsNewsType feed) {
  CivilNews entry{.id = newsId, .time = std::int64_t(world.now)};
  // The first part is known by its address, not its text, so {"A", "A"} gives "A#A". An empty list
  // leaves the content empty.
  for (const auto& part : parts) entry.content += (&part == &parts.front() ? "" : "#") + part;
  auto& feeds = world.all<CorpsFeeds>().put(corpsId);
  putFirst(feed == CivilFeed ? feeds.civil : feeds.honors, std::move(entry));
}

void addMilitaryNews(World& world, std::int64_t attacker, std::int64_t target, bool won) {
  // An id that belongs to no role gives a default Role, so the entry can still be written for the
  // other side.
  const auto roleOf = [&](std::int64_t id) {
    return findRole(world, id) ? roleAt(world, id) : Role();
  };
  const Role from = roleOf(attacker), to = roleOf(target);
  MilitaryNews entry{attacker, target, from.jueSeMing, to.jueSeMing, won, std::int64_t(world.now)};
  // The set drops duplicates, so a fight inside one corps is written once. If corps 7 beats a base
  // of corps 9, the entry of 7 has won set to true and that of 9 has againstReader; a lost attack
  // is false for both.
  for (const auto corpsId : std::set{from.junTuanId, to.junTuanId}) {
    // Id 0 means that this side is in no corps.
    if (corpsId == 0) continue;
    entry.won = won && corpsId != from.junTuanId ? MilitaryNews::againstReader : won;
    putFirst(world.all<CorpsFeeds>().put(corpsId).military, entry);
  }
}

}  // namespace server
