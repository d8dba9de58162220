#include "engine/password.h"

#include <sodium.h>

namespace engine {

std::string hashPassword(std::string_view secret) {
  char hash[crypto_pwhash_STRBYTES];
  const bool isHashed =
      sodium_init() >= 0 &&
      crypto_pwhash_str(hash, secret.data(), secret.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                        crypto_pwhash_MEMLIMIT_INTERACTIVE) == 0;
  return isHashed ? hash : "";
}

bool matchesPassword(const std::string& hash, std::string_view secret) {
  return sodium_init() >= 0 &&
         crypto_pwhash_str_verify(hash.c_str(), secret.data(), secret.size()) == 0;
}

}  // namespace engine
