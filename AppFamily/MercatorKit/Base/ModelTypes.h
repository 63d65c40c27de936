// The models that a document may name as a "type": by the names of their classes, which can't change any more.
#pragma once

#include <string_view>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"

namespace MercatorKit {

ModelMaker modelMaker(std::string_view type);  // null for an unknown one

}
