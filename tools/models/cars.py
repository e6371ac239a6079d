"""The cars. Build them all, or some: blender -b -P tools/models/cars.py -- Hatchback

A new car is a form, two lamps and a few heights below; car_skin.py and car_build.py do the rest. assets/resources/README.md
names the parts and materials that all of them have. Models/Traffic holds plainer copies, without doors and interior.
"""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from car_build import AMBER, COLORS, LENS, RED_DARK, Car, Lamp, player_car, traffic_car
from car_parts import *
from car_skin import Form
from model import Model, wanted
from palette import *
from shapes import *


def bar(width, height, slant=0.0, radius=0.02):
    """Across the front, wider at the top."""
    return softened([(-width / 2 + slant, -height / 2), (width / 2 - slant, -height / 2), (width / 2, height / 2), (-width / 2, height / 2)], radius)


def eyes(*places, radius=0.045, blinker=(0.15, -0.02, 0.20, 0.05)):
    """Round headlights, the low beam outside, and the indicator."""
    beams = [(name, shifted(circle(radius, 16), x, y), LENS) for name, (x, y) in zip(("LowBeam", "HighBeam"), places)]
    return beams + [("BlinkerFront", rectangle(*blinker), AMBER)]


def stacked(width, height, x=0.0, y=0.0):
    """Tail lamps one above the other: running light, brake, indicator and reverse."""
    def row(low, high, left=-1, right=1):
        return rectangle(x + left * width / 2, y + low * height, x + right * width / 2, y + high * height)
    return [("TailLamp", row(0.24, 0.46), paint("#c8322c", "Lamp")), ("BrakeLamp", row(-0.10, 0.16), RED_DARK),
            ("BlinkerBack", row(-0.44, -0.18, 0.05), AMBER), ("ReverseLamp", row(-0.44, -0.18, -1, -0.05), LENS)]


REFLECTOR = paint("#a81f1c", "Lamp")


def apron(width, height, at=0.33):
    """The black lower part of a rear bumper, with its reflectors."""
    reflectors = [(shifted(rectangle(-0.07, -0.013, 0.07, 0.013), x * width * 0.40), at + height * 0.3, 180, REFLECTOR) for x in (1,)]
    return [(bar(width, height, 0.06, 0.04), at, 180, TRIM), *reflectors]


def hatch(car, skin):
    """What the driver sees of his car all day: the wiper, the third brake lamp, the badge."""
    tree, back = skin.tree(), car.form.back

    def on_rear(shape, x, z):
        hit = tree.ray_cast(Vector((x, -9, z)), Vector((0, 1, 0)))[0]
        return shape.moved((x, hit.y, z))
    low, high = back[1][1], back[0][1]
    wiper = box((0.42, 0.012, 0.016), BLACK).moved((0.20, -0.016, 0), (0, -5, 0)).add(cylinder(0.024, 0.03, BLACK, 8), turn=(90, 0, 0))
    shape = on_rear(wiper, 0.0, low + 0.055)
    shape.add(on_rear(box((0.30, 0.03, 0.018), REFLECTOR), 0, high + 0.005))
    return shape.add(on_rear(cylinder(0.042, 0.010, CHROME, 14, bevel=0.003).moved((0, 0.002, 0), (90, 0, 0)), 0, low - 0.075))


HATCHBACK = Car(
    Form(front=[(0.15, 1.92), (0.30, 1.99), (0.55, 2.02), (0.72, 1.98), (0.95, 1.82)],
         rear=[(0.15, -1.90), (0.35, -1.98), (0.62, -1.98), (0.92, -1.93), (1.45, -1.62)],
         top=[(-2, 0.95), (0, 0.91), (0.95, 0.93), (1.75, 0.80), (2.0, 0.70)],
         width=[(0.15, 0.83), (0.30, 0.875), (0.62, 0.895), (0.70, 0.885), (0.95, 0.84)],
         screen=((1.05, 0.93), (0.30, 1.42)), back=((-1.55, 1.42), (-1.88, 0.95)),
         roof=[(-1.7, 1.40), (-0.9, 1.485), (0.0, 1.50), (0.5, 1.41)], cabin=(0.80, 0.60)),
    head=Lamp(softened([(-0.20, -0.05), (0.12, -0.075), (0.24, 0.0), (0.24, 0.085), (0.02, 0.075), (-0.20, 0.02)], 0.04), 0.60, 0.70, 28,
              eyes((0.07, 0.005), (-0.05, -0.005))),
    tail=Lamp(softened([(-0.14, -0.10), (0.14, -0.12), (0.15, 0.14), (-0.06, 0.13)], 0.04), 0.66, 0.86, 32, stacked(0.17, 0.20, 0.02)),
    openings=((bar(1.05, 0.15, 0.07, 0.03), 0.38, 0.05, 0), (bar(0.72, 0.06, 0.03), 0.69, 0.03, 0)),
    marks=apron(1.15, 0.17), lid=softened([(-0.55, 0.50), (0.55, 0.50), (0.60, 0.90), (-0.60, 0.90)], 0.06), near=hatch)

CARS = {"Hatchback": HATCHBACK}

if __name__ == "__main__":
    for name, car in CARS.items():
        if wanted(name):
            player_car(name, car)
            traffic_car(name, car)
    if wanted("Rims"):
        rims = Model(colors=COLORS)
        for style in RIMS:
            rims.part(style, rim(style), alone=True)
        rims.save("Cars/Rims")
