/*
 * Keeps the values that items of bars have in common; what a view shows is set through change, so
 * that subclasses can follow.
 */
#include "Platform/UIKit/Controllers/UIBarItem.h"

namespace CorvinaKit {

std::optional<std::string> UIBarItem::title() const { return title_; }
void UIBarItem::setTitle(std::optional<std::string> title) { change(title_, std::move(title)); }
Ref<UIImage> UIBarItem::image() const { return image_; }
void UIBarItem::setImage(Ref<UIImage> image) { change(image_, std::move(image)); }
NSInteger UIBarItem::tag() const { return tag_; }
// Written without change, because no view shows the tag.
void UIBarItem::setTag(NSInteger tag) { tag_ = tag; }
bool UIBarItem::isEnabled() const { return isEnabled_; }
void UIBarItem::setEnabled(bool isEnabled) { change(isEnabled_, isEnabled); }
std::optional<std::string> UIBarItem::accessibilityIdentifier() const { return accessibilityIdentifier_; }
void UIBarItem::setAccessibilityIdentifier(std::optional<std::string> identifier) {
  change(accessibilityIdentifier_, std::move(identifier));
}

}
