#include "server/login/ticket.h"

#include <random>

#include "kite/message/error.h"

namespace server {
namespace {

constexpr std::int64_t largestTicket = std::int64_t(1) << 52;  // the wire keeps 53 bits of a number

// Tickets are never saved, and last until the program ends.
std::map<RoleId, std::int64_t> tickets;

}  // namespace

std::int64_t lineTicket(RoleId id) {
  auto& ticket = tickets[id];
  if (ticket == 0) {
    std::random_device source;
    ticket = std::uniform_int_distribution<std::int64_t>(1, largestTicket)(source);
  }
  return ticket;
}

void checkLineTicket(RoleId id, std::int64_t ticket) {
  const auto issued = tickets.find(id);
  if (issued == tickets.end() || issued->second != ticket) refuse(kite::Code::NotLoggedIn);
}

}  // namespace server
