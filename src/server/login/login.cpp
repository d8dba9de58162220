#include <algorithm>

#include "engine/font.h"
#include "kite/message/circle/circle.h"
#include "kite/message/login/local_server.h"
#include "kite/message/role/role.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/circle/posts.h"
#include "server/login/beginner.h"
#include "server/login/language.h"
#include "server/login/midnight.h"
#include "server/login/online_time.h"
#include "server/login/ticket.h"
#include "server/lost_game.h"
#include "server/open_days.h"
#include "server/servers.h"
#include "server/world/map.h"

namespace server {

struct Account {
  std::string name;
  std::int32_t language = 0;  // of the edition that was last used
};

namespace {

constexpr auto serverVersion = "1";  // the client asks for a restart when it changes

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
    const int damages = role.damages();
    const std::string& name = role.get<Account>().name;
    // Nobody can play that role any more, so whoever comes next is told.
    if (role.damages() > damages) world.shared.noteDamage();
    if (name == account) return id;
    // Accounts of older saved games may end in a blank, which clients no longer send.
    if (name.substr(0, name.find_last_not_of(' ') + 1) == account) similar = id;
  }
  return similar;
}

// Gives the role what newcomers have, as far as it lacks it: all, or what damage to the saved game
// has cost it.
void furnishRole(Player& p) {
  p.role.dengJi = std::max(p.role.dengJi, beginner.dengJi);
  forEachField(p.role, [](std::string_view name, auto& value) {
    if constexpr (std::is_same_v<decltype(value), std::int64_t&>) {
      forEachField(beginner, [&](std::string_view other, const auto& first) {
        if constexpr (std::is_same_v<decltype(first), const std::int64_t&>)
          if (name == other && value == 0) value = first;
      });
    }
  });
  p.role.jingYanMax = upLevelCfg(p.role.dengJi).jingYan;
}

void settleIn(Player& p) {
  // A base that has only made room for others comes back as poor as it was.
  if (p.role.jingYanMax == 0 || p.state().damages() > 0) furnishRole(p);
  p.role.zuoBiao = 0;
  p.role.zuoBiao = freeTileNear(p.world, WorldMap, std::int32_t(beginner.zuoBiao));
}

// A mistyped account name leaves a base behind that nobody will ever play. It makes room for others
// until that account logs in again.
void clearUnplayedBases(World& world) {
  for (const RoleId id : humansIn(world)) {
    const auto& role = roleAt(world, id);
    if (role.jueSeMing.empty() && role.zuoBiao != 0 && !isOnline(world, id))
      Player(world, id).role.zuoBiao = 0;
  }
}

void tellOfDamages(World& world, RoleId id) {
  if (world.damages(id) > look(world, id).get<KnownDamages>().count)
    Player(world, id).push(ServerWarningNotify{Code::PartLost});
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
  clearUnplayedBases(world);
  settleIn(made);
  startClock(made);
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
    if (p.role.zuoBiao == 0) settleIn(p);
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
    if (guest.roleId != 0 && guest.line == Line::Game) {
      noteStillOnline(world, guest.roleId);
      tellOfDamages(world, guest.roleId);
    }
    return FetchServerTimeRsp{std::int64_t(world.now)};
  });
  answer<PartLostShownReq>(
      [](Player& p, auto&) { p.get<KnownDamages>().count = p.world.damages(p.id); });
  answer<PlayerLoginDataReq>([](Player& p, auto& m) { p.get<Account>().language = m.language; });
  // The client asks this as soon as it is in the game. A player who has no name yet may wonder
  // where the old commander is.
  answer<PlayerGainTipsReq>([](Player& p, auto&) {
    if (p.role.jueSeMing.empty() && p.world.read<LostGame>().isLost && openDays(p.world) == 1)
      p.push(ServerWarningNotify{Code::GameLost});
    tellOfDamages(p.world, p.id);
    if (p.world.isUnsaved) p.push(ServerWarningNotify{Code::NotSaved});
  });
  echo<PlayerEnterMainReq, PlayerEnterMainRsp>();
  echo<PayIdentifiersReq, PayIdentifiersRsp>();

  // The report circle is served on the same port.
  answer<CircleServerInfoReq>(
      [](Player& p, auto&) { return CircleServerInfoRsp{p.world.port, lineTicket(p.id)}; });
  answer<CircleRegisterReq>([](World& world, Guest& guest, auto& m) {
    checkLineTicket(m.roleId, m.ticket);
    joinLine(world, guest, m.roleId, Line::Circle);
    tellOfReactions(world, m.roleId);
  });
});

}  // namespace

std::int32_t languageOf(const State& role) { return role.get<Account>().language; }

}  // namespace server
