#!/usr/bin/env python3
"""Writes the sample catalogue in Host/Resources from the tables beside this program.

Run it without arguments for the documents, and with the path of the built DrawPictures to draw the pictures as well.
Then it also makes what is heard and seen, for which it needs the program ffmpeg with its speech filter.
"""
import json
import pathlib
import shutil
import subprocess
import sys

from world import channels, followed, followed_episodes, genres, rooms, shows, states, tables
from pieces import flow, page, pictures, shelf, thing
from items import (
    channel_detail, channel_lockup, episode_upsell, library_episode, library_show, sells, show_lockup)
from store import (
    browse, browse_more, channel_page, charts, episode_page, genre_page, room_page, search_hints, search_landing,
    search_results, show_episodes, show_page)
from library import (
    account, episode_list, followed_channels, held_by_the_library, library, library_show_page, listen, shared,
    show_list, station_name, station_page)
from gallery import actions, gallery
from media import videos, write_media
CATALOGUE = pathlib.Path(__file__).resolve().parents[2] / "Host" / "Resources" / "Catalogue"


def documents():
    yield "browse", browse()
    yield "browse/more", browse_more()
    yield "gallery", gallery()
    yield "gallery/actions", actions()
    yield "charts", charts()
    yield "search", search_landing()
    yield "search/hints", search_hints(shows.values())
    yield "search/results", search_results()
    for genre in genres.values():
        yield "genre/" + genre.name, genre_page(genre)
        yield "charts/" + genre.name, charts(genre)
    for room in rooms:
        yield "room/" + room.name, room_page(room)
    for channel in channels.values():
        yield "channel/" + channel.name, channel_page(channel)
        yield "offers/" + channel.orrin, {"offers": [{"isFreeTrial": bool(channel.trial)}] if sells(channel) else []}
    for show in shows.values():
        yield "show/" + show.name, show_page(show)
        if len(show.episodes) > 6:
            yield f"show/{show.name}/episodes", show_episodes(show)
        if sells(show.channel):
            yield "upsell/" + show.orrin, episode_upsell(show)
        for episode in show.episodes:
            yield "episode/" + episode.name, episode_page(episode)
    yield "reviews/mine/" + shows["soup-weather"].orrin, thing(
        title="More, please", body="I have had three bowls.", nickname="spoon", rating=0.8, metadata={"version": 1})
    yield "account", account()
    yield "account/session", {}
    yield "bag", thing(explicitContentBadgeTreatment=thing(stringCharacter="E"),
                       lostkeyURL="https://help.example/password")

    yield "library/library", library()
    yield "library/listen", listen()
    yield "library/highlights", page("highlights", "Shared with You", [shelf("shared", "highlightItem", shared())])
    yield "library/shows", show_list("shows", "Shows", sorted(followed, key=lambda show: show.title))
    yield "library/recentlyUpdated", show_list("recentlyUpdated", "Recently Updated",
                                               sorted(followed, key=lambda show: show.episodes[0].date, reverse=True))
    yield "library/recentlyAdded", show_list("recentlyAdded", "Recently Added", followed[::-1])
    yield "library/channels", page("channels", "Channels", [shelf("channels", "circleList", [
        channel_lockup(channel) | thing(clickAction=flow("channel", pageData=channel_detail(channel)))
        for channel in followed_channels()])])
    yield "library/search/hints", search_hints(followed)
    yield "library/search/results", page("library-search-results", None, [
        shelf("shows", "showSearchResult",
              [library_show(show) | thing(subtitles=show_lockup(show)["subtitles"]) for show in followed], "Shows"),
        shelf("episodes", "episodeSearchResult", map(library_episode, followed_episodes), "Episodes")])
    for kind, title in {"downloaded": "Downloaded", "unplayed": "Unplayed", "played": "Played", "bookmarks": "Saved",
                        "latest": "Latest Episodes", "saved": "Saved"}.items():
        known = [e for e in followed_episodes if kind in states(e)] if kind != "latest" else followed_episodes[:40]
        yield "library/episodes/" + kind, episode_list(kind, title, known)
    for show in followed:
        yield "library/show/" + show.name, library_show_page(show)
        yield f"library/show/{show.name}/episodes", episode_list("all", show.title, show.episodes, "episodeSingleShow")
        for kind, state in {"showEpisodes": "all", "showDownloaded": "downloaded", "showUnplayed": "unplayed"}.items():
            known = [episode for episode in show.episodes if state in states(episode)]
            yield f"library/episodes/{kind}/{show.name}", episode_list(kind, show.title, known, "episodeSingleShow")
    for title, members in tables["library"]["stations"]:
        members = [shows[name] for name in members]
        yield "library/station/" + station_name(title), station_page(title, members)
        for show in members:
            yield (f"library/episodes/stationShow/{station_name(title)}-{show.name}",
                   episode_list("stationShow", show.title, show.episodes[:4], "episodeSingleShow"))


def text_of(document):
    """A line for each item, so that changes can be read."""
    compact = json.JSONEncoder(ensure_ascii=False, separators=(",", ":")).encode
    members = []
    for key, value in document.items():
        if isinstance(value, list) and value:
            lines = (text_of(item).rstrip() if "items" in item else compact(item) for item in value)
            members.append(f"{compact(key)}:[\n" + ",\n".join(lines) + "]")
        else:
            members.append(f"{compact(key)}:{compact(value)}")
    return "{" + ",\n".join(members) + "}\n"


def write(path, document):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(text_of(document))


def main():
    for old in CATALOGUE.rglob("*.json"):
        old.unlink()
    for name, document in documents():
        write(CATALOGUE / (name + ".json"), document)
    write(CATALOGUE.parent / "Library.json", held_by_the_library())
    write(CATALOGUE.parent / "Videos.json", videos())
    if len(sys.argv) > 1:
        shutil.rmtree(CATALOGUE / "art", ignore_errors=True)
        subprocess.run([sys.argv[1], CATALOGUE / "art"], input=json.dumps(pictures), text=True, check=True)
        write_media(CATALOGUE)


if __name__ == "__main__":
    main()
