#pragma once
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/message/armory/army_tech.h"
#include "kite/rule/armory/army_tech.h"

namespace kite {

// War-industry technology: what the player has learned and equipped. It checks nothing before it
// sends a request; the server decides.
class ArmyTechManager final : public BaseManager {
 public:
  enum class Group : std::int32_t { Ordinary = 1, Special };
  const std::vector<const KejiLeibieCfg*>& getTechTypeCfg(Group group) {
    return _types[int(group)];
  }
  const ArmyTechState& state() const { return _session->state; }
  std::int32_t getSlotCount(const JG_kejishuCfg& tree) const;
  // The tree's name with the title that its points have earned, in the color of its quality.
  std::string getTreeName(const JG_kejishuCfg& tree) const;

  void reqArmyTechInfo() { request(WarIndustryInfoReq{}); }
  void reqUpgradeSkill(std::int32_t skillId);
  void reqResetArmyTech();
  void reqDiyWeaponTech(std::int32_t id, std::int64_t num);
  void reqEquipArmyTech(std::int32_t pos, std::int32_t skillId, std::int32_t treeId);

 private:
  struct Session {
    ArmyTechState state;
    std::map<std::int32_t, std::int32_t>
        slotCounts;  // of the trees that the server has a record of
  };
  void registerAll() override;
  void onInfo(WarIndustryInfoRsp& info);
  void onUpgrade(WarIndustryTechUpgradeRsp& raised);

  PerLogin<Session> _session{this};
  TableIndex<KejiLeibieCfg> _types{{.group = &KejiLeibieCfg::lishu}};
};

}  // namespace kite
