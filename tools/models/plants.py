"""Trees, bushes and flowers."""
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from mathutils import noise
from model import Model, wanted
from palette import *
from shapes import *


def crown(radius, colors, seed, squash=0.85, detail=2, rough=0.18):
    """A lump of leaves, lighter at the top."""
    chance = random.Random(seed)
    offset = Vector((seed * 7.3, seed * 1.7, seed * 3.1))
    lump = ball(1, colors[0], detail)
    points = []
    for p in lump.points:
        r = radius * (1 + rough * 2 * noise.noise(p * 1.7 + offset))
        points.append(Vector((p.x * r, p.y * r, p.z * r * squash)))
    faces = []
    for face in lump.faces:
        height = sum(points[c].z for c in face.corners) / 3 / radius + chance.uniform(-0.25, 0.25)
        faces.append(face._replace(surface=colors[min(len(colors) - 1, max(0, int((height + 0.9) / 1.8 * len(colors))))], flat=True))
    return Shape(points, faces)


def trunk(height, radius, surface=TRUNK, lean=0.15):
    return tube([(0, 0, -0.1), (lean * 0.3, 0, height * 0.5), (lean, lean * 0.5, height)], [radius * 1.35, radius, radius * 0.75],
                surface, 7)


def round_tree(colors, height=5.5, seed=1, bark=TRUNK):
    """A street tree."""
    shape = trunk(height * 0.52, 0.15, bark)
    size = height * 0.31
    shape.add(tube([(0.08, 0, height * 0.36), (size * 0.5, 0.1, height * 0.52)], [0.09, 0.05], bark, 5))
    shape.add(crown(size, colors, seed), at=(0.1, 0, height * 0.68))
    shape.add(crown(size * 0.66, colors, seed + 1), at=(size * 0.62, 0.2, height * 0.58))
    shape.add(crown(size * 0.60, colors, seed + 2), at=(-size * 0.55, -0.35, height * 0.60))
    return shape.add(crown(size * 0.55, colors, seed + 3, detail=1), at=(0, size * 0.5, height * 0.56))


def poplar(colors, height=9, seed=5):
    shape = trunk(height * 0.3, 0.16, lean=0)
    return shape.add(crown(height * 0.15, colors, seed, squash=2.9, rough=0.12), at=(0, 0, height * 0.57))


def fir(height=7.5, seed=3):
    shape = trunk(height * 0.3, 0.17, lean=0)
    chance = random.Random(seed)
    for i in range(4):
        radius, z = height * (0.25 - i * 0.05), height * (0.16 + i * 0.185)
        cone = lathe([(radius * 0.30, -0.02 * height), (radius, 0), (0, height * 0.30)], [NEEDLE[0], NEEDLE[min(2, (i + 1) // 2)]], 9)
        cone = cone.bent(lambda p: p + Vector((0, 0, -0.08 * radius * (p.length > radius * 0.8) * chance.random())))
        shape.add(cone.flat(), at=(0, 0, z), turn=i * 17)
    return shape


def birch(seed=4):
    shape = Shape()
    for x, y, height, turn in ((0, 0, 6.4, 0), (0.25, 0.2, 5.2, 140)):
        one = trunk(height * 0.75, 0.09, BIRCH, 0.5)
        for i in range(4):
            one.add(box((0.1, 0.03, 0.05), BLACK), at=(0.05 + i * 0.06, 0.09, 0.7 + i * 0.75))
        one.add(crown(height * 0.17, LEAF[1:3], seed + x, squash=1.35), at=(0.5, 0.2, height * 0.78))
        one.add(crown(height * 0.12, LEAF[1:3], seed + 2 + x, squash=1.2, detail=1), at=(0.05, 0.1, height * 0.60))
        shape.add(one, at=(x, y, 0), turn=turn)
    return shape


def palm(height=6.5):
    lean = 0.9
    path = [(lean * (i / 6) ** 2, 0, height * i / 6 - 0.1) for i in range(7)]
    shape = tube(path, [0.24 - 0.018 * i for i in range(7)], TRUNK, 7)
    for i in range(9):
        length, droop = 2.5, 1.5 + (i % 3) * 0.25
        rings = []
        for k in range(5):
            t = k / 4
            w = 0.34 * (1 - t) ** 0.6 * (0.4 + 1.6 * min(t * 3, 1)) + 0.02
            x, z = length * t, 0.7 * t - droop * t * t
            rings.append([(x, -w, z - 0.12), (x, 0, z), (x, w, z - 0.12)])
        leaf = loft(rings, LEAF[i % 3], closed=False)
        leaf.faces += [f._replace(corners=f.corners[::-1], surface=LEAF[3]) for f in leaf.faces]
        shape.add(leaf.flat(), at=(lean, 0, height - 0.1), turn=i * 40)
    return shape


def bush(colors, seed=1, size=0.7):
    shape = crown(size, colors, seed, squash=0.8, detail=2).moved((0, 0, size * 0.5))
    return shape.add(crown(size * 0.7, colors, seed + 1, squash=0.8, detail=1), at=(size * 0.8, 0.1, size * 0.35))


def hedge(length=4.0):
    """As long as asked, to be set in rows."""
    shape = box((length, 0.7, 1.15), LEAF[0], bevel=0.09).edit(lambda mesh, _: subdivide(mesh, 0.75))
    offset = Vector((3, 1, 2))
    shape = shape.bent(lambda p: p + noise.noise_vector(p * 2 + offset) * 0.06 * (abs(p.x) < length / 2 - 0.1) * (p.z > 0.01))
    chance = random.Random(2)
    return Shape(shape.points, [f._replace(surface=LEAF[chance.choice((0, 0, 1, 3))], flat=True) for f in shape.faces])


def flower_bed(seed=1):
    chance = random.Random(seed)
    shape = box((2.4, 0.9, 0.28), STONE, bevel=0.04).add(box((2.2, 0.7, 0.02), EARTH), at=(0, 0, 0.28))
    for i in range(16):
        x, y = -1.0 + (i % 8) * 0.285 + chance.uniform(-0.05, 0.05), -0.17 + i // 8 * 0.34 + chance.uniform(-0.05, 0.05)
        shape.add(ball(0.12, LEAF[i % 3], 1).flat(), at=(x, y, 0.34), scale=(1, 1, 0.8))
        shape.add(ball(0.075, FLOWERS[chance.randrange(4)], 1).flat(), at=(x, y, 0.47))
    return shape


PLANTS = {
    "Tree": lambda: round_tree(LEAF[:3]),
    "TreeBig": lambda: round_tree([LEAF[3], *LEAF[:2]], 7.5, 11),
    "TreeAutumn": lambda: round_tree(LEAF_AUTUMN, 5.8, 21),
    "TreeBlossom": lambda: round_tree([BLOSSOM[2], BLOSSOM[0], BLOSSOM[1]], 4.8, 31),
    "Poplar": lambda: poplar(LEAF[:3]),
    "Fir": fir,
    "Birch": birch,
    "Palm": palm,
    "Bush": lambda: bush(LEAF[:3]),
    "BushFlowering": lambda: bush([LEAF[0], LEAF[1], FLOWERS[0]], 4, 0.6),
    "Hedge": hedge,
    "FlowerBed": flower_bed,
}

if __name__ == "__main__":
    for name, build in PLANTS.items():
        if wanted(name):
            Model(reach=1.6, clearance=0.03).part(name, build()).save("Plants/" + name)
