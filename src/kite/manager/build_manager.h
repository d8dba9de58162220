#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/build.h"
#include "kite/rule/build.h"

namespace kite {

enum class QuickList : std::uint8_t { All = 1, Base, Resources };

// The buildings of the player's base as the server last told of them, what follows from them, and
// the requests that change them.
class BuildManager final : public BaseManager {
 public:
  using Records = std::vector<BuildingRecord>;
  const Records& getBuildDatas() const { return _session->buildings.rows(); }
  // Good until the next message; none of what does not stand there.
  const BuildingRecord* getBuildDataById(std::int32_t id) const {
    return _session->buildings.find(id);
  }
  std::int32_t getControlCenterLv() const { return getArmoryBuildLevelById(ControlCentre); }
  std::int32_t getArmoryBuildLevelById(std::int32_t id) const;  // of any building; 0: not built
  bool isBuilt(std::int32_t id) const { return getArmoryBuildLevelById(id) > 0; }
  void showNotOpenTip(std::int32_t id) const;
  std::int32_t getFreeListNum() const;  // places where work could begin

  // By type; 0: there is none.
  std::int32_t getTaskBuildObjByType(std::int32_t type) const;  // the highest that is built
  static std::int32_t getBuildIdByType(std::int32_t type);      // built or not
  int getMineBuildingCount(std::int32_t type) const;
  bool canBuildMineByType(std::int32_t type) const;
  std::int32_t hasEmptyResource() const { return findType(EmptyLot); }
  void jumpToEmptyResource() const;

  // What the tables say.
  static const JianZhuCfg* getBuildingCfgById(std::int32_t id);
  static const JianZhuLeiXingCfg* getBuildingTypeCfg(std::int32_t type);
  static const JianZhuOperateCfg* getBuildingOperateCfg(std::int32_t id);
  std::string getBuildName(std::int32_t id) const;
  std::int32_t getBuildType(std::int32_t id) const;

  // Steps. A breakthrough comes after the last level, once the commander's tasks are done.
  Needs canBuild(const BuildStep& step) const;     // what is short of it
  static std::string textOf(const Need& missing);  // "First: Command Center, level 2"
  bool isBreakThroughOpen() const;
  // Seconds at the end of a step within which finishing is free.
  std::int64_t getFreeTime(const BuildingRecord& building) const;

  // Lists of what to build next, the most urgent first.
  Records getQuickBuildInfo(QuickList list) const;
  // The most urgent state of all: 1 something runs, 2 could end free, 3 could be helped, 4 a
  // breakthrough waits.
  int getBuildState() const;
  std::vector<std::int32_t> getNewArmoryList()
      const;  // factories, by how much they need the player

  // False: no place is free. The player has then been told, or asked whether to buy one.
  bool reqBuildUpgrade(std::int32_t id, std::int32_t buildType, Pay pay = Pay::Items);
  // Ends the step at once: free in its last seconds, else for gold.
  void reqSpeedUpUpgrade(std::int32_t id) {
    requestOnce<BuildUpgrateNotify>(BuildAccUpgrateReq{id}, id);
  }
  void reqCancelBuildUpgrade(std::int32_t id) { request(BuildCancelUpgrateReq{id}); }
  void reqBuildDismantle(std::int32_t id) { request(BuildDismantleReq{id}); }
  void reqBuildTupoReq(std::int32_t id) { request(BuildTupoReq{id}); }

  // Automatic building.
  void reqGetBuildAutoInfo() { request(BuildAutoInfoReq{}); }
  void reqBuildSetAuto() { request(BuildAutoSetReq{}); }
  void reqBuyAutoBuild() { requestOnce<BuildAutoBuyRsp>(BuildAutoBuyReq{}); }
  struct AutoBuild {
    std::int64_t remainTime = 0;
    std::int32_t status = 0;
  };
  const AutoBuild& getAutoBuildInfo() const { return _session->autoBuild; }

  // A gift of VIP experience that some editions have for those who lack a place in a queue.
  bool isExtraGiveVipGet() const;
  void reqExtraGiveVipExp() { request(ExtraGiveVipExpReq{}); }

 private:
  struct Session {
    KeyedList<BuildingRecord> buildings{{.key = &BuildingRecord::id}};
    AutoBuild autoBuild;
    std::int32_t extraGiveVipState = 1;
  };
  void registerAll() override;
  void store(const Records& records);
  void onBuildUpgrateNotify(BuildUpgrateNotify& push);
  void showBuildings();
  void showQueue() const;
  std::int32_t findType(std::int32_t type) const;
  void noFreeQueue();

  PerLogin<Session> _session{this};
};

}  // namespace kite
