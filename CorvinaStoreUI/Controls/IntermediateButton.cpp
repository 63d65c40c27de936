/*
 * Ties an action to a button and covers the button's content with a spinner while the action runs.
 * setAction fills the button and registers for the end of the action; a tap then shows the spinner
 * through setProgressVisible, and the completion handler takes it away. The spinner is made when
 * first needed and is kept, hidden, between runs. Subclasses decide through the virtual methods
 * where it sits, how large it is and what gives way to it.
 */
#include "CorvinaStoreUI/Controls/IntermediateButton.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "CorvinaStoreUI/Controls/CircularProgressView.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<UIView> IntermediateButton::progressContainerView() { return contentButton(); }

CGSize IntermediateButton::spinnerSize() {
  return isMac(contentButton()->traitCollection()) ? CGSize{16, 16} : CGSize{28, 28};
}

void IntermediateButton::setContentHidden(bool isHidden) {
  const auto button = contentButton();
  // Made transparent and not removed, so the title still counts for the size of the button.
  button->titleLabel()->setAlpha(isHidden ? 0 : 1);
  button->setUserInteractionEnabled(!isHidden);
}

const Ref<CircularProgressView>& IntermediateButton::ensureProgressView() {
  if (progressView_) return progressView_;
  progressView_ = make<CircularProgressView>(CircularProgressView::Style{.lineWidth = 2});
  progressView_->setHidden(true);
  // Touches go through the spinner to what lies under it.
  progressView_->setUserInteractionEnabled(false);
  const auto container = progressContainerView();
  // The spinner must be in the container before the constraints are activated, as they need a
  // common ancestor.
  addConstrainedSubviews(*container, {progressView_});
  const auto length = spinnerSize().width;
  NSLayoutConstraint::activate({progressView_->centerXAnchor().constraintEqualTo(container->centerXAnchor()),
                                progressView_->centerYAnchor().constraintEqualTo(container->centerYAnchor()),
                                progressView_->widthAnchor().constraintEqualToConstant(length),
                                progressView_->heightAnchor().constraintEqualToConstant(length)});
  return progressView_;
}

void IntermediateButton::setProgressVisible(bool isVisible) {
  const auto& progress = ensureProgressView();
  // Read again each time, because the title may have changed its colour since the spinner was
  // made.
  progress->setTintColor(contentButton()->titleLabel()->textColor());
  progress->setProgressState({});
  progress->setHidden(!isVisible);
  setContentHidden(isVisible);
}

void IntermediateButton::setAction(const Ref<Action>& action) {
  const auto button = contentButton();
  MercatorKit::setAction(*button, action, false);
  button->setTitle(action ? action->title() : std::nullopt,
                   UIControl::State::normal);  // it may have a glyph of its own
  // Lets go of the previous action first. Otherwise its end would hide the spinner of the new one.
  completion_ = {};
  const auto completable = as<CompletableAction>(action);
  const bool isRunning = completable && completable->isRunning();  // since before the button was filled again
  // A button that is idle and never had a spinner needs none yet. One that has a spinner must be
  // reset, even for a null action, or it would stay busy with the action it had before.
  if (progressView_ || isRunning) setProgressVisible(isRunning);
  // Other actions don't report their end, so a spinner for them would never go away.
  if (!completable) return;
  // The action may outlive the button, so its handler refers to the button weakly.
  completion_ =
      completable->addCompletionHandler(weakly(this, [](IntermediateButton& self) { self.setProgressVisible(false); }));
  const auto start = [](IntermediateButton& self) {
    if (nearestActionRunner(*self.contentButton())) self.setProgressVisible(true);  // else nobody would end it
  };
  button->addAction(make<UIAction>("", weakly(this, start)), UIControl::Event::primaryActionTriggered);
}

}
