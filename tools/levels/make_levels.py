"""Writes the levels of the career that nobody has written by hand: python3 tools/levels/make_levels.py [LEVEL ...]

levels.csv has a row for each: its situations with their places (x,z→degrees), where it begins and ends, hour, weather, car. The first
situation is what the level is about: who does it wrong loses it. Titles and sentences are L<n>.Name and L<n>.Desc of
Localisation.csv. A row that can be won past its situations, by another street, is refused.

Two files make a level: its item, assets/resources/Level/Level_<n>.asset.json, and its scene, assets/scenes/Level_<n>.scene.json.
Whoever wants to write one by hand deletes the first line of its scene; this script then leaves both files alone.

The game has to be built, for it knows the roads: ./test RoadGraph
"""
import csv
import heapq
import itertools
import json
import math
import re
import subprocess
import sys
import tempfile
from pathlib import Path

ROOT = Path(__file__).parents[2]
MARK = "// Written by tools/levels/make_levels.py, again and again: delete this line to keep what you change."

TESTS = {27, 54, 80, 107, 134, 160}  # with an examiner, who forgives two mistakes: the last level of each difficulty
BACK = {36: 65, 41: 50}  # metres before the situation, where a second try begins: a light is near; a bus comes out of a bend late
SUN = {69: 2}  # degrees that the sun's way is turned: it stands low at the end of the street
BONUS = {23: 100, 50: 120, 70: 140, 100: 160, 120: 180, 150: 200}  # treats that pay so many coins more: as many as three stars there
LEVELS = int(re.search(r'"WorldLevelNumbers": \[{"Min": 1, "Max": (\d+)', (ROOT / "assets/resources/GameManager.template.json").read_text())[1])
DIFFICULTIES = ["NOVICE", "SKILLED", "SEASONED", "PROFICIENT", "ADVANCED", "EXPERT"]  # as many levels each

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


class City:
    def __init__(self, roads):
        self.lanes = [Lane(i, lane, roads["streets"][lane["street"]]) for i, lane in enumerate(roads["lanes"])]
        self.bays = roads["bays"]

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

    def leads_round(self, stations, place):
        """Whether one can drive from station to station, each a lane and how far along, and never come past that place."""
        return all(self.can_avoid(a, b, place) for a, b in itertools.pairwise(stations))

    def can_avoid(self, start, end, place):
        (first, begun), (last, until), (closed, at) = start, end, place
        def is_on(number, lane):
            return number in (lane.number, *lane.beside)

        if is_on(first.number, last) and begun <= until:
            return not (is_on(first.number, closed) and begun < at <= until)
        if is_on(first.number, closed) and begun < at:
            return False
        seen, queue = set(), [*first.next, *(number for lane in first.beside for number in self.lanes[lane].next)]
        while queue:
            lane = self.lanes[queue.pop()]
            if lane.number in seen or lane.isTram:
                continue
            seen.add(lane.number)
            if is_on(lane.number, last) and not (is_on(lane.number, closed) and at <= until):
                return True
            if not is_on(lane.number, closed):
                queue += [*lane.next, *lane.beside]
        return False


ROW = 32  # metres of coins
ROOM = 20  # metres to stop in


def rounded(point):
    return [round(value, 2) + 0 for value in point]


def heading(way, turned=0):
    return [0, round(math.degrees(math.atan2(way[0], way[2])) + turned, 1) + 0, 0]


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


# Cloudiness, metres to half the view, and what falls.
SKIES = {
    "clear": (0.2, 600, None), "fair": (0.45, 600, None), "cloudy": (0.9, 500, None),
    "rain": (1, 300, "World/Rain"), "fog": (1, 22, None), "snow": (1, 250, "World/Snow"),
}

# What the level's button shows, by its first situation.
SIGNS = {
    "AmbulanceBehind": "Siren", "BallAndChild": "Ball", "BrakesFail": "EscapeLane", "Breakdown": "Merge", "BridgeOpens": "OpeningBridge",
    "BusPullsOut": "BusStop", "CarDoor": "OpenDoor", "CyclistInBend": "BikeLane", "DarkTunnel": "Tunnel", "DeadSignal": "SignalAhead",
    "DeepPuddle": "Slippery", "DeerAtNight": "Deer", "DuckFamily": "Ducks", "FallingRocks": "FallingRocks", "FireEngineOut": "NoStopping",
    "FlaggerWaves": "RoadWorks", "FogOnBridge": "Speed30", "FullCrossroads": "Crossroads", "HayLorry": "CurveLeft", "IcyHill": "Slippery", "LaneEnds": "Merge", "LevelCrossing": "RailCrossing",
    "LoadingBay": "LoadingZone", "LorryRollsBack": "Uphill", "MovingLorry": "CurveLeft", "MultiStorey": "Parking", "NarrowPlace": "NarrowRoad", "ParkBackwards": "Parking",
    "ParkForwards": "Parking", "ParkInPublic": "Parking", "ParkSideways": "Parking", "PianoComes": "NarrowRoad", "SchoolAtNoon": "School", "SpeedCheck": "SpeedCamera", "StallingLearner": "NoHonking",
    "BehindLorry": "NoTrucks", "EmptyLane": "BusLane", "FastRoad": "Speed100", "LonelyLight": "SignalAhead", "NightGhost": "Crossing", "NoStoppingHere": "NoStopping",
    "PlywoodChild": "Crossing", "RedLightPhoto": "SpeedCamera", "ReservedPlace": "Parking", "RoadWorksAhead": "RoadWorks", "RoundTheBlock": "NoUTurn",
    "TippingLorry": "CurveLeft", "TollBooth": "Stop", "WeighingStation": "WeighingStation", "WrongWayDriver": "NoEntry", "ZipMerge": "Merge",
}

# Situations that bring the last goal, and where it is in them.
BAYS = {"ParkForwards": "Place/Bay", "ParkBackwards": "Place/Bay", "ParkSideways": "Place/Bay", "ParkInPublic": "Place/Bay", "MultiStorey": "Top/Bay",
        "BrakesFail": "Ramp/Goal", "ReservedPlace": "Bay"}

# Situations whose rule is one of the city's own, and isn't broken in them.
RULES = {"RedLightPhoto": "Lights"}

# Situations that nobody has to come past.
AVOIDED = {"RoundTheBlock"}

# Treats, in which nobody can be wrong: such a lesson is about what comes beside them.
TREATS = {"ReservedPlace"}

# Whom one meets the second time in the same level.
AGAIN = {"BallAndChild": {"Child/Person.model": "Models/People/Mia"}, "NoStoppingHere": {"Olga/Person.model": "Models/People/George"}}

# What is set down in a loading bay where it isn't a parcel.
BROUGHT = {84: "Flowers", 96: "Cake"}

# Who rides along, a template of People/, and gets out at the goal.
RIDES = {56: "WithTourist"}

# Situations with a place to stop at on the way, and where it is in them.
STOPS = {"LoadingBay": "Place/Bay/Stop"}


def read_rows():
    """By the level's number."""
    with open(Path(__file__).with_name("levels.csv"), newline="") as file:
        rows = list(csv.DictReader(file))
    by_number = {int(row["level"]): row for row in rows}
    if len(by_number) < len(rows):
        raise SystemExit("levels.csv has a level twice")
    for row in rows:
        row["situations"] = [
            (name, *map(float, re.split(",|→", place)))
            for name, place in (each.split(" ") for each in row["situations"].split("; "))
        ]
    for one, other in itertools.combinations(by_number.values(), 2):
        if one["situations"][0] == other["situations"][0] and math.dist(start_of(one)[1:3], start_of(other)[1:3]) < 40:
            raise SystemExit(f"Levels {one['level']} and {other['level']} begin with the same drive")
    return dict(sorted(by_number.items()))


def start_of(row):
    street, *place = re.fullmatch(r"(.+) (-?\d+),(-?\d+)→(-?\d+)", row["from"]).groups()
    return street, *map(float, place)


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


def begins(situation, limit=0):
    """Metres before it, where its story begins; 0 for one that has none."""
    if situation == "Wait" and limit >= 60:
        return 60  # to stop from there
    template = (ROOT / f"assets/resources/Situations/{situation}.template.json").read_text()
    found = re.search(r'"Comes(?:/position": |", "template": "World/Line", "position": )\[-?[\d.]+, 0, -(\d+)\]', template)
    like = re.search(r'"template": "Situations/(\w+)"', template)
    return int(found[1]) if found else begins(like[1], limit) if like else 0


def turns_into(city, known, number):
    """Whether the way comes round a corner into this lane: there it begins at the corner."""
    before = known[number][1]
    while before in city.lanes[number].beside:
        number, before = before, known[before][1]
    return before is not None and city.lanes[before].turn != "Straight"


def line_before_corner(city, known, lane, point, way, comes):
    """Where it begins for whoever comes round the corner, and couldn't stop any more behind it. The streets meet at a right angle."""
    number = lane.number
    while city.lanes[number].junction >= 0 or number == lane.number or number in lane.beside:
        number = known[number][1]
    before, _ = city.lanes[number].at(city.lanes[number].length - ROOM)
    east, north = before[0] - point[0], before[2] - point[2]
    across, ahead = east * way[2] - north * way[0], east * way[0] + north * way[2]
    return {**LINE, "center": [round(across - comes[0], 1), 1, round(ahead - comes[2], 1)], "size": [0.2, 2, 14]}


def crosses_rails(city, point, way):
    """Whether the city has a tram line where the one of a level crossing would be."""
    middle = [p + 8 * w for p, w in zip(point, way)]
    return any(math.dist(middle, place) < 8 for lane in city.lanes if lane.isTram for place in lane.points)


LINE = {"type": "BoxCollider", "isTrigger": True, "size": [24, 2, 0.2]}  # from fence to fence


def placed(template, point, angle, **more):
    return {"template": template, "position": rounded(point), "rotation": [0, angle, 0], **more}


def goals_of(city, row):
    """The last one is what the row calls its goal; those before it are places to drive through, each in its lane."""
    *before, last = row["to"].split("; ")
    goals = [goal(city, place, "lane") for place in before] + [goal(city, last, row["goal"])]
    return [{"name": f"Goal{i + 1 if i else ''}"} | goal | ({"active": False} if i else {}) for i, goal in enumerate(goals)]


def goal(city, place, kind):
    street, x, z = re.fullmatch(r"(.+) (-?\d+),(-?\d+)", place).groups()
    if kind == "bay":
        bay = min(city.bays, key=lambda bay: math.dist(bay["position"][::2], (float(x), float(z))))
        return placed("Goals/ParkingBay", bay["position"], heading(bay["way"], -90)[1])
    point, way, lane, _ = on_lane(city, float(x), float(z), street=street)
    more = {"set": {"MainParker.isEndSpot": True}} if kind == "stop" else {}
    if kind == "checkpoint" and lane.right >= 0:  # whoever keeps right comes through it too
        return placed("Goals/WideCheckpointLeft", point, heading(way)[1])
    return placed("Goals/WideCheckpoint" if lane.left >= 0 and kind != "lane" else "Goals/Checkpoint", point, heading(way)[1], **more)


def way_to(city, known, lane):
    """All lanes from the start to this one."""
    lanes, number = [], lane.number
    while number is not None:
        lanes.insert(0, city.lanes[number])
        number = known[number][1]
    return lanes


def way_by(city, start, places):
    """All lanes from the start by these places."""
    lanes = [start]
    for x, _, z in places:
        lanes += way_to(city, city.ways_from(lanes[-1]), on_lane(city, x, z)[2])[1:]
    return lanes


def on_way(city, way, x, z, angle=None):
    """How many lanes come before that place, and how far along its own it lies; None where the way leads elsewhere."""
    _, _, here, distance = on_lane(city, x, z, angle)
    near = [i for i, lane in enumerate(way) if lane.number in (here.number, *here.beside)]
    return (near[-1], distance) if near else None


def turn_behind(city, way, *place):
    """At the junction after that place."""
    at = on_way(city, way, *place)
    return next((lane.turn for lane in way[at[0]:] if lane.junction >= 0), "Straight") if at else "Straight"


def behind(way, number, distance):
    """Where nobody gets but past this place of the way: farther along its street, or on the way through its junction."""
    along = min(distance + 45, way[number].length - 3)
    return (number, along) if along >= distance + 20 else (number + 1, 5)


def passage(way, number, distance):
    point, ahead = way[number].at(distance)
    middle = -1.2 if way[number].left >= 0 else 2.8  # of both lanes
    wide = {"set": {"Zone/BoxCollider.center": [middle, 1, 0], "Zone/BoxCollider.size": [9.6, 2, 1]}} if way[number].beside else {}
    return placed("Goals/OnTheWay", point, heading(ahead)[1], **wide)


def in_order(city, number, row, start, way, things, goals):
    """The paths of all goals as the driver comes to them, and the invisible ones behind what happens on the way."""
    reached = [(on_way(city, way, *thing["position"][::2]), path) for thing, path in goals]
    last, passages = reached[-1][0], []

    def can_be_missed(at):
        stations = [start, *((way[i], along) for (i, along), _ in sorted(reached))]
        return city.leads_round(stations, (way[at[0]], at[1]))

    for thing, (name, *place) in zip(things, row["situations"]):
        if name in AVOIDED or name in BAYS:
            continue
        at = on_way(city, way, *place)
        if not at:
            raise SystemExit(f"Level {number}: the quickest way doesn't lead past its {name}")
        if name in STOPS:
            reached.append((at, f"/{thing.get('name', name)}/{STOPS[name]}"))
        elif (then := behind(way, *at)) < last and (len(goals) == 1 or can_be_missed(at)):
            passages.append({"name": f"Past{thing.get('name', name)}"} | passage(way, *then))
            reached.append((then, f"/{passages[-1]['name']}"))
        if begins(name) and can_be_missed(at):
            raise SystemExit(f"Level {number} can be won past its {name}: another street leads round it")
    return [path for _, path in sorted(reached)], passages


def coins(city, known, start, distance, things):
    """Two rows of them, far apart on the way, where nothing else happens."""
    x, _, z = things[-1]["position"]
    _, _, end, until = on_lane(city, x, z)
    places = []
    lanes = way_to(city, known, end)
    for lane, then in zip(lanes, [*lanes[1:], end]):
        if then.number in lane.beside:
            continue  # where one only leaves it
        first = distance + 20 if lane is start else 15
        for along in range(int(first), int(until if lane is end else lane.length) - ROW - 10, 10) if lane.junction < 0 else []:
            (point, way), (last, _) = lane.at(along), lane.at(along + ROW)
            if all(min(math.dist(point, thing["position"]), math.dist(last, thing["position"])) > 45 for thing in things):
                places.append((point, way))
    rows = places[:1] + [place for place in places[-1:] if math.dist(place[0], places[0][0]) > 100]
    for point, way in rows:
        yield placed("Items/RoadCoins", point, heading(way)[1])


def exam_stops(way):
    """In a test, nobody may roll through a stop sign that its way comes past. The city has put up the signs."""
    for lane in way[:-1]:
        if lane.junction < 0 and lane.rule == "Stop":
            point, ahead = lane.at(lane.stopLine)
            yield placed("Rules/ExamStopSign", point, heading(ahead)[1], set={"Sign/active": False})


def scene(city, number, row):
    """The file of the level: a line for each situation, and a goal."""
    street, *place = start_of(row)
    start, way, first, begun = on_lane(city, *place, street)
    known = city.ways_from(first)
    clouds, view, falls = SKIES[row["weather"]]
    hour, minute = map(int, row["hour"].split(":"))
    things, goals = [], []
    for name, x, z, angle in row["situations"]:
        again = sum(thing["template"] == f"Situations/{name}" for thing in things)
        point, along, lane, distance = on_lane(city, x, z, angle)
        comes = begins(name, lane.speedLimit)
        if comes > 30 and things and things[-1]["template"] == "Situations/CyclistInBend" and math.dist(things[-1]["position"], point) < 110:
            comes = 25  # who comes slowly, behind the bicycle, would find it over
        own = dict(AGAIN.get(name, {})) if again else {}
        if comes != begins(name):
            own["Comes/position"] = [-2, 0, -comes]
        if distance < comes and turns_into(city, known, lane.number):
            own["Comes/position"] = [-2, 0, -int(distance)]
            if distance < ROOM:
                own["Comes/components"] = [line_before_corner(city, known, lane, point, along, own["Comes/position"])]
        elif distance < comes:
            own["Comes/components"] = [{**LINE, "center": [0, 1, comes - int(distance)]}]  # for whoever turns in
        if name == "LoadingBay" and number in BROUGHT:
            own |= {"Load/active": True} | {f"{place}/MeshRenderer.model": f"Models/Props/{BROUGHT[number]}" for place in ("Load", "Place/Bay/Parcel")}
        if name == "StallingLearner" and again:
            own["Kept/RoadsignFollowDetect.NotificationMessage"] = {"key": "Situation.StallingLearner.Again"}
        if name == "LevelCrossing" and crosses_rails(city, point, along):
            own["Rails/active"] = False
        things.append(({"name": f"{name}{again + 1}"} if again else {}) | placed(f"Situations/{name}", point, heading(along)[1], **({"set": own} if own else {})))
        if name in BAYS:
            goals = [f"/{name}/{BAYS[name]}"]
            end = [things[-1]]
    if not goals:
        end = goals_of(city, row)
        if number in RIDES:
            end[-1]["components"] = [{"type": "PSCharacterAnimationSettings", "parkType": "EXIT"}]
        things += end
        goals = [f"/{thing['name']}" for thing in end]
    whole = way_by(city, first, [thing["position"] for thing in end])
    for thing, (name, *place) in zip(things, row["situations"]):
        if name == "FullCrossroads" and (turn := turn_behind(city, whole, *place)) != "Straight":
            thing["set"] = thing.get("set", {}) | {"Jam/BehindJunction.turn": turn}  # what is full is where he wants to go
        if name in ("NarrowPlace", "PianoComes") and row["car"]:
            thing["set"] = thing.get("set", {}) | {"Others/Obstacle/AlongRoad.at": [0.5, 0, 16]}  # at the curb: a bus has to get past
        if name == "EmptyLane" and row["car"]:
            thing["set"] = thing.get("set", {}) | {  # the driver's own is the one that may
                "Others/Bus/active": False, "Kept/RoadsignFollowDetect.NotificationMessage": {"key": "Situation.EmptyLane.Own"}}
        if name == "LorryRollsBack" and falls == "World/Rain":
            thing["set"] = thing.get("set", {}) | {"Animator.controller": "Situations/Stories/LorrySlides", "Others/Lorry/AlongRoad.at": [0, 0, 17]}
    goals, passages = in_order(city, number, row, (first, begun), whole, things, list(zip(end, goals)))
    things += passages
    things += list(coins(city, known, first, begun, [thing for thing in things if thing["template"] != "Goals/OnTheWay"]))
    is_test = number in TESTS
    things += list(exam_stops(whole)) if is_test else []
    subject = next(name for name, *_ in row["situations"] if name not in TREATS)
    about = {} if is_test else {"rule": RULES[subject]} if subject in RULES else {"about": f"/{subject}"}
    back = {"back": BACK[number]} if number in BACK else {}
    patience = {"type": "Patience", **about, "mistakes": 3 if is_test else 2, **back}
    settings = {"SelectWorld.level": number, "Daylight.hour": round(hour + minute / 60, 2), "Daylight.cloudiness": clouds}
    if number in SUN:
        settings["Daylight.direction"] = SUN[number]
    if view != 600:
        settings["Daylight.fogDistance"] = view
    settings |= {"Level/Start/position": rounded(start), "Level/Start/rotation": heading(way)}
    if falls == "World/Rain":
        settings |= {"Level/GamePlayManager.isRaining": True, "Level/Start/children": [{"template": falls}]}
    elif falls:
        things.append({"template": falls})
    if number in RIDES:
        settings["Lesson/CharacterManager.InGameCharacter"] = f"template:People/{RIDES[number]}"
    settings |= {"Level/GamePlayManager.allParkings": goals, "Level/components": [{"type": "GreenWave"}, patience]}
    return "\n".join([
        *scene_head(f"{row['title']}. {row['teaches']}.", settings),
        ",\n".join(f"        {json.dumps(thing)}" for thing in things),
        "    ]",
        "}",
    ]) + "\n"


def item(number, row):
    lent = {"VehicleName": row["car"]} if row["car"] else {}
    bonus = {"isBonusLevel": True, "CoinTarget": BONUS[number]} if number in BONUS else {}
    return {
        "type": "CampusLevel", "mode": row["mode"], "Difficulty": difficulty(number), **lent, **bonus, **({"isExam": True} if number in TESTS else {}),
        "UnlockWithCoins": False, "UnlockWithCompletion": True,
        "LocalisableSprites": [{"Type": "SelectionMenu", "Object": {"Default": f"Pictures/Signs/{SIGNS[row['situations'][0][0]]}"}}],
    }


def difficulty(number):
    return DIFFICULTIES[(number - 1) * len(DIFFICULTIES) // LEVELS]


def main():
    city = City(read_roads())
    wanted = set(map(int, sys.argv[1:]))
    for number, row in read_rows().items():
        file = ROOT / f"assets/scenes/Level_{number}.scene.json"
        if (wanted and number not in wanted) or (file.exists() and not file.read_text().startswith(MARK)):
            continue
        file.write_text(scene(city, number, row))
        button = json.dumps(item(number, row), ensure_ascii=False)
        (ROOT / f"assets/resources/Level/Level_{number}.asset.json").write_text(button + "\n")
        print(number, file.read_text().split("\n")[1][3:])


if __name__ == "__main__":
    main()
