#pragma once

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

// A page that may have to close while another covers it. It keeps the runner that it had when it was last seen.
class SelfDismissingView {
 public:
  virtual ~SelfDismissingView() = default;
  virtual Ref<ActionRunner> dismissalActionRunner() const = 0;
  virtual void setDismissalActionRunner(Ref<ActionRunner> runner) = 0;
};

}
