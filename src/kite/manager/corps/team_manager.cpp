/*
 * Holds the corps record, its level and the city war count for one login, and clears them when the
 * corps changes or is left. followRecord registers the handlers that patch the record from single
 * answers, and registerAll adds those for leaving, joining, timers and badges. Quitting and being
 * kicked out go through resetAllInfo, while a direct change of corps goes through onCorpsChange.
 * Both end in forget, whose CORPS_LEFT event lets other managers drop their own corps data.
 */
#include "kite/manager/corps/team_manager.h"

#include "kite/event/event_name.h"
#include "kite/event/role/role.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/corps/corps_chapter_manager.h"
#include "kite/manager/corps/corps_windows.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/city/city.h"

namespace kite {
namespace {

using namespace EventName;

constexpr std::int32_t nameAttribute = 4, idAttribute = 107, postAttribute = 124;

void dropMemberNotice() {
  the<RoleManager>().removeKonaInfo(Notice::KONA_CHANGE_MEMBER);
  dispatchEvent(UPDATE_KONA_ICON{});
}

// Answers through the event: setting refused turns the window down, and CreateTeamMod is opened in
// its place. Members, and windows outside the list, pass untouched.
void checkTeamMod(MODULE_OPEN_CHECK& check) {
  if (the<RoleManager>().isInGroup() || !membersOnlyWindows().contains(check.moduleName)) return;
  check.refused = true;
  open(CreateTeamMod{});
}

}  // namespace

// A static local exists from its first use, so names can be added even while other files' globals
// are being set up. The set holds views, so the text behind a name must outlive it.
std::set<std::string_view>& membersOnlyWindows() {
  static std::set<std::string_view> names;
  return names;
}

void TeamManager::registerAll() {
  followRecord();
  on<CorpsQuitRsp>(&TeamManager::resetAllInfo, tip("team_1088"), dropMemberNotice);
  on<CorpsKickoutNotify>(&TeamManager::resetAllInfo, tip("team_1113"), dropMemberNotice);
  // The founder gets the chief's post at once, the one that isChief tests for.
  on<CorpsCreateRsp>(
      [] { the<RoleManager>().updateProperty(postAttribute, GameDef::CORPS_POS_1); });
  on<TEAM_CHANGE>(&TeamManager::onCorpsChange);
  on<TimeTriggerNotify>(&TeamManager::onTimeTrigger);
  on<UPDATE_CORPS_COUNTER>([this] { updateBadge(); });
  on<MODULE_OPEN_CHECK>(checkTeamMod);
  askAt(When::CorpsJoined, CorpsInfoReq{}, CorpsApplyListReq{});
}

void TeamManager::followRecord() {
  // The level is kept beside the record as well, so a level notice can be stored when there is no
  // record.
  on<CorpsInfoRsp>(keep(_session->record), set(_session->level, &CorpsInfoRsp::corpsLv));
  on<CorpsLvNotify>(set(_session->level, &CorpsLvNotify::level));
  on<CorpsKickoutRsp>(inRecord([](auto& record, auto&) {
                        // Raising the number to at least 1 before the subtraction keeps it from
                        // going negative: 5 becomes 4, and 0 stays 0.
                        record.curMemberNum = std::max(record.curMemberNum, 1) - 1;
                      }),
                      &TeamManager::reqCorpsInfoReq);
  on<CorpsProcessApplyRsp>([this](auto& answer) {
    // A refusal with roleId 0 changes nothing here. After any other answer the record is asked for
    // again, and the member count is set at once so that it needn't wait for that.
    if (answer.roleId == 0 && answer.isPass == RefuseApplicant) return;
    reqCorpsInfoReq();
    if (_session->record) _session->record->curMemberNum = answer.memberAmount;
  });
  on<CorpsSettingRsp>(inRecord([](auto& record, auto& settings) {
                        record.joinType = settings.joinType;
                        record.lvLimit = settings.lv;
                        record.powerLimit = settings.power;
                        record.announceInner = settings.announceInner;
                        record.annouceOuter = settings.announceOuter;
                      }),
                      tip("commander_result_success_text"));
  on<CorpsChangeNameRsp>(
      inRecord([](auto& record, auto& answer) { record.corpsName = answer.corpsName; }),
      [](auto& answer) {
        // A positive result is a time, shown in the tip; zero or less is reported as success.
        answer.result > 0 ? showTip("install_1019", formatTime(double(answer.result)))
                          : showTip("commander_result_success_text");
      });
  on<CorpsSetWeChatRsp>(inRecord([](auto& record, auto& answer) { record.weChat = answer.weChat; }),
                        tip("commander_result_success_text"));
  on<CorpsLvDonateRsp>(inRecord([](auto& record, auto& answer) { record.conTtl = answer.total; }));
  on<CorpsWageShopBuyRsp>(inRecord([](auto& record, auto& answer) { record.wage = answer.wage; }));
  on<CorpsLvUpRsp>(inRecord([](auto& record, auto& raised) {
                     // Only these two buildings have a level in the record; raising another one
                     // changes just conTtl.
                     if (raised.buildType == CorpsHall) record.corpsLv = raised.lv;
                     if (raised.buildType == SuperWeaponHall) record.sWeaponBuildingLv = raised.lv;
                     record.conTtl = raised.conTtl;
                   }),
                   [this](auto& raised) {
                     if (raised.buildType == CorpsHall) _session->level = raised.lv;
                   });
}

std::int32_t TeamManager::getSuperWeaponBuildLv() const {
  return _session->record ? _session->record->sWeaponBuildingLv : 0;
}

bool TeamManager::isTeamOfficial() { return isCorpsOfficial(role().junTuanPos); }

bool TeamManager::isChief() { return role().junTuanPos == GameDef::CORPS_POS_1; }

// Id 0 means no corps, so two players without one do not count as being in the same corps.
bool TeamManager::checkIsSameTeam(std::int64_t corpsId) {
  return corpsId != 0 && corpsId == role().junTuanId;
}

void TeamManager::reqCorpsChangeNameReq(std::string corpsName) {
  requestOnce<CorpsChangeNameRsp>(CorpsChangeNameReq{std::move(corpsName)});
}

std::int32_t TeamManager::checkCityWarRed(Quiet quiet) {
  // The count is stored even when quiet, because updateBadge adds the stored number and does not
  // ask MainManager.
  const auto count = _session->cityWarCount = the<MainManager>().getModOpTips(GameDef::MOD_CITYWAR);
  if (quiet == Quiet::No) dispatchEvent(TAB_MODULE_SET_UNREAD{"TeamCityMod", 2, count});
  return count;
}

void TeamManager::updateBadge() const {
  // The sum is made in 64 bits, so that adding the parts cannot overflow before the total is
  // fitted to an int.
  const auto total = std::int64_t(welfare.getHasFuli()) + _session->cityWarCount +
                     the<CorpsChapterManager>().getWaiting();
  dispatchEvent(TAB_MODULE_SET_UNREAD{"TeamMod", 1, fitted<int>(double(total))});
}

// The role's corps name, id and post are blanked before forget, so handlers of CORPS_LEFT already
// find the player without them.
void TeamManager::resetAllInfo() {
  auto& player = the<RoleManager>();
  player.updateProperty(nameAttribute, std::string());
  player.updateProperty(idAttribute, 0);
  player.updateProperty(postAttribute, 0);
  forget();
}

// The order matters: the session is renewed before CORPS_LEFT, so listeners no longer see the old
// record, and the badge comes last because it counts areas that clear themselves on that event.
void TeamManager::forget() {
  leaveTeamCloseMod();
  _session.renew();
  dispatchEvent(CORPS_LEFT{});
  updateBadge();
}

// The player may go straight from one corps into another, with no word of leaving in between.
void TeamManager::onCorpsChange() {
  // No record means nothing to forget. This also covers a change that follows resetAllInfo, which
  // has already renewed the session.
  if (!_session->record) return;
  forget();
  // forget has dropped the data of the new corps too, so the requests registered for CorpsJoined
  // must go out again.
  if (the<RoleManager>().isInGroup()) Game::current().reached(When::CorpsJoined);
}

void TeamManager::leaveTeamCloseMod() {
  the<Popups>().closeAll(the<TeamManager>());
  for (const auto name : membersOnlyWindows()) the<ModuleManager>().close(name);
}

// Members reload the store at hours 0, 12 and 18. The rest happens only at hour 0, when the
// welfare request goes out for players without a corps too. At 12 a member thus sends just the
// store request.
void TeamManager::onTimeTrigger(TimeTriggerNotify& trigger) {
  const bool isMember = the<RoleManager>().isInGroup();
  if (isMember && (trigger.hours == 0 || trigger.hours == 12 || trigger.hours == 18))
    store.reqCorpsStoreInfoReq();
  if (trigger.hours != 0) return;
  if (isMember) {
    growth.beginDay();
    welfare.reqCorpsHonorInfoReq();  // a new week has a new reward
  }
  welfare.reqCorpselfareInfoReq();
}

const ManagerRow<TeamManager> teamManagerRow;

}  // namespace kite
