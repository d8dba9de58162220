/*
 * Runs a timed fight against a camp monster as a chain of requests and answers. startFight asks
 * the server to begin, rspAsstAttack starts the clock, finishFight judges the outcome from time
 * and damage, and the answer to the wave end clears the fight. A kill goes through rspKillMonster
 * first, a defeat straight to the wave end. The optional fight in the session links these steps,
 * and its startedAt and isOver tell which answer is awaited.
 */
#include "kite/manager/officer/training_camp.h"

#include "kite/core/clock.h"
#include "kite/core/sum.h"
#include "kite/event/event_name.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/rule/officer/camp.h"
#include "kite/rule/rates.h"

namespace kite {

void TrainingCamp::registerAll() {
  auto& info = _session->info;
  const auto takeWave = [&info](auto& answer) {
    info.few = answer.few;
    info.wave = answer.wave;
  };
  on<HunterInfoRsp>(keep(info));
  on<HunterAsstAttackRsp>(&TrainingCamp::rspAsstAttack);
  on<HunterKillMonsterRsp>(&TrainingCamp::rspKillMonster);
  on<HunterWaveEndRsp>(takeWave, set(info.lv, &HunterWaveEndRsp::lv), [this](auto& answer) {
    addFitted(_session->info.exp, answer.addExp);
    endFight();
  });
  on<HunterChallengeRsp>(takeWave);
  on<HunterSkillUpRsp>([&info](auto& answer) {
    addFitted(info.exp, -double(answer.subExp));
    setCampSkillLevel(info, answer.id, answer.lv);
  });
  on<HunterTalentActRsp>([&info](auto& answer) {
    addFitted(info.exp, -double(answer.subExp));
    // The cost is booked in either case, but a talent already in the list must not enter it twice.
    if (!hasCampTalent(info, answer.id)) info.talentList.push_back(answer.id);
  });
  on<HunterItemRsp>(set(_session->itemCount, &HunterItemRsp::count));
  on<HunterPanelRsp>([this] { _session->itemCount = 0; }, received());
  // While the timer runs no request of the fight is open, so the refusal is about something else.
  on<EventName::REQUEST_REFUSED>([this] {
    const auto& fight = _session->fight;
    if (fight && (!fight->startedAt || fight->isOver)) endFight();
  });
}

void TrainingCamp::startFight() {
  const auto& info = _session->info;
  const auto* target = getMonsterInfo(info.few, info.wave);
  if (!target || _session->fight) return;
  const auto damage = getDps1AndDps2(info).both();
  // Rounded up so that the time suffices: 1000 hp at 300 a second takes 4 seconds and 1200 damage,
  // while 3 seconds would give 900 and finishFight would count a defeat. The upper bound is what
  // lets a strong monster survive.
  const auto seconds = std::int32_t(
      std::clamp<std::int64_t>(divided(target->hp, damage, Round::Up), 1, campFightSeconds));
  if (request(HunterAsstAttackReq{seconds})) _session->fight = Fight{target->id, seconds, damage};
}

void TrainingCamp::rspAsstAttack() {
  auto& fight = _session->fight;
  if (!fight || fight->startedAt) return;
  fight->startedAt = getTimerS();
  // A timer would stand still while the phone sleeps.
  const auto look = [this, end = *fight->startedAt + fight->seconds] {
    const bool isOver = getTimerS() >= end;
    if (isOver) finishFight();
    return isOver;
  };
  addCaller("fight", look, 0, 0);
  dispatchEvent(EventName::CAMP_FIGHT_CHANGE{});
}

void TrainingCamp::finishFight() {
  auto& fight = _session->fight;
  if (!fight) return;
  // Set before the requests below, so that a refusal of either one ends the fight instead of
  // leaving it stuck.
  fight->isOver = true;
  const auto* target = config<XunLianYing_MonsterCfg>().find(fight->monsterId);
  if (target && fight->seconds * fight->damagePerSecond >= target->hp) {
    request(HunterKillMonsterReq{target->id});
  } else {
    showTip("camp_lost");
    request(HunterWaveEndReq{_session->info.few, _session->info.wave, 0});
  }
}

void TrainingCamp::rspKillMonster(HunterKillMonsterRsp& answer) {
  addFitted(_session->info.exp, answer.addExp);
  // Only the first item of the reward is counted towards the amount waiting.
  if (!answer.itemList.empty()) addFitted(_session->itemCount, answer.itemList.front().count);
  if (!_session->fight) return;
  showTip("camp_won", answer.addExp);
  request(HunterWaveEndReq{_session->info.few, _session->info.wave, 1});
}

void TrainingCamp::endFight() {
  // Cleared before the event, so that listeners asking getFight find none.
  _session->fight.reset();
  removeCaller("fight");
  dispatchEvent(EventName::CAMP_FIGHT_CHANGE{});
}

}  // namespace kite
