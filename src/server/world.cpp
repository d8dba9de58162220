/*
 * Lets a request change the world in place and notes enough to save its work or take it back.
 * touch(), addRole() and changePresence() record what the request reaches. settle() then counts
 * power and runs the hooks of changed parts, after which keep() writes the touched roles as rows,
 * or undo() puts the old state back. Both clear the notes, so the next request starts with none.
 * restore() takes such rows in again, sorted by the first segment of their key.
 */
#include "server/world.h"

#include <charconv>

#include "kite/core/find.h"
#include "kite/rule/role/name.h"
#include "server/answer.h"
#include "server/names.h"

namespace server {
namespace {

constexpr int mostRounds = 8;  // of hooks that change what other hooks listen to

void countPower(State& role) {
  std::int64_t power = 0;
  for (const auto& count : detail::rules().power) power += count(role);
  // The const read comes first, so that an unchanged power asks for no mutable access.
  if (std::as_const(role).get<Role>().zhanDouLi != power) role.get<Role>().zhanDouLi = power;
}

// Cuts off what stands before the first slash: "role/12/x" gives "role" and leaves "12/x". Without
// a slash the whole key is taken, and min() keeps the removal within its length.
std::string takeSegment(std::string_view& key) {
  const std::string segment(key.substr(0, key.find('/')));
  key.remove_prefix(std::min(key.size(), segment.size() + 1));
  return segment;
}

// Nothing when damage has cost the number a digit.
std::optional<std::int64_t> takeId(std::string_view& key) {
  const std::string segment = takeSegment(key);
  const char* end = segment.data() + segment.size();
  std::int64_t id = 0;
  const auto [at, error] = std::from_chars(segment.data(), end, id);
  // The number must fill the segment: "12x" parses as 12 but stops before the end, so it gives
  // nothing, as does an empty segment.
  return error == std::errc() && at == end ? std::optional(id) : std::nullopt;
}

}  // namespace

void refuse(std::int32_t code) { throw Refusal{code}; }

const State& look(const World& world, RoleId id) {
  const State* role = findRole(world, id);
  if (!role) refuse(kite::Code::Impossible);
  return *role;
}

const State* findRole(const World& world, RoleId id) { return findIn(world.roles, id); }

RoleId roleNamed(const World& world, std::string_view name) {
  // No name has blanks, but phones put one after a word that they complete.
  name = name.substr(0, name.find_last_not_of(' ') + 1);
  if (name.empty()) return 0;  // newcomers have no name yet
  RoleId alike = 0;
  for (const auto& [id, role] : world.roles) {
    const auto& own = role.get<Role>().jueSeMing;
    // An exact match wins at once; a merely similar name waits until all roles are seen, and the
    // lowest id among those counts.
    if (own == name) return id;
    if (alike == 0 && kite::sameWord(own, name)) alike = id;
  }
  return alike != 0 ? alike : formerOwner(world, &FormerNames::ofPlayers, name);
}

bool isOnline(const World& world, RoleId id) { return world.online.contains(id); }

std::int32_t serverOf(const State& role) { return role.get<Residence>().server; }

void World::addRole(RoleId id) {
  if (_roles.contains(id)) return;
  _roles[id].roleId = id;
  _added.insert(id);
}

void World::countPowers() {
  for (const RoleId id : _touched) countPower(_roles.at(id));
}

void World::later(double seconds, const std::string& name, std::int64_t subject) {
  deadlines.set({now + seconds, 0, name, subject});
}

void World::again(double seconds, const std::string& name, std::int64_t subject) {
  // While catching up with now = 100 and present = 500, a 60 second repeat is set 400 seconds
  // ahead, so the missed repeats are skipped.
  later(std::max(seconds, present - now), name, subject);
}

void World::cancel(const std::string& name, std::int64_t subject) {
  deadlines.cancel(0, name, subject);
}

State& World::touch(RoleId id) {
  State* role = kite::findIn(_roles, id);
  if (!role) refuse(kite::Code::Impossible);
  _touched.insert(id);
  return *role;
}

Presence* World::changePresence(RoleId id) {
  const auto found = online.find(id);
  if (found == online.end()) return nullptr;
  // insert() leaves an existing entry alone, so the copy from before the first change survives
  // later ones.
  _presenceBefore.insert(*found);
  return &found->second;
}

detail::RecordTable& World::table(const detail::PartType& type) const {
  auto found = _tables.find(type.name);
  if (found == _tables.end()) found = _tables.try_emplace(std::string(type.name)).first;
  // restore() can create a table by name alone, so the type is supplied here on each access.
  found->second.open(type);
  return found->second;
}

// True when any part had changed. A role that was just made has nobody to tell.
bool World::callHooks(State::Listener listener) {
  const auto& hooks = detail::rules().hooks[listener];
  bool any = false;
  // Hooks may touch further roles, so the loop runs over a copy; those roles get their turn in the
  // next round.
  for (const RoleId id : std::vector(_touched.begin(), _touched.end())) {
    State& role = _roles.at(id);
    if (role.unheard(listener).empty()) continue;
    any = true;
    if (listener == State::Changed) countPower(role);
    const auto call = [&](std::string_view part, const void* was) {
      const auto [first, last] = hooks.equal_range(part);
      for (auto hook = first; hook != last && !_added.contains(id); ++hook) {
        Player player(*this, id);
        hook->second(player, was);
      }
    };
    for (const auto part : role.unheard(listener)) call(part, role.hear(listener, part).get());
    call(detail::anyPart, nullptr);
  }
  return any;
}

void World::settle() {
  const auto tellChanges = [this] {
    for (int round = 0; round < mostRounds && callHooks(State::Changed);) ++round;
  };
  // The request's own letters are set aside so that those of the change hooks go out before them.
  // Letters of the Afterwards hooks follow last.
  auto own = std::exchange(letters, {});
  tellChanges();
  std::ranges::move(own, std::back_inserter(letters));
  for (int round = 0; round < mostRounds && callHooks(State::Afterwards); ++round) tellChanges();
}

void World::keep(Rows* rows) {
  shared.keep("shared/", rows);
  for (const RoleId id : _touched) _roles.at(id).keep("role/" + std::to_string(id) + "/", rows);
  for (auto& [name, table] : _tables) table.keep(rows);
  deadlines.keep(rows);
  _touched.clear();
  _added.clear();
  _presenceBefore.clear();
}

void World::undo() {
  shared.undo();
  // Touched roles are undone before added ones are erased, since a role can be both and at() would
  // throw for a missing one.
  for (const RoleId id : _touched) _roles.at(id).undo();
  for (const RoleId id : _added) _roles.erase(id);
  for (auto& [name, table] : _tables) table.undo();
  for (const auto& [id, presence] : _presenceBefore) online[id] = presence;
  deadlines.undo();
  letters.clear();
  _touched.clear();
  _added.clear();
  _presenceBefore.clear();
}

bool World::restore(std::string_view key, std::string text) {
  const std::string kind = takeSegment(key);
  if (kind == "shared") {
    shared.restore({{std::string(key), std::move(text)}});
  } else if (kind == "role") {
    const auto id = takeId(key);
    if (!id) return false;
    // The first row of a role creates it, and its later rows join the same State. Nothing is
    // marked as touched here.
    State& role = _roles[*id];
    role.roleId = *id;
    role.restore({{std::string(key), std::move(text)}});
  } else if (kind == "record") {
    const std::string name = takeSegment(key);
    const auto id = takeId(key);
    if (!id) return false;
    _tables[name].restore(*id, std::move(text));
  } else if (kind == "last") {
    _tables[std::string(key)].restoreLastId(std::atoll(text.c_str()));
  } else if (kind == "due") {
    deadlines.restore(key, text);
  } else if (kind == "unread") {
    // These rows follow all others, so whatever they belong to is there.
    const std::string owner = takeSegment(key), name = takeSegment(key);
    if (owner == "record") {
      _tables[name].noteDamage();
    } else if (const State* role = findRole(*this, std::atoll(name.c_str()))) {
      role->noteDamage();
    } else {
      shared.noteDamage();
    }
  } else {
    return false;
  }
  return true;
}

int World::damages(RoleId id) const {
  // Damage in shared parts and tables counts for every player, as it cannot be laid to one role.
  int count = look(*this, id).damages() + shared.damages();
  for (const auto& [name, table] : _tables) count += table.damages();
  return count;
}

}  // namespace server
