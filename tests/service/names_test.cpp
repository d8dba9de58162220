/*
 * Plays several players against one local server to check which name the server shows, finds or
 * refuses after a player or corps has been renamed. The fixture names three phones and gives them
 * what the tests need, and the tests then send requests and compare refusal codes, where 0 means
 * accepted. Time moves only through server.pass, so waiting periods are tested without delay. One
 * test reads the stored rows themselves, and the last one fills lists that several players write
 * to.
 */
#include <gtest/gtest.h>

#include "engine/storage.h"
#include "kite/message/bag/bag.h"
#include "kite/message/chat/chat.h"
#include "kite/message/circle/posts.h"
#include "kite/message/corps/corps.h"
#include "kite/message/corps/joining.h"
#include "kite/message/corps/news.h"
#include "kite/message/role/naming.h"
#include "kite/message/role/option.h"
#include "kite/message/service/friends.h"
#include "kite/message/service/mail.h"
#include "kite/rule/bag/item.h"
#include "server/bag/bag.h"
#include "server/circle/posts.h"
#include "server/command.h"
#include "server/corps/war/war.h"
#include "server/phone.h"
#include "server/service/mail.h"
#include "server/stand_ins.h"
#include "server/war/conquest_matches.h"
#include "server/world/map.h"

namespace server {
namespace {

struct People : testing::Test {
  LocalServer server;
  Phone anna{server, "anna"}, boris{server, "boris"}, clara{server, "clara"};

  // The order matters: the mail request brings the welcome at once, so that it cannot later arrive
  // behind a letter whose writer a test wants to see.
  People() {
    for (const auto& [phone, name] :
         {std::pair(&anna, "Anna"), std::pair(&boris, "Boris"), std::pair(&clara, "Clara")}) {
      phone->ask(NamingReq{name});
      phone->ask(MailInfoReq{});  // brings the welcome
      server.change(phone->id, [](Player& p) {
        runCommand(p, "setLevel 35");
        give(p, GameDef::ITEM_RENAME, 9);
        give(p, GameDef::ITEM_GOLD, 100'000);
      });
    }
  }
  std::int32_t rename(Phone& phone, const std::string& name) {
    return phone.ask(RenameReq{name}).refusal();
  }
  // Anna does the searching, whoever is sought. An id of 0 means that nobody answers to the name.
  std::int64_t whoIs(const std::string& name) {
    return anna.ask(FriendsSearchReq{name}).get<FriendsSearchRsp>().info.id;
  }
  // The sender's name in the last letter that this player has got.
  std::string lastWriter(Phone& reader) {
    // The list must not be empty, as back() needs a last letter. The list and the opened letter
    // each carry the sender's name, and both have to agree after a rename.
    const auto mails = reader.ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
    const auto read = reader.ask(ReadMailReq{OneMail, mails.back().id}).get<ReadMailRsp>();
    EXPECT_EQ(read.mailList.at(0).sender, mails.back().oppsiteName);
    return mails.back().oppsiteName;
  }
};

// Boris becomes Bobby and then Boris again, so each of the two names is in turn the former one.
// Both stay closed to Clara, while he himself may return to his own.
TEST_F(People, KeepTheNameThatTheyHaveGivenUpForThirtyDays) {
  boris.ask(SendMailReq{{"Anna"}, "", "We strike at noon"});
  ASSERT_EQ(rename(boris, "Bobby"), 0);
  // Written in lower case on purpose: a name that differs only in its capitals counts as the same.
  EXPECT_EQ(rename(clara, "boris"), Code::NameTaken);
  EXPECT_EQ(whoIs("Boris"), boris.id);
  EXPECT_EQ(lastWriter(anna), "Bobby");
  EXPECT_EQ(anna.ask(SendMailReq{{"Boris"}, "", "Agreed"}).refusal(), 0);
  EXPECT_EQ(lastWriter(boris), "Anna");
  EXPECT_EQ(rename(boris, "Boris"), 0) << "Boris takes it back";
  EXPECT_EQ(rename(clara, "Bobby"), Code::NameTaken);

  // One day more than the thirty, after which Bobby leads to nobody and Clara may have it.
  server.pass(31 * secondsOfDay);
  EXPECT_EQ(whoIs("Bobby"), 0);
  EXPECT_EQ(rename(clara, "Bobby"), 0);
  EXPECT_EQ(whoIs("Bobby"), clara.id);
}

TEST_F(People, FindARenamedCorpsByItsFormerName) {
  const auto found = [&](Phone& phone, const std::string& name) {
    return phone.ask(CorpsCreateReq{JoinFreely, FoundWithGold, name}).refusal();
  };
  const auto rename = [&](const std::string& name) {
    return anna.ask(CorpsChangeNameReq{name}).refusal();
  };
  ASSERT_EQ(found(anna, "Old Guard"), 0);
  ASSERT_EQ(rename("New Guard"), 0);
  EXPECT_EQ(found(boris, "old guard"), Code::CorpsNameTaken);
  EXPECT_EQ(
      boris.ask(CorpsSearchReq{"Old Guard"}).get<CorpsSearchRsp>().corpsDetail.summary.corpsName,
      "New Guard");
  server.pass(2 * secondsOfDay);
  // A corps may take back its own former name, which makes New Guard the former one now.
  EXPECT_EQ(rename("Old Guard"), 0);
  // Anna is the sole member, so the corps ends when she quits. Its former name is then free at
  // once, without any waiting period.
  anna.ask(CorpsQuitReq{roleAt(server.world(), anna.id).junTuanId});
  EXPECT_EQ(found(boris, "New Guard"), 0) << "the corps has ended";
}

// Whatever else keeps a name beside an id would show an outdated one for good.
TEST_F(People, LeaveTheirFormerNameOnlyInRecordsOfAMoment) {
  // These are parts of storage keys. Rows whose key contains one of them may keep the old name.
  constexpr std::string_view ofAMoment[] = {"ChatHistory",  "ConquestRun", "CorpsFeeds",
                                            "DuelReport",   "FiledReport", "FormerNames",
                                            "PrivateChats", "ReportList"};
  // Here today's name is looked up whenever one is shown.
  constexpr std::string_view lookedUp[] = {"Bookmarks", "Mailbox", "MarchingTroop", "WarRecord",
                                           "WarTroops"};
  // The check below is a plain text search, so the former name must be a word that no other stored
  // data contains.
  const std::string former = "Zebediah", today = "Zoroaster";
  // The rename comes before all the actions below, so that whatever they record is written under
  // the former name.
  rename(boris, former);
  server->change(populate);
  boris.cheat("corps 1");
  anna.cheat("corps 3");
  boris.ask(CorpsMessagePublishReq{roleAt(server.world(), boris.id).junTuanId, 0, "Hello"});
  boris.ask(SendMailReq{{"Anna"}, "", "Hello"});
  boris.ask(CirclePostReportReq{"Hello"});
  const auto home = std::int32_t(roleAt(server.world(), boris.id).zuoBiao);
  anna.ask(FriendsCollectReq{home, 0, GameDef::TROOP_PLAYER});
  for (const char* stage :
       {"conquest 2 in", "conquest 6", "warlord 4 in", "corpsWar 2 in", "corpsWar 5"})
    boris.cheat(std::string("stage ") + stage);
  server.pass(3600);
  rename(boris, today);

  std::string notice;
  const auto rows = engine::Storage::open(server.settings.file, notice);
  for (const auto& key : rows->keys()) {
    const auto isOf = [&](auto part) { return key.find(part) != key.npos; };
    // Rows of neither list must be free of the former name. A new kind of row that stores names
    // fails here until it is put in one of the lists or drops the name.
    if (std::ranges::none_of(ofAMoment, isOf) && std::ranges::none_of(lookedUp, isOf))
      EXPECT_EQ(rows->text(key).find(former), std::string::npos) << key;
  }
  EXPECT_EQ(anna.ask(FriendsInfoReq{}).get<FriendsInfoRsp>().collectList.at(0).name, today);
  // The rows excused as looked up are checked by what they show. Rounds in which Boris has no side
  // are passed over.
  for (const auto& [group, round] : conquestRun(server.world()).rounds)
    if (const auto* side = round.find(boris.id)) EXPECT_EQ(side->name, today);
  const auto warriors = memberRanking(server.world(), LocalWar);
  EXPECT_EQ(std::ranges::count(warriors, today, [](auto& one) { return one.row.name; }), 1);
}

// A list to which several write. When it is full, each new line costs the most frequent writer one.
struct SharedList {
  const char* name;
  // Adds one line on behalf of the given player.
  std::function<void(Phone&, const std::string& line)> write;
  std::function<std::vector<std::string>()> read;
};

TEST_F(People, WhoWriteMostLoseTheirOldestLineInAFullList) {
  anna.cheat("corps 1");
  const auto corpsId = roleAt(server.world(), anna.id).junTuanId;
  anna.ask(CirclePostReportReq{"Hello"});
  const auto post = anna.ask(CircleGetReportReq{}).get<CircleGetReportRsp>().reportList.at(0).id;
  anna.ask(MailInfoReq{});
  server.change(anna.id, [](Player& p) {
    // Five letters from the server itself, which Boris's flood must not push out of the mailbox.
    for (int i = 0; i < 5; ++i) sendMail(p, {.cfgId = 3, .args = {"Notice"}});
  });
  const SharedList lists[] = {
      {"mailbox",
       [](Phone& writer, auto& line) { writer.ask(SendMailReq{{"Anna"}, line, "Hello"}); },
       [&] {
         std::vector<std::string> lines;
         for (const auto& mail : anna.ask(MailInfoReq{}).get<MailInfoRsp>().mailList)
           lines.push_back(mail.cfgId == 3 ? "Notice" : mail.title);
         return lines;
       }},
      {"board",
       [&](Phone& writer, auto& line) { writer.ask(CorpsMessagePublishReq{corpsId, 0, line}); },
       [&] {
         std::vector<std::string> lines;
         for (int page = 1; page <= 10; ++page)
           for (const auto& message : anna.ask(CorpsMessageBoardReq{corpsId, page})
                                          .template get<CorpsMessageBoardRsp>()
                                          .messageList)
             lines.push_back(message.content);
         return lines;
       }},
      {"comments",
       [&](Phone& writer, auto& line) { writer.ask(CircleReportMessagePublishReq{post, line}); },
       [&] {
         std::vector<std::string> lines;
         // Comments are read straight from the world, the other two lists through Anna's requests.
         for (const auto& comment : server.world().all<CirclePost>().at(post).comments)
           lines.push_back(comment.text);
         return lines;
       }},
  };
  for (const auto& [name, write, read] : lists) {
    SCOPED_TRACE(name);
    write(clara, "from Clara");
    write(boris, "first");
    // Boris has now written 201 lines and Clara one. Hers is older than all of his, so dropping
    // simply the oldest line would lose it; instead his "first" has to go.
    for (int i = 0; i < 200; ++i) write(boris, "x");
    const auto left = read();
    EXPECT_EQ(std::ranges::count(left, "from Clara"), 1);
    EXPECT_EQ(std::ranges::count(left, "first"), 0);
    // The name is a plain character pointer, so it is turned into a string to compare the text and
    // not the addresses.
    if (name == std::string("mailbox")) EXPECT_EQ(std::ranges::count(left, "Notice"), 5);
  }
}

}  // namespace
}  // namespace server
