/*
 * Holds the player's pirate attack counts, the known pirates by level band, the daily tasks and
 * the state of the siege. Requests go out on entry, at midnight and when certain activities
 * change, and the handlers of registerAll store the answers that the getters read. Pirate lists
 * arrive one band at a time; later pushes change only the status of entries already held.
 */
#include "kite/manager/world/pirate_manager.h"

#include "kite/event/activity/activity.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/message/activity/activity.h"
#include "kite/message/login/login.h"
#include "kite/rule/service/vip.h"
#include "kite/rule/world/map_events.h"
#include "kite/rule/world/raid.h"

namespace kite {

static const ManagerRow<PirateManager> pirateManagerRow;

// A pirate missing from the config brings no tip, and any type besides Appeared and Attacked takes
// the third text.
static void tellState(const PirateStateTipsNotify& push) {
  const auto* pirate = config<HaiDaoCfg>().find(push.id);
  if (!pirate) return;
  const char* key = push.type == push.Appeared   ? "pirate_33"
                    : push.type == push.Attacked ? "pirate_34"
                                                 : "pirate_35";
  showTip(key, getLang(pirate->name), pirate->lvl);
}

void PirateManager::registerAll() {
  on<PlayerLoginRes>([this](auto& record) { setPirateCount(record.hdNum, record.hdBuy); });
  on<PirateTimesBuyRsp>(keep(*_counts), [](auto& counts) {
    if (counts.type == 0) showTip("store_buy_suc");
  });
  askAt(When::Entry, PirateInfoReq{}, PirateSiegeInfoReq{});
  askAt(When::Midnight, PirateTimesInfoReq{}, PirateInfoReq{});
  // The handlers below capture this by value because they outlive registerAll, where it is a
  // local.
  const auto askForSiege = [this](std::int32_t changed) {
    if (changed == GameDef::YYHD_ACT_12147_ID) reqPirateSiegeInfo();
  };
  on<ActStateNotify>([=, this](auto& push) {
    constexpr std::int32_t mergeWelfare = 12126;
    if (push.info.id == mergeWelfare) reqPirateTimesInfo();
    askForSiege(push.info.id);
  });
  on<EventName::ACTIVITY_PLAY_OVER>([=](auto& over) { askForSiege(over.id); });
  // Both lists go into one vector; getRareInfosByIndex separates them again by hdType. `entries`
  // refers to the held band, so the message's own list isn't changed.
  on<PirateListRsp>([this](auto& list) {
    auto& entries = _session->rareInfos[list.index] = list.infoList;
    entries.insert(entries.end(), list.hdwInfo.begin(), list.hdwInfo.end());
  });
  on<PirateListNotify>(&PirateManager::onStatus);
  on<PirateStateTipsNotify>(tellState);

  const auto storeKills = [this](auto& answer) {
    std::ranges::sort(_session->kills = answer.killNumList, {}, &KeyInt32::key);
    _session->merit = answer.gongxun;
  };
  // The sort must come before replace, which takes over the list in the order it finds.
  on<PirateInfoRsp>(
      storeKills, [](auto& info) { std::ranges::sort(info.taskList, {}, &PirateTask::id); },
      replace(_session->tasks, &PirateInfoRsp::taskList));
  on<PirateCommitRsp>(storeKills, received());
  on<PirateTaskNotify>(apply(_session->tasks, &PirateTaskNotify::changeInfo));

  on<PirateSiegeInfoRsp>(keep(_session->siege));
  on<PirateSiegeRankRsp>([this](auto& answer) {
    _session->siegeRanks[answer.rankType] = {answer.rankList, answer.selfRank};
  });
  on<PirateSiegeRewardRsp>(received(), [this] {
    if (_session->siege) _session->siege->rewardState = 2;
  });
}

std::int32_t PirateManager::getShownBand() const {
  return *_shownBand != 0 ? *_shownBand : pirateBandOf(fairMineLevel(levelOf(role())));
}

// The push names no band, so it is derived from the pirate's level in the config. Within the band
// entries are matched by tile. Unknown pirates and bands that were never received are skipped.
void PirateManager::onStatus(PirateListNotify& push) {
  for (const auto& changed : push.infoList) {
    const auto* pirate = config<HaiDaoCfg>().find(changed.id);
    const auto band = _session->rareInfos.find(pirate ? pirateBandOf(pirate->lvl) : 0);
    if (!pirate || band == _session->rareInfos.end()) continue;
    for (auto& entry : band->second)
      if (entry.pos == changed.pos) entry.status = changed.status;
  }
}

int PirateManager::getWaitingTasks() const {
  return int(std::ranges::count(getKillTaskList(), 1, &PirateTask::status));
}

// If the VIP level allows 5 and 3 were bought, 2 remain; with 6 bought the result is 0 and not -1.
std::int32_t PirateManager::getCanBuyCount() const {
  return std::max(0, vipGives(role().vip, pirateAttacksVip) - getBuyCount());
}

// Filters a copy, so the held band keeps both kinds. Type 1 keeps entries with hdType 1, any other
// type those with 0.
std::vector<PirateEntry> PirateManager::getRareInfosByIndex(std::int32_t index,
                                                            std::int32_t type) const {
  if (!_session->rareInfos.contains(index)) return {};
  auto entries = _session->rareInfos.at(index);
  std::erase_if(entries, [&](auto& entry) { return entry.hdType != std::int32_t(type == 1); });
  return entries;
}

EventRanking PirateManager::getSiegeRanking(std::int32_t rankType) const {
  return _session->siegeRanks.contains(rankType) ? _session->siegeRanks.at(rankType)
                                                 : EventRanking();
}

// Only the lists are emptied; the player's own rank in each ranking stays.
void PirateManager::clearRankInfo() {
  for (auto& [type, ranking] : _session->siegeRanks) ranking.rankList.clear();
}

// With a setting of 30 and 12 open days the result is 18; after 35 open days it is -5.
std::int32_t PirateManager::getSeaExploreOpenDay() {
  const auto days = settingsOf<XuanWoCommonCfg>();
  const bool isIos = the<RoleManager>().getGamePlatFromId() == 1;
  return (isIos ? days.hytsiosOpenDay : days.hytsandroidOpenDay) - the<VipManager>().getOpenDays();
}

}  // namespace kite
