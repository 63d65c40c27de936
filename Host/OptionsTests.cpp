/*
 * Checks the parser of the command line with one full set of options, with sizes at odds with a
 * window, and with the exact messages for wrong input.
 */
#include "Host/Options.h"

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

namespace Host {

TEST(OptionsTest, readsDevicesPagesAndPictures) {
  const std::vector<std::string> arguments = {"tablet",   "--dark", "--size",    "700x900", "--page",      "browse",
                                              "--scroll", "120",    "--picture", "a.png",   "--large-text"};
  const auto options = parseOptions(arguments);
  // The lines below read value(), so the test stops here if parsing failed.
  ASSERT_TRUE(options);
  EXPECT_EQ(options.value().device.idiom, UIUserInterfaceIdiom::pad);
  EXPECT_EQ(options.value().device.size, (CGSize{700, 900}));
  EXPECT_EQ(options.value().device.style, UIUserInterfaceStyle::dark);
  EXPECT_TRUE(options.value().hasLargeText);
  EXPECT_EQ(options.value().page, "browse");
  EXPECT_EQ(options.value().picture, "a.png");
  EXPECT_EQ(options.value().scroll, 120);
}

TEST(OptionsTest, takesNoSizeThatAWindowCantHave) {  // from a damaged file, for instance
  EXPECT_TRUE(isWindowSize({380, 700}));
  // One side too short, one too long, and NaN, which compares false with both limits.
  for (const CGFloat width : {0.0, 1e30, std::nan("")}) EXPECT_FALSE(isWindowSize({width, 700})) << width;
}

TEST(OptionsTest, saysWhatIsWrong) {
  // "12x" has no height, while "1x1" reads well as two numbers but lies under the shortest side of
  // 200.
  const std::pair<std::vector<std::string>, std::string> cases[] = {
      {{"--size"}, "--size needs a value"},
      {{"--size", "12x"}, "No size of a window: 12x"},
      {{"--size", "1x1"}, "No size of a window: 1x1"},
      {{"--scroll", "far"}, "No distance: far"},
      {{"watch"}, "Unknown option: watch"},
  };
  for (const auto& [arguments, message] : cases) {
    const auto options = parseOptions(arguments);
    ASSERT_FALSE(options) << message;
    EXPECT_EQ(options.error()->description(), message);
  }
}

}
