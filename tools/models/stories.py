"""What the lessons are about: ghosts, a cake, roses for a garden."""
import os
import random
import sys
from math import cos, sin, tau

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from model import Model, wanted
from palette import *
from props import stripes, wheels
from shapes import *

CREAM_WHITE, ICING = paint("#fff8ea"), paint("#f7a8b8")
ROSES = [paint(c) for c in ("#e2294a", "#f0627e", "#ffd3da", "#c5162f")]
SOIL, TAR = paint("#5f4330"), paint("#302f35", "Asphalt")


def sheet(height):
    """A ghost that looks forward and reaches out for whom it sees. Its cloth comes first, so that a scene can make it see-through."""
    cloth, dark = paint("#ffffff"), paint("#1c2030", "Pane")
    def ring(radius, z, wave):
        return [(r * cos(a), r * sin(a), z + wave * 0.8 * cos(7 * a)) for a in (tau * i / 42 for i in range(42)) for r in [radius + wave * cos(7 * a + 0.6)]]
    profile = [(0.60, 0.10, 0.09), (0.50, 0.45, 0.06), (0.42, 0.85, 0.035), (0.38, 1.15, 0.015), (0.34, 1.38, 0), (0.26, 1.52, 0), (0.27, 1.66, 0),
               (0.27, 1.80, 0), (0.22, 1.95, 0), (0.12, 2.05, 0), (0.02, 2.08, 0)]
    shape = loft([ring(*each) for each in profile], cloth, caps=False)
    for x in (-1, 1):
        shape.add(tube([(x * 0.2, 0.0, 1.3), (x * 0.42, 0.25, 1.36), (x * 0.5, 0.62, 1.5), (x * 0.5, 0.7, 1.5)], [0.17, 0.15, 0.12, 0.04], cloth, 10))
    for x, z, high in ((-0.1, 1.76, 1.5), (0.1, 1.76, 1.5), (0, 1.58, 1.2)):
        shape.add(ball(0.052, dark, 2), at=(x, 0.262, z), scale=(1, 0.45, high))
    return shape.moved(scale=height / 2.08)


def ghosts():
    """The tall one wants to be seen at night, and wears what one wears for that; the little one has a lantern."""
    bright, silver = paint("#d8f23c", "NightSign"), paint("#ffffff", "NightSign")
    vest = lathe([(0.505, 0.80), (0.475, 0.92), (0.46, 1.0), (0.43, 1.12), (0.415, 1.20), (0.39, 1.32)], [bright, silver, bright, silver, bright], 28)
    tall = sheet(2.08).add(vest)
    little = sheet(1.15)
    lantern = box((0.17, 0.17, 0.24), paint("#ffdf9e", "NightLamp"), bevel=0.02).add(box((0.21, 0.21, 0.04), IRON), at=(0, 0, 0.24))
    lantern.add(box((0.21, 0.21, 0.03), IRON)).add(tube([(-0.08, 0, 0.27), (0, 0, 0.38), (0.08, 0, 0.27)], 0.012, IRON, 5))
    return {"Tall": tall, "Little": little.add(lantern, at=(0.28, 0.42, 0.42))}


def roller():
    """Drives forward, on two drums."""
    shape = box((1.5, 1.5, 0.75), YELLOW, bevel=0.12).moved((0, -1.05, 0.75)).add(box((1.15, 1.3, 0.22), IRON, bevel=0.04), at=(0, 0.25, 0.72))
    for y in (-1.35, 1.35):
        shape.add(cylinder(0.62, 1.6, STEEL, 28, bevel=0.03).moved((-0.8, 0, 0), (0, 90, 0)), at=(0, y, 0.62))
        for x in (-0.86, 0.86):
            shape.add(cylinder(0.16, 0.06, YELLOW, 12).moved((-0.03, 0, 0), (0, 90, 0)), at=(x, y, 0.62))
    for x in (-0.88, 0.88):  # the fork around the front drum
        shape.add(box((0.08, 1.3, 0.2), YELLOW, bevel=0.03), at=(x, 1.1, 0.72)).add(box((0.08, 0.16, 0.5), YELLOW, bevel=0.02), at=(x, 0.5, 0.72))
    shape.add(box((1.84, 0.16, 0.3), YELLOW, bevel=0.03), at=(0, 0.5, 0.95)).add(stripes(1.4, 0.24, 6, (BLACK, YELLOW)), at=(0, -1.81, 0.95), turn=180)
    shape.add(box((0.55, 0.5, 0.12), BLACK, bevel=0.04), at=(0, -0.25, 1.35)).add(box((0.55, 0.12, 0.5), BLACK, bevel=0.04), at=(0, -0.5, 1.4))
    shape.add(box((0.5, 0.12, 0.5), IRON, bevel=0.03), at=(0, 0.42, 1.15)).add(cylinder(0.2, 0.03, BLACK, 14).moved(turn=(-35, 0, 0)), at=(0, 0.28, 1.62))
    for x in (-0.66, 0.66):
        for y in (-0.7, 0.55):
            shape.add(tube([(x, y, 1.2), (x, y, 2.5)], 0.035, IRON, 6))
    shape.add(box((1.65, 1.75, 0.1), YELLOW, bevel=0.04), at=(0, -0.08, 2.48))
    return shape.add(cylinder(0.1, 0.16, paint("#ffb020", "NightLamp"), 10, bevel=0.02), at=(0, -0.6, 2.58))


def fresh_asphalt():
    """A lane, a bay in the verge, 24 m long, and a heap of it: what is new is black, and has no markings yet."""
    shape = drawing([(rounded(3.7, 24, 0.25), TAR)]).flat()
    return {"Lane": shape, "Bay": box((2.3, 24, 0.27), TAR, bevel=0.05), "Heap": lathe([(0.95, 0), (0.6, 0.34), (0.2, 0.62), (0, 0.66)], TAR, 11)}


def rose_bush(chance, size=0.4):
    shape = ball(size, LEAF[chance.randrange(2)], 2).moved((0, 0, size * 0.95), scale=(1, 1, 0.95))
    color = chance.choice(ROSES)
    for i in range(13):  # evenly over the upper part
        z = 0.98 - i / 12
        out, a = (1 - z * z) ** 0.5 * size, i * 2.4 + chance.random()
        shape.add(ball(size * 0.24, color, 1), at=(out * cos(a), out * sin(a), size * (0.95 + z * 0.95)))
    return shape


def gnome():
    """As garden gnomes are. Looks forward."""
    skin = paint("#f3c19d")
    shape = lathe([(0.2, 0), (0.25, 0.12), (0.2, 0.42), (0.1, 0.5), (0, 0.52)], [BLUE, BLUE, BLUE, BLUE], 14)
    shape.add(ball(0.15, skin, 2), at=(0, 0.01, 0.6)).add(ball(0.045, CORAL, 1), at=(0, 0.16, 0.6))
    shape.add(ball(0.16, WHITE, 2), at=(0, 0.08, 0.45), scale=(0.95, 0.75, 1.3))
    shape.add(lathe([(0.19, 0), (0.17, 0.05), (0.09, 0.28), (0, 0.5)], RED, 14), at=(0, -0.01, 0.66))
    for x in (-1, 1):
        shape.add(ball(0.022, BLACK, 1), at=(x * 0.055, 0.145, 0.66)).add(ball(0.1, BLACK, 1), at=(x * 0.11, 0.1, 0.05), scale=(0.9, 1.4, 0.7))
    shape.add(tube([(0.2, 0, 0.4), (0.32, 0.06, 0.55), (0.33, 0.08, 0.72)], 0.05, BLUE, 7).add(ball(0.055, skin, 1), at=(0.33, 0.08, 0.76)))
    return shape


def rose_load():
    """Soil that already has its roses, for a tipper's open body. Around the lorry's middle: the gnome greets whoever is behind."""
    chance = random.Random(5)
    shape = box((2.3, 4.5, 0.3), SOIL, bevel=0.12).moved((0, -1.6, 1.95))
    for row in range(4):
        for side in (-1, 0, 1):
            if (row, side) != (3, 0):
                at = (side * 0.74 + chance.uniform(-0.05, 0.05), 0.15 - row * 1.1, 2.17)
                shape.add(rose_bush(chance, chance.uniform(0.34, 0.42)), at=at)
    return shape.add(gnome().moved(scale=1.5), at=(0, -3.35, 2.22), turn=180)


def rose_bed():
    """Of 4 m, edged with stones. Half of it still waits for its soil."""
    chance = random.Random(9)
    shape = box((4.0, 1.5, 0.14), SOIL, bevel=0.05)
    for i in range(12):
        for y in (-0.78, 0.78):
            shape.add(ball(0.16, STONE, 1).flat(), at=(-1.9 + i * 0.345, y, 0.06), scale=(1.1, 0.8, 0.8))
    for i in range(8):
        shape.add(rose_bush(chance, 0.36), at=(-1.5 + i // 2 * 1.0, -0.36 + i % 2 * 0.72, 0.1))
    return shape


def rose_arch():
    """Over a path of 1.6 m."""
    chance = random.Random(3)
    line = [(-0.95, 0, 0), (-0.95, 0, 1.6), *((-0.95 * cos(a), 0, 1.6 + 0.95 * sin(a)) for a in (tau / 16 * i for i in range(1, 8))), (0.95, 0, 1.6), (0.95, 0, 0)]
    shape = Shape()
    for y in (-0.25, 0.25):
        shape.add(tube([(x, y, z) for x, _, z in line], 0.035, WHITE, 6))
    ends = [(-0.95, z) for z in (0.25, 0.6, 0.95, 1.3)] + [(-0.95 * cos(a), 1.6 + 0.95 * sin(a)) for a in (tau / 2 * i / 9 for i in range(10))]
    for x, z in ends + [(0.95, z) for z in (1.3, 0.95, 0.6, 0.25)]:
        shape.add(ball(0.27, LEAF[chance.randrange(3)], 1), at=(x, 0, z), scale=(1, 1.2, 1))
        for _ in range(5):
            a, y = chance.uniform(0, tau), chance.choice((-1, 1)) * chance.uniform(0.16, 0.3)
            shape.add(ball(0.085, ROSES[chance.randrange(2)], 1), at=(x + 0.2 * cos(a), y, z + 0.2 * sin(a)))
    return shape


def wheelbarrow():
    """Its wheel is ahead. Full of soil."""
    shape = loft([rounded_ring(0.5, 0.75, 0.34), rounded_ring(0.74, 1.05, 0.66)], GREEN).add(ball(0.42, SOIL, 2), at=(0, 0, 0.62), scale=(0.8, 1.15, 0.45))
    shape.add(cylinder(0.19, 0.1, RUBBER, 16).moved((-0.05, 0, 0), (0, 90, 0)), at=(0, 0.72, 0.19))
    for x in (-0.28, 0.28):
        shape.add(tube([(x * 0.25, 0.72, 0.2), (x, 0.2, 0.34), (x, -0.95, 0.62)], 0.025, WOOD, 6)).add(tube([(x, -0.3, 0.4), (x, -0.42, 0)], 0.022, IRON, 5))
    return shape


def rounded_ring(width, length, z):
    return [(x, y, z) for x, y in rounded(width, length, 0.1)]


def cake():
    """Three tiers of cream, with the couple on top. It stands on its plate."""
    shape = lathe([(0.80, 0), (0.88, 0.04), (0.86, 0.06), (0, 0.06)], GALVANISED, 28)
    z = 0.06
    for radius, high in ((0.74, 0.42), (0.52, 0.38), (0.32, 0.34)):
        shape.add(lathe([(radius, 0), (radius, high - 0.05), (radius - 0.05, high), (0, high)], CREAM_WHITE, 28), at=(0, 0, z))
        count = int(radius * 26)
        for i in range(count):
            a = tau * i / count
            shape.add(ball(0.065, ICING, 1), at=(radius * cos(a), radius * sin(a), z + 0.04))
            shape.add(ball(0.055, CREAM_WHITE if i % 2 else ICING, 1), at=((radius - 0.05) * cos(a), (radius - 0.05) * sin(a), z + high + 0.01))
            if i % 3 == 0:
                shape.add(ball(0.055, ROSES[0], 1), at=((radius - 0.05) * cos(a), (radius - 0.05) * sin(a), z + high + 0.08))
        z += high
    skin = paint("#f3c19d")
    bride = lathe([(0.14, 0), (0.05, 0.2), (0.055, 0.3), (0, 0.33)], WHITE, 12).add(ball(0.06, skin, 1), at=(0, 0, 0.38)).add(ball(0.075, WHITE, 1), at=(0, 0.03, 0.4))
    groom = lathe([(0.07, 0), (0.065, 0.2), (0.075, 0.3), (0, 0.33)], BLACK, 12).add(ball(0.06, skin, 1), at=(0, 0, 0.38))
    groom.add(cylinder(0.085, 0.015, BLACK, 12), at=(0, 0, 0.42)).add(cylinder(0.055, 0.11, BLACK, 12), at=(0, 0, 0.43))
    return shape.add(bride, at=(-0.11, 0, z)).add(groom, at=(0.09, 0, z))


def coin():
    """Stands upright and looks forward."""
    gold = paint("#ffc832", "Lamp")
    return cylinder(0.15, 0.04, gold, 18, bevel=0.01).add(cylinder(0.1, 0.048, paint("#ffe58f", "Lamp"), 14), at=(0, 0, -0.004)).moved(turn=(90, 0, 0))


def arrow_board():
    """Leads the cars that come towards it to its own right, which is their left."""
    lamp, outline = paint("#ffb520", "NightSign"), [(-0.95, 0), (-0.3, 0.52), (-0.3, 0.2), (0.95, 0.2), (0.95, -0.2), (-0.3, -0.2), (-0.3, -0.52)]
    shape = box((2.5, 0.12, 1.35), BLACK, bevel=0.03).moved((0, 0, 0.95)).add(stripes(2.5, 0.3, 8), at=(0, 0.065, 0.62)).add(box((2.5, 0.1, 0.3), WHITE), at=(0, 0, 0.62))
    shape.add(drawing([(outline, lamp)]).moved(turn=(90, 0, 180)).flat(), at=(0, 0.066, 1.62))
    for x in (-0.95, 0.95):
        shape.add(box((0.08, 0.08, 0.95), IRON), at=(x, -0.02, 0)).add(box((0.12, 0.9, 0.08), IRON), at=(x, 0, 0))
    return shape


STORIES = {
    "Ghost": ghosts, "Roller": roller, "FreshAsphalt": fresh_asphalt, "RoseLoad": rose_load, "RoseBed": rose_bed, "RoseArch": rose_arch,
    "Wheelbarrow": wheelbarrow, "Gnome": gnome, "Cake": cake, "Coin": coin, "ArrowBoard": arrow_board,
}

if __name__ == "__main__":
    for name, build in STORIES.items():
        if wanted(name):
            made = build()
            model = Model(reach=0.6, clearance=0.01)
            for part, shape in (made if isinstance(made, dict) else {name: made}).items():
                model.part(part, shape, alone=isinstance(made, dict))
            model.save("Props/" + name)
