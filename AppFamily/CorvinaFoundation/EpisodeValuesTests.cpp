/*
 * Pins the edge cases of three small value helpers: number parsing, list descriptions and the
 * choice of time units.
 */
#include "AppFamily/CorvinaFoundation/EpisodeValues.h"

#include <gtest/gtest.h>

#include "AppFamily/CorvinaFoundation/PlayButtonTimeFormatHelper.h"

namespace CorvinaKit::CorvinaFoundation {
namespace {

TEST(OrrinId, isANumberOnlyWhenAllOfItIsOne) {
  EXPECT_EQ(OrrinId{"1535809341"}.longValue(), 1535809341);
  // Nothing at all, a letter after the number, a space before it, a fraction, and twenty digits,
  // which overflow 64 bits.
  for (const auto* text : {"", "12a", " 12", "1.5", "99999999999999999999"})
    EXPECT_EQ(OrrinId{text}.longValue(), std::nullopt) << text;
}

TEST(EpisodeListType, describesItself) {
  using Kind = EpisodeListType::Kind;
  // Three different identifiers, so that a description shows which one was taken.
  const EpisodeListType type{.podcastUuid = "P", .stationUuid = "S", .stationShowUuid = "SS"};
  const auto description = [&](Kind kind) {
    auto copy = type;
    copy.kind = kind;
    return copy.description();
  };
  EXPECT_EQ(description(Kind::bookmarks), "bookmarks");
  EXPECT_EQ(description(Kind::showEpisodes), "showEpisodes/P");
  EXPECT_EQ(description(Kind::stationShow), "stationShow/SS");
}

TEST(PlayButtonTimeFormatHelper, choosesUnitsByWhatIsLeft) {
  const std::set hoursAndMinutes{DurationUnit::hour, DurationUnit::minute};
  const auto helper = [](double left, double duration) { return PlayButtonTimeFormatHelper::make(left, duration); };
  // With 300 of 300 s left nothing has been played, and the limit for hours and minutes is 60 s.
  // One played second, 300 of 301, raises it to 600 s and leaves the units empty.
  EXPECT_EQ(helper(300, 300)->units, hoursAndMinutes);
  EXPECT_FALSE(helper(300, 300)->showsProgressBar);
  EXPECT_TRUE(helper(300, 301)->units.empty());
  EXPECT_TRUE(helper(300, 301)->showsProgressBar);
  // Exactly at the limit of a started episode, while 59 is just below that of an unplayed one.
  EXPECT_EQ(helper(600, 900)->units, hoursAndMinutes);
  EXPECT_TRUE(helper(59, 59)->units.empty());
  EXPECT_EQ(helper(0, 10), std::nullopt);
  EXPECT_EQ(helper(std::numeric_limits<double>::infinity(), 10), std::nullopt);
  EXPECT_EQ(PlayButtonTimeFormatHelper::make({}, 10), std::nullopt);
}

}
}
