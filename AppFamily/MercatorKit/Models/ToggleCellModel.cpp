/*
 * Keeps the titles of a switch and the key of its default. That key is also the row's identifier,
 * so two switches over one default would share an identifier.
 */
#include "AppFamily/MercatorKit/Models/ToggleCellModel.h"

namespace CorvinaKit::MercatorKit {

void ToggleCellModel::init(std::string defaultsKey, std::string firstTitle, std::string secondTitle,
                           std::string accessibilityTitle) {
  defaultsKey_ = std::move(defaultsKey);
  firstTitle_ = std::move(firstTitle);
  secondTitle_ = std::move(secondTitle);
  accessibilityTitle_ = std::move(accessibilityTitle);
}

std::string ToggleCellModel::identifier() const { return defaultsKey_; }

}
