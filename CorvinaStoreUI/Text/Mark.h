// A piece of text with something behind it, such as a moment of an episode.
#pragma once

#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/NSRange.h"

namespace CorvinaKit::CorvinaStoreUI {

struct Mark {
  NSRange charRange{};
  MarkAttributes attributes{};
};

}
