// Notes in the log whenever a page is seen.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::CorvinaStoreUI {

class AnyModernPageViewController;

class PageViewLog {
 public:
  void pageWasSeen(const AnyModernPageViewController& page, const std::string& reason);
  // Notes a page in sight again if its content shows that it is another page.
  void pageDidLoad(const AnyModernPageViewController& page);

 private:
  std::optional<InteractionContext::Page> last_{};
};

}
