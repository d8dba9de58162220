#pragma once
#include <optional>

#include "kite/event/bag/recharge.h"
#include "kite/game/base_manager.h"
#include "kite/message/activity/activity.h"
#include "kite/message/activity/limit_time_gift.h"

namespace kite {

// A series of packs on offer: one of the server's own, or that of a gift activity.
struct LimitedGift {
  std::int32_t id = 0;     // the series of a server gift; 0 for that of an activity
  std::int32_t actId = 0;  // 0: a server gift
  std::int32_t actDangCi = 0;
  std::int32_t danCi = 0;  // the place of the offered pack, from 1
  std::int64_t time = 0;   // end, in server seconds
  std::int32_t num = 0;

  std::int32_t seriesId() const;
  std::int32_t giftId() const;  // the offered pack
};

namespace EventName {
struct LIMIT_TIME_GIFT_REFRESH {};  // the gifts of activities have changed
}  // namespace EventName

// Keeps the limited gifts, the earliest end first, with their icon on the main screen. It decides
// when the recharge window opens by itself to offer them.
class LimitTimeGiftManager final : public BaseManager {
 public:
  const std::vector<LimitedGift>& getGiftInfoList() const { return *_gifts; }
  const LimitedGift* getGiftInfo(std::int32_t id, std::int32_t actId) const;
  bool isShowLimitTimeGiftIcon() const { return !_gifts->empty(); }
  // When the first of them ends, in server time.
  std::int64_t getLeftTime() const { return _gifts->empty() ? 0 : _gifts->front().time; }

  void reqActGiftListReq() { request(ActGiftListReq{}); }
  void reqActGetGiftReq(const LimitedGift& gift, std::vector<std::int32_t> selected);

  // Set once the player has seen the gifts; the window then no longer opens after a login.
  void setIsAlert(bool isAlert) { _flags->isAlert = isAlert; }
  bool getIsAlert() const { return _flags->isAlert; }
  void setLoginIsOpen(bool isOpen) { _flags->loginIsOpen = isOpen; }
  void openLimitTimeGiftModule();  // after the login

 private:
  struct Flags {
    bool isAlert = false, loginIsOpen = false;
    bool hasOpenedWindow = false;  // the one that is open
  };

  void registerAll() override;
  void onList(const ActGiftListRsp& list);
  void onActGiftListUpdate(const ActGiftListUpdate& update);
  void addActivityGiftList(const ActStateListRsp& list);
  void onActivityGiftListUpdate(const ActIconInfo& info);
  std::vector<LimitedGift>::iterator find(std::int32_t id, std::int32_t actId);
  void settle();
  void showIcon();
  void openForNewGift();
  void openWindow(const RechargeMod& mod);
  void closeOwnWindow();

  PerLogin<std::vector<LimitedGift>> _gifts{this};
  PerRole<Flags> _flags{this};
};

}  // namespace kite
