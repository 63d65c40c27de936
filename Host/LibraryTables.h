// The database of the listener's library: its tables, and what they start with.
#pragma once

#include <string>

#include "Host/Database.h"
#include "Host/Names.h"

namespace Host {

// `known` is what the catalogue says of all shows today. What the listener has is taken from it at the first start
// only.
Ref<Database> openLibrary(const std::string& file, const JSON& known);

// Makes it today, so that pictures and scripts show the same each day.
void setDateOfCatalogue(const JSON& known);

}
