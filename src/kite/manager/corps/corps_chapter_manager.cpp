/*
 * Mirrors the state of the corps chapters in a per-login session and works out on demand what the
 * map and the badges show. Three requests, for the chapters, the attempts and the waiting rewards,
 * fill the session; notices and claim answers then patch it, and each change goes out as an event.
 * The getters store nothing: they join the held copies with the config tables, with getBattles as
 * the base for single battles, progress and badges. Changes to copies count only once the first
 * chapter list has arrived.
 */
#include "kite/manager/corps/corps_chapter_manager.h"

#include "kite/config/armory/armory.h"
#include "kite/event/campaign/chapter.h"
#include "kite/event/login/login.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/campaign/chapter.h"

namespace kite {
namespace {

using namespace EventName;

// A battle without a config row is reported under chapter 0; the claim of all rewards passes 0
// since it is not about one battle.
void tellChanged(std::int32_t battleId) {
  const auto* row = battleCfg(battleId);
  dispatchEvent(JUNTUAN_CHAPTER_UPDATE_BATTLE{row ? row->zhangjie_id : 0});
}

}  // namespace

void CorpsChapterManager::registerArea() {
  const auto tellCounter = [] { dispatchEvent(UPDATE_CORPS_COUNTER{}); };
  on<CorpsChapterInfoRsp>(&CorpsChapterManager::rspChapterInfo);
  on<CorpsCopyNotify>(&CorpsChapterManager::onCopyChange);
  on<CorpsChapterNotify>(
      insert(_session->passed, &CorpsChapterNotify::chapterId),
      [](auto& passed) { dispatchEvent(JUNTUAN_CHAPTER_UPDATE_BATTLE{passed.chapterId}); });
  on<CorpsCopyRewardRsp>(
      patch(_session->copies, &CorpsCopyRewardRsp::id,
            [](auto& copy, auto&) { copy.state = CorpsCopy::Claimed; }),
      [](auto& answer) { tellChanged(answer.id); }, received());
  on<CorpsCopyGetAllRewardRsp>(
      [this] {
        // Only copies whose reward was waiting become claimed, so living ones keep their state.
        // The answer is used for no ids here, hence the walk over the held rows.
        for (const auto& copy : _session->copies.rows())
          if (copy.state == CorpsCopy::RewardWaits)
            _session->copies.find(copy.id)->state = CorpsCopy::Claimed;
        _session->rewards = 0;
        tellChanged(0);
      },
      tellCounter, received());
  on<CorpsCopyCounterRsp>(keep(_session->counter), tellCounter);
  on<CorpsCopyRewardNotify>(
      [this](auto& waiting) { _session->rewards = int(waiting.idList.size()); }, tellCounter);
  on<FightResV2>(&CorpsChapterManager::onFightResult);
  // At midnight a member asks for all of it anew, as on joining.
  on<TimeTriggerNotify>([this](auto& trigger) {
    // Only the trigger of hour 0 counts, and players without a corps are left out, since the
    // requests are meant for members.
    if (trigger.hours == 0 && the<RoleManager>().isInGroup()) reached(When::CorpsJoined);
  });
  askAsMember(CorpsChapterInfoReq{}, CorpsCopyCounterReq{}, CorpsCopyRewardListReq{});
}

// Without a corps there is nothing to ask for, so the session starts afresh instead. The waiting
// layer opened here is closed by rspChapterInfo.
void CorpsChapterManager::reqCorpCopyList() {
  if (!the<RoleManager>().isInGroup()) return _session.renew();
  request(CorpsChapterInfoReq{});
  dispatchEvent(OPEN_WAITING_LAYER{});
  request(CorpsCopyCounterReq{});
  request(CorpsCopyRewardListReq{});
}

// The list replaces everything held: passed chapters and copies are emptied first, so nothing from
// an earlier answer survives, and then each chapter's copies are merged in.
void CorpsChapterManager::rspChapterInfo(CorpsChapterInfoRsp& info) {
  dispatchEvent(CLOSE_WAITING_LAYER{});
  _session->isKnown = true;
  _session->passed.clear();
  _session->copies.replace({});
  for (const auto& chapter : info.chapterList) {
    if (chapter.isPass == 1) _session->passed.insert(chapter.chapterId);
    _session->copies.merge(chapter.copyList);
  }
}

// Before the first list a change is dropped, as the list brings the full state anyway. A destroyed
// copy never falls below the state already held, so a late notice cannot undo a claim that ranks
// higher.
void CorpsChapterManager::onCopyChange(CorpsCopyNotify& change) {
  if (!_session->isKnown) return;
  CorpsCopy copy = change.corpscopy;
  if (const auto* held = _session->copies.find(copy.id)) {
    // The held mark of an earlier victory outlives a reset of the battle; getBattles needs it to
    // keep the next battle open.
    copy.hisState = held->hisState;
    if (copy.state > CorpsCopy::Alive) copy.state = std::max(copy.state, held->state);
  }
  if (copy.state > CorpsCopy::Alive) copy.hisState = 1;
  _session->copies.merge({copy});
  tellChanged(copy.id);
  if (copy.state > CorpsCopy::Alive) dispatchEvent(UPDATE_BATTLE_PASS{copy.id});
}

// One attempt is taken off for a fight against a corps chapter, whatever its result, and the count
// never drops below zero here.
void CorpsChapterManager::onFightResult() {
  const auto& target = the<FightManager>().getAnswered();
  if (!target || target->type != CorpsChapterFight || _session->counter.curCount <= 0) return;
  --_session->counter.curCount;
  dispatchEvent(UPDATE_CORPS_COUNTER{});
}

std::vector<std::int32_t> CorpsChapterManager::getJTChapterList() {
  std::vector<std::int32_t> ids;
  for (const auto& row : config<ZhangJieCfg>())
    if (row.leixing >= 50 && row.leixing <= 99) ids.push_back(row.id);
  return ids;
}

// The first battle is open, and each later one only if all before it have been won at some time.
// With hisState 1, 1, 0, 0 the first three are open and the fourth is not.
std::vector<CorpsBattle> CorpsChapterManager::getBattles(std::int32_t chapterId) const {
  const auto* chapter = config<ZhangJieCfg>().find(chapterId);
  if (!chapter) return {};
  std::vector<CorpsBattle> battles;
  bool open = true;
  for (const auto id : chapter->zhanyi) {
    const auto* row = battleCfg(id);
    const auto* copy = _session->copies.find(id);
    const auto full = lineUp(row ? row->monster_id : 0);
    auto& battle = battles.emplace_back(CorpsBattle{copy ? *copy : CorpsCopy{id}, open});
    // A living enemy with no units listed stands at full strength. A destroyed one keeps its empty
    // list and so shows 0 HP.
    if (battle.state <= CorpsCopy::Alive && battle.unitList.empty()) battle.unitList = full;
    battle.curHp = getUnitListHp(battle.unitList);
    battle.maxHp = getUnitListHp(full);
    open = open && battle.hisState == 1;
  }
  return battles;
}

// The whole chapter is built for one battle because `open` depends on the battles before it.
std::optional<CorpsBattle> CorpsChapterManager::getJtBattleInfo(std::int32_t battleId) const {
  const auto* row = _session->isKnown ? battleCfg(battleId) : nullptr;
  for (const auto& battle : getBattles(row ? row->zhangjie_id : 0))
    if (battle.id == battleId) return battle;
  return {};
}

CorpsChapterManager::Progress CorpsChapterManager::getJunTuanChapterStatisInfo(
    std::int32_t chapterId) const {
  Progress progress;
  for (const auto& battle : getBattles(chapterId)) {
    ++progress.battles;
    // Destroyed battles include those whose reward still waits, so the two counts overlap.
    progress.destroyed += battle.state > CorpsCopy::Alive;
    progress.waiting += battle.state == CorpsCopy::RewardWaits;
  }
  return progress;
}

std::int64_t CorpsChapterManager::getJTTotalXiaohao() const {
  std::int64_t owed = 0;
  for (const auto& copy : _session->copies.rows())
    if (const auto* row = battleCfg(copy.id); row && copy.state == CorpsCopy::RewardWaits)
      owed += std::max<std::int64_t>(row->gongxian_xiaohao, 0);
  return owed;
}

// Summed as double, since HP times amount could overflow an integer; units missing from the table
// add nothing.
std::int64_t CorpsChapterManager::getUnitListHp(const std::vector<WeaponUnit>& units) {
  double hp = 0;
  for (const auto& unit : units)
    if (const auto* row = config<WuQiCfg>().find(unit.id))
      hp += double(row->hp) * double(unit.amount);
  return fitted<std::int64_t>(hp);
}

// With 3 attempts, 2 rewards and an open living enemy this gives 3; with no attempts left, or no
// such enemy, it gives 2.
std::int32_t CorpsChapterManager::getWaiting() const {
  const auto chapters = getJTChapterList();
  const bool hasEnemy = std::ranges::any_of(chapters, [this](auto chapter) {
    return std::ranges::any_of(getBattles(chapter), [](const CorpsBattle& battle) {
      return battle.open && battle.state <= CorpsCopy::Alive;
    });
  });
  return hasEnemy && getCorpsCopyLeftCount() > 0 ? getCorpsCopyLeftCount() : getTeamCopyRed();
}

void CorpsChapterManager::reqCorpsCopyRewardReq(std::int32_t battleId) {
  requestOnce<CorpsCopyRewardRsp>(CorpsCopyRewardReq{battleId}, battleId);
}

void CorpsChapterManager::reqCorpsCopyGetAllRewardReq() {
  requestOnce<CorpsCopyGetAllRewardRsp>(CorpsCopyGetAllRewardReq{});
}

const ManagerRow<CorpsChapterManager> corpsChapterManagerRow;

}  // namespace kite
