/*
 * Lets an address through to the system only if it starts with a listed scheme, in lower case, and
 * holds nothing but visible ASCII characters.
 */
#include "engine/browser.h"

#include <SDL.h>

namespace engine {

bool isWebAddress(const std::string& url) {
  constexpr const char* schemes[] = {"http://", "https://", "market://", "itms-apps://"};
  return std::ranges::any_of(schemes,
                             [&](const char* scheme) { return url.starts_with(scheme); }) &&
         std::ranges::all_of(url, [](unsigned char c) { return c > ' ' && c < 0x7F; });
}

bool openUrl(const std::string& url) { return isWebAddress(url) && SDL_OpenURL(url.c_str()) == 0; }

}  // namespace engine
