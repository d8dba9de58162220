/*
 * Follows a tournament through its stages and holds what the server has told about matches, bets,
 * ranks, troops and the shop. Data of the current stage lives in _run, and troops and shop in
 * _session. Many parts stay empty until first asked for, and that emptiness is used: pushed
 * changes are applied only to what is loaded, and a new stage asks again only for what was loaded
 * before.
 */
#include "kite/manager/war/conquest_manager.h"

#include <algorithm>

#include "kite/core/find.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/troop/troops_side_by_side.h"
#include "kite/manager/war/event_state.h"
#include "kite/rule/war/conquest.h"

namespace kite {
namespace {

// Limits growth by pushed reports; a list that the server sends whole is stored as it is.
constexpr std::size_t mostReports = 40;

}  // namespace

const ManagerRow<ConquestManager> conquestManagerRow;

void ConquestManager::registerAll() {
  registerTroopsAndStore();
  registerMatches();
  registerBets();
  on<KfzStateNotify>([this](auto& notice) {
    if (notice.id == KfzEvent::Conquest) followState(notice);
  });
}

// Asks anew for whatever the last stage or round has told. With a new tournament the troops and the
// shop begin afresh too, though the server has kept them. A notice that is repeated changes
// nothing.
void ConquestManager::followState(const KfzStateNotify& notice) {
  const Moment now{notice.num, notice.state, notice.subState};
  // The moment is replaced before the comparison, so it is up to date on either path. A change in
  // any of its three parts counts as a new one.
  const auto former = std::exchange(*_moment, now);
  if (former == now) return;
  // Empties the run but holds on to the old one, whose contents tell below what must be asked
  // again.
  const auto held = std::exchange(*_run, {});
  // Until the answers come, the player goes on reading what was so in the last stage.
  if (former.season == now.season) {
    _run->info = held.info;
    _run->reports = held.reports;
  }
  reqConquestInfo();
  if (now.state == ConquestSignUp) {
    // Only the selected troop number survives. The old session is returned, and its flags tell
    // whether troops and shop had been loaded.
    const auto known = std::exchange(*_session, {.current = _session->current});
    if (known.hasTroops) reqConquestArmyInfo();
    if (known.hasStore) reqConquestStoreInfo();
  }
  for (const auto& [type, list] : held.reports) reqConquestReport(type);
  // The ranks in _run are empty by now, so reqConquestRank() begins again with page 1.
  for (const auto& [type, ranks] : held.ranks) reqConquestRank(type);
  if (held.table) reqConquestBattleTable();
  if (held.bets) reqConquestBetList();
  if (held.record) reqConquestBetRecord();
  if (held.rewards) reqConquestRewardInfo();
}

void ConquestManager::registerMatches() {
  on<ConquestInfoRsp>(keep(_run->info));
  // The status is set here, so the sign-up shows without waiting for new information.
  on<ConquestSignRsp>([this] { _run->info.status = 1; }, tip("conquest_signed_up"));
  on<ConquestReportRsp>([this](auto& list) { _run->reports[list.type] = list.infoList; });
  on<ConquestReportNotify>(&ConquestManager::onReport);
  on<ConquestRankRsp>([this](auto& answer) {
    _run->ranks[answer.rankType].onPage(answer.page, std::move(answer.rankList));
    _run->ownRanks[answer.rankType] = answer.selfRank;
  });
  on<ConquestBattleTableRsp>([this](auto& table) { _run->table = byGroup(table.infoList); });
  on<ConquestWinInfoNotify>([this](auto& push) {
    // The push carries the winners of all groups, so former ones don't stay.
    _run->winners.clear();
    for (const auto& winner : push.infoList) _run->winners[winner.groupType] = winner;
  });
  on<ConquestRaceResultNotify>([this](auto& push) {
    // The same match may stand in the battle table and in the bet list, so both are updated, each
    // only if it is loaded. Status 1 falls back to 0 once there is a result, while 2, set when a
    // bet is accepted, stays.
    for (auto* matches : {&_run->table, &_run->bets}) {
      if (!*matches) continue;
      for (const auto& [groupId, result] : push.infoList)
        for (auto& match : (**matches)[ConquestMatchId(groupId).group]) {
          if (match.groupId != groupId) continue;
          match.result = result;
          if (match.status == 1) match.status = 0;
        }
    }
  });
  on<ConquestRewardInfoRsp>(keep(_run->rewards));
}

void ConquestManager::registerBets() {
  on<ConquestBetListRsp>([this](auto& list) { _run->bets = byGroup(list.infoList); });
  on<ConquestBetRsp>([this](auto& answer) {
    showTip("armyWar_96");
    // Without a loaded list there is nothing to mark; a later request brings the bet along.
    if (!_run->bets) return;
    auto& matches = (*_run->bets)[ConquestMatchId(answer.groupId).group];
    const auto match = std::ranges::find(matches, answer.groupId, &ConquestMatch::groupId);
    if (match != matches.end()) match->status = 2;
  });
  on<ConquestBetRecordRsp>(keep(_run->record));
  on<ConquestBetRewardRsp>([this](auto& answer) {
    if (!_run->record) return;
    // Lowered here instead of asking again, and never below 0.
    _run->info.betCount = std::max(_run->info.betCount - 1, 0);
    auto& bets = _run->record->infoList;
    const auto bet = std::ranges::find(bets, answer.groupId, &ConquestBetRecord::groupId);
    if (bet == bets.end()) return;
    bet->state = ConquestBetRecord::Claimed;
    showTip("armyWar_points_won", bet->points);
  });
}

// A report goes into its own list, and into that of the player's own battles.
void ConquestManager::onReport(ConquestReportNotify& push) {
  const auto list = _run->reports.find(push.type);
  // A list that was never loaded isn't begun with a single report, which would look like the whole
  // of it.
  if (list == _run->reports.end()) return;
  // The newest stands first. At 40 reports the last one leaves before the new one enters, so the
  // list stays at 40.
  const auto put = [&](std::vector<ConquestReport>& reports) {
    if (reports.size() >= mostReports) reports.pop_back();
    reports.insert(reports.begin(), push.info);
  };
  put(list->second);
  const auto& info = push.info;
  const auto self = the<RoleManager>().getRoleId();
  if ((info.atkId != self && info.defId != self) || info.type == ConquestReport::Walkover) return;
  // Set on the message itself, which is why it is taken by reference.
  push.selfChanged = true;
  const auto own = push.type <= ScoreBattles ? OwnScoreBattles : OwnKnockoutBattles;
  const auto kept = _run->reports.find(own);
  // A push that already has the type of the own list was put there above and must not appear
  // twice.
  if (kept != _run->reports.end() && own != push.type) put(kept->second);
}

void ConquestManager::registerTroopsAndStore() {
  on<ConquestArmyInfoRsp>([this](auto& m) {
    // The values are given by position, so their order must match the fields of CorpsWarTroop. The
    // three numbered sets become entries 0 to 2.
    _session->troops = {
        {{m.unitList1, m.generalList1, m.shipIndex1, m.ammoInfo1, m.ammoNjd1, 0, m.growth1},
         {m.unitList2, m.generalList2, m.shipIndex2, m.ammoInfo2, m.ammoNjd2, 0, m.growth2},
         {m.unitList3, m.generalList3, m.shipIndex3, m.ammoInfo3, m.ammoNjd3, 0, m.growth3}}};
    _session->hasTroops = true;
  });
  on<ConquestArmyModifyRsp>([this](auto& saved) {
    if (saved.index < 1 || saved.index > std::ssize(_session->troops)) return;
    auto& troop = _session->troops[std::size_t(saved.index - 1)];
    // Remembered before the troop is overwritten: if the armory of ammunition doesn't know the
    // piece, the former durability remains.
    const auto durability = troop.ammoNjd;
    troop = warTroopIn(saved);
    const auto* piece = the<AmmoManager>().getAmmoInfo(std::int32_t(saved.ammoInfo.value));
    troop.ammoNjd = piece ? piece->value1 : durability;
    showTip(saved.unitList.empty() ? "contest_troop_emptied" : "team_setArm");
  });
  on<ConquestStoreInfoRsp>([this](auto& store) {
    _session->hasStore = true;
    _session->score = store.score;
    // The list replaces all former counts; a key that is missing from it counts as 0 in
    // getShopBuyCount().
    _session->bought.clear();
    for (const auto& [key, count] : store.buyList) _session->bought[key] = count;
  });
  on<ConquestStoreBuyRsp>(
      [this](auto& sale) {
        _session->score = sale.score;
        _session->bought[sale.key] = sale.times;
      },
      received());
}

const CorpsWarTroop& ConquestManager::getArmyInfoByIndex(int index) const {
  // Numbers outside 1 to 3 give the nearest troop, so the reference is valid for any index.
  return _session->troops[std::size_t(std::clamp(index, 1, 3) - 1)];
}

void ConquestManager::setCurIndex(int index) { _session->current = std::clamp(index, 1, 3); }

Committed ConquestManager::getCommitted(int index) const {
  // What the other two troops hold, for the editor of this one.
  return committedBeside(_session->troops, index);
}

std::int32_t ConquestManager::getShopBuyCount(std::int32_t key) const {
  const auto* bought = findIn(_session->bought, key);
  return bought ? *bought : 0;
}

void ConquestManager::reqConquestArmyModify(int index, const CorpsWarTroop& troop) {
  requestOnce<ConquestArmyModifyRsp>(withWarTroop(troop, ConquestArmyModifyReq{.index = index}),
                                     index);
}

const KfzStateNotify& ConquestManager::getActState() {
  return the<EventState>().of(KfzEvent::Conquest);
}

bool ConquestManager::checkConquestOpenDay() {
  constexpr OpenDays gate{"kfzios", "kfzandroid"};
  return gate.checkVisit(getActState().state != ConquestOff, "conquest_72");
}

const std::vector<ConquestReport>* ConquestManager::getReportInfoByType(std::int32_t type) const {
  return findIn(_run->reports, type);
}

const ConquestManager::Ranks* ConquestManager::getRankInfoByType(std::int32_t type) const {
  return findIn(_run->ranks, type);
}

const RankData* ConquestManager::getSelfRankInfoByType(std::int32_t type) const {
  return findIn(_run->ownRanks, type);
}

void ConquestManager::reqConquestRank(std::int32_t type) {
  const auto* held = getRankInfoByType(type);
  // Each call continues after the pages that are held, and starts with page 1 if there are none.
  request(ConquestRankReq{type, held ? held->nextPage() : 1});
}

const std::vector<ConquestMatch>* ConquestManager::getBattleInfoByGroup(std::int32_t group) const {
  // Null both before the table has come and for a group that it doesn't contain.
  return _run->table ? findIn(*_run->table, group) : nullptr;
}

const std::vector<ConquestMatch>* ConquestManager::getBetListByType(std::int32_t group) const {
  return _run->bets ? findIn(*_run->bets, group) : nullptr;
}

const ConquestWinner* ConquestManager::getWinnerOfGroup(std::int32_t group) const {
  return findIn(_run->winners, group);
}

std::string ConquestManager::getBattleName(std::int32_t groupId, NameOfGroup withGroup) {
  const ConquestMatchId id(groupId);
  if (id.group == conquestFinalGroup) return getLang("conquest_13");
  // Also keeps the shift below within its range.
  if (id.round < 1 || id.round > groupRounds) return "";
  // Each round halves the field: the last round of a group gives 2 and 1, the one before it 4 and
  // 2.
  const int from = 1 << (groupRounds + 1 - id.round);
  const auto name = getLang("conquest_41", from, from / 2);
  if (withGroup == NameOfGroup::No) return name;
  // The names of the groups follow one another in the language table: group 1 uses conquest_9,
  // group 2 conquest_10.
  return getLang("conquest_" + std::to_string(8 + id.group)) + " " + name;
}

// Moves the matches out of the answer, which holds only emptied ones afterwards. Within a group
// they keep the server's order.
ConquestManager::Run::Matches ConquestManager::byGroup(std::vector<ConquestMatch>& matches) {
  Run::Matches groups;
  for (auto& match : matches)
    groups[ConquestMatchId(match.groupId).group].push_back(std::move(match));
  return groups;
}

}  // namespace kite
