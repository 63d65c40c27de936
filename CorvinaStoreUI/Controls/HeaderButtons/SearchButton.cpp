/*
 * Builds a round icon button of fixed size and turns a tap on it into a flow action for the search
 * page. The action is made anew for each tap and handed to runAction together with the button, so
 * the button keeps no state of its own.
 */
#include "CorvinaStoreUI/Controls/HeaderButtons/SearchButton.h"

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Primitives/FrameworkBundle.h"
#include "CorvinaStoreUI/Text/TextConfigurationTheme.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::CorvinaStoreUI {

void SearchButton::init(CGRect frame) {
  HeaderButton::init(frame);
  // With 10 more points on each side, the 36 points of the button become 56 for a finger.
  setTouchOutsideMargin({10, 10, 10, 10});
  setBackgroundColor(TextConfigurationTheme::defaultTheme().fillColor);
  setTintColor(TextConfigurationTheme::defaultTheme().textColor);
  // Half of 36 is 18, which makes a circle as long as the button has its intrinsic size.
  setCornerRadius(size.width / 2);
  setClipsToBounds(true);
  // As a template the image takes the tint colour set above instead of its own colours.
  setImage(frameworkImage("SearchMagnifyingGlass")->withRenderingMode(UIImageRenderingMode::alwaysTemplate),
           State::normal);
  setAccessibilityLabel(localizedString("TAB_SEARCH"));
  addTarget({this, &SearchButton::goToSearch}, Event::touchUpInside);
}

void SearchButton::goToSearch() {
  const auto action = make<FlowAction>(FlowPage::search);
  action->setPresentationContext(FlowPresentationContext::push);
  action->setAnimationBehavior(FlowAnimationBehavior::never);
  runAction(action, strong(this), *this);
}

}
