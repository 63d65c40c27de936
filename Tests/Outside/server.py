"""Serves a folder of documents and pictures on this machine, as a store would: server.py FOLDER [PORT]"""
import http.server
import json
import pathlib
import re
import sys
import urllib.parse

FOLDER = pathlib.Path(sys.argv[1]).resolve()


def found(page, term):
    """The page with the items that have all words of the term, and one top result."""
    words = term.lower().split()
    for shelf in page["shelves"]:
        texts = [" ".join([item.get("title", ""), item.get("showTitle", ""), *item.get("subtitles", [])]).lower()
                 for item in shelf["items"]]
        shelf["items"] = [item for item, text in zip(shelf["items"], texts) if all(word in text for word in words)]
        if shelf["itemKind"] == "topSearchResult":
            del shelf["items"][1:]
    return page


class Store(http.server.BaseHTTPRequestHandler):
    def do_GET(self):
        address = urllib.parse.urlsplit(self.path)
        term = urllib.parse.parse_qs(address.query).get("term", [""])[0]
        path = FOLDER / urllib.parse.unquote(address.path).strip("/")
        # /show/a is show/a.json, and /art/a/600x600.png is art/a.png or art/a.jpg: it has one size.
        picture = path.parent
        files = [path.with_name(path.name + ".json"), picture.with_suffix(".png"), picture.with_suffix(".jpg"), path]
        file = next((each for each in files if each.is_file() and each.resolve().is_relative_to(FOLDER)), None)
        if not file:
            return self.send_error(404)
        content = file.read_bytes()
        if term and file.suffix == ".json":
            content = json.dumps(found(json.loads(content), term)).encode()
        self.answer(content)

    def do_POST(self):  # takes every review and password, and forgets it
        self.rfile.read(int(self.headers.get("Content-Length", 0)))
        self.answer(b"{}")

    def answer(self, content):
        begin = re.fullmatch(r"bytes=(\d+)-", self.headers.get("Range", ""))  # a player goes on somewhere in a file
        if begin and int(begin[1]) < len(content):
            self.send_response(206)
            self.send_header("Content-Range", f"bytes {begin[1]}-{len(content) - 1}/{len(content)}")
            content = content[int(begin[1]):]
        else:
            self.send_response(200)
        self.send_header("Content-Length", str(len(content)))
        self.end_headers()
        self.wfile.write(content)


http.server.ThreadingHTTPServer(("localhost", int(sys.argv[2]) if len(sys.argv) > 2 else 8000), Store).serve_forever()
