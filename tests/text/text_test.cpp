/*
 * Checks the helpers that turn data into text: placeholders are filled, keys are looked up in
 * language files, and numbers, durations, dates and UTF-8 strings are put into the form that is
 * shown. The look-up tests read either files that they write to a temporary folder or the game's
 * own in "res". Resource folder, time zone and server midnight are shared by the whole process, so
 * the two fixtures put them back in their destructors.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "client.h"
#include "engine/log.h"
#include "engine/temporary_folder.h"
#include "engine/text.h"
#include "kite/data/resources.h"
#include "kite/kit/angles.h"
#include "kite/kit/edition.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/time_text.h"
#include "kite/kit/text/typed_text.h"

namespace kite {
namespace {

// A missing argument leaves nothing, one too many is ignored, and an unknown code such as "%x"
// stays as it is. A group in braces takes the form for the number before it: "1" gives "battle"
// even as text, 2 gives "days". "%d" cuts 12.9 to 12, while "%.1f" rounds 0.25, an exact tie, to
// the even 0.2.
TEST(FormatText, FillsPlacesInTheirOrder) {
  const std::pair<std::string, std::string> cases[] = {
      {formatText("%s of %d", "3", 5), "3 of 5"},
      {formatText("%d%% %s", 12.9, 12.5), "12% 12.5"},
      {formatText("%d pieces", "1.2K"), "1.2K pieces"},
      {formatText("%02d:%02d|%4d|%-4d|%04d", 5, 12, -7, 7, -7), "05:12|  -7|7   |-007"},
      {formatText("%.2f %.1f %f", 2.345, "0.25", 1), "2.35 0.2 1.000000"},
      {formatText("%s %s.", "one"), "one ."},
      {formatText("%s.", "one", "two"), "one."},
      {formatText("100% %x %", 1), "100% %x %"},
      {formatText("%s %s %s", 1e15, 0.00001, 1250 / 100.0), "1000000000000000 0.00001 12.5"},
      {formatText("%d", "nan"), "nan"},
      {formatText("Win %s {battle|battles} in %d {day|days}", "1", 2), "Win 1 battle in 2 days"},
      {formatText("%s: %d {|more }{hour|hours}", "Ann", 1), "Ann: 1 hour"},
      {formatText("{hour|hours} as %s", "chief", 1), "hour as chief"},
      {formatText("{1} %d {", 1), "{1} 1 {"},
  };
  for (const auto& [text, wanted] : cases) EXPECT_EQ(text, wanted);
}

struct Texts : testing::Test {
  Texts() { useResources(folder.path); }
  // Runs before the members are destroyed, so the resources no longer point to the folder when it
  // goes.
  ~Texts() override { useResources("res"); }
  void write(const std::string& file, const std::string& text) {
    std::filesystem::create_directories(std::filesystem::path(folder / file).parent_path());
    std::ofstream(folder / file) << text;
    // By now the temporary stream has closed and written out its text. Naming the folder again
    // lets the next look-up find it.
    useResources(folder.path);
  }
  TemporaryFolder folder;
  Client client;
};

// A key ends at the first equals sign, so "Sell = use" keeps its own. The two characters \n in a
// file become a line break, and a carriage return at the end of a line is dropped.
TEST_F(Texts, ComeInThePlayersLanguageElseInEnglish) {
  write("lang/en/bag.txt", "-- The bag\nbag_full = Full.\\nSell = use\nbag_sold = %d sold\n\n");
  write("lang/en/chat.txt", "chat_title=Chat");
  write("lang/de/bag.txt", "bag_full = Voll\r\n");
  EXPECT_EQ(getLang("bag_full"), "Full.\nSell = use");
  EXPECT_EQ(getLang("bag_sold"), "%d sold");
  EXPECT_EQ(getLang("bag_sold", 3), "3 sold");
  useEdition("german");
  EXPECT_EQ(getLang("bag_full"), "Voll");
  EXPECT_EQ(getLang("chat_title"), "Chat");
}

TEST_F(Texts, OfTheGameHaveOneLineForEachKey) {
  useResources("res");
  // Compared with a count taken beforehand, so that lines logged by earlier tests do not matter.
  const std::size_t before = engine::logCount("lang/");
  EXPECT_EQ(getLang("common_10001"), "Claim");
  EXPECT_EQ(engine::logCount("lang/"), before);
}

// The text asked for comes back unchanged, even when it is empty or holds a percent sign. Asking
// twice for a missing key records it once.
TEST_F(Texts, ShowAndRememberAMissingKey) {
  for (const char* text : {"shop_none", "shop_none", "", "Ready text", "100%"})
    EXPECT_EQ(getLang(text), text);
  EXPECT_EQ(std::count(missingTexts().begin(), missingTexts().end(), "shop_none"), 1);
  EXPECT_EQ(std::count(missingTexts().begin(), missingTexts().end(), "Ready text"), 0);
}

TEST_F(Texts, ShortenNumbersAsTheLanguageDoes) {
  useResources("res");
  // Digits are cut, not rounded: 999999 gives 999.9K and does not jump to 1000K. Numbers below
  // 10,000 are written out, and beyond B there is no larger unit.
  const std::pair<double, std::string> english[] = {
      {0, "0"},         {26.4, "26.4"},     {9999, "9,999"}, {10000, "10K"},
      {12399, "12.3K"}, {999999, "999.9K"}, {1000000, "1M"}, {-15500, "-15.5K"},
      {2.55e9, "2.5B"}, {1e15, "1000000B"}};
  for (const auto& [number, text] : english) EXPECT_EQ(formatNumber(number), text);
  EXPECT_EQ(numToChineseNum(21), "21");

  useEdition("traditional");
  // Each unit is a divisor followed by its sign: 123456 / 10000 is cut to 12.3. The numerals hold
  // the digits 0 to 9, then ten, hundred and thousand.
  write("lang/zh-hant/numbers.txt",
        "number_unit_1 = 10000萬\nnumber_unit_2 = 100000000億\nnumber_numerals = "
        "零一二三四五六七八九十百千");
  EXPECT_EQ(formatNumber(123456), "12.3萬");
  // A leading ten has no "one" before it, but the ten in 110 has. A gap gives a single zero, as in
  // 1005, and 10000 is beyond the numerals.
  const std::pair<int, std::string> numerals[] = {
      {0, "零"},         {1, "一"},          {10, "十"},
      {11, "十一"},      {20, "二十"},       {105, "一百零五"},
      {110, "一百一十"}, {1005, "一千零五"}, {2030, "二千零三十"},
      {10000, "10000"}};
  for (const auto& [number, text] : numerals) EXPECT_EQ(numToChineseNum(number), text);
}

TEST_F(Texts, TellDurations) {
  useResources("res");
  struct Case {
    double seconds;
    std::string time, time3, time6, asMinutes;
    std::int64_t minutes;
  };
  // 180309 seconds are 2 days, 2 hours, 5 minutes and 9 seconds. The forms differ in the largest
  // unit they break out: days, hours (50) or minutes (3005). Whole minutes are rounded up, so 0.9
  // seconds count as 1, and negative times count as zero.
  const Case cases[] = {
      {-5, "00:00", "00:00:00", "00:00:00", "00:00", 0},
      {0.9, "00:00", "00:00:00", "00:00:00", "00:00", 1},
      {90, "01:30", "00:01:30", "00:01:30", "01:30", 2},
      {3909, "01:05:09", "01:05:09", "01:05:09", "65:09", 66},
      {180309, "2d 02:05:09", "2d 02:05:09", "50:05:09", "3005:09", 3006},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(formatTime(c.seconds), c.time);
    EXPECT_EQ(formatTime3(c.seconds), c.time3);
    EXPECT_EQ(formatTime6(c.seconds), c.time6);
    EXPECT_EQ(formatTime5(c.seconds, "mm:ss"), c.asMinutes);
    EXPECT_EQ(getMinutes(c.seconds), c.minutes);
  }
  // Without "%d" in the pattern the hours include the days: 2 * 24 + 2.
  EXPECT_EQ(formatTime2(180309, "%H hours"), "50 hours");
  EXPECT_EQ(formatTime2(180309, "%d days, %H hours and %M"), "2 days, 2 hours and 5");
}

// In a zone five and a half hours ahead of UTC.
struct Days : testing::Test {
  // POSIX counts the offset westward, so the minus sign means ahead of UTC.
  Days() { zone("XXX-5:30"); }
  ~Days() override {
    useMidnight({});
    zone("UTC0");
  }
  static void zone(const char* name) {
    setenv("TZ", name, 1);
    tzset();
  }
  // Midnight in the fixture's zone, where Monday begins; the fraction must not show anywhere.
  double evening = 1714933800.7;  // 2024-05-05 18:30:00 UTC, a Sunday
};

TEST_F(Days, AreWrittenInTheDevicesZoneOrInUtc) {
  EXPECT_EQ(timeFormat("%m-%d \n%H:%M", evening), "05-06 \n00:00");
  EXPECT_EQ(timeFormat("!%Y.%m.%d %H:%M:%S %% %q %", evening), "2024.05.05 18:30:00 % %q %");
  EXPECT_EQ(formatDateTime(evening), "2024-05-06 00:00");
  EXPECT_EQ(formatTimeToStr(evening), "05-06 00:00");
  EXPECT_EQ(transformTime(930), "09:30");
  // Counts from 1 for Sunday, unlike getDayOfWeek, which gives Sunday 0.
  EXPECT_EQ(calendar(evening).wday, 2);
  EXPECT_EQ(calendar(evening, Zone::Utc).wday, 1);
}

TEST_F(Days, BeginWithTheServersMidnightOnceItIsKnown) {
  EXPECT_EQ(getZeroTime(evening), 1714933800);
  EXPECT_EQ(getZeroLeftTime(evening), 86400);
  EXPECT_EQ(getHour(evening), 0);
  EXPECT_EQ(getDayOfWeek(evening), 1);
  // Any midnight of the server will do, even a later one: whole days are taken off, and so are the
  // four seconds. The evening is then 9000 seconds into the day, hour 2 of a Monday eight hours
  // ahead of UTC.
  useMidnight(1714924800 + 86400 * 3 + 4);  // 16:00 UTC, told four seconds late
  EXPECT_EQ(getZeroTime(evening), 1714924800);
  EXPECT_EQ(getZeroLeftTime(evening), 86400 - 9000);
  EXPECT_EQ(getHour(evening), 2);
  EXPECT_EQ(getDayOfWeek(evening), 1);
  useMidnight(1714885200);  // 05:00 UTC
  EXPECT_EQ(getHour(evening), 13);
  EXPECT_EQ(getDayOfWeek(evening), 0);
}

TEST(TypedText, CountsCharactersAndNeverCutsInsideOne) {
  // One, two, three, three and one bytes long. The first three characters therefore end at byte 6.
  const std::string text = "aé将军!";
  EXPECT_EQ(getStringNum(text), 5u);
  EXPECT_EQ(getStringByNum(text, 3), "aé将");
  EXPECT_EQ(getTextByByteLen(text, 3), 6u);
  EXPECT_EQ(getStringByNum(text, 9), text);
  EXPECT_EQ(getStringByNum("", 1), "");
  const float width = engine::textWidth("aé将", 22);
  EXPECT_EQ(getStringByWidth(text, width, 22), "aé将");
  EXPECT_EQ(getStringByWidth(text, 0, 22), "");
  EXPECT_EQ(getStringSplit("a##b", "#"), (std::vector<std::string>{"a", "", "b"}));
  EXPECT_EQ(getStringSplit("", "#"), std::vector<std::string>{""});
  EXPECT_EQ(nl2Str("a\r\nb\nc\rd\n\n"), "a b c d  ");
}

TEST(Angles, TurnFromXTowardsY) {
  const engine::Point turned = getRotationPoint({3, 1}, {1, 1}, 90);
  const engine::Point away = getPointByDistanceAndAngle({1, 1}, 2, 90);
  // Compared with a tolerance, as the cosine of 90 degrees does not come out as exactly zero.
  EXPECT_NEAR(turned.x, 1, 1e-6);
  EXPECT_NEAR(turned.y, 3, 1e-6);
  EXPECT_EQ(away, turned);
}

}  // namespace
}  // namespace kite
