/*
 * Runs TCP connections and listeners on asio without blocking: all handlers are called from within
 * Network::poll(). The owner holds a SocketHandle, while the Connection behind it lives on through
 * its pending operations until its last bytes are out. A connection goes from Connecting to Open
 * to Closed and never back; what is sent early waits until it is open, and end() is the one way to
 * Closed. A listener repeats Acceptor::next(), which wraps each accepted peer in a connection of
 * the same kind.
 */
#include "engine/socket.h"

#define ASIO_STANDALONE
#include <asio/connect.hpp>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
#include <asio/write.hpp>

#include "engine/log.h"

namespace engine {

using asio::ip::tcp;
using std::error_code;

class Network::Impl {
 public:
  asio::io_context context;
  // Without it the context would stop as soon as nothing is pending, and later polls would run
  // nothing until a restart.
  asio::executor_work_guard<asio::io_context::executor_type> work{context.get_executor()};
  std::vector<std::weak_ptr<Work>> everyPoll;
};

namespace {

constexpr std::size_t mostWaiting = 4 << 20;  // bytes; a peer that reads nothing is given up then
constexpr std::size_t mostHandlersInOnePoll = 1000;
constexpr auto longestPoll = std::chrono::milliseconds(50);
// How long a closed socket may still take to connect, send what waits and see the peer close.
constexpr double flushSeconds = 5;

// The connection itself. Its pending operations keep it alive, so that it can outlast the Socket
// that its owner held and still send what waits.
class Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(tcp::socket socket, Socket::Handlers handlers)
      : _socket(std::move(socket)),
        _resolver(_socket.get_executor()),
        _limit(_resolver.get_executor()) {
    setHandlers(std::move(handlers));
  }

  void setHandlers(Socket::Handlers handlers) {
    _handlers = std::make_shared<Socket::Handlers>(std::move(handlers));
  }

  // Needs an owning shared pointer, because the operations hold shared_from_this(). The time limit
  // covers both the lookup and the connecting.
  void connect(const std::string& host, int port, double seconds) {
    if (port < 1 || port > 65535) return end("no such port");
    endAfter(seconds, "no answer in time");
    error_code notNumeric;
    auto address = asio::ip::make_address(host, notNumeric);
    if (!notNumeric) {
      tcp::endpoint endpoint(address, std::uint16_t(port));
      return reach(tcp::resolver::results_type::create(endpoint, "", ""));
    }
    _resolver.async_resolve(host, std::to_string(port),
                            [self = shared_from_this()](error_code error, auto endpoints) {
                              if (error) return self->end(error.message());
                              self->reach(endpoints);
                            });
  }

  void start() {
    // The limit may have run out while the finished connect was still queued.
    if (_state == State::Closed) return;
    _state = State::Open;
    error_code ignored;
    // Small messages go out at once instead of being held back to be joined with later ones.
    _socket.set_option(tcp::no_delay(true), ignored);
    read();
    write();
  }

  // After close() or end() the bytes are dropped without a word. Before the connection is open
  // they gather in `_waiting`, and they count toward the limit there too.
  void send(std::string bytes) {
    if (_state == State::Closed || _leaving) return;
    if (waiting() + bytes.size() > mostWaiting) return end("the peer does not read");
    _waiting += bytes;
    write();
  }

  void close() {
    // First of all, so that the owner hears nothing more, not even `closed`.
    setHandlers({});
    if (_state == State::Closed || _leaving) return;
    _leaving = true;
    // With nothing to send, the attempt is given up. Otherwise it goes on, so that the bytes can
    // still be delivered.
    if (_state == State::Connecting && _waiting.empty()) return end({});
    endAfter(flushSeconds, {});
    write();
  }

  bool connected() const { return _state == State::Open && !_leaving; }
  std::size_t waiting() const { return _sending.size() + _waiting.size(); }

 private:
  enum class State { Connecting, Open, Closed };

  void reach(const tcp::resolver::results_type& endpoints) {
    if (_state == State::Closed) return;
    asio::async_connect(_socket, endpoints,
                        [self = shared_from_this()](error_code error, const tcp::endpoint&) {
                          if (error) return self->end(error.message());
                          // While leaving, the timer holds the flush limit set by close() and has
                          // to keep running.
                          if (!self->_leaving) self->_limit.cancel();
                          self->start();
                          // The local pointer keeps the handlers alive if the one being called
                          // sets new ones.
                          auto handlers = self->_handlers;
                          if (handlers->connected) handlers->connected();
                        });
  }

  void read() {
    _socket.async_read_some(asio::buffer(_received),
                            [self = shared_from_this()](error_code error, std::size_t size) {
                              if (self->_state == State::Closed) return;
                              if (error == asio::error::eof) return self->end("closed by the peer");
                              if (error) return self->end(error.message());
                              auto handlers = self->_handlers;
                              // The bytes lie in `_received`, which the next read overwrites, so
                              // they are valid only during this call. That read starts after the
                              // handler has returned.
                              if (handlers->received)
                                handlers->received({self->_received.data(), size});
                              if (self->_state != State::Closed) self->read();
                            });
  }

  void write() {
    // One write at a time: a `_sending` that is not empty marks the one under way, and asio reads
    // from it until it is done.
    if (_state != State::Open || !_sending.empty()) return;
    if (_waiting.empty()) {
      // Reading goes on until the peer has closed too: closing on unread bytes would reset the
      // connection and could take away what was just sent.
      error_code ignored;
      if (_leaving) _socket.shutdown(tcp::socket::shutdown_send, ignored);
      return;
    }
    // Takes all that has gathered in one write and leaves an empty string for what comes
    // meanwhile.
    _sending.swap(_waiting);
    asio::async_write(_socket, asio::buffer(_sending),
                      [self = shared_from_this()](error_code error, std::size_t) {
                        // The reader meets the end as well, after the peer's last words.
                        if (error) return;
                        // Must come before write(), which would otherwise take the old bytes for a
                        // write still under way.
                        self->_sending.clear();
                        self->write();
                      });
  }

  void endAfter(double seconds, const std::string& reason) {
    // A new time cancels the earlier wait, whose handler then gets an error and does nothing; so
    // there is one limit at a time.
    _limit.expires_after(std::chrono::milliseconds(std::int64_t(seconds * 1000)));
    _limit.async_wait([self = shared_from_this(), reason](error_code cancelled) {
      if (!cancelled) self->end(reason);
    });
  }

  void end(const std::string& reason) {
    if (_state == State::Closed) return;
    // Set before anything is cancelled, so the handlers of the cancelled operations find it closed
    // and stop.
    _state = State::Closed;
    error_code ignored;
    _socket.close(ignored);
    _resolver.cancel();
    _limit.cancel();
    // Posted, so `closed` never runs inside the send() or connect() that failed. The handlers are
    // looked up only then: an owner who has closed in the meantime is not called.
    asio::post(_socket.get_executor(), [self = shared_from_this(), reason] {
      auto handlers = self->_handlers;
      if (handlers->closed) handlers->closed(reason);
    });
  }

  tcp::socket _socket;
  tcp::resolver _resolver;
  asio::steady_timer _limit;
  std::shared_ptr<Socket::Handlers> _handlers;  // shared, so that one may replace itself
  State _state = State::Connecting;
  bool _leaving = false;  // closed by its owner, who hears nothing more
  std::string _waiting, _sending;
  std::array<char, 16384> _received;
};

class SocketHandle : public Socket {
 public:
  explicit SocketHandle(std::shared_ptr<Connection> connection)
      : _connection(std::move(connection)) {}
  // What waits is still sent after the handle is gone, as long as the network is polled.
  ~SocketHandle() override { _connection->close(); }
  void setHandlers(Handlers handlers) override { _connection->setHandlers(std::move(handlers)); }
  void send(std::string bytes) override { _connection->send(std::move(bytes)); }
  bool connected() const override { return _connection->connected(); }
  std::size_t waiting() const override { return _connection->waiting(); }
  void close() override { _connection->close(); }

 private:
  std::shared_ptr<Connection> _connection;
};

using Accepted = std::function<void(std::unique_ptr<Socket>)>;

struct Acceptor : std::enable_shared_from_this<Acceptor> {
  Acceptor(asio::io_context& context, Accepted call) : door(context), accepted(std::move(call)) {}

  void next() {
    door.async_accept([self = shared_from_this()](error_code error, tcp::socket socket) {
      // Closing the door completes the pending accept. Returning here lets go of the last hold
      // that the loop has on the acceptor.
      if (!self->door.is_open()) return;
      if (error) return self->tryAgain();
      auto connection = std::make_shared<Connection>(std::move(socket), Socket::Handlers{});
      connection->start();
      // Reading has begun, but what arrives is passed on in a later handler, so `accepted` can set
      // the socket's handlers in time.
      self->accepted(std::make_unique<SocketHandle>(connection));
      // `accepted` may have closed the listener.
      if (self->door.is_open()) self->next();
    });
  }

  // Waits a moment after an error, such as when the process can open no more files.
  void tryAgain() {
    pause.expires_after(std::chrono::milliseconds(50));
    pause.async_wait([self = shared_from_this()](error_code) {
      if (self->door.is_open()) self->next();
    });
  }

  tcp::acceptor door;
  asio::steady_timer pause{door.get_executor()};
  Accepted accepted;
};

class ListenerHandle : public Listener {
 public:
  // For port 0 the system picks a free one, so the number is read back from the bound door.
  explicit ListenerHandle(std::shared_ptr<Acceptor> acceptor)
      : _acceptor(std::move(acceptor)), _port(_acceptor->door.local_endpoint().port()) {}
  ~ListenerHandle() override {
    error_code ignored;
    _acceptor->door.close(ignored);
  }
  int port() const override { return _port; }

 private:
  std::shared_ptr<Acceptor> _acceptor;
  int _port;
};

}  // namespace

Network::Network() : _impl(std::make_unique<Impl>()) {}
// Sockets and listeners use the context, so they must be gone before the network is.
Network::~Network() = default;

std::size_t Network::poll() {
  // Bounded, because a peer that sends without end would keep the frame here. What is left comes
  // with the next poll.
  const auto end = std::chrono::steady_clock::now() + longestPoll;
  std::size_t count = 0;
  while (count < mostHandlersInOnePoll && _impl->context.poll_one()) {
    ++count;
    // Looked at between handlers, so a single slow one can still overrun the limit.
    if (std::chrono::steady_clock::now() > end) break;
  }
  auto& works = _impl->everyPoll;
  std::erase_if(works, [](auto& work) { return work.expired(); });
  // Work added during the loop waits for the next poll, and an index stays valid when the vector
  // grows. The locked pointer keeps a work alive even if its owner drops it during its own call.
  for (std::size_t i = 0, before = works.size(); i < before; ++i)
    if (auto work = works[i].lock()) count += (*work)();
  return count;
}

// Only a weak pointer stays here: the caller keeps the returned one for as long as the work should
// run, and dropping it ends the work.
std::shared_ptr<Network::Work> Network::everyPoll(Work work) {
  auto kept = std::make_shared<Work>(std::move(work));
  _impl->everyPoll.push_back(kept);
  return kept;
}

// Returns at once, still connecting. A failure, even a wrong port, arrives later through `closed`.
std::unique_ptr<Socket> Socket::connect(Network& network, const std::string& host, int port,
                                        Handlers handlers, double seconds) {
  auto connection =
      std::make_shared<Connection>(tcp::socket(network.impl().context), std::move(handlers));
  connection->connect(host, port, seconds);
  return std::make_unique<SocketHandle>(connection);
}

std::unique_ptr<Listener> Listener::open(Network& network, int port, Accepted accepted,
                                         std::string& error) {
  auto acceptor = std::make_shared<Acceptor>(network.impl().context, std::move(accepted));
  try {
    // Bound to the loopback address, so only programs on the same device can connect.
    tcp::endpoint loopback(asio::ip::address_v4::loopback(), std::uint16_t(port));
    acceptor->door.open(loopback.protocol());
    // Has to come before bind() to count; it lets a port be taken again while old connections on
    // it wind down.
    acceptor->door.set_option(tcp::acceptor::reuse_address(true));
    acceptor->door.bind(loopback);
    acceptor->door.listen();
  } catch (const std::system_error& failure) {
    error = failure.code().message();
    return nullptr;
  }
  acceptor->next();
  return std::make_unique<ListenerHandle>(acceptor);
}

}  // namespace engine
