// Set behind a sheet, where all tints are grey but those of views whose tint adjustment mode is normal.
#pragma once

namespace CorvinaKit {

class UIView;

struct DimmedTintTrait {
  static constexpr const char* identifier = "dimmed tint";
  static constexpr bool defaultValue = false;
};

void setTintDimmed(UIView& view, bool isDimmed);

}
