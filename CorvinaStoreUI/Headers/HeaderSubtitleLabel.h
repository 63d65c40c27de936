#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"

namespace CorvinaKit {

namespace MercatorKit {
class Action;
}

namespace CorvinaStoreUI {

// The small text below a button of a header, such as the price. If it leads to a login, it is a link.
class HeaderSubtitleLabel : public DynamicTypeLabel {
 public:
  void init(const FontUseCase& useCase, std::string header);  // what the log calls it: "show header"
  void apply(const std::optional<std::string>& text, Ref<Action> login);  // hidden without text

 private:
  void tapped();

  std::string header_{};
  Ref<Action> login_{};
};

}

}
