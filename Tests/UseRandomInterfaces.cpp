// Builds interfaces at random and uses them as roughly as hosts and listeners may: views leave in the middle of
// callbacks, everything is resized, touched, animated and shown at once. In the end nothing may be left of them.
//   UseRandomInterfaces SEED COUNT
// Each run has a seed of its own: a crash can be repeated from the last number printed.
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <iostream>
#include <random>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDiffableDataSource.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"
#include "Platform/UIKit/Collections/UITableView.h"
#include "Platform/UIKit/Collections/UITableViewCell.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controllers/UISearchController.h"
#include "Platform/UIKit/Controllers/UISplitViewController.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/Controls/UISegmentedControl.h"
#include "Platform/UIKit/Controls/UISwitch.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Controls/UITextView.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIRefreshControl.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"
#include "Platform/UIKit/UIWindow.h"
#include "Platform/Vellum/Vellum.h"

using namespace CorvinaKit;

namespace {
// Each run builds a window full of random views, changes it some dozens of times while the run
// loop turns, closes it and reports which registered objects are still alive. The views, pages and
// handlers here call interfere() from their callbacks, which goes through Interface::current to
// the running interface and now and then makes another change right there. Its draws come from one
// generator seeded with the run's number. Objects are registered by weak references, which serve
// both as the pool that changes choose from and as the list checked at the end. Only one Interface
// can be in use at a time, since current is shared.
void interfere();  // now and then something else happens in the middle of a callback

// Holds nothing while it interferes: whoever calls a view must keep it.
template <class Base> class Restless : public Base {
 public:
  using Base::Base, Base::init;
  // The base finishes its own step first. The interference may take this very view out of its
  // superview, so nothing touches the view after it.
  void layoutSubviews() override { Base::layoutSubviews(), interfere(); }
  void updateConstraints() override { Base::updateConstraints(), interfere(); }
  void willMoveToSuperview(UIView* to) override { Base::willMoveToSuperview(to), interfere(); }
  void didMoveToSuperview() override { Base::didMoveToSuperview(), interfere(); }
  void didMoveToWindow() override { Base::didMoveToWindow(), interfere(); }
  void layoutMarginsDidChange() override { Base::layoutMarginsDidChange(), interfere(); }
  void tintColorDidChange() override { Base::tintColorDidChange(), interfere(); }
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override {
    Base::traitCollectionDidChange(previous), interfere();
  }
  void touchesBegan(const std::vector<Ref<UITouch>>& touches, UIEvent* event) override {
    Base::touchesBegan(touches, event), interfere();
  }
  void touchesEnded(const std::vector<Ref<UITouch>>& touches, UIEvent* event) override {
    Base::touchesEnded(touches, event), interfere();
  }
  CGSize intrinsicContentSize() const override {
    // Measured before the interference, which may change the text or the constraints: the caller
    // gets the size of the view as it was when asked.
    const auto size = Base::intrinsicContentSize();
    interfere();
    return size;
  }
  CGSize sizeThatFits(CGSize space) const override {
    const auto size = Base::sizeThatFits(space);
    interfere();
    return size;
  }
  Ref<UIView> viewForFirstBaselineLayout() override {
    // The local reference keeps the answer alive while the interference may remove it from the
    // interface.
    auto view = Base::viewForFirstBaselineLayout();
    interfere();
    return view;
  }
};

// These callbacks replace those of UIViewController without calling them. Controllers registered
// as Page are also the ones that changeScreen() lets present and dismiss.
class Page : public UIViewController {
 public:
  void viewWillAppear(bool) override { interfere(); }
  void viewDidAppear(bool) override { interfere(); }
  void viewWillDisappear(bool) override { interfere(); }
  void viewDidDisappear(bool) override { interfere(); }
  void viewWillLayoutSubviews() override { interfere(); }
  void viewDidLayoutSubviews() override { interfere(); }
  void didMove(Ref<UIViewController>) override { interfere(); }
};

// One kind of object serves as the target of controls and gestures and as the delegate of lists,
// scroll views and pans. handlerOf() ties each to the object it serves.
class Handler : public Object, public UICollectionViewDelegate, public UIGestureRecognizerDelegate {
 public:
  void recognized() { interfere(); }
  void willDisplay(UICollectionView&, const Ref<UICollectionViewCell>&, const IndexPath&) override { interfere(); }
  void didEndDisplaying(UICollectionView&, const Ref<UICollectionViewCell>&, const IndexPath&) override { interfere(); }
  void didSelectItemAt(UICollectionView&, const IndexPath&) override { interfere(); }
  void didDeselectItemAt(UICollectionView&, const IndexPath&) override { interfere(); }
  void scrollViewDidScroll(UIScrollView&) override { interfere(); }
  bool gestureRecognizerShouldBegin(UIGestureRecognizer&) override {
    interfere();
    // No gesture is refused, so it goes on into whatever the interference has left of its view.
    return true;
  }
  bool gestureRecognizerShouldReceive(UIGestureRecognizer&, UITouch&) override {
    interfere();
    return true;
  }
};

class Rows : public Handler, public UITableViewDataSource, public UITableViewDelegate {
 public:
  // newView() sets it to 0 to 11 before the table gets its rows. It must not change later without
  // a reload, or the table would ask for rows that don't fit its count.
  int count = 0;
  NSInteger numberOfRowsInSection(UITableView&, NSInteger) override { return count; }
  Ref<UITableViewCell> cellForRowAt(UITableView&, const IndexPath& path) override {
    auto cell = make<Restless<UITableViewCell>>(UITableViewCell::Style::subtitle, "row");
    cell->textLabel()->setText("Row " + path.description());
    // The cell is finished and held by the local reference here, so it survives even if the change
    // reloads or removes its table.
    interfere();
    return cell;
  }
  void didSelectRowAt(UITableView&, const IndexPath&) override { interfere(); }
};

struct Hosted {  // a view of the toolkit within a declaration
  // This label isn't passed to keep(), so changes don't pick it and close() doesn't look for it.
  Ref<UIView> makeUIView() const { return make<Restless<UILabel>>(); }
  void updateUIView(UIView&) const { interfere(); }
};

using Source = UICollectionViewDiffableDataSource<int, int>;

// Owns the window and the random numbers of one run. The order of calls is constructor, use(),
// close(); after close() there is no window left to use.
class Interface {
 public:
  explicit Interface(std::uint64_t seed) : random_(seed) {
    resetUIKit();
    // From here on callbacks reach this object, so views are already disturbed while the first
    // interface is being built. random_ and calm_ are ready by then, as members are initialised
    // before the constructor's body.
    current = this;
    window_ = make<Restless<UIWindow>>(CGRect(0, 0, 390, 700));
    keep(window_);
    window_->setRootViewController(controller());
    window_->makeKeyAndVisible();
    // 0 to 19 attempts. addView() may decline, so fewer views may arrive.
    for (int i = below(20); i > 0; --i) addView();
  }

  void use() {
    // 10 to 49 changes. After about half of them the run loop turns for 0 to 0.35 seconds, so
    // changes pile up without a layout between them as well as meet animations halfway.
    for (int i = 10 + below(40); i > 0; --i) {
      change();
      if (below(2) == 0) RunLoop::main().run(0.05 * below(8));
    }
    if (oneIn(8)) window_->paint(*make<CGContext>(window_->bounds().size, 1));
  }

  // What is still alive after everything has been closed.
  std::vector<std::string> close() {
    // Claims the deepest nesting, so maybeChange() returns at once and callbacks during the
    // closing put nothing new into the interface.
    changesWithin_ = mostChangesWithin;
    // touch() may have left a button pressed or the pointer over a view. Both are ended while the
    // window still exists.
    InputDispatcher::shared().cancelled();
    InputDispatcher::shared().pointerLeft();
    window_->setRootViewController(nullptr);
    window_->setHidden(true);
    window_.reset();
    // Gives animations, transitions and postponed work ten seconds to end and let go of their
    // views. What lives on after that counts as left.
    RunLoop::main().run(10);
    std::vector<std::string> left;
    for (const auto& object : objects_)
      if (const auto living = object.lock()) left.push_back(describeWithSuperviews(*living));
    // From here interfere() does nothing, so callbacks set off by the reset can't reach an
    // interface that is finished.
    current = nullptr;
    resetUIKit();
    return left;
  }

  // The limit keeps callbacks from setting each other off without end: a change made by use() may
  // contain a second, that one a third, and the third no more. At the limit no random number is
  // drawn. With a calm_ of 50, about one callback in 50 changes something.
  void maybeChange() {
    if (changesWithin_ >= mostChangesWithin || !oneIn(calm_)) return;
    ++changesWithin_;
    change();
    --changesWithin_;
  }

  // Set by the constructor and null again after close(). It doesn't own the interface.
  static Interface* current;

 private:
  static constexpr int mostChangesWithin = 2;

  static std::string describeWithSuperviews(Object& object) {
    auto text = object.description();
    auto* view = dynamic_cast<UIView*>(&object);
    // Names at most 20 superviews, which bounds the line for deeply nested views. Objects that
    // aren't views are described alone.
    constexpr int deepest = 20;
    auto above = view ? view->superview() : nullptr;
    for (int depth = 0; above && depth < deepest; ++depth) {
      text += " in " + above->description();
      above = above->superview();
    }
    return text;
  }
  // Gives 0 to limit - 1. A limit of 0 or less counts as 1 and gives 0, which useList() needs for
  // a list without sections. The standard fixes the output of mt19937_64 but not that of its
  // distributions, so the remainder yields the same numbers with every library.
  int below(int limit) { return int(random_() % unsigned(std::max(limit, 1))); }
  bool oneIn(int number) { return below(number) == 0; }
  // Registers the object without prolonging its life and hands it back, so a call can be wrapped
  // around its making. What isn't registered can neither be picked by any() nor reported by
  // close().
  template <class T> Ref<T> keep(Ref<T> object) {
    objects_.push_back(object);
    return object;
  }
  // Collects strong references to the living objects of that type, in the order of their
  // registration, and picks one; null if there is none. The reference returned keeps the object
  // alive while the caller changes it, even if a callback removes it from the interface.
  template <class T> Ref<T> any() {  // still in use
    std::vector<Ref<T>> found;
    for (const auto& object : objects_)
      if (auto living = as<T>(object.lock())) found.push_back(std::move(living));
    return found.empty() ? nullptr : found[std::size_t(below(int(found.size())))];
  }
  Ref<Handler> handlerOf(Object& object) {  // lives as long as the object
    auto handler = keep(make<Handler>());
    // The handler's own address is the key, so a second handler for the same object, as for a tap
    // and then a pan, doesn't replace the first.
    object.setAssociatedObject(handler.get(), handler);
    return handler;
  }

  // 0 to 11 words, so the text may be empty. It mixes both writing directions, letters of several
  // bytes and an emoji within one line.
  std::string text() {
    static constexpr std::array<std::string_view, 8> words{"The",  "harbour", "lighthouse", "Überraschung",
                                                           "שלום", "עולם",    "1999",       "🦀"};
    std::string text;
    for (int i = below(12); i > 0; --i) text.append(words[std::size_t(below(int(words.size())))]).append(" ");
    // 3000 letters without a space can't be wrapped between words.
    if (oneIn(40)) text += std::string(3000, 'm');
    return text;
  }
  // May be empty, and may reach far beyond the window: x 299 with width 399 ends at 698, where the
  // first window is 390 wide.
  CGRect frame() { return {CGFloat(below(300)), CGFloat(below(500)), CGFloat(below(400)), CGFloat(below(300))}; }
  CGPoint place() { return {CGFloat(below(400)), CGFloat(below(700))}; }

  // Doesn't register the view; those who call it wrap it in keep(). The numbers without a case of
  // their own, 14 and 15, give a plain view.
  Ref<UIView> newView() {
    switch (below(16)) {
      case 0:
      case 1:
      case 2: {
        auto stack = make<Restless<UIStackView>>(frame());
        changeStack(*stack);
        return stack;
      }
      case 3:
      case 4: {
        auto label = make<Restless<UILabel>>(frame());
        label->setNumberOfLines(below(4));
        label->setText(text());
        return label;
      }
      case 5:
        return newButton();
      case 6:
        return make<Restless<UITextField>>(frame());
      case 7: {
        auto scrollView = make<Restless<UIScrollView>>(frame());
        // Often smaller than the frame, so some of these views have nothing to scroll.
        scrollView->setContentSize({CGFloat(below(900)), CGFloat(below(2000))});
        scrollView->setDelegate(handlerOf(*scrollView));
        return scrollView;
      }
      case 8:
        return newList();
      case 9: {
        auto textView = make<Restless<UITextView>>(frame());
        textView->setText(text());
        return textView;
      }
      case 10:
        return make<Restless<UIVisualEffectView>>(make<UIBlurEffect>(UIBlurEffectStyle::regular));
      case 11:
        return newControl();
      case 12: {
        auto table = make<Restless<UITableView>>(frame());
        auto rows = keep(make<Rows>());
        rows->count = below(12);
        // The table holds its rows this way and they should go with it. As they are registered
        // too, close() reports them if they don't.
        table->setAssociatedObject(rows.get(), rows);
        table->setDataSource(rows);
        table->setDelegate(rows);
        return table;
      }
      case 13:
        return make<Restless<Vellum::HostingView>>(declaration(3));
      default:
        return make<Restless<UIView>>(frame());
    }
  }

  Ref<UIView> newControl() {
    Ref<UIControl> control;
    // Each kind has the same chance: one third here, then half of the remaining two thirds for the
    // switch, and the rest for the refresh control.
    if (oneIn(3)) {
      control = make<Restless<UISegmentedControl>>(std::vector<std::string>{"One", "Two"});
    } else if (oneIn(2)) {
      control = make<Restless<UISwitch>>(frame());
    } else {
      control = make<Restless<UIRefreshControl>>(frame());
    }
    // Only a plain pointer is passed on. It stays valid because the control holds its handler as
    // an associated object.
    control->addTarget({handlerOf(*control).get(), &Handler::recognized}, UIControl::Event::valueChanged);
    return control;
  }

  // Each level passes on a depth smaller by one, so the nesting ends: at 0 there is only a text or
  // a hosted label. From depth 3 there are at most 27 of these, if every level is a VStack of
  // three.
  Vellum::View declaration(int depth) {
    if (depth == 0 || oneIn(4)) return oneIn(4) ? Vellum::View(Hosted{}) : Vellum::Text(text());
    const auto inner = [&] { return declaration(depth - 1); };
    switch (below(6)) {
      case 0:
        return Vellum::HStack({inner(), inner()});
      case 1:
        return Vellum::Button([] { interfere(); }, inner());
      case 2:
        return inner().padding(CGFloat(below(20)));
      case 3:
        return inner().onAppear([] { interfere(); }).onDisappear([] { interfere(); });
      case 4:
        // The content is declared once, outside the closure. Drawn inside it, it would be another
        // one each time the reader is evaluated.
        return Vellum::GeometryReader([view = inner()](const Vellum::GeometryProxy&) {
          interfere();
          return view;
        });
      default:
        return Vellum::VStack({inner(), inner(), inner()});
    }
  }

  Ref<UIView> newButton() {
    auto button = make<Restless<UIButton>>(frame());
    button->setTitle(text(), UIControl::State::normal);
    button->addAction(make<UIAction>("", [](UIAction&) { interfere(); }), UIControl::Event::touchUpInside);
    // One button in three also has a menu, and half of those open it at the press itself. Choosing
    // from it interferes as the button's own action does.
    if (oneIn(3)) {
      const auto action = [] { return make<UIAction>("Choose", [](UIAction&) { interfere(); }); };
      button->setMenu(make<UIMenu>("", std::vector<Ref<UIMenuElement>>{action(), action()}));
      button->setShowsMenuAsPrimaryAction(oneIn(2));
    }
    return button;
  }

  Ref<UIView> newList() {
    auto layout = make<UICollectionViewCompositionalLayout>([](NSInteger section, const auto&) {
      NSCollectionLayoutItem item;
      item.layoutSize = {NSCollectionLayoutDimension::fractionalWidth(1), NSCollectionLayoutDimension::estimated(50)};
      NSCollectionLayoutSection description(item);
      // Even sections are plain rows as wide as the list. Odd ones get groups 120 points wide that
      // scroll sideways, so one list mixes both ways of scrolling.
      if (section % 2 == 0) return description;
      description.group.layoutSize.width = NSCollectionLayoutDimension::absolute(120);
      description.orthogonalScrollingBehavior =
          NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
      return description;
    });
    auto list = make<Restless<UICollectionView>>(frame(), layout);
    list->registerCell<Restless<UICollectionViewListCell>>("cell");
    auto source =
        make<Source>(list, [](UICollectionView& view, const IndexPath& path, int) -> Ref<UICollectionViewCell> {
          auto cell = view.dequeueReusableCell("cell", path);
          // Goes through current rather than capturing the interface, so a cell asked for after
          // close() has cleared it is merely left unfilled.
          if (current) current->fill(*cell);
          return cell;
        });
    // Registered so that change() can find the source again and apply other snapshots. The list
    // holds it through the association below.
    keep(source);
    list->setAssociatedObject(source.get(), source);
    list->setDelegate(handlerOf(*list));
    changeList(*source);
    return list;
  }

  void fill(UICollectionViewCell& cell) {
    auto content = cell.contentView();
    // Cells are reused, so the label and its constraints are made only once; later calls just
    // change the text.
    if (content->subviews().empty()) {
      auto label = keep(make<Restless<UILabel>>());
      label->setNumberOfLines(0);
      // Otherwise the constraints made from its frame would contradict the four edges below.
      label->setTranslatesAutoresizingMaskIntoConstraints(false);
      content->addSubview(label);
      // addSubview() runs callbacks, and one of them may already have moved the label elsewhere.
      // Constraints to a view outside its tree couldn't be activated.
      if (label->superview() != content) return;
      NSLayoutConstraint::activate({label->leadingAnchor().constraintEqualTo(content->leadingAnchor()),
                                    label->trailingAnchor().constraintEqualTo(content->trailingAnchor()),
                                    label->topAnchor().constraintEqualTo(content->topAnchor()),
                                    label->bottomAnchor().constraintEqualTo(content->bottomAnchor())});
    }
    // The first subview need not be the label any more, so its type is asked.
    if (auto label = as<UILabel>(content->subviews().front())) label->setText(text());
    interfere();
  }

  // Applies 0 to 3 sections with 0 to 11 items each; no section at all empties the list.
  // Successive snapshots draw from the same small numbers, so items stay, move, come and go
  // between them.
  void changeList(Source& source) {
    Source::Snapshot snapshot;
    for (int section = 0, sections = below(4); section < sections; ++section) {
      snapshot.appendSections({section});
      std::vector<int> items;
      // Each section has twenty numbers of its own: a 5 drawn in section 2 is item 45, which no
      // other section can have. Within a section the same number may be drawn twice.
      for (int i = below(12); i > 0; --i) items.push_back(below(20) + section * 20);
      snapshot.appendItems(items, section);
      if (!items.empty() && oneIn(2)) snapshot.reloadItems({items.front()});
    }
    source.apply(std::move(snapshot), oneIn(2), [] { interfere(); });
  }

  void useList() {
    auto list = any<UICollectionView>();
    if (!list) return;
    const auto sections = list->numberOfSections();
    // May point to nothing: the item is 0 to 11 whatever the section holds, and without sections
    // the section is 0.
    const IndexPath path(below(12), below(int(sections)));
    switch (below(12)) {
      case 0:
        return list->reloadData();
      case 1:
        return list->reloadSections({path.section()});
      case 2:
        return list->setEditing(!list->isEditing());
      case 3:
        return list->setAllowsMultipleSelection(oneIn(2));
      case 4:
        return list->tapItem(path);
      case 5:
        return list->selectItem(path, oneIn(2), UICollectionView::ScrollPosition::left);
      case 6:
        list->revealSwipeActions(path, oneIn(2));
        return;
      case 7:
        // The move is left open. It ends only when case 8 is drawn, perhaps after the list has
        // changed under it, and that case also comes without any move begun.
        if (list->beginMove(path)) list->continueMove(place());
        return;
      case 8:
        return list->endMove();
      case 9:
        return list->deselectAllItems(oneIn(2));
      default:
        return list->scrollToItem(path, UICollectionView::ScrollPosition(below(3)), oneIn(2));
    }
  }

  // A third are navigation controllers, 1/9 tabs, 5/72 split views and the rest pages. Tabs and
  // split views call this twice, which makes 26/72 further controllers on average, fewer than one,
  // so the nesting dies out.
  Ref<UIViewController> controller() {
    if (oneIn(3)) {
      auto stack = keep(make<UINavigationController>());
      stack->setViewControllers({page()});
      return stack;
    }
    if (oneIn(6)) {
      auto tabs = keep(make<UITabBarController>());
      tabs->setViewControllers({controller(), controller()});
      return tabs;
    }
    if (oneIn(8)) {
      auto split = keep(make<UISplitViewController>());
      split->setViewController(controller(), UISplitViewController::Column::primary);
      split->setViewController(controller(), UISplitViewController::Column::secondary);
      return split;
    }
    return page();
  }
  Ref<UIViewController> page() {
    auto page = keep(make<Page>());
    // The other half keep the view that UIViewController makes for itself.
    if (oneIn(2)) page->setView(keep(newView()));
    page->setTitle(text());
    if (oneIn(4)) page->navigationItem()->setSearchController(keep(make<UISearchController>()));
    return page;
  }

  void addView() {
    auto into = any<UIView>();
    if (!into || !into->window()) return;  // a list inside one of its waiting cells would keep itself
    // One time in four a view that exists already is moved from wherever it is, otherwise a new
    // one is made.
    auto view = oneIn(4) ? any<UIView>() : keep(newView());
    // Windows and the views that belong to a controller stay where they are.
    if (!view || as<UIWindow>(view) || view->viewController()) return;
    // One time in four a stack gets it as an ordinary subview, which it doesn't arrange. The
    // index, here and below, may lie beyond the last view.
    if (auto stack = as<UIStackView>(into); stack && !oneIn(4)) return stack->insertArrangedSubview(view, below(4));
    // Such a view is placed by constraints alone, and by nothing until constrain() happens to pick
    // it.
    if (oneIn(2)) view->setTranslatesAutoresizingMaskIntoConstraints(false);
    into->insertSubviewAt(view, below(5));
  }

  void constrain() {
    // Both may be the same view. If the first is found so is the second, since the first is held
    // here and is itself in the pool; hence only top is checked for null below.
    auto one = any<UIView>(), other = any<UIView>();
    auto top = one;
    while (top && top->superview()) top = top->superview();
    // Only views with a common ancestor can be constrained to each other, so the second must lie
    // in the tree that the first belongs to.
    if (!top || !top->contains(*other)) return;
    const auto activate = [&](const Ref<NSLayoutConstraint>& constraint) {
      keep(constraint);
      // Set before activation, while no layout depends on it yet. The other half stay required, so
      // contradictions between required constraints do occur.
      if (oneIn(2)) constraint->setPriority(UILayoutPriority(1 + below(1000)));
      constraint->setActive(true);
    };
    // -10 to 49. The default case uses it as a height, which may thus be negative.
    const CGFloat distance = below(60) - 10;
    switch (below(7)) {
      case 0:
        return activate(one->leadingAnchor().constraintEqualTo(other->leadingAnchor(), distance));
      case 1:
        return activate(one->topAnchor().constraintEqualTo(other->bottomAnchor(), distance));
      case 2:
        return activate(one->firstBaselineAnchor().constraintEqualTo(other->lastBaselineAnchor(), distance));
      case 3:
        return activate(one->widthAnchor().constraintEqualTo(other->widthAnchor(), 0.5));
      case 4:
        return activate(one->trailingAnchor().constraintEqualTo(other->layoutMarginsGuide()->trailingAnchor()));
      case 5:
        return activate(one->firstBaselineAnchor().constraintEqualTo(other->firstBaselineAnchor()));
      default:
        return activate(one->heightAnchor().constraintEqualToConstant(distance));
    }
  }

  // Half the time the constant changes, a quarter the priority, and a quarter the constraint is
  // switched off. One that is off can still be picked while something holds it.
  void changeConstraint() {
    auto constraint = any<NSLayoutConstraint>();
    if (!constraint) return;
    if (oneIn(2)) return constraint->setConstant(below(100));
    if (oneIn(2)) return constraint->setPriority(UILayoutPriority(1 + below(1000)));
    constraint->setActive(false);
  }

  void changeStack(UIStackView& stack) {
    // The casts rely on two axes and six alignments, numbered from 0 without gaps.
    stack.setAxis(UIStackView::Axis(below(2)));
    stack.setAlignment(UIStackView::Alignment(below(6)));
    stack.setDistribution(std::array{UIStackView::Distribution::fill, UIStackView::Distribution::fillEqually,
                                     UIStackView::Distribution::equalSpacing,
                                     UIStackView::Distribution::equalCentering}[std::size_t(below(4))]);
    stack.setSpacing(below(20));
    stack.setBaselineRelativeArrangement(oneIn(4));
    stack.setLayoutMarginsRelativeArrangement(oneIn(4));
  }

  // Changes one view that any() picks, whether or not it is in the window: it may be waiting
  // outside, or be a mask. Windows are left to resize().
  void changeView() {
    auto view = any<UIView>();
    if (!view || as<UIWindow>(view)) return;
    switch (below(18)) {
      case 0:
        return view->setFrame(frame());
      case 13:
        // The offset is chosen without regard to the content, so it may lie beyond its end.
        if (auto scrollView = as<UIScrollView>(view)) scrollView->setContentOffset(place(), oneIn(2));
        return;
      case 14:
        // The picture becomes a subview of what it shows, so the next one may contain it.
        if (auto snapshot = view->snapshotView(oneIn(2))) view->addSubview(keep(snapshot));
        return;
      case 15:
        return view->setMask(oneIn(2) ? keep(newView()) : nullptr);
      case 16:
        // The inner call picks a view of its own, usually another than the one in transition. It
        // may draw this case again, but only one time in 18.
        return UIView::transition(view, 0.2, 0, [&] { changeView(); });
      case 1:
        return view->setHidden(!view->isHidden());
      case 2:
        return view->setTranslatesAutoresizingMaskIntoConstraints(oneIn(2));
      case 3:
        return view->invalidateIntrinsicContentSize();
      case 4:
        return view->setNeedsLayout();
      case 5:
        return view->layoutIfNeeded();
      case 6:
        // The width is demanded with 1000, the required priority, while a height of 0 is merely
        // wished for with 50: the view answers how high it is at that width.
        view->systemLayoutSizeFitting({CGFloat(below(400)), 0}, 1000, 50);
        return;
      case 7:
        return view->setLayoutMargins({CGFloat(below(20)), CGFloat(below(20)), 0, 0});
      case 8:
        return view->setTintColor(oneIn(2) ? UIColor::systemRed() : nullptr);
      case 9:
        return view->sizeToFit();
      case 10: {
        // Many views refuse this. The text then goes to whatever had the focus before, if
        // anything.
        view->becomeFirstResponder();
        return InputDispatcher::shared().type("a b\n");
      }
      case 11: {
        // The recogniser gets a plain pointer to the handler, which the view holds as an
        // associated object.
        auto tap = keep(make<UITapGestureRecognizer>(TargetAction(handlerOf(*view).get(), &Handler::recognized)));
        tap->setNumberOfTapsRequired(1 + below(2));
        return view->addGestureRecognizer(tap);
      }
      case 12: {
        auto handler = handlerOf(*view);
        auto pan = keep(make<UIPanGestureRecognizer>(TargetAction(handler.get(), &Handler::recognized)));
        pan->setDelegate(handler);
        return view->addGestureRecognizer(pan);
      }
      default:
        // New content suits only these three kinds; with any other view nothing happens.
        if (auto label = as<UILabel>(view)) label->setText(text());
        if (auto host = as<Vellum::HostingView>(view)) host->setRootView(declaration(3));
        if (auto table = as<UITableView>(view)) table->reloadData();
    }
  }

  // Pressing, moving and releasing are drawn separately, so a press may stay down through many
  // other changes and a release may come without one. The last two cases are complete gestures.
  void touch() {
    auto& input = InputDispatcher::shared();
    switch (below(6)) {
      case 0:
        return input.pressed(place(), oneIn(4) ? PointerButton::secondary : PointerButton::primary);
      case 1:
        return input.pointerMoved(place());
      case 2:
        return input.released(place());
      case 3:
        return input.wheelTurned(place(), {CGFloat(below(200) - 100), CGFloat(below(400) - 200)});
      case 4:
        // A reference of its own keeps the window alive until the call returns, whatever its
        // callbacks do.
        return input.drag(Ref<UIWindow>(window_).get(), place(), place(), 1 + below(5));
      default:
        return input.tap(Ref<UIWindow>(window_).get(), place(), 1 + below(2));
    }
  }

  // Tries one thing after another and does the first that is drawn and possible: the navigation,
  // the tabs, another root, and last dismissing or presenting from a page.
  void changeScreen() {
    const bool isAnimated = oneIn(2);
    if (auto stack = any<UINavigationController>(); stack && oneIn(2)) {
      if (oneIn(2)) return stack->pushViewController(page(), isAnimated);
      if (oneIn(3)) return stack->setViewControllers({page(), page()}, isAnimated);
      stack->popViewController(isAnimated);
      return;
    }
    if (auto tabs = any<UITabBarController>(); tabs && oneIn(2)) return tabs->setSelectedIndex(below(2));
    if (oneIn(12)) return window_->setRootViewController(controller());
    auto presenter = any<Page>();
    // Only a page on the screen may present. isViewLoaded() is asked first because view() would
    // otherwise load the view just for the question.
    if (!presenter || !presenter->isViewLoaded() || !presenter->view()->window()) return;
    if (oneIn(3)) return presenter->dismiss(isAnimated, [] { interfere(); });
    if (oneIn(3)) {
      auto alert = keep(make<UIAlertController>(
          text(), text(), oneIn(2) ? UIAlertControllerStyle::alert : UIAlertControllerStyle::actionSheet));
      alert->addAction(make<UIAlertAction>("OK", UIAlertActionStyle::cancel, [] { interfere(); }));
      return presenter->present(alert, isAnimated);
    }
    auto next = controller();
    next->setModalPresentationStyle(std::array{UIModalPresentationStyle::fullScreen,
                                               UIModalPresentationStyle::pageSheet, UIModalPresentationStyle::formSheet,
                                               UIModalPresentationStyle::popover}[std::size_t(below(4))]);
    // The source may be a view outside the window, or the presenter's own.
    if (auto popover = next->popoverPresentationController()) popover->setSourceView(any<UIView>());
    presenter->present(next, isAnimated, [] { interfere(); });
  }

  void resize() {
    // A copy: what isn't set below stays as the window has it.
    auto traits = window_->traitCollection();
    const bool isWide = oneIn(2);
    traits.horizontalSizeClass = isWide ? UIUserInterfaceSizeClass::regular : UIUserInterfaceSizeClass::compact;
    traits.layoutDirection =
        oneIn(3) ? UIUserInterfaceLayoutDirection::rightToLeft : UIUserInterfaceLayoutDirection::leftToRight;
    traits.preferredContentSizeCategory =
        oneIn(3) ? UIContentSizeCategory::accessibilityExtraExtraExtraLarge : UIContentSizeCategory::large;
    // Size and traits arrive together, as when a device is turned. Narrow windows are 320 to 419
    // points wide, wide ones 1024, and both 500 to 799 high.
    window_->resize({isWide ? 1024.0 : 320 + below(100), 500.0 + below(300)}, traits);
  }

  // The one entrance for changes, from use() as well as from callbacks. Of 16 draws three add a
  // view and three change one; the rest are spread over the other kinds.
  void change() {
    switch (below(16)) {
      case 0:
      case 1:
      case 2:
        return addView();
      case 3:
        // The same views are spared as in addView(). One that is removed goes as soon as nothing
        // else holds it, unless addView() puts it back before.
        if (auto view = any<UIView>(); view && !as<UIWindow>(view) && !view->viewController())
          view->removeFromSuperview();
        return;
      case 4:
      case 5:
        return constrain();
      case 6:
        if (auto stack = any<UIStackView>(); stack && oneIn(2)) return changeStack(*stack);
        return changeConstraint();
      case 7:
        if (auto source = any<Source>(); source && oneIn(2)) return changeList(*source);
        return useList();
      case 8:
      case 9:
        return touch();
      case 10:
        return changeScreen();
      case 11:
        return resize();
      case 12:
        // Animations start only from the outermost change. Raising the count keeps the change
        // inside from starting another and leaves callbacks one level less.
        if (changesWithin_ > 0) return;
        ++changesWithin_;
        // The completion captures nothing: it may run long after this call, and by way of
        // interfere() it does nothing once the interface is closed.
        UIView::animate(
            0.2, [&] { change(); }, [](bool) { interfere(); });
        --changesWithin_;
        return;
      default:
        return changeView();
    }
  }

  // Must stay above calm_, whose initial value is drawn from it: members are initialised in the
  // order of their declaration.
  std::mt19937_64 random_;
  std::vector<Weak<Object>> objects_{};
  Ref<UIWindow> window_{};
  // How many changes are under way inside another; 0 while only use() is changing something.
  int changesWithin_ = 0;
  // 10 to 109, drawn once: some runs are disturbed ten times as often as others.
  int calm_ = 10 + below(100);  // one callback in so many does something else
};
Interface* Interface::current = nullptr;

// Called from callbacks at any time, also between two runs, when there is no interface to change.
void interfere() {
  if (Interface::current) Interface::current->maybeChange();
}

int useRandomInterfaces(std::uint64_t seed, std::uint64_t count) {
  constexpr unsigned longest = 20;  // seconds for one run: nothing may hold up the interface
  int failures = 0;
  // The number is the seed: 5 and 3 as arguments give the runs 5, 6 and 7, and 6 with 1 repeats
  // the second alone.
  for (std::uint64_t number = seed; number < seed + count; ++number) {
    // std::endl flushes, so the number is out before anything can crash.
    std::cout << number << std::endl;
    // Each call replaces the alarm before it, so every run has its own 20 seconds. If they pass,
    // SIGALRM ends the process, and the last number printed names the run.
    alarm(longest);
    // Declared before the interface, so it is destroyed after it and also takes in what is logged
    // while that goes.
    LogCapture log;  // contradictory constraints are no fault here
    Interface interface(number);
    interface.use();
    const auto left = interface.close();
    // Adds one for a run with anything left, however many objects there are.
    failures += !left.empty();
    for (const auto& object : left) std::cout << "Left of " << number << ": " << object << std::endl;
  }
  std::cout << count << " interfaces, " << failures << " failures\n";
  return failures > 0;
}

// Reads the digits at the start: "12x" gives 12. Text that doesn't start with a digit, or a number
// too large, leaves 0, which as COUNT means no run at all.
std::uint64_t number(std::string_view text) {
  std::uint64_t number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}
}

int main(int argc, char** argv) {
  if (argc == 3) return useRandomInterfaces(number(argv[1]), number(argv[2]));
  std::cerr << "UseRandomInterfaces SEED COUNT\n";
  return 1;
}
