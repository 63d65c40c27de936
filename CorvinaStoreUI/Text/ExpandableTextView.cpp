/*
 * Shows a paragraph cut to a few lines, with a button over the end of the last one. The owner sets
 * the frame first and then calls setText, which compares the height of the whole text with the
 * bounds to learn whether anything is cut. applyCollapsedState turns that into a line limit and
 * the button's visibility, and layoutSubviews puts the button on the last baseline. A tap only
 * runs the owner's handler: the text expands when the owner sets it again uncollapsed. Taps on
 * links arrive through the text view's delegate method.
 */
#include "CorvinaStoreUI/Text/ExpandableTextView.h"

#include <cmath>
#include <limits>
#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"
#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"
#include "CorvinaStoreUI/Text/FadeInDynamicTypeButton.h"
#include "CorvinaStoreUI/Text/TextMeasurement.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIApplication.h"

namespace CorvinaKit::CorvinaStoreUI {

using FadeInPosition = FadeInDynamicTypeButton::FadeInPosition;
using TextKey = NSAttributedStringKey;

// The text view starts with this use case and the measuring functions use its font. They have to
// stay the same, or measured heights no longer fit the text shown.
FontUseCase ExpandableTextView::defaultFontUseCase() { return IdiomSpecificFontUseCase::paragraph(); }

void ExpandableTextView::init(CGRect frame) {
  // Both subviews are made before UIView::init, since overrides such as tintColorDidChange use
  // them without a check for null.
  textView_ = make<DynamicTypeTextView>(defaultFontUseCase());
  const auto button = make<FadeInDynamicTypeButton>(IdiomSpecificFontUseCase::paragraph(), Theme::backgroundColor());
  button->setTitle(localizedString("ACTION_MORE"), UIControl::State::normal);
  // Negative insets reach outward: 16 points above, 8 to the left and below, 12 to the right.
  button->setTouchInsets(UIEdgeInsets{-16, -8, -8, -12});
  button->setAdjustsImageWhenHighlighted(false);
  moreButton_ = button;
  UIView::init(frame);
  setLayoutMargins({});

  textView_->setSelectable(false);
  textView_->setEditable(false);
  textView_->setScrollEnabled(false);
  textView_->setBackgroundColor(UIColor::clear());
  textView_->setNumberOfLines(collapsedNumberOfLines_);
  textView_->setLineBreakMode(NSLineBreakMode::byWordWrapping);
  textView_->setDelegate(weak(this));
  addSubview(textView_);
  moreButton_->setTitleColor(tintColor(), UIControl::State::normal);
  moreButton_->addTarget({this, &ExpandableTextView::moreFrom}, UIControl::Event::touchUpInside);
  addSubview(moreButton_);
}

void ExpandableTextView::setText(const std::optional<Paragraph::Text>& text, bool isCollapsed,
                                 bool linkDetectionEnabled, std::optional<NSTextAlignment> alignment) {
  if (!text) {
    textView_->setText(std::nullopt);
    return setNeedsLayout();
  }
  using Detectors = UITextView::DataDetectorTypes;
  const auto shown = text->content.withAttributes(
      {{TextKey::font, textView_->font()}, {TextKey::foregroundColor, textView_->textColor()}});
  const auto width = bounds().inset(layoutMargins()).width();
  // Only a collapsed text has a button to place, so otherwise the side stays as it was. The
  // button's width is part of the question because it takes room on the last line shown.
  if (isCollapsed)
    shouldMoreBeRTL_ = endsAtLeft({shown, collapsedNumberOfLines_, width, moreButton_->sizeThatFits({width, 0}).width,
                                   textView_->textContainer().lineBreakMode},
                                  effectiveUserInterfaceLayoutDirection());
  textView_->setDataDetectorTypes(linkDetectionEnabled ? Detectors::phoneNumber | Detectors::link | Detectors::address
                                                       : Detectors::none);
  // A UITextView reacts to taps on links only while it is selectable.
  textView_->setSelectable(linkDetectionEnabled);
  if (alignment) textView_->setTextAlignment(NSTextAlignment::natural);
  isCollapsed_ = isCollapsed;
  // Sets the line limit before the text is laid out. The button still goes by the previous
  // hasMoreButton_ here, which is why the call is repeated at the end.
  applyCollapsedState();
  textView_->setAttributedText(shown.attributedString());
  setNeedsLayout();
  layoutIfNeeded();
  const auto margins = layoutMargins();
  // Measured without a limit of lines. Five lines of 20 points need 100; in bounds 60 high 40 are
  // missing and there is more to show, in bounds 100 high nothing is. Epsilon keeps rounding from
  // counting as more.
  const auto neededHeight = heightOf(*text, 0, bounds().inset(margins).width()) + margins.top + margins.bottom;
  hasMoreButton_ = neededHeight - bounds().height() > epsilon;
  applyCollapsedState();
}

void ExpandableTextView::applyCollapsedState() {
  // 0 lifts the limit.
  textView_->setNumberOfLines(isCollapsed_ ? collapsedNumberOfLines_ : 0);
  moreButton_->setHidden(!isCollapsed_ || !hasMoreButton_);
}

CGFloat ExpandableTextView::heightOf(const Paragraph::Text& text, int numberOfLines, CGFloat width) {
  if (text.kind == Paragraph::Text::Kind::plain)
    return textHeight(text.content.string(), width, defaultFontUseCase().font(), numberOfLines);
  // Passes true for collapsed so that numberOfLines is used as it is; 0 still means all lines.
  return measuredSize(text.content.attributedString(), true, numberOfLines, {}, width).height;
}

// Returns the given width, not that of the text. A null text has just the height of its insets: 10
// above and 10 below at a width of 300 give 300 by 20.
CGSize ExpandableTextView::measuredSize(const Ref<NSAttributedString>& text, bool isCollapsed,
                                        int collapsedNumberOfLines, const UIEdgeInsets& insets, CGFloat width) {
  CGFloat height = insets.top + insets.bottom;
  if (text) {
    const NSStringDrawingContext context{.maximumNumberOfLines = isCollapsed ? collapsedNumberOfLines : 0};
    const LanguageAwareString content{text->value()};
    const auto shown = content.withAttributes({{TextKey::font, defaultFontUseCase().font()}}).text;
    // The insets narrow the lines, while the height is left open so that only the line limit cuts
    // it. Without usesLineFragmentOrigin the text would be measured as a single line.
    height += cachedBoundingRect(make<NSAttributedString>(shown),
                                 {width - insets.left - insets.right, std::numeric_limits<CGFloat>::max()},
                                 NSStringDrawingOptions::usesLineFragmentOrigin, &context)
                  .height();
  }
  return {width, height};
}

// The button rebuilds its fade from this color as well, so both always match.
void ExpandableTextView::setColorBehind(Ref<UIColor> color) { moreButton_->setBackgroundColor(std::move(color)); }

void ExpandableTextView::moreFrom() {
  // Calls a copy, so the handler may set another one while it runs. Without a handler a tap does
  // nothing.
  if (const auto handler = moreTapHandler_) handler();
}

bool ExpandableTextView::textViewShouldInteractWithURL(UITextView&, const URL& url, NSRange,
                                                       UITextItemInteraction interaction) {
  // True leaves the interaction, such as a preview, to the text view; false below means that the
  // link was dealt with here.
  if (interaction != UITextItemInteraction::invokeDefaultAction) return true;
  const bool isOurs = isFeatureEnabled(Corvina::copyLinkWithTimestamp) && url.host() == storeWebHost;
  // Null for links to other hosts, with the feature off, or when the URL yields no such action.
  // All of these are opened as ordinary links.
  if (const auto seek = isOurs ? SeekToTimestampAndPlayAction::fromShareURL(url) : nullptr) {
    const auto action = make<CompoundAction>();
    // Two steps in one action: seek and play, then present what is playing.
    action->setActions({seek, make<PresentNowPlayingAction>()});
    if (const auto runner = nearestActionRunner(*this))
      runner->perform(action, strong(this), ActionRunner::Origin::interaction, nullptr);
  } else {
    UIApplication::shared()->open(url);
  }
  return false;
}

void ExpandableTextView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto place = bounds().inset(layoutMargins());
  // The text view takes the whole width, however short its lines are. Otherwise the button would cover them or stand
  // outside.
  textView_->setFrame({place.origin, {place.width(), textView_->sizeThatFits(place.size).height}});

  const auto text = textView_->frame();
  const auto& font = *textView_->font();
  // The last baseline lies above the bottom by the descender and the leading. The descender can be
  // negative, hence abs: a bottom at 60, a descender of -4 and no leading give 56.
  const auto baseline = text.maxY() - std::abs(font.descender()) - font.leading();
  const auto buttonSize = moreButton_->sizeThatFits(place.size);
  if (const auto fading = as<FadeInDynamicTypeButton>(moreButton_))
    fading->setFadeInPosition(shouldMoreBeRTL_ ? FadeInPosition::right : FadeInPosition::left);
  // At the edge where the last line ends: a button 40 wide in a text from 0 to 300 starts at 260,
  // or at 0 if the line ends at the left.
  const auto x = shouldMoreBeRTL_ ? text.minX() : text.maxX() - buttonSize.width;
  placeByBaseline(*moreButton_, {x, baseline}, buttonSize);
}

CGSize ExpandableTextView::sizeThatFits(CGSize size) const {
  // Takes the offered width whole, as layoutSubviews does, and asks the text view only for the
  // height.
  return {size.width, textView_->sizeThatFits(size).height};
}

CGSize ExpandableTextView::intrinsicContentSize() const { return textView_->intrinsicContentSize(); }

void ExpandableTextView::tintColorDidChange() {
  UIView::tintColorDidChange();
  // The title got the tint as a fixed color in init, so it has to be set again.
  moreButton_->setTitleColor(tintColor(), UIControl::State::normal);
}

// All baselines are those of the text view, so neighbors align with the text and not with this
// view's edges.
CGFloat ExpandableTextView::firstBaselineFromTop() const { return textView_->firstBaselineFromTop(); }
CGFloat ExpandableTextView::lastBaselineFromBottom() const { return textView_->lastBaselineFromBottom(); }
Ref<UIView> ExpandableTextView::viewForFirstBaselineLayout() { return textView_; }
Ref<UIView> ExpandableTextView::viewForLastBaselineLayout() { return textView_; }

}
