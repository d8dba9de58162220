/*
 * Keeps the officers who serve a player and answers the requests to list, recruit and raise them,
 * adding their ratings to the role's power. Each request that raises something checks its limit,
 * pays for the next step and then writes to the record in Officers::serving.
 */
#include "server/officers.h"

#include "kite/rule/item.h"
#include "kite/rule/officer.h"
#include "kite/rule/role.h"
#include "server/answer.h"
#include "server/pay.h"

namespace server {
namespace {

std::int64_t powerOf(const Officers& officers) {
  std::int64_t sum = 0;
  // A record for which officerView() gives nothing adds no power.
  for (const auto& [id, info] : officers.serving)
    if (const auto officer = officerView(info)) sum += ratingOf(*officer);
  return sum;
}

}  // namespace

const Feature officers([] {
  addsPower([](const State& role) { return powerOf(role.get<Officers>()); });
  answer<GeneralInfoReq>([](Player& p, auto&) {
    GeneralInfoRsp all;
    for (const auto& [id, info] : p.get<Officers>().serving) all.infoList.push_back(info);
    return all;
  });
  answer<GeneralRecruitReq>([](Player& p, auto& m) {
    auto& serving = p.get<Officers>().serving;
    const auto officer = newOfficer(m.id);
    if (!officer || serving.contains(m.id)) refuse(Code::Impossible);
    const auto& cfg = *officer->cfg;
    if (levelOf(p.role) < gateOf(LevelGate::Officer, m.id)) refuse(Code::LevelTooLow);
    if (m.type == std::int32_t(RecruitFor::Gold)) {
      // A row without a gold price cannot be bought; otherwise he would cost nothing.
      if (cfg.jinbicost <= 0) refuse(Code::Impossible);
      pay(p, needsOf({{GameDef::ITEM_GOLD, cfg.jinbicost}}));
    } else {
      // Lets missing() compare the conditions with what the player has, without taking anything.
      const auto has = [&](auto kind, auto id) { return owned(p, kind, id); };
      if (!missing(recruitConditions(cfg), has).empty()) refuse(Code::NotReady);
      pay(p, needsOf(cfg.xiaohao));
    }
    serving[m.id] = officer->info;
    serving[m.id].type = m.type;
    return GeneralRecruitRsp{m.id, m.type, officer->info.qual};
  });
  answer<GeneralUpgradeReq>([](Player& p, auto& m) {
    // A reference into the record, so the increment after the payment is what stores the new
    // level. at() throws if the officer does not serve.
    auto& lv = p.get<Officers>().serving.at(m.id).lv;
    if (lv >= highestOfficerLevel()) refuse(Code::Impossible);
    pay(p, levelPrice(lv + 1));
    return GeneralUpgradeRsp{m.id, ++lv};
  });
  answer<GeneralUpQualReq>([](Player& p, auto& m) {
    auto& qual = p.get<Officers>().serving.at(m.id).qual;
    if (qual >= GENERAL_MAX_QUALITY) refuse(Code::Impossible);
    pay(p, qualityPrice(qual + 1));
    return GeneralUpQualRsp{m.id, ++qual};
  });
  answer<GeneralUpSkillReq>([](Player& p, auto& m) {
    auto& officer = p.get<Officers>().serving.at(m.id);
    for (const auto& skill : skillsOf(officerView(officer).value())) {
      if (skill.pos != m.skillId) continue;
      // The lower limit decides: with a top of 10 and a limit of 6 for the quality, a skill at
      // level 6 is refused.
      if (skill.lv >= std::min(skill.top, skillLimit(officer.qual))) refuse(Code::Impossible);
      pay(p, skillPrice(skill));
      learn(officer, skill.pos, skill.lv + 1);
      return GeneralUpSkillRsp{m.id, skill.pos, skill.lv + 1};
    }
    // No skill of the officer has the requested position.
    refuse(Code::Impossible);
  });
});

}  // namespace server
