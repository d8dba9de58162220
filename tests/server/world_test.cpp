/*
 * Checks what a handler can count on: a refused or failing step is undone, changes are saved
 * before the answer goes out, deadlines outlast a restart, and damage to the saved file costs
 * little and is told. Most tests use the Shelf feature, whose requests and deadlines change a
 * shelf and in part fail on purpose. Damage is done by editing the file or its rows and
 * restarting, since a restart opens whatever server.settings.file names by then. A ShelfPutReq
 * with a count of 0 reads a place without changing it.
 */
#include "engine/files.h"
#include "engine/full_disk.h"
#include "engine/log.h"
#include "engine/log_sink.h"
#include "engine/storage.h"
#include "kite/data/layout.h"
#include "kite/message/chat/chat.h"
#include "kite/message/circle/circle.h"
#include "kite/message/login/local_server.h"
#include "kite/message/role/naming.h"
#include "server/phone.h"
#include "server/rows.h"

// A feature as any other, to see what a handler can rely on.
namespace server {
namespace {

struct ShelfPutReq {
  std::int32_t place = 0;
  std::int32_t count = 0;
  std::int64_t giveTo = 0;
};
struct ShelfPutRsp {
  std::int32_t place = 0;
  std::int32_t count = 0;
};
struct ShelfGiftNotify {
  std::int32_t count = 0;
};
struct ShelfBakeReq {
  std::int32_t seconds = 0;
  std::int32_t place = 0;
};
struct ShelfRipeNotify {
  std::int32_t place = 0;
};
struct ShelfDropReq {};
struct ShelfTellReq {
  std::int32_t count = 0;
  std::string place;  // of another type than in the answer
};

struct ShelfDustReq {};  // takes long
struct ShelfDustRsp {};

// A new shelf holds 10 at place 1, the number from which the counts in the tests start.
struct Shelf {
  std::map<std::int32_t, std::int32_t> places = {{1, 10}};
};

struct Parcel {
  std::int64_t id = 0;
  std::string label;
};
engine::Clock* dustedOn = nullptr;

const Feature shelf([] {
  answer<ShelfPutReq>([](Player& p, auto& m) {
    // A place that doesn't exist is refused as Impossible, where operator[] would have created it.
    int& count = required(p.get<Shelf>().places, m.place) += m.count;
    if (m.giveTo != 0) {
      Player friendly(p.world, m.giveTo);
      friendly.get<Shelf>().places[2] += m.count;
      friendly.push(ShelfGiftNotify{m.count});
    }
    p.role.tie -= m.count;
    // Refuses after the changes and the gift's message, so that there is something to undo.
    if (count > 20) refuse(7);
    return ShelfPutRsp{m.place, count};
  });
  answer<ShelfBakeReq>([](Player& p, auto& m) { p.later(m.seconds, "ripe", m.place); });
  // Three handlers share this deadline: the first sends a message, the second clears the shelf and
  // then fails in one way or another, the third adds 1 to the place. The tests expect the message
  // and the 1 but no cleared shelf, so a failure must undo its own handler's changes and no
  // others.
  due("ripe", [](Player& p, auto place) { p.push(ShelfRipeNotify{std::int32_t(place)}); });
  due("ripe", [](Player& p, auto place) {
    p.get<Shelf>().places.clear();
    if (place == 13) throw std::logic_error("bad luck");
    refuse(7);
  });
  due("ripe", [](Player& p, auto place) { ++p.get<Shelf>().places[std::int32_t(place)]; });
  answer<ShelfDropReq>([](Player& p, auto&) {
    p.get<Shelf>().places.clear();
    throw std::logic_error("it was nailed to the wall");
  });
  echo<ShelfTellReq, ShelfPutRsp>();
  // Costs 0.05 seconds of the test's clock, so 100 of them take 5 seconds.
  answer<ShelfDustReq>([](Player&, auto&) {
    if (dustedOn) dustedOn->advance(0.05);
    return ShelfDustRsp{};
  });
});

TEST(World, ForgetsARefusedRequest) {
  LocalServer server;
  Phone anna(server, "anna"), boris(server, "boris");
  // 10 + 11 = 21 is over the limit of 20, so the gift to boris and its message must vanish as
  // well.
  EXPECT_EQ(anna.ask(ShelfPutReq{1, 11, boris.id}).refusal(), 7);
  EXPECT_EQ(anna.ask(ShelfPutReq{99, 1}).refusal(), Code::Impossible);
  EXPECT_EQ(anna.ask(ShelfPutReq{1, 1, 12345}).refusal(), Code::Impossible);
  EXPECT_TRUE(boris.heard().empty());
  // Exactly 20 is still allowed. Had the refused 11 stayed, this would come to 31.
  EXPECT_EQ(anna.ask(ShelfPutReq{1, 10, boris.id}).get<ShelfPutRsp>().count, 20);
  EXPECT_EQ(boris.heard().get<ShelfGiftNotify>().count, 10);
  EXPECT_EQ(boris.ask(ShelfPutReq{2, 0}).get<ShelfPutRsp>().count, 10);
}

// A mistake in the code is no refusal, and costs no more than the one step that it is in.
TEST(World, OutlivesFaultsOfItsOwn) {
  const engine::QuietLog faultsAreExpected;
  LocalServer server;
  Phone anna(server, "anna");
  const auto logged = [](const std::string& name) {
    return engine::logCount("The local server failed in " + name);
  };
  const auto requests = logged("ShelfDropReq"), deadlines = logged("deadline ripe 13");
  EXPECT_EQ(anna.ask(ShelfDropReq{}).refusal(), Code::ServerFault);
  EXPECT_EQ(logged("ShelfDropReq"), requests + 1);
  anna.ask(ShelfBakeReq{10, 13});
  anna.ask(ShelfBakeReq{10, 14});
  server.pass(10);
  EXPECT_EQ(logged("deadline ripe 13"), deadlines + 1);
  EXPECT_EQ(anna.heard().all<ShelfRipeNotify>().size(), 2);
  for (const int place : {13, 14})
    EXPECT_EQ(anna.ask(ShelfPutReq{place, 0}).get<ShelfPutRsp>().count, 1);
  EXPECT_EQ(anna.ask(ShelfPutReq{1, 0}).get<ShelfPutRsp>().count, 10);
}

// Of all features: nonsense is refused or carried out, but never ends the server or meets silence.
TEST(World, SurvivesNonsenseInEveryRequest) {
  const std::set quiet = {opcodeOf<ChatRegisterReq>(), opcodeOf<CircleRegisterReq>()};
  const engine::QuietLog refusalsAreExpected;
  LocalServer server;
  std::optional<Phone> phone;
  for (const auto& [opcode, handler] : detail::rules().answers) {
    // The phone's own, and one that always fails.
    if (opcode == opcodeOf<MarkReq>() || opcode == opcodeOf<ShelfDropReq>()) continue;
    for (char filling : {0, 1, 0x40, 0x7F, -1}) {
      // Nonsense may end the login, so the phone is replaced when its role is no longer online.
      if (!phone || !isOnline(server.world(), phone->id)) phone.emplace(server, "anna");
      Phone& anna = *phone;
      // The first four bytes stay as frame() wrote them, the next four name the request, and all
      // others are overwritten with the filling. The text of 200 characters leaves plenty of them
      // to misread.
      std::string bytes = frame(ShelfTellReq{0, std::string(200, filling)});
      std::memcpy(&bytes[4], &opcode, 4);
      std::fill(bytes.begin() + 8, bytes.end(), filling);
      anna.send(bytes);
      const Heard heard = anna.heard();
      EXPECT_TRUE(!heard.empty() || quiet.contains(opcode)) << opcode;
      EXPECT_NE(heard.refusal(), Code::ServerFault) << detail::rules().names.at(opcode);
      EXPECT_TRUE(anna.connected()) << opcode;
    }
  }
}

TEST(World, EchoesFieldsOfEqualNameAndType) {
  LocalServer server;
  Phone anna(server, "anna");
  const auto told = anna.ask(ShelfTellReq{5, "3"}).get<ShelfPutRsp>();
  EXPECT_EQ(told.count, 5);
  EXPECT_EQ(told.place, 0);
}

TEST(World, KeepsDeadlines) {
  LocalServer server;
  Phone anna(server, "anna");
  anna.ask(ShelfBakeReq{100, 5});
  anna.ask(ShelfBakeReq{200, 6});
  anna.ask(ShelfBakeReq{10, 6});  // moves it
  // Place 6 has moved from second 200 to 10, so 99 seconds bring it alone, the next one brings
  // place 5, and nothing is left for second 200.
  server.pass(99);
  EXPECT_EQ(anna.heard().get<ShelfRipeNotify>().place, 6);
  server.pass(1);
  EXPECT_EQ(anna.heard().get<ShelfRipeNotify>().place, 5);
  server.pass(200);
  EXPECT_TRUE(anna.heard().all<ShelfRipeNotify>().empty());

  anna.ask(ShelfBakeReq{100, 7});
  server.restart(1000);
  EXPECT_EQ(Phone(server, "anna").ask(ShelfPutReq{7, 0}).get<ShelfPutRsp>().count, 1)
      << "what fell due while the server was stopped";

  Phone(server, "anna").ask(ShelfBakeReq{100, 8});
  server.restart(-86400);
  Phone again(server, "anna");
  // The clock shows a day less, but the deadline has kept its distance: nothing after 99 seconds,
  // the message after 100.
  server.pass(99);
  EXPECT_TRUE(again.heard().all<ShelfRipeNotify>().empty());
  server.pass(1);
  EXPECT_EQ(again.heard().get<ShelfRipeNotify>().place, 8) << "the date was set back";
}

TEST(World, MeetsADeadlineAtItsExactTimeAlsoAfterARestart) {
  // Doubles of this size lie 2^-22 apart, so the sum is held exactly, while six decimals would
  // round the fraction of about 0.00000048 to 0.
  LocalServer server(1'800'000'000 + 0x1p-21);  // which six decimals can't hold
  Phone anna(server, "anna");
  anna.ask(ShelfBakeReq{100, 5});
  server.restart();
  EXPECT_EQ(server.world().deadlines.when(anna.id, "ripe", 5), server.clock.seconds() + 100);
}

TEST(World, IsSavedBeforeItAnswers) {
  LocalServer server;
  Phone anna(server, "anna");
  anna.ask(ShelfPutReq{1, 5});
  const std::string copy = server.folder / "copy";  // as if the program had died now
  // The latest changes may still stand in the -wal file beside the main one, so both are copied.
  for (const std::string ending : {"", "-wal"})
    engine::writeFile(copy + ending, *engine::readFile(server.settings.file + ending));
  // Comes after the copy and must be missing from it: 10 + 5 = 15 below, not 16.
  anna.ask(ShelfPutReq{1, 1});
  server.settings.file = copy;
  server.restart();
  EXPECT_EQ(Phone(server, "anna").ask(ShelfPutReq{1, 0}).get<ShelfPutRsp>().count, 15);
}

TEST(World, SetsADamagedFileAside) {
  LocalServer server;
  const std::int64_t id = Phone(server, "anna").id;
  const std::string stored(5000, '?');
  server.settings.file = server.folder / "damaged";
  engine::writeFile(server.settings.file, stored);
  server.restart();
  EXPECT_EQ(engine::readFile(server.settings.file + ".damaged"), stored);
  EXPECT_EQ(Phone(server, "boris").id, id) << "the first role of a new world";
}

// A damaged spot on the disk, or a field that a later version has given another type.
TEST(World, NeverOverwritesWhatItCannotRead) {
  const engine::QuietLog damagesAreExpected;
  const std::string sound = R"({["places"] = {[1] = 3,[2] = 4,},})";
  std::string zeros = sound;
  // Wipes the value of place 1 and the beginning of the next entry, in the middle of the text. The
  // other samples are cut short, hold a number where a table belongs, or are no table at all.
  std::fill(zeros.begin() + 20, zeros.begin() + 25, '\0');
  for (const std::string& damaged :
       {zeros, sound.substr(0, 20), std::string(R"({["places"] = 5,})"), std::string("?!")}) {
    LocalServer server;
    std::string notice;
    const auto rows = [&] { return engine::Storage::open(server.settings.file, notice); };
    const auto id = Phone(server, "anna").id;
    const std::string part = "role/" + std::to_string(id) + "/Shelf";
    server.change(id, [](Player& p) { p.role.tie = 77; });
    rows()->setText(part, damaged);
    server.restart();

    std::optional<Phone> anna(std::in_place, server, "anna");
    const auto logged = engine::logCount("The saved Shelf of player " + std::to_string(id));
    // The unreadable shelf starts again with 10, and the 1 makes 11.
    EXPECT_EQ(anna->ask(ShelfPutReq{1, 1}).get<ShelfPutRsp>().count, 11);
    EXPECT_EQ(engine::logCount("The saved Shelf of player " + std::to_string(id)), logged + 1);
    // The warning comes again with the second request, and stops once PartLostShownReq has
    // confirmed that it was shown.
    for (int times = 0; times < 2; ++times)
      EXPECT_EQ(anna->ask(FetchServerTimeReq{}).get<ServerWarningNotify>().code, Code::PartLost);
    anna->ask(PartLostShownReq{});
    EXPECT_EQ(roleAt(server.world(), id).tie, 76) << "all other parts go on";
    anna.reset();
    server.restart();
    anna.emplace(server, "anna");
    EXPECT_EQ(anna->ask(ShelfPutReq{1, 0}).get<ShelfPutRsp>().count, 11);
    EXPECT_TRUE(anna->ask(FetchServerTimeReq{}).all<ServerWarningNotify>().empty());
    const auto stored = rows();
    // The unreadable text must be kept unchanged under exactly one key that begins with unread/
    // and the name of its row.
    EXPECT_EQ(std::ranges::count_if(stored->keys(),
                                    [&](const auto& key) {
                                      return key.starts_with("unread/" + part) &&
                                             stored->text(key) == damaged;
                                    }),
              1);
  }
}

TEST(World, LosesNothingToADamagedDiskWithoutAWord) {
  const engine::QuietLog damagesAreExpected;
  LocalServer server;
  const auto id = Phone(server, "anna").id;
  server.change(id, [](Player& p) {
    p.role.jueSeMing = "Anna";
    p.role.dengJi = 40;
    p.role.jinBi = 1234;
  });
  server.restart();  // all is in one file now
  server.restart();
  const std::string whole = *engine::readFile(server.settings.file);
  constexpr std::size_t sector = 512;
  int told = 0;
  for (const auto* spot : {"jueSeMing", "baoShi"})  // a long text lies in several places
    for (std::size_t number = 0; number < 16; ++number) {
      // Runs from 8 sectors before the found text to 7 behind it. If the text stands at byte
      // 10000, which is in sector 19, the wiped sectors begin at 5632, 6144 and so on up to 13312.
      const std::size_t at = (whole.find(spot) / sector + number - 8) * sector;
      std::string damaged = whole;
      for (std::size_t i = at; i < std::min(at + sector, whole.size()); ++i) damaged[i] = '\0';
      server.settings.file = server.folder / spot + std::to_string(number);
      engine::writeFile(server.settings.file, damaged);
      server.restart();
      Phone anna(server, "anna");
      const auto& role = roleAt(server.world(), anna.id);
      const bool isTold = !anna.ask(PlayerGainTipsReq{}).all<ServerWarningNotify>().empty();
      EXPECT_TRUE(isTold || (role.dengJi == 40 && role.jinBi == 1234)) << server.settings.file;
      told += isTold;
    }
  // At least one wiped sector must have done harm that was told, or the loop would prove little.
  EXPECT_GT(told, 0);
}

TEST(World, KeepsWhatStandsBeforeADamagedSpot) {
  const engine::QuietLog damagesAreExpected;
  LocalServer server;
  const auto id = Phone(server, "anna").id;
  server.change(id, [](Player& p) {
    p.role.jueSeMing = "Anna";
    p.role.dengJi = 40;
  });
  server->change([](World& world) { world.all<Parcel>().add().label = "whole"; });
  // Wipes a row's text from the first place where the given word stands to its end; the word must
  // occur in it. The storage is closed when the lambda returns, before the restart opens the file
  // again.
  const auto damage = [&](const std::string& key, const std::string& from) {
    std::string notice;
    const auto rows = engine::Storage::open(server.settings.file, notice);
    std::string text = rows->text(key);
    std::fill(text.begin() + std::ptrdiff_t(text.find(from)), text.end(), '\0');
    rows->setText(key, text);
  };
  damage("role/" + std::to_string(id) + "/Role", "jingYan");
  // The text no longer holds the id after this, but the row's key still ends in 1, and the parcel
  // must be found with that id.
  damage("record/Parcel/1", "id");
  server.restart();
  const Phone anna(server, "anna");
  const auto& role = roleAt(server.world(), id);
  EXPECT_EQ(role.jueSeMing, "Anna");
  EXPECT_EQ(role.dengJi, 40);
  EXPECT_NE(role.zuoBiao, 0) << "the base has a place again";
  EXPECT_EQ(server.world().all<Parcel>().at(1).id, 1) << "others still find it";
}

TEST(World, GoesOnWithWhatADestroyedPageLeaves) {
  const engine::QuietLog damagesAreExpected;
  constexpr int parcels = 3000;
  LocalServer server;
  const auto id = Phone(server, "anna").id;
  server->change([](World& world) {
    for (int i = 0; i < parcels; ++i) world.all<Parcel>().add().label = "parcel";
  });
  server.restart();  // all is in one file now
  server.restart();
  std::string bytes = *engine::readFile(server.settings.file);
  constexpr std::size_t page = 4096;
  // Overwrites the page in the middle: of 100 pages, the one that begins at 50 * 4096 = 204800.
  std::fill_n(bytes.begin() + std::ptrdiff_t(bytes.size() / page / 2 * page), page, '\xFF');
  server.settings.file = server.folder / "damaged";
  engine::writeFile(server.settings.file, bytes);
  // The first start must warn exactly once and the second not at all, because the warning was
  // confirmed in between; the bool is compared as 1 or 0.
  for (const bool isNews : {true, false}) {
    server.restart();
    Phone anna(server, "anna");
    EXPECT_EQ(anna.id, id);
    EXPECT_EQ(anna.ask(PlayerGainTipsReq{}).all<ServerWarningNotify>().size(), isNews);
    anna.ask(PartLostShownReq{});
    const auto all = server.world().all<Parcel>();
    EXPECT_GT(std::distance(all.begin(), all.end()), parcels * 9 / 10);
  }
  EXPECT_FALSE(engine::readFile(server.settings.file + ".other"));
}

TEST(World, TellsOfARowWhoseKeyIsDamaged) {
  const engine::QuietLog damagesAreExpected;
  // One key is damaged in the kind of its row, the other in the number of the role, so neither
  // names the role that anna has.
  for (const std::string at : {"ro!e/", "role/1!"}) {
    LocalServer server;
    const auto id = Phone(server, "anna").id;
    std::string notice;
    engine::Storage::open(server.settings.file, notice)
        ->setText(at + std::to_string(id) + "/Shelf", "{}");
    for (const bool isNews : {true, false}) {
      server.restart();
      Phone anna(server, "anna");
      EXPECT_EQ(anna.ask(PlayerGainTipsReq{}).all<ServerWarningNotify>().size(), isNews);
      anna.ask(PartLostShownReq{});
    }
  }
}

TEST(World, TellsWhoeverAsksForAnAccountThatIsDamaged) {
  const engine::QuietLog damagesAreExpected;
  LocalServer server;
  const auto id = Phone(server, "anna").id;
  std::string notice;
  engine::Storage::open(server.settings.file, notice)
      ->setText("role/" + std::to_string(id) + "/Account", "?!");
  for (const bool isNews : {true, false}) {
    server.restart();
    Phone anna(server, "anna");
    // The damaged row no longer tells whose account it was, so the name leads to another role.
    EXPECT_NE(anna.id, id);
    EXPECT_EQ(anna.ask(PlayerGainTipsReq{}).all<ServerWarningNotify>().size(), isNews);
    anna.ask(PartLostShownReq{});
  }
}

TEST(World, TellsWhenItCannotSaveAndCatchesUpLater) {
  LocalServer server;
  Phone anna(server, "anna");
  {
    const FullDisk full;
    EXPECT_EQ(anna.ask(ShelfPutReq{1, 5}).get<ServerWarningNotify>().code, Code::NotSaved);
  }
  // The disk has room for a moment, and this request lets the server catch up. The 16 below is 10
  // + 5 + 1, so it needs the 5 to have reached the disk.
  EXPECT_EQ(anna.ask(FetchServerTimeReq{}).refusal(), 0);
  {
    const FullDisk full;
    server.restart();
    Phone again(server, "anna");
    EXPECT_EQ(again.ask(ShelfPutReq{1, 1}).get<ShelfPutRsp>().count, 16);
    EXPECT_EQ(again.ask(PlayerGainTipsReq{}).get<ServerWarningNotify>().code, Code::NotSaved)
        << "what came before the main screen is closed by it";
  }
  // No request has come since the disk had room again, so the ending server itself must still save
  // the 16.
  server.restart();
  EXPECT_EQ(Phone(server, "anna").ask(ShelfPutReq{1, 0}).get<ShelfPutRsp>().count, 16)
      << "the disk was full at the start";
}

TEST(World, UndoesAndSavesRecordsOneByOne) {
  LocalServer server;
  // Quotes and braces also mark the structure of a saved row, so this label must come back as
  // plain text.
  const std::string label = R"(say "hello", #2:"} \)";
  const auto listed = [&] {
    std::string list;
    for (const auto& parcel : server.world().all<Parcel>())
      list += std::to_string(parcel.id) + parcel.label;
    return list;
  };
  const auto shuffle = [](World& world) {
    world.all<Parcel>().add().label = "new";
    world.all<Parcel>().change(2).label = "changed";
    // This is the parcel added above: after three others it has id 4.
    world.all<Parcel>().erase(4);
    world.all<Parcel>().erase(3);
    world.later(5, "parcel");
  };
  server->change([&](World& world) {
    for (const std::string& text : {label, {"b"}, {"c"}}) world.all<Parcel>().add().label = text;
  });
  server->change([&](World& world) { shuffle(world), refuse(1); });
  EXPECT_EQ(listed(), "1" + label + "2b3c");
  EXPECT_FALSE(server.world().deadlines.when(0, "parcel", 0));
  server->change(shuffle);
  server.restart();
  // Gets id 5 although 2 is the highest one left: 4 was given out and erased, and is not used
  // again even after a restart. The 4 of the refused round, however, was free again.
  server->change([](World& world) { world.all<Parcel>().add(); });
  EXPECT_EQ(listed(), "1" + label + "2changed5");
}

// A gift makes its receiver pay a tax, which is another change of another role.
struct Purse {
  std::int64_t giveTo = 0;
};
// The first hook answers a changed purse by changing another role, and that change must in turn be
// told to its phone. The second comes later: its message must stand behind the gift's, which the
// change itself has pushed.
const Feature purse([] {
  changed<Purse>([](Player& p, auto&) { Player(p.world, p.get<Purse>().giveTo).role.tie -= 7; });
  afterwards<Purse>([](Player& p, auto&) { p.push(ShelfRipeNotify{}); });
});

TEST(World, CallsHooksForWhatHooksChange) {
  LocalServer server;
  Phone anna(server, "anna"), boris(server, "boris");
  server.change(anna.id, [&](Player& p) {
    p.get<Purse>().giveTo = boris.id;
    p.push(ShelfGiftNotify{});
  });
  EXPECT_FALSE(boris.heard().get<PlayerAttrNotify>().attrList.empty());
  EXPECT_EQ(anna.heard().back().opcode, opcodeOf<ShelfRipeNotify>());
}

// The single file in which earlier versions kept everything.
struct SavedRole {
  std::int64_t roleId = 0;
  std::vector<NameString> parts;
};
struct SavedWorld {
  std::vector<NameString> shared;
  std::vector<SavedRole> roles;
  std::vector<Deadline> deadlines;
  double now = 0;
};

TEST(World, GoesOnWithTheGameOfAnEarlierVersion) {
  LocalServer server;
  const double now = server.clock.seconds();
  server.settings = {.file = server.folder / "new", .oldFile = server.folder / "server.txt"};
  const SavedRole role{
      firstHumanId + 4,
      {{"Account", R"({["name"] = "o'hara",})"}, {"Shelf", R"({["places"] = {[1] = 3,},})"}}};
  // Clients used to send blanks behind the name of an account.
  const SavedRole similar{firstHumanId + 3, {{"Account", R"({["name"] = "o'hara ",})"}}},
      other{firstHumanId + 2, {{"Account", R"({["name"] = "mia ",})"}}};
  engine::writeFile(
      server.settings.oldFile,
      frame(SavedWorld{{}, {other, similar, role}, {{now + 10, role.roleId, "ripe", 1}}, now}));
  server.restart();
  server.restart(10);
  // The exact name must win, although the one with a blank stands before it in the file and has
  // the lower id. Its shelf held 3, and the deadline taken over from the old file has added 1.
  EXPECT_EQ(Phone(server, "o'hara").ask(ShelfPutReq{1, 0}).get<ShelfPutRsp>().count, 4);
  EXPECT_EQ(Phone(server, "mia").id, other.roleId);
}

TEST(World, WithstandsBadNamesAndFloods) {
  LocalServer server;
  Phone anna(server, "anna");
  // A quote is refused for a new account, while o'hara in the test above, who was already in the
  // file, gets in.
  for (const std::string& account :
       {{}, {"a\"b"}, {"a'b"}, {"a\nb"}, std::string(33, 'x'), std::string(1 << 20, 'x')})
    EXPECT_EQ(Phone(server).ask(FetchRoleListReq{account}).refusal(), Code::AccountUnfit);
  EXPECT_EQ(server.world().roles.size(), 1);
  const MessageMergeReq flood{std::vector(2000, opcodeOf<FetchServerTimeReq>())};
  EXPECT_EQ(anna.ask(flood).size(), 1);
  // A phone's socket calls back through this, so a phone must stay where it is; a deque doesn't
  // move its elements when it grows at the end.
  std::deque<Phone> idle;
  while (idle.size() < 100) idle.emplace_back(server);
  EXPECT_NE(Phone(server, "boris").id, 0);
  // The first of the phones that never logged in has been dropped, while anna, who has a role,
  // stays connected.
  EXPECT_FALSE(idle.front().connected());
  EXPECT_TRUE(anna.connected());
}

TEST(World, LetsNobodyWaitForAllThatAnotherHasAskedFor) {
  LocalServer server;
  Phone anna(server, "anna");
  auto boris = std::make_unique<Phone>(server, "boris");
  dustedOn = &server.clock;
  const MessageMergeReq merged{std::vector(100, opcodeOf<ShelfDustReq>())};
  std::string one;
  for (int i = 0; i < 100; ++i) one += frame(ShelfDustReq{});
  for (const std::string& many : {one, frame(merged)}) {
    anna.send(many);
    server.step();
    const double asked = server.clock.seconds();
    EXPECT_EQ(boris->ask(ShelfPutReq{1, 0}).refusal(), 0);
    // All of anna's requests take 5 seconds together, so fewer than ten of them may come before
    // his answer.
    EXPECT_LT(server.clock.seconds() - asked, 0.5);
    EXPECT_EQ(anna.heard().all<ShelfDustRsp>().size(), 100);
  }
  // What a player has asked for before leaving is still carried out.
  const auto id = boris->id;
  // Two slow requests go first, so that the gift may still be waiting when he leaves.
  boris->send(frame(ShelfDustReq{}) + frame(ShelfDustReq{}) + frame(ShelfPutReq{1, 3, anna.id}));
  boris = nullptr;
  while (isOnline(server.world(), id)) server.step();
  EXPECT_EQ(anna.heard().get<ShelfGiftNotify>().count, 3);
  dustedOn = nullptr;
}

// An older file: its shelf had another field, and none of ours.
TEST(World, FillsWhatOlderFilesLack) {
  State old;
  // The field that the file lacks keeps its starting value, and the unknown one is gone when the
  // shelf is written again.
  old.restore({{"Shelf", "{[\"colour\"] = 3,}"}});
  EXPECT_EQ(old.get<Shelf>().places.at(1), 10);
  EXPECT_EQ(old.stored()[0].value, "{[\"places\"] = {[1] = 10,},}");
}

}  // namespace
}  // namespace server
