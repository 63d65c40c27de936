/*
 * Shows an optional line of text that runs an action when tapped. The tap recognizer is attached
 * once in init; each apply then replaces text and action together, so a tap runs the action of the
 * latest apply.
 */
#include "CorvinaStoreUI/Headers/HeaderSubtitleLabel.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"

namespace CorvinaKit::CorvinaStoreUI {

void HeaderSubtitleLabel::init(const FontUseCase& useCase, std::string header) {
  header_ = std::move(header);
  DynamicTypeLabel::init(useCase, 2);
  setHasFingerReach(true);
  addGestureRecognizer(make<UITapGestureRecognizer>(TargetAction(this, &HeaderSubtitleLabel::tapped)));
  setHidden(true);
}

void HeaderSubtitleLabel::apply(const std::optional<std::string>& text, Ref<Action> login) {
  login_ = std::move(login);
  setText(text);
  setHidden(text.value_or("").empty());
  const bool isLink = login_ != nullptr;
  if (isLink) setUnderlined(*this, true);
  // A label without an action takes no touches, so tapped is reached only with an action and runs
  // login_ without a null check.
  setUserInteractionEnabled(isLink);
  setAccessibilityTraits(isLink ? UIAccessibilityTraits::button : UIAccessibilityTraits::none);
}

void HeaderSubtitleLabel::tapped() {
  Loggers::purchases().log(LogType::default_, "Performing OAuth action on %{public}s subtitle click.", header_);
  runAction(login_, strong(this), *this);
}

}
