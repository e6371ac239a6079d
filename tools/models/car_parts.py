"""What cars are equipped with: wheels, seats, dashboards, mirrors, number plates."""
from math import cos, radians, sin

from palette import *
from shapes import *

SEAT = paint("#5f5d66")
SEAT_LIGHT = paint("#8c878b")
PLASTIC = paint("#34363d")
PLASTIC_LIGHT = paint("#55575f")
LINING = paint("#a9a49c")
PADDING = paint("#85838c")            # of the dashboard, seen against the bright street
STITCHES = paint("#d8cfc0")
AMBIENT = paint("#7fd4ff", "LampWhite")
ALUMINIUM = paint("#c3c9d0")
WALNUT = paint("#a8683c")
SCARLET = paint("#c8323a")
TRIM = paint("#ffffff", "Trim")      # black plastic; its colour is the material's
RIM = paint("#ffffff", "Rims")
RIM_DARK = paint("#6a6d73", "Rims")
TYRE = paint("#ffffff", "Tyres")
TYRE_DARK = paint("#b4b4b8", "Tyres")
DIALS = 0.070, 0.036, 0.034           # from the middle before the driver, and from the dashboard's edge
BRAKE = paint("#85888e")
NUMBERS = {"Number": "DRIVE 1", "OpponentNumber": "RACE 8"}

RIM_RADIUS, RIM_WIDTH = 0.235, 0.20  # of the rims in Models/Cars/Rims; they are scaled to their wheels


def tyre(radius, width, sides=24):
    """Around the x axis, like all that turns with a wheel."""
    r, w = radius, width / 2
    inner = r * 0.70
    shape = lathe([(inner, -w * 0.95), (r * 0.88, -w), (r * 0.965, -w * 0.88), (r, -w * 0.62), (r, w * 0.62),
                   (r * 0.965, w * 0.88),
                   (r * 0.88, w), (inner, w * 0.92), (inner * 0.985, w * 0.70), (inner, -w * 0.95)],
                  [TYRE, TYRE, TYRE_DARK, TYRE, TYRE_DARK, TYRE, TYRE, TYRE, TYRE], sides)
    return shape.moved(turn=(0, 90, 0))


def barrel(sides=24):
    """The rim's bowl with the brake in it; its face looks along z."""
    r, w = RIM_RADIUS, RIM_WIDTH / 2
    shape = lathe([(r * 0.985, w * 0.80), (r * 1.005, w * 0.94), (r * 0.955, w * 0.90), (r * 0.90, w * 0.1), (0, w * 0.1)],
                  [RIM, RIM, RIM_DARK, paint("#2a2c31", "Rims")], sides)
    shape.add(lathe([(0, -w * 0.3), (r, -w * 0.3)], RIM_DARK, sides))  # nobody looks through from inside
    return shape.add(lathe([(r * 0.68, w * 0.12), (r * 0.68, w * 0.22), (0, w * 0.22)], BRAKE, 16))


def spokes(count, inner, outer, twist=0, pair=0):
    """Arms from the hub to the edge, as wide there as the two numbers say."""
    r, w = RIM_RADIUS, RIM_WIDTH / 2
    shape = Shape()
    for i in range(count):
        for side in ((-1, 1) if pair else (0,)):
            turn = 360 * i / count + side * pair
            arm = [(r * 0.12, -inner / 2), (r * 0.955, -outer / 2), (r * 0.955, outer / 2), (r * 0.12, inner / 2)]
            points = [(x, y, w * (0.74 if x < r / 2 else 0.86)) for x, y in arm]
            points += [(x, y * 1.25, z - 0.035) for x, y, z in points]
            faces = [(0, 1, 2, 3), (1, 0, 4, 5), (3, 2, 6, 7)]
            shape.add(Shape(points, [Face(list(f), RIM) for f in faces]), turn=turn + twist)
    hub = lathe([(r * 0.27, w * 0.55), (r * 0.24, w * 0.78), (r * 0.13, w * 0.84), (r * 0.12, w * 0.80), (0, w * 0.82)],
                [RIM, RIM, RIM_DARK, RIM_DARK], 14)
    return shape.add(hub)


def swept(count, inner, outer, lean):
    """Bent arms that reach the edge so many degrees further on."""
    r, w = RIM_RADIUS, RIM_WIDTH / 2
    shape = Shape()
    for i in range(count):
        points = []
        for part in (0, 0.35, 0.7, 1):
            angle, away = radians(360 * i / count + lean * part ** 1.3), r * (0.20 + 0.755 * part)
            middle = Vector((cos(angle) * away, sin(angle) * away, w * (0.72 + 0.14 * part)))
            across = Vector((-sin(angle), cos(angle), 0)) * (inner + (outer - inner) * part) / 2
            down = Vector((0, 0, -0.032))
            points += [middle - across, middle + across, middle + across * 1.3 + down, middle - across * 1.3 + down]
        shape.add(Shape(points, [Face([a + k, a + k + 4, a + (k + 1) % 4 + 4, a + (k + 1) % 4], RIM) for a in (0, 4, 8) for k in (0, 1, 3)]))
    return shape.add(lathe([(r * 0.27, w * 0.55), (r * 0.24, w * 0.76), (r * 0.10, w * 0.82), (0, w * 0.82)], [RIM, RIM, RIM_DARK], 14))


def moon():
    """A smooth disc that hides the wheel, with a dark slit around it."""
    r, w = RIM_RADIUS, RIM_WIDTH / 2
    return lathe([(r * 0.95, w * 0.72), (r * 0.86, w * 0.90), (r * 0.82, w * 0.80), (r * 0.78, w * 0.92), (r * 0.40, w * 1.06),
                  (r * 0.16, w * 1.08), (r * 0.15, w * 1.02), (0, w * 1.02)],
                 [RIM, RIM_DARK, RIM_DARK, RIM, RIM, RIM_DARK, RIM_DARK], 28)


def disc(holes, hole, cap):
    """Pressed steel with a chromed cap."""
    r, w = RIM_RADIUS, RIM_WIDTH / 2
    dark = paint("#3a3c42", "Rims")
    layers = [(circle(r * 0.95, 24), RIM)]
    layers += [(shifted(circle(r * hole, 8), r * 0.72 * cos(radians(a)), r * 0.72 * sin(radians(a))), dark)
               for a in (360 * (i + 0.4) / holes for i in range(holes))]
    shape = drawing(layers).moved((0, 0, w * 0.72))
    for p in shape.points:
        p.z -= 0.02 * (1 - min(1, p.xy.length / r))
    return shape.add(lathe([(r * cap, w * 0.6), (r * cap * 0.96, w * 0.80), (r * cap * 0.6, w * 0.98), (0, w * 1.04)], CHROME,
                           16))


RIMS = {"Twin": lambda: spokes(5, 0.030, 0.034, pair=11), "Star": lambda: spokes(5, 0.075, 0.062),
        "Sport": lambda: spokes(10, 0.026, 0.024), "Classic": lambda: disc(12, 0.085, 0.46), "Heavy": lambda: disc(8, 0.13, 0.30),
        "Turbine": lambda: swept(9, 0.040, 0.070, 34),
        "Mesh": lambda: swept(12, 0.010, 0.012, 38).add(swept(12, 0.010, 0.012, -38)),
        "Propeller": lambda: spokes(3, 0.110, 0.150), "Moon": moon}


def rim(style):
    return barrel().add(RIMS[style]()).moved(turn=(0, 90, 0))


def plain_wheel(radius, width, sides):
    """For traffic: a disc with dark gaps."""
    r, w = radius * 0.70, width / 2
    if sides < 10:
        return lathe([(radius, -w), (radius, w), (r, w), (0, w)], [TYRE, TYRE, RIM], sides).moved(turn=(0, 90, 0)).tidy()
    shape = lathe([(0, -w * 0.6), (r, -w * 0.9), (radius * 0.96, -w), (radius, -w * 0.6), (radius, w * 0.7), (radius * 0.94, w),
                   (r, w * 0.95), (r * 0.92, w * 0.6)],
                  [RIM_DARK, TYRE, TYRE, TYRE, TYRE, TYRE, RIM], sides)
    gaps = [([(r * k * cos(radians(i * 72 + a)), r * k * sin(radians(i * 72 + a))) for k,
              a in ((0.35, 10), (0.85, 8), (0.85, 64), (0.35, 62))],
             paint("#2a2c31", "Rims")) for i in range(5)]
    return shape.add(drawing([(circle(r * 0.92, sides), RIM), *gaps]), at=(0, 0, w * 0.6)).moved(turn=(0, 90, 0))


def steering_wheel(radius=0.185):
    """Around the y axis, its face to the rear."""
    ring = [(radius * x, 0, radius * z) for x, z in circle(1, 20)]
    shape = tube(ring + ring[:1], 0.0155, BLACK, 5, caps=False)
    hub = lathe([(0.068, -0.030), (0.066, 0.004), (0.052, 0.018), (0, 0.024)], PLASTIC,
                16).add(cylinder(0.015, 0.004, CHROME, 12), at=(0, 0, 0.022))
    shape.add(hub.moved(scale=(1.1, 1, 1)), at=(0, 0.012, -0.008), turn=(90, 0, 0))
    for angle in (0, 180, 270):
        shape.add(box((radius - 0.05, 0.014, 0.034), PLASTIC_LIGHT, bevel=0.005).moved((radius / 2 + 0.022, 0.008, -0.017)),
                  turn=(0, -angle, 0))
    return shape


def seat(width=0.52):
    """Its cushion's middle lies above the origin."""
    shape = box((width, 0.52, 0.15), SEAT, bevel=0.05, top=0.94)
    shape.add(box((width, 0.15, 0.62), SEAT, bevel=0.055, top=(0.82, 0.75)), at=(0, -0.27, 0.06), turn=(14, 0, 0))
    shape.add(box((width * 0.5, 0.02, 0.42), SEAT_LIGHT, bevel=0.008), at=(0, -0.212, 0.16), turn=(14, 0, 0))
    shape.add(box((width * 0.46, 0.34, 0.02), SEAT_LIGHT, bevel=0.008), at=(0, 0.03, 0.14))
    for x in ((0,) if width < 0.7 else (-width / 4, width / 4)):
        shape.add(box((0.25, 0.09, 0.17), SEAT, bevel=0.035), at=(x, -0.44, 0.71), turn=(10, 0, 0))
    return shape


def plain_seat(width):
    """For those who ride in a bus."""
    shape = box((width, 0.46, 0.12), BLUE, bevel=0.03, top=0.96)
    return shape.add(box((width, 0.10, 0.66), BLUE, bevel=0.03, top=(0.94, 0.7)), at=(0, -0.24, 0.06), turn=(10, 0, 0))


def screen(width, height):
    """A map with the way ahead, seen from the rear."""
    x, y = width / 2, height / 2
    streets = [strip([(-x, -0.02), (x, 0.03)], 0.010), strip([(-0.06, -y), (-0.03, y)], 0.010),
               strip([(0.07, -y), (0.08, y)], 0.007)]
    layers = [(rectangle(-x, -y, x, y), paint("#23303c", "Lamp")), *((s, paint("#4d6272", "Lamp")) for s in streets),
              (strip([(-0.055, -y), (-0.044, -0.008), (x * 0.7, 0.022)], 0.009), paint("#58b6ff", "LampWhite"))]
    return drawing(layers).moved(turn=(90, 0, 0))


def dashboard(width, driver, depth, veneer):
    """Around the middle of its edge towards the driver: padding with a seam, veneer below it, and a line of light between."""
    side = [(0.012, -0.03), (-0.03, -0.115), (0.05, -0.30), (0.20, -0.34), (depth, -0.30), (depth, -0.06)]
    shape = loft([[(x, y, z) for y, z in side] for x in (-width / 2, width / 2)], PADDING).bevelled(0.01)
    pad = [(depth, -0.07), (depth, -0.04), (0.5 * depth, 0.015), (0.012, 0.012), (-0.012, -0.006), (-0.008, -0.026), (0.02, -0.034)]
    shape.add(loft([[(x, y, z) for y, z in pad] for x in (-width / 2, width / 2)], PADDING).bevelled(0.006))
    shape.add(box((width * 0.98, 0.004, 0.002), STITCHES), at=(0, 0.030, 0.0125))
    shape.add(box((width * 0.97, 0.012, 0.004), AMBIENT), at=(0, -0.003, -0.037), turn=(-26, 0, 0))
    shape.add(box((width * 0.97, 0.014, 0.052), veneer, bevel=0.004), at=(0, -0.026, -0.096), turn=(-26, 0, 0))
    shape.add(instruments(), at=(driver, 0, 0))
    shape.add(box((0.30, 0.015, 0.18), BLACK, bevel=0.006), at=(driver + 0.38, 0.02, -0.005), turn=(-12, 0, 0))
    shape.add(box((0.306, 0.010, 0.186), CHROME, bevel=0.004), at=(driver + 0.38, 0.026, -0.008), turn=(-12, 0, 0))
    shape.add(screen(0.27, 0.15), at=(driver + 0.38, 0.0290, 0.0847), turn=(-12, 0, 0))
    for x in (-width / 2 + 0.10, driver + 0.66, width / 2 - 0.10):
        shape.add(vent(), at=(x, -0.030, -0.072), turn=(64, 0, 0))
    return shape


def instruments():
    """Two dials under a hood, which they light up."""
    hood = loft([[(x, 0.0, z), (x, 0.2, z * 0.7)] for x, z in ((-0.19, 0.0), (-0.155, 0.078), (0.155, 0.078), (0.19, 0.0))],
                PADDING, closed=False)
    shape = hood.inside_out(0).painted(paint("#1d3442", "LampWhite")).moved((0, -0.005, 0.012)).add(hood, at=(0, -0.005, 0.018))
    shape.add(tube([(-0.19, -0.006, 0.016), (-0.155, -0.006, 0.094), (0.155, -0.006, 0.094), (0.19, -0.006, 0.016)], 0.003, CHROME, 5))
    for x, r in ((-DIALS[0], 0.052), (DIALS[0], 0.052)):
        dial = [(circle(r, 18), CHROME), (circle(r * 0.93, 18), AMBIENT), (circle(r * 0.88, 18), BLACK)]
        for i in range(9):
            a = radians(225 - 33.75 * i)
            tick = [(r * 0.83 * cos(a + e), r * 0.83 * sin(a + e)) for e in (-0.035, 0.035)] + \
                [(r * 0.66 * cos(a + e), r * 0.66 * sin(a + e)) for e in (0.035, -0.035)]
            dial.append((tick, paint("#f2f4f6", "LampWhite")))
        shape.add(drawing(dial), at=(x, *DIALS[1:]), turn=(72, 0, 0))
    return shape


def vent():
    """A round one that looks along z."""
    shape = drawing([(circle(0.043, 16), CHROME), (circle(0.037, 16), BLACK)])
    for y in (-0.016, 0, 0.016):
        shape.add(box((0.062, 0.004, 0.004), PADDING), at=(0, y, 0.001))
    return shape


def needle():
    """Of a dial, around the y axis like the steering wheel. At rest it points down to the left."""
    hand = box((0.044, 0.002, 0.0035), RED).moved((0.017, 0, -0.002)).add(cylinder(0.007, 0.004, BLACK, 10), turn=(90, 0, 0))
    return hand.moved(turn=(0, 135, 0))


def console():
    """Between the front seats, with the gear lever."""
    shape = box((0.22, 0.86, 0.20), PLASTIC, bevel=0.025, top=0.88)
    shape.add(box((0.17, 0.30, 0.06), SEAT, bevel=0.02), at=(0, -0.27, 0.19))
    return shape.add(cylinder(0.012, 0.12, CHROME, 8), at=(0, 0.20, 0.19)).add(ball(0.028, BLACK, 1), at=(0, 0.20, 0.32))


def mirror(foot, high=False):
    """The one on the right, about where it stands on the body; `foot` is where its arm begins."""
    size = (0.17, 0.11, 0.30) if high else (0.185, 0.12, 0.125)
    shape = box(size, TRIM if high else BODY, bevel=0.042, top=(0.86, 0.82), segments=2).moved((0.115, 0, 0.015))
    shape.add(box((size[0] * 0.78, 0.01, size[2] * 0.72), CHROME), at=(0.115, -size[1] / 2 + 0.002, 0.01 + size[2] * 0.13))
    return shape.add(box((0.055 - foot, 0.06, 0.04), TRIM, bevel=0.014), at=((0.055 + foot) / 2, 0.005, -0.012))


def plate():
    """Looks forward; stands on its middle."""
    board = box((0.52, 0.012, 0.118), slight(BLACK)).add(box((0.50, 0.014, 0.10), slight(WHITE)), at=(0, 0.002, 0.009))
    board.add(box((0.045, 0.002, 0.10), slight(BLUE)), at=(0.2275, 0.0095, 0.009))
    return board.moved((0, 0, -0.059))


def plate_letters():
    """The player's, and those that an opponent's car shows in their place."""
    shape = Shape()
    for part, text in NUMBERS.items():
        shape.add(lettering(text, 0.055, BLACK._replace(region=part)))
    return shape.moved((-0.02, 0.0108, -0.027))


def exhaust():
    """A pipe that ends at the origin."""
    return lathe([(0.0, 0.02), (0.028, 0.02), (0.032, 0.0), (0.038, 0.0), (0.038, 0.18)],
                 [BLACK, BLACK, CHROME, STEEL], 12).inside_out(0).moved(turn=(-90, 0, 0))
