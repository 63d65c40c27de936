// Buttons whose content makes way for a spinner while the action that they started runs.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIButton;
class UIView;

namespace MercatorKit {
class Action;
}

namespace CorvinaStoreUI {

class CircularProgressView;

class IntermediateButton {  // adopted by views
 public:
  virtual ~IntermediateButton() = default;
  virtual Ref<UIButton> contentButton() = 0;  // which is tapped; the spinner takes the colour of its title
  virtual Ref<UIView> progressContainerView();  // with the spinner in its centre; the content button
  virtual CGSize spinnerSize();  // 28 square, 16 on the Mac
  virtual void setContentHidden(bool isHidden);  // the title goes, and touches don't count

  const Ref<CircularProgressView>& progressView() const { return progressView_; }  // none until it was needed
  void setProgressVisible(bool isVisible);
  // A tap runs the action, behind the spinner if the action says when it is through. Null leaves none. The button takes
  // the action's title, too: set another one afterwards.
  void setAction(const Ref<Action>& action);

 private:
  const Ref<CircularProgressView>& ensureProgressView();

  Ref<CircularProgressView> progressView_{};
  Combine::AnyCancellable completion_{};
};

}

}
