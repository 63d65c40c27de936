"""The items of shelves: shows, episodes and channels in lists and headers, and what is said about them."""
import datetime

from world import genres, in_order, popular, tables, today
from pieces import (
    STORE, action, artwork, backdrop, click, cover, day, external, flow, impression, logo, marquee, nameplate,
    opens, poster, scenery, shelf, thing)


def show_offer(show):
    return thing(orrinId=show.orrin, feedUrl=f"https://feeds.example/{show.name}.xml", location=tables["country"],
                 contentRating="explicit" if show.explicit else "clean", showType=show.type or "episodic")


def episode_offer(episode):
    return thing(orrinId=episode.orrin, mediaType=episode.media, duration=episode.seconds, episodeType=episode.type,
                 seasonNumber=episode.season, episodeNumber=episode.number, showOffer=show_offer(episode.show))


def play(episode, title=None):
    return action("PlayAction", title, contentId=episode.orrin, episodeOffer=episode_offer(episode),
                  actionMetrics=click(episode.orrin, "play"))


def show_lockup(show, ordinal=None, **more):
    return thing(identifier=show.name, orrinId=show.orrin, title=show.title, ordinal=ordinal and str(ordinal),
                 subtitles=[show.by, genres[show.genre].title], icon=cover(show), isExplicit=show.explicit,
                 impressionMetrics=impression(show.name, "show", show.title), clickAction=opens("show/" + show.name),
                 playAction=action("PodcastPlayAction", showId=show.orrin),
                 contextAction=action("PodcastContextAction", podcastOffer=show_offer(show)), **more)


def library_show(show):
    return show_lockup(show) | thing(
        clickAction=flow("podcast", show.name, pageData=podcast(show)),
        contextAction=action("LibraryPodcastContextAction", podcastUuid=show.name))


def podcast(show):
    return thing(type="PodcastDetail", uuid=show.name, title=show.title, storeUrl=f"{STORE}show/{show.name}")


def entitlement(episode):
    if "paid" not in episode.marks:
        return None
    return "entitled" if subscribed(episode.show.channel) else "notEntitled"


def beginning(show):
    """Where a new listener begins: a serial with its first episode, and nothing that needs a subscription."""
    playable = [e for e in in_order(show) if entitlement(e) != "notEntitled" and e.media != "document"]
    return min(playable, key=lambda episode: show.type == "serial" and episode.type != "full")


def episode_lockup(episode, ordinal=None, **more):
    show = episode.show
    art = artwork(episode.name, varied(show.cover), title=None) if "art" in episode.marks else None
    return thing(identifier=episode.name, orrinId=episode.orrin, title=episode.title,
                 ordinal=ordinal and str(ordinal), showTitle=show.title, caption=day(episode.date),
                 summary=episode.summary, duration=episode.seconds, mediaType=episode.media,
                 episodeType=episode.type, seasonNumber=episode.season, episodeNumber=episode.number,
                 episodeEntitlementState=entitlement(episode),
                 showDisplayType="paid" if show.paid else "standard", isExplicit="explicit" in episode.marks or None,
                 icon=cover(show), dedupedEpisodeArtwork=art,
                 impressionMetrics=impression(episode.name, "episode", episode.title),
                 clickAction=opens("episode/" + episode.name), subtitleAction=opens("show/" + show.name, show.title),
                 playAction=play(episode),
                 contextAction=action("EpisodeContextAction", episodeOffer=episode_offer(episode)), **more)


def transcript(episode):
    """What is said in some episodes. Searches leave of it what is said around the term."""
    return episode.summary if int(episode.orrin) % 3 == 0 else None


def library_episode(episode, **more):
    return episode_lockup(episode) | thing(
        type="LibraryEpisodeLockup", uuid=episode.name, podcastUuid=episode.show.name,
        clickAction=flow("episodeDetails", episode.name),
        subtitleAction=flow("podcast", episode.show.name, episode.show.title, pageData=podcast(episode.show)),
        playAction=action("LibraryPlayAction", episodeUuid=episode.name, actionMetrics=click(episode.name, "play")),
        contextAction=action("LibraryEpisodeContextAction", episodeUuid=episode.name), **more)


def varied(picture):
    """The same colours in other places: an episode's own picture."""
    composition, paper, shape, accent, ink = picture.split()
    return " ".join(("tiles" if composition != "tiles" else "rings", shape, paper, accent, ink))


def size_of(channel):
    count = len(channel.shows)
    return f"{count} shows" if count > 1 else "1 show"


def channel_lockup(channel, ordinal=None, **more):
    return thing(type="LegacyChannelLockup", identifier=channel.name, orrinId=channel.orrin, title=channel.title,
                 ordinal=ordinal and str(ordinal), subtitles=[size_of(channel)],
                 icon=logo(channel), impressionMetrics=impression(channel.name, "channel", channel.title),
                 clickAction=opens("channel/" + channel.name), **more)


def channel_detail(channel):
    return thing(type="ChannelDetail", uuid=channel.name, title=channel.title,
                 storeUrl=f"{STORE}channel/{channel.name}")


def square(channel):
    """The logo as a picture, with corners."""
    return artwork(channel.name, channel.picture, (400, 400), style="roundedRect")


def product(channel):
    return "plan." + channel.name


def offer_action(channel, yearly=False):
    term = "YEARLY" if yearly else "MONTHLY"
    return action("ChannelOfferAction", "Try It Free" if channel.trial else "Subscribe", channelOrrinId=channel.orrin,
                  uniqueId=f"{product(channel)}.{term.lower()}", buyParams=f"product={product(channel)}&term={term}",
                  actionMetrics=click(product(channel), "buy"))


def sells(channel):
    return channel is not None and channel.offer != "free"


def subscribed(channel):
    return channel is not None and channel.offer == "subscribed"


def lacks(channel):
    """Whether the listener could buy the channel's plan, and hasn't."""
    return sells(channel) and not subscribed(channel)


def upsell_information(channel, confirms):
    """The page of an offer. Channels begin theirs with their name, with a picture made for it, or with a cover."""
    cta = "Try It Free" if channel.trial else "Subscribe"
    monthly, yearly = offer_action(channel), offer_action(channel, yearly=True)
    yearly_price = f"{10 * float(channel.price.split()[0]):.2f} a year"
    plans = [thing(title="Monthly", ctaTitle=cta, subtitle=channel.price, offerAction=monthly),
             thing(title="Yearly", ctaTitle=cta, subtitle=yearly_price, callout="Two months free", offerAction=yearly)]
    terms = "The first week is free" if channel.trial else channel.price
    sign = thing(logoArtwork=nameplate(channel))
    if channel.sheet == "picture":
        sign = thing(backgroundArtwork=artwork(channel.name + "-sheet", channel.picture, (1080, 1080)),
                     backgroundArtworkIsFromEditorial=True)
    elif channel.sheet == "cover":
        sign = thing(backgroundArtwork=square(channel))
    covers = [cover(show) for show in (popular if channel.sheet == "covers" else channel.shows) if show.cover]
    return sign | thing(
        type="UpsellInformation", title=channel.plan, caption=channel.title, productId=product(channel),
        subtitle="You have this subscription." if confirms else f"{terms}. Cancel whenever you like.",
        ctaTitle="See Channel" if confirms else cta, ctaAction=None if confirms else offer_action(channel),
        seeAllAction=opens("channel/" + channel.name), isForConfirmationSheet=confirms,
        subscriptionPlans=None if confirms else plans if channel.trial else plans[:1],
        backgroundColor="#" + channel.picture.split()[3 if channel.sheet == "cover" else 1],
        showGridArtworks=covers[:channel.covers or 12])


def offers(channel, title, confirms=None):
    """Opens the page that sells a channel's plan, or says that the plan was found."""
    return flow("singleSubscriptionConfirmation" if confirms else "upsell", title=title,
                pageData=upsell_information(channel, confirms), presentationContext="presentModalFormSheet")


BENEFITS = "Every episode, early and without adverts."


def upsell_banner(channel, on_its_page=False):
    link = None if on_its_page else opens("channel/" + channel.name, channel.title)
    cta = "Try It Free" if channel.trial else "Subscribe"
    return thing(identifier="upsell-" + channel.name, shortTitle=BENEFITS, subscriptionName=channel.plan,
                 subtitle=f"{channel.price} after the free week" if channel.trial else channel.price,
                 cta=cta, channelLinkTitle=link and channel.title,
                 benefitsText=BENEFITS, artwork=square(channel), showsCaption=True,
                 action=offers(channel, cta), channelLinkAction=link)


def episode_upsell(show, dismissable=False):
    channel = show.channel
    return thing(identifier="episode-upsell-" + show.name, genericUpsellCopy=BENEFITS,
                 subscriptionTitle=channel.plan, showSpecificUpsellCopy="Hear this show early and without adverts.",
                 artworkURL=logo(channel)["urlTemplate"], channelOrrinId=channel.orrin,
                 eligibilityType="freeTrial" if channel.trial else "paid",
                 primaryAction=offers(channel, "Learn More"),
                 dismissAction=action("UpsellDismissingAction", "Not Now") if dismissable else None)


def genre_pill(genre):
    return opens("genre/" + genre.name, genre.title, identifier=genre.name)


def genre_action(genre):
    return opens("genre/" + genre.name, genre.title, identifier=genre.name,
                 artwork=artwork("genre-" + genre.name, genre.picture, (600, 400), has_caption=True, crop="sr"))


def room_artwork(room):
    return artwork("room-" + room.name, room.picture, (960, 540), crop="sr")


def room_banner(room):
    """Its picture with its name, where no other text says it."""
    return artwork(f"room-{room.name}-banner", room.picture, (960, 540), title=room.title, is_banner=True, crop="sr")


def room_action(room):
    return opens("room/" + room.name, room.title, identifier=room.name,
                 artwork=room_artwork(room))


def editorial(room, **more):
    return thing(identifier=room.name, caption=room.caption, title=room.title, subtitle=room.text,
                 accessibilityLabel=f"{room.title}. {room.text}",
                 artwork=room_artwork(room), clickAction=opens("room/" + room.name),
                 **more)


def showcase(show, caption):
    first = beginning(show)
    return thing(identifier="showcase-" + show.name, caption=caption, title=show.title,
                 subtitle=show.text.split("<br>")[0], overlayCaption=first.title, accessibilityLabel=show.title,
                 artwork=backdrop(show), showsThumbnail=True, thumbnailArtwork=cover(show),
                 clickAction=opens("show/" + show.name),
                 playAction=play(first))


def show_hero(show, has_poster=True):
    stars, count = show.rating
    return thing(identifier="hero-" + show.name, orrinId=show.orrin, title=show.title, artwork=cover(show),
                 uberArtwork=poster(show) if has_poster else None, description=show.text.split("<br>")[0],
                 averageRating=stars, ratingCount=count, genreName=genres[show.genre].title,
                 contentRating="explicit" if show.explicit else "clean",
                 playEpisodeAction=play(beginning(show)),
                 playTrailerAction=next((play(e, "Trailer")
                                         for e in show.episodes if e.type == "trailer"), None),
                 contextAction=action("PodcastContextAction", podcastOffer=show_offer(show)),
                 clickAction=opens("show/" + show.name), impressionMetrics=impression(show.name, "show", show.title))


def episode_hero(episode, **more):
    return episode_lockup(episode, showUberArtwork=poster(episode.show), **more)


def highlight(subject, kind, subtitle, by):
    path = {"podcast": "show/", "episode": "episode/", "channel": "channel/"}[kind] + subject.name
    icon = logo(subject) if kind == "channel" else cover(subject.show or subject)
    return thing(identifier="shared-" + subject.name, kind=kind, title=subject.title, subtitles=[subtitle], icon=icon,
                 highlight=thing(identifier="from-" + subject.name, socialHighlight="From " + by), clickAction=opens(path),
                 playAction=action("StoreEpisodePlayAction", episodeId=subject.orrin) if kind == "episode" else None)


def show_header(show, library=False):
    first = beginning(show)
    stars, count = show.rating or (None, None)
    offer = action("PodcastOfferAction", "Follow", podcastOffer=show_offer(show), displaySuccessHUD=True)
    button = (action("LibraryPlayPauseAction", episodeUuid=first.name, isSmartPlayButton=True) if library else
              play(first))
    rhythm = {1: "Daily", 7: "Weekly", 14: "Every Two Weeks", 30: "Monthly"}.get(show.every, "Updated Often")
    metadata = [stars and thing(kind="ratings", rating=stars, numberOfRatings=count,
                                formattedRatingCount=f"{count / 1000:.1f}K" if count > 999 else str(count)),
                thing(kind="title", text=genres[show.genre].title), thing(kind="updateFrequency", text=rhythm),
                show.explicit and thing(kind="explicit")]
    return thing(identifier=show.name, title=show.title, description=show.text, providerTitle=show.by,
                 providerIconArtwork=show.channel and logo(show.channel),
                 providerAction=show.channel and opens("channel/" + show.channel.name, show.channel.title),
                 primaryArtwork=thing(kind="logo" if show.logo else "cover", artwork=cover(show),
                                      artworkKey=show.name if library else None),
                 backgroundColor="#" + show.cover.split()[1] if show.cover and not show.is_fed else None,
                 primaryButtonAction=button,
                 backgroundArtwork=marquee(show) if show.logo else None, showsMetadata=True,
                 followAction=offer, legacyFollowAction=offer,
                 contextAction=action("LibraryPodcastContextAction", podcastUuid=show.name) if library else
                 action("PodcastContextAction", podcastOffer=show_offer(show)),
                 offerDisplayProperties=thing(kind="podcast", showOffer=show_offer(show), title="Follow"),
                 episodeToPlay=episode_model(first), entitlementBadge=subscribed(show.channel) or None,
                 upsellBanner=upsell_banner(show.channel) if lacks(show.channel) else None,
                 metadata=[part for part in metadata if part])


def show_buttons(show):
    """In the bar above its page."""
    return [thing(kind="follow", show=show_offer(show)),
            thing(kind="contextMenu", item=thing(identifier=show.name, orrinId=show.orrin, title=show.title))]


def episode_buttons(episode):
    """In the bar above its page, and on the Mac in its header."""
    download = [] if entitlement(episode) == "notEntitled" else [thing(kind="download", uuid=episode.name)]
    return [*download, thing(kind="bookmark", orrinId=episode.orrin),
            thing(kind="contextMenu", item=thing(type="LegacyEpisodeLockup", identifier=episode.name,
                                                 orrinId=episode.orrin, title=episode.title,
                                                 playAction=play(episode)))]


def episode_model(episode):
    return thing(uuid=episode.name, title=episode.title, orrinId=episode.orrin,
                 channelOrrinId=episode.show.channel and episode.show.channel.orrin, episodeType=episode.type,
                 showTypeIsSerial=episode.show.type == "serial", seasonNumber=episode.season,
                 episodeNumber=episode.number,
                 episodeEntitlementState=entitlement(episode))


def episode_header(episode):
    show = episode.show
    art = varied(show.cover) if "art" in episode.marks else None
    return episode_model(episode) | thing(
        identifier=episode.name, dateText=day(episode.date), duration=episode.seconds,
        isExplicit="explicit" in episode.marks or None, providerAction=opens("show/" + show.name, show.title),
        subscriptionName=show.channel.plan if entitlement(episode) else None,
        showArtwork=thing(kind="cover", artwork=cover(show)), prefersEpisodeArtwork=art and True,
        episodeArtwork=art and thing(kind="cover", artwork=artwork(episode.name, art)),
        primaryButtonAction=play(episode),
        headerButtonItems=episode_buttons(episode))


def channel_header(channel):
    return thing(identifier=channel.name, title=channel.title, subtitle=size_of(channel),
                 channelDescription=channel.text, channelTagline=channel.tagline, offerType=channel.offer,
                 offerDescription=channel.plan and f"{channel.plan}, {channel.price}",
                 buttonCaption="First week free" if channel.trial else None, blursBackground=True,
                 backgroundColor="#" + channel.picture.split()[1],
                 backgroundArtwork=scenery(channel),
                 primaryArtwork=thing(kind="logo", artwork=nameplate(channel)),
                 banner=upsell_banner(channel, on_its_page=True) if sells(channel) else None)


def information(title, value, identifier=None):
    return thing(identifier=identifier or title.lower().replace(" ", "-"), title=title, value=value)


def show_information(show):
    years = sorted(str(episode.date.year) for episode in show.episodes if episode.date)
    active = years[0] if years[0] == years[-1] else f"{years[0]}–{years[-1]}"
    return [information("Creator", show.by), information("Years Active", active),
            information("Episodes", str(len(show.episodes))),
            information("Rating", "Explicit" if show.explicit else "Clean"),
            information("Copyright", f"© {show.by}"),
            information("Website", external("Visit Website", f"https://{show.name}.example/"))]


def paragraph(identifier, text, style="body", kind="attributed", **more):
    return thing(identifier=identifier, text=thing(kind=kind, content=text), style=style, **more)


def ratings(show):
    average, total = show.rating
    shares = (average / 5) ** 6, 0.6, 0.5, 0.4  # each star's share of what the stars above it have left
    counts, left = [], total
    for share in shares:
        counts.append(int(left * share))
        left -= counts[-1]
    return thing(identifier="ratings", average=average, total=total, countsPerStar=counts + [left])


def reviews(show):
    pool = tables["review"]
    start, count = int(show.orrin) * 5, 3 + int(show.orrin) % 4
    for index in range(count if show.rating else 0):
        review = pool[(start + index) % len(pool)]
        date = today - datetime.timedelta(days=3 + 11 * index)
        yield thing(identifier=f"review-{index + 1}", title=review["title"] or None, dateText=day(date),
                    body=review["text"], reviewerName=review["by"], rating=review["stars"], mayExpandInPlace=True)


def write_review(show, page="writeReview"):
    """In the store's own composer, or with "writeReviewMac" in the sheet that the system brings."""
    return flow(page, f"{STORE}reviews/mine/{show.orrin}?id={show.orrin}", "Write a Review",
                pageData=show.title if page == "writeReviewMac" else None, presentationContext="presentModalFormSheet")


def review_actions(show):
    return thing(identifier="review-actions", writeReviewAction=write_review(show, "writeReviewMac"),
                 supportAction=external("Get Help", "https://help.example/shows"))


def my_review(show):
    """The listener's own."""
    if show.name == "soup-weather":
        return thing(title="More, please", body="I have had three bowls.", nickname="spoon", rating=0.8,
                     metadata={"version": 1})


def tap_to_rate(show):
    review = my_review(show)
    stars = round(review["rating"] * 5) if review else None
    return thing(identifier="tap-to-rate", title="Your Rating", rating=stars, rateAction=thing(
        identifier="rate-" + show.name, url=f"{STORE}reviews/mine/{show.orrin}", method="POST",
        parameters=[thing(key="rating", target="jsonBody", isRequired=True)]))


def all_reviews(show):
    """The page takes its reviews along."""
    return thing(type="ReviewsPage", id="reviews-" + show.name, title="Ratings & Reviews", flowPage="reviews", shelves=[
        shelf("ratings", "ratings", [ratings(show)]), shelf("reviews", "reviewsList", reviews(show))])


def see_all_reviews(show):
    return flow("reviews", title="See All", pageData=all_reviews(show))


def reviews_side_by_side(show):
    """On a phone they can't be read to their end there."""
    return [review | thing(clickAction=see_all_reviews(show)) for review in reviews(show)]


def links(*actions):
    return [action | thing(identifier=f"link-{index + 1}") for index, action in enumerate(actions)]
