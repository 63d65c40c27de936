// Store models: shared objects that read themselves from JSON.
// A property `title` over the field title_: title() and setTitle(value). Last may come the initial value.
#pragma once

#include <optional>
#include <string>
#include <utility>

#include "AppFamily/KestrelEngine/Models.h"
#include "AppFamily/KestrelEngine/Promise.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

#define MERCATOR_PROPERTY(Type, name, setName, ...)        \
  const Type& name() const { return name##_; }             \
  void setName(Type value) { name##_ = std::move(value); } \
                                                           \
 protected:                                                \
  Type name##_{__VA_ARGS__};                               \
                                                           \
 public:

namespace MercatorKit {

class ModelReader;

class Model : public Object, public ExpressibleByJSON {
 public:
  ~Model() override;
  // The base's, then a line a property: in("title", title_). Takes the place of init: a model that is read gets no
  // other.
  virtual void read(ModelReader& in);
};

using ModelMaker = Ref<Model> (*)();
template <class T> Ref<Model> newModel() { return make<T>(); }
// Makes the class that "type" names, else the maker's. Null, with the reason in the context, when the object lacks what
// that class requires.
Ref<Model> readModel(const JSONObject& json, JSONContext& context, ModelMaker maker);

template <class T> Result<Ref<T>> fromJSON(const JSONObject& json, JSONContext& context) {
  if (auto model = as<T>(readModel(json, context, newModel<T>))) return model;
  return make<JSONError>("The object is no " + typeName<T>());
}
std::optional<JSONObject> jsonObjectFromFile(const std::string& name);  // main bundle, else as a path

using Combine::Subject;
template <class T> using Later = Ref<Promise<T>>;

}

}
