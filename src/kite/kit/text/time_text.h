#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Points in time and durations as texts. Times are seconds since 1970, durations seconds; both lose
// their fractions.
namespace kite {

struct Calendar {
  int year = 1970, month = 1, day = 1, hour = 0, min = 0, sec = 0;
  int wday = 1;  // 1 is Sunday
};
enum class Zone : std::uint8_t { Device, Utc };

Calendar calendar(double time, Zone zone = Zone::Device);
// %Y %m %d %H %M %S, two digits each but the year; everything else stays. "!" in front means UTC.
std::string timeFormat(std::string_view format, double time);
// On the clock that all players of the edition share: UTC, and named so, or that of the device.
bool sharesUtc();
std::string sharedTime(std::string_view format, double time, const char* utc = " UTC");
std::string formatDateTime(double time);   // 2024-05-06 07:08
std::string formatTimeToStr(double time);  // 05-06 07:08
std::string transformTime(int hhmm);       // 19:30
inline std::string transformTime(const std::string& text) { return text; }

// The server's days decide about events, schedules and daily limits. Until a midnight of the server
// is known, days begin when the device's do. An empty time forgets that midnight.
void useMidnight(std::optional<double> serverTime);
std::int64_t getZeroTime(double time);      // the midnight before
std::int64_t getZeroLeftTime(double time);  // seconds to the next one
int getDayOfWeek(double time);              // 0 is Sunday
int getHour(double time);

std::string formatTime(double seconds);   // 05:09, 01:05:09, 2d 01:05:09
std::string formatTime3(double seconds);  // the same, always with hours
// hh, mm and ss in the pattern; the largest of them takes the rest: 90 s as "mm:ss" are 01:30.
std::string formatTime5(double seconds, std::string_view pattern = "hh:mm:ss");
inline std::string formatTime6(double seconds) { return formatTime5(seconds); }
// %d %H %M %S as days, hours, minutes and seconds in a text, the largest of them with the rest.
std::string formatTime2(double seconds, std::string_view format);
std::int64_t getMinutes(double seconds);  // started ones: each costs

}  // namespace kite
