"""Animals that cross the road: blender -b -P tools/models/animals.py -- Duck"""
import os
import sys
from math import sin

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from model import Model, wanted
from palette import *
from shapes import *

BEAK, DOWN, FUR, BELLY = (paint(c) for c in ("#f08c2e", "#ffd84a", "#b5723f", "#f0dcc0"))


def duck(body, head, collar=None, size=1.0):
    """Half a metre long at full size; `size` makes the body smaller, and the head less so."""
    shape = ball(1, body, 2).moved((0, 0, 0.21), scale=(0.14, 0.22, 0.125))
    shape.add(tube([(0, -0.17, 0.24), (0, -0.27, 0.33)], [0.06, 0.012], body, 7))
    for x in (-1, 1):
        shape.add(ball(1, darker(body, 0.88), 1), at=(x * 0.125, -0.03, 0.23), scale=(0.03, 0.15, 0.075))
        shape.add(tube([(x * 0.055, 0, 0.1), (x * 0.055, 0.01, 0.015)], 0.012, BEAK, 5)).add(box((0.07, 0.1, 0.015), BEAK), at=(x * 0.055, 0.03, 0))
    shape = shape.moved(scale=size)
    big = size ** 0.6
    neck, top = (0, 0.13 * size, 0.27 * size), (0, 0.17 * size + 0.02, 0.27 * size + 0.15 * big)
    shape.add(tube([neck, top], [0.065 * size, 0.05 * big], collar or body, 8))
    shape.add(ball(0.075 * big, head, 2), at=top)
    shape.add(box((0.065 * big, 0.1 * big, 0.022 * big), BEAK, bevel=0.006), at=(0, top[1] + 0.1 * big, top[2] - 0.03 * big))
    for x in (-1, 1):
        shape.add(ball(0.014 * big, BLACK, 1), at=(x * 0.062 * big, top[1] + 0.035 * big, top[2] + 0.018 * big))
    return shape


def deer(legs, rise):
    """Its legs as (y, z) of knee and hoof from where they begin, the front ones first; `rise` lifts the chest."""
    shape = ball(1, FUR, 2).moved((0, 0, 0.95), (rise, 0, 0), (0.2, 0.5, 0.23))
    shape.add(ball(1, BELLY, 1), at=(0, 0, 0.9), turn=(rise, 0, 0), scale=(0.15, 0.4, 0.2))
    lift = sin(rise * 0.0175) * 0.4
    chest, tail = (0, 0.4, 1.0 + lift), (0, -0.46, 1.05 - lift)
    head = (0, 0.72, 1.5 + lift)
    shape.add(tube([chest, head], [0.15, 0.075], FUR, 9)).add(ball(1, FUR, 2), at=head, turn=(-18, 0, 0), scale=(0.09, 0.13, 0.1))
    shape.add(tube([head, (0, 0.95, 1.42 + lift)], [0.08, 0.045], FUR, 8)).add(ball(0.035, BLACK, 1), at=(0, 0.97, 1.43 + lift))
    shape.add(ball(1, WHITE, 1), at=tail, scale=(0.06, 0.06, 0.1))
    eyes = Shape()
    for x in (-1, 1):
        shape.add(ball(1, BELLY, 1), at=(x * 0.13, 0.66, 1.6 + lift), turn=(0, x * 55, 0), scale=(0.035, 0.03, 0.11))
        horn = [(x * 0.05, 0.68, 1.58 + lift), (x * 0.16, 0.62, 1.78 + lift), (x * 0.2, 0.7, 2.0 + lift)]
        shape.add(tube(horn, [0.022, 0.018, 0.008], WOOD, 6)).add(tube([horn[1], (x * 0.14, 0.8, 1.9 + lift)], [0.016, 0.006], WOOD, 5))
        eyes.add(ball(0.028, paint("#fff4dd", "LampWhite"), 1), at=(x * 0.078, 0.78, 1.53 + lift))
        for i, (knee, hoof) in enumerate(legs):
            top = (x * 0.11, 0.3 - 0.62 * i, 0.92 + (lift, -lift)[i] * 0.7)
            points = [top, *((top[0], top[1] + y, top[2] + z) for y, z in (knee, hoof))]
            shape.add(tube(points, [0.085, 0.04, 0.026], FUR, 7)).add(ball(0.034, BLACK, 1), at=points[-1])
    return shape, eyes


def deers():
    standing, eyes = deer([((0.0, -0.45), (0.02, -0.89)), ((-0.05, -0.42), (0.0, -0.89))], 0)
    leaping, _ = deer([((0.3, -0.12), (0.25, -0.45)), ((-0.32, -0.25), (-0.72, -0.42))], 14)
    return {"Stand": standing, "Eyes": eyes, "Leap": leaping}


ANIMALS = {"Duck": lambda: duck(WHITE, WHITE), "Duckling": lambda: duck(DOWN, DOWN, size=0.5), "Deer": deers}

if __name__ == "__main__":
    for name, build in ANIMALS.items():
        if wanted(name):
            made = build()
            model = Model(reach=0.4, clearance=0.01)
            for part, shape in (made if isinstance(made, dict) else {name: made}).items():
                model.part(part, shape)
            model.save("Props/" + name)
