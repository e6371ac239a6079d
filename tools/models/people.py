"""People for the pavements. Their parts turn about their joints: Body, Head, Arm..., Leg... and Shin..., left and right."""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from model import Model, wanted
from palette import *
from shapes import *

HIPS, SHOULDERS, NECK, KNEES = 0.92, 1.38, 1.45, 0.48  # heights of the joints
FAIR, TANNED, BROWN, DARK = (paint(c) for c in ("#f4cba8", "#dfa77c", "#b87a52", "#85553a"))
BLOND, GINGER, GREY = (paint(c) for c in ("#e8c36a", "#c8703a", "#c9c6c0"))
DENIM, BEIGE = paint("#4a6a94"), paint("#d9c3a0")


def rings(profile, surface):
    """An upright body of (height, half its width, half its depth)."""
    return loft([[(x * width, y * depth, z) for x, y in circle(1, 10)] for z, width, depth in profile], surface)


def body(shirt, legs, skirt=None):
    shape = rings([(-0.12, 0.13, 0.08), (-0.06, 0.168, 0.105), (0.06, 0.158, 0.112)], legs)
    shape.add(rings([(0.02, 0.164, 0.118), (0.18, 0.14, 0.102), (0.36, 0.178, 0.118), (0.46, 0.165, 0.10), (0.50, 0.075, 0.07)], shirt))
    if skirt:
        shape.add(rings([(-0.38, 0.23, 0.20), (-0.1, 0.175, 0.135), (0.09, 0.148, 0.11)], skirt))
    return shape


def head(skin, hair, style):
    shape = rings([(-0.04, 0.05, 0.05), (0.08, 0.046, 0.05)], skin)
    shape.add(ball(0.125, skin, 2), at=(0, 0.01, 0.15), scale=(0.92, 1, 1.15)).add(ball(0.02, skin, 1), at=(0, 0.135, 0.13))
    for x in (-0.045, 0.045):
        shape.add(ball(0.014, BLACK, 1), at=(x, 0.117, 0.17))
    cap = ball(0.138, hair, 3)
    # Open at the face and, for short hair, at the neck.
    def covers(face):
        middle = sum((cap.points[c] for c in face.corners), Vector()) / 3 / 0.138
        return middle.z > 0.35 + 0.25 * middle.y or (middle.y < 0.1 and middle.z > (-0.95 if style == "long" else -0.35))
    shape.add(Shape(cap.points, [f for f in cap.faces if covers(f)]).tidy(), at=(0, -0.002, 0.16), scale=(0.94, 1, 1.14))
    if style == "long":
        shape.add(rings([(-0.10, 0.09, 0.03), (0.0, 0.115, 0.05), (0.16, 0.115, 0.06)], hair), at=(0, -0.09, 0))
    if style == "bun":
        shape.add(ball(0.06, hair, 1), at=(0, -0.11, 0.27))
    if style == "hat":
        shape.add(lathe([(0.21, 0), (0.21, 0.015), (0.135, 0.02), (0.125, 0.12), (0, 0.14)], BEIGE, 14), at=(0, 0, 0.22))
    return shape


def arm(side, shirt, skin, short):
    """Hangs down, a little bent."""
    joints = [(0, 0, 0), (side * 0.045, -0.01, -0.14), (side * 0.06, -0.015, -0.27), (side * 0.055, 0.04, -0.50)]
    shape = tube(joints[:2] if short else joints, [0.056, 0.05] if short else [0.056, 0.05, 0.043, 0.036], shirt, 7)
    if short:
        shape.add(tube(joints[1:], [0.04, 0.037, 0.03], skin, 7))
    shape.add(ball(0.058, shirt, 1))
    return shape.add(ball(0.042, skin, 1), at=(side * 0.055, 0.055, -0.54), scale=(0.8, 1, 1.2))


def person(shirt, legs, skin, hair, style="short", shoes=WOOD_DARK, skirt=None, short=False):
    model = Model(reach=0.5, clearance=0.01)
    model.part("Body", body(shirt, legs, skirt), at=(0, 0, HIPS)).part("Head", head(skin, hair, style), at=(0, 0, NECK))
    for name, side in (("Left", -1), ("Right", 1)):
        foot = tube([(0, 0, 0.02), (0, -0.01, -0.42)], [0.061, 0.043], legs, 8)
        foot.add(box((0.095, 0.25, 0.085), shoes, bevel=0.025, top=(0.8, 0.7)), at=(0, 0.045, -KNEES))
        model.part("Arm" + name, arm(side, shirt, skin, short), at=(side * 0.185, 0, SHOULDERS))
        model.part("Leg" + name, tube([(0, 0, 0.03), (0, 0, KNEES - HIPS)], [0.082, 0.062], legs, 8), at=(side * 0.083, 0, HIPS))
        model.part("Shin" + name, foot, at=(side * 0.083, 0, KNEES))
    return model


PEOPLE = {
    "Anna": lambda: person(CORAL, DENIM, FAIR, BLOND, "long", WHITE, short=True),
    "Ben": lambda: person(NAVY, BEIGE, TANNED, WOOD_DARK),
    "Carla": lambda: person(YELLOW, TANNED, TANNED, BLACK, "bun", RED, skirt=TEAL, short=True),
    "David": lambda: person(WHITE, IRON, DARK, BLACK, shoes=BLACK),
    "Emma": lambda: person(TEAL, NAVY, BROWN, BLACK, "long"),
    "George": lambda: person(MINT, BEIGE, FAIR, GREY, "hat", short=True),
    "Olga": lambda: person(LILAC, FAIR, FAIR, GINGER, "bun", WHITE, skirt=NAVY),
}

if __name__ == "__main__":
    for name, build in PEOPLE.items():
        if wanted(name):
            build().save("People/" + name)
