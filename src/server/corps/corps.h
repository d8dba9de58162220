#pragma once
#include "kite/message/corps/benefits.h"
#include "kite/message/corps/news.h"
#include "kite/message/troop/formation.h"
#include "kite/rule/corps/corps.h"
#include "server/answer.h"
#include "server/days.h"
#include "server/topics.h"

// Corps as the server keeps them: world.all<Corps>(). A member's corps, post and emblem are
// attributes of the role, and only the functions here change them.
namespace server {

struct CorpsSeat {
  RoleId roleId = 0;
  std::int64_t weekly = 0;  // contribution
  std::int64_t honor = 0;
  std::map<std::int32_t, std::int32_t> wars;  // number of fights, by kind of war
};

struct Corps {
  std::int64_t id = 0;
  std::int32_t server = homeServer;
  std::string name;
  std::vector<CorpsSeat> members;
  RoleId leader = 0;  // who has the leader's mark
  std::vector<RoleId> applicants, invited;
  // Of the last who left. Those who return get their honor back.
  std::vector<CorpsSeat> formerSeats;
  std::vector<RoleId> formerMembers;  // who left before saved games had their seats
  std::vector<RoleId> removed;        // they need approval to come back

  std::int32_t joinType = JoinFreely, leastLevel = 0;
  std::int64_t leastPower = 0;
  std::string innerNotice, outerNotice, contact;
  std::int32_t region = 0;
  double renamedAt = 0;

  std::map<std::int32_t, std::int32_t> halls = {{CorpsHall, 1}, {TechHall, 1}, {WelfareHall, 1}};
  std::int64_t construction = 0;
  CorpsTechs techs;

  std::int32_t icon = GameDef::DEF_TEAM_TEAMLOGO_ID, border = GameDef::DEF_TEAM_BORDERICON_ID;
  std::map<std::int32_t, double> emblems = {
      {GameDef::DEF_TEAM_TEAMLOGO_ID, 0}};  // until; 0: for good
  std::string title;
  std::int32_t titleFrame = 0;
  std::vector<std::int32_t> titleFrames;

  std::map<std::int32_t, std::int32_t> giftStock;  // by key of the goods
  std::map<std::int32_t, std::int64_t> spoils;     // by item; the chief hands them out
  std::vector<CorpsWarGift> warGifts;              // the same from cross-server wars
  std::vector<std::int32_t> battlesWon;            // of the corps chapters, on any day

  // These start anew each day, as soon as corpsWithId() or corpsOf() looks the corps up.
  std::int32_t day = 0;
  std::int64_t activity = 0;
  std::map<std::int32_t, std::vector<WeaponUnit>> enemies;  // by attacked battle; empty: destroyed
  std::vector<RoleId> declined;  // stand-ins, who don't apply again today
  // The last day before that on which the corps had any activity.
  std::int32_t formerDay = 0;
  std::int64_t formerActivity = 0;

  std::int32_t level(std::int32_t hall = CorpsHall) const {
    return halls.contains(hall) ? halls.at(hall) : 0;
  }
  CorpsSeat& seatOf(RoleId roleId);  // refuses for one who is no member
  bool has(RoleId roleId) const;
};

// What a role keeps about corps, also between two of them.
struct CorpsLife {
  CorpsTechs techs;  // those of the corps, for sums that see only the role
  std::int64_t wage = 0;
  std::int32_t honorWeek = 0;  // the last one whose reward was claimed
  double seenAt = 0;           // 0: a stand-in who is always around
  double joinedAt = 0;         // the present corps
  double alarmAt = 0;
};

// What a role has done today, in whichever corps.
struct CorpsDay {
  std::int32_t day = 0;
  std::map<std::int32_t, std::int32_t> levelDonations, techDonations;  // by type
  std::int64_t unannounced = 0;  // contribution from donations that the news have not told of
  bool welfareClaimed = false;
  std::int32_t wageLevel = 0;
  std::int32_t helps = 0, fights = 0;
  std::vector<std::int32_t> claimedBattles;
  std::int64_t leftCorps = 0;  // the last one
  bool isInvited = false;      // to a corps, by a stand-in
  bool hasCalled = false;      // a stand-in chief, all members to a city
};

// These refuse if there is no such corps, and the last two also if the player's post is lower.
const Corps& corpsWithId(World& world, std::int64_t corpsId);
const Corps& corpsOf(Player& p, std::int32_t lowestPost = GameDef::CORPS_POS_3);
Corps& changeCorps(Player& p, std::int32_t lowestPost = GameDef::CORPS_POS_3);

RoleId chiefOf(const World& world, const Corps& corps);
std::int64_t corpsPower(const World& world, const Corps& corps);  // of all members
RoleId someStandIn(Player& member);  // of the member's corps, at random; 0: it has none
bool isFull(const Corps& corps);
bool hasHumans(const Corps& corps);
std::int64_t awaySeconds(const World& world, RoleId id);
CorpsApplicant playerLine(const World& world, RoleId id);
CorpsMember memberLine(const World& world, const Corps& corps, const CorpsSeat& seat);
CorpsInfoRsp corpsInfo(const World& world, const Corps& corps, RoleId reader);
std::string nameOfCorps(const World& world, std::int64_t corpsId);  // also of one that has ended
// Members share in what their corps earns from the moment on that they join it.
inline bool sharesIn(const Player& p, double begun) {
  return p.role.junTuanId != 0 && p.read<CorpsLife>().joinedAt <= begun;
}
// The bonus of a technology of the role's corps, in 1/10000.
std::int64_t corpsBonus(const State& role, CorpsTech tech);

// Founds a corps for free, with the player as its chief.
Corps& foundCorps(Player& p, const std::string& name);
// Checks no rights and no limits, except that the corps must not be full.
void enterCorps(Player& p, std::int64_t corpsId, std::int32_t post = GameDef::CORPS_POS_3);
// What members have brought the corps today. While the clocks show the day before, that day's.
std::int64_t activityOf(const World& world, const Corps& corps);
void leaveCorps(Player& p);  // the last member ends the corps
void makeChief(World& world, Corps& corps, RoleId id);
// For features that keep something about a member or a corps. Called after the member has left.
void onLeavingCorps(std::function<void(Player& p, std::int64_t corpsId)> handler);
// For features that show strangers the name of a corps.
void onCorpsRenamed(std::function<void(World& world, const Corps& corps)> handler);
void renameCorps(World& world, Corps& corps, const std::string& name);

template <class Message>
void tellCorps(World& world, const Corps& corps, const Message& message) {
  tell(world, Topic{TopicKind::Corps, corps.id}, message);
}
// Calls `push` for each member who is online. Use it for messages that differ between members.
void tellEach(World& world, const Corps& corps, const std::function<void(Player& member)>& push,
              RoleId except = 0);
// Brings the members' roles and clients up to date with the corps's name, emblem and technologies.
void refreshMembers(World& world, const Corps& corps);
// Sends the record, and with it the applications, to the members who are online.
void tellRecord(World& world, const Corps& corps);
void tellApplications(World& world, const Corps& corps, RoleId except = 0);

// Adds contribution to the member's week and to the corps's activity.
void earnContribution(Player& p, std::int64_t points);
// Lets the corps use an emblem that is won, for as long as its row says.
void awardEmblem(World& world, Corps& corps, std::int32_t emblemId);

// Rows of QingBaoCfg.
enum CorpsNewsId : std::int32_t {
  NewsFounded = 1,
  NewsJoined,
  NewsLeft,
  NewsRemoved,
  NewsDeputy,
  NewsChief,
  NewsDonated,
  NewsHandedOut,
  NewsRenamed,
  NewsHallRaised = 11,  // one for each hall
  NewsPlaceGivenUp = 16,
  NewsPlaceTaken,
  NewsCityRaided,
  NewsTechRaised,
  NewsBattleWon = 21,
  NewsChapterCleared,
};
// The parts fill the row's text; none may contain a "#".
void addCorpsNews(World& world, std::int64_t corpsId, std::int32_t newsId,
                  const std::vector<std::string>& parts, CorpsNewsType feed = CivilFeed);
// Tells the corps of both sides, where they are players and have one.
void addMilitaryNews(World& world, std::int64_t attacker, std::int64_t target, bool won);

// Refuse what players must not store: names are letters, digits and single spaces.
void checkCorpsName(const std::string& name);
void checkCorpsText(const std::string& text, std::size_t longest = longestCorpsNotice);

// One page of corpsPageSize rows, counted from 1.
template <class Row>
std::vector<Row> corpsPage(const std::vector<Row>& rows, std::int32_t page) {
  const auto from = std::min(rows.size(), std::size_t(std::max(page, 1) - 1) * corpsPageSize);
  const auto to = std::min(rows.size(), from + corpsPageSize);
  return {rows.begin() + std::ptrdiff_t(from), rows.begin() + std::ptrdiff_t(to)};
}

inline std::vector<KeyInt32> countersOf(const std::map<std::int32_t, std::int32_t>& counters) {
  std::vector<KeyInt32> list;
  for (const auto& [key, value] : counters) list.push_back({key, value});
  return list;
}

}  // namespace server
