/*
 * Drives the look of a cell from its state. The setters for selection, highlight and editing only
 * mark the configuration as outdated and ask for layout; updateConfigurationIfNeeded() then does
 * the work once, at the next layout or when the height is measured. There the subclass and the
 * handler have their say first, and content and background are shown after them. From back to
 * front lie configured background, selected background, content view and separators.
 */
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

#include <limits>
#include <utility>

#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit {

namespace {
constexpr auto fillsSuperview = UIView::AutoresizingMask::flexibleWidth | UIView::AutoresizingMask::flexibleHeight;

void fill(UIView& superview, const Ref<UIView>& with) {
  // The mask only passes on later changes of size, so the frame has to match the bounds to begin
  // with.
  with->setFrame(superview.bounds());
  with->setAutoresizingMask(fillsSuperview);
}

// Custom values can't be compared.
bool looksTheSame(const UICellConfigurationState& one, const UICellConfigurationState& other) {
  // A state that carries any custom values therefore counts as different, and its content is shown
  // anew at each update.
  return one.isEditing == other.isEditing && one.isSelected == other.isSelected &&
         one.isHighlighted == other.isHighlighted && one.isFocused == other.isFocused && one.customValues.empty() &&
         other.customValues.empty();
}
}

void UICollectionViewCell::init(CGRect frame) {
  UICollectionReusableView::init(frame);
  contentView_ = make<UIView>();
  fill(*this, contentView_);
  addSubview(contentView_);
}
Ref<UIView> UICollectionViewCell::contentView() const { return contentView_; }

// State.

bool UICollectionViewCell::isSelected() const { return isSelected_; }
void UICollectionViewCell::setSelected(bool isSelected) {
  // std::exchange returns the old value, so setting the same one again causes no update and no
  // layout.
  if (std::exchange(isSelected_, isSelected) != isSelected) setNeedsUpdateConfiguration();
}
bool UICollectionViewCell::isHighlighted() const { return isHighlighted_; }
void UICollectionViewCell::setHighlighted(bool isHighlighted) {
  if (std::exchange(isHighlighted_, isHighlighted) != isHighlighted) setNeedsUpdateConfiguration();
}
bool UICollectionViewCell::isEditing() const { return isEditing_; }
void UICollectionViewCell::setEditing(bool isEditing) {
  if (std::exchange(isEditing_, isEditing) != isEditing) setNeedsUpdateConfiguration();
}
void UICollectionViewCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionReusableView::traitCollectionDidChange(previous);
  setNeedsUpdateConfiguration();
}

UICellConfigurationState UICollectionViewCell::configurationState() const {
  return {.isEditing = isEditing(), .isSelected = isSelected(), .isHighlighted = isHighlighted()};
}
void UICollectionViewCell::setNeedsUpdateConfiguration() {
  // The update comes later, at layout, when animations may be on again. So whether they are off is
  // noted now, and the last request before the update decides.
  updatesWithoutAnimation_ = !areAnimationsEnabled();
  needsUpdateConfiguration_ = true;
  setNeedsLayout();
}
void UICollectionViewCell::updateConfiguration(const UICellConfigurationState&) {}
void UICollectionViewCell::setConfigurationUpdateHandler(ConfigurationUpdateHandler handler) {
  updateHandler_ = std::move(handler);
  setNeedsUpdateConfiguration();
}

void UICollectionViewCell::updateConfigurationIfNeeded() {
  // The flag is cleared before the work starts, so a change of state made by the handler asks for
  // another update instead of getting lost.
  if (!std::exchange(needsUpdateConfiguration_, false)) return;
  auto update = [this] {
    auto state = configurationState();
    updateConfiguration(state);
    // The handler is called through a copy, so it may replace itself through
    // setConfigurationUpdateHandler() while it runs.
    if (auto handler = updateHandler_) handler(*this, state);
    // If the handler has just set a content configuration, showContent() has already run and
    // stored this state, so the content isn't shown twice.
    if (!looksTheSame(state, shownState_)) showContent(state);
    showBackground(state);
  };
  if (std::exchange(updatesWithoutAnimation_, false)) {
    performWithoutAnimation(update);
  } else {
    update();
  }
}

// Content.

std::optional<UIContentConfiguration> UICollectionViewCell::contentConfiguration() const {
  return contentConfiguration_;
}
void UICollectionViewCell::setContentConfiguration(std::optional<UIContentConfiguration> configuration) {
  contentConfiguration_ = std::move(configuration);
  // Takes effect at once, without waiting for the next layout.
  showContent(configurationState());
}

void UICollectionViewCell::showContent(const UICellConfigurationState& state) {
  shownState_ = state;
  // The state is applied to a copy. The stored configuration stays as it was set, so one state
  // leaves no traces in the next.
  auto configuration = contentConfiguration_;
  if (configuration) configuration = configuration->updated(state);
  auto present = as<UIContentView>(configuredContent_);
  // A content view that accepts the configuration is kept. If it refuses, or there is no
  // configuration any more, it is removed and, where needed, a new one is made.
  if (configuration && present && present->take(*configuration)) return;
  if (configuredContent_) std::exchange(configuredContent_, nullptr)->removeFromSuperview();
  invalidateIntrinsicContentSize();
  if (!configuration) return;
  performAsCurrent([&] { configuredContent_ = configuration->makeContentView(); });
  if (!configuredContent_) return;
  fill(*contentView_, configuredContent_);
  contentView_->addSubview(configuredContent_);
}

void UICollectionViewCell::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  // Only the configured content decides the cell's own size; news from other subviews goes the
  // usual way.
  if (&subview == configuredContent_.get()) {
    invalidateIntrinsicContentSize();
  } else {
    UICollectionReusableView::subviewDidInvalidateIntrinsicContentSize(subview);
  }
}

UICollectionViewLayoutAttributes UICollectionViewCell::preferredLayoutAttributesFitting(
    const UICollectionViewLayoutAttributes& attributes) {
  // Without this, the height would be measured with the content of an outdated state.
  updateConfigurationIfNeeded();
  auto preferred = attributes;
  // Configured content knows its height at any width; one that doesn't leaves it to its constraints.
  bool knowsHeight = configuredContent_ && configuredContent_->intrinsicContentSize().height != noIntrinsicMetric;
  constexpr auto greatest = std::numeric_limits<CGFloat>::max();
  // The width is fixed and the height left open. Text in a narrower cell can so ask for more
  // lines.
  auto height = knowsHeight ? configuredContent_->sizeThatFits({contentView_->bounds().width(), greatest}).height
                            : heightFitting(configuredContent_ ? *configuredContent_ : *contentView_);
  // If the content asks for 60 where the layout proposed 44, the cell prefers 60. A result of 0
  // means there is nothing to measure, and the proposed height stays.
  if (height > 0) preferred.frame.size.height = height;
  return preferred;
}

// Backgrounds and separators.

std::optional<UIBackgroundConfiguration> UICollectionViewCell::backgroundConfiguration() const {
  return backgroundConfiguration_;
}
void UICollectionViewCell::setBackgroundConfiguration(std::optional<UIBackgroundConfiguration> configuration) {
  backgroundConfiguration_ = std::move(configuration);
  showBackground(configurationState());
}

void UICollectionViewCell::showBackground(const UICellConfigurationState& state) {
  // This comes before the early return below, because the selected background works without a
  // background configuration too.
  if (selectedBackgroundView_) selectedBackgroundView_->setHidden(!state.isSelected && !state.isHighlighted);
  if (!backgroundConfiguration_) {
    if (configuredBackground_) std::exchange(configuredBackground_, nullptr)->removeFromSuperview();
    return;
  }
  if (!configuredBackground_) {
    configuredBackground_ = make<UIView>();
    configuredBackground_->setUserInteractionEnabled(false);
    configuredBackground_->setAutoresizingMask(fillsSuperview);
    // At index 0 it lies behind the selected background and the content, whichever of them was
    // added first.
    insertSubviewAt(configuredBackground_, 0);
  }
  auto configuration = backgroundConfiguration_->updated(state);
  auto insets = resolved(configuration.backgroundInsets, effectiveUserInterfaceLayoutDirection());
  // In a cell 320 wide, insets of 10 leading and 4 trailing give x 10 and width 306 from left to
  // right, but x 4 from right to left. The mask carries later changes of size.
  configuredBackground_->setFrame(bounds().inset(insets));
  performWithoutAnimation([&] {  // texts change their colour at once, and so must what is behind them
    // A filled sidebar row arrives here with null.
    configuredBackground_->setBackgroundColor(configuration.backgroundColor ? configuration.backgroundColor
                                                                            : UIColor::tintColor());
  });
  configuredBackground_->setCornerRadius(configuration.cornerRadius, CGCornerCurve::continuous);
}

Ref<UIView> UICollectionViewCell::selectedBackgroundView() const { return selectedBackgroundView_; }
void UICollectionViewCell::setSelectedBackgroundView(Ref<UIView> view) {
  if (selectedBackgroundView_) selectedBackgroundView_->removeFromSuperview();
  selectedBackgroundView_ = std::move(view);
  if (!selectedBackgroundView_) return;
  fill(*this, selectedBackgroundView_);
  // The view may be set while the cell is already selected, so it can't simply start out hidden.
  selectedBackgroundView_->setHidden(!isSelected() && !isHighlighted());
  insertSubviewBelow(selectedBackgroundView_, *contentView_);
}

ClosedRange<CGFloat> UICollectionViewCell::separatorExtent(SeparatorEdge, const NSDirectionalEdgeInsets& insets) const {
  // In a cell 320 wide, a leading inset of 16 gives 16 to 320 from left to right, and 0 to 304
  // from right to left.
  auto area = bounds().inset(resolved(insets, effectiveUserInterfaceLayoutDirection()));
  return {area.minX(), area.maxX()};
}

void UICollectionViewCell::showSeparators() {
  showSeparator(topSeparator_, SeparatorEdge::top);
  showSeparator(bottomSeparator_, SeparatorEdge::bottom);
}

void UICollectionViewCell::showSeparator(Ref<UIView>& line, SeparatorEdge edge) {
  auto separators = layoutAttributes().separators.value_or(
      UIListSeparatorConfiguration{.bottomSeparatorVisibility = UIListSeparatorConfiguration::Visibility::hidden});
  bool isTop = edge == SeparatorEdge::top;
  auto visibility = isTop ? separators.topSeparatorVisibility : separators.bottomSeparatorVisibility;
  bool isVisible = visibility == UIListSeparatorConfiguration::Visibility::visible;
  // A line is made when it is first visible. After that it is only hidden, so a reused cell can
  // show it again.
  if (!line && !isVisible) return;
  if (!line) {
    line = make<UIView>();
    line->setUserInteractionEnabled(false);
    line->setBackgroundColor(UIColor::separator());
    insertSubviewAbove(line, *contentView_);
  }
  line->setHidden(!isVisible);
  auto [from, to] = separatorExtent(edge, isTop ? separators.topSeparatorInsets : separators.bottomSeparatorInsets);
  const auto height = hairline(*this);
  // With a height of 44 and a hairline of 0.5 the bottom line starts at 43.5, just inside the
  // cell. Insets wider than the cell would give a negative width, hence the lower bound of 0.
  line->setFrame({from, isTop ? 0 : bounds().height() - height, std::max<CGFloat>(to - from, 0), height});
}

void UICollectionViewCell::layoutSubviews() {
  // Comes first, so that content made by the update is laid out in the same pass. The separators
  // follow last; place() asks for layout when they change, which leads here.
  updateConfigurationIfNeeded();
  UICollectionReusableView::layoutSubviews();
  showSeparators();
}

}
