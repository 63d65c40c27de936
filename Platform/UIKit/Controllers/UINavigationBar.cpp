/*
 * Lays out a bar of up to four rows: buttons, large title, search bar and palette. The last of
 * items_ decides what they hold. Changes of items or traits go through itemDidChange, which asks
 * for a layout and tells the superview if the full height is a new one. layoutSubviews has
 * showItem choose the views first and then places the rows as drawnRows leaves them. Scrolling
 * just sets scrolledDistance_, from which heights, opacities and the change between the two titles
 * are worked out.
 */
#include "Platform/UIKit/Controllers/UINavigationBar.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/NSStringDrawing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controllers/BarFont.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationBarPalette.h"
#include "Platform/UIKit/Controllers/UINavigationBarTitleView.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UISearchBar.h"
#include "Platform/UIKit/Controllers/UISearchController.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat contentRow = UIBarButtonItem::height, lowContentRow = 32, largeTitleRow = 52, margin = 16, gap = 8;
constexpr CGFloat largeTitleSize = 34, largeTitleBottom = 8, backTitleGap = 6, besideRoundButton = 28;
constexpr CGFloat fadingDistance = 8;  // of the page under the bar until the background is opaque
constexpr double fadeDuration = 0.35, titleFadeDuration = 0.2, largeTitleFadeDuration = 0.12;

class ItemStack : public UIStackView {  // leaves touches between its views to the title view below
 public:
  Ref<UIView> hitTest(CGPoint point, UIEvent* event) override {
    auto hit = UIStackView::hitTest(point, event);
    return hit.get() == this ? nullptr : hit;
  }
};

// What a view asks for by its constraints, else by itself.
CGSize naturalSize(UIView& view) {
  // A 0 counts as no answer, for each axis apart: 0 x 30 by constraints and 80 x 20 by itself
  // gives 80 x 30.
  auto size = view.systemLayoutSizeFitting({});
  auto own = view.sizeThatFits({std::numeric_limits<CGFloat>::max(), contentRow});
  return {size.width > 0 ? size.width : own.width, size.height > 0 ? size.height : own.height};
}

CGFloat widthWithGaps(const std::vector<Ref<UIView>>& views) {
  // Each shown view brings a gap, the last one too, as something else stands beside it: 40 and 30
  // wide make 40 + 8 + 30 + 8 = 86.
  CGFloat width = 0;
  for (auto& view : views)
    if (!view->isHidden()) width += naturalSize(*view).width + gap;
  return width;
}
}

void UINavigationBar::init(CGRect frame) {
  UIView::init(frame);
  setDirectionalLayoutMargins({0, margin, 0, margin});

  background_ = make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::systemMaterial));
  background_->setUserInteractionEnabled(false);
  background_->layer()->setAllowsGroupBlending(false);
  shadow_ = make<UIView>();
  shadow_->setUserInteractionEnabled(false);
  content_ = make<UIView>();
  content_->setPreservesSuperviewLayoutMargins(true);
  // Added from back to front, so the content lies over the background and the shadow.
  for (const Ref<UIView>& view : {Ref<UIView>(background_), shadow_, content_}) addSubview(view);

  largeTitleRow_ = make<UIView>();
  // The title keeps its height while its row shrinks, so the row has to cut off what would reach
  // up over the buttons.
  largeTitleRow_->setClipsToBounds(true);
  content_->addSubview(largeTitleRow_);
  largeTitle_ = make<UILabel>();
  largeTitle_->setFont(UIFont::systemFont(largeTitleSize, UIFontWeight::bold));
  // Counts only while placeLargeTitle lets the font adjust, that is for a title on one line; it
  // then goes down to 34 * 0.7 = 23.8.
  largeTitle_->setMinimumScaleFactor(0.7);
  largeTitle_->setAccessibilityTraits(UIAccessibilityTraits::header);
  largeTitleRow_->addSubview(largeTitle_);
  title_ = make<UILabel>();
  title_->setFont(barFont(UIFontWeight::semibold));
  title_->setAdjustsFontForContentSizeCategory(true);
  title_->setAccessibilityTraits(UIAccessibilityTraits::header);
  content_->addSubview(title_);

  leading_ = make<ItemStack>(UIStackView::Axis::horizontal, UIStackView::Alignment::center, gap);
  trailing_ = make<ItemStack>(UIStackView::Axis::horizontal, UIStackView::Alignment::center, gap);
  auto margins = layoutMarginsGuide();
  for (auto& stack : {leading_, trailing_}) {
    stack->setTranslatesAutoresizingMaskIntoConstraints(false);
    stack->setHitTestInsets({0, -gap, 0, -gap});  // small views may reach beyond themselves
    content_->addSubview(stack);
    // Kept so that traitCollectionDidChange can give both stacks their new height.
    heightsOfButtons_.push_back(stack->heightAnchor().constraintEqualToConstant(heightOfButtons()));
    NSLayoutConstraint::activate({stack->topAnchor().constraintEqualTo(topAnchor()), heightsOfButtons_.back()});
  }
  NSLayoutConstraint::activate(
      {leading_->leadingAnchor().constraintEqualTo(margins->leadingAnchor()),
       trailing_->trailingAnchor().constraintEqualTo(margins->trailingAnchor()),
       trailing_->leadingAnchor().constraintGreaterThanOrEqualTo(leading_->trailingAnchor(), gap)});
}

// The stack of items

const std::vector<Ref<UINavigationItem>>& UINavigationBar::items() const { return items_; }
Ref<UINavigationItem> UINavigationBar::topItem() const { return items_.empty() ? nullptr : items_.back(); }

void UINavigationBar::pushItem(Ref<UINavigationItem> item, bool animated) {
  auto items = items_;
  items.push_back(std::move(item));
  setItems(std::move(items), animated);
}
void UINavigationBar::popItem(bool animated) {
  if (items_.empty()) return;
  auto items = items_;
  items.pop_back();
  setItems(std::move(items), animated);
}
void UINavigationBar::setItems(std::vector<Ref<UINavigationItem>> items, bool animated) {
  auto change = [&] {
    // The old items let go of the bar before the new ones take it. The other way round, an item in
    // both lists would end up without a bar.
    for (auto& item : items_) item->setNavigationBar({});
    items_ = std::move(items);
    for (auto& item : items_) item->setNavigationBar(weak(this));
    itemDidChange();
  };
  animated ? fade(change) : change();
}

// Old and new rows keep their heights, so a picture of the old ones fades in place. A large title is gone before the
// new page slides under it.
void UINavigationBar::fade(const Block& changes) {
  const auto fadeOut = [this](UIView& view, double duration) {
    const auto picture = window() ? view.snapshotView(false) : nullptr;
    if (!picture) return;
    picture->setUserInteractionEnabled(false);
    // The large title row lies in content_, which fills the bar from its origin, so a frame in
    // there holds for the bar, too.
    picture->setFrame(view.frame());
    // Starts from the view's present alpha, so a row that is half faded already doesn't flash up.
    picture->setAlpha(view.alpha());
    addSubview(picture);
    animate(
        duration, [&] { picture->setAlpha(0); }, [picture](bool) { picture->removeFromSuperview(); });
  };
  if (!largeTitleRow_->isHidden()) {
    fadeOut(*largeTitleRow_, largeTitleFadeDuration);
    // Hidden before the content is pictured, or it would be in that picture as well and fade with
    // it for 0.35 instead of 0.12. placeLargeTitle shows it again if the new item wants one.
    largeTitleRow_->setHidden(true);
  }
  fadeOut(*content_, fadeDuration);
  changes();
  if (!window()) return;
  // Sets the start of the fade at once, even if the caller is animating; otherwise the way to 0
  // would be animated, too.
  performWithoutAnimation([this] { content_->setAlpha(0); });
  animate(fadeDuration, [this] { content_->setAlpha(1); });
}

void UINavigationBar::itemDidChange() {
  setNeedsLayout();
  updateOpacities();
  auto owner = superview();
  const auto height = fullHeight();
  // Compares the full height, not the drawn one, so scrolling alone doesn't make the superview lay
  // out again.
  if (std::exchange(reportedHeight_, height) != height && owner) owner->setNeedsLayout();
}
void UINavigationBar::layOutWithPage() {
  itemDidChange();
  layoutIfNeeded();
}

// Rows

CGFloat UINavigationBar::Rows::height() const { return buttons + largeTitle + search + palette; }

bool UINavigationBar::isLow() const { return traitCollection().verticalSizeClass == UIUserInterfaceSizeClass::compact; }
CGFloat UINavigationBar::heightOfButtons() const { return isLow() ? lowContentRow : contentRow; }

// An item set to automatic takes the mode of the nearest item below that has another one: never,
// automatic, automatic gives false. If all are automatic, the large title shows. Without items the
// answer is false, so whoever asks here first may rely on a top item.
bool UINavigationBar::showsLargeTitle() const {
  if (!prefersLargeTitles_ || isLow()) return false;
  for (auto item = items_.rbegin(); item != items_.rend(); ++item)
    if (auto mode = (*item)->largeTitleDisplayMode(); mode != UILargeTitleDisplayMode::automatic)
      return mode == UILargeTitleDisplayMode::always;
  return !items_.empty();
}

// Needs a top item. A title of 400 in a bar of 390 with margins of 16 has 358 to stand in, so an
// item that allows two lines gets one line height more.
CGFloat UINavigationBar::largeTitleHeight() const {
  auto item = topItem();
  if (!item->supportsTwoLineLargeTitles()) return largeTitleRow;
  auto margins = layoutMargins();
  auto font = UIFont::systemFont(largeTitleSize, UIFontWeight::bold);
  auto width = textSize(item->title().value_or(""), {{NSAttributedStringKey::font, font}}).width;
  return largeTitleRow + (width > bounds().width() - margins.left - margins.right ? font->lineHeight() : 0);
}

UINavigationBar::Rows UINavigationBar::fullRows() const {
  Rows rows{.buttons = heightOfButtons()};
  auto item = topItem();
  if (!item) return rows;
  if (showsLargeTitle()) rows.largeTitle = largeTitleHeight();
  auto search = item->searchController();
  if (search) rows.search = search->searchBar()->sizeThatFits({}).height;
  auto palette = item->bottomPalette();
  // An active search puts the palette away unless the palette asks to stay. A negative height
  // counts as 0, or it would make the whole bar lower.
  if (palette && (!search || !search->isActive() || palette->displaysWhenSearchActive()))
    rows.palette = std::max(0.0, palette->preferredHeight());
  return rows;
}

// The order is that in which the rows give way to scrolling. The search bar goes before the large
// title, but not while a search is active.
std::vector<CGFloat UINavigationBar::Rows::*> UINavigationBar::shrinkingRows() const {
  const auto item = topItem();
  const auto search = item ? item->searchController() : nullptr;
  if (search && item->hidesSearchBarWhenScrolling() && !search->isActive()) return {&Rows::search, &Rows::largeTitle};
  return {&Rows::largeTitle};
}

// Takes the scrolled distance from one shrinking row after the other. With a search row of 50 and
// a large title of 52, a distance of 70 takes all of the first and 20 of the second, which leaves
// 32. A distance of 110 takes both, and the 8 left over are handed out as covered: so far the page
// lies under the bar.
UINavigationBar::Rows UINavigationBar::drawnRows(CGFloat* covered) const {
  auto rows = fullRows();
  // A page pulled down has a negative distance, which must not make rows grow here; pulledDistance
  // sees to that.
  auto distance = std::max<CGFloat>(scrolledDistance_, 0);
  for (const auto row : shrinkingRows()) {
    const auto lost = std::min(rows.*row, distance);
    rows.*row -= lost;
    distance -= lost;
  }
  if (covered) *covered = distance;
  return rows;
}

// Keeps the page from resting with a row half gone. With rows of 50 and 52, a distance of 20 goes
// back to 0, 30 goes on to 50, and 70 goes back to 50. The exact middle goes on, and from 102 the
// distance stays as it is.
CGFloat UINavigationBar::settledDistance(CGFloat near) const {
  const auto rows = fullRows();
  CGFloat open = 0;
  for (const auto row : shrinkingRows()) {
    const auto gone = open + rows.*row;
    if (near > open && near < gone) return near - open < gone - near ? open : gone;
    open = gone;
  }
  return near;
}

CGFloat UINavigationBar::heightOfShrinkingRows() const {
  const auto rows = fullRows();
  CGFloat height = 0;
  for (const auto row : shrinkingRows()) height += rows.*row;
  return height;
}

CGFloat UINavigationBar::fullHeight() const { return fullRows().height(); }
CGSize UINavigationBar::sizeThatFits(CGSize size) const {
  return {size.width, drawnRows().height() + pulledDistance()};
}
CGFloat UINavigationBar::heightOfRowsOnPage() const { return showsLargeTitle() ? fullHeight() - heightOfButtons() : 0; }
CGFloat UINavigationBar::pulledDistance() const {
  // Pulled 30 beyond its start, a bar with a large title gets 30 higher and its lower rows move
  // down with the page.
  return showsLargeTitle() ? std::max<CGFloat>(-scrolledDistance_, 0) : 0;
}

CGFloat UINavigationBar::scrolledDistance() const { return scrolledDistance_; }
void UINavigationBar::setScrolledDistance(CGFloat distance) {
  if (scrolledDistance_ == distance) return;
  // Read before the distance changes, to compare with. Once the rows are gone, scrolling on
  // changes neither value, and only the opacities are left to update.
  const auto rows = drawnRows();
  const auto pulled = pulledDistance();
  scrolledDistance_ = distance;
  if (drawnRows() != rows || pulledDistance() != pulled)
    setNeedsLayout();  // also if the bar has the right height already
  setFrame({frame().origin, sizeThatFits(bounds().size)});
  updateOpacities();
}

// The background comes sooner than the title, which couldn't be read over what the page has there.
static double backgroundOpacity(double progress) { return 1 - std::pow(1 - std::clamp(progress, 0.0, 1.0), 3); }

void UINavigationBar::updateOpacities() {
  CGFloat covered = 0;
  // At 8 or less the large title can't be seen any more, as placeLargeTitle has faded it out by
  // then. A bar without one has a row of 0 and counts as gone, too.
  bool isLargeTitleGone = drawnRows(&covered).largeTitle <= largeTitleBottom;
  auto item = topItem();
  // By hand, a progress of 0.5 gives 1 - 0.5 * 0.5 * 0.5 = 0.875. Otherwise 4 of the page under
  // the bar gives 4 / 8 = 0.5.
  auto opacity = item && item->manualScrollEdgeAppearanceEnabled()
                     ? backgroundOpacity(item->manualScrollEdgeAppearanceProgress())
                     : std::min(covered / fadingDistance, 1.0);
  // The item learns its own opacity first; what the bar draws between two pages then replaces it
  // only here.
  if (item) item->setBarOpacity(opacity);
  if (pages_) opacity = std::max(pages_->lowerOpacity, pages_->upperOpacity);
  background_->setAlpha(opacity);
  shadow_->setAlpha(opacity);
  auto titleView = as<UINavigationBarTitleView>(titleView_);
  if (backButton_) backButton_->setAlpha(titleView ? titleView->backButtonAlpha() : 1);

  // A plain title view stands in for the standard title, while a UINavigationBarTitleView says for
  // itself whether to hide it.
  bool showsTitle = isLargeTitleGone && (titleView ? !titleView->hidesStandardTitle() : !titleView_);
  auto showTitle = [this, showsTitle] { title_->setAlpha(showsTitle ? titleOpacity_ : 0); };
  // One title takes over from the other while the finger moves on.
  if (std::exchange(isLargeTitleGone_, isLargeTitleGone) != isLargeTitleGone && window() && scrolledDistance_ > 0) {
    animate(titleFadeDuration, showTitle);
  } else {
    showTitle();
  }
}

void UINavigationBar::setPages(std::optional<Pages> pages) {
  pages_ = pages;
  // While held, the content fades as the upper page leaves its start: at 0.25 its alpha is 0.75.
  // Pages that aren't held leave the alpha alone, and none at all bring it back to 1.
  if (!pages_ || pages_->isHeld) content_->setAlpha(pages_ ? 1 - pages_->upperStart : 1);
  updateOpacities();
  setNeedsLayout();
}

// What it shows

void UINavigationBar::show(Ref<UIView>& slot, Ref<UIView> view, UIView& in) {
  const bool isElsewhere = view && view->superview().get() != &in;  // in another bar that showed the page meanwhile
  // Outside a window the bar doesn't fetch the view back, so it stays with the bar that shows it
  // now.
  if (slot == view && !(isElsewhere && window())) return;
  // A view that has moved to another bar meanwhile must not be taken out of that one.
  if (slot && slot->superview().get() == &in) slot->removeFromSuperview();
  slot = std::move(view);
  // Goes behind its siblings, so a title view as wide as the bar doesn't cover the buttons.
  if (slot) in.insertSubviewAt(slot, 0);
}

// A view that neither its content nor its constraints size keeps the size that it asks for.
void UINavigationBar::arrange(UIStackView& stack, const std::vector<Ref<UIView>>& views) {
  // Each layout comes through here, so sizes are measured again only if the views or their order
  // differ.
  if (stack.arrangedSubviews() == views) return;
  // Both stacks share customSizes_. Only sizes of views in this stack, or of views that are gone,
  // are dropped; the other stack still needs its own.
  std::erase_if(customSizes_, [&](auto& size) {
    auto view = size->keeper();
    bool isLeaving = !view || view->superview().get() == &stack;
    if (isLeaving) size->setActive(false);
    return isLeaving;
  });
  for (auto& view : views) {
    auto fitting = view->systemLayoutSizeFitting({}), intrinsic = view->intrinsicContentSize();
    auto natural = naturalSize(*view);
    if (fitting.width == 0 && intrinsic.width == noIntrinsicMetric)
      customSizes_.push_back(view->widthAnchor().constraintEqualToConstant(natural.width));
    if (fitting.height == 0 && intrinsic.height == noIntrinsicMetric)
      customSizes_.push_back(view->heightAnchor().constraintEqualToConstant(natural.height));
  }
  stack.setArrangedSubviews(views);
  NSLayoutConstraint::activate(customSizes_);
}

// From the outer ends inwards. The outermost stay in any case, such as Back.
void UINavigationBar::leaveOutWhatHasNoRoom(std::vector<Ref<UIView>>& leading, std::vector<Ref<UIView>>& trailing) {
  const auto margins = layoutMargins();
  auto room = bounds().width() - margins.left - margins.right;
  for (auto* views : {&leading, &trailing}) {
    std::erase_if(*views, [&](const auto& view) {
      // A hidden view stays in the list, and takes no room.
      if (view->isHidden()) return false;
      const auto width = naturalSize(*view).width;
      if (width > room && view != views->front()) return true;
      room -= width + (view == backButton_ ? spaceAfterBackButton() : gap);
      return false;
    });
  }
}

void UINavigationBar::showItem() {
  std::vector<Ref<UIView>> leading, trailing;
  auto item = topItem();
  if (displayModeItem_) leading.push_back(displayModeItem_->viewForBar());
  if (item) {
    for (auto& each : item->leftBarButtonItems()) leading.push_back(each->viewForBar());
    for (auto& each : item->rightBarButtonItems()) trailing.push_back(each->viewForBar());
  }
  trailing.insert(trailing.end(), accessoryViews_.begin(), accessoryViews_.end());
  // Asked before Back joins the leading views, because it measures the others to see how much room
  // its own title has.
  showBackButton(leading, trailing);
  if (backButton_) leading.insert(leading.begin(), backButton_);
  leaveOutWhatHasNoRoom(leading, trailing);
  // Up to here the outermost came first; the stack wants them from its leading end, so the first
  // right item ends up at the edge.
  std::ranges::reverse(trailing);
  arrange(*leading_, leading);
  if (backButton_) leading_->setCustomSpacing(spaceAfterBackButton(), *backButton_);
  arrange(*trailing_, trailing);

  auto text = item ? item->title() : std::nullopt;
  // Sets only a text that differs, so a layout doesn't disturb the labels and cause the next one.
  if (title_->text() != text) title_->setText(text);
  if (largeTitle_->text() != text) largeTitle_->setText(text);
  auto search = item ? item->searchController() : nullptr;
  show(titleView_, item ? item->titleView() : nullptr, *content_);
  show(largeTitleAccessory_, item ? item->largeTitleAccessoryView() : nullptr, *largeTitleRow_);
  show(searchBar_, search ? search->searchBar() : nullptr, *content_);
  show(palette_, item ? item->bottomPalette() : nullptr, *content_);
  updateOpacities();
}

Ref<UIButton> UINavigationBar::backButton() const { return backButton_; }
// Needs a top item; the calls here are made only when there is a back button, and so at least two
// items. It asks the item for its title view because titleView_ is set later in showItem.
bool UINavigationBar::isBackButtonReplaced() const {
  const auto titleView = as<UINavigationBarTitleView>(topItem()->titleView());
  return titleView && titleView->backButtonAlpha() == 0;
}
CGFloat UINavigationBar::spaceAfterBackButton() const { return isBackButtonReplaced() ? besideRoundButton : gap; }

// A UINavigationBarTitleView spans the whole row, so the width of the item's title counts instead
// of its own.
CGFloat UINavigationBar::titleWidth() const {
  auto item = topItem();
  if (titleView_ && !as<UINavigationBarTitleView>(titleView_)) return naturalSize(*titleView_).width;
  return textSize(item->title().value_or(""), {{NSAttributedStringKey::font, title_->font()}}).width;
}

// Says where it leads if there is room beside the centred title, and the other items leave some, too.
void UINavigationBar::showBackButton(const std::vector<Ref<UIView>>& leading,
                                     const std::vector<Ref<UIView>>& trailing) {
  if (items_.size() < 2) {
    backButton_ = nullptr;
    return;
  }
  const auto font = barFont();
  if (!backButton_) {
    auto look = UIButtonConfiguration::plain();
    look.contentInsets = {};
    look.image = UIImage::systemNamed("chevron.backward");
    look.imagePadding = backTitleGap;
    look.titleTextAttributesTransformer = [font](auto& style) { style.font = font->adjusted({}); };
    backButton_ = make<UIButton>(look);
    backButton_->setHitTestInsets({0, -margin, 0, -gap});
    backButton_->heightAnchor().constraintEqualToConstant(contentRow)->setActive(true);
    backButton_->setAccessibilityLabel(systemText("Back"));
    // The bar owns the button, so the action holds the bar weakly; otherwise the two would keep
    // each other alive.
    backButton_->addAction(make<UIAction>("", weakly(this,
                                                     [](UINavigationBar& bar) {
                                                       // With a back action set, the bar pops nothing by
                                                       // itself.
                                                       if (auto action = bar.backAction_) return action();
                                                       bar.popItem(true);
                                                     })),
                           UIControl::Event::touchUpInside);
  }
  auto look = *backButton_->configuration();
  const auto arrow = UIImageSymbolConfiguration::withFont(barFont(UIFontWeight::semibold), UIImageSymbolScale::large);
  // Runs on each layout, so the arrow follows the bar font, but the button is set up anew only if
  // it differs.
  if (std::exchange(look.preferredSymbolConfigurationForImage, arrow) != arrow) backButton_->setConfiguration(look);
  auto title = items_[items_.size() - 2]->title().value_or("");
  // The arrow is taken to be as wide as the font is high: a text of 60 at a size of 17 needs 60 +
  // 6 + 17 = 83.
  auto width = textSize(title, {{NSAttributedStringKey::font, font}}).width + backTitleGap + font->pointSize();
  const auto margins = directionalLayoutMargins();
  const auto besideTitle = bounds().width() - titleWidth();
  const auto besideItems = besideTitle - widthWithGaps(leading) - widthWithGaps(trailing) - margins.trailing;
  // In a bar of 390 with a title of 100 there are 290 beside it, 145 on each side. Without other
  // items that leaves 145 - 16 - 8 = 121, enough for 83. Items of 180 leave 290 - 180 - 16 = 94,
  // less 24 is 70, so only the arrow stays.
  const auto room = std::min(besideTitle / 2, besideItems) - margins.leading - gap;
  if (width > room || isBackButtonReplaced()) title.clear();
  if (backButton_->title(UIControl::State::normal).value_or("") != title)
    backButton_->setTitle(title, UIControl::State::normal);
}

// Its background reaches beyond it, under the status bar. What that covers can't be touched.
bool UINavigationBar::pointInside(CGPoint point, UIEvent* event) const {
  constexpr CGFloat visible = 0.5;
  return UIView::pointInside(point, event) || (background_->alpha() >= visible && background_->frame().contains(point));
}

// A finger that lies on the large title moves the page, too.
Ref<UIView> UINavigationBar::hitTest(CGPoint point, UIEvent* event) {
  const auto hit = UIView::hitTest(point, event);
  // Views such as the search bar keep their touches; only bare room below the buttons lets them
  // through.
  const bool isRoom = hit.get() == this || hit == content_ || hit == largeTitleRow_;
  return isRoom && showsLargeTitle() && point.y >= heightOfButtons() ? nullptr : hit;
}

void UINavigationBar::layoutSubviews() {
  // Comes first, because the stacks' layout and the title's place depend on the views chosen here.
  showItem();
  auto rows = drawnRows();
  auto width = bounds().width();
  auto top = -frame().minY();  // up to the edge of whatever it stands in
  const auto pages = pages_.value_or(Pages());
  // Between two pages of different opacity the background covers only the more opaque one. With a
  // width of 400 and the upper page at 0.25, that is 100 to 400 for the upper and 0 to 100 for the
  // lower page. With equal opacities it covers the whole width.
  const auto start = pages.upperOpacity > pages.lowerOpacity ? pages.upperStart * width : 0,
             end = pages.upperOpacity < pages.lowerOpacity ? pages.upperStart * width : width;
  const auto covered = [&](CGFloat y, CGFloat height) { return leadingRect({start, y, end - start, height}, *this); };
  background_->setFrame(covered(top, bounds().height() - top));
  shadow_->setFrame(covered(bounds().height(), hairline(*this)));
  shadow_->setBackgroundColor(appearance_.shadowColor ? appearance_.shadowColor : UIColor::separator());
  content_->setFrame(bounds());
  UIView::layoutSubviews();
  // placeTitle reads the frames of both stacks, so these have to be final by now.
  content_->layoutIfNeeded();

  placeTitle();
  auto y = rows.buttons + pulledDistance();
  placeLargeTitle(y, rows.largeTitle);
  y += rows.largeTitle;
  if (searchBar_) searchBar_->setFrame({0, y, width, rows.search});
  if (palette_) palette_->setFrame({0, y + rows.search, width, rows.palette});
  reportBackButton();
}

void UINavigationBar::placeTitle() {
  const auto row = heightOfButtons();
  Ref<UIView> title = title_;
  if (as<UINavigationBarTitleView>(titleView_)) {
    // It gets the whole row, and the standard title is still placed below, as the view may let it
    // show.
    titleView_->setFrame({0, 0, bounds().width(), row});
  } else if (titleView_) {
    title = titleView_;
  }
  auto size = title == title_ ? title_->sizeThatFits({}) : naturalSize(*title);
  auto left = leading_->frame(), right = trailing_->frame();
  // From right to left the leading stack stands on the right; start and end need them by place.
  if (left.minX() > right.minX()) std::swap(left, right);
  auto start = left.maxX() + (left.width() > 0 ? gap : 0), end = right.minX() - (right.width() > 0 ? gap : 0);
  auto width = std::clamp<CGFloat>(size.width, 0, std::max<CGFloat>(end - start, 0));
  // Centred in the bar, not between the stacks, and pushed aside only as far as needed: a title of
  // 200 in 390 would start at 95, but moves to 120 if the left items end there. The inner max
  // keeps the limits in order when there is no room at all.
  auto x = std::clamp((bounds().width() - width) / 2, start, std::max(end - width, start));
  title->setFrame({roundToViewScale(x, *this), roundToViewScale((row - size.height) / 2, *this), width, size.height});
}

// It stands at the lower edge of its row and goes out of sight under the buttons.
void UINavigationBar::placeLargeTitle(CGFloat y, CGFloat height) {
  const auto pages = pages_.value_or(Pages());
  const auto startOfUpper = pages.upperStart * bounds().width();
  // The title of the lower page gets just the strip that the upper page leaves free, while that of
  // the upper page moves in at full width.
  const auto row = pages.isItemOfLower ? leadingRect({0, y, startOfUpper, height}, *this)
                                       : leadingRect({startOfUpper, y, bounds().width(), height}, *this);
  largeTitleRow_->setFrame(row);
  // The bounds of the lower page's strip begin where the strip does, so the title keeps its place
  // in the bar while the strip gets narrower.
  largeTitleRow_->setBounds({{pages.isItemOfLower ? row.minX() : 0, 0}, row.size});
  largeTitleRow_->setHidden(!showsLargeTitle());
  if (!showsLargeTitle()) return;
  // A row of 30 gives (30 - 8) / (52 - 8) = 0.5. From 52 on the title is fully opaque.
  largeTitleRow_->setAlpha(std::clamp<CGFloat>((height - largeTitleBottom) / (largeTitleRow - largeTitleBottom), 0, 1));
  auto margins = directionalLayoutMargins();
  auto width = bounds().width() - margins.leading - margins.trailing;
  auto accessory = largeTitleAccessory_ ? naturalSize(*largeTitleAccessory_) : CGSize();
  if (accessory.width > 0) width -= accessory.width + gap;
  bool hasTwoLines = largeTitleHeight() > largeTitleRow;
  largeTitle_->setNumberOfLines(hasTwoLines ? 2 : 1);
  // A title that may wrap keeps its size; one on a single line shrinks instead.
  largeTitle_->setAdjustsFontSizeToFitWidth(!hasTwoLines);
  auto titleHeight = largeTitle_->sizeThatFits({std::max<CGFloat>(width, 1), 0}).height;
  // Counted from the lower edge: in a row of 30 the bottom is at 22, so a title 41 high starts at
  // -19 and its upper part is cut off.
  auto bottom = height - largeTitleBottom, top = roundToViewScale(bottom - titleHeight, *this);
  largeTitle_->setFrame(leadingRect({margins.leading, top, std::max<CGFloat>(width, 0), titleHeight}, *this));
  if (!largeTitleAccessory_) return;
  auto accessoryTop = top + (titleHeight - accessory.height) / 2;
  // Puts both baselines at one height. With the bottom at 44, the title's baseline 8 above it, and
  // an accessory 30 high whose baseline is 6 above its own end, the top is 44 - 8 - 30 + 6 = 12.
  if (topItem()->alignsLargeTitleAccessoryToBaseline())
    accessoryTop = bottom - largeTitle_->lastBaselineFromBottom() - accessory.height +
                   largeTitleAccessory_->lastBaselineFromBottom();
  largeTitleAccessory_->setFrame(leadingRect({bounds().width() - margins.trailing - accessory.width,
                                              roundToViewScale(accessoryTop, *this), accessory.width, accessory.height},
                                             *this));
}

void UINavigationBar::reportBackButton() {
  auto titleView = as<UINavigationBarTitleView>(titleView_);
  // Forgets the last rectangle, so the next title view of this kind is compared with nothing old.
  if (!titleView) return reportedBackButton_.reset();
  leading_->layoutIfNeeded();
  auto rect = titleView->backButtonRect();
  // Told only if the button has moved, so a layout that changes nothing ends here.
  if (std::exchange(reportedBackButton_, rect) != rect) titleView->contentDidChange();
}

void UINavigationBar::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  for (const auto& height : heightsOfButtons_) height->setConstant(heightOfButtons());
  itemDidChange();
}

// Only what it places by hand; its stacks see to their own views.
void UINavigationBar::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  auto isIn = [&](const Ref<UIView>& view) { return view && view->contains(subview); };
  // The search bar's height is part of the bar's, so the superview may have to follow. A title
  // view or an accessory only needs placing again, and not during a layout, which would otherwise
  // ask for the next one.
  if (&subview == searchBar_.get()) {
    layOutWithPage();
  } else if (!isLayingOut() && (isIn(titleView_) || isIn(largeTitleAccessory_))) {
    setNeedsLayout();
  }
  UIView::subviewDidInvalidateIntrinsicContentSize(subview);
}

// Properties

void UINavigationBar::setPrefersLargeTitles(bool prefers) {
  if (std::exchange(prefersLargeTitles_, prefers) != prefers) itemDidChange();
}
UINavigationBarAppearance UINavigationBar::standardAppearance() const { return appearance_; }
void UINavigationBar::setStandardAppearance(UINavigationBarAppearance appearance) {
  appearance_ = std::move(appearance);
  setNeedsLayout();
}
double UINavigationBar::titleOpacity() const { return titleOpacity_; }
void UINavigationBar::setTitleOpacity(double opacity) {
  // Has an effect only while the standard title shows; updateOpacities keeps it at 0 otherwise.
  titleOpacity_ = opacity;
  updateOpacities();
}
std::vector<Ref<UIView>> UINavigationBar::accessoryViews() const { return accessoryViews_; }
void UINavigationBar::setAccessoryViews(std::vector<Ref<UIView>> views) {
  accessoryViews_ = std::move(views);
  // showItem adds them after the right items, which puts them further in.
  setNeedsLayout();
}
std::optional<std::string> UINavigationBar::backdropGroupName() const { return background_->groupName(); }
void UINavigationBar::setBackdropGroupName(std::optional<std::string> name) {
  background_->setGroupName(std::move(name));
}
// Read when Back is tapped, so nothing needs a new layout.
void UINavigationBar::setBackAction(Block action) { backAction_ = std::move(action); }
void UINavigationBar::setDisplayModeItem(Ref<UIBarButtonItem> item) {
  if (std::exchange(displayModeItem_, item) != item) setNeedsLayout();
}

}
