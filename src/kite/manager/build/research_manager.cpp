/*
 * Keeps what the server last told of technologies, agents and scientists in a per-login session,
 * and works out levels, lists, times and badges from it. Research records enter through store(),
 * which also maintains the two current ids, so before the first report the lists are empty and the
 * ids are 0. The request methods leave the session alone: it changes when an answer or a
 * ResearchListNotify arrives. Levels also flow out to the shared counts and the unit properties
 * through callbacks, and the timer row at the end brings speed-ups, cancels and help from the
 * common timer code back here.
 */
#include "kite/manager/build/research_manager.h"
#include "kite/event/corps/corps.h"

#include "kite/config/commander/breakthrough.h"
#include "kite/event/build/research.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/build/timed_work.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/item_sum.h"

namespace kite {
namespace {

constexpr int completeSound = 20019;

bool isRunning(const ResearchListInfo& record) {
  return record.status == ResearchListInfo::Researching;
}

}  // namespace

void ResearchManager::registerAll() {
  on<ResearchListRsp>([this](auto& list) {
    _session->missionsLeft = list.agentRemainNum;
    for (const auto& record : list.researchList) store(record);
    // Ids are only added here, so a repeated list does no harm, and one that is absent from it
    // stays active.
    _session->scientists.insert(list.scientistList.begin(), list.scientistList.end());
  });
  on<ResearchListNotify>(&ResearchManager::onResearchListNotify);
  on<ResearchAgentRsp>(set(_session->missionsLeft, &ResearchAgentRsp::agentRemainNum));
  on<ResearchReceiveRsp>([](auto& answer) { showGain(fromRewardList(answer.rewardList)); });
  on<ResearchRewardRsp>([](auto& answer) { showGain(fromRewardList({answer.reward})); });
  on<ActiveScientistRsp>(insert(_session->scientists, &ActiveScientistRsp::id));
  on<TimeTriggerNotify>([this](auto& time) {
    // The day's missions are refilled here when the hour is 0, without asking for the list again.
    if (time.hours == 0) _session->missionsLeft = missionsPerDay;
  });
  the<Things>().count(NeedKind::Skill, [this](std::int32_t id) -> std::optional<std::int64_t> {
    // No value, rather than 0, for a skill that is not a technology: a 0 would claim that it is
    // known and not learned.
    if (!isTechnology(id)) return {};
    return getTechLevel(id);
  });
  the<UnitProperties>().add([this](PropertySum& sum) {
    addResearch(sum, [this](std::int32_t tech) { return getTechLevel(tech); });
  });
}

// A technology is current only while it runs, but an agent stays current in any status except
// Idle, so one that is back is still found until it is collected. The id is cleared only by a
// record of the same id: with 7 current, an idle record of 9 changes nothing, and an idle record
// of 7 sets 0.
void ResearchManager::store(const ResearchListInfo& record) {
  const bool isTech = record.type == ResearchListInfo::Technology;
  (isTech ? _session->techs : _session->agents).merge({record});
  auto& current = isTech ? _session->currentTech : _session->currentAgent;
  if (isTech ? isRunning(record) : record.status != ResearchListInfo::Idle) {
    current = record.id;
  } else if (current == record.id) {
    current = 0;
  }
}

// Events go out once per push and after the loop, so that listeners read the session with all its
// records stored.
void ResearchManager::onResearchListNotify(ResearchListNotify& push) {
  bool techsChanged = false;
  EventName::RESEARCH_AGENT_LIST_CHANGE agents;
  for (const auto& record : push.researchList) {
    if (record.type == ResearchListInfo::Technology) {
      techsChanged = true;
      const auto* before = getTechInfo(record.id);
      // Has to come before store(), which replaces the old status and level that this test and
      // announceEnd() compare with.
      if (before && isRunning(*before) && !isRunning(record)) announceEnd(record);
    } else {
      agents.ids.insert(record.id);
    }
    store(record);
  }
  if (techsChanged) dispatchEvent(EventName::RESEARCH_TECH_LIST_CHANGE{});
  if (!agents.ids.empty()) dispatchEvent(agents);
}

// Expects the session to hold the old record still. With level 4 held, a record that stops at 4
// was canceled and one that stops at 5 is complete.
void ResearchManager::announceEnd(const ResearchListInfo& record) const {
  if (record.lv == getTechLevel(record.id)) return showTip("research_canceled");
  showTip("research_tech_complete", the<Things>().find(NeedKind::Skill, record.id).name);
  the<AudioManager>().playAudio(completeSound);
}

std::int32_t ResearchManager::getTechLevel(std::int32_t id) const {
  const auto* record = getTechInfo(id);
  return record ? record->lv : 0;
}

Needs ResearchManager::getTechNeeds(std::int32_t id) const {
  EventName::RESEARCH_BONUS bonus;
  // Listeners write the discount into the event, so it is read only after the dispatch. The need
  // is for the level after the present one, 1 for a technology never reported.
  dispatchEvent(bonus);
  return techNeeds(id, getTechLevel(id) + 1, bonus.discount);
}

// The checks run from the strongest obstacle to the weakest and the first that applies wins. An id
// without a row in the skill table opens with the commander's research chain instead of a lab
// level.
ResearchManager::TechEntry ResearchManager::getTechEntry(std::int32_t id) const {
  const auto* record = getTechInfo(id);
  TechEntry entry{record ? *record : ResearchListInfo{ResearchListInfo::Technology, id}};
  const auto* row = config<YJSjinengCfg>().find(id);
  const bool isOpen = row ? ownedAmount(NeedKind::Level, Lab) >= row->lv_kaiqi
                          : the<CommanderTuPoManager>().getTaskStateByType(Chain::Research);
  if (!isOpen) {
    // No cost row for the next level means the highest is reached. Testing it here keeps
    // getTechNeeds() from being asked about a level that does not exist.
    entry.state = TechState::Locked;
  } else if (!techCost(id, entry.info.lv + 1)) {
    entry.state = TechState::Maxed;
  } else if (!missing(getTechNeeds(id), ownedAmount).empty()) {
    entry.state = TechState::Short;
  }
  return entry;
}

std::vector<ResearchManager::TechEntry> ResearchManager::getTechList() const {
  std::vector<TechEntry> list;
  for (const auto& row : config<YJSjinengCfg>())
    if (hasTechnology(languageCode(), row.id)) list.push_back(getTechEntry(row.id));
  // Keys are compared from left to right, and false sorts before true. The status is negated to
  // put higher ones first. Open entries share -1, so they precede a locked one that needs lab
  // level 5, and locked ones follow by the level they need. The row can be dereferenced because
  // the entries were made from this same table.
  std::ranges::sort(list, {}, [](const TechEntry& entry) {
    const auto& row = *config<YJSjinengCfg>().find(entry.info.id);
    const bool isLocked = entry.state == TechState::Locked;
    return std::tuple(-entry.info.status, isLocked ? row.lv_kaiqi : -1,
                      entry.state == TechState::Maxed, row.paixu, row.id);
  });
  return list;
}

// Keeps the order of its table and, unlike getTechList(), does not filter by language.
std::vector<ResearchManager::TechEntry> ResearchManager::getFutureList() const {
  std::vector<TechEntry> list;
  for (const auto& row : config<FutureTecShowCfg>()) list.push_back(getTechEntry(row.id));
  return list;
}

std::optional<Timer> ResearchManager::getTimer(std::int32_t id) const {
  const auto* record = getTechInfo(id);
  if (!record || !isRunning(*record)) return {};
  // The end is fixed in server time and the rest is rounded, but never below 1 while the record
  // says it runs. With a start at 1000, a length of 600 and the time at 1599.8, 0.2 rounds to 0
  // and becomes 1.
  const auto left = double(record->beginTime + record->totalTime) - getServerTime();
  return Timer{.kind = TimerKind::Research,
               .id = id,
               .left = {std::max<std::int64_t>(std::llround(left), 1)},
               .total = record->totalTime,
               .helped = record->isHelped != 0};
}

std::int64_t ResearchManager::getNeedTime(std::int64_t time, std::int32_t lv,
                                          std::int64_t actPer) const {
  // The set is ordered, so its last element is the scientist with the highest id; 0 stands for
  // none.
  const auto& scientists = _session->scientists;
  return researchTime(time, lv, role(),
                      {std::int32_t(ownedAmount(NeedKind::Level, Lab)),
                       scientists.empty() ? 0 : *scientists.rbegin(), actPer});
}

std::int64_t ResearchManager::getListMax() const { return researchPlaces(role()); }

int ResearchManager::getCurListNum() const {
  return int(
      std::ranges::count_if(_session->techs.rows(), [](auto& tech) { return tech.status != 0; }));
}

bool ResearchManager::isTechCanHelp() const {
  return the<RoleManager>().isInGroup() &&
         std::ranges::any_of(_session->techs.rows(),
                             [](auto& tech) { return isRunning(tech) && tech.isHelped == 0; });
}

double ResearchManager::getAddExp() const {
  // The table counts in hundredths of a percent: 250 gives 2.5.
  return double(techEffect(experienceTech, getTechLevel(experienceTech)).count) / 100;
}

bool ResearchManager::hasAgentBack() const {
  const auto* agent = getAngentInfo(getCurAngentId());
  return agent && agent->status == ResearchListInfo::Back;
}

int ResearchManager::getAgentCount() const {
  const auto back = std::ranges::count(_session->agents.rows(), ResearchListInfo::Back,
                                       &ResearchListInfo::status);
  // The comparison adds at most 1, however many missions remain: with no agent back, none current
  // and 3 missions left, the result is 1.
  return int(back) + (getCurAngentId() == 0 && getAgentRemainNum() > 0);
}

// The loop only looks for one agent within the lab's level; the count itself does not depend on
// which is found.
int ResearchManager::getAgentBadge() const {
  for (const auto& agent : config<TeGongCfg>())
    if (agent.lv_yjs <= ownedAmount(NeedKind::Level, Lab)) return getAgentCount();
  return 0;
}

std::int64_t ResearchManager::getLabUpgradeNeed(std::int32_t lv) {
  const auto* row = config<SYSshengjiCfg>().find(lv);
  return row ? row->kejidian : 0;
}

int ResearchManager::countTechsAtLevel(std::int32_t level) const {
  return int(
      std::ranges::count_if(_session->techs.rows(), [=](auto& tech) { return tech.lv >= level; }));
}

// Sets the flag without waiting for the server, so isTechCanHelp() and new timers stop offering
// help at once. Both events are sent even if the id is unknown.
void ResearchManager::markHelped(std::int32_t id) {
  if (auto* record = _session->techs.find(id)) record->isHelped = 1;
  dispatchEvent(EventName::TECH_HELPED{});
  dispatchEvent(EventName::RESEARCH_TECH_LIST_CHANGE{});
}

void ResearchManager::reqTech(std::int32_t skillId) {
  requestOnce<ResearchListNotify>(ResearchTechReq{skillId}, skillId);
}
// Passes the negative id, as reqTechCancel() does, while reqTech() passes it unchanged: -12
// against 12 for technology 12.
void ResearchManager::reqTechSpeed(std::int32_t id) {
  requestOnce<ResearchListNotify>(ResearchTechSpeedReq{id}, -id);
}
void ResearchManager::reqTechCancel(std::int32_t id) {
  requestOnce<ResearchListNotify>(ResearchTechCancelReq{id}, -id);
}
void ResearchManager::reqAgent(std::int32_t id) {
  requestOnce<ResearchAgentRsp>(ResearchAgentReq{id});
}
void ResearchManager::reqReceiveAgent(std::int32_t id) {
  requestOnce<ResearchReceiveRsp>(ResearchReceiveReq{id});
}
void ResearchManager::reqExchangeReward(std::int32_t id, std::int32_t rewardId) {
  requestOnce<ResearchRewardRsp>(ResearchRewardReq{id, rewardId});
}
void ResearchManager::reqActiveScientist(std::int32_t id, Pay pay) {
  requestOnce<ActiveScientistRsp>(ActiveScientistReq{id, std::int32_t(pay)});
}

// The actions are plain function pointers, so these lambdas can capture nothing and must reach the
// manager through the<>() and the timer's id.
const TimerRow researchTimerRow{
    TimerKind::Research,
    {.finishText = "research_buy_time",
     .cancelText = "research_cancel_tip",
     .sale = 1,
     .help = 2,
     .runs = [](auto& timer) { return the<ResearchManager>().getTimer(timer.id).has_value(); },
     .finish = [](auto& timer) { the<ResearchManager>().reqTechSpeed(timer.id); },
     .cancel = [](auto& timer) { the<ResearchManager>().reqTechCancel(timer.id); },
     .helped = [](auto& timer) { the<ResearchManager>().markHelped(timer.id); }}};
const ManagerRow<ResearchManager> researchManagerRow;

}  // namespace kite
