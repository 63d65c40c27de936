// The share sheet for what the store offers to share: links, and texts that go with them.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/MercatorKit/Models/ShareSheetData.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/Controllers/UIActivityViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

class ActivityViewController : public UIActivityViewController {
 public:
  void init(const ShareSheetData& data);
  std::vector<Any> perform(UIActivityType type) override;  // says so, once a link is copied
  std::optional<std::string> titleForActivity(UIActivityType type) override;
};

}
