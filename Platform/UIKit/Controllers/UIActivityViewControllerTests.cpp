/*
 * Presents one sheet twice and taps first its copy row, then its mail row, checking what reaches
 * the pasteboard and the workspace. The items are a provider that answers by activity, a plain
 * string and a provider with an empty string.
 */
#include "Platform/UIKit/Controllers/UIActivityViewController.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/URL.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
struct ShortLink : UIActivityItemProvider {  // messages get a short one
  Any item() override {
    return URL::parse(activityType() == UIActivityType::message ? "https://example.com/s"
                                                                : "https://example.com/shows/42")
        .value();
  }
};

TEST(UIActivityViewControllerTest, handsEachActivityWhatItAsksFor) {
  resetUIKit();
  auto window = make<UIWindow>();
  auto page = make<UIViewController>();
  window->setRootViewController(page);
  window->makeKeyAndVisible();
  auto sheet = make<UIActivityViewController>(
      std::vector<Any>{make<ShortLink>(URL()), std::string("A show"), make<UIActivityItemProvider>(std::string())});
  // The list has no row for messages in any case, so two rows remain.
  sheet->setExcludedActivityTypes({UIActivityType::message});
  page->present(sheet, false);

  sheet->tableView()->tapRow(IndexPath(0, 0));
  RunLoop::main().run(0.5);
  // Copying gets the long link, and the empty third item adds no line.
  EXPECT_EQ(UIPasteboard::general().string(), "https://example.com/shows/42\nA show");
  EXPECT_EQ(page->presentedViewController(), nullptr);
  // Only activities without a receiver are logged, and copying has one.
  EXPECT_TRUE(ActivityLog::performed().empty());

  EXPECT_EQ(sheet->numberOfRowsInSection(*sheet->tableView(), 0), 2);
  page->present(sheet, false);
  sheet->tableView()->tapRow(IndexPath(1, 0));
  RunLoop::main().run(0.5);
  ASSERT_FALSE(LSApplicationWorkspace::defaultWorkspace().requests().empty());
  // The first item is a URL, not a string, so the subject is empty. The line break turns into
  // %0D%0A and the space into %20.
  EXPECT_EQ(LSApplicationWorkspace::defaultWorkspace().requests().back().target,
            "mailto:?subject=&body=https://example.com/shows/42%0D%0AA%20show");
  // perform does not look at the exclusions, so the provider can still be asked for its short
  // link.
  EXPECT_EQ(sheet->perform(UIActivityType::message).front(), Any(URL::parse("https://example.com/s").value()));
  EXPECT_EQ(ActivityLog::performed().back().type, UIActivityType::message);
  window->setHidden(true);
  resetUIKit();
}
}

}
