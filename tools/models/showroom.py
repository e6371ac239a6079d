"""The garage: an old roundhouse for engines, with its turntable, rails and five gates. blender -b -P tools/models/showroom.py"""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from model import Model
from palette import *
from shapes import *

RADIUS, HEIGHT, TABLE = 17.0, 6.6, 6.2   # metres: of the hall, of its wall, of the turntable
GATES = {-56: YELLOW, -28: ORANGE, 0: NAVY, 28: RED, 56: TEAL}  # degrees from the middle of the wall that the camera looks at
WALL, STEEL = paint("#9a6450", "Brick"), paint("#55504c", "Trim")
# The game's GarageColors paints roof, foot, floor and planks: here stands only how much darker than its paint a place is.
PAINTED, SHADED, GAP = paint("#ffffff"), paint("#d8d8d8"), paint("#8a8a8a")


def on_wall(shape, angle, away=0.0, z=0.0):
    """Stands at the wall and looks to the middle."""
    a = radians(angle)
    return shape.moved((sin(a) * (RADIUS - away), cos(a) * (RADIUS - away), z), 180 - angle)


def arch(width, height, steps=8):
    return [(-width / 2, 0), (width / 2, 0), *((width / 2 * cos(radians(a)), height - width / 2 + width / 2 * sin(radians(a)))
                                                for a in range(0, 181, 180 // steps))]


def gate(color):
    """Two leaves under an arch, with a lamp above."""
    shape = prism(arch(4.7, 4.9), 0.14, CREAM).moved((0, 0.10, 0), (90, 0, 0))
    shape.add(prism(arch(4.2, 4.6), 0.10, color).moved((0, 0.18, 0), (90, 0, 0)))
    for x in (-1.06, 1.06):
        shape.add(box((1.90, 0.05, 0.10), darker(color)), at=(x, 0.20, 1.0)).add(box((1.90, 0.05, 0.10), darker(color)), at=(x, 0.20, 2.3))
        shape.add(box((1.50, 0.04, 0.70), paint("#ffe9bd", "LampWhite")), at=(x, 0.19, 2.50))
    shape.add(box((0.06, 0.06, 4.4), IRON), at=(0, 0.20, 0))
    return shape.add(cylinder(0.34, 0.22, IRON, 14, top=0.35), at=(0, 0.85, 5.25)).add(cylinder(0.30, 0.03, paint("#ffe9bd", "LampWhite"), 14), at=(0, 0.85, 5.22))


def window():
    shape = prism(arch(1.7, 3.3), 0.10, IRON).moved((0, 0.06, 1.2), (90, 0, 0))
    shape.add(prism(arch(1.5, 3.1), 0.06, paint("#cfe6f2", "Pane")).moved((0, 0.10, 1.3), (90, 0, 0)))
    for x in (-0.25, 0.25):
        shape.add(box((0.05, 0.04, 3.0), IRON), at=(x, 0.14, 1.3))
    for z in (2.1, 2.9, 3.7):
        shape.add(box((1.5, 0.04, 0.05), IRON), at=(0, 0.14, z))
    return shape


def wall(low, high, surface):
    return loft([[(x, y, z) for x, y in circle(RADIUS, 72)] for z in (low, high)], surface, caps=False).inside_out(0)


def hall():
    shape = wall(1.0, HEIGHT, WALL)
    for angle, color in GATES.items():
        shape.add(on_wall(gate(color), angle))
    for angle in (-70, -42, -14, 14, 42, 70, *range(90, 271, 20)):
        shape.add(on_wall(window(), angle))
    for angle in range(0, 360, 15):  # the roof's beams, around a round hole for the sky
        a = radians(angle + 7.5)
        ends = [(sin(a) * r, cos(a) * r, z) for r, z in ((RADIUS, HEIGHT - 0.4), (6.5, HEIGHT + 2.2))]
        shape.add(tube(ends, 0.13, WOOD_DARK, 4))
    return shape.add(tube([(x, y, HEIGHT + 2.45) for x, y in circle(6.45, 48)] + [(6.45, 0, HEIGHT + 2.45)], 0.12, paint("#fff4dd", "LampWhite"), 6))


def roof():
    return loft([[(x, y, z) for x, y in circle(r, 48)] for r, z in ((RADIUS, HEIGHT), (6.5, HEIGHT + 2.6))], PAINTED, caps=False).inside_out(0)


def floor():
    layers = [(circle(RADIUS, 72), PAINTED), (circle(TABLE + 0.9, 64), SHADED)]
    for angle in GATES:
        a = radians(angle)
        way, side = (sin(a), cos(a)), (cos(a), -sin(a))
        for x in (-0.72, 0.72):
            ends = [(way[0] * r + side[0] * x, way[1] * r + side[1] * x) for r in (TABLE, RADIUS - 0.1)]
            layers.append((strip(ends, 0.16), STEEL))
    return drawing([*layers, (circle(TABLE, 64), None)])


def turntable():
    """Turns with the car: planks, two rails, and a ring of light around them."""
    layers = [(circle(TABLE, 64), paint("#fff4dd", "LampWhite")), (circle(TABLE - 0.12, 64), STEEL), (circle(TABLE - 0.28, 64), PAINTED)]
    for i in range(-14, 15):
        half = (max(0, (TABLE - 0.27) ** 2 - (i * 0.42) ** 2)) ** 0.5
        layers.append((rectangle(-half, i * 0.42 - 0.012, half, i * 0.42 + 0.012), GAP))
    for x in (-0.72, 0.72):
        layers.append((rectangle(x - 0.05, -TABLE + 0.5, x + 0.05, TABLE - 0.5), STEEL))
    return drawing(layers)


house = Model(reach=2.5).part("Hall", hall()).part("Foot", wall(0, 1.0, PAINTED)).part("Roof", roof())
house.part("Floor", floor(), at=(0, 0, -0.01)).part("Turntable", turntable(), at=(0, 0, 0.01), alone=True).save("Garage/Roundhouse")
