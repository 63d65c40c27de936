/*
 * Turns what is typed into the search field into one of three pages: landing, hints or results.
 * Changes of the term reach termDidChange, which picks the part and calls show; show builds the
 * address and loads it, and requestPage notes when the answer has come. requested_ and text_ say
 * what was last asked for, while shown_ says which part has arrived, so the two differ while a
 * page is loading. Actions, scope changes and departing accounts take the same route through show.
 */
#include "AppFamily/MercatorKit/Presenters/SearchPresenter.h"

#include <algorithm>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::MercatorKit {

using Kind = SearchExtensionTerm::Kind;
// Each further letter starts the wait anew, so "cat" typed quickly asks for hints once, not three
// times.
constexpr TimeInterval typingPause = 0.3;

void SearchPresenter::init(Ref<BaseObjectGraph> graph) {
  ShelvesPagePresenter::init(
      std::move(graph), URL::parse(MCRConstants::PodcastSearchUrl),
      {.page = {"search"}, .emptyState = InformationViewCoordinator::EmptyState::search, .hasLargeTitle = true});
  extension_ = make<SearchExtension>(std::vector<SearchExtensionScope>{
      {"store", localizedString("SEARCH_SCOPE_STORE")}, {"library", localizedString("SEARCH_SCOPE_LIBRARY"), true}});

  const auto follow = weakly(this, &SearchPresenter::termDidChange);
  // The subject hands its current value to a new subscriber, and without dropFirst that would
  // count as a change during init.
  const auto terms = extension_->term()->dropFirst();
  const auto isTyping = [](const std::optional<SearchExtensionTerm>& term) {
    return term && term->kind == Kind::changed && !term->text.empty();
  };
  // Starting, clearing, submitting and cancelling take effect at once; only typed text waits.
  subscriptions_.push_back(terms.sink([=](const auto& term) {
    if (!isTyping(term)) follow(term);
  }));
  // The pause comes before the filter on purpose. If "ca" is submitted within the pause, the
  // submitted term is what comes out and is dropped here; filtering first would let the typed "ca"
  // through late, and its hints would replace the results.
  subscriptions_.push_back(terms.debounce(typingPause).sink([=](const auto& term) {
    if (isTyping(term)) follow(term);
  }));
  subscriptions_.push_back(
      extension_->scope()->removeDuplicates().dropFirst().sink(weakly(this, [](SearchPresenter& presenter) {
        // The landing page has the same address in both scopes, so there is nothing to load again.
        if (presenter.requested_ == Part::landing) return;
        presenter.scrollToTop()->send(false);
        presenter.show(presenter.requested_, presenter.text_);
      })));
  subscriptions_.push_back(
      ACAccountStore::departures().receiveOnMain().sink(weakly(this, [](SearchPresenter& presenter) {
        const auto& typed = presenter.extension_->term();
        // An absent term is not typing, so it reaches termDidChange without the pause and leads
        // back to the landing page.
        if (typed->value()) typed->send(std::nullopt);  // nobody reads what the one before has searched for
      })));
}

// No search needs more, and each letter takes time for each item.
static std::string searchedText(const std::string& typed) {
  constexpr NSInteger longest = 1000;
  auto text = substring(typed, {0, longest});
  // Text of nothing but blanks counts as empty, but blanks around other characters are kept: " a"
  // stays " a".
  return std::ranges::all_of(codePoints(text), isWhitespace) ? std::string() : text;
}

// The order of the cases matters: cancelling comes first whatever the text, beginning to edit
// leaves the page alone even with an empty field, and submitting blanks ends at the landing page
// because emptiness is tested before submission.
void SearchPresenter::termDidChange(const std::optional<SearchExtensionTerm>& term) {
  const auto text = term ? searchedText(term->text) : std::string();
  if (!term || term->kind == Kind::cancelled) {
    extension_->hidesScopeControl()->send(true);
    show(Part::landing);
  } else if (term->kind == Kind::beginEditing) {
    extension_->hidesScopeControl()->send(false);
  } else if (text.empty()) {
    show(Part::landing);
  } else if (term->kind == Kind::submitted) {
    userHitSearch_ = true;
    extension_->hidesScopeControl()->send(false);
    scrollToTop()->send(false);
    show(Part::results, text);
  } else {
    show(Part::hints, text);
  }
}

void SearchPresenter::perform(Ref<SearchAction> searchAction, Any) {
  // A hint searches where it was offered; a search from outside, which stood in no list, begins with the first scope.
  if (!searchAction->position()) extension_->scope()->send(extension_->scopes().front());
  const auto& term = searchAction->term();
  // Goes through the subject, so the field and the page follow the action just as they follow the
  // keyboard.
  extension_->term()->send(SearchExtensionTerm{term, term, term.empty() ? Kind::cancelled : Kind::submitted});
}

// The early return needs all three: landing asked for, landing shown and a page present. After a
// failed load there is no page, and landing is requested again.
void SearchPresenter::show(Part part, std::string text) {
  if (part == Part::landing && requested_ == Part::landing && shown_ == Part::landing && pageModel()->value()) return;
  const auto scope = extension_->scope()->value();
  const auto base = scope && scope->isLibrary ? std::string("library://search") : MCRConstants::PodcastSearchUrl;
  const auto query = "?term=" + percentEncoded(text, "-_.");
  const auto url = URL::parse(part == Part::landing ? MCRConstants::PodcastSearchUrl
                              : part == Part::hints ? base + "/hints" + query
                                                    : base + "/results" + query);
  // Set before load, because requestPage copies both to recognise its answer later.
  requested_ = part;
  text_ = std::move(text);
  // The hints for a word's beginning do until the next ones come. Other things would answer another question.
  const auto onScreen = urlOnScreen();
  // Going from "ca" to "cat" changes only the query, so the old hints stay on screen; another
  // scope or part changes the path and brings up the loading state.
  const bool typesOn = part == Part::hints && url && onScreen && withoutQuery(*url) == withoutQuery(*onScreen);
  if (!typesOn && url != onScreen) pageContent()->send({PageContent<ModernShelf>::DelayedLoading()});
  load(url);
}

void SearchPresenter::requestPage(const StoreRequest& request, std::function<void(const Result<Ref<Page>>&)> handler) {
  ShelvesPagePresenter::requestPage(request,
                                    weakly(this, [part = requested_, text = text_, handler = std::move(handler)](
                                                     SearchPresenter& presenter, const Result<Ref<Page>>& page) {
                                      if (page && !page.value()->title())  // hints and results come without one
                                        page.value()->setTitle(localizedString("TAB_SEARCH"));
                                      // An answer for an earlier part or text leaves shown_ alone.
                                      // willShow runs before handler, so shown_ already fits the
                                      // page when handler receives it.
                                      if (page && presenter.requested_ == part && presenter.text_ == text)
                                        presenter.willShow(part);
                                      handler(page);
                                    }));
}

void SearchPresenter::willShow(Part part) {
  // Set on entering the results only; one list of results replacing another is no transition.
  if (part == Part::results && shown_ != Part::results) isTransitioningToNewPage_ = true;
  shown_ = part;
}

// The search may find what no hint names, as the titles of episodes.
static ModernShelf hintOf(const std::string& text) {
  const auto hint = make<SearchAction>();
  hint->setIdentifier(text);
  hint->setTerm(text);
  // Having a position marks this as a hint from the list, so perform keeps the chosen scope.
  hint->setPosition(0);
  ModernShelf shelf;
  shelf.identifier = "typed";
  shelf.itemPresentation.itemKind = ModernShelf::ItemKind::searchHint;
  shelf.items = {hint};
  return shelf;
}

// What was typed is marked in the hints, which therefore change with every letter.
std::vector<ModernShelf> SearchPresenter::visibleShelves() const {
  auto visible = shelves();
  if (shown_ != Part::hints) return visible;
  // With no hints to offer, the typed text itself becomes the only one, so the list is not empty.
  if (visible.empty()) visible.push_back(hintOf(text_));
  for (auto& shelf : visible)
    for (auto& item : shelf.items)
      if (const auto hint = as<SearchAction>(item)) {
        const auto prefix = text_ + "/";
        hint->setHighlightText(text_);
        // The items are shared objects and keep their new identifier between calls. With "cat"
        // typed, "cats" becomes "cat/cats", and the test for the prefix stops the next call from
        // making it "cat/cat/cats".
        if (!hint->identifier().starts_with(prefix)) hint->setIdentifier(prefix + hint->identifier());
      }
  return visible;
}

Ref<InformationViewCoordinator> SearchPresenter::emptyState() const {
  // The text is passed along so that the message can name it; an empty one is passed as no text at
  // all.
  return make<InformationViewCoordinator>(InformationViewCoordinator::EmptyState::search, nullptr,
                                          text_.empty() ? std::nullopt : std::optional(text_));
}

}
