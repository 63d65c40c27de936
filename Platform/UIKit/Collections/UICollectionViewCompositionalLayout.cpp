/*
 * Stacks sections below the page's own boundary elements and answers where everything is. prepare
 * marks all sections as undescribed; prepareChanges asks the provider about those so marked and
 * turns each into a ResolvedSection, which works in coordinates that start at its own top. The
 * running sums in heights_ give that top, and the queries add it to the frames. Measured heights
 * come in through takePreferredAttributes, and carryOver brings sections, heights and offsets to
 * their new places when the data changes. Sideways offsets are stored from the leading edge and
 * mirrored for right to left on their way in and out.
 */
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/UIKit/Collections/UICollectionLayoutListConfiguration.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit {

using Attributes = UICollectionViewLayoutAttributes;

void UICollectionViewCompositionalLayout::init(SectionProvider provider) { provider_ = std::move(provider); }

UICollectionViewCompositionalLayoutConfiguration UICollectionViewCompositionalLayout::configuration() const {
  return configuration_;
}
void UICollectionViewCompositionalLayout::setConfiguration(
    UICollectionViewCompositionalLayoutConfiguration configuration) {
  configuration_ = std::move(configuration);
  invalidateLayout();
}

// An elementKind has to be registered before its view is made, since an unknown one ends in a
// fatal error.
Ref<UICollectionReusableView> UICollectionViewCompositionalLayout::makeDecorationView(const std::string& elementKind,
                                                                                      CGRect frame) const {
  auto maker = decorationMakers_.find(elementKind);
  if (maker == decorationMakers_.end()) fatalError("No decoration view is registered for " + elementKind);
  return maker->second(frame);
}

NSCollectionLayoutEnvironment UICollectionViewCompositionalLayout::environment() const {
  auto view = collectionView();
  if (!view) return {};
  return {.container = {view->bounds().size}, .traitCollection = view->traitCollection()};
}

// Forgets the descriptions but not the heights, which prepareChanges hands on to the new forms.
void UICollectionViewCompositionalLayout::prepare() {
  for (auto& section : sections_) section.isDescribed = false;
  prepareChanges();
}

void UICollectionViewCompositionalLayout::prepareChanges() {
  auto view = collectionView();
  if (!view) return;
  using Reference = UIContentInsetsReference;
  // Any reference but layoutMargins counts as none here.
  container_ = {.width = view->bounds().width(),
                .margins = view->directionalLayoutMargins(),
                .reference = configuration_.contentInsetsReference == Reference::layoutMargins
                                 ? Reference::layoutMargins
                                 : Reference::none,
                .isRightToLeft = view->isRightToLeft()};
  // Resolves a section anew and keeps what was learnt about it. The heights come from the old form
  // or, if there is none, from where carryOver left them. The old form has to outlive the
  // exchange, because stopLike compares the two to find the matching sideways offset; a section
  // resolved for the first time is compared with itself.
  auto resolve = [&](Section& section, NSCollectionLayoutSection description, std::optional<NSInteger> index,
                     NSInteger items) {
    auto heights = std::move(section.resolved ? section.resolved->heights() : section.heights);
    heights.doubtSupplementaryViews();
    const auto old = std::exchange(
        section.resolved,
        std::make_unique<ResolvedSection>(std::move(description), index, items, container_, std::move(heights)));
    section.heights = {};
    section.offset = section.resolved->stopLike(old ? *old : *section.resolved, section.offset);
  };
  // The page's boundary elements are resolved like a section that has no items and no index. Its
  // height is where the first section starts.
  NSCollectionLayoutSection page({});
  page.boundarySupplementaryItems = configuration_.boundarySupplementaryItems;
  resolve(page_, std::move(page), std::nullopt, 0);

  auto environment = this->environment();
  sections_.resize(view->numberOfSections());
  std::vector<double> heights;
  for (std::size_t i = 0; i < sections_.size(); i++) {
    if (sections_[i].isDescribed) {
      // A section that is still described keeps the form made for the earlier container, so a new
      // width or new margins need prepare. Its length is read from the old sums, which is why they
      // are replaced only after the loop.
      heights.push_back(heights_.length(i));
      continue;
    }
    // Without a provider, or when it returns nothing, the section is resolved with an empty
    // description and no items, whatever the view says it holds.
    auto description = provider_ ? provider_(i, environment) : std::nullopt;
    auto items = description ? view->numberOfItems(i) : 0;
    resolve(sections_[i], std::move(description).value_or(NSCollectionLayoutSection({})), i, items);
    sections_[i].isDescribed = true;
    heights.push_back(sections_[i].resolved->height());
  }
  heights_ = RunningSums(std::move(heights));
}

// Questions may come at any time; the answers are what is resolved so far.

ResolvedSection* UICollectionViewCompositionalLayout::resolved(NSInteger section) const {
  // Both sizes count, because the provider may ask while prepareChanges is under way, when
  // sections_ has its new size already and heights_ still the old one.
  bool isThere = section >= 0 && section < NSInteger(std::min(sections_.size(), heights_.size()));
  return isThere ? sections_[section].resolved.get() : nullptr;
}
ResolvedSection* UICollectionViewCompositionalLayout::resolved(const Attributes& of) const {
  // A path with a single index means an element of the page, a longer one an element of a section.
  return of.indexPath.count() == 1 ? page_.resolved.get() : resolved(of.indexPath.section());
}
// The page must have been resolved. With a page part of 50 and sections of 100 and 80, section 1
// starts at 150.
double UICollectionViewCompositionalLayout::top(NSInteger section) const {
  return page_.resolved->height() + heights_.before(section);
}

CGSize UICollectionViewCompositionalLayout::contentSize() const {
  if (!page_.resolved) return {};
  return {container_.width, page_.resolved->height() + heights_.total()};
}

std::optional<Attributes> UICollectionViewCompositionalLayout::layoutAttributesForItem(
    const IndexPath& indexPath) const {
  auto* section = resolved(indexPath.section());
  auto attributes = section ? section->item(indexPath.item()) : std::nullopt;
  if (attributes) attributes->frame.origin.y += top(indexPath.section());
  return attributes;
}
std::optional<Attributes> UICollectionViewCompositionalLayout::layoutAttributesForSupplementaryElement(
    const std::string& elementKind, const IndexPath& indexPath) const {
  // The page starts at 0, so its frames need no shift.
  if (indexPath.count() == 1)
    return page_.resolved ? page_.resolved->supplementaryElement(elementKind, 0) : std::nullopt;
  auto* section = resolved(indexPath.section());
  auto attributes = section ? section->supplementaryElement(elementKind, indexPath.item()) : std::nullopt;
  if (attributes) attributes->frame.origin.y += top(indexPath.section());
  return attributes;
}

// At an offset of 100, with a top inset of 90 of which 40 can shrink, the edge is at 100 + (90 -
// 40) = 150.
static CGFloat pinningEdge(const UICollectionView& view) {  // where bars end as soon as the page has been scrolled
  return view.contentOffset().y + (view.adjustedContentInset().top - view.shrinkingInset());
}

void UICollectionViewCompositionalLayout::addElements(NSInteger section, CGRect in, bool asScrolled,
                                                      std::vector<Attributes>& elements) const {
  auto view = collectionView();
  auto* resolved = this->resolved(section);
  if (!resolved) return;
  ResolvedSection::Scrolling scrolling;
  auto top = this->top(section);
  // The edge is passed on relative to the section: an edge at 430 is 30 for a section that starts
  // at 400. Otherwise the scrolling keeps its defaults, and elements are given at rest.
  if (asScrolled && view) scrolling = {pinningEdge(*view) - top, visibleOffset(section).x};
  for (auto& attributes : resolved->elements(in.offsetBy(0, -top), scrolling)) {
    attributes.frame.origin.y += top;
    elements.push_back(std::move(attributes));
  }
}

std::vector<Attributes> UICollectionViewCompositionalLayout::elements(CGRect in, bool asScrolled) const {
  if (!page_.resolved) return {};
  auto view = collectionView();
  ResolvedSection::Scrolling scrolling;
  if (asScrolled && view) scrolling.pinningEdge = pinningEdge(*view);
  auto elements = page_.resolved->elements(in, scrolling);
  // Goes from the first section that ends below the upper edge of the rectangle to the last one
  // that starts above its lower edge, so sections out of reach cost nothing.
  auto first = heights_.firstEndingAfter(in.minY() - page_.resolved->height());
  for (auto section = first; section < heights_.size() && top(section) < in.maxY(); section++)
    addElements(section, in, asScrolled, elements);
  return elements;
}

std::vector<Attributes> UICollectionViewCompositionalLayout::layoutAttributesForElements(CGRect in) const {
  return elements(in, false);
}
std::vector<Attributes> UICollectionViewCompositionalLayout::visibleElements(CGRect visible) const {
  return elements(visible, true);
}

// Heights.

bool UICollectionViewCompositionalLayout::takePreferredAttributes(const Attributes& attributes) {
  auto* section = resolved(attributes);
  // A height that is infinite or not a number would spoil every sum after it.
  if (!section || !std::isfinite(attributes.frame.height())) return false;
  auto view = collectionView();
  auto scale = view ? std::max(view->traitCollection().displayScale, 1.0) : 1;
  constexpr double rest = 1e-6;  // of a calculation, not a reason for another pixel
  auto rounded = attributes;
  // Rounds up to whole pixels: at a scale of 2, 20.1 becomes 41 / 2 = 20.5. A height of
  // 20.0000000001 stays 20 thanks to the small rest, and a negative one becomes 0.
  rounded.frame.size.height = std::max(std::ceil(attributes.frame.height() * scale - rest) / scale, 0.0);
  bool isMoved = section->setHeight(rounded);
  // The sums have to follow the section's height at once, as top reads them. The page's height
  // isn't among them; top asks the page itself.
  if (attributes.indexPath.count() > 1) heights_.set(attributes.indexPath.section(), section->height());
  return isMoved;
}

void UICollectionViewCompositionalLayout::doubtHeights() {
  // Marks the heights without dropping them. Those of a section that isn't resolved yet are still
  // kept beside it. The page's own are left as they are.
  for (auto& section : sections_) (section.resolved ? section.resolved->heights() : section.heights).doubtAll();
}
// Returns whether there was a height to mark.
bool UICollectionViewCompositionalLayout::doubtHeight(const Attributes& of) {
  auto* section = resolved(of);
  auto* height = section ? section->heights().find(of) : nullptr;
  if (height) height->isDoubtful = true;
  return height;
}

// Sorts the old sections into their new places. An unchanged one moves whole, with its length; of
// the others only the heights and the sideways offset are kept, and their length stays 0 until
// prepareChanges resolves them. The view must report the new number of sections by now, while
// sections_ and heights_ still follow the old one.
void UICollectionViewCompositionalLayout::carryOver(const UICollectionViewUpdate& update) {
  const NSInteger oldCount = sections_.size();
  std::vector<Section> sections;
  std::vector<double> lengths;
  sections.reserve(oldCount);
  lengths.reserve(oldCount);
  // New places come up in any order, so the list grows as needed. Growing can move its elements,
  // so a reference from here is good only until the next call.
  auto at = [&](NSInteger index) -> Section& {
    if (index >= NSInteger(sections.size())) {
      sections.resize(index + 1);
      lengths.resize(index + 1);
    }
    return sections[index];
  };
  IndexSet reloaded;
  for (auto& path : update.reloaded) reloaded.insert(path.section());
  std::vector<std::optional<NSInteger>> unchanged(oldCount);  // the new places, by old ones
  for (NSInteger i = 0; i < oldCount; i++) {
    auto& old = sections_[i];
    auto section = update.newSection(i);
    // A reloaded item is enough to have its whole section resolved anew, even if the order of
    // items is the same.
    if (section && update.isUnchanged && update.isUnchanged(i, *section) && !reloaded.contains(i)) {
      if (*section != i && old.resolved) old.resolved->setIndex(*section);
      at(*section) = std::move(old);
      lengths[*section] = heights_.length(i);
      unchanged[i] = section;
      continue;
    }
    auto& heights = old.resolved ? old.resolved->heights() : old.heights;
    if (section) {
      at(*section).offset = old.offset;
      at(*section).heights.supplementaryViews = std::move(heights.supplementaryViews);
    }
    // Items are carried over one by one, since they may end up in different sections. Those
    // without a new path are dropped.
    for (auto& [item, height] : heights.items) {
      IndexPath oldPath(item, i);
      auto path = update.newIndexPath(oldPath);
      if (!path) continue;
      height.isDoubtful |=
          update.reloaded.contains(oldPath) || section != path->section();  // it has another width there
      at(path->section()).heights.items[path->item()] = height;
    }
  }

  // What a section looks like may depend on its neighbours, or on having none.
  auto view = collectionView();
  const NSInteger count = view ? view->numberOfSections() : 0;
  // Tells where an old neighbour is now: the place before the first stays -1, the end becomes the
  // new count, and a changed section is found nowhere. If A is removed from A, B, C, then B moves
  // to 0 but its neighbour isn't at -1, so it is described again. C moves to 1, between B at 0 and
  // the end at 2, and keeps its description.
  auto placeOf = [&](NSInteger i) { return i < 0 ? -1 : i == oldCount ? count : unchanged[i].value_or(NSNotFound); };
  for (NSInteger i = 0; i < oldCount; i++)
    if (auto section = unchanged[i])
      sections[*section].isDescribed &= placeOf(i - 1) == *section - 1 && placeOf(i + 1) == *section + 1;
  sections_ = std::move(sections);
  heights_ = RunningSums(std::move(lengths));
}

std::optional<UISwipeActionsConfiguration> UICollectionViewCompositionalLayout::swipeActions(const IndexPath& indexPath,
                                                                                             bool leading) const {
  // An unknown section, one that isn't a list and a list without a provider for this side all give
  // no actions.
  auto* section = resolved(indexPath.section());
  auto list = section ? section->description().listConfiguration : nullptr;
  if (!list) return std::nullopt;
  auto& provider =
      leading ? list->leadingSwipeActionsConfigurationProvider : list->trailingSwipeActionsConfigurationProvider;
  return provider ? provider(indexPath) : std::nullopt;
}

// Sideways.

CGPoint UICollectionViewCompositionalLayout::orthogonalScrollingOffset(NSInteger section) const {
  return visibleOffset(section);
}

CGPoint UICollectionViewCompositionalLayout::visibleOffset(NSInteger section) const {
  auto* resolved = this->resolved(section);
  if (!resolved || !resolved->scrollsSideways()) return {};
  auto offset = sections_[section].offset;
  // With 900 of content in a width of 300, a stored offset of 0 shows as 600 from right to left.
  // stripDidScroll does the reverse.
  return {container_.isRightToLeft ? resolved->stripContentWidth() - container_.width - offset : offset, 0};
}

std::optional<UICollectionViewStrip> UICollectionViewCompositionalLayout::strip(NSInteger section) const {
  auto* resolved = this->resolved(section);
  if (!resolved || !resolved->scrollsSideways()) return std::nullopt;
  return UICollectionViewStrip{
      .frame = resolved->strip().offsetBy(0, top(section)),
      .contentWidth = resolved->stripContentWidth(),
      .offset = visibleOffset(section),
      .decelerationRate = resolved->description().orthogonalScrollingProperties.decelerationRate};
}

std::vector<Attributes> UICollectionViewCompositionalLayout::visibleElementsInStrip(NSInteger section,
                                                                                    CGRect visible) const {
  std::vector<Attributes> elements;
  addElements(section, visible, true, elements);
  // Drops what the section shows outside its strip.
  std::erase_if(elements, [](auto& attributes) { return !attributes.scrollsSideways; });
  return elements;
}

void UICollectionViewCompositionalLayout::stripDidScroll(NSInteger section, CGPoint offset) {
  auto* resolved = this->resolved(section);
  if (!resolved) return;
  sections_[section].offset =
      container_.isRightToLeft ? resolved->stripContentWidth() - container_.width - offset.x : offset.x;
}

CGPoint UICollectionViewCompositionalLayout::stripStop(NSInteger section, CGPoint target) const {
  auto* resolved = this->resolved(section);
  if (!resolved) return target;
  if (!container_.isRightToLeft) return {resolved->nearestStop(target.x), target.y};
  auto end = resolved->stripContentWidth() - container_.width;
  // Stops are counted from the leading edge, so the target is mirrored, matched and mirrored back.
  // With an end of 600, a target of 450 becomes 150; if the nearest stop is 200, the result is
  // 400.
  return {end - resolved->nearestStop(end - target.x), target.y};
}

void UICollectionViewCompositionalLayout::stripDidShow(NSInteger section,
                                                       const std::vector<Attributes>& displayed) const {
  auto* resolved = this->resolved(section);
  auto handler = resolved ? resolved->description().visibleItemsInvalidationHandler : nullptr;
  if (!handler) return;
  std::vector<NSCollectionLayoutVisibleItem> items;
  // The handler hears of cells only, with their frames as they were displayed.
  for (auto& attributes : displayed)
    if (attributes.representedElementCategory == Attributes::Category::cell)
      items.push_back({attributes.indexPath, attributes.frame});
  handler(items, visibleOffset(section), environment());
}

}
