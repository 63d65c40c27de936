/*
 * Checks formatting, locale-dependent numbers, durations and log lines against exact texts.
 * Several tests switch the current locale, which is shared by the whole program, and set it back
 * at their end because the others expect the default. The logger tests read lines through a
 * capture or from standard error.
 */
#include "Platform/Foundation/Format.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "Platform/Foundation/Durations.h"
#include "Platform/Foundation/Locale.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/Numbers.h"

namespace CorvinaKit {

TEST(Format, theArgumentDecidesHowItIsWritten) {
  // 2.25 lies exactly between two results and goes to the even digit, 2.2. The row with 1e308 asks
  // for far more decimals than the cap of 100 and must still fit the buffer.
  const std::pair<std::string, std::string> cases[] = {
      {formatted("%@ of %lld (%d%%)", "one", 2, 50), "one of 2 (50%)"},
      {formatted("%lld episodes", "no"), "no episodes"},
      {formatted("%s and %@", 4.5, true), "4.5 and true"},
      {formatted("%2$@ %1$@", "a", "b"), "b a"},
      {formatted("%@ %@", "a"), "a %@"},
      {formatted("%0$@ %3$@ %99999999999999999999$d", "a"), "%0$@ %3$@ %99999999999999999999$d"},
      {formatted("%02d:%02d|%4d|%03d|%3@", 5, 65, 7, -7, "é"), "05:65|   7|-07|  é"},
      {formatted("%.1f %lf %f", 2.25, 0.5, 3), "2.2 0.500000 3.000000"},
      {formatted("100% sure %{public}s, %", "x"), "100% sure x, %"},
      {formatted("%{public %@", "x"), "%{public x"},
      {formatted("%llu %d", std::numeric_limits<std::uint64_t>::max(), std::numeric_limits<std::int64_t>::min()),
       "18446744073709551615 -9223372036854775808"},
      {formatted("%.999999f", 1e308).substr(0, 3), "100"},
  };
  for (const auto& [written, expected] : cases) EXPECT_EQ(written, expected);
  // The width is capped at 100 while it is read, so the result stays short.
  EXPECT_LE(formatted("%999999999999d", 1).size(), 1000u);
}

TEST(Format, choosesThePluralForm) {
  const std::string episodes = "%lld episode of %@\x1F%lld episodes of %@";
  EXPECT_EQ(formatted(episodes, 1, "Waves"), "1 episode of Waves");
  EXPECT_EQ(formatted(episodes, 0, "Waves"), "0 episodes of Waves");
  // The text "Trial" comes first but is skipped; the unsigned 1 chooses the form.
  EXPECT_EQ(formatted("%@: %d day\x1F%@: %d days", "Trial", 1u), "Trial: 1 day");
  EXPECT_EQ(localizedFormatted(episodes, 12345, "Waves"), "12,345 episodes of Waves");
}

TEST(Numbers, followTheLocale) {
  // The braces give the fewest and the most decimals: 5 with {1, 1} is "5.0", while -0.01 with {0,
  // 1} loses its decimals and its sign.
  EXPECT_EQ(decimalText(4.66, {1, 1}), "4.7");
  EXPECT_EQ(decimalText(5, {1, 1}), "5.0");
  EXPECT_EQ(decimalText(-1234567.8905), "-1,234,567.89");
  // Both round to 0.4, so ties are decided on the decimal digits and go to the even one. The
  // binary values lie slightly below 0.35 and above 0.45 and would give 0.3 and 0.5.
  EXPECT_EQ(decimalText(0.35, {0, 1}).value() + decimalText(0.45, {0, 1}).value(), "0.40.4");
  EXPECT_EQ(decimalText(-0.01, {0, 1}), "0");
  EXPECT_EQ(decimalText(std::nan("")), std::nullopt);
  // 1e300 has 301 digits, which take 100 group separators.
  EXPECT_EQ(decimalText(1e300)->size(), 301u + 100u);
  Locale::setCurrent({"de-DE"});
  EXPECT_EQ(decimalText(1234.5), "1.234,5");
  EXPECT_EQ(localizedFormatted("%.2f", 1234.5), "1.234,50");
  EXPECT_EQ(compactText(1'234'567), "1,2\u00A0Mio.");
  Locale::setCurrent({});
}

TEST(Numbers, areShortenedToTheirUnit) {
  // One decimal is kept below ten units, so 1234 is "1.2K" but 12345 is "12K". 999950 would round
  // to 1000K and moves on to "1M". The smallest integer has no positive counterpart in 64 bits, so
  // its sign can't simply be flipped.
  const std::pair<std::int64_t, std::string> cases[] = {
      {0, "0"},
      {999, "999"},
      {1000, "1K"},
      {1234, "1.2K"},
      {12'345, "12K"},
      {999'499, "999K"},
      {999'950, "1M"},
      {-1234, "-1.2K"},
      {1'250'000'000, "1.2B"},
      {std::numeric_limits<std::int64_t>::min(), "-9,223,372T"},
  };
  for (const auto& [value, text] : cases) EXPECT_EQ(compactText(value), text);
}

TEST(Durations, readLikeAClockOrInWords) {
  EXPECT_EQ(paddedMinuteSecondText(3665), "61:05");
  // The padded form cuts off fractions, while minuteSecondText rounds them: 59.6 becomes a full
  // minute.
  EXPECT_EQ(paddedMinuteSecondText(5.9), "00:05");
  EXPECT_EQ(minuteSecondText(5), "0:05");
  EXPECT_EQ(minuteSecondText(59.6), "1:00");
  EXPECT_EQ(minuteSecondText(-3), "0:00");
  for (double unusable : {std::nan(""), double(INFINITY), -double(INFINITY), 2e15}) {
    EXPECT_EQ(minuteSecondText(unusable), std::nullopt);
    EXPECT_EQ(paddedMinuteSecondText(unusable), std::nullopt);
    EXPECT_EQ(unitsText(unusable, {DurationUnit::hour}), std::nullopt);
  }
  using enum DurationUnit;
  EXPECT_EQ(unitsText(3900, {hour, minute}), "1h 5m");
  EXPECT_EQ(unitsText(3900, {hour, minute}, UnitWidth::abbreviated), "1 hr, 5 min");
  EXPECT_EQ(unitsText(3900, {hour, minute}, UnitWidth::wide), "1 hour, 5 minutes");
  // 3599 seconds round to 60 minutes, which must carry over into the hour.
  EXPECT_EQ(unitsText(3599, {hour, minute}), "1h");
  // Without hours the minutes take everything: 7384 is 123 * 60 + 4.
  EXPECT_EQ(unitsText(7384, {minute, second}), "123m 4s");
  // When nothing is left to show, the smallest unit appears with a zero.
  EXPECT_EQ(unitsText(10, {hour, minute}, UnitWidth::wide), "0 minutes");
  EXPECT_EQ(unitsText(10, {}), std::nullopt);

  const std::pair<std::string, std::string> languages[] = {
      {"de", "1 Std., 5 Min."}, {"ja", "1 時間 5 分"}, {"ar_EG", "١ س و٥ د"}};
  for (const auto& [language, text] : languages) {
    Locale::setCurrent({language});
    EXPECT_EQ(unitsText(3900, {hour, minute}, UnitWidth::abbreviated), text);
  }
  // Still in "ar_EG", the last language of the loop, so the order of that list matters.
  EXPECT_EQ(minuteSecondText(65), "١:٠٥");
  Locale::setCurrent({});
}

TEST(Logger, keepsTextsOutOfPublicLines) {
  const Logger logger("com.example", "Player");
  // Debug lines are off until a capture exists.
  EXPECT_FALSE(logger.isEnabled(LogType::debug));
  LogCapture capture;
  logger.debug("%{public}@ plays %@ at %.1f", "Host", "Waves", 2.0);
  printLine("beside it");
  ASSERT_EQ(capture.lines().size(), 1u);
  const auto& line = capture.lines().front();
  EXPECT_EQ(line.subsystem + line.category + caseName(line.type), "com.examplePlayerdebug");
  EXPECT_EQ(line.message, "Host plays Waves at 2.0");
  // The unmarked text is hidden, while the number stays readable without a mark.
  EXPECT_EQ(line.publicMessage, "Host plays <private> at 2.0");
  EXPECT_EQ(capture.printed(), std::vector<std::string>{"beside it"});
}

TEST(Logger, printsNoControlCharacters) {
  testing::internal::CaptureStderr();
  // A raw line break would start what looks like a second log line. Escape, U+009B and delete are
  // written as hex codes too, but the printable "é" has to pass unchanged.
  Logger("com.example", "Store").error("%{public}@", "Caf\u00E9 \x1B[2J\u009B2J\nforged: \x7F");
  EXPECT_EQ(testing::internal::GetCapturedStderr(),
            "[com.example:Store] error: Caf\u00E9 \\x1b[2J\\x9b2J\\x0aforged: \\x7f\n");
}

}
