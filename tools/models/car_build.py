"""Builds a car from its description: cuts the windows, doors and lamps out of its skin, and fits it out."""
from dataclasses import dataclass, field
from math import cos, radians, sin, sqrt

import numpy as np

from car_parts import *
from car_skin import Form, Skin, grown, plainer, view
from model import Model
from palette import *
from shapes import *

SEAM = paint("#5d5d5d", "Paint")  # gaps between doors and lids: the paint's own shadow
JAMB = paint("#8a8a8a", "Paint")
HOUSING = paint("#23262c", "Lamp")
LENS = paint("#eef4f8", "Lamp")
MIRRORED = paint("#9aa6b0", "Lamp")
RED_GLASS = paint("#9e1b18", "Lamp")
RED_DARK = paint("#6d1412", "Lamp")
AMBER = paint("#e08a2a", "Lamp")
LIT = {"LowBeam": "#ffffff", "HighBeam": "#ffffff", "TailLamp": "#ff4a3c", "BrakeLamp": "#ff8a7a", "ReverseLamp": "#ffffff",
       "BlinkerFront": "#ffb347", "BlinkerBack": "#ffb347"}


@dataclass
class Lamp:
    """An outline whose x grows outwards, where its origin lies, and what shines in it: a name, an outline, and its glass."""
    outline: list
    x: float
    height: float
    turn: float                # degrees between the car's length and the way it looks
    parts: list = field(default_factory=list)


@dataclass
class Car:
    form: Form
    head: Lamp
    tail: Lamp
    color: str = "#dc3a2a"
    doors: tuple = (0.92, -0.12, -1.02)  # along the car: hinges, and the end of the last
    sill: float = 0.27                   # lower edge of the doors
    trim: float = 0.24                   # what lies lower is black plastic
    windows: tuple = (0.86, -0.12, -1.05, -1.46)  # ends of the side windows
    pillars: tuple = (0.06, 0.13)        # between the side windows and the windscreen, the rear window; measured upwards
    top: float = 0.115                   # between the side windows and the roof's middle
    rear_window: float = 0.06            # how much lower than the form says its lower edge may lie
    openings: tuple = ()                 # grilles and the like: (outline, height, depth, 0 in front or 180 at the rear)
    plates: tuple = (0.45, 0.72)         # heights, front and rear
    seats: tuple = (-0.05, -0.88)        # where they stand along the car
    floor: float = 0.26
    dash: float = 0.40                   # from the foot of the windscreen to the dashboard's edge
    driver: float = -0.36                # across the car
    rims: str = "Twin"
    tyre: float = 0.215                  # its width
    track: float = 0.765                 # half of it, between the wheels' middles
    bonnet: tuple = (0.70, 0.19)         # half its width, and from its front edge to the nose
    lid: object = None                   # outline of the boot's lid, seen from the rear
    marks: tuple = ()                    # flat fields on the skin: (outline, height, turn, surface)
    pipes: tuple = (0.50,)               # where exhausts end, across the car
    high: bool = False                   # with tall mirrors
    extra: object = None                 # adds what only this car has
    near: object = None                  # and what only its player sees


class Sides:
    """Outlines on the right side, seen from there: x runs forward."""

    def __init__(self, car, skin):
        self.car, self.solid, f = car, skin.solid, skin.form
        self.form = f

    def line(self, ends, y):
        (y0, z0), (y1, z1) = ends
        return z0 + (y - y0) * (z1 - z0) / (y1 - y0)

    def under_roof(self, y, more=0.0):
        """The upper edge of the side windows."""
        c, f = self.car, self.form
        front = self.line(f.screen, y) - c.pillars[0] * 1.6 if y > f.screen[1][0] - 0.3 else 9
        back = self.line(f.back, y) - c.pillars[1] if y < f.back[0][0] + 0.3 else 9
        return min(float(self.solid.roof(y)) - c.top, front, back) + more

    def belt(self, y):
        return float(self.solid.top(y)) + 0.030

    def outline(self, back, front, low, high):
        """All between two places along the car and two lines."""
        at = [back + (front - back) * i / 90 for i in range(91)]
        at = [y for y in at if high(y) > low(y) + 0.004]
        return plainer([(y, low(y)) for y in at] + [(y, high(y)) for y in reversed(at)])

    def window(self, back, front, margin=0.0):
        return softened(self.outline(back + margin, front - margin, lambda y: self.belt(y) + margin, lambda y: self.under_roof(y, -margin)), 0.035)

    def door(self, back, front):
        f = self.form

        def low(y):
            arch = (f.wheel + f.arch + 0.045) ** 2 - (abs(y) - f.axle) ** 2
            return max(self.car.sill, f.wheel + sqrt(arch)) if arch > 0 else self.car.sill

        def high(y):
            return max(self.belt(y) - 0.035, self.under_roof(y, 0.022))
        return softened(self.outline(back, front, low, high), 0.05)


def across(half, low, high, steps=10):
    """An outline on both sides of the middle, from the function of its half width at a height."""
    heights = [low + (high - low) * i / steps for i in range(steps + 1)]
    return [(half(z), z) for z in heights] + [(-half(z), z) for z in reversed(heights)]


def glazed(car, skin, glass):
    """Windscreen and rear window, with their rubber."""
    f, solid = car.form, skin.solid
    for ends, turn, name, pillar, drop in ((f.screen, 0, "Windscreen", 0.085, 0.0), (f.back[::-1], 180, "RearWindow", 0.11, car.rear_window)):
        (y0, z0), (y1, z1) = ends

        def half(z):
            y = y0 + (y1 - y0) * (z - z0) / (z1 - z0)
            return float(solid.cabin_side(y, z)) - pillar
        shape = softened(across(half, z0 + 0.045 - drop, z1 - 0.035), 0.07)
        skin.frame(shape, 0.035, TRIM, glass._replace(region=name), turn)


def lamps(skin, lamp, rear):
    """Cuts a lamp with its parts into the skin."""
    turn = 180 - lamp.turn if rear else lamp.turn
    right, _, way = view(turn)
    y = 0.0
    ends = skin.form.rear if rear else skin.form.front
    y = (min if rear else max)(y for _, y in ends)
    hit = skin.tree().ray_cast(Vector((lamp.x, y * 0.9, lamp.height)) + way * 3, -way)[0]
    middle = hit.dot(right)
    side = 1 if rear else -1

    def placed(outline):
        return [(middle + side * x, lamp.height + z) for x, z in outline]
    skin.cut(placed(grown(lamp.outline, 0.010)), TRIM, turn, fine=0.05)
    skin.cut(placed(lamp.outline), (RED_GLASS if rear else HOUSING)._replace(region="Lamp"), turn, fine=0.05)
    for name, outline, glass in lamp.parts:
        skin.cut(placed(outline), glass._replace(region=name or "Lamp"), turn, fine=0.05, only=("Lamp",))


def shine(skin, model):
    """The lamps' lit glass, a little in front of the dark one, as parts of their own."""
    for group, names in {"HeadLamps": ("LowBeam", "HighBeam"), "TailLamps": ("TailLamp",), "BrakeLamps": ("BrakeLamp",),
                         "ReverseLamps": ("ReverseLamp",), "BlinkersLeft": ("BlinkerFront", "BlinkerBack"),
                         "BlinkersRight": ("BlinkerFront", "BlinkerBack")}.items():
        shapes = []
        for name in names:
            material = "LampAmber" if "Blinker" in name else "LampWhite" if LIT[name] == "#ffffff" else "LampRed"
            glass = skin.region(name).painted(paint(LIT[name], material))
            glass.points = [p + skin.solid.normal(p) * 0.004 for p in glass.points]
            shapes.append(glass if group[-5:] == "Right" else glass.moved(scale=(-1, 1, 1)) if group[-4:] == "Left" else glass.both_sides())
        if len(names) == 1:
            model.part(group, shapes[0])
            continue
        model.part(group)
        for name, shape in zip(names, shapes):
            model.part(name + group[8:] if "Blinker" in name else name, shape, parent=group)


def lining(shape, depth, surface=LINING):
    """The inner side of a part of the skin, with its edges, but not behind glass."""
    solid = [f for f in shape.faces if f.surface.material != "Glass"]
    way = Vector((-depth, 0, 0))
    edges = {(a, b) for f in solid for a, b in zip(f.corners, f.corners[1:] + f.corners[:1])}
    points = shape.points + [p + way for p in shape.points]
    count = len(shape.points)
    faces = [Face([c + count for c in f.corners[::-1]], surface) for f in solid]
    faces += [Face([b, a, a + count, b + count], SEAM) for a, b in edges if (b, a) not in edges]
    return Shape(points, faces).tidy()


def front_and_rear(car, skin, letters):
    shape, tree = Shape(), skin.tree()
    for height, turn in zip(car.plates, (0, 180)):
        way = Vector((0, 1 if turn == 0 else -1, 0))
        hit = max((tree.ray_cast(Vector((x, 0, height + z)) + way * 9, -way)[0] or -way * 9).y * way.y for x in (0, 0.25) for z in (-0.05, 0.05))
        board = plate().add(plate_letters()) if letters else plate()
        shape.add(board, at=(0, (hit + 0.006) * way.y, height), turn=turn)
    return shape


def handle(skin, side, y):
    z = float(skin.solid.top(y)) - 0.115
    hit = skin.tree().ray_cast(Vector((3, y, z)), Vector((-1, 0, 0)))[0]
    grip = box((0.030, 0.19, 0.030), BODY, bevel=0.010).add(box((0.004, 0.13, 0.05), SEAM), at=(-0.004, 0.0, -0.012))
    return grip.moved((side * (hit.x + 0.004), y, z), scale=(side, 1, 1))


def fitted_out(car, skin):
    """Seats, dashboard, floor and the lining of roof and pillars."""
    f = car.form
    coarse = Skin(f, 420, 0.06)
    for ends in side_windows(car, coarse):
        coarse.cut(ends, GLASS._replace(region="Hole"), 90, fine=0.3)
    glazed_plain(car, coarse)
    for outline in door_outlines(car, coarse):
        coarse.cut(outline, GLASS._replace(region="Hole"), 90, fine=0.3)
    cowl, back = f.screen[0][0], max(f.back[1][0], min(car.seats) - 0.55)
    coarse.drop(lambda p: p.z < car.floor + 0.05 or not back < p.y < cowl - 0.05)
    coarse.take("Hole")
    inside = lining(coarse.shape(), 0.03).both_sides()
    inside.faces = [face for face in inside.faces if face.surface == LINING]
    hip = car.floor + 0.15
    for x in (car.driver, -car.driver):
        inside.add(seat(), at=(x, car.seats[0], hip))
    for y in car.seats[1:]:
        inside.add(seat(f.cabin[0] * 2 - 0.42), at=(0, y, hip + 0.02))
    dash = cowl - car.dash, f.screen[0][1] - 0.055
    width = 2 * f.cabin[0] - 0.13
    inside.add(dashboard(width, car.driver), at=(0, *dash))
    inside.add(console(), at=(0, dash[0] - 0.32, car.floor))
    inside.add(box((2 * f.cabin[0] - 0.06, cowl - 0.1 - back, 0.04), PLASTIC), at=(0, (cowl - 0.1 + back) / 2, car.floor - 0.02))
    top = f.screen[1]
    inside.add(box((0.25, 0.03, 0.075), BLACK, bevel=0.012).add(box((0.22, 0.002, 0.055), CHROME), at=(0, -0.016, 0.01)), at=(0, top[0] + 0.03, top[1] - 0.175))
    return inside, dash, hip


def side_windows(car, skin):
    sides = Sides(car, skin)
    ends = car.windows
    return [sides.window(back + 0.022, front - 0.022) for front, back in zip(ends, ends[1:])]


def door_outlines(car, skin):
    sides = Sides(car, skin)
    return [sides.door(back, front) for front, back in zip(car.doors, car.doors[1:])]


def glazed_plain(car, skin):
    f, solid = car.form, skin.solid
    for ends, turn in ((f.screen, 0), (f.back[::-1], 180)):
        (y0, z0), (y1, z1) = ends
        skin.cut(across(lambda z: float(solid.cabin_side(y0 + (y1 - y0) * (z - z0) / (z1 - z0), z)) - 0.10, z0 + 0.05, z1 - 0.03, 1),
                 GLASS._replace(region="Hole"), turn, fine=0.4)


def unrolled(shape, size):
    """Gives paint its place on a decal."""
    (x0, x1), (y0, y1), (_, z1) = size
    for i, f in enumerate(shape.faces):
        if f.surface.material == "Paint":
            points = [shape.points[c] for c in f.corners]
            side = 1 if sum(p.x for p in points) > 0 else -1
            shape.faces[i] = f._replace(uv=[((p.y - y0) / (y1 - y0), 0.5 + side * (abs(p.x) + z1 - p.z) / (x1 + z1) / 2) for p in points])
    return shape


COLORS = {"Trim": "#2b2d33", "Tyres": "#2d2e33", "Rims": "#d6dade"}
DARK = paint("#1c1d21")
DOORS = ("DoorFront", "DoorBack")


def carved(car, skin, glass, seams=True):
    """Windows, doors, lids, lamps, grilles and arches; answers what lies behind the skin's holes."""
    f = car.form
    skin.band(car.trim)
    skin.paint(TRIM, lambda p: p.z < car.trim)
    skin.drop(lambda p: p.z < f.clear + 0.022)
    doors = [""] * 9
    if seams:
        for door, outline in zip(DOORS, door_outlines(car, skin)):
            skin.frame(outline, 0.007, SEAM, BODY._replace(region=door), 90)
        doors[:len(car.doors) - 1] = DOORS
    for outline, door in zip(side_windows(car, skin), doors):
        skin.frame(outline, 0.022, TRIM._replace(region=door), glass._replace(region=door), 90)
    glazed(car, skin, glass)
    if seams:
        nose = max(y for _, y in f.front)
        half, far = car.bonnet
        skin.frame(softened(across(lambda y: half, f.screen[0][0] + 0.05, nose - far, 4), 0.10), 0.007, SEAM, BODY._replace(region="Bonnet"), "top")
        if car.lid:
            skin.frame(car.lid, 0.007, SEAM, BODY, 180)
    lamps(skin, car.head, False)
    lamps(skin, car.tail, True)
    behind = Shape()
    for outline, height, depth, turn in car.openings:
        skin.cut(shifted(outline, 0, height), BLACK._replace(region="Opening"), turn)
        behind.add(skin.sink("Opening", Vector((0, -depth if turn == 0 else depth, 0)), TRIM).both_sides())
    for outline, height, turn, surface in car.marks:
        skin.cut(shifted(outline, 0, height), surface, turn)
    for axle in (f.axle, -f.axle):
        skin.cut(shifted(circle(f.wheel + f.arch, 26), axle, f.wheel), DARK._replace(region="Arch"), 90)
        behind.add(skin.sink("Arch", Vector((-0.34, 0, 0)), DARK).both_sides())
    return behind


def player_car(name, car):
    f = car.form
    skin = Skin(f)
    size = skin.shape().both_sides().bounds()
    model = Model(reach=0.8, colors={"Paint": car.color, **COLORS}).part("Car")
    details = carved(car, skin, GLASS)
    shine(skin, model)
    details.add(front_and_rear(car, skin, True))
    at = mirror_place(car, skin)
    mirrors = [mirror(car.high).moved((x * at.x, at.y, at.z), scale=(x, 1, 1)) for x in (1, -1)]

    linings = Shape()
    for side, x in (("Right", 1), ("Left", -1)):
        for row, hinge, end in zip(DOORS, car.doors, car.doors[1:]):
            door = skin.region(row)
            inner = lining(door, 0.055)
            door.add(inner)
            if x < 0:
                door = door.moved(scale=(-1, 1, 1))
                inner = inner.moved(scale=(-1, 1, 1))
            linings.add(inner)
            door.add(handle(skin, x, end + 0.17))
            if row == "DoorFront":
                door.add(mirrors[x < 0])
            at = (x * (float(skin.solid.side(hinge, 0.6)) - 0.03), hinge, 0.6)
            model.part(row + side, unrolled(door, size).moved(tuple(-a for a in at)), at=at, parent="Car")
    jambs = skin.walls(set(DOORS), Vector((-0.05, 0, 0)), JAMB)
    # What the driver sees of his car while its skin is hidden.
    model.part("Cockpit", skin.region("Bonnet").both_sides().add(linings).add(mirrors[0]).add(mirrors[1]))
    for door in DOORS:
        skin.take(door)
    inside, dash, hip = fitted_out(car, skin)
    model.part("Interior", inside, parent="Car")
    if len(car.doors) < 2:
        details.add(mirrors[0]).add(mirrors[1])
    for x in car.pipes:
        details.add(exhaust(), at=(x, min(y for _, y in f.rear) + 0.05, f.clear + 0.035))
    for more in filter(None, (car.extra, car.near)):
        details.add(more(car, skin))
    model.part("Body", unrolled(skin.shape().add(jambs).both_sides().add(details).add(belly(car)), size), parent="Car")
    rubber, inner = tyre(f.wheel, car.tyre), rim(car.rims)
    for row, y, wheel in axles(car):
        for side, x in (("Right", 1), ("Left", -1)):
            model.part(wheel + side, rubber.moved(scale=(x, 1, 1)), at=(x * car.track, y, f.wheel), alone=True, parent="Car")
            model.part(wheel.replace("Wheel", "Rim") + side, inner.moved(turn=90 - 90 * x, scale=(car.tyre / 0.215, *[f.wheel / 0.335] * 2)),
                       alone=True, parent=wheel + side)
    model.part("SteeringWheel", steering_wheel(), at=(car.driver, dash[0] - 0.14, dash[1] - 0.045), alone=True, tilt=-22, parent="Car")
    model.part("Eyes", at=(car.driver, car.seats[0] - 0.14, hip + 0.80))
    model.part("Spoiler", at=(0, f.back[0][0] - 0.05, f.back[0][1] + 0.02) if car.lid else (0, f.back[1][0] - 0.3, f.back[1][1]))
    model.save("Cars/" + name)


def axles(car):
    return ("Front", car.form.axle, "WheelFront"), ("Back", -car.form.axle, "WheelBack")


def belly(car):
    front, rear = max(y for _, y in car.form.front), min(y for _, y in car.form.rear)
    return box((1.3 * car.form.cabin[0], front - rear - 0.3, 0.06), DARK).moved((0, (front + rear) / 2, car.form.clear - 0.01))


def mirror_place(car, skin):
    y = skin.form.screen[0][0] - 0.24
    z = float(skin.solid.top(y)) + 0.035
    return Vector((float(skin.solid.cabin_side(y, z)) - 0.02, y, z))


def traffic_car(name, car):
    """One part without doors and interior, and another of it for those far away."""
    model = Model(reach=0.8, colors={"Paint": car.color, **COLORS}).part("Car")
    for part, triangles, parent in (("Body", 560, "Car"), ("Far", 100, None)):
        skin = Skin(car.form, triangles, 0.05)
        if parent:
            shape = carved(car, skin, PANE_DARK, seams=False)
            shine(skin, model)
            shape.add(front_and_rear(car, skin, False))
            for x in (1, -1):
                at = mirror_place(car, skin)
                shape.add(mirror(car.high), at=(x * at.x, at.y, at.z), scale=(x, 1, 1))
            if car.extra:
                shape.add(car.extra(car, skin))
        else:
            shape = Shape()
            for outline in side_windows(car, skin)[:1]:
                skin.cut(outline, PANE_DARK, 90, fine=1)
            glazed_plain(car, skin)
            skin.faces = [f._replace(surface=PANE_DARK if f.surface.region == "Hole" else f.surface) for f in skin.faces]
        for _, y, _ in axles(car):
            shape.add(plain_wheel(car.form.wheel, car.tyre, 16 if parent else 7).moved((car.track, y, car.form.wheel)).both_sides())
        size = skin.shape().both_sides().bounds()
        model.part(part, unrolled(skin.shape().both_sides().add(shape).add(belly(car)), size), parent=parent)
    model.save("Traffic/" + name)
