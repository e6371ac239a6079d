"""Writes the places of the free drive and those who wait there, assets/scenes/PasMission_City1.scene.json:

    python3 tools/levels/make_rides.py

places.csv says where they are and where people want to go from there, passengers.csv who they are. After a change to a place or
to the roads, --goals chooses all goals anew. The game has to be built for that, for it knows the roads: ./test RoadGraph
"""
import csv
import json
import math
import re
import sys
from pathlib import Path

from make_levels import City, on_lane, read_roads, way_to

ROOT = Path(__file__).parents[2]
# Metres of short, middle and long ways, apart from where the fares of UI/FreeDrive/RideIntro change. Each place has as many of each.
LENGTHS = (400, 620), (670, 940), (1100, 9999)
MARK = "// Written by tools/levels/make_rides.py, again and again: change places.csv and passengers.csv instead."


def table(name):
    with open(Path(__file__).with_name(name)) as file:
        return list(csv.DictReader(file))


def choose_goals(places):
    """To all sides, to all places about as often, and by turns near and far."""
    city = City(read_roads())
    for lane in city.lanes:
        lane.seconds = lane.length / lane.speedLimit * 3.6  # the arrows turn round wherever one may
    at = [on_lane(city, float(one["x"]), float(one["z"]), float(one["heading"]))[2:] for one in places]
    visits = [0] * len(places)

    def metres_from(here):
        lane, begun = at[here]
        known = city.ways_from(lane)
        for there, (goal, until) in enumerate(at):
            if goal.number in known and goal.number not in (lane.number, *lane.beside):
                way = [one.number for one in way_to(city, known, goal)]
                changes = {one for one, then in zip(way, way[1:]) if then in city.lanes[one].beside}
                yield there, round(sum(city.lanes[one].length for one in way[:-1] if one not in changes) - begun + until)

    def bearing(here, there):
        return math.atan2(*(float(places[there][axis]) - float(places[here][axis]) for axis in "xz"))

    for here, place in enumerate(places):
        metres, chosen = dict(metres_from(here)), []
        for least, most in (LENGTHS[0], LENGTHS[2], LENGTHS[1]) * 2:
            def misses(there):
                aside = min((1 - math.cos(bearing(here, there) - bearing(here, one)) for one in chosen), default=0)
                return max(least - metres[there], metres[there] - most, 0), visits[there] - aside
            chosen.append(min((one for one in metres if one not in chosen), key=misses))
            visits[chosen[-1]] += 1
        place["drops"] = " ".join(places[one]["id"] for one in chosen)
        place["drop_metres"] = " ".join(str(metres[one]) for one in chosen)
    with open(Path(__file__).with_name("places.csv"), "w", newline="") as file:
        writer = csv.DictWriter(file, places[0], lineterminator="\n")
        writer.writeheader()
        writer.writerows(places)


def object_name(place):
    return re.sub(r"\W", "", place["name"].title())


def spot(place, places):
    number = {one["id"]: object_name(one) for one in places}
    settings = {
        "ParkingSpot.ParkingPoint": {"PointName": place["PointName"], "PointIndex": int(place["PointIndex"])},
        "ParkingSpot.DropPointList": ["../" + number[drop] for drop in place["drops"].split()],
    }
    if climb := float(place["climb"]):  # else the marking sinks into the hill
        settings["Marking/rotation"] = [0, 0, -climb]
    return {
        "name": object_name(place), "template": "Goals/RideSpot", "position": [float(place[axis]) for axis in "xyz"],
        "rotation": [0, float(place["spot_yaw"]), 0], "set": settings,
    }


def passenger(one):
    settings = {
        "MainCharacter.CharacterData": {"CharacterName": one["CharacterName"]},
        "Person/scale": float(one["size"]), "Person/Person.model": "Models/People/" + one["model"],
    }
    return {"name": one["model"], "template": "People/Customer", "set": settings}


def lines(children, indent):
    return ",\n".join(" " * indent + json.dumps(child) for child in children)


def main():
    places, passengers = table("places.csv"), table("passengers.csv")
    if "--goals" in sys.argv:
        choose_goals(places)
    portraits = [{"CharacterName": one, "CharcterRef": f"Pictures/Passengers/{one}"}
                 for one in ["None", *(one["CharacterName"] for one in passengers)]]
    everybody = [f"Everybody/{one['model']}" for one in passengers]
    scene = f"""{MARK}
{{
    "objects": [
        {{"template": "Services"}},
        {{"name": "Missions", "components": [{{"type": "MissionManager"}}]}},
        {{"template": "UI/FreeDrive/RideScreens"}},
        {{
            "name": "Rides",
            "components": [
                {{
                    "type": "FreeDriveGameManager", "FreeDriveReward": "FreeDrive/Rewards", "FreeDrivePointManager": "Places",
                    "FreeDriveCharacterManager": "Passengers"
                }}
            ],
            "children": [
                {{
                    "name": "Passengers",
                    "components": [
                        {{
                            "type": "FreeDriveCharacterManager", "ActiveCharcterHeader": "Active", "DeActiveCharcterHeader": "Away",
                            "AllCharctersList": {json.dumps(everybody)},
                            "UICharcterList": [
{lines(portraits, 32)}
                            ]
                        }}
                    ],
                    "children": [
                        {{"name": "Active"}},
                        {{"name": "Away"}},
                        {{
                            "name": "Everybody", "active": false,
                            "children": [
{lines(map(passenger, passengers), 32)}
                            ]
                        }}
                    ]
                }},
                {{
                    "name": "Places", "components": [{{"type": "FreeDrivePointManager"}}],
                    "children": [
{lines((spot(place, places) for place in places), 24)}
                    ]
                }}
            ]
        }}
    ]
}}
"""
    (ROOT / "assets/scenes/PasMission_City1.scene.json").write_text(scene)
    print(len(places), "places,", len(passengers), "passengers")


if __name__ == "__main__":
    main()
