// The models that a document may name as a "type".
#pragma once

#include <string_view>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"

namespace MercatorKit {

ModelMaker modelMaker(std::string_view type);  // null for an unknown one

}
