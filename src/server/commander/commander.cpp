/*
 * Holds what the commander has learned, lets requests raise it, and turns it into power and unit
 * bonuses. Requests check, and where there is a price pay, before they raise a level. Used skills
 * put buffs on the player; addBuff sets a timer that calls endBuff when it fires. Bonuses are not
 * stored but computed from the same state when power, units or marches ask for them. Troop counts
 * are the exception: daiBing in the role is moved by the difference at each raise.
 */
#include "server/commander/commander.h"

#include "kite/rule/armory/energy_card.h"
#include "kite/rule/armory/unit_bonus.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/build/refit.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/common.h"
#include "kite/rule/role/role.h"
#include "server/activity/bonuses.h"
#include "server/answer.h"
#include "server/armory/energy_cards.h"
#include "server/armory/unit_bonus.h"
#include "server/bag/bag.h"
#include "server/commander/breakthroughs.h"
#include "server/deeds.h"
#include "server/pay.h"
#include "server/rows.h"
#include "server/world/map.h"
#include "server/world/marches.h"

namespace server {
namespace {

constexpr auto buffEnds = "buffEnds";

// Demands a row in both tables, so callers may read the XinPianSkillCfg row without a test, as
// ChipSkillActivateReq does.
const SkillCfg& skillRow(std::int32_t id) {
  const auto* row = config<SkillCfg>().find(id);
  if (!row || !config<XinPianSkillCfg>().find(id)) refuse(Code::Impossible);
  return *row;
}

// Creates the entry at first use and gives it its id, which the map's key alone would not put into
// the skill. The check comes first, so an unknown id leaves no entry.
ChipSkill& skillOf(Player& p, std::int32_t id) {
  skillRow(id);
  auto& skill = p.get<Commander>().skills[id];
  skill.id = id;
  return skill;
}

void payBooks(Player& p, const Needs& needs, Pay how) {
  if (how == Pay::GoldForMissing) return buyAndPay(p, needs);
  pay(p, needs);
}

void answerSkills() {
  answer<ChipSkillInfoReq>([](Player& p, auto&) {
    const auto& own = p.read<Commander>();
    ChipSkillInfoRsp all{.auraIdList = own.auras};
    for (const auto& [id, skill] : own.skills) all.skillInfoList.push_back(skill);
    for (const auto& [id, end] : own.cooldowns)
      all.cdList.push_back({std::uint32_t(id), std::uint32_t(end)});
    return all;
  });
  answer<ChipSkillActivateReq>([](Player& p, auto& m) {
    auto& skill = skillOf(p, m.id);
    const auto& costs = config<XinPianSkillCfg>().find(m.id)->newcost;
    // pos counts from 1: pos 1 pays the first cost.
    const auto& cost = required(costs, std::size_t(m.pos) - 1);
    if (hasChip(skill, m.pos)) refuse(Code::Impossible);
    pay(p, needsOf({cost}));
    setChip(skill, m.pos);
    did(p, Deed::ChipSet, 1, m.id);
    return ChipSkillActivateRsp{m.id, m.pos};
  });
  answer<ChipSkillUpgradeReq>([](Player& p, auto& m) {
    auto& skill = skillOf(p, m.id);
    const auto needs = nextLevelOf(skill);
    if (needs.empty() || needsChips(skill)) refuse(Code::Impossible);
    payBooks(p, needs, Pay(m.useType != 0));
    did(p, Deed::SkillRaised, 1, m.id);
    return ChipSkillUpgradeRsp{m.id, ++skill.lv};
  });
  answer<PlayerSkillResetReq>([](Player& p, auto&) {
    auto& own = p.get<Commander>();
    std::int64_t books = 0;
    // booksSpentOn must see each skill before its level goes to 0. The chips stay set.
    for (auto& [id, skill] : own.skills) {
      books += booksSpentOn(skill);
      skill.lv = 0;
    }
    if (books == 0) refuse(Code::Impossible);
    take(p, GameDef::ITEM_GOLD, commonCfg("cost_jinbi"));
    giveBack(p, {{GameDef::ITEM_SKILL, books}});
    own.cooldowns.clear();
    return PlayerSkillResetRsp{};
  });
  answer<CaptainUpgradeReq>([](Player& p, auto& m) {
    const auto needs =
        nextCommandLevel(p.role.tongShuai, activity::commandDiscount(activitiesIn(p.world)));
    if (needs.empty()) refuse(Code::Impossible);
    const auto how = Pay(m.type != 0);
    // The books are the last entry of needs. Too few of them is answered with 2 rather than
    // refused, unless gold may fill the gap.
    const auto& [kind, books, count] = needs.back();
    if (how == Pay::Items && owned(p, kind, books) < count) return CaptainUpgradeRsp{2};
    payBooks(p, needs, how);
    // Adds only the difference, as daiBing also holds troops from the talent: if the two levels
    // give 100 and 120, it grows by 20. Must run before tongShuai rises.
    p.role.daiBing += commandTroops(p.role.tongShuai + 1) - commandTroops(p.role.tongShuai);
    ++p.role.tongShuai;
    did(p, Deed::CommandRaised);
    return CaptainUpgradeRsp{1};
  });
}

void answerAuras() {
  answer<ChipAuraActivateReq>([](Player& p, auto& m) {
    const auto* aura = config<GuangHuanCfg>().find(m.id);
    auto& own = p.get<Commander>();
    if (!aura || std::ranges::count(own.auras, m.id) > 0) refuse(Code::Impossible);
    if (levelOf(p.role) < auraLevel) refuse(Code::LevelTooLow);
    if (needsChips(skillOf(p, skillThatOpens(Opens::Auras, aura->type)))) refuse(Code::Impossible);
    if (owned(p, NeedKind::Weapon, aura->bingzhong) < aura->shuliang) refuse(Code::TooFew);
    own.auras.push_back(m.id);  // the units stay
    return ChipAuraActivateRsp{m.id};
  });
  answer<ChipExInfoReq>([](Player& p, auto&) {
    ChipExInfoRsp all;
    for (const auto& [chip, level] : p.read<Commander>().modifications)
      all.infoList.push_back({chip, level});
    return all;
  });
  answer<ChipExUpgradeReq>([](Player& p, auto& m) {
    auto& levels = p.get<Commander>().modifications;
    // A chip without an entry starts at 0. m.lv must name the next level: at 2 only 3 is accepted,
    // so the same request sent twice does not pay twice.
    auto& level = levels[m.id];
    const auto needs = nextModification(m.id, level);
    if (needs.empty() || m.lv != level + 1 || !isModificationOpen(m.id, levels, levelOf(p.role)))
      refuse(Code::Impossible);
    pay(p, needs);
    return ChipExUpgradeRsp{m.id, ++level};
  });
}

void answerUse() {
  answer<PlayerSkillUseReq>([](Player& p, auto& m) {
    auto& own = p.get<Commander>();
    const auto buff = buffOf(m.id, levelOf(required(own.skills, m.id)));
    const auto now = std::int64_t(p.world.now);
    // A skill not used before gets an end of 0 here, which passes the test. With a time of 600,
    // use at 1000 blocks it until 1600; at 1600 itself it works again.
    auto& end = own.cooldowns[m.id];
    if (buff == 0 || end > now) refuse(Code::Impossible);
    if (buff == shieldBuff) checkOwnAttacks(p, WorldMap);
    end = now + skillRow(m.id).time;
    addBuff(p, buff);
    return PlayerSkillUseRsp{m.id, end};
  });
  answer<PlayerBuffInfoReq>([](Player& p, auto&) {
    PlayerBuffInfoRsp all;
    for (const auto& [type, buff] : p.read<Commander>().buffs) all.buffList.push_back(buff);
    return all;
  });
  due(buffEnds, [](Player& p, std::int64_t type) { endBuff(p, std::int32_t(type)); });
}

// Fills the three counts that all messages about talents carry.
template <class Message>
Message withPoints(Player& p, Message message) {
  // Reads the talents as they are now, so callers change levels first.
  const auto& levels = p.read<Commander>().talents;
  message.dbPoint = pointsLeft(TroopPoints, levels, p.role);
  message.weaponPoint = pointsLeft(UnitPoints, levels, p.role);
  message.tupoPoint = pointsLeft(TreePoints, levels, p.role);
  return message;
}

void answerTalents() {
  answer<TalentInfoReq>([](Player& p, auto&) {
    const auto& own = p.read<Commander>();
    TalentInfoRsp all{.state = own.resetCosts};
    for (const auto& [talent, level] : own.talents) all.list.push_back({talent, level});
    return withPoints(p, all);
  });
  answer<TalentAddPointReq>([](Player& p, auto& m) {
    auto& levels = p.get<Commander>().talents;
    if (!canRaiseTalent(m.id, levels, p.role)) refuse(Code::Impossible);
    if (m.id >= FirstOfTree && !p.get<Breakthroughs>().isComplete(Chain::Talents))
      refuse(Code::Impossible);
    auto& level = levels[m.id];
    // The lower of points left and levels left: with 5 points and a talent at 8 of 10, at most 2
    // can be added.
    const auto most =
        std::min(pointsLeft(pointsFor(m.id), levels, p.role), highestTalentLevel(m.id) - level);
    if (m.point < 1 || m.point > most) refuse(Code::Impossible);
    if (m.id == TroopTalent) p.role.daiBing += talentTroops(level + m.point) - talentTroops(level);
    level += m.point;
    did(p, Deed::TalentRaised, m.point, m.id);
    return withPoints(p, TalentAddPointRsp{m.id, level});
  });
  answer<TalentResetReq>([](Player& p, auto& m) {
    auto& own = p.get<Commander>();
    const auto before = own.talents.size();
    const auto tree = TalentTree(m.resetType != 0);
    resetTalents(own.talents, tree);
    // A smaller map is the sign that something was reset; otherwise no gold is taken and
    // resetCosts stays as it was.
    const bool reset = own.talents.size() < before;
    // The price uses resetCosts before the next line sets it; in the other order the first reset
    // would be priced as a later one.
    if (reset) take(p, GameDef::ITEM_GOLD, resetPrice(tree, own.resetCosts));
    own.resetCosts |= reset && tree == TalentTree::Units;
    return withPoints(p, TalentResetRsp{reset, m.resetType});
  });
  changed<Role>([](Player& p, const Role& before) {
    if (levelOf(before) != levelOf(p.role)) p.push(withPoints(p, TalentStatusNotify{}));
  });
}

// A buff counts while it lasts.
std::int64_t powerOf(const Commander& own, const Role& role) {
  // Troops from command and from the talent are added up first and weighted once: 100 and 20
  // troops at 3 each add 360.
  std::int64_t sum = 0, troops = commandTroops(role.tongShuai);
  for (const auto& [id, skill] : own.skills) sum += kite::powerOf(bonusesOf(skill));
  for (const auto& [type, buff] : own.buffs)
    if (const auto* row = config<BuffCfg>().find(buff.id)) sum += kite::powerOf(row->nature);
  for (const auto id : own.auras)
    if (const auto* aura = config<GuangHuanCfg>().find(id))
      sum += kite::powerOf(std::vector{ItemCount{aura->shuxing, aura->shuzhi}});
  for (const auto& [chip, level] : own.modifications)
    sum += kite::powerOf(modificationBonus(chip, level));
  for (const auto& [talent, level] : own.talents) {
    sum += kite::powerOf(talentBonus(talent, level));
    if (talent == TroopTalent) troops += talentTroops(level);
  }
  return sum + troops * commonCfg("powerOfTroop");
}

}  // namespace

void Commander::addTo(PropertySum& sum) const {
  for (const auto& [id, skill] : skills) addChipSkill(sum, skill);
  addTalents(sum, talents);
  for (const auto& [type, buff] : buffs) addBuffBonus(sum, buff.id);
  // A modification helps only the unit that its chip belongs to.
  if (const auto chip = chipOfUnit(sum.unit()); modifications.contains(chip))
    sum.add(modificationBonus(chip, modifications.at(chip)));
}

std::vector<const GuangHuanCfg*> Commander::aurasOf(const std::vector<WeaponUnit>& troop) const {
  std::vector<std::int32_t> units;
  for (const auto& placed : troop) units.push_back(placed.id);
  return troopAuras(units, [this](auto id) { return std::ranges::count(auras, id) > 0; });
}

void addBuff(Player& p, std::int32_t buffId) {
  const auto& row = requiredRow<BuffCfg>(buffId);
  auto& held = p.get<Commander>().buffs[row.fugai_type];
  const auto now = std::int64_t(p.world.now);
  // The same buff, still running, is prolonged from its end: with 300 seconds left and a time of
  // 600 it lasts 900. A lapsed or different one starts from now.
  const bool isRunning = held.id == buffId && held.time > now;
  held = {buffId, (isRunning ? held.time : now) + row.time};
  // Measured from the unrounded clock: at 100.7 with an end of 700 the delay is 599.3.
  p.later(double(held.time) - p.world.now, buffEnds, row.fugai_type);
  isRunning ? p.push(PlayerBuffChangeNotify{held}) : p.push(PlayerBuffAddNotify{held});
}

void endBuff(Player& p, std::int32_t coverageType) {
  const auto& held = p.read<Commander>().buffs;
  if (!held.contains(coverageType)) return;
  // Must precede the erase, since held refers to the map itself and the id would be gone.
  p.push(PlayerBuffRemoveNotify{held.at(coverageType).id});
  p.get<Commander>().buffs.erase(coverageType);
  // Matters for a buff that is ended before its time: a timer left behind could end the next buff
  // of this type early.
  p.cancel(buffEnds, coverageType);
}

const Feature commander([] {
  addsPower([](const State& role) { return powerOf(role.get<Commander>(), role.get<Role>()); });
  addsToUnits([](const State& role, auto& troop, auto& sum) {
    role.get<Commander>().addTo(sum);
    // Auras depend on the whole troop, so they are added here and not in addTo, which sees one
    // unit.
    for (const auto* aura : role.get<Commander>().aurasOf(troop.unitList))
      sum.addFraction(aura->shuxing,
                      auraValue(*aura, role.get<EnergyCards>().of(aura->bingzhong, auraBonus)));
  });
  addsToMarches([](const State& role, auto&, auto&, Cargo& cargo) {
    cargo.rate += talentLoadRate(role.get<Commander>().talents);
  });
  answerSkills();
  answerAuras();
  answerUse();
  answerTalents();
});

}  // namespace server
