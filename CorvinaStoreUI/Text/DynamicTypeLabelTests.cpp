/*
 * Checks on both the label and the text view that the font follows the system's text size, then
 * tests some things that only one of them does. The fixture puts a view with a font use case into
 * a visible window; the tests change the shared text size preference or the view's font and read
 * the result back. That preference is not part of the fixture, so it is set back to large at the
 * end.
 */
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Category = UIContentSizeCategory;
using TextKey = NSAttributedStringKey;

template <class View> struct DynamicTypeTest : testing::Test {
  DynamicTypeTest() {
    resetSystem();
    view->setFontUseCase(useCase);
    window->addSubview(view);
    window->makeKeyAndVisible();
  }
  ~DynamicTypeTest() override {
    window->setHidden(true);
    choose(Category::large);
    resetSystem();
  }
  static void choose(Category category) {
    UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(category);
  }

  const FontUseCase useCase = IdiomSpecificFontUseCase::bodyTextStyle();
  Ref<UIWindow> window = make<UIWindow>();
  Ref<View> view = make<View>();
};

using Views = testing::Types<DynamicTypeLabel, DynamicTypeTextView>;
TYPED_TEST_SUITE(DynamicTypeTest, Views);

TYPED_TEST(DynamicTypeTest, followsTheTextSizeAtOnceUntilItGetsAFont) {
  auto& view = *this->view;
  EXPECT_EQ(view.font(), this->useCase.font());
  this->choose(Category::extraExtraExtraLarge);
  EXPECT_EQ(view.font()->pointSize(), 23);
  // Without a use case the font stays as it is: still 23 points after the size has gone back to
  // large.
  view.setFontUseCase(std::nullopt);
  EXPECT_EQ(view.font()->pointSize(), 23);
  this->choose(Category::large);
  EXPECT_EQ(view.font()->pointSize(), 23);

  view.setFontUseCase(this->useCase);
  view.setFont(UIFont::systemFont(10));
  // A font of its own drops the use case, so the change to small leaves the 10 points alone.
  EXPECT_FALSE(view.fontUseCase());
  this->choose(Category::small);
  EXPECT_EQ(view.font(), UIFont::systemFont(10));
}

TYPED_TEST(DynamicTypeTest, takesAnAttributedTextAlongAndKeepsWhatIsBold) {
  auto& view = *this->view;
  AttributedString text("Plain ", {{TextKey::font, view.font()}});
  text.append({"bold", {{TextKey::font, UIFont::boldSystemFont(17)}}});
  view.setAttributedText(make<NSAttributedString>(text));
  this->choose(Category::extraExtraExtraLarge);
  const auto shown = view.attributedText();
  ASSERT_EQ(shown->value().runs().size(), 2);
  for (const auto& run : shown->value().runs()) {
    const auto& font = *valueOf<Ref<UIFont>>(*run.attributes, TextKey::font);
    EXPECT_EQ(font->pointSize(), 23);
    // "Plain " starts at 0 and must not be bold. "bold" starts at 6, so the right side is true for
    // that run alone.
    EXPECT_EQ(font->fontDescriptor().weight >= UIFontWeight::bold, run.range.location > 0);
  }
}

TYPED_TEST(DynamicTypeTest, isNoLongerBoldWhenItsFontIsNot) {
  auto& view = *this->view;
  view.setAttributedText(make<NSAttributedString>(AttributedString("Title")));
  view.setFont(UIFont::boldSystemFont(17));
  // The bold came from the view's font and not from a run of the text, so the next font has to
  // replace it.
  view.setFont(UIFont::systemFont(17));
  const auto shown = view.attributedText();
  EXPECT_EQ(*valueOf<Ref<UIFont>>(shown->value().attributes(0), TextKey::font), UIFont::systemFont(17));
}

TEST(DynamicTypeLabel, wrapsWithoutALimitOfLines) {
  const auto useCase = IdiomSpecificFontUseCase::body();
  using Mode = NSLineBreakMode;
  EXPECT_EQ(make<DynamicTypeLabel>(useCase, 0)->lineBreakMode(), Mode::byWordWrapping);
  EXPECT_EQ(make<DynamicTypeLabel>(useCase, 2)->lineBreakMode(), Mode::byTruncatingTail);
  // No limit of lines here either, but a given mode wins over the default of wrapping.
  EXPECT_EQ(make<DynamicTypeLabel>(useCase, 0, Mode::byTruncatingTail)->lineBreakMode(), Mode::byTruncatingTail);
}

TEST(DynamicTypeTextView, followsTheTextSizeOnTheMacToo) {
  resetSystem();
  // Current before the window and the view are made, so that both start out on the Mac.
  Device::mac().becomeCurrent();
  const auto window = make<UIWindow>();
  const auto view = make<DynamicTypeTextView>(FontUseCase(
      IdiomSpecificFontUseCase{IdiomSpecificPreferredFont{UIFontTextStyle::body, UIFontSymbolicTraits::none}}));
  window->addSubview(view);
  window->makeKeyAndVisible();
  // Kept from before the change, to compare its size with that of the font the view has
  // afterwards.
  const auto font = view->font();
  UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(Category::extraExtraLarge);
  EXPECT_GT(view->font()->pointSize(), font->pointSize());
  // This test has no fixture, so it puts the text size and the system back itself.
  UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(Category::large);
  window->setHidden(true);
  resetSystem();
}

}
}
