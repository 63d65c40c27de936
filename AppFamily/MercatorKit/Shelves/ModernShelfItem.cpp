/*
 * Reads the fields that shelf models share and builds impression metrics for a model at its place
 * on the page. The metrics come from the model itself, item or shelf, and are completed with
 * parent, index and view.
 */
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "Platform/Foundation/Describe.h"

namespace CorvinaKit::MercatorKit {

std::vector<Ref<Action>> ModernShelfItem::impressionableActions() const { return {}; }
Any ClickableModel::clickSource() const { return {}; }

ShelfModel::~ShelfModel() = default;

void ShelfModel::read(ModelReader& in) {
  Model::read(in);
  in("identifier", identifier_);
  in("impressionMetrics", impressionMetrics_);
}

// Null means that the model is of neither type; a pointer to an empty optional means that it
// carries no metrics. The pointer is valid only while the model lives.
static const std::optional<ImpressionMetrics>* ownMetrics(const ViewModel& model) {
  if (const auto* item = dynamic_cast<const ShelfModel*>(&model)) return &item->impressionMetrics();
  if (const auto* shelf = dynamic_cast<const ModernShelf*>(&model)) return &shelf->impressionMetrics;
  return nullptr;
}

std::optional<ImpressionMetrics> impressionMetrics(const ViewModel& model, int impressionIndex,
                                                   std::optional<std::string> parentId,
                                                   std::optional<InteractionContext::View> view) {
  const auto* own = ownMetrics(model);
  if (!own || !*own) return {};
  // Works on a copy, so the same model can be reported again with another parent or index.
  auto metrics = (*own)->withParentID(std::move(parentId));
  metrics.fields["impressionIndex"] = impressionIndex;
  if (view) metrics.fields["view"] = caseName(*view);
  return metrics;
}

}
