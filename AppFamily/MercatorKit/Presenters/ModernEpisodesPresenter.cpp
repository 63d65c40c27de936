/*
 * Shows a list of library episodes that can be narrowed to the unplayed ones. init() makes the
 * filter subjects, opens the page for the list type and then listens to the selected filter. A
 * change of filter swaps the empty state, shows the page as loading and loads an address with the
 * filter in its query. When a load finishes, didFinishLoading() decides whether the filter is
 * visible.
 */
#include "AppFamily/MercatorKit/Presenters/ModernEpisodesPresenter.h"

#include <string>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Presenters/LibraryPages.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::MercatorKit {

using EmptyState = ShelvesPagePresenter::EmptyState;

static std::string listPath(const EpisodeListType& type) {  // "episodes/stationShow/<uuid>"
  // Unlike escaped(), this keeps slashes, because the description can be several parts of a path.
  return "episodes/" + percentEncoded(type.description(), "-_./");
}

static EmptyState emptyStateOf(EpisodeListType::Kind kind, bool isFiltered) {
  switch (kind) {
    case EpisodeListType::Kind::downloaded:
    case EpisodeListType::Kind::showDownloaded:
      return isFiltered ? EmptyState::unplayedDownloaded : EmptyState::downloaded;
    case EpisodeListType::Kind::bookmarks:
    case EpisodeListType::Kind::saved:
      return isFiltered ? EmptyState::unplayedBookmarks : EmptyState::bookmarks;
    case EpisodeListType::Kind::latest:
      return isFiltered ? EmptyState::unplayedLatest : EmptyState::latest;
    case EpisodeListType::Kind::stationShow:
      return EmptyState::station;
    default:
      return EmptyState::episodes;
  }
}

void ModernEpisodesPresenter::init(EpisodeListType episodeListType, bool showsPageHeader, Ref<BaseObjectGraph> graph) {
  listType_ = std::move(episodeListType);
  // The last argument marks the default filter, the one that adds no query and counts as
  // unfiltered.
  const FilterablePresenterFilter all{"all", localizedString("FILTER_ALL_EPISODES"), true};
  const FilterablePresenterFilter unplayed{"unplayed", localizedString("FILTER_UNPLAYED")};
  // Made before the base class's init, since didFinishLoading() reads these subjects.
  isFilterVisible_ = make<Combine::CurrentValueSubject<bool>>(false);
  filters_ = make<Combine::CurrentValueSubject<std::vector<FilterablePresenterFilter>>>(std::vector{all, unplayed});
  selectedFilter_ = make<Combine::CurrentValueSubject<FilterablePresenterFilter>>(all);
  ShelvesPagePresenter::init(std::move(graph), libraryURL(listPath(listType_)),
                             {.page = {"episodes", EpisodeListSettings{listType_}},
                              .origin = libraryOrigin,
                              .emptyState = emptyStateOf(listType_.kind, false),
                              .showsPageHeader = showsPageHeader,
                              .hidesHeaderSeparators = true});
  // A current-value subject sends its value on subscribing; without dropFirst() the page just
  // opened would load again.
  filterSubscription_ =
      selectedFilter_->removeDuplicates().dropFirst().sink(weakly(this, &ModernEpisodesPresenter::filterDidChange));
}

void ModernEpisodesPresenter::filterDidChange() {
  const auto filter = selectedFilter_->value();
  traits().emptyState = emptyStateOf(listType_.kind, !filter.isDefault);
  pageContent()->send({PageContent<ModernShelf>::DelayedLoading()});
  // Choosing the unplayed filter adds "?filter=unplayed"; going back to the default loads the bare
  // address.
  load(libraryURL(listPath(listType_) + (filter.isDefault ? "" : "?filter=" + escaped(filter.identifier))));
}

void ModernEpisodesPresenter::didFinishLoading() {  // an empty list needs none, unless the filter has emptied it
  // If a filter that empties the list were hidden with it, there would be no way back to all
  // episodes.
  const bool isVisible = !shelves().empty() || !selectedFilter_->value().isDefault;
  if (isVisible != isFilterVisible_->value()) isFilterVisible_->send(isVisible);
}

}
