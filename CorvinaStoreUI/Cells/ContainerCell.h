// Cells that show one view, such as an episode, and leave to it what it looks like. The host's cells adopt this.
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/ContextMenuPreviewView.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIView;

namespace CorvinaStoreUI {

class ContainerCell : public ContextMenuPreviewView {
 public:
  virtual Ref<UIView> embeddedView() const = 0;
  virtual Ref<UIView> separator() const { return nullptr; }
  virtual UIEdgeInsets previewInsets() const = 0;  // of its preview, unless the embedded view has its own
  void setSeparatorHidden(bool isHidden);

  void setInContextMenu(bool isIn) override;
  std::optional<UIEdgeInsets> previewMargins() const override;
};

}

}
