// Stands on a shelf in place of what could not be loaded. No JSON model, so without menu and artwork.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class ErrorModel : public Object, public ModernShelfItem {
 public:
  struct Action {
    std::string title{};
    Block closure{};
  };
  void init(std::string message, std::optional<Action> action = {});
  std::string identifier() const override;
  const std::string& message() const { return message_; }
  const std::optional<Action>& action() const { return action_; }

 private:
  std::string message_;
  std::optional<Action> action_;
};

}
