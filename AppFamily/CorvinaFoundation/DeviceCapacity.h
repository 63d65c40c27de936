// How much room the device has for downloads.
#pragma once

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/Subjects.h"

namespace CorvinaKit::CorvinaFoundation {

const Combine::Subject<CapacityLevel>& deviceCapacityLevel();  // the host keeps it up to date

}
