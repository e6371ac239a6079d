"""Green hills all around the town, for the horizon: from 330 m to 640 m from the origin."""
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from mathutils import noise
from model import Model
from palette import *
from shapes import *

FIELDS = [paint(c) for c in ("#a5c963", "#96bf5c", "#b7cf6d", "#8bb257", "#d3cd7c")]
WOODS = [paint(c, "Leaves") for c in ("#5d8f4a", "#4f8048", "#6f9f45", "#4f8d62")]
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
    for ring in range(rings):
        for step in range(steps):
            angle = tau * (step + ring % 2 / 2) / steps
            radius = NEAR + (FAR - NEAR) * (ring / (rings - 1)) ** 1.15
            x, y = radius * cos(angle), radius * sin(angle)
            points.append((x, y, height(x, y)))
    for ring in range(rings - 1):
        for step in range(steps):
            a, b = (ring * steps + (step + i) % steps for i in (0, 1))
            c, d = a + steps, b + steps
            for corners in ((a, c, d), (a, d, b)) if ring % 2 else ((a, c, b), (b, c, d)):
                middle = sum((Vector(points[i]) for i in corners), Vector()) / 3
                field = noise.cell(Vector((middle.x / 85, middle.y / 85, 0)))
                faces.append(Face(list(corners), FIELDS[int(abs(field) * 100) % len(FIELDS)]))
    return Shape(points, faces)


def woods(count=150):
    chance = random.Random(4)
    tree = ball(1, WOODS[0], 1)
    shape = Shape()
    for _ in range(count):
        angle, radius = chance.uniform(0, tau), NEAR + 40 + (FAR - NEAR - 40) * chance.random() ** 1.5
        for _ in range(chance.randint(1, 4)):
            x, y = radius * cos(angle) + chance.uniform(-16, 16), radius * sin(angle) + chance.uniform(-16, 16)
            size = chance.uniform(5, 11)
            shape.add(tree.painted(chance.choice(WOODS)), at=(x, y, height(x, y) + size * 0.3), turn=chance.uniform(0, 90),
                      scale=(size, size, size * chance.uniform(0.7, 1)))
    return shape


if __name__ == "__main__":
    Model(reach=12, clearance=0.5, ground=False).part("Hills", land().add(woods())).save("Hills")
