/*
 * Starts the reading of models through a ModelReader, and loads JSON objects from files.
 */
#include "AppFamily/MercatorKit/Base/Model.h"

#include <filesystem>

#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit::MercatorKit {

Model::~Model() = default;
// Does nothing, so a model without properties needs no override.
void Model::read(ModelReader&) {}

Ref<Model> readModel(const JSONObject& json, JSONContext& context, ModelMaker maker) {
  return ModelReader(json, context).model(maker);
}

std::optional<JSONObject> jsonObjectFromFile(const std::string& name) {
  const auto text = contentsOf(Bundle::main()->url(name, "json").value_or(URL::file(name)));
  // Unreadable files, broken JSON and values other than objects all end as nullopt.
  const auto json = text ? parseJSON(text.value()) : text.error();
  return json && json.value().isObject() ? std::optional(json.value()) : std::nullopt;
}

}
