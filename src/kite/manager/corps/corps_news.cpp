/*
 * Fills the corps's news feeds page by page and turns calls from members into bulletins and
 * windows. Entries are made readable, with names and filled templates, before they are handed to
 * their feed. The feeds live in the login session, while the pause between alarms is kept per
 * role, apart from them.
 */
#include "kite/manager/corps/corps_news.h"

#include "kite/config/corps/corps.h"
#include "kite/config/world/map.h"
#include "kite/kit/names.h"
#include "kite/kit/screen/bulletin.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_texts.h"
#include "kite/rule/corps/corps.h"

namespace kite {
namespace {

// Whoever is busy reads of a call at once. The window with the way there waits for a free moment,
// unless it would come too late.
template <class Mod>
void showCall(const std::string& words, const Mod& call) {
  constexpr double soonEnough = 300;
  // A window that is open already shows an earlier call.
  if (!isMainScreenFree())
    showBulletin(words, Bulletin::News, isOpen<Mod>() ? std::string_view() : typeName<Mod>());
  // Both conditions are tested when the window gets its turn, not when the call arrives, since the
  // player may have left the corps by then. A call heard at 1000 still opens at 1299 but no longer
  // at 1300. The call is captured by copy because it has to outlive this function.
  openWhenFree(typeName<Mod>(), [call, heardAt = getTimerS()] {
    if (getTimerS() - heardAt < soonEnough && the<RoleManager>().isInGroup()) open(call);
  });
}

}  // namespace

void CorpsNews::registerArea() {
  on<CorpsInformationRsp>([this](auto& page) {
    for (auto& entry : page.infoList) {
      entry.roleName = nameOf(entry.roleId, entry.roleName);
      entry.targetName = nameOf(entry.targetId, entry.targetName);
    }
    _session->military.onPage(page.page, page.infoList);
  });
  on<CorpsMinQingRsp>([this](auto& page) {
    // An entry whose id has no row in the table keeps the value it came with.
    for (auto& entry : page.infoList)
      if (const auto* row = config<QingBaoCfg>().find(entry.id))
        entry.value = fillTemplate(row->neirong, entry.content);
    feed(page.type).onPage(page.page, page.infoList);
  });
  on<CityWarArmyAssemblyRsp>(tip("teamControl_0036"));
  on<CityWarArmyAssemblyNotify>([](auto& call) {
    if (const auto* city = config<ChengShiCfg>().find(call.cityId))
      showCall(getLang("team_city_call", getLang(city->name)), ControlCityGetMod{city->id});
  });
  on<CorpsCallNotify>([this](auto& call) {
    // The sender receives the call as well and is recognised by name; for the sender it serves as
    // the confirmation.
    if (call.name != the<RoleManager>().getRoleName())
      return showCall(
          getLang(call.context.empty() ? "team_alarm_heard" : "team_call_heard", call.name) + " " +
              call.context,
          TeamCallMod{call.name, call.context, call.pos, call.mapId});
    // An empty context marks an alarm. A call with words of its own does not start the pause.
    if (call.context.empty()) *_alarmPause = Countdown{alarmPauseSeconds};
    showTip("teamControl_0036");
  });
  on<CorpsLeaderMigrateRsp>(tip("corps_moved_to_leader"));
  on<CorpsSendEMailRsp>(tip("team_mail_sent"));
}

// The military feed is turned relative to the page it shows: from page 3, Forward asks for 4 and
// Back for 2.
void CorpsNews::reqCorpsInformationReq(Turn turn) {
  const int page = _session->military.page();
  request(CorpsInformationReq{turn == Turn::Forward ? page + 1 : page - 1});
}

void CorpsNews::reqCorpsMinQingReq(CorpsNewsType type) {
  request(CorpsMinQingReq{feed(type).nextPage(), type});
}

void CorpsNews::reqCorpsBuyCallupReq(std::string words) {
  requestOnce<CorpsCallNotify>(CorpsBuyCallupReq{std::move(words)});
}

void CorpsNews::reqCorpsSendEMailReq(std::string content) {
  requestOnce<CorpsSendEMailRsp>(CorpsSendEMailReq{std::move(content)});
}

std::vector<MilitaryNews> CorpsNews::getJunQingList() const { return _session->military.rows(); }

std::vector<CivilNews> CorpsNews::getMinQingList() const { return _session->civil.rows(); }

std::vector<CivilNews> CorpsNews::getHonorList() const { return _session->honors.rows(); }

// Drops all three feeds at once. A running alarm pause goes on, as it is not part of the session.
void CorpsNews::cleanInfomation() { _session.renew(); }

}  // namespace kite
