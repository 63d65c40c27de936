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

#define MERCATOR_PROPERTY(Type, name, setName, ...)        \
  const Type& name() const { return name##_; }             \
  void setName(Type value) { name##_ = std::move(value); } \
                                                           \
 protected:                                                \
  Type name##_{__VA_ARGS__};                               \
                                                           \
 public:

namespace MercatorKit {

class ModelReader {  // a missing key leaves the field alone; so does a wrong type, with an incident
 public:
  template <class T> void operator()(const char* key, T& field);
  template <class T> void required(const char* key, T& field);  // without it the model isn't made
};

class Model : public Object, public ExpressibleByJSON {
 public:
  virtual void read(ModelReader& in);  // the base's, then a line a property: in("title", title_)
};

template <class T> Result<Ref<T>> fromJSON(const JSONObject& json, JSONContext& context);
std::optional<JSONObject> jsonObjectFromFile(std::string name);  // main bundle, else as a path

using Combine::Subject;
template <class T> using Later = Ref<Promise<T>>;

}
