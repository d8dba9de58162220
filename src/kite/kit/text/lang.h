#pragma once
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The texts that players read. They stand in res/lang/<language>/<feature>.txt, a line each:
//
//   bag_full = The bag is full.\nUse or sell something.
//   bag_sold = You sold %d %s.
namespace kite {

// A number or a text that fills a place in another text.
class TextPart {
 public:
  TextPart(std::integral auto number) : _number(double(number)), _isNumber(true) {}
  TextPart(std::floating_point auto number) : _number(number), _isNumber(true) {}
  TextPart(const std::convertible_to<std::string_view> auto& text) : _text(text) {}

  bool isNumber() const { return _isNumber; }
  double number() const { return _number; }
  std::string text() const;  // numbers in their shortest decimal form: 12.5

 private:
  std::string _text;
  double _number = 0;
  bool _isNumber = false;
};

// Fills %s, %d and %.2f in their order, with widths like %02d; %% is a percent sign. Any part fits
// any place, a place without a part stays empty, surplus parts and other codes are left alone.
enum class Digits : std::uint8_t { Plain, Grouped };  // of a bare %d: 1500 or 1,500
std::string formatText(std::string_view format, std::span<const TextPart> parts,
                       Digits digits = Digits::Plain);
template <class... Parts>
std::string formatText(std::string_view format, const Parts&... parts) {
  return formatText(format, std::span<const TextPart>(
                                std::array<TextPart, sizeof...(parts)>{TextPart(parts)...}));
}

// The text of a key in the player's language, else in English. Without parts it is not formatted,
// since some texts are formats for later. What is no key comes back as it is. %d writes 1,500; an
// id or a year goes into a %s.
std::string getLang(std::string_view key);
template <class... Parts>
  requires(sizeof...(Parts) > 0)
std::string getLang(std::string_view key, const Parts&... parts) {
  const std::array<TextPart, sizeof...(parts)> all{TextPart(parts)...};
  return formatText(getLang(key), std::span<const TextPart>(all), Digits::Grouped);
}
// The text in the player's language, or else in English. Empty if neither has it.
std::string_view findLang(std::string_view key);
// Keys that were asked for and have no text in any language, for tests and the developer console.
const std::vector<std::string>& missingTexts();

// 9,999, 12.3K, 4.5M: cut, not rounded, so that a need never looks met too early. Which units there
// are depends on the language.
std::string formatNumber(double number);
// A numeral where the language writes such, else digits.
std::string numToChineseNum(std::int64_t number);
// Properties of type 2 are percentages, kept in hundredths.
std::string propertyValueText(int valueType, double value);

}  // namespace kite
