/*
 * The link is weak, so an interaction doesn't keep its view alive.
 */
#include "Platform/UIKit/Controls/UIInteraction.h"

#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

Ref<UIView> UIInteraction::view() const { return view_.lock(); }
void UIInteraction::didMove(UIView* to) { view_ = to ? weak(to) : Weak<UIView>(); }

}
