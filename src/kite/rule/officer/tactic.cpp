/*
 * Looks up an officer's tactics, decides whether he may take up another, and moves them through
 * training. startTactic puts a tactic into a slot, and then either completeTactic raises its level
 * or cancelTactic drops the progress. These functions change just the record; limits and prices
 * have to be asked for beforehand.
 */
#include "kite/rule/officer/tactic.h"

#include "kite/config/commander/breakthrough.h"

namespace kite {

const TacticInfo* findTactic(const GeneralInfo& officer, std::int32_t id) {
  const auto found = std::ranges::find(officer.tacticList, id, &TacticInfo::id);
  // Id 0 marks an empty entry and is never found. The pointer leads into tacticList, so adding or
  // erasing tactics can make it invalid.
  return id != 0 && found != officer.tacticList.end() ? &*found : nullptr;
}

const TacticInfo* tacticInSlot(const GeneralInfo& officer, std::int32_t slot) {
  const auto found = std::ranges::find(officer.tacticList, slot, &TacticInfo::index);
  return found != officer.tacticList.end() && found->id != 0 ? &*found : nullptr;
}

const TacticProperty* lackedProperty(const JunguanCfg& officer, const JGzhanshuCfg& tactic) {
  // A tactic may raise just those talents that the officer has himself; bonuses from other tactics
  // do not count.
  for (const auto& property : CHECK_PRO)
    if (tactic.*property.bonus != 0 && officer.*property.base == 0) return &property;
  return nullptr;
}

TacticLimit tacticLimit(const OfficerView& officer, const JGzhanshuCfg& tactic) {
  for (const auto& held : officer.info.tacticList) {
    const auto* other = config<JGzhanshuCfg>().find(held.id);
    // The tactic itself is left out of the comparison, or one that he already holds could not be
    // trained further.
    if (other && other->id != tactic.id && other->leixing == tactic.leixing)
      return TacticLimit::SameType;
  }
  if (lackedProperty(*officer.cfg, tactic)) return TacticLimit::LacksProperty;
  if (tactic.xianding != 0 && tactic.xianding != officer.cfg->new_leixing)
    return TacticLimit::OtherBranch;
  return tactic.name.empty() ? TacticLimit::NotOpen : TacticLimit::None;
}

const Act_RenWuCfg* tacticTask(const JGzhanshuCfg& tactic, std::int32_t lv) {
  // Index lv holds the task for reaching lv + 1: with 10 tasks, level 9 gets the last and level 10
  // gets none.
  if (lv < 0 || lv >= std::ssize(tactic.renwuid)) return nullptr;
  return config<Act_RenWuCfg>().find(tactic.renwuid[std::size_t(lv)]);
}

Needs tacticPrice(const JunguanCfg& officer, const JGzhanshuCfg& tactic, std::int32_t lv) {
  // A negative level turns into a huge index here, fails both size checks and gives an empty
  // price.
  const auto level = std::size_t(lv);
  std::vector<ItemCount> price;
  if (level < tactic.xunzhang.size())
    price.push_back({officer.shengpin_item, tactic.xunzhang[level]});
  if (level < tactic.xuefei.size())
    price.insert(price.end(), tactic.xuefei[level].begin(), tactic.xuefei[level].end());
  return needsOf(price);
}

void startTactic(GeneralInfo& officer, std::int32_t id, std::int32_t slot) {
  auto& tactics = officer.tacticList;
  const auto found = std::ranges::find(tactics, slot, &TacticInfo::index);
  // An entry that already has this slot is reused. Its level and value stay untouched, so a held
  // tactic goes on from the level it has.
  auto& tactic = found != tactics.end() ? *found : tactics.emplace_back();
  tactic.id = id;
  tactic.index = slot;
  tactic.commanderId = officer.id;
  tactic.state = int(TacticState::Training);
}

void cancelTactic(GeneralInfo& officer, std::int32_t id) {
  // At level 0 the tactic was never completed, so it goes altogether. At level 1 or above it stays
  // learned and the loop below resets just its training.
  std::erase_if(officer.tacticList, [=](auto& held) { return held.id == id && held.lv == 0; });
  for (auto& tactic : officer.tacticList) {
    if (tactic.id != id) continue;
    tactic.state = int(TacticState::Idle);
    tactic.value = 0;
  }
}

void forgetTactic(GeneralInfo& officer, std::int32_t id) {
  const auto found = std::ranges::find(officer.tacticList, id, &TacticInfo::id);
  if (found != officer.tacticList.end()) officer.tacticList.erase(found);
}

void completeTactic(GeneralInfo& officer, std::int32_t id) {
  const auto found = std::ranges::find(officer.tacticList, id, &TacticInfo::id);
  if (found == officer.tacticList.end()) return;
  found->state = int(TacticState::Idle);
  found->value = 0;
  // The test prevents signed overflow, which is undefined. The table's own limit is not applied
  // here; officerView does that when it reads the record.
  if (found->lv < INT32_MAX) ++found->lv;
}

}  // namespace kite
