/*
 * Gives a page presenter its state as subjects with a starting value, so that a subscriber gets
 * one at once, and answers every question about list extensions with none.
 */
#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"

#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"
#include "Platform/Foundation/Describe.h"

namespace CorvinaKit::MercatorKit {

using Combine::CurrentValueSubject;

// The subjects exist only once this has run, so nothing may subscribe or send before it.
void ModernPagePresenter::init() {
  pageContent_ = make<CurrentValueSubject<PageContent<Section>>>(PageContent<Section>());
  headerButtonItems_ = make<CurrentValueSubject<std::vector<HeaderButtonItem>>>(std::vector<HeaderButtonItem>());
  pageHeader_ = make<CurrentValueSubject<PageHeader>>(PageHeader());
  scrollToTop_ = make<CurrentValueSubject<bool>>(false);
  dismissalRequest_ = make<CurrentValueSubject<bool>>(false);
  pageRender_ = make<CurrentValueSubject<PageRenderEvent>>(PageRenderEvent());
  launchStatus_ = make<CurrentValueSubject<ExtendedLaunchStatus>>(
      ExtendedLaunchStatus{ExtendedLaunchStatus::Kind::notImplementedError});
}

ModernPagePresenter::~ModernPagePresenter() = default;

std::optional<DeletableExtension<ModernShelf>> ModernPagePresenter::deletableExtension() { return {}; }
Ref<MultiSelectableExtension<ModernShelf>> ModernPagePresenter::multiSelectableExtension() { return {}; }
std::optional<ReorderingExtension<ModernShelf>> ModernPagePresenter::reorderingExtension() { return {}; }
std::vector<Ref<PageExtension>> ModernPagePresenter::pageExtensions() { return {}; }

}

std::size_t std::hash<CorvinaKit::MercatorKit::FilterablePresenterFilter>::operator()(
    const CorvinaKit::MercatorKit::FilterablePresenterFilter& filter) const {
  // Equal filters must hash alike, so a field may be added here only if equality compares it too.
  return CorvinaKit::hashOf(filter.identifier, filter.title, filter.isDefault);
}
