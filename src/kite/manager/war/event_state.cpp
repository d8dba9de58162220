/*
 * Keeps the latest notice of each cross-server event and tells listeners when its state or number
 * has moved on. A notice is stored before it is compared with the former one, so whoever hears of
 * the change already reads the new state. OpenDays holds the server's age against a configured day
 * and shows the tip itself.
 */
#include "kite/manager/war/event_state.h"

#include <algorithm>

#include "kite/event/war/event_state.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/rule/common.h"

namespace kite {

void EventState::registerAll() {
  on<KfzStateNotify>([this](auto& notice) {
    // An id not seen before starts from a blank entry, so a first notice with zero state and num
    // announces nothing.
    const auto former = std::exchange((*_states)[notice.id], notice);
    if (former.state != notice.state || former.num != notice.num)
      dispatchEvent(EventName::EVENT_STATE_CHANGED{notice.id, notice.state});
  });
  on<KfActOpenDayRsp>(keep(*_openDay));
}

std::int32_t EventState::getKfActOpenDay(std::int32_t id) const {
  return _openDay->id == id && _openDay->day > 0 ? _openDay->day : 1;
}

const KfzStateNotify* EventState::find(std::int32_t id) const {
  const auto found = _states->find(id);
  return found == _states->end() ? nullptr : &found->second;
}

const KfzStateNotify& EventState::of(std::int32_t id) const {
  static const KfzStateNotify none;
  const auto* notice = find(id);
  return notice ? *notice : none;
}

bool EventState::isIn(std::int32_t id, std::initializer_list<std::int32_t> states) const {
  return std::ranges::count(states, of(id).state) > 0;
}

bool OpenDays::check() const {
  const auto day = commonCfg(the<RoleManager>().getGamePlatFromId() == 1 ? iosKey : otherKey);
  const auto daysLeft = day - the<VipManager>().getOpenDays();
  // With a required day of 10 and a server of 7 days, Day names 10 and DaysLeft names 3.
  if (daysLeft > 0) showTip(tooYoung, tells == Tip::Day ? day : daysLeft);
  return daysLeft <= 0;
}

bool OpenDays::checkVisit(bool isOn, const char* soon) const {
  constexpr int thursday = 5;
  if (!check()) return false;
  const auto now = calendar(getServerTime());
  // Hour 19 counts in full, so `soon` is told from 12:00 to 19:59.
  const bool isSoon = now.wday == thursday && now.hour >= 12 && now.hour <= 19;
  if (!isOn) showTip(isSoon ? soon : "cityBattle_1131");
  return true;
}

const ManagerRow<EventState> eventStateRow{Hears::Early};

}  // namespace kite
