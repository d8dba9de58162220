#pragma once
#include <string>

namespace engine {

// An address of the web or of a phone's app store, without blanks or control characters.
bool isWebAddress(const std::string& url);
// Hands such an address to the system's browser. Anything else is refused.
bool openUrl(const std::string& url);

}  // namespace engine
