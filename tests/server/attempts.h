#pragma once
#include "server/phone.h"

namespace server {

// What a player asks for, as the frame of the request, and the refusal that it must meet; 0: none.
struct Attempt {
  Phone& phone;
  std::string request;
  std::int32_t refusal = 0;
};

// Makes them one after another.
inline void expectRefusals(std::initializer_list<Attempt> attempts) {
  for (const Attempt& attempt : attempts) {
    attempt.phone.send(attempt.request);
    EXPECT_EQ(attempt.phone.heard().refusal(), attempt.refusal)
        << "attempt " << &attempt - attempts.begin();
  }
}

}  // namespace server
