#include "server/player.h"

namespace server {

void refuse(std::int32_t code) { throw Refusal{code}; }

Player::Player(World& everything, std::int64_t roleId)
    : id(roleId), world(everything), role(get<kite::Role>()) {}

void Player::later(double seconds, const std::string& name, std::int64_t subject) {
  cancel(name, subject);
  world.deadlines.push_back({world.now + seconds, id, name, subject});
}

void Player::cancel(const std::string& name, std::int64_t subject) {
  std::erase_if(world.deadlines, [&](const Deadline& deadline) {
    return deadline.roleId == id && deadline.name == name && deadline.id == subject;
  });
}

}  // namespace server
