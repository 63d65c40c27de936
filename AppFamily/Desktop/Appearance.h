// What people have set for their whole desktop: dark, larger texts, more contrast.
#pragma once

#include <functional>
#include <memory>

#include "Platform/Graphics/UITraitCollection.h"

namespace CorvinaKit::Desktop {

class Appearance {
 public:
  explicit Appearance(std::function<void()> styleDidChange);  // texts and contrast follow by themselves
  ~Appearance();
  UIUserInterfaceStyle style() const;

 private:
  class Settings;
  std::unique_ptr<Settings> settings_;
};

}
