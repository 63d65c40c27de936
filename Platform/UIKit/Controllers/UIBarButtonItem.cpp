/*
 * Gives an item of a bar its view and runs what a tap on it means. The view is either a custom one
 * or a button made on the first call of viewForBar. From then on didChange writes title, image,
 * font, menu and accessibility to that button as one whole. A touch goes from the button to tap,
 * which picks the action, the target or the menu.
 */
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"

#include <utility>

#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controllers/BarFont.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit {

namespace {
constexpr UIEdgeInsets touchArea{0, -4, 0, -4};  // reaches beyond the button: fingers are thick
}

void UIBarButtonItem::init() {}
void UIBarButtonItem::init(UIBarButtonSystemItem systemItem, TargetAction action) {
  systemItem_ = systemItem;
  action_ = std::move(action);
}
void UIBarButtonItem::init(std::optional<std::string> title, TargetAction action) {
  setTitle(std::move(title));
  action_ = std::move(action);
}
void UIBarButtonItem::init(std::optional<std::string> title, Ref<UIImage> image, Ref<UIAction> primaryAction,
                           Ref<UIMenu> menu) {
  setTitle(std::move(title));
  setImage(std::move(image));
  primaryAction_ = std::move(primaryAction);
  menu_ = std::move(menu);
}
void UIBarButtonItem::init(Ref<UIView> customView) { customView_ = std::move(customView); }

std::optional<std::string> UIBarButtonItem::title() const {
  // A system item has its own word and hides a title that was set or lent by the action.
  if (systemItem_) return *systemItem_ == UIBarButtonSystemItem::done ? systemText("Done") : systemText("Edit");
  auto own = UIBarItem::title();
  // An action with an empty title lends nothing, so the result stays nullopt rather than "".
  return own || !primaryAction_ || primaryAction_->title().empty() ? own : primaryAction_->title();
}
Ref<UIImage> UIBarButtonItem::image() const {
  auto own = UIBarItem::image();
  // A system item borrows no image, since didChange would show it in place of the word.
  return own || !primaryAction_ || systemItem_ ? own : primaryAction_->image();
}

std::optional<UIBarButtonSystemItem> UIBarButtonItem::systemItem() const { return systemItem_; }
void UIBarButtonItem::setSystemItem(UIBarButtonSystemItem item) { change(systemItem_, std::optional(item)); }
Ref<UIView> UIBarButtonItem::customView() const { return customView_; }
void UIBarButtonItem::setPrimaryAction(Ref<UIAction> action) { change(primaryAction_, std::move(action)); }
void UIBarButtonItem::setMenu(Ref<UIMenu> menu) { change(menu_, std::move(menu)); }

// Answers only while the view stands in a superview, so tap has a place from which to open the
// menu.
Ref<UIView> UIBarButtonItem::view() const {
  Ref<UIView> view = customView_ ? customView_ : button_;
  return view && view->superview() ? view : nullptr;
}

Ref<UIView> UIBarButtonItem::viewForBar() {
  if (customView_) return customView_;
  if (!button_) {
    button_ = make<UIButton>();
    button_->setHitTestInsets(touchArea);
    button_->heightAnchor().constraintEqualToConstant(height)->setActive(true);
    button_->addTarget({this, &UIBarButtonItem::tap}, UIControl::Event::touchUpInside);
  }
  const auto size = barFont()->pointSize();
  // The exchange remembers the size, so asking again during layout rebuilds the button only after
  // the bar font has grown or shrunk.
  if (std::exchange(fontSize_, size) != size) didChange();
  return button_;
}

void UIBarButtonItem::didChange() {
  if (!button_) return;
  auto weight = systemItem_ == UIBarButtonSystemItem::done ? UIFontWeight::semibold : UIFontWeight::regular;
  auto font = barFont(weight);
  auto look = UIButtonConfiguration::plain();
  look.contentInsets = {};
  look.image = image();
  // With an image the title isn't drawn, but it is still read out as the accessibility label
  // below.
  if (!look.image) look.title = title();
  look.titleTextAttributesTransformer = [font](auto& style) { style.font = font->adjusted({}); };
  look.preferredSymbolConfigurationForImage = UIImageSymbolConfiguration::withFont(font, UIImageSymbolScale::large);
  button_->setConfiguration(look);
  button_->setEnabled(isEnabled());
  button_->setMenu(primaryAction_ || action_.target() ? menu_ : nullptr);  // held down, it opens the menu
  const bool isMenuAlone = menu_ && title().value_or("").empty();
  button_->setAccessibilityLabel(isMenuAlone ? systemText("More Actions") : title());
  button_->setAccessibilityIdentifier(accessibilityIdentifier());
}

void UIBarButtonItem::tap() {
  // Keeps the item alive until the handler returns, even if that handler lets go of it.
  auto self = strong(this);
  if (!isEnabled()) return;
  // The action and the target are copied before they run, so a handler may replace them on this
  // very item.
  if (auto action = primaryAction_) return action->perform(self);
  if (action_.target()) return TargetAction(action_).send(this);
  if (auto shown = view(); shown && menu_) MenuPresenter::shared().open(menu_, shown, shown->bounds(), self);
}

}
