"""The world of the sample catalogue: the tables, with all that follows from them."""
import datetime
import pathlib
import tomllib

FOLDER = pathlib.Path(__file__).parent
tables = tomllib.loads((FOLDER / "World.toml").read_text())
today = tables["date"]


class Thing(dict):
    """A table whose fields are attributes, too."""
    __getattr__ = dict.get


def read_episodes(show):
    episodes, season = [], 1 if show.type == "serial" else None
    lines = show.pop("episodes").strip().splitlines()
    for line in lines:
        if line == "season":
            season += 1
            continue
        title, minutes, summary, *marks = (part.strip() for part in line.split(" | "))
        marks = set(marks[0].split(", ")) if marks else set()
        known = {"trailer", "bonus", "paid", "explicit", "video", "document", "art"}
        assert marks <= known, f"{show.name}: {marks - known}"
        number = len(episodes) + 1
        regular = 1 + sum(e.season == season and not e.marks & {"trailer", "bonus"} for e in episodes)
        episodes.append(Thing(
            name=f"{show.name}-{number}", orrin=str(int(show.orrin) * 1000 + number), show=show, title=title,
            seconds=int(minutes) * 60 + int(show.orrin) * 7 * number % 60, summary=summary, marks=marks,
            season=season, number=None if marks & {"trailer", "bonus"} else regular,
            type=next((t for t in ("trailer", "bonus") if t in marks), "full"),
            media=next((t for t in ("video", "document") if t in marks), "audio")))
    for age, episode in enumerate(reversed(episodes)):
        episode["date"] = today - datetime.timedelta(days=age * show.every + int(show.orrin) % min(show.every, 9))
    return episodes[::-1]  # the newest first


def read_feed():
    """A show whose texts, pictures and gaps are those of a real feed. Its newest episode is the first."""
    show = Thing(tomllib.loads((FOLDER / "Feed.toml").read_text()))
    coverless = Thing(show, cover=None)
    show["episodes"] = coverless["episodes"] = []
    for number, episode in enumerate(show.pop("episode"), 1):
        show.episodes.append(Thing(
            {"notes": episode.get("summary", "")} | episode, name=f"{show.name}-{number}",
            orrin=f"{show.orrin}{number:03}", show=coverless if episode.get("coverless") else show,
            marks={"explicit"} if episode.get("explicit") else set(), type="full", media="audio"))
    return show


genres = {name: Thing(name=name, title=title, picture=picture) for name, (title, picture) in tables["genres"].items()}
channels = {}
for index, table in enumerate(tables["channel"]):
    channels[table["name"]] = Thing(table, orrin=str(9001 + index), shows=[])
shows = {}
for index, table in enumerate(tomllib.loads((FOLDER / "Shows.toml").read_text())["show"]):
    show = Thing(table, orrin=str(1001 + index), channel=channels.get(table["by"]))
    show["by"] = show.channel.title if show.channel else show.by
    show["episodes"] = read_episodes(show)
    shows[show.name] = show
    if show.channel:
        show.channel.shows.append(show)
feed = read_feed()
rooms = [Thing(room, shows=[shows[name] for name in room["shows"]]) for room in tables["room"]]
episodes = sorted((e for show in shows.values() for e in show.episodes), key=lambda e: (e.date, e.orrin), reverse=True)
popular = sorted((show for show in shows.values() if show.rating), key=lambda show: -show.rating[1])
followed = [shows[name] for name in tables["library"]["followed"]]
followed_episodes = [episode for episode in episodes if episode.show in followed]


def in_order(show):
    """The episodes as somebody hears them: a serial from its beginning, of others the newest first."""
    return show.episodes[::-1] if show.type == "serial" else show.episodes


# What the library knows of an episode: the next are new, others heard, some are kept

def states(episode):
    """The filters that an episode of the library passes."""
    place = in_order(episode.show).index(episode)
    if episode.show.type == "serial":
        played, started, is_next = place < 3, place == 3, place in (4, 5)
    else:
        played, started, is_next = place > 3, place == 2, place < 2
    found = {"all", "played" if played else "unplayed"}
    if is_next and int(episode.show.orrin) % 3 != 0:
        found.add("downloaded")
    if int(episode.orrin) % 5 == 0:
        found |= {"saved", "bookmarks"}
    if started:
        found.add("started")
    return found
