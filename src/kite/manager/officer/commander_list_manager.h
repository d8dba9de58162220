#pragma once
#include <set>

#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/manager/officer/officer_adjutants.h"
#include "kite/manager/officer/officer_draws.h"
#include "kite/manager/officer/officer_tactics.h"
#include "kite/manager/officer/training_camp.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/property_sum.h"
#include "kite/rule/troop/purpose.h"

namespace kite {

enum class OfficerKind : std::uint8_t { All = 1, Combat, Logistics };
// Level, Quality: the player's choice for lists. Picker: who can be placed in a formation first.
// Share: those who could be recruited, then those who serve.
enum class OfficerOrder : std::uint8_t { Level = 1, Quality, Picker, Rating, Share };

// The officers who serve the player, and all others who could. "Commander" in its messages and
// texts means them, not the player.
class CommanderListManager final : public BaseManager {
 public:
  using Officers = std::vector<OfficerView>;
  using Ids = std::vector<std::int32_t>;

  // The records of those who serve, as they came.
  const std::vector<GeneralInfo>& getLoginListInfo() const { return _session->units.rows(); }
  const GeneralInfo* getJunGuanInfo(std::int32_t id) const { return _session->units.find(id); }
  static const JunguanCfg* getJunGuanCfg(std::int32_t id);
  // True once after the role's first officer was recruited, also in a later login.
  static bool takeFirstOfficerFlag();
  std::optional<OfficerView> serving(std::int32_t id) const;  // none of any other
  // In the domestic edition the officer's former name follows, unless the player has turned that
  // off.
  std::string checkCommanderName(const std::string& name, const std::string& nameold) const;

  // There is no view of an officer whom no player can see yet.
  std::optional<OfficerView> getCommanderDetailInfo(std::int32_t id) const;
  Officers getCommanderListInfo() const;
  // The lists hold only officers whom the player's level shows.
  Officers getCommanderListByType(OfficerKind kind) const;
  Officers getRecruited(OfficerKind kind, OfficerOrder order) const;
  // Officers who could be recruited come first.
  Officers getNotRecruited(OfficerKind kind) const;
  static void sort(Officers& officers, OfficerOrder order);
  static void sortCanFightCommander(Officers& officers) { sort(officers, OfficerOrder::Picker); }
  // The order that the player has chosen for the list; the device remembers it.
  OfficerOrder getListOrder() const;
  void setListOrder(OfficerOrder order);

  // Recruiting: the conditions, then the price.
  static bool isJGCanRecruit(const OfficerView& officer);
  static bool isEnoughItem(const OfficerView& officer);
  int countRecruitable() const;  // with all that it takes

  // Breakthroughs. That to the last quality: who collects merit, and whether it is enough.
  const GeneralTuPoInfoNotify& getTuPoInfo() const { return _session->merit; }
  bool hasGeneralCanTupo() const;
  static BreakthroughTerms termsWithEvent(const OfficerView& officer);  // with a running event
  static bool canBreakLevelCap(const OfficerView& officer);

  // A logistics officer has no post, though his strategic skill is learned.
  bool checkHasCommanderNot(std::int32_t id = 0) const;  // 0: any of them

  // For formations. An id that is no officer of the player, such as 0 for an empty place, adds
  // nothing.
  std::int64_t getCommanderDaiBingCount(const Ids& ids) const;
  std::int64_t getCommanderSuDu(const Ids& ids) const;  // march speed, in hundredths of a percent
  std::int64_t getFightJunguanExpAdd(const Ids& ids) const;  // the same of experience
  // At most six, the best first, without those whom other troops of the same fight have.
  Ids getCommanderCanFightList(Formation purpose,
                               const std::set<std::int32_t>& usingObj = {}) const;
  bool getCommanderRenMingData(std::int32_t id, Formation purpose) const;  // he is busy

  // Each is refused without a word while the former one waits for its answer.
  void reqRecruit(std::int32_t id, RecruitFor price);
  void reqUpgrade(std::int32_t id);
  void promote(std::int32_t id);
  void reqUpSkill(std::int32_t id, std::int32_t pos);
  void reqAppoint(std::int32_t id, std::int32_t buildId, Appoint what);
  void reqJuGuanTuPoReq(std::int32_t id);
  void reqGeneralTuPo(std::int32_t id, MeritStep step);

 private:
  struct Session {
    KeyedList<GeneralInfo> units{{.key = &GeneralInfo::id}};
    bool isKnown = false;  // the server has told who serves
    GeneralTuPoInfoNotify merit;
  };
  void registerAll() override;
  void rspGeneralRecruitRsp(GeneralRecruitRsp& answer);
  void rspJuGuanTuPoRsp(JuGuanTuPoRsp& answer);
  void rspGeneralTuPoRsp(GeneralTuPoRsp& answer);
  void addToUnits(PropertySum& sum) const;
  std::optional<OfficerView> viewOf(const JunguanCfg& row) const;
  template <class Count>
  std::int64_t sumOf(const Ids& ids, Count count) const;

  PerLogin<Session> _session{this};

 public:
  // The other areas, two of which work on the roster above.
  OfficerDraws draws;
  OfficerAdjutants adjutants{_session->units};
  OfficerTactics tactics{_session->units};
  TrainingCamp camp;
};

}  // namespace kite
