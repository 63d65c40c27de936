/*
 * Shows one accessory of a row as a label or a symbol and turns touches on it into changes of the
 * collection view. The cell passes the state of its row to update(), which repaints through show()
 * when something differs. Taps and drags look up the cell and the collection view at that moment,
 * so nothing about the position is stored that could become outdated.
 */
#include "Platform/UIKit/Collections/CellAccessoryView.h"

#include <algorithm>
#include <numbers>
#include <utility>

#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit {

void CellAccessoryView::init(const UICellAccessory& accessory) {
  UIControl::init(CGRect());
  accessory_ = accessory;
  setHidden(accessory.options.isHidden);
  constexpr CGFloat beyond = -12;  // signs are small, fingers aren't
  setHitTestInsets({beyond, beyond, beyond, beyond});
  bool isButton = accessory.kind == Kind::delete_ || accessory.kind == Kind::outlineDisclosure;
  // The other kinds let touches through to the row beneath them.
  setUserInteractionEnabled(isButton || accessory.kind == Kind::reorder);
  if (isButton) addTarget(TargetAction(this, &CellAccessoryView::tapped), Event::touchUpInside);
  if (accessory.kind == Kind::reorder)
    addGestureRecognizer(make<UIPanGestureRecognizer>(TargetAction(this, &CellAccessoryView::dragged)));
  // The type chosen here decides the way through show(), which treats a label apart and takes all
  // else for an image view. So this has to come before the first show().
  sign_ = accessory.kind == Kind::label ? Ref<UIView>(make<UILabel>()) : make<UIImageView>();
  addSubview(sign_);
  show();
}

bool CellAccessoryView::isLeading() const {
  return accessory_.kind == Kind::delete_ || accessory_.kind == Kind::multiselect;
}

void CellAccessoryView::update(const Row& row) {
  // Stores the new state and compares the old one with it, so an equal state costs no new image.
  if (std::exchange(row_, row) != row) show();
}
void CellAccessoryView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIControl::traitCollectionDidChange(previous);
  show();
  if (auto cell = superview()) cell->setNeedsLayout();  // it may be larger now
}

void CellAccessoryView::show() {
  auto& [tintColor, font, isHidden] = accessory_.options;
  auto body = UIFont::preferredFont(UIFontTextStyle::body, traitCollection());
  // On a row filled with the tint the usual colours would be hard to see. A tint of the
  // accessory's own still goes first.
  auto onRow = [&](const Ref<UIColor>& usual) { return row_.isFilled ? UIColor::white() : usual; };
  if (auto label = as<UILabel>(sign_)) {
    label->setText(accessory_.text);
    label->setFont(font ? font->adjusted(traitCollection()) : body);
    label->setTextColor(tintColor ? tintColor : onRow(UIColor::secondaryLabel()));
    return;
  }
  auto paint = [&](const std::string& symbol, const Ref<UIColor>& usualColor, CGFloat size, bool isOnDisc = false) {
    auto color = tintColor ? tintColor : usualColor;
    constexpr CGFloat greatest = 26;  // beyond that, texts need the room
    // With a body text of 17 points a chevron gets 17 * 0.8 = 13.6. At 40 points the limit
    // applies, and a button gets 26 * 1.2 = 31.2.
    UIImageSymbolConfiguration look{.pointSize = std::min(body->pointSize(), greatest) * size,
                                    .weight = UIFontWeight::semibold};
    // The first colour is for the sign, the second for the disc beneath it.
    if (isOnDisc) look.paletteColors = {UIColor::white(), color};
    sign_->setTintColor(color);
    as<UIImageView>(sign_)->setImage(UIImage::systemNamed(symbol, look));
  };
  constexpr CGFloat chevronSize = 0.8, buttonSize = 1.2;
  switch (accessory_.kind) {
    case Kind::disclosureIndicator:
      return paint("chevron.forward", onRow(UIColor::tertiaryLabel()), chevronSize);
    case Kind::outlineDisclosure: {
      paint("chevron.forward", onRow(UIColor::tintColor()), chevronSize);
      // One without colour still shows itself to who points at its row, and beside a closed group, which would be lost.
      const bool hasColor = !tintColor || tintColor->cgColor(traitCollection()).alpha > 0;
      const bool isSeen = hasColor || row_.isUnderPointer || !row_.isExpanded;
      // Replaces the transparent tint that paint() has just set, so it has to come after it.
      if (!hasColor && isSeen) sign_->setTintColor(onRow(UIColor::secondaryLabel()));
      // While the sign can't be seen it has no label either.
      setAccessibilityLabel(isSeen ? std::optional(systemText(row_.isExpanded ? "Collapse" : "Expand")) : std::nullopt);
      auto quarter = std::numbers::pi / 2;
      // An open group points down. The chevron points right or, from right to left, left, so the
      // quarter turn needs the opposite direction there.
      auto angle = !row_.isExpanded ? 0 : isRightToLeft() ? -quarter : quarter;
      return sign_->setTransform(CGAffineTransform::rotation(angle));
    }
    case Kind::delete_:
      setAccessibilityLabel(systemText("Delete"));
      return paint("minus.circle.fill", UIColor::systemRed(), buttonSize, true);
    case Kind::reorder:
      return paint("line.3.horizontal", UIColor::tertiaryLabel(), 1);
    case Kind::multiselect:
      return row_.isSelected ? paint("checkmark.circle.fill", UIColor::tintColor(), buttonSize, true)
                             : paint("circle", UIColor::tertiaryLabel(), buttonSize);
    // Labels have returned above; the case completes the switch.
    case Kind::label:
      return;
  }
}

std::optional<std::string> CellAccessoryView::accessibilityHint() const {
  return accessory_.kind == Kind::delete_ ? std::optional(nameOnScreen(superview())) : std::nullopt;
}

CGSize CellAccessoryView::sizeThatFits(CGSize size) const { return sign_->sizeThatFits(size); }
void CellAccessoryView::layoutSubviews() {
  UIControl::layoutSubviews();
  // Bounds and centre instead of the frame, because the sign may be rotated, and a frame isn't
  // reliable under a transform.
  sign_->setBounds({{}, bounds().size});
  sign_->setCenter({bounds().midX(), bounds().midY()});
}

void CellAccessoryView::tapped() {
  // A handler of the accessory's own replaces what follows entirely.
  if (accessory_.actionHandler) return accessory_.actionHandler();
  auto cell = nearest<UICollectionViewCell>(*this);
  auto view = nearest<UICollectionView>(*this);
  // A cell that is leaving may have no path any more; then the tap does nothing.
  auto path = cell && view ? view->indexPath(*cell) : std::nullopt;
  if (!path) return;
  if (accessory_.kind == Kind::delete_) {
    // Doesn't delete yet, but shows the actions of the row, where the deletion can be chosen.
    view->revealSwipeActions(*path, false);
  } else if (auto source = view->dataSource()) {
    // A copy is changed, since update() compares with row_ and would see no difference if that
    // were changed directly.
    auto row = row_;
    row.isExpanded = !row.isExpanded;
    animate(0.3, [&] { update(row); });
    // update() has run within animate() by now, so row_ already holds the new state.
    source->setExpanded(*path, row_.isExpanded);
  }
}

void CellAccessoryView::dragged(UIPanGestureRecognizer* pan) {
  using State = UIGestureRecognizer::State;
  auto cell = nearest<UICollectionViewCell>(*this);
  auto view = nearest<UICollectionView>(*this);
  if (!cell || !view) return;
  auto path = view->indexPath(*cell);
  // A move needs a path just to begin. Later steps go by the finger's location in the collection
  // view, whose coordinates stay the same while the cell moves.
  if (pan->state() == State::began && path) view->beginMove(*path);
  if (pan->state() == State::changed) view->continueMove(pan->location(view.get()));
  // A cancelled drag has to end the move too, or the collection view would remain in it.
  if (pan->state() == State::ended || pan->state() == State::cancelled) view->endMove();
}

}
