/*
 * Builds the three controls of an episode's row and carries out what the presenter decides about
 * them. init() creates the badges first and then hands itself to the presenter, whose first
 * update() reaches into them. From then on setVisibility() applies changes, and each layout fits
 * the tap area of the more button to the new frames. A tap on the bookmark goes to its presenter,
 * which shows the result through update().
 */
#include "CorvinaStoreUI/Playback/EpisodeStateControlsStackView.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"

namespace CorvinaKit::CorvinaStoreUI {

void BookmarkBadge::init(const PlayControlsIconsSet& iconsSet) {
  bookmarked_ = iconsSet.bookmarked;
  notBookmarked_ = iconsSet.notBookmarked;
  GlyphButton::init({}, notBookmarked_);
  addTarget({this, &BookmarkBadge::toggle}, Event::primaryActionTriggered);
}

void BookmarkBadge::setBookmarkButtonPresenter(Ref<BookmarkButtonPresenter> presenter) {
  // The old presenter lets go of the badge first, or it could go on showing the state of another
  // episode here.
  if (bookmarkButtonPresenter_) bookmarkButtonPresenter_->setView({});
  bookmarkButtonPresenter_ = std::move(presenter);
  if (bookmarkButtonPresenter_) bookmarkButtonPresenter_->setView(weak(this));
}

void BookmarkBadge::toggle() {
  // The local reference keeps the presenter alive through the tap, even if that leads to another
  // one being set.
  if (const auto presenter = bookmarkButtonPresenter_) presenter->tap();
}

void BookmarkBadge::update(bool isBookmarked) {
  setGlyph(isBookmarked ? bookmarked_ : notBookmarked_);
  setAccessibilityValue(
      localizedString(isBookmarked ? "ACCESSIBILITY_BOOKMARK_VALUE_ON" : "ACCESSIBILITY_BOOKMARK_VALUE_OFF"));
}

// While it takes no taps, it is a word of what its row says.
std::optional<std::string> BookmarkBadge::accessibilityLabel() const {
  return localizedString(isUserInteractionEnabled() ? "ACCESSIBILITY_BOOKMARK_LABEL"
                                                    : "ACCESSIBILITY_BOOKMARK_VALUE_ON");
}
// Without taps the label already says that it is bookmarked, so a value would say it twice.
std::optional<std::string> BookmarkBadge::accessibilityValue() const {
  return isUserInteractionEnabled() ? GlyphButton::accessibilityValue() : std::nullopt;
}

void EpisodeStateControlsStackView::init(const PlayControlsIconsSet& style,
                                         Ref<EpisodeStateControlsPresenter> episodeStateControlsPresenter,
                                         NSDirectionalEdgeInsets expandedTapAreaInsets) {
  presenter_ = std::move(episodeStateControlsPresenter);
  expandedTapAreaInsets_ = expandedTapAreaInsets;
  bookmarkBadge_ = make<BookmarkBadge>(style);
  downloadBadge_ = make<DownloadButton>(style.downloadButtonStyle, GlyphButton::AutolayoutMode::noConstraints);
  moreButton_ = make<DynamicContextMenuButton>();
  moreButton_->setGlyph(style.more);
  moreButton_->setConfigProvider(weak<ContextMenuConfigurationProvider>(presenter_.get()));
  UIStackView::init(Axis::horizontal, Alignment::center);
  addArrangedSubviews(*this, {bookmarkBadge_, downloadBadge_, moreButton_});
  sendSubviewToBack(*moreButton_);  // its taps reach over the badges, as long as these take none
  // 28 - 6 = 22 points: the more button is narrower than the badges by one spacing.
  std::vector<Ref<NSLayoutConstraint>> sizes{
      moreButton_->widthAnchor().constraintEqualToConstant(buttonSize - spacing)};
  for (const auto& badge : {Ref<UIView>(bookmarkBadge_), Ref<UIView>(downloadBadge_)})
    for (const auto& size : sizeConstraints(*badge, {buttonSize, buttonSize})) sizes.push_back(size);
  // Not quite required, so these sizes can give way when the stack collapses a hidden badge,
  // instead of conflicting with it.
  for (const auto& size : sizes) size->setPriority(highestBreakable);
  NSLayoutConstraint::activate(sizes);
  presenter_->setEpisodeStateControlsView(weak(this));
  presenter_->update(false);
  setHitTestDirectionalInsets(expandedTapAreaInsets_);
}

void EpisodeStateControlsStackView::setVisibility(BadgeVisibility visibility, UIView& of, bool animated) {
  // The first call for a view is applied even if nothing seems to change, as the view's own state
  // isn't known here. After that, a repeated visibility returns early and starts no animation.
  const auto [known, isNew] = currentVisibilities_.try_emplace(&of, visibility);
  if (!isNew && std::exchange(known->second, visibility) == visibility) return;
  const auto apply = [&] {
    // Zero alpha alone keeps the view's place in the stack; hiding it as well takes the place
    // away.
    of.setAlpha(visibility == BadgeVisibility::visible ? 1 : 0);
    of.setHidden(visibility == BadgeVisibility::notInLayout);
    setNeedsLayout();
  };
  if (!animated) return apply();
  animate(0.25, [&] {
    apply();
    layoutIfNeeded();
  });
}

void EpisodeStateControlsStackView::layoutSubviews() {
  UIStackView::layoutSubviews();
  // This has to follow the layout of the stack, since it reads the button's new frame.
  if (expandedTapAreaInsets_ != NSDirectionalEdgeInsets()) extendMoreButton();
}

void EpisodeStateControlsStackView::extendMoreButton() {
  const auto area = hitTestInsets();
  const auto button = moreButton_->frame();
  // Moves the insets from the edges of the stack to those of the button. With area.left = -10 and
  // the button at x = 56, the left inset is -66, which reaches 56 - 66 = -10 in the stack.
  moreButton_->setHitTestInsets({area.top - button.minY(), area.left - button.minX(),
                                 area.bottom - (bounds().height() - button.maxY()),
                                 area.right - (bounds().width() - button.maxX())});
}

}
