/*
 * Fills the highlight from a ModelReader, taking the sharer's text through a local optional.
 */
#include "AppFamily/MercatorKit/Models/Highlight.h"

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void Highlight::read(ModelReader& in) {
  ShelfModel::read(in);
  std::optional<std::string> sharedBy;
  in("socialHighlight", asLine(sharedBy));
  // When no text was read, socialHighlight_ keeps its earlier value.
  if (sharedBy) socialHighlight_ = *sharedBy;
}

}
