/*
 * Checks how bytes from the server become messages and how a connection reports its fate. The test
 * plays the server, and Ear, loaded with the fixture, turns the messages and connection events it
 * hears into one string.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "engine/log.h"
#include "kite/data/layout.h"
#include "kite/event/event_name.h"
#include "kite/game/processable.h"

namespace kite {
namespace {

struct PairNotify {
  std::int32_t first = 0;
  std::string second;
};

// Writes down what it hears.
struct Ear : Processable {
  std::string heard;
  void registerAll() override {
    addEvent<PairNotify>([this](PairNotify& pair) { heard += pair.second; });
    addEvent<EventName::NET_CONNECT_OK>([this] { heard += "+"; });
    addEvent<EventName::NET_CONNECT_ERROR>([this] { heard += "!"; });
    addEvent<EventName::NET_CONNECT_CLOSED>([this] { heard += "-"; });
    // The same event on another channel counts as a separate listener, so this one does not
    // collide with the "+" above.
    addEvent<EventName::NET_CONNECT_OK>([this] { heard += "chat"; }, {.channel = ChatNet::channel});
  }
};

struct NetTest : testing::Test, Client {
  Ear ear;
  NetTest() { ear.load(); }
};

TEST_F(NetTest, MessagesArriveInWhateverPiecesTheyCome) {
  const std::string bytes = frame(PairNotify{1, "a"}) + frame(PairNotify{2, "b"});
  // First one byte at a time, then both frames in one piece; either way "ab" is heard.
  for (char byte : bytes) server.send({&byte, 1});
  server.send(bytes);
  EXPECT_EQ(ear.heard, "abab");
}

TEST_F(NetTest, ABrokenMessageIsLoggedByNameAndTheConnectionLivesOn) {
  std::string cut = frame(PairNotify{1, "secret"});
  cut.resize(cut.size() - 3);
  // The first byte holds the frame's length. Set to the shortened size, it makes the frame
  // complete, so the message inside breaks off; otherwise the reader would wait for the 3 missing
  // bytes.
  cut[0] = char(cut.size());
  server.send(cut);
  receive(PairNotify{2, "b"});
  EXPECT_EQ(ear.heard, "b");
  EXPECT_GE(engine::logCount("PairNotify"), 1u);
  // The log names the message type but must not show its contents.
  EXPECT_EQ(engine::logCount("secret"), 0u);
}

TEST_F(NetTest, AnImpossibleFrameClosesTheConnection) {
  server.send("GET / HTTP/1.1\r\n\r\n");
  EXPECT_EQ(ear.heard, "-");
  EXPECT_FALSE(server.open());
  EXPECT_FALSE(the<Net>().send(PairNotify{}));
}

TEST_F(NetTest, ConnectionsTellTheirOwnListenersWhatBecomesOfThem) {
  server.drop("gone");
  the<Net>().doConnect("server", 2);
  server.drop("refused");
  the<ChatNet>().doConnect("chat", 3);
  server.accept();
  the<ChatNet>().close();
  server.drop("heard by nobody");
  // The main connection is lost, then refused. The chat's success does not reach the "+" listener.
  EXPECT_EQ(ear.heard, "-!chat");
}

}  // namespace
}  // namespace kite
