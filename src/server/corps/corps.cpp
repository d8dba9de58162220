// Who is in which corps.
#include "server/corps/corps.h"

#include "kite/rule/bag/item.h"
#include "kite/rule/corps/title.h"
#include "kite/rule/role/looks.h"
#include "kite/rule/role/name.h"
#include "kite/rule/role/role.h"
#include "kite/rule/war/capital_war.h"
#include "server/bag/bag.h"
#include "server/corps/benefits.h"
#include "server/corps/title.h"
#include "server/deeds.h"
#include "server/names.h"
#include "server/service/unclaimed.h"

namespace server {

using namespace GameDef;

namespace {

// How many seats a corps keeps for people who may return. One more pushes out the oldest.
constexpr std::size_t mostFormerMembers = 20;

// Rankings go on naming it.
struct EndedCorps {
  std::int64_t id = 0;
  std::string name;
};

// The list sits inside the function so that it exists by the first call, even if features register
// while the program's globals are still being set up.
auto& leaveHandlers() {
  static std::vector<std::function<void(Player&, std::int64_t)>> handlers;
  return handlers;
}

auto& renameHandlers() {
  static std::vector<std::function<void(World&, const Corps&)>> handlers;
  return handlers;
}

std::int64_t postOf(const World& world, RoleId id) { return roleAt(world, id).junTuanPos; }

// The frame counts only together with a title. A corps without one gives 0, whatever titleFrame
// says.
std::int32_t pendantOf(const Corps& corps) { return corps.title.empty() ? 0 : corps.titleFrame; }

// Copies into the role what others read there without looking up the corps. After a change to any
// of these values in the corps, refreshMembers() has to repeat it for all members.
void wearColors(Player& p, const Corps& corps) {
  p.role.junTuanId = corps.id;
  p.role.junTuan = corps.name;
  p.role.huiZhang = corps.icon;
  p.role.bianKuang = corps.border;
  p.role.gjName = corps.title;
  // Another kind of pendant is the player's own choice and stays on.
  if (isCorpsTitle(p.role.guaJian)) p.role.guaJian = pendantOf(corps);
  p.get<CorpsLife>().techs = corps.techs;
}

// Covers all corps, as a player who has joined one must not be accepted by another later.
void withdrawApplications(World& world, RoleId id) {
  auto all = world.all<Corps>();
  for (const Corps& corps : all) {
    if (std::ranges::count(corps.applicants, id) == 0) continue;
    std::erase(all.change(corps.id).applicants, id);
    tellApplications(world, all.at(corps.id));
  }
}

}  // namespace

// The stored day can lag behind, since it moves on only when corpsWithId() looks the corps up.
// With day 10 and formerDay 9, clocks at 10 give activity, at 9 formerActivity, and at 11 zero
// until the next lookup.
std::int64_t activityOf(const World& world, const Corps& corps) {
  if (corps.day == dayOf(world)) return corps.activity;
  return corps.formerDay == dayOf(world) ? corps.formerActivity : 0;
}

// The reference points into members and is good only until somebody joins or leaves.
CorpsSeat& Corps::seatOf(RoleId roleId) {
  const auto seat = std::ranges::find(members, roleId, &CorpsSeat::roleId);
  if (seat == members.end()) refuse(Code::NoSuchMember);
  return *seat;
}

bool Corps::has(RoleId roleId) const {
  return std::ranges::count(members, roleId, &CorpsSeat::roleId) > 0;
}

// The first lookup on a new day starts that day for the corps. Code that reads or adds to daily or
// weekly values should get the corps from here, from corpsOf() or from changeCorps(), or it may
// meet those of an earlier day.
const Corps& corpsWithId(World& world, std::int64_t corpsId) {
  const Corps* found = world.all<Corps>().find(corpsId);
  if (!found) refuse(Code::NoSuchCorps);
  if (found->day >= dayOf(world)) return *found;  // the clocks can show the day before
  Corps& corps = world.all<Corps>().change(corpsId);
  // Compares weeks instead of asking for a Monday, so the reset also happens if nobody looked
  // until Tuesday. It must precede the change of day below. Former seats are included, or a
  // returning member would bring old points along.
  if (mondayBefore(corps.day) != weekOf(world))
    for (auto* seats : {&corps.members, &corps.formerSeats})
      for (auto& seat : *seats) seat.weekly = 0;
  // A corps last looked up on day 10 with an activity of 40 and again on day 13 has formerDay 10
  // and formerActivity 40 afterwards.
  corps.formerDay = std::exchange(corps.day, dayOf(world));
  corps.formerActivity = std::exchange(corps.activity, 0);
  corps.enemies.clear();
  corps.declined.clear();
  return corps;
}

// Posts count downwards: the chief has the lowest number and so passes every limit, while a larger
// number than lowestPost is refused.
const Corps& corpsOf(Player& p, std::int32_t lowestPost) {
  if (p.role.junTuanId == 0) refuse(Code::NotInCorps);
  if (p.role.junTuanPos > lowestPost) refuse(Code::NoCorpsRight);
  return corpsWithId(p.world, p.role.junTuanId);
}

// The check comes before the access for changes, and the new day has been started by then.
Corps& changeCorps(Player& p, std::int32_t lowestPost) {
  return p.world.all<Corps>().change(corpsOf(p, lowestPost).id);
}

// The post is kept in the role and not in the seat, so the members are searched for it. Gives 0 if
// nobody has it.
RoleId chiefOf(const World& world, const Corps& corps) {
  for (const auto& seat : corps.members)
    if (postOf(world, seat.roleId) == CORPS_POS_1) return seat.roleId;
  return 0;
}

std::int64_t corpsPower(const World& world, const Corps& corps) {
  std::int64_t sum = 0;
  for (const auto& seat : corps.members) sum += roleAt(world, seat.roleId).zhanDouLi;
  return sum;
}

std::string nameOfCorps(const World& world, std::int64_t corpsId) {
  if (const auto* corps = world.all<Corps>().find(corpsId)) return corps->name;
  const auto* ended = world.all<EndedCorps>().find(corpsId);
  return ended ? ended->name : "";
}

bool isFull(const Corps& corps) { return std::ssize(corps.members) >= memberLimit(corps.level()); }

bool hasHumans(const Corps& corps) {
  return std::ranges::any_of(corps.members, isHuman, &CorpsSeat::roleId);
}

std::int64_t awaySeconds(const World& world, RoleId id) {
  const double seenAt = look(world, id).get<CorpsLife>().seenAt;
  if (isOnline(world, id) || seenAt == 0) return 0;
  return std::max<std::int64_t>(std::int64_t(world.now - seenAt), 1);
}

CorpsApplicant playerLine(const World& world, RoleId id) {
  const Role& role = roleAt(world, id);
  return {id, role.jueSeMing, std::int32_t(levelOf(role)), role.zhanDouLi, looksOf(role)};
}

CorpsMember memberLine(const World& world, const Corps& corps, const CorpsSeat& seat) {
  const auto player = playerLine(world, seat.roleId);
  return {.roleId = seat.roleId,
          .name = player.name,
          .lv = player.lv,
          .power = player.power,
          .corpsPost = std::int32_t(postOf(world, seat.roleId)),
          .isLeader = corps.leader == seat.roleId,
          .gongXian = seat.weekly,
          .joinWarTimesList = countersOf(seat.wars),
          .looks = player.looks,
          .awaySeconds = awaySeconds(world, seat.roleId)};
}

// Only the wage depends on the reader, but because of it the record can't be shared between
// members.
CorpsInfoRsp corpsInfo(const World& world, const Corps& corps, RoleId reader) {
  CorpsInfoRsp info{.corpsName = corps.name,
                    .corpsLv = corps.level(),
                    .curMemberNum = std::int32_t(corps.members.size()),
                    .joinType = corps.joinType,
                    .lvLimit = corps.leastLevel,
                    .powerLimit = corps.leastPower,
                    .announceInner = corps.innerNotice,
                    .annouceOuter = corps.outerNotice,
                    .conTtl = corps.construction,
                    .wage = look(world, reader).get<CorpsLife>().wage,
                    .weChat = corps.contact,
                    .sWeaponBuildingLv = corps.level(SuperWeaponHall),
                    .corpsTitle = corps.title,
                    .titBorder = corps.titleFrame,
                    .titleBorderList = corps.titleFrames,
                    .chiefName = playerLine(world, chiefOf(world, corps)).name};
  for (const auto& [id, until] : corps.emblems) {
    const auto left = std::int64_t(until - world.now);
    // Clients get 0 for an emblem that is kept for good, otherwise the seconds left, or -1 once it
    // has run out. With an end at 5000, the time 4400 gives 600 and 5001 gives -1.
    info.emblemList.push_back({id, until == 0 ? 0 : left > 0 ? left : -1});
  }
  return info;
}

std::int64_t corpsBonus(const State& role, CorpsTech tech) {
  return techBonus(role.get<CorpsLife>().techs, tech);
}

std::int32_t corpsTitlePendant(const Player& p) {
  const Corps* corps = p.world.all<Corps>().find(p.role.junTuanId);
  return corps ? pendantOf(*corps) : 0;
}

// On the map of a siege, one id stands for all attackers, so no corps has it.
static Corps& newCorps(World& world) {
  auto all = world.all<Corps>();
  Corps& corps = all.add();
  // The reserved id is given back and the next one taken. This relies on add() not handing out the
  // same id again.
  if (corps.id != besiegersId) return corps;
  all.erase(corps.id);
  return all.add();
}

Corps& foundCorps(Player& p, const std::string& name) {
  Corps& corps = newCorps(p.world);
  corps.name = name;
  corps.server = serverOf(p.state());
  // With today set already, the lookup in enterCorps() finds no new day to start.
  corps.day = dayOf(p.world);
  enterCorps(p, corps.id, CORPS_POS_1);
  return corps;
}

// The player must be without a corps. Role and corps both record the membership, so seat, colors,
// post and time of joining have to change together here.
void enterCorps(Player& p, std::int64_t corpsId, std::int32_t post) {
  if (p.role.junTuanId != 0) refuse(Code::AlreadyInCorps);
  // This lookup also starts the corps's day, so that the activity read further down is today's.
  if (isFull(corpsWithId(p.world, corpsId))) refuse(Code::CorpsFull);
  withdrawApplications(p.world, p.id);
  Corps& corps = p.world.all<Corps>().change(corpsId);
  // Stand-ins let the spoils pile up. Whoever left today has had a part in the present ones.
  if (isHuman(p.id) && readToday<CorpsDay>(p).leftCorps != corpsId && !hasHumans(corps)) {
    corps.spoils.clear();
    corps.warGifts.clear();
  }
  const auto former = std::ranges::find(corps.formerSeats, p.id, &CorpsSeat::roleId);
  // The newcomer is added only after hasHumans() was asked above, or they would count as a human
  // already there. A kept seat brings back the honor, the fights and this week's contribution.
  corps.members.push_back(former == corps.formerSeats.end() ? CorpsSeat{p.id} : *former);
  if (former != corps.formerSeats.end()) corps.formerSeats.erase(former);
  std::erase(corps.invited, p.id);
  // Membership settles the need for approval. It returns only if the member is removed again.
  std::erase(corps.removed, p.id);
  wearColors(p, corps);
  p.role.junTuanPos = post;
  // sharesIn() compares this with the beginning of an event, so the newcomer has no part in what
  // began earlier.
  p.get<CorpsLife>().joinedAt = p.world.now;
  // What the others have brought in by now is paid to them.
  if (const auto level = activityLevel(corps.activity); level > readToday<CorpsDay>(p).wageLevel)
    ofToday<CorpsDay>(p).wageLevel = level;
  did(p, Deed::CorpsJoined);
  // A single member can only be the one who has just entered, so the corps is new.
  addCorpsNews(p.world, corpsId, corps.members.size() == 1 ? NewsFounded : NewsJoined,
               {p.role.jueSeMing});
  tellRecord(p.world, corps);
}

// Works in a fixed order: mail while the player still belongs to the corps, then the seat, then
// the role, then the corps itself, and the handlers last.
void leaveCorps(Player& p) {
  mailBeforeLeaving(p);
  Corps& corps = changeCorps(p);
  // Kept aside because the role forgets the id below and the corps may be gone by the time the
  // handlers run.
  const auto corpsId = corps.id;
  // The seat is copied before it is erased, so that enterCorps() can give it back.
  corps.formerSeats.push_back(corps.seatOf(p.id));
  if (corps.formerSeats.size() > mostFormerMembers)
    corps.formerSeats.erase(corps.formerSeats.begin());
  std::erase_if(corps.members, [&](auto& seat) { return seat.roleId == p.id; });
  if (corps.leader == p.id) {
    corps.leader = 0;
    p.push(CorpsLeaderNotify{0});
  }
  // Has to be read before the post is cleared a few lines further down.
  const bool wasChief = p.role.junTuanPos == CORPS_POS_1;
  p.role.junTuan.clear();
  p.role.gjName.clear();
  if (isCorpsTitle(p.role.guaJian)) p.role.guaJian = 0;
  p.role.junTuanId = p.role.junTuanPos = p.role.huiZhang = p.role.bianKuang = 0;
  p.get<CorpsLife>().techs.clear();
  ofToday<CorpsDay>(p).leftCorps = corpsId;
  // Windows that show only members what happens in the corps.
  for (const auto kind : {TopicKind::Board, TopicKind::CorpsMembers, TopicKind::CorpsWarMembers})
    unwatch(p, kind);
  if (corps.members.empty()) {
    // The name is saved first, since the erased corps can't be read any more. nameOfCorps() finds
    // it here later.
    p.world.all<EndedCorps>().put(corpsId).name = corps.name;
    p.world.all<Corps>().erase(corpsId);
  } else {
    // Members stand in the order in which they joined, so the one who has been there longest takes
    // over.
    if (wasChief) makeChief(p.world, corps, corps.members.front().roleId);
    tellRecord(p.world, corps);
  }
  for (const auto& handler : leaveHandlers()) handler(p, corpsId);
}

void makeChief(World& world, Corps& corps, RoleId id) {
  // The seat itself isn't needed. The call refuses for somebody who is no member, before anything
  // has changed.
  corps.seatOf(id);
  // The old chief steps down first, so that there are never two. If the same player is named
  // again, the line below restores the post.
  if (const auto former = chiefOf(world, corps))
    Player(world, former).role.junTuanPos = CORPS_POS_3;
  Player chief(world, id);
  chief.role.junTuanPos = CORPS_POS_1;
  addCorpsNews(world, corps.id, NewsChief, {chief.role.jueSeMing});
  tellRecord(world, corps);
  // The applications are sent again because only officials see them and two posts may have
  // changed.
  tellApplications(world, corps);
  tellWelfare(world, corps);
}

void onLeavingCorps(std::function<void(Player&, std::int64_t)> handler) {
  leaveHandlers().push_back(std::move(handler));
}

void onCorpsRenamed(std::function<void(World&, const Corps&)> handler) {
  renameHandlers().push_back(std::move(handler));
}

void renameCorps(World& world, Corps& corps, const std::string& name) {
  // Must run while corps.name is still the old one.
  keepFormerName(world, &FormerNames::ofCorps, corps.name, corps.id);
  corps.name = name;
  corps.renamedAt = world.now;
  addCorpsNews(world, corps.id, NewsRenamed, {name});
  // The members' roles hold a copy of the name. They are renewed before the handlers run, which
  // then find the new name everywhere.
  refreshMembers(world, corps);
  for (const auto& handler : renameHandlers()) handler(world, corps);
}

// Includes members who are offline, as their roles would otherwise keep the old values until
// something else renewed them.
void refreshMembers(World& world, const Corps& corps) {
  for (const auto& seat : corps.members) {
    Player member(world, seat.roleId);
    wearColors(member, corps);
  }
  tellRecord(world, corps);
}

void tellEach(World& world, const Corps& corps, const std::function<void(Player&)>& push,
              RoleId except) {
  // Loops over a copy, so that the loop stays valid even if push makes somebody join or leave.
  for (const auto& seat : std::vector(corps.members)) {
    if (seat.roleId == except || !isOnline(world, seat.roleId)) continue;
    Player member(world, seat.roleId);
    push(member);
  }
}

// Built for each member separately, because each sees their own wage.
void tellRecord(World& world, const Corps& corps) {
  for (const auto& seat : corps.members)
    if (isOnline(world, seat.roleId))
      tell(world, seat.roleId, corpsInfo(world, corps, seat.roleId));
}

void tellApplications(World& world, const Corps& corps, RoleId except) {
  CorpsApplyListRsp applications;
  for (const auto id : corps.applicants) applications.applyList.push_back(playerLine(world, id));
  for (const auto& seat : corps.members) {
    if (seat.roleId == except) continue;
    // The others get an empty list instead of nothing, so that the list also disappears for
    // somebody who has just lost the post.
    tell(world, seat.roleId,
         isCorpsOfficial(postOf(world, seat.roleId)) ? applications : CorpsApplyListRsp());
  }
}

// The points count three times: for the member's week, for the corps's activity today and as an
// item for the member to spend.
void earnContribution(Player& p, std::int64_t points) {
  // Starts a new day or week first if one is due. The first 50 points on a Monday thus make a
  // weekly sum of 50 and aren't added to last week's.
  Corps& corps = changeCorps(p);
  corps.seatOf(p.id).weekly += points;
  corps.activity += points;
  give(p, ITEM_JUNTUAN_GONGXIAN, points);
  tellWelfare(p.world, corps);  // a wage may be due
}

void awardEmblem(World& world, Corps& corps, std::int32_t emblemId) {
  const auto* row = config<TeamLogoCfg>().find(emblemId);
  // An unknown emblem is passed over without a refusal, so whatever awarded it can go on.
  if (!row) return;
  // Winning an emblem again sets its end anew from now and doesn't add to the time left.
  corps.emblems[emblemId] = world.now + double(row->youxiaoqi);
  // One number carries both ids: corps 12 and emblem 5 give 12005. They can be told apart as long
  // as emblem ids stay below 1000.
  world.later(double(row->youxiaoqi), "corpsEmblemEnds", corps.id * 1000 + emblemId);
  tellRecord(world, corps);
}

void checkCorpsName(const std::string& name) {
  std::string letters = name;
  std::erase(letters, ' ');
  // Spaces may stand only between words and one at a time, which also rules out a name made of
  // nothing but spaces.
  const bool spacesFit =
      !name.starts_with(' ') && !name.ends_with(' ') && name.find("  ") == name.npos;
  // Spaces use up length as well: with a limit of 8, "Red Fox" has one space and may have up to 7
  // letters. The cap keeps the unsigned subtraction below from going under zero.
  const auto spaces = std::min(name.size() - letters.size(), longestCorpsName);
  if (!spacesFit || !fitsAsName(letters, longestCorpsName - spaces)) refuse(Code::CorpsNameUnfit);
}

void checkCorpsText(const std::string& text, std::size_t longest) {
  if (!fitsOnLine(text, longest)) refuse(Code::CorpsTextUnfit);
}

}  // namespace server
