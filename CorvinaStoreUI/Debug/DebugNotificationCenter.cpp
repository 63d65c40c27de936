/*
 * Shows messages as cards in a window of its own above the app. A post that passes the enabled
 * check builds the window and its controller if needed, and the controller adds a card to a
 * vertical stack. A tap, a timer, the limit on cards and popAllButNewest all close a card through
 * the same pop. A card's hidden flag doubles as the mark that it is leaving, and the window hides
 * when the last card has been removed.
 */
#include "CorvinaStoreUI/Debug/DebugNotificationCenter.h"

#include <utility>
#include <vector>

#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Controls/Presentation/KeyWindowProvider.h"
#include "CorvinaStoreUI/Pages/Orientations.h"
#include "CorvinaStoreUI/Primitives/UserDefaults.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/Timer.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Layout/NSLayoutAnchor.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// The colour is half transparent and lies over the card's white, which makes it pale: a warning's
// green of 149 comes out at about (149 + 255) / 2 = 202.
Ref<UIColor> cardColor(DebugNotificationCenter::Level level) {
  using Level = DebugNotificationCenter::Level;
  const auto color = [](int red, int green, int blue) {
    return UIColor::rgb(red / 255.0, green / 255.0, blue / 255.0, 0.5);
  };
  return level == Level::info ? color(0, 122, 255) : level == Level::warning ? color(255, 149, 0) : color(255, 59, 48);
}

// The card only holds its tap action and timer; the stack controller supplies both and decides
// when the card goes.
class CardView : public UIView {
 public:
  void init(const std::string& message, const Ref<UIColor>& color);
  void setTapAction(Block action) { tapAction_ = std::move(action); }
  const Ref<Timer>& timer() const { return timer_; }
  void setTimer(Ref<Timer> timer) { timer_ = std::move(timer); }  // that ends its stay

 private:
  void didTapFrom(UITapGestureRecognizer* recognizer);

  Block tapAction_;
  Ref<Timer> timer_;
};

void CardView::init(const std::string& message, const Ref<UIColor>& color) {
  UIView::init(CGRect());
  constexpr CGFloat cornerRadius = 10;
  setCornerRadius(cornerRadius);
  // Without clipping, the text would hang out of a card that is still opening or closing.
  setClipsToBounds(true);
  setLayoutMargins({8, 16, 8, 16});
  setBackgroundColor(UIColor::white());
  setOverrideUserInterfaceStyle(UIUserInterfaceStyle::light);  // for the text, which stands on a pale card
  addGestureRecognizer(make<UITapGestureRecognizer>(TargetAction(this, &CardView::didTapFrom)));

  const auto tint = make<UIView>();
  tint->setBackgroundColor(color);
  tint->setCornerRadius(cornerRadius);
  constrainFullSizeSubview(*this, tint);

  // Takes the text size from the system preference instead of the traits that the view inherits.
  UITraitCollection systemTextSize;
  systemTextSize.preferredContentSizeCategory =
      UIContentSizeCategoryPreference::system().preferredContentSizeCategory();
  const auto label = make<UILabel>();
  label->setFont(UIFont::preferredFont(UIFontTextStyle::body, systemTextSize));
  label->setNumberOfLines(5);
  label->setLineBreakMode(NSLineBreakMode::byWordWrapping);
  label->setText(message);
  addConstrainedSubviews(*this, {label});
  const auto edges = layoutMarginsSubviewConstraints(*this, label, {}, UIRectEdge::all);
  edges[2]->setPriority(500);  // the bottom: the text keeps its height while the card opens and closes
  NSLayoutConstraint::activate(edges);
}

void CardView::didTapFrom(UITapGestureRecognizer* recognizer) {
  if (recognizer->state() != UIGestureRecognizer::State::ended) return;
  const auto act = tapAction_;  // the card may go meanwhile
  act();
}

}

class StatusBarOverlayWindow : public UIWindow {  // lets the touches beside its interaction view through
 public:
  using UIWindow::init;
  void init(CGRect frame) override {
    UIWindow::init(frame);
    setWindowLevel(statusBarLevel);
  }
  void setInteractionView(const Ref<UIView>& view) { interactionView_ = view; }
  // The app's window stays key, and so keeps the keyboard, while cards are shown.
  bool canBecomeKeyWindow() const override { return false; }
  bool pointInside(CGPoint point, UIEvent* event) const override {
    // Once the stack is gone no point counts as inside, and touches go to the windows below.
    const auto view = interactionView_.lock();
    return view && view->pointInside(view->convertFrom(point, this), event);
  }
  Ref<UIView> hitTest(CGPoint point, UIEvent* event) override {
    const auto hit = UIWindow::hitTest(point, event);
    // A hit on the bare window means that no subview wanted the touch, so it is passed on.
    return hit.get() == this ? nullptr : hit;
  }

 private:
  Weak<UIView> interactionView_;
};

class CardStackViewController : public UIViewController {  // the oldest card on top
 public:
  void viewDidLoad() override;
  UIInterfaceOrientationMask supportedInterfaceOrientations() const override;
  const Ref<UIStackView>& cardStackView() const { return cardStackView_; }
  void show(const std::string& message, const Ref<UIColor>& color, Block tapAction, TimeInterval duration);
  void popAllButNewest();

 private:
  static constexpr int maximumNumberOfCards = 3;
  static constexpr double animationDuration = 0.3;
  std::vector<Ref<CardView>> cards() const;  // the oldest first
  void trimToMaximum();
  void pop(const Ref<CardView>& card);
  void remove(const Ref<CardView>& card);

  Ref<UIStackView> cardStackView_;
};

void CardStackViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  constexpr CGFloat cardSpacing = 16;
  cardStackView_ = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::fill, cardSpacing);
  cardStackView_->setDistribution(UIStackView::Distribution::equalSpacing);
  cardStackView_->addArrangedSubview(make<UIView>());  // keeps the stack's place while there is no card
  addConstrainedSubviews(*view(), {cardStackView_});
  const auto margins = view()->layoutMarginsGuide();
  // The bottom is left free: the stack's height follows from its cards, and with it the area that
  // takes touches.
  NSLayoutConstraint::activate({cardStackView_->topAnchor().constraintEqualTo(margins->topAnchor()),
                                cardStackView_->leftAnchor().constraintEqualTo(margins->leftAnchor()),
                                cardStackView_->rightAnchor().constraintEqualTo(margins->rightAnchor())});
}

// Follows the app's root controller, so that the overlay allows the same rotations as the page
// below it. Without a provider or root controller the usual page orientations apply.
UIInterfaceOrientationMask CardStackViewController::supportedInterfaceOrientations() const {
  const auto provider = keyWindowProvider().lock();
  const auto below = provider ? provider->rootViewController() : nullptr;
  return below ? below->supportedInterfaceOrientations() : pageOrientations(traitCollection());
}

void CardStackViewController::show(const std::string& message, const Ref<UIColor>& color, Block tapAction,
                                   TimeInterval duration) {
  view()->window()->setHidden(false);
  const auto card = make<CardView>(message, color);
  // The card keeps the tap action and the timer, which both hold this block. A strong reference in
  // it would be a cycle that keeps the card alive.
  const auto weakCard = weak(card.get());
  const Block pop = weakly(this, [weakCard](CardStackViewController& self) {
    if (const auto card = weakCard.lock()) self.pop(card);
  });
  card->setTapAction([pop, tapAction] {
    pop();
    if (tapAction) tapAction();
  });
  // A stack gives a hidden view no room, so showing the card inside the animation makes it grow
  // from nothing.
  card->setHidden(true);
  cardStackView_->addArrangedSubview(card);
  UIView::animate(
      animationDuration, [&] { card->setHidden(false); },
      [weakCard, pop, duration](bool) {
        const auto card = weakCard.lock();
        // The stay is counted from the end of the opening. A card popped meanwhile is hidden by
        // now and gets no timer, nor does one with a negative duration such as untilTapped.
        if (card && !card->isHidden() && duration >= 0) card->setTimer(Timer::scheduled(duration, false, pop));
      });
  // Must follow the animation call, whose block has already unhidden the new card, so that the
  // card is counted.
  trimToMaximum();
}

// The cast leaves out the plain placeholder view. Cards that are still closing are included.
std::vector<Ref<CardView>> CardStackViewController::cards() const {
  std::vector<Ref<CardView>> cards;
  for (const auto& view : cardStackView_->arrangedSubviews())
    if (const auto card = as<CardView>(view)) cards.push_back(card);
  return cards;
}

void CardStackViewController::trimToMaximum() {
  auto staying = cards();
  std::erase_if(staying, [](const auto& card) { return card->isHidden(); });  // those that leave already
  // Four staying cards give 4 - 3 = 1, so only the oldest is popped. With fewer than three the
  // signed difference is negative and the loop doesn't run.
  for (int i = 0; i < std::ssize(staying) - maximumNumberOfCards; ++i) pop(staying[i]);
}

void CardStackViewController::popAllButNewest() {
  auto others = cards();
  if (!others.empty()) others.pop_back();
  // Cards that are closing already may be in the list; pop passes over them.
  for (const auto& card : others) pop(card);
}

void CardStackViewController::pop(const Ref<CardView>& card) {
  // A second pop, such as a tap on a card that the limit is closing, must not start another
  // animation and removal.
  if (card->isHidden()) return;
  if (card->timer()) card->timer()->invalidate();
  UIView::animate(
      animationDuration, [&] { card->setHidden(true); },
      weakly(this, [card](CardStackViewController& self) { self.remove(card); }));
}

void CardStackViewController::remove(const Ref<CardView>& card) {
  card->removeFromSuperview();
  // Closing cards still count here, so the window stays until the last one has finished its
  // animation.
  if (cards().empty()) view()->window()->setHidden(true);
}

Ref<DebugNotificationCenter> DebugNotificationCenter::shared() {
  static auto& center = sharedValue<Ref<DebugNotificationCenter>>();
  if (!center) center = make<DebugNotificationCenter>();
  return center;
}

void DebugNotificationCenter::setUpIfNeeded() {
  if (window_) return;
  window_ = make<StatusBarOverlayWindow>();
  viewController_ = make<CardStackViewController>();
  window_->setRootViewController(viewController_);
  // The stack is made in viewDidLoad, so this has to come after the window has taken the
  // controller and loaded its view.
  window_->setInteractionView(viewController_->cardStackView());
}

void DebugNotificationCenter::post(Level level, const std::string& message, Block tapAction, TimeInterval duration) {
  // Read at each post, so switching the setting affects the next message and leaves cards on
  // screen alone.
  if (!debugNotificationsEnabled(*NSUserDefaults::standard())) return;
  setUpIfNeeded();
  viewController_->show(message, cardColor(level), std::move(tapAction), duration);
}

void DebugNotificationCenter::popAllButNewest() {
  // There is no controller before the first post that gets through, and then nothing to close.
  if (viewController_) viewController_->popAllButNewest();
}

}
