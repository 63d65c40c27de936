#include "Platform/UIKit/Controllers/UINavigationBar.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationBarPalette.h"
#include "Platform/UIKit/Controllers/UINavigationBarTitleView.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UISearchBar.h"
#include "Platform/UIKit/Controllers/UISearchController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UISegmentedControl.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace {
using Items = std::vector<Ref<UIBarButtonItem>>;

class UINavigationBarTest : public testing::Test {
 protected:
  UINavigationBarTest() {
    resetUIKit();
    window->resize({390, 844}, {.userInterfaceIdiom = UIUserInterfaceIdiom::phone,
                                .userInterfaceStyle = UIUserInterfaceStyle::light,
                                .layoutDirection = UIUserInterfaceLayoutDirection::leftToRight,
                                .displayScale = 2});
    window->setBackgroundColor(UIColor::systemBackground());
    window->addSubview(bar);
    window->makeKeyAndVisible();
    bar->setPrefersLargeTitles(true);
  }
  ~UINavigationBarTest() override {
    bar->removeFromSuperview();
    resetUIKit();
  }

  void layOut() {
    auto size = bar->sizeThatFits(window->bounds().size);
    bar->setFrame({{0, 47}, size});
    RunLoop::main().turn();
  }
  void paint(const std::string& name) {
    layOut();
    Painting("navigation bar " + name, {390, 300}, [&](CGContext& context) { window->paint(context); });
  }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<UINavigationBar> bar = make<UINavigationBar>();
  Ref<UINavigationItem> library = make<UINavigationItem>(), shows = make<UINavigationItem>();
};

TEST_F(UINavigationBarTest, ShowsItsRowsInEveryAppearance) {
  for (int line = 0; line < 12; line++) {
    auto text = make<UILabel>();
    text->setText("Content of the page, line " + std::to_string(line));
    text->setFrame({16, 60.0 + 28 * line, 360, 24});
    window->insertSubviewAt(text, 0);
  }
  library->setTitle("Library");
  shows->setTitle("Shows");
  shows->setRightBarButtonItems(
      {make<UIBarButtonItem>(UIBarButtonSystemItem::edit),
       make<UIBarButtonItem>(std::nullopt, UIImage::systemNamed("ellipsis"), nullptr, nullptr)});
  auto search = make<UISearchController>();
  search->searchBar()->setPlaceholder("Your Library");
  shows->setSearchController(search);
  auto segments = make<UISegmentedControl>(std::vector<std::string>{"All", "Followed", "Downloaded"});
  auto palette = make<UINavigationBarPalette>(make<UIView>());
  palette->contentView()->addSubview(segments);
  segments->setFrame({16, 0, 358, 32});
  palette->setPreferredHeight(44);
  shows->setBottomPalette(palette);

  bar->setItems({library}, false);
  paint("first");
  bar->pushItem(shows, false);
  paint("at rest");
  bar->setScrolledDistance(30);
  paint("search halfway");
  bar->setScrolledDistance(52 + 26);
  paint("title halfway");
  bar->setScrolledDistance(200);
  paint("scrolled under");
}
}
