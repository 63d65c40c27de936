/*
 * Checks that measured sizes are remembered per text, attributes, size and drawing context, and
 * that they agree with what boundingRect and a label give. The fixture empties the caches before
 * each test, and measurements counts the real ones around a call: 1 means measured anew, 0 means
 * answered from memory. The last test compares heights with those of a label instead.
 */
#include "CorvinaStoreUI/Text/TextMeasurement.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Cache.h"
#include "AppFamily/Testing.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using TextKey = NSAttributedStringKey;
constexpr auto options = NSStringDrawingOptions::usesLineFragmentOrigin;
const CGSize narrow{100, 10000};

struct TextMeasurementTest : testing::Test {
  // Without this, a text measured by an earlier test would count 0 where 1 is expected.
  TextMeasurementTest() {
    resetFamily();
    emptyBackgroundCaches();
  }
  // Takes the difference of the counter, so what was measured before the call doesn't matter.
  template <class Measure> static int measurements(const Measure& measure) {
    const auto before = measurementCount();
    measure();
    return measurementCount() - before;
  }
};

TEST_F(TextMeasurementTest, isDoneOnceUntilTheAppEntersTheBackground) {
  const std::string text = "A text that takes several lines";
  const auto measure = [&](const TextAttributes& attributes = {}, const NSStringDrawingContext* context = nullptr) {
    // attributes and context are copied, as the parameters of the outer lambda are gone when the
    // inner one runs.
    return [&, attributes, context] { cachedBoundingRect(text, narrow, options, attributes, context); };
  };
  const NSStringDrawingContext unlimited, twoLines{.maximumNumberOfLines = 2};
  EXPECT_EQ(measurements(measure()), 1);
  EXPECT_EQ(measurements(measure()), 0);
  EXPECT_EQ(measurements(measure({{TextKey::font, UIFont::systemFont(30)}})), 1);
  // A context that limits nothing still counts as different from none.
  EXPECT_EQ(measurements(measure({}, &unlimited)), 1);
  EXPECT_EQ(measurements(measure({}, &twoLines)), 1);
  // A width that is off by 1e-7, as rounding leaves it, has to find the size remembered for 100.
  EXPECT_EQ(measurements([&] { cachedBoundingRect(text, {100 + 1e-7, 10000}, options); }), 0);
  EXPECT_EQ(measurements([&] { EXPECT_EQ(cachedBoundingRect(std::nullopt, narrow, options), CGRect()); }), 0);
  emptyBackgroundCaches();
  EXPECT_EQ(measurements(measure()), 1);
}

TEST_F(TextMeasurementTest, tellsTextsApartByAnyOfTheirRuns) {
  const auto picture = [](CGFloat side) {
    return AttributedString(NSTextAttachment{make<UIImage>(make<CGContext>(CGSize{side, side}, 1)->image(), 1)});
  };
  const AttributedString start("Starts alike, ", {{TextKey::font, UIFont::systemFont(10)}});
  // All four begin with the same run. The first two differ only in the font size of the second
  // run, the last two only in the size of the picture, so a key made of the characters or of the
  // first run would mix them up.
  const AttributedString texts[] = {start + AttributedString("ends", {{TextKey::font, UIFont::systemFont(10)}}),
                                    start + AttributedString("ends", {{TextKey::font, UIFont::systemFont(40)}}),
                                    start + picture(20), start + picture(60)};
  for (const auto& text : texts) {
    const auto shared = make<NSAttributedString>(text);
    EXPECT_EQ(cachedBoundingRect(shared, narrow, options), boundingRect(text, narrow, options));
    EXPECT_EQ(measurements([&] { cachedBoundingRect(shared, narrow, options); }), 0);
  }
}

TEST_F(TextMeasurementTest, ofALabelIsAsHighAsTheLabelDrawsIt) {
  const auto label = make<UILabel>();
  label->setFont(UIFont::systemFont(13));
  label->setNumberOfLines(0);
  const auto check = [&] {
    EXPECT_NEAR(measuredRect(*label, narrow, {}).height(), label->sizeThatFits(narrow).height, 0.5);
  };
  label->setText("A text that takes several lines");
  check();
  EXPECT_NEAR(textHeight(*label->text(), 100, label->font()), label->sizeThatFits(narrow).height, 0.5);
  EXPECT_NEAR(textHeight(*label->text(), 100, label->font(), 1), label->font()->lineHeight(), 0.01);
  EXPECT_EQ(textHeight("", 100, label->font()), 0);
  AttributedString mixed("Small here, ");
  // The first run has no font of its own, so the height is right only if the label's 13 points are
  // used for it and 25 for the other.
  mixed.append({"and large over there", {{TextKey::font, UIFont::systemFont(25)}}});
  label->setAttributedText(make<NSAttributedString>(mixed));
  check();
}

}
}
