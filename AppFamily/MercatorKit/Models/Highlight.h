// Who shared something with the listener.
#pragma once

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Any.h"

namespace CorvinaKit::MercatorKit {

class Highlight : public ShelfModel {
 public:
  // Held as Any, so the setter is not bound to the text that read stores here.
  MERCATOR_PROPERTY(Any, socialHighlight, setSocialHighlight)
  void read(ModelReader& in) override;
};

}
