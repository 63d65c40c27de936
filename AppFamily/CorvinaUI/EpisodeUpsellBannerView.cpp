/*
 * Builds a banner that shows an offer: artwork space, title and text, and a close button in one
 * row. init() creates the views and wires the taps once; apply() can then be called again and
 * again to swap the texts and both callbacks. A tap on the banner runs one callback and the close
 * button the other, each read at the time of the tap, so the latest apply() counts.
 */
#include "AppFamily/CorvinaUI/EpisodeUpsellBannerView.h"

#include <algorithm>
#include <cmath>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Glyph.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaUI {

static Ref<UILabel> makeLabel(const Ref<UIFont>& font, const Ref<UIColor>& color) {
  const auto label = make<UILabel>();
  label->setFont(font);
  label->setTextColor(color);
  label->setAdjustsFontForContentSizeCategory(true);
  label->setAdjustsFontSizeToFitWidth(true);
  label->setMinimumScaleFactor(0.55);  // its row grows, but gets no wider
  return label;
}

CGFloat EpisodeUpsellBannerView::height(const UITraitCollection& traits) {
  const auto usual = Platform::preferred(64.0, 66.0);
  // The height follows the footnote text size but does not drop below the usual one: if 64 scales
  // to 60.2, the banner stays at 64, and if it scales to 80.3, it becomes 81.
  return std::max(usual, std::ceil(CUITextStyle::footnote.scaledValue(usual, traits)));
}

void EpisodeUpsellBannerView::init(CGRect frame, BannerType type) {
  UIView::init(frame);
  setAccessibilityElement(true);
  const CGFloat artworkSide = type == BannerType::desktop ? 34 : 44;
  artworkContainerView_ = make<UIView>();
  NSLayoutConstraint::activate(sizeConstraints(*artworkContainerView_, {artworkSide, artworkSide}));
  titleLabel_ = makeLabel(Fonts::footnoteEmph(), UIColor::label());
  textLabel_ = makeLabel(Fonts::footnote(), UIColor::secondaryLabel());
  textLabel_->setNumberOfLines(3);

  auto configuration = UIButtonConfiguration::plain();
  configuration.image = Glyph::HeaderButtons::xmarkMac.image();
  configuration.baseForegroundColor = UIColor::secondaryLabel();
  // The banner holds the button and the button holds this action, so a strong reference back would
  // keep all three alive.
  close_ = make<UIButton>(configuration, make<UIAction>("", weakly(this, [](EpisodeUpsellBannerView& banner) {
                                                          // Calls a copy, because the callback may lead to
                                                          // apply(), which replaces dismissed_ while it is
                                                          // still running.
                                                          if (const auto dismissed = banner.dismissed_) dismissed();
                                                        })));
  close_->setHasFingerReach(true);  // beside it, the offer opens
  close_->setAccessibilityLabel(Bundle::main()->localizedString("AX_CLOSE_BUTTON"));
  // Together the two priorities hold the button at its natural width, so that the texts take up
  // spare room or give way.
  close_->setContentHuggingPriority(highestBreakable, UIAxis::horizontal);
  close_->setContentCompressionResistancePriority(highestBreakable, UIAxis::horizontal);

  const auto texts = make<UIStackView>(UIStackView::Axis::vertical);
  addArrangedSubviews(*texts, {titleLabel_, textLabel_});
  const auto row = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::center, 10);
  addArrangedSubviews(*row, {artworkContainerView_, texts, close_});
  row->setHitTestInsets({-8, -8, -8, -8});
  addConstrainedSubviews(*this, {row});
  NSLayoutConstraint::activate(layoutMarginsSubviewConstraints(*this, row, {}, UIRectEdge::all));
  addGestureRecognizer(make<UITapGestureRecognizer>(TargetAction(this, &EpisodeUpsellBannerView::didTap)));
}

void EpisodeUpsellBannerView::apply(std::optional<std::string> title, std::string text, Block tapped, Block dismissed) {
  // Has to read the title before the next line moves it away. A hidden arranged subview takes no
  // space in a stack, so the text then stands alone.
  titleLabel_->setHidden(!title || title->empty());
  titleLabel_->setText(std::move(title));
  textLabel_->setText(std::move(text));
  tapped_ = std::move(tapped);
  dismissed_ = std::move(dismissed);
  // Without a callback the button would do nothing, so it is not shown.
  close_->setHidden(!dismissed_);
}

// The banner gives this view a fixed size but puts nothing in it itself.
Ref<UIView> EpisodeUpsellBannerView::artworkContainerView() { return artworkContainerView_; }

void EpisodeUpsellBannerView::didTap() {
  // Copied before the call for the same reason as in the close action.
  if (const auto tapped = tapped_) tapped();  // which may bring another offer
}

}
