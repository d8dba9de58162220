// What members do with each other's posts, and what officials set.
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/role/role.h"
#include "server/bag/bag.h"
#include "server/chat/chat.h"
#include "server/command.h"
#include "server/corps/corps.h"
#include "server/corps/joining.h"
#include "server/service/mail.h"
#include "server/topics.h"

namespace server {
namespace {

using namespace GameDef;

// Answers the requests by which members list, leave, promote, remove and replace each other, and
// by which officials set the rules and name of the corps. The handlers fetch the corps, check the
// request, make the change and often mail the person concerned through tellOfPost(). Open member
// lists are mostly refreshed by the watcher on Role, which compares the parts that the list shows.
// The leader mark lies in the corps and not in Role, so markLeader() has to call tellMembers()
// itself.
constexpr double renamePause = 86400;
// Values without a number count on from the one before, so MadeDeputy is 1402 and Replaced is
// 1405. They go out as cfgId, so a name put in between would shift the mails after it.
enum PostMail : std::int32_t {
  Removed = 1401,
  MadeDeputy,
  MadeMember,
  MadeChief,
  Replaced,
  MadeLeader = 1410,
  NoLongerLeader = 1417
};

// The corps name comes from the sender's corps, not the receiver's, so this also works for
// somebody who has just been removed.
void tellOfPost(Player& p, PostMail mail, RoleId member) {
  sendMail(p.world, member, {.cfgId = mail, .args = {p.role.jueSeMing, corpsOf(p).name}});
}

CorpsMemberListRsp memberList(const World& world, const Corps& corps) {
  CorpsMemberListRsp list;
  for (const auto& seat : corps.members) list.memberList.push_back(memberLine(world, corps, seat));
  return list;
}

Topic membersWindow(std::int64_t corpsId) { return {TopicKind::CorpsMembers, corpsId}; }

// For those who are looking at the list of members while it changes.
void tellMembers(World& world, std::int64_t corpsId) {
  // The corps may be gone, or the id may be 0 for a player without one; then nothing is sent. The
  // list is built only if somebody is watching.
  const auto* corps = world.all<Corps>().find(corpsId);
  if (corps && !watching(world, membersWindow(corpsId)).empty())
    tell(world, membersWindow(corpsId), memberList(world, *corps));
}

// Another member of the player's corps.
Player fellow(Player& p, RoleId id) {
  // Refusing the player's own id here keeps a chief from appointing, removing or succeeding
  // themselves.
  if (id == p.id || !corpsOf(p).has(id)) refuse(Code::NoSuchMember);
  return {p.world, id};
}

CorpsAppointRsp appoint(Player& p, const CorpsAppointReq& m) {
  const Corps& corps = corpsOf(p, CORPS_POS_1);
  // The chief's post can't be given this way, since that needs makeChief(), which the demise
  // request uses.
  if (m.corpsPost != CORPS_POS_2 && m.corpsPost != CORPS_POS_3) refuse(Code::Impossible);
  Player member = fellow(p, m.roleId);
  // The new post is set before the deputies are counted, so the count includes this member. That
  // is why the test is "more than" the limit: the last free place can still be filled, and naming
  // a deputy again doesn't raise the count.
  const auto former = std::exchange(member.role.junTuanPos, m.corpsPost);
  const auto members = memberList(p.world, corps).memberList;
  if (std::ranges::count(members, CORPS_POS_2, &CorpsMember::corpsPost) > mostDeputies)
    refuse(Code::TooManyDeputies);
  if (m.corpsPost == CORPS_POS_2)
    addCorpsNews(p.world, corps.id, NewsDeputy, {member.role.jueSeMing});
  tellApplications(p.world, corps, p.id);
  // Mail goes out only if the post really changed, so repeating an appointment sends none.
  if (former != m.corpsPost)
    tellOfPost(p, m.corpsPost == CORPS_POS_2 ? MadeDeputy : MadeMember, m.roleId);
  return {m.roleId, m.corpsPost};
}

CorpsLeaderSettingRsp markLeader(Player& p, const CorpsLeaderSettingReq& m) {
  Corps& corps = changeCorps(p, CORPS_POS_1);
  corps.seatOf(m.roleId);
  const bool marks = m.leaderLabel != 0;
  // A label of 0 clears the mark whichever member the request names, because the leader then
  // becomes 0.
  const RoleId former = std::exchange(corps.leader, marks ? m.roleId : 0);
  // The former leader is told first. If the same member is marked again, they get 0 and then 1 and
  // so end up marked; the other order would leave them unmarked.
  tell(p.world, former, CorpsLeaderNotify{0});
  tell(p.world, corps.leader, CorpsLeaderNotify{1});
  // Players get no mail about what they did to themselves, and marking the same member again
  // reports no loss.
  if (former != p.id && former != corps.leader) tellOfPost(p, NoLongerLeader, former);
  if (marks && m.roleId != p.id) tellOfPost(p, MadeLeader, m.roleId);
  tellMembers(p.world, corps.id);
  return {m.roleId, marks};
}

CorpsKickoutRsp kickOut(Player& p, const CorpsKickoutReq& m) {
  Player member = fellow(p, m.roleId);
  if (!outranks(p.role.junTuanPos, member.role.junTuanPos)) refuse(Code::NoCorpsRight);
  // The removed member comes first and the one who removed them second, joined by addCorpsNews()
  // as "Member#Official".
  addCorpsNews(p.world, p.role.junTuanId, NewsRemoved, {member.role.jueSeMing, p.role.jueSeMing});
  changeCorps(p).removed.push_back(m.roleId);
  leaveCorps(member);
  member.push(CorpsKickoutNotify{});
  tellOfPost(p, Removed, m.roleId);
  return {m.roleId};
}

CorpsMemberListRsp impeach(Player& p) {
  Corps& corps = changeCorps(p);
  // No post is asked for, so a plain member may do this too. The chief's time away is what
  // decides.
  if (awaySeconds(p.world, chiefOf(p.world, corps)) < impeachAfterSeconds)
    refuse(Code::ChiefIsActive);
  // Has to be read before makeChief(), after which chiefOf() would name the new chief and the mail
  // would go to the wrong person.
  const auto former = chiefOf(p.world, corps);
  makeChief(p.world, corps, p.id);
  tellOfPost(p, Replaced, former);
  return memberList(p.world, corps);
}

CorpsSettingRsp changeSettings(Player& p, const CorpsSettingReq& m) {
  Corps& corps = changeCorps(p, CORPS_POS_2);
  // All checks stand before the first assignment, so a refused request leaves no setting half
  // changed.
  if ((m.joinType != JoinFreely && m.joinType != JoinByApproval) || m.lv < 0 || m.power < 0)
    refuse(Code::Impossible);
  checkCorpsText(m.announceInner);
  checkCorpsText(m.announceOuter);
  corps.joinType = m.joinType;
  corps.leastLevel = m.lv;
  corps.leastPower = m.power;
  corps.innerNotice = m.announceInner;
  corps.outerNotice = m.announceOuter;
  tellRecord(p.world, corps);
  return {m.joinType, m.lv, m.power, m.announceInner, m.announceOuter};
}

CorpsChangeNameRsp rename(Player& p, const CorpsChangeNameReq& m) {
  Corps& corps = changeCorps(p, CORPS_POS_1);
  // Too early a request gets the present name and the seconds left, not a refusal. Renamed at 1000
  // and asked again at 51000, it is 1000 + 86400 - 51000 = 36400. Less than one second lets the
  // change through, as it would be sent as 0.
  if (const double wait = corps.renamedAt + renamePause - p.world.now; wait >= 1)
    return {corps.name, std::int64_t(wait)};
  // The name is checked before the gold is taken, so a name that is refused costs nothing.
  checkNewCorpsName(p.world, m.corpsName, corps.id);
  take(p, ITEM_GOLD, commonCfg("corpsRenameGold"));
  renameCorps(p.world, corps, m.corpsName);
  return {corps.name};
}

// "corps POST [LEVEL]": joins the first corps of the home server that has room, or founds one, and
// takes that post in it. A level is given to all four of its buildings.
void joinByCommand(Player& p, const Words& words) {
  const auto post = words.numberOr(0, CORPS_POS_3);
  if (post < CORPS_POS_1 || post > CORPS_POS_3) refuse(Code::Impossible);
  // Entering sets junTuanId, so the first corps with room ends the search although the loop runs
  // on. Somebody who is already in a corps stays there.
  for (const Corps& corps : p.world.all<Corps>())
    if (p.role.junTuanId == 0 && corps.server == homeServer && !isFull(corps))
      enterCorps(p, corps.id);
  // Uses the last four digits of the id without leading zeros: 1234567 gives "Corps 4567" and
  // 10042 gives "Corps 42".
  if (p.role.junTuanId == 0) foundCorps(p, "Corps " + std::to_string(p.id % 10000));
  Corps& corps = changeCorps(p);
  const auto other =
      std::ranges::find_if(corps.members, [&](auto& seat) { return seat.roleId != p.id; });
  if (post == CORPS_POS_1) {
    makeChief(p.world, corps, p.id);
  } else if (other != corps.members.end()) {
    // A chief has to hand over before taking a lower post, or the corps would be left without one.
    // Somebody alone in the corps keeps the post they have.
    if (p.role.junTuanPos == CORPS_POS_1) makeChief(p.world, corps, other->roleId);
    p.role.junTuanPos = post;
  }
  // A level that has no row in the config leaves the buildings as they are.
  if (const auto level = words.numberOr(1, 0); config<JianzhuShengjiCfg>().find(level))
    for (const auto hall : {CorpsHall, TechHall, WelfareHall, SuperWeaponHall})
      corps.halls[hall] = level;
  tellRecord(p.world, corps);
}

const Feature posts([] {
  atLogin([](Player& p, PlayerLoginRes& record) {
    record.isLeader = p.role.junTuanId != 0 && corpsOf(p).leader == p.id;
    p.later(0, comesOrGoes);
  });
  due(comesOrGoes, [](Player& p, auto) {
    p.get<CorpsLife>().seenAt = p.world.now;
    tellMembers(p.world, p.role.junTuanId);
  });
  changed<Role>([](Player& p, const Role& was) {
    // Only the parts of Role that members see in the list are compared, so other changes to a role
    // send nothing.
    const auto shown = [](const Role& role) {
      return std::tuple(role.junTuanId, role.junTuanPos, role.jueSeMing, levelOf(role));
    };
    if (shown(was) == shown(p.role)) return;
    // Somebody who changes corps appears in one list and vanishes from another, so both are sent.
    tellMembers(p.world, p.role.junTuanId);
    if (was.junTuanId != p.role.junTuanId) tellMembers(p.world, was.junTuanId);
  });

  answer<CorpsInfoReq>([](Player& p, auto&) { return corpsInfo(p.world, corpsOf(p), p.id); });
  answer<CorpsMemberListReq>([](Player& p, auto&) {
    // Asking once also subscribes the player, and from then on tellMembers() sends them each new
    // list.
    watch(p, membersWindow(corpsOf(p).id));
    return memberList(p.world, corpsOf(p));
  });
  answer<CorpsQuitReq>([](Player& p, auto& m) {
    // The request must name the present corps, so a late one can't take the player out of a corps
    // joined since.
    if (m.corpsId != corpsOf(p).id) refuse(Code::NoSuchCorps);
    quitCorps(p);
    return CorpsQuitRsp{};
  });
  answer<CorpsKickoutReq>(kickOut);
  answer<CorpsAppointReq>(appoint);
  answer<CorpsLeaderSettingReq>(markLeader);
  answer<CorpsDemiseChiefReq>([](Player& p, auto& m) {
    Corps& corps = changeCorps(p, CORPS_POS_1);
    makeChief(p.world, corps, fellow(p, m.roleId).id);
    tellOfPost(p, MadeChief, m.roleId);
    return CorpsDemiseChiefRsp{m.roleId};
  });
  answer<CorpsImpeachChiefReq>([](Player& p, auto&) { return impeach(p); });

  answer<CorpsSettingReq>(changeSettings);
  answer<CorpsChangeNameReq>(rename);
  answer<CorpsSetWeChatReq>([](Player& p, auto& m) {
    Corps& corps = changeCorps(p, CORPS_POS_2);
    checkCorpsText(m.weChat, longestCorpsContact);
    corps.contact = m.weChat;
    tellRecord(p.world, corps);
    return CorpsSetWeChatRsp{m.weChat};
  });
  command("corps", joinByCommand);
  describesSpeaker([](const World& world, const State& role, ChatPlayerInfo& speaker) {
    const auto* corps = world.all<Corps>().find(speaker.groupInfo.groupId);
    speaker.isLeader = corps && corps->leader == role.roleId;
  });
});

}  // namespace
}  // namespace server
