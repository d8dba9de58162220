/*
 * Keeps the state that the three wars share and the rules for changing it. A manager hands each
 * message to a take method, which stores the content, sorts it where order matters and announces
 * the change, so that readers can fetch it through the getters. Corps ranks and reports start over
 * at page 0 or 1, and later pages are added. Single pushed results go through takeResult, where
 * belongsIn decides which of the three report lists receive them.
 */
#include "kite/manager/corps/war/corps_war_model.h"

#include "kite/core/clock.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/corps/war/army_group_vie_war_manager.h"
#include "kite/manager/corps/war/kf_team_battle_manager.h"
#include "kite/manager/corps/war/team_battle_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {
namespace {

// Settings under which one answer of any length is the whole list.
constexpr std::size_t noFurtherPage = SIZE_MAX;

}  // namespace

CorpsWarModel& corpsWar(std::int32_t kind) {
  if (kind == CrossServerWar) return the<KfTeamBattleManager>();
  if (kind == ContestWar) return the<ArmyGroupVieWarManager>();
  return the<TeamBattleManager>();
}

// Sign-up counts down to its own end and muster to the start of the war; other stages have no
// deadline. The seconds go below zero if the end has passed and no new stage was pushed.
std::optional<CorpsWarModel::Deadline> CorpsWarModel::nextDeadline() const {
  if (_war->stage != WarSignUp && _war->stage != WarMuster) return {};
  return Deadline{_war->stage == WarMuster, double(_war->stageEnd) - getServerTime()};
}

// An index outside the range is pulled to the nearest troop: 0 reads troop 1.
const CorpsWarTroop& CorpsWarModel::getTroopsInfo(int index) const {
  return _war->troops[std::size_t(std::clamp(index, 1, warTroopsOf(kind)) - 1)];
}

// A sign-up state that the server hasn't told yet counts as 0, so nothing is reported missing
// before the first answer. One troop with units is enough to make this false.
bool CorpsWarModel::isTroopMissing() const {
  const bool canBeSet = isRunning() && !isSignUpOver() && getSignUpState().value_or(0) != 0;
  return canBeSet && std::ranges::all_of(_war->troops, [](const CorpsWarTroop& troop) {
           return troop.unitList.empty();
         });
}

void CorpsWarModel::cleanRankListInfo() {
  _war->corpsRanks.clear();
  _war->memberRanks.clear();
}

// While the sign-up state is still unknown the request goes out; only a known 0 stops it with a
// tip.
void CorpsWarModel::setMyArmTable(const CorpsWarTroop& troop) {
  isKnownNotSignedUp() ? showTip("teamBattle_1087") : reqSetting(troop);
}

void CorpsWarModel::takeStage(std::int32_t stage, std::int64_t end) {
  _war->stage = stage;
  _war->stageEnd = end;
  announce(News::Stage);
}

void CorpsWarModel::takeSignUp(std::int32_t state, std::vector<SignUpCorpsRow> corps) {
  _war->signUpState = state;
  _war->corps = std::move(corps);
  std::ranges::stable_sort(_war->corps, std::greater(), &SignUpCorpsRow::powerTtl);
  announce(News::SignUp);
}

void CorpsWarModel::takeSignedUp(std::int32_t state) {
  _war->signUpState = state;
  announce(News::Entered);
}

// State decides first, then power, then level, all descending: (1, 500, 30) comes before (1, 400,
// 60), and both before (0, 900, 60).
void CorpsWarModel::takeMembers(std::vector<MemberSignUpRow> members) {
  _war->members = std::move(members);
  std::ranges::stable_sort(_war->members, std::greater(),
                           [](auto& row) { return std::tuple(row.state, row.power, row.lv); });
  announce(News::Members);
}

// The index comes from the server's answer, so one outside the range is dropped without news.
void CorpsWarModel::takeSavedTroop(int index, CorpsWarTroop troop) {
  if (index < 1 || index > warTroopsOf(kind)) return;
  _war->troops[std::size_t(index - 1)] = std::move(troop);
  announce(News::TroopSaved);
}

void CorpsWarModel::takeTechs(std::vector<std::int32_t> keys) {
  _war->techs = std::move(keys);
  announce(News::Tech);
}

void CorpsWarModel::takeLearned(std::int32_t key) {
  learnWarTech(_war->techs, key);
  announce(News::TechLearned);
}

void CorpsWarModel::takeReports(std::int32_t type, int page, std::vector<CorpsWarBattlePair> rows) {
  if (type < ReportsOfCorps || type > ReportsOfAll) return;
  auto& list = _war->reports[std::size_t(type - 1)];
  if (page <= 1) {
    list = Reports({.pageSize = page == 1 ? warReportPageSize : noFurtherPage,
                    .more = CorpsWarBattlePair{.step = -1}});
  }
  list.onPage(page, std::move(rows));
  auto& held = list.held();
  // The contest sorts by time and then idx, the other wars by idx alone, as their time is replaced
  // by 0. Of the pairs time 100, idx 7 and time 200, idx 3, the contest puts idx 3 first and the
  // others idx 7. Sorting by idx also brings equal idx together, which the unique below needs.
  std::ranges::stable_sort(held, std::greater(), [this](auto& pair) {
    return std::pair(kind == ContestWar ? pair.time : 0, pair.idx);
  });
  // Results that came in meanwhile push rows of the last page onto the next one.
  if (page > 1)
    held.erase(std::ranges::unique(held, {}, &CorpsWarBattlePair::idx).begin(), held.end());
  announce(News::Reports);
}

bool CorpsWarModel::belongsIn(CorpsWarReportType type, const CorpsWarBattlePair& pair) const {
  const auto& player = the<RoleManager>();
  const bool isFight = pair.type != CorpsWarBattlePair::Placing;
  const auto isEither = [](const auto& own, const auto& one, const auto& other) {
    return own == one || own == other;
  };
  // For the contest, a pushed result is left out while the full list or the list in question still
  // stands at page 0.
  if (kind == ContestWar &&
      (getReportInfo(ReportsOfAll).page() == 0 || getReportInfo(type).page() == 0))
    return false;
  if (type == ReportsOfAll) return true;
  // Placings are not fights, so the corps list leaves them out. The player's own list does so too,
  // except in the local war, which matches by name and doesn't look at the pair's type.
  if (type == ReportsOfCorps)
    return isFight && isEither(player.getGroupId(), pair.atkCorpsId, pair.defCorpsId);
  if (kind == LocalWar) return isEither(role().jueSeMing, pair.atkName, pair.defName);
  return isFight && isEither(player.getRoleId(), pair.atkId, pair.defId);
}

void CorpsWarModel::takeResult(const std::vector<CorpsWarBattlePair>& pairs) {
  if (pairs.empty()) return;
  const auto& pair = pairs.front();
  for (const auto type : {ReportsOfAll, ReportsOfMine, ReportsOfCorps}) {
    auto& list = _war->reports[type - 1];
    // A result whose idx is already held is skipped, so a push that repeats a loaded row doesn't
    // show twice.
    if (!belongsIn(type, pair) ||
        std::ranges::count(list.held(), pair.idx, &CorpsWarBattlePair::idx))
      continue;
    // The local war keeps all the pages that the player has asked for.
    const auto size = list.held().size() + list.hasMore();
    // The size counts one extra when further pages exist. At warReportPageSize the last row makes
    // room for the new one, so the count stays the same. The local war does this only at exactly
    // that size; a longer list there grows by one.
    if (kind == LocalWar ? size == warReportPageSize : size >= warReportPageSize)
      list.held().pop_back();
    list.pushFront(pair);
  }
  announce(News::Reports);
}

void CorpsWarModel::takeCorpsRanks(int page, std::vector<CorpsWarRank> rows) {
  if (page <= 1)
    _war->corpsRanks =
        PagedList<CorpsWarRank>({.pageSize = page == 1 ? warRankPageSize : noFurtherPage});
  _war->corpsRanks.onPage(page, std::move(rows));
  std::ranges::stable_sort(_war->corpsRanks.held(), {}, &CorpsWarRank::rank);
  announce(News::Ranks);
}

// This list keeps the page size it was made with, so unlike the corps ranks it isn't rebuilt here
// for the first page.
void CorpsWarModel::takeMemberRanks(int page, std::vector<CorpsWarMemberRank> rows) {
  _war->memberRanks.onPage(page, std::move(rows));
  std::ranges::stable_sort(_war->memberRanks.held(), {}, &CorpsWarMemberRank::rank);
  announce(News::Ranks);
}

void CorpsWarModel::takePrize(CorpsWarPrize prize, bool isClaimed) {
  _war->prize = std::move(prize);
  _war->isClaimed = isClaimed;
  announce(News::Prize);
}

// The claim is marked locally, so hasReward turns false at once without asking for the prize
// again. The prize itself stays readable.
void CorpsWarModel::takeClaim() {
  _war->isClaimed = true;
  showReceived();
  announce(News::Prize);
}

}  // namespace kite
