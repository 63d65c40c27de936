// What a page may tell the flow controllers, and be told by them.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Navigation/NavigationTab.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::CorvinaStoreUI {

struct FlowDestination;

class FlowDestinationIdentifiableViewController {  // isn't opened twice in a row
 public:
  virtual ~FlowDestinationIdentifiableViewController() = default;
  virtual const std::vector<FlowDestination>& representedFlowDestinations() const = 0;
  virtual void setRepresentedFlowDestinations(std::vector<FlowDestination> destinations) = 0;
};

class ReusableFlowViewController {  // can go to some destinations by itself
 public:
  virtual ~ReusableFlowViewController() = default;
  virtual bool canReuse(const FlowDestination& destination) const = 0;
};

class NavigationTabIdentifiable {  // may be the root of a tab
 public:
  virtual ~NavigationTabIdentifiable() = default;
  virtual std::optional<NavigationTab> navigationTabIdentifier() const = 0;
  virtual void setNavigationTabIdentifier(std::optional<NavigationTab> tab) = 0;
};

class PageHeaderConfiguring {
 public:
  virtual ~PageHeaderConfiguring() = default;
  virtual FlowDestinationPageHeader pageHeaderHint() const = 0;
  virtual void setPageHeaderHint(FlowDestinationPageHeader header) = 0;
};

class AccountFollowing {  // others close when the store ends a session: they might still show what that listener has
 public:
  virtual ~AccountFollowing() = default;
  virtual bool followsAccount() const { return true; }  // loads anew, and shows nothing until then
};

class ResetsSelectedTab {  // once it closes, the tab from which it was opened is selected again
 public:
  virtual ~ResetsSelectedTab() = default;
  virtual std::optional<int> previouslySelectedTab() const = 0;
  virtual void setPreviouslySelectedTab(std::optional<int> tab) = 0;
};

}
