// A header that reaches up under the navigation bar and fades as the page scrolls.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIScrollView;
enum class UIUserInterfaceStyle;

namespace MercatorKit {
enum class UberStyle;
struct HeaderButtonItem;
}

namespace CorvinaStoreUI {

class UberCell {
 public:
  virtual ~UberCell() = default;
  virtual void offsetChanged(UIScrollView& inContainer) = 0;
  virtual CGFloat fadeOut() const = 0;  // 1: gone
  virtual void setFadeOut(CGFloat fadeOut) = 0;
  virtual CGFloat uberHeight() const = 0;  // 0 before it is laid out
  virtual UberStyle uberStyle() const = 0;
  virtual UIUserInterfaceStyle interfaceStyle() const = 0;
  virtual bool hasButton(const HeaderButtonItem&) const { return false; }  // of this kind, so that the bar needs none
};

}

}
