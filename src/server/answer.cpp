/*
 * Keeps the single table of request handlers, deadlines, hooks and start-up callbacks that
 * features fill while they are constructed, and lets a role carry out a request from inside the
 * server. A handler's answer goes to the world's letters under role 0, and actAs() relies on that
 * mark to tell answers from pushes. Deadlines of roles and of the world share one table, so their
 * wrappers sort them by role id.
 */
#include "server/answer.h"

#include "kite/core/clashes.h"

namespace server {

// Built on the first call, so features in different source files can register in whatever order
// their static objects are constructed.
detail::Rules& detail::rules() {
  static Rules rules;
  return rules;
}

void detail::addAnswer(const kite::detail::Layout& request,
                       std::function<void(World&, Guest&, std::string_view)> handle) {
  claimName("opcode " + std::to_string(request.opcode), std::string(request.name));
  rules().names[request.opcode] = request.name;
  if (!rules().answers.emplace(request.opcode, std::move(handle)).second)
    throw std::logic_error(std::string(request.name) + " is answered twice");
}

void detail::post(World& world, std::string bytes) {
  world.letters.push_back({0, std::move(bytes)});
}

void detail::addHook(State::Listener listener, std::string_view part, Hook hook) {
  rules().hooks[listener].emplace(part, std::move(hook));
}

void detail::actAs(Player& p, std::uint32_t opcode, std::string_view fields) {
  auto& letters = p.world.letters;
  // Letters already waiting before the call must stay, so the erasing below starts at this
  // position; pushes to real roles or topics stay as well.
  const auto before = std::ssize(letters);
  Guest guest{.roleId = p.id};
  rules().answers.at(opcode)(p.world, guest, fields);
  const auto isAnswer = [](const auto& letter) { return letter.roleId == 0 && !letter.topic; };
  letters.erase(std::remove_if(letters.begin() + before, letters.end(), isAnswer), letters.end());
}

void joinLine(const World& world, Guest& guest, RoleId id, Line line) {
  if (!isOnline(world, id)) refuse(Code::NotLoggedIn);
  if (guest.line == Line::Game && guest.roleId != 0) refuse(Code::Impossible);
  // The whole guest is replaced, so its account is emptied too.
  guest = {.roleId = id, .line = line};
}

void due(const std::string& name, std::function<void(Player&, std::int64_t)> handler) {
  detail::rules().due.emplace(name, [handler](World& world, RoleId roleId, std::int64_t id) {
    if (roleId == 0) return;
    Player player(world, roleId);
    handler(player, id);
  });
}

void due(const std::string& name, std::function<void(World&, std::int64_t)> handler) {
  detail::rules().due.emplace(name, [handler](World& world, RoleId roleId, std::int64_t id) {
    if (roleId == 0) handler(world, id);
  });
}

void afterChange(std::function<void(Player&)> handler) {
  detail::addHook(State::Afterwards, detail::anyPart,
                  [handler](Player& p, const void*) { handler(p); });
}

void atStart(std::function<void(World&)> handler) {
  detail::rules().starts.push_back(std::move(handler));
}

void atLogin(std::function<void(Player&, PlayerLoginRes&)> handler) {
  detail::rules().logins.push_back(std::move(handler));
}

void addsPower(std::function<std::int64_t(const State&)> count) {
  detail::rules().power.push_back(std::move(count));
}

}  // namespace server
