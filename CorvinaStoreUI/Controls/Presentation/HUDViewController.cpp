/*
 * Puts the picture, title and subtitle of a HUDType on the platter, and a drawn tick where the
 * type asks for one. viewDidLoad builds the views once, and viewDidLayoutSubviews places them by
 * hand from top to bottom and fits the platter around them. When the fade in is over, didFadeIn
 * draws the tick and starts the time to read, after which the base class takes the toast away.
 */
#include "CorvinaStoreUI/Controls/Presentation/HUDViewController.h"

#include <algorithm>
#include <utility>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Accessibility/Announcements.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CAShapeLayer.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit::CorvinaStoreUI {

static constexpr CGSize glyphSize{110, 111};
static constexpr CGFloat width = 250, minimumHeight = 250, maximumHeight = 450;
static constexpr UIEdgeInsets insets{32, 25, 25, 25};
static constexpr CGFloat opacity = 0.64;
static constexpr double timeToRead = 1.5;

HUDType HUDType::custom(std::string title, std::optional<std::string> subtitle, Ref<UIImage> image) {
  return {.title = std::move(title), .subtitle = std::move(subtitle), .image = std::move(image)};
}
// With no gap the picture's frame runs from 32 to 143 on the platter. The default gap of 19 moves
// it to 51 to 162.
HUDType HUDType::addToQueue() {
  return {.title = "ADDED_TO_QUEUE",
          .image = UIImage::systemNamed("text.line.last.and.arrowtriangle.forward"),
          .topGap = 0};
}
HUDType HUDType::playNext() {
  return {
      .title = "PLAYING_NEXT", .image = UIImage::systemNamed("text.line.first.and.arrowtriangle.forward"), .topGap = 0};
}
// Has no image, but the empty image view keeps its room, and drawCheckMark strokes the tick there.
HUDType HUDType::following() { return {.title = "Following", .drawsCheckMark = true}; }
HUDType HUDType::addedToBookmarks() { return {.title = "EPISODE_SAVED", .image = UIImage::systemNamed("bookmark")}; }
HUDType HUDType::removedFromBookmarks() {
  return {.title = "EPISODE_UNSAVED", .image = UIImage::systemNamed("bookmark.slash")};
}
HUDType HUDType::composedReview() {
  return {.title = "TOAST_REVIEW_TITLE", .subtitle = "TOAST_REVIEW_DESCRIPTION", .image = UIImage::named("ToastSent")};
}

void HUDViewController::init(HUDType type) {
  type_ = std::move(type);
  HUDController::init();
}

void HUDViewController::viewDidLoad() {
  HUDController::viewDidLoad();
  const auto color = UIColor::label()->withAlphaComponent(opacity);
  const auto makeLabel = [&](const std::string& text, int numberOfLines) {
    const auto label = make<UILabel>();
    label->setText(text);
    label->setTextAlignment(NSTextAlignment::center);
    label->setNumberOfLines(numberOfLines);
    label->setTextColor(color);
    platter()->contentView()->addSubview(label);
    return label;
  };

  imageView_ = make<UIImageView>(type_.image);
  imageView_->setContentMode(UIView::ContentMode::scaleAspectFit);
  imageView_->setAlpha(opacity);
  imageView_->setTintColor(UIColor::label());
  platter()->contentView()->addSubview(imageView_);
  primaryLabel_ = makeLabel(localizedString(type_.title), 2);
  // Made even without a subtitle, since the layout places both labels without asking.
  secondaryLabel_ = makeLabel("", 4);
  if (!type_.subtitle) return;
  const TextAttributes spaced{{NSAttributedStringKey::paragraphStyle, NSParagraphStyle{.lineSpacing = 2}}};
  secondaryLabel_->setAttributedText(make<NSAttributedString>(localizedString(*type_.subtitle), spaced));
}

void HUDViewController::viewDidAppear(bool animated) {
  HUDController::viewDidAppear(animated);
  // The texts are soon gone, so they are also announced.
  announce(localizedString(type_.title), type_.subtitle ? localizedString(*type_.subtitle) : "");
}

void HUDViewController::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  HUDController::traitCollectionDidChange(previous);
  view()->setNeedsLayout();  // texts and their distances follow the text size
}

void HUDViewController::viewDidLayoutSubviews() {
  HUDController::viewDidLayoutSubviews();
  const auto traits = traitCollection();
  const UIFontMetrics metrics;
  // The fonts are set anew in each layout pass, to follow the current text size, and before the
  // labels are measured with them.
  primaryLabel_->setFont(metrics.scaledFont(UIFont::systemFont(22, UIFontWeight::semibold), traits));
  secondaryLabel_->setFont(metrics.scaledFont(UIFont::systemFont(16), traits));

  const auto roundedUp = [&](CGFloat value) { return roundedToScaleOf(value, traits, FloatingPointRoundingRule::up); };
  const CGFloat textWidth = width - insets.left - insets.right;
  imageView_->setFrame({{(width - glyphSize.width) / 2, insets.top + type_.topGap}, glyphSize});
  const CGFloat textTop = imageView_->frame().maxY();
  // What the texts may take up: with the default gap 450 - 25 - 162 = 263 points.
  CGFloat heightLeft = maximumHeight - insets.bottom - textTop;
  // Gives a label the height its text needs, but no more than is left, and takes that off the
  // rest. The title is placed first, so in large text sizes it is the subtitle that runs short.
  const auto place = [&](UILabel& label, CGFloat top) {
    const CGFloat height = roundedUp(std::min(heightLeft, label.sizeThatFits({textWidth, heightLeft}).height));
    label.setFrame({insets.left, top, textWidth, height});
    // Rounding up can take slightly more than was left, hence the floor at zero.
    heightLeft = std::max(heightLeft - height, 0.0);
  };
  place(*primaryLabel_, textTop + metrics.scaledValue(18, traits));
  // The texts are spaced from baseline to baseline, whatever room the fonts leave around their
  // letters. With the title's baseline at 200 and the subtitle's first one 15 below its top, an
  // unscaled distance of 25 puts the subtitle's top at 210.
  const CGFloat baseline = primaryLabel_->frame().maxY() - primaryLabel_->lastBaselineFromBottom();
  place(*secondaryLabel_,
        roundedUp(baseline + metrics.scaledValue(25, traits) - secondaryLabel_->firstBaselineFromTop()));

  // A subtitle that ends at 300 makes the platter 325 high. One that ends at 200 would make it
  // 225, which is raised to 250, and one at 440 would make it 465, which is cut to 450.
  const CGFloat height = std::min(secondaryLabel_->frame().maxY() + insets.bottom, maximumHeight);
  // Bounds and centre: while it fades in, the platter is smaller than its bounds.
  platter()->setBounds({0, 0, width, std::max(roundedUp(height), minimumHeight)});
  platter()->setCenter({view()->bounds().midX(), view()->bounds().midY()});
}

void HUDViewController::didFadeIn() {
  // Drawn only now, so that the stroke is seen from its start.
  if (type_.drawsCheckMark) drawCheckMark();
  // Counted from the end of the fade in. With both fades a toast lasts about 1.9 seconds.
  hideAfter(timeToRead);
}

void HUDViewController::drawCheckMark() {
  // The points are the platter's own and fall within the empty picture's frame, 70 to 180 across
  // and 51 to 162 down. They have to move with glyphSize, the insets and the gap.
  CGPath path;
  path.move({90.5, 110.5});
  path.addLine({122, 138.5});
  path.addLine({179.5, 82});
  const auto mark = make<CAShapeLayer>();
  mark->setFrame(platter()->contentView()->bounds());
  mark->setPath(path);
  // A shape layer fills its path with black by default, which would turn the open tick into a
  // triangle.
  mark->setFillColor(nullptr);
  mark->setStrokeColor(
      UIColor::dynamic(UIColor::label()->withAlphaComponent(opacity), UIColor::label()->withAlphaComponent(0.4)));
  mark->setLineWidth(9);
  mark->setLineCap(CGStroke::End::round);
  mark->setLineJoin(CGStroke::Join::round);
  platter()->contentView()->layer()->addSublayer(mark);

  const auto stroke = make<CABasicAnimation>("strokeEnd");
  // The layer's own strokeEnd stays at its default of 1, so the whole tick remains when the
  // animation is removed.
  stroke->setFromValue(0.0);
  stroke->setToValue(1.0);
  stroke->setDuration(0.26);
  stroke->setTimingFunction(CAMediaTimingFunction::easeInEaseOut());
  mark->add(stroke, "strokeEndAnimation");
}

}
