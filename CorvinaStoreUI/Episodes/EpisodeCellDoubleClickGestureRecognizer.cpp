/*
 * Sets up a double tap that acts as its own delegate and turns down touches that land on a
 * control.
 */
#include "CorvinaStoreUI/Episodes/EpisodeCellDoubleClickGestureRecognizer.h"

#include <utility>

#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UITouch.h"

namespace CorvinaKit::CorvinaStoreUI {

void EpisodeCellDoubleClickGestureRecognizer::init(TargetAction action) {
  UITapGestureRecognizer::init(std::move(action));
  // Weak, since a strong reference to itself would keep the recognizer alive forever.
  setDelegate(weak<UIGestureRecognizerDelegate>(this));
  setNumberOfTapsRequired(2);
  setCancelsTouchesInView(false);
  setDelaysTouchesEnded(false);
}

bool EpisodeCellDoubleClickGestureRecognizer::gestureRecognizerShouldReceive(UIGestureRecognizer&, UITouch& touch) {
  return !as<UIControl>(touch.view());
}

}
