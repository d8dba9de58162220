/*
 * Keeps who holds each office and works out what offices and cities add to a player's troops.
 * Holders change only through setHolder, whether a chief appoints, a city passes, a player leaves
 * the corps or fillOffices deals the offices out; it restarts the tax hour and refreshes the
 * players concerned. bonusesOf computes the bonuses from scratch, and refreshCityBonuses stores
 * them in the role if they differ. That copy does not follow by itself, so a change to anything
 * bonusesOf reads has to be followed by a refresh.
 */
#include <algorithm>

#include "kite/message/bag/bag.h"
#include "kite/message/bag/red_packet.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/role/role.h"
#include "server/armory/unit_bonus.h"
#include "server/city/cities.h"
#include "server/rows.h"
#include "server/service/friends.h"
#include "server/service/mail.h"

// The offices of the cities, and what offices and cities add to a player's troops.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t nationMailsPerDay = 3, nationMailId = 1501;
constexpr std::int32_t appointedMail = 1408, dismissedMail = 1409;
enum OfficeChange : std::int32_t { Appointed, Dismissed };

// However often it changes hands, it collects its share of an hour's tax once, and writes so many
// mails a day.
struct HeldCityOffice {
  std::int64_t id = 0;
  RoleId holder = 0;
  std::int64_t heldSince = 0;  // the hour
  // mailsSent counts for mailDay alone; on another day it is taken as 0 without being reset first.
  std::int32_t mailDay = 0, mailsSent = 0;
};

// The sums for a troop see only the role, so it keeps a copy of its bonuses.
struct CityBonuses {
  std::vector<ItemCount> properties;
  std::int64_t marchRate = 0;  // its share of the role's `xingJunRate`
  std::vector<std::int32_t> cityIds;
};

RoleId holderOf(const World& world, std::int32_t officeId) {
  const auto* office = world.all<HeldCityOffice>().find(officeId);
  return office ? office->holder : 0;
}

CityOfficeRecord recordOf(const World& world, std::int32_t officeId) {
  const auto id = holderOf(world, officeId);
  if (id == 0) return {officeId};
  const auto& role = roleAt(world, id);
  const auto* corps = world.all<Corps>().find(role.junTuanId);
  return {.officeId = officeId,
          .id = id,
          .name = role.jueSeMing,
          .head = std::int32_t(role.touXiang),
          .lv = std::int32_t(levelOf(role)),
          .power = role.zhanDouLi,
          .corpsId = role.junTuanId,
          .corpsName = role.junTuan,
          .corpsSrvName = corps ? serverNameOf(*corps) : ""};
}

// Naming the present holder again changes nothing, so heldSince stays and no tax hour is lost. Id
// 0 vacates the office.
void setHolder(World& world, std::int32_t officeId, RoleId id) {
  const auto former = holderOf(world, officeId);
  if (former == id) return;
  auto& office = world.all<HeldCityOffice>().put(officeId);
  office.holder = id;
  office.heldSince = hourOf(world);
  tell(world, {TopicKind::Server, homeServer},
       CityOfficeNotify{id != 0 ? Appointed : Dismissed, recordOf(world, officeId)});
  // Both sides are refreshed after the record has changed, since bonusesOf asks it who holds what.
  // Done earlier, the former holder would keep the bonus.
  for (const auto each : {former, id}) {
    if (each == 0 || !isHuman(each)) continue;
    Player concerned(world, each);
    refreshCityBonuses(concerned);
  }
}

MailArgument officeName(std::int32_t officeId) {
  constexpr std::int32_t firstCityOffice = 1000;  // among the rows of ServercontentCfg
  return MailArgument::text(firstCityOffice + officeId);
}

void tellOfOffice(World& world, RoleId chief, std::int32_t mail, RoleId holder,
                  std::int32_t officeId) {
  sendMail(world, holder, {mail, {roleAt(world, chief).jueSeMing, officeName(officeId)}});
}

// A player holds one office on each map, so an appointment vacates the other one.
CitySetOffcieRsp setOffice(Player& p, const CitySetOffcieReq& m) {
  const auto& office = requiredRow<ChengShiGuanZhiCfg>(m.officeId);
  ownCity(p, office.belongto, CORPS_POS_1);
  const bool appoints = m.type == Appointed;
  // An appointment needs a member of the corps. A dismissal needs the present holder, so a request
  // that names somebody already replaced cannot unseat the successor.
  if (appoints ? !corpsOf(p).has(m.id) : holderOf(p.world, office.id) != m.id)
    refuse(Code::Impossible);
  for (const auto& other : config<ChengShiGuanZhiCfg>())
    if (appoints && other.kuafu == office.kuafu && holderOf(p.world, other.id) == m.id)
      setHolder(p.world, other.id, 0);
  const auto former = holderOf(p.world, office.id);
  setHolder(p.world, office.id, appoints ? m.id : 0);
  // In a dismissal former and m.id are the same player, so this mail is skipped and the next one
  // goes out, one letter instead of two. Chiefs get no letter about an office of their own.
  if (former != p.id && former != m.id)
    tellOfOffice(p.world, p.id, dismissedMail, former, office.id);
  if (m.id != p.id)
    tellOfOffice(p.world, p.id, appoints ? appointedMail : dismissedMail, m.id, office.id);
  return {appoints ? Appointed : Dismissed, recordOf(p.world, office.id)};
}

std::int32_t mailsLeft(const Player& p) {
  const auto* office = p.world.all<HeldCityOffice>().find(getPresidentId());
  if (!office || office->holder != p.id) return 0;
  return nationMailsPerDay - (office->mailDay == dayOf(p.world) ? office->mailsSent : 0);
}

CityNationMailRsp sendNationMail(Player& p, const CityNationMailReq& m) {
  if (holderOf(p.world, getPresidentId()) != p.id) refuse(Code::CityNotPresident);
  if (levelOf(p.role) < hornLevel) refuse(Code::LevelTooLow);
  if (mailsLeft(p) <= 0) refuse(Code::CityNoMailsLeft);
  if (m.context.empty()) refuse(Code::Impossible);
  checkCorpsText(m.context, longestNationMail);
  auto& office = p.world.all<HeldCityOffice>().change(getPresidentId());
  // Has to come before mailDay is set. After three mails yesterday the count becomes 1; with the
  // two lines swapped it would become 4.
  office.mailsSent = 1 + (office.mailDay == dayOf(p.world) ? office.mailsSent : 0);
  office.mailDay = dayOf(p.world);
  std::vector<RoleId> readers;
  for (const auto& [id, role] : p.world.roles)
    if (isHuman(id) && !blocks(role, p.id)) readers.push_back(id);
  for (const auto id : readers)
    sendMail(p.world, id, {.cfgId = nationMailId, .args = {p.role.jueSeMing, m.context}});
  return {1, mailsLeft(p)};
}

CityBonuses bonusesOf(const Player& p) {
  CityBonuses all;
  for (const auto* city : citiesOf(p.world, p.role.junTuanId)) {
    all.cityIds.push_back(city->id);
    addItems(all.properties, branchProperties(*city));
    all.marchRate += 100 * branchSpeed(*city);
    const auto* security =
        config<CityEpSecurityCfg>().find(cityRecord(p.world, city->id).level(FacilitySecurity));
    // The security bonus holds only within range of the city, so it depends on where the player
    // is. This is why the Role handler below refreshes when zuoBiao changes.
    if (security && WorldUtil::getTileDistance(std::int32_t(p.role.zuoBiao), tileOf(*city)) <=
                        entryFor(security->range, city->jibie))
      addItems(all.properties, {entryFor(security->shuxing, city->jibie)});
  }
  for (const auto& office : config<ChengShiGuanZhiCfg>()) {
    if (holderOf(p.world, office.id) != p.id) continue;
    // The bonus depends on the capacity level of the office's city, so factoryGrows has to refresh
    // the holding corps.
    const auto capacity = capacityOf(p.world, requiredRow<ChengShiCfg>(office.belongto));
    addItems(all.properties, officeProperties(office, capacity.level));
  }
  return all;
}

void followCapacity(World& world, const ChengShiCfg& city) {
  const auto capacity = capacityOf(world, city);
  tell(world, {TopicKind::Server, homeServer}, CityCnInfoNotify{city.id, capacity.level});
  // Each step arms the next: at 4400 with nextAt 5000 the timer runs 600 and then calls this
  // method again. A nextAt of 0 ends the chain.
  if (capacity.nextAt > 0) world.later(capacity.nextAt - world.now, "factoryGrows", city.id);
}

void followCity(World& world, const ChengShiCfg& city, std::int64_t former) {
  for (const auto& office : config<ChengShiGuanZhiCfg>()) {
    if (office.belongto != city.id) continue;
    constexpr std::int32_t lostWithCityMail = 1416;
    // Read before the office is vacated; afterwards the record would no longer tell whom to write
    // to.
    const auto holder = holderOf(world, office.id);
    setHolder(world, office.id, 0);
    sendMail(world, holder,
             {lostWithCityMail, {MailArgument::nameOf(city.id), officeName(office.id)}});
  }
  if (city.zhongli == 1) followCapacity(world, city);
  for (const auto corpsId : {former, cityRecord(world, city.id).holder})
    refreshCityBonuses(world, corpsId);
}

const Feature offices([] {
  addsToUnits([](const State& role, auto&, PropertySum& sum) {
    sum.add(role.get<CityBonuses>().properties);
  });
  onCityPassed(followCity);
  due("factoryGrows", [](World& world, auto id) {
    followCapacity(world, requiredRow<ChengShiCfg>(std::int32_t(id)));
    refreshCityBonuses(world, cityRecord(world, std::int32_t(id)).holder);
  });
  onLeavingCorps([](Player& p, auto) {
    for (const auto& office : config<ChengShiGuanZhiCfg>())
      if (holderOf(p.world, office.id) == p.id) setHolder(p.world, office.id, 0);
  });
  // Corps and place are the parts of the role that bonusesOf reads. refreshCityBonuses itself
  // writes xingJunRate, which this test leaves out, so one refresh does not call for another.
  changed<Role>([](Player& p, const Role& was) {
    if (isHuman(p.id) && (was.junTuanId != p.role.junTuanId || was.zuoBiao != p.role.zuoBiao))
      refreshCityBonuses(p);
  });
  answer<CityAllOfficeListReq>([](Player& p, auto&) {
    CityAllOfficeListRsp held;
    for (const auto& office : config<ChengShiGuanZhiCfg>())
      if (holderOf(p.world, office.id) != 0) held.infoList.push_back(recordOf(p.world, office.id));
    return held;
  });
  answer<CityTeamOfficeListReq>([](Player& p, auto&) {
    CityTeamOfficeListRsp ours;
    // Without the test for 0, a player in no corps would be shown the offices of cities nobody
    // holds.
    for (const auto& office : config<ChengShiGuanZhiCfg>())
      if (p.role.junTuanId != 0 && cityRecord(p.world, office.belongto).holder == p.role.junTuanId)
        ours.infoList.push_back(recordOf(p.world, office.id));
    return ours;
  });
  answer<CitySetOffcieReq>([](Player& p, auto& m) { return setOffice(p, m); });
  answer<CityNationMailNumReq>([](Player& p, auto&) { return CityNationMailNumRsp{mailsLeft(p)}; });
  answer<CityNationMailReq>([](Player& p, auto& m) { return sendNationMail(p, m); });
});

}  // namespace

// Adds up the offices held since an earlier hour. One gained during hour 500 first counts in hour
// 501, so an office passed around within an hour is not paid twice.
std::int64_t officeTaxRate(const World& world, RoleId id) {
  std::int64_t rate = 0;
  for (const auto& office : config<ChengShiGuanZhiCfg>())
    if (const auto* held = world.all<HeldCityOffice>().find(office.id);
        held && held->holder == id && held->heldSince < hourOf(world))
      rate += office.jiacheng;
  return rate;
}

// The best offices go to those with the most merit in the last war.
void fillOffices(World& world, const Corps& corps) {
  const RoleId chief = chiefOf(world, corps);
  if (corps.members.empty() || !isStandIn(chief)) return;
  for (const auto mapId : {WorldMap, CrossServerMap}) {
    auto seats = corps.members;
    // Sorted anew for each map, as merit is counted per map. Equal merit keeps the order of the
    // members: 5, 9 and 5 put the second member first, then the first and the third.
    std::ranges::stable_sort(seats, std::greater(),
                             [&](auto& seat) { return cityMeritOf(world, mapId, seat.roleId); });
    auto next = seats.begin();
    for (const auto& office : config<ChengShiGuanZhiCfg>())
      if (office.kuafu == mapId && cityRecord(world, office.belongto).holder == corps.id) {
        const RoleId former = holderOf(world, office.id);
        // Moves to the next seat even if the holder stays, so nobody is dealt two offices on one
        // map. With three members and four offices, the last office gets 0 and falls vacant.
        const RoleId holder = next == seats.end() ? 0 : next++->roleId;
        if (holder == former) continue;
        setHolder(world, office.id, holder);
        tellOfOffice(world, chief, dismissedMail, former, office.id);
        tellOfOffice(world, chief, appointedMail, holder, office.id);
      }
  }
}

void refreshCityBonuses(Player& p) {
  const auto now = bonusesOf(p);
  if (sameFields(now, p.read<CityBonuses>())) return;
  // Has to run before the copy is replaced, for it needs the old share. Going from 200 to 300 adds
  // 100 and leaves the rest of the rate alone.
  p.role.xingJunRate += now.marchRate - p.read<CityBonuses>().marchRate;
  p.get<CityBonuses>() = now;
  tellCityBonuses(p);
  tellWaitingTax(p);
}

// Passes over a corps that is not found, so followCity can hand in the holders before and after
// without checking them.
void refreshCityBonuses(World& world, std::int64_t corpsId) {
  const auto* corps = world.all<Corps>().find(corpsId);
  if (!corps) return;
  for (const auto& seat : corps->members) {
    if (!isHuman(seat.roleId)) continue;
    Player member(world, seat.roleId);
    refreshCityBonuses(member);
  }
}

void tellCityBonuses(Player& p) {
  p.push(CityUnitBonusNotify{asRewardList(p.read<CityBonuses>().properties)});
  p.push(CityLineOccupyNotify{p.read<CityBonuses>().cityIds});
}

}  // namespace server
