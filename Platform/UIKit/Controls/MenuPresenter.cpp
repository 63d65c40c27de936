/*
 * Keeps at most one menu open at a time. Opening makes a session that holds the menu, its sender
 * and the panel, asks deferred elements for their content, flattens the tree of menus into
 * sections and hands these to the panel. The panel reports a chosen entry or a dismissal back, and
 * both end in the same close, which also tells whoever opened the menu. A late answer from a
 * deferred element fills the panel again; one that comes after the session has gone is dropped.
 */
#include "Platform/UIKit/Controls/MenuPresenter.h"

#include <algorithm>
#include <map>
#include <utility>

#include "Platform/UIKit/Accessibility/AccessibleElement.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/MenuPanel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

struct MenuPresenter::Session : std::enable_shared_from_this<Session> {
  Ref<UIMenu> menu{};
  Ref<Object> sender{};
  Weak<UIViewController> page{};
  std::function<void()> onClose{};
  Ref<UIViewController> preview{};
  Ref<MenuPanel> panel{};
  std::map<Ref<UIMenuElement>, std::vector<Ref<UIMenuElement>>> provided{};  // for deferred elements

  // An untitled menu of A, a submenu "Sort by" with B and C, and D gives four sections: A, then B
  // and C under their title, then D, then an empty one that is dropped here. A section that still
  // loads stays even without elements.
  std::vector<MenuSection> sections() const {
    std::vector<MenuSection> result;
    add(*menu, result);
    std::erase_if(result, [](auto& section) { return section.elements.empty() && !section.isLoading; });
    return result;
  }

  // Asks the deferred elements that are new; their answers may come at once.
  void provide(const std::vector<Ref<UIMenuElement>>& elements) {
    for (auto& element : elements) {
      if (auto submenu = as<UIMenu>(element)) provide(submenu->children());
      auto deferred = as<UIDeferredMenuElement>(element);
      if (!deferred || provided.contains(deferred) || waiting.contains(deferred)) continue;
      // Marked before it is asked, since the answer may come within the call and counts only while
      // the mark stands. A second answer finds no mark and is ignored.
      waiting.insert({deferred, true});
      deferred->provide([session = weak_from_this(), deferred](std::vector<Ref<UIMenuElement>> answer) {
        auto self = session.lock();
        if (!self || !self->waiting.erase(deferred)) return;
        self->provided[deferred] = answer;
        self->provide(answer);
        if (self->panel) self->panel->setSections(self->sections());
      });
    }
  }

 private:
  std::map<Ref<UIMenuElement>, bool> waiting{};

  void add(const UIMenu& menu, std::vector<MenuSection>& sections) const {
    sections.push_back({menu.title()});
    add(menu.children(), sections);
    // What follows a submenu must not stand under its title, so it gets a section of its own.
    sections.push_back({});
  }
  void add(const std::vector<Ref<UIMenuElement>>& elements, std::vector<MenuSection>& sections) const {
    for (auto& element : elements) {
      if (auto submenu = as<UIMenu>(element)) {
        add(*submenu, sections);
      } else if (auto found = provided.find(element); found != provided.end()) {
        add(found->second, sections);
      } else if (waiting.contains(element)) {
        sections.back().isLoading = true;
      } else {
        sections.back().elements.push_back(element);
      }
    }
  }
};

MenuPresenter& MenuPresenter::shared() {
  static auto& shared = *new MenuPresenter;
  return shared;
}

void MenuPresenter::open(Ref<UIMenu> menu, Ref<UIView> source, CGRect near, Ref<Object> sender,
                         std::function<void()> onClose, MenuPreview preview) {
  close();
  auto window = source ? source->window() : nullptr;
  if (!menu || !window) return;
  auto session = std::make_shared<Session>();
  session_ = session;
  session->menu = std::move(menu);
  session->sender = std::move(sender);
  session->page = AccessibleElement{.source = source}.page();
  session->onClose = std::move(onClose);
  session->preview = preview.controller;
  session->provide(session->menu->children());
  // The providers run foreign code, which may have closed this session or opened another menu;
  // then there is nothing left to show.
  if (session_ != session) return;

  source->performAsCurrent([&] {
    auto panel = make<MenuPanel>(window->bounds());
    session->panel = panel;
    panel->chosen = [this](const Ref<UIMenuElement>& element) { choose(element); };
    // The session owns the panel, so a strong reference here would keep both alive for good.
    // Comparing the sessions keeps a late message from this panel from closing a newer menu.
    panel->dismissed = [this, opened = Weak<Session>(session)] {
      if (session_ == opened.lock()) close();
    };
    panel->setSections(session->sections());
    if (auto& controller = session->preview) {
      auto view = controller->view();
      controller->beginAppearanceTransition(true, false);
      panel->setPreview(view, controller->preferredContentSize(), preview.hasShadow, [this, tapped = preview.tapped] {
        if (tapped) tapped();
        close();
      });
    }
    window->addSubview(panel);
    panel->setSource(PopupSource(source, near));
    if (session->preview) session->preview->endAppearanceTransition();
  });
}

bool MenuPresenter::isOpen() const { return session_ != nullptr; }
Ref<UIView> MenuPresenter::panel() const { return session_ ? session_->panel : nullptr; }
void MenuPresenter::follow(CGPoint finger) {
  if (session_ && session_->panel) session_->panel->follow(finger);
}
void MenuPresenter::lift(CGPoint finger) {
  if (const auto panel = session_ ? session_->panel : nullptr) panel->lift(finger);
}

std::vector<Ref<UIMenuElement>> MenuPresenter::elements() const {
  std::vector<Ref<UIMenuElement>> result;
  if (!session_) return result;
  for (auto& section : session_->sections())
    result.insert(result.end(), section.elements.begin(), section.elements.end());
  return result;
}

void MenuPresenter::choose(const std::string& title) {
  auto all = elements();
  auto found = std::find_if(all.begin(), all.end(), [&](auto& each) { return each->title() == title; });
  if (found != all.end()) choose(*found);
}

void MenuPresenter::choose(const Ref<UIMenuElement>& element) {
  auto session = session_;  // with the panel that may have called
  if (!session) return;
  // The argument may refer to something that goes away with the panel, so it is copied before
  // closing. Closing comes before performing, which lets the action open a menu of its own.
  auto keep = element;
  close();
  if (auto action = as<UIAction>(keep)) action->perform(session->sender);
  if (auto command = as<UICommand>(keep)) UIMenuSystem::main().perform(*command);
}

void MenuPresenter::close() {
  // Taken out first: isOpen() is already false when onClose runs, and a close() that comes from
  // there or from removing the panel finds nothing to do.
  auto session = std::exchange(session_, nullptr);
  if (!session) return;
  if (session->onClose) session->onClose();
  if (session->preview) session->preview->beginAppearanceTransition(false, false);
  if (session->panel) session->panel->removeFromSuperview();
  if (session->preview) session->preview->endAppearanceTransition();
}

void MenuPresenter::pageWillDisappear(const UIViewController& page) {
  if (session_ && session_->page.lock().get() == &page) close();
}

void MenuPresenter::reset() {
  // Whoever opened the menu is not told of this closing.
  if (session_) session_->onClose = {};
  close();
}

}
