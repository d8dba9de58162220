// The congress of each server. The votes of a day are counted at midnight, or when the congress is
// next needed.
#include "kite/message/corps/congress.h"

#include "kite/config/campaign/chapter.h"
#include "kite/config/commander/commander.h"
#include "kite/config/corps/congress.h"
#include "kite/core/find.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/campaign/chapter.h"
#include "server/bag/bag.h"
#include "server/commander/commander.h"
#include "server/corps/corps.h"
#include "server/duel.h"
#include "server/open_days.h"
#include "server/pay.h"
#include "server/rows.h"
#include "server/service/mail.h"
#include "server/service/unclaimed.h"
#include "server/troop/formations.h"

namespace server {
namespace {

using Right = GuohuiRightCfg;

// Votes and the president's rights are paid for with this item. Donations and a victory over the
// guard bring it in.
constexpr std::int32_t ballot = GameDef::ITEM_ID_27000419;
// Holds for each of the two logs on its own.
constexpr std::size_t mostEvents = 20;
constexpr std::int32_t appointedMail = 1408, dismissedMail = 1409, electedMail = 1415;
// The values go out to the clients within CongressEvent, so those in use must keep their numbers.
// RightUsed is set to 6 and leaves 5 free.
enum EventRow : std::int32_t { Elected = 1, Donated, Collected, Appointed, RightUsed = 6 };

// There is one for each server, under the server's id. Votes, offices and taxed belong to one day
// and start anew in congressOf(), while gems, cooldowns and both logs go on from day to day.
struct Congress {
  std::int32_t id = 0;  // the server
  // The day whose count has been held. Until congressOf() moves it on, all that is kept by day
  // still belongs to this one.
  std::int32_t day = 0;
  std::int64_t corpsId = 0;  // the governing one
  std::map<std::int64_t, std::int64_t> votes;
  // By office id. A vacant office has no entry, and nobody is meant to stand in two, since
  // officeOf() gives the first it finds.
  std::map<std::int32_t, RoleId> offices;
  std::vector<std::int32_t> taxed;                 // offices whose tax was collected today
  // The time from which the right can be used again. Entries stay after that time has passed.
  std::map<std::int32_t, std::int64_t> cooldowns;  // by right
  std::int64_t gems = 0;
  std::vector<CongressEvent> events, treasuryEvents;
};

// What one player has done on a day. The day field tells unclaimedSalary() whether a stored record
// is of the day in question or an older one.
struct CongressDay {
  std::int32_t day = 0;
  // How many times, by key of GuohuiDonateCfg.
  std::map<std::int32_t, std::int32_t> donations;
  // Donated since the player last had it announced. Several donations so become one line in the
  // treasury's log.
  std::int64_t unannounced = 0;  // gems
  bool collected = false, attacked = false;
};

// The newest entry stands first, so the one dropped at the end is the oldest. Callers join the
// parts of the content with "#".
void note(const World& world, std::vector<CongressEvent>& log, EventRow row, std::string content) {
  log.insert(log.begin(), {row, std::move(content), std::int64_t(world.now)});
  if (log.size() > mostEvents) log.pop_back();
}

// The strongest first. A corps that stand-ins lead has a vote for each of its levels.
std::vector<CongressCorps> candidates(const World& world, const Congress& congress) {
  std::vector<CongressCorps> list;
  for (const Corps& corps : world.all<Corps>()) {
    if (corps.server != congress.id) continue;
    const auto cast = congress.votes.contains(corps.id) ? congress.votes.at(corps.id) : 0;
    list.push_back({corps.id, corps.name,
                    cast + (isStandIn(chiefOf(world, corps)) ? corps.level() : 0),
                    corpsPower(world, corps)});
  }
  // Sorts by value1, then by value, both falling: 12 and 500 come before 12 and 400, and these
  // before 11 and 900. Corps equal in both keep the order of the loop. congressOf() takes the
  // first as the winner.
  std::ranges::stable_sort(list, std::greater(),
                           [](auto& one) { return std::pair(one.value1, one.value); });
  return list;
}

// A stand-in president fills the offices with members of the same corps, humans first. Any other
// keeps the officials when elected again.
void formGovernment(const World& world, Congress& congress, const Corps& corps,
                    const std::map<std::int32_t, RoleId>& before) {
  const auto president = chiefOf(world, corps);
  const auto former = before.find(presidentOffice);
  if (!isStandIn(president) && former != before.end() && former->second == president)
    congress.offices = before;
  congress.offices[presidentOffice] = president;
  note(world, congress.events, Elected, corps.name + "#" + playerLine(world, president).name);
  // A human president fills the vacant offices personally, through setOfficer().
  if (!isStandIn(president)) return;
  std::set<RoleId> members;
  for (const auto& seat : corps.members) members.insert(seat.roleId);
  // Without this the president could be drawn for a second office.
  members.erase(president);
  // Each member drawn leaves the set, so nobody is drawn twice. When the members run out, the
  // remaining offices stay vacant: three members for five offices leave two of them empty.
  for (const auto& office : config<GuohuiGuanzhiCfg>())
    if (office.id != presidentOffice && !members.empty())
      congress.offices[office.id] = members.extract(members.begin()).value();
}

// The office's salary for the day of the congress, if the player who held it could still claim it.
std::vector<ItemCount> unclaimedSalary(const Player& p, Congress& congress, std::int32_t office) {
  const auto& own = p.read<CongressDay>();
  const auto salary = requiredRow<GuohuiGuanzhiCfg>(office).tax;
  // Neither the office nor its holder may have been paid on the day of the congress. A collected
  // mark from any other day doesn't count, hence the comparison of days. The treasury must cover
  // the whole salary, as parts of it are not paid.
  if (contains(congress.taxed, office) || (own.day == congress.day && own.collected) ||
      congress.gems < salary || !wasThere(p, {congress.day, congress.day}))
    return {};
  // Office and treasury are settled here, so a second call for the same office yields nothing. The
  // player's own collected mark is left to the caller.
  congress.taxed.push_back(office);
  congress.gems -= salary;
  note(p.world, congress.treasuryEvents, Collected,
       p.role.jueSeMing + "#" + std::to_string(salary));
  return {{GameDef::ITEM_GEM, salary}};
}

// When the day has ended.
void mailSalaries(World& world, Congress& congress) {
  constexpr std::int32_t yesterdaysMail = 2101;
  // Goes by rising office id, and what is left in the treasury decides. With 100 gems and salaries
  // of 80, 30 and 20, the first and the third are paid.
  for (const auto& [id, holder] : congress.offices) {
    if (!isHuman(holder)) continue;
    Player p(world, holder);
    if (const auto salary = unclaimedSalary(p, congress, id); !salary.empty())
      sendMail(p, {.cfgId = yesterdaysMail, .items = salary});
  }
}

// Only to those who have another office than before.
void tellElected(World& world, const Congress& congress,
                 const std::map<std::int32_t, RoleId>& before) {
  for (const auto& [id, holder] : congress.offices) {
    const auto former = before.find(id);
    // Somebody who moved from office 2 to office 3 gets a letter, since office 3 had another
    // holder. Somebody who kept office 2 gets none.
    if (former == before.end() || former->second != holder)
      sendMail(
          world, holder,
          {electedMail, {world.all<Corps>().at(congress.corpsId).name, MailArgument::text(id)}});
  }
}

// The tabs of the congress show the same to everybody.
Topic congressWindow(const Player& p) { return {TopicKind::Congress, serverOf(p.state())}; }

// The opening day itself counts as open.
bool isOpen(const World& world) { return openDays(world) >= congressRules().GuohuiOpendayAnd; }

// Gives the congress of the player's server. The first call on a new day closes the old one: it
// pays outstanding salaries, counts the votes and forms the government. Later calls that day
// return at once. Code that needs today's offices or treasury must come through here, or it may
// see those of an earlier day.
Congress& congressOf(Player& p) {
  if (!isOpen(p.world)) refuse(Code::CongressClosed);
  auto& congress = p.world.all<Congress>().put(serverOf(p.state()));
  if (congress.day == dayOf(p.world)) return congress;
  // Must come first, while day, offices and taxed are still those of the day that has ended. It
  // also means that yesterday's salaries can't be paid out of today's gems.
  mailSalaries(p.world, congress);
  congress.day = dayOf(p.world);
  // The first votes are counted at the midnight after the opening.
  const bool isFirstDay = openDays(p.world) == congressRules().GuohuiOpendayAnd;
  const auto result = isFirstDay ? std::vector<CongressCorps>() : candidates(p.world, congress);
  // The list is sorted, so a first corps without votes means that no corps has any. Then nobody
  // governs, and the offices stay empty until the next count.
  congress.corpsId = result.empty() || result.front().value1 == 0 ? 0 : result.front().id;
  congress.votes.clear();
  // The old offices are kept aside, both for a president who is elected again and to see who needs
  // a letter.
  const auto before = std::exchange(congress.offices, {});
  congress.taxed.clear();
  // Comes once for each count, not for each day that has passed since the last one.
  congress.gems += congressRules().dailyGems;
  if (congress.corpsId != 0) {
    formGovernment(p.world, congress, p.world.all<Corps>().at(congress.corpsId), before);
    tellElected(p.world, congress, before);
  }
  return congress;
}

// Gives 0 for a player without office, which callers use as "none".
std::int32_t officeOf(const Congress& congress, RoleId id) {
  for (const auto& [office, holder] : congress.offices)
    if (holder == id) return office;
  return 0;
}

// Goes through congressOf(), so yesterday's president loses the right as soon as the new day has
// been counted.
Congress& asPresident(Player& p) {
  auto& congress = congressOf(p);
  if (officeOf(congress, p.id) != presidentOffice) refuse(Code::NotPresident);
  return congress;
}

// Refuses for a role that doesn't exist as well as for one from another server.
Player citizen(Player& p, RoleId id) {
  const State* state = findRole(p.world, id);
  if (!state || serverOf(*state) != serverOf(p.state())) refuse(Code::NoSuchCitizen);
  return {p.world, id};
}

std::int64_t ballotsOf(Player& p) { return owned(p, NeedKind::Item, ballot); }

void spendBallots(Player& p, std::int64_t count) {
  // A count below 1 needs its own check: -5 would pass the comparison with the ballots owned.
  if (count < 1 || ballotsOf(p) < count) refuse(Code::NoBallots);
  take(p, ballot, count);
}

// The answer is personal, since it holds the reader's own ballots and whether they have attacked
// today. It can't be built once for several players.
CongressInfoRsp infoOf(Player& p) {
  const auto& congress = congressOf(p);
  CongressInfoRsp info{.count = ballotsOf(p),
                       .electionTime = std::int64_t(timeOn(congress.day + 1)),
                       .pos = congressRules().pos,
                       .attacked = ofToday<CongressDay>(p).attacked,
                       .eventLit = congress.events};
  // The president stays in office, whatever becomes of their corps.
  info.corpsName = nameOfCorps(p.world, congress.corpsId);
  // Without a president the name stays empty.
  if (const auto held = congress.offices.find(presidentOffice); held != congress.offices.end())
    info.presidentName = playerLine(p.world, held->second).name;
  return info;
}

// Whoever looks at the congress reads it at once.
void noteForAll(Player& p, Congress& congress, EventRow row, std::string content) {
  note(p.world, congress.events, row, std::move(content));
  // Everyone watching gets an answer of their own, because infoOf() differs from player to player.
  for (const auto id : watching(p.world, congressWindow(p))) {
    Player reader(p.world, id);
    reader.push(infoOf(reader));
  }
}

CongressOffice officeLine(const World& world, std::int32_t office, RoleId holder) {
  const auto player = playerLine(world, holder);
  return {office, holder, player.name, player.looks};
}

// An office pays once a day, however often its holder changes.
bool hasCollectedTax(Player& p, const Congress& congress) {
  // The first half stops a player who moves to another office from being paid twice. The second
  // stops a successor from collecting what the predecessor already had. Without an office nothing
  // matches 0 in taxed.
  return ofToday<CongressDay>(p).collected ||
         std::ranges::count(congress.taxed, officeOf(congress, p.id)) > 0;
}

// Lets the client show whether a salary is waiting. It has to follow each change of office, as the
// answer depends on the office held now.
void tellTax(Player& p, const Congress& congress) {
  using Tax = CongressGetTaxNotify;
  p.push(Tax{officeOf(congress, p.id) == 0  ? Tax::NoOffice
             : hasCollectedTax(p, congress) ? Tax::Collected
                                            : Tax::Waiting});
}

CongressOfficerInfoRsp officersOf(const World& world, const Congress& congress) {
  CongressOfficerInfoRsp held;
  for (const auto& [office, holder] : congress.offices)
    held.list.push_back(officeLine(world, office, holder));
  return held;
}

// Type 0 appoints and any other type dismisses. An appointment to an office that is taken also
// dismisses its holder.
CongressSetOfficerRsp setOfficer(Player& p, const CongressSetOfficerReq& m) {
  auto& congress = asPresident(p);
  // The president comes from the election alone and can be neither appointed nor dismissed here.
  if (m.officeId == presidentOffice || !config<GuohuiGuanzhiCfg>().find(m.officeId))
    refuse(Code::Impossible);
  const auto line = officeLine(p.world, m.officeId, citizen(p, m.roleId).id);
  // In a dismissal the named player and the former holder are the same, and the set then keeps one
  // entry.
  std::set<RoleId> concerned{m.roleId};
  std::vector<ItemCount> salary;  // comes with the letter of dismissal
  // The former holder is paid off before the office changes hands. This uses up the office's
  // salary for today, so the successor can't collect it again.
  if (const auto held = congress.offices.find(m.officeId); held != congress.offices.end()) {
    Player former(p.world, held->second);
    concerned.insert(former.id);
    salary = unclaimedSalary(former, congress, m.officeId);
    // Keeps the dismissed player from drawing a second salary today in another office.
    if (!salary.empty()) ofToday<CongressDay>(former).collected = true;
  }
  if (m.type != 0) {
    // The office may have changed hands since the president's client showed it. Then the request
    // names the wrong player and nobody is dismissed.
    if (officeOf(congress, m.roleId) != m.officeId) refuse(Code::NoCongressOffice);
    congress.offices.erase(m.officeId);
  } else {
    // Holding any office rules out an appointment, even to the same one. To move an official, the
    // president must dismiss them first.
    if (officeOf(congress, m.roleId) != 0) refuse(Code::HoldsAnOffice);
    congress.offices[m.officeId] = m.roleId;
    noteForAll(p, congress, Appointed, line.name + "#" + std::to_string(m.officeId));
  }
  for (const auto id : concerned) {
    Player holder(p.world, id);
    tellTax(holder, congress);
    if (id == p.id) continue;
    SystemMail letter{appointedMail, {p.role.jueSeMing, MailArgument::text(m.officeId)}};
    // Whoever doesn't hold the office by now is the one who lost it. If 8 replaces 5, then 8 gets
    // the letter of appointment and 5 the dismissal with the salary.
    if (officeOf(congress, id) != m.officeId) {
      letter.cfgId = dismissedMail;
      letter.items = salary;
    }
    sendMail(holder, letter);
  }
  tell(p.world, congressWindow(p), officersOf(p.world, congress));
  return {m.type, line};
}

CongressGuoKuInfoRsp treasuryOf(Player& p) {
  const auto& congress = congressOf(p);
  tellTax(p, congress);
  return {congress.gems, congress.treasuryEvents};
}

void answerTreasury() {
  answer<CongressGuoKuInfoReq>([](Player& p, auto&) { return treasuryOf(p); });
  answer<CongressGetTaxReq>([](Player& p, auto&) {
    auto& congress = congressOf(p);
    // Without an office this looks for row 0 and relies on there being none.
    const auto* office = config<GuohuiGuanzhiCfg>().find(officeOf(congress, p.id));
    if (!office) refuse(Code::NoCongressOffice);
    if (hasCollectedTax(p, congress)) refuse(Code::CorpsClaimed);
    // Both marks are needed: this one follows the player and the next one the office.
    ofToday<CongressDay>(p).collected = true;
    congress.taxed.push_back(office->id);
    if ((congress.gems -= office->tax) < 0) refuse(Code::TreasuryEmpty);
    give(p, GameDef::ITEM_GEM, office->tax);
    note(p.world, congress.treasuryEvents, Collected,
         p.role.jueSeMing + "#" + std::to_string(office->tax));
    p.push(treasuryOf(p));
    return CongressGetTaxRsp{};
  });
  answer<CongressDonateInfoReq>([](Player& p, auto&) {
    return CongressDonateInfoRsp{countersOf(ofToday<CongressDay>(p).donations)};
  });
  answer<CongressDonateReq>([](Player& p, auto& m) {
    const auto& kind = requiredRow<GuohuiDonateCfg>(m.key);
    auto& today = ofToday<CongressDay>(p);
    // Counts first and compares afterwards: with a limit of 3 the third donation still passes and
    // the fourth is refused.
    if (++today.donations[m.key] > kind.limit) refuse(Code::CorpsLimitToday);
    take(p, kind.cost.id, kind.cost.count);
    // A donation serves two ends: the donor gets ballots to vote with, and the treasury gets gems
    // for salaries.
    give(p, ballot, kind.ballots);
    congressOf(p).gems += kind.gems;
    today.unannounced += kind.gems;
    p.push(treasuryOf(p));
    return CongressDonateRsp{m.key, today.donations[m.key]};
  });
  answer<CongressDonateAnnReq>([](Player& p, auto&) {
    // The sum is reset as it is read, so asking again without a new donation adds no line.
    // Donations of 100, 100 and 50 are announced as 250.
    if (const auto gems = std::exchange(ofToday<CongressDay>(p).unannounced, 0); gems > 0)
      note(p.world, congressOf(p).treasuryEvents, Donated,
           p.role.jueSeMing + "#" + std::to_string(gems));
  });
}

// Whom a right that strengthens players is for. Absent players get none of it.
std::vector<RoleId> beneficiaries(Player& p, const Right& right, RoleId named) {
  if (right.type == Right::ForPlayer) return {named};
  std::vector<RoleId> ids;
  for (const auto& [id, presence] : p.world.online) {
    const State& state = look(p.world, id);
    // Players without a corps all have junTuanId 0, which must not make them comrades. The
    // president counts in any case, even without a corps.
    const bool inCorps =
        id == p.id || (p.role.junTuanId != 0 && state.get<Role>().junTuanId == p.role.junTuanId);
    if (right.type == Right::ForServer ? serverOf(state) == serverOf(p.state()) : inCorps)
      ids.push_back(id);
  }
  return ids;
}

// The president pays with their own ballots. An audit moves gems from a citizen into the treasury,
// while rights with a buff give it to those chosen by beneficiaries(). Every use ends up in the
// public log.
CongressUseRightRsp useRight(Player& p, const CongressUseRightReq& m) {
  constexpr std::int32_t auditMail = 1414;
  auto& congress = asPresident(p);
  const auto& right = requiredRow<Right>(m.key);
  const auto now = std::int64_t(p.world.now);
  // Stores the new end and compares the old one, which is 0 at first use. A use at 1000 with a
  // cooldown of 600 leaves 1600, so 1599 is too soon and 1600 is not.
  if (std::exchange(congress.cooldowns[m.key], now + right.cooldown) > now)
    refuse(Code::CorpsTooSoon);
  spendBallots(p, right.ballots);
  Player named = right.needsName() ? citizen(p, roleNamed(p.world, m.roleName)) : p;
  // A buff runs by the clock, so it would be lost on somebody who is away.
  if (right.type == Right::ForPlayer && awaySeconds(p.world, named.id) > 0)
    refuse(Code::CitizenAway);
  CongressUseRightRsp answer{{m.key, now + right.cooldown}, ballotsOf(p), 1};
  if (right.type == Right::Audit) {
    // A tenth, rounded down, but no more than the right allows. With a limit of 30, a player with
    // 457 loses 30 and one with 257 loses 25. One with 9 loses nothing, and the result is then
    // false.
    answer.num = std::min(named.role.baoShi / 10, right.gems);
    answer.result = answer.num > 0;
    named.role.baoShi -= answer.num;
    congress.gems += answer.num;
    if (answer.num > 0 && named.id != p.id)
      sendMail(named, {.cfgId = auditMail, .args = {p.role.jueSeMing, answer.num}});
  } else if (const auto* buff = config<BuffCfg>().find(right.buff)) {
    for (const auto id : beneficiaries(p, right, named.id)) {
      Player player(p.world, id);
      addBuff(player, buff->id);
      player.push(CongressRightStateNotify{m.key, now + buff->time});
    }
  }
  noteForAll(p, congress, RightUsed, p.role.jueSeMing + "#" + std::to_string(m.key));
  return answer;
}

// Built anew for each call, so every challenger meets the guard at full strength.
Troop guard() {
  const auto& row = requiredRow<GuaiWuCfg>(congressRules().guard);
  return monsterTroop(row.id, row.name, lineUp(row.id));
}

void answerElection() {
  answer<CongressCorpsListReq>([](Player& p, auto&) {
    watch(p, congressWindow(p));
    return CongressCorpsListRsp{candidates(p.world, congressOf(p))};
  });
  answer<CongressCorpsPollReq>([](Player& p, auto& m) {
    auto& congress = congressOf(p);
    spendBallots(p, m.num);
    congress.votes[m.corpsId] += m.num;
    const auto standing = candidates(p.world, congress);
    tell(p.world, congressWindow(p), CongressCorpsListRsp{standing});
    // The standing lists just the corps of this server, so a vote for any other finds no line and
    // is refused below.
    for (const auto& corps : standing)
      if (corps.id == m.corpsId) return CongressCorpsPollRsp{corps.id, corps.value1, ballotsOf(p)};
    refuse(Code::NoSuchCorps);
  });
  answer<CongressCityScoutReq>([](Player&, auto& m) {
    if (m.pos != congressRules().pos) refuse(Code::Impossible);
    return CongressCityScoutRsp{guard().units(), guard().power()};
  });
  answer<CongressCityAttackReq>([](Player& p, auto&) {
    const auto troop = troopOf(p.state(), tournamentDefault(p.state()));
    if (!troop.stands()) refuse(Code::NoUnits);
    // The attempt is used up whether the fight is won or lost.
    if (std::exchange(ofToday<CongressDay>(p).attacked, true)) refuse(Code::CorpsLimitToday);
    const auto ballots =
        duel(p.world, troop, guard()).attackerWon() ? congressRules().guardBallots : 0;
    if (ballots > 0) give(p, ballot, ballots);
    p.push(infoOf(p));
    return CongressCityAttackRsp{ballots};
  });
}

const Feature congress([] {
  // The first player for whom the new day falls due sets off the count. The check comes first
  // because congressOf() refuses before the opening.
  due("day", [](Player& p, auto) {
    if (isOpen(p.world)) tellTax(p, congressOf(p));
  });
  atLogin([](Player& p, auto&) {
    // Looks the congress up directly, because a login must not fail before the opening. If none
    // exists yet, nobody can hold an office.
    const auto* congress = p.world.all<Congress>().find(serverOf(p.state()));
    if (congress && officeOf(*congress, p.id) != 0) tellTax(p, *congress);
  });
  answer<CongressInfoReq>([](Player& p, auto&) {
    watch(p, congressWindow(p));
    return infoOf(p);
  });
  answer<CongressOfficerInfoReq>([](Player& p, auto&) {
    watch(p, congressWindow(p));
    return officersOf(p.world, congressOf(p));
  });
  answer<CongressSetOfficerReq>(setOfficer);
  answer<CongressRightInfoReq>([](Player& p, auto&) {
    CongressRightInfoRsp used;
    for (const auto& [id, until] : congressOf(p).cooldowns) used.list.push_back({id, until});
    return used;
  });
  answer<CongressUseRightReq>(useRight);
  answerTreasury();
  answerElection();
});

}  // namespace
}  // namespace server
