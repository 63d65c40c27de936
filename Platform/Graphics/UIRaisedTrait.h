#pragma once

namespace CorvinaKit {

struct UIRaisedTrait {  // set for sheets and others that lie above the page: in the dark, their backgrounds are lighter
  static constexpr const char* identifier = "raised";
  static constexpr bool defaultValue = false;
};

}
