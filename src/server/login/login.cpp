#include <algorithm>
#include <ctime>

#include "engine/font.h"
#include "kite/message/circle/circle.h"
#include "kite/message/login/local_server.h"
#include "kite/message/role/role.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/days.h"
#include "server/login/beginner.h"
#include "server/login/midnight.h"
#include "server/login/online_time.h"
#include "server/login/ticket.h"
#include "server/lost_game.h"
#include "server/open_days.h"
#include "server/servers.h"
#include "server/world/map.h"

namespace server {
namespace {

constexpr auto serverVersion = "1";  // the client asks for a restart when it changes

std::tm localTime(double seconds) {
  const auto time = std::time_t(seconds);
  return *std::localtime(&time);
}

void awaitHour(Player& p) {
  const std::tm now = localTime(p.world.now);
  p.again(3600 - now.tm_min * 60 - now.tm_sec, "hour");
}

struct LatestDay {  // of a player, or of the world
  std::int32_t day = 0;
};

// Of the days on which the server was stopped only the last begins.
void awaitDay(Player& p) {
  p.get<LatestDay>().day = dayOf(p.world);
  const double next = std::max(timeOn(dayOf(p.world) + 1), timeOn(dayOf(p.world.present)));
  p.later(next - p.world.now, "midnight");
}

}  // namespace

bool hasNewDay(const World& world) { return dayOf(world) > world.read<LatestDay>().day; }

void endDay(World& world) {
  world.shared.get<LatestDay>().day = dayOf(world);
  for (const RoleId id : humansIn(world)) {
    Player p(world, id);
    const auto midnight = world.deadlines.when(id, "midnight", 0);
    if (midnight > world.now && p.read<LatestDay>().day < dayOf(world)) p.later(0, "midnight");
  }
}

struct Account {
  std::string name;
};

// From 1 to 32 characters, without quotes and control characters.
bool fitsAsAccount(std::string_view name) {
  constexpr int longest = 32;
  int count = 0;
  for (; !name.empty() && count <= longest; ++count) {
    const char32_t c = engine::nextCharacter(name);
    if (c < ' ' || c == '"' || c == '\'' || (c >= 0x7F && c < 0xA0)) return false;
  }
  return count >= 1 && count <= longest;
}

RoleId findAccount(const World& world, std::string_view account) {
  RoleId similar = 0;
  for (const auto& [id, role] : world.roles) {
    if (!isHuman(id)) continue;
    const std::string& name = role.get<Account>().name;
    if (name == account) return id;
    // Accounts of older saved games may end in a blank, which clients no longer send.
    if (name.substr(0, name.find_last_not_of(' ') + 1) == account) similar = id;
  }
  return similar;
}

// The role of an account, made when it has none.
Player roleOf(World& world, const std::string& account) {
  if (const RoleId id = findAccount(world, account)) return {world, id};
  if (!fitsAsAccount(account)) refuse(Code::AccountUnfit);
  const auto afterHumans = world.roles.lower_bound(firstStandInId);
  const RoleId id =
      afterHumans == world.roles.begin() ? firstHumanId : std::prev(afterHumans)->first + 1;
  world.addRole(id);
  Player made(world, id);
  made.get<Account>().name = account;
  const auto tile = freeTileNear(world, WorldMap, std::int32_t(beginner.zuoBiao));
  made.role = beginner;
  made.role.zuoBiao = tile;
  made.role.jingYanMax = upLevelCfg(beginner.dengJi).jingYan;
  awaitHour(made);
  awaitDay(made);
  return made;
}

const Feature login([] {
  answer<IsNewPlayerReq>([](World& world, Guest&, auto& m) {
    return IsNewPlayerRsp{findAccount(world, m.account) == 0};
  });
  answer<FetchRoleListReq>([](World& world, Guest& guest, auto& m) {
    if (world.doors == Doors::Maintenance) refuse(Code::Maintenance);
    if (world.doors == Doors::NoRoles) return FetchRoleListRes{};
    const Player p = roleOf(world, m.account);
    guest = {p.read<Account>().name};
    return FetchRoleListRes{{{p.id, p.role.jueSeMing, p.role.jueSeMing.empty()}}};
  });
  answer<PlayerLoginReq>([](World& world, Guest& guest, auto& m) {
    const auto found = world.roles.find(m.roleId);
    if (guest.account.empty() || found == world.roles.end() ||
        found->second.template get<Account>().name != guest.account)
      refuse(Code::NotLoggedIn);
    guest.roleId = m.roleId;
    Player p(world, m.roleId);
    PlayerLoginRes record;
    for (const auto& fill : detail::rules().logins) fill(p, record);
    return record;
  });
  atLogin([](Player& p, PlayerLoginRes& record) {
    record.serverTime = std::int64_t(p.world.now);
    record.serverVersion = serverVersion;
    forEachField(p.role, [&](std::string_view name, auto& value) {
      if constexpr (std::is_same_v<decltype(value), std::string&>) {
        record.playerData.texts.push_back({std::string(name), value});
      } else {
        record.playerData.numbers.push_back({std::string(name), value});
      }
    });
  });

  answer<FetchServerTimeReq>([](World& world, Guest& guest, auto&) {
    if (guest.roleId != 0 && guest.line == Line::Game) noteStillOnline(world, guest.roleId);
    return FetchServerTimeRsp{std::int64_t(world.now)};
  });
  // The client only reports here, and this server keeps no statistics.
  answer<PlayerLoginDataReq>([](Player&, auto&) {});
  // The client asks this as soon as it is in the game. A player who has no name yet may wonder
  // where his old commander is.
  answer<PlayerGainTipsReq>([](Player& p, auto&) {
    if (p.role.jueSeMing.empty() && p.world.read<LostGame>().isLost && openDays(p.world) == 1)
      p.push(ServerWarningNotify{Code::GameLost});
  });
  echo<PlayerEnterMainReq, PlayerEnterMainRsp>();
  echo<PayIdentifiersReq, PayIdentifiersRsp>();

  // Midnight is told by the day, which a phone that slept through it hears of as well.
  due("hour", [](Player& p, auto) {
    if (const auto hour = localTime(p.world.now).tm_hour; hour != 0)
      p.push(TimeTriggerNotify{hour});
    awaitHour(p);
  });
  // Features reset their daily counters here as well, be it late, when the server was stopped.
  // "dayOver" comes just before, with the number of the day that has ended.
  due("day", [](Player& p, auto) {
    p.push(TimeTriggerNotify{0});
    awaitDay(p);
  });
  // The clocks may have been changed since, so that this is no new day yet.
  due("midnight", [](Player& p, auto) {
    const auto last = p.read<LatestDay>().day;
    if (last >= dayOf(p.world)) return awaitDay(p);
    p.later(0, "dayOver", last);
    p.later(0, "day");
  });

  // The report circle is served on the same port.
  answer<CircleServerInfoReq>([](Player& p, auto&) {
    return CircleServerInfoRsp{p.world.port, lineTicket(p.id)};
  });
  answer<CircleRegisterReq>([](World& world, Guest& guest, auto& m) {
    checkLineTicket(m.roleId, m.ticket);
    joinLine(world, guest, m.roleId, Line::Circle);
  });
});

}  // namespace server
