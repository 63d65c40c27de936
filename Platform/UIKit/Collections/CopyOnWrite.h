// A value that its copies share until one of them is changed, so that copies of long lists cost next to nothing.
#pragma once

#include <memory>
#include <utility>

namespace CorvinaKit {

template <class Value> class CopyOnWrite {
 public:
  CopyOnWrite() : CopyOnWrite(Value()) {}
  CopyOnWrite(Value value) : value_(std::make_shared<Value>(std::move(value))) {}
  const Value& operator*() const { return *value_; }
  const Value* operator->() const { return value_.get(); }
  Value& edit() {  // for this copy alone; good until it is copied again
    if (value_.use_count() > 1) value_ = std::make_shared<Value>(*value_);
    return *value_;
  }
  bool isSharedWith(const CopyOnWrite& other) const { return value_ == other.value_; }

 private:
  std::shared_ptr<Value> value_;
};

}
