"""A picture of each lesson, for the list of them: the street just before what it is about, in its own light and weather.

    /usr/bin/python3 tools/pictures/lessons.py [numbers]        needs python3-pil and the built game
"""
import json
import re
import subprocess
import sys
import tempfile
from collections import defaultdict
from math import cos, radians, sin
from pathlib import Path

from PIL import Image

GAME = Path(__file__).resolve().parents[2]
SCENE = GAME / "assets/scenes/LessonPictures.scene.json"
FOLDER = GAME / "assets/resources/Pictures/Lessons"
WIDTH, HEIGHT, FINER = 384, 224, 2  # pixels; they are drawn larger, for smooth edges
COLUMNS, ROWS = 4, 4                # of one run of the game
BEHIND, ABOVE, TILT = 8.0, 2.6, 7  # where the camera stands from the place, and how it looks down
STORY = 2.4                         # seconds since what happens there has begun
FIRST = 1                           # the lesson that has a street of its own
HOURS = (7.5, 10, 15.5, 17.7, 21.5)  # lessons of about the same hour share a run


def read(scene):
    """Its objects, without the remarks."""
    text = (GAME / f"assets/scenes/{scene}.scene.json").read_text()
    return json.loads(re.sub(r'^\s*//.*$|(?<=[\]},])\s*//.*$', "", text, flags=re.M))["objects"]


def weather(objects):
    text = json.dumps(objects)
    hour, fog, clouds = (float(found[1]) if (found := re.search(rf'"(?:Daylight\.)?{name}": ([\d.]+)', text)) else usual
                         for name, usual in (("hour", 10), ("fogDistance", 600), ("cloudiness", 0.4)))
    falls = next((kind for kind in ("Rain", "Snow") if f"World/{kind}" in text), None)
    isDim = falls or fog < 300
    return min(HOURS, key=lambda each: abs(each - hour)), clouds if isDim else 0.4, max(fog, 22) if isDim else 600, falls


def places(thing):
    """What stands on the way, from the outside in."""
    for child in [thing, *thing.get("children", [])] if isinstance(thing, dict) else []:
        if "position" in child:
            yield child


def subject(objects):
    """The situation that the lesson is about; where there is none, its first message on the road, or its start."""
    for prefix in ("Situations/", "Rules/", "Goals/"):
        for thing in (place for each in objects for place in places(each)):
            if thing.get("template", "").startswith(prefix):
                return thing, prefix == "Situations/"
    level = next(each["set"] for each in objects if "Level/Start/position" in each.get("set", {}))
    return {"position": level["Level/Start/position"], "rotation": level["Level/Start/rotation"]}, False


def scene(lessons, sky):
    _, hour, clouds, fog, falls = sky
    town = read("Suburb") if lessons == [FIRST] else [
        {"template": "Services"}, {"template": "World/City", "set": {"Rules/active": False}}, {"template": "World/Traffic"}]
    objects = [*town, {"components": [{"type": "Daylight", "hour": hour, "direction": 30, "cloudiness": clouds, "fogDistance": fog}]}]
    begins = []
    for i, number in enumerate(lessons):
        thing, happens = subject(read(f"Level_{number}"))
        x, y, z = thing["position"]
        turn = thing.get("rotation", [0, 0, 0])[1]
        ahead = sin(radians(turn)), cos(radians(turn))
        if happens:
            objects.append(thing | {"name": f"Story{number}"})
            if "Animator" in (GAME / f"assets/resources/{thing['template']}.template.json").read_text():
                begins.append({"target": f"/Story{number}", "call": "Animator.Play", "with": "Story"})
        column, row = i % COLUMNS, i // COLUMNS
        objects.append({
            "name": "Camera", "tag": "MainCamera" if i == 0 else "Untagged", "rotation": [TILT, turn, 0],
            "position": [x - ahead[0] * BEHIND, y + ABOVE, z - ahead[1] * BEHIND],
            "components": [{"type": "Camera", "fieldOfView": 38, "farDistance": 900,
                            "view": [column / COLUMNS, 1 - (row + 1) / ROWS, 1 / COLUMNS, 1 / ROWS]}, {"type": "RoomOnRoad", "trees": 6}],
            "children": [{"template": f"Effects/{falls}", "position": [0, 6 if falls == "Snow" else 0, 0]}] if falls else []})
    return {"objects": objects + [{"components": [{"type": "DayChange", "seconds": 0.3, "done": begins}]}]}


def draw(lessons, sky):
    with tempfile.TemporaryDirectory() as folder:
        shot = f"{folder}/shot.png"
        SCENE.write_text(json.dumps(scene(lessons, sky)))
        size = f"{WIDTH * FINER * COLUMNS}x{HEIGHT * FINER * ROWS}"
        subprocess.run([GAME / "play", "--headless", "--scene", SCENE.name.split(".")[0], "--seconds", str(STORY), "--seed", "4",
                        "--size", size, "--shot", shot], check=True)
        sheet = Image.open(shot).convert("RGB")
    for i, number in enumerate(lessons):
        left, top = i % COLUMNS * WIDTH * FINER, i // COLUMNS * HEIGHT * FINER
        one = sheet.crop((left, top, left + WIDTH * FINER, top + HEIGHT * FINER))
        one.resize((WIDTH, HEIGHT), Image.LANCZOS).save(FOLDER / f"{number}.jpg", quality=82, optimize=True)


def main():
    skies = defaultdict(list)
    for number in map(int, sys.argv[1:] or range(1, 161)):
        skies[number == FIRST, *weather(read(f"Level_{number}"))].append(number)
    FOLDER.mkdir(exist_ok=True)
    try:
        for sky, lessons in skies.items():
            for first in range(0, len(lessons), COLUMNS * ROWS):
                draw(lessons[first:first + COLUMNS * ROWS], sky)
    finally:
        SCENE.unlink(missing_ok=True)


main()
