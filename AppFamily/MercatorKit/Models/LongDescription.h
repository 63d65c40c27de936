// All of a description, for the page that "more" opens.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class Paragraph;

class LongDescription : public Model {
 public:
  MERCATOR_PROPERTY(std::string, title, setTitle)
  MERCATOR_PROPERTY(std::optional<std::string>, subtitle, setSubtitle)
  MERCATOR_PROPERTY(Ref<Paragraph>, paragraph, setParagraph)
  void read(ModelReader& in) override;
};

}
