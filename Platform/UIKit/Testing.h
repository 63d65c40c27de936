#pragma once

#include <map>
#include <string>
#include <vector>

#include "Platform/Graphics/UITraitCollection.h"

class UIView;

void resetUIKit();  // in the set-up of test fixtures: what the process shares is as new; also resets Foundation
std::map<std::string, UITraitCollection> appearancesToPaint();  // of a phone, by name; "largest text" among them
std::vector<std::string> cutTexts(const UIView& view);  // what a person would call cut, of all labels inside
