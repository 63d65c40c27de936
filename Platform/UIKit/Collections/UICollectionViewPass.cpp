// The pass: brings the views in line with data and layout, and keeps the order of all messages. Whoever asks for
// changes meanwhile waits for its end.
#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/UIKit/Collections/CollectionPart.h"
#include "Platform/UIKit/Collections/CollectionRowPan.h"
#include "Platform/UIKit/Collections/CollectionStripView.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Layout/LayoutPass.h"

namespace CorvinaKit {

namespace {
constexpr double updateDuration = 0.3, fadeDuration = 0.15;

// Answers how far the page has moved: a shorter one keeps its end in sight.
CGFloat takeContentSize(UIScrollView& page, CGSize content) {
  const auto before = page.contentOffset().y;
  if (page.contentSize() != content) page.setContentSize(content);
  return page.contentOffset().y - before;
}
}

void UICollectionView::layoutSubviews() {
  UIScrollView::layoutSubviews();
  if (isPassing_) return whenNoPassRuns([this] { setNeedsLayout(); });  // asked for while a strip shows its cells
  if (!bounds().isEmpty()) {
    performWithoutAnimation([this] {
      layOutBackground();
      isPassing_ = true;
      hasMadeViews_ = false;
      const auto before = lastSeen_.minY();
      prepareLayout();
      bringInLine(std::nullopt);
      ready_.makeAhead({visibleRect(), bounds().minY() - before, hasNewLayout_, hasMadeViews_});
      isPassing_ = false;
    });
  }
  rowPan_->placeRows();
  animatesUpdate_ = false;
  followed_ = 0;
  for (auto& completion : std::exchange(completions_, {})) completion();
  runWaitingChanges();
}

void UICollectionView::showStrip(CollectionStripView& strip) {
  if (isPassing_ || !layout_->isValid()) return setNeedsLayout();
  performWithoutAnimation([&] {
    isPassing_ = true;
    hasNewLayout_ = false;
    bringInLine(strip.section());
    followed_ = 0;
    isPassing_ = false;
  });
  runWaitingChanges();
}

void UICollectionView::whenNoPassRuns(Block change) {
  if (isPassing_) {
    waitingChanges_.push_back(std::move(change));
  } else {
    change();
  }
}
void UICollectionView::runWaitingChanges() {
  while (!waitingChanges_.empty() && !isPassing_) {
    auto change = std::move(waitingChanges_.front());
    waitingChanges_.pop_front();
    change();
  }
}

// It may change the margins or ask for a reload; both count at once.
void UICollectionView::layOutBackground() {
  if (!backgroundView_) return;
  if (backgroundView_->frame() != bounds()) backgroundView_->setFrame(bounds());
  LayoutPass::run(*backgroundView_);
}

void UICollectionView::prepareLayout() {
  auto margins = layoutMargins();
  Preparation now{bounds().width(), margins.left, margins.right, traitCollection()};
  now.traits.layoutDirection = effectiveUserInterfaceLayoutDirection();
  auto changedTraits = preparation_ ? preparation_->traits.differences(now.traits) : 0;
  bool hasNewSize = preparation_ && (preparation_->width != now.width || preparation_->leftMargin != now.leftMargin ||
                                     preparation_->rightMargin != now.rightMargin);
  const bool changedSizes = hasNewSize || changedTraits & UITrait::preferredContentSizeCategory;
  if (changedSizes) layout_->doubtHeights();
  if (!changedSizes && reading_ && reading_->offset != contentOffset().y) reading_.reset();
  const bool mayHidePart = bounds().height() != lastSeen_.height() && partPointedAt();
  if (changedSizes || mayHidePart) anchor_ = anchorOfResizedPage();
  bool isOutdated = !preparation_ || hasNewSize || changedTraits;
  hasNewLayout_ = isOutdated || !layout_->isValid();
  if (hasNewLayout_) {
    ready_.recycleAll();
    if (isOutdated) closeSwipeActions();
    preparation_ = std::move(now);
    layout_->prepareAgain(isOutdated);
    for (auto& strip : strips_) strip->setNeedsReport(true);
  }
  holdAnchor();
  if (changedSizes && reading_ && reading_->isPointedAt()) showSideways(reading_->anchor.element);
  followed_ += takeContentSize(*this, layout_->contentSize());
}

CGRect UICollectionView::visibleRect() const { return bounds().inset(visibleRectEdgeInsets_); }

void UICollectionView::bringInLine(std::optional<NSInteger> strip) {
  std::vector<Shown> made;
  auto elements = findAndMake(strip, made);
  followed_ += takeContentSize(*this, layout_->contentSize());
  replaceDisplayed(elements, strip, made);
  if (!strip) {
    anchor_.reset();
    lastSeen_ = bounds();
    lastInSight_ = inSight();
    lastTopOfReader_ = topOfReader();
    if (reading_) reading_->offset = contentOffset().y;
  }
  auto ended = std::exchange(ending_, {});
  if (std::exchange(animatesUpdate_, false)) {
    animateUpdate(std::move(ended));
  } else {
    placeDisplayed();
    for (auto& shown : displayed_)
      if (!shown.isDisplayed) display(shown);
    endDisplaying(ended, !hasNewLayout_);
  }
  reportStrips();
}

// What the layout wants to be seen. Views that are missing are made, those with an estimated height are asked for it;
// any other answer than the estimate starts the search again, so what is pushed out of sight is never made.
std::vector<UICollectionViewLayoutAttributes> UICollectionView::findAndMake(std::optional<NSInteger> strip,
                                                                            std::vector<Shown>& made) {
  auto find = [&] {
    auto elements =
        strip ? layout_->visibleElementsInStrip(*strip, visibleRect()) : layout_->visibleElements(visibleRect());
    std::erase_if(elements, [&](const Attributes& each) { return wasJumpedOver(each); });
    if (!strip) addMovedRow(elements);
    return elements;
  };
  std::vector<const UIView*> asked;
  auto elements = find();
  if (!strip && !anchor_) anchor_ = anchor(elements);
  for (std::size_t i = 0; i < elements.size();) {
    auto attributes = elements[i++];
    auto* shown = shownAt(attributes, displayed_);
    if (!shown) shown = shownAt(attributes, made);
    if (!shown) {
      auto view = ready_.take(attributes);
      if (view) {
        join(view, attributes);
        if (const auto cell = as<UICollectionViewCell>(view)) setState(*cell, attributes.indexPath);
      } else {
        view = makeView(attributes);
        hasMadeViews_ = true;
      }
      shown = &made.emplace_back(Shown{attributes, std::move(view)});
      // An old answer may be out of date: what is out of sight changes without a word.
      attributes.sizesItself |= layout_->doubtHeight(attributes);
    }
    auto* view = shown->view.get();
    if (!attributes.sizesItself || !view || std::ranges::find(asked, view) != asked.end()) continue;
    asked.push_back(view);
    if (!askForHeight(*view, attributes)) continue;
    if (strip) {
      setNeedsLayout();  // what lies below the strip may have moved, too
    } else {
      holdAnchor();
    }
    elements = find();
    i = 0;
  }
  return elements;
}

// Beyond the edge, views are kept that were there, and made again if their data has changed. After a jump there may be
// room for a hundred others.
bool UICollectionView::wasJumpedOver(const Attributes& element) {
  const auto start = element.frame.minY(), end = element.frame.maxY();
  const bool isAbove = start < bounds().minY() && end <= bounds().minY();
  const bool isBelow = start >= bounds().maxY() && end > bounds().maxY();
  return (isAbove || isBelow) && visibleRectEdgeInsets_ != UIEdgeInsets{} && !shownAt(element, displayed_) &&
         !shownAt(element, ending_);
}

// It enters the window when it comes into sight: whatever begins when a view is shown waits until then.
UICollectionView::View UICollectionView::makeOutOfSight(const Attributes& attributes) {
  if (shownAt(attributes, displayed_)) return nullptr;
  isMakingAhead_ = true;
  const auto view = makeView(attributes);
  isMakingAhead_ = false;
  const auto cell = as<UICollectionViewCell>(view);
  if (const auto receiver = collectionDelegate(); receiver && cell)
    receiver->didMakeAhead(*this, cell, attributes.indexPath);
  return view;
}

// It is seen wherever it is taken, though its place may lie out of sight.
void UICollectionView::addMovedRow(std::vector<Attributes>& elements) const {
  const auto row = rowPan_->movedRow();
  const auto path = row ? indexPath(*row) : std::nullopt;
  const auto place = path ? layout_->layoutAttributesForItem(*path) : std::nullopt;
  const bool isOutOfSight = place && !place->frame.intersects(visibleRect());
  if (isOutOfSight)
    elements.insert(place->frame.minY() < visibleRect().minY() ? elements.begin() : elements.end(), *place);
}

bool UICollectionView::askForHeight(UICollectionReusableView& view, const Attributes& attributes) {
  auto keep = strong(&view);
  measuredView_ = &view;
  auto here = attributes;
  if (animatesUpdate_) here.frame.origin = view.layoutAttributes().frame.origin;  // it still has to go there
  view.place(here);
  LayoutPass::run(view);
  auto answer = attributes;
  answer.frame.size.height = view.preferredLayoutAttributesFitting(attributes).frame.height();
  measuredView_ = nullptr;
  return layout_->takePreferredAttributes(answer);
}

// The topmost element that was and still is in sight. After a jump or with new data: that is in sight now.
std::optional<UICollectionView::Anchor> UICollectionView::anchor(const std::vector<Attributes>& elements) const {
  auto at = [&](const Attributes& element, const CGRect& seen) -> std::optional<Anchor> {
    if (element.representedElementCategory == Attributes::Category::decorationView || element.hangsOnItem)
      return std::nullopt;
    const auto place = placeOf(element);  // a strip's cells may lie anywhere sideways
    const bool isInSight = place && place->maxY() > seen.minY() && place->minY() < seen.maxY();
    return isInSight ? std::optional(Anchor{element, 0, place->minY()}) : std::nullopt;
  };
  if (const auto aim = scrollTarget_ ? layout_->layoutAttributesForItem(*scrollTarget_) : std::nullopt)
    return at(*aim, bounds());
  const auto stillSeen = lastSeen_.intersection(bounds());
  if (!hasNewLayout_)
    for (auto& shown : displayed_)
      if (const auto found = at(shown.attributes, stillSeen)) return found;
  for (auto& element : elements)
    if (const auto found = at(element, bounds())) return found;
  return std::nullopt;
}

CGRect UICollectionView::inSight() const {
  auto covered = adjustedContentInset();
  covered.top -= shrinkingInset();
  return bounds().inset(covered);
}
std::optional<CGFloat> UICollectionView::topOfReader() const {
  return distanceFromTop() > 0 ? std::optional(inSight().minY()) : std::nullopt;
}

// Everything may get another height, or something else above it: of what is being read, the same part stays at the top.
std::optional<UICollectionView::Anchor> UICollectionView::anchorOfReader(std::optional<CGFloat> top) const {
  if (!top) return std::nullopt;
  for (auto& shown : displayed_) {
    auto& attributes = shown.attributes;
    auto& frame = attributes.frame;
    const auto isCell = attributes.representedElementCategory == Attributes::Category::cell;
    const auto isWholeHeader = attributes.representedElementCategory == Attributes::Category::supplementaryView &&
                               !attributes.hangsOnItem && frame.minY() > *top;  // others may be pinned
    if (!(isCell || isWholeHeader) || frame.maxY() <= *top) continue;
    const auto part = frame.minY() < *top ? (*top - frame.minY()) / frame.height() : 0;
    return Anchor{attributes, part, frame.minY() + part * frame.height()};
  }
  return std::nullopt;
}

Ref<CollectionPart> UICollectionView::partPointedAt() const {
  for (auto& each : parts_)
    if (const auto part = each.lock(); part && part->pointedAt()) return part;
  return nullptr;
}
std::optional<UICollectionView::Reading> UICollectionView::readingOf(const CollectionPart& part) const {
  const auto* shown = displayed(part.place());
  const auto frame = shown ? shown->attributes.frame : CGRect();
  const bool isCell = part.place().representedElementCategory == Attributes::Category::cell;
  if (frame.height() <= 0 || (!isCell && frame.minY() <= lastInSight_.minY())) return std::nullopt;  // it may be pinned
  const auto place = part.pointedAt()->offsetBy(0, frame.minY());
  if (place.maxY() < lastInSight_.minY() || place.minY() > lastInSight_.maxY()) return std::nullopt;
  const auto y = place.midY();
  const double isNearEnd = y > frame.midY();  // what stands there stays as far from the end of a longer row
  const Anchor anchor{shown->attributes, isNearEnd, y, y - (isNearEnd ? frame.maxY() : frame.minY())};
  const auto above = y - std::max(frame.minY(), lastInSight_.minY());
  const auto under = std::min(frame.maxY(), lastInSight_.maxY()) - y;
  return Reading{anchor, y - lastInSight_.minY(), contentOffset().y, std::max(above, 0.0), std::max(under, 0.0)};
}

void UICollectionView::rememberReading() {
  if (reading_) return;
  if (const auto part = partPointedAt()) reading_ = readingOf(*part);
  const auto anchor = reading_ ? std::nullopt : anchorOfReader(lastTopOfReader_);
  if (anchor) reading_ = Reading{*anchor, anchor->y - *lastTopOfReader_, contentOffset().y};
}

// It stands as far below the bars as before, whose height may have changed, too. A page that is turned back before
// anyone has scrolled stands where it stood.
std::optional<UICollectionView::Anchor> UICollectionView::anchorOfResizedPage() {
  rememberReading();
  if (!reading_) return std::nullopt;
  auto anchor = reading_->anchor;
  const auto seen = inSight();
  anchor.y = seen.minY() + reading_->below;
  if (reading_->isPointedAt())
    anchor.y = std::clamp(anchor.y, std::min(seen.minY() + reading_->above, seen.midY()),
                          std::max(seen.maxY() - reading_->under, seen.midY()));
  return anchor;
}

void UICollectionView::showSideways(const Attributes& element) {
  const auto strip = element.scrollsSideways ? layout_->strip(element.indexPath.section()) : std::nullopt;
  const auto place = strip ? placeOf(element) : std::nullopt;
  if (!place) return;
  const auto start = strip->offset.x, end = start + strip->frame.width();
  if (place->minX() < start || place->maxX() > end) scrollSideways(element.indexPath, ScrollPosition::left, false);
}

std::optional<CGRect> UICollectionView::placeOf(const Attributes& element) const {
  const auto place = element.representedElementCategory == Attributes::Category::cell
                         ? layout_->layoutAttributesForItem(element.indexPath)
                         : layout_->layoutAttributesForSupplementaryElement(element.representedElementKind.value_or(""),
                                                                            element.indexPath);
  return place ? std::optional(place->frame) : std::nullopt;
}

void UICollectionView::holdAnchor() {
  const auto place = anchor_ ? placeOf(anchor_->element) : std::nullopt;
  if (!place) return;
  constexpr double rest = 1e-6;  // of a calculation
  const auto y = anchor_->pointIn(*place), down = y - anchor_->y;
  if (std::abs(down) < rest) return;
  anchor_->y = y;
  const auto before = contentOffset().y;
  followContent(down, layout_->contentSize());
  followed_ += contentOffset().y - before;
}

// Both lists are in layout order, so the next one wanted is usually the one after the last one found.
UICollectionView::Shown* UICollectionView::shownAt(const Attributes& place, std::vector<Shown>& in) {
  for (std::size_t i = 0; i < in.size(); i++) {
    auto& shown = in[(searchStart_ + i) % in.size()];
    if (!shown.attributes.isSameElement(place)) continue;
    searchStart_ += i + 1;
    return &shown;
  }
  return nullptr;
}

void UICollectionView::replaceDisplayed(const std::vector<Attributes>& elements, std::optional<NSInteger> strip,
                                        std::vector<Shown>& made) {
  std::vector<Shown> next;
  for (auto& attributes : elements) {
    auto* shown = shownAt(attributes, displayed_);
    if (!shown) shown = shownAt(attributes, made);
    shown->isWanted = true;
    next.push_back({attributes, shown->view, shown->isDisplayed});
  }
  for (auto& shown : made)
    if (!shown.isWanted && shown.view) recycle(shown.view);

  // Of a strip only its own part is replaced.
  std::vector<Shown> before, after;
  for (auto& shown : displayed_) {
    auto section = shown.attributes.indexPath.section();
    if (strip && !(shown.attributes.scrollsSideways && section == *strip)) {
      bool isBefore = section == *strip ? after.empty() && next.empty() : section < *strip;
      (isBefore ? before : after).push_back(std::move(shown));
    } else if (!shown.isWanted) {
      ending_.push_back(std::move(shown));
    }
  }
  displayed_ = std::move(before);
  for (auto* part : {&next, &after}) std::ranges::move(*part, std::back_inserter(displayed_));
}

void UICollectionView::placeDisplayed() {
  for (auto& strip : strips_)
    if (auto place = layout_->strip(strip->section())) strip->take(*place);
  for (auto& shown : displayed_) {
    if (!shown.view || !shown.isDisplayed) continue;
    const auto& attributes = shown.attributes;
    const auto& view = shown.view;
    auto& old = view->layoutAttributes();
    if (old.scrollsSideways != attributes.scrollsSideways || old.zIndex != attributes.zIndex)
      insertInOrder(*containerFor(attributes), view, attributes);
    view->place(attributes);
  }
  rowPan_->placeActions();
}

void UICollectionView::display(Shown& shown) {
  shown.isDisplayed = true;
  if (!shown.view) return;
  const auto& attributes = shown.attributes;
  const auto view = shown.view;
  view->place(attributes);
  if (auto receiver = collectionDelegate()) {
    if (auto cell = as<UICollectionViewCell>(view)) {
      receiver->willDisplay(*this, cell, attributes.indexPath);
    } else {
      receiver->willDisplaySupplementaryView(*this, view, *attributes.representedElementKind, attributes.indexPath);
    }
  }
  LayoutPass::run(*view);
}

void UICollectionView::endDisplaying(const std::vector<Shown>& ended, bool mayComeBack) {
  for (auto& shown : ended) {
    if (!shown.view) continue;
    auto cell = as<UICollectionViewCell>(shown.view);
    auto receiver = collectionDelegate();
    if (cell && receiver) receiver->didEndDisplaying(*this, cell, shown.attributes.indexPath);
    if (mayComeBack) {
      takeOut(shown.view);
      ready_.keep(shown.view);
    } else {
      recycle(shown.view);
    }
  }
  dropStrips();
}

// The pass itself places everything at once.
static void animateInPass(double duration, double delay, const Block& changes, UIView::Completion completion = {}) {
  UIView::setAnimationsEnabled(true);
  UIView::animate(duration, delay, 0, changes, std::move(completion));
  UIView::setAnimationsEnabled(false);
}

// What stays moves to its new place, also into sight and out of it. What goes has faded before others take its place,
// and what is new appears when they have made room.
void UICollectionView::animateUpdate(std::vector<Shown> ended) {
  if (followed_ != 0) startWhereSeen(ended);
  std::vector<CGFloat> alphas;
  for (auto& shown : ended) alphas.push_back(shown.view ? shown.view->alpha() : 1);
  auto end = weakly(this, [ended, alphas](UICollectionView& self) {
    for (std::size_t i = 0; i < ended.size(); i++)
      if (ended[i].view) ended[i].view->setAlpha(alphas[i]);
    self.endDisplaying(ended, false);
  });
  animateInPass(fadeDuration, 0, [&] {
    for (auto& shown : ended) {
      const auto place = shown.isGone ? std::nullopt : placeOf(shown.attributes);
      if (place) {
        shown.attributes.frame = *place;
      } else if (shown.view) {
        shown.view->setAlpha(0);
      }
    }
  });
  animateInPass(
      updateDuration, 0,
      [&] {
        placeDisplayed();
        for (auto& shown : displayed_)  // what is inside moves along
          if (shown.view && shown.isDisplayed) shown.view->layoutIfNeeded();
        for (auto& shown : ended) {
          if (!shown.view) continue;
          if (rowPan_->isOpen(*shown.view)) shown.isGone ? rowPan_->removeRow() : closeSwipeActions();
          if (!shown.isGone) shown.view->place(shown.attributes);
        }
      },
      [end, completions = std::exchange(completions_, {})](bool) {
        end();
        for (auto& completion : completions) completion();
      });
  for (auto& shown : displayed_)
    if (!shown.isDisplayed) comeIn(shown);
}

// The page has gone along with its content, but nothing has moved on screen yet.
void UICollectionView::startWhereSeen(std::vector<Shown>& ended) {
  auto carryAlong = [this](UIView& view) { view.setFrame(view.frame().offsetBy(0, followed_)); };
  for (auto& strip : strips_) carryAlong(*strip);
  for (auto* views : {&displayed_, &ended})
    for (auto& shown : *views) {
      if (!shown.view || !shown.isDisplayed || shown.attributes.scrollsSideways) continue;
      carryAlong(*shown.view);
      shown.view->leavePlace();
    }
  rowPan_->placeActions();
}

void UICollectionView::comeIn(Shown& shown) {
  display(shown);
  if (!shown.view) return;
  const auto frame = shown.view->frame();
  if (const auto before = placeBeforeUpdate(shown.attributes)) {
    shown.view->setFrame({*before, frame.size});
    animateInPass(updateDuration, 0, [&] { shown.view->setFrame(frame); });
  } else {
    const auto alpha = shown.view->alpha();
    shown.view->setAlpha(0);
    animateInPass(fadeDuration, updateDuration - fadeDuration, [&] { shown.view->setAlpha(alpha); });
  }
}

// Strips.

void UICollectionView::dropStrips() {
  std::erase_if(strips_, [&](auto& strip) {
    auto place = layout_->strip(strip->section());
    if (!strip->content()->subviews().empty() || (place && place->frame.intersects(visibleRect()))) return false;
    strip->removeFromSuperview();
    return true;
  });
}

void UICollectionView::reportStrips() {
  for (auto& strip : std::vector(strips_)) {
    if (!strip->needsReport()) continue;
    strip->setNeedsReport(false);
    std::vector<Attributes> inside;
    for (auto& shown : displayed_) {
      auto& attributes = shown.attributes;
      if (attributes.scrollsSideways && attributes.indexPath.section() == strip->section())
        inside.push_back(attributes);
    }
    layout_->stripDidShow(strip->section(), inside);
  }
}

// A view may have another height now.
void UICollectionView::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  UIScrollView::subviewDidInvalidateIntrinsicContentSize(subview);
  if (&subview == measuredView_) return;
  for (auto& shown : displayed_)
    if (shown.view.get() == &subview && layout_->doubtHeight(shown.attributes)) setNeedsLayout();
}

}
