"""Writes the races and their opponents: python3 tools/levels/make_races.py

races.csv says who drives where, when and how fast, CIRCUITS below where that is. Makes for each race its item,
assets/resources/Level/Level_<n>.asset.json, and its scene, assets/scenes/Level_<n>.scene.json; and for each car of an opponent its
template in assets/resources/RaceMode. All of them are written again and again: change the table instead.

The game has to be built, for it knows the roads: ./test RoadGraph
"""
import csv
import json
import math
import re
from pathlib import Path

from make_levels import City, ROOT, heading, read_roads, rounded

RESOURCES = ROOT / "assets/resources"
MARK = "// Written by tools/levels/make_races.py, again and again: change races.csv instead."

# Places are (x, z, degrees of the lane). "start" is the player's. On a "round" the opponent starts beside him, drives it the other
# way about, and both come back; "flags" are the player's, "others" the opponent's. Elsewhere both drive "to" the same end, each in
# a lane of his own. "limits": (speed, metres, place) where it is tempting to be faster.
CIRCUITS = {
    "High Street, north": dict(start=(26, -378, 0), to=(36, 126, 0), limits=[(50, 50, (30, 14, 7))], signs=["Sign.Lights", "Sign.Speed"]),
    "High Street, south": dict(start=(24, 138, -177), to=(14, -378, 180), limits=[(50, 45, (24, 70, -178))], signs=["Sign.Lights", "Sign.Speed"]),
    "Station Avenue, east": dict(
        start=(-426, -155, 87), to=(397, -156, 90), limits=[(50, 65, (45, -147, 92)), (50, 65, (180, -153, 92))], signs=["Sign.Lights", "Sign.Speed"]),
    "Station Avenue, west": dict(
        start=(426, -144, -90), to=(-414, -142, -90), limits=[(50, 60, (250, -144, -88)), (50, 65, (120, -139, -88))], signs=["Sign.Lights", "Sign.Speed"]),
    "Motorway, east": dict(
        start=(-547, -508, 158), to=(542, -519, 20), signs=["Sign.Speed"],
        limits=[(60, 180, (-497, -548, 101)), (60, 280, (-291, -574, 93)), (60, 285, (0, -582, 89)), (60, 180, (309, -573, 83))]),
    "Motorway, west": dict(
        start=(518, -486, -160), to=(-519, -482, -20), signs=["Sign.Speed"],
        limits=[(60, 170, (477, -522, -103)), (60, 175, (187, -553, -92)), (60, 135, (-2, -558, -89)), (60, 165, (-304, -549, -85))]),
    "Garden Ring, left": dict(
        start=(224, 194, 97), flags=[(38, 342, -177)], others=[(377, 190, -91)], limits=[(60, 200, (280, 430, -79))], signs=["Sign.Lights", "Sign.Speed"]),
    "Garden Ring, right": dict(
        start=(225, 198, -83), flags=[(377, 190, -91)], others=[(38, 342, -177)], limits=[(60, 200, (75, 443, 95))], signs=["Sign.Lights", "Sign.Speed"]),
    "Rose Lane": dict(
        start=(185, 438, -85), flags=[(315, 354, 5)], others=[(45, 416, 3)], limits=[(30, 45, (68, 298, 90)), (30, 45, (312, 326, 5))],
        signs=["Sign.Stop", "Sign.Speed"]),
    "Chapel Hill": dict(
        start=(-2, 368, -113), flags=[(42, 341, 3)], others=[(-115, 180, -59)], limits=[(30, 40, (-120, 359, -107)), (30, 80, (-157, 201, 124))],
        signs=["Sign.Lights", "Sign.Speed"]),
    "Hill and Gardens": dict(
        start=(-19, 156, 81), flags=[(97, 302, -90)], others=[(92, 217, -80)], limits=[(50, 50, (64, 218, 100))], signs=["Sign.Lights", "Sign.Speed"]),
    "Tunnel, east": dict(
        start=(-195, 433, 87), flags=[(-325, 208, -141)], others=[(45, 416, 3)], limits=[(60, 140, (-135, 436, 87)), (30, 60, (-303, 234, -141))],
        signs=["Sign.Stop", "Sign.Speed"]),
    "Tunnel, west": dict(
        start=(-197, 437, -93), flags=[(45, 416, 3)], others=[(-325, 208, -141)], limits=[(60, 170, (-275, 412, -131)), (30, 45, (-100, 357, 95))],
        signs=["Sign.Lights", "Sign.Speed"]),
    "Two Bridges": dict(
        start=(-261, 10, 92), flags=[(-325, 208, -141)], others=[(-117, 177, 121)], limits=[(60, 80, (-457, 136, -174))], signs=["Sign.Stop", "Sign.Speed"]),
    "Old School": dict(
        start=(-210, -333, 92), flags=[(-393, -207, 90)], others=[(-219, -398, 91), (22, -366, 0)], limits=[(60, 200, (-12, -397, -89))],
        signs=["Sign.Stop", "Sign.Speed"]),
}

# Cars are parked in the lane there, in sharp bends.
PARKED = [(-351, 185), (-329, -255), (-333, -253)]

# Cloudiness, metres to half the view, what falls.
WEATHER = {"clear": (0.2, 600, None), "fair": (0.4, 600, None), "cloudy": (0.9, 500, None), "fog": (0.8, 110, None),
           "rain": (1, 300, "World/Rain"), "snow": (0.9, 220, "Effects/Snow")}

PAUSES = {"dreams": 5, "waves": 4, "waits": 3}  # seconds at his first sign; on avenues he loses more by braking
QUIET = 80  # metres of his way before his first sign
EYES = 5.2  # metres before his car; he has arrived when it is about to stand in its place


class Roads(City):
    def nearest(self, x, z, degrees):
        """The lane that leads that way, and how far along it the place is."""
        wanted = (math.sin(math.radians(degrees)), math.cos(math.radians(degrees)))
        best = (math.inf, None, 0)
        for lane in self.lanes:
            passed = 0
            for a, b in zip(lane.points, lane.points[1:]):
                step = math.dist(a, b)
                along = ((b[0] - a[0]) / step, (b[2] - a[2]) / step)
                share = min(max(((x - a[0]) * along[0] + (z - a[2]) * along[1]) / step, 0), 1)
                apart = math.hypot(a[0] + (b[0] - a[0]) * share - x, a[2] + (b[2] - a[2]) * share - z)
                if not lane.isTram and along[0] * wanted[0] + along[1] * wanted[1] > 0.5 and apart < best[0]:
                    best = apart, lane, passed + step * share
                passed += step
        return best[1], best[2]

    def way(self, places):
        """The quickest one past all places, as (lane, from, to)."""
        pieces = []
        for (lane, start), (to, end) in zip(places, places[1:]):
            if lane.number == to.number and start < end:
                pieces.append((lane, start, end))
                continue
            # A round comes back into the lane that it begins in.
            known = {}
            for first in lane.next:
                for number, (seconds, before) in self.ways_from(self.lanes[first]).items():
                    if seconds < known.get(number, (math.inf,))[0]:
                        known[number] = seconds, before
            lanes, number = [], to.number
            while number is not None:
                lanes.insert(0, self.lanes[number])
                number = known[number][1]
            pieces.append((lane, start, lane.length))
            pieces += [(each, 0, each.length) for each in lanes[:-1]]
            pieces.append((to, 0, end))
        return pieces


def place(lane, distance, pitched=False):
    point, way = lane.at(min(max(distance, 0.1), lane.length - 0.1))
    rotation = heading(way)
    if pitched:
        rotation[0] = round(-math.degrees(math.asin(way[1])), 1) + 0
    return {"position": rounded(point), "rotation": rotation}


def choose_signs(way):
    """Four places of the opponent's way that pay: his stop lines first, then wherever it is quiet."""
    lines, streets, passed = [], [], 0
    length = sum(end - start for _, start, end in way)
    for lane, start, end in way:
        if lane.junction < 0:
            line = passed + lane.stopLine - start
            if lane.rule in ("Lights", "Stop", "Yield") and end > lane.stopLine - 1 and line > QUIET:
                lines.append((line, lane, lane.stopLine - 1))
            streets += [(passed + at - start, lane, at) for at in range(int(start) + 5, int(end) - 5, 10)]
        passed += end - start
    chosen = lines[:4]
    while len(chosen) < 4:
        free = [one for one in streets if QUIET < one[0] < length - 25]
        chosen.append(max(free, key=lambda one: min([abs(one[0] - other[0]) for other in chosen] + [length - one[0]])))
    return sorted(chosen, key=lambda one: one[0])


def slow_straight(way, taken, length):
    """Somewhere along his way without any other zone."""
    passed, best = 0, (0, None, 0)
    for lane, start, end in way:
        for at in range(int(start), int(end - length), 5):
            here = passed + at - start
            apart = min(abs(here + length / 2 - other) - length / 2 for other in [0, *taken])
            if lane.junction < 0 and apart > best[0]:
                best = apart, lane, at
        passed += end - start
    return best[1:]


def zone(name, template, lane, distance, **settings):
    """Of the opponent: as wide as both lanes where there are two."""
    if lane.beside:
        settings["BoxCollider.size"] = [11, 2, 2]
    thing = {"name": name, "template": template, **place(lane, distance)}
    return thing | ({"set": {key.replace("__", "."): value for key, value in settings.items()}} if settings else {})


def opponents_way(roads, race, circuit):
    """Where he starts, the points of his way, and what he obeys there."""
    x, z, degrees = circuit["start"]
    angle = math.radians(degrees)
    beside = (x - 4 * math.cos(angle), z + 4 * math.sin(angle))
    if "to" in circuit:
        start = roads.nearest(*beside, degrees)
        x, z, degrees = circuit["to"]
        angle = math.radians(degrees)
        points = [roads.nearest(x - 4 * math.cos(angle), z + 4 * math.sin(angle), degrees)]
    else:
        start = roads.nearest(*beside, degrees + 180)
        points = [roads.nearest(*flag) for flag in circuit["others"]] + [(start[0], start[1] - 10)]
    way = roads.way([start, *points])
    signs = choose_signs(way)
    weakness = race["weakness"]
    zones = []
    for i, (_, lane, at) in enumerate(signs):
        settings = {}
        if i == 0 and weakness in PAUSES:
            settings |= {"MultiplayerAICarFollowSigns__stopCar": True, "MultiplayerAICarFollowSigns__delay": 3 if lane.beside else PAUSES[weakness]}
        zones.append(zone(f"Sign{i + 1}", "RaceMode/SignZone", lane, at, **settings))
    if weakness == "crawls":
        isNarrow = race["circuit"] in ("Chapel Hill", "Two Bridges", "Rose Lane", "Hill and Gardens")
        length = 40 if isNarrow else 110
        lane, at = slow_straight(way, [passed for passed, *_ in signs], length)
        slow = zone("Crawls", "RaceMode/SlowZone", lane, at + length / 2, MultiplayerAICarFollowSpeedLimit__speedLimit=20 if isNarrow else 40)
        slow.setdefault("set", {})["BoxCollider.size"] = [11 if lane.beside else 4, 2, length]
        zones.append(slow)
    zones.append(zone("Finish", "RaceMode/OpponentFinish", points[-1][0], points[-1][1] + EYES))
    return start, points, zones


def scene(roads, race):
    circuit = CIRCUITS[race["circuit"]]
    clouds, view, falls = WEATHER[race["weather"]]
    start = roads.nearest(*circuit["start"])
    finish = roads.nearest(*circuit["to"]) if "to" in circuit else (start[0], start[1] - 10)
    flags = [roads.nearest(*flag) for flag in circuit.get("flags", [])]
    hour, minute = map(int, race["hour"].split(":"))

    goals = []
    for i, (lane, at) in enumerate(flags):
        goals.append({"name": f"Flag{i + 1}", "template": "Goals/WideCheckpoint" if lane.beside else "Goals/Checkpoint", **place(lane, at)})
    box = {"name": "Finish", "template": "Goals/FinishBox", **place(*finish)}
    box["rotation"][1] = round(box["rotation"][1] - 90, 1)
    goals.append(box)
    for goal in goals[1:]:
        goal["active"] = False

    settings = {"SelectWorld.level": int(race["level"]), "Daylight.hour": round(hour + minute / 60, 2), "Daylight.cloudiness": clouds}
    if view != 600:
        settings["Daylight.fogDistance"] = view
    settings |= {f"Level/Start/{key}": value for key, value in place(*start).items()}
    if falls:
        settings |= {"Level/GamePlayManager.isRaining": True, "Level/Start/children": [{"name": "Rain", "template": falls}]}
    settings["Level/GamePlayManager.allParkings"] = [f"/Goals/{goal['name']}" for goal in goals]

    his_start, points, zones = opponents_way(roads, race, circuit)
    settings |= {f"Opponent/{key}": value for key, value in place(*his_start).items()}
    settings["Opponent/MultiplayerAISpawner.Multiplayer_AIRoute"] = "/Way"
    settings["Opponent/MultiplayerAISpawner.Multiplayer_VehicleSettings"] = {"seconds": float(race["opponent_seconds"])}

    limits = []
    for speed, length, where in circuit["limits"]:
        lane, at = roads.nearest(*where)
        limit = {"template": "Rules/BridgeLimit", **place(lane, at, True), "set": {"SpeedCollider.speed": speed, "Stretch.length": length}}
        if lane.beside:
            limit["set"]["Zone/BoxCollider.size"] = [11, 2, 1]
        limits.append(limit)
    lines = [
        MARK,
        f"// {race['title']}: {race['circuit']}, against {race['opponent']}.",
        "{",
        '    "objects": [',
        '        {"template": "Services"},',
        "        {",
        '            "template": "Level/Race",',
        '            "set": {',
        ",\n".join(f"                {json.dumps(key)}: {json.dumps(value)}" for key, value in settings.items()),
        "            }",
        "        },",
        *(f"        {json.dumps(limit)}," for limit in limits),
        *group("Room", [{"position": [x, 0, z], "components": [{"type": "RoomOnRoad"}]} for x, z in PARKED], ","),
        *group("Goals", goals, ","),
        *group("Way", [place(*point) for point in points], ",", '"components": [{"type": "WaypointsContainer"}], '),
        *group("Signs", zones, ""),
        "    ]",
        "}",
    ]
    return "\n".join(lines) + "\n"


def group(name, children, end, more=""):
    yield f'        {{"name": "{name}", {more}"children": ['
    yield ",\n".join(f"            {json.dumps(child)}" for child in children)
    yield f"        ]}}{end}"


def item(race):
    circuit = CIRCUITS[race["circuit"]]
    data = {
        "type": "MultiplayerLevel", "UnlockWithCoins": False,
        "LocalisableDescription": {"key": "Race.Way" if "to" in circuit else "Race.Round"},
        "signNames": [{"key": sign} for sign in circuit["signs"]],
        "AIHealth": 4,
        "AIVehicles": [f"template:RaceMode/{race[car]}" for car in ("car", "spare_car")],
        "mapParts": ["Race_City"],
    }
    return json.dumps(data, ensure_ascii=False) + "\n"


def without_comments(file):
    return json.loads(re.sub(r"^\s*//.*$", "", file.read_text(), flags=re.M))


def opponent(car):
    """His car, which looks as it does in the garage."""
    own = without_comments(RESOURCES / f"CarsPrefab/{car}.template.json")
    body = without_comments(RESOURCES / f"{own['template']}.template.json")["set"]
    _, (width, height, length), center = "", body["Zone/Trigger/BoxCollider.size"], body["Zone/Trigger/BoxCollider.center"]
    settings = {
        "AIStats.CarName": car, "CarModel.model": "Models/Cars/" + own["template"].split("/")[1],
        "BoxCollider.center": center, "BoxCollider.size": [width, height, length],
        "Shadow/LineRenderer.points": [[0, 0.03, round(-length / 2 - 0.8, 2)], [0, 0.03, round(length / 2 + 0.8, 2)]],
        "Shadow/LineRenderer.width": round(width + 1.7, 2),
    }
    settings |= {key: value for key, value in own["set"].items() if key in ("CarModel.paint", "CarModel.pattern", "CarModel.rims")}
    lines = ",\n".join(f"        {json.dumps(key)}: {json.dumps(value)}" for key, value in settings.items())
    return f'{MARK}\n{{\n    "name": "{car}", "template": "RaceMode/Opponent",\n    "set": {{\n{lines}\n    }}\n}}\n'


def main():
    roads = Roads(read_roads())
    with open(Path(__file__).with_name("races.csv")) as file:
        races = list(csv.DictReader(file))
    for race in races:
        (ROOT / f"assets/scenes/Level_{race['level']}.scene.json").write_text(scene(roads, race))
        (RESOURCES / f"Level/Level_{race['level']}.asset.json").write_text(item(race))
        print(race["level"], race["title"])
    for car in {race["car"] for race in races}:
        (RESOURCES / f"RaceMode/{car}.template.json").write_text(opponent(car))


if __name__ == "__main__":
    main()
