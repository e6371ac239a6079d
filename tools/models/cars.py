"""The cars. Build them all, or some: blender -b -P tools/models/cars.py -- Hatchback"""
import os
import sys
from math import cos, radians, sin

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from car_body import Body, Design, halves
from model import Model, wanted
from palette import *
from shapes import *

SEAT = paint("#6d6a70")
SEAT_LIGHT = paint("#8c878b")
PLASTIC = paint("#3b3d44")
PLASTIC_LIGHT = paint("#55575f")
LINING = paint("#a9a49c")
SCREEN = paint("#6fc3d6", "LampWhite")


def tyre(radius, width):
    """Lies on its inner side, around z."""
    r, w = radius, width / 2
    return lathe([(r * 0.66, -w * 0.9), (r * 0.90, -w), (r * 0.98, -w * 0.8), (r, -w * 0.5), (r, w * 0.5),
                  (r * 0.98, w * 0.8), (r * 0.90, w), (r * 0.70, w * 0.92), (r * 0.67, w * 0.75)], RUBBER, 26)


def rim(radius, width, spokes=5):
    """A hub with double spokes in a barrel."""
    r, w = radius * 0.67, width / 2
    shape = lathe([(r, w * 0.78), (r * 0.94, w * 0.72), (r * 0.90, w * 0.2), (r * 0.6, -w * 0.1), (0, -w * 0.1)],
                  [CHROME, CHROME, IRON, IRON], 26)
    for i in range(spokes):
        for side in (-1, 1):
            spoke = box((r * 0.78, r * 0.13, w * 0.22), CHROME, bevel=0.006, top=(1, 0.7))
            shape.add(spoke, at=(r * 0.52 * cos(radians(i * 360 / spokes + side * 9)),
                                 r * 0.52 * sin(radians(i * 360 / spokes + side * 9)), w * 0.45),
                      turn=(0, 4, i * 360 / spokes + side * 4))
    return shape.add(lathe([(r * 0.24, w * 0.4), (r * 0.2, w * 0.72), (0, w * 0.74)], [CHROME, IRON], 14))


def wheel(radius, width=0.215, spokes=5):
    """Its outer side looks to the right."""
    return tyre(radius, width).add(rim(radius, width, spokes)).moved(turn=(0, 90, 0))


def steering_wheel():
    """Around the y axis, its face to the rear."""
    ring = [(0.185 * x, 0, 0.185 * z) for x, z in circle(1, 28)]
    shape = tube(ring + ring[:1], 0.016, BLACK, 8, caps=False)
    shape.add(box((0.13, 0.035, 0.12), PLASTIC, bevel=0.015), at=(0, 0.005, -0.06))
    for x in (-1, 1):
        shape.add(box((0.11, 0.016, 0.035), PLASTIC_LIGHT, bevel=0.006), at=(x * 0.115, 0.008, -0.015))
    return shape.add(box((0.035, 0.016, 0.12), PLASTIC_LIGHT, bevel=0.006), at=(0, 0.008, -0.175))


def seat(width=0.50):
    shape = box((width, 0.50, 0.14), SEAT, bevel=0.04, top=0.94, segments=2)
    back = box((width, 0.13, 0.60), SEAT, bevel=0.045, top=(0.86, 0.8), segments=2)
    shape.add(back, at=(0, -0.26, 0.06), turn=(14, 0, 0))
    shape.add(box((width * 0.5, 0.02, 0.40), SEAT_LIGHT, bevel=0.008), at=(0, -0.215, 0.16), turn=(14, 0, 0))
    shape.add(box((width * 0.46, 0.34, 0.02), SEAT_LIGHT, bevel=0.008), at=(0, 0.03, 0.13))
    return shape.add(box((0.24, 0.09, 0.17), SEAT, bevel=0.035, segments=2), at=(0, -0.43, 0.68), turn=(10, 0, 0))


def dashboard(y, z, width=1.42):
    """Around the middle of its edge towards the driver, who sits on the left."""
    side = [(0, -0.02), (-0.03, -0.10), (0.05, -0.30), (0.20, -0.34), (0.52, -0.30), (0.52, -0.02), (0.30, 0.015), (0.04, 0.015)]
    rings = [[(x, py, pz) for py, pz in side] for x in (-width / 2, width / 2)]
    shape = loft(rings, PLASTIC).bevelled(0.015)
    shape.add(box((0.40, 0.16, 0.07), PLASTIC, bevel=0.025, top=(0.85, 0.8)), at=(-0.36, 0.10, 0.005))
    shape.add(box((0.29, 0.015, 0.17), BLACK, bevel=0.006), at=(0.02, 0.02, -0.04), turn=(-12, 0, 0))
    shape.add(box((0.26, 0.004, 0.14), SCREEN), at=(0.02, 0.010, -0.025), turn=(-12, 0, 0))
    for x in (-0.62, 0.30, 0.60):
        shape.add(box((0.13, 0.02, 0.06), PLASTIC_LIGHT, bevel=0.006), at=(x, -0.012, -0.075), turn=(-8, 0, 0))
    shape.add(box((0.22, 0.80, 0.20), PLASTIC, bevel=0.02, top=0.9), at=(0, -0.28, -0.72))
    shape.add(box((0.17, 0.30, 0.06), SEAT, bevel=0.02), at=(0, -0.55, -0.54))
    shape.add(cylinder(0.014, 0.12, CHROME, 8), at=(0, -0.10, -0.54)).add(ball(0.028, BLACK, 1), at=(0, -0.10, -0.41))
    return shape.moved((0, y, z))


def mirror():
    """At its foot, on the right side."""
    shape = box((0.20, 0.10, 0.14), BODY, bevel=0.035, top=(0.85, 0.8), segments=2).moved((0.13, 0, 0))
    shape.add(box((0.16, 0.01, 0.10), CHROME), at=(0.13, -0.052, 0.02))
    return shape.add(box((0.10, 0.05, 0.04), BLACK, bevel=0.01), at=(0.0, 0.02, 0.0))


def wheel_well(radius, depth=0.36):
    """The inside of a wheel arch, around the wheel's middle, from x 0 inwards."""
    arc = circle(radius, 12, -10, 200)
    rings = [[(x, y, z) for y, z in arc] for x in (0, -depth)]
    shape = loft(rings, BLACK, closed=False)
    return shape.add(Shape([(-depth, y, z) for y, z in arc], [Face(list(range(len(arc))), BLACK)]))


HATCHBACK = Design(
    top={0: (1.94, 0.80), 4: (1.45, 0.93), 8: (0.90, 0.99), 9: (0.13, 1.425), 10: (-0.26, 1.475), 11: (-0.72, 1.485),
         14: (-1.25, 1.455), 17: (-1.66, 1.38), 19: (-1.88, 0.99), 20: (-1.93, 0.90)},
    belt=[(-1.93, 0.97), (0, 0.90), (0.9, 0.86), (1.95, 0.72)],
    width=[(0.15, 0.80), (0.35, 0.865), (0.62, 0.885), (0.92, 0.845), (1, 0.82)],
    taper=[(-1.95, 0.86), (-1.6, 0.95), (-1.2, 1), (1.1, 1), (1.6, 0.95), (1.95, 0.84)],
    roof=0.64, crown=0.045, creases={1: 0.6, 3: 0.5, 4: 0.65}, axle=1.29, wheel=0.335, gap=0.06, flare=0.035)


def hatchback():
    d = HATCHBACK
    body = Body(d)
    model = Model(reach=0.8, colors={"Paint": "#e8563f"})
    details = Shape()

    body.frame(halves("Windscreen"), 0.03, BLACK, -0.004)
    body.frame(halves("RearWindow"), 0.03, BLACK, -0.004)
    body.frame(halves("Bonnet"), 0.006, BLACK)
    for side in ("Right", "Left"):
        for row in ("Front", "Back"):
            door, window = "Door" + row + side, "Window" + row + side
            body.frame({door, window}, 0.006, BLACK)
            body.frame({window}, 0.02, BLACK._replace(region=door), -0.004)

    lamp = softened([(-0.20, -0.045), (0.10, -0.075), (0.20, 0.02), (0.21, 0.10), (0.05, 0.085), (-0.17, 0.03)], 0.05)
    eyes = [shifted(circle(0.046, 16), 0.085, 0.008), shifted(circle(0.036, 16), -0.03, -0.005)]
    details.add(body.cling([(shifted(lamp, scale=1.08), BLACK), (lamp, paint("#aeb9c1", "Lamp")),
                            (eyes[0], paint("#f7fbff", "Lamp")), (eyes[1], paint("#f7fbff", "Lamp"))],
                           (-0.66, 1.85, 0.71), -32).both_sides())
    lit = body.cling([(e, paint("#ffffff", "LampWhite")) for e in eyes], (-0.66, 1.85, 0.71), -32, lift=0.009).both_sides()
    model.part("HeadLamps", lit)
    details.add(body.cling([(softened([(-0.42, -0.06), (0.42, -0.06), (0.52, 0.07), (-0.52, 0.07)], 0.04), BLACK)],
                           (0, 2, 0.42), 0))
    details.add(body.cling([(softened([(-0.44, -0.025), (0.44, -0.025), (0.46, 0.03), (-0.46, 0.03)], 0.015), BLACK)],
                           (0, 2, 0.70), 0))
    details.add(body.cling([(rounded(0.52, 0.115, 0.012), BLACK), (rounded(0.50, 0.10, 0.01), WHITE)], (0, 2, 0.45), 0,
                           lift=0.02))
    tail = softened([(-0.20, -0.07), (0.12, -0.10), (0.14, 0.12), (-0.08, 0.10)], 0.03)
    details.add(body.cling([(shifted(tail, scale=1.08), BLACK), (tail, paint("#b32a24", "Lamp"))],
                           (0.70, -1.85, 0.83), 180 - 32).both_sides())
    details.add(body.cling([(rounded(0.52, 0.115, 0.012), BLACK), (rounded(0.50, 0.10, 0.01), WHITE)], (0, -2, 0.66), 180,
                           lift=0.012))

    for side, x in (("Right", 1), ("Left", -1)):
        for row, hinge in (("Front", 0.86), ("Back", -0.2)):
            door = body.take({"Door" + row + side, "Window" + row + side})
            door.add(Shape(door.points, [f for f in door.faces if f.surface.material != "Glass"]).painted(LINING)
                     .inside_out(0.04))
            grip = body.cling([(rounded(0.19, 0.035, 0.012), BODY)], (x * 0.9, hinge - (0.88 if row == "Front" else 0.42), 0.78), x * 90, lift=0.025)
            door.add(grip)
            if row == "Front":
                door.add(mirror().moved(scale=(x, 1, 1)), at=(x * 0.80, hinge - 0.22, 0.93))
            model.part("Door" + row + side, door.moved((-x * 0.86, -hinge, -0.5)), at=(x * 0.86, hinge, 0.5))

    coarse = Body(d, levels=1).shell
    inside = Shape(coarse.points, [f for f in coarse.faces if f.surface.material != "Glass" and
                                   all(coarse.points[c].z > 0.9 and coarse.points[c].y < 0.8 for c in f.corners)])
    inside = inside.tidy().painted(LINING).inside_out(0.03)
    for x in (-0.36, 0.36):
        inside.add(seat(), at=(x, -0.02, 0.38))
    inside.add(seat(1.15), at=(0, -0.86, 0.40))
    inside.add(dashboard(0.55, 0.94))
    inside.add(box((1.5, 2.6, 0.04), PLASTIC), at=(0, -0.4, 0.24))
    inside.add(box((0.24, 0.03, 0.07), BLACK, bevel=0.01), at=(0, 0.20, 1.27))
    model.part("Interior", inside)

    for y in (d.axle, -d.axle):
        details.add(wheel_well(d.wheel + d.gap + 0.01).moved((0.84, y, d.wheel)).both_sides())
    details.add(box((1.5, 3.7, 0.05), BLACK), at=(0, 0, 0.19))
    model.part("Body", Shape().add(body.shell.tidy()).add(details))

    right = wheel(d.wheel)
    left = right.moved(scale=(-1, 1, 1))
    for name, y in (("Front", d.axle), ("Back", -d.axle)):
        model.part(f"Wheel{name}Right", right, at=(0.765, y, d.wheel), alone=True)
        model.part(f"Wheel{name}Left", left, at=(-0.765, y, d.wheel), alone=True)
    model.part("SteeringWheel", steering_wheel(), at=(-0.36, 0.42, 0.86), alone=True, tilt=-22)
    model.save("Cars/Hatchback")


for name, build in {"Hatchback": hatchback}.items():
    if wanted(name):
        build()
