#!/usr/bin/env python3
"""Shows how cars are downloaded: a game without some of its cars, and a server on this computer that has them.

    tools/bundles/serve.py [--speed KB] [option of the game ...]

Builds nothing: run ./play --help first. The game keeps its saves and downloads in build/downloads/data, so that the cars are still there
the next time. Remove that folder to begin anew. The server delivers so many kilobytes a second, 400 without --speed, and ends with the
game.
"""

import http.server
import json
import pathlib
import shutil
import subprocess
import sys
import threading
import time

import make_bundles
from make_bundles import ASSETS, RESOURCES

ROOT = ASSETS.parent
DEMO = ROOT / "build" / "downloads"
PATH = "/content/yvb/Android/v3_4/live/"
PORT = 8417  # always the same: the game knows what it has by its address


def make_game(resources):
    """The game as it would ship: without what is in the bundles. Everything else is linked."""
    shutil.rmtree(DEMO / "game", ignore_errors=True)
    missing = {file for paths in resources.values() for path in paths for file in make_bundles.files_of(path)}
    for file in ASSETS.rglob("*"):
        target = DEMO / "game" / file.relative_to(ROOT)
        if file.is_file() and file not in missing:
            target.parent.mkdir(parents=True, exist_ok=True)
            target.symlink_to(file)
    catalogue = DEMO / "game" / "assets" / "resources" / "Garage" / "Cars.json"
    cars = json.loads(catalogue.read_text())
    for car in cars["Cardata"]:
        if car["Name"] in resources:
            car["IsAB"] = 1
    catalogue.unlink()
    catalogue.write_text(json.dumps(cars))
    shutil.copy(ROOT / "build" / "play" / "game", DEMO / "game" / "game")


class Handler(http.server.SimpleHTTPRequestHandler):
    speed = 400  # kilobytes a second

    def translate_path(self, path):
        return super().translate_path(path.removeprefix(PATH))

    def copyfile(self, source, outputfile):
        while piece := source.read(self.speed * 1024 // 20):
            outputfile.write(piece)
            time.sleep(1 / 20)


def serve(handler):
    """The server, and a game that knows it: the command that starts it."""
    shutil.rmtree(DEMO / "server", ignore_errors=True)  # it may hold cars that are no longer downloaded
    make_game(make_bundles.make(DEMO / "server"))
    server = http.server.ThreadingHTTPServer(
        ("127.0.0.1", PORT), lambda *arguments: handler(*arguments, directory=str(DEMO / "server")))
    threading.Thread(target=server.serve_forever, daemon=True).start()
    data = DEMO / "data"
    data.mkdir(exist_ok=True)
    (data / "services.json").write_text(json.dumps({"content": f"http://127.0.0.1:{PORT}"}))
    return [DEMO / "game" / "game", "--data", data]


def main():
    options = sys.argv[1:]
    if options[:1] == ["--help"]:
        sys.exit(__doc__)
    if options[:1] == ["--speed"]:
        Handler.speed = int(options[1])
        options = options[2:]

    sys.exit(subprocess.call([*serve(Handler), *options]))


if __name__ == "__main__":
    main()
