"""The pages of the store."""
from world import channels, episodes, followed, genres, in_order, popular, rooms, shows
from pieces import STORE, external, flow, length, opens, page, shelf, thing
from items import (
    channel_header, channel_lockup, editorial, episode_buttons, episode_header, episode_lockup, episode_upsell,
    genre_action, genre_pill, information, lacks, links, paragraph, ratings, review_actions, reviews_side_by_side,
    room_action, room_banner, see_all_reviews, sells, show_buttons, show_header, show_hero, show_information,
    show_lockup, showcase, tap_to_rate, transcript, upsell_banner)


def show_heroes():
    """New ones and followed ones, with and without a trailer; one has nothing but its cover."""
    names = ("six-weeks-of-low-water", "soup-weather", "eight-chairs-nine-witnesses", "minutes-of-the-moon",
             "the-lighthouse-log")
    return [*(show_hero(shows[name]) for name in names), show_hero(shows["the-giant-at-number-nine"], has_poster=False)]


def fresh():
    return [show for show in shows.values() if show not in followed]


def browse():
    return page("browse", "Browse", [
        shelf("showcases", "showcase", [showcase(shows["dead-letter-county"], "New Season"),
                                        showcase(shows["the-lighthouse-log"], "Only Here"),
                                        showcase(shows["captain-teaspoon"], "For Bedtime")], horizontal=True),
        shelf("fresh", "largeLockup", map(show_lockup, fresh()[:14]), "New & Noteworthy", opens("browse/new"), True, 2),
        shelf("editorial", "editorialCard", map(editorial, rooms), "Collections", horizontal=True),
        shelf("episodes", "episode", map(episode_lockup, episodes[:12]), "Fresh Today", horizontal=True, rows=3),
        shelf("heroes", "showHero", show_heroes(), background="featuredGradient", horizontal=True),
        shelf("channels", "channelLockup", map(channel_lockup, channels.values()), "Channels", horizontal=True),
        shelf("top", "largeChartLockup", [show_lockup(show, place + 1) for place, show in enumerate(popular[:10])],
              "Top Shows", opens("charts", "See All"), True),
        shelf("subscriptions", "linkList",
              [opens("channel/" + channel.name, channel.plan, identifier=channel.name)
               for channel in channels.values() if sells(channel)], "Try Something Longer"),
    ], flowPage="topLevelPage", nextPageUrl=STORE + "browse/more", headerButtonItems=[
        thing(kind="action", action=flow("account", title="Account"))])


def browse_new():
    return page("browse-new", "New & Noteworthy", [shelf("shows", "largeLockup", map(show_lockup, fresh()))])


def browse_more():
    tinted_with_chevron = 2 | 16  # as links to pages are
    return page("browse-more", None, [
        shelf("bricks", "brick", [thing(identifier=room.name, accessibilityLabel=room.title, artwork=room_banner(room),
                                        clickAction=opens("room/" + room.name)) for room in rooms],
              "For Every Hour", horizontal=True),
        shelf("family", "largeLockup", map(show_lockup, rooms[3].shows), rooms[3].title, room_action(rooms[3]), True),
        shelf("elsewhere", "largeLockup", map(show_lockup, rooms[2].shows), rooms[2].title, room_action(rooms[2]),
              True, header=thing(subtitle=rooms[2].text)),
        shelf("genres", "actionPill", map(genre_pill, genres.values()), "Categories", horizontal=True),
        shelf("explore", "linkList", links(opens("charts", "Top Charts"), opens("genres", "All Categories"),
                                           external("Videos", STORE + "videos", presentationStyle=tinted_with_chevron),
                                           external("Submit a Show", "https://help.example/submit")), "Explore"),
    ])


def charts(genre=None):
    inside = [show for show in popular if not genre or show.genre == genre.name]
    newest = [show.episodes[0] for show in inside]
    name = f"charts-{genre.name}" if genre else "charts"
    return page(name, f"Top in {genre.title}" if genre else "Top Charts", [
        shelf("shows", "largeChartLockup", [show_lockup(show, place + 1) for place, show in enumerate(inside[:24])],
              "Top Shows", horizontal=True),
        shelf("episodes", "episodeChart", [episode_lockup(e, place + 1) for place, e in enumerate(newest[:24])],
              "Top Episodes", horizontal=True, rows=3),
        None if genre else shelf("channels", "channelChartLockup",
                                 [channel_lockup(c, place + 1) for place, c in enumerate(channels.values())],
                                 "Top Channels", horizontal=True),
        None if genre else shelf("genres", "linkList", [opens("charts/" + g.name, g.title, identifier=g.name)
                                                        for g in genres.values()], "Charts by Category"),
    ], flowPage="modernTopCharts")


def genre_page(genre):
    inside = [show for show in shows.values() if show.genre == genre.name]
    return page("genre-" + genre.name, genre.title, [
        shelf("hero", "showcase", [showcase(inside[0], "Editors’ Choice")], horizontal=True),
        shelf("shows", "largeLockup", map(show_lockup, inside), "Shows",
              opens("charts/" + genre.name, "Top Charts"), True),
        shelf("episodes", "episode", [episode_lockup(e) for show in inside for e in show.episodes[:2]], "New Episodes",
              horizontal=True, rows=2),
    ])


def room_page(room):
    return page("room-" + room.name, room.title, [
        shelf("header", "roomUber", [thing(identifier=room.name, artwork=room_banner(room))]),
        shelf("text", "paragraph", [paragraph("text", room.text, "description")]),
        shelf("shows", "largeLockup", map(show_lockup, room.shows)),
    ], flowPage="room", uberStyle="room")


def about_show(show):
    """What stands below its episodes."""
    similar = [other for other in shows.values() if other.genre == show.genre and other is not show]
    family = [other for other in show.channel.shows if other is not show] if show.channel else []
    return [
        shelf("ratings", "ratings", [ratings(show)], "Ratings & Reviews",
              see_all_reviews(show)) if show.rating else None,
        shelf("rate", "tapToRate", [tap_to_rate(show)]),
        shelf("reviews", "reviews", reviews_side_by_side(show), horizontal=True),
        shelf("review-actions", "reviewActions", [review_actions(show)]),
        shelf("information", "information", show_information(show), "Information"),
        shelf("family", "largeLockup", map(show_lockup, family), f"More from {show.by}",
              show.channel and opens("channel/" + show.channel.name), True),
        shelf("similar", "largeLockup", map(show_lockup, similar), "You Might Also Like", horizontal=True),
    ]


def show_page(show):
    return page(show.name, show.title, [
        shelf("header", "showHeaderHorizontal", [show_header(show)]),
        shelf("episodes", "episodeSingleShow", map(episode_lockup, in_order(show)[:6]), "Episodes",
              opens(f"show/{show.name}/episodes", "See All") if len(show.episodes) > 6 else None),
        *about_show(show),
    ], flowPage="podcast", uberStyle="adaptive", headerButtonItems=show_buttons(show))


def show_episodes(show):
    return page(show.name + "-episodes", show.title, [
        shelf("episodes", "episodeSingleShow", map(episode_lockup, in_order(show)))])


def written_notes(episode):
    show = episode.show
    chapters = {"How it began": episode.seconds // 5, "What happened next": episode.seconds // 2}
    notes = f"{episode.summary}<br><br><b>In this episode</b><br>"
    for title, start in chapters.items():
        address = f"{STORE}episode/{episode.name}?i={episode.orrin}&t={start}"
        notes += f'<a href="{address}">{start // 60}:{start % 60:02}</a> {title}<br>'
    return notes + (f'<br>More of <a href="{STORE}show/{show.name}">{show.title}</a>, and '
                    f'<a href="https://{show.name}.example/notes">what we read</a>.')


def episode_page(episode):
    show = episode.show
    notes = written_notes(episode) if episode.notes is None else episode.notes
    date = episode.date
    facts = [information("Show", opens("show/" + show.name, show.title)),
             information("Published", f"{date:%B} {date.day}, {date.year}") if date else None,
             information("Length", length(episode.seconds)) if episode.seconds else None,
             information("Season", str(episode.season)) if episode.season else None,
             information("Rating", "Explicit" if "explicit" in episode.marks else "Clean")]
    return page(episode.name, episode.title, [
        shelf("header", "episodeHeaderHorizontal", [episode_header(episode)]),
        shelf("offer", "episodeUpsellBanner", [episode_upsell(show)]) if lacks(show.channel) else None,
        shelf("notes", "paragraph", [paragraph("notes", notes, isLinkDetectionEnabled=True)] if notes else []),
        shelf("information", "information", facts, "Information"),
        shelf("links", "linkList", links(external("Episode Website", f"https://{show.name}.example/{episode.orrin}"),
                                         external("Report a Concern", "https://help.example/concern"))),
    ], flowPage="page", uberStyle="adaptive", headerButtonItems=episode_buttons(episode))


def channel_page(channel):
    return page(channel.name, channel.title, [
        shelf("header", "channelUber", [channel_header(channel)]),
        shelf("shows", "largeLockup", map(show_lockup, channel.shows), "Shows", horizontal=True),
        shelf("episodes", "episodeMultiShow", [episode_lockup(e) for e in episodes if e.show.channel is channel][:9],
              "Latest Episodes", horizontal=True, rows=3),
        shelf("upsell", "upsellBanner", [upsell_banner(channel, on_its_page=True)]) if lacks(channel) else None,
        shelf("about", "paragraph", [paragraph("about", channel.text)], "About"),
        shelf("information", "informationInline",
              [information("Shows", str(len(channel.shows))), information("Price", channel.price or "Free")]),
    ], flowPage="channel", uberStyle="channel")


def categories():
    return page("genres", "All Categories", [shelf("genres", "searchLanding", map(genre_action, genres.values()))])


def search_landing():
    return page("search", "Search", [
        shelf("genres", "searchLanding", map(genre_action, genres.values()), "Browse Categories"),
        shelf("rooms", "searchLandingCompact", map(room_action, rooms), "Collections", horizontal=True)],
        flowPage="search")


def search_hints(known):
    words = sorted({show.title for show in known} | {show.by for show in known} |
                   {genres[show.genre].title for show in known})
    return page("search-hints", None, [shelf("hints", "searchHint", [
        thing(identifier=f"hint-{index}", title=word, term=word, position=index) for index, word in enumerate(words)])])


def search_results():
    """The host keeps what fits the term, and of the top results the first: no show that only its text names."""
    found = [episode_lockup(episode, type="LegacyEpisodeLockup", listContext="episodeSearchResult",
                            transcript=transcript(episode))
             for episode in episodes]
    made_by, made = [channel_lockup(channel) for channel in channels.values()], [show_lockup(s) for s in shows.values()]
    described = [show_lockup(show, summary=show.text) for show in shows.values()]
    return page("search-results", None, [
        shelf("top", "topSearchResult", made_by + made + found, "Top Result"),
        shelf("shows", "showSearchResult", described, "Shows"),
        shelf("channels", "channelSearchResult", made_by, "Channels"),
        shelf("episodes", "episodeSearchResult", found, "Episodes")])
