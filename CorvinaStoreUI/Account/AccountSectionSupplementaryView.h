/*
 * Declares a reusable view with a single label that serves as header, footer or link of a section.
 * Whoever lays out the section asks the static size() for the room first, and has to give the view
 * the same text and type afterwards, since nothing ties the two together.
 */
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Collections/UICollectionViewTableLayout.h"

namespace CorvinaKit {

class UITapGestureRecognizer;

namespace CorvinaStoreUI {

class DynamicTypeLabel;

// The small text above or below a section of the account page, or only some room.
class AccountSectionSupplementaryView : public UICollectionViewTableHeaderFooterView {
 public:
  enum class DisplayType { footerLink, footerText, header, spacer };
  static CGSize size(CGSize fitting, const UIEdgeInsets& layoutMargins, const std::optional<std::string>& text,
                     DisplayType displayType, const UITraitCollection& traits);

  using UICollectionViewTableHeaderFooterView::init;
  void init(CGRect frame) override;
  const Ref<DynamicTypeLabel>& titleLabel() const { return titleLabel_; }
  void setText(std::optional<std::string> text);
  void setCentered(bool isCentered);
  // The type itself isn't kept; it only changes the label and the recognizer.
  void setDisplayType(DisplayType displayType);
  // Runs only while the type is footerLink, as the recognizer is off otherwise.
  void setButtonAction(Block action) { buttonAction_ = std::move(action); }  // of a link
  void layoutSubviews() override;

 private:
  void buttonTapped();

  Ref<DynamicTypeLabel> titleLabel_{};
  Ref<UITapGestureRecognizer> tapGestureRecognizer_{};
  Block buttonAction_{};
};

}

}
