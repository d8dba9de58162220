#include "server/answer.h"

#include "kite/core/clashes.h"

namespace server {

detail::Rules& detail::rules() {
  static Rules rules;
  return rules;
}

void detail::addAnswer(const kite::detail::Layout& request,
                       std::function<void(World&, Guest&, std::string_view)> handle) {
  claimName("opcode " + std::to_string(request.opcode), std::string(request.name));
  if (!rules().answers.emplace(request.opcode, std::move(handle)).second)
    throw std::logic_error(std::string(request.name) + " is answered twice");
}

void detail::post(World& world, std::string bytes) {
  world.letters.push_back({0, std::move(bytes)});
}

void due(const std::string& name, std::function<void(Player&, std::int64_t)> handler) {
  detail::rules().due.emplace(name, std::move(handler));
}

void atLogin(std::function<void(Player&, PlayerLoginRes&)> handler) {
  detail::rules().logins.push_back(std::move(handler));
}

void addsPower(std::function<std::int64_t(const State&)> count) {
  detail::rules().power.push_back(std::move(count));
}

}  // namespace server
