/*
 * Draws the picture and the accessories of result rows, and records a click when the menu symbol
 * is tapped. That event is built from the model's identifier and the metrics of its click action,
 * and goes to the metrics controller of the object graph.
 */
#include "CorvinaStoreUI/Search/SearchResultParts.h"

#include <vector>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Artwork/Artwork.h"
#include "CorvinaStoreUI/Artwork/ArtworkStyleModifier.h"
#include "CorvinaStoreUI/Controls/ContextMenuOverlay.h"
#include "Platform/Vellum/Drawing/Font.h"
#include "Platform/Vellum/Drawing/Image.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

static View accessorySymbol(const char* name) {
  return Image::systemName(name).font(Font::subheadline().bold()).foregroundStyle(Color::secondary());
}

View SearchResultArtwork::body() const {
  ArtworkConfiguration configuration{.fittingImageSize = imageSize, .alignment = Alignment::top};
  if (artwork) configuration.model = *artwork;
  return View(Artwork(configuration)).modifier(artworkStyle(shape, Color::black().opacity(0.15), 6, 2));
}

View SearchResultListChevronView::body() const { return accessorySymbol("chevron.forward"); }

View SearchResultContextMenuButton::body() const {
  const auto dots = [] { return accessorySymbol("ellipsis").imageScale(UIImageSymbolScale::medium); };
  // The gesture holds a copy of this small value, as the closure may outlive the view value it was
  // made in; capturing this would then leave a dangling pointer.
  return View(ContextMenuOverlay{.menuProvider = make<CorvinaContextMenuProvider>(model, graph()), .view = dots})
      .onTapGesture([self = *this] { self.recordClick(); });
}

void SearchResultContextMenuButton::recordClick() const {
  const auto metrics = graph()->optional<MetricsController>();
  // Without a metrics controller the tap is simply not recorded.
  if (!metrics) return;
  const auto action = model->clickAction();
  // An absent action and one without metrics end alike, in an empty JSON object; of several
  // entries the first is used.
  const auto data = action ? action->actionMetrics().data : std::vector<MetricsData>();
  const auto event = ClickMetricsEvent::makeSearchContextMenu(model->orrinId().stringValue,
                                                              data.empty() ? JSON::object() : data.front().fields);
  metrics->record({event.metricsData()}, *this);
}

}
