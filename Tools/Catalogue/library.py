"""The pages of the library."""
from world import channels, followed, followed_episodes, popular, rooms, shows, states, tables, today
from pieces import STORE, action, backdrop, cover, external, flow, page, shelf, symbol, thing
from items import (
    episode_lockup, highlight, library_episode, library_show, room_action, show_header, show_information, show_lockup,
    show_offer)
from store import episode_page


def library():
    tabs = [("recentlyUpdated", "Recently Updated", "recentlyUpdated", "clock"), ("shows", "Shows", "shows", "stack"),
            ("channels", "Channels", "channels", "person"), ("bookmarks", "Saved", "bookmarks", "bookmark"),
            ("downloadedEpisodes", "Downloaded", "downloadedEpisodes", "arrow.down.circle"),
            ("latestEpisodes", "Latest Episodes", "latestEpisodes", "list")]
    return page("library", "Library", [
        shelf("links", "linkListLibrary", [flow(target, title=title, identifier=tab, artwork=symbol(glyph),
                                                presentationStyle=2 | 8) for tab, title, target, glyph in tabs]),
        shelf("shows", "largeLockup", map(library_show, followed), "Recently Updated"),
    ], flowPage="library", headerButtonItems=[thing(kind="edit")])


def listen():
    unplayed = [episode for episode in followed_episodes if "unplayed" in states(episode)]
    started = [episode for episode in unplayed if "started" in states(episode)]
    return page("listen", "Home", [
        shelf("message", "dialogRequest", [welcome()]),
        shelf("up-next", "episodeUpNext", [
            library_episode(episode, listContext="hearken", hearkenReason={"prototypedUpNextScore": (9 - place) / 10})
            for place, episode in enumerate(started[:8])], "Up Next", horizontal=True),
        shelf("new", "episodeMultiShow", map(library_episode, unplayed[:12]), "New for You",
              flow("latestEpisodes", title="See All"), True, 3),
        shelf("shared", "highlightItem", shared(), "Shared with You", flow("highlights", title="See All"), True),
        shelf("because", "largeLockup", map(show_lockup, rooms[0].shows), "For a Slow Evening",
              room_action(rooms[0]), True, header=thing(subtitle="Because you follow The 23:40 Sleeper",
                                                        displaySubtitleAsEyebrow=True, artwork=cover(followed[0]))),
        shelf("hero", "episodeHero", [episode_lockup(popular[1].episodes[0], showUberArtwork=backdrop(popular[1]))],
              "Don’t Miss"),
    ], flowPage="listen", headerButtonItems=[thing(kind="upNextSettings")])


def welcome():
    return thing(identifier="welcome", style="banner", title="Pick up where you left off",
                 message="Your shows and your place in every episode are kept on this device.",
                 actions=[thing(identifier="settings", title="Choose What Is Kept", deepLink=STORE + "account")])


def shared():
    return [highlight(shows["copper-and-static"], "podcast", "Lanternfold", "Wim"),
            highlight(shows["soup-weather"].episodes[3], "episode", "Soup Weather", "Aunt Philippa"),
            highlight(channels["saltmarsh"], "channel", "Channel", "Joost and Yael")]


def show_list(name, title, known):
    return page(name, title, [shelf("shows", "largeLockup", map(library_show, known))], flowPage=name)


def library_show_page(show):
    return page("library-" + show.name, show.title, [
        shelf("header", "showHeaderHorizontal", [show_header(show, library=True)]),
        shelf("episodes", "episodeSingleShow", map(library_episode, show.episodes[:6]), "Episodes",
              flow("seeAllEpisodes", show.name, "See All", pageData="all")),
        shelf("information", "information", show_information(show), "Information"),
    ], flowPage="podcast", uberStyle="adaptive", headerButtonItems=[thing(kind="follow", show=show_offer(show))])


def episode_list(identifier, title, known, kind="episodeMultiShow"):
    return page(identifier, title, [shelf("episodes", kind, map(library_episode, known))])


def library_episode_page(episode):
    return episode_page(episode) | thing(id="library-" + episode.name)


def station_name(title):
    return title.lower().replace(" ", "-")


def station_page(title, members):
    return page(station_name(title), title, [
        shelf(show.name, "episodeMultiShow", [library_episode(e) for e in show.episodes[:4]], show.title,
              action("StationShowEpisodesFlowAction", "See All", page="stationShowEpisodes", podcastUuid=show.name,
                     stationUuid=station_name(title), stationShowUuid=f"{station_name(title)}-{show.name}",
                     podcastTitle=show.title)) for show in members], flowPage="station")


def account():
    return thing(links=[
        thing(kind="navigation", title="Subscriptions",
              action=flow("financeSubscriptions", STORE + "account/subscriptions")),
        thing(kind="navigation", title="Notifications", action=flow("notificationSettings")),
        thing(kind="action", title="Redeem a Code", action=external("Redeem a Code", "https://help.example/redeem"))])


def held_by_the_library():
    """What the host's library starts with."""
    def position(episode):
        kind = states(episode)
        return episode.seconds if "played" in kind else episode.seconds // 3 if "started" in kind else 0
    return thing(
        date=today.isoformat(),
        shows=[thing(uuid=show.name, orrinId=show.orrin, title=show.title, storeUrl=f"{STORE}show/{show.name}",
                     isSerial=show.type == "serial") for show in followed],
        channels=[thing(uuid=c.name, orrinId=c.orrin, title=c.title, storeUrl=f"{STORE}channel/{c.name}")
                  for c in followed_channels()],
        stations=[thing(uuid=station_name(title), title=title, episodeCount=4 * len(members), shows=members)
                  for title, members in tables["library"]["stations"]],
        episodes=[thing(uuid=e.name, orrinId=e.orrin, podcastUuid=e.show.name, title=e.title, duration=e.seconds,
                        position=position(e), isDownloaded="downloaded" in states(e), isSaved="saved" in states(e))
                  for e in followed_episodes])


def followed_channels():
    return [channel for channel in channels.values() if any(show in followed for show in channel.shows)]
