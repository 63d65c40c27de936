// Helpers for tests of views: a clean start, appearances, cut texts, comparisons of pictures.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "Platform/Graphics/UITraitCollection.h"

namespace CorvinaKit {

class ScreenPainter;
class UIView;

void resetUIKit();  // in the set-up of test fixtures: what the process shares is as new; also resets Foundation
std::map<std::string, UITraitCollection> appearancesToPaint();  // of a phone, by name; "largest text" among them
std::vector<std::string> cutTexts(const UIView& view);  // what a person would call cut, of all labels inside
// What a whole painting of the screen at this time would show otherwise, in words; then `pictures/<name> changes.png`
// and
// `<name> whole.png` show both. Empty if eyes can tell nothing.
std::string differenceFromWhole(const ScreenPainter& painted, const std::string& name);

}
