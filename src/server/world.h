#pragma once
#include "kite/data/wire.h"
#include "server/deadlines.h"
#include "server/records.h"

namespace server {

using RoleId = std::int64_t;

// Ids below the first human's are monsters, which the client names from its tables.
constexpr RoleId firstHumanId = 10000000001, firstStandInId = 20000000001;
constexpr bool isStandIn(RoleId id) { return id >= firstStandInId; }
constexpr bool isHuman(RoleId id) { return id >= firstHumanId && !isStandIn(id); }

enum class Doors : std::uint8_t { Open, NoRoles, Maintenance };

// A client has up to three connections.
enum class Line : std::uint8_t { Game, Chat, Circle };

// Whom a message concerns. Everyone, Server and Corps follow from the role; the others are watched,
// one topic of each kind at a time. Every window that follows changes has a kind of its own, so
// that it goes on following them under the windows that are opened above it.
enum class TopicKind : std::uint8_t {
  Everyone,
  Server,
  Corps,
  Map,
  Battle,
  Board,
  BoatRace,
  Circle,
  City,
  CityPub,
  Congress,
  Conquest,
  CorpsList,
  CorpsMembers,
  CorpsWarMembers,
  CorpsWarSignUp,
  Friends,
  PirateBattle,
  PirateList,
  Prey,
  RedPackets,
  SquadBattles,
  Squads,
  WorldBoss,
};
struct Topic {
  TopicKind kind = TopicKind::Everyone;
  std::int64_t id = 0;
};

// What is known of a role for as long as its game connection lasts.
struct Presence {
  std::map<TopicKind, std::int64_t> watched;
  std::int64_t viewedTile = -1;  // on the watched map
};

// Ends the request. Nothing of it remains, and the client gets the code.
[[noreturn]] void refuse(std::int32_t code);
struct Refusal {
  std::int32_t code;
};

// Everything that the server knows. A request changes it in place, and a refusal puts back what the
// request has touched.
class World {
  std::map<RoleId, State> _roles;

 public:
  World() = default;
  World(const World&) = delete;

  State shared;  // small things that players have in common; all<T>() is for the many
  const std::map<RoleId, State>& roles = _roles;  // to read; a Player changes one
  Deadlines deadlines;

  template <class T>
  Records<T> all() {
    return Records<T>(table(detail::partType<T>));
  }
  template <class T>
  const Records<T> all() const {
    return Records<T>(table(detail::partType<T>));
  }
  // A part of `shared`, only to read.
  template <class Part>
  const Part& read() const {
    return shared.get<Part>();
  }
  void addRole(RoleId id);
  // Power is counted when a request ends; this is for a handler that needs it before.
  void countPowers();

  // Like those of a Player, for what belongs to no role. Their due() handlers take the world.
  void later(double seconds, const std::string& name, std::int64_t subject = 0);
  void again(double seconds, const std::string& name, std::int64_t subject = 0);
  void cancel(const std::string& name, std::int64_t subject = 0);

  // The following state is not saved.
  double now = 0;      // the moment that is being handled
  double present = 0;  // what the clock shows; later than `now` while the server catches up
  int port = 0;
  Doors doors = Doors::Open;
  bool isUnsaved = false;  // the last save failed
  std::map<RoleId, Presence> online;
  struct Letter {
    RoleId roleId;  // 0: whoever asked, unless it has a topic
    std::string bytes;
    Line line = Line::Game;
    std::optional<Topic> topic = {};
    std::int64_t aroundTile = -1;
  };
  std::vector<Letter> letters;

  // For Player and the server, which ends each request with settle() and keep(), or with undo().
  State& touch(RoleId id);
  Presence* changePresence(RoleId id);  // null: not online
  void settle();                        // counts power and calls the hooks of what has changed
  void keep(Rows* rows);
  void undo();
  // Takes over a row that keep() wrote; false when its key is none.
  bool restore(std::string_view key, std::string text);

  // How many saved parts and records that concern this player were ever found damaged.
  int damages(RoleId id) const;

 private:
  detail::RecordTable& table(const detail::PartType& type) const;
  bool callHooks(State::Listener listener);

  mutable std::map<std::string, detail::RecordTable, std::less<>> _tables;
  std::set<RoleId> _touched, _added;
  std::map<RoleId, Presence> _presenceBefore;
};

// Another role, only to read, which costs nothing. Refuses the request when there is no such role.
const State& look(const World& world, RoleId id);
const State* findRole(const World& world, RoleId id);
RoleId roleNamed(const World& world, std::string_view name);  // 0: nobody
bool isOnline(const World& world, RoleId id);

// Other servers live in the same process: a server is a number on each role and corps.
constexpr std::int32_t homeServer = 1, serverCount = 4;
struct Residence {
  std::int32_t server = homeServer;
};
std::int32_t serverOf(const State& role);

}  // namespace server
