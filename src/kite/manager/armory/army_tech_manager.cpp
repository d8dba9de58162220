/*
 * Mirrors the player's war-industry state from server answers and sends the requests that change
 * it. An info answer fills in levels, slot counts and equipped skills tree by tree, while upgrade
 * and on/off answers change single entries. The requests alter nothing locally; the session
 * changes when the answer arrives.
 */
#include "kite/manager/armory/army_tech_manager.h"

#include "kite/kit/unit_properties.h"

namespace kite {

void ArmyTechManager::registerAll() {
  on<WarIndustryInfoRsp>(&ArmyTechManager::onInfo);
  on<WarIndustryTechUpgradeRsp>(&ArmyTechManager::onUpgrade);
  on<WarIndustryTechOnOffRsp>([this](auto& slot) {
    // A tree without a slot count has no server record yet, so an answer for it is ignored.
    if (_session->slotCounts.contains(slot.category))
      _session->state.equip(slot.category, slot.position, slot.techId);
  });
  // An info answer removes nothing, so what was reset has to be forgotten here.
  on<WarIndustryDataResetRsp>([this] {
    *_session = {};
    reqArmyTechInfo();
  });
  askAt(When::Entry, WarIndustryInfoReq{});
  // The state is read when a sum is made, so later answers count without registering again.
  the<UnitProperties>().add([this](PropertySum& sum) { state().addTo(sum); });
}

void ArmyTechManager::onInfo(WarIndustryInfoRsp& info) {
  auto& own = _session->state;
  for (const auto& tree : info.infoList) {
    _session->slotCounts[tree.id] = tree.positionAmount;
    for (const auto& [skill, level] : tree.techList) own.levels[skill] = level;
    // The list names only occupied slots. Without emptying all of them first, a skill taken off on
    // the server would stay equipped here.
    for (std::int32_t slot = 1; slot <= techSlots; ++slot) own.equip(tree.id, slot, 0);
    for (const auto& [slot, skill] : tree.techOnList) own.equip(tree.id, slot, skill);
  }
}

void ArmyTechManager::onUpgrade(WarIndustryTechUpgradeRsp& raised) {
  const auto [skill, level] = raised.techInfo;
  _session->state.levels[skill] = level;
  // The level 1 row serves only to find the tree that the skill belongs to.
  const auto* row = techLevelRow(skill, 1);
  // A first upgrade can give a tree its record before an info answer does. The count then comes
  // from the table, and try_emplace leaves a count from the server as it is.
  if (const auto* tree = row ? config<JG_kejishuCfg>().find(row->kejishu) : nullptr)
    _session->slotCounts.try_emplace(tree->id, tree->zb_num);
}

std::int32_t ArmyTechManager::getSlotCount(const JG_kejishuCfg& tree) const {
  // Trees without a server record show the table's count.
  return _session->slotCounts.contains(tree.id) ? _session->slotCounts.at(tree.id) : tree.zb_num;
}

std::string ArmyTechManager::getTreeName(const JG_kejishuCfg& tree) const {
  const auto title = achievementTitle(tree, state().pointsOf(tree.id).current);
  return getQualityRGB(tree.pinzhi) + getLang(tree.name) +
         (title.empty() ? "" : " " + getLang("army_tech_15", getLang(title)));
}

void ArmyTechManager::reqUpgradeSkill(std::int32_t skillId) {
  requestOnce<WarIndustryTechUpgradeRsp>(WarIndustryTechUpgradeReq{skillId}, skillId);
}
void ArmyTechManager::reqResetArmyTech() {
  requestOnce<WarIndustryDataResetRsp>(WarIndustryDataResetReq{});
}
void ArmyTechManager::reqDiyWeaponTech(std::int32_t id, std::int64_t num) {
  requestOnce<WarIndustryReformRsp>(WarIndustryReformReq{id, num});
}
void ArmyTechManager::reqEquipArmyTech(std::int32_t pos, std::int32_t skillId,
                                       std::int32_t treeId) {
  requestOnce<WarIndustryTechOnOffRsp>(WarIndustryTechOnOffReq{pos, skillId, treeId}, pos);
}

const ManagerRow<ArmyTechManager> armyTechManagerRow;

}  // namespace kite
