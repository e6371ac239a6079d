"""A picture of each car, as offers and gifts show them: from the front left, all at the same scale, with nothing behind it.

    /usr/bin/python3 tools/pictures/cars.py [ids]        needs python3-pil, python3-numpy and the built game
"""
import json
import subprocess
import sys
import tempfile
from math import cos, radians, sin
from pathlib import Path

import numpy as np
from PIL import Image

WIDTH, HEIGHT, FINER = 512, 320, 2   # pixels; they are drawn larger, for smooth edges
COLUMNS, ROWS = 5, 5                 # of one run of the game
TURN, TILT, AWAY, FIELD = 207, 7, 36.0, 7.3  # degrees; metres; degrees
MIDDLE = 1.62                        # metres above the road, in the middle of the picture
GAME = Path(__file__).resolve().parents[2]
SCENE = GAME / "assets/scenes/CarPictures.scene.json"
FOLDER = GAME / "assets/resources/CarsImage"
WINDOWS = ("Body", "Body/Doors/Door_Right", "Body/Doors/Door_Left", "Body/Doors/BackRight", "Body/Doors/BackLeft")
TINT = {part + "/MeshRenderer.colors": {"Glass": "#ffffffd9"} for part in WINDOWS}  # or they would vanish on white cards


def scene(cars, background):
    objects = [{"template": "Services"}, {"components": [{"type": "Daylight", "hour": 11, "direction": 20, "cloudiness": 0.4, "fog": False}]}]
    for i, car in enumerate(cars):
        x, column, row = i * 60.0, i % COLUMNS, i // COLUMNS
        objects.append({"template": "CarsPrefab/" + car, "position": [x, 0, 0], "rotation": [0, TURN, 0],
                        "set": {"RigidBody.isKinematic": True, "MyCarControl.enabled": False, **TINT}})
        objects.append({
            "name": "Camera", "tag": "MainCamera" if i == 0 else "Untagged", "rotation": [TILT, 0, 0],
            "position": [x, MIDDLE + AWAY * sin(radians(TILT)), -AWAY * cos(radians(TILT))],
            "components": [{"type": "Camera", "clear": "Color", "background": background, "fieldOfView": FIELD, "farDistance": 50,
                            "view": [column / COLUMNS, 1 - (row + 1) / ROWS, 1 / COLUMNS, 1 / ROWS]}]})
    return {"objects": objects}


def draw(cars, background, file):
    SCENE.write_text(json.dumps(scene(cars, background)))
    size = f"{WIDTH * FINER * COLUMNS}x{HEIGHT * FINER * ROWS}"
    subprocess.run([GAME / "play", "--headless", "--scene", "CarPictures", "--seconds", "0.5", "--size", size, "--shot", file], check=True)
    return np.asarray(Image.open(file).convert("RGB")).astype(float) / 255


def cut_out(on_black, on_white):
    """What shows less of the background is more of the car."""
    black, white = on_black[0, 0], on_white[0, 0]
    opacity = np.clip(1 - ((on_white - on_black) / (white - black)).mean(2, keepdims=True), 0, 1)
    color = np.where(opacity > 0.004, (on_black - black * (1 - opacity)) / np.maximum(opacity, 0.004), 0)
    return np.concatenate([np.clip(color, 0, 1) * opacity, opacity], 2)


def centred(picture):
    rows, columns = (np.flatnonzero(picture[..., 3].max(axis) > 0.02) for axis in (1, 0))
    shift = [(size - used[0] - used[-1]) // 2 for size, used in zip(picture.shape, (rows, columns))]
    return np.roll(picture, shift, (0, 1))


def smaller(picture):
    parts = picture.reshape(HEIGHT, FINER, WIDTH, FINER, 4).mean((1, 3))
    parts[..., :3] /= np.maximum(parts[..., 3:], 1e-3)
    return Image.fromarray((np.clip(parts, 0, 1) * 255).round().astype(np.uint8), "RGBA")


def main():
    every = [car["Name"] for car in json.loads((GAME / "assets/resources/Garage/Cars.json").read_text())["Cardata"]]
    wanted = sys.argv[1:] or every
    FOLDER.mkdir(exist_ok=True)
    try:
        with tempfile.TemporaryDirectory() as folder:
            for first in range(0, len(wanted), COLUMNS * ROWS):
                cars = wanted[first:first + COLUMNS * ROWS]
                sheet = cut_out(*(draw(cars, color, f"{folder}/{color[1:]}.png") for color in ("#000000", "#ffffff")))
                for i, car in enumerate(cars):
                    y, x = i // COLUMNS * HEIGHT * FINER, i % COLUMNS * WIDTH * FINER
                    smaller(centred(sheet[y:y + HEIGHT * FINER, x:x + WIDTH * FINER])).save(FOLDER / f"{car}_Image.png", optimize=True)
    finally:
        SCENE.unlink(missing_ok=True)


main()
