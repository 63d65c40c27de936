/*
 * Insetting works on a copy and adds up: a top of 2 inset by 3 gives 5.
 */
#include "Platform/UIKit/Controls/UIHoverStyle.h"

namespace CorvinaKit {

UIShape UIShape::inset(UIEdgeInsets by) const {
  auto shape = *this;
  shape.insets = {insets.top + by.top, insets.left + by.left, insets.bottom + by.bottom, insets.right + by.right};
  return shape;
}

}
