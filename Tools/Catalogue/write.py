#!/usr/bin/env python3
"""Writes the sample catalogue in Host/Resources from the tables beside this program.

Run it without arguments for the documents, and with the path of the built DrawPictures to draw the pictures as well.
Then it also makes what is heard and seen, for which it needs the program ffmpeg with its speech filter. Most pictures
come out with edges a little other than those that are kept here: commit only the ones that you meant to change.
"""
import json
import pathlib
import shutil
import subprocess
import sys
import tempfile

from world import channels, feed, genres, rooms, shows
from pieces import page, pictures, shelf, thing
from items import episode_upsell, lacks, my_review, sells
from store import (
    browse, browse_more, browse_new, categories, channel_page, charts, episode_page, genre_page, room_page,
    search_hints, search_landing, search_results, show_episodes, show_page)
from library import (
    account, filled_list, known_by_the_library, library, library_search_results, library_show_page, listen, shared)
from gallery import actions, feed_page, gallery, header_pages, titles
from media import videos, write_media
CATALOGUE = pathlib.Path(__file__).resolve().parents[2] / "Host" / "Resources" / "Catalogue"
WRITTEN = pathlib.Path(__file__).with_name("written.txt")  # what is ours in the catalogue: others may add to it


def documents():
    yield "browse", browse()
    yield "browse/new", browse_new()
    yield "browse/more", browse_more()
    yield "gallery", gallery()
    yield "gallery/actions", actions()
    yield "gallery/titles", page("titles", "All Titles", titles())
    yield "gallery/feed", feed_page()
    yield from header_pages()
    yield "charts", charts()
    yield "search", search_landing()
    yield "genres", categories()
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
    for show in [*shows.values(), feed]:
        yield "show/" + show.name, show_page(show)
        if len(show.episodes) > 6:
            yield f"show/{show.name}/episodes", show_episodes(show)
        if lacks(show.channel):
            yield "upsell/" + show.orrin, episode_upsell(show, dismissable=True)
        for episode in show.episodes:
            yield "episode/" + episode.name, episode_page(episode)
    for show in shows.values():
        if review := my_review(show):
            yield "reviews/mine/" + show.orrin, review
    yield "account", account()
    yield "account/session", {}
    yield "bag", thing(explicitContentBadgeTreatment=thing(stringCharacter="🄴"),
                       lostkeyURL="https://help.example/password")

    yield "library/library", library()
    yield "library/listen", listen()
    yield "library/highlights", page("highlights", "Shared with You", [shelf("shared", "highlightItem", shared())])
    for name, title in {"shows": "Shows", "recentlyUpdated": "Recently Updated",
                        "recentlyAdded": "Recently Added"}.items():
        yield "library/" + name, filled_list(name, title, "largeLockup", "shows", flowPage=name)
    yield "library/channels", filled_list("channels", "Channels", "circleList", "channels")
    yield "library/search/hints", filled_list("search-hints", None, "searchHint", "hints")
    yield "library/search/results", library_search_results()
    for kind, title in {"downloaded": "Downloaded", "unplayed": "Unplayed", "played": "Played", "bookmarks": "Saved",
                        "latest": "Latest Episodes", "saved": "Saved"}.items():
        yield "library/episodes/" + kind, filled_list(kind, title, "episodeMultiShow")
    for show in [*shows.values(), feed]:
        yield "library/show/" + show.name, library_show_page(show)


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


def forget_others(suffix, names):
    """Removes the files with the suffix that an earlier run wrote, and this one didn't."""
    known = set(WRITTEN.read_text().split())
    before = {name for name in known if name.endswith(suffix)}
    for name in before - names:
        (CATALOGUE / name).unlink(missing_ok=True)
    WRITTEN.write_text("".join(name + "\n" for name in sorted(known - before | names)))


def draw(program):
    with tempfile.TemporaryDirectory() as folder:
        subprocess.run([program, folder], input=json.dumps(pictures), text=True, check=True)
        drawn = list(pathlib.Path(folder).iterdir())
        (CATALOGUE / "art").mkdir(exist_ok=True)
        for picture in drawn:
            shutil.copyfile(picture, CATALOGUE / "art" / picture.name)
    forget_others(".png", {"art/" + picture.name for picture in drawn})


def main():
    written = {name + ".json": document for name, document in documents()}
    for name, document in written.items():
        write(CATALOGUE / name, document)
    forget_others(".json", set(written))
    write(CATALOGUE.parent / "Library.json", known_by_the_library())
    write(CATALOGUE.parent / "Videos.json", videos())
    if len(sys.argv) > 1:
        draw(sys.argv[1])
        write_media(CATALOGUE)


if __name__ == "__main__":
    main()
