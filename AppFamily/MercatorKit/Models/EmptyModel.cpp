#include "AppFamily/MercatorKit/Models/EmptyModel.h"

namespace MercatorKit {

std::string EmptyModel::identifier() const { return "empty"; }

}
