"""Trees, bushes and flowers."""
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from mathutils import noise
from model import Model, sphere_directions, wanted
from palette import *
from shapes import *


def foliage(lumps, colors, seed, leaf=0.5, squash=0.85, rough=0.15):
    """Round lumps, given as (place, radius), under one coat of leaves: dark within, lighter towards the top."""
    chance = random.Random(seed)
    lumps = [(Vector(at), radius) for at, radius in lumps]
    low = min(at.z - radius * squash for at, radius in lumps)
    high = max(at.z + radius * squash for at, radius in lumps)

    def surface(lump, way):
        at, radius = lump
        r = radius * (1 + rough * 2 * noise.noise(way * 1.7 + at + Vector((seed * 7.3, seed * 1.7, seed * 3.1))))
        return at + Vector((way.x * r, way.y * r, way.z * r * squash))

    def hidden(point, own):
        return any(((point - at) * Vector((1, 1, 1 / squash))).length < radius * 0.9 for at, radius in lumps if at != own[0])
    leaves, within = Shape(), Shape()
    core = ball(1, darker(colors[0], 0.94), 2)
    for lump in lumps:
        points = [surface(lump, p) for p in core.points]
        covered = [hidden(p, lump) for p in points]
        within.add(Shape(points, [f for f in core.faces if not all(covered[c] for c in f.corners)]).tidy())
        for way in sphere_directions(round(13 * (lump[1] / leaf) ** 2)):
            way = (way + Vector([chance.uniform(-0.12, 0.12) for _ in range(3)])).normalized()
            point = surface(lump, way)
            if not hidden(point, lump):
                part = (point.z - low) / (high - low) + chance.uniform(-0.22, 0.22)
                color = colors[min(len(colors) - 1, max(0, int(part * len(colors))))]
                add_leaf(leaves, point, Vector((way.x, way.y, way.z / squash)).normalized(), leaf * chance.uniform(0.8, 1.2), color,
                         chance)
    return leaves.add(within)  # what is in front comes first, so that little is drawn twice


def add_leaf(shape, at, facing, size, surface, chance):
    """Hangs from the foliage and takes its light, which keeps it soft."""
    down = Vector((chance.uniform(-0.8, 0.8), chance.uniform(-0.8, 0.8), -1))
    way = ((down - facing * down.dot(facing)).normalized() + facing * chance.uniform(0.3, 0.5)) * size
    side = facing.cross(way).normalized() * size * 0.38
    first = len(shape.points)
    root = at - way * 0.4 - facing * size * 0.06
    shape.points += [root, root + way * 0.4 - side, root + way * 1.1, root + way * 0.4 + side]
    shape.faces.append(Face([first, first + 1, first + 2, first + 3], surface, facing=facing))


def trunk(height, radius, surface=TRUNK, lean=0.15):
    return tube([(0, 0, -0.1), (lean * 0.3, 0, height * 0.5), (lean, lean * 0.5, height)], [radius * 1.35, radius, radius * 0.75],
                surface, 7)


def round_tree(colors, height=5.5, seed=1, bark=TRUNK):
    """A street tree."""
    shape = trunk(height * 0.52, 0.15, bark)
    size = height * 0.26
    shape.add(tube([(0.08, 0, height * 0.36), (size * 0.7, 0.1, height * 0.52)], [0.09, 0.05], bark, 5))
    lumps = [((0.1, 0, height * 0.67), size), ((0.25, -0.15, height * 0.79), size * 0.84)]
    for i, part in enumerate((0.80, 0.68, 0.76, 0.66, 0.72)):
        x, y = circle(size * 0.86, 5, seed * 25)[i]
        lumps.append(((x + 0.1, y, height * (0.57 + 0.05 * (i % 2))), size * part))
    return shape.add(foliage(lumps, colors, seed, leaf=0.1 * height))


def avenue_tree(colors, clear=5.6, seed=7):
    """Cars and their cameras pass below its crown."""
    wood = trunk(clear + 1.8, 0.17, lean=0.1)
    for turn in (20, 140, 260):
        wood.add(tube([(0.05, 0, clear - 0.5), (1.1, 0, clear + 1.1)], [0.11, 0.05], TRUNK, 5), turn=turn)
    lumps = [((0, 0, clear + 2.1), 1.7), ((0.1, 0, clear + 3.3), 1.35)]
    lumps += [((x, y, clear + 1.35 + 0.3 * (i % 2)), 1.25) for i, (x, y) in enumerate(circle(1.5, 5))]
    return wood, foliage(lumps, colors, seed, leaf=0.65)


def poplar(colors, height=9, seed=5):
    shape = trunk(height * 0.3, 0.16, lean=0)
    return shape.add(foliage([((0, 0, height * (0.24 + i * 0.13)), height * radius)
                              for i, radius in enumerate((0.10, 0.135, 0.14, 0.12, 0.08))], colors, seed, leaf=0.6, squash=1.3))


def fir(height=7.5, seed=3):
    shape = trunk(height * 0.3, 0.17, lean=0)
    chance = random.Random(seed)
    tiers = 6
    for i in range(tiers):
        radius, z = height * (0.245 - i * 0.036), height * (0.15 + i * 0.125)
        twigs = circle(1, 22)
        rim = [(x * r, y * r, -radius * drop) for k, (x, y) in enumerate(twigs)
               for r, drop in [(radius * chance.uniform(0.92, 1.08), 0.22) if k % 2 else (radius * 0.74, 0.02)]]
        points = [(0, 0, height * 0.25), *rim, (0, 0, height * 0.06)]
        for k in range(len(rim)):
            a, b = k + 1, (k + 1) % len(rim) + 1
            out = (Vector(rim[k]) + Vector(rim[b - 1])).normalized()
            upper = Face([0, a, b], NEEDLE[chance.choice((1, 1, 2)) if i > 2 else chance.choice((0, 1))],
                         facing=(out + Vector((0, 0, 0.7))).normalized())
            shape.add(Shape(points, [upper, Face([len(points) - 1, b, a], NEEDLE[0], True)]).tidy(), at=(0, 0, z), turn=i * 17)
    return shape


def birch(seed=4):
    shape = Shape()
    for x, y, height, turn in ((0, 0, 6.4, 0), (0.25, 0.2, 5.2, 140)):
        one = trunk(height * 0.75, 0.09, BIRCH, 0.5)
        for i in range(4):
            one.add(box((0.1, 0.03, 0.05), BLACK), at=(0.05 + i * 0.06, 0.09, 0.7 + i * 0.75))
        one.add(foliage([((0.5, 0.2, height * 0.78), height * 0.17), ((0.05, 0.1, height * 0.60), height * 0.12)],
                        [LEAF[1], LEAF[1], LEAF[2]], seed + x, leaf=0.36, squash=1.3))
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
    return foliage([((0, 0, size * 0.5), size), ((size * 0.8, 0.1, size * 0.35), size * 0.7)], colors, seed, leaf=0.3, squash=0.8)


def hedge(length=4.0):
    """As long as asked, to be set in rows."""
    width, height = 0.7, 1.15
    shape, chance = Shape(), random.Random(2)
    for facing, across, rows in ((Vector((0, -1, 0)), height, 5), (Vector((0, 1, 0)), height, 5), (Vector((0, 0, 1)), width, 3)):
        columns = round(length / 0.27)
        for row in range(rows):
            for column in range(columns):
                x = (column + 0.5 + row % 2 * 0.5 - 0.25) / columns * length - length / 2 + chance.uniform(-0.05, 0.05)
                along = (row + 0.5) / rows * across + chance.uniform(-0.04, 0.04)
                at = Vector((x, along - width / 2, height)) if facing.z else Vector((x, facing.y * (width / 2 - 0.03), along))
                add_leaf(shape, at, facing, 0.3 * chance.uniform(0.85, 1.15),
                         LEAF[2 if facing.z and chance.random() < 0.6 else chance.choice((0, 1, 1))], chance)
    return shape.add(box((length, width - 0.08, height - 0.04), darker(LEAF[0], 0.9), bevel=0.07))


def windbreak(length=100.0):
    """High and wild, to be set in rows around the fields. It is only seen from afar."""
    chance = random.Random(5)
    profile = [(-1.3, 0), (-1.5, 1.2), (-0.9, 2.2), (0.9, 2.2), (1.5, 1.2), (1.3, 0)]
    steps = round(length / 2)

    def ring(step):
        grown = 1 if step in (0, steps) else chance.uniform(0.8, 1.25)  # the same at both ends
        aside = 0 if step in (0, steps) else chance.uniform(-0.3, 0.3)
        return [(step / steps * length - length / 2, y * grown + aside, z * grown) for y, z in profile]

    shape = loft([ring(step) for step in range(steps + 1)], LEAF[0], closed=False, caps=False).flat()
    shape.faces = [f._replace(surface=chance.choice(LEAF[:3])) for f in shape.faces]
    return shape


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
    "TreeAutumn": lambda: round_tree(LEAF_GOLD, 5.8, 21),
    "TreeBlossom": lambda: round_tree([BLOSSOM[2], BLOSSOM[0], BLOSSOM[1]], 4.8, 31),
    "Poplar": lambda: poplar(LEAF[:3]),
    "Fir": fir,
    "Birch": birch,
    "Palm": palm,
    "Bush": lambda: bush(LEAF[:3]),
    "BushFlowering": lambda: bush([LEAF[0], LEAF[1], FLOWERS[0]], 4, 0.6),
    "Hedge": hedge,
    "Windbreak": windbreak,
    "FlowerBed": flower_bed,
}

if __name__ == "__main__":
    for name, build in PLANTS.items():
        if wanted(name):
            Model(reach=1.6, clearance=0.12).part(name, build()).save("Plants/" + name)
    if wanted("Linden"):
        wood, crown = avenue_tree([LEAF[0], *LEAF[:3]])
        Model(reach=1.6, clearance=0.12).part("Trunk", wood).part("Crown", crown).save("Plants/Linden")
