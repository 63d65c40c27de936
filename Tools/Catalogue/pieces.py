"""Pieces of documents: pictures, actions, shelves and pages. What is None is left out."""
from world import today

STORE = "https://catalogue.example/"
pictures = []  # for DrawPictures


def thing(**fields):
    return {key: value for key, value in fields.items() if value is not None}


def artwork(name, picture, size=(600, 600), title=None, lost=False, has_caption=False, is_banner=False, **more):
    """Says how a picture is found, and has it drawn."""
    composition, *colors = picture.split()
    if not lost and not any(known["name"] == name for known in pictures):
        pictures.append(thing(name=name, composition=composition, colors=colors, width=size[0], height=size[1],
                              title=title, hasCaption=has_caption or None, isBanner=is_banner or None))
    address = name if lost else f"{STORE}art/{name}/{{w}}x{{h}}{{c}}.{{f}}"  # by a name alone the library is asked
    return thing(urlTemplate=address, width=size[0], height=size[1],
                 backgroundColor="#" + colors[0], textColors=["#" + color for color in reversed(colors)],
                 format="png", **more)


def uncolored(picture):
    """As those have it who don't look into their pictures."""
    return {key: value for key, value in picture.items() if key not in ("backgroundColor", "textColors")}


def symbol(name):
    return thing(urlTemplate=f"symbol://{name}", width=24, height=24)


def cover(show):
    if show.cover:
        picture = artwork(show.name, show.cover, show.cover_size or (600, 600), title=show.cover_title or show.title,
                          lost=show.lost, style="roundedRect", accessibilityTitle=show.title)
        return uncolored(picture) if show.is_fed else picture


def backdrop(show):
    return artwork(show.name + "-wide", show.cover, (960, 540), crop="sr") if show.cover and not show.lost else None


def poster(show):
    """For heroes, which show the middle of its upper half."""
    if show.cover and not show.lost:
        return artwork(show.name + "-tall", show.cover, (1080, 1440), title=show.title, crop="sr")


def marquee(show):
    """The name of a show as large as its page is wide."""
    return artwork(show.name + "-marquee", "marquee " + show.cover.split(" ", 1)[1], title=show.title)


def logo(channel, **more):
    return artwork(channel.name, channel.picture, (400, 400), style="round", **more)


def scenery(channel):
    """The picture of a channel, so faint that its name and offer can stand on it."""
    composition, *colors = channel.picture.split()
    paper = bytes.fromhex(colors[0])
    faint = [bytes((3 * p + c) // 4 for p, c in zip(paper, bytes.fromhex(color))).hex().upper() for color in colors]
    return artwork(channel.name + "-wide", " ".join([composition, *faint]), (960, 540))


def nameplate(channel):
    """The logo as it stands in headers: wide, on clear ground."""
    return uncolored(artwork(channel.name + "-nameplate", "nameplate " + channel.picture.split(" ", 1)[1], (400, 100),
                             title=channel.title))


def impression(name, kind, title):
    return thing(id=name, fields=thing(kind=kind, name=title))


def click(target, action):
    return {"data": [{"fields": {"eventType": "click", "targetId": target, "actionType": action}}]}


def action(kind, title=None, **fields):
    return thing(type=kind, title=title, **fields)


def flow(page, url=None, title=None, **fields):
    return action("FlowAction", title, page=page, pageUrl=url, **fields)


def opens(path, title=None, **fields):
    """Opens a page of the store."""
    return flow("page", STORE + path, title, actionMetrics=click(path, "navigate"), **fields)


def external(title, url, **fields):
    return action("ExternalUrlAction", title, url=url, **fields)


def shelf(identifier, kind, items, title=None, see_all=None, horizontal=False, rows=None, header=None, **more):
    if title:
        header = thing(title=title, action=see_all and thing(kind="titleLink", action=see_all), **(header or {}))
    return thing(identifier=identifier, itemKind=kind, header=header, rows=rows,
                 orientation="horizontal" if horizontal else None,
                 impressionMetrics=impression(identifier, "shelf", title), **more,
                 items=[item for item in items if item is not None])


def filled_shelf(identifier, kind, *header, **more):
    """The host puts its items in."""
    layout = shelf(identifier, kind, [], *header, **more)
    del layout["items"]
    return layout


def page(identifier, title, shelves, **more):
    return thing(id=identifier, title=title, **more, pageMetrics={"pageId": identifier, "pageType": "Store"},
                 shelves=[shelf for shelf in shelves if shelf and shelf.get("items") != []])


def length(seconds):
    """As rows of episodes say it."""
    hours, minutes = divmod(int(seconds / 60 + 0.5), 60)
    return ", ".join(part for part in (hours and f"{hours} hr", minutes and f"{minutes} min") if part)


def day(date):
    if not date:
        return None
    days = (today - date).days
    if days < 2:
        return ("Today", "Yesterday")[days]
    if days < 7:
        return date.strftime("%A")
    return f"{date:%b} {date.day}" + (f", {date.year}" if date.year != today.year else "")
