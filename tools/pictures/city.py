"""Pictures of the city for the free drive's menu, with whoever drives and walks there just then.

    /usr/bin/python3 tools/pictures/city.py [names]        needs python3-pil and the built game
"""
import json
import subprocess
import sys
import tempfile
from pathlib import Path

from PIL import Image

GAME = Path(__file__).resolve().parents[2]
SCENE = GAME / "assets/scenes/CityPictures.scene.json"
FOLDER = GAME / "assets/resources/Pictures/City"

CARD, SQUARE, SCREEN = (880, 448), (480, 480), (1920, 1200)  # pixels; they are drawn twice as large, for smooth edges
DAY, NIGHT = 10, 20.7                  # hours
# Where the camera stands, where it looks, how wide it sees.
TAXI, SHOPS = ([297.0, 1.7, -94.2], [0, 337, 0], 28), ([21.4, 1.7, -221.0], [0, 159, 0], 28)
STREET, RIVER, ROOFS = ([24, 9, -262], [6, 350, 0], 50), ([-60, 20, 200], [8, 150, 0], 44), ([-230, 40, -300], [16, 45, 0], 40)
TOWN = [-250, 60, -330], [19, 50, 0], 52  # behind a list that leaves the edges free: the skyline is near the upper one
VIEWS = {
    "Day": (TAXI, DAY, CARD), "Night": (SHOPS, NIGHT, CARD),
    "StreetDay": (STREET, DAY, SQUARE), "RiverDay": (RIVER, DAY, SQUARE), "RoofsDay": (ROOFS, DAY, SQUARE),
    "Town": (TOWN, DAY, SCREEN),
    "StreetNight": (STREET, NIGHT, SQUARE), "RiverNight": (RIVER, NIGHT, SQUARE), "RoofsNight": (ROOFS, NIGHT, SQUARE),
}


def waits(name, taxi, heading, person, looks, hour):
    """Somebody waves to a taxi."""
    lamps = [{"position": [x, 0.68, 2.3], "components": [{"type": "Light", "color": "#ffedc8", "intensity": 2, "range": 9, "halo": 0.7}]} for x in (-0.66, 0.66)]
    return [{"template": "Cars/ParkedTaxi", "position": taxi, "rotation": [0, heading, 0], "children": lamps if hour == NIGHT else []},
            {"template": "People/" + name, "position": person, "rotation": [0, looks, 0], "set": {"Animator.controller": "People/Wave"}},
            {"position": taxi, "components": [{"type": "RoomOnRoad"}]}]


def scene(view, hour):
    place, look, field = view
    return {"objects": [
        {"template": "Services"},
        {"components": [{"type": "Daylight", "hour": hour, "direction": 30, "cloudiness": 0.4}]},
        {"name": "Camera", "tag": "MainCamera", "position": place, "rotation": look,
         "components": [{"type": "Camera", "fieldOfView": field, "farDistance": 1500}]},
        {"template": "World/City", "set": {"Rules/active": False}}, {"template": "World/People"}, {"template": "World/Traffic"},
        *waits("Emma", [295, 0, -84], 176, [292.2, 0.15, -86.2], 130, hour), *waits("Kofi", [24.5, 0, -231], 355, [28.2, 0.15, -229], 330, hour),
    ]}


def draw(name):
    view, hour, size = VIEWS[name]
    with tempfile.TemporaryDirectory() as folder:
        shot = Path(folder) / "shot.png"
        SCENE.write_text(json.dumps(scene(view, hour)))
        subprocess.run([GAME / "play", "--headless", "--scene", SCENE.name.split(".")[0], "--seconds", "1.3", "--seed", "4",
                        "--size", f"{2 * size[0]}x{2 * size[1]}", "--shot", shot], check=True)
        Image.open(shot).convert("RGB").resize(size, Image.LANCZOS).save(FOLDER / f"{name}.jpg", quality=85)


FOLDER.mkdir(exist_ok=True)
try:
    for each in sys.argv[1:] or VIEWS:
        draw(each)
finally:
    SCENE.unlink(missing_ok=True)
