/*
 * Keeps a message and an optional action, under one identifier that all error models share.
 */
#include "AppFamily/MercatorKit/Models/ErrorModel.h"

namespace CorvinaKit::MercatorKit {

void ErrorModel::init(std::string message, std::optional<Action> action) {
  message_ = std::move(message);
  action_ = std::move(action);
}

std::string ErrorModel::identifier() const { return "error"; }

}
