#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/build/build.h"
#include "kite/rule/build/build.h"

namespace kite {

enum class QuickList : std::uint8_t { All = 1, Base, Resources };
// What work on a building needs of the player, the least urgent first.
enum class BuildState : std::uint8_t { Idle, Running, EndsFree, WantsHelp, BreakThroughWaits };

// The buildings of the player's base as the server last told of them, what follows from them
// (build_lists.cpp), the requests that change them (build_requests.cpp), and what the main screen
// shows of them (build_scene.cpp).
class BuildManager final : public BaseManager {
 public:
  using Records = std::vector<BuildingRecord>;
  const Records& getBuildDatas() const { return _session->buildings.rows(); }
  // Null if nothing is built there yet. The pointer is good until the next message.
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
  std::int32_t hasEmptyResource() const;
  static std::int32_t isUnlockEmptyResource(std::int32_t lv);  // the lot that this level opens

  // What the tables say. The levels of each type are in rule/build/build.h.
  static const JianZhuCfg* getBuildingCfgById(std::int32_t id);
  static const JianZhuLeiXingCfg* getBuildingTypeCfg(std::int32_t type);
  static const JianZhuOperateCfg* getBuildingOperateCfg(std::int32_t id);
  static const BuildSpecialLvCfg* getSpecialLvCfg(std::int32_t type, std::int32_t lv);
  static std::optional<BuildStep> getHarborCfg(std::int32_t lv);  // trade stops growing at level 20
  std::string getBuildName(std::int32_t id) const;
  std::int32_t getBuildType(std::int32_t id) const;

  // None at the last level, and before a breakthrough until the commander's tasks have opened it.
  std::optional<BuildStep> getNextStep(const BuildingRecord& building) const;
  Needs canBuild(const BuildStep& step) const;  // what is still missing for it
  bool checkCanUpgrade(const BuildingRecord& building) const;
  static std::string textOf(const Need& missing);             // "First: Command Center, level 2"
  static std::int64_t getUpgradeTime(const BuildStep& step);  // after the player's bonuses
  // Seconds at the end of a step within which finishing is free.
  std::int64_t getFreeTime(const BuildingRecord& building) const;

  // Lists of what to build next, the most urgent first.
  Records getQuickBuildInfo(QuickList list) const;
  BuildState getBuildState(const BuildingRecord& building) const;
  BuildState getBuildState() const;  // the most urgent of all

  // Where to send a player who is to produce units.
  struct Factory {
    std::int32_t id = 0, lv = 0;
    std::vector<ProduceUnit> list;  // the longest first
    std::int32_t dl = 0;            // places for orders, while it has none
  };
  std::vector<Factory> getNewArmoryList() const;  // idle ones first, then by level
  std::int32_t getNewMaxArmoryId() const;         // the highest
  std::int32_t getWorkingArmoryId() const;        // or else any that is built; 0: none
  // These compare the first two factories. The first function returns the {level, id} of the higher
  // one, or {1, 0} while neither is above level 1; the second one where to produce, as {why, id}.
  std::pair<std::int32_t, std::int32_t> getArmoryBuildMaxLevel() const;
  enum class Pick : std::uint8_t { Only, Equal, Higher, Idle, Sooner };
  std::pair<Pick, std::int32_t> getArmoryBuildMaxLevelAndId() const;

  // Moves the view to the first empty site for a mine.
  void jumpToEmptyResource() const;
  void jumpToBuilding(std::int32_t id) const;  // and opens its ring

  // Returns false if nothing was sent. Without a free queue the player has been told so, or was
  // asked to buy one.
  bool reqBuildUpgrade(std::int32_t id, std::int32_t buildType, Pay pay = Pay::Items);
  // Upgrades and buys the missing resources, after a question that is silenced by `asker`.
  void askUpgradeForGold(const BuildingRecord& building, std::string asker,
                         std::function<void(bool isSent)> answered = {});
  // Ends the step at once: free in its last seconds, else for gold.
  void reqSpeedUpUpgrade(std::int32_t id) {
    requestOnce<BuildUpgrateNotify>(BuildAccUpgrateReq{id}, id);
  }
  void reqCancelBuildUpgrade(std::int32_t id) {
    requestOnce<BuildUpgrateNotify>(BuildCancelUpgrateReq{id}, id);
  }
  void reqBuildDismantle(std::int32_t id) {
    requestOnce<BuildUpgrateNotify>(BuildDismantleReq{id}, id);
  }
  void reqBuildTupoReq(std::int32_t id) { requestOnce<BuildTupoRsp>(BuildTupoReq{id}, id); }

  // Automatic building.
  void reqGetBuildAutoInfo() { request(BuildAutoInfoReq{}); }
  void reqBuildSetAuto() { requestOnce<BuildAutoSetRsp>(BuildAutoSetReq{}); }
  void reqBuyAutoBuild() { requestOnce<BuildAutoBuyRsp>(BuildAutoBuyReq{}); }
  struct AutoBuild {
    Countdown remainTime;  // runs only with AutoBuildOn
    AutoBuildStatus status = AutoBuildOff;
  };
  const AutoBuild& getAutoBuildInfo() const { return _session->autoBuild; }

  // A gift of VIP experience that some editions have for those who lack gold or a place in a queue.
  // Each player gets it once.
  bool isExtraGiveVipGet() const;
  void reqExtraGiveVipExp();

  // Whether the next level of prosperity can be activated.
  bool checkProsperityInfo() const;

 private:
  struct Session {
    KeyedList<BuildingRecord> buildings{{.key = &BuildingRecord::id}};
    AutoBuild autoBuild;
    std::int32_t extraGiveVipState = 1;
  };
  void registerAll() override;
  void registerRequests();
  void store(const Records& records);
  void onBuildUpgrateNotify(BuildUpgrateNotify& push);
  void tellProsperity() const;
  void checkEvaluateGame();
  bool sendUpgrade(const BuildUpgrateReq& wanted);
  std::int64_t goldToBegin(const BuildUpgrateReq& wanted) const;
  void noFreeQueue(const BuildUpgrateReq& wanted);
  void showBuildings();
  void showQueue() const;

  PerLogin<Session> _session{this};
};

}  // namespace kite
