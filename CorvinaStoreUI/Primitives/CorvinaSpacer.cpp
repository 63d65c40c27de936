/*
 * Holds one dimension of 16 for the body text style, made on first use and shared by reference.
 */
#include "CorvinaStoreUI/Primitives/CorvinaSpacer.h"

#include "CorvinaStoreUI/Primitives/Dimension.h"

namespace CorvinaStoreUI {

const Dimension& CorvinaSpacer::bodyDimension16() {
  static const Dimension dimension{16, UIFontTextStyle::body};
  return dimension;
}

}
