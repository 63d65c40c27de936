#include "Platform/UIKit/Controls/UIGestureRecognizer.h"

#include <utility>

#include "Platform/UIKit/UIView.h"

void UIGestureRecognizer::init() { Object::init(); }
Ref<UIView> UIGestureRecognizer::view() const { return view_.lock(); }
void UIGestureRecognizer::setView(Weak<UIView> view) { view_ = std::move(view); }
bool UIGestureRecognizer::canPrevent(UIGestureRecognizer&) { return true; }
bool UIGestureRecognizer::canBePrevented(UIGestureRecognizer&) { return true; }
void UIGestureRecognizer::touchesBegan(UITouch&, UIEvent&) {}
void UIGestureRecognizer::touchesMoved(UITouch&, UIEvent&) {}
void UIGestureRecognizer::touchesEnded(UITouch&, UIEvent&) {}
void UIGestureRecognizer::touchesCancelled(UITouch&, UIEvent&) {}
void UIGestureRecognizer::reset() {}
