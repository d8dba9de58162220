/*
 * Opens windows that the player hasn't asked for, one at a time and only while the main screen is
 * free. Other managers hand theirs in through openWhenFree(), and greet() adds the daily greetings
 * to the same queue. Once the activity list has come, greet() looks every second for a greeting
 * that is due, and openWaiting() opens what is queued on a timer of its own. Closing a greeting
 * notes the day, which keeps greet() from queueing it again before the next midnight.
 */
#include "kite/manager/activity/greetings.h"

#include "engine/stage.h"
#include "kite/event/activity/activity.h"
#include "kite/event/activity/sign_in.h"
#include "kite/event/event_name.h"
#include "kite/event/main/main.h"
#include "kite/game/unread.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/ui_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/activity/activity_services.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/rule/activity/task/ids.h"

namespace kite {
namespace {

using GameDef::YYHD_ACT_12173_ID;

// Closing one of these counts as having seen it today. A window passed to greetWith() must be
// listed here, or it would come back as soon as it is closed.
constexpr std::string_view greetings[] = {typeName<PlayerBackMod>(), typeName<SevenDaysSignMod>(),
                                          typeName<HolidayActivityAlertMod>()};

// Midnight stands for the whole day, so two moments of one day compare equal.
std::int64_t today() { return getZeroTime(getServerTime()); }

// Id 0 means that there is no festival, and status 0 that its gift hasn't been taken.
bool hasFestivalGift() {
  const auto& festival = the<ActivityServices>().getFestivalInfo();
  return festival && festival->id != 0 && festival->status == 0;
}

}  // namespace

bool isMainScreenFree() {
  const auto& guide = the<GuideManager>();
  // A guide runs if its current index still has a step in the table.
  if (guide.isInStrengthGuide() ||
      GuideManager::getStepCfg(guide.getCurGuideId(), guide.getCurIndex()) ||
      the<FightManager>().isFighting() || the<engine::Stage>().focused())
    return false;
  // Only windows on the frame and alert layers count; what lies on other layers doesn't hold
  // anything back.
  return !the<Popups>().isAnyOpen() && std::ranges::none_of(moduleTable(), [](auto& entry) {
    const ModuleCfg& screen = entry.second;
    return (screen.onLayer == FRAME_LAYER || screen.onLayer == ALERT_LAYER) &&
           the<ModuleManager>().isOpen(screen.moduleName);
  });
}

void openWhenFree(std::string_view name, std::function<void()> open) {
  the<Greetings>().addWaiting(name, std::move(open));
}

void Greetings::addWaiting(std::string_view name, std::function<void()> open) {
  constexpr double often = 0.5, soon = 0.01;
  // The new entry goes to the end of the queue, even if the former one stood further ahead.
  std::erase_if(*_waiting, [&](const Waiting& former) { return former.name == name; });
  _waiting->push_back({std::string(name), std::move(open)});
  // Not at once: the same window may be closing right now, and the new one would vanish with it.
  addCaller("openWaiting", [this] { openWaiting(); }, 0, often, soon);
}

void Greetings::openWaiting() {
  constexpr double timeToNotice = 0.4;
  // The screen is checked anew after each entry. A window that has opened ends the loop, while an
  // `open` that found it came too late lets the next one have its turn at once.
  while (!_waiting->empty() && isMainScreenFree()) {
    // The entry leaves the queue before it runs, since a window that loads makes the handler in
    // registerAll() erase from the same queue.
    const auto next = std::move(_waiting->front());
    _waiting->erase(_waiting->begin());
    the<Visits>().lookAt(getTimerS(), next.open);
    // A tap that was meant for the main screen must accept nothing in the window.
    if (!isMainScreenFree()) addMaskTouch(timeToNotice);
  }
  // While something waits the timer goes on, so the queue is tried again later.
  if (_waiting->empty()) removeCaller("openWaiting");
}

bool Greetings::isSignInDue() const {
  return *_isEnabled && the<ActivityManager>().stateOf(YYHD_ACT_12173_ID).icon.num > 0;
}

void Greetings::registerAll() {
  // What the player has opened meanwhile needs no second look.
  on<EventName::Modulable_Loaded>([this](auto& opened) {
    std::erase_if(*_waiting, [&](auto& waiting) { return waiting.name == opened.moduleName; });
  });
  // Noted on closing, whoever opened the window: if the game ends while it is still open, the
  // greeting comes again.
  on<EventName::Modulable_Unloaded>([](auto& closed) {
    if (std::ranges::count(greetings, closed.moduleName) > 0)
      LastRead(closed.moduleName).note(today());
  });
  on<ActFestivalRsp>([this] { showFestivalIcon(); });
  // The greetings depend on the records of this list, so the timer starts only when it is there.
  on<ActStateListRsp>([this] { addCaller("greet", [this] { greet(); }, 0, 1); });
}

void Greetings::showFestivalIcon() {
  const auto window = typeName<HolidayActivityAlertMod>();
  const auto& festival = the<ActivityServices>().getFestivalInfo();
  // This also takes away the icon of a festival that has ended.
  if (!festival || festival->id == 0) return the<MainIconsManager>().cleanIcon(window);
  the<MainIconsManager>().addIcon({.name = "festival_icon",
                                   .icon = "party-popper",
                                   .place = MainPlace::Side,
                                   .order = 59,
                                   .badge = [] { return int(hasFestivalGift()); },
                                   .moduleName = std::string(window)});
}

void Greetings::greetWith(std::string_view window, std::function<void()> open) {
  if (!LastRead(window).is(today())) openWhenFree(window, std::move(open));
}

// Runs every second, so each step must bear repetition. The festival is asked for once a day, as
// the exchange stores the new midnight while comparing the old one, and this happens even if the
// screen isn't free.
void Greetings::greet() {
  if (!*_isEnabled || !isOpen<MainMod>()) return;
  // The day may also have changed while the phone slept.
  if (std::exchange(*_festivalAskedOn, today()) != today()) request(ActFestivalReq{});
  if (!isMainScreenFree()) return;
  auto& activities = the<ActivityManager>();
  if (activities.getRewardsNum(ActPlayerBack) > 0)
    greetWith(typeName<PlayerBackMod>(), [] { open(PlayerBackMod{}); });
  if (isSignInDue()) {
    // The sign-in needs its detail to find today's row. Until that has come each run ends here,
    // and the festival gift waits behind it.
    if (!activities.stateOf(YYHD_ACT_12173_ID).hasDetail)
      return activities.reqActInfoReq(YYHD_ACT_12173_ID);
    greetWith(typeName<SevenDaysSignMod>(), ActivityServices::openSevenDaysSginModule);
  }
  if (hasFestivalGift() && the<ActivityServices>().getFestivalOpenType() == 0)
    greetWith(typeName<HolidayActivityAlertMod>(), [] { open(HolidayActivityAlertMod{}); });
}

// showFestivalIcon() reads the festival that ActivityServices stores on the same message, so this
// manager has to hear it afterwards.
const ManagerRow<Greetings> greetingsRow{Hears::Late};

}  // namespace kite
