/*
 * Paints tabs, columns and long titles in four appearances and checks with most pictures which
 * texts are cut. Each test builds pages with listPage or showsPage, hands a container of them to
 * windowWith and then changes offset, size or state between the pictures. The fixture holds the
 * traits the windows start from. The steps of a test build on one another, so moving one changes
 * the pictures after it.
 */
#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationBarPalette.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UISearchBar.h"
#include "Platform/UIKit/Controllers/UISearchController.h"
#include "Platform/UIKit/Controllers/UISplitViewController.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Controllers/UITabBarItem.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UISegmentedControl.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using Pages = std::vector<Ref<UIViewController>>;

// Forty rows of 44 make 1760 points of content, more than the tallest window here, so the titles
// have room to scroll away.
class ListPage : public UIViewController {  // lines to scroll
 public:
  void viewDidLoad() override {
    UIViewController::viewDidLoad();
    view()->setBackgroundColor(UIColor::systemBackground());
    view()->addSubview(scrollView);
  }
  void viewWillLayoutSubviews() override {
    auto bounds = view()->bounds();
    scrollView->setFrame(bounds);
    constexpr int count = 40;
    constexpr CGFloat height = 44, margin = 16;
    scrollView->setContentSize({bounds.width(), count * height});
    for (int line = 0; line < count; line++) {
      if (line == static_cast<int>(lines_.size())) {
        lines_.push_back(make<UILabel>());
        lines_.back()->setText(std::to_string(line + 1) + (line % 3 ? "" : ", longer than the others"));
        scrollView->addSubview(lines_.back());
      }
      auto safeArea = view()->safeAreaInsets();
      auto width = bounds.width() - safeArea.left - safeArea.right - 2 * margin;
      lines_[static_cast<std::size_t>(line)]->setFrame({margin, line * height, width, height});
    }
  }
  Ref<UIScrollView> scrollView = make<UIScrollView>();

 private:
  std::vector<Ref<UILabel>> lines_{};
};

Ref<ListPage> listPage(const std::string& title) {
  auto page = make<ListPage>();
  page->setTitle(title);
  return page;
}

Ref<ListPage> showsPage() {
  auto page = listPage("Shows");
  auto item = page->navigationItem();
  item->setRightBarButtonItems(
      {page->editButtonItem(),
       make<UIBarButtonItem>(std::nullopt, UIImage::systemNamed("ellipsis"), nullptr, nullptr)});
  auto search = make<UISearchController>();
  search->searchBar()->setPlaceholder("Your Library");
  item->setSearchController(search);
  auto segments = make<UISegmentedControl>(std::vector<std::string>{"All", "Followed", "Downloaded"});
  auto content = make<UIView>();
  // Without this, constraints made from the autoresizing mask would compete with the four below.
  segments->setTranslatesAutoresizingMaskIntoConstraints(false);
  content->addSubview(segments);
  // The margins of whatever holds the palette reach the content this way, and the segments are
  // tied to those margins, not to the edges.
  content->setPreservesSuperviewLayoutMargins(true);
  auto margins = content->layoutMarginsGuide();
  NSLayoutConstraint::activate({segments->topAnchor().constraintEqualTo(content->topAnchor()),
                                segments->leadingAnchor().constraintEqualTo(margins->leadingAnchor()),
                                segments->trailingAnchor().constraintEqualTo(margins->trailingAnchor()),
                                segments->heightAnchor().constraintEqualToConstant(32)});
  auto palette = make<UINavigationBarPalette>(content);
  palette->setPreferredHeight(44);
  item->setBottomPalette(palette);
  return page;
}

Ref<UINavigationController> stackOf(const Pages& pages) {
  auto stack = make<UINavigationController>();
  stack->navigationBar()->setPrefersLargeTitles(true);
  stack->setViewControllers(pages);
  return stack;
}

// Size and traits are set before the root controller comes in, so its first layout already has
// them. One turn of the run loop lets pending work happen before a test reads offsets. The insets
// are 47 at the top, which the first test counts on, and 34 at the bottom.
Ref<UIWindow> windowWith(const Ref<UIViewController>& root, CGSize size, const UITraitCollection& traits) {
  auto window = make<UIWindow>();
  window->resize(size, traits);
  window->setSafeAreaInsets({47, 0, 34, 0});
  window->setRootViewController(root);
  window->makeKeyAndVisible();
  RunLoop::main().turn();
  return window;
}

// Runs the loop for half a second first, so that animations begun by the step before can end. The
// comparison is exact: with the default empty list any cut text fails the test, and a text listed
// as cut must be cut.
void paint(const std::string& name, UIWindow& window, const std::vector<std::string>& cut = {}) {
  RunLoop::main().run(0.5);
  Painting(name, window.bounds().size, [&](CGContext& context) { window.paint(context); });
  EXPECT_EQ(cutTexts(window), cut) << name;
}

// Member initializers run before the constructor body, so the name and the light traits are there
// when the body changes what differs. The reset on both sides keeps one test's settings from
// reaching the next.
class ContainerSheetTest : public testing::TestWithParam<const char*> {
 protected:
  ContainerSheetTest() {
    resetUIKit();
    if (name == "dark") traits.userInterfaceStyle = UIUserInterfaceStyle::dark;
    if (name == "right to left") traits.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft;
    if (name == "largest text")
      traits.preferredContentSizeCategory = UIContentSizeCategory::accessibilityExtraExtraExtraLarge;
  }
  ~ContainerSheetTest() override { resetUIKit(); }

  std::string name = GetParam();
  UITraitCollection traits{.userInterfaceIdiom = UIUserInterfaceIdiom::phone,
                           .userInterfaceStyle = UIUserInterfaceStyle::light,
                           .horizontalSizeClass = UIUserInterfaceSizeClass::compact,
                           .layoutDirection = UIUserInterfaceLayoutDirection::leftToRight,
                           .preferredContentSizeCategory = UIContentSizeCategory::large,
                           .displayScale = 2};
};

TEST_P(ContainerSheetTest, showsTabsAndScrollingTitles) {
  auto shows = showsPage();
  auto tabs = make<UITabBarController>();
  auto library = stackOf({listPage("Library"), shows}), home = stackOf({listPage("Home")}),
       search = stackOf({listPage("Search")});
  home->setTabBarItem(make<UITabBarItem>("Home", UIImage::systemNamed("house.fill")));
  library->setTabBarItem(make<UITabBarItem>("Library", UIImage::systemNamed("stack.fill")));
  search->setTabBarItem(make<UITabBarItem>("Search", UIImage::systemNamed("magnifyingglass")));
  tabs->setViewControllers({home, library, search});
  tabs->setSelectedIndex(1);
  auto window = windowWith(tabs, {390, 700}, traits);
  paint("containers " + name + " 1 at rest", *window);
  auto rest = shows->scrollView->contentOffset().y;
  // Top inset 47, bar 44, title 52, search 52 and palette 44 make 239, so the content rests at
  // -239. The sum is expected in every appearance, so the largest text must not make the bar
  // taller.
  EXPECT_EQ(rest, -(47 + 44 + 52 + 52 + 44));
  // The search field gives way first: 26 is half of its 52. After 52 + 26 it is gone and the title
  // is halfway.
  shows->scrollView->setContentOffset({0, rest + 26});
  paint("containers " + name + " 2 search halfway", *window);
  shows->scrollView->setContentOffset({0, rest + 52 + 26});
  paint("containers " + name + " 3 title halfway", *window);
  shows->scrollView->setContentOffset({0, rest + 300});
  paint("containers " + name + " 4 scrolled under", *window);
  shows->scrollView->setContentOffset({0, rest});
  shows->navigationItem()->searchController()->setActive(true);
  paint("containers " + name + " 5 searching", *window);
  library->popViewController(true);
  // Stops 0.15 seconds into the pop. Calling paint would run the loop for another half second and
  // miss the movement.
  RunLoop::main().run(0.15);
  Painting("containers " + name + " 6 going back", window->bounds().size,
           [&](CGContext& context) { window->paint(context); });
  window->setHidden(true);
}

TEST_P(ContainerSheetTest, showsColumnsWhereThereIsRoom) {
  auto split = make<UISplitViewController>();
  auto sidebar = listPage("Podcasts");
  split->setViewController(sidebar, UISplitViewController::Column::primary);
  split->setViewController(stackOf({showsPage()}), UISplitViewController::Column::secondary);
  split->setViewController(stackOf({listPage("Library")}), UISplitViewController::Column::compact);
  // A copy, since the compact step at the end needs the phone traits again.
  auto regular = traits;
  regular.userInterfaceIdiom = UIUserInterfaceIdiom::pad;
  regular.horizontalSizeClass = UIUserInterfaceSizeClass::regular;
  auto window = windowWith(split, {1100, 500}, regular);
  paint("columns " + name + " 1 wide", *window);
  window->resize({800, 500}, regular);
  paint("columns " + name + " 2 narrow", *window);
  split->displayModeButtonItem()->tap();
  paint("columns " + name + " 3 over", *window);
  window->resize({390, 500}, traits);
  paint("columns " + name + " 4 compact", *window);
  window->setHidden(true);
}

TEST_P(ContainerSheetTest, fitsLongTitles) {
  const std::string title = "Every Conversation about the Deep Sea and Its Strangest Creatures";
  auto page = listPage(title);
  auto item = page->navigationItem();
  item->setSupportsTwoLineLargeTitles(true);
  auto badge = make<UILabel>();
  badge->setText("NEW");
  badge->setTextColor(UIColor::tintColor());
  item->setLargeTitleAccessoryView(badge, true, 0);
  item->setRightBarButtonItem(make<UIBarButtonItem>(UIBarButtonSystemItem::done));
  auto window = windowWith(stackOf({listPage("A Rather Long Name of the Page Below"), page}), {390, 300}, traits);
  paint("titles " + name + " 1 two lines", *window);
  page->scrollView->setContentOffset({0, 100});
  // From here on the list names the title: it has to be cut once, first in the scrolled bar and
  // then as a large title that may no longer take two lines.
  paint("titles " + name + " 2 truncated", *window, {title});
  item->setSupportsTwoLineLargeTitles(false);
  page->scrollView->setContentOffset({0, -200});
  paint("titles " + name + " 3 one line", *window, {title});
  window->setHidden(true);
}

// Three tests with four names make twelve runs. A name must match a string compared in the
// constructor to change anything; "light" matches none and keeps the defaults, as a misspelt one
// would. The names also go into the picture names.
INSTANTIATE_TEST_SUITE_P(Appearances, ContainerSheetTest,
                         testing::Values("light", "dark", "right to left", "largest text"));
}

}
