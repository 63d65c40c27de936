// Shows the changes of a model animated: it announces them again inside the default animation. For an ObservedObject.
#pragma once

#include <functional>
#include <utility>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/Published.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Vellum/Core/Animation.h"

namespace CorvinaKit::CorvinaStoreUI {

template <class Value> class ObservableObjectAnimator : public Object, public Combine::ObservableObject {
 public:
  template <class T, class Read> void init(Ref<T> object, Read read) {  // make<…>(machine, &Machine::currentState)
    subscription_ = object->objectWillChange().sink(weakly(this, [](ObservableObjectAnimator& animator) {
      Vellum::withAnimation(Vellum::Animation::default_(), [&] { animator.objectWillChange().send(); });
    }));
    valueReader_ = [object = std::move(object), read = std::move(read)]() -> Value {
      return std::invoke(read, *object);
    };
  }
  Value value() const { return valueReader_(); }

 private:
  std::function<Value()> valueReader_;  // owns the model
  Combine::AnyCancellable subscription_;
};

}
