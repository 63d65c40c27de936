"""Serves a folder of documents and pictures on this machine, as a store would: server.py FOLDER [PORT]"""
import http.cookies
import http.server
import json
import pathlib
import re
import secrets
import sys
import urllib.parse

FOLDER = pathlib.Path(sys.argv[1]).resolve()
LISTENERS = {}  # who is signed in, by the secret in their cookie
REVIEWS = {}  # by listener and address


def found(page, term):
    """The page with the items that have all words of the term, those in titles first, and one top result."""
    words = [re.compile(("(?<![a-z0-9])" if word.isascii() else "") + re.escape(word))  # not "rain" in "train"
             for word in re.findall(r"\w+", term.lower()) or [term]]

    def has_words(*texts):
        return all(word.search(" ".join(texts).lower()) for word in words)

    for shelf in page["shelves"]:
        items = [item for item in shelf["items"]
                 if has_words(item.get("title", ""), item.get("showTitle", ""), *item.get("subtitles", []))]
        shelf["items"] = sorted(items, key=lambda item: not has_words(item.get("title", "")))
        if shelf["itemKind"] == "topSearchResult":
            del shelf["items"][1:]
    return page


class Store(http.server.BaseHTTPRequestHandler):
    def do_GET(self):
        address = urllib.parse.urlsplit(self.path)
        if address.path.endswith("/account") and not self.listener():
            return self.send_error(401)
        if "/account/" in address.path:
            return self.answer(b"A browser shows this. Here would be the settings of an account.")
        if "/reviews/mine/" in address.path:
            return self.answer(REVIEWS.get((self.listener(), address.path), b"{}"))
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

    def do_POST(self):
        content = self.rfile.read(int(self.headers.get("Content-Length", 0)))
        sent = json.loads(content or b"{}")
        if "accountName" in sent:  # to account/session; every password will do
            secret = secrets.token_urlsafe()
            LISTENERS[secret] = sent["accountName"].lower()  # Anna is anna
            return self.answer(b"{}", {"Set-Cookie": f"session={secret}; Path=/; HttpOnly"})
        if not self.listener():
            return self.send_error(401)
        if "body" not in sent:  # no more than a rating
            self.send_response(204)
            return self.end_headers()
        if len(sent["body"]) > 6000:
            return self.answer(b'{"error": "A review has at most 6000 characters."}', status=400)
        REVIEWS[self.listener(), self.path] = content
        self.answer(b"{}")

    def do_DELETE(self):  # of account/session
        LISTENERS.pop(self.session(), None)
        self.answer(b"{}")

    def session(self):
        cookie = http.cookies.SimpleCookie(self.headers.get("Cookie")).get("session")
        return cookie and cookie.value

    def listener(self):
        return LISTENERS.get(self.session())

    def answer(self, content, headers={}, status=200):
        begin = re.fullmatch(r"bytes=(\d+)-", self.headers.get("Range", ""))  # a player goes on somewhere in a file
        if begin and int(begin[1]) < len(content):
            self.send_response(206)
            self.send_header("Content-Range", f"bytes {begin[1]}-{len(content) - 1}/{len(content)}")
            content = content[int(begin[1]):]
        else:
            self.send_response(status)
        for name, value in headers.items():
            self.send_header(name, value)
        self.send_header("Content-Length", str(len(content)))
        self.end_headers()
        self.wfile.write(content)


http.server.ThreadingHTTPServer(("localhost", int(sys.argv[2]) if len(sys.argv) > 2 else 8000), Store).serve_forever()
