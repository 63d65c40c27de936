// What a collection view knows and answers. The pass that shows its views has a file of its own.
#include "Platform/UIKit/Collections/UICollectionView.h"

#include <algorithm>
#include <utility>

#include "Platform/UIKit/Collections/CollectionRowPan.h"
#include "Platform/UIKit/Collections/CollectionStripView.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Layout/LayoutPass.h"

namespace CorvinaKit {

UICollectionView::UICollectionView() = default;
UICollectionView::~UICollectionView() = default;

void UICollectionView::init(CGRect frame) { init(frame, nullptr); }
void UICollectionView::init(CGRect frame, Ref<UICollectionViewLayout> layout) {
  // A null layout is replaced by a plain one, and setCollectionViewLayout() refuses null, so
  // layout_ can be used without a check after init. It is set before UIScrollView::init, so
  // whatever that calls already finds it.
  layout_ = layout ? std::move(layout) : make<UICollectionViewLayout>();
  UIScrollView::init(frame);
  layout_->setCollectionView(weak(this));
  addInteraction(make<UIContextMenuInteraction>(weak(this)));
  rowPan_ = make<CollectionRowPan>(weak(this));
  addGestureRecognizer(rowPan_);
}

std::string UICollectionView::newReuseIdentifier() {
  // One counter serves all collection views, so an identifier made for one is not handed out again
  // to another.
  static NSInteger last = 0;
  return "registration " + std::to_string(++last);
}

Ref<UICollectionViewDelegate> UICollectionView::collectionDelegate() const {
  return as<UICollectionViewDelegate>(delegate());
}
Ref<UICollectionViewDataSource> UICollectionView::dataSource() const { return dataSource_.lock(); }
void UICollectionView::setDataSource(Weak<UICollectionViewDataSource> dataSource) {
  dataSource_ = std::move(dataSource);
  reloadData();
}

Ref<UICollectionViewLayout> UICollectionView::collectionViewLayout() const { return layout_; }
void UICollectionView::setCollectionViewLayout(Ref<UICollectionViewLayout> layout) {
  if (layout == layout_ || !layout) return;
  whenNoPassRuns([this, layout] {
    // The old layout lets go of the view before the new one takes it, so that two layouts never
    // answer to the same view.
    layout_->setCollectionView({});
    layout_ = layout;
    layout_->setCollectionView(weak(this));
  });
}

void UICollectionView::setBackgroundView(Ref<UIView> view) {
  if (view == backgroundView_) return;
  if (backgroundView_) backgroundView_->removeFromSuperview();
  backgroundView_ = std::move(view);
  // It goes to the very back, and insertInOrder() counts it as below everything, so rows that come
  // later still land in front of it.
  if (backgroundView_) insertSubviewAt(backgroundView_, 0);
  setNeedsLayout();
}

void UICollectionView::setVisibleRectEdgeInsets(UIEdgeInsets insets) {
  visibleRectEdgeInsets_ = insets;
  setNeedsLayout();
}

// Editing and selection.

bool UICollectionView::isEditing() const { return isEditing_; }
void UICollectionView::setEditing(bool isEditing) {
  if (isEditing == isEditing_) return;
  whenNoPassRuns([this, isEditing] {
    closeSwipeActions();
    isEditing_ = isEditing;
    deselectAllItems(false);
    const auto cells = visibleCells();
    // A cell's setEditing() only marks its configuration as outdated and asks for layout. Without
    // layoutIfNeeded() in this block the change would come at a later layout, outside the
    // animation.
    animate(0.3, [&] {
      for (auto& cell : cells) cell->setEditing(isEditing);
      for (auto& cell : cells) cell->layoutIfNeeded();  // the first may lay out all
    });
    // Cells may want another height while editing, so the known ones can't be relied on.
    layout_->doubtHeights();
    setNeedsLayout();
  });
}

void UICollectionView::setAllowsMultipleSelection(bool allows) { selection_.allowsSeveral = allows; }
void UICollectionView::setAllowsMultipleSelectionDuringEditing(bool allows) {
  selection_.allowsSeveralDuringEditing = allows;
}

std::vector<IndexPath> UICollectionView::indexPathsForSelectedItems() const { return selection_.shown(); }
void UICollectionView::selectItem(const IndexPath& indexPath, bool animated, ScrollPosition position) {
  // In a section of 3 items, 3 and above are ignored. An unknown section counts 0 items, so
  // nothing in it can be selected.
  if (indexPath.item() >= numberOfItems(indexPath.section())) return;
  selection_.select(indexPath);
  if (position != ScrollPosition::none) scrollSideways(indexPath, position, animated);
}
void UICollectionView::deselectItem(const IndexPath& indexPath, bool) { selection_.deselect(indexPath); }
void UICollectionView::deselectAllItems(bool) { selection_.deselectAll(); }

// Counts.

NSInteger UICollectionView::numberOfSections() const {
  // The data source is asked once, and the answers are kept: two sections of 3 and 5 items give
  // {3, 5}. Without a data source the list stays empty and there are 0 sections. counts_ is filled
  // in before the source is asked, so a source that asks back meanwhile gets the sections counted
  // so far instead of starting the count again.
  if (!counts_) {
    counts_.emplace();
    auto source = dataSource();
    auto& self = const_cast<UICollectionView&>(*this);
    auto sections = source ? source->numberOfSections(self) : 0;
    for (NSInteger i = 0; i < sections; i++) counts_->push_back(source->numberOfItemsInSection(self, i));
  }
  return counts_->size();
}
NSInteger UICollectionView::numberOfItems(NSInteger section) const {
  // The call to numberOfSections() also makes sure that counts_ exists, so it has to come before
  // counts_ is read. A section out of range has 0 items.
  return section >= 0 && section < numberOfSections() ? (*counts_)[section] : 0;
}

// Lookups.

const UICollectionView::Shown* UICollectionView::displayed(const Attributes& at) const {
  // Views that are kept in displayed_ but not marked as displayed are passed over. The result
  // points into displayed_, so use it before that changes.
  auto found = std::ranges::find_if(
      displayed_, [&](auto& shown) { return shown.isDisplayed && shown.attributes.isSameElement(at); });
  return found == displayed_.end() ? nullptr : &*found;
}
const UICollectionView::Shown* UICollectionView::displayedItem(const IndexPath& indexPath) const {
  return displayed({.indexPath = indexPath});
}

Ref<UICollectionViewCell> UICollectionView::cellForItem(const IndexPath& indexPath) const {
  auto* shown = displayedItem(indexPath);
  return shown ? as<UICollectionViewCell>(shown->view) : nullptr;
}
std::optional<IndexPath> UICollectionView::indexPath(const UICollectionViewCell& cell) const {
  for (auto& shown : displayed_)
    if (shown.isDisplayed && shown.view.get() == &cell) return shown.attributes.indexPath;
  return std::nullopt;
}
std::optional<IndexPath> UICollectionView::indexPathForItem(CGPoint at) const {
  for (auto& shown : displayed_) {
    bool isCell = shown.isDisplayed && shown.attributes.representedElementCategory == Attributes::Category::cell;
    // The point is converted into each cell's own coordinates, so a row inside a strip is hit
    // where it is seen, even if the strip has been scrolled sideways. A point between cells gives
    // no index path.
    if (isCell && shown.view->bounds().contains(convertTo(at, shown.view.get()))) return shown.attributes.indexPath;
  }
  return std::nullopt;
}
std::vector<Ref<UICollectionViewCell>> UICollectionView::visibleCells() const {
  // The order is that of displayed_, which need not be the order of the index paths.
  std::vector<Ref<UICollectionViewCell>> cells;
  for (auto& shown : displayed_)
    if (shown.isDisplayed && shown.attributes.representedElementCategory == Attributes::Category::cell)
      cells.push_back(as<UICollectionViewCell>(shown.view));
  return cells;
}
std::vector<IndexPath> UICollectionView::indexPathsForVisibleItems() const {
  std::vector<IndexPath> paths;
  for (auto& shown : displayed_)
    if (shown.isDisplayed && shown.attributes.representedElementCategory == Attributes::Category::cell)
      paths.push_back(shown.attributes.indexPath);
  return paths;
}
Ref<UICollectionReusableView> UICollectionView::supplementaryView(const std::string& elementKind,
                                                                  const IndexPath& indexPath) const {
  auto* shown = displayed({.representedElementCategory = Attributes::Category::supplementaryView,
                           .representedElementKind = elementKind,
                           .indexPath = indexPath});
  return shown ? shown->view : nullptr;
}
std::vector<Ref<UICollectionReusableView>> UICollectionView::visibleSupplementaryViews(
    const std::string& elementKind) const {
  std::vector<Ref<UICollectionReusableView>> views;
  for (auto& shown : displayed_)
    if (shown.isDisplayed && shown.view && shown.attributes.representedElementKind == elementKind)
      views.push_back(shown.view);
  return views;
}

std::optional<UICollectionViewLayoutAttributes> UICollectionView::layoutAttributesForItem(
    const IndexPath& indexPath) const {
  return layout_->layoutAttributesForItem(indexPath);
}

// Making views.

void UICollectionView::registerCell(std::function<Ref<UICollectionViewCell>(CGRect)> maker,
                                    const std::string& reuseIdentifier) {
  pool_.add({{}, reuseIdentifier}, std::move(maker));
}

Ref<UICollectionViewCell> UICollectionView::dequeueReusableCell(const std::string& reuseIdentifier,
                                                                const IndexPath& indexPath) {
  // A cell's name in the pool has no element kind, which keeps it apart from a supplementary view
  // with the same reuse identifier.
  return as<UICollectionViewCell>(dequeue({{}, reuseIdentifier}, indexPath));
}
Ref<UICollectionReusableView> UICollectionView::dequeueReusableSupplementaryView(const std::string& elementKind,
                                                                                 const std::string& reuseIdentifier,
                                                                                 const IndexPath& indexPath) {
  return dequeue({elementKind, reuseIdentifier}, indexPath);
}

UICollectionView::View UICollectionView::dequeue(const ReusePool::Name& name, const IndexPath& indexPath) {
  // While makeView() waits for the data source, making_ holds the attributes of the wanted
  // element. A view dequeued for just that element gets these attributes, with the real frame, and
  // is put in its container here. For any other request only kind and index path are known, and
  // the view is neither joined nor placed.
  auto kind = name.elementKind.empty() ? std::nullopt : std::optional(name.elementKind);
  bool isForMaking =
      making_ && making_->indexPath == indexPath && making_->representedElementKind.value_or("") == name.elementKind;
  auto attributes = isForMaking ? *making_ : Attributes{.representedElementKind = kind, .indexPath = indexPath};
  // With nothing free under this name, ready_ is asked to give up its oldest view first, so that
  // the pool need not make a new one.
  if (!pool_.hasFree(name)) ready_.recycleOldest(name);
  View view;
  performAsCurrent([&] {
    bool isReused = false;
    std::tie(view, isReused) = pool_.take(name, attributes.frame);
    if (isForMaking) {
      // Noted so that makeView() can take back what the data source dequeues but doesn't return.
      dequeued_.push_back(view);
      join(view, attributes);
    }
    // The reset comes before place(), so it can't undo what the view takes from its new layout
    // attributes.
    if (isReused) view->prepareForReuse();
    if (isForMaking) view->place(attributes);
  });
  return view;
}

UICollectionView::View UICollectionView::makeView(const Attributes& attributes) {
  using Category = Attributes::Category;
  auto source = dataSource();
  // This points at the caller's attributes, so it has to be cleared again before this method
  // returns.
  making_ = &attributes;
  View view;
  auto kind = attributes.representedElementKind.value_or("");
  if (attributes.representedElementCategory == Category::decorationView) {
    ReusePool::Name name{kind, kind};
    // Nobody registers decoration views by hand, so the maker is added when a kind is first
    // needed, with the kind serving as reuse identifier too. The maker reads layout_ when it runs,
    // so after a change of layout the new one makes the views.
    if (!pool_.contains(name))
      pool_.add(name, [this, kind](CGRect frame) { return layout_->makeDecorationView(kind, frame); });
    view = dequeue(name, attributes.indexPath);
  } else if (attributes.representedElementCategory == Category::supplementaryView) {
    if (source) view = source->viewForSupplementaryElement(*this, kind, attributes.indexPath);
  } else {
    if (source) view = source->cellForItemAt(*this, attributes.indexPath);
    // An item always gets a cell, if only an empty one. A supplementary view may be missing, and
    // then this method returns null.
    if (!view) view = make<UICollectionViewCell>(attributes.frame);
  }
  making_ = nullptr;
  // Had the source dequeued two views and returned one, the other would stay in its container with
  // no one to remove it. dequeued_ is emptied before the loop, ready for the next element.
  for (auto& other : std::exchange(dequeued_, {}))
    if (other != view) recycle(other);
  if (!view) return nullptr;
  // This catches views that the source made itself or dequeued for another index path. While
  // making ahead the container is null, and a view without a superview is left alone.
  if (view->superview() != containerFor(attributes)) join(view, attributes);
  // For a view that dequeue() has placed with the same attributes this does nothing.
  view->place(attributes);
  if (auto cell = as<UICollectionViewCell>(view)) {
    // State first, then configuration, then layout: each step builds on the one before, and the
    // cell is complete when it is handed out.
    setState(*cell, attributes.indexPath);
    cell->updateConfigurationIfNeeded();
    LayoutPass::run(*cell);
  }
  return view;
}

void UICollectionView::setState(UICollectionViewCell& cell, const IndexPath& indexPath) const {
  cell.setEditing(isEditing_);
  // A selected row looks for the rows beside it, so one that is made ahead hears of it when it is shown.
  cell.setSelected(!isMakingAhead_ && selection_.contains(indexPath));
  cell.setHighlighted(false);
}

void UICollectionView::takeOut(const View& view) {
  // place() adds the sideways shift of a view to its new frame, so a row that is pulled open must
  // be closed before its view serves another item.
  if (rowPan_->isOpen(*view)) rowPan_->closeAtOnce();
  // Makes the next place() set the frame even if the attributes are the same as before.
  view->leavePlace();
  view->removeFromSuperview();
}
void UICollectionView::recycle(const View& view) {
  takeOut(view);
  pool_.put(view);
}

Ref<UIView> UICollectionView::containerFor(const Attributes& attributes) {
  // A view that is made ahead stays without a superview until it is shown.
  if (isMakingAhead_) return nullptr;
  if (!attributes.scrollsSideways) return strong(this);
  auto section = attributes.indexPath.section();
  // Each section that scrolls sideways has one strip, which is made for the first of its views and
  // found again for the others.
  auto known = std::ranges::find(strips_, section, &CollectionStripView::section);
  if (known != strips_.end()) return (*known)->content();
  auto strip = strips_.emplace_back(make<CollectionStripView>(*this, section));
  if (auto place = layout_->strip(section)) strip->take(*place);
  // A strip is ordered by default attributes, not by those of the view that happened to need it
  // first.
  insertInOrder(*this, strip, {});
  return strip->content();
}

void UICollectionView::join(const View& view, const Attributes& attributes) {
  view->setFrame(attributes.frame);
  view->leavePlace();  // only there it is known where the pixels are
  if (const auto container = containerFor(attributes)) insertInOrder(*container, view, attributes);
}

// By height, then backgrounds, cells, supplementary views. Whatever others have added stays in front of all these, and
// so does a row that is being moved.
void UICollectionView::insertInOrder(UIView& container, const Ref<UIView>& view, const Attributes& attributes) {
  auto rank = [](const Attributes& of) {
    using Category = Attributes::Category;
    auto category = of.representedElementCategory;
    return std::pair(of.zIndex, category == Category::decorationView ? 0 : category == Category::cell ? 1 : 2);
  };
  // The view goes right after the last subview that ranks no higher. Take a background view, a
  // decoration, cell A and a header, all with the same zIndex: for cell B the first three count as
  // below, so place ends at 3, between A and the header. Other subviews are counted in i but never
  // move place, so those at the end stay in front.
  int place = 0, i = 0;
  for (auto& subview : container.subviews()) {
    i++;
    auto* reusable = dynamic_cast<UICollectionReusableView*>(subview.get());
    bool isStrip = dynamic_cast<CollectionStripView*>(subview.get());
    bool isBelow = subview == backgroundView_ || (isStrip && rank({}) <= rank(attributes)) ||
                   (reusable && rank(reusable->layoutAttributes()) <= rank(attributes));
    if (isBelow && subview != view && subview != rowPan_->movedRow()) place = i;
  }
  container.insertSubviewAt(view, place);
}

}
