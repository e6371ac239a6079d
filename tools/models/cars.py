"""The cars. Build them all, or some: blender -b -P tools/models/cars.py -- Hatchback

A new car is a form, two lamps and a few heights below; car_skin.py and car_build.py do the rest. assets/resources/README.md
names the parts and materials that all of them have. Models/Traffic holds plainer copies, without doors and interior.
"""
import os
import sys
from dataclasses import replace

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from car_build import AMBER, COLORS, LENS, MIRRORED, RED_DARK, SEAM, Car, Lamp, laid, player_car, traffic_car
from car_parts import *
from car_skin import Form
from model import Model, wanted
from palette import *
from shapes import *


def bar(width, height, slant=0.0, radius=0.02):
    """Across the front, wider at the top."""
    return softened([(-width / 2 + slant, -height / 2), (width / 2 - slant, -height / 2), (width / 2, height / 2),
                     (-width / 2, height / 2)], radius)


def round_eye(radius, blinker):
    """One round headlight, whose middle is the high beam."""
    return [("Lamp", circle(radius + 0.012, 18), MIRRORED), ("LowBeam", circle(radius, 18), LENS),
            ("HighBeam", circle(radius * 0.45, 14), paint("#c8d6e0", "Lamp")),
            ("BlinkerFront", rectangle(*blinker), AMBER)]


def eyes(*places, radius=0.045, blinker=(0.15, -0.02, 0.20, 0.05)):
    """Round headlights, the low beam outside, and the indicator."""
    rings = [("Lamp", shifted(circle(radius + 0.010, 16), x, y), MIRRORED) for x, y in places]
    beams = [(name, shifted(circle(radius, 16), x, y), LENS) for name, (x, y) in zip(("LowBeam", "HighBeam"), places)]
    return rings + beams + [("BlinkerFront", rectangle(*blinker), AMBER)]


def stacked(width, height, x=0.0, y=0.0):
    """Tail lamps one above the other: running light, brake, indicator and reverse."""
    def row(low, high, left=-1, right=1):
        return rectangle(x + left * width / 2, y + low * height, x + right * width / 2, y + high * height)
    return [("TailLamp", row(0.24, 0.46), paint("#c8322c", "Lamp")), ("BrakeLamp", row(-0.10, 0.16), RED_DARK),
            ("BlinkerBack", row(-0.44, -0.18, 0.05), AMBER), ("ReverseLamp", row(-0.44, -0.18, -1, -0.05), LENS)]


REFLECTOR = paint("#a81f1c", "Lamp")


def apron(width, height, at=0.33):
    """The black lower part of a rear bumper, with its reflectors."""
    reflectors = [(shifted(rectangle(-0.07, -0.013, 0.07, 0.013), x * width * 0.40), at + height * 0.3, 180,
                   REFLECTOR) for x in (1,)]
    return [(bar(width, height, 0.06, 0.04), at, 180, TRIM), *reflectors]


def hatch(car, skin):
    """What the driver sees of his car all day: the wiper, the third brake lamp, the badge."""
    tree, back = skin.tree(), car.form.back

    def on_rear(shape, x, z):
        hit = tree.ray_cast(Vector((x, -9, z)), Vector((0, 1, 0)))[0]
        return shape.moved((x, hit.y, z))
    low, high = back[1][1], back[0][1]
    wiper = box((0.42, 0.012, 0.016), BLACK).moved((0.20, -0.016, 0), (0, -5, 0))
    wiper.add(cylinder(0.024, 0.03, BLACK, 8), turn=(90, 0, 0))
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
    head=Lamp(softened([(-0.20, -0.05), (0.12, -0.075), (0.24, 0.0), (0.24, 0.085), (0.02, 0.075), (-0.20, 0.02)], 0.04), 0.60,
              0.70, 28,
              eyes((0.07, 0.005), (-0.05, -0.005))),
    tail=Lamp(softened([(-0.14, -0.10), (0.14, -0.12), (0.15, 0.14), (-0.06, 0.13)], 0.04), 0.66, 0.86, 32,
              stacked(0.17, 0.20, 0.02)),
    openings=((bar(1.05, 0.15, 0.07, 0.03), 0.38, 0.05, 0), (bar(0.72, 0.06, 0.03), 0.69, 0.03, 0)),
    marks=apron(1.15, 0.17), lid=softened([(-0.55, 0.50), (0.55, 0.50), (0.60, 0.90), (-0.60, 0.90)], 0.06), near=hatch,
    rear_window=0.05)

def roof_rails(skin, x, start, end):
    tree = skin.tree()
    path = [(x, y, tree.ray_cast(Vector((x, y, 5)), Vector((0, 0, -1)))[0].z + rise) for y, rise in
            ((start, 0), (start - 0.10, 0.042), ((start + end) / 2, 0.045), (end + 0.10, 0.042), (end, 0))]
    return tube(path, 0.015, TRIM, 6).both_sides()


def wing(skin):
    """The spoiler of a sports car, on two posts."""
    tree = skin.tree()
    deck = tree.ray_cast(Vector((0.5, -1.95, 5)), Vector((0, 0, -1)))[0].z
    blade = box((1.40, 0.24, 0.028), BODY, bevel=0.010, top=(1, 0.85)).moved((0, -2.00, deck + 0.110), (6, 0, 0))
    return blade.add(box((0.03, 0.14, 0.13), TRIM, top=(1, 0.8)).moved((0.52, -1.96, deck - 0.02)).both_sides())


def chrome_bumpers(car, skin):
    """Bars around the nose and the tail, and a strip along the waist."""
    tree, shape = skin.tree(), Shape()
    for way, height in ((1, 0.40), (-1, 0.42)):
        path = []
        for x in (-0.82, -0.78, -0.66, -0.40, 0, 0.40, 0.66, 0.78, 0.82):
            hit = tree.ray_cast(Vector((min(0.70, max(-0.70, x)), way * 9, height)), Vector((0, -way, 0)))[0]
            path.append((x, hit.y + way * 0.055 - way * (0.0 if abs(x) < 0.7 else 0.05 if abs(x) < 0.8 else 0.30), height))
        shape.add(tube(path, 0.045, CHROME, 8))
    return shape


def bus_details(skin):
    """Pillars between the windows, and where it goes."""
    strip_ = drawing([([(-0.045, -0.74), (0.045, -0.74), (0.045, 0), (0.045, 0.72), (-0.045, 0.72), (-0.045, 0)], TRIM)])
    shape = Shape()
    for y in (2.05, 0.72, -0.61, -1.94, -3.27):
        shape.add(laid(skin, strip_, (1, y, 1.97), 90, 0.008).both_sides())
    return shape.add(laid(skin, flat_lettering("5  CITY", 0.15, paint("#ffc04d", "NightSign")), (0, 5, 2.585), 0, 0.05))


LOAD = (2.42, 5.2, 2.35), (0, -1.32, 1.08)


def cargo_box(words="FRESH & FAST"):
    """The load of a truck, on its frame."""
    shape = box(LOAD[0], WHITE, bevel=0.05, segments=2).moved(LOAD[1])
    shape.add(box((0.95, 6.2, 0.22), IRON), at=(0, -0.80, 0.78))
    for x in (-1, 1):
        shape.add(box((0.02, 5.0, 0.5), TEAL), at=(x * 1.212, -1.32, 1.9))
        shape.add(box((0.30, 1.5, 0.42), IRON, bevel=0.03), at=(x * 0.95, 0.10, 0.55))
        shape.add(lettering(words, 0.30, WHITE), at=(x * 1.226, -1.32, 2.0), turn=-x * 90)
        shape.add(loft([[(x * 0.82, p, q), (x * 1.18, p, q)] for p, q in shifted(circle(0.56, 10, 10, 160), -2.10, 0.47)], TRIM,
                       closed=False))
    for x in (-0.59, 0.59):
        shape.add(box((1.12, 0.03, 2.2), CONCRETE, bevel=0.01), at=(x, -3.925, 1.15))
        shape.add(box((0.03, 0.04, 2.0), IRON), at=(x * 0.25, -3.95, 1.25))
    shape.add(box((2.3, 0.10, 0.16), TRIM, bevel=0.02), at=(0, -3.85, 0.72))
    return shape.add(plate().add(plate_letters()), at=(0, -3.915, 0.80), turn=180)


def taxi(car, skin):
    sign = box((0.62, 0.18, 0.15), paint("#ffe08a", "NightSign"), bevel=0.03, top=(0.9, 0.7))
    for turn in (0, 180):
        sign.add(lettering("TAXI", 0.09, BLACK).moved((0, 0.085, 0.03), (8, 0, 0)), turn=turn)
    return sign.moved((0, -0.15, 1.43))


def police(car, skin):
    """The bar on the roof, whose two halves shine blue at night."""
    shape = box((1.10, 0.26, 0.04), BLACK, bevel=0.015)
    for x in (-0.33, 0.33):
        shape.add(box((0.42, 0.22, 0.09), paint("#3d7dff", "NightSign"), bevel=0.03, top=0.85), at=(x, 0, 0.035))
    return shape.moved((0, -0.2, 1.43))


def wide(width, height, x=0.0, y=0.0):
    """Tail lamps side by side: indicator outside, brake, reverse, with the running light above."""
    def column(left, right, low=-0.42, high=0.10):
        return rectangle(x + left * width, y + low * height, x + right * width, y + high * height)
    return [("TailLamp", column(-0.5, 0.5, 0.20, 0.42), paint("#c8322c", "Lamp")), ("BrakeLamp", column(-0.22, 0.24), RED_DARK),
            ("BlinkerBack", column(0.28, 0.5), AMBER), ("ReverseLamp", column(-0.5, -0.26), LENS)]


ALMOND = softened([(-0.24, -0.035), (0.10, -0.060), (0.25, 0.0), (0.26, 0.075), (0.02, 0.060), (-0.24, 0.015)], 0.03)
BLOCK = softened([(-0.19, -0.075), (0.17, -0.085), (0.19, 0.085), (-0.17, 0.075)], 0.035)


def chromed(width, height, at, slant=0.05, radius=0.035):
    """A grille with a chrome frame."""
    return (bar(width + 0.05, height + 0.045, slant, radius), at, 0, CHROME), (bar(width, height, slant, radius), at, 0.035, 0, 4)


SEDAN = Car(
    Form(front=[(0.15, 2.12), (0.30, 2.21), (0.52, 2.25), (0.70, 2.21), (0.92, 2.03)],
         rear=[(0.15, -2.18), (0.35, -2.29), (0.65, -2.32), (0.98, -2.27), (1.3, -2.10)],
         top=[(-2.35, 0.985), (-1.75, 0.985), (-1.2, 0.93), (0, 0.895), (1.05, 0.915), (1.9, 0.78), (2.2, 0.70)],
         width=[(0.15, 0.83), (0.30, 0.88), (0.60, 0.90), (0.69, 0.89), (0.93, 0.84)],
         screen=((1.14, 0.915), (0.28, 1.365)), back=((-1.00, 1.365), (-1.78, 0.985)),
         roof=[(-1.3, 1.34), (-0.75, 1.425), (0.0, 1.445), (0.5, 1.36)], cabin=(0.79, 0.585), axle=1.39, wheel=0.34, narrow=0.06),
    color="#3f6ea8", head=Lamp(ALMOND, 0.62, 0.69, 30,
                               eyes((0.09, 0.008), (-0.03, 0.0), radius=0.038, blinker=(0.16, 0.0, 0.215, 0.045))),
    tail=Lamp(softened([(-0.20, -0.06), (0.16, -0.075), (0.17, 0.08), (-0.19, 0.065)], 0.03), 0.66, 0.86, 30,
              wide(0.30, 0.115, -0.015)),
    doors=(1.02, -0.10, -1.06), windows=(0.98, -0.10, -1.10), pillars=(0.05, 0.10), top=0.10, seats=(0.02, -0.86),
    marks=(*chromed(0.66, 0.13, 0.60)[:1], *apron(1.2, 0.15)),
    openings=(chromed(0.66, 0.13, 0.60)[1], (bar(1.2, 0.09, 0.06, 0.03), 0.36, 0.05, 0)),
    lid=softened([(-0.50, 0.60), (0.50, 0.60), (0.56, 0.93), (-0.56, 0.93)], 0.05), plates=(0.46, 0.74), rims="Twin")

ESTATE = replace(
    SEDAN, form=replace(
        SEDAN.form, top=[(-2.35, 0.95), (0, 0.895), (1.05, 0.915), (1.9, 0.78), (2.2, 0.70)],
        rear=[(0.15, -2.20), (0.35, -2.31), (0.65, -2.34), (0.95, -2.29), (1.45, -1.98)],
        back=((-1.86, 1.39), (-2.27, 0.95)), roof=[(-2.0, 1.38), (-1.2, 1.455), (0.0, 1.46), (0.5, 1.37)], narrow=0.03),
    color="#2f7f74", windows=(0.98, -0.10, -1.06, -1.82), pillars=(0.05, 0.13), rims="Star", near=hatch, rear_window=0.05,
    tail=Lamp(softened([(-0.13, -0.13), (0.14, -0.15), (0.15, 0.15), (-0.05, 0.15)], 0.04), 0.67, 0.90, 32,
              stacked(0.17, 0.25, 0.025)),
    lid=softened([(-0.55, 0.52), (0.55, 0.52), (0.60, 0.92), (-0.60, 0.92)], 0.06),
    extra=lambda car, skin: roof_rails(skin, 0.555, 0.15, -1.72))

CITY = Car(
    Form(front=[(0.15, 1.60), (0.30, 1.69), (0.55, 1.73), (0.76, 1.68), (1.0, 1.47)],
         rear=[(0.15, -1.58), (0.35, -1.68), (0.65, -1.69), (0.95, -1.63), (1.5, -1.38)],
         top=[(-1.7, 0.98), (0, 0.93), (0.85, 0.96), (1.4, 0.85), (1.7, 0.74)],
         width=[(0.15, 0.76), (0.30, 0.80), (0.60, 0.82), (0.72, 0.81), (1.0, 0.765)],
         screen=((1.00, 0.96), (0.42, 1.44)), back=((-1.28, 1.44), (-1.60, 0.98)),
         roof=[(-1.45, 1.42), (-0.7, 1.52), (0.1, 1.525), (0.6, 1.43)], cabin=(0.735, 0.585), axle=1.16, wheel=0.305, flare=0.025,
         sweep=(0.20, 0.13), corner=(0.30, 0.26), soft=0.15),
    color="#f2c230", head=Lamp(circle(0.110, 20), 0.52, 0.695, 22, round_eye(0.072, (-0.035, -0.103, 0.035, -0.084))),
    tail=Lamp(circle(0.10, 20), 0.58, 0.84, 28,
              [("TailLamp", shifted(circle(0.085, 18), 0, 0), paint("#c8322c", "Lamp")),
               ("BrakeLamp", circle(0.058, 16), RED_DARK),
                                                  ("BlinkerBack", rectangle(-0.045, 0.008, 0.045, 0.035), AMBER),
                                                  ("ReverseLamp", rectangle(-0.04, -0.035, 0.04, -0.010), LENS)]),
    doors=(0.87, -0.30), windows=(0.84, -0.32, -1.20), pillars=(0.055, 0.14), seats=(0.0, -0.72), track=0.70, tyre=0.18,
    driver=-0.33, rims="Classic",
    openings=((bar(0.80, 0.12, 0.06, 0.04), 0.37, 0.04, 0),),
    marks=((bar(0.50, 0.022, 0, 0.008), 0.60, 0, CHROME), *apron(0.95, 0.14)),
    plates=(0.47, 0.62), bonnet=(0.58, 0.25), lid=softened([(-0.46, 0.48), (0.46, 0.48), (0.50, 0.93), (-0.50, 0.93)], 0.07),
    near=hatch, rear_window=0.05, pipes=(0.42,))

SUV = Car(
    Form(front=[(0.2, 2.03), (0.40, 2.12), (0.75, 2.17), (0.95, 2.13), (1.15, 1.98)],
         rear=[(0.2, -2.05), (0.42, -2.16), (0.8, -2.18), (1.1, -2.13), (1.7, -1.86)],
         top=[(-2.2, 1.14), (0, 1.09), (1.1, 1.12), (1.85, 1.02), (2.15, 0.94)],
         width=[(0.2, 0.87), (0.42, 0.93), (0.78, 0.95), (0.88, 0.935), (1.15, 0.89)],
         screen=((1.16, 1.12), (0.50, 1.62)), back=((-1.75, 1.64), (-2.10, 1.14)),
         roof=[(-1.95, 1.61), (-1.1, 1.70), (0.1, 1.71), (0.7, 1.61)], cabin=(0.845, 0.665), axle=1.36, wheel=0.385, arch=0.06,
         flare=0.03, clear=0.27),
    color="#4f8a6b", trim=0.45, sill=0.43, cladding=0.055,
    head=Lamp(BLOCK, 0.66, 0.89, 26, eyes((0.06, 0.0), (-0.07, 0.0), radius=0.048, blinker=(0.125, -0.05, 0.165, 0.05))),
    tail=Lamp(softened([(-0.10, -0.17), (0.13, -0.18), (0.13, 0.17), (-0.06, 0.16)], 0.04), 0.73, 1.03, 32,
              stacked(0.17, 0.30, 0.02)),
    doors=(1.02, -0.06, -1.02), windows=(0.97, -0.06, -1.06, -1.70), top=0.125, seats=(0.12, -0.78), floor=0.42, track=0.80,
    tyre=0.245, rims="Star",
    openings=((bar(0.78, 0.20, 0.05, 0.04), 0.87, 0.04, 0, 4), (bar(1.05, 0.13, 0.07, 0.03), 0.55, 0.05, 0)),
    marks=((bar(0.84, 0.25, 0.05, 0.05), 0.87, 0, CHROME), *apron(1.2, 0.17, 0.50)), plates=(0.66, 0.82),
    lid=softened([(-0.60, 0.66), (0.60, 0.66), (0.65, 1.11), (-0.65, 1.11)], 0.06), near=hatch, rear_window=0.05,
    extra=lambda car, skin: roof_rails(skin, 0.62, 0.25, -1.62))

COUPE = Car(
    Form(front=[(0.15, 2.10), (0.28, 2.20), (0.46, 2.25), (0.62, 2.20), (0.85, 1.92)],
         rear=[(0.15, -2.05), (0.35, -2.17), (0.65, -2.19), (0.93, -2.13), (1.2, -1.95)],
         top=[(-2.25, 0.95), (-1.6, 0.925), (0, 0.84), (0.95, 0.855), (1.75, 0.74), (2.2, 0.61)],
         width=[(0.12, 0.85), (0.28, 0.90), (0.55, 0.925), (0.64, 0.91), (0.90, 0.85)],
         screen=((1.00, 0.855), (0.10, 1.25)), back=((-0.80, 1.25), (-1.85, 0.935)),
         roof=[(-1.1, 1.22), (-0.6, 1.29), (-0.1, 1.305), (0.4, 1.22)], cabin=(0.765, 0.55), axle=1.34, wheel=0.345, arch=0.035,
         flare=0.04, clear=0.15, narrow=0.12),
    color="#d23b2e", trim=0.20, sill=0.23,
    head=Lamp(softened([(-0.26, -0.030), (0.08, -0.045), (0.27, 0.025), (0.27, 0.075), (0.0, 0.045), (-0.26, 0.005)], 0.02), 0.60,
              0.60, 32,
                                                eyes((0.08, 0.006), (-0.04, 0.0), radius=0.032,
                                                     blinker=(0.16, 0.02, 0.225, 0.045))),
    tail=Lamp(softened([(-0.26, -0.045), (0.17, -0.055), (0.18, 0.055), (-0.25, 0.045)], 0.02), 0.62, 0.81, 28,
              wide(0.38, 0.085, -0.035)),
    doors=(0.88, -0.42), windows=(0.86, -0.44, -1.25), pillars=(0.045, 0.085), top=0.085, seats=(-0.12, -0.82), floor=0.20,
    track=0.785, tyre=0.25, rims="Sport",
    openings=((bar(0.95, 0.13, -0.08, 0.04), 0.37, 0.06, 0),), marks=(*apron(1.25, 0.17, 0.30),), plates=(0.50, 0.62),
    pipes=(0.50, -0.50), dash=0.46)

SPORTS = Car(
    Form(front=[(0.12, 2.08), (0.24, 2.18), (0.40, 2.21), (0.56, 2.12), (0.74, 1.80)],
         rear=[(0.15, -1.98), (0.35, -2.12), (0.65, -2.15), (0.90, -2.10), (1.1, -2.0)],
         top=[(-2.2, 0.93), (-1.4, 0.90), (0, 0.80), (0.95, 0.79), (1.5, 0.73), (2.2, 0.56)],
         width=[(0.12, 0.90), (0.26, 0.945), (0.52, 0.965), (0.62, 0.945), (0.88, 0.87)],
         screen=((1.16, 0.79), (0.16, 1.135)), back=((-0.62, 1.13), (-1.50, 0.89)),
         roof=[(-0.9, 1.11), (-0.40, 1.175), (0.0, 1.18), (0.4, 1.11)], cabin=(0.75, 0.54), axle=1.33, wheel=0.34, arch=0.03,
         flare=0.055, clear=0.12, narrow=0.16,
         sweep=(0.26, 0.10), corner=(0.26, 0.16), soft=0.14, bow=(0.22, 0.14), crown=(-0.045, 0.05)),
    color="#f08a24", trim=0.17, sill=0.20,
    head=Lamp(softened([(-0.20, -0.045), (0.08, -0.050), (0.24, 0.030), (0.23, 0.075), (0.04, 0.045), (-0.20, -0.01)], 0.02),
              0.64, 0.545, 36,
                                                eyes((0.08, 0.002), (-0.03, -0.016), radius=0.030,
                                                     blinker=(0.14, 0.020, 0.195, 0.042))),
    tail=Lamp(bar(0.56, 0.075, 0.01, 0.02), 0.56, 0.79, 20, wide(0.48, 0.065)),
    doors=(0.96, -0.32), windows=(0.92, -0.34), pillars=(0.05, 0.07), top=0.08, seats=(-0.10,), floor=0.17, track=0.815,
    tyre=0.275, rims="Sport",
    openings=((bar(0.52, 0.11, 0.05, 0.03), 0.27, 0.07, 0), (shifted(bar(0.34, 0.12, 0.04, 0.03), 0.60), 0.29, 0.07, 0),
              (bar(1.15, 0.10, 0.03, 0.03), 0.62, 0.05, 180),
              (softened([(-0.52, -0.10), (-0.86, -0.03), (-0.86, 0.10), (-0.60, 0.06)], 0.03), 0.62, 0.06, 90)),
    marks=((bar(1.35, 0.20, 0.06, 0.04), 0.33, 180, TRIM),), plates=(0.30, 0.48), rear_window=-0.035, pipes=(0.16, -0.16),
    dash=0.62, bonnet=(0.60, 0.40), extra=lambda car, skin: wing(skin))

CLASSIC = Car(
    Form(front=[(0.2, 1.96), (0.35, 2.02), (0.60, 2.04), (0.80, 2.01), (1.0, 1.86)],
         rear=[(0.2, -2.00), (0.35, -2.08), (0.62, -2.12), (0.86, -2.10), (1.0, -2.05)],
         top=[(-2.15, 0.90), (-1.6, 0.94), (-1.0, 0.94), (0.9, 0.955), (1.6, 0.92), (2.05, 0.84)],
         width=[(0.2, 0.74), (0.34, 0.785), (0.60, 0.80), (0.74, 0.795), (0.80, 0.775), (0.98, 0.74)],
         screen=((0.86, 0.955), (0.42, 1.36)), back=((-0.96, 1.36), (-1.42, 0.94)),
         roof=[(-1.1, 1.36), (-0.6, 1.435), (0.1, 1.44), (0.5, 1.37)], cabin=(0.70, 0.565), axle=1.26, wheel=0.32, arch=0.04,
         flare=0.012, clear=0.22,
         sweep=(0.07, 0.07), corner=(0.14, 0.16), edge=0.09, soft=0.10, bow=(0.10, 0.10)),
    color="#7fb7ad", trim=0.24, sill=0.30,
    head=Lamp(circle(0.105, 22), 0.56, 0.73, 6, round_eye(0.080, (-0.035, -0.098, 0.035, -0.085))),
    tail=Lamp(bar(0.11, 0.26, 0, 0.04), 0.62, 0.70, 10, stacked(0.08, 0.24)),
    doors=(0.78, -0.16, -0.98), windows=(0.78, -0.16, -1.12), pillars=(0.02, 0.06), top=0.075, seats=(0.0, -0.80), track=0.68,
    tyre=0.165, driver=-0.33, rims="Classic",
    openings=((bar(0.66, 0.17, 0.02, 0.05), 0.72, 0.03, 0, 6),), marks=((bar(0.71, 0.22, 0.02, 0.06), 0.72, 0, CHROME),),
    plates=(0.525, 0.66), dash=0.30,
    bonnet=(0.56, 0.16), pipes=(0.40,), extra=lambda car, skin: chrome_bumpers(car, skin))

PICKUP = Car(
    Form(front=[(0.25, 2.42), (0.45, 2.50), (0.80, 2.54), (1.0, 2.50), (1.2, 2.38)],
         rear=[(0.2, -2.58), (0.45, -2.62), (0.8, -2.63), (1.1, -2.62), (1.3, -2.60)],
         top=[(-2.7, 1.10), (-0.6, 1.10), (1.3, 1.14), (2.15, 1.07), (2.5, 1.00)],
         width=[(0.25, 0.88), (0.45, 0.945), (0.80, 0.96), (0.90, 0.945), (1.15, 0.90)],
         screen=((1.42, 1.14), (0.80, 1.66)), back=((-0.62, 1.66), (-0.76, 1.10)),
         roof=[(-0.8, 1.66), (-0.2, 1.75), (0.4, 1.755), (0.9, 1.66)], cabin=(0.855, 0.685), axle=1.62, wheel=0.40, arch=0.06,
         flare=0.03, clear=0.31,
         sweep=(0.14, 0.03), corner=(0.22, 0.08), soft=0.11, narrow=0.0),
    color="#b4472f", trim=0.46, sill=0.45, cladding=0.05,
    head=Lamp(BLOCK, 0.68, 0.92, 24, eyes((0.06, 0.0), (-0.07, 0.0), radius=0.048, blinker=(0.125, -0.05, 0.165, 0.05))),
    tail=Lamp(bar(0.15, 0.34, 0, 0.03), 0.82, 0.92, 12, stacked(0.10, 0.30)), doors=(1.28, 0.22, -0.66),
    windows=(1.22, 0.22, -0.62), pillars=(0.055, 0.07), top=0.12,
    seats=(0.44, -0.32), floor=0.44, track=0.82, tyre=0.25, rims="Star", bed=(-0.86, -2.50, 0.76, 0.44),
    openings=((bar(0.84, 0.22, 0.03, 0.03), 0.89, 0.04, 0, 3), (bar(1.1, 0.13, 0.05, 0.03), 0.58, 0.05, 0)),
    marks=((bar(0.91, 0.28, 0.03, 0.04), 0.89, 0, CHROME), *apron(1.5, 0.13, 0.52)),
    lid=softened([(-0.70, 0.62), (0.70, 0.62), (0.70, 1.06), (-0.70, 1.06)], 0.03), plates=(0.68, 0.54))

VAN = Car(
    Form(front=[(0.2, 2.36), (0.40, 2.44), (0.75, 2.47), (1.0, 2.38), (1.2, 2.24)],
         rear=[(0.2, -2.46), (0.45, -2.50), (0.8, -2.51), (1.4, -2.50), (2.0, -2.47)],
         top=[(-2.6, 1.20), (1.6, 1.18), (2.1, 1.13), (2.5, 0.98)],
         width=[(0.2, 0.88), (0.42, 0.94), (0.80, 0.955), (0.90, 0.945), (1.20, 0.92)],
         screen=((2.02, 1.17), (1.22, 1.88)), back=((-2.42, 1.92), (-2.48, 1.20)),
         roof=[(-2.6, 1.96), (-1.2, 2.0), (0.6, 1.99), (1.4, 1.87)], cabin=(0.90, 0.80), axle=1.52, wheel=0.35, arch=0.05,
         clear=0.24,
         sweep=(0.16, 0.03), corner=(0.26, 0.08), soft=0.13, narrow=0.0, edge=0.07),
    color="#f4f1ea", trim=0.38, sill=0.40,
    head=Lamp(softened([(-0.16, -0.08), (0.15, -0.09), (0.19, 0.13), (-0.04, 0.10)], 0.04), 0.68, 0.90, 32,
                                                eyes((0.06, 0.0), (-0.06, -0.02), radius=0.042,
                                                     blinker=(0.06, 0.060, 0.15, 0.090))),
    tail=Lamp(bar(0.13, 0.46, 0, 0.03), 0.83, 1.02, 12, stacked(0.09, 0.42)), doors=(1.86, 0.72), windows=(1.80, 0.72),
    pillars=(0.10, 0.1), top=0.20, rear_glass=PANE_DARK,
    seats=(0.98,), floor=0.42, track=0.80, rims="Heavy",
    openings=((bar(0.90, 0.13, 0.05, 0.03), 0.74, 0.04, 0, 2), (bar(1.15, 0.10, 0.07, 0.03), 0.46, 0.04, 0)),
    marks=(*apron(1.5, 0.13, 0.40), (rectangle(-0.004, 0.48, 0.004, 1.28), 0, 180, SEAM),
           (rectangle(-0.454, 0.42, -0.446, 1.80), 0, 90, SEAM),
           (rectangle(-1.95, 1.10, -0.454, 1.115), 0, 90, SEAM)), plates=(0.59, 0.72), high=True, bonnet=(0.62, 0.22), dash=0.62)

BUS = Car(
    Form(front=[(0.3, 4.98), (0.5, 5.06), (0.9, 5.10), (1.6, 5.06), (3.0, 4.86)],
         rear=[(0.3, -5.12), (0.6, -5.20), (1.2, -5.22), (2.0, -5.20), (3.0, -5.12)],
         top=[(-5.3, 1.22), (5.2, 1.22)], width=[(0.3, 1.18), (0.5, 1.24), (0.9, 1.26), (1.5, 1.26), (3, 1.26)],
         screen=((5.01, 1.20), (4.87, 2.80)), back=((-5.12, 2.80), (-5.20, 1.6)), roof=[(-5.3, 3.02), (0, 3.04), (5.2, 3.02)],
         cabin=(1.255, 1.21),
         axle=2.75, wheel=0.48, arch=0.06, flare=0, clear=0.30, sweep=(0.16, 0.06), corner=(0.30, 0.18), edge=0.03, soft=0.16,
         bow=(0.11, 0.03), narrow=0),
    color="#e9a23b", trim=0.42, sill=0.36,
    head=Lamp(BLOCK, 0.95, 0.80, 14, eyes((0.06, 0.0), (-0.07, 0.0), radius=0.052, blinker=(0.125, -0.05, 0.165, 0.05))),
    tail=Lamp(bar(0.15, 0.46, 0, 0.03), 1.06, 0.95, 8, stacked(0.11, 0.42)), doors=(4.66, 4.06, 3.46), windows=(3.38, -4.6),
    top=0.32,
    pillars=(0.0, 0.0), seats=(4.05, 2.3, 1.3, 0.3, -0.7, -1.7, -2.7, -3.7), floor=0.60, track=1.06, tyre=0.30, rims="Heavy",
    step=0.075, high=True, driver=-0.70,
    openings=((bar(1.5, 0.14, 0.05, 0.03), 0.50, 0.04, 0),), marks=((bar(1.6, 0.26), 2.66, 0, BLACK),), plates=(0.70, 0.72),
    pipes=(0.85,), dash=0.55, bonnet=None, extra=lambda car, skin: bus_details(skin), bus=True)

TRUCK = Car(
    Form(front=[(0.4, 3.26), (0.6, 3.33), (1.0, 3.36), (1.6, 3.32), (2.6, 3.12)],
         rear=[(0.4, 1.40), (1.0, 1.40), (2.6, 1.42)], top=[(1.0, 1.36), (3.4, 1.36)],
         width=[(0.4, 1.08), (0.6, 1.14), (1.0, 1.16), (1.4, 1.16), (2.6, 1.16)],
         screen=((3.25, 1.36), (3.08, 2.46)), back=((1.46, 2.46), (1.40, 1.5)), roof=[(1.2, 2.60), (2.4, 2.64), (3.4, 2.56)],
         cabin=(1.15, 1.08),
         axle=2.10, wheel=0.47, arch=0.07, flare=0, clear=0.40, sweep=(0.16, 0.03), corner=(0.28, 0.08), edge=0.03, soft=0.16,
         bow=(0.12, 0.0), narrow=0),
    color="#3d7fb8", trim=0.62, sill=0.80,
    head=Lamp(BLOCK, 0.88, 0.80, 16, eyes((0.06, 0.0), (-0.07, 0.0), radius=0.052, blinker=(0.125, -0.05, 0.165, 0.05))),
    tail=None, load=LOAD, board=((0.85, -3.91, 0.80), [(n, o, g) for n, o, g in wide(0.30, 0.11)]), doors=(2.98, 1.66),
    windows=(2.95, 1.72), top=0.30, pillars=(0.0, 0.0), seats=(2.05,), floor=0.95, track=0.99, tyre=0.30, rims="Heavy", step=0.05,
    high=True, driver=-0.55,
    openings=((bar(1.3, 0.22, 0.05, 0.04), 1.08, 0.04, 0, 3), (bar(1.3, 0.10, 0.05, 0.03), 0.66, 0.04, 0)), plates=(0.52, 0.62),
    pipes=(), dash=0.62, bonnet=None,
    extra=lambda car, skin: cargo_box())


CHECKS = tuple((shifted(rectangle(0, 0, 0.11, 0.055), -1.0 + 0.22 * i + 0.11 * row, 0), 0.60 + 0.055 * row, 90,
                BLACK) for i in range(9) for row in (0, 1))
BAND = (rectangle(-1.02, -0.10, 1.00, 0.10), 0.66, 90, paint("#1f4f9e", "Paint"))
TAXI = replace(SEDAN, color="#f8c537", extra=taxi, marks=(*SEDAN.marks, *CHECKS), rims="Classic")
POLICE = replace(SEDAN, color="#f4f4f2", extra=police, marks=(*SEDAN.marks, BAND), sign=("POLICE", 0.13, WHITE), rims="Classic")

CARS = {"Hatchback": HATCHBACK, "Sedan": SEDAN, "Estate": ESTATE, "CityCar": CITY, "Suv": SUV, "Coupe": COUPE,
        "SportsCar": SPORTS, "Classic": CLASSIC,
        "Pickup": PICKUP, "Van": VAN, "Bus": BUS, "Truck": TRUCK, "Taxi": TAXI, "Police": POLICE}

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
