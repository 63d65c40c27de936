#pragma once

#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/NSRange.h"

namespace CorvinaStoreUI {

struct Mark {  // a piece of text with something behind it
  NSRange charRange{};
  MarkAttributes attributes{};
};

}
