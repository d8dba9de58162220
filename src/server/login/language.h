#pragma once
#include "server/state.h"

namespace server {

// The language code of the edition with which the role last logged in.
std::int32_t languageOf(const State& role);

}  // namespace server
