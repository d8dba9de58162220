#pragma once
#include <cstdint>
#include <set>
#include <string>

#include "engine/picture.h"

// Showing a thing to others. Channels are those of ShareTo.
namespace kite::EventName {

// Question: listeners that can carry shares add the channels that they serve.
struct SHARE_CHANNELS {
  std::set<int> served = {};
};

// A message for a chat, or a picture with its title for another app.
struct SHARE {
  int channel = 0;
  std::string message = {};
  std::int32_t type = 0;  // of the chat message
  engine::PictureRef picture = {};
  bool sent = false;  // set by whoever serves the channel
};

}  // namespace kite::EventName
