/*
 * Describes and compares held values through operations for their type, and falls back on the
 * object reference where there is no value.
 */
#include "Platform/Foundation/Any.h"

namespace CorvinaKit {

std::string Any::description() const { return value_.has_value() ? operations_->describe(value_) : describe(object_); }

bool Any::operator==(const Any& other) const {
  if (!value_.has_value() || !other.value_.has_value()) return isEmpty() == other.isEmpty() && object_ == other.object_;
  return value_.type() == other.value_.type() && operations_->equal(value_, other.value_);
}

}
