"""Writes the levels of the career that nobody has written by hand yet: python3 tools/levels/make_levels.py [LEVEL ...]

levels.csv has a row for each: its situations with their places (x,z→degrees), where it begins and ends, hour, weather, car. The first
situation is what the level is about: who does it wrong loses it. Titles and sentences are L<n>.Name and L<n>.Desc of
Localisation.csv. Once resources/Situations has all that a row names, its level is written from it. Until then, and while "plain" says
what is wrong with it, the level is a drive through the city by way of one or two checkpoints to a place to park; it stays as it is
unless its number is named, as after a change of the town.

Two files make a level: its item, assets/resources/Level/Level_<n>.asset.json, and its scene, assets/scenes/Level_<n>.scene.json.
Whoever wants to write one by hand deletes the first line of its scene; this script then leaves both files alone.

The game has to be built, for it knows the roads: ./test RoadGraph
"""
import csv
import heapq
import json
import math
import random
import re
import subprocess
import sys
import tempfile
from pathlib import Path

ROOT = Path(__file__).parents[2]
MARK = "// Written by tools/levels/make_levels.py, again and again: delete this line to keep what you change."

TESTS = {27, 54, 80, 107, 134, 160}  # with an examiner, who forgives two mistakes: the last level of each difficulty
LEVELS = int(re.search(r'"WorldLevelNumbers": \[{"Min": 1, "Max": (\d+)', (ROOT / "assets/resources/GameManager.template.json").read_text())[1])
DIFFICULTIES = ["NOVICE", "SKILLED", "SEASONED", "PROFICIENT", "ADVANCED", "EXPERT"]  # as many levels each

# What it is like outside, the easiest first: hour, cloudiness, rain, metres to half the view, the key of the level's task.
WEATHER = {
    "in the morning": (9, 0.3, False, 600, "Career.Task"),
    "at noon": (12.5, 0.2, False, 600, "Career.Task"),
    "under clouds": (15, 0.9, False, 500, "Career.Task"),
    "in the afternoon": (16.5, 0.5, False, 600, "Career.Task"),
    "in the evening sun": (18.6, 0.4, False, 600, "Career.Task"),
    "in the rain": (11, 1, True, 300, "Career.Rain"),
    "in the morning fog": (8, 0.8, False, 90, "Career.Fog"),
    "by night": (22, 0.2, False, 600, "Career.Night"),
    "at dusk in the rain": (19, 1, True, 250, "Career.Rain"),
    "late at night, under clouds": (0.5, 0.9, False, 400, "Career.Night"),
    "by night in the rain": (23, 1, True, 250, "Career.Night"),
}
WEATHERS = 4  # that a level chooses from: the first ones from the easiest


def read_roads():
    with tempfile.TemporaryDirectory() as folder:
        subprocess.run([ROOT / "build/test/game", "--headless", "--scene", "RoadList", "--data", folder], cwd=ROOT, check=True)
        return json.loads((Path(folder) / "Roads.json").read_text())


class Lane:
    def __init__(self, number, data, street):
        self.__dict__ |= data
        self.number, self.street = number, street
        self.beside = [lane for lane in (self.left, self.right) if lane >= 0]
        self.length = sum(math.dist(a, b) for a, b in zip(self.points, self.points[1:]))
        self.seconds = self.length / self.speedLimit * 3.6 + (60 if self.turn == "Around" else 0)

    def at(self, distance):
        """The point there, and the way that the lane leads."""
        for a, b in zip(self.points, self.points[1:]):
            step = math.dist(a, b)
            if distance <= step or b is self.points[-1]:
                way = [(q - p) / step for p, q in zip(a, b)]
                return [p + w * distance for p, w in zip(a, way)], way
            distance -= step

    def is_quiet(self):
        """Somebody can be awaited here: a straight piece of a street with one lane each way."""
        bends = math.dist(self.at(self.length / 2 - 12)[1], self.at(self.length / 2 + 12)[1]) > 0.15
        return self.junction < 0 and not self.beside and not bends and self.length > 45 and "Exit" not in self.street


class City:
    def __init__(self, roads):
        self.lanes = [Lane(i, lane, roads["streets"][lane["street"]]) for i, lane in enumerate(roads["lanes"])]
        self.all_bays = roads["bays"]
        self.bays = [bay for bay in roads["bays"] if abs(bay["way"][1]) < 0.02]
        self.starts = [lane for lane in self.lanes if lane.is_quiet() and self.can_start(lane)]
        self.bays = [bay for bay in self.bays if self.lanes[bay["lane"]].is_quiet() and self.has_room(bay)]

    def can_start(self, lane):
        """Driver and teacher get in from the pavement: nobody parks there."""
        place, way = lane.at(START)
        return abs(way[1]) < 0.02 and all(math.dist(place, bay["position"]) > 12 for bay in self.bays)

    def has_room(self, bay):
        """Two more places lie before it, which the game clears: one can drive in forwards."""
        behind = [p - 12 * w for p, w in zip(bay["position"], bay["way"])]
        return any(math.dist(behind, other["position"]) < 1 for other in self.bays)

    def ways_from(self, start):
        """For each lane that can be reached, the seconds until there and the lane before it."""
        known = {start.number: (0, None)}
        queue = [(0, start.number)]
        while queue:
            seconds, number = heapq.heappop(queue)
            if seconds > known[number][0]:
                continue
            lane = self.lanes[number]
            for then, more in [*((n, lane.seconds) for n in lane.next), *((n, 3) for n in lane.beside)]:
                if not self.lanes[then].isTram and seconds + more < known.get(then, (math.inf,))[0]:
                    known[then] = (seconds + more, number)
                    heapq.heappush(queue, (seconds + more, then))
        return known


START = 22  # metres from the beginning of a lane, where a level begins
ROW = 32  # metres of coins


class Drive:
    """A way through the city, as the list of its lanes."""

    def __init__(self, city, start, known, bay):
        self.start, self.bay = start, bay
        self.lanes = []
        number = bay["lane"]
        while number is not None:
            self.lanes.insert(0, city.lanes[number])
            number = known[number][1]
        self.length = sum(lane.length for lane in self.lanes) - START
        self.streets = list(dict.fromkeys(lane.street for lane in self.lanes if lane.junction < 0))
        self.name = f"{start.street} – {self.lanes[-1].street}"

    def places(self, count):
        """Of checkpoints, evenly spread over the way where that can be; none where it has too few good places."""
        passed, good = -START, []
        for lane in self.lanes:
            middle = passed + lane.length / 2
            point, way = lane.at(lane.length / 2)
            if lane.is_quiet() and 60 < middle < self.length - 50 and abs(way[1]) < 0.03:
                good.append((middle, point, way, lane))
            passed += lane.length
        chosen = []
        for i in range(count):
            wanted = self.length * (i + 1) / (count + 1)
            good = [place for place in good if not chosen or place[0] > chosen[-1][0] + 60]
            if not good:
                return None
            chosen.append(min(good, key=lambda place: abs(place[0] - wanted)))
        return [place[1:] for place in chosen]


def choose(city, number, used):
    """The drive that is as long as the level wants it, and repeats the least of those before it."""
    chance = random.Random(number)
    wanted = 350 + 7 * number
    best = None
    for start in chance.sample(city.starts, 30):
        known = city.ways_from(start)
        for bay in chance.sample(city.bays, 50):
            if bay["lane"] not in known or bay["lane"] == start.number:
                continue
            drive = Drive(city, start, known, bay)
            places = drive.places(1 if number < 30 else 2)
            misses = abs(drive.length - wanted) / wanted
            if not places or misses > 0.2 or any(lane.turn == "Around" for lane in drive.lanes):
                continue
            known_already = sum(used.get(lane.number, 0) * lane.length for lane in drive.lanes) / drive.length
            again = used.get(start.number, 0) + 2 * used.get(drive.name, 0)
            worth = -misses * 8 - known_already / (1 + number / 15) * 2 - again
            if not best or worth > best[0]:
                best = worth, drive, places
    _, drive, places = best
    for key in [*(lane.number for lane in drive.lanes), drive.name]:
        used[key] = used.get(key, 0) + 1
    return drive, places


def rounded(point):
    return [round(value, 2) + 0 for value in point]


def heading(way, turned=0):
    return [0, round(math.degrees(math.atan2(way[0], way[2])) + turned, 1) + 0, 0]



def coins(drive, places):
    """Rows of them after the start and the checkpoints, where the lane goes on for long enough."""
    for lane, distance in [(drive.start, START), *((lane, lane.length / 2) for _, _, lane in places)]:
        if lane.length > distance + 60:
            point, way = lane.at(distance + 20)
            yield {"template": "Items/RoadCoins", "position": rounded(point), "rotation": heading(way)}


def scene_head(comment, settings):
    return [
        MARK,
        f"// {comment}",
        "{",
        '    "objects": [',
        '        {"template": "Services"},',
        "        {",
        '            "template": "Level/CityLevel",',
        '            "set": {',
        ",\n".join(f"                {json.dumps(key)}: {json.dumps(value)}" for key, value in settings.items()),
        "            }",
        "        },",
    ]


def scene(number, drive, places, weather):
    hour, clouds, rain, view, _ = WEATHER[weather]
    streets = drive.streets[1:-1]
    by_way_of = f" by way of {streets[len(streets) // 2]}" if streets else ""
    start, way = drive.start.at(START)
    names = [f"Flag{i + 1}" for i in range(len(places))] + ["Bay"]
    settings = {"SelectWorld.level": number, "Daylight.hour": hour, "Daylight.cloudiness": clouds}
    if view != 600:
        settings["Daylight.fogDistance"] = view
    settings |= {"Level/Start/position": rounded(start), "Level/Start/rotation": heading(way)}
    if rain:
        settings |= {"Level/GamePlayManager.isRaining": True, "Level/Start/children": [{"template": "World/Rain"}]}
    settings["Level/GamePlayManager.allParkings"] = [f"/Goals/{name}" for name in names]
    if number in TESTS:
        settings["Level/components"] = [{"type": "Patience", "mistakes": 3}]
    goals = [
        {"name": name, "template": "Goals/Checkpoint", "position": rounded(point), "rotation": heading(way)}
        for name, (point, way, _) in zip(names, places)
    ]
    goals.append({
        "name": "Bay", "template": "Goals/ParkingBay", "position": rounded(drive.bay["position"]),
        "rotation": heading(drive.bay["way"], -90),
    })
    for goal in goals[1:]:
        goal["active"] = False
    lines = [
        *scene_head(f"From {drive.start.street}{by_way_of} to {drive.lanes[-1].street}: {round(drive.length, -1):.0f} m {weather}.", settings),
        *(f"        {json.dumps(row)}," for row in coins(drive, places)),
        "        {",
        '            "name": "Goals",',
        '            "children": [',
        ",\n".join(f"                {json.dumps(goal)}" for goal in goals),
        "            ]",
        "        }",
        "    ]",
        "}",
    ]
    return "\n".join(lines) + "\n"


# ---- Levels in which something happens, from their row of levels.csv

# Cloudiness, metres to half the view, and what falls.
SKIES = {
    "clear": (0.2, 600, None), "fair": (0.45, 600, None), "cloudy": (0.9, 500, None),
    "rain": (1, 300, "World/Rain"), "fog": (0.8, 90, None), "snow": (1, 250, "World/Snow"),
}

# What the level's button shows, by its first situation.
SIGNS = {
    "AmbulanceBehind": "Hospital", "BallAndChild": "School", "BrakesFail": "DeadEnd", "Breakdown": "Merge", "BridgeOpens": "SignalAhead",
    "BusPullsOut": "BusStop", "CarDoor": "NarrowRoad", "CyclistInBend": "BikeLane", "DarkTunnel": "EndOfLimit", "DeadSignal": "SignalAhead",
    "DeepPuddle": "Slippery", "DeerAtNight": "CurveRight", "DuckFamily": "Crossing", "FallingRocks": "CurveLeft", "FireEngineOut": "NoStopping",
    "FlaggerWaves": "RoadWorks", "FogOnBridge": "Speed30", "FullCrossroads": "Crossroads", "IcyHill": "Slippery", "LaneEnds": "Merge", "LevelCrossing": "RailCrossing",
    "LoadingBay": "LoadingZone", "LorryRollsBack": "NoTrucks", "MultiStorey": "Parking", "NarrowPlace": "NarrowRoad", "ParkBackwards": "Parking",
    "ParkForwards": "Parking", "ParkSideways": "Parking", "SchoolAtNoon": "School", "SpeedCheck": "SpeedCamera", "StallingLearner": "NoHonking",
    "TippingLorry": "CurveLeft", "TollBooth": "Stop", "WeighingStation": "NoTrucks", "WrongWayDriver": "NoEntry", "ZipMerge": "Merge",
}

# Situations that bring the last goal, and where it is in them.
BAYS = {"ParkForwards": "Place/Bay", "ParkBackwards": "Place/Bay", "ParkSideways": "Place/Bay", "MultiStorey": "Top/Bay",
        "BrakesFail": "Ramp/Goal"}

# Situations with a place to stop at on the way, and where it is in them.
STOPS = {"LoadingBay": "Place/Bay/Stop"}


def read_stories():
    """By the level's number, the rows whose situations all stand."""
    with open(Path(__file__).with_name("levels.csv"), newline="") as file:
        rows = {int(row["level"]): row for row in csv.DictReader(file)}
    for row in rows.values():
        row["situations"] = [
            (name, *map(float, re.split(",|→", place)))
            for name, place in (each.split(" ") for each in row["situations"].split("; "))
        ]
    stands = {file.name.split(".")[0] for file in (ROOT / "assets/resources/Situations").glob("*.template.json")}
    return {n: row for n, row in rows.items() if not row["plain"] and stands.issuperset(each[0] for each in row["situations"])}


def on_lane(city, x, z, angle=None, street=None):
    """The nearest place on a lane, which leads that way where an angle is given: its position, its way, its lane, and how far along."""
    best = None
    for lane in city.lanes:
        if lane.isTram or lane.junction >= 0 or (street and lane.street != street):
            continue
        passed = 0
        for a, b in zip(lane.points, lane.points[1:]):
            step = math.dist(a, b)
            along = ((x - a[0]) * (b[0] - a[0]) + (z - a[2]) * (b[2] - a[2])) / step**2
            along = min(max(along, 0), 1)
            point = [p + (q - p) * along for p, q in zip(a, b)]
            way = [(q - p) / step for p, q in zip(a, b)]
            off = 0 if angle is None else abs((heading(way)[1] - angle + 180) % 360 - 180)
            apart = math.hypot(point[0] - x, point[2] - z)
            if off < 30 and (not best or apart < best[0]):
                best = apart, point, way, lane, passed + step * along
            passed += step
    if not best or best[0] > 6:
        raise ValueError(f"no lane at {x:g},{z:g}" + (f" leads to {angle:g}" if angle is not None else ""))
    return best[1:]


def begins(situation):
    """Metres before it, where the driver begins to see it."""
    template = (ROOT / f"assets/resources/Situations/{situation}.template.json").read_text()
    found = re.search(r'"Comes/position": \[-?[\d.]+, 0, -(\d+)\]', template)
    return int(found[1]) if found else 45


def turns_into(city, known, number):
    """Whether the way comes round a corner into this lane: there it begins at the corner."""
    before = known[number][1]
    while before in city.lanes[number].beside:
        number, before = before, known[before][1]
    return before is not None and city.lanes[before].turn != "Straight"


def placed(template, point, angle, **more):
    return {"template": template, "position": rounded(point), "rotation": [0, angle, 0], **more}


def story_goals(city, row):
    """The last one is what the row calls its goal; those before it are places to drive through, each in its lane."""
    *before, last = row["to"].split("; ")
    goals = [story_goal(city, place, "lane") for place in before] + [story_goal(city, last, row["goal"])]
    return [{"name": f"Goal{i + 1 if i else ''}"} | goal | ({"active": False} if i else {}) for i, goal in enumerate(goals)]


def story_goal(city, place, kind):
    street, x, z = re.fullmatch(r"(.+) (-?\d+),(-?\d+)", place).groups()
    if kind == "bay":
        bay = min(city.all_bays, key=lambda bay: math.dist(bay["position"][::2], (float(x), float(z))))
        return placed("Goals/ParkingBay", bay["position"], heading(bay["way"], -90)[1])
    point, way, lane, _ = on_lane(city, float(x), float(z), street=street)
    more = {"set": {"MainParker.isEndSpot": True}} if kind == "stop" else {}
    return placed("Goals/WideCheckpoint" if lane.left >= 0 and kind != "lane" else "Goals/Checkpoint", point, heading(way)[1], **more)


def story_coins(city, known, start, distance, things):
    """Two rows of them, far apart on the way, where nothing else happens."""
    x, _, z = things[-1]["position"]
    _, _, end, until = on_lane(city, x, z)
    lanes, number, places = [], end.number, []
    while number is not None:
        lanes.insert(0, city.lanes[number])
        number = known[number][1]
    for lane in lanes:
        first = distance + 20 if lane is start else 15
        for along in range(int(first), int(until if lane is end else lane.length) - ROW - 10, 10) if lane.junction < 0 else []:
            (point, way), (last, _) = lane.at(along), lane.at(along + ROW)
            if all(min(math.dist(point, thing["position"]), math.dist(last, thing["position"])) > 45 for thing in things):
                places.append((point, way))
    rows = places[:1] + [place for place in places[-1:] if math.dist(place[0], places[0][0]) > 100]
    for point, way in rows:
        yield placed("Items/RoadCoins", point, heading(way)[1])


def story_scene(city, number, row):
    """The file of the level: a line for each situation, and a goal."""
    street, x, z, angle = re.fullmatch(r"(.+) (-?\d+),(-?\d+)→(-?\d+)", row["from"]).groups()
    start, way, first, begun = on_lane(city, float(x), float(z), float(angle), street)
    known = city.ways_from(first)
    clouds, view, falls = SKIES[row["weather"]]
    hour, minute = map(int, row["hour"].split(":"))
    things, goals, stops = [], [], []
    for name, x, z, angle in row["situations"]:
        again = sum(thing["template"] == f"Situations/{name}" for thing in things)
        point, along, lane, distance = on_lane(city, x, z, angle)
        comes = begins(name)
        late = {"set": {"Comes/position": [-2, 0, -int(distance)]}} if distance < comes and turns_into(city, known, lane.number) else {}
        things.append(({"name": f"{name}{again + 1}"} if again else {}) | placed(f"Situations/{name}", point, heading(along)[1], **late))
        if name in BAYS:
            goals = [f"/{name}/{BAYS[name]}"]
        if name in STOPS:
            stops.append(f"/{name}/{STOPS[name]}")
    if not goals:
        things += story_goals(city, row)
        goals = [f"/{thing['name']}" for thing in things if thing["template"].startswith("Goals/")]
    things += list(story_coins(city, known, first, begun, things))
    is_test = number in TESTS
    subject = row["situations"][0][0]
    mistakes = 3 if is_test else 2 if subject in BAYS else 1  # a bumper is forgiven once, for parking can be tried again
    patience = {"type": "Patience", "mistakes": mistakes} if is_test else {"type": "Patience", "about": f"/{subject}", "mistakes": mistakes}
    settings = {"SelectWorld.level": number, "Daylight.hour": round(hour + minute / 60, 2), "Daylight.cloudiness": clouds}
    if view != 600:
        settings["Daylight.fogDistance"] = view
    settings |= {"Level/Start/position": rounded(start), "Level/Start/rotation": heading(way)}
    if falls == "World/Rain":
        settings |= {"Level/GamePlayManager.isRaining": True, "Level/Start/children": [{"template": falls}]}
    elif falls:
        things.append({"template": falls})
    settings |= {"Level/GamePlayManager.allParkings": stops + goals, "Level/components": [{"type": "GreenWave"}, patience]}
    return "\n".join([
        *scene_head(f"{row['title']}. {row['teaches']}.", settings),
        ",\n".join(f"        {json.dumps(thing)}" for thing in things),
        "    ]",
        "}",
    ]) + "\n"


def story_item(number, row):
    lent = {"VehicleName": row["car"]} if row["car"] else {}
    return {
        "type": "CampusLevel", "mode": row["mode"], "Difficulty": difficulty(number), **lent,
        "UnlockWithCoins": False, "UnlockWithCompletion": True,
        "LocalisableSprites": [{"Type": "SelectionMenu", "Object": {"Default": f"Pictures/Signs/{SIGNS[row['situations'][0][0]]}"}}],
    }


# ---- Plain drives


def sign(drive, weather):
    """What the level's button shows: the hardest that waits on the way."""
    rules = [lane.rule for lane in drive.lanes if lane.junction < 0]
    if WEATHER[weather][2]:
        return "Slippery"
    if any("Gate" in lane.street and "Road" not in lane.street for lane in drive.lanes):
        return "Roundabout"
    return "Stop" if "Stop" in rules else "SignalAhead" if rules.count("Lights") > 2 else "Yield" if "Yield" in rules else "Crossroads"


def difficulty(number):
    return DIFFICULTIES[(number - 1) * len(DIFFICULTIES) // LEVELS]


def mode(number, weather):
    """By night there are headlights to switch. Of the last levels some forgive no crash. The next difficulty opens after a day's test."""
    if number in TESTS:
        return "Campus"
    if WEATHER[weather][-1] == "Career.Night":
        return "Night"
    return "Extreme" if difficulty(number) == "EXPERT" and number % 5 == 0 else "Campus"


def item(number, drive, weather):
    return {
        "type": "CampusLevel", "mode": mode(number, weather), "Difficulty": difficulty(number),
        "UnlockWithCoins": False, "UnlockWithCompletion": True,
        "LocalisableName": drive.name,
        "LocalisableDescription": {"key": "L20.Desc" if number in TESTS else WEATHER[weather][-1]},
        "LocalisableSprites": [{"Type": "SelectionMenu", "Object": {"Default": f"Pictures/Signs/{sign(drive, weather)}"}}],
    }


def is_plain(file):
    return file.exists() and "Situations/" not in file.read_text()


def main():
    city = City(read_roads())
    stories = read_stories()
    wanted = set(map(int, sys.argv[1:]))
    used = {}
    for number in range(2, LEVELS + 1):
        file = ROOT / f"assets/scenes/Level_{number}.scene.json"
        if file.exists() and not file.read_text().startswith(MARK):
            continue
        drive, places = choose(city, number, used)  # also for stories: which way is next depends on those before
        is_story = number in stories
        if number not in wanted and (wanted or (not is_story and is_plain(file))):
            continue
        easiest = (len(WEATHER) - WEATHERS) * number // LEVELS
        weather = random.Random(-number).choice(list(WEATHER)[easiest:easiest + WEATHERS])
        if number in TESTS:
            weather = "under clouds"
        made = (story_scene(city, number, stories[number]), story_item(number, stories[number])) if is_story else (
            scene(number, drive, places, weather), item(number, drive, weather))
        file.write_text(made[0])
        (ROOT / f"assets/resources/Level/Level_{number}.asset.json").write_text(json.dumps(made[1], ensure_ascii=False) + "\n")
        print(number, file.read_text().split("\n")[1][3:])


if __name__ == "__main__":
    main()
