// The buttons beside a row that has been pulled aside.
#pragma once

#include <functional>
#include <string>

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controls/UISwipeActionsConfiguration.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class RowActionsView : public UIView {
 public:
  using UIView::init;
  void init(const UISwipeActionsConfiguration& configuration, const std::string& row,
            std::function<void(const UIContextualAction&)> choose);
  void layoutSubviews() override;
  CGFloat lengthFitting() const;  // of all buttons
};

}
