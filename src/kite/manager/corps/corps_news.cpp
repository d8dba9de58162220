#include "kite/manager/corps/corps_news.h"

#include "kite/config/corps/corps.h"
#include "kite/kit/names.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_texts.h"
#include "kite/rule/corps/corps.h"

namespace kite {

void CorpsNews::registerArea() {
  on<CorpsInformationRsp>([this](auto& page) {
    for (auto& entry : page.infoList) {
      entry.roleName = nameOf(entry.roleId, entry.roleName);
      entry.targetName = nameOf(entry.targetId, entry.targetName);
    }
    _session->military.onPage(page.page, page.infoList);
  });
  on<CorpsMinQingRsp>([this](auto& page) {
    for (auto& entry : page.infoList)
      if (const auto* row = config<QingBaoCfg>().find(entry.id))
        entry.value = fillTemplate(row->neirong, entry.content);
    feed(page.type).onPage(page.page, page.infoList);
  });
  on<CityWarArmyAssemblyRsp>(tip("teamControl_0036"));
  on<CityWarArmyAssemblyNotify>([](auto& call) {
    if (call.cityId != 0) open(ControlCityGetMod{call.cityId}, Reopen::Yes);
  });
  on<CorpsCallNotify>([this](auto& call) {
    if (call.name != the<RoleManager>().getRoleName())
      return open(TeamCallMod{call.name, call.context, call.pos}, Reopen::Yes);
    if (call.context.empty()) *_alarmPause = Countdown{alarmPauseSeconds};
    showTip("teamControl_0036");
  });
  on<CorpsLeaderMigrateRsp>(tip("corps_moved_to_leader"));
  on<CorpsSendEMailRsp>(tip("team_mail_sent"));
}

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

void CorpsNews::cleanInfomation() { _session.renew(); }

}  // namespace kite
