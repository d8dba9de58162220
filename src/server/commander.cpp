/*
 * Answers the requests about a commander's skills, talents and timed buffs, all kept in the
 * player's Commander state. Using a skill checks its cooldown and calls addBuff, which stores the
 * buff by type, sets a timer for its end and tells the player; the handler under buffEnds then
 * removes it. The talent points left are not stored but counted anew from the levels and the role
 * by withPoints. Skills and talents both add to the role's power.
 */
#include "server/commander.h"

#include "kite/rule/build.h"
#include "kite/rule/commander.h"
#include "kite/rule/item.h"
#include "kite/rule/role.h"
#include "server/answer.h"
#include "server/pay.h"

namespace server {
namespace {

constexpr auto buffEnds = "buffEnds";

const SkillCfg& skillRow(std::int32_t id) {
  const auto* row = config<SkillCfg>().find(id);
  if (!row || !config<XinPianSkillCfg>().find(id)) refuse(Code::Impossible);
  return *row;
}

// skillRow goes first, so an unknown id is refused before an entry is created for it.
ChipSkill& skillOf(Player& p, std::int32_t id) {
  skillRow(id);
  auto& skill = p.get<Commander>().skills[id];
  skill.id = id;
  return skill;
}

void answerSkills() {
  answer<ChipSkillInfoReq>([](Player& p, auto&) {
    const auto& own = p.get<Commander>();
    ChipSkillInfoRsp all;
    for (const auto& [id, skill] : own.skills) all.skillInfoList.push_back(skill);
    for (const auto& [id, end] : own.cooldowns)
      all.cdList.push_back({std::uint32_t(id), std::uint32_t(end)});
    return all;
  });
  answer<ChipSkillActivateReq>([](Player& p, auto& m) {
    auto& skill = skillOf(p, m.id);
    const auto& costs = config<XinPianSkillCfg>().find(m.id)->newcost;
    // Positions count from 1, so position 1 pays the first cost. skillOf has checked the id above,
    // so the row exists.
    const auto& cost = costs.at(std::size_t(m.pos) - 1);
    if (hasChip(skill, m.pos)) refuse(Code::Impossible);
    pay(p, needsOf({cost}));
    setChip(skill, m.pos);
    return ChipSkillActivateRsp{m.id, m.pos};
  });
  answer<ChipSkillUpgradeReq>([](Player& p, auto& m) {
    auto& skill = skillOf(p, m.id);
    const auto needs = nextLevelOf(skill);
    if (needs.empty()) refuse(Code::Impossible);
    pay(p, needs, Pay(m.useType != 0));
    return ChipSkillUpgradeRsp{m.id, ++skill.lv};
  });
}

void answerUse() {
  answer<PlayerSkillUseReq>([](Player& p, auto& m) {
    auto& own = p.get<Commander>();
    const auto buff = buffOf(m.id, levelOf(own.skills.at(m.id)));
    const auto now = std::int64_t(p.world.now);
    auto& end = own.cooldowns[m.id];
    // A skill that was not used before has the end 0. With now at 1000 and a time of 600 the end
    // becomes 1600, and the skill is refused at 1599 but works again at 1600.
    if (buff == 0 || end > now) refuse(Code::Impossible);
    end = now + skillRow(m.id).time;
    addBuff(p, buff);
    return PlayerSkillUseRsp{m.id, end};
  });
  answer<PlayerBuffInfoReq>([](Player& p, auto&) {
    PlayerBuffInfoRsp all;
    for (const auto& [type, buff] : p.get<Commander>().buffs) all.buffList.push_back(buff);
    return all;
  });
  due(buffEnds, [](Player& p, std::int64_t type) {
    auto& buffs = p.get<Commander>().buffs;
    p.push(PlayerBuffRemoveNotify{buffs.at(std::int32_t(type)).id});
    buffs.erase(std::int32_t(type));
  });
}

// Fills the three counts that all messages about talents carry.
template <class Message>
Message withPoints(Player& p, Message message) {
  const auto& levels = p.get<Commander>().talents;
  message.dbPoint = pointsLeft(TroopPoints, levels, p.role);
  message.weaponPoint = pointsLeft(UnitPoints, levels, p.role);
  message.tupoPoint = pointsLeft(TreePoints, levels, p.role);
  return message;
}

void answerTalents() {
  answer<TalentInfoReq>([](Player& p, auto&) {
    const auto& own = p.get<Commander>();
    TalentInfoRsp all{.state = own.resetCosts};
    for (const auto& [talent, level] : own.talents) all.list.push_back({talent, level});
    return withPoints(p, all);
  });
  answer<TalentAddPointReq>([](Player& p, auto& m) {
    if (!config<RoleTianfuCfg>().find(m.id)) refuse(Code::Impossible);
    auto& levels = p.get<Commander>().talents;
    auto& level = levels[m.id];
    // A talent goes up by no more than the points left for it and the levels left to MaxLv: with 7
    // points and 3 levels missing, 3 is the most.
    if (m.point < 1 ||
        m.point > std::min(pointsLeft(pointsFor(m.id), levels, p.role), MaxLv - level))
      refuse(Code::Impossible);
    // Only the difference is added to daiBing, so this must run before the level is raised;
    // afterwards both terms would shift.
    if (m.id == TroopTalent) p.role.daiBing += talentTroops(level + m.point) - talentTroops(level);
    level += m.point;
    return withPoints(p, TalentAddPointRsp{m.id, level});
  });
  answer<TalentResetReq>([](Player& p, auto& m) {
    auto& own = p.get<Commander>();
    const auto before = own.talents.size();
    resetTalents(own.talents, TalentTree(m.resetType != 0));
    // A smaller map is the sign that talents were removed. Such a reset is free as long as
    // resetCosts is false, and turns it true below; one that removes nothing costs nothing and
    // leaves it as it was.
    const bool reset = own.talents.size() < before;
    if (reset && own.resetCosts)
      pay(p, needsOf({{GameDef::ITEM_GOLD, config<RoleTianfuCfg>().find(TroopTalent)->resetcost}}));
    own.resetCosts |= reset;
    return withPoints(p, TalentResetRsp{reset, m.resetType});
  });
  changed<Role>([](Player& p, const Role& before) {
    if (levelOf(before) != levelOf(p.role)) p.push(withPoints(p, TalentStatusNotify{}));
  });
}

std::int64_t powerOf(const Commander& own) {
  std::int64_t sum = 0;
  for (const auto& [id, skill] : own.skills) sum += kite::powerOf(bonusesOf(skill));
  for (const auto& [talent, level] : own.talents) sum += kite::powerOf(talentBonus(talent, level));
  return sum;
}

}  // namespace

void addBuff(Player& p, std::int32_t buffId) {
  const auto* row = config<BuffCfg>().find(buffId);
  if (!row) refuse(Code::Impossible);
  const PlayerBuff buff{buffId, std::int64_t(p.world.now) + row->time};
  // There is one buff for each fugai_type: a new one takes the place of a buff of the same type.
  p.get<Commander>().buffs[row->fugai_type] = buff;
  p.later(double(row->time), buffEnds, row->fugai_type);
  p.push(PlayerBuffAddNotify{buff});
}

const Feature commander([] {
  addsPower([](const State& role) { return powerOf(role.get<Commander>()); });
  answerSkills();
  answerUse();
  answerTalents();
});

}  // namespace server
