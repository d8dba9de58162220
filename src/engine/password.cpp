#include "engine/password.h"

#include <sodium.h>

namespace engine {

// The server computes this between two requests, so it must be done within a frame. Every hash
// names its own limits, and older ones keep theirs.
constexpr std::size_t memoryLimit = 19 << 20;

std::string hashPassword(std::string_view secret) {
  char hash[crypto_pwhash_STRBYTES];
  const bool isHashed =
      sodium_init() >= 0 && crypto_pwhash_str(hash, secret.data(), secret.size(),
                                              crypto_pwhash_OPSLIMIT_INTERACTIVE, memoryLimit) == 0;
  return isHashed ? hash : "";
}

bool matchesPassword(const std::string& hash, std::string_view secret) {
  return sodium_init() >= 0 &&
         crypto_pwhash_str_verify(hash.c_str(), secret.data(), secret.size()) == 0;
}

}  // namespace engine
