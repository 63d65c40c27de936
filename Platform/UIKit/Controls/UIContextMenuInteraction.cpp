/*
 * Connects a view to the menu presenter through a delegate. showMenu asks the delegate for a
 * configuration at a point, and open turns that into a menu, an optional preview and a place to
 * open near. When the menu closes, menuDidClose tells the delegate how it ended and runs the
 * completions it added on a later turn of the main run loop. The delegate is held weakly, and its
 * calls are made inside performAsCurrent of the view.
 */
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"

#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/MenuGestureRecognizer.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace {

// A visible path narrows the place to its bounding box; without one the whole bounds count. The
// view must still exist, which open checks before it calls this.
CGRect previewedPlace(const UITargetedPreview& preview) {  // in its view
  const auto& path = preview.parameters().visiblePath;
  return path ? path->boundingBox() : preview.view()->bounds();
}

// For menus without a preview of their own: the item itself stands out of the page.
MenuPreview liftedItem(const UITargetedPreview& item) {
  const auto place = previewedPlace(item);
  const auto picture = item.view()->resizableSnapshotView(place, true, {});
  // Without a snapshot the result has no controller, so open shows the menu alone and leaves the
  // item visible.
  if (!picture) return {};
  // The binding goes by position, so these names must follow the order of the fields in
  // UIPreviewParameters.
  const auto& [backgroundColor, visiblePath, shadowPath] = item.parameters();
  const auto controller = make<UIViewController>();
  controller->view()->setBackgroundColor(backgroundColor);
  controller->view()->addSubview(picture);
  controller->setPreferredContentSize(place.size);
  // No shadow path means the usual shadow, while a path that is present but empty turns it off.
  return {.controller = controller, .hasShadow = !shadowPath || !shadowPath->isEmpty()};
}

}

void UITargetedPreview::init(Ref<UIView> view, UIPreviewParameters parameters) {
  Object::init();
  view_ = view;
  parameters_ = std::move(parameters);
}
// Null once the view is gone, since the preview does not keep it alive.
Ref<UIView> UITargetedPreview::view() const { return view_.lock(); }
const UIPreviewParameters& UITargetedPreview::parameters() const { return parameters_; }

void UIContextMenuConfiguration::init(std::string identifier, PreviewProvider previewProvider,
                                      ActionProvider actionProvider) {
  Object::init();
  identifier_ = std::move(identifier);
  previewProvider_ = std::move(previewProvider);
  actionProvider_ = std::move(actionProvider);
}
std::string UIContextMenuConfiguration::identifier() const { return identifier_; }
const UIContextMenuConfiguration::PreviewProvider& UIContextMenuConfiguration::previewProvider() const {
  return previewProvider_;
}
const UIContextMenuConfiguration::ActionProvider& UIContextMenuConfiguration::actionProvider() const {
  return actionProvider_;
}

void UIContextMenuInteractionAnimating::addCompletion(std::function<void()> completion) {
  completions_.push_back(std::move(completion));
}
void UIContextMenuInteractionAnimating::complete() {
  // The list is emptied before the first call, so each completion runs once. One that adds another
  // during the loop adds it to the new list, not to the one being walked, and it waits for the
  // next complete().
  for (auto& completion : std::exchange(completions_, {})) completion();
}
// The controller is null when the menu closed without a tap on its preview.
void UIContextMenuInteractionCommitAnimating::init(Ref<UIViewController> previewViewController) {
  Object::init();
  previewViewController_ = std::move(previewViewController);
}
Ref<UIViewController> UIContextMenuInteractionCommitAnimating::previewViewController() const {
  return previewViewController_;
}

using Delegate = UIContextMenuInteractionDelegate;
// Null, the default, leaves the menu at the point or bounds that open chose, with no item lifted.
Ref<UITargetedPreview> Delegate::previewForHighlightingMenu(UIContextMenuInteraction&, const Configuration&) {
  return nullptr;
}
Ref<UITargetedPreview> Delegate::previewForDismissingMenu(UIContextMenuInteraction&, const Configuration&) {
  return nullptr;
}
void Delegate::willPerformPreviewAction(UIContextMenuInteraction&, const Configuration&,
                                        const Ref<UIContextMenuInteractionCommitAnimating>&) {}
void Delegate::willEnd(UIContextMenuInteraction&, const Configuration&, const Ref<UIContextMenuInteractionAnimating>&) {
}

void UIContextMenuInteraction::init(Weak<UIContextMenuInteractionDelegate> delegate) {
  UIInteraction::init();
  delegate_ = std::move(delegate);
  // The interaction owns the recognizer, so the recognizer gets only a weak reference back; two
  // strong ones would keep both alive forever.
  recognizer_ = make<MenuGestureRecognizer>(weak(this));
}

void UIContextMenuInteraction::didMove(UIView* to) {
  // The old view has to be looked up before the base class is told of the new one, or the
  // recognizer would stay on the view it is leaving.
  if (auto old = view()) old->removeGestureRecognizer(recognizer_);
  UIInteraction::didMove(to);
  if (to) to->addGestureRecognizer(recognizer_);
}

void UIContextMenuInteraction::setTriggers(Triggers triggers) { triggers_ = triggers; }
const UIContextMenuInteraction::Triggers& UIContextMenuInteraction::triggers() const { return triggers_; }

// Null if the delegate or the view is gone, or if the delegate wants no menu here; showMenu
// returns false in each case.
Ref<UIContextMenuConfiguration> UIContextMenuInteraction::configurationAt(CGPoint location) {
  auto delegate = delegate_.lock();
  auto view = this->view();
  Ref<UIContextMenuConfiguration> configuration;
  if (delegate && view)
    view->performAsCurrent([&] { configuration = delegate->contextMenuInteraction(*this, location); });
  return configuration;
}

bool UIContextMenuInteraction::showMenu(std::optional<CGPoint> at) {
  auto view = this->view();
  if (!view) return false;
  // Without a point, as when code opens the menu, the middle of the view stands in.
  auto location = at.value_or(CGPoint{view->bounds().midX(), view->bounds().midY()});
  auto configuration = configurationAt(location);
  return configuration && open(configuration, location);
}

// Returns whether a menu is really open afterwards. The point is in the coordinates of the view.
bool UIContextMenuInteraction::open(const Ref<UIContextMenuConfiguration>& configuration, CGPoint at) {
  // Delegate code runs below and may drop the last reference to this interaction.
  auto self = strong(this);
  auto delegate = delegate_.lock();
  auto view = this->view();
  if (!delegate || !view) return false;
  bool isOpen = false;
  view->performAsCurrent([&] {
    auto highlighted = delegate->previewForHighlightingMenu(*this, configuration);
    MenuPreview preview;
    // With the mac idiom the menu gets neither a provided preview nor a lifted item, and stays at
    // the point or bounds.
    const bool opensAtPointer = view->traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac;
    if (triggers_.showsPreview && !opensAtPointer && configuration->previewProvider())
      preview.controller = configuration->previewProvider()();
    auto menu = configuration->actionProvider() ? configuration->actionProvider()({}) : nullptr;
    // Leaves before anything is presented or hidden, so isOpen stays false.
    if (!menu) return;

    // A box shared by two callbacks: a tap on the preview puts the controller in, and closing
    // reads it. If it is still empty then, the menu ended some other way.
    auto opened = std::make_shared<Ref<UIViewController>>();
    if (preview.controller) preview.tapped = [opened, controller = preview.controller] { *opened = controller; };
    auto previewed = highlighted ? highlighted->view() : nullptr;
    auto near = !triggers_.showsPreview ? view->bounds() : CGRect(at, {});
    if (previewed && previewed->window() && !opensAtPointer) {
      // The presenter is given places in the coordinates of the view, but the highlighted item may
      // be another view with its own.
      near = previewed->convertTo(previewedPlace(*highlighted), view.get());
      if (triggers_.showsPreview && !preview.controller) preview = liftedItem(*highlighted);
    }
    // Only previews from the provider have a tapped callback, so a controller without one is the
    // lifted copy of the item.
    const auto lifted = preview.controller && !preview.tapped ? previewed : nullptr;  // it leaves its place
    auto tellDelegate = weakly(this, [configuration, opened](UIContextMenuInteraction& self) {
      if (auto view = self.view()) view->performAsCurrent([&] { self.menuDidClose(configuration, *opened); });
    });
    // The item is shown again before and apart from the call to the delegate, so it comes back
    // even if the interaction has no view by then.
    const auto didClose = [lifted, tellDelegate] {
      if (lifted) lifted->setHidden(false);
      tellDelegate();
    };
    MenuPresenter::shared().open(menu, view, near, view, didClose, preview);
    isOpen = MenuPresenter::shared().isOpen();
    // Hidden only after the menu has opened, because didClose is what shows it again. Hiding it
    // earlier would lose the item if opening failed, and the copy was taken while it was visible.
    if (isOpen && lifted) lifted->setHidden(true);
  });
  return isOpen;
}

void UIContextMenuInteraction::menuDidClose(const Ref<UIContextMenuConfiguration>& configuration,
                                            const Ref<UIViewController>& openedPreview) {
  auto delegate = delegate_.lock();
  if (!delegate) return;
  auto opening = make<UIContextMenuInteractionCommitAnimating>(openedPreview);
  auto ending = make<UIContextMenuInteractionAnimating>();
  // A controller here means that the preview was tapped. willEnd follows in both cases, after the
  // more specific call.
  if (openedPreview) {
    delegate->willPerformPreviewAction(*this, configuration, opening);
  } else {
    delegate->previewForDismissingMenu(*this, configuration);
  }
  delegate->willEnd(*this, configuration, ending);
  // Running later lets the delegate return from willEnd first, and completions added there are
  // still included. Those of the opening come before those of the ending, and the captured
  // references keep both objects alive until then.
  RunLoop::main().perform([opening, ending] {
    opening->complete();
    ending->complete();
  });
}

}
