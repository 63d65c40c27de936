#pragma once

#include <string>

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::CorvinaStoreUI {

// The line in the log when a cell gets an item that isn't its model.
std::string shelfCellMismatch(const std::string& cell, const std::string& model, const ModernShelf::Item& received);

}
