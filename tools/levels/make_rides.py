"""Writes the places of the free drive and those who wait there, assets/scenes/PasMission_City1.scene.json:

    python3 tools/levels/make_rides.py

places.csv says where they are and where people want to go from there, passengers.csv who they are.
"""
import csv
import json
import re
from pathlib import Path

ROOT = Path(__file__).parents[2]
MARK = "// Written by tools/levels/make_rides.py, again and again: change places.csv and passengers.csv instead."


def table(name):
    with open(Path(__file__).with_name(name)) as file:
        return list(csv.DictReader(file))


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
