#!/usr/bin/env python3
"""Kills the game again and again while it downloads cars, from a server that fails in every way.

    tools/bundles/kill.py [TIMES]

100 times without a number. After each the cache is looked at: what its index calls whole must be what the server has. In the end the
server works, and every car must come. Takes about three seconds for each time.
"""

import random
import shutil
import struct
import subprocess
import sys
import time

from serve import DEMO, Handler, serve

CACHE = DEMO / "data" / "KRV"
SERVED = DEMO / "server" / "Linux"


class Faults(Handler):
    speed = 1500
    works = False

    def log_message(self, *_):
        pass

    def do_GET(self):
        fault = "" if Faults.works else random.choice(["", "", "", "refused", "cut off", "damaged"])
        if fault == "refused":
            return self.send_error(503)
        file = open(self.translate_path(self.path), "rb").read()
        self.send_response(200)
        self.send_header("Content-Length", str(len(file)))
        self.end_headers()
        if fault == "damaged":
            file = file[:-9] + b"\0" + file[-8:]
        sent = file[: len(file) // 2] if fault == "cut off" else file
        for start in range(0, len(sent), self.speed * 50):
            self.wfile.write(sent[start : start + self.speed * 50])
            time.sleep(1 / 20)


def known():
    """What the index calls whole, by its name."""
    names, index = [], DEMO / "data" / "KRVCacheInfo"
    data = index.read_bytes() if index.exists() else b"\0\0\0\0"
    at = 4
    for _ in range(struct.unpack("<I", data[:4])[0]):
        texts = []
        for _ in range(2):
            length, shift = 0, 0
            while True:
                byte = data[at]
                at += 1
                length |= (byte & 127) << shift
                shift += 7
                if byte < 128:
                    break
            texts.append(data[at : at + length].decode())
            at += length
        at += 17
        names.append(texts[1])
    return names


def main():
    times = int(sys.argv[1]) if len(sys.argv) > 1 else 100
    shutil.rmtree(DEMO / "data", ignore_errors=True)
    game = [*serve(Faults), "--headless", "--scene", "Garage", "--seconds", "1000000"]  # without a window they pass quickly
    damaged = 0
    for number in range(times):
        if number % 20 == 19:
            shutil.rmtree(CACHE, ignore_errors=True)  # so that there is always something to fetch
        process = subprocess.Popen(game, stdout=subprocess.DEVNULL, stderr=subprocess.PIPE)
        time.sleep(random.uniform(0.5, 5))
        process.kill()
        messages = process.communicate()[1].decode(errors="replace")
        if process.returncode != -9:
            sys.exit(f"the game ended by itself:\n{messages}")
        damaged += messages.count("is not the file that it should be")
        for name in known():
            file = CACHE / name
            if file.exists() and len(file.read_bytes()) != len((SERVED / name).read_bytes()):
                sys.exit(f"{name} is not whole after {number + 1} times")
        print(f"{number + 1}: {len(known())} bundles are here", end="\r", flush=True)

    Faults.works = True
    process = subprocess.Popen(game, stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
    served = sorted(file.name for file in SERVED.iterdir())
    for _ in range(120):
        time.sleep(1)
        if sorted(known()) == served:
            break
    process.kill()
    process.wait()
    wrong = [name for name in served if not (CACHE / name).exists() or (CACHE / name).read_bytes() != (SERVED / name).read_bytes()]
    if wrong:
        sys.exit(f"missing or damaged in the end: {', '.join(wrong)}")
    print(f"Killed {times} times, {damaged} damaged bundles refused, and all {len(served)} are here and whole.")


if __name__ == "__main__":
    main()
