/*
 * Opens the state of a role for a handler and passes its deadlines on to the world, where role,
 * name and subject identify them.
 */
#include "server/player.h"

namespace server {

Player::Player(World& everything, RoleId roleId)
    : _state(everything.touch(roleId)), id(roleId), world(everything), role(get<kite::Role>()) {}

void Player::later(double seconds, const std::string& name, std::int64_t subject) {
  world.deadlines.set({world.now + seconds, id, name, subject});
}

void Player::again(double seconds, const std::string& name, std::int64_t subject) {
  // Never due before the present: with now at 100, present at 500 and 60 seconds asked, the delay
  // becomes 400.
  later(std::max(seconds, world.present - world.now), name, subject);
}

void Player::cancel(const std::string& name, std::int64_t subject) {
  world.deadlines.cancel(id, name, subject);
}

}  // namespace server
