// Asks the library to follow what a document offers.
#pragma once

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::MercatorKit {

class LibraryActionControllerProtocol;
class ShowOffer;

Later<bool> follow(const ShowOffer& show, LibraryActionControllerProtocol& library, bool displaySuccessHUD);

}
