#include "Platform/UIKit/Collections/CollectionRowPan.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/CADisplayLink.h"
#include "Platform/UIKit/Collections/RowActionsView.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit {

namespace {
// Rows show what lies behind them. One that passes over others brings that along, and throws a shadow on them.
Ref<UIView> makePlate(const UICollectionViewCell& row) {
  const auto plate = make<UIView>(row.bounds());
  plate->setUserInteractionEnabled(false);
  plate->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth | UIView::AutoresizingMask::flexibleHeight);
  plate->setBackgroundColor(UIColor::systemBackground());
  for (auto behind = row.superview(); behind; behind = behind->superview()) {
    const auto color = behind->backgroundColor();
    if (!color || color->cgColor(behind->traitCollection()).alpha < 1) continue;
    plate->setBackgroundColor(color);
    break;
  }
  const auto layer = plate->layer();
  layer->setShadowOpacity(0.25);
  layer->setShadowRadius(8);
  layer->setShadowOffset({0, 2});
  return plate;
}
}

void CollectionRowPan::init(Weak<UICollectionView> page) {
  UIPanGestureRecognizer::init(TargetAction(this, &CollectionRowPan::panned));
  page_ = std::move(page);
}

bool CollectionRowPan::isSideways() const {
  const auto velocity = this->velocity(nullptr);
  return std::abs(velocity.x) > std::abs(velocity.y);
}
bool CollectionRowPan::revealsLeading(const UICollectionView& page) const {
  return (velocity(nullptr).x > 0) != page.isRightToLeft();
}

bool CollectionRowPan::isMove(const UIGestureRecognizer& of) const {
  const auto page = page_.lock();
  if (!page || isSideways()) return false;
  const auto path = page->itemHit(of.location(page.get()));
  const auto source = page->dataSource();
  return path && source && page->traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac &&
         source->canMoveItemAt(*path);
}

bool CollectionRowPan::isWanted() const {
  const auto page = page_.lock();
  if (!page || !isSideways()) return isMove(*this);
  const auto path = onlyCloses_ ? std::nullopt : page->itemHit(location(page.get()));
  if (!path) return false;
  const auto actions = page->collectionViewLayout()->swipeActions(*path, revealsLeading(*page));
  return actions && !actions->actions.empty();
}

void CollectionRowPan::touchesBegan(UITouch& touch, UIEvent& event) {
  onlyCloses_ = isOpen();
  const auto touched = touch.view();
  if (isOpen() && !(touched && actions_->contains(*touched))) close();  // a button elsewhere takes the touch for itself
  UIPanGestureRecognizer::touchesBegan(touch, event);
}

void CollectionRowPan::panned() {
  const auto page = page_.lock();
  if (!page) return;
  if (movedRow_) {
    if (state() == State::changed) continueMove(location(page.get()));
    if (state() == State::ended || state() == State::cancelled) endMove();
    return;
  }
  if (state() == State::changed) return follow(translation(nullptr).x);
  if (state() == State::ended || state() == State::cancelled) return letGo();
  const auto path = page->itemHit(location(page.get()));
  if (!path) return;
  if (isSideways()) {
    layOutActions(*path, revealsLeading(*page));
  } else {
    beginMove(*path);
  }
}

// Actions.

bool CollectionRowPan::isOpen(const UICollectionReusableView& row) const { return openRow_.get() == &row; }

bool CollectionRowPan::revealActions(const IndexPath& indexPath, bool leading) {
  if (!layOutActions(indexPath, leading)) return false;
  pullAsideAnimated(openBy_);
  auto& focus = KeyboardFocus::shared();
  const auto pressed = as<UIView>(focus.element());  // it goes out of sight
  if (pressed && openRow_->contains(*pressed)) focus.set(actions_->subviews().front());
  return true;
}

bool CollectionRowPan::layOutActions(const IndexPath& indexPath, bool leading) {
  const auto page = page_.lock();
  const auto name = page ? nameOnScreen(page->cellForItem(indexPath)) : "";  // asks the delegate, who may change rows
  close();
  const auto configuration = page ? page->collectionViewLayout()->swipeActions(indexPath, leading) : std::nullopt;
  const auto cell = page ? page->cellForItem(indexPath) : nullptr;
  if (!configuration || configuration->actions.empty() || !cell) return false;
  openRow_ = cell;
  actions_ = make<RowActionsView>(*configuration, name, weakly(this, &CollectionRowPan::perform));
  page->insertSubviewBelow(actions_, *cell);
  const auto length = std::min(actions_->lengthFitting(), cell->bounds().width());
  pulledBy_ = 0;
  openBy_ = leading != page->isRightToLeft() ? length : -length;
  placeActions();
  return true;
}

void CollectionRowPan::placeActions() {
  if (!isOpen()) return;
  const auto row = openRow_->frame();
  const auto length = std::abs(openBy_);
  actions_->setFrame({openBy_ > 0 ? row.minX() - length : row.maxX(), row.minY(), length, row.height()});
}

// The row waits for what becomes of its item: it closes only if that stays. To delete one may take a while.
void CollectionRowPan::perform(const UIContextualAction& action) {
  const auto patience = action.style == UIContextualAction::Style::destructive ? 1 : 0.2;
  actions_->setUserInteractionEnabled(false);
  RunLoop::main().perform(weakly(this,
                                 [actions = actions_](CollectionRowPan& self) {
                                   if (self.actions_ == actions) self.close();
                                 }),
                          patience);
  if (const auto handler = action.handler) handler();
}

void CollectionRowPan::removeRow() {
  const auto row = std::exchange(openRow_, nullptr);
  const auto actions = std::exchange(actions_, nullptr);
  const auto place = row->layoutAttributes().frame;
  UIView::animate(
      0.3,
      [&] {
        row->setTransform(CGAffineTransform::translation(std::copysign(place.width(), openBy_), 0));
        actions->setTransform({});
        actions->setFrame({place.origin, {place.width(), 0}});
        actions->layoutIfNeeded();
      },
      [row, actions](bool) {
        row->setTransform({});
        actions->removeFromSuperview();
      });
}

void CollectionRowPan::close() {
  if (!isOpen()) return;
  pullAsideAnimated(0);
  openRow_ = nullptr;
  actions_ = nullptr;
}

void CollectionRowPan::closeAtOnce() {
  if (!isOpen()) return;
  pullAside(0);
  actions_->removeFromSuperview();
  openRow_ = nullptr;
  actions_ = nullptr;
}

void CollectionRowPan::follow(CGFloat by) {
  if (isOpen()) pullAside(openBy_ * std::clamp(by / openBy_, 0.0, 1.0));
}

void CollectionRowPan::letGo() {
  if (!isOpen()) return;
  constexpr double foresight = 0.2;
  const auto share = (pulledBy_ + velocity(nullptr).x * foresight) / openBy_;
  if (state() == State::cancelled || share < 0.5) return close();
  pullAsideAnimated(openBy_);
}

void CollectionRowPan::pullAside(CGFloat by) {
  pulledBy_ = by;
  for (const auto& view : std::initializer_list<Ref<UIView>>{openRow_, actions_})
    view->setTransform(CGAffineTransform::translation(by, 0));
}

void CollectionRowPan::pullAsideAnimated(CGFloat by) {
  UIView::animate(
      0.3, [&] { pullAside(by); },
      [by, actions = actions_](bool) {
        if (by == 0) actions->removeFromSuperview();
      });
}

// Moves.

bool CollectionRowPan::beginMove(const IndexPath& indexPath) {
  const auto page = page_.lock();
  const auto source = page ? page->dataSource() : nullptr;
  const auto cell = page ? page->cellForItem(indexPath) : nullptr;
  if (movedRow_ || !cell || !source || !source->canMoveItemAt(indexPath)) return false;
  close();
  movedRow_ = cell;
  pointer_ = cell->superview()->convertTo(cell->center(), page.get());
  pointer_ = {pointer_.x - page->contentOffset().x, pointer_.y - page->contentOffset().y};
  page->bringSubviewToFront(*cell);
  plate_ = makePlate(*cell);
  cell->insertSubviewAt(plate_, 0);
  frames_ = make<CADisplayLink>(TargetAction(this, &CollectionRowPan::scrollAtEdges));
  return true;
}

void CollectionRowPan::continueMove(CGPoint to) {
  const auto page = movedRow_ ? page_.lock() : nullptr;
  if (!page) return;
  pointer_ = {to.x - page->contentOffset().x, to.y - page->contentOffset().y};
  placeRows();
}

void CollectionRowPan::placeRows() {
  const auto page = movedRow_ ? page_.lock() : nullptr;
  const auto from = page ? page->indexPath(*movedRow_) : std::nullopt;
  if (!from) return;
  movedRow_->setCenter({movedRow_->center().x, page->contentOffset().y + pointer_.y});
  const auto target = dropTarget(*page, *from);
  const auto moved = movedRow_->layoutAttributes().frame;
  const auto place = [&] {
    for (const auto& row : page->visibleCells()) {
      const auto path = page->indexPath(*row);
      auto frame = row->layoutAttributes().frame;
      if (!path || path == from || path->section() != from->section() || frame.minX() != moved.minX()) continue;
      if (*from < *path && *path <= target) frame.origin.y -= moved.height();
      if (target <= *path && *path < *from) frame.origin.y += moved.height();
      row->setFrame(frame);
    }
  };
  if (std::exchange(target_, target) == target) {
    UIView::performWithoutAnimation(place);  // of what has come into sight
  } else {
    UIView::animate(0.2, place);
  }
}

// As far as the row's section goes: it may go nowhere else.
void CollectionRowPan::scrollAtEdges(CADisplayLink* link) {
  constexpr CGFloat edge = 60, fastest = 900;  // points a second
  const auto page = page_.lock();
  const auto from = page && movedRow_ ? page->indexPath(*movedRow_) : std::nullopt;
  if (!from) return;
  const auto first = page->layoutAttributesForItem({0, from->section()});
  const auto last = page->layoutAttributesForItem({page->numberOfItems(from->section()) - 1, from->section()});
  if (!first || !last) return;
  const auto inset = page->adjustedContentInset();
  const auto above = page->bounds().minY() + inset.top - first->frame.minY();
  const auto below = last->frame.maxY() - page->bounds().maxY() + inset.bottom;
  const auto beyond = [](CGFloat distance) { return std::clamp((edge - distance) / edge, 0.0, 1.0); };
  const auto speed = beyond(page->bounds().height() - inset.bottom - pointer_.y) - beyond(pointer_.y - inset.top);
  const auto way = std::clamp(speed * fastest * (link->targetTimestamp() - link->timestamp()), std::min(-above, 0.0),
                              std::max(below, 0.0));
  if (way != 0) page->scrollBy({0, way});
}

void CollectionRowPan::endMove() {
  const auto cell = std::exchange(movedRow_, nullptr);
  const auto plate = std::exchange(plate_, nullptr);
  if (frames_) std::exchange(frames_, nullptr)->invalidate();
  target_.reset();
  const auto page = page_.lock();
  const auto from = cell && page ? page->indexPath(*cell) : std::nullopt;
  if (!from) {  // it has gone meanwhile
    if (plate) plate->removeFromSuperview();
    return;
  }
  const auto target = dropTarget(*page, *from);
  const auto source = page->dataSource();
  if (target != *from && source) source->moveItem(*from, target);
  UIView::animate(
      0.3,
      [&] {
        for (const auto& row : page->visibleCells()) row->setFrame(row->layoutAttributes().frame);
      },
      [plate](bool) { plate->removeFromSuperview(); });
  page->setNeedsLayout();  // the row may lie out of sight
}

// Where the displayed item is whose place is nearest to the pointer.
IndexPath CollectionRowPan::dropTarget(UICollectionView& page, const IndexPath& from) const {
  const auto y = page.contentOffset().y + pointer_.y;
  auto target = from;
  auto least = std::numeric_limits<CGFloat>::max();
  for (const auto& cell : page.visibleCells()) {
    const auto path = page.indexPath(*cell);
    const auto frame = cell->layoutAttributes().frame;
    const auto distance = std::max({frame.minY() - y, y - frame.maxY(), 0.0});
    const bool isNearer = distance < least || (distance == least && path == from);
    if (!path || !isNearer) continue;
    target = *path;
    least = distance;
  }
  if (const auto receiver = page.collectionDelegate()) target = receiver->targetIndexPathForMove(page, from, target);
  const bool isThere =
      target.section() == from.section() && target.item() >= 0 && target.item() < page.numberOfItems(target.section());
  return isThere ? target : from;
}

}
