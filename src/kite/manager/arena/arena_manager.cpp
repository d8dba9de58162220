/*
 * Keeps the arena's state for the session as the server's answers arrive, and sends out
 * challenges. The ladder in info is the base for ranks, opponents, cooldown and prices; it is
 * empty until the first answer, so handlers and getters check it before use. A challenge can go
 * out directly or wait in rankAfterCooldown until the server confirms that the cooldown is
 * cleared.
 */
#include "kite/manager/arena/arena_manager.h"

#include "kite/config/arena/arena.h"
#include "kite/event/arena/arena.h"
#include "kite/kit/colors.h"
#include "kite/kit/screen/bulletin.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/campaign/fight.h"
#include "kite/message/error.h"
#include "kite/rule/arena/arena.h"

namespace kite {

void ArenaManager::registerAll() {
  // Handlers capture this reference and run long after registerAll() returns, so the session
  // object must keep its address.
  auto& info = _session->info;
  on<ArenaInfoRsp>([this, &info](auto& answer) {
    for (auto& entry : answer.arenaRank) entry.name = arenaNameOf(entry.roleId, entry.name);
    // This must be read before info is overwritten, because getOwnRank() searches info.
    const auto former = getOwnRank();
    info = answer;
    // Only a challenger can take a rank away. Reports of the player's own attacks name no attacker.
    const auto& battles = reports.list();
    const auto lost = std::ranges::find_if(
        battles, [](auto& battle) { return !battle.atkerName.empty() && battle.result == 1; });
    // Rank 0 means unknown and raises no bulletin on either side. Going from 5 to 8 is a loss; 8
    // to 5, or dropping off the list, is not.
    if (const auto rank = getOwnRank(); former && rank > former && lost != battles.end())
      showBulletin(getLang("arena_rank_lost", subColorStr(lost->atkerName), rank));
  });
  const auto keepTroop = [this](auto& answer) {
    keepFormation(answer.formationInfo, answer.initial);
  };
  on<ArenaFormationRsp>(keepTroop);
  on<ArenaFormationSettingRsp>(keepTroop, tip("commander_result_success_text"));
  on<ArenaBuyTimesRsp>(
      [&info](auto& answer) {
        if (!info) return;
        info->ttlTimes = answer.totalTimes;
        // A purchase adds one attempt but never lifts times above the new total: 4 of 5 becomes 5
        // of 6, while 6 of 6 stays.
        if (info->times < info->ttlTimes) ++info->times;
      },
      tip("arena_1028"));
  on<ArenaCleanCdTimeRsp>(tip("arena_1029"), &ArenaManager::onCooldownCleared);
  on<ErrCodeNotify>([this](auto& refusal) {
    // The refusal shows that the ladder on screen is out of date, so it is asked for again.
    if (refusal.code == Code::OpponentMoved) reqArenaInfoReq();
  });

  on<ArenaRankRewardRsp>(received(), [this, &info] {
    if (info) info->rankReward = RankRewardClaimed;
    *_rewardStatus = 0;
    // The status is set to 0 first, so the reward doesn't look claimable while this answer is on
    // its way.
    reqArenaRewardStatus();
  });
  on<ArenaRewardStateRsp>(set(*_rewardStatus, &ArenaRewardStateRsp::state));
  askAt(When::Entry, ArenaRewardStateReq{});  // for the badge in the war center
  askAt(When::Midnight, ArenaRewardStateReq{}, ArenaShopListReq{});

  on<ArenaShopListRsp>([this](auto& answer) {
    // Counts are merged, so a key that the answer leaves out keeps its former count.
    for (const auto& [key, count] : answer.shopList) _session->bought[key] = count;
  });
  on<ArenaExchangeRsp>(received(), [&info](auto& answer) {
    if (info) info->score = answer.score;
  });

  on<ArenaReportRsp>(&ArenaManager::onReports);
  on<ArenaShareReportRsp>(ifStillWanted([](auto& shared) {
    open(ArenaReportMod{GameDef::ARENA_REPORT_TYPE_2, shared.info, shared.readType}, Reopen::Yes);
  }));
  on<ArenaTheFirstRsp>(set(_session->first, &ArenaTheFirstRsp::info));
}

void ArenaManager::keepFormation(const WeaponFormation& troop, std::int32_t initial) {
  _session->formation = troop;
  _session->hasOwnFormation = initial != 0;
}

void ArenaManager::onReports(ArenaReportRsp& lists) {
  reports.replace(lists.privateReportBriefList);
  auto& topTen = _session->topTen = lists.publicReportBriefList;
  for (auto& brief : topTen) brief.defName = arenaNameOf(brief.defId, brief.defName);
  // Time and id stand on swapped sides of the comparison, which makes them descend while
  // readStatus ascends. With equal status, a report of time 200 comes before one of time 100, and
  // the higher id breaks a tie.
  std::ranges::sort(topTen, [](auto& one, auto& other) {
    return std::tie(one.readStatus, other.challengeTime, other.id) <
           std::tie(other.readStatus, one.challengeTime, one.id);
  });
}

void ArenaManager::onCooldownCleared() {
  if (_session->info) _session->info->cdTime = {};
  // The waiting rank is reset before the challenge is sent, so clearing another cooldown later
  // can't repeat it. Rank 0 means that no challenge waits.
  if (const auto rank = std::exchange(_session->rankAfterCooldown, 0)) reqArenaChallengeReq(rank);
}

void ArenaManager::reqArenaChallengeReq(std::int32_t rank) {
  // If the request is not accepted, neither the fight manager nor lastRank may change, as no new
  // contest is coming.
  if (!requestOnce<FightResV2>(ArenaChallengeReq{rank})) return;
  the<FightManager>().awaitContest();
  if (const auto own = getOwnRank()) _session->lastRank = own;
}

void ArenaManager::reqArenaCleanCdTimeReq(std::int32_t rank) {
  // The rank is stored only if the request is accepted, so a refused repeat can't change the
  // opponent already chosen.
  if (requestOnce<ArenaCleanCdTimeRsp>(ArenaCleanCdTimeReq{})) _session->rankAfterCooldown = rank;
}

// An empty result means that no answer has named the key yet, which is different from a count of
// 0.
std::optional<std::int32_t> ArenaManager::getArenaShopList(std::int32_t key) const {
  const auto found = _session->bought.find(key);
  return found == _session->bought.end() ? std::nullopt : std::optional(found->second);
}

std::int32_t ArenaManager::getOwnRank() const {
  if (!_session->info) return 0;
  const auto& ladder = _session->info->arenaRank;
  const auto own =
      std::ranges::find(ladder, the<RoleManager>().getRoleId(), &ArenaRankEntry::roleId);
  return own == ladder.end() ? 0 : own->rank;
}

std::int64_t ArenaManager::roleAt(std::int32_t rank) const {
  if (!_session->info) return 0;
  const auto& ladder = _session->info->arenaRank;
  const auto entry = std::ranges::find(ladder, rank, &ArenaRankEntry::rank);
  return entry == ladder.end() ? 0 : entry->roleId;
}

double ArenaManager::getCdTime() const {
  return _session->info ? std::max(0.0, _session->info->cdTime.left()) : 0;
}

std::int64_t ArenaManager::cooldownPrice() const { return arenaCooldownPrice(getCdTime()); }

std::optional<std::int64_t> ArenaManager::challengePrice() const {
  if (!_session->info) return {};
  // What exceeds the free attempts was bought: a total of 7 with 5 free gives 2, and the price
  // follows from that and the VIP level.
  const auto bought = std::int64_t(_session->info->ttlTimes) - arenaSettings().free;
  return arenaChallengePrice(bought, role().vip);
}

const ManagerRow<ArenaManager> arenaManagerRow;

}  // namespace kite
