"""The pages of the library, and what the host's library knows."""
import calendar

from world import channels, feed, followed, followed_episodes, rooms, shows, states, tables, today
from pieces import STORE, action, cover, external, filled_shelf, flow, page, shelf, symbol, thing
from items import (
    channel_detail, channel_lockup, entitlement, episode_hero, episode_lockup, highlight, library_episode, library_show,
    play, room_action, show_buttons, show_header, show_lockup, transcript)
from store import about_show


def library():
    tabs = [("recentlyUpdated", "Recently Updated", "recentlyUpdated", "clock"), ("shows", "Shows", "shows", "stack"),
            ("channels", "Channels", "channels", "person"), ("bookmarks", "Saved", "bookmarks", "bookmark"),
            ("downloadedEpisodes", "Downloaded", "downloadedEpisodes", "arrow.down.circle"),
            ("latestEpisodes", "Latest Episodes", "latestEpisodes", "list")]
    new_station = action("HttpTemplateAction", "New Station", identifier="newStation", method="POST",
                         url="library://stations", artwork=symbol("plus"),
                         parameters=[thing(key="title", target="jsonBody", isRequired=True,
                                           placeholder="Station Name")],
                         successAction=flow("stationSettings", pageData=thing(type="StationDetail", uuid="newest")))
    return page("library", "Library", [
        shelf("links", "linkListLibrary", [flow(target, title=title, identifier=tab, artwork=symbol(glyph),
                                                presentationStyle=2 | 8) for tab, title, target, glyph in tabs]),
        shelf("stations", "linkList", [new_station], "Stations"),
        filled_shelf("shows", "largeLockup", "Recently Updated"),
    ], flowPage="library", headerButtonItems=[thing(kind="edit")])


def episode_heroes():
    """With a picture of their own, for subscribers, and with a title that plays."""
    own, paid, plays = (shows[name].episodes[0] for name in ("the-2340-sleeper", "small-hours-atlas", "soup-weather"))
    plain = episode_lockup(shows["the-giant-at-number-nine"].episodes[1])
    return [episode_hero(own), episode_hero(paid), episode_hero(plays, titleAction=play(plays)), plain]


def listen():
    return page("listen", "Listen Now", [
        filled_shelf("up-next", "episodeUpNext", "Up Next", horizontal=True),
        filled_shelf("new", "episodeMultiShow", "New for You", flow("latestEpisodes", title="See All"), True, 3),
        shelf("shared", "highlightItem", shared(), "Shared with You", flow("highlights", title="See All"), True),
        shelf("because", "largeLockup", [show_lockup(show) for show in rooms[0].shows if show not in followed],
              "For a Slow Evening",
              room_action(rooms[0]), True, header=thing(subtitle="Because you follow The 23:40 Sleeper",
                                                        displaySubtitleAsEyebrow=True, artwork=cover(followed[0]))),
        shelf("heroes", "episodeHero", episode_heroes(), "Don’t Miss", horizontal=True),
        shelf("account", "linkList", [flow("account", title="Your Account", identifier="account",
                                           artwork=symbol("person"))]),
    ], flowPage="listen", headerButtonItems=[thing(kind="upNextSettings")])


def welcome():
    return thing(identifier="welcome", style="banner", title="Have you subscribed elsewhere?",
                 message="With an account you can bring your subscriptions here, and redeem codes.",
                 actions=[thing(identifier="account", title="Your Account", deepLink=STORE + "account"),
                          thing(identifier="close", title="Not Now", deepLink=STORE + "messages/welcome/close")])


def shared():
    return [highlight(shows["copper-and-static"], "podcast", "Lanternfold", "Wim"),
            highlight(shows["soup-weather"].episodes[3], "episode", "Soup Weather", "Aunt Philippa"),
            highlight(channels["saltmarsh"], "channel", "Channel", "Joost and Yael")]


def filled_list(name, title, kind, shelf="episodes", **more):
    """A page of one list, which the host fills from its library."""
    return page(name, title, [filled_shelf(shelf, kind)], **more)


def library_show_page(show):
    return page("library-" + show.name, show.title, [
        shelf("header", "showHeaderHorizontal", [show_header(show, library=True)]),
        filled_shelf("episodes", "episodeSingleShow", "Episodes",
                     flow("seeAllEpisodes", show.name, "See All", pageData="all")),
        *about_show(show),
    ], flowPage="podcast", uberStyle="adaptive", headerButtonItems=show_buttons(show))


def library_search_results():
    return page("library-search-results", None, [filled_shelf("shows", "showSearchResult", "Shows"),
                                                 filled_shelf("channels", "channelSearchResult", "Channels"),
                                                 filled_shelf("episodes", "episodeSearchResult", "Episodes")])


def account():
    return thing(links=[
        thing(kind="navigation", title="Subscriptions",
              action=flow("financeSubscriptions", STORE + "account/subscriptions")),
        thing(kind="action", title="Redeem a Code", action=external("Redeem a Code", "https://help.example/redeem"))])


def seconds(date):
    """Since 1970, at noon."""
    return calendar.timegm(date.timetuple()) + 12 * 3600 if date else 0


def known_by_the_library():
    """All shows with their episodes, and each with the item that lists of the library show."""
    return thing(
        date=today.isoformat(),
        channels=[thing(uuid=c.name, title=c.title, storeUrl=f"{STORE}channel/{c.name}", item=channel_lockup(c) | thing(
            clickAction=flow("channel", pageData=channel_detail(c)))) for c in channels.values()],
        shows=[thing(uuid=show.name, orrinId=show.orrin, title=show.title, storeUrl=f"{STORE}show/{show.name}",
                     channel=show.channel and show.channel.name, isSerial=show.type == "serial",
                     updated=seconds(show.episodes[0].date), item=library_show(show) | thing(summary=show.text),
                     episodes=[thing(uuid=e.name, orrinId=e.orrin, title=e.title, date=seconds(e.date),
                                     duration=e.seconds, item=library_episode(e, transcript=transcript(e))) for e in show.episodes])
               for show in [*shows.values(), feed]],
        listener=listener())


def listener():
    """What was followed, saved and heard before the first start, and when."""
    def known(episode):
        kind, date = states(episode), seconds(episode.date)
        position = episode.seconds if "played" in kind else episode.seconds // 3 if "started" in kind else 0
        return thing(uuid=episode.name, position=position, heard=date if position else None,
                     saved=date if "saved" in kind else None,
                     downloaded=date if "downloaded" in kind and entitlement(episode) != "notEntitled" else None)
    return thing(shows=[thing(uuid=show.name, followed=seconds(today) + place) for place, show in enumerate(followed)],
                 episodes=[known(episode) for episode in followed_episodes],
                 stations=[thing(uuid=title.lower().replace(" ", "-"), title=title, shows=members)
                           for title, members in tables["library"]["stations"]])
