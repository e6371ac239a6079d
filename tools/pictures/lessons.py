"""A picture of each lesson, for the list of them: the street just before what it is about, in its own light and weather.

    /usr/bin/python3 tools/pictures/lessons.py [numbers]        needs python3-pil and the built game
"""
import json
import re
import subprocess
import sys
import tempfile
from collections import namedtuple
from concurrent.futures import ThreadPoolExecutor
from math import atan2, cos, degrees, dist, radians, sin
from pathlib import Path

from PIL import Image

GAME = Path(__file__).resolve().parents[2]
FOLDER = GAME / "assets/resources/Pictures/Lessons"
WIDTH, HEIGHT, FINER = 384, 224, 2  # pixels; they are drawn larger, for smooth edges
COLUMNS, ROWS = 4, 4                # of one run of the game
FIRST = 1                           # the lesson that has a street of its own
HOURS = (5.2, 7.5, 10, 15.5, 17.7, 21.5)  # lessons of about the same hour share a run
NIGHT = (HOURS[0], HOURS[-1])

Shot = namedtuple("Shot", "second right ahead away above turn", defaults=(2.4, 0, 8, 15, 2.6, 0))
# Of each situation its best second, and what the camera looks at, from the middle of the lane, with its own distance and height in metres.
# It looks along the road, or turned to the right by so many degrees.
SHOTS = {
    "AmbulanceBehind": Shot(1.7, 0, -12, 13, 2.0, 166), "BallAndChild": Shot(3.9, 0, 3.5, 8, 1.6),
    "BrakesFail": Shot(ahead=50, away=34, above=5), "Breakdown": Shot(ahead=-1, away=11, above=2, turn=-4),
    "BridgeOpens": Shot(16, -2, 27, 46, 7, 52), "BusPullsOut": Shot(5.3, 0.8, 18, 15, 2.4), "CarDoor": Shot(4, 2, 0.5, 8, 1.9, 10),
    "CyclistInBend": Shot(2.5, 0.3, 13, 8, 1.8, 8), "DarkTunnel": Shot(ahead=2, away=24, above=3),
    "DeadSignal": Shot(3, -1.5, 20, 11, 2), "DeepPuddle": Shot(ahead=5, away=11, above=2, turn=8),
    "DeerAtNight": Shot(4, 0.3, 6, 8, 1.5), "DuckFamily": Shot(4.2, 0, 5, 5.5, 1.3, 12), "FallingRocks": Shot(4.2, 0.5, 5, 12, 2),
    "FireEngineOut": Shot(6, 3, 11, 13, 2.2, 8), "FlaggerWaves": Shot(4, 0, 8, 13, 2.4), "FogOnBridge": Shot(3, 0, 16, 11, 2),
    "FullCrossroads": Shot(2, -1, 24, 24, 4), "IcyHill": Shot(3, -0.3, 18, 14, 2.4), "LevelCrossing": Shot(8.6, -1, 7, 16, 2.6),
    "LoadingBay": Shot(2, 3.6, 0, 9, 1.9, 10), "LorryRollsBack": Shot(5.5, 0, 10, 13, 2.2, 8), "MultiStorey": Shot(2, 20, 0, 30, 7, 55),
    "NarrowPlace": Shot(6, -1.5, 16, 17, 3), "NightGhost": Shot(3, 0, 6, 10, 1.8), "NoStoppingHere": Shot(3, 2, 2, 8, 1.8, 8),
    "ParkBackwards": Shot(2, 13, -4, 22, 6, 40), "ParkForwards": Shot(2, 20, 4, 24, 6, 60),
    "ParkSideways": Shot(2, 2.6, 0, 14, 3.6, 12), "PianoComes": Shot(6.7, 1, 8.6, 10, 2), "PlywoodChild": Shot(3, 2.6, 4, 7.5, 1.7, 6),
    "RoundTheBlock": Shot(2, -4, -62, 6, 1.5), "SchoolAtNoon": Shot(4.6, -1, 4.5, 7.5, 1.6), "SpeedCheck": Shot(2, 2.6, -2, 10, 1.9, 5),
    "StallingLearner": Shot(4.7, 0, 9, 9, 2.0, 10), "WeighingStation": Shot(2, 0, -20, 13, 3),
    "WrongWayDriver": Shot(14.5, -3, 30, 20, 2.2),
}
# Lessons about a place of the town and no situation: where they are photographed, and from where.
PLACES = {
    5: ((-165, 0, -333), 92, Shot(2, 0, -9, 13, 2.6, -48)), 6: ((2, 0, -267), 90, Shot(2, 1, -4, 12, 2, 6)),
    10: ((152, 0, -92.5), 0, Shot(2, 19, -2, 17, 4.5, 62)), 12: ((350, 0, -546), -98, Shot(2, -1, 14, 17, 3.4, -6)),
    19: ((26, 0, 30), 180, Shot(2, 1, 12, 13, 1.9, 5)),
}
# Who stands there for the picture, by situation or lesson: metres to the right and ahead, and which way it looks.
ACTORS = {
    5: [("People/Mia", 1.5, 0, -90), ("People/Nils", 0.4, 0.8, -90), ("People/Emma", 2.8, -0.3, -90), ("Cars/ParkedCityCar", 0, -8, 0)],
    6: [("Cars/ParkedTaxi", 0, -7, 0)], 10: [("Cars/ParkedTaxi", 15.5, -4, 55)],
    12: [("Cars/ParkedTruck", 3.6, 22, 0), ("Cars/ParkedSportsCar", 0, 11, 0)], 19: [("Cars/ParkedBus", 0, 16, 0)],
    "EmptyLane": [("Cars/ParkedBus", 0, 16, 0)], "WeighingStation": [("Cars/ParkedTruck", 0, -19, 0)],
}
OPENS = -30   # metres along the road, where only a car can open the bridge
APART = 90    # metres between two lessons of one run, so that none shows the other's story


def parse(file):
    """Without the remarks."""
    return json.loads(re.sub(r'^\s*//.*$|(?<=[\]},])\s*//.*$', "", (GAME / "assets" / file).read_text(), flags=re.M))


def templates(name):
    """The situation, and those that it is made from."""
    while name.startswith("Situations/"):
        template = parse(f"resources/{name}.template.json")
        yield template
        name = template.get("template", "")


def read(scene):
    return parse(f"scenes/{scene}.scene.json")["objects"]


def weather(objects):
    text = json.dumps(objects)
    hour, fog, clouds = (float(found[1]) if (found := re.search(rf'"Daylight\.{name}": ([\d.]+)', text)) else usual
                         for name, usual in (("hour", 10), ("fogDistance", 600), ("cloudiness", 0.4)))
    falls = next((kind for kind in ("Rain", "Snow") if f"World/{kind}" in text), None)
    isDim = falls or fog < 300
    return min(HOURS, key=lambda each: min(abs(each - hour), 24 - abs(each - hour))), clouds if isDim else 0.4, max(fog, 22) if isDim else 600, falls


def places(thing):
    """What stands on the way, from the outside in."""
    for child in [thing, *thing.get("children", [])] if isinstance(thing, dict) else []:
        if "position" in child:
            yield child


def subject(number):
    """The situation that the lesson is about; where there is none, its first message on the road, or its start."""
    if number in PLACES:
        return {"position": [*PLACES[number][0]], "rotation": [0, PLACES[number][1], 0]}
    objects = read(f"Level_{number}")
    for prefix in ("Situations/", "Rules/", "Goals/"):
        for thing in (place for each in objects for place in places(each)):
            if thing.get("template", "").startswith(prefix) and not re.search(r"Props/\w+Load", json.dumps([*templates(thing["template"])])):
                return thing
    level = next(each["set"] for each in objects if "Level/Start/position" in each.get("set", {}))
    return {"position": level["Level/Start/position"], "rotation": level["Level/Start/rotation"]}


def story(thing, name):
    """What happens there, and the calls that begin it."""
    levels = [*templates(thing["template"])]
    text = json.dumps(levels)
    others = {"ShownNear.enabled": False, "Others/active": True} if "ShownNear" in text else {}
    moves = any("Animator.controller" in each.get("set", {}) or "Stories/" in json.dumps(each.get("components")) for each in [thing, *levels])
    calls = [{"target": f"/{name}", "call": "Animator.Play", "with": "Story"}] if moves else []
    if "/Trams" in text:
        others["Trams/Animator.enabled"] = True
        calls.append({"target": f"/{name}/Trams", "call": "Animator.Play", "with": "Pass"})
    objects = [thing | {"name": name, "set": thing.get("set", {}) | others}]
    if "OpenBridge" in text:
        objects.append({"name": name + "Opens", "position": thing["position"], "rotation": thing.get("rotation", [0, 0, 0]),
                        "components": [{"type": "OnRoad", "along": ["Car"]}],
                        "children": [{"name": "Car", "tag": "Car", "active": False, "position": [0, 1, OPENS], "components": [
                            {"type": "RigidBody", "isKinematic": True}, {"type": "BoxCollider", "isTrigger": True, "size": [2, 2, 2]}]}]})
        calls.append({"target": f"/{name}Opens/Car", "call": "Object.SetActive", "with": True})
    return objects, calls


def camera(shot, i, isNight, falls):
    column, row = i % COLUMNS, i // COLUMNS
    turn, lamp = radians(shot.turn), {"type": "Light", "kind": "Spot", "color": "#fff2d8", "intensity": 14, "range": 60, "angle": 64}
    return {
        "name": "Camera", "tag": "MainCamera" if i == 0 else "Untagged",
        "position": [shot.right - sin(turn) * shot.away, shot.above, shot.ahead - cos(turn) * shot.away],
        "rotation": [degrees(atan2(shot.above - 1, shot.away)), shot.turn, 0],
        "components": [{"type": "Camera", "fieldOfView": 38, "farDistance": 900,
                        "view": [column / COLUMNS, 1 - (row + 1) / ROWS, 1 / COLUMNS, 1 / ROWS]},
                       {"type": "RoomOnRoad", "trees": max(6, shot.away - 15)}, *[lamp] * isNight],
        "children": [{"template": f"Effects/{falls}", "position": [0, 6 if falls == "Snow" else 0, 0]}] if falls else []}


def actor(who):
    template, right, ahead, turn = who
    walks = {"set": {"Animator.controller": "People/Walk"}} if template.startswith("People/") else {}
    return {"template": template, "position": [right, 0, ahead], "rotation": [0, turn, 0]} | walks


def scene(lessons, sky):
    """All stories reach their best second together. Answers the scene, and how long that takes."""
    _, hour, clouds, fog, falls = sky
    town = read("Suburb") if lessons == [FIRST] else [
        {"template": "Services"}, {"template": "World/City", "set": {"Rules/active": False}}, {"template": "World/Traffic"}]
    objects = [*town, {"components": [{"type": "Daylight", "hour": hour, "direction": 30, "cloudiness": clouds, "fogDistance": fog}]}]
    things = [subject(number) for number in lessons]
    names = [thing.get("template", "").partition("Situations/")[2] for thing in things]
    shots = [PLACES[number][2] if number in PLACES else SHOTS.get(name, Shot()) for number, name in zip(lessons, names)]
    end = max(shot.second for shot in shots) + 0.3
    for i, (number, thing, name, shot) in enumerate(zip(lessons, things, names, shots)):
        if name:
            happens, calls = story(thing, f"Story{i}")
            objects += [*happens, {"components": [{"type": "DayChange", "seconds": end - shot.second, "done": calls}]}]
        objects.append({"position": thing["position"], "rotation": thing.get("rotation", [0, 0, 0]), "components": [{"type": "OnRoad"}],
                        "children": [camera(shot, i, hour in NIGHT, falls), *map(actor, ACTORS.get(number, ACTORS.get(name, [])))]})
    return {"objects": objects}, end


def draw(lessons, sky):
    file = GAME / f"assets/scenes/LessonPictures{lessons[0]}.scene.json"
    objects, end = scene(lessons, sky)
    try:
        with tempfile.TemporaryDirectory() as folder:
            shot = f"{folder}/shot.png"
            file.write_text(json.dumps(objects))
            size = f"{WIDTH * FINER * COLUMNS}x{HEIGHT * FINER * ROWS}"
            subprocess.run([GAME / "build/play/game", "--headless", "--scene", file.name.split(".")[0], "--seconds", f"{end:.2f}",
                            "--seed", "4", "--size", size, "--shot", shot], check=True)
            sheet = Image.open(shot).convert("RGB")
    finally:
        file.unlink()
    for i, number in enumerate(lessons):
        left, top = i % COLUMNS * WIDTH * FINER, i // COLUMNS * HEIGHT * FINER
        one = sheet.crop((left, top, left + WIDTH * FINER, top + HEIGHT * FINER))
        one.resize((WIDTH, HEIGHT), Image.LANCZOS).save(FOLDER / f"{number}.jpg", quality=82, optimize=True)


def sheets(numbers):
    """Lessons of the same sky, as many as fit into one run of the game."""
    runs = []
    for number in numbers:
        objects = read(f"Level_{number}")
        sky, place = (number == FIRST, *weather(objects)), subject(number)["position"]
        for of, lessons in runs:
            if of == sky and len(lessons) < COLUMNS * ROWS and all(dist(place, other) > APART for other in lessons.values()):
                lessons[number] = place
                break
        else:
            runs.append((sky, {number: place}))
    return [(list(lessons), sky) for sky, lessons in runs]


def main():
    FOLDER.mkdir(exist_ok=True)
    with ThreadPoolExecutor(4) as several:
        list(several.map(lambda sheet: draw(*sheet), sheets(map(int, sys.argv[1:] or range(1, 161)))))


main()
