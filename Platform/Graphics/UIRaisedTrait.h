#pragma once

struct UIRaisedTrait {  // of what lies above the rest, as sheets do: in the dark, backgrounds are lighter there
  static constexpr const char* identifier = "raised";
  static constexpr bool defaultValue = false;
};
