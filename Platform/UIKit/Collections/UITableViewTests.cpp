/*
 * Runs a small settings screen through the table in a real window, once per appearance: rows are
 * shown, tapped, painted and then reloaded with one row fewer. Settings is controller, data source
 * and delegate in one; it makes cells in cellForRowAt and fills in their texts in willDisplay, so
 * the test relies on both calls. Its made and selected members record what the table asked for and
 * reported. A separate test measures a cell outside a table.
 */
#include "Platform/UIKit/Collections/UITableView.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Collections/UITableViewCell.h"
#include "Platform/UIKit/Collections/UITableViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UISwitch.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

using testing::ElementsAre;

namespace {
using Style = UITableViewCell::Style;

class Settings : public UITableViewController {
 public:
  // Counts cells built here, not those taken from the pool.
  int made = 0;
  std::vector<IndexPath> selected{};
  std::vector<std::string> rows{"Demo Mode", "Simulate Storefront Change", "Episode Header", "Version"};

  NSInteger numberOfSections(UITableView&) override { return 2; }
  // The first section follows the vector, the second has two rows: 4 + 2 at the start.
  NSInteger numberOfRowsInSection(UITableView&, NSInteger section) override { return section ? 2 : rows.size(); }
  std::optional<std::string> titleForHeaderInSection(UITableView&, NSInteger section) override {
    return section ? "Storage" : "Settings";
  }
  std::optional<std::string> titleForFooterInSection(UITableView&, NSInteger section) override {
    return section ? std::optional("Downloads are removed a day after they have been played.") : std::nullopt;
  }
  Ref<UITableViewCell> cellForRowAt(UITableView& table, const IndexPath& path) override {
    auto style = path.row() == 0 ? Style::default_ : path.row() == 3 ? Style::value1 : Style::subtitle;
    // Named after the style, so a pooled cell has the style its row needs.
    auto identifier = std::to_string(int(style));
    // No maker is registered, so null just means an empty pool and the cell is made below.
    if (auto cell = table.dequeueReusableCell(identifier)) return cell;
    made++;
    auto cell = make<UITableViewCell>(style, identifier);
    if (style != Style::default_) return cell;
    cell->setSelectionStyle(UITableViewCell::SelectionStyle::none);
    // Set once, when the cell is made; the switch stays with it through reuse.
    cell->setAccessoryView(make<UISwitch>());
    return cell;
  }
  void willDisplay(UITableView&, const Ref<UITableViewCell>& cell, const IndexPath& path) override {
    cell->textLabel()->setText(rows[path.row()]);
    // Cells of the default style have no detail label, hence the check.
    if (auto detail = cell->detailTextLabel()) detail->setText(path.row() == 3 ? "4.12" : "Starts the store again");
    if (path.row() == 2) cell->setAccessoryType(UITableViewCell::AccessoryType::disclosureIndicator);
  }
  std::optional<IndexPath> willSelectRowAt(UITableView&, const IndexPath& path) override {
    // The first row of either section refuses to be selected, as it holds a switch.
    return path.row() == 0 ? std::nullopt : std::optional(path);
  }
  void didSelectRowAt(UITableView&, const IndexPath& path) override { selected.push_back(path); }
};

TEST(UITableViewTest, aRowIsWholeWithoutAskingForAStyle) {
  const auto cell = make<UITableViewCell>();
  cell->textLabel()->setText("Row");
  EXPECT_GT(cell->sizeThatFits({300, 0}).height, 0);
}

TEST(UITableViewTest, showsChoosesAndReusesRows) {
  resetUIKit();
  for (auto& [name, traits] : appearancesToPaint()) {
    auto settings = make<Settings>(UITableView::Style::grouped);
    auto window = make<UIWindow>();
    window->setRootViewController(settings);
    window->makeKeyAndVisible();
    window->resize({390, name == "largest text" ? 1300.0 : 600.0}, traits);
    RunLoop::main().run(1);
    auto table = settings->tableView();
    // This tap is refused, so only the next one, on row 1 of section 0, is recorded.
    InputDispatcher::shared().tap(table->cellForRow({0, 0})->textLabel().get());
    InputDispatcher::shared().tap(table->cellForRow({1, 0})->textLabel().get());
    EXPECT_THAT(settings->selected, ElementsAre(IndexPath(1, 0)));
    EXPECT_TRUE(table->cellForRow({1, 0})->isSelected());
    EXPECT_EQ(table->indexPathForRow(table->cellForRow({1, 1})->center()), IndexPath(1, 1));
    EXPECT_THAT(cutTexts(*window), testing::IsEmpty());
    Painting("table " + name, window->bounds().size, [&](CGContext& context) { window->paint(context); });

    auto height = table->contentSize().height;
    auto firstSwitch = table->cellForRow({0, 0});  // perhaps still on its way
    settings->rows.pop_back();
    table->reloadData();
    table->layoutIfNeeded();
    // Pools are filled in reverse, so the first row gets the very same cell object again.
    EXPECT_EQ(table->cellForRow({0, 0}), firstSwitch);
    // The first load made six cells. The reload needs five and finds them all in the pools, so the
    // count stands still.
    EXPECT_EQ(settings->made, 6);
    // Row 3 of section 0 went with the last entry of the vector.
    EXPECT_FALSE(table->cellForRow({3, 0}));
    EXPECT_LT(table->contentSize().height, height);
    // The row is still there, but loading has dropped the selection.
    EXPECT_FALSE(table->cellForRow({1, 0})->isSelected());
    window->setHidden(true);
  }
  resetUIKit();
}
}

}
