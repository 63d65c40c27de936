/*
 * Sends a message to a target that is held weakly, so a target that is gone gets nothing.
 */
#include "Platform/UIKit/Controls/TargetAction.h"

namespace CorvinaKit {

Ref<Object> TargetAction::target() const { return target_.lock(); }

void TargetAction::send(Object* sender) const {
  if (auto target = this->target()) call_(*target, sender);
}

bool TargetAction::operator==(const TargetAction& other) const {
  // Compares owners without locking, so it works for dead targets too.
  bool isSameTarget = !target_.owner_before(other.target_) && !other.target_.owner_before(target_);
  return isSameTarget && method_ == other.method_ && call_.target_type() == other.call_.target_type();
}

}
