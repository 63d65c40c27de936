/*
 * Shows one status at a time through a picture, a title, a ring and a capsule behind them, and
 * takes touches from an area larger than its bounds. A new status either moves the ring that is
 * already there or goes through showStatus(), which makes, updates or removes the subviews to fit
 * status_ and the settings, then asks for layout. The layout pass places whatever subviews exist,
 * so a null view means that its part is absent. The size methods work from the titles and settings
 * instead of the subviews, and can therefore answer for a status that is not on screen.
 */
#include "CorvinaStoreUI/Playback/Legacy/LyraLibraryAddKeepLocalControl.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <utility>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/KestrelUI/DisplayScale.h"
#include "AppFamily/KestrelUI/TextMeasurable.h"
#include "CorvinaStoreUI/Playback/Legacy/LyraAppTheme.h"
#include "CorvinaStoreUI/Playback/Legacy/LyraDownloadProgressView.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Graphics/Rounding.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIViewAnimation.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using StatusType = LyraLibraryAddKeepLocalControlStatusType;
constexpr auto showsDownloadedKey = "LyraKeepLocalControlShouldShowDownloadedIndicator";
constexpr auto spinnerKey = "_LyraLibraryAddKeepLocalControlWaitingSpinnerAnimationKey";
// pictureWidth is the room that expectedSize() reckons with, while layoutSubviews() asks the image
// view for its real size. smallestSide is the least side of an untitled control and the least
// height of a titled one with a picture.
constexpr CGFloat titleMargin = 16, gapAfterTitle = 6, pictureWidth = 28, smallestSide = 28;
constexpr double progressDuration = 0.25, highlightDuration = 0.47, endless = 1e9;
constexpr auto options = UIViewAnimationOptions::allowUserInteraction | UIViewAnimationOptions::beginFromCurrentState |
                         UIViewAnimationOptions::allowAnimatedContent;

// One turn a second, by the clock: it goes on evenly however often it is added.
Ref<CAAnimation> spinner() {
  const auto spin = make<CABasicAnimation>("transform.rotation.z");
  spin->setFromValue(0.0);
  spin->setToValue(2 * std::numbers::pi);
  spin->setDuration(1);
  spin->setRepeatCount(endless);
  spin->setRemovedOnCompletion(false);
  spin->setTimingFunction(CAMediaTimingFunction::linear());
  spin->setBeginTimeMode(CAAnimation::BeginTimeMode::absolute);
  // Rounding down to a whole second keeps the phase equal to the fraction of the clock. Added at
  // 12.7, the turn began at 12 and stands at 0.7; added again at 13.2, it stands at 0.2, just
  // where the first would be.
  spin->setBeginTime(std::floor(CACurrentMediaTime()));
  return spin;
}

// The member is null before the view leaves its parent, so code that runs during the removal
// already sees the part as gone. A null view is left as it is.
template <class View> void putAway(Ref<View>& view) {
  if (const auto old = std::exchange(view, nullptr)) old->removeFromSuperview();
}

}

void LyraLibraryAddKeepLocalControl::init(CGRect frame) {
  // Made before the base init, because layoutSubviews() and setHighlighted() use content_ without
  // a check and would fail if the base init led to them.
  content_ = make<UIView>();
  UIControl::init(frame);
  addSubview(content_);
}

// Settings

std::optional<std::string> LyraLibraryAddKeepLocalControl::title(StatusType forControlStatusType) const {
  const auto found = titles_.find(forControlStatusType);
  return found == titles_.end() ? std::nullopt : std::optional(found->second);
}

// No title erases the entry, while an empty one is stored; title() tells them apart, but neither
// gets a label.
void LyraLibraryAddKeepLocalControl::setTitle(std::optional<std::string> title, StatusType forControlStatusType) {
  if (title) {
    titles_[forControlStatusType] = *std::move(title);
  } else {
    titles_.erase(forControlStatusType);
  }
  // Needed even for a status that is not shown, since the intrinsic width is the largest over
  // several statuses.
  invalidateIntrinsicContentSize();
  if (forControlStatusType == status_.statusType) showStatus();
}

void LyraLibraryAddKeepLocalControl::setDisplayStyle(DisplayStyle style) {
  // The style changes colours and the capsule but no term of expectedSize(), so the intrinsic size
  // stays valid here, unlike in setAllowsAddImage().
  if (std::exchange(displayStyle_, style) != style) showStatus();
}
void LyraLibraryAddKeepLocalControl::setAllowsAddImage(bool allows) {
  if (std::exchange(allowsAddImage_, allows) == allows) return;
  invalidateIntrinsicContentSize();
  showStatus();
}
void LyraLibraryAddKeepLocalControl::setAdjustsFontSizeToFitWidth(bool adjusts) {
  if (std::exchange(adjustsFontSizeToFitWidth_, adjusts) != adjusts) showStatus();
}

// Status

bool LyraLibraryAddKeepLocalControl::showsRing() const {
  return status_.statusType == StatusType::downloading || status_.statusType == StatusType::downloadPaused;
}

void LyraLibraryAddKeepLocalControl::setControlStatus(Status status, bool animated) {
  const bool isSameType = status.statusType == status_.statusType;
  const auto change = std::abs(status.downloadProgress - status_.downloadProgress);
  // Progress that differs by no more than about 0.00000012 counts as the same. Returning before
  // the revision goes up also lets a pending showLater still run when the same status is set
  // again.
  if (isSameType && change <= double(std::numeric_limits<float>::epsilon())) return;
  // The closure below holds its own reference, so the ring outlives a change of
  // downloadProgressView_ while it is being filled.
  const auto ring = downloadProgressView_;
  status_ = status;
  const auto revision = ++statusRevision_;
  const auto fillRing = [ring](double progress, UIView::Completion completion = {}) {
    animate(
        progressDuration, 0, options, [&] { ring->setDownloadProgress(progress); }, std::move(completion));
  };
  // Within one ring status the view exists already, because the change into that status went
  // through showStatus(). Moving it alone spares the other parts an update. A switch between
  // downloading and paused is a change of type and goes the longer way, which also changes the
  // glyph.
  if (isSameType && showsRing()) {
    if (animated) return fillRing(status.downloadProgress);
    return ring->setDownloadProgress(status.downloadProgress);
  }
  if (!animated || !ring || status.statusType != StatusType::downloaded) return showStatus();
  // The full ring is seen for a moment, unless the status changes again.
  const auto showLater = weakly(this, [revision](LyraLibraryAddKeepLocalControl& self) {
    if (self.statusRevision_ == revision) self.showStatus();
  });
  fillRing(1, [showLater](bool) { DispatchQueue::main().asyncAfter(0.1, showLater); });
}

// Brings the parts in line with status_. The steps can be repeated at will: each one reuses the
// view it finds or removes it. Layout comes last because it depends on which views exist and on
// pictureInsets_.
void LyraLibraryAddKeepLocalControl::showStatus() {
  showRing();
  showBackground();
  showPicture();
  showTitle();
  setNeedsLayout();
}

void LyraLibraryAddKeepLocalControl::showRing() {
  if (!showsRing()) return putAway(downloadProgressView_);
  if (!downloadProgressView_) {
    // The bounds are a first frame; layoutSubviews() later gives the ring a square one.
    downloadProgressView_ = make<LyraDownloadProgressView>(bounds());
    content_->addSubview(downloadProgressView_);
  }
  const bool isPaused = status_.statusType == StatusType::downloadPaused;
  // While paused, the resume glyph wins over the chosen icon. The icon none leaves the middle
  // empty during a download.
  downloadProgressView_->setCenterImage(
      isPaused                                                 ? LyraAppTheme::resumeButtonImage()
      : downloadingCenterIcon_ == DownloadingCenterIcon::stop  ? LyraAppTheme::stopButtonImage()
      : downloadingCenterIcon_ == DownloadingCenterIcon::pause ? LyraAppTheme::pauseButtonImage()
                                                               : nullptr);
  downloadProgressView_->setDownloadProgress(status_.downloadProgress);
}

void LyraLibraryAddKeepLocalControl::showBackground() {
  if (!isFilled() || status_.statusType != StatusType::add) return putAway(backgroundView_);
  if (backgroundView_) return;
  backgroundView_ = make<UIView>(bounds());
  backgroundView_->setBackgroundColor(UIColor::tintColor());
  // Index 0 puts the capsule behind a picture or title that was added earlier.
  content_->insertSubviewAt(backgroundView_, 0);
}

// Chooses image, tint and insets for the current status; a result without an image makes
// showPicture() remove the image view. The ring statuses end in the default case, since the ring
// takes the place of the picture.
LyraLibraryAddKeepLocalControl::Picture LyraLibraryAddKeepLocalControl::picture() const {
  const bool isSmall = offerButtonSize_ == OfferButtonSize::small;
  switch (status_.statusType) {
    case StatusType::add:
      if (!allowsAddImage_) return {};
      return {LyraAppTheme::addButtonImage(isSmall ? 16 : 20), isFilled() ? UIColor::white() : nullptr};
    case StatusType::keepLocal:
      return {LyraAppTheme::cloudDownloadImage(UIColor::tintColor(), isSmall ? 16 : 22)};
    case StatusType::waiting:
      return {UIImage::named("UniversalAddControlWaiting")};
    case StatusType::downloaded: {
      const bool isTitled = !title(StatusType::downloaded).value_or("").empty();
      // Without a title the downloaded mark is hidden unless the user defaults ask for it; with a
      // title it is shown regardless.
      if (!isTitled && !NSUserDefaults::standard()->boolForKey(showsDownloadedKey)) return {};
      // Negative insets add room around the image. At scale 2 an image 12 wide takes 12 + 1.5 + 3
      // = 16.5 in the row and starts 1.5 after its beginning.
      const auto left = safeDisplayScale(traitCollection()) == 2 ? -1.5 : -2;
      return {UIImage::named("UniversalAddControlDownloaded"),
              isFilled() ? UIColor::systemGray() : LyraAppTheme::systemLightGrayColor(),
              {.left = left, .right = -3}};
    }
    default:
      return {};
  }
}

void LyraLibraryAddKeepLocalControl::showPicture() {
  const auto [image, tint, insets] = picture();
  pictureInsets_ = insets;
  if (!image) return putAway(controlImageView_);
  if (!controlImageView_) {
    controlImageView_ = make<UIImageView>();
    content_->addSubview(controlImageView_);
  }
  controlImageView_->setTintColor(tint);
  controlImageView_->setImage(image);
  if (status_.statusType == StatusType::waiting) {
    // The image view is reused between statuses, so the spinner has to be taken off again in the
    // other branch, or the next picture would turn as well. The fixed key lets both branches mean
    // the same animation.
    controlImageView_->layer()->add(spinner(), spinnerKey);
  } else {
    controlImageView_->layer()->removeAnimation(spinnerKey);
  }
}

// Shared by showTitle() and expectedSize(), so that a title is measured in the font it is shown
// in.
Ref<UIFont> LyraLibraryAddKeepLocalControl::titleFont(StatusType type) const {
  return type == StatusType::downloaded ? UIFont::boldSystemFont(11) : Fonts::subhead();
}

void LyraLibraryAddKeepLocalControl::showTitle() {
  const auto text = title(status_.statusType).value_or("");
  if (text.empty()) return putAway(controlTitleLabel_);
  if (!controlTitleLabel_) {
    controlTitleLabel_ = make<UILabel>();
    content_->addSubview(controlTitleLabel_);
  }
  controlTitleLabel_->setText(text);
  controlTitleLabel_->setFont(titleFont(status_.statusType));
  controlTitleLabel_->setAdjustsFontSizeToFitWidth(adjustsFontSizeToFitWidth_);
  // Has an effect only while the label may adjust its font size; the text then shrinks to three
  // quarters at the least.
  controlTitleLabel_->setMinimumScaleFactor(0.75);
  controlTitleLabel_->setTextColor(status_.statusType == StatusType::downloaded ? UIColor::systemGray()
                                   : isFilled()                                 ? UIColor::white()
                                                                                : UIColor::tintColor());
}

// Size and places

CGSize LyraLibraryAddKeepLocalControl::expectedSize(StatusType type, CGFloat preferredHeight) const {
  if (type == StatusType::none) return {};
  const auto side = std::max(preferredHeight, smallestSide);
  const auto text = title(type).value_or("");
  if (text.empty()) return {side, side};
  const auto width = roundedToScale(measure(text, titleFont(type), {}, 1, traitCollection()).width,
                                    safeDisplayScale(traitCollection()), FloatingPointRoundingRule::up);
  const bool hasPicture = allowsAddImage_ || type != StatusType::add;
  if (hasPicture) return {width + gapAfterTitle + pictureWidth, side};
  return {width + 2 * titleMargin, preferredHeight};
}

CGSize LyraLibraryAddKeepLocalControl::sizeThatFits(CGSize size) const {
  return expectedSize(status_.statusType, size.height);
}

CGSize LyraLibraryAddKeepLocalControl::maximumSize(CGFloat preferredHeight) const {
  CGSize largest;
  for (const auto type :
       {StatusType::add, StatusType::keepLocal, StatusType::waiting, StatusType::downloading, StatusType::downloaded}) {
    const auto size = expectedSize(type, preferredHeight);
    largest = {std::max(largest.width, size.width), std::max(largest.height, size.height)};
  }
  return largest;
}

CGSize LyraLibraryAddKeepLocalControl::intrinsicContentSize() const {
  return maximumSize(LyraAppTheme::defaultLibraryAddKeepLocalControlHeight);
}

// Puts a box of this size into the bounds, centred vertically and aligned horizontally as the
// control asks; alignments other than left and right centre it. In bounds of 100 by 30, a box of
// 40 by 20 has 60 free, so x is 0, 60 or 30, and y is 5.
CGRect LyraLibraryAddKeepLocalControl::placed(CGSize size) const {
  using Alignment = ContentHorizontalAlignment;
  const auto free = bounds().width() - size.width;
  const auto x = contentHorizontalAlignment() == Alignment::left    ? 0
                 : contentHorizontalAlignment() == Alignment::right ? free
                                                                    : roundToViewScale(free / 2, *this);
  return {{x, roundToViewScale((bounds().height() - size.height) / 2, *this)}, size};
}

// The picture, the title after it, and the space around them that the background covers, too.
void LyraLibraryAddKeepLocalControl::layoutSubviews() {
  UIControl::layoutSubviews();
  content_->setFrame(bounds());
  const auto [width, height] = bounds().size;
  if (downloadProgressView_) {
    const auto side = std::min(width, height);
    downloadProgressView_->setFrame(leadingRect(placed({side, side}), *this));
  }
  const auto picture = controlImageView_ ? controlImageView_->sizeThatFits(bounds().size) : CGSize();
  const auto pictureRoom = controlImageView_ ? picture.width - pictureInsets_.left - pictureInsets_.right : 0;
  const auto before = controlImageView_ ? 0 : titleMargin;
  const auto after = !controlTitleLabel_ ? 0 : controlImageView_ ? gapAfterTitle : titleMargin;
  CGSize title;
  if (controlTitleLabel_) {
    title = controlTitleLabel_->sizeThatFits({});
    // The title gets what the rest leaves over, and at most the width less both margins. With a
    // width of 100 and a picture taking 28, that is min(68, 66) = 66. The clamp below keeps a
    // shorter title at its own width and never lets a narrow control make it negative.
    const auto room = std::min(width - 2 * titleMargin, width - pictureRoom - before - after);
    title.width = std::clamp<CGFloat>(room, 0, title.width);
  }
  // With a title 50 wide in that example, the row is 28 + 50 + 6 = 84 wide and, centred, starts at
  // 8; the title follows at 36. Without a picture the row is as high as the control, which gives
  // the capsule its full height.
  const auto whole = placed({before + pictureRoom + title.width + after,
                             controlImageView_ ? std::max(picture.height, title.height) : height});
  const auto place = [&](UIView& view, CGFloat x, CGSize size) {
    view.setFrame(leadingRect({{x, roundToViewScale((height - size.height) / 2, *this)}, size}, *this));
  };
  if (controlImageView_) place(*controlImageView_, whole.minX() - pictureInsets_.left, picture);
  if (controlTitleLabel_) place(*controlTitleLabel_, whole.minX() + before + pictureRoom, title);
  if (!backgroundView_) return;
  backgroundView_->setFrame(leadingRect(whole, *this));
  backgroundView_->setCornerRadius(std::min(whole.width(), whole.height()) / 2);
}

// Touches

bool LyraLibraryAddKeepLocalControl::pointInside(CGPoint point, UIEvent*) const {
  const bool hasContent = controlImageView_ || controlTitleLabel_ || downloadProgressView_;
  // The outsets are negative, so the inset grows the bounds. An empty control takes no touches,
  // even though its enlarged bounds would have an area.
  return hasContent && !bounds().isEmpty() && bounds().insetBy(controlHitOutsets_, controlHitOutsets_).contains(point);
}

// Returns the control itself and never a subview, so the picture, title and ring cannot swallow a
// touch. The alpha tested is the control's own; the highlight dims content_ and does not affect
// it.
Ref<UIView> LyraLibraryAddKeepLocalControl::hitTest(CGPoint point, UIEvent* event) {
  const bool takesTouches = isEnabled() && isUserInteractionEnabled() && !isHidden() && alpha() > 0.01;
  return takesTouches && pointInside(point, event) ? strong<UIView>(this) : nullptr;
}

// The finger's first touch shows at once; what follows fades.
void LyraLibraryAddKeepLocalControl::setHighlighted(bool isHighlighted) {
  const bool wasHighlighted = this->isHighlighted();
  UIControl::setHighlighted(isHighlighted);
  if (wasHighlighted == isHighlighted) return;
  const auto fade = [&] { content_->setAlpha(isHighlighted ? 0.2 : 1); };
  // The exchange marks the touch as seen, so the first change of highlight runs without animation
  // and later ones in the same touch take 0.47 s.
  if (!std::exchange(wasHighlightedInThisTouch_, true)) return fade();
  animate(highlightDuration, 0, UIViewAnimationOptions::beginFromCurrentState, fade);
}

void LyraLibraryAddKeepLocalControl::touchesEnded(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  UIControl::touchesEnded(touches, event);
  // Reset after the base call, so that a highlight which ends within that call still fades.
  wasHighlightedInThisTouch_ = false;
}
void LyraLibraryAddKeepLocalControl::touchesCancelled(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  UIControl::touchesCancelled(touches, event);
  wasHighlightedInThisTouch_ = false;
}

}
