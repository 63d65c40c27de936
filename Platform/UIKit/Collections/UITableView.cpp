/*
 * Builds a table's rows from a data source, stacks them in one column and turns taps into a
 * selection. reloadData only marks the table; the next layoutSubviews calls load, which returns
 * the old cells to a pool per reuse identifier, asks the data source for the rows anew and then
 * announces them to the delegate. Lookups and selection work on sections_, so they see the rows of
 * the last load rather than what the data source would say now. A press is remembered in pressed_
 * from touchesBegan until touchesEnded hands it to tapRow.
 */
#include "Platform/UIKit/Collections/UITableView.h"

#include <algorithm>
#include <limits>
#include <ranges>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Collections/UIListContentConfiguration.h"
#include "Platform/UIKit/Collections/UITableViewCell.h"
#include "Platform/UIKit/Controls/UITouch.h"

namespace CorvinaKit {

NSInteger UITableViewDataSource::numberOfSections(UITableView&) { return 1; }
std::optional<std::string> UITableViewDataSource::titleForHeaderInSection(UITableView&, NSInteger) { return {}; }
std::optional<std::string> UITableViewDataSource::titleForFooterInSection(UITableView&, NSInteger) { return {}; }
void UITableViewDelegate::willDisplay(UITableView&, const Ref<UITableViewCell>&, const IndexPath&) {}
// Handing the path back lets the selection go ahead; nullopt would stop it in tapRow.
std::optional<IndexPath> UITableViewDelegate::willSelectRowAt(UITableView&, const IndexPath& indexPath) {
  return indexPath;
}
void UITableViewDelegate::didSelectRowAt(UITableView&, const IndexPath&) {}

UITableView::UITableView() = default;
UITableView::~UITableView() = default;

void UITableView::init(CGRect frame, Style style) {
  UIScrollView::init(frame);
  style_ = style;
  setAlwaysBounceVertical(true);
  setBackgroundColor(style == Style::grouped ? UIColor::systemGroupedBackground() : UIColor::systemBackground());
}

// The table has no delegate slot of its own, it looks at the scroll view's as a table delegate.
// Callers check for null.
Ref<UITableViewDelegate> UITableView::tableDelegate() const { return as<UITableViewDelegate>(delegate()); }
Ref<UITableViewDataSource> UITableView::dataSource() const { return dataSource_.lock(); }
void UITableView::setDataSource(Weak<UITableViewDataSource> dataSource) {
  dataSource_ = std::move(dataSource);
  reloadData();
}

// Rows.

void UITableView::registerCell(std::function<Ref<UITableViewCell>()> maker, const std::string& reuseIdentifier) {
  makers_[reuseIdentifier] = std::move(maker);
}
// Null means that the pool is empty and no maker is registered, so a data source can make the cell
// itself. A pooled cell keeps its texts and accessories; load has reset only its selection.
Ref<UITableViewCell> UITableView::dequeueReusableCell(const std::string& reuseIdentifier) {
  auto& pool = pool_[reuseIdentifier];
  if (!pool.empty()) {
    auto cell = std::move(pool.back());
    pool.pop_back();
    return cell;
  }
  auto maker = makers_.find(reuseIdentifier);
  return maker == makers_.end() ? nullptr : maker->second();
}
Ref<UITableViewCell> UITableView::dequeueReusableCell(const std::string& reuseIdentifier, const IndexPath&) {
  auto cell = dequeueReusableCell(reuseIdentifier);
  if (!cell) fatalError("No cell is registered for " + reuseIdentifier);
  return cell;
}

// Several calls before the next layout cost one load, and until then the old rows can still be
// looked up.
void UITableView::reloadData() {
  needsLoading_ = true;
  setNeedsLayout();
}

void UITableView::load() {
  // Cleared before the data source is asked, so that a reloadData from one of its callbacks stays
  // noted.
  needsLoading_ = false;
  // After a reload the same path may mean another row, so neither a selection nor a held press
  // carries over.
  selected_ = pressed_ = std::nullopt;
  // Pools give from the back: rows A and B go in as B, A, and the first request gets A. The
  // exchange also empties sections_, so lookups find no rows until the new ones are stored.
  for (auto& section : std::exchange(sections_, {}) | std::views::reverse) {  // so that each row gets its cell back
    for (auto& title : {section.header, section.footer})
      if (title) title->removeFromSuperview();
    for (auto& row : section.rows | std::views::reverse) {
      row->removeFromSuperview();
      row->setSelected(false);
      pool_[row->reuseIdentifier()].push_back(row);
    }
  }
  auto source = dataSource();
  auto count = source ? source->numberOfSections(*this) : 0;
  // A missing source or a negative count gives an empty table, and the loop below does not run.
  std::vector<Section> sections(std::max<NSInteger>(count, 0));
  for (NSInteger i = 0; i < count; i++) {
    auto& section = sections[i];
    section.header = makeTitle(source->titleForHeaderInSection(*this, i), true);
    for (NSInteger row = 0, rows = source->numberOfRowsInSection(*this, i); row < rows; row++) {
      // The row comes first in an index path, then the section.
      auto cell = source->cellForRowAt(*this, {row, i});
      // A plain cell fills the place, because layout and lookups dereference the rows without
      // checking.
      if (!cell) cell = make<UITableViewCell>();
      if (style_ == Style::grouped) cell->setBackgroundColor(UIColor::secondarySystemGroupedBackground());
      // Of three rows, 0 and 1 show their line and 2 does not. It is set both ways because a
      // reused cell may come from another place.
      cell->setShowsSeparator(row + 1 < rows);
      section.rows.push_back(cell);
      addSubview(cell);
    }
    section.footer = makeTitle(source->titleForFooterInSection(*this, i), false);
  }
  // Stored before the delegate hears of the rows, so that it can look them up from willDisplay.
  // That call comes once for each loaded row, whether or not it is scrolled into sight.
  sections_ = std::move(sections);
  auto receiver = tableDelegate();
  for (std::size_t i = 0; receiver && i < sections_.size(); i++)
    for (std::size_t row = 0; row < sections_[i].rows.size(); row++)
      receiver->willDisplay(*this, sections_[i].rows[row], IndexPath(row, i));
}

Ref<UIListContentView> UITableView::makeTitle(const std::optional<std::string>& text, bool isHeader) {
  if (!text) return nullptr;
  auto title = UIListContentConfiguration::cell();
  title.text = text;
  title.textProperties = {UIFont::preferredFont(isHeader ? UIFontTextStyle::headline : UIFontTextStyle::footnote),
                          isHeader ? UIColor::label() : UIColor::secondaryLabel()};
  title.directionalLayoutMargins = {isHeader ? 20.0 : 8.0, 16, 8, 16};
  auto view = make<UIListContentView>(title);
  addSubview(view);
  return view;
}

void UITableView::layoutSubviews() {
  UIScrollView::layoutSubviews();
  // Loading comes before measuring, so new rows are placed in the same pass.
  if (needsLoading_) load();
  auto width = bounds().width();
  CGFloat y = 0;
  // Frames a view twice: at the new width with its old height, to measure it as it will stand,
  // then with the height it asked for. Heights of 44 and 60 give y 0 and 44 and a content height
  // of 104.
  auto put = [&](UIView& view) {
    view.setFrame({0, y, width, view.frame().height()});  // margins follow the width
    auto height = view.sizeThatFits({width, std::numeric_limits<CGFloat>::max()}).height;
    view.setFrame({0, y, width, height});
    y += height;
  };
  for (auto& section : sections_) {
    if (section.header) put(*section.header);
    for (auto& row : section.rows) put(*row);
    if (section.footer) put(*section.footer);
  }
  setContentSize({width, y});
}
// One row's new height moves all that follows it, so the column is placed again, without loading.
void UITableView::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  UIScrollView::subviewDidInvalidateIntrinsicContentSize(subview);
  setNeedsLayout();
}

// Lookups.

std::optional<IndexPath> UITableView::indexPath(const UITableViewCell& cell) const {
  for (std::size_t i = 0; i < sections_.size(); i++)
    for (std::size_t row = 0; row < sections_[i].rows.size(); row++)
      if (sections_[i].rows[row].get() == &cell) return IndexPath(row, i);
  return std::nullopt;
}
std::optional<IndexPath> UITableView::indexPathForRow(CGPoint at) const {
  for (auto& section : sections_)
    for (auto& row : section.rows)
      if (row->frame().contains(at)) return indexPath(*row);
  return std::nullopt;
}
Ref<UITableViewCell> UITableView::cellForRow(const IndexPath& indexPath) const {
  // The section is checked first, so that a path from before a reload never indexes past
  // sections_.
  bool isThere = indexPath.section() >= 0 && indexPath.section() < NSInteger(sections_.size()) &&
                 indexPath.row() >= 0 && indexPath.row() < NSInteger(sections_[indexPath.section()].rows.size());
  return isThere ? sections_[indexPath.section()].rows[indexPath.row()] : nullptr;
}

// Selecting.

void UITableView::select(const std::optional<IndexPath>& indexPath) {
  auto old = std::exchange(selected_, indexPath);
  if (auto cell = old ? cellForRow(*old) : nullptr) cell->setSelected(false);
  if (auto cell = indexPath ? cellForRow(*indexPath) : nullptr) cell->setSelected(true);
}
void UITableView::deselectRow(const IndexPath& indexPath, bool) {
  if (selected_ == indexPath) select(std::nullopt);
}
// The delegate may refuse with nullopt or name another row, and didSelectRowAt then gets that row,
// not the tapped one.
void UITableView::tapRow(const IndexPath& indexPath) {
  if (!cellForRow(indexPath)) return;
  auto receiver = tableDelegate();
  auto chosen = receiver ? receiver->willSelectRowAt(*this, indexPath) : indexPath;
  if (!chosen) return;
  select(chosen);
  if (receiver) receiver->didSelectRowAt(*this, *chosen);
}

void UITableView::touchesBegan(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  UIScrollView::touchesBegan(touches, event);
  auto cell =
      touches.empty() || !touches.front()->view() ? nullptr : nearest<UITableViewCell>(*touches.front()->view());
  pressed_ = cell ? indexPath(*cell) : std::nullopt;
}
void UITableView::touchesEnded(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  UIScrollView::touchesEnded(touches, event);
  // The row is the one where the touch began. It is forgotten before the delegate is called, so
  // one press gives at most one tap.
  if (auto row = std::exchange(pressed_, std::nullopt)) tapRow(*row);
}
void UITableView::touchesCancelled(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  UIScrollView::touchesCancelled(touches, event);
  pressed_ = std::nullopt;
}

}
