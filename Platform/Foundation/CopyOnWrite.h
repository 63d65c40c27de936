// A value that its copies share until one of them is changed, so that copies of long lists and texts cost next to
// nothing.
#pragma once

#include <memory>
#include <utility>

namespace CorvinaKit {

template <class Value> class CopyOnWrite {
 public:
  CopyOnWrite() = default;
  CopyOnWrite(Value value) : value_(std::make_shared<Value>(std::move(value))) {}
  const Value& operator*() const { return value_ ? *value_ : initial(); }
  const Value* operator->() const { return &**this; }
  Value& edit() {  // for this copy alone; good until it is copied again
    if (!value_ || value_.use_count() > 1) value_ = std::make_shared<Value>(**this);
    return *value_;
  }
  bool isSharedWith(const CopyOnWrite& other) const { return value_ == other.value_; }
  friend bool operator==(const CopyOnWrite& one, const CopyOnWrite& other) {
    return one.isSharedWith(other) || *one == *other;
  }

 private:
  static const Value& initial() {
    static const auto& value = *new Value;
    return value;
  }

  std::shared_ptr<Value> value_;  // null: the initial one
};

}
