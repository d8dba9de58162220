/*
 * Turns text keys and numbers into what the player reads. Language folders are parsed into maps on
 * first use and dropped once the resources version changes. findLang() searches the player's
 * language and then English, and getLang() copies what it finds or gives the key itself back.
 * formatText() walks a format from left to right, filling places in order and choosing between
 * singular and plural by a count it keeps as text. formatNumber() and numToChineseNum() take their
 * units and numerals from the same language texts.
 */
#include "kite/kit/text/lang.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "engine/log.h"
#include "kite/core/number.h"
#include "kite/data/resources.h"
#include "kite/kit/edition.h"
#include "kite/kit/text/typed_text.h"

namespace kite {
namespace {

using Texts = std::map<std::string, std::string, std::less<>>;

// Lines of "key = text", where \n is a line break. Empty lines and those from "--" on say nothing.
void readTexts(const TextFile& file, Texts& texts) {
  std::string_view rest = file.text;
  while (!rest.empty()) {
    std::size_t end = std::min(rest.find('\n'), rest.size());
    std::string_view line = trimmed(rest.substr(0, end));
    rest.remove_prefix(std::min(end + 1, rest.size()));
    if (line.empty() || line.starts_with("--")) continue;
    std::size_t equals = line.find('=');
    std::string key(trimmed(line.substr(0, equals)));
    std::string text(equals < line.size() ? trimmed(line.substr(equals + 1)) : "");
    for (std::size_t at = 0; (at = text.find("\\n", at)) != std::string::npos; ++at)
      text.replace(at, 2, "\n");
    // emplace() keeps the first text of a repeated key. A line without an equals sign is only
    // logged, as the test stops before storing it.
    if (equals == std::string_view::npos || !texts.emplace(key, text).second)
      engine::logLine(file.name + ": " + key + " has no text, or two");
  }
}

// By the language code; read when first needed.
const Texts& textsOf(int language) {
  static const std::map<int, std::string> folders = {
      {GameDef::ENGLISH, "en"},   {GameDef::SPAIN, "es"},   {GameDef::GERMAN, "de"},
      {GameDef::FRENCH, "fr"},    {GameDef::RUSSIAN, "ru"}, {GameDef::JAPAN, "ja"},
      {GameDef::FANTI, "zh-hant"}};
  static std::map<std::string, Texts> languages;
  static std::uint32_t version = 0;
  // Clearing frees the stored strings, so a view from findLang() must not be held across a change
  // of resources.
  if (std::exchange(version, resourcesVersion()) != resourcesVersion()) languages.clear();
  auto folder = folders.find(language);
  // A language code not listed above reads the zh folder. try_emplace() adds the entry even if no
  // file is found, so an empty folder is not searched again.
  auto [texts, fresh] = languages.try_emplace(folder == folders.end() ? "zh" : folder->second);
  if (fresh)
    for (const TextFile& file : textFiles("lang/" + texts->first)) readTexts(file, texts->second);
  return texts->second;
}

std::vector<std::string>& missing() {
  static std::vector<std::string> keys;
  return keys;
}

// "bag_full": callers also pass ready texts, which are no keys.
bool looksLikeKey(std::string_view text) {
  return text.find('_') != std::string_view::npos &&
         std::all_of(text.begin(), text.end(), [](char c) {
           return c == '_' || (c >= '0' && c <= '9') || ((c | 32) >= 'a' && (c | 32) <= 'z');
         });
}

std::string exactNumber(double number) {
  return number == std::trunc(number) ? grouped(fitted<std::int64_t>(number)) : plainNumber(number);
}

struct Place {
  char code = 0;  // s, d or f; 0: none of these
  bool zeros = false, left = false;
  std::size_t width = 0;
  int decimals = -1;
  std::size_t length = 0;  // in the format
};

// Reads one place, with the percent sign at index 0. For "%08.2f" it finds zeros, width 8, 2
// decimals, code f and length 6. The length means something only if a code was found.
Place placeAt(std::string_view format) {
  Place place;
  std::size_t at = 1;
  auto digit = [&] { return at < format.size() && format[at] >= '0' && format[at] <= '9'; };
  for (; at < format.size() && (format[at] == '0' || format[at] == '-'); ++at)
    (format[at] == '0' ? place.zeros : place.left) = true;
  for (; digit() && place.width < 100; ++at)
    place.width = place.width * 10 + std::size_t(format[at] - '0');
  if (at < format.size() && format[at] == '.')
    for (++at, place.decimals = 0; digit() && place.decimals < 20; ++at)
      place.decimals = place.decimals * 10 + (format[at] - '0');
  if (at < format.size() && std::string_view("sdf").find(format[at]) != std::string_view::npos)
    place.code = format[at];
  place.length = at + 1;
  return place;
}

std::string filled(const Place& place, const TextPart& part, Digits form) {
  std::string text = part.text();
  double number = part.number();
  bool isNumber = part.isNumber();
  if (!isNumber && place.code != 's') {  // perhaps a text that reads as a number
    auto end = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must read as a number: "12" fits a %d, while "12 men" is put in as it stands.
    isNumber = end.ec == std::errc() && end.ptr == text.data() + text.size();
  }
  if (isNumber && place.code != 's' && std::isfinite(number)) {
    char digits[400];
    int decimals = place.code == 'd' ? 0 : place.decimals < 0 ? 6 : place.decimals;
    if (place.code == 'd') number = std::trunc(number);
    auto end =
        std::to_chars(digits, digits + sizeof digits, number, std::chars_format::fixed, decimals);
    text.assign(digits, end.ptr);
    // Only a bare %d is grouped; with a width, such as %02d, the digits stay plain.
    if (form == Digits::Grouped && place.code == 'd' && place.width == 0)
      return exactNumber(number);
  }
  if (text.size() >= place.width) return text;
  std::size_t missing = place.width - text.size();
  if (place.left) return text + std::string(missing, ' ');
  bool zeros = place.zeros && isNumber;
  // Zeros go behind a minus sign, so -5 in %03d becomes -05, while spaces go before it.
  return text.insert(zeros && text[0] == '-', missing, zeros ? '0' : ' ');
}

bool isCount(std::string_view text) { return !text.empty() && text[0] >= '0' && text[0] <= '9'; }

// "{base|bases}" chooses by the number before it, else by the first one of all parts. Returns the
// choice and the length of what it replaces.
std::pair<std::string_view, std::size_t> chosen(std::string_view format, std::string_view count) {
  // In "{base|bases}" the bar is at 5 and the closing brace at 11, so 12 characters are replaced.
  // An opening brace without such a pair behind it is passed through as a single character.
  const std::size_t bar = format.find('|'), end = format.find('}');
  if (end == std::string_view::npos || bar > end) return {format.substr(0, 1), 1};
  return {count == "1" ? format.substr(1, bar - 1) : format.substr(bar + 1, end - bar - 1),
          end + 1};
}

}  // namespace

std::string TextPart::text() const { return _isNumber ? plainNumber(_number) : _text; }

std::string formatText(std::string_view format, std::span<const TextPart> parts, Digits digits) {
  std::string text, count;
  // A choice that stands before the first place needs a number too, so the count starts as the
  // first part that begins with a digit.
  for (const TextPart& part : parts)
    if (count.empty() && isCount(part.text())) count = part.text();
  std::size_t next = 0;
  while (!format.empty()) {
    std::size_t plain = std::min(format.find_first_of("%{"), format.size());
    text += format.substr(0, plain);
    format.remove_prefix(plain);
    if (format.empty()) break;
    if (format[0] == '{') {
      const auto [choice, length] = chosen(format, count);
      text += choice;
      format.remove_prefix(length);
      continue;
    }
    Place place = placeAt(format);
    if (place.code) {
      if (next < parts.size()) {
        const std::string part = filled(place, parts[next], digits);
        // The count is the written form and is compared with "1" as text, so 1 in %.1f becomes
        // "1.0" and takes the plural.
        if (isCount(part)) count = part;
        text += part;
      }
      ++next;
      format.remove_prefix(place.length);
    } else {
      text += '%';
      format.remove_prefix(format.starts_with("%%") ? 2 : 1);
    }
  }
  return text;
}

std::string_view findLang(std::string_view key) {
  for (int language : {languageCode(), int(GameDef::ENGLISH)}) {
    const Texts& texts = textsOf(language);
    if (auto text = texts.find(key); text != texts.end()) return text->second;
  }
  return {};
}

std::string getLang(std::string_view key) {
  std::string_view text = findLang(key);
  if (!text.empty()) return std::string(text);
  if (looksLikeKey(key) && std::find(missing().begin(), missing().end(), key) == missing().end()) {
    missing().emplace_back(key);
    engine::logLine("There is no text " + missing().back());
  }
  return std::string(key);
}

const std::vector<std::string>& missingTexts() { return missing(); }

std::string formatNumber(double number) {
  if (std::abs(number) < 10000) return exactNumber(number);
  double value = 1;
  std::string unit;
  // Units must rise with i, since the first one that is missing or too large ends the search. With
  // "1000K" as the first and a second beyond the number, 12345 becomes 12.3K.
  for (int i = 1;; ++i) {  // "1000K"
    std::string_view text = findLang("number_unit_" + std::to_string(i));
    double larger = 0;
    auto end = std::from_chars(text.data(), text.data() + text.size(), larger);
    if (end.ec != std::errc() || larger > std::abs(number)) break;
    value = larger;
    unit.assign(end.ptr, text.data() + text.size());
  }
  return plainNumber(std::trunc(number / value * 10) / 10) + unit;
}

std::string numToChineseNum(std::int64_t number) {
  std::string_view numerals = findLang("number_numerals");  // "零一二三四五六七八九十百千"
  auto numeral = [&](std::int64_t n) {
    return std::string(numerals.substr(std::size_t(n) * 3, 3));
  };
  // Thirteen characters of three bytes each are needed; a language without them, or a number
  // outside 0 to 9999, gets plain digits.
  if (numerals.size() != 13 * 3 || number < 0 || number > 9999) return std::to_string(number);
  if (number == 0) return numeral(0);
  std::string text;
  bool gap = false;
  for (std::int64_t place = 3, unit = 1000; place >= 0; --place, unit /= 10) {
    std::int64_t digit = number / unit % 10;
    if (digit == 0) {
      // A gap is only noted here and written before the next digit, so 1005 gets one zero sign and
      // 1000 gets none.
      gap = !text.empty();
      continue;
    }
    if (std::exchange(gap, false)) text += numeral(0);
    // A leading one before ten is dropped: 12 is written as ten two, but 112 keeps the one before
    // its ten.
    if (digit != 1 || place != 1 || !text.empty()) text += numeral(digit);
    if (place > 0) text += numeral(9 + place);
  }
  return text;
}

std::string propertyValueText(int valueType, double value) {
  // For type 2, a value of 1250 reads 12.5%.
  return valueType == 2 ? plainNumber(value / 100) + '%' : exactNumber(value);
}

}  // namespace kite
