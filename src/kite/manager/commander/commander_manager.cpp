#include "kite/manager/commander/commander_manager.h"

#include "kite/event/commander/commander.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/unit_properties.h"
#include "kite/rule/armory/unit_bonus.h"
#include "kite/rule/build/storage_buff.h"
#include "kite/rule/rates.h"

namespace kite {

void CommanderManager::registerAll() {
  on<PlayerSkillUseRsp>([this](auto& used) {
    _buffs->cooldowns[used.id] = used.time;
    if (const auto* skill = config<SkillCfg>().find(used.id))
      the<TipsWordManager>().showKey("commander_10034", getLang(skill->name));
  });
  on<PlayerBuffInfoRsp>([this](auto& all) {
    for (const auto& buff : all.buffList) addBuff(buff);
  });
  on<PlayerBuffAddNotify>([this](auto& added) { addBuff(added.info); });
  on<PlayerBuffChangeNotify>([this](auto& change) {
    if (coverageOf(change.info.id)) _buffs->held.merge({change.info});
  });
  on<PlayerBuffRemoveNotify>(&CommanderManager::removeBuff);
  the<UnitProperties>().add([this](PropertySum& sum) {
    for (const auto& buff : _buffs->held.rows()) addBuffBonus(sum, buff.id);
  });
  on<CaptainUpgradeRsp>([](auto& tried) {
    if (!isOpen<CommanderMod>()) return;
    if (tried.result == 2) the<TipsWordManager>().showKey("commander_10046");
    if (tried.result != 1) return;
    the<AudioManager>().playAudio(3073);
    the<TipsWordManager>().showKeyWithBg("commander_commandRisen");
  });
  registerChips();
  registerAuras();
  registerTalents();
  registerProsperity();
  registerSquare();
}

void CommanderManager::showRoleExpTips() {
  the<AlertManager>().showPureTextTipsAlert(
      {"CommanderManager:showRoleExpTips", getLang("commander_10064")});
}

void CommanderManager::addBuff(const PlayerBuff& buff) {
  const auto* row = config<BuffCfg>().find(buff.id);
  if (!row) return;
  _buffs->held.merge({buff});
  _buffs->listed.insert({row->superweapon ? Weapons::Super : Weapons::Normal, row->fugai_type});
}

// Whichever buff covers the type by now goes.
void CommanderManager::removeBuff(PlayerBuffRemoveNotify& ended) {
  const auto* row = config<BuffCfg>().find(ended.id);
  if (!row) return;
  _buffs->held.erase(row->fugai_type);
  if (row->show) return;
  for (auto weapons : {Weapons::Normal, Weapons::Super})
    _buffs->listed.erase({weapons, row->fugai_type});
}

const PlayerBuff* CommanderManager::getSkillBuffInfo(std::int32_t buffId) const {
  const auto type = coverageOf(buffId);
  return type ? _buffs->held.find(type) : nullptr;
}

double CommanderManager::buffLeft(const PlayerBuff& buff) {
  const double now = buff.stopTime > 0 ? double(buff.stopTime) : getServerTime();
  return std::max(0.0, double(buff.time) - now);
}

std::int64_t CommanderManager::withStorageBuff(std::int64_t capacity) const {
  return kite::withStorageBuff(
      capacity, [this](std::int32_t buffId) { return getSkillBuffInfo(buffId) != nullptr; });
}

std::vector<std::int32_t> CommanderManager::getBuffTypeList(Weapons weapons) {
  std::vector<std::int32_t> types;
  for (const auto* row : _coverages[0])
    if ((row->show && weapons == Weapons::Normal) || _buffs->listed.contains({weapons, row->id}))
      types.push_back(row->id);
  return types;
}

std::vector<std::int32_t> CommanderManager::getBuffIconIdList(Weapons weapons) {
  static constexpr std::int32_t firstForFights = 201;
  auto types = getBuffTypeList(weapons);
  if (weapons == Weapons::Normal)
    std::erase_if(types, [](int type) { return type < firstForFights || type > baseShield; });
  return types;
}

double CommanderManager::getSkillCdEnd(std::int32_t skillId) const {
  const auto found = _buffs->cooldowns.find(skillId);
  return found == _buffs->cooldowns.end() ? 0 : double(found->second);
}

bool CommanderManager::isCooling(std::int32_t skillId) const {
  return getSkillCdEnd(skillId) > getServerTime();
}

CommanderManager::SkillState CommanderManager::checkZhuDongSkillIsUse(std::int32_t skillId) const {
  if (getChipSkillLv(skillId) < 1) return SkillState::NotLearned;
  return isCooling(skillId) ? SkillState::Cooling : SkillState::Ready;
}

std::int32_t CommanderManager::getSkillBuffId(std::int32_t skillId) const {
  return buffOf(skillId, getChipSkillLv(skillId));
}

std::vector<std::int32_t> CommanderManager::getZhuDongSkillsList(std::int32_t type) {
  std::vector<std::int32_t> ids;
  for (const auto* row : _skills[type]) ids.push_back(row->id);
  if (type != usedSkills) return ids;
  const auto place = [this](std::int32_t id) {
    return !getChipSkillInfo(id) ? 2 : isCooling(id) ? 1 : 0;
  };
  std::stable_sort(ids.begin(), ids.end(), [&](auto a, auto b) { return place(a) < place(b); });
  return ids;
}

int CommanderManager::isCanUseSkill(std::int32_t type) {
  const auto& rows = _skills[type];
  return int(std::count_if(rows.begin(), rows.end(), [this](const SkillCfg* row) {
    return getChipSkillInfo(row->id) && !isCooling(row->id);
  }));
}

const ManagerRow<CommanderManager> commanderManagerRow;

}  // namespace kite
