/*
 * Makes the shared dimension of 16 points beside body text at its first use.
 */
#include "CorvinaStoreUI/Text/CorvinaSpacer.h"

#include "CorvinaStoreUI/Text/Dimension.h"

namespace CorvinaKit::CorvinaStoreUI {

const Dimension& CorvinaSpacer::bodyDimension16() {
  static const auto& dimension = *new Dimension{16, UIFontTextStyle::body};
  return dimension;
}

}
