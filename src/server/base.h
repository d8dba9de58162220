#pragma once
#include "kite/message/records.h"
#include "server/player.h"

namespace server {

// The buildings of a player's base by their id.
struct Base {
  std::map<std::int32_t, kite::BuildingRecord> buildings = {
      {101, {.id = 101, .type = 1, .lv = 5}},  {102, {.id = 102, .type = 2, .lv = 1}},
      {103, {.id = 103, .type = 24, .lv = 1}}, {104, {.id = 104, .type = 3, .lv = 1}},
      {105, {.id = 105, .type = 4, .lv = 1}},  {117, {.id = 117, .type = 25, .lv = 1}},
      {118, {.id = 118, .type = 26, .lv = 1}}};
};

}  // namespace server
