#include <algorithm>
#include <ctime>

#include "kite/message/chat/chat.h"
#include "kite/message/circle/circle.h"
#include "kite/message/role/role.h"
#include "server/answer.h"

namespace server {
namespace {

constexpr std::int64_t firstRoleId = 10000000001;  // those below are robots
constexpr auto serverVersion = "1";                // the client asks for a restart when it changes

std::tm localTime(double seconds) {
  const auto time = std::time_t(seconds);
  return *std::localtime(&time);
}

void awaitHour(Player& p) {
  const std::tm now = localTime(p.world.now);
  p.later(3600 - now.tm_min * 60 - now.tm_sec, "hour");
}

void awaitDay(Player& p) {
  const std::tm now = localTime(p.world.now);
  p.later(86400 - now.tm_hour * 3600 - now.tm_min * 60 - now.tm_sec, "day");
}

}  // namespace

struct Account {
  std::string name;
};

const Role beginner{.touXiang = 1,
                    .dengJi = 5,
                    .jingYanMax = 1000,
                    .junXian = 1,
                    .shengWangLv = 1,
                    .shiQi = 10000,
                    .fanRong = 1000,
                    .fanRongMax = 1000,
                    .fanRongLv = 1,
                    .jinBi = 5000,
                    .baoShi = 200000,
                    .tie = 200000,
                    .you = 200000,
                    .tong = 200000,
                    .gui = 200000,
                    .nengLiang = 100,
                    .nengLiangMax = 100,
                    .jianZaoDL = 2,
                    .keJiDL = 1,
                    .shengChanDL = 3,
                    .daiBing = 100,
                    .zuoBiao = 50050};

// The role of an account, made when it has none.
Player roleOf(World& world, const std::string& account) {
  for (const auto& [id, role] : world.roles)
    if (role.get<Account>().name == account) return {world, id};
  const std::int64_t id = world.roles.empty() ? firstRoleId : world.roles.rbegin()->first + 1;
  world.roles[id].get<Account>().name = account;
  Player made(world, id);
  made.role = beginner;
  awaitHour(made);
  awaitDay(made);
  return made;
}

const Feature login([] {
  answer<IsNewPlayerReq>([](World& world, Guest&, auto& m) {
    return IsNewPlayerRsp{std::none_of(world.roles.begin(), world.roles.end(), [&](auto& role) {
      return std::as_const(role.second).template get<Account>().name == m.account;
    })};
  });
  answer<FetchRoleListReq>([](World& world, Guest& guest, auto& m) {
    if (world.doors == Doors::Maintenance) refuse(Code::Maintenance);
    if (world.doors == Doors::NoRoles) return FetchRoleListRes{};
    guest = {m.account};
    const Player p = roleOf(world, m.account);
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

  answer<FetchServerTimeReq>(
      [](World& world, Guest&, auto&) { return FetchServerTimeRsp{std::int64_t(world.now)}; });
  echo<PlayerEnterMainReq, PlayerEnterMainRsp>();
  echo<PayIdentifiersReq, PayIdentifiersRsp>();

  due("hour", [](Player& p, auto) {
    p.push(TimeTriggerNotify{localTime(p.world.now).tm_hour});
    awaitHour(p);
  });
  // Features reset their daily counters here as well, be it late, when the server was stopped.
  due("day", [](Player& p, auto) { awaitDay(p); });

  // Chat and the report circle are served on the same port.
  answer<ChatServerInfoReq>([](Player& p, auto&) { return ChatServerInfoRsp{p.world.port}; });
  answer<CircleServerInfoReq>([](Player& p, auto&) { return CircleServerInfoRsp{p.world.port}; });
  answer<ChatRegisterReq>([](World&, Guest& guest, auto&) { guest.quiet = true; });
  answer<CircleRegisterReq>([](World&, Guest& guest, auto&) { guest.quiet = true; });
});

}  // namespace server
