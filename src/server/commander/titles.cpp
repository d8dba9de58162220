/*
 * Grants titles whose goals are reached, keeps track of those not yet looked at, and lets a player
 * choose one to show. grantTitles enters a new title as both owned and unseen, and the hook on
 * EarnedTitles then sends the number of unseen ones. Asking for a title's details takes it off the
 * unseen list, while choosing it depends on the owned list alone.
 */
#include "kite/message/commander/player_honors.h"
#include "kite/message/commander/title.h"
#include "server/answer.h"
#include "server/claims.h"
#include "server/commander/honors.h"
#include "server/corps/title.h"
#include "server/deeds.h"
#include "server/rows.h"
#include "server/stand_ins.h"

namespace server {
namespace {

struct EarnedTitles {
  std::vector<std::int32_t> owned, unseen;
};

const ChengHaoCfg& titleRow(std::int32_t id) { return requiredRow<ChengHaoCfg>(id); }

// A title without conditions is deserved at once, since all_of holds for an empty list.
bool deserves(const State& role, const ChengHaoCfg& title) {
  return std::ranges::all_of(title.condition, [&](auto& goal) { return hasReached(role, goal); });
}

void grantTitles(Player& p) {
  if (isStandIn(p)) return;
  for (const auto& title : config<ChengHaoCfg>()) {
    // Owned titles are passed over, which keeps both lists free of duplicates. A title stays owned
    // even if its goals no longer hold.
    if (ownsTitle(p.state(), title.id) || !deserves(p.state(), title)) continue;
    p.get<EarnedTitles>().owned.push_back(title.id);
    p.get<EarnedTitles>().unseen.push_back(title.id);
  }
}

void tellUnseen(Player& p) {
  p.push(ChengHaoRedPointNotify{std::int32_t(p.read<EarnedTitles>().unseen.size())});
}

// An id without a role still gets an entry that holds just the id, so the reply has one for each
// id asked.
PlayerHonors honorsOf(const World& world, RoleId id) {
  const auto* state = findRole(world, id);
  if (!state) return {id};
  const auto& role = state->get<Role>();
  return {id, std::int32_t(role.chengHao), std::int32_t(role.mingZiKuang)};
}

const Feature titles([] {
  afterChange(grantTitles);
  afterwards<EarnedTitles>([](Player& p, auto&) { tellUnseen(p); });
  atLogin([](Player& p, auto&) {
    if (!p.read<EarnedTitles>().unseen.empty()) tellUnseen(p);
  });
  furnishes([](Player& p, Dice&) {
    // Writes the title straight to the role, without an entry in EarnedTitles. When several rows
    // fit, the last one in the config stays.
    for (const auto& title : config<ChengHaoCfg>())
      if (p.id % 3 == 0 && title.world_show == 1 && deserves(p.state(), title))
        p.role.chengHao = title.id;
  });

  answer<ChengHaoInfoReq>([](Player& p, auto&) {
    const auto& own = p.read<EarnedTitles>();
    return ChengHaoInfoRsp{
        own.owned, std::int32_t(p.role.chengHao), own.unseen, {corpsTitlePendant(p)}};
  });
  answer<ChengHaoDetailReq>([](Player& p, auto& m) {
    ChengHaoDetailRsp detail{m.id};
    // The size is read before the entry goes in, so the goals are numbered 1, 2, 3 in config
    // order.
    for (const auto& goal : titleRow(m.id).condition)
      detail.proList.push_back({std::ssize(detail.proList) + 1, counted(p.state(), goal.deed)});
    if (contains(p.read<EarnedTitles>().unseen, m.id))
      std::erase(p.get<EarnedTitles>().unseen, m.id);
    return detail;
  });
  answer<ChengHaoJdSetReq>([](Player& p, auto& m) {
    // An id of 0 takes the title off and skips both tests.
    if (m.id != 0 && titleRow(m.id).world_show != 1) refuse(Code::TitleNotForMap);
    if (m.id != 0 && !ownsTitle(p.state(), m.id)) refuse(Code::TitleNotEarned);
    p.role.chengHao = m.id;
    return ChengHaoJdSetRsp{m.id};
  });
  answer<PlayerHonorsReq>([](Player& p, auto& m) {
    if (m.idList.size() > mostHonorsAtOnce) refuse(Code::Impossible);
    PlayerHonorsRsp told;
    for (const auto id : m.idList) told.playerList.push_back(honorsOf(p.world, id));
    return told;
  });
});

}  // namespace

bool ownsTitle(const State& role, std::int32_t titleId) {
  return contains(role.get<EarnedTitles>().owned, titleId);
}

}  // namespace server
