/*
 * Fills in a tab's title, image and tag; didChange asks the bar, held weakly, for layout if it
 * still exists.
 */
#include "Platform/UIKit/Controllers/UITabBarItem.h"

#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

void UITabBarItem::init(std::optional<std::string> title, Ref<UIImage> image, NSInteger tag) {
  setTitle(std::move(title));
  setImage(std::move(image));
  setTag(tag);
}
void UITabBarItem::setBar(Weak<UIView> bar) { bar_ = std::move(bar); }
void UITabBarItem::didChange() {
  if (auto bar = bar_.lock()) bar->setNeedsLayout();
}

}
