#pragma once

#include <map>
#include <string>

#include "Platform/Graphics/UITraitCollection.h"

void resetUIKit();  // in the set-up of test fixtures: what the process shares is as new; also resets Foundation
std::map<std::string, UITraitCollection> appearancesToPaint();  // of a phone, by name; "largest text" among them
