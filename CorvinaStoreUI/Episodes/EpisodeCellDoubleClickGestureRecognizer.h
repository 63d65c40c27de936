#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"

namespace CorvinaKit::CorvinaStoreUI {

// Two clicks on a row, but not on a control inside it. Each of them still selects, and without delay.
class EpisodeCellDoubleClickGestureRecognizer : public UITapGestureRecognizer, public UIGestureRecognizerDelegate {
 public:
  void init(TargetAction action);
  bool gestureRecognizerShouldReceive(UIGestureRecognizer& recognizer, UITouch& touch) override;
};

}
