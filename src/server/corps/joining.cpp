// Finding, founding and joining a corps; applications and invitations.
#include "server/corps/joining.h"

#include "kite/core/find.h"
#include "kite/rule/role/name.h"
#include "kite/rule/role/role.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/chat/chat.h"
#include "server/main/guide.h"
#include "server/names.h"
#include "server/service/friends.h"
#include "server/service/mail.h"
#include "server/stand_ins.h"

namespace server {
namespace {

using namespace GameDef;

constexpr std::size_t mostApplicants = 30, mostInvited = 60, mostUnread = 5;
constexpr std::int32_t acceptedMail = 1407, declinedMail = 1411;

// A name in use wins over a former one, so an old name leads to its earlier owner only while no
// corps bears it.
const Corps* corpsNamed(const World& world, const std::string& name) {
  for (const Corps& corps : world.all<Corps>())
    if (sameWord(corps.name, name)) return &corps;
  return world.all<Corps>().find(formerOwner(world, &FormerNames::ofCorps, name));
}

bool meetsLimits(const Role& role, const Corps& corps) {
  return levelOf(role) >= corps.leastLevel && role.zhanDouLi >= corps.leastPower;
}

// Whoever is on the removed list needs approval even where others join freely.
std::int32_t joinTypeFor(const Corps& corps, RoleId id) {
  return contains(corps.removed, id) ? JoinByApproval : corps.joinType;
}

CorpsSummary summaryFor(const Player& p, const Corps& corps) {
  // The join type goes out twice: first as what this player can do now, 0 if the corps is full or
  // the limits aren't met, then as the plain rule. The recommended list leaves out those with 0.
  const bool mayEnter = !isFull(corps) && meetsLimits(p.role, corps);
  const auto joinType = joinTypeFor(corps, p.id);
  return {corps.id,
          corps.name,
          corps.level(),
          std::int32_t(corps.members.size()),
          corpsPower(p.world, corps),
          mayEnter ? joinType : 0,
          joinType,
          corps.icon,
          corps.border};
}

CorpsDetail detailFor(const Player& p, const Corps& corps) {
  return {summaryFor(p, corps),
          playerLine(p.world, chiefOf(p.world, corps)).name,
          corps.outerNotice,
          corps.leastLevel,
          corps.leastPower,
          corps.region,
          contains(corps.applicants, p.id)};
}

// One topic for each server, so that a new or ended corps concerns only readers of the same
// server.
Topic corpsListWindow(std::int32_t server) { return {TopicKind::CorpsList, server}; }

CorpsListRsp listCorps(Player& p, const CorpsListReq& m) {
  CorpsListRsp answer{m.reqType, std::max(m.page, 1)};
  std::vector<CorpsSummary> all;
  for (const Corps& corps : p.world.all<Corps>()) {
    if (corps.server != serverOf(p.state())) continue;
    // Done before the filter and the paging, so the client learns of all its applications on this
    // server, even to corps that are not on the page.
    if (contains(corps.applicants, p.id)) answer.applyList.push_back(corps.id);
    const auto summary = summaryFor(p, corps);
    if (m.reqType != RecommendedCorps || summary.actState != 0) all.push_back(summary);
  }
  // Stable, so corps of equal power keep their order from one page request to the next.
  std::ranges::stable_sort(all, std::greater(), &CorpsSummary::power);
  answer.corpsList = corpsPage(all, answer.page);
  return answer;
}

// For those who are looking for a corps, when the player has founded or disbanded one. A list of
// several pages stays as it is, since they may have scrolled down.
void renewCorpsLists(Player& by) {
  for (const auto id : watching(by.world, corpsListWindow(serverOf(by.state())))) {
    if (id == by.id) continue;
    Player reader(by.world, id);
    // An empty second page shows that the list fits on one page, and only then is the first page
    // sent again. Each type is tested by itself, since the recommended list may be the shorter
    // one.
    for (const auto type : {RecommendedCorps, AllCorps})
      if (listCorps(reader, {2, type}).corpsList.empty()) reader.push(listCorps(reader, {1, type}));
  }
}

CorpsCreateRsp create(Player& p, const CorpsCreateReq& m) {
  if (p.role.junTuanId != 0) refuse(Code::AlreadyInCorps);
  const auto price = foundingPrice(m.costType);
  if (price.empty() || (m.joinType != JoinFreely && m.joinType != JoinByApproval))
    refuse(Code::Impossible);
  checkNewCorpsName(p.world, m.name);
  checkCorpsText(m.announceInner);
  // The price is taken only after the type, name and text have passed, so a refusal for one of
  // these costs nothing.
  for (const auto& [id, count] : price) take(p, id, count);
  Corps& corps = foundCorps(p, m.name);
  corps.joinType = m.joinType;
  corps.innerNotice = m.announceInner;
  // An unknown nation is stored as 0 and doesn't stop the founding.
  corps.region = config<GuoJiaCfg>().find(m.nationalId) ? m.nationalId : 0;
  tellRecord(p.world, corps);
  renewCorpsLists(p);
  for (int applicant = 0; applicant < 2; ++applicant)
    p.later(replyDelay(), "corpsFounded", applicant);
  return {};
}

const Corps& corpsOfServer(Player& p, std::int64_t corpsId) {
  const Corps& corps = corpsWithId(p.world, corpsId);
  // A corps of another server is answered as if it didn't exist.
  if (corps.server != serverOf(p.state())) refuse(Code::NoSuchCorps);
  return corps;
}

void enterAsNewcomer(Player& p, std::int64_t corpsId) {
  constexpr std::int32_t joinedNotice = 3;
  // Entering comes first, and the announcement then goes to the topic of the corps just entered.
  enterCorps(p, corpsId);
  const auto& name = p.role.jueSeMing;
  announce(p.world, {TopicKind::Corps, corpsId}, joinedNotice, {name, p.id, name});
}

CorpsApplyJoinRsp apply(Player& p, std::int64_t corpsId) {
  if (p.role.junTuanId != 0) refuse(Code::AlreadyInCorps);
  Corps& corps = p.world.all<Corps>().change(corpsOfServer(p, corpsId).id);
  // An invitation replaces both the limits and the approval, also for a removed player, but not
  // the need for a free seat.
  const bool isInvited = contains(corps.invited, p.id);
  if (isFull(corps)) refuse(Code::CorpsFull);
  if (!isInvited && !meetsLimits(p.role, corps)) refuse(Code::BelowCorpsLimits);
  if (isInvited || joinTypeFor(corps, p.id) == JoinFreely) {
    enterAsNewcomer(p, corpsId);
    return {corpsId, CorpsApplyJoinRsp::Joined};
  }
  // Applying twice gives the same answer without a second entry or notice. It is tested before the
  // count, so those already on a full list of 30 aren't refused.
  if (contains(corps.applicants, p.id)) return {corpsId};
  if (corps.applicants.size() >= mostApplicants) refuse(Code::TooManyApplicants);
  corps.applicants.push_back(p.id);
  for (const auto& seat : corps.members)
    if (isCorpsOfficial(roleAt(p.world, seat.roleId).junTuanPos))
      tell(p.world, seat.roleId, CorpsApplyNotify{playerLine(p.world, p.id)});
  if (const auto chief = chiefOf(p.world, corps); isStandIn(chief))
    Player(p.world, chief).later(replyDelay(), "corpsApplied", p.id);
  return {corpsId};
}

CorpsProcessApplyRsp process(Player& p, const CorpsProcessApplyReq& m) {
  Corps& corps = changeCorps(p, CORPS_POS_2);
  if (m.isPass != AcceptApplicant && m.isPass != RefuseApplicant) refuse(Code::Impossible);
  // A role id of 0 stands for all applicants; any other must still be on the list.
  if (m.roleId != 0 && !contains(corps.applicants, m.roleId)) refuse(Code::ApplicantGone);
  if (m.isPass == AcceptApplicant && isFull(corps)) refuse(Code::CorpsFull);
  // Both branches give a temporary list, so the loop walks a copy while the applicants are erased
  // from the real one.
  for (const auto id : m.roleId == 0 ? corps.applicants : std::vector{m.roleId}) {
    // Tested again for each applicant, because accepting fills the corps: with 3 free seats and 5
    // applicants, 3 get in and 2 stay on the list.
    if (m.isPass == AcceptApplicant && isFull(corps)) break;
    std::erase(corps.applicants, id);
    Player applicant(p.world, id);
    if (m.isPass == RefuseApplicant) {
      if (isStandIn(id)) corps.declined.push_back(id);
      sendMail(applicant, {.cfgId = declinedMail, .args = {corps.name}});
      // The new list lets the applicant apply again.
      applicant.push(listCorps(applicant, {1, RecommendedCorps}));
      continue;
    }
    enterAsNewcomer(applicant, corps.id);
    applicant.push(CorpsApplyPassedNotify{corps.name});
    sendMail(applicant, {.cfgId = acceptedMail, .args = {corps.name}});
  }
  tellApplications(p.world, corps, p.id);
  return {m.roleId, m.isPass, std::int32_t(corps.members.size())};
}

// Former members are kept in two places, and being in either is enough.
bool wasMember(const Corps& corps, RoleId id) {
  return contains(corps.formerMembers, id) ||
         std::ranges::count(corps.formerSeats, id, &CorpsSeat::roleId) > 0;
}

// Whether an official could win this player of the server for the corps.
bool isCandidate(const World& world, RoleId id, const Corps& corps, RoleId official) {
  const State& state = look(world, id);
  const Role& role = state.get<Role>();
  // Blocking counts in both directions: neither may have blocked the other.
  return role.junTuanId == 0 && !role.jueSeMing.empty() && serverOf(state) == corps.server &&
         meetsLimits(role, corps) && !blocks(state, official) && !blocks(look(world, official), id);
}

// The strongest first.
std::vector<RecommendedPlayer> candidates(Player& p, bool formerMembers) {
  // Also checks the rank, so a player without it is refused before any search.
  const Corps& corps = corpsOf(p, CORPS_POS_2);
  std::vector<RecommendedPlayer> found;
  for (const auto& [id, state] : p.world.roles) {
    // Gives either former members or the others, never a mix.
    if (wasMember(corps, id) != formerMembers || !isCandidate(p.world, id, corps, p.id)) continue;
    const auto away = awaySeconds(p.world, id);
    // The second value tells how long the player has been away: 1 for not at all, 2 for less than
    // a day, 0 for longer. An hour gives 2, and 90000 seconds give 0.
    found.push_back({playerLine(p.world, id),
                     away == 0      ? 1
                     : away < 86400 ? 2
                                    : 0,
                     state.get<Role>().zhanDouLi});
  }
  std::ranges::stable_sort(found, std::greater(), &RecommendedPlayer::power);
  // Only the first page is returned, which also bounds how many players one request can invite.
  return corpsPage(found, 1);
}

// Invitations wait until their player is in the game.
struct UnreadInvitations {
  // The oldest first, with one entry for each corps and no more than mostUnread.
  std::vector<CorpsInviteNotify> list;
};

void showInvitations(Player& p) {
  if (p.read<UnreadInvitations>().list.empty() || !isOnline(p.world, p.id)) return;
  // The list is emptied before anything is sent, so each invitation is shown once, and those that
  // no longer hold are dropped for good.
  for (auto& invitation : std::exchange(p.get<UnreadInvitations>().list, {})) {
    const Corps* corps = p.world.all<Corps>().find(invitation.corpsId);
    if (!corps || !contains(corps->invited, p.id)) continue;  // it has ended, or was joined already
    invitation.corpsName = corps->name;
    // The inviter may have a new name by now, so the stored one is traced to its player and
    // brought up to date.
    const RoleId inviter = roleNamed(p.world, invitation.inviterName);
    invitation.inviterName = nameToday(p.world, inviter, invitation.inviterName);
    p.push(invitation);
  }
}

void invite(Player& p, RoleId id, const std::string& comment) {
  Corps& corps = changeCorps(p, CORPS_POS_2);
  const State* guest = findRole(p.world, id);
  if (!guest || serverOf(*guest) != corps.server) refuse(Code::NoSuchPlayer);
  checkBlocks(p.state(), *guest);
  if (corps.has(id) || (isStandIn(id) && guest->get<Role>().junTuanId != 0))
    refuse(Code::PlayerHasCorps);
  if (isFull(corps)) refuse(Code::CorpsFull);
  // Removing and adding again makes a repeated invitation the newest. The 61st entry pushes out
  // the oldest, whose player can then no longer accept.
  std::erase(corps.invited, id);
  corps.invited.push_back(id);
  if (corps.invited.size() > mostInvited) corps.invited.erase(corps.invited.begin());
  Player invited(p.world, id);
  if (isStandIn(invited)) return invited.later(replyDelay(), "corpsInvited", corps.id);
  auto& unread = invited.get<UnreadInvitations>().list;
  // A new invitation from the same corps replaces the unread one, so one corps can't fill the five
  // places.
  std::erase_if(unread, [&](auto& earlier) { return earlier.corpsId == corps.id; });
  unread.push_back({corps.id, corps.name, p.role.jueSeMing, comment});
  if (unread.size() > mostUnread) unread.erase(unread.begin());
  showInvitations(invited);
}

void answerInvitations() {
  answer<GetRecommendListReq>([](Player& p, auto& m) {
    return GetRecommendListRsp{m.memberType, candidates(p, m.memberType == 1)};
  });
  answer<GetRoleInfobyNameReq>([](Player& p, auto& m) {
    const auto id = roleNamed(p.world, m.name);
    return id == 0 ? GetRoleInfobyNameRsp() : GetRoleInfobyNameRsp{playerLine(p.world, id)};
  });
  answer<InviteMemberReq>([](Player& p, auto& m) {
    checkCorpsText(m.comment);
    if (m.roleId != 0) invite(p, m.roleId, m.comment);
    // Without a role id, the whole first page of candidates is invited, each through the same
    // checks as a single guest.
    if (m.roleId == 0)
      for (const auto& candidate : candidates(p, false))
        invite(p, candidate.player.roleId, m.comment);
    return InviteMemberRsp{};
  });
  answer<ApplyInviteReq>([](Player& p, auto& m) {
    if (!contains(corpsOfServer(p, m.corpsId).invited, p.id)) refuse(Code::NotInvited);
    enterAsNewcomer(p, m.corpsId);
    return ApplyInviteRsp{};
  });
  atLogin([](Player& p, auto&) {
    constexpr double afterLoading = 15;
    if (!p.read<UnreadInvitations>().list.empty()) p.later(afterLoading, "corpsInvitation");
  });
  due("corpsInvitation", [](Player& p, auto) { showInvitations(p); });
  // Whoever has been taken in elsewhere meanwhile is not asked to leave again.
  changed<Role>([](Player& p, const Role& was) {
    // Leaving a corps sets the id to 0 and keeps the invitations; only entering another corps
    // clears them.
    const bool hasJoined = p.role.junTuanId != 0 && p.role.junTuanId != was.junTuanId;
    if (hasJoined && !p.read<UnreadInvitations>().list.empty()) p.get<UnreadInvitations>() = {};
  });
  due("corpsInvited",
      [](Player& guest, std::int64_t corpsId) { act(guest, ApplyInviteReq{corpsId}); });
}

const Feature joining([] {
  answer<CorpsListReq>([](Player& p, auto& m) {
    watch(p, corpsListWindow(serverOf(p.state())));
    return listCorps(p, m);
  });
  answer<CorpsDetailReq>([](Player& p, auto& m) {
    return CorpsDetailRsp{detailFor(p, corpsWithId(p.world, m.corpsId))};
  });
  answer<CorpsSearchReq>([](Player& p, auto& m) {
    const Corps* corps = corpsNamed(p.world, m.corpsName);
    return CorpsSearchRsp{detailFor(p, corpsOfServer(p, corps ? corps->id : 0))};
  });
  answer<CorpsCreateReq>(create);
  answer<CorpsApplyJoinReq>([](Player& p, auto& m) { return apply(p, m.corpsId); });
  answer<CorpsExitAndApplyReq>([](Player& p, auto& m) {
    // Comes before quitting, or the player would lose the seat in the very corps applied to.
    if (m.corpsId == corpsOf(p).id) refuse(Code::AlreadyInCorps);
    // Quitting has to come first, because apply refuses anyone who still has a corps.
    quitCorps(p);
    p.push(apply(p, m.corpsId));
    return CorpsExitAndApplyRsp{};
  });
  // A member without a rank gets an empty list and no refusal.
  answer<CorpsApplyListReq>([](Player& p, auto&) {
    CorpsApplyListRsp list;
    if (isCorpsOfficial(p.role.junTuanPos))
      for (const auto id : corpsOf(p).applicants) list.applyList.push_back(playerLine(p.world, id));
    return list;
  });
  answer<CorpsProcessApplyReq>(process);
  answerInvitations();
  // Runs on each departure, but renews the lists only if the corps has ended with it.
  onLeavingCorps([](Player& p, std::int64_t corpsId) {
    if (!p.world.all<Corps>().find(corpsId)) renewCorpsLists(p);
  });

  due("corpsApplied", [](Player& chief, std::int64_t applicant) {
    act(chief, CorpsProcessApplyReq{applicant,
                                    isFull(corpsOf(chief)) ? RefuseApplicant : AcceptApplicant});
  });
  due("corpsFounded", [](Player& p, auto) { attractApplicant(p); });
});

}  // namespace

void checkNewCorpsName(const World& world, const std::string& name, std::int64_t corpsId) {
  checkCorpsName(name);
  // A corps that has the id itself may take back a former name, but not its present one. If corps
  // 7 went from A to B, it may return to A, while B is refused. A new corps passes id 0, so any
  // owner stands in its way.
  const Corps* owner = corpsNamed(world, name);
  if (owner && (owner->id != corpsId || owner->name == name)) refuse(Code::CorpsNameTaken);
}

void quitCorps(Player& p) {
  const Corps& corps = corpsOf(p);
  // The applicants are refused while the chief still has the rank that process asks for.
  if (p.role.junTuanPos == CORPS_POS_1) {
    if (corps.members.size() > 1) refuse(Code::ChiefCannotLeave);
    // The corps ends, so nobody else will answer those who have applied.
    if (!corps.applicants.empty()) process(p, {.isPass = RefuseApplicant});
  }
  // Written before leaving, while the corps is sure to exist.
  addCorpsNews(p.world, corps.id, NewsLeft, {p.role.jueSeMing});
  leaveCorps(p);
}

void attractApplicant(Player& p) {
  // Returns quietly, because by the time the event runs the player may have lost the rank or the
  // corps may be full, and candidates would refuse.
  if (!isCorpsOfficial(p.role.junTuanPos) || isFull(corpsOf(p))) return;
  const Corps& corps = corpsOf(p);
  auto free = candidates(p, false);
  std::erase_if(free, [&](auto& one) {
    const RoleId id = one.player.roleId;
    return !isStandIn(id) || contains(corps.applicants, id) || contains(corps.declined, id);
  });
  if (free.empty()) return;
  Player applicant(p.world, free.front().player.roleId);
  act(applicant, CorpsApplyJoinReq{p.role.junTuanId});
}

bool seeksMembers(const World& world, const Corps& corps) {
  const RoleId chief = chiefOf(world, corps);
  return isStandIn(chief) && awaySeconds(world, chief) == 0 && !isFull(corps);
}

void attractInvitation(Player& p) {
  if (levelOf(p.role) < recruitLevel || buildingLevel(p, corpsBuilding) == 0 || isGuided(p)) return;
  for (const Corps& corps : p.world.all<Corps>()) {
    const RoleId id = chiefOf(p.world, corps);
    if (!seeksMembers(p.world, corps) || contains(corps.invited, p.id) || wasMember(corps, p.id) ||
        !isCandidate(p.world, p.id, corps, id))
      continue;
    // Marked only once a suitable corps is found, so a search without result doesn't use up the
    // day's invitation.
    if (std::exchange(ofToday<CorpsDay>(p).isInvited, true)) return;
    Player chief(p.world, id);
    return act(chief, InviteMemberReq{p.id, corps.outerNotice});
  }
}

}  // namespace server
