"""Green hills all around the town, for the horizon: from 330 m to 640 m from the origin."""
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from mathutils import noise
from mathutils.bvhtree import BVHTree
from model import Model
from palette import *
from shapes import *

FIELDS = [paint(c) for c in ("#96b867", "#8aad5f", "#a8bf72", "#80a45a", "#cfc67e")]
WOODS = [paint(c, "Leaves") for c in ("#5d8f4a", "#4f8048", "#6f9f45", "#4f8d62")]
HEATH = [paint(c) for c in ("#5f8a4e", "#56804c", "#6a9350")]  # dark enough to stand out from the sky through the haze
NEAR, FAR = 330, 640


def height(x, y):
    """A low row of hills with a higher one behind it."""
    distance = (Vector((x, y)).length - NEAR) / (FAR - NEAR)
    wave = noise.noise(Vector((x / 190, y / 190, 3))) + 0.35 * noise.noise(Vector((x / 70, y / 70, 8)))
    first = smooth_step(distance / 0.35) * (16 + 22 * wave)
    second = smooth_step((distance - 0.4) / 0.6) * (44 + 55 * wave)
    return max(-1, first + second) if distance > 0 else -1


def land(steps=120, rings=9):
    points, faces = [], []
    below = NEAR * 0.88  # it begins below the last fields, whose edge is no circle
    radii = [below, *(NEAR + (FAR - NEAR) * (ring / (rings - 1)) ** 1.15 for ring in range(rings))]
    for ring, radius in enumerate(radii):
        for step in range(steps):
            angle = tau * (step + ring % 2 / 2) / steps
            x, y = radius * cos(angle), radius * sin(angle)
            points.append((x, y, height(x, y)))
    for ring in range(rings):
        for step in range(steps):
            a, b = (ring * steps + (step + i) % steps for i in (0, 1))
            c, d = a + steps, b + steps
            middle = sum((Vector(points[i]) for i in (a, b, c, d)), Vector()) / 4
            field = int(abs(noise.cell(Vector((middle.x / 85, middle.y / 85, 0)))) * 100)
            # The heath begins at one height for a long way: a lone field in it would look like a pyramid.
            upper = 3 + round(2 * noise.noise(middle.normalized() * 2))
            kinds = HEATH if ring > upper else FIELDS
            for corners in ((a, c, d), (a, d, b)) if ring % 2 else ((a, c, b), (b, c, d)):
                faces.append(Face(list(corners), kinds[field % len(kinds)]))
    return Shape(points, faces)


def woods(land, count=45):
    """Trees stand close together on the slopes, each on the face below it."""
    chance = random.Random(4)
    ground = BVHTree.FromPolygons(land.points, [face.corners for face in land.faces])
    crown = lathe([(0.85, -0.3), (0.95, 0.7), (0, 1.5)], WOODS[0], 5)
    shape = Shape()
    for _ in range(count):
        angle, radius = chance.uniform(0, tau), NEAR + 35 + 200 * chance.random()
        along, kind = chance.uniform(0, pi), chance.randrange(len(WOODS))
        for _ in range(chance.randint(4, 11)):
            way, across = chance.gauss(0, 17), chance.gauss(0, 6)
            x = radius * cos(angle) + way * cos(along) - across * sin(along)
            y = radius * sin(angle) + way * sin(along) + across * cos(along)
            place = ground.ray_cast(Vector((x, y, 500)), Vector((0, 0, -1)))[0]
            if not place:
                continue
            size = chance.uniform(3, 5)
            shape.add(crown.painted(WOODS[(kind + chance.randint(0, 1)) % len(WOODS)]), at=place, turn=chance.uniform(0, 60),
                      scale=(size, size, size * chance.uniform(0.8, 1.3)))
    return shape


if __name__ == "__main__":
    hills = land()
    Model(reach=12, clearance=0.5, ground=False).part("Hills", hills.moved().add(woods(hills))).save("Hills")
