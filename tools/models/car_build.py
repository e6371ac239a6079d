"""Builds a car from its description: cuts the windows, doors and lamps out of its skin, and fits it out."""
from dataclasses import dataclass, field
from math import atan, degrees, hypot, sqrt

import numpy as np
from car_parts import *
from car_skin import Form, Skin, finer, grown, plainer, view
from model import Model
from palette import *
from shapes import *

COLORS = {"Trim": "#2b2d33", "Tyres": "#2d2e33", "Rims": "#d6dade"}  # of materials
DOORS = "DoorFront", "DoorBack"
DARK = paint("#1c1d21")
ONE_COLOR = 0.25, 0.14  # a place on decals where all of them show the car's first colour: high on the flank, behind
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
    tail: Lamp                           # none for a truck, whose load carries them: see `board`
    color: str = "#dc3a2a"
    doors: tuple = (0.92, -0.12, -1.02)  # along the car: hinges, and the end of the last
    sill: float = 0.27                   # lower edge of the doors
    trim: float = 0.24                   # what lies lower is black plastic
    windows: tuple = (0.86, -0.12, -1.05, -1.46)  # ends of the side windows
    pillars: tuple = (0.06, 0.13)        # between the side windows and the windscreen, the rear window; measured upwards
    top: float = 0.115                   # between the side windows and the roof's middle
    brow: float = 0.035                  # between the windscreen's glass and the roof; below 0 it reaches onto the roof
    rear_glass: object = None            # where nobody should look in
    rear_window: float = 0.0             # how much lower than the form says its lower edge may lie
    openings: tuple = ()                 # grilles and the like: (outline, height, depth, turn, perhaps the number of chrome bars)
    plates: tuple = (0.45, 0.72)         # heights, front and rear
    seats: tuple = (-0.05, -0.88)        # where they stand along the car
    floor: float = 0.26
    dash: float = 0.40                   # from the foot of the windscreen to the dashboard's edge
    driver: float = -0.36                # across the car
    veneer: object = ALUMINIUM           # of the dashboard's front
    rims: str = "Twin"
    tyre: float = 0.215                  # its width
    track: float = 0.765                 # half of it, between the wheels' middles
    bonnet: tuple = (0.70, 0.19)         # half its width, and from its front edge to the nose
    lid: object = None                   # outline of the boot's lid, seen from the rear
    marks: tuple = ()                    # flat fields on the skin: (outline, height, turn, surface)
    pipes: tuple = (0.50,)               # where exhausts end, across the car
    pipe_height: float = 0.0             # 0: right below the floor; a tail that curves up has them in its bumper
    cladding: float = 0                  # width of black plastic around the arches
    bus: bool = False                    # its doors are two leaves, on the right only
    board: tuple = ()                    # (x, y, z) of flat tail lamps, and their parts
    load: tuple = ()                     # size and place of a truck's box, for its far version
    slogans: tuple = ()                  # on both sides of that box: the traffic's, then those that are parts, for the garage's trucks
    bed: tuple = ()                      # of a pickup: front, rear, half the width, depth
    sign: tuple = ()                     # on the front doors: words, height, surface, and height above the road
    step: float = 0.04                   # of the first mesh; large cars need it no finer than they are
    high: bool = False                   # with tall mirrors
    twins: bool = False                  # two tyres on each side of the rear axle
    lanterns: tuple = ()                 # headlights that stand free, in place of `head`: x, y, z, radius
    wing: object = None                  # its own spoiler, a part that another one can take the place of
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
        ahead = max(0, min(1 + (y - f.screen[1][0]) / 0.3, 1)) if is_low(c) else 0  # where a flat post would be very wide
        return min(float(self.solid.roof(y)) - c.top * (1 - ahead / 2), front, back) + more

    def belt(self, y):
        return float(self.solid.top(y)) + 0.030 + max(0, -self.form.crown[0] / 2)  # some hulls are higher at their sides

    def outline(self, back, front, low, high):
        """All between two places along the car and two lines."""
        at = [back + (front - back) * i / 90 for i in range(91)]
        at = [y for y in at if high(y) > low(y) + 0.004]
        return plainer([(y, low(y)) for y in at] + [(y, high(y)) for y in reversed(at)])

    def window(self, back, front, margin=0.0):
        return softened(self.outline(back + margin, front - margin, lambda y: self.belt(y) + margin,
                                     lambda y: self.under_roof(y, -margin)), 0.035)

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


def is_low(car):
    """One sits deep in it, and sees all of its doors."""
    return car.form.roof[len(car.form.roof) // 2][1] < 1.25


def has_slim_posts(car):
    """In high cabins one looks past a post, not along it."""
    return not (car.bus or car.high)


def post_width(car):
    """Beside the windscreen. Where the roof is narrow, its post stands right before the driver."""
    return 0.07 if is_low(car) else 0.085


def glazed(car, skin, glass):
    """Windscreen and rear window, with their rubber."""
    f, solid = car.form, skin.solid
    for ends, turn, name, pillar, drop, brow in (
            (f.screen, 0, "Windscreen", post_width(car), 0.0, car.brow),
            (f.back[::-1], 180, "RearWindow", 0.11, car.rear_window, car.brow if is_low(car) else 0.035)):
        (y0, z0), (y1, z1) = ends

        def half(z):
            y = y0 + (y1 - y0) * (z - z0) / (z1 - z0)
            return float(solid.cabin_side(y, z)) - pillar
        glass = car.rear_glass or glass if turn else glass
        shape = softened(across(half, z0 + 0.045 - drop, z1 - brow), 0.07)
        slope = (z1 - z0) / abs(y0 - y1)
        if slope < 0.25:
            continue  # a dark field among the marks is in its place
        if brow < 0 and slope < 1:  # so flat that its edges would be torn, drawn from the front
            bow, way = f.bow[turn > 0], 1 - turn / 90
            shape = [(x, y0 - way * ((z - z0) / slope + bow * x ** 2 * hypot(1, 1 / slope))) for x, z in finer(shape, 0.05)]
            turn = "top"
        skin.frame(shape, 0.035, TRIM, glass._replace(region=name), turn)


def lamps(skin, lamp, rear):
    """Cuts a lamp with its parts into the skin, but not into what lies far behind, as a pickup's cab does."""
    turn = 180 - lamp.turn if rear else lamp.turn
    right, _, way = view(turn)
    end = min(y for _, y in skin.form.rear) if rear else max(y for _, y in skin.form.front)
    middle = skin.tree().ray_cast(Vector((lamp.x, end * 0.9, lamp.height)) + way * 3, -way)[0].dot(right)

    def placed(outline):
        return [(middle + (x if rear else -x), lamp.height + z) for x, z in outline]
    names = ["Lamp"]
    skin.cut(placed(grown(lamp.outline, 0.010)), TRIM, turn, fine=0.05, deep=0.8)
    skin.cut(placed(lamp.outline), (RED_GLASS if rear else HOUSING)._replace(region="Lamp"), turn, fine=0.05, deep=0.8)
    for name, outline, glass in lamp.parts:
        skin.cut(placed(outline), glass._replace(region=name), turn, fine=0.05, only=names)
        names.append(name)


def flat_lamps(car):
    """Tail lamps on a board that looks to the rear: the dark one, and each part's glass."""
    (x, y, z), parts = car.board
    board = [(rectangle(-0.17, -0.075, 0.17, 0.075), BLACK), *((outline, glass) for _, outline, glass in parts)]
    lit = {name: drawing([(outline, glass)]).moved((x, y - 0.004, z), (90, 0, 0)) for name, outline, glass in parts}
    return lit, drawing(board).moved((x, y, z), (90, 0, 0)).both_sides()


def free_lamps(x, y, z, radius):
    """Headlights in chromed pots, with the indicator below: each part's glass, and the dark ones."""
    parts = (("LowBeam", circle(radius * 0.90, 20), LENS), ("HighBeam", circle(radius * 0.42, 16), paint("#c8d6e0", "Lamp")),
             ("BlinkerFront", shifted(circle(radius * 0.30, 12), 0, radius * 1.42), AMBER))
    lit = {name: drawing([(outline, glass)]).moved((x, y + 0.006 + 0.002 * i, z), (-90, 0, 0))
           for i, (name, outline, glass) in enumerate(parts)}
    pot = lathe([(radius * 0.25, -0.20), (radius * 0.75, -0.14), (radius, -0.02), (radius * 1.05, 0.0), (radius * 0.90, 0.004)], CHROME, 20)
    pot.add(lathe([(radius * 0.12, -0.08), (radius * 0.36, -0.02), (radius * 0.36, 0.004)], CHROME, 12), at=(0, radius * 1.42, 0))
    dark = pot.moved((x, y, z), (-90, 0, 0))
    for glass in lit.values():
        dark.add(glass)
    return lit, dark.both_sides()


def shine(skin, model, boards={}):
    """The lamps' lit glass, a little in front of the dark one, as parts of their own."""
    for group, names in {"HeadLamps": ("LowBeam", "HighBeam"), "TailLamps": ("TailLamp",), "BrakeLamps": ("BrakeLamp",),
                         "ReverseLamps": ("ReverseLamp",), "BlinkersLeft": ("BlinkerFront", "BlinkerBack"),
                         "BlinkersRight": ("BlinkerFront", "BlinkerBack")}.items():
        shapes = []
        for name in names:
            material = "LampAmber" if "Blinker" in name else "LampWhite" if LIT[name] == "#ffffff" else "LampRed"
            glass = skin.region(name)
            glass.points = [p + skin.solid.normal(p) * 0.004 for p in glass.points]
            glass = (boards.get(name) or glass).painted(paint(LIT[name], material))
            left = glass.moved(scale=(-1, 1, 1))
            shapes.append({"BlinkersRight": glass, "BlinkersLeft": left}.get(group) or left.add(glass))
        if len(names) == 1:
            model.part(group, shapes[0])
            continue
        model.part(group)
        for name, shape in zip(names, shapes):
            model.part(name + group[8:] if "Blinker" in name else name, shape, parent=group)


def laid(skin, flat, at, turn, lift=0.004):
    """A flat drawing on the skin, seen from where `turn` says."""
    right, up, way = view(turn)
    tree = skin.tree()
    starts = [Vector(at) + right * p.x + up * p.y + way * 2 for p in flat.points]
    return Shape([(tree.ray_cast(start, -way)[0] or start) + way * lift for start in starts], flat.faces)


def lining(shape, depth):
    """The inner side of a part of the skin."""
    way = Vector((-depth, 0, 0))
    return Shape([p + way for p in shape.points], [Face(f.corners[::-1], LINING) for f in shape.faces]).tidy()


def edges(shape, depth, frame):
    """Of a door that stands open: so deep below its window, and beside it."""
    def inner(p):
        return p - Vector((frame if p.z > belt else depth, 0, 0))
    belt = max(p.z for p in shape.points) - 0.20
    rim = {(a, b) for f in shape.faces for a, b in zip(f.corners, f.corners[1:] + f.corners[:1])}
    points = [p for a, b in rim if (b, a) not in rim
              for p in (shape.points[b], shape.points[a], inner(shape.points[a]), inner(shape.points[b]))]
    return Shape(points, [Face(list(range(i, i + 4)), SEAM) for i in range(0, len(points), 4)]).welded()


def frame_lining(part, skin, end=-9, foot=(9, 0)):
    """Right behind the frame of windows, from one place along the car on: the coarse lining leaves parts of it free."""
    slopes = skin.solid.normals(np.array([tuple(p) for p in part.points]))
    points = [p - Vector(slope).normalized() * 0.006 for p, slope in zip(part.points, slopes)]

    def is_frame(f):
        corners = [points[c] for c in f.corners]
        is_above = [p.z > float(skin.solid.top(p.y)) for p in corners]
        if max(p.y for p in corners) > foot[0] - 0.45:  # beside the windscreen; what reaches into the bonnet would be seen
            return any(is_above) and max(p.z for p in corners) > foot[1] + 0.03 and max(p.y for p in corners) < foot[0]
        is_gap = f.surface._replace(region="") == SEAM  # beside a door
        return (any(is_above) or is_gap) and max(p.y for p in corners) > end
    return Shape(points, [Face(f.corners[::-1], LINING) for f in part.faces if f.surface.material != "Glass" and is_frame(f)]).tidy()


def is_belt(corners, skin):
    """At the foot of the windows, before the driver's eyes."""
    return all(abs(p.z - float(skin.solid.top(p.y))) < 0.06 for p in corners)


def raised(door, skin):
    """Below its window, so that the driver doesn't see the paint behind the lining."""
    def up(p):
        return Vector((0, 0, 0.02 if abs(p.z - float(skin.solid.top(p.y))) < 0.08 else 0))
    return Shape([p + up(p) for p in door.points], door.faces)


def inner_skin(car):
    """A coarse one without its windows, for what can be seen from inside."""
    skin = Skin(car.form, 500 if is_low(car) else 300, car.step * 1.5)
    for door, outline in zip(DOORS, door_outlines(car, skin)):
        skin.cut(outline, LINING._replace(region=door), 90, fine=0.3)
        if car.bus:
            belt, ends = float(skin.solid.top(0.0)) + 0.1, sorted(y for y, _ in outline)
            top = max(z for _, z in outline) - 0.06
            skin.cut(rectangle(ends[0] + 0.05, belt, ends[-1] - 0.05, top), LINING._replace(region="Hole"), 90, fine=0.3)
    for outline in side_windows(car, skin):
        skin.cut(outline, LINING._replace(region="Hole"), 90, fine=0.3)
    glazed_plain(car, skin, 0.2 if car.bus else 0.4)
    skin.take("Hole")
    cowl, foot = car.form.screen[0]
    skin.finer(0.16, lambda p: p.y > cowl - 0.8 and abs(p.z - foot) < 0.25)
    return skin


def front_and_rear(car, skin, letters):
    shape, tree = Shape(), skin.tree()
    for height, turn in zip(car.plates, (0, 180) if car.tail else (0,)):
        way = view(turn)[2]
        corners = [Vector((x, 0, height + z)) for x in (0, 0.25) for z in (-0.05, 0.05)]
        hit = max((tree.ray_cast(corner + way * 9, -way)[0] or -way * 9).dot(way) for corner in corners)
        board = plate().add(plate_letters()) if letters else plate()
        shape.add(board, at=way * (hit + 0.006) + Vector((0, 0, height)), turn=turn)
    return shape


def handle(skin, side, y):
    z = float(skin.solid.top(y)) - 0.115
    hit = skin.tree().ray_cast(Vector((3, y, z)), Vector((-1, 0, 0)))[0]
    grip = box((0.030, 0.19, 0.030), slight(BODY), bevel=0.010).add(box((0.004, 0.13, 0.05), slight(SEAM)), at=(-0.004, 0.0, -0.012))
    return grip.moved((side * (hit.x + 0.004), y, z), scale=(side, 1, 1))


def pillar(car, skin):
    """The lining beside the windscreen, smoother than the coarse skin is there; and which points it covers."""
    f, solid, sides = car.form, skin.solid, Sides(car, skin)
    (y0, z0), (y1, z1) = f.screen
    lean = (y0 - y1) / (z1 - z0)
    reach, end = (0.25, z1 + 0.05) if lean < 2 else (0.16 * lean, z1 + 0.09)  # below a flat windscreen it is long

    def ahead(z):
        return y0 + (y1 - y0) * (z - z0) / (z1 - z0)

    def behind(z):
        return max(min(ahead(z + car.pillars[0] * 1.6 + 0.02), car.windows[0]), ahead(z) - reach) - 0.05

    rings = []
    for i in range(8):
        z = z0 - 0.05 + (end - z0) * i / 7
        half = float(solid.cabin_side(ahead(z), z))
        corners = [(half - 0.19, ahead(z), z), (half - 0.01, (ahead(z) + behind(z)) / 2, z), (half, behind(z), z)]
        ways = [(0, 1, 0), (0.7, 0.7, 0), (1, 0, 0)]
        rings.append([Vector(solid.settle(np.array([corner]), np.array(way))[0]) - Vector(way) * 0.06 for corner, way in zip(corners, ways)])
    for point in rings[0][:2]:
        point.z -= 0.25  # behind the dashboard, above which it would end in the air
    points = [point for ring in rings for point in ring]
    faces = [Face([a, a + 1, a + 4, a + 3], LINING) for k in range(7) for a in (3 * k, 3 * k + 1)]

    def covers(p):
        return sides.belt(p.y) - 0.02 < p.z < z1 - 0.04 and behind(p.z) - 0.10 < p.y and p.x > float(solid.cabin_side(p.y, p.z)) - 0.30
    return Shape(points, faces), covers


def fitted_out(car, skin, inner, post):
    """Seats, dashboard, floor and the lining of roof and pillars."""
    f = car.form
    cowl, back = f.screen[0][0], max(f.back[1][0], min(car.seats) - 0.55)
    last = f.back[1][0] - 0.15 if car.bus else back  # one sees all of a bus from inside, to its rear wall
    inner.band(car.floor + 0.05)
    for end in (last, cowl - 0.05, cowl - car.dash):
        inner.band(end, (0, 1, 0))
    inner.drop(lambda p: p.z < car.floor + 0.05 or not last < p.y < cowl - 0.05)
    inner.drop(lambda p: p.y > cowl - car.dash and abs(p.z - f.screen[0][1]) < 0.08)  # under the dashboard
    inner.drop(lambda p: p.y > cowl - car.dash and p.z < f.screen[0][1] + 0.16 and p.x < f.cabin[0] - 0.10)  # and before it
    if car.bus:  # beside the post's foot
        inner.drop(lambda p: p.y > cowl - car.dash and abs(p.z - f.screen[0][1]) < 0.3)
    inside = lining(inner.shape(), 0.03).add(post).both_sides()
    hip = car.floor + min(0.15, 0.15 * f.roof[1][1] / 1.4)
    for x in (car.driver, -car.driver)[:1 if car.bus else 2]:
        inside.add(seat(), at=(x, car.seats[0], hip), scale=(1, 1, headroom(car, skin, car.seats[0], hip)))
    for y in car.seats[1:]:
        if car.bus:
            inside.add(plain_seat(0.90).moved((0.70, y, hip)).both_sides())
        else:
            inside.add(seat(f.cabin[0] * 2 - 0.42), at=(0, y, hip + 0.02), scale=(1, 1, headroom(car, skin, y, hip + 0.02)))
    dash = cowl - car.dash, f.screen[0][1] - 0.055
    width = 2 * f.cabin[0] - 0.13
    inside.add(dashboard(width, car.driver, car.dash - 0.15 if car.high else car.dash + 0.06, car.veneer), at=(0, *dash))
    low, middle, high = (float(skin.solid.side(dash[0] + 0.08, z)) for z in (car.floor, (car.floor + dash[1]) / 2, dash[1] - 0.1))
    wall = 2 * max(width / 2, min(middle - 0.06, low - 0.02, high - 0.02))
    inside.add(box((wall, 0.03, dash[1] - car.floor - 0.1), PADDING), at=(0, dash[0] + 0.08, car.floor))
    inside.add(scuttle(car, skin))
    inside.add(console(), at=(0, dash[0] - 0.32, car.floor))
    front = cowl - 0.1
    between = 2 * (f.axle - f.wheel - f.arch - 0.02)  # the wheels
    sides = 2 * max(f.cabin[0] - 0.03, float(skin.solid.side(0, car.floor + 0.03)) - 0.065)
    for width, length, y in ((2 * car.track - 0.45, front - back, (front + back) / 2), (sides, between, 0)):
        inside.add(box((width, length, 0.04), PLASTIC), at=(0, y, car.floor - 0.02))
    return inside.add(inner_mirror(car, skin, driver_eyes(car, skin, hip))), dash, hip


def scuttle(car, skin):
    """Around the dashboard, along the windscreen's foot and the doors, where one would see the road between them."""
    f, solid = car.form, skin.solid
    (cowl, foot), (y1, z1) = f.screen
    run, rise = cowl - y1, z1 - foot
    end, arch = cowl - car.dash - 0.02, f.axle - f.wheel - f.arch - 0.05

    def ahead(x):
        """Right behind the windscreen."""
        return cowl - (0.045 * run + f.bow[0] * x ** 2 * hypot(run, rise)) / rise - 0.025

    def side(y):
        return float(solid.cabin_side(y, max(foot, float(solid.top(y))))) - 0.06
    front = [(x, ahead(x)) for x in (f.cabin[0] * i / 16 for i in range(17)) if x < side(ahead(x))]
    corner = front[-1][1]
    line = [(x, y, foot + 0.045 + 0.02 * (x / f.cabin[0]) ** 2, PADDING) for x, y in front]
    for i in range(7):
        y = corner + (end - corner) * i / 6
        belt = float(solid.top(y))
        line.append((side(y), y, belt + max(0, line[len(front) - 1][2] - belt) * max(0, 1 - (corner - y) / 0.2), LINING))
    belt = line[-1][2] - 0.05
    line.append((float(solid.side(end, belt)) - 0.06, end, belt, LINING))  # to the door
    points = []
    for x, y, z, _ in line:
        out = Vector((x / f.cabin[0], 1 - x / f.cabin[0], 0)).normalized() * 0.01
        points += [Vector((x, y, car.floor if y < arch else foot - 0.18)), Vector((x, y, z)), Vector((x, y, z)) + out]
    faces = [Face([a, a + 3, a + 4, a + 1], line[k + 1][3]) for k in range(len(line) - 1) for a in (3 * k, 3 * k + 1)]
    return Shape(points, faces).both_sides()


def driver_eyes(car, skin, hip):
    return car.driver, car.seats[0] - 0.14, hip + 0.80 * headroom(car, skin, car.seats[0], hip)


def inner_mirror(car, skin, eyes):
    """In the driver's sight, but so far away that it doesn't hide half of the crossroads."""
    (y0, z0), (y1, z1) = car.form.screen
    lean = (y0 - y1) / (z1 - z0)
    y = max(y1 + 0.03, eyes[1] + 0.60)
    z = min(z1 - 0.175, z1 - (y - y1) / lean - 0.09, eyes[2] + 0.17)
    x = min(0, eyes[0] + 0.36)
    foot = skin.tree().ray_cast(Vector((x, y, z + 0.06)), Vector((0, 0.7, 0.7)))[0]  # on the glass
    if car.high:  # so low that the instructor's words don't hide it; its foot shows right above it
        z = max(eyes[2] + 0.07, z0 + 0.22)
        foot = skin.tree().ray_cast(Vector((x, y, z + 0.11)), Vector((0, 1, 0.2)))[0]
    shape = box((0.25, 0.03, 0.075), BLACK, bevel=0.012).add(box((0.22, 0.002, 0.055), CHROME), at=(0, -0.016, 0.01))
    shape = shape.moved((x, y, z)).add(tube([(x, y, z + 0.06), foot], 0.008, BLACK, 5))
    if car.high:
        shape.add(box((0.06, 0.016, 0.045), BLACK, bevel=0.012), at=foot - Vector((0, 0.01, 0.022)), turn=(degrees(atan(lean)), 0, 0))
    return shape


def headroom(car, skin, y, hip):
    """By how much a seat must be lower than others to fit below the roof."""
    f = car.form
    behind = y - 0.50
    roof = min(float(skin.solid.roof(behind)), Sides(car, skin).line(f.back, behind) if behind < f.back[0][0] else 9)
    return min(1, (roof - 0.12 - hip) / 0.88)


def side_windows(car, skin):
    sides = Sides(car, skin)
    ends = car.windows
    return [sides.window(back + 0.022, front - 0.022) for front, back in zip(ends, ends[1:])]


def door_outlines(car, skin):
    sides = Sides(car, skin)
    return [sides.door(back, front) for front, back in zip(car.doors, car.doors[1:])]


def glazed_plain(car, skin, fine=0.4):
    f, solid = car.form, skin.solid
    for ends, turn, post in ((f.screen, 0, post_width(car) + 0.015), (f.back[::-1], 180, 0.10)):
        (y0, z0), (y1, z1) = ends
        skin.cut(across(lambda z: float(solid.cabin_side(y0 + (y1 - y0) * (z - z0) / (z1 - z0), z)) - post, z0 + 0.05, z1 - 0.03,
                        1),
                 PANE_DARK._replace(region="Hole"), turn, fine=fine)


def unrolled(shape, size):
    """Gives paint its place on a decal: from the tail to the nose, and across it. The middle half is the car seen from above,
    with nose and tail; the rest are the flanks, down to the road."""
    (x0, x1), (y0, y1), (_, z1) = size
    for i, f in enumerate(shape.faces):
        if f.surface.material == "Paint" and not f.uv:
            points = [shape.points[c] for c in f.corners]
            side = 1 if sum(p.x for p in points) > 0 else -1
            flank = abs((points[1] - points[0]).cross(points[2] - points[0]).normalized().x) > 0.7
            shape.faces[i] = f._replace(uv=[((p.y - y0) / (y1 - y0), 0.5 + side * (0.5 - p.z / z1 / 4 if flank else abs(p.x) / x1 / 4))
                                            for p in points])
    return shape


def on_right(outline, height, turn):
    """For the skin, which is the right half; who looks at the front has it on his left."""
    return [(-x if turn == 0 else x, y + height) for x, y in outline]


def between_doors(car, skin):
    """Seen from above: below a flat windscreen the doors' frames would reach far inwards. It ends at the glass all along, or a
    frame that stops halfway would stand before it like a tooth."""
    f, solid, sides = car.form, skin.solid, Sides(car, skin)

    def half(y):
        return max(float(solid.cabin_side(y, min(sides.line(f.screen, y), float(solid.roof(y))))) + 0.01,
                   float(solid.cabin_side(y, sides.under_roof(y, -0.012))))
    cowl, end = f.screen[0][0], f.back[0][0]
    at = [end + (cowl - end) * i / 40 for i in range(41)]
    return [(half(y), y) for y in at] + [(-half(y), y) for y in reversed(at)]


def close_flat_gaps(skin):
    """Where the skin below the windows is seen from above, a door's gap would be a broad dark wedge."""
    for i, face in enumerate(skin.faces):
        middle = sum((skin.points[c] for c in face.corners), Vector()) / 3
        is_shoulder = middle.z < float(skin.solid.top(middle.y)) + 0.15 and skin.solid.normal(middle).x < 0.4
        if is_shoulder and face.surface._replace(region="") == SEAM:
            skin.faces[i] = face._replace(surface=BODY._replace(region=face.surface.region))


def carved(car, skin, glass, seams=True):
    """Windows, doors, lids, lamps, grilles and arches; answers what lies behind the skin's holes."""
    f = car.form
    skin.band(car.trim)
    skin.paint(TRIM, lambda p: p.z < car.trim)
    skin.band(f.clear + 0.022)
    skin.drop(lambda p: p.z < f.clear + 0.022)
    doors, free = [""] * 9, ("", *DOORS)
    if is_low(car):
        skin.cut(between_doors(car, skin), BODY._replace(region="Roof"), "top")
    if seams or car.bus:
        for door, outline in zip(DOORS, door_outlines(car, skin)):
            skin.frame(outline, 0.007, SEAM, BODY._replace(region=door), 90, only=free)
            if car.bus:
                (back, low), (front, high) = (f(zip(*outline)) for f in (lambda xy: map(min, xy), lambda xy: map(max, xy)))
                skin.cut(softened(rectangle(back + 0.05, low + 0.10, front - 0.05, high - 0.06), 0.04),
                         glass._replace(region=door), 90)
    close_flat_gaps(skin)
    if not car.bus:
        doors[:len(car.doors) - 1] = DOORS[:len(car.doors) - 1]
    for outline, door in zip(side_windows(car, skin), doors):
        skin.frame(outline, 0.022, TRIM._replace(region=door), glass._replace(region=door), 90, only=free)
    glazed(car, skin, glass)
    if seams and car.bonnet:
        nose = max(y for _, y in f.front)
        half, far = car.bonnet
        skin.frame(softened(across(lambda y: half, f.screen[0][0] + 0.05, nose - far, 4), 0.10), 0.007, SEAM,
                   BODY._replace(region="Bonnet"), "top")
        if car.lid:
            skin.frame(car.lid, 0.007, SEAM, BODY, 180)
    if car.head:
        lamps(skin, car.head, False)
    if car.tail:
        lamps(skin, car.tail, True)
    behind = Shape()
    for outline, height, depth, turn, *bars in car.openings:
        skin.cut(on_right(outline, height, turn), BLACK._replace(region="Opening"), turn)
        low, high = (f(y for _, y in outline) for f in (min, max))
        for i in range(*bars) if bars and seams else ():
            middle = low + (high - low) * (i + 0.5) / bars[0]
            skin.cut(rectangle(-1, height + middle - 0.007, 1, height + middle + 0.007), CHROME._replace(region="Opening"), turn,
                     only=("Opening",))
        behind.add(skin.sink("Opening", view(turn)[2] * -depth, TRIM).both_sides())
    for outline, height, turn, surface in car.marks:
        skin.cut(on_right(outline, height, turn), surface, turn)
    if car.bed:
        front, rear, half, depth = car.bed
        skin.cut([(half, front), (-half, front), (-half, rear), (half, rear)], TRIM._replace(region="Bed"), "top", fine=0.5)
        behind.add(skin.sink("Bed", Vector((0, 0, -depth)), TRIM).both_sides())
    for axle in (f.axle, -f.axle):
        if car.cladding:
            skin.cut(shifted(circle(f.wheel + f.arch + car.cladding, 26), axle, f.wheel), TRIM, 90)
        skin.cut(shifted(circle(f.wheel + f.arch, 26), axle, f.wheel), DARK._replace(region="Arch"), 90)
        middle, radius = Vector((axle, f.wheel)), f.wheel + f.arch - 0.01
        skin.paint(DARK._replace(region="Arch"), lambda p: p.x > car.track - 0.25 and (p.yz - middle).length < radius)
        behind.add(skin.sink("Arch", Vector((-0.34, 0, 0)), DARK).both_sides())
    return behind


def player_car(name, car):
    f = car.form
    skin = Skin(f, 800 if car.bus else 1400, car.step)
    size = skin.shape().both_sides().bounds()
    model = Model(reach=0.8, colors={"Paint": car.color, **COLORS}).part("Car")
    details = carved(car, skin, GLASS).add(lamps_of(car, skin, model)).add(front_and_rear(car, skin, True))
    coarse = inner_skin(car)
    post, covers = pillar(car, skin)
    if has_slim_posts(car):
        end = min(f.screen[1][0] - 0.6, car.seats[0] - 0.3)  # behind the driver's eyes
        post = frame_lining(skin.region("", "Roof"), skin, end, f.screen[0])

        def covers(p):
            return p.y > end and p.z > float(skin.solid.top(p.y)) + 0.03
        coarse.band(end, (0, 1, 0))
    coarse.drop(covers)
    if has_slim_posts(car):  # what is left there would stand before a window like a tooth
        coarse.points = [Vector((p.x, p.y, float(skin.solid.top(p.y)) + 0.03)) if covers(p) else p for p in coarse.points]
    add_doors(car, skin, coarse, size, model)
    if car.bus:
        details.add(wall_for_doors(skin)).add(mirrors(car, skin))
    jambs = skin.walls(set(DOORS), Vector((-0.05, 0, 0)), TRIM if car.bus else JAMB)
    if has_slim_posts(car):  # beside the windows they would stand in the driver's view
        jambs.faces = [f for f, corners in ((f, [jambs.points[c] for c in f.corners]) for f in jambs.faces)
                       if all(p.z < float(skin.solid.top(p.y)) + 0.03 for p in corners) and not (is_low(car) and is_belt(corners, skin))]
    wall = lining(coarse.region(*DOORS), 0.03).moved(scale=(-1, 1, 1)) if car.bus else Shape()  # it has doors on the right only
    for door in DOORS:
        skin.take(door)
        coarse.take(door)
    inside, dash, hip = fitted_out(car, skin, coarse, post)
    inside.add(wall)
    model.part("Interior", inside, parent="Car")
    pipe_end = min(y for _, y in f.rear) + 0.05, f.clear + 0.035
    if car.pipe_height:
        pipe_end = float(skin.solid.rear(car.pipe_height + 0.04)) - 0.025, car.pipe_height
    for x in car.pipes:
        details.add(exhaust(), at=(x, *pipe_end))
    for more in filter(None, (car.extra, car.near)):
        details.add(more(car, skin))
    numbers = {part: Shape(details.points, [f for f in details.faces if f.surface.region == part]).tidy() for part in NUMBERS}
    details.faces = [f for f in details.faces if f.surface.region not in NUMBERS]
    model.part("Body", unrolled(skin.shape().add(jambs).both_sides().add(details.tidy()).add(belly(car)), size), parent="Car")
    model.part("Number", numbers["Number"], parent="Car")
    model.part("OpponentNumber", numbers["OpponentNumber"])
    add_wheels(car, model)
    model.part("SteeringWheel", steering_wheel(), at=(car.driver, dash[0] - 0.14, dash[1] - 0.018), alone=True, tilt=-22,
               parent="Car")
    for dial, x in (("Speedometer", -DIALS[0]), ("Tachometer", DIALS[0])):
        model.part(dial, needle(), at=(car.driver + x, dash[0] + DIALS[1] - 0.0024, dash[1] + DIALS[2] + 0.0008), alone=True,
                   tilt=-18, parent="Car")
    model.part("Eyes", at=driver_eyes(car, skin, hip))
    for slogan in car.slogans[1:]:
        model.part(slogan, on_load(car, slogan), alone=True)
    if car.wing:
        model.part("Wing", unrolled(car.wing(car, skin), size), parent="Car")
    model.part("Spoiler", at=tail_edge(car, skin))
    model.part("Roof", at=(0, (f.screen[1][0] + f.back[0][0]) / 2, max(float(skin.solid.roof(y)) for y in (f.screen[1][0], f.back[0][0], 0))))
    model.save("Cars/" + name)


def tail_edge(car, skin):
    """Where a spoiler stands: on the boot, or on the roof of a car that ends below it."""
    (y0, z0), (y1, z1) = car.form.back
    end = min(y for _, y in car.form.rear)
    if y1 - end > 0.3 or (z0 - z1) / (y0 - y1) < 0.55:
        return 0, end + 0.20, float(skin.solid.top(end + 0.20))
    return 0, y0 - 0.03, z0 + 0.03


def lamps_of(car, skin, model):
    """Adds the lit ones to the model, and answers the dark ones that the skin doesn't carry."""
    boards, dark = flat_lamps(car) if car.board else ({}, Shape())
    if car.lanterns:
        lit, pots = free_lamps(*car.lanterns)
        boards, dark = boards | lit, dark.add(pots)
    shine(skin, model, boards)
    return dark


def add_doors(car, skin, coarse, size, model):
    for side, x in (("Right", 1), ("Left", -1))[:1 if car.bus else 2]:
        for row, hinge, end in zip(DOORS, car.doors, car.doors[1:]):
            door = skin.region(row)
            frame = frame_lining(door, skin)
            rim = edges(door, 0.055, 0 if has_slim_posts(car) else 0.055)
            rim.faces = [f for f in rim.faces if not is_low(car) or not is_belt([rim.points[c] for c in f.corners], skin)]
            door.add(rim).add(frame).add(lining(coarse.region(row) if is_low(car) else raised(coarse.region(row), skin), 0.055))
            if x < 0:
                door = door.moved(scale=(-1, 1, 1))
            if not car.bus:
                door.add(handle(skin, x, end + 0.17))
                if row == "DoorFront":
                    door.add(mirrors(car, skin, (x,))).add(signs(car, skin, (x,)))
            elif row == "DoorBack":
                hinge = end
            at = (x * (float(skin.solid.side(hinge, 0.6)) - 0.03), hinge, 0.6)
            model.part(row + side, unrolled(door, size).moved(tuple(-a for a in at)), at=at, parent="Car")


def wall_for_doors(skin):
    """On a bus's left side: the same windows, closed below the belt."""
    low = skin.solid.top(0.0) + 0.1
    doors = skin.region(*DOORS)
    return Shape(doors.points, [f._replace(surface=BODY) if max(doors.points[c].z for c in f.corners) < low else f
                                for f in doors.faces]).moved(scale=(-1, 1, 1))


def signs(car, skin, sides=(1, -1)):
    shape = Shape()
    for x in sides if car.sign else ():
        *words, height = car.sign
        shape.add(laid(skin, flat_lettering(*words), (x, sum(car.doors[:2]) / 2, height), x * 90))
    return shape


def on_load(car, slogan):
    (width, _, _), (_, middle, _) = car.load
    shape = Shape()
    for x in (1, -1):
        shape.add(lettering(slogan, 0.30, WHITE), at=(x * (width / 2 + 0.016), middle, 2.0), turn=-x * 90)
    return shape


def mirrors(car, skin, sides=(1, -1)):
    y = skin.form.screen[0][0] - 0.24
    z = float(skin.solid.top(y)) + 0.035
    side = float(skin.solid.cabin_side(y, z)) - 0.02
    foot = skin.tree().ray_cast(Vector((3, y, z - 0.012)), Vector((-1, 0, 0)))[0].x
    shape = Shape()
    for x in sides:
        shape.add(mirror(foot - side - 0.01, car.high), at=(x * side, y, z), scale=(x, 1, 1))
    shape.faces = [f._replace(uv=[ONE_COLOR] * len(f.corners)) if f.surface.material == "Paint" else f for f in shape.faces]
    return shape


def wheel_places(car):
    """With the part's name, and 1 on the right."""
    for row, y in (("Front", car.form.axle), ("Back", -car.form.axle)):
        for side, x in (("Right", 1), ("Left", -1)):
            yield "Wheel" + row + side, x, (x * car.track, y, car.form.wheel)


def add_wheels(car, model):
    f = car.form
    rubber, inner = tyre(f.wheel, car.tyre), rim(car.rims)
    size = car.tyre / 0.215, f.wheel / 0.335, f.wheel / 0.335
    rubber.add(tube([(0, 0, 0), (-car.track, 0, 0)], 0.04, DARK, 4, caps=False))  # the axle, seen below high cars
    twins = Shape().add(rubber).add(rubber, at=(-car.tyre - 0.04, 0, 0)) if car.twins else rubber
    for wheel, x, place in wheel_places(car):
        model.part(wheel, (twins if "Back" in wheel else rubber).moved(scale=(x, 1, 1)), at=place, alone=True, parent="Car")
        model.part(wheel.replace("Wheel", "Rim"), inner.moved(turn=90 - 90 * x, scale=size), at=place, alone=True, parent="Car")


def belly(car):
    front, rear = max(y for _, y in car.form.front), min(y for _, y in car.form.rear)
    return box((1.2 * car.form.cabin[0], front - rear - 0.9, 0.06), DARK).moved((0, (front + rear) / 2, car.form.clear - 0.01))


def traffic_car(name, car, folder="Traffic"):
    """Without doors and interior, and once more in one piece for those far away."""
    model = Model(reach=0.8, colors={"Paint": car.color, **COLORS}).part("Car")
    skin = Skin(car.form, 400 if car.bus else 560, car.step * 1.25)
    details = carved(car, skin, PANE_DARK, seams=False).add(lamps_of(car, skin, model)).add(front_and_rear(car, skin, False))
    details.add(mirrors(car, skin)).add(signs(car, skin))
    for more in filter(None, (car.extra, car.wing)):
        details.add(more(car, skin))
    for slogan in car.slogans[:1]:
        details.add(on_load(car, slogan))
    details.faces = [f for f in details.faces if f.surface.region not in NUMBERS]
    model.part("Body", whole(car, skin, details.tidy()), parent="Car")
    wheels = {x: plain_wheel(car.form.wheel, car.tyre, 16).moved(scale=(x, 1, 1)) for x in (1, -1)}
    for wheel, x, place in wheel_places(car):
        model.part(wheel, wheels[x], at=place, alone=True, parent="Car")

    skin = Skin(car.form, 42 if car.high else 80, car.step * 1.25)
    for outline in side_windows(car, skin)[:1]:
        skin.cut(outline, PANE_DARK, 90, fine=1)
    glazed_plain(car, skin)
    details = box(car.load[0], WHITE).moved(car.load[1]) if car.load else Shape()
    for y in (car.form.axle, -car.form.axle):
        details.add(plain_wheel(car.form.wheel, car.tyre, 6).moved((car.track + 0.05, y, car.form.wheel)).both_sides())
    model.part("Far", whole(car, skin, details))
    model.save(f"{folder}/{name}")


def whole(car, skin, details):
    body = skin.shape().both_sides()
    size = body.bounds()
    if car.bus:
        wall, doors = wall_for_doors(skin), skin.take(*DOORS)
        body = skin.shape().both_sides().add(doors).add(wall)
    return unrolled(body.add(details).add(belly(car)), size)
