"""The cars. Build them all, or some: blender -b -P tools/models/cars.py -- Sedan

Parts of a car in Models/Cars: "Car" is all of it, with the doors shut and the lamps dark. Below it stand "Body", "Interior",
the four doors with their hinge at the origin, the wheels and the "SteeringWheel", which turns about its z axis. The lamps
beside it are lit glass, to be shown while they shine. "Eyes" and "Spoiler" mark places. Paint unrolls over the whole car for
decals: the picture's left edge is the tail, its right edge the nose, its middle row the roof's middle, its upper and lower
edge the sills.

Models/Traffic holds plainer copies, without doors and interior.
"""
import os
import sys
from dataclasses import dataclass, replace
from math import cos, radians, sin

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from car_body import LAST, Body, Design, halves
from model import Model, wanted
from palette import *
from shapes import *

SEAT = paint("#6d6a70")
SEAT_LIGHT = paint("#8c878b")
PLASTIC = paint("#3b3d44")
PLASTIC_LIGHT = paint("#55575f")
LINING = paint("#a9a49c")
SCREEN = paint("#6fc3d6", "LampWhite")
HOUSING = paint("#3a3f47", "Lamp")
LENS = paint("#e9f1f6", "Lamp")
TAIL = paint("#a81f1c", "Lamp")
TAIL_DARK = paint("#7a1715", "Lamp")
AMBER = paint("#d98324", "Lamp")
SEAM = paint("#6b6b6b", "Paint")  # gaps between doors and lids: the paint's own shadow, which fades with distance


@dataclass
class Car:
    design: Design
    color: str = "#e8563f"
    lamp: tuple = ()       # outline, its x growing outwards, and its height
    tail: tuple = ()
    grilles: tuple = ()    # (height, layers) across the front
    plates: tuple = (0.45, 0.66)  # heights, front and rear
    seats: tuple = (0.0, -0.86)   # where they stand along the car
    floor: float = 0.24
    dash: float = 0.37     # from the foot of the windscreen to the dashboard's edge
    tyre: float = 0.215    # width
    spokes: int = 5
    extra: object = None   # adds what only this car has
    near: object = None    # and what only its player sees


# Wheels and seats

def tyre(radius, width, sides):
    r, w = radius, width / 2
    return lathe([(r * 0.66, -w * 0.9), (r * 0.90, -w), (r * 0.98, -w * 0.8), (r, -w * 0.5), (r, w * 0.5),
                  (r * 0.98, w * 0.8), (r * 0.90, w), (r * 0.70, w * 0.92), (r * 0.67, w * 0.75)], RUBBER, sides)


def rim(radius, width, spokes, sides):
    """A hub with double spokes in a barrel."""
    r, w = radius * 0.67, width / 2
    shape = lathe([(r, w * 0.78), (r * 0.94, w * 0.72), (r * 0.90, w * 0.2), (r * 0.6, -w * 0.1), (0, -w * 0.1)],
                  [CHROME, CHROME, IRON, IRON], sides)
    for i in range(spokes):
        for side in (-1, 1):
            angle = i * 360 / spokes
            spoke = box((r * 0.78, r * 0.13, w * 0.22), CHROME, bevel=0.006, top=(1, 0.7))
            shape.add(spoke, at=(r * 0.52 * cos(radians(angle + side * 9)), r * 0.52 * sin(radians(angle + side * 9)), w * 0.45),
                      turn=(0, 4, angle + side * 4))
    return shape.add(lathe([(r * 0.24, w * 0.4), (r * 0.2, w * 0.72), (0, w * 0.74)], [CHROME, IRON], 14))


def plain_wheel(radius, width):
    """For traffic: a disc with dark gaps."""
    r, w = radius * 0.67, width / 2
    shape = lathe([(radius * 0.9, -w), (radius, -w * 0.6), (radius, w * 0.6), (radius * 0.9, w), (r, w * 0.9), (r * 0.92, w * 0.6)],
                  [RUBBER] * 4 + [CHROME], 16)
    gaps = [([(r * k * cos(radians(i * 72 + a)), r * k * sin(radians(i * 72 + a))) for k, a in ((0.35, 10), (0.85, 8), (0.85, 64), (0.35, 62))], IRON)
            for i in range(5)]
    return shape.add(drawing([(circle(r * 0.92, 16), CHROME), *gaps]), at=(0, 0, w * 0.6)).moved(turn=(0, 90, 0))


def wheel(car):
    """Its outer side looks to the right."""
    radius = car.design.wheel
    return tyre(radius, car.tyre, 22).add(rim(radius, car.tyre, car.spokes, 22)).moved(turn=(0, 90, 0))


def steering_wheel():
    """Around the y axis, its face to the rear."""
    ring = [(0.185 * x, 0, 0.185 * z) for x, z in circle(1, 24)]
    shape = tube(ring + ring[:1], 0.016, BLACK, 6, caps=False)
    shape.add(box((0.13, 0.035, 0.12), PLASTIC, bevel=0.015), at=(0, 0.005, -0.06))
    for x in (-1, 1):
        shape.add(box((0.11, 0.016, 0.035), PLASTIC_LIGHT, bevel=0.006), at=(x * 0.115, 0.008, -0.015))
    return shape.add(box((0.035, 0.016, 0.12), PLASTIC_LIGHT, bevel=0.006), at=(0, 0.008, -0.175))


def seat(width=0.50):
    shape = box((width, 0.50, 0.14), SEAT, bevel=0.04, top=0.94, segments=2)
    shape.add(box((width, 0.13, 0.60), SEAT, bevel=0.045, top=(0.86, 0.8), segments=2), at=(0, -0.26, 0.06), turn=(14, 0, 0))
    shape.add(box((width * 0.5, 0.02, 0.40), SEAT_LIGHT, bevel=0.008), at=(0, -0.215, 0.16), turn=(14, 0, 0))
    shape.add(box((width * 0.46, 0.34, 0.02), SEAT_LIGHT, bevel=0.008), at=(0, 0.03, 0.13))
    return shape.add(box((0.24, 0.09, 0.17), SEAT, bevel=0.035, segments=2), at=(0, -0.43, 0.68), turn=(10, 0, 0))


def dashboard(width=1.42):
    """Around the middle of its edge towards the driver, who sits on the left."""
    side = [(0, -0.02), (-0.03, -0.10), (0.05, -0.30), (0.20, -0.34), (0.52, -0.30), (0.52, -0.02), (0.30, 0.015), (0.04, 0.015)]
    shape = loft([[(x, y, z) for y, z in side] for x in (-width / 2, width / 2)], PLASTIC).bevelled(0.015)
    shape.add(box((0.40, 0.16, 0.07), PLASTIC, bevel=0.025, top=(0.85, 0.8)), at=(-0.36, 0.10, 0.005))
    shape.add(box((0.29, 0.015, 0.17), BLACK, bevel=0.006), at=(0.02, 0.02, -0.04), turn=(-12, 0, 0))
    shape.add(box((0.26, 0.004, 0.14), SCREEN), at=(0.02, 0.010, -0.025), turn=(-12, 0, 0))
    for x in (-0.62, 0.30, 0.60):
        shape.add(box((0.13, 0.02, 0.06), PLASTIC_LIGHT, bevel=0.006), at=(x, -0.012, -0.075), turn=(-8, 0, 0))
    shape.add(box((0.22, 0.80, 0.20), PLASTIC, bevel=0.02, top=0.9), at=(0, -0.28, -0.72))
    shape.add(box((0.17, 0.30, 0.06), SEAT, bevel=0.02), at=(0, -0.55, -0.54))
    return shape.add(cylinder(0.014, 0.12, CHROME, 8), at=(0, -0.10, -0.54)).add(ball(0.028, BLACK, 1), at=(0, -0.10, -0.41))


# What sits on the body

def mirrors(car, side):
    """The one on the right (1) or on the left (-1); high cars carry taller ones further up."""
    d = car.design
    high = d.cowl < 8
    shape = box((0.20, 0.10, 0.14), BODY if not high else BLACK, bevel=0.035, top=(0.85, 0.8), segments=2).moved((0.13, 0, 0))
    shape.add(box((0.16, 0.01, 0.10), CHROME), at=(0.13, -0.052, 0.02))
    shape.add(box((0.10, 0.05, 0.04), BLACK, bevel=0.01), at=(0.0, 0.02, 0.0))
    if high:
        return shape.moved((side * (d.roof + 0.06), d.top[2][0] - 0.18, 1.95), scale=(side * 1.2, 1, 2.6))
    return shape.moved((side * d.width[3][1] * 0.955, d.top[d.cowl][0] - 0.25, d.belt[-2][1] + 0.07), scale=(side, 1, 1))


def wheel_well(radius, depth=0.36):
    """The inside of a wheel arch, around the wheel's middle, from x 0 inwards."""
    arc = circle(radius, 12, -10, 200)
    shape = loft([[(x, y, z) for y, z in arc] for x in (0, -depth)], BLACK, closed=False)
    return shape.add(Shape([(-depth, y, z) for y, z in arc], [Face(list(range(len(arc))), BLACK)]))


def lamps(car, body, model):
    """Dark glass for the body; lit glass as parts of their own."""
    d = car.design
    lit = {name: Shape() for name in ("HeadLamps", "TailLamps", "BrakeLamps", "ReverseLamps", "BlinkersLeft", "BlinkersRight")}
    dark = Shape()

    def put(name, outlines, glass, shine, at, turn):
        """On both sides; blinkers go to the side that they stand on."""
        layers = [(o, glass) for o in outlines]
        one = body.cling([(o, shine) for o in outlines], at, turn, lift=0.014, fine=0.04)
        other = one.moved(scale=(-1, 1, 1))
        if name == "Blinkers":
            lit["BlinkersRight" if at[0] > 0 else "BlinkersLeft"].add(one)
            lit["BlinkersLeft" if at[0] > 0 else "BlinkersRight"].add(other)
        else:
            lit[name].add(one).add(other)
        return layers

    nose, back = d.top[0][0], d.top[LAST][0]
    outline, height, *turn = car.lamp
    at, turn = (-0.74 * d.width[2][1], nose - 0.1, height), -(turn[0] if turn else 32)
    x0, x1 = min(p[0] for p in outline), max(p[0] for p in outline)
    y0, y1 = min(p[1] for p in outline), max(p[1] for p in outline)
    wide, high = x1 - x0, y1 - y0
    size = min(high * 0.30, wide * 0.13)
    layers = [(grown(outline, 0.014), BLACK), (outline, HOUSING)]
    eyes = [shifted(circle(size, 14), x0 + wide * k, (y0 + y1) / 2 - high * 0.02) for k in (0.62, 0.33)]
    layers += put("HeadLamps", eyes, LENS, paint("#ffffff", "LampWhite"), at, turn)
    layers += put("Blinkers", [rectangle(x0 + wide * 0.84, y0 + high * 0.35, x0 + wide * 0.95, y0 + high * 0.75)], AMBER,
                  paint("#ffb347", "LampAmber"), at, turn)
    dark.add(body.cling(layers, at, turn, lift=0.011, fine=0.055).both_sides())

    outline, height, *turn = car.tail
    at, turn = (0.80 * d.width[2][1], back + 0.1, height), 180 - (turn[0] if turn else 32)
    x0, x1 = min(p[0] for p in outline), max(p[0] for p in outline)
    y0, y1 = min(p[1] for p in outline), max(p[1] for p in outline)

    def field_(a, b, c, e):
        return [rectangle(x0 + (x1 - x0) * a, y0 + (y1 - y0) * b, x0 + (x1 - x0) * c, y0 + (y1 - y0) * e)]
    layers = [(grown(outline, 0.012), BLACK), (outline, TAIL)]
    layers += put("TailLamps", field_(0.22, 0.66, 0.88, 0.80), paint("#c8322c", "Lamp"), paint("#ff5a4d", "LampRed"), at, turn)
    layers += put("BrakeLamps", field_(0.26, 0.40, 0.88, 0.60), TAIL_DARK, paint("#ff8a7a", "LampRed"), at, turn)
    layers += put("Blinkers", field_(0.56, 0.17, 0.88, 0.34), AMBER, paint("#ffb347", "LampAmber"), at, turn)
    layers += put("ReverseLamps", field_(0.28, 0.17, 0.50, 0.34), LENS, paint("#ffffff", "LampWhite"), at, turn)
    dark.add(body.cling(layers, at, turn, lift=0.011, fine=0.055).both_sides())
    for name, shape in lit.items():
        model.part(name, shape)
    return dark


def grown(outline, more):
    middle = [sum(p[i] for p in outline) / len(outline) for i in (0, 1)]
    result = []
    for x, y in outline:
        away = Vector((x - middle[0], y - middle[1]))
        result.append((x + away.normalized().x * more, y + away.normalized().y * more))
    return result


def front_and_rear(car, body, plain):
    shape = Shape()
    d = car.design
    for height, layers in car.grilles:
        shape.add(body.cling(layers, (0, d.top[0][0], height), 0))
    for height, turn, y in ((car.plates[0], 0, d.top[0][0]), (car.plates[1], 180, d.top[LAST][0])):
        board = box((0.52, 0.012, 0.115), BLACK).add(box((0.50, 0.014, 0.10), WHITE), at=(0, 0.002, 0.0075))
        if not plain:
            board.add(lettering("DRIVE 1", 0.055, BLACK), at=(0, 0.0105, 0.03))
        way = Vector((0, 1 if turn == 0 else -1, 0))
        hit = max((body.tree.ray_cast(Vector((x, 0, height + z)) + way * 5, -way)[0] or Vector((0, y, 0))).y * way.y
                  for x in (0, 0.25) for z in (-0.05, 0.05))
        shape.add(board, at=(0, (hit + 0.006) * way.y, height - 0.055), turn=turn)
    return shape


def unrolled(shape, size):
    """Gives paint its place on a decal."""
    (x0, x1), (y0, y1), (_, z1) = size
    for i, f in enumerate(shape.faces):
        if f.surface.material == "Paint":
            points = [shape.points[c] for c in f.corners]
            side = 1 if sum(p.x for p in points) > 0 else -1
            shape.faces[i] = f._replace(uv=[((p.y - y0) / (y1 - y0), 0.5 + side * (abs(p.x) + z1 - p.z) / (x1 + z1) / 2) for p in points])
    return shape


def frames(body):
    """Rubber around the windows, gaps around doors and lids."""
    for window in ("Windscreen", "RearWindow"):
        body.frame(halves(window), 0.03, BLACK, -0.004)
    body.frame(halves("Bonnet"), 0.007, SEAM)
    if not body.design.bed:
        body.frame(halves("Deck"), 0.007, SEAM)
    for side in ("Right", "Left"):
        for row in ("Front", "Back"):
            door, window = "Door" + row + side, "Window" + row + side
            body.frame({door, window}, 0.007, SEAM)
            body.frame({window}, 0.02, BLACK._replace(region=door), -0.004)


def underside(car):
    d = car.design
    shape = Shape()
    for y in (d.axle, -d.axle):
        shape.add(wheel_well(d.wheel + d.gap + 0.01).moved((d.width[1][1] - 0.02, y, d.wheel)).both_sides())
    return shape.add(box((1.7 * d.width[0][1], d.top[0][0] - d.top[LAST][0] - 0.5, 0.05), BLACK),
                     at=(0, (d.top[0][0] + d.top[LAST][0]) / 2, d.low[0] - 0.01))


def handle(car, body, side, y):
    x = 1 if side == "Right" else -1
    return body.cling([(rounded(0.19, 0.035, 0.012), BODY)], (x * 0.9, y, car.design.low[2] + 0.17), x * 90, lift=0.022)


def player_car(name, car):
    d = car.design
    body = Body(d)
    size = body.shell.bounds()
    if d.bed:
        body.hollow(halves("Deck"), d.bed)
    model = Model(reach=0.8, colors={"Paint": car.color}).part("Car")
    details = lamps(car, body, model).add(front_and_rear(car, body, False))
    frames(body)

    ends = [body.cage.points[body.cage.at[column, 2][0]].y for column in d.doors]
    for side, x in (("Right", 1), ("Left", -1)):
        for row, hinge, end in (("Front", ends[0], ends[1]), ("Back", ends[1], ends[2])):
            if hinge == end:
                continue
            door = body.take({"Door" + row + side, "Window" + row + side})
            inner = Shape(door.points, [f for f in door.faces if f.surface.material != "Glass"]).painted(LINING)
            door.add(inner.inside_out(0.04)).add(handle(car, body, side, end + 0.16))
            if row == "Front":
                door.add(mirrors(car, x))
            at = (x * d.width[2][1] * 0.97, hinge, d.low[2])
            unrolled(door, size)
            model.part("Door" + row + side, door.moved(tuple(-a for a in at)), at=at, parent="Car")

    coarse = Body(d, levels=1).shell
    cowl = d.top[d.cowl]
    inside = Shape(coarse.points, [f for f in coarse.faces if f.surface.material != "Glass" and f.surface.region[:4] != "Deck" and
                                   all(coarse.points[c].z > d.belt[0][1] - 0.05 and d.top[d.rear_glass[1]][0] - 0.05 < coarse.points[c].y < cowl[0] - 0.1
                                       for c in f.corners)])
    inside = inside.tidy().painted(LINING).inside_out(0.03)
    dash = cowl[0] - car.dash, cowl[1] - 0.07
    hip = car.floor + 0.14
    for x in (-0.36, 0.36):
        inside.add(seat(), at=(x, car.seats[0], hip))
    for y in car.seats[1:]:
        inside.add(seat(1.15), at=(0, y, hip + 0.02))
    inside.add(dashboard(), at=(0, *dash))
    front, rear = cowl[0] - 0.1, d.top[d.rear_glass[1]][0] + 0.1
    inside.add(box((1.5, front - rear, 0.04), PLASTIC), at=(0, (front + rear) / 2, car.floor))
    header = d.top[d.cowl + 1]
    inside.add(box((0.24, 0.03, 0.07), BLACK, bevel=0.01), at=(0, header[0] + 0.07, header[1] - 0.155))
    model.part("Interior", inside, parent="Car")

    if ends[0] == ends[1]:
        details.add(mirrors(car, 1)).add(mirrors(car, -1))
    for more in filter(None, (car.extra, car.near)):
        details.add(more(body))
    model.part("Body", unrolled(Shape().add(body.shell.tidy()).add(details).add(underside(car)), size), parent="Car")
    right = wheel(car)
    left = right.moved(scale=(-1, 1, 1))
    for row, y in (("Front", d.axle), ("Back", -d.axle)):
        for side, shape, x in (("Right", right, 1), ("Left", left, -1)):
            model.part(f"Wheel{row}{side}", shape, at=(x * (d.width[1][1] - 0.10), y, d.wheel), alone=True, parent="Car")
    model.part("SteeringWheel", steering_wheel(), at=(-0.36, dash[0] - 0.13, dash[1] - 0.08), alone=True, tilt=-22, parent="Car")
    model.part("Eyes", at=(-0.36, car.seats[0] - 0.16, hip + 0.80))
    model.part("Spoiler", at=(0, *d.top[d.rear_glass[0] if d.rear_glass[0] > 16 else 19]))
    model.save("Cars/" + name)


def traffic_car(name, car):
    d = car.design
    glass, d.glass = d.glass, PANE_DARK
    body = Body(d, levels=1)
    d.glass = glass
    size = body.shell.bounds()
    if d.bed:
        body.hollow(halves("Deck"), d.bed)
    model = Model(reach=0.8, colors={"Paint": car.color}).part("Car")
    details = lamps(car, body, model).add(front_and_rear(car, body, True))
    if car.extra:
        details.add(car.extra(body))
    for window in ("Windscreen", "RearWindow"):
        body.frame(halves(window), 0.03, BLACK)
    for side, x in (("Right", 1), ("Left", -1)):
        for row in ("Front", "Back"):
            body.frame({"Window" + row + side}, 0.02, BLACK)
        details.add(mirrors(car, x))
    model.part("Body", unrolled(Shape().add(body.shell.tidy()).add(details).add(underside(car)), size), parent="Car")
    right = plain_wheel(d.wheel, car.tyre)
    left = right.moved(scale=(-1, 1, 1))
    for row, y in (("Front", d.axle), ("Back", -d.axle)):
        for side, shape, x in (("Right", right, 1), ("Left", left, -1)):
            model.part(f"Wheel{row}{side}", shape, at=(x * (d.width[1][1] - 0.10), y, d.wheel), alone=True, parent="Car")
    model.save("Traffic/" + name)


# ----------------------------------------------------------------------------------------------------------------------
# The cars. Outlines of lamps grow outwards.

def bar(width, height, slant=0.0, radius=0.02):
    """Across the front, wider at the top."""
    return softened([(-width / 2 + slant, -height / 2), (width / 2 - slant, -height / 2), (width / 2, height / 2), (-width / 2, height / 2)], radius)


FRIENDLY = softened([(-0.20, -0.045), (0.10, -0.075), (0.20, 0.02), (0.21, 0.10), (0.05, 0.085), (-0.17, 0.03)], 0.05)
SHARP = softened([(-0.24, -0.02), (0.12, -0.055), (0.24, 0.01), (0.25, 0.06), (0.0, 0.055), (-0.22, 0.02)], 0.02)
ROUND = circle(0.095, 20)
BLOCK = softened(rectangle(-0.15, -0.085, 0.17, 0.085), 0.03)

def intake(width, height, slant, *bars):
    """A dark opening, with bars at some heights."""
    layers = [(bar(width, height, slant, 0.03), BLACK)]
    return layers + [(rectangle(-width / 2 + 0.05, y - 0.012, width / 2 - 0.05, y + 0.012), CHROME) for y in bars]


def hatch(body):
    """The rear of a hatchback, which its driver sees all day."""
    d = body.design
    back = d.top[LAST][0]

    def on_rear(layers, height):
        return body.cling(layers, (0, back, height), 180, fine=0.12)
    lid = softened([(-0.50, -0.21), (0.50, -0.21), (0.60, 0.20), (-0.60, 0.20)], 0.05)
    shape = on_rear([(lid, SEAM), (grown(lid, -0.009), None)], 0.74)
    apron = bar(1.12, 0.13, 0.08, 0.04)
    reflectors = [(shifted(rectangle(-0.075, -0.014, 0.075, 0.014), x, 0.012), TAIL) for x in (-0.41, 0.41)]
    shape.add(on_rear([(apron, BLACK), *reflectors], 0.40))
    wiper = [(-0.02, -0.012), (0.40, 0.035), (0.40, 0.05), (-0.02, 0.02)]
    shape.add(on_rear([(circle(0.028, 10), BLACK), (wiper, BLACK)], 1.035))
    shape.add(on_rear([(rectangle(-0.16, -0.010, 0.16, 0.010), TAIL)], 1.318))
    pipe = lathe([(0.0, 0.02), (0.026, 0.02), (0.03, 0.16), (0.036, 0.16), (0.036, 0)], [BLACK, BLACK, STEEL, STEEL], 12)
    return shape.add(pipe, at=(0.52, back + 0.10, d.low[0] + 0.035), turn=(90, 0, 0))


HATCHBACK = Car(
    Design(top={0: (1.94, 0.80), 4: (1.45, 0.93), 8: (0.90, 0.99), 9: (0.13, 1.425), 10: (-0.26, 1.475), 11: (-0.72, 1.485),
                14: (-1.25, 1.455), 17: (-1.66, 1.38), 19: (-1.88, 0.99), 20: (-1.93, 0.90)},
           belt=[(-1.93, 0.97), (0, 0.90), (0.9, 0.86), (1.95, 0.72)],
           width=[(0.15, 0.80), (0.35, 0.865), (0.62, 0.885), (0.92, 0.845), (1, 0.82)],
           taper=[(-1.95, 0.86), (-1.6, 0.95), (-1.2, 1), (1.1, 1), (1.6, 0.95), (1.95, 0.84)],
           roof=0.64, crown=0.045, axle=1.29, wheel=0.335, gap=0.06, flare=0.035),
    lamp=(FRIENDLY, 0.71), tail=(softened([(-0.16, -0.07), (0.12, -0.10), (0.14, 0.13), (-0.08, 0.11)], 0.03), 0.84),
    color="#dc3a2a", grilles=((0.42, intake(1.0, 0.13, 0.08)), (0.70, intake(0.92, 0.05, 0.02))), near=hatch)

SEDAN = Car(
    Design(top={0: (2.16, 0.76), 4: (1.60, 0.90), 8: (0.98, 0.96), 9: (0.22, 1.375), 10: (-0.20, 1.43), 11: (-0.60, 1.435),
                13: (-1.02, 1.37), 15: (-1.62, 1.03), 17: (-1.95, 1.02), 19: (-2.22, 1.00), 20: (-2.28, 0.93)},
           belt=[(-2.28, 0.93), (-1.2, 0.93), (0.9, 0.86), (2.16, 0.70)],
           width=[(0.15, 0.82), (0.35, 0.885), (0.62, 0.905), (0.92, 0.86), (1, 0.83)],
           taper=[(-2.28, 0.84), (-1.8, 0.95), (-1.3, 1), (1.2, 1), (1.75, 0.95), (2.16, 0.82)],
           roof=0.62, crown=0.045, axle=1.39, wheel=0.34, gap=0.055, flare=0.03,
           rear_glass=(13, 15), side_glass=(8, 10, 12), sill=BODY),
    color="#3f6ea8", lamp=(SHARP, 0.69),
    tail=(softened([(-0.22, -0.06), (0.14, -0.07), (0.15, 0.07), (-0.20, 0.06)], 0.02), 0.84),
    grilles=((0.60, [(bar(0.64, 0.18, 0.06, 0.04), CHROME), *intake(0.58, 0.13, 0.05, -0.03, 0.01)]), (0.35, intake(1.2, 0.10, 0.06))),
    plates=(0.42, 0.62), seats=(0.05, -0.84))

SUV = Car(
    Design(top={0: (2.10, 1.00), 4: (1.62, 1.12), 8: (1.05, 1.18), 9: (0.36, 1.64), 10: (-0.15, 1.72), 11: (-0.62, 1.73),
                14: (-1.30, 1.70), 17: (-1.92, 1.62), 19: (-2.12, 1.18), 20: (-2.16, 1.05)},
           belt=[(-2.16, 1.13), (0, 1.10), (1.0, 1.06), (2.1, 0.92)], low=(0.28, 0.45, 0.80),
           width=[(0.2, 0.86), (0.45, 0.935), (0.8, 0.945), (1.1, 0.90), (1.3, 0.86)],
           taper=[(-2.16, 0.88), (-1.8, 0.96), (-1.3, 1), (1.2, 1), (1.75, 0.96), (2.1, 0.86)],
           roof=0.70, crown=0.05, axle=1.36, wheel=0.385, gap=0.07, flare=0.045),
    color="#4f8a6b", lamp=(BLOCK, 0.90, 28), tail=(softened([(-0.10, -0.17), (0.12, -0.18), (0.12, 0.17), (-0.06, 0.16)], 0.03), 1.04),
    grilles=((0.90, intake(0.98, 0.20, 0.04, -0.04, 0.0, 0.04)), (0.56, intake(1.1, 0.12, 0.08))),
    plates=(0.62, 0.80), seats=(0.15, -0.75), floor=0.36, tyre=0.245, extra=lambda body: roof_rails(body, 0.60, 0.1, -1.6))

COUPE = Car(
    Design(top={0: (2.14, 0.64), 4: (1.58, 0.82), 8: (0.80, 0.88), 9: (0.02, 1.20), 10: (-0.28, 1.245), 11: (-0.66, 1.235),
                13: (-1.05, 1.17), 16: (-1.75, 0.94), 18: (-2.02, 0.93), 19: (-2.14, 0.95), 20: (-2.18, 0.87)},
           belt=[(-2.18, 0.88), (-1.2, 0.87), (0.8, 0.80), (1.5, 0.76), (2.14, 0.60)], low=(0.15, 0.27, 0.55),
           width=[(0.12, 0.86), (0.3, 0.93), (0.55, 0.95), (0.82, 0.90), (0.95, 0.85)],
           taper=[(-2.18, 0.86), (-1.7, 0.98), (-1.3, 1.02), (-0.2, 0.98), (1.2, 1), (1.7, 0.95), (2.14, 0.78)],
           roof=0.56, crown=0.05, axle=1.32, wheel=0.345, gap=0.045, flare=0.045,
           rear_glass=(13, 16), side_glass=(8, 11, 11), doors=(8, 11, 11), nose=(0.16, 0.14, 0.08)),
    color="#f2b632", lamp=(softened([(-0.22, -0.04), (0.08, -0.045), (0.26, 0.05), (0.24, 0.09), (0.0, 0.055), (-0.22, 0.01)], 0.02), 0.62),
    tail=(softened([(-0.26, -0.05), (0.16, -0.05), (0.18, 0.05), (-0.24, 0.045)], 0.02), 0.76),
    grilles=((0.34, intake(1.25, 0.13, -0.10)),), plates=(0.36, 0.52), seats=(-0.18,), floor=0.17, tyre=0.26, spokes=6)

PICKUP = Car(
    Design(top={0: (2.45, 1.02), 4: (1.95, 1.13), 8: (1.28, 1.19), 9: (0.68, 1.66), 10: (0.10, 1.75), 11: (-0.42, 1.73), 12: (-0.62, 1.68),
                13: (-0.78, 1.16), 14: (-1.0, 1.15), 19: (-2.55, 1.15), 20: (-2.62, 1.12)},
           belt=[(-2.62, 1.10), (0, 1.10), (1.2, 1.06), (2.45, 0.95)], low=(0.30, 0.46, 0.80),
           width=[(0.2, 0.88), (0.45, 0.95), (0.8, 0.96), (1.1, 0.92), (1.3, 0.88)],
           taper=[(-2.62, 0.97), (-1.8, 1), (1.6, 1), (2.0, 0.97), (2.45, 0.88)],
           roof=0.70, crown=0.05, creases={1: 0.65, 3: 0.8, 4: 0.7}, axle=1.62, wheel=0.39, gap=0.07, flare=0.045,
           rear_glass=(12, 13), side_glass=(8, 10, 12), bed=0.42),
    color="#b4472f", lamp=(BLOCK, 0.92, 25), tail=(softened([(-0.07, -0.17), (0.10, -0.17), (0.10, 0.17), (-0.07, 0.17)], 0.02), 0.95, 20),
    grilles=((0.90, [(bar(1.02, 0.22, 0.03, 0.03), CHROME), *intake(0.94, 0.16, 0.02, -0.03, 0.03)]), (0.56, intake(1.2, 0.12, 0.05))),
    plates=(0.62, 0.66), seats=(0.42, -0.35), floor=0.38, tyre=0.25)

VAN = Car(
    Design(top={0: (2.34, 1.00), 4: (2.05, 1.14), 8: (1.72, 1.24), 9: (1.02, 1.90), 10: (0.40, 1.98), 14: (-1.4, 1.99),
                18: (-2.30, 1.96), 19: (-2.40, 1.25), 20: (-2.42, 1.10)},
           belt=[(-2.42, 1.18), (0, 1.16), (1.6, 1.12), (2.34, 0.95)], low=(0.24, 0.42, 0.78),
           width=[(0.2, 0.88), (0.42, 0.95), (0.8, 0.96), (1.2, 0.93), (1.5, 0.90)],
           taper=[(-2.42, 0.95), (-2.1, 0.99), (-1.3, 1), (1.6, 1), (2.0, 0.96), (2.34, 0.86)],
           roof=0.80, crown=0.04, creases={1: 0.6, 3: 0.6, 4: 0.75}, axle=1.52, wheel=0.35, gap=0.06, flare=0.03,
           rear_glass=(18, 19), side_glass=(8, 10, 10)),
    color="#f4f1ea", lamp=(BLOCK, 0.90, 30), tail=(softened([(-0.06, -0.20), (0.09, -0.20), (0.09, 0.20), (-0.06, 0.20)], 0.02), 1.0, 20),
    grilles=((0.80, intake(1.0, 0.10, 0.05, 0)), (0.46, intake(1.2, 0.12, 0.08))), plates=(0.58, 0.72), seats=(0.85,), floor=0.36)

BUS = Car(
    Design(top={0: (4.98, 1.12), 1: (4.95, 1.30), 2: (4.72, 2.85), 3: (4.1, 3.0), 5: (2.85, 3.03), 14: (-2.6, 3.03), 18: (-4.5, 3.0),
                19: (-5.22, 2.90), 20: (-5.32, 1.45)},
           belt=[(-5.3, 1.30), (4.6, 1.30)], low=(0.32, 0.50, 0.90), cowl=1,
           width=[(0.2, 1.18), (0.5, 1.25), (0.9, 1.26), (1.3, 1.25), (1.5, 1.22)], taper=[(-5.3, 0.97), (-4.9, 1), (4.4, 1), (5.0, 0.95)],
           roof=1.12, crown=0.05, creases={1: 0.7, 3: 0.8, 4: 0.8}, axle=2.75, wheel=0.48, gap=0.08, flare=0.0, nose=(0.06, 0.08, 0.06),
           tail=(0.03, 0.04, 0.03), rear_glass=(19, 20), side_glass=(1, 10, 19), doors=(8, 8, 8)),
    color="#e9a23b", lamp=(BLOCK, 0.80, 15), tail=(softened([(-0.07, -0.22), (0.10, -0.22), (0.10, 0.22), (-0.07, 0.22)], 0.02), 1.0, 12),
    grilles=((0.50, intake(1.5, 0.12, 0.05)),), plates=(0.66, 0.75), seats=(3.75, 2.3, 1.3, 0.3, -0.7, -1.7, -2.7, -3.7), floor=0.75,
    dash=0.62, tyre=0.30, spokes=8, extra=lambda body: bus_details(body))

TRUCK = Car(
    Design(top={0: (3.30, 1.20), 1: (3.27, 1.48), 2: (3.02, 2.45), 3: (2.6, 2.60), 6: (1.80, 2.58), 7: (1.58, 2.45), 8: (1.46, 1.06),
                9: (0.8, 1.02), 19: (-3.9, 1.02), 20: (-3.96, 1.0)},
           belt=[(-3.96, 1.00), (1.4, 1.00), (1.7, 1.34), (3.3, 1.34)], low=(0.42, 0.58, 0.86), cowl=1,
           width=[(0.2, 1.08), (0.5, 1.15), (0.9, 1.16), (1.3, 1.14), (1.5, 1.12)], taper=[(-4, 1), (2.5, 1), (3.0, 0.99), (3.3, 0.92)],
           roof=1.0, crown=0.05, creases={1: 0.7, 3: 0.8, 4: 0.8}, axle=2.10, wheel=0.47, gap=0.08, flare=0.0, nose=(0.06, 0.08, 0.06),
           tail=(0.01, 0.01, 0.01), rear_glass=(7, 8), side_glass=(1, 5, 5), doors=(8, 8, 8)),
    color="#3d7fb8", lamp=(BLOCK, 0.86, 15), tail=(softened([(-0.10, -0.08), (0.10, -0.08), (0.10, 0.08), (-0.10, 0.08)], 0.02), 0.82, 10),
    grilles=((1.12, intake(1.2, 0.18, 0.05, -0.05, 0, 0.05)), (0.70, intake(1.5, 0.10, 0.05))), plates=(0.70, 0.80), seats=(1.95,), floor=0.95,
    dash=0.90, tyre=0.30, spokes=8, extra=lambda body: cargo_box())


# What only some cars have

def roof_rails(body, x, start, end):
    path = [(x, y, body.tree.ray_cast(Vector((x, y, 5)), Vector((0, 0, -1)))[0].z + rise) for y, rise in
            ((start, 0), (start - 0.12, 0.045), (end + 0.12, 0.045), (end, 0))]
    return tube(path, 0.016, BLACK, 6).both_sides()


def bus_details(body):
    """Pillars between the windows, the doors on the right, and where it goes."""
    shape = Shape()
    for y in (3.3, 2.0, 0.7, -0.6, -1.9, -3.2, -4.4):
        for side in (-1, 1):
            shape.add(body.cling([(rectangle(-0.05, -0.72, 0.05, 0.66), BLACK)], (side * 1.2, y, 2.05), side * 90, fine=0.6))
    for y in (3.98, 0.05):
        door = [(rectangle(-0.60, -1.12, 0.60, 1.22), BLACK)] + [(rectangle(x - 0.25, -1.02, x + 0.25, 1.12), PANE_DARK) for x in (-0.29, 0.29)]
        shape.add(body.cling(door, (1.2, y, 1.55), 90, lift=0.014, fine=0.6))
    sign = box((1.5, 0.10, 0.26), BLACK, bevel=0.02).add(lettering("5  CITY", 0.14, paint("#ffc04d", "NightSign")), at=(0, 0.055, 0.06))
    front = body.tree.ray_cast(Vector((0, 9, 2.52)), Vector((0, -1, 0)))[0]
    return shape.add(sign, at=front, turn=(8, 0, 0))


def cargo_box():
    shape = box((2.42, 5.2, 2.35), WHITE, bevel=0.05).moved((0, -1.32, 1.08))
    for x in (-1, 1):
        shape.add(box((0.02, 5.0, 0.5), TEAL), at=(x * 1.212, -1.32, 1.9))
        words = lettering("FRESH & FAST", 0.30, WHITE)
        shape.add(words, at=(x * 1.226, -1.32, 2.0), turn=-x * 90)
    for x in (-0.59, 0.59):
        shape.add(box((1.12, 0.03, 2.2), CONCRETE, bevel=0.01), at=(x, -3.925, 1.15))
        shape.add(box((0.03, 0.04, 2.0), IRON), at=(x * 0.25, -3.95, 1.25))
    return shape


def taxi(body):
    checks = [(rectangle(x * 0.1, y * 0.05, x * 0.1 + 0.1, y * 0.05 + 0.05), BLACK) for x in range(-9, 9) for y in (0, 1) if (x + y) % 2]
    shape = Shape()
    for turn in (-90, 90):
        shape.add(body.cling(checks, (0, 0, 0.66), turn, lift=0.004, fine=0.2))
    sign = box((0.62, 0.18, 0.15), paint("#ffe08a", "NightSign"), bevel=0.03, top=(0.9, 0.7))
    for turn in (0, 180):
        sign.add(lettering("TAXI", 0.09, BLACK).moved((0, 0.085, 0.03), (8, 0, 0)), turn=turn)
    return shape.add(sign, at=(0, -0.15, 1.43))


def police(body):
    shape = Shape()
    for turn in (-90, 90):
        band = [(rectangle(-0.90, -0.11, 0.90, 0.11), paint("#1f4f9e", "Paint"))]
        shape.add(body.cling(band, (0, 0, 0.62), turn, lift=0.004, fine=0.2))
        shape.add(body.cling(flat_lettering("POLICE", 0.13, WHITE), (0, 0, 0.555), turn, lift=0.008, fine=1))
    return shape.add(box((1.06, 0.24, 0.05), BLACK, bevel=0.015), at=(0, -0.2, 1.425))


def variant(car, color, extra, **changes):
    return replace(car, color=color, extra=extra, **changes)


CARS = {"Hatchback": HATCHBACK, "Sedan": SEDAN, "Suv": SUV, "Coupe": COUPE, "Pickup": PICKUP, "Van": VAN, "Bus": BUS, "Truck": TRUCK,
        "Taxi": variant(SEDAN, "#f8c537", taxi), "Police": variant(SEDAN, "#f4f4f2", police)}

if __name__ == "__main__":
    for name, car in CARS.items():
        if wanted(name):
            player_car(name, car)
            traffic_car(name, car)
