// Shortcuts for what views are often told.
#pragma once

#include <initializer_list>
#include <optional>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIColor;
class UIView;
struct NSParagraphStyle;
struct UITraitCollection;

namespace CorvinaStoreUI {

// Activate constraints; without a superview the first two do nothing.
void addConstraintsFillingSuperview(UIView& view);
void addConstraintsFillingSuperview(UIView& view, const NSDirectionalEdgeInsets& insets);
void addSizeConstraints(UIView& view, CGSize size);
void disableTranslatesAutoresizingMaskIntoConstraints(std::initializer_list<Ref<UIView>> on);  // some may be null

// With the left end of its first baseline there. First gets the size, on which the baseline of a button depends.
void placeByBaseline(UIView& view, CGPoint baselineStart, CGSize size);
void applyShadow(UIView& view, Ref<UIColor> color, CGFloat radius, CGSize offset);
bool hasDifferentTextSize(const UITraitCollection& traits, const std::optional<UITraitCollection>& comparedTo);
const NSParagraphStyle& wordWrappingParagraphStyle();

}

}
