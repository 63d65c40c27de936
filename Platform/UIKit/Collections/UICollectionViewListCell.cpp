/*
 * Lays out a list row: accessories at both ends, the content in the room between them, and a guide
 * that can shift the separator. Setters and pointer events place nothing themselves but ask for
 * layout, and layoutSubviews then reads the editing, selection, expansion and pointer states
 * afresh. Positions are reckoned from the leading edge and turned into real frames at the end.
 */
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/UIKit/Collections/CellAccessoryView.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"

namespace CorvinaKit {

void UICollectionViewListCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  setRowMargins(*this);
  setRowMargins(*contentView());
  setBackgroundConfiguration(UIBackgroundConfiguration::listPlainCell());
}

UIListContentConfiguration UICollectionViewListCell::defaultContentConfiguration() const {
  auto configuration = UIListContentConfiguration::cell();
  performAsCurrent([&] {
    configuration = layoutAttributes().isListHeader ? UIListContentConfiguration::sidebarHeader()
                                                    : UIListContentConfiguration::cell();
  });
  return configuration;
}

// Accessories.

std::vector<UICellAccessory> UICollectionViewListCell::accessories() const {
  std::vector<UICellAccessory> accessories;
  for (auto& view : accessories_) accessories.push_back(view->accessory());
  return accessories;
}
void UICollectionViewListCell::setAccessories(std::vector<UICellAccessory> accessories) {
  // The views are rebuilt for each new list, so no state of an old accessory view lives on.
  for (auto& view : std::exchange(accessories_, {})) view->removeFromSuperview();
  for (auto& accessory : accessories) addSubview(accessories_.emplace_back(make<CellAccessoryView>(accessory)));
  const bool opens =
      std::ranges::count(accessories, UICellAccessory::Kind::outlineDisclosure, &UICellAccessory::kind) > 0;
  // Made at most once; it stays on the cell even if a later list has no outline disclosure.
  if (opens && !pointer_) {
    pointer_ = make<UIHoverGestureRecognizer>(TargetAction(this, &UICollectionViewListCell::pointerMoved));
    addGestureRecognizer(pointer_);
  }
  setNeedsLayout();
}

bool UICollectionViewListCell::shows(const UICellAccessory& accessory) const {
  using State = UICellAccessory::DisplayedState;
  // The comparison covers both remaining cases: whenEditing shows while editing (true == true),
  // the other state while not editing (false == false).
  return accessory.displayed == State::always || isEditing() == (accessory.displayed == State::whenEditing);
}

void UICollectionViewListCell::pointerMoved(UIHoverGestureRecognizer* pointer) {
  // Layout only needs to know whether the pointer is over the row, so mere movement within it is
  // ignored.
  if (pointer->state() != UIGestureRecognizer::State::changed) setNeedsLayout();
}

void UICollectionViewListCell::placeAccessories() {
  auto view = nearest<UICollectionView>(*this);
  auto source = view ? view->dataSource() : nullptr;
  bool isExpanded = source && source->isExpanded(layoutAttributes().indexPath).value_or(false);
  auto background = backgroundConfiguration();
  bool isFilled = background && background->style == UIBackgroundConfiguration::Style::listSidebarCell &&
                  configurationState().isFilled();
  using State = UIGestureRecognizer::State;
  const bool isUnderPointer = pointer_ && (pointer_->state() == State::began || pointer_->state() == State::changed);
  constexpr CGFloat spacing = 12;
  auto size = bounds().size;
  auto margins = directionalLayoutMargins();
  // Both ends close in as accessories are placed. In a row 320 wide with margins of 16, a leading
  // one 24 wide takes 16 to 40 and the next starts at 52; a trailing one 20 wide starts at 284,
  // and the next ends at 272.
  CGFloat leading = 0, trailing = size.width;  // of what is left for the content
  auto put = [&](CellAccessoryView& accessory, CGFloat x, CGSize fitting) {
    auto y = roundToViewScale((size.height - fitting.height) / 2, *this);
    accessory.setFrame(leadingRect({{x, y}, fitting}, *this));
    accessory.layoutIfNeeded();
  };
  // In an animation, leading ones come in and leave with the content, which makes room for them.
  auto place = [&](CellAccessoryView& accessory) {
    const bool wasHidden = accessory.alpha() == 0, isLeading = accessory.isLeading();
    accessory.setAlpha(shows(accessory.accessory()) ? 1 : 0);
    if (!shows(accessory.accessory())) {
      // A hidden leading accessory waits just outside the edge, while a trailing one fades where
      // it is. Neither takes room from the content.
      if (isLeading) put(accessory, -accessory.bounds().width(), accessory.bounds().size);
      return;
    }
    accessory.update({isSelected(), isExpanded, isUnderPointer, isFilled});
    auto fitting = accessory.sizeThatFits(size);
    auto x = 0.0;
    if (isLeading) {
      x = leading > 0 ? leading + spacing : margins.leading;
      leading = x + fitting.width;
    } else {
      trailing = x = (trailing < size.width ? trailing - spacing : size.width - margins.trailing) - fitting.width;
    }
    // One that was hidden gets its starting place without animation. A leading one then slides in
    // from outside; a trailing one is already in place and only fades in.
    if (wasHidden) performWithoutAnimation([&] { put(accessory, isLeading ? -fitting.width : x, fitting); });
    put(accessory, x, fitting);
  };
  for (auto& accessory : accessories_)
    if (accessory->isLeading()) place(*accessory);
  // Trailing ones are placed from the edge inwards, so going backwards puts the last of the list
  // outermost and keeps their order on screen.
  for (auto accessory = accessories_.rbegin(); accessory != accessories_.rend(); accessory++)
    if (!(*accessory)->isLeading()) place(**accessory);
  // Accessories wider than the row would leave a negative width, hence the lower limit of 0.
  contentView()->setFrame(leadingRect({leading, 0, std::max<CGFloat>(trailing - leading, 0), size.height}, *this));
}

// Separators.

Ref<UILayoutGuide> UICollectionViewListCell::separatorLayoutGuide() {
  if (separatorGuide_) return separatorGuide_;
  separatorGuide_ = make<UILayoutGuide>();
  addLayoutGuide(separatorGuide_);
  separatorLeading_ = separatorGuide_->leadingAnchor().constraintEqualTo(leadingAnchor());
  separatorTrailing_ = separatorGuide_->trailingAnchor().constraintEqualTo(trailingAnchor());
  // At this low priority nearly any constraint put on the guide from outside wins, and can pull an
  // end away from the insets.
  for (auto& constraint : {separatorLeading_, separatorTrailing_}) constraint->setPriority(1);
  NSLayoutConstraint::activate({separatorLeading_, separatorTrailing_});
  return separatorGuide_;
}

void UICollectionViewListCell::placeSeparatorGuide() {
  if (!separatorGuide_) return;
  auto insets = layoutAttributes().separators.value_or(UIListSeparatorConfiguration()).bottomSeparatorInsets;
  separatorLeading_->setConstant(insets.leading);
  // The constant is added to the cell's trailing edge, so an inset of 16 must become -16 to lie
  // inside.
  separatorTrailing_->setConstant(-insets.trailing);
}

// An end of the guide that isn't where the insets put it is held by the cell.
ClosedRange<CGFloat> UICollectionViewListCell::separatorExtent(SeparatorEdge edge,
                                                               const NSDirectionalEdgeInsets& insets) const {
  auto extent = UICollectionViewCell::separatorExtent(edge, insets);
  if (!separatorGuide_) return extent;
  // Works out where the guide's ends would be from the constants alone, with the trailing one
  // turned back into an inset. An end more than half a point away was moved by another constraint,
  // and its real position replaces the one from the insets.
  auto [left, right] = UICollectionViewCell::separatorExtent(
      edge, {0, separatorLeading_->constant(), 0, -separatorTrailing_->constant()});
  auto guide = separatorGuide_->layoutFrame();
  constexpr CGFloat pixel = 0.5;
  if (std::abs(guide.minX() - left) > pixel) extent.lowerBound = guide.minX();
  if (std::abs(guide.maxX() - right) > pixel) extent.upperBound = guide.maxX();
  return extent;
}

void UICollectionViewListCell::layoutSubviews() {
  // Comes first because placeAccessories reads the background configuration. The base class comes
  // last, when the content view has its frame and the guide its constants.
  updateConfigurationIfNeeded();
  placeAccessories();
  placeSeparatorGuide();
  UICollectionViewCell::layoutSubviews();
}

}
