// Donations, and the buildings and technologies that they pay for.
#include "kite/rule/bag/item.h"
#include "server/activity/run.h"
#include "server/armory/unit_bonus.h"
#include "server/bag/bag.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/pay.h"
#include "server/service/mail.h"
#include "server/world/marches.h"

namespace server {
namespace {

using namespace GameDef;

// Pays for a donation, which must be the next one of its type today. Returns the count of that
// type.
std::int32_t donate(Player& p, const JuanXianCfg* row,
                    std::map<std::int32_t, std::int32_t>& counters) {
  if (!row) refuse(Code::Impossible);
  // With two donations of the type made today, only the row whose cishu is 3 passes; repeating or
  // skipping one is refused.
  if (row->cishu != ++counters[row->leixing]) refuse(Code::CorpsLimitToday);
  take(p, row->cost.id, row->cost.count);
  earnContribution(p, row->gongxian);
  did(p, Deed::CorpsDonated);
  return row->cishu;
}

// Does not send the new record; the callers do, so that donateAll sends it once for many
// donations.
CorpsLvDonateRsp donateToCorps(Player& p, const JuanXianCfg* row) {
  Corps& corps = changeCorps(p);
  auto& today = ofToday<CorpsDay>(p);
  const auto times = donate(p, row, today.levelDonations);
  // Collects until the player's client asks for the announcement, so that a run of donations makes
  // one piece of news.
  today.unannounced += row->gongxian;
  return {corps.construction += row->points, row->leixing, times};
}

CorpsDonateRsp donateAll(Player& p, const CorpsDonateReq& m) {
  // A reference to the very counters that donateToCorps raises, so the loop below moves on to the
  // next donation each time.
  auto& done = ofToday<CorpsDay>(p).levelDonations;
  CorpsDonateRsp earned;
  for (const auto type : donationTypes(DonateFor::Level)) {
    while (const auto* next = nextDonation(DonateFor::Level, type, done[type])) {
      // Type 0 means all types, but leaves out donations paid in gold; those are made only when
      // their type is asked for.
      const bool isMeant = m.donateType == 0 ? next->cost.id != ITEM_GOLD : m.donateType == type;
      // Checks the means beforehand, so that running short ends this type and the loop goes on to
      // the next one.
      if (!isMeant || owned(p, NeedKind::Item, next->cost.id) < next->cost.count) break;
      donateToCorps(p, next);
      earned.gongXian += next->gongxian;
    }
  }
  if (earned.gongXian == 0) refuse(Code::NothingToDonate);
  p.push(CorpsLvDonateInfoRsp{countersOf(done)});
  tellRecord(p.world, corpsOf(p));
  return earned;
}

CorpsTechInfoRsp techInfo(Player& p) {
  const Corps& corps = corpsOf(p);
  CorpsTechInfoRsp info{corps.level(TechHall), {}, countersOf(ofToday<CorpsDay>(p).techDonations)};
  for (const auto& [id, tech] : corps.techs) info.techInfoList.push_back(tech);
  return info;
}

void tellTechs(World& world, const Corps& corps) {
  // Built anew for each member, since the info includes that member's own donations of today.
  tellEach(world, corps, [](Player& member) { member.push(techInfo(member)); });
}

CorpsLvUpRsp raiseHall(Player& p, const CorpsLvUpReq& m) {
  Corps& corps = changeCorps(p, CORPS_POS_2);
  const auto level = corps.level(m.buildType);
  // The request names the level it wants. If two officers both ask for 5 at level 4, the first
  // gets it and the second is refused rather than paying for level 6.
  if (m.lv != level + 1) refuse(Code::SomebodyWasFaster);
  const auto cost = corpsUpgradeCost(m.buildType, level);
  if (!cost) refuse(Code::CorpsTopLevel);
  // No other hall may rise above the level of the corps itself.
  if (m.buildType != CorpsHall && level >= corps.level()) refuse(Code::CorpsLevelTooLow);
  if (corps.construction < *cost) refuse(Code::NoConstruction);
  corps.construction -= *cost;
  corps.halls[m.buildType] = level + 1;
  // The news ids follow the order of the halls, beginning with the corps hall.
  addCorpsNews(p.world, corps.id, NewsHallRaised + m.buildType - CorpsHall,
               {std::to_string(level + 1)});
  if (m.buildType == CorpsHall) {
    tellCorps(p.world, corps, CorpsLvNotify{level + 1});
    tellActivities(p.world);  // some have goals for this level
  }
  if (m.buildType == TechHall) tellTechs(p.world, corps);
  tellRecord(p.world, corps);
  return {m.buildType, level + 1, corps.construction};
}

CorpsTechDonateRsp donateToTech(Player& p, const CorpsTechDonateReq& m) {
  Corps& corps = changeCorps(p);
  auto& tech = corps.techs[m.techId];
  const auto* next = techLevelCfg(m.techId, tech.lv + 1);
  if (!next) refuse(Code::CorpsTopLevel);
  if (tech.lv >= corps.level(TechHall)) refuse(Code::TechHallTooLow);
  // The technology row is used as a JuanXianCfg so that donate serves both kinds, each with
  // counters of its own.
  const JuanXianCfg* row = config<KeJiJuanXianCfg>().find(m.cfgKey);
  const auto times = donate(p, row, ofToday<CorpsDay>(p).techDonations);
  tech.id = m.techId;
  tech.curVal += row->points;
  // What exceeds the need is kept: with 100 needed, 90 there and 30 donated, the next level starts
  // at 20. One donation raises at most one level.
  if (tech.curVal >= next->points) {
    tech = {m.techId, tech.lv + 1, tech.curVal - next->points};
    addCorpsNews(p.world, corps.id, NewsTechRaised,
                 {p.role.jueSeMing, MailArgument::text(next->nameInNews()).encoded,
                  std::to_string(tech.lv)});
    // Technologies add to the members' units and loads, so a new level has to reach them all.
    refreshMembers(p.world, corps);
  }
  tellTechs(p.world, corps);
  return {m.techId, tech.lv, tech.curVal, row->leixing, times};
}

const Feature growth([] {
  answer<CorpsLvDonateInfoReq>([](Player& p, auto&) {
    return CorpsLvDonateInfoRsp{countersOf(ofToday<CorpsDay>(p).levelDonations)};
  });
  answer<CorpsLvDonateReq>([](Player& p, auto& m) {
    const auto made = donateToCorps(p, config<JuanXianCfg>().find(m.key));
    tellRecord(p.world, corpsOf(p));
    return made;
  });
  answer<CorpsDonateReq>(donateAll);
  answer<CorpsDonateAnnReq>([](Player& p, auto& m) {
    // The client names the amount, but no more than was really collected is announced. With 50
    // collected and 30 named the news says 30, and the remaining 20 are dropped.
    const auto earned = std::min(m.value, std::exchange(ofToday<CorpsDay>(p).unannounced, 0));
    if (earned > 0 && p.role.junTuanId != 0)
      addCorpsNews(p.world, p.role.junTuanId, NewsDonated,
                   {p.role.jueSeMing, std::to_string(earned)});
  });
  answer<CorpsLvUpReq>(raiseHall);
  answer<CorpsTechInfoReq>([](Player& p, auto&) { return techInfo(p); });
  answer<CorpsTechDonateReq>(donateToTech);
  addsToMarches([](const State& role, auto&, auto&, Cargo& cargo) {
    // The bonus is in ten-thousandths: 500 adds 0.05 to the rate.
    cargo.rate += double(corpsBonus(role, TechLoad)) / 10000;
  });
  addsToUnits(
      [](const State& role, auto&, auto& sum) { addCorpsTechs(sum, role.get<CorpsLife>().techs); });
});

}  // namespace
}  // namespace server
