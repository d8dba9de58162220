#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/commander/breakthrough.h"
#include "kite/rule/commander/breakthrough.h"

namespace kite {

// The chains of tasks through which the commander, and what belongs to him, rises beyond the
// highest level.
class CommanderTuPoManager final : public BaseManager {
 public:
  static bool hasChain(Chain chain);  // in this edition
  bool getTaskStateByType(Chain chain) const {
    return hasChain(chain) && has(_session->complete, chain);
  }
  bool getTaskIsActivityByType(Chain chain) const { return has(_session->begun, chain); }
  // None before the chain has begun, and while the next one is awaited.
  const CommandTuPoTaskRsp* getTaskProInfo(Chain chain) const {
    return _session->tasks.find(std::int32_t(chain));
  }
  bool isCanFinishByTaskType(Chain chain) const;
  bool isCanFinish() const;          // any of them
  bool canBegin(Chain chain) const;  // its deeds count only from then on
  bool canBeginAny() const;
  static bool getIsCommanderTuPo();      // the commander has broken through once
  bool isShowCommanderTuPoIcon() const;  // a chain is open that is not complete

  // The tree of talents: whether a talent has that level, and whether all before it are learned.
  static bool getIsActivityTianFu(std::int32_t talent, std::int32_t level);
  static bool getIsActivityTianFuById(std::int32_t talent);

  // What future technology gives. The first two are in 1/10000, by the technology that a unit's row
  // names; the load rate is a fraction.
  static bool getIsActivityKeJi(std::int32_t tech, std::int32_t level);
  static bool getIsActivityKeJiById(std::int32_t tech);  // all before it are researched
  static std::int64_t getWeaponSpeedPercent(std::int32_t tech);
  static std::int64_t getWeaponSpeedCostNum(std::int32_t tech);
  static double getWeaponZaiZhongRate(std::int32_t weaponId);

  void reqCommandTuPoTaskListReq() { request(CommandTuPoTaskListReq{}); }
  void reqCommandTuPoTaskReq(Chain chain) { request(CommandTuPoTaskReq{std::int32_t(chain)}); }
  void reqCommandTuPoActiveTaskReq(Chain chain);
  void reqCommandTuPoTaskCompletedReq(Chain chain);
  void reqCommandTuPoUpgradeReq();

 private:
  using Flags = std::map<std::int32_t, std::int32_t>;
  static bool has(const Flags& flags, Chain chain) {
    const auto found = flags.find(std::int32_t(chain));
    return found != flags.end() && found->second != 0;
  }
  void registerAll() override;
  void onCompleted(CommandTuPoTaskCompletedRsp& done);

  struct Session {
    Flags complete, begun;
    KeyedList<CommandTuPoTaskRsp> tasks{{.key = &CommandTuPoTaskRsp::taskType}};
  };
  PerLogin<Session> _session{this};
};

}  // namespace kite
