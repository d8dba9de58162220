#pragma once
#include "kite/game/paged_list.h"
#include "kite/manager/corps/corps_area.h"
#include "kite/message/corps/news.h"

namespace kite {

// The corps's three feeds of news, and the calls that members send to each other.
class CorpsNews final : public CorpsArea {
 public:
  // With their rows for other pages. The military feed shows one page, the others grow.
  std::vector<MilitaryNews> getJunQingList() const;
  std::vector<CivilNews> getMinQingList() const;
  std::vector<CivilNews> getHonorList() const;
  void cleanInfomation();

  enum class Turn : bool { Back, Forward };
  void reqCorpsInformationReq(Turn turn = Turn::Forward);
  void reqCorpsMinQingReq(CorpsNewsType type);  // the next page

  void reqCityWarArmyAssemblyReq(std::int32_t cityId) { request(CityWarArmyAssemblyReq{cityId}); }
  void reqCorpsAlarmReq() { requestOnce<CorpsCallNotify>(CorpsAlarmReq{}); }
  double getAlarmCdTime() const { return _alarmPause->left(); }  // until the next one
  void reqCorpsBuyCallupReq(std::string words);
  void reqCorpsLeaderMigrateReq() { requestOnce<CorpsLeaderMigrateRsp>(CorpsLeaderMigrateReq{}); }
  void reqCorpsSendEMailReq(std::string content);

 private:
  using Feed = PagedList<CivilNews>;
  struct Session {
    PagedList<MilitaryNews> military{
        {.more = MilitaryNews{.step = {-1}}, .previous = MilitaryNews{.step = {-2}}}};
    Feed civil{{.limit = 100, .more = CivilNews{.step = {-1}}}};
    Feed honors = civil;
  };
  void registerArea() override;
  Feed& feed(std::int32_t type) { return type == CivilFeed ? _session->civil : _session->honors; }

  PerLogin<Session> _session{this};
  PerRole<Countdown> _alarmPause{this};
};

}  // namespace kite
