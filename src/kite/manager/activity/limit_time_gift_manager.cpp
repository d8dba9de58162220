/*
 * Keeps the limited gifts on offer in one list, shows an icon for them and opens the recharge
 * window when there is something new. The gifts come from two sources: the gift messages, whose
 * entries have actId 0, and running activities of the type ActLimitedGift, whose entries have id
 * 0. The handlers change the list and mostly end in settle(), which sorts it by end time and
 * renews the icon from its first entry. Windows go through openWhenFree(), so the list may have
 * changed by the time one opens.
 */
#include "kite/manager/activity/limit_time_gift_manager.h"

#include "kite/event/activity/activity.h"
#include "kite/event/bag/recharge.h"
#include "kite/event/event_name.h"
#include "kite/game/open_requests.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/login/split_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/activity/recharge/packs.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

bool isGiftActivity(std::int32_t actId) {
  const auto* row = ActivityManager::getActivityCfg(actId);
  return row && row->actType == ActLimitedGift;
}

// actId stays unset, and by that onList() and seriesId() recognise a gift that belongs to no
// activity.
LimitedGift giftOf(const GiftInfo& info) {
  return {.id = info.id, .danCi = info.danCi, .time = info.time, .num = info.num};
}

// The general fields of the record have their own meaning here: param holds danCi and time3 the
// end of the offer. id stays unset, so find(0, actId) meets these entries.
LimitedGift giftOf(const ActIconInfo& info) {
  return {.actId = info.id,
          .actDangCi = info.dangCi,
          .danCi = std::int32_t(info.param),
          .time = info.time3,
          .num = info.num};
}

// A battle isn't checked here; openForNewGift() does that itself.
bool mayPopUp() {
  return the<SplitManager>().isSplitPkgLoaded() && !the<GuideManager>().isInStrengthGuide() &&
         !the<sdk::SDKManager>().isIosReviewServer() &&
         !the<ModuleManager>().isOpen("QuickReportMod");
}

}  // namespace

// A gift of the gift messages is its own series, while that of an activity follows from the
// activity and its actDangCi.
std::int32_t LimitedGift::seriesId() const {
  return actId == 0 ? id : activity::seriesOfActivity(actId, actDangCi);
}

std::int32_t LimitedGift::giftId() const { return activity::giftIdOf(seriesId(), danCi); }

void LimitTimeGiftManager::registerAll() {
  on<ActGiftListRsp>([this](auto& list) { onList(list); });
  askAt(When::Midnight, ActGiftListReq{});  // some are offered anew after a pause
  on<ActGiftListUpdate>([this](auto& update) { onActGiftListUpdate(update); });
  on<ActGetGiftRsp>(received());
  on<ActStateListRsp>([this](auto& list) { addActivityGiftList(list); });
  // Status 0 is left to ACTIVITY_ENDED below, so that the end of a gift isn't handled twice.
  on<ActStateNotify>([this](auto& push) {
    if (push.info.status != 0 && isGiftActivity(push.info.id)) onActivityGiftListUpdate(push.info);
  });
  // A list that no longer names an activity ends it just as a push does.
  on<EventName::ACTIVITY_ENDED>([this](auto& ended) {
    // Only the id is filled in. The status is therefore 0, which makes onActivityGiftListUpdate()
    // remove the gift.
    if (isGiftActivity(ended.id)) onActivityGiftListUpdate({.id = ended.id});
  });
  // Once the window is gone the flag must go too, or closeOwnWindow() would later close one that
  // the player has opened.
  on<EventName::Modulable_Unload>([this](auto& screen) {
    if (screen.moduleName == typeName<RechargeMod>()) _flags->hasOpenedWindow = false;
  });
  // Players who have never bought anything are not met with offers when they log in.
  on<EventName::Modulable_Loaded>([this](auto& screen) {
    if (screen.moduleName != "MainMod") return;
    setLoginIsOpen(role().chongZhi > 0);
    // Runs a single time, half a second after the main screen has loaded.
    addCaller("loginOffer", [this] { openLimitTimeGiftModule(); }, 1, 0, 0.5);
  });
}

void LimitTimeGiftManager::onList(const ActGiftListRsp& list) {
  // The message lists only gifts without an activity, so those of activities have to stay.
  std::erase_if(*_gifts, [](const LimitedGift& gift) { return gift.actId == 0; });
  for (const auto& info : list.giftInfoList) _gifts->push_back(giftOf(info));
  settle();
}

void LimitTimeGiftManager::onActGiftListUpdate(const ActGiftListUpdate& update) {
  const auto listed = find(update.giftInfo.id, 0);
  // Adding a gift that is already listed overwrites it, so there are no duplicates. Replacing or
  // removing one that isn't listed changes nothing.
  const bool isListed = listed != _gifts->end(), isAdded = update.type == ActGiftListUpdate::Add;
  if (update.type == ActGiftListUpdate::Remove) {
    if (isListed) _gifts->erase(listed);
  } else if (isListed && (isAdded || update.type == ActGiftListUpdate::Replace)) {
    *listed = giftOf(update.giftInfo);
  } else if (isAdded) {
    _gifts->push_back(giftOf(update.giftInfo));
  }
  settle();
  // An added gift closes the window first so that openForNewGift() can bring it up anew, since
  // openWindow() gives up while it is open. An empty list closes it for good.
  if ((isAdded && the<SplitManager>().isSplitPkgLoaded()) || _gifts->empty()) closeOwnWindow();
  if (isAdded) openForNewGift();
}

void LimitTimeGiftManager::addActivityGiftList(const ActStateListRsp& list) {
  bool hasGifts = false;
  for (const auto& info : list.infoList) {
    if (!isGiftActivity(info.id)) continue;
    hasGifts = true;
    // Only missing gifts are added. Changes to listed ones come through ActStateNotify, and ends
    // through ACTIVITY_ENDED.
    if (!getGiftInfo(0, info.id)) _gifts->push_back(giftOf(info));
  }
  if (!hasGifts) return;
  settle();
  dispatchEvent(EventName::LIMIT_TIME_GIFT_REFRESH{});
}

void LimitTimeGiftManager::onActivityGiftListUpdate(const ActIconInfo& info) {
  const auto listed = find(0, info.id);
  // Status 1 runs and 0 has ended. Any other status leaves the list as it is.
  const bool isListed = listed != _gifts->end(), runs = info.status == 1;
  if (runs && isListed) {
    *listed = giftOf(info);
    showIcon();
  } else {
    // push_back() may invalidate `listed`, but the erase below needs status 0 and this line status
    // 1, so the two never run in one call.
    if (runs) _gifts->push_back(giftOf(info));
    if (info.status == 0 && isListed) _gifts->erase(listed);
    settle();
    if (runs) openForNewGift();
    if (_gifts->empty()) closeOwnWindow();
  }
  dispatchEvent(EventName::LIMIT_TIME_GIFT_REFRESH{});
}

// Both ids must match, because the two sources number their gifts independently: {id 5, actId 0}
// and {id 0, actId 5} are different gifts.
std::vector<LimitedGift>::iterator LimitTimeGiftManager::find(std::int32_t id, std::int32_t actId) {
  return std::ranges::find_if(*_gifts,
                              [&](auto& gift) { return gift.id == id && gift.actId == actId; });
}

const LimitedGift* LimitTimeGiftManager::getGiftInfo(std::int32_t id, std::int32_t actId) const {
  for (const auto& gift : *_gifts)
    if (gift.id == id && gift.actId == actId) return &gift;
  return nullptr;
}

void LimitTimeGiftManager::settle() {
  // Gifts that end at the same time keep their order, so the icon doesn't jump between them.
  std::ranges::stable_sort(*_gifts, {}, &LimitedGift::time);
  showIcon();
}

// The icon is that of the pack whose offer ends first.
void LimitTimeGiftManager::showIcon() {
  const std::string window(typeName<RechargeMod>());
  const auto pack =
      _gifts->empty() ? activity::Cell() : activity::getLibaorewardCfg(_gifts->front().giftId());
  // No gift at all and a gift without a row in the pack table both end here, and the icon goes
  // away.
  if (!pack) return the<MainIconsManager>().cleanIcon(window);
  the<MainIconsManager>().addIcon({.name = pack["nameUrl"].text(),
                                   .icon = pack["iconUrl"].text(),
                                   .place = MainPlace::Side,
                                   .order = 63,
                                   .badge = [] { return 0; },
                                   .until = getLeftTime(),
                                   .moduleName = window});
}

// One of the two ids is 0, so their sum is simply the other one: actId 0 and id 7 wait for their
// answer under 7.
void LimitTimeGiftManager::reqActGetGiftReq(const LimitedGift& gift,
                                            std::vector<std::int32_t> selected) {
  requestOnce<ActGetGiftRsp>(ActGetGiftReq{gift.actId, gift.id, gift.danCi, std::move(selected)},
                             gift.actId + gift.id);
}

void LimitTimeGiftManager::openLimitTimeGiftModule() {
  // loginIsOpen is false for players whose chongZhi is 0. They get no offer here, though a new
  // gift still reaches them through openForNewGift().
  if (_flags->loginIsOpen && !_flags->isAlert && isShowLimitTimeGiftIcon() && mayPopUp() &&
      !the<ModuleManager>().isOpen("OffLineMod"))
    openWindow({.needEffect = true});
}

void LimitTimeGiftManager::openForNewGift() {
  // During a battle the window isn't queued for later; the icon alone tells of the gift.
  if (mayPopUp() && !the<FightManager>().isFighting()) openWindow({});
}

void LimitTimeGiftManager::openWindow(const RechargeMod& mod) {
  if (isOpen<RechargeMod>()) return;  // the player sees the new gift there
  // `mod` is captured by value, as the callback may run long after this call has returned.
  openWhenFree(typeName<RechargeMod>(), [this, mod] {
    // The last gift may have gone while the window waited for a free screen.
    if (_gifts->empty()) return;
    open(mod);
    // Set only here, so the flag tells this manager's window from one that was opened elsewhere.
    _flags->hasOpenedWindow = true;
  });
}

// The player may have opened it as well, to buy gold there.
void LimitTimeGiftManager::closeOwnWindow() {
  if (_flags->hasOpenedWindow) closeModule<RechargeMod>();
}

const ManagerRow<LimitTimeGiftManager> limitTimeGiftManagerRow;

}  // namespace kite
