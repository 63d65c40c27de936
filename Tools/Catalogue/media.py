"""What is heard and seen: each show speaks for itself, and a few pictures move."""
import html
import re
import subprocess
import tempfile
from concurrent.futures import ThreadPoolExecutor

from world import feed, shows, tables
from pieces import STORE, artwork, thing

VOICES = ("slt", "rms", "awb", "kal16")
SHORTEST_TEXT = 120


def videos():
    """The list for the page, as the host reads it."""
    return {"videos": [thing(
        name=video["name"], title=video["title"], summary=video["summary"], url=f"{STORE}video/{video['name']}.webm",
        width=video["size"][0], height=video["size"][1], loops=video.get("loops", False),
        startsByItself=video.get("starts", False),
        picture=artwork("video-" + video["name"], video["cover"], [side * 3 // 2 for side in video["size"]])["urlTemplate"])
        for video in tables["video"]]}


def spoken(show):
    """The title and the first sentences about a show, without signs that nobody says."""
    text = html.unescape(re.sub(r"<[^>]+>", " ", show.text))
    sentences = re.split(r"(?<=[.!?]) +", text)
    said = show.title + "."
    while sentences and len(said) < SHORTEST_TEXT:
        said += " " + sentences.pop(0)
    return said if re.search("[A-Za-z]{3}", said) else f"This is number {show.orrin}. It is in another language."


def run(*arguments):
    subprocess.run(["ffmpeg", "-v", "error", "-y", *map(str, arguments)], check=True)


def speech(text, voice):
    """The input that says a text; the file is read as it begins."""
    file = tempfile.NamedTemporaryFile("w", suffix=".txt")
    file.write(text.replace("’", "'"))
    file.flush()
    return file, ("-f", "lavfi", "-i", f"flite=textfile={file.name}:voice={voice}")


# Equal texts give equal files.
ENCODED = ("-map_metadata", -1, "-fflags", "+bitexact", "-flags:v", "+bitexact", "-flags:a", "+bitexact")
EQUALLY_LOUD = "loudnorm=I=-19:TP=-2"
OPUS = ("-c:a", "libopus", "-b:a", "14k", "-ac", 1)


def write_sound(folder, show):
    file, words = speech(spoken(show), VOICES[int(show.orrin) % len(VOICES)])
    with file:
        run(*words, "-af", f"{EQUALLY_LOUD},apad=pad_dur=1.5", *OPUS, *ENCODED, folder / f"{show.orrin}.ogg")


def write_video(folder, picture, video):
    width, height = video["size"]
    frames = video["seconds"] * 25
    motion = {"turn": f"rotate=2*PI*n/{frames}:c=0x{video['cover'].split()[1]}",
              "nearer": f"zoompan=z=1+0.5*on/{frames}:x=(iw-iw/zoom)/2:y=(ih-ih/zoom)/2:d=1:s={width * 2}x{height * 2}:fps=25",
              }[video["motion"]]
    scale = 3 if video["motion"] == "nearer" else 2  # a slow way looks smooth only in a large picture
    file, words = speech(video["summary"], "slt")
    with file:
        run("-loop", 1, "-framerate", 25, "-i", picture, *words, "-filter_complex",
            f"[0]scale={width * scale}:-1,{motion},scale={width}:{height},format=yuv420p[v];"
            f"[1]{EQUALLY_LOUD},apad=whole_dur={video['seconds']}[a]",
            "-map", "[v]", "-map", "[a]", "-t", video["seconds"], "-c:v", "libvpx-vp9", "-b:v", 0, "-crf", 48,
            "-g", 100, *OPUS, *ENCODED, folder / f"{video['name']}.webm")


def write_media(catalogue):
    for folder in ("sound", "video"):
        (catalogue / folder).mkdir(exist_ok=True)
    with ThreadPoolExecutor(2) as workers:
        list(workers.map(lambda show: write_sound(catalogue / "sound", show), [*shows.values(), feed]))
    for video in tables["video"]:
        write_video(catalogue / "video", catalogue / "art" / f"video-{video['name']}.png", video)
