/*
 * Builds the lines of menus, the swipe buttons and the held-item menus from the state of the
 * player and the library. Small functions each pick one Choice from that state, and the element
 * functions turn the choices into UIActions in display order. episodesElements instead merges the
 * choices of several episodes into shared lines. State is read while the elements are built, so a
 * menu that is kept shows the titles and runs the actions of that moment. Unknown episodes and
 * shows give an empty result, not an error.
 */
#include "Host/SampleMenu.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Models/Showcase.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "CorvinaStoreUI/Controls/ContextMenuPreview.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "Host/SampleCatalogue.h"
#include "Host/SamplePlayer.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace Host {
namespace {

using namespace CorvinaStoreUI;

struct Choice {  // a line of a menu, or a button beside a row
  // The title is a localization key, not display text. forAll also compares it to tell which
  // choices do the same thing.
  std::string title{}, symbol{};
  Block perform{};
};

Ref<UIAction> elementOf(const Choice& choice) {
  return make<UIAction>(localizedString(choice.title), UIImage::systemNamed(choice.symbol),
                        [perform = choice.perform](UIAction&) { perform(); });
}

// The checks run from special to general: an episode with a document gets the document line even
// while it is the current item. Next comes an episode that isn't current, and only the current one
// can get resume or pause.
Choice playing(const SampleEpisode& episode, const Ref<SamplePlayer>& player) {
  const auto play = [=, uuid = episode.uuid] { player->play(uuid); };
  const auto current = player->item()->value();
  if (player->library()->document(episode.uuid)) return {"EPISODE_OPEN_DOCUMENT", "doc", play};
  // Both ends count as not started. With a duration of 1800, position 600 gives the resume title,
  // while 0 and 1800 give the play title.
  const bool isStarted = episode.position > 0 && episode.position < episode.duration;
  if (!current || current->episode.uuid != episode.uuid)
    return {isStarted ? "SMART_PLAY_BUTTON_RESUME" : "PLAY_BUTTON_PLAY", "play", play};
  // Same title as for a started episode above, but this one is already loaded in the player, so it
  // calls resume() instead of play(uuid).
  if (current->isPaused) return {"SMART_PLAY_BUTTON_RESUME", "play", [=] { player->resume(); }};
  return {"PLAY_BUTTON_PAUSE", "pause", [=] { player->pause(); }};
}

Choice saving(const SampleEpisode& episode, const Ref<SampleLibrary>& library) {
  // The lambda copies the episode, so the new value is fixed here. Running it twice sets the same
  // bookmark state again and doesn't toggle it.
  const auto change = [=] { library->setBookmarked(episode.uuid, !episode.isSaved); };
  return episode.isSaved ? Choice{"EPISODE_UNSAVE", "bookmark.slash", change}
                         : Choice{"ACCESSIBILITY_BOOKMARK_LABEL", "bookmark", change};
}

std::optional<Choice> downloading(const SampleEpisode& episode, const Ref<SampleLibrary>& library) {
  using State = EpisodeDownloadState;
  const auto state = library->episodeDownloadStateController()->stateMachine(episode.uuid)->currentState();
  if (state.isDownloadedEpisode())
    return Choice{"REMOVE_DOWNLOAD", "trash", [=] { library->removeDownload(episode.uuid); }};
  if (std::holds_alternative<State::Downloading>(state.value))
    return Choice{"CANCEL_DOWNLOAD", "xmark", [=] { library->cancelDownload(episode.uuid); }};
  // This check comes after removal and cancelling, so an episode of a show that isn't open can
  // still lose its file or stop its download; it just gets no new one.
  if (!library->catalogue()->isOpen(episode.orrinId.stringValue)) return std::nullopt;
  return Choice{"AX_DOWNLOAD_BUTTON", "arrow.down.circle", [=] { library->download(episode.uuid, true); }};
}

// What some episodes still lack, or else what takes it back from all.
std::optional<Choice> forAll(const std::vector<Choice>& choices, const std::string& lacking) {
  if (choices.empty()) return std::nullopt;
  // One choice with the lacking title is enough to pick it. Of saved, unsaved, saved, the line
  // becomes the bookmark one; if all three are saved, the first choice stands for the line.
  const auto found = std::ranges::find(choices, lacking, &Choice::title);
  auto choice = found == choices.end() ? choices.front() : *found;
  // Replaces the single action with a loop over a copy of all choices, running those that share
  // the picked title. In the mixed example only the second episode is changed, and the two saved
  // ones are left alone.
  choice.perform = [choices, title = choice.title] {
    for (const auto& each : choices)
      if (each.title == title) each.perform();
  };
  return choice;
}

Choice sharing(const std::string& page, const Ref<UIView>& source) {
  // The view is held weakly so that an open or stored menu doesn't keep it alive. If the view has
  // gone or the address didn't parse, the line does nothing.
  const auto share = [url = URL::parse(MCRConstants::PodcastStoreUrl + page), source = weak(source.get())] {
    const auto view = source.lock();
    if (!url || !view) return;
    const auto action = make<ShareSheetAction>();
    action->setData({.items = {{ShareItem::Link{*url}}}});
    runAction(action, view, *view);
  };
  return {"ACTION_SHARE", "square.and.arrow.up", share};
}

ContextMenuPreview preview(const Ref<LegacyLockup>& of) {
  if (const auto episode = as<LegacyEpisodeLockup>(of)) return {EpisodePreview{episode}};
  return {LargeLockupPreview{of, as<LegacyChannelLockup>(of) != nullptr}};
}

}

Ref<LegacyLockup> itemOfMenu(const Ref<ExpressibleByJSON>& model) {
  // Builds a plain lockup that stands for the card's show. As it is no episode lockup,
  // menuElements later takes the show path and looks it up by the orrinId set here. The click
  // action stays the card's own.
  const auto showOn = [](const auto& card, const OrrinId& orrinId, const std::optional<ArtworkModel>& cover) {
    const auto show = make<LegacyLockup>();
    show->setIdentifier(card->identifier());
    show->setOrrinId(orrinId);
    show->setTitle(card->title());
    show->setIcon(cover);
    show->setClickAction(card->clickAction());
    return show;
  };
  if (const auto hero = as<ShowHero>(model)) return showOn(hero, hero->orrinId(), hero->artwork());
  const auto showcase = as<Showcase>(model);
  // A showcase leads to its show only through the episode offer in its play action. Without that
  // offer, or without a show offer in it, the model falls through to the plain cast below.
  const auto offer = showcase ? episodeOfferIn(showcase->playAction()) : nullptr;
  if (offer && offer->showOffer()) return showOn(showcase, offer->showOffer()->orrinId(), showcase->thumbnailArtwork());
  return as<LegacyLockup>(model);
}

MenuElements episodeElements(const EpisodeStateIdentifier& identifier, const Ref<SamplePlayer>& player,
                             const Ref<UIView>& source) {
  const auto library = player->library();
  const auto episode = library->episode(identifier);
  if (!episode) return {};
  MenuElements elements{elementOf(playing(*episode, player))};
  if (player->canPlayNext(*episode))
    elements.push_back(elementOf({"EPISODE_PLAY_NEXT", "text.line.first.and.arrowtriangle.forward",
                                  [=, uuid = episode->uuid] { player->playNext(uuid); }}));
  elements.push_back(elementOf(saving(*episode, library)));
  if (const auto download = downloading(*episode, library)) elements.push_back(elementOf(*download));
  elements.push_back(elementOf(sharing("episode/" + episode->uuid, source)));
  return elements;
}

// Offers only saving and downloading, the actions that make sense for many episodes at once.
// Episodes the library doesn't know are skipped, and those without a download choice still count
// for saving.
MenuElements episodesElements(const std::vector<EpisodeStateIdentifier>& episodes, const Ref<SampleLibrary>& library) {
  std::vector<Choice> savings, downloads;
  for (const auto& identifier : episodes) {
    const auto episode = library->episode(identifier);
    if (!episode) continue;
    savings.push_back(saving(*episode, library));
    if (auto download = downloading(*episode, library)) downloads.push_back(*std::move(download));
  }
  MenuElements elements;
  if (const auto choice = forAll(savings, "ACCESSIBILITY_BOOKMARK_LABEL")) elements.push_back(elementOf(*choice));
  if (const auto choice = forAll(downloads, "AX_DOWNLOAD_BUTTON")) elements.push_back(elementOf(*choice));
  return elements;
}

MenuElements showElements(const std::string& name, const Ref<SamplePlayer>& player, const Ref<UIView>& source) {
  const auto library = player->library();
  const auto show = library->showDetail(name);
  if (!show) return {};
  MenuElements elements;
  if (const auto episode = library->episodeToPlay(name)) elements.push_back(elementOf(playing(*episode, player)));
  elements.push_back(elementOf(sharing("show/" + show->uuid(), source)));
  // A show that isn't followed ends here with the follow line; settings and unfollow are added
  // only for a followed one.
  if (!library->showStateController()->stateMachine(OrrinId{name})->currentState().isSubscribed()) {
    elements.push_back(elementOf({"AX_FOLLOW_BUTTON_LABEL", "plus", [=] { library->follow(name, true); }}));
    return elements;
  }
  const auto settings = make<FlowAction>(FlowPage::showSettings);
  // The settings page gets the show's uuid alone as its URL, without the store prefix that sharing
  // puts in front.
  settings->setPageUrl(URL::parse(show->uuid()));
  const auto open = [settings, source = weak(source.get())] {
    if (const auto view = source.lock()) runAction(settings, view, *view);
  };
  const auto unfollow = elementOf({"ACTION_UNFOLLOW", "minus.circle", [=] { library->unfollow(name); }});
  unfollow->setDestructive(true);
  elements.insert(elements.end(), {elementOf({"ACTION_SETTINGS", "gear", open}), unfollow});
  return elements;
}

MenuElements menuElements(const Ref<LegacyLockup>& item, const Ref<SamplePlayer>& player, const Ref<UIView>& source) {
  const auto identifier = episodeStateIdentifier(*item);
  // Channels get no elements here, and the test must precede the last line, which treats whatever
  // is not an episode as a show.
  if (!identifier || as<LegacyChannelLockup>(item)) return {};
  if (as<LegacyEpisodeLockup>(item)) return episodeElements(*identifier, player, source);
  return showElements(item->orrinId().stringValue, player, source);
}

void openMenu(MenuElements elements, const Ref<UIView>& at) {
  MenuPresenter::shared().open(make<UIMenu>("", std::move(elements)), at, at->bounds(), at);
}

std::optional<UISwipeActionsConfiguration> swipeActionsOf(const LegacyEpisodeLockup& episode,
                                                          const Ref<SampleLibrary>& library, bool isLeading) {
  const auto identifier = episodeStateIdentifier(episode);
  const auto known = identifier ? library->episode(*identifier) : std::nullopt;
  if (!known) return std::nullopt;
  // The leading side offers the download choice, which may be missing, and then there is no swipe
  // button. The trailing side offers saving, which exists for every known episode.
  const auto choice = isLeading ? downloading(*known, library) : saving(*known, library);
  if (!choice) return std::nullopt;
  return UISwipeActionsConfiguration{{{.title = localizedString(choice->title), .handler = choice->perform}}};
}

Ref<Action> menuOfStations(const Ref<SampleLibrary>& library) {
  const auto create = make<TextFieldAction>();
  create->setTitle(localizedString("NEW_STATION"));
  create->setOkButtonTitle(localizedString("SAVE_STATION"));
  create->setTextFieldPlaceholder(localizedString("NEW_STATION_TITLE_PLACEHOLDER"));
  create->setCancelable(true);
  create->setAsksForName(true);
  // Runs when the name is confirmed. If no station is made, returning null leaves no action to
  // follow; otherwise the tab changes to the new station, with its settings page as the next
  // action.
  create->setOkClosure([library](const std::optional<std::string>& title) -> Ref<Action> {
    const auto made = library->createStation(title.value_or(""));
    if (!made) return nullptr;
    const std::vector<Ref<Action>> next = {make<FlowAction>(FlowPage::stationSettings, made)};
    return make<TabChangeAction>(NavigationTab(NavigationTab::Kind::station, made), next);
  });
  const auto menu = make<MenuAction>();
  menu->setMenuChildren({create});
  return menu;
}

void SampleMenu::init(Ref<LegacyLockup> item, MenuElements elements, const PresentationSource& source,
                      bool hasPicture) {
  item_ = item;
  source_ = source;
  // The open line goes in front, and only if the item has a click action. It must be inserted
  // before the elements are moved into the menu closure below.
  if (item->clickAction())
    elements.insert(elements.begin(),
                    elementOf({"PLAY_BUTTON_OPEN", "arrow.up.forward.app", weakly(this, &SampleMenu::openItem)}));
  // The view is looked up when the preview is asked for, not now, so a page that has gone gives no
  // preview.
  const auto picture = [item, source]() -> Ref<UIViewController> {
    const auto view = source.view();
    return view ? nearestFlowController(*view)->viewControllerFor({preview(item)}, {}) : nullptr;
  };
  // The closure keeps the elements and copies them into a new UIMenu on each call, so the menu can
  // be asked for more than once.
  UIContextMenuConfiguration::init("", hasPicture ? PreviewProvider(picture) : nullptr,
                                   [elements = std::move(elements)](auto&) { return make<UIMenu>("", elements); });
}

// Needs init to have run, since item_ is used unchecked. The view may have gone since then, in
// which case nothing opens.
void SampleMenu::openItem() const {
  const auto view = source_.view();
  if (const auto action = item_->clickAction(); action && view) runAction(action, view, *view);
}

}
