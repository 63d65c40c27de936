/*
 * A row of capsule buttons that scrolls sideways, with at most one selected. A tap and a call of
 * select take the same path, but the handler hears of taps alone. Buttons and scopes share their
 * indices, so buttons_ must keep the order of the titles. Frames are set in layoutSubviews, and
 * scrolling to the selection forces that layout first.
 */
#include "AppFamily/Services/ScopeBar.h"

#include <algorithm>

#include "AppFamily/KestrelUI/TextMeasurable.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::Services {

static constexpr CGFloat spacing = 8;

void ScopeBar::setScopes(const std::vector<std::string>& titles) {
  for (const auto& button : buttons_) button->removeFromSuperview();
  buttons_.clear();
  for (const auto& title : titles) {
    auto configuration = UIButtonConfiguration::gray();
    configuration.title = title;
    configuration.cornerStyle = UIButtonConfiguration::CornerStyle::capsule;
    // Taken before the button is added, so it is the button's own place.
    const int index = int(buttons_.size());
    const auto pick = weakly(this, [index](ScopeBar& bar) {
      // Selects before the handler is called, so the handler already finds the new scope in
      // selectedScope().
      bar.select(index, true);
      if (bar.selectionHandler_) bar.selectionHandler_(index);
    });
    buttons_.push_back(make<UIButton>(configuration, make<UIAction>(title, pick)));
    addSubview(buttons_.back());
  }
  // A selection survives new titles by its index, not its title, and goes if there are now too few
  // buttons.
  if (selectedScope_ && *selectedScope_ >= int(buttons_.size())) selectedScope_.reset();
  updateSelection();
  invalidateIntrinsicContentSize();
  setNeedsLayout();
}

std::optional<int> ScopeBar::selectedScope() const { return selectedScope_; }

void ScopeBar::select(std::optional<int> scope, bool animated) {
  // An index out of range clears the selection, so buttons_ can be indexed with it elsewhere.
  selectedScope_ = scope && *scope >= 0 && *scope < int(buttons_.size()) ? scope : std::nullopt;
  updateSelection();
  scrollToSelection(animated);
}

void ScopeBar::setSelectionHandler(std::function<void(int)> handler) { selectionHandler_ = std::move(handler); }

void ScopeBar::updateSelection() {
  for (int i = 0; i < int(buttons_.size()); ++i) {
    const bool isSelected = i == selectedScope_;
    auto configuration = *buttons_[i]->configuration();
    // Null gives the background back to the gray style.
    configuration.baseBackgroundColor = isSelected ? UIColor::label() : nullptr;
    configuration.baseForegroundColor = isSelected ? UIColor::systemBackground() : UIColor::label();
    buttons_[i]->setConfiguration(configuration);
    buttons_[i]->setAccessibilityTraits(UIAccessibilityTraits::button |
                                        (isSelected ? UIAccessibilityTraits::selected : UIAccessibilityTraits::none));
  }
}

void ScopeBar::scrollToSelection(bool animated) {
  // Before the bar has a width there is no telling what is in sight.
  if (!selectedScope_ || bounds().width() <= 0) return;
  // After setScopes the new buttons have no frames until they are laid out.
  layoutIfNeeded();
  const auto margins = layoutMargins();
  const auto frame = buttons_[*selectedScope_]->frame();
  const CGFloat first = frame.maxX() + margins.right - bounds().width(), last = frame.minX() - margins.left;
  // Moves no further than needed. In a bar 200 wide with margins of 8, a button from 250 to 330
  // allows offsets from 138 to 242: 0 becomes 138, 300 becomes 242 and 200 stays. For a button
  // wider than the bar the second limit wins and shows its left edge.
  const CGFloat x = std::min(std::max(contentOffset().x, first), last);
  setContentOffset({x, contentOffset().y}, animated);
}

CGSize ScopeBar::intrinsicContentSize() const {
  CGFloat height = 0;
  for (const auto& button : buttons_) height = std::max(height, button->intrinsicContentSize().height);
  // Wants the height of the tallest button and no width of its own, as the content scrolls.
  return {noIntrinsicMetric, height};
}

void ScopeBar::layoutSubviews() {
  UIScrollView::layoutSubviews();
  const auto margins = layoutMargins();
  std::vector<CGRect> frames;
  CGFloat x = margins.left;
  for (const auto& button : buttons_) {
    const auto size = button->intrinsicContentSize();
    frames.push_back({x, (bounds().height() - size.height) / 2, size.width, size.height});
    x += size.width + spacing;
  }
  // Takes back the gap after the last button. Widths of 50 and 60 with margins of 8 give 8 + 50 +
  // 8 + 60 + 8 = 134.
  const CGFloat width = x - (buttons_.empty() ? 0 : spacing) + margins.right;
  const CGRect content{0, 0, width, bounds().height()};
  // A second pass, because mirroring a frame from right to left needs the full content width.
  for (std::size_t i = 0; i < buttons_.size(); ++i)
    buttons_[i]->setFrame(withLayoutDirection(frames[i], effectiveUserInterfaceLayoutDirection(), content));
  setContentSize(content.size);
}

}
