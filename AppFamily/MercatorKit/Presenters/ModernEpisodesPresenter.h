// A list of the library's episodes, with filters.
#pragma once

#include <vector>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/MercatorKit/Presenters/ShelvesPagePresenter.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

// init() has to run before the subjects are used, since it creates them.
class ModernEpisodesPresenter : public ShelvesPagePresenter, public FilterablePresenter {
 public:
  void init(EpisodeListType episodeListType, bool showsPageHeader, Ref<BaseObjectGraph> graph);
  const Subject<bool>& isFilterVisible() const override { return isFilterVisible_; }
  const Subject<std::vector<FilterablePresenterFilter>>& filters() const override { return filters_; }
  const Subject<FilterablePresenterFilter>& selectedFilter() const override { return selectedFilter_; }

 protected:
  void didFinishLoading() override;

 private:
  void filterDidChange();

  // Kept after init, because each change of filter builds the address and the empty state from it
  // again.
  EpisodeListType listType_;
  Subject<bool> isFilterVisible_;
  Subject<std::vector<FilterablePresenterFilter>> filters_;
  // Sending another filter here is what reloads the list; sending the same one again does nothing.
  Subject<FilterablePresenterFilter> selectedFilter_;
  // Keeps the subscription alive, and ends it when the presenter goes.
  Combine::AnyCancellable filterSubscription_;
};

}

}
