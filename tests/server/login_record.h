#pragma once
#include "server/phone.h"

namespace server {

// One of the player's numbers as the phone's login told it; -1: there is none of that name.
inline std::int64_t toldAtLogin(const Phone& phone, std::string_view attribute) {
  for (const auto& [name, value] : phone.record.playerData.numbers)
    if (name == attribute) return value;
  return -1;
}

}  // namespace server
