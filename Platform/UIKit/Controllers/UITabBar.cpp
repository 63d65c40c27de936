/*
 * Shows a row of equally wide buttons over a blurred background, one button for each item. Setting
 * the items or the selection stores it and asks for layout, and layoutSubviews then copies
 * content, selection and frames into the buttons. Items and buttons run in parallel by index, so
 * both lists must have the same length whenever layout runs. A tap comes back as that index
 * through the tap handler.
 */
#include "Platform/UIKit/Controllers/UITabBar.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controllers/UITabBarItem.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat barHeight = 49, imageTop = 5, imageHeight = 26, titleTop = 33, symbolSize = 18, titleInset = 2;
constexpr CGFloat lowBarHeight = 32, besideImage = 6;
constexpr CGFloat titleSizeBelowImage = 10, titleSizeBesideImage = 12;

// Decides between two designs: a title beside the image in a bar 32 high, or below the image in
// one 49 high.
bool isLow(const UIView& view) { return view.traitCollection().verticalSizeClass == UIUserInterfaceSizeClass::compact; }

class TabButton : public UIControl {
 public:
  using UIControl::init;
  void init(CGRect frame) override {
    UIControl::init(frame);
    setAccessibilityElement(true);
    image_ = make<UIImageView>();
    image_->setContentMode(ContentMode::center);
    image_->setPreferredSymbolConfiguration(
        UIImageSymbolConfiguration::withFont(UIFont::systemFont(symbolSize), UIImageSymbolScale::large));
    title_ = make<UILabel>();
    title_->setTextAlignment(NSTextAlignment::center);
    addSubview(image_);
    addSubview(title_);
  }

  // Runs on each layout of the bar, so image, text and font are compared first and set only when
  // they differ. The colour depends on isSelected(), which the bar has to set before it calls
  // this.
  void show(const UITabBarItem& item) {
    if (image_->image() != item.image()) image_->setImage(item.image());
    if (title_->text() != item.title()) title_->setText(item.title());
    const auto size = isLow(*this) ? titleSizeBesideImage : titleSizeBelowImage;
    if (title_->font()->pointSize() != size) title_->setFont(UIFont::systemFont(size, UIFontWeight::medium));
    setEnabled(item.isEnabled());
    setAccessibilityLabel(item.title());
    setAccessibilityIdentifier(item.accessibilityIdentifier());
    auto color = isSelected() ? tintColor() : UIColor::secondaryLabel();
    image_->setTintColor(color);
    title_->setTextColor(color);
    for (const Ref<UIView>& view : {Ref<UIView>(image_), Ref<UIView>(title_)})
      view->setAlpha(isEnabled() ? 1 : contentDisabledAlpha);
  }

  void layoutSubviews() override {
    UIControl::layoutSubviews();
    const auto [width, height] = bounds().size;
    const auto title = title_->sizeThatFits({width, 0});
    const auto room = std::max<CGFloat>(width - 2 * titleInset, 0);
    if (!isLow(*this)) {
      image_->setFrame({0, imageTop, width, imageHeight});
      title_->setFrame({titleInset, titleTop, room, title.height});
      return;
    }
    // Includes the gap after the image, so the image alone is this less besideImage.
    const auto image = image_->intrinsicContentSize().width + besideImage;
    // The title gives way when room is short, down to 0. With a width of 130, an image 24 wide and
    // a title 40 wide: room is 126, image is 30, titleWidth is 40 and start is 30, so the image
    // spans 30 to 54 and the title 60 to 100.
    const auto titleWidth = std::clamp<CGFloat>(room - image, 0, title.width);
    const auto start = roundToViewScale((width - image - titleWidth) / 2, *this);
    image_->setFrame(leadingRect({start, 0, image - besideImage, height}, *this));
    title_->setFrame(leadingRect(
        {start + image, roundToViewScale((height - title.height) / 2, *this), titleWidth, title.height}, *this));
  }
  std::uint32_t accessibilityTraits() const override {
    return UIAccessibilityTraits::button | (isSelected() ? UIAccessibilityTraits::selected : 0);
  }

 private:
  Ref<UIImageView> image_{};
  Ref<UILabel> title_{};
};
}

void UITabBar::init(CGRect frame) {
  UIView::init(frame);
  background_ = make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::systemMaterial));
  background_->setUserInteractionEnabled(false);
  shadow_ = make<UIView>();
  shadow_->setBackgroundColor(UIColor::separator());
  shadow_->setUserInteractionEnabled(false);
  // Both go in before any button, so the buttons are drawn over them.
  addSubview(background_);
  addSubview(shadow_);
}

std::vector<Ref<UITabBarItem>> UITabBar::items() const { return items_; }
void UITabBar::setItems(std::vector<Ref<UITabBarItem>> items) {
  if (items == items_) return;
  // The old items let go before the new ones are tied to this bar. The other way round, an item in
  // both lists would end up without a bar and its changes would no longer ask for layout.
  for (auto& item : items_) item->setBar({});
  items_ = std::move(items);
  for (auto& item : items_) item->setBar(weak<UIView>(this));
  // Buttons are kept by position, not by item: going from 3 items to 2 drops the last button, and
  // the next layout fills the others anew.
  while (buttons_.size() > items_.size()) {
    buttons_.back()->removeFromSuperview();
    buttons_.pop_back();
  }
  while (buttons_.size() < items_.size()) {
    auto button = make<TabButton>();
    // The index is fixed when the button is made. It stays right because buttons come and go only
    // at the end of the list.
    auto tap = [index = static_cast<NSInteger>(buttons_.size())](UITabBar& bar) {
      // Calls a copy, so a handler that sets another handler does not destroy itself while it
      // runs. Without a handler the tap does nothing.
      if (auto tapped = bar.tapped_) tapped(index);
    };
    button->addAction(make<UIAction>("", weakly(this, tap)), UIControl::Event::touchUpInside);
    buttons_.push_back(button);
    addSubview(button);
  }
  setNeedsLayout();
}
void UITabBar::setSelectedIndex(NSInteger index) {
  // An index that matches no button, such as the initial NSNotFound, leaves them all unselected.
  if (std::exchange(selectedIndex_, index) != index) setNeedsLayout();
}
void UITabBar::setTapHandler(std::function<void(NSInteger)> handler) { tapped_ = std::move(handler); }

CGFloat UITabBar::heightOfButtons() const { return isLow(*this) ? lowBarHeight : barHeight; }

void UITabBar::layoutSubviews() {
  UIView::layoutSubviews();
  const auto thickness = hairline(*this);
  background_->setFrame(bounds());
  // The line lies just above the bar's top edge, outside its bounds, and so takes no height from
  // the buttons.
  shadow_->setFrame({0, -thickness, bounds().width(), thickness});
  auto sides = directional(safeAreaInsets(), effectiveUserInterfaceLayoutDirection());
  // A bar 390 wide with three buttons and no side insets gives each 130. The inner limits keep the
  // width from going negative and avoid a division by zero when there are no buttons.
  auto width = std::max<CGFloat>(bounds().width() - sides.leading - sides.trailing, 0) /
               std::max<CGFloat>(static_cast<CGFloat>(buttons_.size()), 1);
  for (std::size_t i = 0; i < buttons_.size(); i++) {
    auto button = as<TabButton>(buttons_[i]);
    // Has to come before show(), which picks its colours by the selection.
    button->setSelected(static_cast<NSInteger>(i) == selectedIndex_);
    button->show(*items_[i]);
    button->setFrame(
        leadingRect({sides.leading + width * static_cast<CGFloat>(i), 0, width, heightOfButtons()}, *this));
  }
}

void UITabBar::tintColorDidChange() {
  UIView::tintColorDidChange();
  // The selected button's colour is read from the tint during layout, so a new tint needs another
  // pass.
  setNeedsLayout();
}

}
