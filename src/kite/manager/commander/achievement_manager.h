#pragma once
#include "kite/config/commander/achievement.h"
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/kit/edition.h"
#include "kite/message/commander/achievement.h"

namespace kite {

// The player's achievements, as the server counts them, and the stages that their points pass.
class AchievementManager final : public BaseManager {
 public:
  enum Status : std::int32_t { Unmet, Claimable, Done };
  // A row of the list. Its status follows the progress, which may differ from the server's status.
  struct Entry {
    std::int32_t id = 0, paixu = 0, dangCiId = 0;
    Status status = Unmet;
  };
  enum class Tiers : bool { Open, Finished };

  // The next tier of each family of a tab, the most advanced first; or all its finished tiers.
  std::vector<Entry> getSortAchieveList(std::int32_t type, Tiers tiers);
  const TableIndex<AchieveTypeCfg>::Rows& getAchieveCfgByType(std::int32_t type) {
    return _families[type];
  }
  static std::string getTierName(std::int32_t dangCiId);  // "Raider II"; empty for an unknown tier
  // Both records are empty until the server has sent them.
  AchieveFamilyInfo getFamilyInfo(std::int32_t id) const;
  AchieveTierInfo getAchieveDangciInfo(std::int32_t dangCiId) const;
  double getOneJinduValue(std::int32_t dangCiId) const;  // percent, at most 100
  bool isAchieveFinishByDangCiId(std::int32_t dangCiId) const;
  bool isShowRedByType(std::int32_t type);

  std::int32_t getAchievePoint() const { return _session->points; }
  std::int32_t getAchieveRedNum() const { return _session->hint.num1; }
  std::int32_t getAchievePointRedNum() const { return _session->hint.num2; }
  std::int32_t getAchieveJdId() const;      // the stage that the points move toward
  std::int32_t getAchieveJdIconId() const;  // the highest stage reached, or the first
  bool isHasGetAchieveById(std::int32_t stage) const {
    return std::ranges::count(_session->claimedStages, stage) > 0;
  }

  void reqAchieveInfoReq() { request(AchieveInfoReq{}); }
  void reqAchieveDrawReq(std::int32_t id, std::int32_t dangCiId) {
    requestOnce<AchieveDrawRsp>(AchieveDrawReq{id, dangCiId}, dangCiId);
  }
  void reqAchievePointInfoReq() { request(AchievePointInfoReq{}); }
  void reqAchievePointDrawReq(std::int32_t stage) {
    requestOnce<AchievePointDrawRsp>(AchievePointDrawReq{stage}, stage);
  }
  static void showStoreAchievements();  // those of the phone's store

 private:
  void registerAll() override;
  void onInfo(AchieveInfoRsp& info);
  void onClaimed(AchieveDrawRsp& claimed);

  struct Session {
    std::map<std::int32_t, AchieveFamilyInfo> families;
    std::map<std::int32_t, AchieveTierInfo> tiers;
    std::int32_t points = 0;
    std::vector<std::int32_t> claimedStages;
    AchieveHintNotify hint;
  };
  PerLogin<Session> _session{this};
  TableIndex<AchieveTypeCfg> _families{{.group = &AchieveTypeCfg::type, .only = [](auto& family) {
                                          return hasDeed(languageCode(), family.renwu);
                                        }}};
};

}  // namespace kite
