/*
 * Tests the server from outside, through phones that send requests and read the frames that come
 * back. A Phone made with a name is logged in at once, while one without a name is a guest who has
 * to ask for a role list first. What ask returns holds the answer and any news that came with it;
 * heard gives what arrived without a question. Each test starts its own LocalServer, whose clock
 * stands at 1,800,000,000 unless told otherwise and is moved with pass.
 */
#include "kite/data/layout.h"
#include "kite/manager/login/login_load_manager.h"
#include "kite/message/chat/chat.h"
#include "kite/message/main/guide.h"
#include "kite/message/role/naming.h"
#include "kite/message/role/role.h"
#include "kite/message/service/cheat.h"
#include "kite/message/service/vip.h"
#include "server/login/ticket.h"
#include "server/phone.h"

namespace server {
namespace {

// Gives -1 for a missing attribute, which fails each check made with it here: at least 5, above 0,
// equal to 0.
std::int64_t number(const PlayerLoginRes& record, std::string_view name) {
  for (const auto& attribute : record.playerData.numbers)
    if (attribute.name == name) return attribute.value;
  return -1;
}

TEST(Login, GivesEveryAccountItsOwnRole) {
  LocalServer server;
  // The phones log in from left to right, so the last one takes the role over from the first.
  Phone anna(server, "anna"), boris(server, "boris"), again(server, "anna");
  EXPECT_GE(anna.id, 10000000000);
  EXPECT_NE(anna.id, boris.id);
  EXPECT_EQ(anna.id, again.id);
  EXPECT_EQ(anna.record.serverTime, 1'800'000'000);
  EXPECT_EQ(anna.record.guideId, -1);
  EXPECT_GE(number(anna.record, "dengJi"), 5);
  EXPECT_FALSE(anna.connected()) << "two phones play the same role";
  EXPECT_TRUE(boris.connected());
}

// Or the map would be full one day of accounts whose names were mistyped.
TEST(Login, KeepsNoPlaceOnTheMapForAccountsThatNobodyPlays) {
  LocalServer server;
  const Phone anna(server, "anna");
  Phone guest(server);
  // One guest asks for four names in turn. A role that nobody played gives up its place when the
  // guest goes on to the next name, so only the last of the four still has one.
  for (const std::string& mistyped : {"ana", "anja", "annna", "hanna"})
    guest.ask(FetchRoleListReq{mistyped});
  const auto hasPlace = [](const auto& role) {
    return role.second.template get<Role>().zuoBiao != 0;
  };
  EXPECT_EQ(std::ranges::count_if(server.world().roles, hasPlace), 2) << "Anna and the last one";
  // This phone is gone at the end of the statement, but the account has now been played and its
  // role has been changed.
  server.change(Phone(server, "ana").id, [](Player& p) { p.role.jinBi = 0; });
  // Gives the server one more occasion to clear away roles that nobody plays; this one has to
  // survive with its place and its change.
  guest.ask(FetchRoleListReq{"anne"});
  const Phone again(server, "ana");
  EXPECT_GT(number(again.record, "zuoBiao"), 0);
  EXPECT_EQ(number(again.record, "jinBi"), 0) << "what was spent does not come back";
}

TEST(Login, TellsThatTheAccountIsUsedElsewhere) {
  LocalServer server;
  Phone first(server, "anna"), second(server, "anna");
  EXPECT_EQ(first.heard().refusal(), Code::LoggedInElsewhere);
}

TEST(Login, RefusesWhatIsNotTheGuestsOwn) {
  LocalServer server;
  Phone anna(server, "anna"), guest(server);
  EXPECT_EQ(guest.ask(PlayerLoginReq{anna.id}).refusal(), Code::NotLoggedIn);
  EXPECT_EQ(guest.ask(OpenDaysReq{}).refusal(), Code::NotLoggedIn);
  // Now the guest has an account of its own, so the refusal that follows shows that the role must
  // belong to that account.
  guest.ask(FetchRoleListReq{"boris"}).get<FetchRoleListRes>();
  EXPECT_EQ(guest.ask(PlayerLoginReq{anna.id}).refusal(), Code::NotLoggedIn);
  EXPECT_TRUE(anna.connected());
}

TEST(Login, CanBeClosedOrFindNoRole) {
  LocalServer server;
  Phone guest(server);
  server->setDoors(Doors::NoRoles);
  EXPECT_TRUE(guest.ask(FetchRoleListReq{"anna"}).get<FetchRoleListRes>().roleList.empty());
  server->setDoors(Doors::Maintenance);
  EXPECT_EQ(guest.ask(FetchRoleListReq{"anna"}).refusal(), Code::Maintenance);
}

TEST(Login, AnswersAllThatTheClientLoads) {
  LocalServer server;
  Phone anna(server, "anna");
  const auto names = LoginLoadManager::information();
  MessageMergeReq merged;
  // All requests travel inside one message, whose own answer has to come last.
  for (std::string_view name : names) merged.opcodeList.push_back(opcodeOf(name));
  const Heard heard = anna.ask(merged);
  auto next = heard.begin();  // the answers keep their order; other news may stand between them
  for (std::string_view name : names) {
    // Cuts off the three letters of Req and puts the ending of the answer in their place;
    // AskAnswerInfo is the one that is answered by a Notify.
    std::string answer(name.substr(0, name.size() - 3));
    answer += answer == "AskAnswerInfo" ? "Notify" : "Rsp";
    // The search goes on from the last hit, so an answer that came before its predecessor is not
    // found.
    next = std::ranges::find(next, heard.end(), opcodeOf(answer), &Framer::Frame::opcode);
    ASSERT_NE(next, heard.end()) << answer;
  }
  EXPECT_EQ(heard.back().opcode, opcodeOf<MessageMergeRsp>());
  EXPECT_EQ(heard.get<ChatServerInfoRsp>().port, server->port());
}

TEST(Login, LetsNoRequestGoUnanswered) {
  LocalServer server;
  Phone anna(server, "anna"), chat(server);
  // A type that exists only in this test, so the server cannot know it. It is answered with the
  // server time.
  struct SomethingNewReq {};
  EXPECT_EQ(anna.ask(SomethingNewReq{}).get<FetchServerTimeRsp>().serverTime, 1'800'000'000);
  EXPECT_EQ(anna.ask(PlayerLoginDataReq{}).size(), 1);
  EXPECT_EQ(anna.ask(SaveGuideStepReq{3, 2}).size(), 1);
  // This phone never logged in; it registers with a ticket made from Anna's id.
  const auto news =
      chat.ask(ChatRegisterReq{.playerInfo = {anna.id}, .ticket = lineTicket(anna.id)});
  EXPECT_TRUE(news.all<FetchServerTimeRsp>().empty()) << "the chat server only listens";
}

TEST(Login, SurvivesGarbage) {
  LocalServer server;
  Phone anna(server, "anna"), vandal(server), other(server);
  vandal.send(std::string(100, '\xFF'));
  EXPECT_FALSE(vandal.connected());
  std::string cut = frame(FetchRoleListReq{"anna"});
  cut.resize(14);
  // The first byte is set to the shortened size, so that the frame seems whole and only its
  // content ends too early. It is then refused as unreadable.
  cut[0] = 14;
  other.send(cut);
  EXPECT_EQ(other.heard().refusal(), Code::Unreadable);
  EXPECT_TRUE(anna.connected());
}

TEST(Clock, AnnouncesEveryHourAndEachNewDayEvenLate) {
  LocalServer server;
  Phone anna(server, "anna");
  int midnights = 0;
  for (int hour = 0; hour < 24; ++hour) {
    server.pass(3600);
    // The comparison adds 1 for midnight and 0 for any other hour; get also requires that a notice
    // came in this very hour.
    midnights += anna.heard().get<TimeTriggerNotify>().hours == 0;
  }
  EXPECT_EQ(midnights, 1);
  // A phone that slept through the night.
  server.pass(30 * 3600);
  // The clock started at 08:00 UTC and has gone round once, so 30 hours lead to 14:00 on the next
  // day, with one midnight on the way.
  const auto told = anna.heard().all<TimeTriggerNotify>();
  EXPECT_EQ(std::ranges::count(told, 0, &TimeTriggerNotify::hours), 1);
}

// In a zone where it is 23:00 on Saturday, and the clocks are put back on Sunday night.
TEST(Clock, HasOneMidnightOnADayOfTwentyFiveHours) {
  // The rule puts the clocks back at three on the last Sunday of October. It has to be in force
  // before the server starts.
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
  tzset();
  LocalServer server(1792875600);
  Phone anna(server, "anna");
  std::vector<int> midnights;
  for (int hour = 1; hour <= 27; ++hour) {
    server.pass(3600);
    for (const auto& told : anna.heard().all<TimeTriggerNotify>())
      if (told.hours == 0) midnights.push_back(hour);
  }
  // From 23:00 the first midnight is 1 hour away, and the next one 25 hours later, at 26. Counting
  // 24 hours to a day would give 25.
  EXPECT_EQ(midnights, (std::vector{1, 26}));
  // The zone belongs to the whole process, so the tests that follow would inherit it.
  setenv("TZ", "UTC0", 1);
  tzset();
}

TEST(Naming, TakesOnlyFreeNamesThatFit) {
  LocalServer server;
  Phone anna(server, "anna"), boris(server, "boris");
  // The order matters: Anna takes the Chinese name, may ask for the same one again, and is then
  // refused any other.
  const struct {
    std::string name;
    std::int32_t refusal;
  } cases[] = {{"", Code::NameUnfit},
               {"A", Code::NameUnfit},
               {"ABCDEFGHIJKLM", Code::NameUnfit},
               {"two words", Code::NameUnfit},
               {"a#b", Code::NameUnfit},
               {"a\"b", Code::NameUnfit},
               {"<p>x", Code::NameUnfit},
               {"ab\xE2\x80\xAE", Code::NameUnfit},
               {"ab\xFF", Code::NameUnfit},
               {"Boris", Code::NameTaken},
               {"BORIS", Code::NameTaken},
               {"headquarters", Code::NameTaken},
               {"海军司令", 0},
               {"海军司令", 0},
               {"Other", Code::Impossible}};
  // Has to come before the cases, two of which expect this name to be taken, however its letters
  // are cased.
  boris.ask(NamingReq{"Boris"}).get<NamingRsp>();
  for (const auto& [name, refusal] : cases)
    EXPECT_EQ(anna.ask(NamingReq{name}).refusal(), refusal) << name;
  EXPECT_EQ(Phone(server, "anna").record.playerData.texts[0].value, "海军司令");
}

TEST(Naming, OffersNamesThatAreFree) {
  LocalServer server;
  std::set<std::string> names;
  for (int i = 0; i < 200; ++i) {
    // Three players share the 200 offers, so a name must not be offered twice either to the same
    // player or to another.
    Phone player(server, "player" + std::to_string(i % 3));
    const auto offered = player.ask(RandomNameReq{1}).get<RandomNameRsp>().name;
    EXPECT_TRUE(names.insert(offered).second) << offered;
    // The first three rounds cover each player once, who takes the offered name; this proves that
    // an offer can really be used.
    if (i < 3) {
      EXPECT_EQ(player.ask(NamingReq{offered}).refusal(), 0) << offered;
    }
  }
}

TEST(Role, TellsOfEachChangeBeforeTheAnswer) {
  LocalServer server;
  Phone anna(server, "anna");
  // Name and head change in one request, yet both arrive in a single notice: one text, one number,
  // and then the answer.
  const Heard heard = anna.ask(NamingReq{.name = "Anna", .head = 6});
  ASSERT_EQ(heard.size(), 2);
  EXPECT_EQ(heard[0].opcode, opcodeOf<PlayerAttrNotify>());
  const auto changes = heard.get<PlayerAttrNotify>();
  ASSERT_EQ(changes.attrStrList.size(), 1);
  EXPECT_EQ(changes.attrStrList[0].key, 1);
  EXPECT_EQ(changes.attrStrList[0].value, "Anna");
  EXPECT_EQ(changes.attrList.size(), 1);

  const auto level = anna.ask(CheatReq{"setLevel 30"}).get<PlayerAttrNotify>().attrList;
  ASSERT_EQ(level.size(), 1);
  EXPECT_EQ(level[0].key, 8);
  EXPECT_EQ(level[0].value, 30);
  // The level is 30 already, so nothing changes and no notice may come.
  EXPECT_TRUE(anna.ask(CheatReq{"setLevel 30"}).all<PlayerAttrNotify>().empty());
}

}  // namespace
}  // namespace server
