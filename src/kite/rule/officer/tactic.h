#pragma once
#include "kite/rule/officer/officer.h"

// Which tactics an officer may learn, what they cost, and how his list of them changes.
namespace kite {

struct Act_RenWuCfg;

constexpr std::int32_t tacticSlots = 3;
constexpr std::int32_t tacticQuality = 7;  // of officers who can learn them

// The properties that a tactic can raise, in the order in which they are shown.
struct TacticProperty {
  const char* name;
  std::int32_t JGzhanshuCfg::* bonus;
  std::int32_t JunguanCfg::* base;
};
inline constexpr TacticProperty CHECK_PRO[] = {
    {"gongji", &JGzhanshuCfg::gongji, &JunguanCfg::gongji},
    {"hp", &JGzhanshuCfg::hp, &JunguanCfg::hp},
    {"mingzhong", &JGzhanshuCfg::mingzhong, &JunguanCfg::mingzhong},
    {"shanbi", &JGzhanshuCfg::shanbi, &JunguanCfg::shanbi},
    {"baoji", &JGzhanshuCfg::baoji, &JunguanCfg::baoji},
    {"kangbao", &JGzhanshuCfg::kangbao, &JunguanCfg::kangbao},
    {"atomAtk", &JGzhanshuCfg::atomAtk, &JunguanCfg::atomAtk},
    {"atomDef", &JGzhanshuCfg::atomDef, &JunguanCfg::atomDef}};

// None where he has not learned it, or the slot is empty.
const TacticInfo* findTactic(const GeneralInfo& officer, std::int32_t id);
const TacticInfo* tacticInSlot(const GeneralInfo& officer, std::int32_t slot);

// Why an officer cannot learn a tactic.
enum class TacticLimit : std::uint8_t { None, LacksProperty, OtherBranch, NotOpen, SameType };
TacticLimit tacticLimit(const OfficerView& officer, const JGzhanshuCfg& tactic);
// The first property that the tactic raises and the officer does not have.
const TacticProperty* lackedProperty(const JunguanCfg& officer, const JGzhanshuCfg& tactic);

// The task and the price of the level after `lv`. There is no task after the highest.
const Act_RenWuCfg* tacticTask(const JGzhanshuCfg& tactic, std::int32_t lv);
Needs tacticPrice(const JunguanCfg& officer, const JGzhanshuCfg& tactic, std::int32_t lv);

// The server applies these to its record, and the client to its own when the answer comes.
void startTactic(GeneralInfo& officer, std::int32_t id, std::int32_t slot);
void cancelTactic(GeneralInfo& officer, std::int32_t id);
void forgetTactic(GeneralInfo& officer, std::int32_t id);
void completeTactic(GeneralInfo& officer, std::int32_t id);

}  // namespace kite
