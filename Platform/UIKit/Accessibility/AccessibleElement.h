// What is on screen for people who don't see or don't point: elements in reading order, made of what views say of
// themselves.
#pragma once

#include <string>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/UIAccessible.h"

class UIScrollView;
class UIView;

// UIAccessibility has posted something, which is now the last of what it keeps.
inline const std::string UIAccessibilityDidPostNotification = "UIAccessibilityDidPostNotification";

struct AccessibleElement {
  Ref<UIAccessible> source{};  // a view, or a link in the text of one
  std::string name{};
  CGRect place{};  // on screen
  bool isPressable = false;
  std::vector<AccessibleElement> inner{};  // buttons in it

  std::string value() const;  // with those of the views that it speaks for, as the actions
  std::string hint() const;
  std::vector<UIAccessibilityCustomAction> actions() const;
};

std::vector<AccessibleElement> accessibleElements();  // of the open menu, else of what covers the rest, else of all

Ref<UIView> viewOf(const Ref<UIAccessible>& source);  // itself, or the one that shows it
CGRect placeOf(const Ref<UIAccessible>& source);  // on screen
CGRect seenPart(const UIScrollView& list);  // without what bars cover; on screen
void reveal(const Ref<UIAccessible>& source);  // scrolls it into sight
void press(const Ref<UIAccessible>& source);  // does what a tap would
void openMenu(const AccessibleElement& element);  // what a secondary click opens, else one of its actions
