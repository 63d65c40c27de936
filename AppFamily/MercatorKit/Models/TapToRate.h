// A row of empty stars that asks for a rating.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class HttpTemplateAction;

class TapToRate : public ShelfModel {
 public:
  MERCATOR_PROPERTY(std::optional<std::string>, title, setTitle)
  MERCATOR_PROPERTY(Ref<HttpTemplateAction>, rateAction, setRateAction)
  MERCATOR_PROPERTY(std::optional<int>, rating, setRating)  // the listener's, in stars; none: not known
  void read(ModelReader& in) override;
};

}
