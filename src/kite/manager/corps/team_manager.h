#pragma once
#include "kite/manager/corps/corps_board.h"
#include "kite/manager/corps/corps_emblems.h"
#include "kite/manager/corps/corps_growth.h"
#include "kite/manager/corps/corps_help.h"
#include "kite/manager/corps/corps_joining.h"
#include "kite/manager/corps/corps_members.h"
#include "kite/manager/corps/corps_news.h"
#include "kite/manager/corps/corps_store.h"
#include "kite/manager/corps/corps_welfare.h"

namespace kite {

// The player's corps: its record and settings here, and one member object for each of its areas.
// Every area forgets the corps on CORPS_LEFT.
class TeamManager final : public BaseManager {
 public:
  CorpsMembers members;
  CorpsJoining joining;
  CorpsGrowth growth;
  CorpsStore store;
  CorpsWelfare welfare;
  CorpsEmblems emblems;
  CorpsNews news;
  CorpsHelp help;
  CorpsBoard board;

  // None without a corps, and before its first answer.
  const CorpsInfoRsp* getMyTeamInfo() const {
    return _session->record ? &*_session->record : nullptr;
  }
  std::int32_t getTeamLevel() const { return _session->level; }
  std::int32_t getSuperWeaponBuildLv() const;
  static bool isTeamOfficial();
  static bool isChief();
  static bool checkIsSameTeam(std::int64_t corpsId);

  void reqCorpsInfoReq() { request(CorpsInfoReq{}); }
  void reqCorpsQuitReq(std::int64_t corpsId) { requestOnce<CorpsQuitRsp>(CorpsQuitReq{corpsId}); }
  void reqCorpsSettingReq(const CorpsSettingReq& settings) { request(settings); }
  void reqCorpsChangeNameReq(std::string corpsName);
  void reqCorpsSetWeChatReq(std::string contact) { request(CorpsSetWeChatReq{std::move(contact)}); }

  // How many things wait in the corps's cities. Unless it is quiet, their window's tab is told.
  enum class Quiet : bool { No, Yes };
  std::int32_t checkCityWarRed(Quiet quiet = Quiet::No);
  // Tells the corps window how much waits in it: welfare, cities, and the corps chapters.
  void updateBadge() const;

  void resetAllInfo();
  static void leaveTeamCloseMod();

 private:
  struct Session {
    std::optional<CorpsInfoRsp> record;
    std::int32_t level = 0;
    std::int32_t cityWarCount = 0;
  };
  void registerAll() override;
  void followRecord();
  void onCorpsChange();
  void forget();
  void onTimeTrigger(TimeTriggerNotify& trigger);

  // A step that changes the record, if there is one.
  template <class Change>
  auto inRecord(Change change) {
    return [this, change](auto& message) {
      if (_session->record) change(*_session->record, message);
    };
  }

  PerLogin<Session> _session{this};
};

}  // namespace kite
