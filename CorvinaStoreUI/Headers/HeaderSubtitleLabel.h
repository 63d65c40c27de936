#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"

namespace MercatorKit {
class Action;
}

namespace CorvinaStoreUI {

// What stands below the second button of a header. If it leads to a login, it is a link.
class HeaderSubtitleLabel : public DynamicTypeLabel {
 public:
  void init(const FontUseCase& useCase);
  void apply(const std::optional<std::string>& text, Ref<Action> action);  // hidden without text

 private:
  void tapped();

  Ref<Action> action_{};
};

}
