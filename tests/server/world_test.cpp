#include "engine/files.h"
#include "kite/message/chat/chat.h"
#include "kite/message/circle/circle.h"
#include "server/phone.h"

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
struct ShelfTellReq {
  std::int32_t count = 0;
  std::string place;  // of another type than in the answer
};

struct Shelf {
  std::map<std::int32_t, std::int32_t> places = {{1, 10}};
};

const Feature shelf([] {
  answer<ShelfPutReq>([](Player& p, auto& m) {
    int& count = p.get<Shelf>().places.at(m.place) += m.count;
    if (m.giveTo != 0) {
      Player friendly(p.world, m.giveTo);
      friendly.get<Shelf>().places[2] += m.count;
      friendly.push(ShelfGiftNotify{m.count});
    }
    p.role.tie -= m.count;
    if (count > 20) refuse(7);
    return ShelfPutRsp{m.place, count};
  });
  answer<ShelfBakeReq>([](Player& p, auto& m) { p.later(m.seconds, "ripe", m.place); });
  due("ripe", [](Player& p, auto place) { p.push(ShelfRipeNotify{std::int32_t(place)}); });
  due("ripe", [](Player& p, auto place) { ++p.get<Shelf>().places[std::int32_t(place)]; });
  echo<ShelfTellReq, ShelfPutRsp>();
});

TEST(World, ForgetsARefusedRequest) {
  LocalServer server;
  Phone anna(server, "anna"), boris(server, "boris");
  EXPECT_EQ(anna.ask(ShelfPutReq{1, 11, boris.id}).refusal(), 7);
  EXPECT_EQ(anna.ask(ShelfPutReq{99, 1}).refusal(), Code::Impossible);
  EXPECT_EQ(anna.ask(ShelfPutReq{1, 1, 12345}).refusal(), Code::Impossible);
  EXPECT_TRUE(boris.heard().empty());
  EXPECT_EQ(anna.ask(ShelfPutReq{1, 10, boris.id}).get<ShelfPutRsp>().count, 20);
  EXPECT_EQ(boris.heard().get<ShelfGiftNotify>().count, 10);
  EXPECT_EQ(boris.ask(ShelfPutReq{2, 0}).get<ShelfPutRsp>().count, 10);
}

// Of all features: nonsense is refused or carried out, but never ends the server or meets silence.
TEST(World, SurvivesNonsenseInEveryRequest) {
  const std::set quiet = {opcodeOf<ChatRegisterReq>(), opcodeOf<CircleRegisterReq>(),
                          opcodeOf<MarkReq>()};
  LocalServer server;
  for (const auto& [opcode, handler] : detail::rules().answers) {
    for (char filling : {0, 1, 0x40, 0x7F, -1}) {
      Phone anna(server, "anna");
      std::string bytes = frame(ShelfTellReq{0, std::string(200, filling)});
      std::memcpy(&bytes[4], &opcode, 4);
      std::fill(bytes.begin() + 8, bytes.end(), filling);
      anna.send(bytes);
      EXPECT_TRUE(!anna.heard().empty() || quiet.contains(opcode)) << opcode;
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
  server.pass(99);
  EXPECT_TRUE(again.heard().all<ShelfRipeNotify>().empty());
  server.pass(1);
  EXPECT_EQ(again.heard().get<ShelfRipeNotify>().place, 8) << "the date was set back";
}

TEST(World, IsSavedBeforeItAnswers) {
  LocalServer server;
  Phone anna(server, "anna");
  anna.ask(ShelfPutReq{1, 5});
  const std::string copy = server.folder / "copy";  // as if the program had died now
  for (const std::string ending : {"", "-wal"})
    engine::writeFile(copy + ending, *engine::readFile(server.settings.file + ending));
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

// An older file: its shelf had another field, and none of ours.
TEST(World, FillsWhatOlderFilesLack) {
  State old;
  old.restore({{"Shelf", "{[\"colour\"] = 3,}"}});
  EXPECT_EQ(old.get<Shelf>().places.at(1), 10);
  EXPECT_EQ(old.stored()[0].value, "{[\"places\"] = {[1] = 10,},}");
}

}  // namespace
}  // namespace server
