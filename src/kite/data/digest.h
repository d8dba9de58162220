#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace kite {

std::string md5(std::string_view bytes);  // 32 hexadecimal digits, small letters
std::string encodeBase64(std::string_view bytes);
std::optional<std::string> decodeBase64(std::string_view text);  // none unless well formed

}  // namespace kite
