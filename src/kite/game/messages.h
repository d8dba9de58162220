#pragma once
#include <cstdint>
#include <functional>
#include <unordered_map>

#include "kite/data/wire.h"
#include "kite/event/event_manager.h"

namespace kite {

// A message type that has a listener. Listening registers it; there is no central list.
struct MessageType {
  using Fill = std::function<bool(void* message)>;  // false: it is broken, nobody hears it
  const detail::Layout& (*layout)();
  void (*arrive)(EventManager& events, const Fill& fill);
};

std::unordered_map<std::uint32_t, MessageType>& messageTypes();

// Client events stand in the namespace EventName; everything else on the bus is a message.
template <class Event>
constexpr bool isMessage = detail::spelled<Event>().find("EventName::") == std::string_view::npos;

namespace detail {

template <class Message>
constexpr MessageType messageType = {
    &LayoutOf<Message>::get,
    [](EventManager& events, const MessageType::Fill& fill) {
      Message message;
      if (fill(&message)) events.dispatchEvent(message);
    },
};

bool know(const MessageType& type);
template <class Message>
inline const bool known = know(messageType<Message>);

}  // namespace detail
}  // namespace kite
