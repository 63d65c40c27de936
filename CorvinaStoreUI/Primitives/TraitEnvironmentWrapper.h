// Bare traits where a trait environment is asked for, to measure without a view.
#pragma once

#include <utility>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UITraitEnvironment.h"

namespace CorvinaStoreUI {

class TraitEnvironmentWrapper : public Object, public virtual UITraitEnvironment {
 public:
  void init(UITraitCollection traitCollection) { traitCollection_ = std::move(traitCollection); }
  UITraitCollection traitCollection() const override { return traitCollection_; }

 private:
  UITraitCollection traitCollection_;
};

}
