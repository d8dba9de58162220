/*
 * Opens a window when an item is short, follows the development pace that the server reports, and
 * remembers the tips a player has switched off. Development reports pass through onPace, which
 * stamps them with the current time, so that progress can be worked out between two reports.
 * checkDevelopReward then turns that progress into the number of waiting milestones and tells the
 * listeners. The hidden tips take another path: they are read from and written to the device's
 * storage under a key of the role.
 */
#include "kite/manager/service/helper_manager.h"

#include "engine/storage.h"
#include "kite/data/serialize.h"
#include "kite/event/bag/item.h"
#include "kite/event/bag/recharge.h"
#include "kite/event/service/helper.h"
#include "kite/game/role_key.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/task_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/rule/armory/armory.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/service/ways.h"

namespace kite {
namespace {

std::string hiddenTipsKey() { return keyOfRole("assistantNoShowType"); }

// Read from storage at each call and not cached, so a change of role needs no reset here.
std::map<std::int32_t, int> hiddenTips() {
  std::map<std::int32_t, int> tips;
  readStored(the<engine::Storage>().text(hiddenTipsKey()), tips);
  return tips;
}

}  // namespace

void HelperManager::registerAll() {
  on<EventName::ITEM_SHORT>([](auto& missing) {
    if (missing.itemId == GameDef::ITEM_GOLD)
      open(NoGoldMod{missing.code});
    else if (!waysToGet(missing.itemId).empty())
      open(HelperMod{.itemId = missing.itemId, .needed = missing.needed}, Reopen::Yes);
    else
      return;
    // Set only when a window was opened. An item that has no ways to get it returns early and
    // leaves the flag as it was.
    missing.handled = true;
  });
  // Each chore has told of its own success by now.
  on<OneKeyAutoDoRsp>(received(), tip("common_10169"), showReceivedAgain);
  registerDevelopment();
}

void HelperManager::registerDevelopment() {
  on<ActivityInfoRsp>([this](auto& info) {
    _session->lastMilestone = info.rewardProgress;
    onPace(info.pace, info.progress);
    checkDevelopReward();
    // Progress grows with time and without a message, so the count also has to be made again
    // between answers.
    addCaller("HelperManager:checkDevelopReward", [this] { checkDevelopReward(); }, 0, 10);
  });
  on<ActivityPaceNotify>([this](auto& push) { onPace(push.pace, push.progress); });
  on<ActivityRewardRsp>(received(), set(_session->lastMilestone, &ActivityRewardRsp::value),
                        &HelperManager::checkDevelopReward);
  askAt(When::Entry, ActivityInfoReq{});
  askAt(When::Midnight, ActivityInfoReq{});
}

void HelperManager::onPace(double pace, double progress) {
  // Taken before the fields change, as getDevelopState works from them. Afterwards the old state
  // could not be compared.
  const int before = getDevelopState();
  _session->pace = pace;
  _session->progress = progress;
  _session->stamp = getTimerS();
  if (const int state = getDevelopState(); state != before)
    dispatchEvent(EventName::DEVELOP_STATE_CHANGE{state});
}

int HelperManager::getDevelopState() const {
  // A stamp of 0 means that no report has come since login.
  if (_session->stamp == 0) return 0;
  const auto factories = std::ranges::count_if(
      factoryIds, [](std::int32_t id) { return the<BuildManager>().isBuilt(id); });
  return developState(_session->pace, developPace(the<ShipManager>().getTotalXingJunNum(),
                                                  role().jianZaoDL, factories));
}

double HelperManager::getCurDevelopProgress() const {
  // The pace is per minute and the timer in seconds: progress 10 at pace 3 gives 10 + 40 * 3 / 60
  // = 12 after 40 seconds.
  return _session->progress + (getTimerS() - _session->stamp) * _session->pace / 60;
}

ChestTrack HelperManager::getMilestones() const {
  // Rounded down, so 12.9 does not yet reach a milestone at 13.
  ChestTrack track{.value = fitted<std::int64_t>(std::floor(getCurDevelopProgress()))};
  // A row's id is both its threshold and its name in a claim. One number therefore tells what was
  // claimed: all ids up to lastMilestone.
  for (const auto& row : config<ActiveTaskCfg>())
    track.marks.push_back({row.id, row.id <= _session->lastMilestone});
  return track;
}

void HelperManager::checkDevelopReward() {
  _session->waitingMilestones = getMilestones().waiting();
  dispatchEvent(EventName::TASK_UPDATE_STACK{});
  the<TaskManager>().active.tellCount();
}

bool HelperManager::getNoTipByType(std::int32_t tipType) { return hiddenTips().contains(tipType); }

void HelperManager::saveNoTipByType(std::int32_t tipType) {
  // The whole map is stored as one text, so the earlier tips are read first and written back with
  // the new one.
  auto tips = hiddenTips();
  tips[tipType] = 1;
  the<engine::Storage>().setText(hiddenTipsKey(), storedText(tips));
}

const ManagerRow<HelperManager> helperManagerRow;

}  // namespace kite
