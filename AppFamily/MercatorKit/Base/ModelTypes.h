// The models that a document may name as a "type": by the names of their classes, which can't change any more.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::MercatorKit {

ModelMaker modelMaker(std::string_view type);  // null for an unknown one
std::vector<std::string> modelTypes();  // all that are known, in the order of the alphabet

}
