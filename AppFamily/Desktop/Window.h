// The window of the desktop that stands for a device: it shows the screen, hands on what people do, and keeps in touch
// with the desktop's other programs.
#pragma once

#include <memory>
#include <string>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::Desktop {

class Window : public Object {
 public:
  Window();
  ~Window() override;
  // Before the first view. From now on the run loop waits with the desktop.
  void init(CorvinaFoundation::Device device, bool isMaximized = false);
  void run();  // until it is closed; it may be opened again, as it was left
  bool isMaximized() const;
  CGSize normalSize() const;  // which it has, or had before it was maximised

 private:
  class Surface;
  std::unique_ptr<Surface> surface_;
};

}
