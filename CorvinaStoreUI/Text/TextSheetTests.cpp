/*
 * Paints sheets of the text views and of the fonts in several appearances, with small and large
 * text and in both directions, and fails where a text is cut off. Each test hands
 * paintInEachAppearance a function that fills a fresh window; the helper calls it once per
 * appearance, lets the run loop turn, paints the window and then looks for cut texts. The
 * preferred text size and the current device are shared state, so each test resets the system
 * first, and the helper sets the size back to large when it is done.
 */
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"
#include "CorvinaStoreUI/Text/ExpandableTextView.h"
#include "CorvinaStoreUI/Text/FadingDescriptionLabel.h"
#include "CorvinaStoreUI/Text/LinkedTextView.h"
#include "CorvinaStoreUI/Text/MarkedLabel.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct Texts {
  // before, mark and after are one sentence in three parts, so that the middle one can be marked.
  // link has to occur in before or after, as the linked text is made of these two: "storm" stands
  // in "The storm begins ".
  const char *description, *before, *mark, *after, *link;
};
constexpr Texts english = {
    "A conversation about the sea and those who cross it in small boats, alone, for no better reason than that it is "
    "there and that the wind is fair. Each week a sailor tells of one night on the water, of what was heard and of "
    "what was only thought to be heard.",
    "The storm begins ", "at a quarter past twelve, with one single gust", ", and ends before the morning.", "storm"};
constexpr Texts hebrew = {
    "שיחה על הים ועל מי שחוצים אותו בסירות קטנות, לבדם, בלי שום סיבה טובה יותר מזו שהוא נמצא שם ושהרוח נוחה. בכל שבוע "
    "מספר מלח על לילה אחד במים, על מה ששמע ועל מה שרק נדמה לו ששמע.",
    "הסערה מתחילה ", "ברבע אחרי חצות, במשב אחד ויחיד של רוח חזקה", ", ונגמרת לפני הבוקר.", "הסערה"};

std::map<std::string, UITraitCollection> appearances() {
  auto appearances = appearancesToPaint();
  // Copies the light traits under a new key and refers to the copy, so the size set next leaves
  // "light" as it was. at throws if there is no such appearance to start from.
  auto& smallest = appearances["smallest text"] = appearances.at("light");
  smallest.preferredContentSizeCategory = UIContentSizeCategory::extraSmall;
  // The key has to begin with "right", since the text sheet picks its language by that prefix. The
  // size is the largest below the accessibility sizes.
  auto& largest = appearances["right to left largest text"] = appearances.at("right to left");
  largest.preferredContentSizeCategory = UIContentSizeCategory::extraExtraExtraLarge;
  return appearances;
}

// Shows a page in each appearance, at the text sizes that the system lets through.
void paintInEachAppearance(const std::string& name, CGSize size,
                           const std::function<void(UIWindow& window, const std::string& appearance)>& fill) {
  auto& system = UIContentSizeCategoryPreference::system();
  // Each entry is copied, since its traits are changed below.
  for (auto [appearance, traits] : appearances()) {
    SCOPED_TRACE(appearance);
    // Set first and then read back: the window has to carry the size that the system really
    // settled on, or views that go by their traits would disagree with those that ask the system.
    system.setPreferredContentSizeCategory(traits.preferredContentSizeCategory);
    traits.preferredContentSizeCategory = system.preferredContentSizeCategory();
    const auto window = make<UIWindow>();
    window->setBackgroundColor(Theme::backgroundColor());
    // The traits have to be in place before fill runs, because it measures views to find their
    // frames.
    window->resize(size, traits);
    window->setHidden(false);
    fill(*window, appearance);
    // Lets work that waits for the main loop happen before the picture is taken.
    RunLoop::main().run(1);
    Painting(name + " " + appearance, size, [&](CGContext& context) { window->paint(context); });
    // Comes after the painting, so there is a picture to look at when it fails. As an EXPECT it
    // doesn't end the test, and the other appearances are still painted.
    EXPECT_THAT(cutTexts(*window), testing::IsEmpty());
    window->setHidden(true);
  }
  system.setPreferredContentSizeCategory(UIContentSizeCategory::large);
}

TEST(TextSheet, showsCollapsedMarkedAndLinkedTexts) {
  resetSystem();
  // 358 is what the window's width of 390 leaves between two margins of 16.
  constexpr CGFloat margin = 16, width = 358;
  paintInEachAppearance("texts", {390, 900}, [](UIWindow& window, const std::string& appearance) {
    const bool isRightToLeft = appearance.starts_with("right");
    // foreign runs against the direction of the interface, so each sheet also shows a paragraph
    // whose direction differs from that of its page.
    const auto &texts = isRightToLeft ? hebrew : english, &foreign = isRightToLeft ? english : hebrew;
    CGFloat y = 20;
    // Puts a view below the earlier ones and moves y on by its height and a gap of 20. Some views
    // are in the window already, because they were added before they were measured; adding one
    // again to the same parent only brings it to the front.
    const auto add = [&](const Ref<UIView>& view, CGFloat height) {
      view->setFrame({margin, y, width, height});
      window.addSubview(view);
      y += height + 20;
    };
    // A long text, a short one and one of the other direction. substr(2) drops the comma and the
    // space that after begins with, which are two bytes in both languages.
    for (const auto& text :
         {std::string(texts.description), std::string(texts.after).substr(2), std::string(foreign.description)}) {
      const auto description = make<FadingDescriptionLabel>();
      description->descriptionLabel()->setText(text);
      window.addSubview(description);
      add(description, description->descriptionLabel()->sizeThatFits({width, 0}).height);
    }
    const auto large = make<FadingDescriptionLabel>();  // in a font that isn't the label's
    large->descriptionLabel()->setAttributedText(make<NSAttributedString>(
        texts.description, TextAttributes{{NSAttributedStringKey::font, UIFont::systemFont(24)}}));
    add(large, large->descriptionLabel()->sizeThatFits({width, 0}).height);
    for (const bool isCollapsed : {true, false}) {
      const Paragraph::Text text{.content = {texts.description}};
      const auto paragraph = make<ExpandableTextView>();
      // The height is worked out before the view has its text, so the text, the collapsed state
      // and the width have to be the ones used for showing it; otherwise the frame would not fit.
      add(paragraph,
          ExpandableTextView::measuredSize(text.content.attributedString(), isCollapsed, 3, {}, width).height);
      paragraph->setText(text, isCollapsed, false);
    }

    const auto marked =
        make<MarkedLabel>(IdiomSpecificFontUseCase::episodeSummary(), 3, NSLineBreakMode::byTruncatingTail);
    // Only the middle run carries the mark, so it begins and ends inside the text and not at its
    // edges.
    AttributedString transcript(texts.before);
    transcript.append({texts.mark, {{markedAttribute, MarkAttributes{{"timestamp", "735"}}}}});
    transcript.append(texts.after);
    marked->setTextColor(Theme::secondaryTextColor());
    marked->setAttributedText(make<NSAttributedString>(transcript));
    window.addSubview(marked);
    add(marked, marked->sizeThatFits({width, 0}).height);

    const auto linked = make<LinkedTextView>(IdiomSpecificFontUseCase::footnote());
    linked->setText(std::string(texts.before) + texts.after, {{texts.link, make<Action>()}});
    window.addSubview(linked);
    add(linked, linked->sizeThatFits({width, 0}).height);
  });
}

// Makes the shown name and the call from one word, so a label on the sheet can't name another font
// than the one it is set in.
#define FONT(name) \
  { #name, IdiomSpecificFontUseCase::name() }

TEST(TextSheet, showsAllFonts) {
  resetSystem();
  // Nothing collects the fonts by itself: a new one appears on the sheets only when it gets a line
  // here.
  const std::pair<const char*, FontUseCase> fonts[] = {
      FONT(title1),
      FONT(title1Emph),
      FONT(title2Emph),
      FONT(title3),
      FONT(title3Emph),
      FONT(headline),
      FONT(body),
      FONT(bodyEmph),
      FONT(bodyShort),
      FONT(callout),
      FONT(calloutEmph),
      FONT(subhead),
      FONT(subheadEmph),
      FONT(subheadShort),
      FONT(footnote),
      FONT(footnoteEmph),
      FONT(caption1),
      FONT(caption2),
      FONT(caption2Emph),
      FONT(largeTitle),
      FONT(largeTitleEmph),
      FONT(oldHeadline),
      FONT(oldHeadlineEmph),
      FONT(subheadIdiom),
      FONT(subheadEmphIdiom),
      FONT(caption),
      FONT(captionEmph),
      FONT(footnoteEmphIdiom),
      FONT(headerEmph),
      FONT(titleEmph),
      FONT(label),
      FONT(labelEmph),
      FONT(informationTitleBase),
      FONT(informationTitleDerivative),
      FONT(bodyTextStyle),
      FONT(footnoteTextStyle),
      FONT(corvinaActionTitle),
      FONT(accessoryTitle),
      FONT(headerButton),
      FONT(largeLockupTitle),
      FONT(largeLockupSubtitle),
      FONT(largeLockupHeavySubtitle),
      FONT(episodeCaption),
      FONT(episodeTitle),
      FONT(episodeSummary),
      FONT(previewFootnote),
      FONT(episodeSubhead),
      FONT(episodeTitleEmph),
      FONT(episodeDuration),
      FONT(playbackStatus),
      FONT(editorialCaption),
      FONT(editorialTitle),
      FONT(editorialSubtitle),
      FONT(editorialOverlayCaption),
      FONT(paragraph),
      FONT(productLockupSubtitle),
      FONT(productRatingShelfRating),
      FONT(reviewTitle),
      FONT(reviewDate),
      FONT(reviewUsername),
      FONT(tapToRateTitle),
      FONT(highlightItem),
      FONT(productRatingCount),
      FONT(productRatingOutOf),
      FONT(offerButton),
      FONT(inAppPurchase),
      FONT(migrationTitle),
      FONT(migrationMessage),
      FONT(actionPill),
      FONT(actionPillEmph),
      FONT(videoPlaybackTime),
      FONT(informationTitle),
      FONT(informationSubtitle),
  };
  for (const auto& [name, device] : {std::pair("phone", Device::phone()), std::pair("mac", Device::mac())}) {
    // Has to come before the painting, as the labels are made while the windows are filled and
    // should belong to this device.
    device.becomeCurrent();
    paintInEachAppearance(std::string("fonts ") + name, {1100, 900}, [&](UIWindow& window, const std::string&) {
      CGFloat x = 16, y = 8;
      // This name is that of a font and hides the device's name outside.
      for (const auto& [name, useCase] : fonts) {
        const auto label = make<DynamicTypeLabel>(useCase, 1);
        label->setText(name);
        window.addSubview(label);
        const auto size = label->sizeThatFits({});
        // Labels run down in columns that are 360 apart. One that would end below 890 goes to the
        // top of the next column: with a height of 30 it still fits at y = 860, but not at 861.
        // Columns start at 16, 376 and 736; a fourth would start at 1096, almost at the edge of
        // the sheet, which is 1100 wide.
        if (y + size.height > 890) x += 360, y = 8;
        label->setFrame({{x, y}, size});
        y += size.height + 4;
      }
    });
  }
  resetSystem();
}

}
}
