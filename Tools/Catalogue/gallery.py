"""Pages for those who build the screens: a shelf for each kind of item, and a link for each kind of action."""
from world import channels, episodes, feed, followed, followed_episodes, genres, popular, rooms, shows
from pieces import STORE, action, cover, external, flow, nameplate, opens, page, scenery, shelf, thing, uncolored
from items import (
    channel_detail, channel_header, channel_lockup, editorial, episode_header, episode_lockup, episode_upsell,
    genre_action, genre_pill, library_episode, links, offer_action, offers, paragraph, play, podcast, ratings,
    review_actions, reviews, reviews_side_by_side, see_all_reviews, sells, show_header, show_hero, show_information,
    show_lockup, show_offer, showcase, tap_to_rate, upsell_banner, write_review)
from store import browse_more, room_page, search_hints, search_results, show_heroes
from library import episode_heroes, library, shared, welcome


def moment(text, seconds):
    """A text whose first word is said at that time."""
    word, space, rest = text.partition(" ")
    return f'<mark timestamp="{seconds}">{word}</mark>{space}{rest}'


def kinds():
    show, serial, channel = shows["soup-weather"], shows["the-lighthouse-log"], channels["lantern"]
    covers = [show_lockup(show) for show in list(shows.values())[:8]]
    ranked = [show_lockup(show, place + 1) for place, show in enumerate(popular[:8])]
    tracks = [episode_lockup(episode) for episode in episodes[:8]]
    scored = [library_episode(episode, hearkenReason={"prototypedUpNextScore": 1 - place / 8})
              for place, episode in enumerate(followed_episodes[:6])]
    found = [track | thing(transcript=moment(track["summary"], 30 * place)) for place, track in enumerate(tracks)]
    circles = [channel_lockup(channel) for channel in channels.values()]
    ranked_circles = [channel_lockup(channel, place + 1) for place, channel in enumerate(channels.values())]
    tiles = [genre_action(genre) for genre in genres.values()]
    facts = show_information(show)
    texts = links(opens("charts", "Top Charts"), opens("search", "Categories"),
                  external("Help", "https://help.example/"))
    paragraphs = [
        paragraph("plain", "Text with <b>no</b> markup.", kind="plain"),
        paragraph("list", "<p>You need:</p><li>one pot</li><li>one ladle</li>", kind="attributedWithLists"),
        paragraph("collapsed", " ".join(episode.summary for episode in show.episodes), "footnote", isCollapsed=True)]

    across = {"horizontal": True}
    yield "episodeChart", [episode_lockup(episode, place + 1) for place, episode in enumerate(episodes[:8])], across
    yield "episode", tracks, across
    yield "episodeUpNext", [library_episode(e, listContext="hearken") for e in followed_episodes[:6]], across
    yield "episodeUpNextPrototype", scored, across
    yield "episodeMultiShow", tracks
    yield "episodeMultiShowPrototype", scored
    yield "episodeSearchList", found
    yield "episodeSearchGrid", found
    yield "episodeHero", episode_heroes(), across
    yield "episodeSingleShow", map(episode_lockup, show.episodes)
    yield "externalLink", texts[2:]
    yield "highlight", [thing(identifier="from-wim", socialHighlight="From Wim")]
    yield "highlightItem", shared(), across
    yield "circleLockup", circles, across
    yield "information", facts
    yield "informationInline", facts
    yield "informationStackedInline", facts
    yield "linkList", texts
    yield "linkListBody", texts
    yield "linkListLibrary", texts
    yield "paragraph", paragraphs
    yield "powerSwoosh", tiles, across
    yield "searchHint", search_hints(list(shows.values())[:3])["shelves"][0]["items"]
    yield "searchLanding", tiles
    yield "searchLandingCompact", tiles
    yield "largeLockup", covers, across
    yield "showHero", show_heroes(), across
    yield "subscriptionLink", tiles[:3], across
    yield "editorialCard", map(editorial, rooms), across
    yield "showcase", [showcase(show, "Ready to Serve"), showcase(serial, "Only Here")], across
    yield "brick", browse_more()["shelves"][0]["items"], across
    pills = library()["shelves"][0]["items"][:2] + [genre_pill(genre) for genre in genres.values()]
    yield "actionPill", pills, across
    yield "largeChartLockup", ranked, across
    yield "loading", [{}]
    yield "ratings", [ratings(show)]
    yield "reviews", reviews_side_by_side(show), across
    yield "reviewsList", reviews(serial)
    yield "tapToRate", [tap_to_rate(show)]
    yield "reviewActions", [review_actions(show)]
    yield "largeCircleLockup", circles, across
    yield "channelLockup", circles, across
    yield "circleChartLockup", ranked_circles, across
    yield "channelChartLockup", ranked_circles, across
    yield "circleList", circles
    yield "upsellBanner", [upsell_banner(channel)]
    yield "toggle", [thing(defaultsKey="autoplay", firstTitle="Play Next Episode", secondTitle="Stop After This One",
                           accessibilityTitle="After an episode")]
    yield "showEpisodeCountHeader", [thing(identifier="count", title=show.title, artwork=cover(show),
                                           action=opens("show/" + show.name), libraryEpisodesCountText="9 episodes")]
    yield "episodeUpsellBanner", [episode_upsell(serial)]
    yield "dialogRequest", [welcome()]
    yield "labelWithoutTopSeparator", [thing(identifier="label", content="No more episodes")]
    yield "label", [thing(identifier="label", content=opens("charts", "See what others hear"))]
    yield "error", [thing(message="This shelf couldn’t be loaded.")]
    found = search_results()["shelves"][-1]["items"][:8]
    yield "topSearchResult", [circles[0], covers[0], found[0]]
    yield "showSearchResult", covers
    yield "channelSearchResult", circles
    yield "episodeSearchResult", found


def headers():
    """Headers, each for a page of its own. Most are as no page of the store has them."""
    def login(channel):
        return action("OAuthAction", "Connect", authorizationURL="https://help.example/connect",
                      oAuthOrrinId=channel.orrin)

    plain, serial = show_header(shows["soup-weather"]), show_header(shows["the-lighthouse-log"])
    banner, episode = serial["upsellBanner"], shows["soup-weather"].episodes[3]
    known = login(channels["saltmarsh"])  # of the serial
    second = thing(secondaryButtonAction=known, secondaryButtonSubtitle="Subscribed already?", subtitleAction=known)
    yield "room", "Room", "roomUber", *room_page(rooms[0])["shelves"][0]["items"]
    channel, member = channel_header(channels["ledger"]), login(channels["ledger"])
    yield "channel", "Channel of an App", "channelUber", channel | thing(
        buttonCaption="Subscribed already?",
        banner=channel["banner"] | thing(appName="Reader", entitlementsAction=member, subtitleAction=member))
    yield "colorless-channel", "Channel without Colours", "channelUber", {
        key: value for key, value in channel_header(channels["lantern"]).items() if key != "backgroundColor"} | thing(
            backgroundArtwork=uncolored(scenery(channels["lantern"])))
    yield "nameless-channel", "Hardly a Channel", "channelUber", thing(
        identifier="nothing", title="Hardly a Channel", offerType="paid", banner=thing(identifier="nothing"))
    yield "narrow-show", "Narrow Show", "showUber", plain
    yield "narrow-episode", "Narrow Episode", "episodeUber", episode_header(episode)
    yield "second-button", "Second Button", "showHeaderHorizontal", serial | second
    yield "badge", "Subscribers’ Edition", "showHeaderHorizontal", plain | thing(entitlementBadge=True)
    yield "nothing", "Hardly Anything", "showHeaderHorizontal", thing(identifier="nothing", title="Hardly Anything")
    yield "nameless-episode", "Hardly an Episode", "episodeHeaderHorizontal", thing(identifier="nothing")
    yield "episode", "Episode for Subscribers", "episodeHeaderHorizontal", episode_header(episode) | thing(
        episodeEntitlementState="notEntitled", subscriptionName="Lantern Plus")
    for name, title, changes in (
            ("arrow", "Offer with Arrow", thing(showsEntitlementsArrow=True, entitlementsAction=known)),
            ("stacked", "Offer with Stacked Labels", thing(prefersStackedLabels=True)),
            ("app", "Offer of an App", thing(appName="Reader", artworkShowsPlus=True)),
            ("wordmark", "Offer with Wordmark", thing(wordmarkArtwork=nameplate(channels["saltmarsh"])))):
        yield name, title, "showHeaderHorizontal", serial | thing(identifier=name, upsellBanner=banner | changes)
    without = {key: value for key, value in banner.items() if key != "artwork"}
    yield "no-artwork", "Offer without Artwork", "showHeaderHorizontal", serial | thing(upsellBanner=without)


def header_pages():
    for name, title, kind, item in headers():
        yield "gallery/" + name, page(name, title, [
            shelf("header", kind, [item]),
            shelf("next", "linkList", links(opens("gallery", "All Kinds")))], uberStyle="adaptive")


def titles():
    """Shelves with each kind of title, then on each background."""
    covers = [show_lockup(show) for show in list(shows.values())[:12]]
    charts, picture = opens("charts", "See All"), cover(shows["soup-weather"])
    menu = action("MenuAction", menuChildren=[opens("genres", "Categories"), opens("charts", "Top Charts")])
    link, button = thing(kind="titleLink", action=charts), thing(kind="button", action=charts)
    for header in (
            thing(title="With a Menu", titleContextAction=menu, action=button),
            thing(title="With a Link", subtitle="And a subtitle", action=link),
            thing(title="With a Button", subtitle="And artwork", artwork=picture, action=button),
            thing(title="With All of It", subtitle="Above the title", displaySubtitleAsEyebrow=True, artwork=picture,
                  action=link)):
        yield shelf(header["title"], "largeLockup", covers, header=header, horizontal=True)
    for background in ("secondary", "tertiary", "featuredGradient", "#FF9F1C", "system", None):
        title = f"On {background or 'Nothing'}"
        yield shelf(title, "largeLockup", covers, title, horizontal=True, background=background)


def feed_page():
    """A show as feeds have them, in each kind of cell. Its own pages are a tap away."""
    covers, tracks = [show_lockup(feed)], [episode_lockup(episode) for episode in feed.episodes]
    owned = [library_episode(episode, listContext="hearken") for episode in feed.episodes]
    found = [track | thing(type="LegacyEpisodeLockup", listContext="episodeSearchResult") for track in tracks]
    return page("feed", "As Feeds Have It", [
        shelf(kind, kind, items, kind, horizontal=horizontal) for kind, items, horizontal in (
            ("largeLockup", covers, True), ("showHero", [show_hero(feed, has_poster=False)], True),
            ("largeChartLockup", [show_lockup(feed, 1)], True), ("episodeHero", tracks, True),
            ("episodeUpNext", owned, True), ("episode", tracks, True), ("episodeChart", tracks, True),
            ("episodeMultiShow", tracks, False), ("episodeSearchList", found, False),
            ("showSearchResult", covers, False), ("episodeSearchResult", found, False),
            ("topSearchResult", [*covers, *found], False))])


def gallery():
    return page("gallery", "All Kinds", [
        shelf("feed", "linkList", links(opens("gallery/feed", "A Show as Feeds Have Them"))),
        shelf("headers", "linkList", links(*(opens("gallery/" + name, title) for name, title, *_ in headers())),
              "Pages with a Header")] + [
        shelf(kind, kind, items, kind, **(more[0] if more else {})) for kind, items, *more in kinds()])


def on_tab(tab, title, then):
    tinted = 2
    return action("TabChangeAction", title, navigationTab=tab, actions=[then], presentationStyle=tinted)


def actions():
    show, channel = followed[0], channels["lantern"]
    episode = show.episodes[0]
    station = "morning-walk"
    charts = opens("charts", "Top Charts")
    groups = {
        "Pages": [
            flow("podcast", show.name, "Show in the Library", pageData=podcast(show)),
            flow("episodeDetails", episode.name, "Episode in the Library"),
            flow("showSettings", show.name, "Show Settings"),
            see_all_reviews(show) | thing(title="Reviews"),
            write_review(show),
            write_review(show, "writeReviewMac") | thing(title="Write a Review in a Sheet"),
            offers(channel, "Subscription"),
            offers(channel, "Subscription Found", confirms=True),
            *[offers(each, each.plan) for each in channels.values() if sells(each) and each is not channel],
            flow("multipleSubscriptionConfirmation", title="Subscriptions Found",
                 presentationContext="presentModalFormSheet",
                 pageData=[channel_lockup(channel) for channel in channels.values() if sells(channel)]),
            flow("seeAllEpisodes", show.name, "Unplayed Episodes of a Show", pageData="unplayed"),
            flow("station", "library://station/" + station, "Station",
                 pageData=thing(type="StationDetail", uuid=station, title="Morning Walk", episodeCount=12)),
            flow("channel", title="Channel", pageData=channel_detail(channel)),
            flow("account", title="Account", presentationContext="presentModalFormSheet"),
            flow("page", STORE + "missing", "A Page That Is Missing"),
            action("ShowLibraryPodcastAction", "Show in Its Tab", podcastUUID=show.name),
            on_tab("library", "Another Tab", charts),
            on_tab("search", "Search for Soup", action("SearchAction", term="soup")),
            action("NavigateBackAction", "Back")],
        "Playing": [
            play(episode, "Play"),
            action("LibraryPlayAction", "Play from the Library", episodeUuid=episode.name),
            action("PodcastPlayAction", "Play the Show", showId=show.orrin),
            action("PlayStationAction", "Play a Station", stationUuid=station),
            action("SeekToTimestampAndPlayAction", "Play from 1:30", episodeId=episode.orrin, timestamp=90),
            action("PresentNowPlayingAction", "Now Playing")],
        "Library": [
            action("PodcastOfferAction", "Follow", podcastOffer=show_offer(show), displaySuccessHUD=True),
            action("LibraryPodcastUnfollowAction", "Unfollow", podcastUuid=show.name, presentationStyle=34),
            action("EpisodeOfferAction", "Download", contentId=episode.orrin),
            offer_action(channel)],
        "Dialogs": [
            action("SheetAction", "Sheet", sheetTitle="What now?", message="Both are fine.", isCancelable=True,
                   actions=[charts, action("NavigateBackAction", "Back")]),
            action("AlertAction", "Alert", message="The soup is ready.", isCancelable=True, buttonActions=[charts]),
            action("AlertAction", "Toast", message="It is ready.", style="toast",
                   artwork=thing(urlTemplate="resource://ToastSent")),
            *[charts | thing(title=title, presentationContext=context) for title, context in (
                ("Card", "presentCard"), ("Modal Card", "presentModalCard"), ("Card at the Top", "presentSheet"))],
            action("ShareSheetAction", "Share", data=thing(items=[thing(url=f"{STORE}show/{show.name}"), show.title])),
            action("HttpTemplateAction", "Redeem a Code", message="It is on the back of the card.", method="POST",
                   url=STORE + "account/session", successAction=charts,
                   parameters=[thing(key="code", target="jsonBody", isRequired=True, placeholder="Code")])],
        "Elsewhere": [
            external("Web Page", "https://help.example/"),
            action("OpenExternalAppAction", "Another App", bundleId="com.example.reader"),
            action("CompoundAction", "Several at Once", actions=[charts, external("Help", "https://help.example/")])],
    }
    return page("actions", "All Actions", [shelf(title.lower(), "linkList", links(*group), title)
                                           for title, group in groups.items()])
