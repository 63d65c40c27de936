#include "CorvinaStoreUI/Cells/LoadingCell.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/UIKit/Layout/NSLayoutConstraint.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"

namespace CorvinaStoreUI {

std::optional<Dimension> LoadingCell::spacingBelow(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return Dimension::zero();
}

void LoadingCell::init(CGRect frame) {
  constexpr CGFloat margin = 40;
  UICollectionViewListCell::init(frame);
  spinner_ = make<UIActivityIndicatorView>(UIActivityIndicatorView::Style::medium);
  const auto content = contentView();
  addConstrainedSubviews(*content, {spinner_});
  NSLayoutConstraint::activate(
      {withPriority(spinner_->topAnchor().constraintEqualTo(content->topAnchor(), margin), highestBreakable),
       withPriority(spinner_->bottomAnchor().constraintEqualTo(content->bottomAnchor(), -margin), highestBreakable),
       spinner_->centerXAnchor().constraintEqualTo(content->centerXAnchor())});
  spinner_->startAnimating();
  setBackgroundConfiguration(UIBackgroundConfiguration::clear());
}

void LoadingCell::prepareForReuse() {
  UICollectionViewListCell::prepareForReuse();
  spinner_->startAnimating();
}

}
