#include "server/service/rankings.h"

#include "kite/core/clashes.h"
#include "kite/rule/role/role.h"
#include "kite/rule/ship/ship.h"
#include "server/answer.h"
#include "server/deeds.h"
#include "server/open_days.h"
#include "server/ship/ship.h"
#include "server/stand_ins.h"

namespace server {
namespace {

constexpr std::int32_t weeklyChampions = 1;

struct HallOfFame {
  std::vector<FameInfo> champions;
  std::int32_t weeksEntered = 0;
};
struct CarrierDisplay {
  bool isHidden = false;
};

// The ranking through which a player is paging. No row may come twice or be left out because the
// ranks have changed in between. It is never saved.
struct OpenRanking {
  std::int32_t type = 0;
  std::int64_t sortTime = 0;
  Board board;
};
std::map<RoleId, OpenRanking> openRankings;

std::map<std::int32_t, RankSource>& sources() {
  static std::map<std::int32_t, RankSource> all;
  return all;
}

void describeRole(const World& world, RankData& row) {
  const auto* state = findRole(world, row.id);
  if (!state) return;
  row.name = state->get<Role>().jueSeMing;
  row.level = std::int32_t(levelOf(state->get<Role>()));
}

Board boardBy(const Player& p, const Score& score) {
  return board(p.world, onServer(serverOf(p.state())), score);
}

std::int64_t powerOf(const State& role) { return role.get<Role>().zhanDouLi; }

void rankRoles(std::int32_t type, Score score) {
  ranks(type, {[score](const Player& p) { return boardBy(p, score); }});
}

// A corps is as strong as its members together.
void rankCorps() {
  const auto byPower = [](const Player& p) {
    std::map<std::int64_t, std::int64_t> sums;
    for (const auto& [id, state] : p.world.roles) {
      const auto corps = state.get<Role>().junTuanId;
      if (corps != 0 && serverOf(state) == serverOf(p.state())) sums[corps] += powerOf(state);
    }
    std::vector<Ranked> entries;
    for (const auto& [id, power] : sums) entries.push_back({id, power});
    return boardOf(std::move(entries));
  };
  const auto describe = [](const World& world, RankData& row) {
    for (const auto& [id, state] : world.roles) {
      if (row.id == 0 || state.get<Role>().junTuanId != row.id) continue;
      row.name = state.get<Role>().junTuan;
      ++row.value1;
    }
  };
  ranks(RankType::Corps, {byPower, describe, [](const Player& p) { return p.role.junTuanId; }});
}

// The role's best carrier and the power that Fleet shows for it; nothing if the role has none.
std::pair<std::int64_t, const ShipData*> bestCarrier(const State& role) {
  std::pair<std::int64_t, const ShipData*> best{};
  const auto& fleet = role.get<Fleet>();
  for (const auto& [index, ship] : fleet.ships) {
    const auto carrier = fleet.carrier(index);
    if (const auto power = carrier ? shipStrength(*carrier) : 0; power > best.first)
      best = {power, &ship};
  }
  return best;
}

void rankCarriers() {
  const auto byPower = [](const Player& p) {
    return boardBy(p, [](const State& role) { return bestCarrier(role).first; });
  };
  const auto describe = [](const World& world, RankData& row) {
    const State& owner = look(world, row.id);
    row.name = owner.get<Role>().jueSeMing;
    row.level = owner.get<CarrierDisplay>().isHidden;
    if (const auto* ship = bestCarrier(owner).second) {
      row.value1 = ship->index;
      row.value2 = ship->name;
      row.value3 = ship->id;
    }
  };
  ranks(RankType::Carriers, {byPower, describe});
  answer<ShipRankDataReq>([](Player& p, auto& m) {
    const State& owner = look(p.world, m.roleId);
    const auto* ship = bestCarrier(owner).second;
    const bool isHidden = m.roleId != p.id && owner.get<CarrierDisplay>().isHidden;
    if (isHidden || !ship || ship->index != m.index) refuse(Code::CarrierHidden);
    return ShipRankDataRsp{*ship};
  });
  answer<ShipRankSetStateReq>([](Player& p, auto& m) {
    return ShipRankSetStateRsp{p.get<CarrierDisplay>().isHidden = m.state != 0};
  });
}

// Page 0 holds the latest champion of each other page.
std::vector<FameInfo> famePage(const World& world, std::int32_t page) {
  std::vector<FameInfo> champions;
  for (const auto& champion : world.read<HallOfFame>().champions) {
    if (page == 0)
      std::erase_if(champions, [&](auto& other) { return other.page == champion.page; });
    if (page == 0 || champion.page == page) champions.push_back(champion);
  }
  return champions;
}

void crownWeeklyChampion(World& world) {
  const auto weeksOver = (openDays(world) - 1) / 7;
  if (weeksOver <= world.read<HallOfFame>().weeksEntered) return;
  world.shared.get<HallOfFame>().weeksEntered = weeksOver;
  const Board strongest = board(world, onServer(), powerOf);
  if (strongest.entries.empty()) return;
  const Ranked& first = strongest.entries.front();
  enterHallOfFame(world, {weeksOver, weeklyChampions, first.id, roleAt(world, first.id).jueSeMing,
                          first.score});
}

RankInfoRsp rankingPage(Player& p, const RankInfoReq& request) {
  RankInfoRsp page{.type = request.type, .page = request.page};
  if (request.type == RankType::HallOfFame) page.fameInfo = famePage(p.world, request.page);
  const auto found = sources().find(request.type);
  if (found == sources().end()) return page;
  const RankSource& source = found->second;
  const auto rowOf = [&](const Ranked& entry) {
    RankData row{.id = entry.id, .rank = entry.rank, .value = entry.score};
    source.describe ? source.describe(p.world, row) : describeRole(p.world, row);
    return row;
  };
  auto& open = openRankings[p.id];
  if (request.page <= 1 || open.type != request.type || open.sortTime != request.sortTime)
    open = {request.type, std::int64_t(p.world.now), source.board(p)};
  const Board& all = open.board;
  page.sortTime = open.sortTime;
  const auto listed =
      source.isPaged ? all.page(std::max(request.page, 1), rankPageSize) : std::span(all.entries);
  for (const auto& entry : listed)
    if (!source.isPaged || entry.rank <= rankedAtMost) page.rankList.push_back(rowOf(entry));
  const auto own = source.ownId ? source.ownId(p) : p.id;
  page.selfRank = rowOf({own, all.scoreOf(own), all.rankOf(own)});
  return page;
}

const Feature rankings([] {
  atStart([](World&) { openRankings.clear(); });
  answer<RankInfoReq>(rankingPage);
  rankRoles(RankType::Power, powerOf);
  rankRoles(RankType::Stars, [](const State& role) { return counted(role, Deed::Stars); });
  rankRoles(RankType::Merit, [](const State& role) { return role.get<Role>().junGong; });
  rankRoles(RankType::Prosperity, [](const State& role) { return role.get<Role>().fanRong; });
  rankCorps();
  rankCarriers();
  due("day", [](Player& p, auto) { crownWeeklyChampion(p.world); });
});

}  // namespace

void ranks(std::int32_t type, RankSource source, std::source_location where) {
  claimName("ranking " + std::to_string(type), placeText(where));
  sources()[type] = std::move(source);
}

void enterHallOfFame(World& world, FameInfo champion) {
  world.shared.get<HallOfFame>().champions.push_back(std::move(champion));
}

std::int32_t powerRankOf(const Player& p) { return boardBy(p, powerOf).rankOf(p.id); }

}  // namespace server
