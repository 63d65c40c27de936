/*
 * Checks how views behave in trees: which callbacks come and in what order, how frames, traits,
 * tint and margins travel down, and how points and touches are converted. Many tests use Spy views
 * that write to a shared log, which is cleared after the setup so that an expectation covers one
 * step alone. Others read geometry whose numbers can be worked out by hand. Each test starts and
 * ends with a reset of UIKit, and most need a shown window, because window, trait and layout
 * events depend on one.
 */
#include "Platform/UIKit/UIView.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScene.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
using Log = std::vector<std::string>;

// Notes what it is told, under its name, and may do something the first time.
class Spy : public UIView {
 public:
  // The log is borrowed and must outlive the spy; null means that nothing is written, though
  // actions still run.
  void init(std::string name, Log* log) {
    name_ = std::move(name);
    log_ = log;
    UIView::init(CGRect(0, 0, 10, 10));
  }
  // The base class goes first, so an action for "layout" runs when the subviews have already been
  // placed.
  void layoutSubviews() override {
    UIView::layoutSubviews();
    note("layout");
  }
  void willMoveToSuperview(UIView* view) override { note(view ? "will enter" : "will leave"); }
  void willMoveToWindow(UIWindow* window) override { note(window ? "will enter window" : "will leave window"); }
  void didMoveToSuperview() override { note(superview() ? "entered" : "left"); }
  void didMoveToWindow() override { note(window() ? "entered window" : "left window"); }
  // An empty previous collection marks the first traits a view gets, which is no change.
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override {
    note(previous ? "traits changed" : "first traits");
  }
  void tintColorDidChange() override { note("tint"); }

  // Keyed by the text of the event without the spy's name.
  std::map<std::string, Block> actions{};

 private:
  void note(const std::string& event) {
    if (log_) log_->push_back(name_ + ": " + event);
    // Taken out of the map before it runs, so an action that causes the same event again, such as
    // moving the view from "will enter", doesn't call itself without end.
    if (auto action = actions.extract(event)) action.mapped()();
  }
  std::string name_{};
  Log* log_ = nullptr;
};

struct IsCompactHeader {
  static constexpr const char* identifier = "IsCompactHeader";
  static constexpr bool defaultValue = false;
};

class UIViewTest : public testing::Test {
 protected:
  UIViewTest() { resetUIKit(); }
  ~UIViewTest() override { resetUIKit(); }
  // The caller has to keep the window it gets. It is shown here because tests look at events that
  // come to views in shown windows.
  Ref<UIWindow> shownWindow() {
    auto window = make<UIWindow>(CGRect(0, 0, 300, 600));
    window->setHidden(false);
    return window;
  }
  Log log;
};

// Entering goes in rounds through the subtree, outer before inner: the window is announced, then
// first traits are given, then the window is confirmed. The superview's two notes go to the moved
// view alone and enclose the rest.
TEST_F(UIViewTest, tellsOfEveryMoveOnceAndInOrder) {
  auto window = shownWindow();
  auto outer = make<Spy>("outer", &log), inner = make<Spy>("inner", &log);
  outer->addSubview(inner);
  log.clear();

  window->addSubview(outer);
  EXPECT_THAT(log, ElementsAre("outer: will enter", "outer: will enter window", "inner: will enter window",
                               "outer: first traits", "inner: first traits", "outer: entered window",
                               "inner: entered window", "outer: entered"));
  EXPECT_EQ(inner->window(), window);
  log.clear();
  // Adding a view again to where it already is brings no callbacks, and the second layoutIfNeeded
  // finds nothing marked. So the log holds one layout for each view.
  window->addSubview(outer);
  window->layoutIfNeeded();
  window->layoutIfNeeded();
  EXPECT_THAT(log, ElementsAre("outer: layout", "inner: layout"));
  log.clear();

  outer->removeFromSuperview();
  EXPECT_THAT(log, ElementsAre("outer: will leave", "outer: will leave window", "inner: will leave window",
                               "outer: left window", "inner: left window", "outer: left"));
  EXPECT_EQ(inner->screen(), nullptr);
}

TEST_F(UIViewTest, keepsOrderOfViewsAndLayersInStep) {
  auto parent = make<UIView>();
  std::vector<Ref<UIView>> views{make<UIView>(), make<UIView>(), make<UIView>(), make<UIView>()};
  // Gives the places of the subviews in views, from back to front, and checks on the way that each
  // subview's layer has the same place among the sublayers.
  auto order = [&] {
    std::vector<int> places;
    auto layers = parent->layer()->sublayers();
    auto subviews = parent->subviews();
    EXPECT_EQ(layers.size(), subviews.size());
    for (std::size_t i = 0; i < subviews.size(); i++) {
      EXPECT_EQ(subviews[i]->layer(), layers[i]);
      places.push_back(std::find(views.begin(), views.end(), subviews[i]) - views.begin());
    }
    return places;
  };
  // Step by step from the back: 0, then 1 0, then 1 2 0, then 1 3 2 0.
  parent->addSubview(views[0]);
  parent->insertSubviewAt(views[1], 0);
  parent->insertSubviewAbove(views[2], *views[1]);
  parent->insertSubviewBelow(views[3], *views[2]);
  EXPECT_THAT(order(), ElementsAre(1, 3, 2, 0));
  parent->layoutIfNeeded();
  // From 1 3 2 0: bringing 1 to the front gives 3 2 0 1, sending 0 to the back gives 0 3 2 1, and
  // putting 3 above 2 gives 0 2 3 1.
  parent->bringSubviewToFront(*views[1]);
  parent->sendSubviewToBack(*views[0]);
  parent->insertSubviewAbove(views[3], *views[2]);
  EXPECT_THAT(order(), ElementsAre(0, 2, 3, 1));
  // A view that isn't a subview changes nothing, and a place past the end means the front.
  parent->bringSubviewToFront(*make<UIView>());
  parent->insertSubviewAt(views[0], 99);
  EXPECT_THAT(order(), ElementsAre(2, 3, 1, 0));
  // The view is already below the parent, so this would close a circle and is refused.
  views[1]->addSubview(parent);
  EXPECT_EQ(parent->superview(), nullptr);
}

// Callbacks may change the tree while a move is still under way. Whatever the moment, the last
// move asked for has to win, and the views further down must end up in the same window as the one
// that moved.
TEST_F(UIViewTest, survivesViewsThatMoveInTheirOwnCallbacks) {
  auto window = shownWindow(), other = shownWindow();
  for (std::string event : {"will enter", "will enter window", "first traits", "entered window", "entered"}) {
    auto shy = make<Spy>("shy", nullptr), inside = make<Spy>("inside", nullptr);
    shy->addSubview(inside);
    // The move runs through the same callbacks a second time, now without an action, and the first
    // move must then leave off.
    shy->actions[event] = [&] { other->addSubview(shy); };
    window->addSubview(shy);
    EXPECT_THAT(window->subviews(), IsEmpty()) << event;
    EXPECT_EQ(inside->window(), other) << event;
    // Removes the view while it is being removed, which must come to the same as removing it once.
    shy->actions["will leave"] = [&] { shy->removeFromSuperview(); };
    shy->removeFromSuperview();
    EXPECT_EQ(inside->window(), nullptr) << event;
  }
  auto host = make<Spy>("host", nullptr), guest = make<Spy>("guest", nullptr);
  window->addSubview(host);
  // The host leaves the window while the guest is entering. The guest stays in the host but must
  // not believe that it has a window.
  guest->actions["will enter window"] = [&] { host->removeFromSuperview(); };
  host->addSubview(guest);
  EXPECT_EQ(guest->superview(), host);
  EXPECT_EQ(guest->window(), nullptr);
  guest->setMask(host);  // would hang below itself
  EXPECT_EQ(guest->mask(), nullptr);

  auto parent = make<Spy>("parent", nullptr), child = make<Spy>("child", nullptr), sibling = make<Spy>("sibling", &log);
  parent->addSubview(child);
  parent->addSubview(sibling);
  window->addSubview(parent);
  // Takes the whole branch out of the window in the middle of its layout. The sibling, which comes
  // after the child, is laid out all the same.
  child->actions["layout"] = [&] { parent->removeFromSuperview(); };
  window->layoutIfNeeded();
  EXPECT_EQ(child->window(), nullptr);
  EXPECT_THAT(log, testing::Contains("sibling: layout"));
}

TEST_F(UIViewTest, framesFollowTransformsAndStayNumbers) {
  auto view = make<UIView>(CGRect(10.1, 20.3, 33.3, 7.7));
  // Compared exactly, so fractions such as 10.1 and 33.3 have to come back from frame without a
  // rounding error.
  EXPECT_EQ(view->frame(), CGRect(10.1, 20.3, 33.3, 7.7));
  auto parent = make<UIView>();
  parent->addSubview(view);
  view->setTransform(CGAffineTransform::scale(2, 2));
  // The frame is the size after the transform: at a scale of 2, a frame of 100 by 50 needs bounds
  // of 50 by 25, and its middle is at 50, 25.
  view->setFrame({0, 0, 100, 50});
  EXPECT_EQ(view->bounds().size, (CGSize{50, 25}));
  EXPECT_EQ(view->center(), (CGPoint{50, 25}));
  // A scale of 0 has no inverse, so converting a point into the view gives zero instead of
  // dividing by it.
  view->setTransform(CGAffineTransform::scale(0, 0));
  EXPECT_EQ(view->frame().size, CGSize());
  EXPECT_EQ(view->convertFrom(CGPoint{1, 1}, nullptr), CGPoint());

  view->setTransform({});
  auto child = make<UIView>(CGRect(0, 0, 10, 10));
  // Makes the child follow its superview's width, so a bad number in the parent would show up in
  // it as well.
  child->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth);
  view->addSubview(child);
  constexpr double nan = std::numeric_limits<double>::quiet_NaN(), infinity = std::numeric_limits<double>::infinity();
  // Whatever the view keeps of these values, what it gives back must be finite. A NaN in one frame
  // would otherwise spread through conversions and layout.
  for (double bad : {nan, infinity, -infinity}) {
    view->setFrame({bad, 0, bad, 10});
    view->setCenter({bad, bad});
    view->setBounds({bad, 0, 10, bad});
    view->setAlpha(bad);
    view->layoutIfNeeded();
    for (auto value : {view->frame().minX(), view->frame().maxY(), child->frame().maxX(), view->alpha()})
      EXPECT_TRUE(std::isfinite(value)) << bad;
  }
}

// A subclass may override both setters and call the base in each. If setFrame went through the
// overridden setBounds, or the other way round, one change would be counted, or handled, twice.
TEST_F(UIViewTest, frameAndBoundsNeverRunEachOthersOverride) {
  class Artwork : public UIView {
   public:
    int frames = 0, sizes = 0;
    void setFrame(CGRect frame) override {
      frames++;
      UIView::setFrame(frame);
    }
    void setBounds(CGRect bounds) override {
      sizes++;
      UIView::setBounds(bounds);
    }
  };
  auto parent = make<UIView>(CGRect(0, 0, 100, 100));
  auto view = make<Artwork>();
  parent->addSubview(view);
  view->setFrame({0, 0, 10, 10});
  EXPECT_EQ(std::pair(view->frames, view->sizes), std::pair(1, 0));
  view->setBounds({0, 0, 20, 20});
  EXPECT_EQ(std::pair(view->frames, view->sizes), std::pair(1, 1));
  // From here on constraints give the size. Layout sets it through setBounds, so that count rises
  // while the count of frames stays at 1.
  view->setTranslatesAutoresizingMaskIntoConstraints(false);
  view->widthAnchor().constraintEqualToConstant(30)->setActive(true);
  view->heightAnchor().constraintEqualToConstant(30)->setActive(true);
  parent->layoutIfNeeded();
  EXPECT_EQ(view->bounds().size, (CGSize{30, 30}));
  EXPECT_EQ(view->frames, 1);
  EXPECT_GT(view->sizes, 1);
}

// Resizes the parent from 100 by 100 to 200 by 50, a gain of 100 across and a loss of 50 down, and
// checks which parts of the child take it up.
TEST_F(UIViewTest, subviewsShareTheGainByTheirMasks) {
  using Mask = UIView::AutoresizingMask;
  struct Case {
    std::uint32_t mask;
    CGRect before, after;
  };
  // Flexible margins share by their size: margins of 20 and 30 take 40 and 60 of the 100, so x
  // goes from 20 to 60. Margins of -10 on both sides are equal and take 50 each, from -10 to 40.
  // At the top, 25 and 25 lose 25 each and reach 0. What isn't flexible keeps its size, as in the
  // first row.
  const Case cases[] = {
      {Mask::none, {10, 10, 50, 50}, {10, 10, 50, 50}},
      {Mask::flexibleWidth | Mask::flexibleHeight, {10, 10, 80, 80}, {10, 10, 180, 30}},
      {Mask::flexibleLeftMargin, {40, 0, 50, 50}, {140, 0, 50, 50}},
      {Mask::flexibleLeftMargin | Mask::flexibleRightMargin, {20, 0, 50, 50}, {60, 0, 50, 50}},
      {Mask::flexibleLeftMargin | Mask::flexibleRightMargin, {-10, 0, 120, 50}, {40, 0, 120, 50}},
      {Mask::flexibleTopMargin | Mask::flexibleBottomMargin, {0, 25, 10, 50}, {0, 0, 10, 50}},
  };
  for (auto& [mask, before, after] : cases) {
    auto parent = make<UIView>(CGRect(0, 0, 100, 100)), child = make<UIView>(before);
    child->setAutoresizingMask(mask);
    parent->addSubview(child);
    // The subviews follow at once; no layout pass is run before their frames are read.
    parent->setBounds({0, 0, 200, 50});
    EXPECT_EQ(child->frame(), after) << mask;
  }
}

TEST_F(UIViewTest, convertsAndHitsThroughTransformsAndScrolledBounds) {
  auto window = make<UIWindow>(CGRect(100, 0, 300, 300));
  auto outer = make<UIView>(CGRect(50, 50, 100, 100)), inner = make<UIView>(CGRect(10, 210, 20, 20));
  window->addSubview(outer);
  outer->addSubview(inner);
  outer->setBounds({0, 200, 100, 100});
  // The bounds begin at y 200, so the inner view's 210 lies 10 below the top of outer. It is at
  // 60, 60 in the window, and the point 1, 2 becomes 61, 62. The screen adds the window's own x of
  // 100.
  EXPECT_EQ(inner->convertTo(CGPoint{1, 2}, nullptr), (CGPoint{61, 62}));
  EXPECT_EQ(inner->convertToScreen({0, 0, 5, 5}), CGRect(160, 60, 5, 5));
  // Scales around the middle at 100, 100: outer now covers 0 to 200 in the window, and inner 20 to
  // 60. So 22, 22 is 2 away from inner's corner, which is 1 in its own points.
  outer->setTransform(CGAffineTransform::scale(2, 2));
  EXPECT_EQ(window->convertTo(CGPoint{22, 22}, inner.get()), (CGPoint{1, 1}));
  EXPECT_EQ(inner->convertFrom(CGRect(20, 20, 40, 40), nullptr), CGRect(0, 0, 20, 20));

  window->setHidden(false);
  auto hit = [&](CGFloat x, CGFloat y) { return window->hitTest({x, y}, nullptr); };
  EXPECT_EQ(hit(22, 22), inner);
  EXPECT_EQ(hit(150, 150), outer);
  // A view that takes no touches lets them through to the one behind it.
  inner->setUserInteractionEnabled(false);
  EXPECT_EQ(hit(22, 22), outer);
  inner->setUserInteractionEnabled(true);
  // Negative insets widen the area by 5 of the view's points, which are 10 in the window, so it
  // begins at 10 and holds 12, 12.
  inner->setHitTestInsets({-5, -5, -5, -5});
  EXPECT_EQ(hit(12, 12), inner);
  // A view that is all but transparent isn't hit, and neither are its subviews, so the window
  // itself is left.
  outer->setAlpha(0.005);
  EXPECT_EQ(hit(22, 22), window);
}

TEST_F(UIViewTest, reportsTraitsFirstWithoutPreviousThenOnlyRealChanges) {
  auto window = shownWindow();
  auto outer = make<Spy>("outer", &log), inner = make<Spy>("inner", &log);
  outer->addSubview(inner);
  int styles = 0, customs = 0;
  inner->registerForTraitChanges(UITrait::userInterfaceStyle, [&] {
    styles++;
    // While the handler runs, the current traits are those of the view it was registered on.
    EXPECT_EQ(UITraitCollection::current().userInterfaceStyle, inner->traitCollection().userInterfaceStyle);
  });
  inner->registerForTraitChanges(UITrait::custom, [&] { customs++; });
  // Set before the view has a window, so light is part of its first traits and the handler isn't
  // called.
  outer->setOverrideUserInterfaceStyle(UIUserInterfaceStyle::light);
  window->addSubview(outer);
  EXPECT_EQ(styles, 0);

  log.clear();
  // The override on outer still says light, so nothing changes below it and nobody is told. Taking
  // the override away lets the window's dark through, and that counts as a change.
  window->setOverrideUserInterfaceStyle(UIUserInterfaceStyle::dark);
  EXPECT_THAT(log, IsEmpty());
  outer->setOverrideUserInterfaceStyle(UIUserInterfaceStyle::unspecified);
  EXPECT_THAT(log, ElementsAre("outer: traits changed", "inner: traits changed"));
  EXPECT_EQ(styles, 1);

  window->layoutIfNeeded();
  log.clear();
  UITraitCollection overrides;
  overrides.setValue<IsCompactHeader>(true);
  // A custom trait reaches the handlers registered for it, but neither traitCollectionDidChange
  // nor a layout follows from it, so the log stays empty.
  outer->setTraitOverrides(overrides);
  window->layoutIfNeeded();
  EXPECT_TRUE(inner->traitCollection().value<IsCompactHeader>());
  EXPECT_EQ(customs, 1);
  EXPECT_THAT(log, IsEmpty());

  // Traits and layout are both brought up to date before the setter returns; the log is read
  // without a call to layoutIfNeeded.
  UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(UIContentSizeCategory::extraLarge);
  EXPECT_THAT(log, ElementsAre("outer: traits changed", "inner: traits changed", "outer: layout", "inner: layout"));
  EXPECT_EQ(inner->traitCollection().preferredContentSizeCategory, UIContentSizeCategory::extraLarge);
  // The maximum caps what comes from above: extra large becomes medium for this view.
  inner->setMaximumContentSizeCategory(UIContentSizeCategory::medium);
  EXPECT_EQ(inner->traitCollection().preferredContentSizeCategory, UIContentSizeCategory::medium);
  // The preference hangs on no view or window that goes away with the test, so it is set to large
  // again here.
  UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(UIContentSizeCategory::large);
}

TEST_F(UIViewTest, tintReachesDownToTheNextOneThatIsSet) {
  auto outer = make<Spy>("outer", &log), middle = make<Spy>("middle", &log), inner = make<Spy>("inner", &log);
  outer->addSubview(middle);
  middle->addSubview(inner);
  log.clear();
  outer->setTintColor(UIColor::red());
  EXPECT_THAT(log, ElementsAre("outer: tint", "middle: tint", "inner: tint"));
  // This tint refers to the tint from above. In middle and below it comes out as outer's red at
  // half alpha.
  middle->setTintColor(UIColor::tintColor()->withAlphaComponent(0.5));
  inner->performAsCurrent([&] {
    auto expected = UIColor::red()->cgColor();
    expected.alpha = 0.5;
    EXPECT_EQ(UIColor::tintColor()->cgColor(), expected);
  });
  log.clear();
  // Middle has a tint of its own, so the news stops there, even though its colour is derived from
  // outer's.
  outer->setTintColor(UIColor::white());
  EXPECT_THAT(log, ElementsAre("outer: tint"));
  auto loose = make<Spy>("loose", &log);
  log.clear();
  // The tint it would inherit becomes white on entering, and the view hears of it between the two
  // notes. There are no notes about windows or traits, since outer is in no window.
  outer->addSubview(loose);
  EXPECT_THAT(log, ElementsAre("loose: will enter", "loose: tint", "loose: entered"));
  EXPECT_EQ(loose->tintColor(), UIColor::white());
}

TEST_F(UIViewTest, marginsGrowWithTheSafeAreaAndTheSuperview) {
  auto window = shownWindow();
  window->setSafeAreaInsets({47, 0, 34, 0});
  auto page = make<UIView>(window->bounds()), bar = make<UIView>(CGRect(0, 20, 300, 40));
  window->addSubview(page);
  page->addSubview(bar);
  // The bar begins 20 below the top, so 27 of the 47 reach into it. It ends at 60 of 600, far
  // above the 34 at the bottom. Its default margins of 8 come on top, which makes 35.
  EXPECT_EQ(bar->safeAreaInsets(), (UIEdgeInsets{27, 0, 0, 0}));
  EXPECT_EQ(bar->layoutMargins(), (UIEdgeInsets{35, 8, 8, 8}));
  page->setDirectionalLayoutMargins({0, 20, 0, 12});
  bar->setPreservesSuperviewLayoutMargins(true);
  // The bar is as wide as the page, so the page's 20 and 12 reach it whole and beat its 8. At the
  // top the page passes on 47 - 20 = 27, which is less than the bar's own 35.
  EXPECT_EQ(bar->layoutMargins(), (UIEdgeInsets{35, 20, 8, 12}));
  // The page's margins were given as leading and trailing, so they change sides when the direction
  // does.
  page->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
  EXPECT_EQ(bar->layoutMargins(), (UIEdgeInsets{35, 12, 8, 20}));
  bar->setInsetsLayoutMarginsFromSafeArea(false);
  EXPECT_EQ(bar->layoutMargins().top, 27);  // still the superview's, which include it

  auto deep = make<Spy>("deep", &log);
  bar->addSubview(deep);
  window->layoutIfNeeded();
  log.clear();
  // The safe area of deep grows by 10 along with the window's, which is reason enough for one
  // layout.
  window->setSafeAreaInsets({57, 0, 34, 0});
  window->layoutIfNeeded();
  EXPECT_THAT(log, ElementsAre("deep: layout"));
}

TEST_F(UIViewTest, onlyViewsInWindowsAreFirstResponder) {
  // Agrees to become first responder, and can refuse to give that up.
  class Field : public UIView {
    bool canBecomeFirstResponder() const override { return true; }
    bool canResignFirstResponder() const override { return !isStubborn; }

   public:
    bool isStubborn = false;
  };
  auto window = shownWindow();
  auto first = make<Field>(), second = make<Field>(), box = make<Field>();
  // Refused because the view is in no window yet.
  EXPECT_FALSE(first->becomeFirstResponder());
  window->addSubview(box);
  box->addSubview(first);
  window->addSubview(second);
  EXPECT_TRUE(first->becomeFirstResponder());
  first->isStubborn = true;
  // The current first responder has to resign first, and it refuses.
  EXPECT_FALSE(second->becomeFirstResponder());
  // Leaving the window ends being first responder even for a view that refuses to resign.
  box->removeFromSuperview();
  EXPECT_EQ(UIResponder::firstResponder(), nullptr);
  EXPECT_TRUE(second->becomeFirstResponder());

  // The search goes up past the views: from the window to its scene and on to the application. The
  // box has left the window, so from there none is found.
  EXPECT_EQ(nearest<UIWindow>(*second), window);
  EXPECT_EQ(nearest<UIWindowScene>(*second), UIWindowScene::main());
  EXPECT_EQ(nearest<UIApplication>(*second), UIApplication::shared());
  EXPECT_EQ(nearest<UIWindow>(*box), nullptr);
}

TEST_F(UIViewTest, windowsShowTheirRootControllers) {
  // Writes down its life cycle, so that order and number of the calls can be compared.
  class Page : public UIViewController {
   public:
    Log calls;

   private:
    void viewDidLoad() override { calls.push_back("load"); }
    void viewWillAppear(bool) override { calls.push_back("will appear"); }
    void viewDidAppear(bool) override { calls.push_back("did appear"); }
    void viewWillLayoutSubviews() override { calls.push_back("will lay out"); }
    void viewDidLayoutSubviews() override { calls.push_back("did lay out"); }
    void viewDidDisappear(bool) override { calls.push_back("did disappear"); }
  };
  auto page = make<Page>();
  auto window = make<UIWindow>();
  window->setRootViewController(page);
  // Setting the root loads its view at once, while appearing waits until the window is shown.
  EXPECT_THAT(page->calls, ElementsAre("load"));
  window->makeKeyAndVisible();
  // One turn of the run loop brings the layout, and the controller has appeared only after that.
  RunLoop::main().run(0);
  EXPECT_THAT(page->calls, ElementsAre("load", "will appear", "will lay out", "did lay out", "did appear"));
  EXPECT_TRUE(window->isKeyWindow());

  UITraitCollection traits;
  traits.userInterfaceStyle = UIUserInterfaceStyle::dark;
  // The window was made without a frame, so it takes the screen's new size. Traits and safe area
  // come down to the controller and its view in the same call.
  UIScreen::main()->configure({800, 600}, traits, {20, 0, 0, 0});
  EXPECT_EQ(page->view()->frame(), CGRect(0, 0, 800, 600));
  EXPECT_EQ(page->traitCollection().userInterfaceStyle, UIUserInterfaceStyle::dark);
  EXPECT_EQ(page->view()->safeAreaInsets().top, 20);

  page->calls.clear();
  // A hidden window also leaves the application's list.
  window->setHidden(true);
  EXPECT_THAT(page->calls, ElementsAre("did disappear"));
  EXPECT_THAT(UIApplication::shared()->windows(), IsEmpty());
}

// Holds 10,000 views side by side and a chain of 1,000 below the first, so work that grows with
// the square of the views, or recursion that needs too much stack, would be felt here.
TEST_F(UIViewTest, manyAndDeepViewsStayCheap) {
  auto window = shownWindow();
  auto wide = make<UIView>(window->bounds());
  for (int i = 0; i < 10'000; i++) wide->addSubview(make<UIView>(CGRect(i, 0, 10, 10)));
  window->addSubview(wide);
  auto deepest = window->subviews()[0];
  for (int i = 0; i < 1'000; i++) {
    auto next = make<UIView>(CGRect(1, 0, 10, 10));
    deepest->addSubview(next);
    deepest = next;
  }
  window->layoutIfNeeded();
  // Each link of the chain lies 1 further right than the one above it, and there are 1,000.
  EXPECT_EQ(deepest->convertTo(CGPoint(), nullptr), (CGPoint{1000, 0}));
  // There are subviews at x 5000, but the point is outside the window, which is 300 wide, so
  // nothing is hit.
  EXPECT_EQ(window->hitTest({5000, 5}, nullptr), nullptr);
  // With nothing marked, a call must not walk the tree: 100,000 walks over some 11,000 views would
  // be more than a billion visits.
  for (int i = 0; i < 100'000; i++) window->layoutIfNeeded();
}
}

}
