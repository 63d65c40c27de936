// The pass: brings the views in line with data and layout, and keeps the order of all messages. Whoever asks for
// changes meanwhile waits for its end.
#include <algorithm>
#include <utility>

#include "Platform/UIKit/Collections/CollectionStripView.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Layout/LayoutPass.h"

void UICollectionView::layoutSubviews() {
  UIScrollView::layoutSubviews();
  if (isPassing_) return whenNoPassRuns([this] { setNeedsLayout(); });  // asked for while a strip shows its cells
  if (!bounds().isEmpty()) {
    performWithoutAnimation([this] {
      layOutBackground();
      isPassing_ = true;
      prepareLayout();
      bringInLine(std::nullopt);
      isPassing_ = false;
    });
  }
  isGliding_ = false;
  for (auto& completion : std::exchange(completions_, {})) completion();
  runWaitingChanges();
}

void UICollectionView::showStrip(CollectionStripView& strip) {
  if (isPassing_ || !layout_->isValid()) return setNeedsLayout();
  performWithoutAnimation([&] {
    isPassing_ = true;
    bringInLine(strip.section());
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
  if (hasNewSize || changedTraits & UITrait::preferredContentSizeCategory) layout_->doubtHeights();
  bool isOutdated = !preparation_ || hasNewSize || changedTraits;
  hasNewLayout_ = isOutdated || !layout_->isValid();
  if (hasNewLayout_) {
    closeSwipeActions();
    preparation_ = std::move(now);
    layout_->prepareAgain(isOutdated);
    for (auto& strip : strips_) strip->setHasNews(true);
  }
  if (contentSize() != layout_->contentSize()) setContentSize(layout_->contentSize());
}

CGRect UICollectionView::visibleRect() const { return bounds().inset(visibleRectEdgeInsets_); }

void UICollectionView::bringInLine(std::optional<NSInteger> strip) {
  std::vector<Shown> made;
  auto elements = findAndMake(strip, made);
  if (contentSize() != layout_->contentSize()) setContentSize(layout_->contentSize());
  replaceDisplayed(elements, strip, made);
  auto ended = std::exchange(ending_, {});
  if (std::exchange(isGliding_, false)) {
    glide(std::move(ended));
  } else {
    placeDisplayed();
    for (auto& shown : displayed_)
      if (!shown.isDisplayed) display(shown);
    endDisplaying(ended);
  }
  reportStrips();
}

// What the layout wants to be seen. Views that are missing are made, those with an estimated height are asked for it;
// any other answer than the estimate starts the search again, so what is pushed out of sight is never made.
std::vector<UICollectionViewLayoutAttributes> UICollectionView::findAndMake(std::optional<NSInteger> strip,
                                                                            std::vector<Shown>& made) {
  auto find = [&] {
    return strip ? layout_->visibleElementsInStrip(*strip, visibleRect()) : layout_->visibleElements(visibleRect());
  };
  std::vector<const UIView*> asked;
  auto read = strip ? std::nullopt : itemBeingRead();
  auto elements = find();
  for (std::size_t i = 0; i < elements.size();) {
    auto attributes = elements[i++];
    auto* shown = shownAt(attributes, displayed_);
    if (!shown) shown = shownAt(attributes, made);
    if (!shown) {
      shown = &made.emplace_back(Shown{attributes, makeView(attributes)});
      // An old answer may be out of date: what is out of sight changes without a word.
      attributes.sizesItself |= layout_->doubtHeight(attributes);
    }
    auto* view = shown->view.get();
    if (!attributes.sizesItself || !view || std::ranges::find(asked, view) != asked.end()) continue;
    asked.push_back(view);
    bool comesInAbove = !strip && !shown->isDisplayed && liesAbove(read, attributes);
    auto oldLength = layout_->contentSize().height;
    if (!askForHeight(*view, attributes)) continue;
    if (strip) setNeedsLayout();  // what lies below the strip may have moved, too
    // What comes in above doesn't push away what is being read.
    auto growth = layout_->contentSize().height - oldLength;
    if (comesInAbove && growth != 0) {
      if (growth > 0) setContentSize(layout_->contentSize());  // else the page would rest beyond its old end
      followContent({0, growth});
    }
    elements = find();
    i = 0;
  }
  return elements;
}

bool UICollectionView::askForHeight(UICollectionReusableView& view, const Attributes& attributes) {
  auto keep = strong(&view);
  asked_ = &view;
  view.place(attributes);
  LayoutPass::run(view);
  auto answer = attributes;
  answer.frame.size.height = view.preferredLayoutAttributesFitting(attributes).frame.height();
  asked_ = nullptr;
  return layout_->takePreferredAttributes(answer);
}

// While the page only scrolls: the first item that was and still is in sight.
std::optional<IndexPath> UICollectionView::itemBeingRead() const {
  if (hasNewLayout_) return std::nullopt;
  for (auto& [attributes, view, isDisplayed, isWanted] : displayed_) {
    bool isCell = attributes.representedElementCategory == Attributes::Category::cell;
    if (isCell && attributes.frame.maxY() > bounds().minY() && attributes.frame.minY() < bounds().maxY())
      return attributes.indexPath;
  }
  return std::nullopt;
}

bool UICollectionView::liesAbove(const std::optional<IndexPath>& item, const Attributes& attributes) const {
  auto place = std::optional(attributes);
  if (attributes.representedElementCategory == Attributes::Category::supplementaryView)  // it may be pinned
    place = layout_->layoutAttributesForSupplementaryElement(*attributes.representedElementKind, attributes.indexPath);
  auto edge = contentOffset().y + adjustedContentInset().top;
  if (auto read = item ? layout_->layoutAttributesForItem(*item) : std::nullopt)
    edge = std::max(edge, read->frame.minY());
  return place && place->frame.minY() < edge;
}

// Both lists are in layout order, so the next one wanted is usually the one after the last one found.
UICollectionView::Shown* UICollectionView::shownAt(const Attributes& place, std::vector<Shown>& in) {
  for (std::size_t i = 0; i < in.size(); i++) {
    auto& shown = in[(searchStart_ + i) % in.size()];
    if (!isSamePlace(shown.attributes, place)) continue;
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
  for (auto& [attributes, view, isDisplayed, isWanted] : displayed_) {
    if (!view || !isDisplayed) continue;
    auto& old = view->layoutAttributes();
    if (old.scrollsSideways != attributes.scrollsSideways || old.zIndex != attributes.zIndex)
      insertInOrder(*containerFor(attributes), view, attributes);
    view->place(attributes);
  }
}

void UICollectionView::display(Shown& shown) {
  shown.isDisplayed = true;
  if (!shown.view) return;
  auto& [attributes, view, isDisplayed, isWanted] = shown;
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

void UICollectionView::endDisplaying(const std::vector<Shown>& ended) {
  for (auto& shown : ended) {
    if (!shown.view) continue;
    auto cell = as<UICollectionViewCell>(shown.view);
    auto receiver = collectionDelegate();
    if (cell && receiver) receiver->didEndDisplaying(*this, cell, shown.attributes.indexPath);
    recycle(shown.view);
  }
  dropStrips();
}

// What stays glides to its new place, what is new fades in, what goes fades out and ends after that.
void UICollectionView::glide(std::vector<Shown> ended) {
  constexpr double duration = 0.3;
  auto animate = [&](const Block& changes, Completion completion) {
    setAnimationsEnabled(true);
    UIView::animate(duration, changes, std::move(completion));
    setAnimationsEnabled(false);
  };
  std::vector<CGFloat> alphas;
  for (auto& shown : ended) alphas.push_back(shown.view ? shown.view->alpha() : 1);
  auto end = weakly(this, [ended, alphas](UICollectionView& self) {
    for (std::size_t i = 0; i < ended.size(); i++)
      if (ended[i].view) ended[i].view->setAlpha(alphas[i]);
    self.endDisplaying(ended);
  });
  animate(
      [&] {
        placeDisplayed();
        for (auto& shown : displayed_)  // what is inside moves along
          if (shown.view && shown.isDisplayed) shown.view->layoutIfNeeded();
        for (auto& shown : ended)
          if (shown.view) shown.view->setAlpha(0);
      },
      [end, completions = std::exchange(completions_, {})](bool) {
        end();
        for (auto& completion : completions) completion();
      });
  for (auto& shown : displayed_) {
    if (shown.isDisplayed) continue;
    display(shown);
    if (!shown.view) continue;
    auto alpha = shown.view->alpha();
    shown.view->setAlpha(0);
    animate([&] { shown.view->setAlpha(alpha); }, {});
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
    if (!strip->hasNews()) continue;
    strip->setHasNews(false);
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
  if (&subview == asked_) return;
  for (auto& shown : displayed_)
    if (shown.view.get() == &subview && layout_->doubtHeight(shown.attributes)) setNeedsLayout();
}
