/*
 * Keeps the user's preferred text size and tells observers when it changes. Reads go through a
 * replaceable getter, while the setter works on the stored value alone.
 */
#include "Platform/Graphics/UIContentSizeCategory.h"

#include "Platform/Foundation/NotificationCenter.h"

namespace CorvinaKit {

bool isAccessibilityCategory(UIContentSizeCategory category) {
  // Relies on the enumerators being declared in ascending order, with the accessibility sizes
  // last.
  return category >= UIContentSizeCategory::accessibilityMedium;
}

UIContentSizeCategoryPreference& UIContentSizeCategoryPreference::system() {
  static auto& shared = *new UIContentSizeCategoryPreference;
  return shared;
}

UIContentSizeCategoryPreference::Getter& UIContentSizeCategoryPreference::getter() {
  static auto& shared =
      *new Getter([](const UIContentSizeCategoryPreference& preference) { return preference.stored_; });
  return shared;
}

UIContentSizeCategory UIContentSizeCategoryPreference::preferredContentSizeCategory() const {
  // An emptied getter falls back to the stored value.
  return getter() ? getter()(*this) : stored_;
}

void UIContentSizeCategoryPreference::setPreferredContentSizeCategory(UIContentSizeCategory category) {
  // Setting the same category again posts nothing.
  if (category == stored_) return;
  stored_ = category;
  NotificationCenter::defaultCenter().post(UIContentSizeCategoryDidChangeNotification);
}

}
