/*
 * Runs the training camp, where a player fights through the waves of a stage for experience and
 * items. A wave takes three requests in order: the attack fixes its damage and its end, the kill
 * checks both and pays, and the end of the wave moves on. Experience buys skill levels and
 * talents. Items gather in a list until the player collects them. CampProgress holds all of this
 * between requests.
 */
#include "kite/rule/officer/camp.h"

#include "kite/message/bag/bag.h"
#include "kite/message/officer/officer.h"
#include "kite/rule/common.h"
#include "server/answer.h"
#include "server/bag/bag.h"

namespace server {

struct CampProgress {
  HunterInfoRsp info;
  // Limits the items only. Experience is still earned when the day's items are used up.
  std::int64_t itemsToday = 0;
  // The fight for the present wave.
  double endsAt = 0;
  // What the announced attack will have done by its end, computed when it begins.
  std::int64_t damage = 0;
  bool isWon = false;

  // Forgets the last fight, so damage or a victory from one wave can't be used in the next.
  void startWave(std::int32_t stage, std::int32_t wave) {
    info.few = stage;
    info.wave = wave;
    damage = 0;
    isWon = false;
  }
};

namespace {

// Refuses rather than letting the experience go below zero, and returns the amount so that the
// answer can show it.
std::int64_t spend(HunterInfoRsp& info, std::int64_t experience) {
  if (info.exp < experience) refuse(Code::NoCampExperience);
  info.exp -= experience;
  return experience;
}

HunterKillMonsterRsp kill(Player& p, const HunterKillMonsterReq& m) {
  constexpr double clockSlack = 0.5;  // seconds by which the client's timer may be early
  auto& camp = p.get<CampProgress>();
  const auto* target = getMonsterInfo(camp.info.few, camp.info.wave);
  // The named monster must be the one of the present wave, the attack strong enough, and its time
  // over. The target is tested first because a wave may have none.
  if (!target || target->id != m.monsterId || camp.damage < target->hp ||
      p.world.now + clockSlack < camp.endsAt)
    refuse(Code::Impossible);
  // One attack pays for one kill. The next kill needs a new attack.
  camp.damage = 0;
  // A client that was closed before it ended the wave fights once more, for nothing.
  if (std::exchange(camp.isWon, true)) return {};
  camp.info.exp += target->exp;

  HunterKillMonsterRsp answer{target->exp};
  // With 5 items as the reward and 3 left for today, the player gets 3. With none left, the answer
  // holds the experience alone.
  const auto count = std::min(target->reward.count, commonCfg("campDailyItems") - camp.itemsToday);
  if (count <= 0) return answer;
  camp.itemsToday += count;
  auto& waiting = camp.info.itemList;
  // Items of the same id are merged into one entry, so the list grows with the kinds of items and
  // not with the kills.
  const auto same = std::ranges::find(waiting, target->reward.id, &ItemCount::id);
  (same != waiting.end() ? *same : waiting.emplace_back(ItemCount{target->reward.id, 0})).count +=
      count;
  answer.itemList = {{target->reward.id, count}};
  return answer;
}

// A defeat and the last victory both lead back to the first wave of the stage.
HunterWaveEndRsp endWave(Player& p, const HunterWaveEndReq& m) {
  auto& camp = p.get<CampProgress>();
  auto& info = camp.info;
  const bool won = m.result == 1;
  // A victory counts only after a kill in this wave. A defeat needs no proof, as it gains nothing.
  if (m.few != info.few || m.wave != info.wave || (won && !camp.isWon)) refuse(Code::Impossible);
  const bool cleared = won && info.wave == getMonsterCount(info.few);
  // Paid only for the highest open stage, so once for each stage. It must be computed before the
  // next line opens another one.
  const std::int64_t bonus = cleared && info.lv == info.few ? getMaxHp(info.few) / 2 : 0;
  if (cleared) info.lv = std::max(info.lv, info.few + 1);
  info.exp += bonus;
  // In a stage of 10 waves, a victory in wave 4 leads to wave 5, and one in wave 10 to wave 1 with
  // the next stage open.
  camp.startWave(info.few, won && !cleared ? info.wave + 1 : 1);
  return {info.few, info.wave, info.lv, bonus};
}

const Feature trainingCamp([] {
  due("day", [](Player& p, auto) { p.get<CampProgress>().itemsToday = 0; });
  answer<HunterInfoReq>([](Player& p, auto&) { return p.read<CampProgress>().info; });
  answer<HunterAsstAttackReq>([](Player& p, auto& m) {
    if (m.attTime < 1 || m.attTime > campFightSeconds) refuse(Code::Impossible);
    auto& camp = p.get<CampProgress>();
    camp.endsAt = p.world.now + m.attTime;
    // An attack of 10 seconds at 30 damage a second is entered as 300 at once. The kill can't use
    // it before endsAt.
    camp.damage = m.attTime * getDps1AndDps2(camp.info).both();
    return HunterAsstAttackRsp{};
  });
  answer<HunterKillMonsterReq>(kill);
  answer<HunterWaveEndReq>(endWave);
  answer<HunterChallengeReq>([](Player& p, auto&) {
    auto& camp = p.get<CampProgress>();
    const auto next = camp.info.few + 1;
    // The next stage must have been opened by clearing the present one, and must have waves at
    // all. After the last stage there are none.
    if (camp.info.lv < next || getMonsterCount(next) == 0) refuse(Code::Impossible);
    camp.startWave(next, 1);
    return HunterChallengeRsp{next, 1};
  });
  answer<HunterSkillUpReq>([](Player& p, auto& m) {
    auto& info = p.get<CampProgress>().info;
    // The rows are numbered by level, so a skill at level 4 needs row 5. Without that row the
    // skill is at its highest.
    const auto* next = config<XunLianYing_JiNengShengJiCfg>().find(campSkillLevel(info, m.id) + 1);
    if (!next || !config<XunLianYing_JiNengCfg>().find(m.id)) refuse(Code::Impossible);
    setCampSkillLevel(info, m.id, next->id);
    return HunterSkillUpRsp{spend(info, next->exp), m.id, next->id};
  });
  answer<HunterTalentActReq>([](Player& p, auto& m) {
    auto& info = p.get<CampProgress>().info;
    const auto* talent = config<TianFuCfg>().find(m.id);
    if (!talent || hasCampTalent(info, m.id)) refuse(Code::Impossible);
    info.talentList.push_back(m.id);
    return HunterTalentActRsp{spend(info, talent->exp), m.id};
  });
  answer<HunterItemReq>([](Player& p, auto&) {
    HunterItemRsp waiting;
    for (const auto& item : p.read<CampProgress>().info.itemList) waiting.count += item.count;
    return waiting;
  });
  answer<HunterPanelReq>([](Player& p, auto&) {
    // The list is emptied as it is read, so a second request finds nothing to give.
    for (const auto& [id, count] : std::exchange(p.get<CampProgress>().info.itemList, {}))
      give(p, id, count);
    return HunterPanelRsp{};
  });
});

}  // namespace
}  // namespace server
