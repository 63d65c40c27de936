/*
 * Runs the helper against a real page, navigation controller and window, with input from
 * InputDispatcher or values sent straight to the extension, and reads the result from the
 * controls. A test sets the device and feature flags before open(), because init picks the place
 * of the field and the scopes from them.
 */
#include "CorvinaStoreUI/Search/SearchExtensionHelper.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Controls/Bars/MultiViewHostingPalette.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UISearchController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UISegmentedControl.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Kind = SearchExtensionTerm::Kind;

struct SearchExtensionHelperTest : testing::Test {
  SearchExtensionHelperTest() { resetSystem(); }
  ~SearchExtensionHelperTest() override { window->setHidden(true); }

  void open() {
    helper = make<SearchExtensionHelper>(extension, *page->navigationItem());
    const auto stack = make<UINavigationController>();
    stack->setViewControllers({page}, false);
    window->setRootViewController(stack);
    window->makeKeyAndVisible();
    window->layoutIfNeeded();
  }
  Ref<UISearchBar> bar() const { return helper->searchController()->searchBar(); }

  const std::vector<SearchExtensionScope> scopes{{"store", "All Shows"}, {"library", "Your Library", true}};
  Ref<SearchExtension> extension = make<SearchExtension>(scopes);
  Ref<UIViewController> page = make<UIViewController>();
  Ref<UIWindow> window = make<UIWindow>();
  Ref<SearchExtensionHelper> helper;
};

TEST_F(SearchExtensionHelperTest, thePresenterHearsWhatIsTyped) {
  open();
  std::vector<std::pair<std::string, Kind>> terms;
  // An empty value, such as one standing before the tap, is passed over.
  const auto subscription = extension->term()->sink([&](const std::optional<SearchExtensionTerm>& term) {
    if (term) terms.push_back({term->text, term->kind});
  });
  InputDispatcher::shared().tap(bar()->searchTextField().get());
  InputDispatcher::shared().type("sea");
  InputDispatcher::shared().keyPressed({Key::enter});
  // The tap gives one beginEditing although the helper may focus the field itself, a key gives one
  // changed, and "sea" comes twice because the kinds differ.
  const std::vector<std::pair<std::string, Kind>> expected{{"", Kind::beginEditing},
                                                           {"s", Kind::changed},
                                                           {"se", Kind::changed},
                                                           {"sea", Kind::changed},
                                                           {"sea", Kind::submitted}};
  EXPECT_EQ(terms, expected);
  EXPECT_FALSE(bar()->searchTextField()->isFirstResponder());
  EXPECT_EQ(bar()->text(), "sea");

  extension->term()->send(std::nullopt);
  EXPECT_EQ(bar()->text(), "");
  EXPECT_FALSE(helper->searchController()->isActive());

  // The bar takes the first string, text, so the empty second one does not show.
  extension->term()->send(SearchExtensionTerm{"night trains", "", Kind::submitted});
  EXPECT_EQ(bar()->text(), "night trains");
  helper->searchBarCancelButtonClicked(*bar());
  EXPECT_EQ(bar()->text(), "");
}

TEST_F(SearchExtensionHelperTest, theMacHasItsFieldInTheSidebar) {
  Device::mac().becomeCurrent();
  open();
  // The controller still exists in the helper; the navigation item just does not get it, and the
  // palette stands there for the scopes.
  EXPECT_FALSE(page->navigationItem()->searchController());
  EXPECT_TRUE(page->navigationItem()->bottomPalette());
  extension->scope()->send(scopes[1]);
  EXPECT_EQ(helper->scopeBar()->selectedSegmentIndex(), 1);
}

TEST_F(SearchExtensionHelperTest, scopesStandInTheBarOrBelowIt) {
  for (const auto hasNewResults : {false, true}) {
    SCOPED_TRACE(hasNewResults);
    FeatureFlags::set("Corvina", "newSearchResults", hasNewResults);
    // A new extension and page for both passes, so that neither scope nor palette is carried over
    // from the first.
    extension = make<SearchExtension>(scopes);
    page = make<UIViewController>();
    open();
    // Nobody has sent a scope; offerScopes has chosen the first from the index of the search bar.
    EXPECT_EQ(extension->scope()->value(), scopes[0]);
    extension->scope()->send(scopes[1]);
    EXPECT_EQ(hasNewResults ? helper->scopeBar()->selectedSegmentIndex() : bar()->selectedScopeButtonIndex(), 1);
    EXPECT_EQ(bar()->placeholder(), "Your Library");
    extension->scope()->send(scopes[0]);
    EXPECT_EQ(bar()->placeholder(), hasNewResults ? "Shows, Episodes, and More" : "All Shows");
    extension->usesScopePlaceholder()->send(false);
    extension->scope()->send(scopes[1]);
    extension->scope()->send(scopes[0]);
    // With the flag off, new results show the library text although the scope is "All Shows";
    // without new results the flag changes nothing.
    EXPECT_EQ(bar()->placeholder(), hasNewResults ? "Your Library" : "All Shows");
    EXPECT_EQ(page->navigationItem()->bottomPalette() != nullptr, hasNewResults);
    if (!hasNewResults) continue;
    extension->hidesScopeControl()->send(true);
    extension->hidesScopeControl()->send(false);
    RunLoop::main().run(1);
    // 36 for the control and 12 below it make 48; hiding and showing again must count them once,
    // not twice.
    EXPECT_EQ(page->navigationItem()->bottomPalette()->preferredHeight(), 48);
  }
}

}
}
