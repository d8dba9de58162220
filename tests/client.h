#pragma once
#include "app/managers.h"
#include "engine/audio.h"
#include "engine/screen.h"
#include "engine/settings.h"
#include "engine/storage.h"
#include "kite/event/event_name.h"
#include "kite/game/answers.h"
#include "kite/game/game.h"
#include "sdk/sdk_stand_in.h"

namespace kite {

// The server's end of a connection in a test: keeps what the client sent, and sends by hand.
class Wire {
 public:
  Connect connect() {
    return [this](const std::string& host, int port, engine::Socket::Handlers handlers) {
      address = host + ":" + std::to_string(port);
      _handlers = std::make_shared<engine::Socket::Handlers>(std::move(handlers));
      _open = std::make_shared<bool>(false);
      return std::make_unique<Socket>(*this);
    };
  }
  void accept() {
    *_open = true;
    const auto handlers = _handlers;
    handlers->connected();
  }
  void drop(const std::string& reason) {
    *_open = false;
    const auto handlers = _handlers;
    if (handlers->closed) handlers->closed(reason);
  }
  void send(std::string_view bytes) {
    const auto handlers = _handlers;
    if (handlers->received) handlers->received(bytes);
  }
  bool open() const { return *_open; }

  std::string address;
  std::vector<Framer::Frame> sent;

 private:
  struct Socket : engine::Socket {
    explicit Socket(Wire& server)
        : wire(server), isOpen(server._open), handlers(server._handlers) {}
    ~Socket() override { close(); }
    void setHandlers(Handlers changed) override { *handlers = std::move(changed); }
    void send(std::string bytes) override {
      wire._framer.feed(bytes);
      while (auto frame = wire._framer.next()) wire.sent.push_back(std::move(*frame));
    }
    bool connected() const override { return *isOpen; }
    std::size_t waiting() const override { return 0; }
    void close() override { *isOpen = false; }
    Wire& wire;
    std::shared_ptr<bool> isOpen;
    std::shared_ptr<Handlers> handlers;
  };
  std::shared_ptr<engine::Socket::Handlers> _handlers;
  std::shared_ptr<bool> _open = std::make_shared<bool>(false);
  Framer _framer;
};

// A whole client without window, sound or server, on a clock that the test steps. It is connected.
struct Client : Screen {
  Wire server;
  engine::Settings settings;
  sdk::SDKStandIn sdk{"tester"};
  std::string notice;
  std::unique_ptr<engine::Storage> storage = engine::Storage::open({}, notice);
  std::unique_ptr<engine::Audio> audio = engine::Audio::open(true);
  Game game{stage, server.connect()};
  engine::Owner listener;

  Client() {
    game.lend(settings);
    game.lend<sdk::SDKManager>(sdk);
    game.lend(*storage);
    game.lend(*audio);
    app::addManagers(game);
    game.start();
    // A test answers only what it is about. Windows don't wait for the rest.
    the<EventManager>().addEventListener<EventName::NET_SENT>(listener,
                                                              [] { the<Answers>().clear(); });
    the<Net>().doConnect("server", 1);
    server.accept();
  }
  // A message from the server, through the wire.
  template <Record Message>
  void receive(const Message& message) {
    server.send(frame(message));
  }
  // The messages of one type that the client sent since the last question.
  template <Record Message>
  std::vector<Message> sent() {
    std::vector<Message> found;
    std::erase_if(server.sent, [&](const Framer::Frame& frame) {
      return frame.opcode == opcodeOf<Message>() && decode(frame.fields, found.emplace_back());
    });
    return found;
  }
};

}  // namespace kite
