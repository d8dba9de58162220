/*
 * Writes moments and durations as text and finds day boundaries. Moments go through calendar() and
 * timeFormat() in the device's zone or UTC, while getZeroTime(), getDayOfWeek() and getHour()
 * count in the server's zone, which useMidnight() derives; until then they use the device's.
 * Durations are cut to whole seconds, not below zero, and filled() puts them into a pattern unit
 * by unit.
 */
#include "kite/kit/text/time_text.h"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <span>

#include "kite/core/number.h"
#include "kite/kit/edition.h"
#include "kite/kit/text/lang.h"

namespace kite {
namespace {

constexpr std::int64_t day = 86400;

std::optional<std::int64_t> serverOffset;  // seconds east of UTC

std::int64_t wholeSeconds(double seconds) {
  return std::max<std::int64_t>(0, fitted<std::int64_t>(seconds));
}

// Near enough that days can be added, whatever the server has sent.
std::int64_t wholeTime(double time) {
  constexpr double farthest = 1e15;
  return fitted<std::int64_t>(std::clamp(std::floor(time), -farthest, farthest));
}

// The server's days count like UTC ones after this shift.
std::int64_t shifted(double time) {
  const std::time_t seconds = wholeTime(time);
  if (serverOffset) return seconds + *serverOffset;
  std::tm fields{};
  localtime_r(&seconds, &fields);
  return seconds + fields.tm_gmtoff;
}

std::string padded(std::int64_t number, std::size_t width) {
  std::string text = std::to_string(number);
  return std::string(text.size() < width ? width - text.size() : 0, '0') + text;
}

struct Unit {
  std::string_view name;
  std::int64_t seconds;
};
// Units must come from large to small. One that the format lacks leaves its seconds to the next:
// 5400 in "mm:ss" gives 90:00.
std::string filled(std::int64_t seconds, std::string_view format, std::span<const Unit> units,
                   std::size_t width) {
  std::string text(format);
  for (const Unit& unit : units) {
    if (format.find(unit.name) == std::string_view::npos) continue;
    const std::string number = padded(seconds / unit.seconds, width);
    for (std::size_t at = 0; (at = text.find(unit.name, at)) != std::string::npos;
         at += number.size())
      text.replace(at, unit.name.size(), number);
    seconds %= unit.seconds;
  }
  return text;
}

std::string withDays(std::int64_t seconds, std::string_view underAnHour) {
  // 90061 gives one day and leaves 3661 seconds for the clock part.
  if (seconds >= day)
    return getLang("time_days", seconds / day) + ' ' + formatTime5(double(seconds % day));
  return formatTime5(double(seconds), seconds >= 3600 ? "hh:mm:ss" : underAnHour);
}

}  // namespace

Calendar calendar(double time, Zone zone) {
  const std::time_t seconds = fitted<std::time_t>(std::floor(time));
  std::tm fields{};
  if (zone == Zone::Utc) {
    gmtime_r(&seconds, &fields);
  } else {
    localtime_r(&seconds, &fields);
  }
  return {fields.tm_year + 1900, fields.tm_mon + 1, fields.tm_mday,    fields.tm_hour,
          fields.tm_min,         fields.tm_sec,     fields.tm_wday + 1};
}

std::string timeFormat(std::string_view format, double time) {
  const bool utc = format.starts_with('!');
  if (utc) format.remove_prefix(1);
  const Calendar at = calendar(time, utc ? Zone::Utc : Zone::Device);
  std::string text;
  for (std::size_t i = 0; i < format.size(); ++i) {
    // A lone percent sign at the end has no code and is written as it is.
    const char code = format[i] == '%' && i + 1 < format.size() ? format[++i] : '\0';
    switch (code) {
      case 'Y':
        text += padded(at.year, 4);
        break;
      case 'm':
        text += padded(at.month, 2);
        break;
      case 'd':
        text += padded(at.day, 2);
        break;
      case 'H':
        text += padded(at.hour, 2);
        break;
      case 'M':
        text += padded(at.min, 2);
        break;
      case 'S':
        text += padded(at.sec, 2);
        break;
      case '%':
        text += '%';
        break;
      case '\0':
        text += format[i];
        break;
      default:
        text += {'%', code};
    }
  }
  return text;
}

bool sharesUtc() { return isAbroad() && !isFanti(); }
std::string sharedTime(std::string_view format, double time, const char* utc) {
  // The suffix is joined to the format before it is filled, so a percent sign in it starts a code.
  return sharesUtc() ? timeFormat("!" + std::string(format) + utc, time) : timeFormat(format, time);
}
std::string formatDateTime(double time) { return timeFormat("%Y-%m-%d %H:%M", time); }
std::string formatTimeToStr(double time) { return timeFormat("%m-%d %H:%M", time); }
// The clock time is packed into one number: 930 becomes 09:30.
std::string transformTime(int hhmm) { return padded(hhmm / 100, 2) + ':' + padded(hhmm % 100, 2); }

void useMidnight(std::optional<double> serverTime) {
  serverOffset.reset();
  if (!serverTime) return;
  // The message may come some seconds late, and zones differ by quarters of an hour.
  constexpr std::int64_t quarter = 900;
  // At 8 hours east, midnight falls at 57600 seconds of the UTC day. A message 5 seconds late, at
  // 57605, rounds back to 57600; being over half a day, it becomes 86400 - 57600 = 28800 east. A
  // value of 18000 gives -18000, five hours west.
  const std::int64_t late = fitted<std::int64_t>(*serverTime / quarter + 0.5) * quarter % day;
  serverOffset = late <= day / 2 ? -late : day - late;
}

std::int64_t getZeroTime(double time) {
  const std::int64_t now = shifted(time);
  // The double remainder keeps the seconds into the day from being negative before 1970. With an
  // offset of 28800, time 100000 shifts to 128800, which is 42400 into its day, so the day began
  // at 57600.
  return wholeTime(time) - (now % day + day) % day;
}
// At midnight itself a full 86400 is left, not 0.
std::int64_t getZeroLeftTime(double time) { return getZeroTime(time) + day - wholeTime(time); }
// Sunday is 0 here, but 1 in the weekday that calendar() gives.
int getDayOfWeek(double time) {
  return int((std::int64_t(std::floor(double(shifted(time)) / day)) + 4) %
             7);  // 1970 began on a Thursday
}
int getHour(double time) { return int((shifted(time) % day + day) % day / 3600); }

std::string formatTime(double seconds) { return withDays(wholeSeconds(seconds), "mm:ss"); }
std::string formatTime3(double seconds) { return withDays(wholeSeconds(seconds), "hh:mm:ss"); }

std::string formatTime5(double seconds, std::string_view pattern) {
  static constexpr Unit units[] = {{"hh", 3600}, {"mm", 60}, {"ss", 1}};
  return filled(wholeSeconds(seconds), pattern, units, 2);
}

std::string formatTime2(double seconds, std::string_view format) {
  static constexpr Unit units[] = {{"%d", day}, {"%H", 3600}, {"%M", 60}, {"%S", 1}};
  return filled(wholeSeconds(seconds), format, units, 1);
}

std::int64_t getMinutes(double seconds) {
  // Rounds up, so 61 seconds are 2 minutes, and a negative time is 0.
  return fitted<std::int64_t>(std::ceil(std::max(0.0, seconds) / 60));
}

}  // namespace kite
