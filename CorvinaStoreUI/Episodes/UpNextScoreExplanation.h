// Tells in words how a show came to its place in Up Next.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/CorvinaFoundation/ZTDB.h"
#include "AppFamily/Names.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

// The total, then each part that counts.
std::vector<std::string> upNextScoreTexts(const std::optional<ZTUpNextScorePrototype>& score, bool isSerial);
std::string twoDecimals(double value);
Vellum::View upNextScoreExplanation(const std::string& podcastUuid);  // as it stands now

}
