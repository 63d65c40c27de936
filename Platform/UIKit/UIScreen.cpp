/*
 * Holds the size, traits and safe area of the one screen and hands them to the windows. Everything
 * goes through configure(): a new text size runs it again with the other values kept. Until it is
 * first called, the current trait collection stands in for the screen's own.
 */
#include "Platform/UIKit/UIScreen.h"

#include <algorithm>

#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

void UIScreen::init() {
  Object::init();
  // Remembered before configure() replaces the base, so that reset() can bring it back.
  baseAtStart_ = UITraitCollection::current();
  NotificationCenter::defaultCenter().addObserver(this, &UIScreen::textSizeDidChange,
                                                  UIContentSizeCategoryDidChangeNotification);
}

Ref<UIScreen> UIScreen::main() {
  static auto& shared = *new auto(make<UIScreen>());
  return shared;
}

CGRect UIScreen::bounds() const { return {{}, size_}; }
CGRect UIScreen::referenceBounds() const {
  auto [width, height] = size_;
  // Always upright: a size of 844 by 390 gives 390 by 844.
  return {0, 0, std::min(width, height), std::max(width, height)};
}
// At least 1, even if the traits name no scale.
CGFloat UIScreen::scale() const { return std::max<CGFloat>(traitCollection().displayScale, 1); }
UITraitCollection UIScreen::traitCollection() const { return traits_.value_or(UITraitCollection::current()); }
UIEdgeInsets UIScreen::safeAreaInsets() const { return safeArea_; }

void UIScreen::configure(CGSize size, const UITraitCollection& traits, UIEdgeInsets safeArea) {
  size_ = size;
  traits_ = traits;
  safeArea_ = safeArea;
  // Traits that leave the text size open get the one preferred in the system.
  if (traits.preferredContentSizeCategory == UIContentSizeCategory::unspecified)
    traits_->preferredContentSizeCategory = UIContentSizeCategoryPreference::system().preferredContentSizeCategory();
  // Set before the windows are resized, so that what they do then already finds the new base.
  // Hidden windows are included.
  UITraitCollection::setBase(*traits_);
  for (auto& window : UIApplication::shared()->allWindows()) {
    window->setSafeAreaInsets(safeArea);
    window->resize(size, *traits_);
  }
}

void UIScreen::textSizeDidChange() {
  auto traits = traitCollection();
  // Left open on purpose, so that configure() looks up the new preference instead of keeping the
  // old size.
  traits.preferredContentSizeCategory = UIContentSizeCategory::unspecified;
  configure(size_, traits, safeArea_);
}

void UIScreen::reset() {
  size_ = defaultSize;
  traits_.reset();
  safeArea_ = {};
  UITraitCollection::setBase(baseAtStart_);
}

}
