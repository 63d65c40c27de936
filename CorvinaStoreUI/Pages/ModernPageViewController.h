// The page for a presenter of a given class: make<ModernPageViewController<ShowListPresenter>>(presenter, graph).
#pragma once

#include <concepts>
#include <utility>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Pages/AnyModernPageViewController.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

// The base class does the work; this layer lets callers pass in and get back the presenter with
// its own type.
template <std::derived_from<ModernPagePresenter> Presenter>
class ModernPageViewController final : public AnyModernPageViewController {
 public:
  void init(Ref<Presenter> presenter, Ref<BaseObjectGraph> graph) {
    AnyModernPageViewController::init(std::move(presenter), std::move(graph));
  }
  // The cast needs no check at run time, since init takes nothing but a Ref<Presenter>.
  Ref<Presenter> presenter() const { return std::static_pointer_cast<Presenter>(anyPresenter()); }
};

// Chosen over the template above for presenters that perform searches, such as SearchPresenter. A
// specialisation inherits nothing from the primary template, so init and presenter are repeated
// here.
template <std::derived_from<ModernPagePresenter> Presenter>
requires std::derived_from<Presenter, SearchPerforming>
class ModernPageViewController<Presenter> final : public AnyModernPageViewController, public SearchPerforming {
 public:
  void init(Ref<Presenter> presenter, Ref<BaseObjectGraph> graph) {
    AnyModernPageViewController::init(std::move(presenter), std::move(graph));
  }
  Ref<Presenter> presenter() const { return std::static_pointer_cast<Presenter>(anyPresenter()); }
  void perform(Ref<SearchAction> searchAction, Any sender) override {
    presenter()->perform(std::move(searchAction), std::move(sender));
  }
};

}
