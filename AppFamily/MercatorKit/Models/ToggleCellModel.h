// A switch between two titles that a default keeps. No JSON model, so without menu and artwork.
#pragma once

#include <string>

#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class ToggleCellModel : public Object, public ModernShelfItem {
 public:
  void init(std::string defaultsKey, std::string firstTitle, std::string secondTitle, std::string accessibilityTitle);
  std::string identifier() const override;
  const std::string& defaultsKey() const { return defaultsKey_; }
  const std::string& firstTitle() const { return firstTitle_; }
  const std::string& secondTitle() const { return secondTitle_; }
  const std::string& accessibilityTitle() const { return accessibilityTitle_; }

 private:
  std::string defaultsKey_, firstTitle_, secondTitle_, accessibilityTitle_;
};

}
