"""Animals that cross the road: blender -b -P tools/models/animals.py -- Duck"""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from model import Model, wanted
from palette import *
from shapes import *

BEAK, DOWN, FUR, BELLY = (paint(c) for c in ("#f08c2e", "#ffd84a", "#8f6440", "#f0dcc0"))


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


def deer():
    """In parts that turn about their joints, as `Props/Deer` puts them together; 1.1 m high at its shoulders."""
    body = tube([(0, -0.55, 0.04), (0, -0.47, 0.03), (0, -0.3, 0.02), (0, -0.05, -0.02), (0, 0.2, 0), (0, 0.36, 0.03), (0, 0.47, 0.05)],
                [0.04, 0.15, 0.205, 0.195, 0.215, 0.19, 0.08], FUR, 12).moved(scale=(0.88, 1, 1))
    body.add(ball(1, BELLY, 2), at=(0, 0.02, -0.07), scale=(0.14, 0.34, 0.165)).add(ball(1, WHITE, 1), at=(0, -0.53, 0.07), scale=(0.075, 0.05, 0.1))
    body.add(tube([(0, -0.54, 0.14), (0, -0.61, 0.08)], [0.035, 0.012], FUR, 6))

    top = (0, 0.3, 0.47)
    head = tube([(0, -0.08, -0.06), (0, 0.06, 0.12), (0, 0.2, 0.32), top], [0.16, 0.115, 0.08, 0.07], FUR, 9)
    head.add(ball(1, FUR, 2), at=top, turn=(-18, 0, 0), scale=(0.085, 0.12, 0.09))
    head.add(tube([top, (0, 0.52, 0.39)], [0.075, 0.042], FUR, 8)).add(ball(0.034, BLACK, 1), at=(0, 0.54, 0.4))
    antlers, fore, hind = Shape(), Shape(), Shape()
    for x in (-1, 1):
        head.add(ball(1, BELLY, 1), at=(x * 0.13, 0.25, 0.56), turn=(0, x * 60, 0), scale=(0.035, 0.028, 0.1))
        horn = [(x * 0.045, 0.26, 0.54), (x * 0.13, 0.19, 0.68), (x * 0.2, 0.2, 0.82), (x * 0.17, 0.29, 0.95)]
        antlers.add(tube(horn, [0.02, 0.018, 0.014, 0.006], WOOD, 6))
        for root, tip in ((horn[1], (x * 0.1, 0.33, 0.76)), (horn[2], (x * 0.22, 0.33, 0.88))):
            antlers.add(tube([root, tip], [0.014, 0.005], WOOD, 5))
        head.add(ball(0.024, BLACK, 1), at=(x * 0.073, 0.36, 0.5))
    fore.add(tube([(0, 0, 0.08), (0, 0, -0.12), (0, 0, -0.42)], [0.09, 0.07, 0.036], FUR, 8))
    hind.add(tube([(0, 0.02, 0.1), (0, 0.02, -0.12), (0, -0.08, -0.4)], [0.12, 0.1, 0.04], FUR, 8))
    return {"Body": body, "Head": head, "Antlers": antlers, "ForeLeg": fore, "ForeShin": shin(0.01, 0.44), "HindLeg": hind, "HindShin": shin(0.06, 0.48)}


def shin(ahead, length):
    """From the knee down to the hoof."""
    return tube([(0, 0, 0.01), (0, ahead * 0.4, -length * 0.5), (0, ahead, -length + 0.05)], [0.038, 0.026, 0.026], FUR, 7).add(
        tube([(0, ahead, -length + 0.06), (0, ahead + 0.02, -length)], [0.03, 0.038], BLACK, 7))


ANIMALS = {"Duck": lambda: duck(WHITE, WHITE), "Duckling": lambda: duck(DOWN, DOWN, size=0.5), "Deer": deer}

if __name__ == "__main__":
    for name, build in ANIMALS.items():
        if wanted(name):
            made = build()
            model = Model(reach=0.4, clearance=0.01)
            for part, shape in (made if isinstance(made, dict) else {name: made}).items():
                model.part(part, shape, alone=isinstance(made, dict))
            model.save("Props/" + name)
