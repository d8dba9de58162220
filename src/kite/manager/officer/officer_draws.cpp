/*
 * Holds the server's record of the officer draw and turns it into a count of free draws and a
 * badge. The full record comes on entry and again at midnight; answers to a draw or a reset
 * overwrite only their own fields in it.
 */
#include "kite/manager/officer/officer_draws.h"

#include "kite/event/event_name.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/kit/things.h"
#include "kite/rule/officer/draw.h"

namespace kite {

void OfficerDraws::registerAll() {
  // The record must be kept before countFreeDraws reads it.
  on<GeneralDrawPrizesRsp>(keep(_session->info), &OfficerDraws::countFreeDraws);
  on<GeneralDrawRsp>(
      [this](auto& answer) {
        // Copied field by field, since the prize board and the number of resets have to survive a
        // draw.
        auto& counters = info();
        counters.baoshiDrawTimes = answer.baoshiDrawTimes;
        counters.jinbiDrawTimes = answer.jinbiDrawTimes;
        counters.jinbiFreeTimes = answer.jinbiFreeTimes;
        counters.baoshiCrit = answer.baoshiCrit;
        counters.jinbiCrit = answer.jinbiCrit;
      },
      &OfficerDraws::countFreeDraws, unlessOpen<CommanderListMod>(received()));
  on<GeneralDrawResetRsp>(
      [this](auto& answer) {
        info().prizeIdList = answer.prizeIdList;
        info().resetTimes = answer.resetTimes;
      },
      tip("commanderList_1066"));
  on<EventName::REQUEST_REFUSED>([this] { _session->free.refused(); });
  askAt(When::Entry, GeneralDrawPrizesReq{});
  askAt(When::Midnight, GeneralDrawPrizesReq{});
}

// Creates a record with default values if none has arrived yet, so the handlers can write without
// a check.
GeneralDrawPrizesRsp& OfficerDraws::info() {
  return _session->info ? *_session->info : _session->info.emplace();
}

void OfficerDraws::countFreeDraws() {
  _session->free.counted(info().jinbiFreeTimes);
  tellBadge();
}

// Tells only whether there is a free draw: 3 free times also give 1. The record is tested before
// it is read.
int OfficerDraws::getJunguanDrawHasFree() const {
  return ownedAmount(NeedKind::Level, Academy) >= officerDrawAcademyLevel && _session->info &&
         _session->info->jinbiFreeTimes > 0;
}

void OfficerDraws::tellBadge() const {
  dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{
      typeName<CommanderListMod>(), CommanderListMod::officerDrawTab, getJunguanDrawHasFree()});
}

}  // namespace kite
