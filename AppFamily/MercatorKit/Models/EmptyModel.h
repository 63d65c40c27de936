// Holds a place on a shelf. No JSON model, so without menu and artwork.
#pragma once

#include <string>

#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class EmptyModel : public Object, public ModernShelfItem {
 public:
  std::string identifier() const override;
};

}
