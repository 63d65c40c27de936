/*
 * Tests the label and the text view in a window while the system's text size changes. The first
 * test takes one label through following the size, keeping its font without a use case, and being
 * given a font. The second gives a text view words with fonts of their own, on the phone and on
 * the Mac, and looks at which traits survive. The size in force when a view gets its use case
 * matters, so the tests set it in a fixed order.
 */
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaStoreUI {
namespace {

using Mode = NSLineBreakMode;

struct DynamicTypeTest : testing::Test {
  DynamicTypeTest() { resetSystem(); }
  // Hides the window held at the end, which may be another than the first: a test can replace it.
  ~DynamicTypeTest() override { window->setHidden(true); }
  void show(const Ref<UIView>& view) {
    window->makeKeyAndVisible();
    window->addSubview(view);
  }
  static void setTextSize(UIContentSizeCategory category) {
    UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(category);
  }
  Ref<UIWindow> window = make<UIWindow>();
};

TEST_F(DynamicTypeTest, ALabelFollowsTheTextSizeUntilItGetsAFont) {
  const auto label = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::body(), 2);
  EXPECT_EQ(label->lineBreakMode(), Mode::byTruncatingTail);
  EXPECT_EQ(make<DynamicTypeLabel>(IdiomSpecificFontUseCase::body(), 0)->lineBreakMode(), Mode::byWordWrapping);
  EXPECT_EQ(make<DynamicTypeLabel>(IdiomSpecificFontUseCase::body(), 0, Mode::byClipping)->lineBreakMode(),
            Mode::byClipping);
  show(label);
  const auto usual = label->font()->pointSize();
  setTextSize(UIContentSizeCategory::extraExtraExtraLarge);
  const auto large = label->font();
  EXPECT_GT(large->pointSize(), usual);

  // An empty use case: the label stays at the large font although the size goes back.
  label->setFontUseCase({});
  setTextSize(UIContentSizeCategory::large);
  EXPECT_EQ(label->font(), large);
  label->setFontUseCase(IdiomSpecificFontUseCase::body());
  // The use case is resolved at once when it is set, without waiting for another change of size.
  EXPECT_EQ(label->font()->pointSize(), usual);
  label->setFont(large);
  EXPECT_EQ(label->fontUseCase(), std::nullopt);
  setTextSize(UIContentSizeCategory::small);
  EXPECT_EQ(label->font(), large);
}

TEST_F(DynamicTypeTest, AnAttributedTextKeepsOnlyItsBoldWords) {
  // Both have 10 points, which the view's size replaces; only the weight tells them apart later.
  const auto font = UIFont::systemFont(10), bold = UIFont::boldSystemFont(10);
  const auto attributed = [&] {
    return make<NSAttributedString>(AttributedString("plain ", {{NSAttributedStringKey::font, font}}) +
                                    AttributedString("bold", {{NSAttributedStringKey::font, bold}}));
  };
  for (const auto& device : {Device::phone(), Device::mac()}) {
    device.becomeCurrent();
    // The round before ended at the largest size of this test, so each device starts from large
    // again.
    setTextSize(UIContentSizeCategory::large);
    const auto view = make<DynamicTypeTextView>(IdiomSpecificFontUseCase::bodyTextStyle());
    // A new window for each device, made after that device has become current.
    window = make<UIWindow>();
    show(view);
    view->setAttributedText(attributed());
    const auto fontAt = [&](NSInteger index) {
      return *valueOf<Ref<UIFont>>(view->attributedText()->value().attributes(index), NSAttributedStringKey::font);
    };
    const auto usual = view->font()->pointSize();
    setTextSize(UIContentSizeCategory::extraExtraExtraLarge);
    // On the Mac the change alone is expected to leave the font as it was. Setting the same use
    // case again resolves it at the new size.
    if (device == Device::mac()) {
      EXPECT_EQ(view->font()->pointSize(), usual);
      view->setFontUseCase(view->fontUseCase());
    }
    EXPECT_GT(view->font()->pointSize(), usual);
    EXPECT_EQ(fontAt(0), view->font());
    // "plain " takes the indexes 0 to 5, so 6 is the first letter of "bold".
    EXPECT_EQ(fontAt(6)->pointSize(), view->font()->pointSize());
    EXPECT_EQ(fontAt(6)->fontDescriptor().weight, UIFontWeight::bold);
  }
}

}
}
