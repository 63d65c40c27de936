/*
 * Checks the font recipes by worked sizes on phone and Mac, the fallback to the system's text
 * size, equality and hashes, the way out when symbolic traits fail, and the scaling of lengths by
 * FontSource. The tests write to state that the process shares, such as the platform, the system's
 * text size and the handler for symbolic traits. The fixture therefore calls resetFamily on both
 * sides of a test, and two tests also put values back themselves.
 */
#include "CorvinaStoreUI/Text/FontUseCases.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/Testing.h"
#include "CorvinaStoreUI/Text/FontSource.h"
#include "Platform/Foundation/Logger.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Category = UIContentSizeCategory;
using UseCase = IdiomSpecificFontUseCase;

UITraitCollection at(Category category) { return {.preferredContentSizeCategory = category}; }

struct FontUseCasesTest : testing::Test {
  FontUseCasesTest() { resetFamily(); }
  ~FontUseCasesTest() override { resetFamily(); }
};

TEST_F(FontUseCasesTest, followTheTextSizeInTheDesignOfTheirDevice) {
  // The plain columns are sizes at large, the others at extraExtraExtraLarge.
  struct Case {
    FontUseCase useCase;
    CGFloat phone, phoneLargest, mac, macLargest;
    UIFontWeight weightOnMac;
  };
  // The rows differ in how they grow: episodeTitle goes from 17 to 23 on the phone and from 15 to
  // 20 on the Mac, headerEmph stays at 34 on the phone but reaches 46 on the Mac, and offerButton
  // keeps 16 throughout.
  const Case cases[] = {
      {UseCase::episodeTitle(), 17, 23, 15, 20, UIFontWeight::regular},
      {UseCase::informationTitle(), 24, 32.5, 18, 24, UIFontWeight::bold},
      {UseCase::largeLockupHeavySubtitle(), 17, 23, 13, 17.5, UIFontWeight::heavy},
      {UseCase::headerEmph(), 34, 34, 34, 46, UIFontWeight::bold},
      {UseCase::offerButton(), 16, 16, 16, 16, UIFontWeight::bold},
  };
  for (const auto& [useCase, phone, phoneLargest, mac, macLargest, weightOnMac] : cases) {
    // The device is read at each call and is part of the cache key, so one use case object can be
    // asked for both devices in turn.
    Platform::current().isMac = false;
    EXPECT_EQ(useCase.font(at(Category::large))->pointSize(), phone);
    EXPECT_EQ(useCase.font(at(Category::extraExtraExtraLarge))->pointSize(), phoneLargest);
    Platform::current().isMac = true;
    // Compares whole descriptors, so the weight is checked along with the size.
    EXPECT_EQ(useCase.fontDescriptor(at(Category::large)), (UIFontDescriptor{.pointSize = mac, .weight = weightOnMac}));
    // Mac sizes at the largest category may be half a point off; the phone sizes above must match
    // exactly.
    EXPECT_NEAR(useCase.font(at(Category::extraExtraExtraLarge))->pointSize(), macLargest, 0.5);
  }
  // The loop leaves the platform set to Mac, so this is a Mac size: 16 up to extraExtraExtraLarge,
  // but 22 here.
  EXPECT_EQ(UseCase::offerButton().font(at(Category::accessibilityMedium))->pointSize(), 22);
}

TEST_F(FontUseCasesTest, takeTheSystemsTextSizeWhereTheTraitsNameNone) {
  auto& system = UIContentSizeCategoryPreference::system();
  // The last category lies above extraExtraExtraLarge, and std::min brings the expected one down
  // to that: a system set to accessibilityLarge has to give the font of extraExtraExtraLarge. The
  // other two are expected as they are.
  for (const auto category : {Category::extraLarge, Category::small, Category::accessibilityLarge}) {
    system.setPreferredContentSizeCategory(category);
    for (const auto& useCase : {UseCase::body(), UseCase::bodyTextStyle(), UseCase::informationTitle()})
      EXPECT_EQ(useCase.font(), useCase.font(at(std::min(category, Category::extraExtraExtraLarge))));
  }
  system.setPreferredContentSizeCategory(Category::large);
}

TEST_F(FontUseCasesTest, areEqualByWhatTheySay) {
  EXPECT_EQ(UseCase::accessoryTitle(), UseCase::corvinaActionTitle());
  EXPECT_EQ(UseCase::informationTitle(), UseCase::informationTitleDerivative());
  EXPECT_EQ(UseCase::migrationMessage(), UseCase::informationSubtitle());
  EXPECT_NE(UseCase::body(), UseCase::bodyTextStyle());
  EXPECT_NE(UseCase::label(), FontUseCase(UseCase::label(), UseCase::label())) << "one for all, and a pair";
  // Both recipes carry the identifier "a" and the same weight, and differ only in the size that
  // the function answers.
  const auto sized = [](CGFloat size) {
    return FontUseCase(UseCase{IdiomSpecificSystemFont{"a", [size](Category) { return size; }}});
  };
  EXPECT_EQ(sized(1), sized(2)) << "sizes can't be compared";
  // Equal keys with different hashes would miss each other in a hash table.
  EXPECT_EQ(std::hash<FontUseCase>()(sized(1)), std::hash<FontUseCase>()(sized(2)));
}

TEST_F(FontUseCasesTest, stayPlainWhenTheToolkitCantApplyTheTraits) {
  const LogCapture log;
  const auto original = UIFontDescriptor::traitsHandler();
  // The recipe is asked directly and not through a FontUseCase, whose cache would answer the
  // second call without running the new handler.
  const UseCase recipe{IdiomSpecificPreferredFont{UIFontTextStyle::body, UIFontSymbolicTraits::bold}};
  const auto plain = UIFontDescriptor::preferred(UIFontTextStyle::body, at(Category::large));
  // No derivative at all gives the plain descriptor and no log line.
  UIFontDescriptor::traitsHandler() = [](const auto&, auto) { return std::nullopt; };
  EXPECT_EQ(recipe.fontDescriptor(at(Category::large)), plain);
  EXPECT_THAT(log.lines(), testing::IsEmpty());
  // An empty descriptor has no size, which takes the other branch: again the plain descriptor, but
  // with one error in the log.
  UIFontDescriptor::traitsHandler() = [](const auto&, auto) { return UIFontDescriptor(); };
  EXPECT_EQ(recipe.fontDescriptor(at(Category::large)), plain);
  ASSERT_EQ(log.lines().size(), 1);
  EXPECT_THAT(log.lines()[0].message, testing::HasSubstr("produced malformed derivative, using original"));
  UIFontDescriptor::traitsHandler() = original;
}

TEST_F(FontUseCasesTest, lengthsGrowWithTheDistanceOfLines) {
  const FontSource sources[] = {UIFontTextStyle::body,
                                {UIFontTextStyle::body, UIFontSymbolicTraits::bold},
                                UseCase::body(),
                                UseCase::bodyTextStyle(),
                                UseCase::headerEmph()};
  const auto& reference = FontSource::referenceTraitCollection();
  for (const auto& source : sources) {
    EXPECT_THAT(source.scaled({}, reference), testing::IsEmpty());
    EXPECT_THAT(source.scaled({10, 20}, reference), testing::ElementsAre(testing::DoubleEq(10), testing::DoubleEq(20)));
    const auto large = at(Category::extraExtraExtraLarge);
    // The factor expected of scaled() is the ratio of the line distances: with a growth of 1.25, a
    // length of 10 becomes 12.5.
    const auto growth = source.font(large)->bodyLeading() / source.font(reference)->bodyLeading();
    // headerEmph has 34 points at both sizes on the phone, so it is the one source that must not
    // grow.
    EXPECT_EQ(growth > 1, source != FontSource(UseCase::headerEmph()));
    EXPECT_NEAR(source.scaled({10}, large).at(0), 10 * growth, 1e-9);
  }
}

}
}
