#pragma once
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/message/build/repack.h"
#include "kite/rule/build/refit.h"

namespace kite {

// The refit plant: its two queues and the remodel skills. The lists of what is activated there are
// ArmoryManager's.
class RepackManager final : public BaseManager {
 public:
  const std::vector<ProduceUnit>& getRepackList() const { return _session->refits.rows(); }
  const std::vector<const GZGCshengchanCfg*>& getWeaponCfgByLeiXingAndSort(std::int32_t line);
  Activation getWeaponOpenState(std::int32_t weaponId) const;
  int getMaxWeaponIndex(std::int32_t line);  // the last activated place of the line; 0: none
  OrderTerms getOrderTerms(std::int32_t weaponId) const;  // of a refit or a remodeled variant
  void reqRepackList() { request(ReformInfoReq{}); }
  void reqRepackWeapon(std::int32_t buildId, std::int32_t weaponId, std::int32_t num);
  void reqCancelRepackList(std::int32_t buildId, std::int32_t index);
  void reqSpeedUpRepack(std::int32_t buildId, std::int32_t index);

  const std::vector<ProduceUnit>& getRemodelList() const { return _session->remodels; }
  // The units of a kind that can be remodeled.
  const std::vector<const WQGZCfg*>& getArmsIdList(std::int32_t kind);
  std::int32_t getArmsSkillLv(std::int32_t id) const;
  const RemodelLevels& remodelLevels() const { return _session->skills; }
  bool getAdvancedState(const WQGZCfg& variant) const;  // the skill that opens it is high enough
  Activation getArmsActiveState(std::int32_t weaponId) const;
  void reqRemodelInfoReq() { request(RemodelInfoReq{}); }
  void reqRemodelReq(std::int32_t id, std::int32_t num);
  void reqRemodelSPeedUpReq(std::int32_t index);
  void reqDeremodelReq(std::int32_t index);
  void reqRemodelSkillUpgradeReq(std::int32_t id);
  void reqRemodelSkillResetReq(std::int32_t weaponId);

 private:
  struct Session {
    KeyedList<ProduceUnit> refits{{.key = &ProduceUnit::index, .gone = isOver}};
    std::vector<ProduceUnit> remodels;
    RemodelLevels skills;
  };
  void registerAll() override;

  PerLogin<Session> _session{this};
  TableIndex<GZGCshengchanCfg> _lines{
      {.group = &GZGCshengchanCfg::type, .order = &GZGCshengchanCfg::index}};
  TableIndex<WQGZCfg> _bases{{.group = &WQGZCfg::leixing,
                              .order = &WQGZCfg::paixu,
                              .only = [](auto& row) { return !row.ziWuQi.empty(); }}};
};

}  // namespace kite
