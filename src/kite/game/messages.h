#pragma once
#include <cstdint>
#include <string_view>
#include <unordered_map>

#include "kite/data/wire.h"
#include "kite/event/event_manager.h"

namespace kite {

// How bytes become a message that is heard. Every message that some code listens for is known here
// by itself; nobody lists them.
struct MessageType {
  std::string_view name;
  bool (*arrive)(EventManager& events, std::string_view fields);  // false: broken, and logged
};

std::unordered_map<std::uint32_t, MessageType>& messageTypes();

// Client events stand in the namespace EventName; everything else on the bus is a message.
template <class Event>
constexpr bool isMessage = detail::spelled<Event>().find("EventName::") == std::string_view::npos;

namespace detail {

template <class Message>
bool arrive(EventManager& events, std::string_view fields) {
  Message message;
  if (!kite::decode(fields, message)) return false;
  events.dispatchEvent(message);
  return true;
}

template <class Message>
inline const bool known =
    messageTypes().emplace(opcodeOf<Message>(), MessageType{typeName<Message>(), arrive<Message>}).second;

}  // namespace detail
}  // namespace kite
