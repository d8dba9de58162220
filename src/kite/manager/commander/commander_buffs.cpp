/*
 * Holds the player's timed buffs as the server adds, changes and removes them, and feeds them into
 * the unit bonuses. The held buffs are keyed by coverage type, so lookups by buff id first
 * translate the id to its type. A second set remembers which types to list for normal and for
 * super weapons, and the icon lists are built from it.
 */
#include "kite/manager/commander/commander_buffs.h"

#include "kite/kit/unit_properties.h"
#include "kite/rule/armory/unit_bonus.h"
#include "kite/rule/build/storage_buff.h"

namespace kite {

void CommanderBuffs::registerAll() {
  on<PlayerBuffInfoRsp>([this](auto& all) {
    for (const auto& buff : all.buffList) addBuff(buff);
  });
  on<PlayerBuffAddNotify>([this](auto& added) { addBuff(added.info); });
  on<PlayerBuffChangeNotify>([this](auto& change) {
    // A coverage of 0 counts as no type, and such a change is dropped.
    if (coverageOf(change.info.id)) _buffs->held.merge({change.info});
  });
  on<PlayerBuffRemoveNotify>(&CommanderBuffs::removeBuff);
  the<UnitProperties>().add([this](PropertySum& sum) {
    for (const auto& buff : _buffs->held.rows()) addBuffBonus(sum, buff.id);
  });
}

void CommanderBuffs::addBuff(const PlayerBuff& buff) {
  // The row supplies both the type and the kind of weapon, so a buff without one is not stored.
  const auto* row = config<BuffCfg>().find(buff.id);
  if (!row) return;
  _buffs->held.merge({buff});
  _buffs->listed.insert({row->superweapon ? Weapons::Super : Weapons::Normal, row->fugai_type});
}

// Whichever buff covers the type by now goes.
void CommanderBuffs::removeBuff(PlayerBuffRemoveNotify& ended) {
  const auto* row = config<BuffCfg>().find(ended.id);
  if (!row) return;
  _buffs->held.erase(row->fugai_type);
  // A buff whose row has show set leaves its type listed after it ends. Otherwise the type goes
  // from both weapon lists.
  if (row->show) return;
  for (auto weapons : {Weapons::Normal, Weapons::Super})
    _buffs->listed.erase({weapons, row->fugai_type});
}

const PlayerBuff* CommanderBuffs::getSkillBuffInfo(std::int32_t buffId) const {
  const auto type = coverageOf(buffId);
  return type ? _buffs->held.find(type) : nullptr;
}

double CommanderBuffs::buffLeft(const PlayerBuff& buff) {
  // A paused buff is measured from its stop: time 1000 and stopTime 400 leave 600 whatever the
  // clock says. A running one with time 1000 has 100 left at server time 900, and 0 from 1000 on.
  const double now = buff.stopTime > 0 ? double(buff.stopTime) : getServerTime();
  return std::max(0.0, double(buff.time) - now);
}

std::int64_t CommanderBuffs::withStorageBuff(std::int64_t capacity) const {
  return kite::withStorageBuff(
      capacity, [this](std::int32_t buffId) { return getSkillBuffInfo(buffId) != nullptr; });
}

std::vector<std::int32_t> CommanderBuffs::getBuffTypeList(Weapons weapons) {
  std::vector<std::int32_t> types;
  // The index is sorted by buffSort, which gives the result its order. Rows with show set appear
  // for normal weapons even without a buff; super weapons get just the types in the set.
  for (const auto* row : _coverages[0])
    if ((row->show && weapons == Weapons::Normal) || _buffs->listed.contains({weapons, row->id}))
      types.push_back(row->id);
  return types;
}

std::vector<std::int32_t> CommanderBuffs::getBuffIconIdList(Weapons weapons) {
  static constexpr std::int32_t firstForFights = 201;
  auto types = getBuffTypeList(weapons);
  // Normal weapons keep types 201 to 204, both ends included; the list for super weapons passes
  // unfiltered.
  if (weapons == Weapons::Normal)
    std::erase_if(types, [](int type) { return type < firstForFights || type > baseShield; });
  return types;
}

}  // namespace kite
