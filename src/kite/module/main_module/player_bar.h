#pragma once
#include "engine/sprite.h"
#include "kite/message/role/role.h"
#include "look/widgets/counter.h"

namespace kite {

// The upper edge of the main screen: the player's name, level and resources.
class PlayerBar final : public engine::Node {
 public:
  PlayerBar();
  void show(const Role& role, std::int64_t level);

 private:
  void addResources();
  void addPlayer();

  struct Resource {
    std::int64_t Role::* amount;
    look::Counter* counter;
  };
  std::vector<Resource> _resources;
  engine::Sprite* _portrait;
  engine::Label *_name, *_level, *_vip;
  look::Counter* _power;
  std::int64_t _head = -1;
  std::int64_t _title = 0;
  engine::NodeRef _titleMark;
};

}  // namespace kite
