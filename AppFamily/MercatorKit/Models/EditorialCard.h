// A picture with a few lines that the editors wrote.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Models/Brick.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::MercatorKit {

class EditorialCard : public Brick {
 public:
  MERCATOR_PROPERTY(std::optional<std::string>, caption, setCaption)
  MERCATOR_PROPERTY(std::optional<std::string>, title, setTitle)
  MERCATOR_PROPERTY(std::optional<std::string>, subtitle, setSubtitle)
  void read(ModelReader& in) override;
};

}
