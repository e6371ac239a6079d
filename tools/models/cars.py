"""The cars. Build them all, or some: taskset -c 0 blender -b -P tools/models/cars.py -- Hatchback
On one core the same script makes the same files; on several, Blender leaves out other triangles each time.

A new car is a form, two lamps and a few heights below; car_skin.py and car_build.py do the rest. assets/resources/README.md
names the parts and materials that all of them have. Models/Traffic holds plainer copies, without doors and interior.
"""
import os
import sys
from dataclasses import replace
from math import cos, pi, radians, sin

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
    shape.add(on_rear(box((0.30, 0.03, 0.018), REFLECTOR), 0, high - 0.022))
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
    rear_window=0.05, pipe_height=0.30)

def roof_rails(skin, x, start, end):
    tree = skin.tree()
    path = [(x, y, tree.ray_cast(Vector((x, y, 5)), Vector((0, 0, -1)))[0].z + rise) for y, rise in
            ((start, 0.012), (start - 0.10, 0.042), ((start + end) / 2, 0.045), (end + 0.10, 0.042), (end, 0.012))]
    return tube(path, 0.015, TRIM, 6).both_sides()


def shell_wing(skin, y, half, rise, chord=0.26, tip=0.0):
    """A spoiler that grows out of the flanks and runs across the tail in one piece."""
    foot = skin.tree().ray_cast(Vector((half, y, 5)), Vector((0, 0, -1)))[0].z - 0.03
    path = [Vector((half * sin(radians(a)), 0, foot + rise * min(1, 1.9 * cos(radians(a))))) for a in range(-90, 91, 10)]
    rings = []
    for i, p in enumerate(path):
        way = (path[min(i + 1, len(path) - 1)] - path[max(i - 1, 0)]).normalized()
        up = Vector((-way.z, 0, way.x))
        rings.append([tuple(p + up * t + Vector((0, y + s * chord / 2, tip * (s < 0)))) for s, t in
                      ((-1, -0.004), (0.2, -0.014), (1, -0.006), (1, 0.006), (0.2, 0.020), (-1, 0.012))])
    return loft(rings, BODY)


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


def bus_posts(skin):
    """Between the windows."""
    strip_ = drawing([([(-0.045, -0.74), (0.045, -0.74), (0.045, 0), (0.045, 0.72), (-0.045, 0.72), (-0.045, 0)], TRIM)])
    shape = Shape()
    for y in (2.05, 0.72, -0.61, -1.94, -3.27):
        shape.add(laid(skin, strip_, (1, y, 1.97), 90, 0.008).both_sides())
    return shape


def bus_details(skin):
    """With where it goes."""
    return bus_posts(skin).add(laid(skin, flat_lettering("5  CITY", 0.15, paint("#ffc04d", "NightSign")), (0, 5, 2.585), 0, 0.05))


def child(x, size):
    """On foot, its satchel on its back: the feet stand at 0."""
    figure = [(-0.16, 0), (-0.05, 0), (0.02, 0.26), (0.13, 0), (0.24, 0), (0.12, 0.42), (0.12, 0.50), (0.26, 0.42), (0.30, 0.49), (0.12, 0.70),
              (-0.08, 0.70), (-0.20, 0.66), (-0.22, 0.44), (-0.08, 0.38)]
    return [([(x + px * size, pz * size) for px, pz in outline], BLACK) for outline in (figure, shifted(circle(0.12, 12), 0.03, 0.85))]


def school_bus(car, skin):
    """Says what it is on all sides, and on its roof for who drives behind it."""
    shape = bus_posts(skin)
    for words, height, at, turn in (("SCHOOL BUS", 0.40, (1, 0, 0.60), 90), ("SCHOOL BUS", 0.40, (-1, 0, 0.60), -90),
                                    ("SCHOOL BUS", 0.18, (0, 5, 2.585), 0), ("SCHOOL BUS", 0.22, (0, -5, 1.22), 180),
                                    ("SCHOOL", 0.54, (0, -2.5, 3), "top"), ("BUS", 0.54, (0, -3.4, 3), "top")):
        shape.add(laid(skin, flat_lettering(words, height, BLACK), at, turn, 0.012 if turn == 0 else 0.004))
    sign = drawing([(softened(rectangle(-0.42, -0.09, 0.42, 0.70), 0.05), BLACK), (softened(rectangle(-0.39, -0.06, 0.39, 0.67), 0.04), ORANGE),
                    *child(-0.17, 0.60), *child(0.17, 0.48)])
    return shape.add(laid(skin, sign, (0, -5, 1.80), 180, 0.015))


LOAD = (2.42, 5.2, 2.35), (0, -1.32, 1.08)


def cargo_box():
    """The load of a truck, on its frame."""
    shape = box(LOAD[0], WHITE, bevel=0.05, segments=2).moved(LOAD[1])
    shape.add(box((0.95, 6.2, 0.22), IRON), at=(0, -0.80, 0.78))
    for x in (-1, 1):
        shape.add(box((0.02, 5.0, 0.5), BODY), at=(x * 1.212, -1.32, 1.9))
        shape.add(box((0.30, 1.5, 0.42), IRON, bevel=0.03), at=(x * 0.95, 0.10, 0.55))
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
    end = skin.tree().ray_cast(Vector((0, -9, car.plates[1])), Vector((0, 1, 0)))[0].y
    holder = box((0.47, 0.07, 0.09), TRIM).moved((0, end + 0.031, car.plates[1] - 0.045))  # the tail is round behind its plate
    return sign.moved((0, -0.15, 1.43)).add(holder)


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
    lid=softened([(-0.50, 0.60), (0.50, 0.60), (0.56, 0.93), (-0.56, 0.93)], 0.05), plates=(0.46, 0.74), rims="Twin",
    pipe_height=0.30)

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
    driver=-0.33, veneer=CREAM, rims="Classic",
    openings=((bar(0.80, 0.12, 0.06, 0.04), 0.37, 0.04, 0),),
    marks=((bar(0.50, 0.022, 0, 0.008), 0.60, 0, CHROME), *apron(0.95, 0.14)),
    plates=(0.47, 0.62), bonnet=(0.58, 0.25), lid=softened([(-0.46, 0.48), (0.46, 0.48), (0.50, 0.93), (-0.50, 0.93)], 0.07),
    near=hatch, rear_window=0.05, pipes=(0.42,), pipe_height=0.30)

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
    pipe_height=0.45, extra=lambda car, skin: roof_rails(skin, 0.62, 0.25, -1.62))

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
    track=0.785, tyre=0.25, veneer=WALNUT, rims="Sport",
    openings=((bar(0.95, 0.13, -0.08, 0.04), 0.34, 0.06, 0),), marks=(*apron(1.25, 0.17, 0.30),), plates=(0.47, 0.62),
    pipes=(0.50, -0.50), pipe_height=0.27, dash=0.46)

SPORTS = Car(
    Form(front=[(0.12, 2.08), (0.24, 2.18), (0.40, 2.21), (0.56, 2.12), (0.74, 1.80)],
         rear=[(0.15, -1.98), (0.35, -2.12), (0.65, -2.15), (0.90, -2.10), (1.1, -2.0)],
         top=[(-2.2, 0.93), (-1.4, 0.90), (0, 0.80), (0.95, 0.79), (1.5, 0.73), (2.2, 0.56)],
         width=[(0.12, 0.90), (0.26, 0.945), (0.52, 0.965), (0.62, 0.945), (0.88, 0.87)],
         screen=((1.16, 0.79), (0.16, 1.135)), back=((-0.62, 1.13), (-1.50, 0.89)),
         roof=[(-0.9, 1.11), (-0.40, 1.175), (0.0, 1.18), (0.4, 1.11)], cabin=(0.75, 0.54), axle=1.33, wheel=0.34, arch=0.03,
         flare=0.055, fade=0.14, clear=0.12, narrow=0.16,
         sweep=(0.26, 0.10), corner=(0.26, 0.16), soft=0.14, bow=(0.22, 0.14), crown=(-0.045, 0.05)),
    color="#f08a24", trim=0.17, sill=0.20,
    head=Lamp(softened([(-0.20, -0.045), (0.08, -0.050), (0.24, 0.030), (0.23, 0.075), (0.04, 0.045), (-0.20, -0.01)], 0.02),
              0.64, 0.545, 36,
                                                eyes((0.08, 0.002), (-0.03, -0.016), radius=0.030,
                                                     blinker=(0.14, 0.020, 0.195, 0.042))),
    tail=Lamp(bar(0.56, 0.075, 0.01, 0.02), 0.56, 0.79, 20, wide(0.48, 0.065)),
    doors=(0.96, -0.30), windows=(0.92, -0.36), brow=-0.015, pillars=(0.03, 0.07), top=0.08, seats=(-0.10,), floor=0.17, driver=-0.30, track=0.815,
    tyre=0.275, veneer=SCARLET, rims="Sport",
    openings=((bar(0.52, 0.11, 0.05, 0.03), 0.27, 0.07, 0), (shifted(bar(0.34, 0.12, 0.04, 0.03), 0.60), 0.29, 0.07, 0),
              (bar(1.15, 0.10, 0.03, 0.03), 0.62, 0.05, 180),
              (softened([(-0.52, -0.10), (-0.86, -0.03), (-0.86, 0.10), (-0.60, 0.06)], 0.03), 0.62, 0.06, 90)),
    marks=((bar(1.35, 0.20, 0.06, 0.04), 0.33, 180, TRIM),), plates=(0.30, 0.48), rear_window=-0.035, pipes=(0.16, -0.16), pipe_height=0.30,
    dash=0.62, bonnet=(0.60, 0.40), wing=lambda car, skin: shell_wing(skin, -1.98, 0.80, 0.15, 0.24, 0.025))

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
    doors=(0.75, -0.16, -0.98), windows=(0.78, -0.16, -1.12), brow=-0.02, pillars=(0.02, 0.06), top=0.075, seats=(0.0, -0.80), track=0.68,
    tyre=0.165, driver=-0.33, veneer=WALNUT, rims="Classic",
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

# Only in traffic.
SCHOOL_BUS = replace(
    BUS, color="#ffc21a", extra=school_bus,
    marks=((bar(1.7, 0.27), 2.66, 0, BODY), *((rectangle(-5.3, -0.03, 5.2, 0.03), z, 90, BLACK) for z in (0.50, 1.12))))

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
    pipes=(), dash=0.62, bonnet=None, twins=True,
    extra=lambda car, skin: cargo_box(),
    slogans=("FRESH & FAST", "DOOR TO DOOR", "DEEP FROZEN", "OVERNIGHT"))


def dots(count, size=0.030, gap=0.075, low=(-0.16, -0.052, 0.19, -0.040)):
    """Small square headlights in a row, and a thin indicator below."""
    places = [(0.11 - i * gap, 0.004 - i * 0.004) for i in range(count)]
    squares = [(("LowBeam", "HighBeam")[i > 0], softened(rectangle(x - size, y - size * 0.8, x + size, y + size * 0.8), 0.008), LENS)
               for i, (x, y) in enumerate(places)]
    return squares + [("BlinkerFront", rectangle(*low), AMBER)]


def light_bar(width, height, out=0.5):
    """One half of a tail light that runs across the whole car."""
    x0, x1, h = -width * (1 - out), width * out, height / 2
    return [("TailLamp", rectangle(x0, -h * 0.9, x1, h * 0.9), paint("#c8322c", "Lamp")),
            ("BrakeLamp", rectangle(x0, -h * 0.9, x0 + width * 0.55, h * 0.1), RED_DARK),
            ("BlinkerBack", rectangle(x1 - width * 0.22, -h * 0.9, x1, h * 0.1), AMBER),
            ("ReverseLamp", rectangle(x0 + width * 0.58, -h * 0.9, x1 - width * 0.25, h * 0.1), LENS)]


HYPERCAR = Car(
    Form(front=[(0.10, 2.20), (0.20, 2.30), (0.34, 2.33), (0.50, 2.26), (0.72, 1.98)],
         rear=[(0.16, -2.04), (0.36, -2.20), (0.62, -2.26), (0.84, -2.22), (1.0, -2.12)],
         top=[(-2.3, 0.90), (-1.45, 0.93), (-0.7, 0.86), (0.1, 0.78), (1.1, 0.77), (1.6, 0.70), (2.34, 0.50)],
         width=[(0.10, 0.93), (0.24, 0.985), (0.48, 0.99), (0.60, 0.965), (0.88, 0.87)],
         screen=((1.28, 0.77), (0.26, 1.09)), back=((-0.50, 1.085), (-1.75, 0.90)),
         roof=[(-1.0, 1.04), (-0.4, 1.125), (0.0, 1.135), (0.5, 1.06)], cabin=(0.73, 0.47), axle=1.34, wheel=0.35, arch=0.026,
         flare=0.07, fade=0.17, clear=0.11, sweep=(0.24, 0.12), corner=(0.24, 0.12), soft=0.13, bow=(0.26, 0.20), crown=(-0.060, 0.05),
         narrow=0.30),
    color="#1fb6c9", trim=0.19, sill=0.22,
    head=Lamp(softened([(-0.19, -0.065), (0.16, -0.060), (0.23, 0.035), (0.18, 0.050), (-0.20, 0.020)], 0.015), 0.66, 0.53, 34,
              dots(4, 0.026, 0.070)),
    tail=Lamp(rectangle(-0.70, -0.030, 0.16, 0.030), 0.70, 0.80, 6, light_bar(0.84, 0.048, 0.18)),
    doors=(1.02, -0.30), windows=(1.00, -0.36), brow=-0.015, pillars=(0.025, 0.07), top=0.08, seats=(-0.04,), floor=0.16, driver=-0.30, track=0.825,
    tyre=0.30, rims="Mesh",
    openings=((shifted(bar(0.42, 0.12, 0.06, 0.03), 0.58), 0.29, 0.08, 0), (bar(1.50, 0.13, 0.05, 0.04), 0.62, 0.07, 180),
              (softened([(-0.46, -0.18), (-0.62, -0.20), (-0.98, 0.10), (-0.94, 0.20), (-0.64, 0.12)], 0.03), 0.62, 0.08, 90)),
    marks=((bar(1.45, 0.24, 0.10, 0.04), 0.34, 180, TRIM),
           (softened([(-0.30, -1.78), (0.30, -1.78), (0.40, -0.72), (-0.40, -0.72)], 0.08), 0, "top", PANE_DARK),
           *((rectangle(-0.36, y, 0.36, y + 0.035), 0, "top", TRIM) for y in (-1.60, -1.38, -1.16, -0.94))),
    plates=(0.30, 0.45), rear_window=-0.04,
    pipes=(0.10, -0.10), pipe_height=0.33, dash=0.72, bonnet=(0.50, 0.55),
    wing=lambda car, skin: shell_wing(skin, -2.10, 0.82, 0.125, 0.30, 0.03))

CONCEPT = Car(
    Form(front=[(0.14, 2.12), (0.26, 2.19), (0.46, 2.22), (0.64, 2.16), (0.86, 1.98)],
         rear=[(0.16, -2.06), (0.36, -2.16), (0.66, -2.20), (0.92, -2.14), (1.2, -1.90)],
         top=[(-2.2, 0.97), (-1.2, 0.92), (0, 0.86), (1.2, 0.87), (1.72, 0.825), (1.95, 0.765), (2.2, 0.62)],
         width=[(0.14, 0.89), (0.28, 0.94), (0.52, 0.955), (0.68, 0.94), (0.97, 0.87)],
         screen=((1.58, 0.85), (0.42, 1.26)), back=((-0.62, 1.28), (-1.95, 0.96)),
         roof=[(-1.2, 1.22), (-0.4, 1.33), (0.0, 1.34), (0.6, 1.26)], cabin=(0.82, 0.58), axle=1.44, wheel=0.38, arch=0.022,
         flare=0.02, clear=0.14, sweep=(0.17, 0.16), corner=(0.22, 0.22), soft=0.12, bow=(0.18, 0.16), crown=(0.0, 0.06),
         narrow=0.16),
    color="#f2f4f3", trim=0.20, sill=0.24,
    head=Lamp(softened([(-0.36, -0.024), (0.20, -0.018), (0.24, 0.030), (-0.36, 0.018)], 0.010), 0.60, 0.62, 24,
              [("LowBeam", rectangle(0.0, -0.012, 0.12, 0.014), LENS), ("HighBeam", rectangle(-0.34, -0.014, -0.02, 0.010), LENS),
               ("BlinkerFront", rectangle(0.14, -0.010, 0.20, 0.016), AMBER)]),
    tail=Lamp(rectangle(-0.66, -0.026, 0.16, 0.026), 0.66, 0.82, 10, light_bar(0.80, 0.042, 0.18)),
    doors=(1.10, -0.34), windows=(1.12, -0.40, -1.30), brow=-0.03, pillars=(0.06, 0.09), top=0.085, seats=(0.0, -0.78), floor=0.22,
    track=0.80, tyre=0.24, rims="Moon",
    openings=((bar(1.05, 0.07, 0.05, 0.03), 0.30, 0.05, 0),), marks=((bar(1.30, 0.16, 0.06, 0.04), 0.34, 180, TRIM),
                                                               (softened(rectangle(-0.47, -0.62, 0.47, 0.34), 0.12), 0, "top", PANE_DARK)),
    plates=(0.44, 0.52), pipes=(), dash=0.90, bonnet=None)


def scoop(skin, x, y, length, width, height):
    """On the bonnet, open to the front."""
    z = skin.tree().ray_cast(Vector((x, y, 5)), Vector((0, 0, -1)))[0].z - 0.03
    shape = box((width, length, height + 0.03), BODY, bevel=0.018, top=(0.86, 0.80), segments=2).moved((x, y, z))
    return shape.add(box((width * 0.80, 0.02, height * 0.62), BLACK, bevel=0.004), at=(x, y + length * 0.452, z + 0.030))


MUSCLE = Car(
    Form(front=[(0.18, 2.28), (0.34, 2.36), (0.56, 2.40), (0.78, 2.42), (0.96, 2.36)],
         rear=[(0.18, -2.22), (0.40, -2.32), (0.68, -2.36), (1.00, -2.34), (1.15, -2.28)],
         top=[(-2.45, 1.03), (-1.9, 1.015), (-1.2, 0.98), (-0.5, 0.915), (0.5, 0.90), (1.4, 0.925), (2.4, 0.87)],
         width=[(0.18, 0.87), (0.32, 0.925), (0.56, 0.950), (0.70, 0.940), (0.98, 0.88)],
         screen=((0.66, 0.91), (0.06, 1.315)), back=((-0.92, 1.32), (-1.92, 1.01)),
         roof=[(-1.3, 1.27), (-0.8, 1.35), (-0.2, 1.36), (0.3, 1.28)], cabin=(0.775, 0.585), axle=1.40, wheel=0.355, arch=0.045,
         flare=0.035, clear=0.17, sweep=(0.05, 0.05), corner=(0.10, 0.10), edge=0.07, soft=0.10, bow=(0.10, 0.08),
         crown=(0.03, 0.05), narrow=0.09),
    color="#e8b21c", trim=0.22, sill=0.26,
    head=Lamp(rectangle(-0.43, -0.085, 0.40, 0.085), 0.43, 0.76, 0,
              [("Lamp", shifted(circle(0.076, 18), 0.29, 0), MIRRORED), ("LowBeam", shifted(circle(0.066, 18), 0.29, 0), LENS),
               ("Lamp", shifted(circle(0.076, 18), 0.11, 0), MIRRORED), ("HighBeam", shifted(circle(0.066, 18), 0.11, 0), LENS),
               ("BlinkerFront", rectangle(0.375, -0.06, 0.395, 0.06), AMBER)]),
    tail=Lamp(rectangle(-0.40, -0.062, 0.36, 0.062), 0.46, 0.83, 0,
              [("TailLamp", rectangle(-0.36, -0.045, -0.16, 0.045), paint("#c8322c", "Lamp")),
               ("BrakeLamp", rectangle(-0.13, -0.045, 0.07, 0.045), RED_DARK),
               ("BlinkerBack", rectangle(0.10, -0.045, 0.22, 0.045), AMBER),
               ("ReverseLamp", rectangle(0.24, -0.045, 0.33, 0.045), LENS)]),
    doors=(0.60, -0.62), windows=(0.58, -0.60, -1.14), pillars=(0.065, 0.10), top=0.085, seats=(-0.30, -1.00), floor=0.24,
    track=0.80, tyre=0.275, veneer=SCARLET, rims="Star", rear_window=-0.02,
    openings=((bar(1.15, 0.10, 0.06, 0.03), 0.44, 0.05, 0),), marks=(*apron(1.5, 0.15, 0.36),), plates=(0.60, 0.62),
    pipes=(0.56, -0.56), pipe_height=0.33, dash=0.36, bonnet=(0.66, 0.12), lid=softened([(-0.62, 0.66), (0.62, 0.66), (0.62, 0.98), (-0.62, 0.98)], 0.04),
    extra=lambda car, skin: scoop(skin, 0, 1.45, 0.62, 0.50, 0.055),
    wing=lambda car, skin: box((1.50, 0.16, 0.05), BODY, bevel=0.012, top=(0.97, 0.5)).moved((0, -2.20, 1.005), (-9, 0, 0)))


def roof_rack(skin, half, front, rear, rise=0.10):
    """A tray of tubes for what doesn't fit inside."""
    tree = skin.tree()
    z = max(tree.ray_cast(Vector((half - 0.06, y, 5)), Vector((0, 0, -1)))[0].z for y in (front, (front + rear) / 2, rear))
    ring = [(x, y + (front + rear) / 2, z + rise) for x, y in rounded(2 * half, front - rear, 0.10)]
    shape = tube(ring + ring[:1], 0.018, TRIM, 6, caps=False)
    count = max(4, int((front - rear) / 0.28))
    for i in range(count + 1):
        y = rear + 0.06 + (front - rear - 0.12) * i / count
        shape.add(box((2 * half, 0.045, 0.018), TRIM), at=(0, y, z + rise * 0.55))
    for y in (front - 0.12, (front + rear) / 2, rear + 0.12):
        shape.add(box((0.03, 0.05, rise + 0.06), TRIM).moved((half - 0.02, y, z - 0.05)).both_sides())
    return shape


def spare_wheel(radius, x, y, z):
    """On the back door, its face to the rear."""
    return plain_wheel(radius, 0.22, 18).moved((x, y, z), -90)


def snorkel():
    """So that the engine breathes in deep water."""
    pipe = tube([(-0.86, 1.05, 1.16), (-0.93, 0.98, 1.28), (-0.93, 0.84, 1.36), (-0.885, 0.60, 1.88), (-0.885, 0.58, 2.06)], 0.036,
                TRIM, 8)
    return pipe.add(box((0.10, 0.13, 0.09), TRIM, bevel=0.02), at=(-0.885, 0.60, 2.04))


OFFROADER = Car(
    Form(front=[(0.44, 1.96), (0.62, 2.01), (0.95, 2.03), (1.18, 2.02), (1.36, 1.97)],
         rear=[(0.44, -1.92), (0.62, -1.96), (1.0, -1.98), (1.5, -1.97), (2.0, -1.94)],
         top=[(-2.1, 1.31), (0, 1.29), (0.95, 1.31), (2.0, 1.27)],
         width=[(0.44, 0.83), (0.60, 0.875), (1.0, 0.89), (1.2, 0.885), (1.36, 0.86)],
         screen=((0.90, 1.30), (0.66, 1.90)), back=((-1.91, 1.92), (-1.97, 1.33)),
         roof=[(-2.1, 1.98), (-1.0, 2.01), (0.2, 2.01), (0.8, 1.96)], cabin=(0.85, 0.775), axle=1.28, wheel=0.47, arch=0.085,
         flare=0.05, clear=0.45, sweep=(0.05, 0.03), corner=(0.10, 0.07), edge=0.05, soft=0.08, bow=(0.04, 0.02), crown=(0.015, 0.03),
         narrow=0),
    color="#7c8f3a", trim=0.56, sill=0.60, cladding=0.075,
    head=Lamp(circle(0.120, 22), 0.62, 1.10, 2, round_eye(0.090, (-0.035, -0.112, 0.035, -0.096))),
    tail=Lamp(bar(0.12, 0.30, 0, 0.02), 0.78, 0.98, 4, stacked(0.085, 0.27)),
    doors=(0.84, -0.08, -0.92), windows=(0.82, -0.08, -0.92, -1.84), pillars=(0.05, 0.06), top=0.15, seats=(-0.06, -0.88),
    floor=0.62, track=0.84, tyre=0.31, veneer=SAND, rims="Propeller",
    openings=(*((shifted(bar(0.055, 0.20, 0, 0.02), x), 1.10, 0.04, 0) for x in (0, 0.10, 0.20, 0.30)),
              (bar(1.0, 0.09, 0.04, 0.03), 0.80, 0.04, 0)),
    marks=(*apron(1.5, 0.12, 0.66),), plates=(0.68, 0.64), dash=0.36, bonnet=(0.68, 0.12), pipes=(0.55,),
    lid=softened([(-0.72, 0.80), (0.72, 0.80), (0.72, 1.28), (-0.72, 1.28)], 0.04),
    extra=lambda car, skin: roof_rack(skin, 0.70, 0.42, -1.75).add(spare_wheel(0.40, 0.16, -2.10, 1.13)).add(snorkel()).add(
        tube([(-0.70, 2.10, 0.62), (-0.66, 2.17, 0.72), (-0.60, 2.17, 0.98), (0.60, 2.17, 0.98), (0.66, 2.17, 0.72),
              (0.70, 2.10, 0.62)], 0.032, TRIM, 8)))


def stretched(car, by, **more):
    """The same car with a longer middle."""
    def out(y):
        return y + (by / 2 if y > 0 else -by / 2 if y < 0 else 0)

    def ends(line):
        return [(z, out(y)) for z, y in line]

    def along(line):
        return [(out(y), z) for y, z in line]
    f = car.form
    form = replace(f, front=ends(f.front), rear=ends(f.rear), top=along(f.top), screen=tuple(along(f.screen)),
                   back=tuple(along(f.back)), roof=along(f.roof), axle=f.axle + by / 2)
    return replace(car, form=form, **more)


def seam(*corners):
    """A gap drawn on the flank, for a door that stays shut."""
    return strip([*corners], 0.008), 0, 90, SEAM


LIMOUSINE = stretched(
    SEDAN, 1.75, color="#20242b", doors=(1.895, 0.80), windows=(1.86, 0.80, 0.06, -0.98, -1.96), seats=(0.88, -0.70, -1.72), rims="Twin",
    veneer=WALNUT,
    marks=(*SEDAN.marks, seam((-0.98, 0.30), (-0.98, 0.93)), seam((-0.98, 0.30), (-1.70, 0.30), (-1.86, 0.62), (-1.97, 0.93)),
           (rectangle(-2.80, -0.008, 2.72, 0.008), 0.47, 90, CHROME)),
    extra=lambda car, skin: tube([(0.80, 2.62, 0.82), (0.80, 2.62, 1.06)], 0.006, CHROME, 6).add(
        box((0.004, 0.16, 0.10), TEAL), at=(0.80, 2.54, 0.96)).both_sides())

MINIBUS = replace(
    VAN, form=replace(
        VAN.form, front=[(0.2, 2.76), (0.40, 2.84), (0.75, 2.87), (1.0, 2.79), (1.2, 2.66)],
        rear=[(0.2, -2.90), (0.45, -2.94), (0.8, -2.95), (1.6, -2.94), (2.6, -2.88)],
        top=[(-3.0, 1.14), (2.0, 1.12), (2.5, 1.10), (2.9, 0.98)], screen=((2.46, 1.12), (1.78, 2.02)), back=((-2.86, 2.26), (-2.94, 1.20)),
        roof=[(-3.0, 2.42), (-1.5, 2.47), (1.2, 2.44), (1.7, 2.28), (2.2, 1.96)], cabin=(0.94, 0.83), axle=1.82, wheel=0.365, soft=0.12,
        width=[(0.2, 0.92), (0.42, 0.98), (0.80, 0.995), (0.95, 0.985), (1.20, 0.955)]),
    color="#f4f1ea", doors=(2.30, 1.20), windows=(2.24, 1.20, 0.12, -0.96, -2.04, -2.80), seats=(1.42, 0.30, -0.62, -1.54, -2.40),
    rear_glass=None, top=0.32, track=0.83, tyre=0.23, rims="Heavy", plates=(0.59, 0.66), step=0.055,
    marks=(*apron(1.6, 0.13, 0.40), seam((0.10, 0.42), (0.10, 1.14)), seam((-0.96, 0.42), (-0.96, 1.14)),
           (rectangle(-2.96, -0.075, 2.62, 0.075), 0.82, 90, paint("#e2603a", "Lamp")),
           (rectangle(-2.96, -0.018, 2.62, 0.018), 0.70, 90, paint("#f2b233", "Lamp"))))


def armour(car, skin):
    """A ram, a rail of lights, a hatch and steps."""
    shape = box((1.55, 0.14, 0.26), TRIM, bevel=0.03).moved((0, 2.66, 0.60))
    shape.add(tube([(0.42, 2.72, 0.70), (0.42, 2.76, 1.20), (-0.42, 2.76, 1.20), (-0.42, 2.72, 0.70)], 0.035, TRIM, 8))
    shape.add(cylinder(0.34, 0.07, BODY, 14, bevel=0.015), at=(0, -0.55, 2.245))
    shape.add(box((1.08, 0.10, 0.075), TRIM, bevel=0.015), at=(0, 0.70, 2.235))
    lights = box((0.16, 0.04, 0.05), paint("#fff2cf", "NightSign")).moved((0.40, 0.76, 2.247))
    lights.add(box((0.16, 0.04, 0.05), paint("#fff2cf", "NightSign")), at=(0.15, 0.76, 2.247))
    lights.add(box((0.20, 1.9, 0.05), TRIM, bevel=0.015), at=(1.08, 0, 0.60))
    return shape.add(lights.both_sides())


ARMOURED = Car(
    Form(front=[(0.46, 2.42), (0.66, 2.60), (0.90, 2.62), (1.10, 2.52), (1.32, 2.30)],
         rear=[(0.46, -2.40), (0.74, -2.58), (1.1, -2.62), (1.7, -2.48), (2.3, -2.34)],
         top=[(-2.7, 1.66), (0, 1.66), (1.20, 1.66), (1.60, 1.46), (2.6, 1.26)],
         width=[(0.46, 0.86), (0.74, 1.00), (1.08, 1.09), (1.12, 1.09), (1.70, 0.96)],
         screen=((1.26, 1.64), (0.86, 2.20)), back=((-2.30, 2.20), (-2.46, 1.72)),
         roof=[(-2.6, 2.24), (-1.2, 2.26), (0.3, 2.26), (1.1, 2.24)], cabin=(0.94, 0.76), axle=1.62, wheel=0.50, arch=0.07, flare=0,
         clear=0.46, sweep=(0.02, 0.02), corner=(0.07, 0.07), edge=0.06, soft=0.07, bow=(0.01, 0.01), crown=(0.0, 0.0), narrow=0, root=0.02),
    color="#55606b", trim=0.58, sill=0.64, cladding=0.05,
    head=Lamp(rectangle(-0.17, -0.055, 0.15, 0.055), 0.76, 1.03, 0,
              eyes((0.055, 0.0), (-0.055, 0.0), radius=0.036, blinker=(0.11, -0.035, 0.14, 0.035))),
    tail=Lamp(bar(0.13, 0.30, 0, 0.01), 0.80, 1.02, 0, stacked(0.09, 0.26)),
    doors=(1.14, 0.20, -0.80), windows=(0.98, 0.24, -0.62), pillars=(0.10, 0.12), top=0.22, rear_glass=PANE_DARK,
    seats=(0.32, -0.62), floor=0.74, track=0.87, tyre=0.33, rims="Heavy",
    openings=((bar(0.86, 0.17, 0.0, 0.01), 1.02, 0.05, 0, 5),), marks=(*apron(1.7, 0.13, 0.68),), plates=(0.76, 0.80), dash=0.36,
    bonnet=(0.74, 0.40), high=True, pipes=(0.62,), step=0.06, extra=armour)


def mudguard(y, radius, x, width, behind, ahead, surface=BODY):
    """A wing of its own over one wheel, which runs out by the places at both ends: (y, z)."""
    arc = [(y + p, radius + q) for p, q in circle(radius + 0.070, 14, 168, -156)]  # from the rear over the wheel to the front
    path = [*behind, *arc[1:-1], *ahead]
    rings = []
    for i, (p, q) in enumerate(path):
        a, b = path[max(i - 1, 0)], path[min(i + 1, len(path) - 1)]
        way = Vector((b[0] - a[0], b[1] - a[1])).normalized()
        up = Vector((-way.y, way.x))
        section = ((-0.5, 0.030), (0.10, 0.032), (0.36, 0.010), (0.50, -0.055), (0.49, -0.075), (0.32, -0.012), (-0.5, 0.005))
        rings.append([(x + s * width, p + up.x * h, q + up.y * h) for s, h in section])
    return loft(rings, surface)


def vintage_details(car, skin):
    """Wings of their own, a running board between them, and a spare wheel at the back."""
    f, x = car.form, car.track
    onto_board = [(-0.76, 0.405), (-0.64, 0.412), (-0.52, 0.465)]  # behind a front wheel, as rear ones have it ahead
    side = mudguard(f.axle, f.wheel, x, 0.27, [(f.axle + y, z) for y, z in onto_board], [(f.axle + 0.44, 0.44)])
    side.add(mudguard(-f.axle, f.wheel, x, 0.27, [(-f.axle - 0.47, 0.36)], [(-f.axle - y, z) for y, z in reversed(onto_board)]))
    side.add(box((0.25, 2 * f.axle - 1.20, 0.045), TRIM, bevel=0.012), at=(x, 0, 0.345))
    side.add(box((0.012, 2 * f.axle - 1.20, 0.03), CHROME), at=(x + 0.125, 0, 0.352))
    shape = side.both_sides().add(spare_wheel(0.34, 0, -2.04, 0.90))
    for y, z, half in ((2.06, 0.46, 0.78), (-2.06, 0.44, 0.74)):
        end = y * 0.95
        shape.add(plate().add(plate_letters()), at=(0, y * 1.02, z), turn=90 - 90 * y / abs(y))
        shape.add(tube([(-half, end, z), (-half + 0.12, y, z), (half - 0.12, y, z), (half, end, z)], 0.030, CHROME, 8))
    return shape.add(tube([(-0.42, 1.76, 0.86), (0, 1.82, 0.86), (0.42, 1.76, 0.86)], 0.016, CHROME, 6))


VINTAGE = Car(
    Form(front=[(0.30, 1.78), (0.50, 1.84), (0.80, 1.86), (1.05, 1.84), (1.2, 1.80)],
         rear=[(0.30, -1.80), (0.50, -1.92), (0.75, -1.94), (1.0, -1.86), (1.5, -1.62)],
         top=[(-2.0, 0.98), (-1.3, 1.06), (0, 1.08), (0.7, 1.09), (1.9, 1.06)],
         width=[(0.30, 0.54), (0.42, 0.60), (0.70, 0.635), (0.95, 0.635), (1.1, 0.61)],
         screen=((0.50, 1.09), (0.36, 1.56)), back=((-1.34, 1.57), (-1.66, 1.10)),
         roof=[(-1.6, 1.56), (-0.9, 1.65), (0.0, 1.655), (0.45, 1.59)], cabin=(0.625, 0.555), axle=1.32, wheel=0.375, arch=-0.25, flare=0,
         clear=0.32, sweep=(0.28, 0.10), corner=(0.10, 0.18), edge=0.18, soft=0.12, bow=(0.03, 0.10), crown=(0.10, 0.07), narrow=0.06, root=0.30),
    color="#7a1f2b", trim=0.30, sill=0.42, head=None, lanterns=(0.46, 1.80, 0.90, 0.125),
    tail=Lamp(circle(0.070, 14), 0.44, 0.74, 12, stacked(0.075, 0.11)),
    doors=(0.42, -0.30, -1.02), windows=(0.42, -0.30, -1.24), pillars=(0.03, 0.08), top=0.10, seats=(-0.28, -1.02), floor=0.40, track=0.745,
    tyre=0.150, driver=-0.27, veneer=WALNUT, rims="Classic", dash=0.24, bonnet=None, plates=(), pipes=(0.30,), step=0.047,
    openings=((softened([(-0.19, -0.26), (0.19, -0.26), (0.23, 0.08), (0.13, 0.22), (-0.13, 0.22), (-0.23, 0.08)], 0.04), 0.79, 0.03, 0, 9),),
    marks=((softened([(-0.23, -0.30), (0.23, -0.30), (0.275, 0.09), (0.15, 0.262), (-0.15, 0.262), (-0.275, 0.09)], 0.04), 0.79, 0, CHROME),),
    extra=vintage_details)


def engine_block(car, skin):
    """What a hot rod is driven for: the engine in the open, with a pipe for each cylinder."""
    shape = box((0.42, 0.62, 0.24), IRON, bevel=0.03).moved((0, 1.02, 0.71))  # so low that one sees his lane past it
    shape.add(box((0.30, 0.52, 0.08), CHROME, bevel=0.03, segments=2), at=(0, 1.02, 0.94))
    for y in (0.86, 1.02, 1.18):
        shape.add(cylinder(0.062, 0.06, CHROME, 12, top=1.25), at=(0, y, 1.01))
        shape.add(cylinder(0.068, 0.006, BLACK, 12), at=(0, y, 1.067))
    pipes = Shape()
    for i in range(4):
        y = 1.26 - i * 0.16
        pipes.add(tube([(0.20, y, 0.85), (0.40, y, 0.84), (0.64, y - 0.08, 0.70), (0.70, y - 0.26, 0.50), (0.71, 0.30, 0.36)], 0.028, CHROME, 7))
    pipes.add(tube([(0.71, 0.42, 0.36), (0.72, -0.55, 0.33), (0.72, -0.78, 0.33)], [0.045, 0.045, 0.052], CHROME, 10))
    for y in (1.40, 1.24):
        pipes.add(tube([(0.30, y, 0.40), (0.72, 1.32, 0.36)], 0.018, CHROME, 6))
    axle = car.form.axle
    pipes.add(cylinder(0.25, 0.02, IRON, 18).moved((car.track - 0.10, axle, car.form.wheel), (0, 90, 0)))
    pipes.add(mudguard(-axle, car.form.wheel, car.track + 0.02, 0.34, [(-axle - 0.40, 0.50)], [(-axle + 0.44, 0.46)]))
    return shape.add(pipes.both_sides())


FLAME = [(1.72, 0.50), (1.72, 0.86), (1.20, 0.84), (0.62, 0.88), (0.98, 0.76), (0.30, 0.78), (-0.20, 0.70), (0.42, 0.68), (0.74, 0.63),
         (0.22, 0.58), (-0.02, 0.50), (0.52, 0.53), (1.0, 0.50), (0.66, 0.43), (1.2, 0.44)]
HOT_ROD = Car(
    Form(front=[(0.24, 1.58), (0.45, 1.62), (0.85, 1.64), (1.05, 1.62)],
         rear=[(0.24, -1.58), (0.45, -1.72), (0.75, -1.76), (0.95, -1.66), (1.2, -1.36)],
         top=[(-1.9, 0.80), (-1.2, 0.93), (0, 0.95), (0.5, 0.95), (0.70, 0.90), (1.7, 0.88)],
         width=[(0.24, 0.50), (0.36, 0.57), (0.65, 0.60), (0.94, 0.575)],
         screen=((0.38, 0.95), (0.23, 1.345)), back=((-0.76, 1.32), (-1.10, 0.95)),
         roof=[(-1.0, 1.30), (-0.4, 1.385), (0.1, 1.395), (0.35, 1.36)], cabin=(0.58, 0.50), axle=1.32, wheel=0.37, arch=-0.25, flare=0,
         clear=0.21, sweep=(0.55, 0.10), corner=(0.10, 0.20), edge=0.09, soft=0.10, bow=(0.03, 0.08), crown=(0.03, 0.05), narrow=0.08),
    color="#c4202f", trim=0.27, sill=0.32, head=None, lanterns=(0.43, 1.62, 0.76, 0.095),
    tail=Lamp(circle(0.060, 14), 0.36, 0.70, 12, stacked(0.065, 0.095)),
    doors=(0.30, -0.62), windows=(0.28, -0.62), brow=0.015, pillars=(0.03, 0.08), top=0.085, seats=(-0.44,), floor=0.24, track=0.80, tyre=0.27,
    driver=-0.26, veneer=SCARLET, rims="Propeller", dash=0.22, bonnet=None, plates=(0.36, 0.46), pipes=(),
    openings=((softened([(-0.20, -0.24), (0.20, -0.24), (0.24, 0.14), (-0.24, 0.14)], 0.04), 0.70, 0.03, 0, 8),),
    marks=((softened([(-0.235, -0.275), (0.235, -0.275), (0.28, 0.175), (-0.28, 0.175)], 0.04), 0.70, 0, CHROME),
           (FLAME, 0, 90, paint("#ffae1f", "Lamp"))),
    extra=engine_block)


def tipper(car, skin):
    """An open body full of earth, on its frame."""
    shape = box((0.95, 6.4, 0.24), IRON).moved((0, -0.75, 0.86))
    shape.add(box((2.30, 4.75, 0.10), IRON, bevel=0.02), at=(0, -1.55, 1.14))
    side = box((0.07, 4.75, 0.92), BODY, bevel=0.015).moved((1.17, -1.55, 1.20))
    for i in range(7):
        side.add(box((0.07, 0.10, 0.86), IRON, bevel=0.015), at=(1.225, 0.62 - i * 0.72, 1.20))
    side.add(box((0.13, 4.85, 0.09), IRON, bevel=0.02), at=(1.19, -1.55, 2.08))
    side.add(box((0.26, 0.9, 0.44), IRON, bevel=0.04), at=(0.95, 0.15, 0.62))
    shape.add(side.both_sides())
    for y, top in ((0.80, 2.62), (-3.90, 2.06)):
        shape.add(box((2.40, 0.07, top - 1.18), BODY, bevel=0.015), at=(0, y, 1.18))
    shape.add(box((2.10, 0.80, 0.05), BODY, bevel=0.02, top=(0.95, 1)), at=(0, 1.16, 2.84)).add(box((2.10, 0.07, 0.30), BODY), at=(0, 0.80, 2.56))
    heap = [[(x * 1.14, y, 1.95 + h * (1 - abs(x) ** 2.2)) for x in (-1, -0.6, -0.2, 0.2, 0.6, 1)] for y, h in
            ((-3.86, 0.06), (-3.0, 0.34), (-2.0, 0.46), (-1.1, 0.36), (-0.2, 0.44), (0.76, 0.10))]
    shape.add(loft(heap, EARTH, closed=False))
    for x in (-1, 1):
        shape.add(loft([[(x * 0.62, p, q), (x * 1.20, p, q)] for p, q in shifted(circle(0.62, 10, 10, 160), -2.75, 0.52)], TRIM,
                       closed=False))
        shape.add(tube([(x * 0.96, 1.02, 1.1), (x * 0.96, 1.02, 2.95), (x * 0.96, 0.96, 3.08)], 0.06, CHROME, 10))
    shape.add(box((2.3, 0.10, 0.16), TRIM, bevel=0.02), at=(0, -3.90, 0.80))
    return shape.add(plate().add(plate_letters()), at=(0, -3.965, 0.88), turn=180)


TIPPER = Car(
    Form(front=[(0.5, 3.66), (0.7, 3.74), (1.1, 3.77), (1.5, 3.74), (1.75, 3.62)],
         rear=[(0.4, 1.14), (1.0, 1.14), (2.8, 1.16)], top=[(1.0, 1.70), (2.6, 1.70), (3.8, 1.58)],
         width=[(0.5, 1.02), (0.7, 1.10), (1.1, 1.12), (1.5, 1.08), (1.75, 1.0)],
         screen=((2.62, 1.70), (2.38, 2.60)), back=((1.20, 2.60), (1.14, 1.75)), roof=[(1.0, 2.74), (2.0, 2.78), (3.0, 2.72)],
         cabin=(0.98, 0.92), axle=2.75, wheel=0.52, arch=0.08, flare=0.04, clear=0.46, sweep=(0.16, 0.03), corner=(0.22, 0.08), edge=0.09,
         soft=0.12, bow=(0.08, 0.0), crown=(0.05, 0.03), narrow=0),
    color="#f0802f", trim=0.70, sill=0.84, twins=True,
    head=Lamp(circle(0.135, 22), 0.80, 1.10, 8, round_eye(0.105, (-0.035, -0.127, 0.035, -0.112))),
    tail=None, load=((2.42, 4.75, 0.95), (0, -1.55, 1.14)), board=((0.85, -3.965, 0.88), [(n, o, g) for n, o, g in wide(0.30, 0.11)]),
    doors=(2.44, 1.40), windows=(2.40, 1.42), top=0.24, pillars=(0.03, 0.0), seats=(1.78,), floor=1.10, track=1.00, tyre=0.32, rims="Heavy",
    step=0.05, high=True, driver=-0.48,
    openings=((softened([(-0.52, -0.34), (0.52, -0.34), (0.56, 0.26), (-0.56, 0.26)], 0.06), 1.20, 0.04, 0, 6),),
    marks=((softened([(-0.57, -0.39), (0.57, -0.39), (0.61, 0.31), (-0.61, 0.31)], 0.06), 1.20, 0, CHROME),),
    plates=(0.62, 0.62), pipes=(), dash=0.40, bonnet=(0.80, 0.20), extra=tipper)


def coach_details(skin):
    shape = Shape()
    strip_ = drawing([(rectangle(-0.035, -0.62, 0.035, 0.62), TRIM)])
    for y in (2.30, 0.80, -0.70, -2.20, -3.70):
        shape.add(laid(skin, strip_, (1, y, 2.42), 90, 0.008).both_sides())
    shape.add(box((1.50, 2.2, 0.12), WHITE, bevel=0.04, top=(0.9, 0.9), segments=2), at=(0, -1.4, 3.30))
    return shape.add(laid(skin, flat_lettering("HOLIDAY", 0.15, paint("#ffc04d", "NightSign")), (0, 5, 3.04), 0, 0.05))


COACH = replace(
    BUS, form=replace(
        BUS.form, front=[(0.3, 5.06), (0.5, 5.18), (0.9, 5.24), (1.6, 5.18), (3.4, 4.62)],
        rear=[(0.3, -5.08), (0.6, -5.20), (1.2, -5.24), (2.2, -5.20), (3.4, -4.98)], top=[(-5.4, 1.64), (5.4, 1.64)],
        width=[(0.3, 1.18), (0.5, 1.24), (0.9, 1.27), (3.4, 1.27)], screen=((5.09, 1.62), (4.70, 3.06)),
        back=((-5.02, 3.10), (-5.18, 2.0)), roof=[(-5.3, 3.36), (0, 3.38), (5.2, 3.36)], cabin=(1.265, 1.21), wheel=0.50, axle=2.85),
    color="#2f6fb5", step=0.085, floor=1.02, windows=(3.38, -4.6), doors=(4.60, 4.02, 3.44), top=0.36,
    head=Lamp(ALMOND, 0.92, 0.84, 16, eyes((0.09, 0.008), (-0.03, 0.0), radius=0.042, blinker=(0.16, 0.0, 0.215, 0.045))),
    marks=((bar(1.7, 0.24), 3.05, 0, BLACK), *(seam((y, 0.52), (y, 1.30)) for y in (1.9, 0.55, -0.8, -2.1)), seam((1.9, 1.30), (-2.1, 1.30)),
           (softened([(-5.0, 0.36), (-3.4, 0.36), (-0.6, 1.66), (-1.5, 1.66)], 0.05), 0, 90, paint("#f6c445", "Lamp")),
           (softened([(-3.0, 0.36), (-2.5, 0.36), (0.3, 1.66), (-0.2, 1.66)], 0.04), 0, 90, paint("#f4f1ea", "Lamp"))),
    plates=(0.66, 0.78), extra=lambda car, skin: coach_details(skin))

CROSSOVER = replace(
    SUV, form=replace(
        SUV.form, rear=[(0.2, -2.06), (0.42, -2.22), (0.80, -2.28), (1.10, -2.25), (1.5, -2.02)],
        front=[(0.2, 2.08), (0.40, 2.18), (0.70, 2.23), (0.92, 2.18), (1.12, 2.00)],
        top=[(-2.3, 1.15), (-1.6, 1.13), (0, 1.05), (1.1, 1.07), (1.85, 0.97), (2.2, 0.89)],
        screen=((1.20, 1.07), (0.40, 1.50)), back=((-0.92, 1.53), (-2.10, 1.145)),
        roof=[(-1.4, 1.47), (-0.8, 1.585), (-0.1, 1.60), (0.5, 1.51)], cabin=(0.835, 0.62), axle=1.40, wheel=0.40, flare=0.045, narrow=0.09,
        sweep=(0.17, 0.13), soft=0.12),
    color="#5a3b8c", rims="Turbine", tyre=0.26,
    head=Lamp(softened([(-0.24, -0.022), (0.10, -0.035), (0.25, 0.010), (0.25, 0.045), (-0.24, 0.015)], 0.015), 0.66, 0.86, 30,
              eyes((0.08, 0.002), (-0.02, -0.002), radius=0.024, blinker=(0.14, 0.004, 0.215, 0.022))),
    tail=Lamp(rectangle(-0.68, -0.035, 0.17, 0.035), 0.68, 1.00, 8, light_bar(0.84, 0.056, 0.18)),
    doors=(1.02, -0.10, -1.00), windows=(0.98, -0.10, -1.02, -1.52), brow=-0.03, rear_window=-0.03, near=None,
    openings=((softened([(-0.42, -0.12), (0.42, -0.12), (0.50, 0.10), (-0.50, 0.10)], 0.03), 0.74, 0.05, 0, 6),
              (bar(1.15, 0.10, 0.07, 0.03), 0.48, 0.05, 0)),
    marks=(*apron(1.35, 0.17, 0.48),), plates=(0.56, 0.78), lid=None, pipes=(0.55, -0.55), extra=None)


def lip():
    """Spoilers stand on the edge of the boot or the roof, 1.40 m wide, and reach into it; a car's template scales them."""
    side = [(0.20, -0.04), (0.06, 0.016), (-0.05, 0.056), (-0.14, 0.110), (-0.15, 0.096), (-0.09, -0.04)]
    shape = loft([[(x, y, z * high - 0.04 * (1 - high)) for y, z in side]
                  for x, high in ((-0.70, 0.45), (-0.64, 1), (0.64, 1), (0.70, 0.45))], BODY)
    return shape.add(box((1.28, 0.030, 0.014), TRIM).moved((0, -0.142, 0.106)))  # a dark edge tells it from a boot of its colour


def blade(width, height, chord, ends=0.0):
    """A wing profile across the car, with plates at its ends."""
    side = [(-chord / 2, height + 0.030), (-chord * 0.1, height - 0.004), (chord / 2, height - 0.010), (chord / 2, height + 0.004),
            (chord * 0.1, height + 0.024), (-chord / 2, height + 0.042)]
    shape = loft([[(x, y, z) for y, z in side] for x in (-width / 2, width / 2)], BODY)
    if ends:
        shape.add(box((0.018, chord * 1.15, ends), TRIM, bevel=0.005).moved((width / 2, 0, height - ends * 0.45)).both_sides())
    return shape


def tall_wing():
    return blade(1.44, 0.27, 0.30, 0.15).add(
        loft([[(0.42 + t, y, z) for y, z in ((-0.06, 0.28), (0.12, -0.08), (0.22, -0.08), (0.06, 0.28))] for t in (0, 0.022)], TRIM).both_sides())


def double_wing():
    plates_ = box((0.022, 0.42, 0.46), BODY, bevel=0.006, top=(1, 0.72)).moved((0.70, 0, -0.09)).both_sides()
    return blade(1.40, 0.14, 0.26).add(blade(1.40, 0.32, 0.22)).add(plates_)


def fin():
    """A tall one along the middle, as on racing cars that drive all night."""
    side = [(-0.20, 0.34), (0.02, 0.36), (0.30, 0.22), (0.76, -0.08), (-0.14, -0.08)]
    shape = loft([[(x, y, z) for y, z in side[::-1]] for x in (-0.018, 0.018)], BODY).bevelled(0.006)
    return shape.add(box((1.30, 0.16, 0.05), BODY, bevel=0.010, top=(0.95, 0.4)).moved((0, 0.02, -0.02), (-8, 0, 0)))


def bow():
    """One thin arch from side to side."""
    rings = []
    for i in range(13):
        x, rise = -0.70 + i * 0.70 / 6, 0.20 * (1 - abs(i / 6 - 1) ** 2.6)
        rings.append([(x, y, z + rise - 0.04) for y, z in ((-0.13, 0.030), (-0.13, 0.014), (0.04, -0.004), (0.14, -0.006), (0.14, 0.008), (0.02, 0.020))])
    return loft(rings, BODY)


SPOILERS = {"Lip": lip, "TallWing": tall_wing, "DoubleWing": double_wing, "Fin": fin, "Bow": bow}


def rack():
    """What stands on a roof begins at its highest point, and has feet that reach down to it."""
    ring = [(x, y, 0.09) for x, y in rounded(1.08, 1.50, 0.10)]
    shape = tube(ring + ring[:1], 0.016, TRIM, 6, caps=False)
    for i in range(6):
        shape.add(box((1.08, 0.045, 0.016), TRIM), at=(0, -0.68 + i * 0.272, 0.05))
    for y in (-0.55, 0.55):
        shape.add(box((0.03, 0.05, 0.145), TRIM).moved((0.50, y, -0.055)).both_sides())
    return shape


def luggage():
    return rack().add(box((0.62, 0.46, 0.24), WOOD, bevel=0.03), at=(-0.18, 0.40, 0.07)).add(
        box((0.50, 0.60, 0.18), RED, bevel=0.04), at=(0.16, -0.26, 0.07)).add(box((0.36, 0.44, 0.16), TEAL, bevel=0.03), at=(-0.30, -0.36, 0.07))


def boards():
    shape = Shape()
    for x, color in ((-0.27, YELLOW), (0.27, TEAL)):
        outline = [(0.24 * sin(pi * t) ** 0.6 * s, -1.05 + 2.1 * t) for s, row in ((1, range(1, 12)), (-1, range(11, 0, -1))) for t in (i / 12 for i in row)]
        shape.add(prism(outline, 0.05, color, 0.012), at=(x, 0, 0.10)).add(box((0.02, 1.9, 0.006), WHITE), at=(x, 0, 0.149))
    for y in (-0.45, 0.45):
        shape.add(box((1.16, 0.04, 0.03), TRIM), at=(0, y, 0.07)).add(box((0.04, 0.05, 0.16), TRIM).moved((0.54, y, -0.08)).both_sides())
    return shape


def lights():
    shape = box((1.10, 0.09, 0.05), TRIM, bevel=0.012).moved((0, 0.55, 0.03)).add(box((0.03, 0.05, 0.12), TRIM).moved((0.50, 0.55, -0.08)).both_sides())
    for x in (-0.42, -0.14, 0.14, 0.42):
        shape.add(cylinder(0.085, 0.07, TRIM, 14, bevel=0.012).add(cylinder(0.070, 0.004, paint("#fff2cf", "NightSign"), 14), at=(0, 0, 0.070)),
                  at=(x, 0.53, 0.15), turn=(-90, 0, 0))
    return shape


def cooler():
    """Hangs before the box of a lorry, above its cab."""
    shape = box((1.50, 0.46, 0.62), WHITE, bevel=0.05, top=(0.94, 0.8), segments=2).moved((0, -0.62, 0.06))
    for i in range(5):
        shape.add(box((1.16, 0.03, 0.045), TRIM), at=(0, -0.375 - i * 0.008, 0.16 + i * 0.08))
    return shape


ROOFS = {"Rack": rack, "Luggage": luggage, "Boards": boards, "Lights": lights, "Cooler": cooler}


CHECKS = tuple((shifted(rectangle(0, 0, 0.11, 0.055), -1.0 + 0.22 * i + 0.11 * row, 0), 0.60 + 0.055 * row, 90,
                BLACK) for i in range(9) for row in (0, 1))
BAND = (rectangle(-1.02, -0.10, 1.00, 0.10), 0.66, 90, paint("#1f4f9e", "Paint"))
TAXI = replace(SEDAN, color="#f8c537", extra=taxi, marks=(*SEDAN.marks, *CHECKS), rims="Classic")
POLICE = replace(SEDAN, color="#f4f4f2", extra=police, marks=(*SEDAN.marks, BAND), sign=("POLICE", 0.13, WHITE, 0.66), rims="Classic")

RED_BAND = (rectangle(-1.9, -0.09, 2.0, 0.09), 0.86, 90, paint("#d83a2e", "Paint"))
RED_BACK = (rectangle(-0.72, -0.07, 0.72, 0.07), 0.80, 180, paint("#d83a2e", "Paint"))


# On the roof, for who sees it from above. It is painted on: there is no lining behind the seats, where a board would show its underside.
FIRST_AID = tuple((rectangle(-x / 2, -y / 2, x / 2, y / 2), -0.75, "top", surface) for x, y, surface in
                  ((1.12, 1.12, paint("#1f9a55", "Paint")), (0.84, 0.27, WHITE), (0.27, 0.84, WHITE)))


AMBULANCE = replace(VAN, extra=lambda car, skin: police(car, skin).moved((0, 0.6, 0.55)),
                    marks=(*VAN.marks, RED_BAND, RED_BACK, *FIRST_AID), sign=("AMBULANCE", 0.12, WHITE, 0.80))

CARS = {"Hatchback": HATCHBACK, "Sedan": SEDAN, "Estate": ESTATE, "CityCar": CITY, "Suv": SUV, "Coupe": COUPE,
        "SportsCar": SPORTS, "Classic": CLASSIC,
        "Pickup": PICKUP, "Van": VAN, "Bus": BUS, "Truck": TRUCK, "Taxi": TAXI, "Police": POLICE,
        "Hypercar": HYPERCAR, "Concept": CONCEPT, "Muscle": MUSCLE, "Offroader": OFFROADER, "Limousine": LIMOUSINE,
        "Minibus": MINIBUS, "Armoured": ARMOURED, "Vintage": VINTAGE, "HotRod": HOT_ROD, "Tipper": TIPPER, "Coach": COACH,
        "Crossover": CROSSOVER, "Ambulance": AMBULANCE}

if __name__ == "__main__":
    for name, car in CARS.items():
        if wanted(name):
            player_car(name, car)
            traffic_car(name, car)
    if wanted("SchoolBus"):
        traffic_car("SchoolBus", SCHOOL_BUS, "Props")  # it only stands there
    for kit, parts in {"Rims": {style: lambda s=style: rim(s) for style in RIMS}, "Spoilers": SPOILERS, "Roofs": ROOFS}.items():
        if wanted(kit):
            model = Model(colors=COLORS)
            for part, build in parts.items():
                model.part(part, build(), alone=True)
            model.save("Cars/" + kit)
