"""Writes the levels of the career that nobody has written by hand: python3 tools/levels/make_levels.py [LEVEL ...]

levels.csv has a row for each: its situations with their places (x,z→degrees), where it begins and ends, hour, weather. The first
situation is what the level is about: who does it wrong loses it. Title and sentence are L<n>.Name and L<n>.Desc of Localisation.csv.
To put another lesson in a level's place, change its row and those two texts. A row that can be won past its situations, by another
street, is refused, and so are levels that begin where one of the three before them does.

What may stay empty: "to" and "goal", where a situation brings the goal; "car", which the level lends; "bonus", coins that a treat pays
more; "rides", somebody of People/ who gets in at the start and out at the goal; "load", one of Models/Props that is set down in a
loading bay; "sun", the degrees that its way is turned; "back", metres before the situation, where a second try begins.

What a situation needs of a level stands in its template, below "tools":
    sign               the picture on the level's button, where it has no OwnSign
    goal, stop         where the level ends in it, or has to stop on the way
    rule               of the city, which the level is about, where nothing of its own judges
    isTreat            nobody can be wrong there: the level is about what comes beside it
    isAvoided          nobody has to come past it
    slows              metres behind it, in which nobody is fast
    comesFast          metres before it, where its story begins on a road for 60 and more
    turn               the setting that says where the driver turns off behind it
    again, lent, rain, onRails, load   settings that differ: the second time, in a car that is lent, in the rain, where the city has
                       rails already, and with a load, whose name takes the place of *

Two files make a level: its item, assets/resources/Level/Level_<n>.asset.json, and its scene, assets/scenes/Level_<n>.scene.json.
Whoever wants to write one by hand deletes the first line of its scene; this script then leaves both files alone.

The game has to be built, for it knows the roads: ./test RoadGraph
"""
import csv
import functools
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
RESOURCES = ROOT / "assets/resources"
TABLE = Path(__file__).with_name("levels.csv")
MARK = "// Written by tools/levels/make_levels.py, again and again: delete this line to keep what you change."

LEVELS = int(re.search(r'"WorldLevelNumbers": \[{"Min": 1, "Max": (\d+)', (RESOURCES / "GameManager.template.json").read_text())[1])
DIFFICULTIES = ["NOVICE", "SKILLED", "SEASONED", "PROFICIENT", "ADVANCED", "EXPERT"]  # as many levels each

# Cloudiness, metres to half the view, and what falls.
SKIES = {
    "clear": (0.2, 600, None), "fair": (0.45, 600, None), "cloudy": (0.9, 500, None),
    "rain": (1, 300, "World/Rain"), "fog": (1, 22, None), "snow": (1, 250, "World/Snow"),
}

POINT = r"-?[\d.]+,-?[\d.]+"
# How each column of levels.csv looks, and an example.
COLUMNS = {
    "level": (r"\d+", "21"),
    "mode": ("Campus|Night|Extreme", "Campus"),
    "situations": (rf"\w+ {POINT}→-?\d+(; \w+ {POINT}→-?\d+)*", "CarDoor -385,-207→90; BallAndChild -345,-60→178"),
    "from": (rf"[^;]+ {POINT}→-?\d+", "Mint Street 345,-258→-93"),
    "to": (rf"([^;]+ {POINT}(; [^;]+ {POINT})*)?", "Cooper Lane -180,-21; Quay Street -258,14"),
    "hour": (r"([01]?\d|2[0-3]):[0-5]\d", "9:30"),
    "weather": ("|".join(SKIES), "clear"),
    "car": (r"\w*", "ts_bus_010"),
    "goal": ("(bay|stop|checkpoint)?", "bay, stop or checkpoint"),
    "bonus": (r"\d*", "100"),
    "rides": (r"\w*", "WithTourist"),
    "load": (r"\w*", "Cake"),
    "sun": (r"(-?\d+)?", "2"),
    "back": (r"\d*", "65"),
}
# Where lies what a column names.
FILES = {"car": "CarsPrefab/{}.template.json", "rides": "People/{}.template.json", "load": "Models/Props/{}.glb"}


class Mistake(Exception):
    """In a column of the row that is being read."""

    def __init__(self, column, text):
        super().__init__(text)
        self.column = column


def read_rows():
    """By the level's number. Tells all that is wrong at once."""
    rows, wrong = {}, []
    with open(TABLE, newline="") as file:
        lines = csv.reader(file)
        if (names := next(lines)) != list(COLUMNS):
            raise SystemExit(f"{TABLE.name}, row 1: its columns are {','.join(COLUMNS)}")
        for fields in filter(None, lines):
            row = dict(zip(names, fields)) | {"line": lines.line_num - "".join(fields).count("\n")}
            try:
                check_fields(row, fields)
                if int(row["level"]) in rows:
                    raise Mistake("level", f"{row['level']} has a row already, {rows[int(row['level'])]['line']}")
                rows[int(row["level"])] = row
            except Mistake as mistake:
                wrong.append(told(row, mistake))
    if wrong:
        raise SystemExit("\n".join(wrong))
    return dict(sorted(rows.items()))


def told(row, mistake):
    return f'{TABLE.name}, row {row["line"]}, "{mistake.column}": {mistake}'


def check_fields(row, fields):
    quotes = "" if len(fields) == len(COLUMNS) else ". What has a comma in it stands between quotes"
    for column, (form, example) in COLUMNS.items():
        if not re.fullmatch(form, row.get(column, "")):
            raise Mistake(column, f'"{row.get(column, "")[:40]}" should look like "{example}"{quotes}')
    if quotes:
        raise Mistake(list(COLUMNS)[-1], f"the row has {len(fields)} fields for {len(COLUMNS)} columns{quotes}")
    if not 1 <= int(row["level"]) <= LEVELS:
        raise Mistake("level", f"the career has {LEVELS} places. Put this lesson in the place of another one")
    for column, file in FILES.items():
        if row[column] and not (RESOURCES / file.format(row[column])).exists():
            raise Mistake(column, f"there is no {file.format(row[column])}")
    row["situations"] = [
        (name, *map(float, re.split(",|→", place))) for name, place in (each.split(" ") for each in row["situations"].split("; "))
    ]
    for name, *_ in row["situations"]:
        if not situation_file(name).exists():
            raise Mistake("situations", f"there is no {situation_file(name).relative_to(RESOURCES)}")
    if "sign" not in about(first := row["situations"][0][0]):
        raise Mistake("situations", f"a level can't be about {first}, which has no sign for its button")
    for text in (f"L{row['level']}.Name", f"L{row['level']}.Desc"):
        if not texts().get(text):
            raise Mistake("level", f"Localisation.csv has no {text}")
    bringing = next((name for name, *_ in row["situations"] if "goal" in about(name)), None)
    for column in ("to", "goal"):
        if bool(row[column]) == bool(bringing):
            raise Mistake(column, f"stays empty, for {bringing} brings the goal" if bringing else "is missing")


def situation_file(name):
    return RESOURCES / f"Situations/{name}.template.json"


@functools.cache
def about(name):
    """What a situation's template says below "tools", its sign, and how many metres before it its story begins; or what those say that it
    is made from."""
    text = re.sub(r'("(?:\\.|[^"\\])*")|//.*', lambda found: found[1] or "", situation_file(name).read_text())
    template = json.loads(text)
    like = template.get("template", "")
    known = dict(about(like.removeprefix("Situations/"))) if like.startswith("Situations/") else {"comes": 0, "comesFast": None}
    for part in template.get("components", []):
        if part["type"] == "OwnSign" and "sign" in part:
            known["sign"] = part["sign"]
    for child in template.get("children", []):
        if child.get("name") == "Comes" and child.get("active", True):
            known["comes"] = -child["position"][2]
    changes = template.get("set", {})
    if "OwnSign.sign" in changes:
        known["sign"] = changes["OwnSign.sign"]
    if "Comes/position" in changes:
        known |= {"comes": -changes["Comes/position"][2], "comesFast": None}
    return known | template.get("tools", {})


def check_starts(rows):
    """Nobody shall feel that he has just been there."""
    places = {number: start_of(row)[1:3] for number, row in rows.items()}
    streets = {number: start_of(row)[0] for number, row in rows.items()}
    for number in range(1, LEVELS + 1):
        scene = (ROOT / f"assets/scenes/Level_{number}.scene.json").read_text()
        if not scene.startswith(MARK) and (own := re.search(r'"Level/Start/position": \[([-\d.]+), [-\d.]+, ([-\d.]+)]', scene)):
            places[number] = tuple(map(float, own.groups()))
    for one, other in itertools.combinations(sorted(places), 2):
        apart = math.dist(places[one], places[other])
        same = one in rows and other in rows and rows[one]["situations"][0] == rows[other]["situations"][0]
        row = rows.get(other) or rows.get(one)
        follows = other - one <= 3
        near = 60 if follows and streets.get(one) == streets.get(other) else 40  # around a corner it looks different
        if row and apart < near and (follows or same):
            yield told(row, Mistake("from", f"levels {one} and {other} begin {apart:.0f} m from each other" + " with the same drive" * same))


def read_roads():
    if not (ROOT / "build/test/game").exists():
        raise SystemExit("Build the game first, for it knows the roads: ./test RoadGraph")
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
        self.streets = set(roads["streets"])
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



def start_of(row):
    street, *place = re.fullmatch(r"(.+) (-?[\d.]+),(-?[\d.]+)→(-?\d+)", row["from"]).groups()
    return street, *map(float, place)


def on_lane(city, x, z, angle=None, street=None, column="situations"):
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
        raise Mistake(column, f"no lane {f'of {street} ' * bool(street)}at {x:g},{z:g}" + (f" leads to {angle:g}" if angle is not None else ""))
    return best[1:]


def begins(situation, limit=0):
    """Metres before it, where its story begins; 0 for one that has none."""
    known = about(situation)
    return limit >= 60 and known["comesFast"] or known["comes"]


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


def is_on_rails(city, point, way):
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
    street, x, z = re.fullmatch(r"(.+) (-?[\d.]+),(-?[\d.]+)", place).groups()
    if street not in city.streets:
        raise Mistake("to", f"the city has no {street}")
    if kind == "bay":
        bay = min(city.bays, key=lambda bay: math.dist(bay["position"][::2], (float(x), float(z))))
        return placed("Goals/ParkingBay", bay["position"], heading(bay["way"], -90)[1])
    point, way, lane, _ = on_lane(city, float(x), float(z), street=street, column="to")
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


def in_order(city, row, start, way, things, goals):
    """The paths of all goals as the driver comes to them, and the invisible ones behind what happens on the way."""
    reached = [(on_way(city, way, *thing["position"][::2]), path) for thing, path in goals]
    last, passages = reached[-1][0], []

    def can_be_missed(at):
        stations = [start, *((way[i], along) for (i, along), _ in sorted(reached))]
        return city.leads_round(stations, (way[at[0]], at[1]))

    for thing, (name, *place) in zip(things, row["situations"]):
        known = about(name)
        if "isAvoided" in known or "goal" in known:
            continue
        at = on_way(city, way, *place)
        if not at:
            raise Mistake("situations", f"the quickest way doesn't lead past its {name}")
        if "stop" in known:
            reached.append((at, f"/{thing.get('name', name)}/{known['stop']}"))
        elif (then := behind(way, *at)) < last and (len(goals) == 1 or can_be_missed(at)):
            passages.append({"name": f"Past{thing.get('name', name)}"} | passage(way, *then))
            reached.append((then, f"/{passages[-1]['name']}"))
        if begins(name) and can_be_missed(at):
            raise Mistake("situations", f"it can be won past its {name}: another street leads round it")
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
        first = distance + 20 if lane.number in (start.number, *start.beside) else 15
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


def settings_of(name, when, turn):
    """What is different in a situation, for all that is so "when" it comes, each with what takes the place of *."""
    known, own = about(name), {}
    for each, value in when.items():
        if value:
            own |= json.loads(json.dumps(known.get(each, {})).replace("*", str(value)))
    if "turn" in known and turn != "Straight":
        own[known["turn"]] = turn
    return own


def story_begins(city, known, lane, point, along, distance, comes):
    """Where the story's line has to lie for whoever has just turned into this street."""
    if distance >= comes:
        return {}
    if not turns_into(city, known, lane.number):
        return {"Comes/components": [{**LINE, "center": [0, 1, comes - int(distance)]}]}
    place = [-2, 0, -int(distance)]
    line = {"Comes/components": [line_before_corner(city, known, lane, point, along, place)]} if distance < ROOM else {}
    return {"Comes/position": place} | line


def things_of(city, row, known):
    """The row's situations."""
    things, slow = [], None  # where somebody has to be slow, and how far from there
    for name, x, z, angle in row["situations"]:
        again = sum(thing["template"] == f"Situations/{name}" for thing in things)
        point, along, lane, distance = on_lane(city, x, z, angle)
        comes = begins(name, lane.speedLimit)
        if slow and comes > 30 and math.dist(slow[0], point) < slow[1]:
            comes = 25  # else it would be over
        slow = (rounded(point), about(name)["slows"]) if "slows" in about(name) else None
        own = {"Comes/position": [-2, 0, -comes]} if comes != begins(name) else {}
        own |= story_begins(city, known, lane, point, along, distance, comes)
        own |= settings_of(name, {"again": again, "onRails": is_on_rails(city, point, along), "load": row["load"]}, "Straight")
        things.append(({"name": f"{name}{again + 1}"} if again else {}) | placed(f"Situations/{name}", point, heading(along)[1], **({"set": own} if own else {})))
    return things


def scene(city, number, row):
    """The file of the level: a line for each situation, and a goal."""
    street, *place = start_of(row)
    start, way, first, begun = on_lane(city, *place, street, "from")
    known = city.ways_from(first)
    clouds, view, falls = SKIES[row["weather"]]
    hour, minute = map(int, row["hour"].split(":"))
    things = things_of(city, row, known)
    goals = [f"/{name}/{about(name)['goal']}" for name, *_ in row["situations"] if "goal" in about(name)]
    if goals:
        end = [thing for thing, (name, *_) in zip(things, row["situations"]) if "goal" in about(name)]
    else:
        end = goals_of(city, row)
        if row["rides"]:
            end[-1]["components"] = [{"type": "PSCharacterAnimationSettings", "parkType": "EXIT"}]
        things += end
        goals = [f"/{thing['name']}" for thing in end]
    whole = way_by(city, first, [thing["position"] for thing in end])
    for thing, (name, *place) in zip(things, row["situations"]):
        if own := settings_of(name, {"lent": row["car"], "rain": falls == "World/Rain"}, turn_behind(city, whole, *place)):
            thing["set"] = thing.get("set", {}) | own
    goals, passages = in_order(city, row, (first, begun), whole, things, list(zip(end, goals)))
    things += passages
    things += list(coins(city, known, first, begun, [thing for thing in things if thing["template"] != "Goals/OnTheWay"]))
    things += list(exam_stops(whole)) if is_test(number) else []
    settings = {"SelectWorld.level": number, "Daylight.hour": round(hour + minute / 60, 2), "Daylight.cloudiness": clouds}
    if row["sun"]:
        settings["Daylight.direction"] = int(row["sun"])
    if view != 600:
        settings["Daylight.fogDistance"] = view
    settings |= {"Level/Start/position": rounded(start), "Level/Start/rotation": heading(way)}
    if falls == "World/Rain":
        settings |= {"Level/GamePlayManager.isRaining": True, "Level/Start/children": [{"template": falls}]}
    elif falls:
        things.append({"template": falls})
    if row["rides"]:
        settings["Lesson/CharacterManager.InGameCharacter"] = f"template:People/{row['rides']}"
    settings |= {"Level/GamePlayManager.allParkings": goals, "Level/components": [{"type": "GreenWave"}, patience(number, row)]}
    return "\n".join([
        *scene_head(f"{texts()[f'L{number}.Name']}. {texts()[f'L{number}.Desc']}".replace("?.", "?"), settings),
        ",\n".join(f"        {json.dumps(thing)}" for thing in things),
        "    ]",
        "}",
    ]) + "\n"


def patience(number, row):
    """Forgives mistakes in what the level is about; an examiner looks at everything."""
    subject = next(name for name, *_ in row["situations"] if "isTreat" not in about(name))
    if is_test(number):
        what = {"mistakes": 3}
    elif rule := about(subject).get("rule"):
        what = {"rule": rule, "mistakes": 2}
    else:
        what = {"about": f"/{subject}", "mistakes": 2}
    return {"type": "Patience", **what} | ({"back": int(row["back"])} if row["back"] else {})


@functools.cache
def texts():
    with open(RESOURCES / "Localisation.csv", newline="") as file:
        return {row["KEY"]: row["English"] for row in csv.DictReader(file)}


def item(number, row):
    lent = {"VehicleName": row["car"]} if row["car"] else {}
    bonus = {"isBonusLevel": True, "CoinTarget": int(row["bonus"])} if row["bonus"] else {}
    return {
        "type": "CampusLevel", "mode": row["mode"], "Difficulty": difficulty(number), **lent, **bonus, **({"isExam": True} if is_test(number) else {}),
        "UnlockWithCoins": False, "UnlockWithCompletion": True,
        "LocalisableSprites": [{"Type": "SelectionMenu", "Object": {"Default": about(row["situations"][0][0])["sign"]}}],
    }


def difficulty(number):
    return DIFFICULTIES[(number - 1) * len(DIFFICULTIES) // LEVELS]


def is_test(number):
    """The last level of each difficulty."""
    return number == LEVELS or difficulty(number) != difficulty(number + 1)


def main():
    if not all(each.isdecimal() for each in sys.argv[1:]):
        raise SystemExit(__doc__)
    rows = read_rows()
    wrong = list(check_starts(rows))
    wanted = set(map(int, sys.argv[1:])) or set(range(1, LEVELS + 1))
    city = City(read_roads())
    for number in sorted(wanted):
        file = ROOT / f"assets/scenes/Level_{number}.scene.json"
        if file.exists() and not file.read_text().startswith(MARK):
            if sys.argv[1:] or number in rows:
                print(f"{number} is written by hand, and stays as it is")
            continue
        if number not in rows:
            wrong.append(f"{TABLE.name} has no row for level {number}")
            continue
        try:
            text = scene(city, number, rows[number])
        except Mistake as mistake:
            wrong.append(told(rows[number], mistake))
            continue
        file.write_text(text)
        button = json.dumps(item(number, rows[number]), ensure_ascii=False)
        (RESOURCES / f"Level/Level_{number}.asset.json").write_text(button + "\n")
        print(number, text.split("\n")[1][3:])
    if wrong:
        raise SystemExit("\n".join(wrong))


if __name__ == "__main__":
    main()
