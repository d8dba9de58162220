/*
 * Answers the requests that recruit, raise and post officers, and adds what officers give to the
 * power, units and costs of the role. A request finds its officer in Officers::serving, passes its
 * checks, pays, and only then changes the record. Quality and post change through change(), which
 * keeps the role's prosperity in step, while new officers enter through enlist(), whether they
 * were recruited or came as a card. Beside the serving officers lies one record of merit, so a
 * single officer at a time can work toward the final promotion.
 */
#include "server/officer/officers.h"

#include "kite/rule/activity/recharge/ids.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/commander/prosperity.h"
#include "kite/rule/common.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/officer/adjutant.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/role/gates.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/mall.h"
#include "server/activity/bonuses.h"
#include "server/activity/run.h"
#include "server/answer.h"
#include "server/armory/unit_bonus.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/commander/breakthroughs.h"
#include "server/deeds.h"
#include "server/officer/adjutants.h"
#include "server/pay.h"
#include "server/rows.h"
#include "server/service/mail.h"

namespace server {
namespace {

std::int64_t powerOf(const Officers& officers) {
  std::int64_t sum = 0;
  for (const auto& [id, info] : officers.serving)
    if (const auto officer = officerView(info)) sum += ratingOf(*officer);
  return sum;
}

// The reference points into the stored map, so whatever a caller changes through it is kept.
GeneralInfo& held(Player& p, std::int32_t id) { return required(p.get<Officers>().serving, id); }
OfficerView viewOf(const GeneralInfo& info) {
  const auto officer = officerView(info);
  if (!officer) refuse(Code::Impossible);
  return *officer;
}

// Changes an officer's quality or post, and with it the prosperity of the base.
void change(Player& p, GeneralInfo& info, std::int32_t GeneralInfo::* field, std::int32_t value) {
  // Reads info afresh at each call, so the same formula gives the prosperity before and after the
  // change. The share of the post counts only while status is not 0.
  const auto brings = [&] {
    const auto officer = viewOf(info);
    return prosperityOf(officer) + (info.status != 0 ? prosperityOfPost(officer) : 0);
  };
  // Must be taken before the field is set. An officer worth 100 and 20 more in his post brings
  // 120; if a promotion makes that 130 and 25, the role gains 35. Leaving a post gives a negative
  // difference.
  const auto before = brings();
  info.*field = value;
  gainProsperity(p.role, brings() - before);
}

// Sets no upper limit itself; the callers check the quality first, because the final promotion
// goes one step above GENERAL_MAX_QUALITY.
std::int32_t promote(Player& p, GeneralInfo& info) {
  change(p, info, &GeneralInfo::qual, info.qual + 1);
  did(p, Deed::OfficerPromoted, 1, info.id);
  return info.qual;
}

// Whoever has the post gives it up.
void appoint(Player& p, GeneralInfo& officer, std::int32_t buildId) {
  const auto& building = required(p.read<Base>().buildings, buildId);
  // An officer who already has a post must leave it before he can take another.
  if (building.lv < 1 || !config<RenMingCfg>().find(building.type) || officer.status != 0)
    refuse(Code::Impossible);
  // The former holder leaves before the new one enters, so a building has one officer at most. He
  // gets a notice of his own because the answer to the request names only the new officer.
  for (auto& [id, other] : p.get<Officers>().serving) {
    if (other.status != buildId) continue;
    change(p, other, &GeneralInfo::status, 0);
    p.push(GeneralStatusNotify{id, 0});
  }
  change(p, officer, &GeneralInfo::status, buildId);
  did(p, Deed::OfficerAppointed, 1, officer.id);
}

GeneralRecruitRsp enlist(Player& p, OfficerView officer, std::int32_t how) {
  auto& info = officer.info;
  info.type = how;
  // This would overwrite the record of an officer who already serves, so both callers make sure
  // that he does not.
  p.get<Officers>().serving[info.id] = info;
  gainProsperity(p.role, prosperityOf(officer));
  did(p, Deed::OfficerRecruited, 1, info.id);
  return {info.id, how, info.qual};
}

// What the skills give that list something for each of their levels.
template <class Entry>
std::vector<Entry> atPresentLevels(const State& role, std::vector<Entry> SkillCfg::* byLevel) {
  std::vector<Entry> all;
  for (const auto& [id, info] : role.get<Officers>().serving) {
    const auto officer = officerView(info);
    // A record without a view counts as having no skills. The lists start at level 1: a skill at
    // level 3 takes entry 2, and level 0 or a level beyond the end of the list adds nothing.
    for (const auto& skill : officer ? skillsOf(*officer) : std::vector<OfficerSkill>())
      if (const auto& list = skill.cfg->*byLevel; skill.lv > 0 && skill.lv <= std::ssize(list))
        all.push_back(list[std::size_t(skill.lv) - 1]);
  }
  return all;
}

// Goes through ofToday() and readToday(), which need the field `day`; with a new day `came` is
// false again.
struct CourierDay {
  std::int32_t day = 0;
  bool came = false;
};

void sendCouriers(Player& p) {
  constexpr std::int32_t courierMail = 601;
  std::vector<ItemCount> items;
  addItems(items, atPresentLevels(p.state(), &SkillCfg::chanchudaoju));
  // Without items the day is not marked, so a skill that is learned later can still bring the mail
  // at the next login of the same day.
  if (items.empty() || readToday<CourierDay>(p).came) return;
  ofToday<CourierDay>(p).came = true;
  sendMail(p, {.cfgId = courierMail, .items = items});
}

// The grade of the running promotion event; 0 while there is none.
std::int32_t eventGrade(Player& p) {
  const auto event = activitiesIn(p.world)(GameDef::YYHD_ACT_12168_ID);
  return event ? event->dangCi : 0;
}

// An officer who is ready for the final promotion when the event ends still is afterward.
void keepReady(Run& run) {
  auto& merit = run.p.get<Officers>().merit;
  // An id of 0 means that nobody is breaking through, and there is no officer to look up.
  if (merit.id == 0) return;
  const auto view = viewOf(held(run.p, merit.id));
  // The terms depend on the grade of the event. If they ask for 300 and jungong is 500, a merit of
  // 320 becomes 500, while 280 stays as it is.
  if (merit.value >= breakthroughTerms(view, eventGrade(run.p)).merit)
    merit.value = std::max(merit.value, view.cfg->jungong);
}

GeneralRecruitRsp recruit(Player& p, const GeneralRecruitReq& m) {
  auto& serving = p.get<Officers>().serving;
  const auto officer = newOfficer(m.id);
  if (!officer || serving.contains(m.id)) refuse(Code::Impossible);
  const auto& cfg = *officer->cfg;
  if (levelOf(p.role) < gateOf(LevelGate::Officer, m.id)) refuse(Code::LevelTooLow);
  if (m.type == std::int32_t(RecruitFor::Gold)) {
    // Without this check, a row that has no gold price would make the officer free.
    if (cfg.jinbicost <= 0) refuse(Code::Impossible);
    pay(p, needsOf({{GameDef::ITEM_GOLD, cfg.jinbicost}}));
  } else {
    // The conditions are only compared with what the player has; what is taken is the separate
    // list in xiaohao.
    const auto has = [&](auto kind, auto id) { return owned(p, kind, id); };
    if (!missing(recruitConditions(cfg), has).empty()) refuse(Code::NotReady);
    pay(p, needsOf(cfg.xiaohao));
  }
  return enlist(p, *officer, m.type);
}

GeneralUpQualRsp raiseQuality(Player& p, const GeneralUpQualReq& m) {
  auto& officer = held(p, m.id);
  // The step above this maximum is made by GeneralTuPoReq, for medals and merit.
  if (officer.qual >= GENERAL_MAX_QUALITY) refuse(Code::Impossible);
  // The price belongs to the quality to be reached: going from 3 to 4 pays the price of 4.
  payOfficerCost(p, qualityPrice(*viewOf(officer).cfg, officer.qual + 1), Pay::GoldForMissing);
  return {m.id, promote(p, officer)};
}

GeneralUpSkillRsp raiseSkill(Player& p, const GeneralUpSkillReq& m) {
  auto& officer = held(p, m.id);
  for (const auto& skill : skillsOf(viewOf(officer))) {
    if (skill.pos != m.skillId) continue;
    // Comes before the next check, which dereferences the next level without testing that there is
    // one.
    if (skill.lv >= skill.top) refuse(Code::Impossible);
    if (skill.lv >= skillLimit(officer.qual) || officer.qual < nextSkillLevel(skill)->pinzhi)
      refuse(Code::Impossible);
    const auto price = skillPrice(skill);
    // Gold may fill the gap only when skill books are what is missing; any other shortage is
    // refused.
    const bool mayBuy = areSkillBooks(missing(price, ownerOf(p)));
    payOfficerCost(p, price, mayBuy ? Pay::GoldForMissing : Pay::Items);
    learn(officer, skill.pos, skill.lv + 1);
    did(p, Deed::OfficerSkillRaised, 1, m.id);
    return {m.id, skill.pos, skill.lv + 1};
  }
  // Reached when the officer has no skill at the position that the request calls skillId.
  refuse(Code::Impossible);
}

GeneralAppointRsp changePost(Player& p, const GeneralAppointReq& m) {
  auto& officer = held(p, m.id);
  if (!viewOf(officer).isLogistics()) refuse(Code::Impossible);
  if (m.apType == std::int32_t(Appoint::ToPost)) {
    appoint(p, officer, m.buildId);
  } else {
    // Any other type means leaving the post. For an officer without one, the prosperity stays the
    // same.
    change(p, officer, &GeneralInfo::status, 0);
  }
  return {m.id, m.buildId, m.apType};
}

}  // namespace

static ItemCount medalsFor(const JunguanCfg& officer, std::int64_t cards) {
  // If the setting is 10, three cards become 30 medals.
  return {officer.shengpin_item, cards * commonCfg("junguanCardMedals")};
}

ItemCount asReceived(const Player& p, const ItemCount& goods) {
  const auto* officer = officerOfCard(goods.id);
  const bool serves = officer && p.read<Officers>().serving.contains(officer->id);
  return serves ? medalsFor(*officer, goods.count) : goods;
}

bool giveStaff(Player& p, std::int32_t itemId, std::int64_t count) {
  if (config<FuguanCfg>().find(itemId)) {
    giveAdjutants(p, itemId, count);
    return true;
  }
  const auto* row = officerOfCard(itemId);
  if (!row) return false;
  constexpr std::int32_t asPrize = 3;
  const auto officer = newOfficer(row->id);
  // Of three cards for an officer who does not serve yet, one enlists him and two become medals;
  // if he serves, all three do. A count of 0 enlists nobody, but the item is still reported as
  // handled.
  if (officer && count > 0 && !p.read<Officers>().serving.contains(row->id)) {
    p.push(enlist(p, *officer, asPrize));
    --count;
  }
  if (count > 0) giveAll(p, {medalsFor(*row, count)});
  return true;
}

void payOfficerCost(Player& p, const Needs& needs, Pay how) {
  const auto lacking = missing(needs, ownerOf(p));
  // This check comes before buyAndPay() so that the player is told of missing officer materials
  // rather than given the general code of pay().
  if (!lacking.empty() && (how == Pay::Items || !mallPrice(lacking)))
    refuse(Code::NoOfficerMaterials);
  buyAndPay(p, needs);
}

bool strengthens(std::int32_t officer, const WeaponFormation& troop) {
  const auto* row = config<JunguanCfg>().find(officer);
  // Whether an officer looks after the base follows from his row alone, so the view needs no
  // record of the player's.
  return row && (std::ranges::count(troop.generalUnitList, officer, &GeneralUnit::id) > 0 ||
                 OfficerView{row}.isLogistics());
}

std::int64_t effectOf(const State& role, const std::vector<GeneralUnit>& troop,
                      SkillEffect effect) {
  // Lessons may come with any skill, march speed and initiative only with the strategic one.
  const auto gives = [=](const OfficerView& officer) {
    return effect == FIGHT_EXPERIENCE ? skillEffect(officer, effect)
                                      : strategicEffect(officer, effect);
  };
  std::int64_t sum = 0;
  // Only officers who are in the troop and also serve count here; unlike in strengthens(), those
  // who look after the base get no exception.
  for (const auto& [id, info] : role.get<Officers>().serving)
    if (std::ranges::count(troop, id, &GeneralUnit::id) > 0)
      if (const auto officer = officerView(info)) sum += gives(*officer);
  return sum;
}

std::int64_t returnedCost(const State& role) {
  std::int64_t rate = 0;
  // The rates add up without a limit: 300 and 500 make 800, which is 8%.
  for (const auto each : atPresentLevels(role, &SkillCfg::fanxianshou_rate)) rate += each;
  return rate;
}

void earnMerit(Player& p) {
  auto& merit = p.get<Officers>().merit;
  // Merit stops at jungong: with 10 for a win and a limit of 500, 495 becomes 500. If merit.id has
  // no row, nothing is earned.
  if (const auto* row = config<JunguanCfg>().find(merit.id))
    merit.value = std::min(merit.value + commonCfg("jungongPerWin"), row->jungong);
}

const Feature officers([] {
  atLogin([](Player& p, auto&) { sendCouriers(p); });
  due("day", [](Player& p, auto) {
    // Players who are offline get theirs from the login handler instead.
    if (isOnline(p.world, p.id)) sendCouriers(p);
  });
  // setOfficerLevel OFFICER LEVEL; addMerit COUNT, for the officer who is breaking through
  command("setOfficerLevel", [](Player& p, auto& words) {
    p.push(GeneralUpgradeRsp{words.number(0), held(p, words.number(0)).lv = words.number(1, 1)});
  });
  command("addMerit",
          [](Player& p, auto& words) { p.get<Officers>().merit.value += words.number(0, 1); });
  // Whoever changes the merit need not send it: wins, the command, the end of the event and both
  // steps of the promotion are all noticed here.
  changed<Officers>([](Player& p, const Officers& before) {
    if (!sameFields(before.merit, p.read<Officers>().merit)) p.push(p.read<Officers>().merit);
  });
  addsPower([](const State& role) { return powerOf(role.get<Officers>()); });
  addsToUnits([](const State& role, auto& troop, auto& sum) {
    for (const auto& [id, info] : role.get<Officers>().serving) {
      if (!strengthens(id, troop)) continue;
      if (const auto officer = officerView(info)) addOfficer(sum, *officer, Leads::Yes);
    }
  });
  answer<GeneralInfoReq>([](Player& p, auto&) {
    GeneralInfoRsp all;
    for (const auto& [id, info] : p.read<Officers>().serving) all.infoList.push_back(info);
    // Sent separately because the answer lists only the officers.
    p.push(p.read<Officers>().merit);
    return all;
  });
  answer<GeneralRecruitReq>(recruit);
  answer<GeneralUpgradeReq>([](Player& p, auto& m) {
    auto& officer = held(p, m.id);
    // The cap rises with tuPoNum, which JuGuanTuPoReq increases.
    if (officer.lv >= levelCap(officer.tuPoNum)) refuse(Code::Impossible);
    pay(p, levelPrice(officer.lv + 1));
    did(p, Deed::OfficerUpgraded, 1, m.id);
    return GeneralUpgradeRsp{m.id, ++officer.lv};
  });
  answer<GeneralUpQualReq>(raiseQuality);
  answer<GeneralUpSkillReq>(raiseSkill);
  answer<GeneralAppointReq>(changePost);
});

const RulesRow promotionDays(GameDef::YYHD_ACT_12168_ID, {.playEnds = keepReady});

const Feature breakthroughs([] {
  answer<JuGuanTuPoReq>([](Player& p, auto& m) {
    auto& officer = held(p, m.id);
    const auto* next = levelBreakthrough(officer.tuPoNum + 1);
    // The officer must have used up his present cap, and a further breakthrough must exist, before
    // the next one opens more levels.
    if (!next || officer.lv < levelCap(officer.tuPoNum) ||
        !p.get<Breakthroughs>().isComplete(Chain::Officers))
      refuse(Code::Impossible);
    pay(p, needsOf(next->tupocost));
    return JuGuanTuPoRsp{m.id, ++officer.tuPoNum};
  });
  answer<GeneralTuPoReq>([](Player& p, auto& m) {
    auto& officer = held(p, m.id);
    auto& merit = p.get<Officers>().merit;
    const auto view = viewOf(officer);
    // The quality must be exactly the maximum. After the final promotion it is one higher, so the
    // same officer cannot start again.
    if (view.isLogistics() || officer.qual != GENERAL_MAX_QUALITY) refuse(Code::Impossible);
    // Worked out anew at each step: the medals follow the grade at the start, the merit the grade
    // at the finish.
    const auto terms = breakthroughTerms(view, eventGrade(p));
    if (m.type == std::int32_t(MeritStep::Start)) {
      if (merit.id != 0) refuse(Code::Impossible);
      payOfficerCost(p, needsOf({{view.cfg->shengpin_item, terms.medals}}));
      merit = {m.id, 0};
      return GeneralTuPoRsp{m.id, m.type, officer.qual};
    }
    if (m.type != std::int32_t(MeritStep::Finish) || merit.id != m.id || merit.value < terms.merit)
      refuse(Code::Impossible);
    // Frees the record so that another officer can start.
    merit = {};
    return GeneralTuPoRsp{m.id, m.type, promote(p, officer)};
  });
});

}  // namespace server
