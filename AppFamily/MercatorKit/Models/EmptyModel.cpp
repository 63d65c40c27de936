/*
 * Gives all empty models one identifier, which can't tell them apart.
 */
#include "AppFamily/MercatorKit/Models/EmptyModel.h"

namespace CorvinaKit::MercatorKit {

std::string EmptyModel::identifier() const { return "empty"; }

}
