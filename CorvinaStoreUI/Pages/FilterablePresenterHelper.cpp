/*
 * Mirrors a presenter's filters and selected filter in a scope bar or in a menu button, and sends
 * picks back. Both helpers subscribe to filters() and selectedFilter(); a pick is sent to
 * selectedFilter(), whose subscription then brings the control up to date. The presenter is held
 * weakly, so a control that outlives it does nothing.
 */
#include "CorvinaStoreUI/Pages/FilterablePresenterHelper.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"
#include "AppFamily/Services/ScopeBar.h"
#include "CorvinaStoreUI/Controls/Bars/MultiViewHostingPalette.h"
#include "CorvinaStoreUI/Controls/FadableNavigationBar.h"
#include "CorvinaStoreUI/Controls/FilterButton.h"
#include "Platform/Graphics/AttributedString.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Filter = FilterablePresenterFilter;

// Gives the position of the first equal filter, so C in A, B, C gives 2. It gives nullopt when the
// selected filter isn't among those offered, and the bar is then passed that instead of an index.
std::optional<int> index(const Filter& of, const std::vector<Filter>& filters) {
  const auto found = std::find(filters.begin(), filters.end(), of);
  return found == filters.end() ? std::nullopt : std::optional(int(found - filters.begin()));
}

Ref<NSAttributedString> buttonTitle(const Filter& filter) {
  AttributedString title(localizedString("MAC_EPISODE_FILTER_BUTTON_PREFIX") + " ",
                         {{NSAttributedStringKey::font, Fonts::body()}});
  title.append(AttributedString(filter.title, {{NSAttributedStringKey::font, Fonts::bodyEmph()}}));
  return make<NSAttributedString>(std::move(title));
}

}

void NavigationItemFilterablePresenterHelper::init(const Ref<FilterablePresenter>& presenter,
                                                   UINavigationItem& navigationItem) {
  scopeBar_ = make<ScopeBar>(CGRect{});
  const auto filterable = Weak<FilterablePresenter>(presenter);
  const auto showSelection = [filterable, bar = scopeBar_.get()] {
    if (const auto presenter = filterable.lock())
      bar->select(index(presenter->selectedFilter()->value(), presenter->filters()->value()), true);
  };
  presenter->filters()
      ->sink([showSelection, bar = scopeBar_.get()](const std::vector<Filter>& filters) {
        std::vector<std::string> titles;
        for (const auto& filter : filters) titles.push_back(filter.title);
        bar->setScopes(titles);
        // The selection is set again after the scopes, since the selected filter may now stand
        // elsewhere: at 1 instead of 2, say, when one before it has gone.
        showSelection();
      })
      .store(subscriptions_);
  presenter->selectedFilter()->sink([showSelection](const Filter&) { showSelection(); }).store(subscriptions_);
  scopeBar_->setSelectionHandler([filterable](int picked) {
    const auto presenter = filterable.lock();
    const auto filters = presenter ? presenter->filters()->value() : std::vector<Filter>();
    // Turns away a negative index and one beyond a list that has become shorter. A presenter that
    // is gone counts as an empty list, so it is turned away here too and needs no check below.
    if (picked < 0 || picked >= int(filters.size())) return;
    // Without the comparison, picking the filter that is already selected would publish it again
    // to all subscribers.
    if (presenter->selectedFilter()->value() != filters[picked]) presenter->selectedFilter()->send(filters[picked]);
  });
  bottomPalette_ = hostingPalette(navigationItem);
  bottomPalette_->add(scopeBar_, {.preferredHeight = 36, .insets = {.bottom = 12}});
}
void NavigationItemFilterablePresenterHelper::show() { bottomPalette_->show(scopeBar_); }
void NavigationItemFilterablePresenterHelper::hide() { bottomPalette_->remove(scopeBar_); }

void FadableNavigationBarFilterablePresenterHelper::init(const Ref<FilterablePresenter>& presenter,
                                                         Ref<FadableNavigationBar> navigationBar) {
  presenter_ = presenter;
  navigationBar_ = std::move(navigationBar);
  // The sinks capture this without owning it. subscriptions_ is the last member of the class and
  // so the first to be destroyed, which ends them before the button and the weak references they
  // use are gone.
  const auto update = [this](const auto&) { updateFilterButton(); };
  presenter->filters()->sink(update).store(subscriptions_);
  presenter->selectedFilter()->sink(update).store(subscriptions_);
}

void FadableNavigationBarFilterablePresenterHelper::updateFilterButton() {
  const auto presenter = presenter_.lock();
  const auto navigationBar = navigationBar_.lock();
  // Visibility is read only here, when the filters or the selection change. If it is false the bar
  // is left as it is, not cleared; removeFilterButtons() is what takes buttons off.
  if (!presenter || !navigationBar || !presenter->isFilterVisible()->value()) return;
  const auto selected = presenter->selectedFilter()->value();
  const auto menu = make<Action>();
  std::vector<Ref<Action>> filters;
  for (const auto& filter : presenter->filters()->value()) {
    // Each action has its own copy of the filter, so a menu made before the list changed still
    // sends the filter whose title it shows.
    const auto action = make<ClosureAction>(filter.title, [presenter = presenter_, filter](const Any&) {
      if (const auto filterable = presenter.lock()) filterable->selectedFilter()->send(filter);
    });
    action->setPresentationStyle(filter == selected ? ActionPresentationStyle::checked : ActionPresentationStyle::none);
    filters.push_back(action);
  }
  menu->setMenuChildren(std::move(filters));
  menu->setPresentationStyle(ActionPresentationStyle::showsAsMenu);

  auto configuration = FilterButton::defaultConfiguration();
  configuration.attributedTitle = buttonTitle(selected);
  // One button is made and then reconfigured at each update, which lets the comparison at the end
  // find it in the bar already.
  if (!button_) button_ = make<FilterButton>(configuration);
  button_->setConfiguration(std::move(configuration));
  // Looks selected while a filter other than the default one is in force.
  button_->setSelected(!selected.isDefault);
  setAction(*button_, menu, false);
  // It stays where it is: the keyboard may be on it.
  if (navigationBar->accessoryViews() != std::vector<Ref<UIView>>{button_}) navigationBar->setAccessoryViews({button_});
}

// Goes by type, so it takes away the buttons of any helper and leaves the other accessory views in
// their order.
void removeFilterButtons(FadableNavigationBar& from) {
  auto views = from.accessoryViews();
  std::erase_if(views, [](const Ref<UIView>& view) { return as<FilterButton>(view) != nullptr; });
  from.setAccessoryViews(std::move(views));
}

}
