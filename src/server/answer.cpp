#include "server/answer.h"

namespace server {

detail::Rules& detail::rules() {
  static Rules rules;
  return rules;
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
