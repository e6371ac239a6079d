"""Buildings. Their front looks forward (+y) and their origin lies on the ground in the middle."""
import os
import random
import sys
from collections import namedtuple

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import bmesh
from model import Model, wanted
from palette import *
from shapes import *

# A hole in a wall and what fills it: its middle and foot as seen from outside, its size, a grid of panes.
Opening = namedtuple("Opening", "x foot width height panes frame kind", defaults=((2, 1), WHITE, "window"))

STAINED = [paint(c, "NightWindow") for c in ("#6f9fc9", "#c98a5f", "#7fb08a")]
CURTAINS = [WHITE, paint("#f3d9b8"), paint("#cfe0dc"), paint("#e7c3b5")]


def windows(width, floors, count, size=(1.2, 1.5), first=1.0, storey=3.0, panes=(2, 1), frame=WHITE, start=0, skip=()):
    """Rows of windows, spread evenly. `skip` holds (floor, number) pairs, counted from below and the left."""
    gap = width / count
    return [Opening(-width / 2 + gap * (i + 0.5), first + floor * storey, *size, panes, frame)
            for floor in range(start, floors) for i in range(count) if (floor, i) not in skip]


def outline(width, height, kind):
    if kind != "arch":
        return rectangle(-width / 2, 0, width / 2, height)
    r = width / 2
    return [(-r, 0), (r, 0)] + [(x, y + height - r) for x, y in circle(r, 8, 0, 180)]


def filling(opening, chance):
    """Frame and panes in one plane. Some rooms are lit at night, some have curtains."""
    w, h, b = opening.width, opening.height, 0.07
    if opening.kind == "arch":
        glass = chance.choice(STAINED)
        return drawing([(outline(w, h, "arch"), opening.frame), (shifted(outline(w - 2 * b, h - 2 * b, "arch"), 0, b), glass),
                        (rectangle(-0.03, 0, 0.03, h), opening.frame), (rectangle(-w / 2, h * 0.45, w / 2, h * 0.45 + 0.06),
                                                                        opening.frame)])
    if opening.kind == "gate":
        layers = [(rectangle(-w / 2, 0, w / 2, h), opening.frame)]
        rows = max(3, round(h / 0.6))
        for i in range(rows):
            y0, y1 = (0.08 + (h - 0.12) * k / rows for k in (i, i + 1))
            glass = i == rows - 2
            for j in range(4 if glass else 1):
                x0, x1 = (-w / 2 + 0.1 + (w - 0.2) * k / (4 if glass else 1) for k in (j, j + 1))
                layers.append((rectangle(x0 + 0.03 * glass, y0, x1 - 0.03 * glass, y1 - 0.06), WINDOW if glass else
                               darker(opening.frame, 0.92)))
        return drawing(layers)
    if opening.kind == "door":
        layers = [(rectangle(-w / 2, 0, w / 2, h), opening.frame)]
        if h > 2.3:
            layers.append((rectangle(-w / 2 + b, 2.15, w / 2 - b, h - b), WINDOW))
        for x in (-w / 4, w / 4) if w > 1.4 else (0,):
            half = (w / 4 if w > 1.4 else w / 2) - 0.16
            layers.append((rectangle(x - half, 1.05, x + half, 1.85), WINDOW))
            layers.append((rectangle(x - half, 0.25, x + half, 0.85), darker(opening.frame)))
        return drawing(layers)
    layers = [(rectangle(-w / 2, 0, w / 2, h), opening.frame)]
    lit = chance.random() < (0.85 if opening.kind == "shop" else 0.5)
    glass = WINDOW if lit else PANE
    curtain = chance.choice(CURTAINS) if opening.kind == "window" and chance.random() < 0.45 else None
    columns, rows = opening.panes
    for i in range(columns):
        for j in range(rows):
            x0, x1 = (-w / 2 + b + (w - b) * k / columns for k in (i, i + 1))
            y0, y1 = (b + (h - b) * k / rows for k in (j, j + 1))
            layers.append((rectangle(x0, y0, x1 - b, y1 - b), glass))
            if curtain and j == rows - 1 and i in (0, columns - 1):
                side = (x0, x0 + 0.22) if i == 0 else (x1 - b - 0.22, x1 - b)
                layers.append((rectangle(side[0], b, side[1], h - b), curtain._replace(material=glass.material)))
    return drawing(layers)


def wall(width, height, surface, openings=(), chance=random.Random(1), depth=0.16, gable=0.0, sills=None):
    """Faces forward. With a gable it ends in a triangle that much higher."""
    edge = [(-width / 2, 0), (width / 2, 0), (width / 2, height)] + [(0, height + gable)] * bool(gable) + [(-width / 2, height)]
    holes = [(shifted(outline(o.width, o.height, o.kind), o.x, o.foot), None) for o in openings]
    # Fields, so that the shade of a balcony stays near it. Low ones at both ends keep that of the ground and of the eaves.
    columns, rows, low = round(width / 2.2), round(height / 1.6), 0.5
    lines = [0, low, *(height * j / rows for j in range(1, rows)), height - low, height]
    fields = [(rectangle(-width / 2 + width * i / columns, y0, -width / 2 + width * (i + 1) / columns, y1), surface)
              for i in range(columns) for y0, y1 in zip(lines, lines[1:])]
    border = [Vector(p) for p in edge]

    def reveal(mesh, _):
        def outside(edge):
            return any(all(abs((v.co.xy - a).cross((b - a).normalized())) < 0.001 for v in edge.verts)
                       for a, b in zip(border, border[1:] + border[:1]))
        edges = [e for e in mesh.edges if e.is_boundary and not outside(e)]
        made = bmesh.ops.extrude_edge_only(mesh, edges=edges)["geom"]
        bmesh.ops.translate(mesh, verts=[v for v in made if isinstance(v, bmesh.types.BMVert)], vec=(0, 0, -depth))

    shape = drawing([(edge, surface), *fields, *holes]).edit(reveal)
    for o in openings:
        shape.add(filling(o, chance), at=(o.x, o.foot, -depth))
        if sills and o.kind == "window":
            shape.add(box((o.width + 0.16, 0.07, 0.08), sills), at=(o.x, o.foot - 0.04, -0.02))
    return shape.moved(turn=(90, 0, 180)).flat()


def house(width, depth, height, surface, front=(), back=(), left=(), right=(), gable=0.0, seed=1, sills=WHITE, base=STONE):
    """Four walls on a plinth. Gables stand left and right."""
    chance = random.Random(seed)
    shape = Shape()
    for size, openings, at, turn, peak in ((width, front, (0, depth / 2), 0, 0), (width, back, (0, -depth / 2), 180, 0),
                                           (depth, left, (-width / 2, 0), 90, gable), (depth, right, (width / 2, 0), -90, gable)):
        shape.add(wall(size, height, surface, openings, chance, gable=peak, sills=sills), at=(*at, 0), turn=turn)
    if base:  # over the foot of a door, which would flicker in its plane
        shape.add(box((width + 0.10, depth + 0.10, 0.36), base, bevel=0.04))
    return shape


def gable_roof(width, depth, rise, surface, over=0.45, thickness=0.16):
    """Its ridge runs left and right; its origin lies at the height of the walls."""
    half = depth / 2 + over
    slope = rise / (depth / 2)
    low = -over * slope
    edge = [(half, low), (half, low + thickness), (0, rise + thickness), (-half, low + thickness), (-half, low), (0, rise)]
    rings = [[(x, y, z) for y, z in edge] for x in (-width / 2 - over, width / 2 + over)]
    shape = loft(rings, surface, caps=False)
    trim = Shape()
    for x in (-1, 1):
        corners = [(x * (width / 2 + over), y, z) for y, z in edge]
        for quad in ((0, 1, 2, 5), (5, 2, 3, 4)):
            trim.faces.append(Face([len(trim.points) + i for i in range(4)][::x], WHITE))
            trim.points += [Vector(corners[i]) for i in quad]
    return shape.add(trim).flat()


def hip_roof(width, depth, rise, surface, over=0.45, thickness=0.16):
    x, y = width / 2 + over, depth / 2 + over
    ridge = max(0.01, x - y)
    low = -over * rise / (depth / 2)
    points = [(-x, -y, low), (x, -y, low), (x, y, low), (-x, y, low)]
    points += [(px, py, low + thickness) for px, py, _ in points] + [(-ridge, 0, rise + thickness), (ridge, 0, rise + thickness)]
    roof = [Face(f, surface) for f in ([4, 5, 9, 8], [6, 7, 8, 9], [5, 6, 9], [7, 4, 8])]
    eaves = [Face(f, WHITE) for f in ([0, 1, 5, 4], [1, 2, 6, 5], [2, 3, 7, 6], [3, 0, 4, 7], [3, 2, 1, 0])]
    return Shape(points, roof + eaves).flat()


def flat_roof(width, depth, surface, edge, height=0.5):
    """A parapet around a roof."""
    rings = [(width + 0.3, depth + 0.3, -0.15), (width + 0.3, depth + 0.3, height), (width - 0.2, depth - 0.2, height),
             (width - 0.2, depth - 0.2, 0.05)]
    shape = loft([[(x, y, z) for x, y in rectangle(-w / 2, -d / 2, w / 2, d / 2)] for w, d, z in rings], edge, caps=False)
    top = rectangle(-width / 2 + 0.1, -depth / 2 + 0.1, width / 2 - 0.1, depth / 2 - 0.1)
    under = rectangle(-width / 2 - 0.15, -depth / 2 - 0.15, width / 2 + 0.15, depth / 2 + 0.15)
    shape.add(drawing([(top, surface)]), at=(0, 0, 0.05))
    return shape.add(drawing([(under, edge), (rectangle(-width / 2, -depth / 2, width / 2, depth / 2), None)])
                     .moved(turn=(180, 0, 0)), at=(0, 0, -0.15)).flat()


def chimney(height=1.4):
    return box((0.7, 0.7, height), BRICK, bevel=0.03).add(box((0.85, 0.85, 0.15), STONE, bevel=0.03), at=(0, 0, height)) \
        .add(cylinder(0.14, 0.25, TILES_DARK, 8), at=(0, 0, height + 0.15))


def steps(width, count=2, depth=0.35, surface=STONE):
    shape = Shape()
    for i in range(count):
        shape.add(box((width + 0.0, depth * (count - i), 0.17), surface, bevel=0.02),
                  at=(0, depth * (count - i) / 2, 0.17 * i))
    return shape


def awning(width, depth, colors, drop=0.55):
    """Striped cloth above a shop window, from the wall forward."""
    shape = Shape()
    count = max(3, round(width / 0.5))
    for i in range(count):
        x0, x1 = (-width / 2 + width * k / count for k in (i, i + 1))
        rings = [[(x, 0, 0), (x, depth, -drop), (x, depth, -drop - 0.22), (x, depth - 0.02, -drop - 0.22),
                  (x, depth - 0.03, -drop - 0.05), (x, 0, -0.06)] for x in (x0, x1)]
        shape.add(loft(rings, colors[i % len(colors)]))
    return shape.flat()


def balcony(width, depth=1.3, rail=IRON, solid=False):
    shape = box((width, depth, 0.16), WHITE, bevel=0.02).moved((0, depth / 2, -0.16))
    if solid:
        for x in (-1, 1):
            shape.add(box((0.06, depth - 0.06, 1.0), rail), at=(x * (width / 2 - 0.03), depth / 2 - 0.03, 0))
        return shape.add(box((width, 0.06, 1.0), rail), at=(0, depth - 0.03, 0))
    shape.add(box((width, 0.04, 0.06), rail), at=(0, depth - 0.05, 1.0))
    for x in (-1, 1):
        shape.add(box((0.04, depth, 0.06), rail), at=(x * (width / 2 - 0.04), depth / 2, 1.0))
    bars = max(2, round(width / 0.22))
    for i in range(bars + 1):
        shape.add(tube([(0, 0, 0), (0, 0, 1.0)], 0.012, rail, 3, caps=False),
                  at=(-width / 2 + 0.04 + (width - 0.08) * i / bars, depth - 0.05, 0))
    return shape


def signboard(text, width, height, board, letters=WHITE, glow=True):
    """Stands out from the wall behind it."""
    shape = box((width, 0.12, height), slight(board), bevel=0.03).moved((0, 0.06, 0))
    size = height * 0.5
    words = lettering(text, size, letters._replace(material="NightSign") if glow else letters)
    low, high = words.bounds()[0]
    fit = min(1, (width * 0.88) / (high - low))
    return shape.add(words, at=(0, 0.13, (height - size * fit) / 2), scale=fit)


def columns(count, width, height, radius=0.16):
    shape = Shape()
    for i in range(count):
        x = -width / 2 + width * i / (count - 1)
        shape.add(cylinder(radius, height, WHITE, 12, top=0.88), at=(x, 0, 0))
        shape.add(box((radius * 2.6, radius * 2.6, 0.14), WHITE), at=(x, 0, 0)).add(
            box((radius * 2.6, radius * 2.6, 0.14), WHITE), at=(x, 0, height - 0.14))
    return shape


def machines(count=2, seed=1):
    """What stands on flat roofs."""
    chance = random.Random(seed)
    shape = Shape()
    for i in range(count):
        unit = box((1.5, 1.1, 0.9), GALVANISED, bevel=0.05)
        unit.add(cylinder(0.36, 0.08, IRON, 12), at=(0, 0, 0.9))
        shape.add(unit, at=(chance.uniform(-0.4, 0.4) + (i - (count - 1) / 2) * 2.4, chance.uniform(-1, 1), 0.05))
    return shape


# ----------------------------------------------------------------------------------------------------------------------
# Homes

def cottage(walls, roof, door):
    w, d, h = 9, 7.5, 3.0
    front = [Opening(0.2, 0.35, 1.05, 2.15, kind="door", frame=door), Opening(-2.8, 1.0, 1.5, 1.4), Opening(2.9, 1.0, 1.5, 1.4)]
    shape = house(w, d, h, walls, front, windows(w, 1, 3), windows(d, 1, 2), windows(d, 1, 2), gable=2.6)
    shape.add(gable_roof(w, d, 2.6, roof), at=(0, 0, h))
    shape.add(chimney(), at=(-2.6, -1.2, h + 1.5))
    shape.add(steps(1.8), at=(-0.2, d / 2, 0))
    porch = gable_roof(1.2, 2.0, 0.7, roof, over=0.2, thickness=0.1).moved(turn=90)
    shape.add(porch, at=(-0.2, d / 2 + 0.6, 2.75))
    for x in (-1, 1):
        shape.add(box((0.12, 0.12, 2.75), WHITE), at=(-0.2 + x * 0.85, d / 2 + 1.05, 0))
    return shape


def family_house(walls, roof, door, second):
    """Two storeys with a lower wing for the car."""
    w, d, h = 8, 8, 5.7
    front = windows(w, 2, 3, (1.2, 1.4), storey=2.8, skip={(0, 1)})
    front.append(Opening(0, 0.35, 1.1, 2.15, kind="door", frame=door))
    shape = house(w, d, h, walls, front, windows(w, 2, 3, storey=2.8), windows(d, 2, 2, storey=2.8), [Opening(2, 3.8, 1.1, 1.3)],
                  gable=2.4)
    shape.add(gable_roof(w, d, 2.4, roof), at=(0, 0, h)).add(chimney(), at=(2.2, -1.6, h + 1.2))
    shape.add(steps(1.9), at=(0, d / 2, 0))
    shape.add(box((2.2, 1.3, 0.14), WHITE, bevel=0.03), at=(0, d / 2 + 0.6, 2.65))
    shape.add(columns(2, 1.8, 2.65, 0.08), at=(0, d / 2 + 1.1, 0))
    wing = house(4.6, 6.4, 2.9, second, [Opening(0, 0.05, 3.2, 2.3, kind="gate", frame=WHITE)], base=None)
    wing.add(flat_roof(4.6, 6.4, CONCRETE, WHITE, 0.25), at=(0, 0, 2.9))
    return Shape().add(shape, at=(-2.3, 0, 0)).add(wing, at=(4.0, 0.4, 0))


def modern_house():
    """White boxes, wood and much glass."""
    lower = house(11, 8, 3.1, WHITE, [Opening(3.2, 0.2, 3.6, 2.5, (3, 1), IRON, "shop"), Opening(-0.6, 0.2, 1.1, 2.3, kind="door",
                  frame=WOOD_DARK), Opening(-3.4, 0.05, 3.0, 2.4, kind="gate", frame=IRON)],
                  windows(11, 1, 4, (1.8, 1.6), frame=IRON), windows(8, 1, 2, frame=IRON), windows(8, 1, 2, frame=IRON), sills=None)
    upper = house(7.5, 7, 2.9, WOOD, [Opening(0, 0.5, 5.2, 1.9, (4, 1), IRON, "shop")], windows(7.5, 1, 2, frame=IRON, first=0.8),
                  [Opening(0, 0.8, 2.4, 1.5, frame=IRON)], [Opening(0, 0.8, 2.4, 1.5, frame=IRON)], base=None, sills=None, seed=4)
    shape = lower.add(flat_roof(11, 8, CONCRETE, WHITE, 0.2), at=(0, 0, 3.1))
    shape.add(upper, at=(-1.4, 0.9, 3.15)).add(flat_roof(7.5, 7, CONCRETE, WHITE, 0.25), at=(-1.4, 0.9, 6.05))
    return shape.add(steps(1.8, 1), at=(0.6, 4, 0)).add(box((1.8, 1.2, 0.12), WOOD_DARK), at=(0.6, 4.5, 2.65))


def town_house(floors, walls, roof, seed=1, shop=None, awnings=None, board=NAVY, frame=WHITE, bay=False):
    """10 m wide, to stand wall to wall; with a shop on the ground floor or a door to the stairs."""
    w, d, storey = 10, 11, 3.1
    roof_width = w + 0.02  # a little before the walls, which would flicker through otherwise
    ground = 3.6
    h = ground + storey * (floors - 1)
    if shop:
        front = [Opening(-1.9, 0.45, 4.8, 2.3, (4, 1), frame, "shop"), Opening(1.7, 0.2, 1.2, 2.55, kind="door", frame=frame),
                 Opening(3.7, 0.2, 1.1, 2.4, kind="door", frame=darker(board))]
    else:
        front = [Opening(0, 0.35, 1.5, 2.5, kind="door", frame=darker(board)), Opening(-3.1, 1.0, 1.7, 1.8), Opening(3.1, 1.0, 1.7, 1.8)]
    for floor in range(floors - 1):
        front += [o._replace(foot=ground + 0.7 + floor * storey, frame=frame) for o in windows(w, 1, 3, (1.25, 1.75), panes=(2, 2))]
    side = windows(d, floors, 1, (0.9, 1.4), storey=storey)  # seen where the next house is lower, or a gap
    shape = house(w, d, h, walls, front, windows(w, floors, 3, (1.1, 1.4), storey=storey), side, side, seed=seed)
    shape.add(box((w + 0.2, d + 0.2, 0.18), WHITE, bevel=0.04), at=(0, 0, ground - 0.1))
    if roof:
        shape.add(box((roof_width, d + 0.5, 0.3), WHITE, bevel=0.08), at=(0, 0, h - 0.15))
        shape.add(gable_roof(roof_width - 0.9, d, 3.2, roof), at=(0, 0, h + 0.1))
        for x in (-1, 1):
            shape.add(Shape([(x * w / 2 * s, y, z) for s in (0.9, 1) for y, z in ((-d / 2 - 0.2, 0), (d / 2 + 0.2, 0), (0, 3.5))],
                            [Face(f[::x], walls) for f in ([0, 2, 1], [3, 4, 5], [0, 1, 4, 3], [1, 2, 5, 4], [2, 0, 3, 5])]).flat(),
                      at=(0, 0, h + 0.1))
            dormer = house(1.7, 1.8, 1.3, walls, [Opening(0, 0.15, 1.1, 1.0)], base=None, sills=None, seed=seed + x)
            dormer.add(gable_roof(2.0, 1.7, 0.7, roof, 0.15, 0.1).moved(turn=90), at=(0, 0, 1.3))
            shape.add(dormer, at=(x * 2.3, d / 2 - 1.6, h + 0.55))
    else:
        shape.add(flat_roof(roof_width - 0.3, d - 0.2, CONCRETE, WHITE, 0.7), at=(0, 0, h)).add(machines(2, seed), at=(0, -2, h))
    if shop:
        shape.add(signboard(shop, 6.2, 0.62, board), at=(1.2, d / 2 + 0.02, 2.88))
        if awnings:
            shape.add(awning(5.0, 1.25, awnings), at=(1.9, d / 2 + 0.14, 2.86))
    else:
        shape.add(steps(2.2, 2), at=(0, d / 2, 0)).add(box((2.4, 0.9, 0.14), WHITE, bevel=0.03), at=(0, d / 2 + 0.4, 3.0))
    if bay:
        for floor in range(floors - 1):
            shape.add(balcony(2.6, 1.0), at=(0, d / 2, ground + 0.62 + floor * storey))
    return shape


def apartments(floors, walls, accent, panels, seed=1):
    """20 m wide, with balconies."""
    w, d, storey = 20, 12, 3.0
    h = floors * storey + 0.6
    chance = random.Random(seed)
    front = [Opening(0, 0.2, 2.6, 2.6, (2, 1), IRON, "shop")]
    for floor in range(floors):
        for x in (-8, -5.2, 5.2, 8):
            if floor or abs(x) > 3:
                front.append(Opening(x, 1.0 + floor * storey, 1.5, 1.6))
        if floor:
            front += [Opening(x, 0.75 + floor * storey, 1.7, 2.05, (2, 1)) for x in (-2.2, 2.2)]
    shape = house(w, d, h, walls, front, windows(w, floors, 6, (1.4, 1.5), storey=storey), windows(d, floors, 2, storey=storey),
                  windows(d, floors, 2, storey=storey), seed=seed, sills=None)
    for floor in range(1, floors):
        for x in (-2.2, 2.2):
            shape.add(balcony(3.56, 1.4, chance.choice(panels), solid=True), at=(x, d / 2, 0.72 + floor * storey))
    for x in (-9.9, -3.75, 3.75, 9.9):
        shape.add(box((0.5, 0.35, h), accent, bevel=0.05), at=(x, d / 2 - 0.05, 0))
    shape.add(flat_roof(w, d, CONCRETE, accent, 0.8), at=(0, 0, h)).add(machines(3, seed), at=(4, -1.5, h))
    shape.add(box((4, 3.4, 2.6), walls, bevel=0.05), at=(-5, -1, h)).add(box((4.3, 3.7, 0.2), accent, bevel=0.04), at=(-5, -1, h + 2.6))
    return shape.add(box((5, 2.2, 0.2), accent, bevel=0.05), at=(0, d / 2 + 0.9, 2.95))


# ----------------------------------------------------------------------------------------------------------------------
# Work

def office_wall(width, floors, storey, columns, chance, pane, frame, first=0.0):
    """One surface of glass bands between floors, lit here and there."""
    layers = [(rectangle(-width / 2, 0, width / 2, floors * storey), frame)]
    part = width / columns
    for floor in range(floors):
        lit = chance.random()
        for i in range(columns):
            glass = WINDOW if chance.random() < lit * 0.8 else pane
            tone = darker(glass, chance.uniform(0.88, 1.08) if glass is pane else 1)
            layers.append((rectangle(-width / 2 + part * i + 0.07, floor * storey + 0.75, -width / 2 + part * (i + 1) - 0.07,
                                     floor * storey + storey - 0.12), tone))
    return drawing(layers).moved(turn=(90, 0, 180)).flat()


def tower(width, depth, floors, frame, pane, seed=1, storey=3.4, fins=True, lobby=4.5):
    chance = random.Random(seed)
    shape = Shape()
    h = floors * storey
    for size, at, turn in ((width, (0, depth / 2), 0), (width, (0, -depth / 2), 180), (depth, (-width / 2, 0), 90),
                           (depth, (width / 2, 0), -90)):
        shape.add(office_wall(size, floors, storey, round(size / 3), chance, pane, frame), at=(*at, lobby), turn=turn)
        if fins:
            count = round(size / 3)
            for i in range(count + 1):
                fin = box((0.22, 0.34, h), frame).moved((-size / 2 + size * i / count, 0, 0))
                shape.add(fin, at=(*at, lobby), turn=turn)
    entrance = [Opening(0, 0.1, 4.4, 3.4, (4, 1), IRON, "shop")]
    sides = [Opening(x, 0.4, 3.4, 3.0, (2, 1), IRON, "shop") for x in (-width / 4 - 1.6, width / 4 + 1.6)]
    beside = [sides[0]._replace(x=-depth / 4)]
    shape.add(house(width - 0.8, depth - 0.8, lobby, STONE, entrance + sides, sides, beside, beside, seed=seed, sills=None))
    shape.add(box((width + 0.5, depth + 0.5, 0.5), frame, bevel=0.08), at=(0, 0, lobby - 0.3))
    shape.add(box((6, 2.6, 0.22), IRON, bevel=0.04), at=(0, depth / 2 + 0.9, 3.6))
    return shape.add(flat_roof(width, depth, CONCRETE, frame, 1.2), at=(0, 0, lobby + h))


def office_tower():
    shape = tower(18, 16, 14, WHITE, PANE, 3)
    top = 4.5 + 14 * 3.4
    shape.add(tower_cap(9, 8, 4), at=(0, 0, top)).add(machines(2), at=(0, 5.5, top))
    return shape.add(tube([(0, 0, 0), (0, 0, 9)], [0.12, 0.03], RED, 6), at=(2, 0, top + 4))


def tower_cap(width, depth, height):
    return box((width, depth, height), STONE, bevel=0.1).add(flat_roof(width, depth, CONCRETE, WHITE, 0.4), at=(0, 0, height))


def glass_tower():
    """Three blocks, each narrower than the one below."""
    shape = tower(19, 19, 8, NAVY, PANE_DARK, 5, fins=False)
    z = 4.5 + 8 * 3.4
    chance = random.Random(9)
    for size, floors in ((15, 6), (11, 5)):
        for turn in range(4):
            shape.add(office_wall(size, floors, 3.4, round(size / 3), chance, PANE_DARK, NAVY),
                      at=(size / 2 * sin(radians(-turn * 90)), size / 2 * cos(radians(turn * 90)), z + 0.1), turn=turn * 90)
        z += floors * 3.4
        shape.add(flat_roof(size, size, CONCRETE, NAVY, 1.0), at=(0, 0, z))
    return shape.add(machines(2), at=(0, 0, z)).add(tube([(0, 0, 0), (0, 0, 7)], [0.14, 0.04], WHITE, 6), at=(3, 3, z))


def office_block():
    shape = tower(20, 14, 4, APRICOT, PANE, 7, lobby=4)
    top = 4 + 4 * 3.4
    return shape.add(machines(3), at=(2, 0, top)).add(signboard("NORTHLIGHT", 9, 1.5, NAVY), at=(0, 7.2, top + 0.1))


def hotel():
    return apartments(7, CORAL, WHITE, [WHITE, CREAM], 6).add(signboard("HOTEL", 7, 1.7, NAVY), at=(0, 6.2, 7 * 3 + 0.9))


# ----------------------------------------------------------------------------------------------------------------------
# For everybody

def church():
    w, d, h = 9, 16, 6
    arch = [Opening(x, 1.6, 1.1, 3.2, kind="arch", frame=STONE) for x in (-5.4, -1.8, 1.8, 5.4)]
    nave = house(d, w, h, CREAM, left=[], right=[], front=arch, back=arch, gable=4.6, sills=None)
    nave.add(gable_roof(d, w, 4.6, SLATE), at=(0, 0, h))
    shape = Shape().add(nave, turn=90, at=(0, -2, 0))
    for x in (-1, 1):
        for y in (-7.2, -3.6, 0, 3.6):
            shape.add(box((0.7, 0.6, 4.6), STONE, bevel=0.06, top=(0.5, 1)), at=(x * (w / 2 + 0.2), y - 2, 0))
    size, top = 4.4, 13
    door = [Opening(0, 0.2, 1.9, 3.2, kind="arch", frame=WOOD_DARK)]
    high = [Opening(0, 9.8, 1.3, 2.4, kind="arch", frame=STONE)]
    shape.add(house(size, size, top, CREAM, door + high, high, high, high, sills=None), at=(0, 7, 0))
    shape.add(box((size + 0.5, size + 0.5, 0.35), STONE, bevel=0.08), at=(0, 7, top)).add(
        box((size + 0.3, size + 0.3, 0.25), STONE, bevel=0.06), at=(0, 7, 8.9))
    spire = lathe([(3.35, 0), (0.12, 8)], SLATE, 4).moved(turn=45).flat()
    shape.add(spire, at=(0, 7, top + 0.35)).add(ball(0.25, YELLOW, 1), at=(0, 7, top + 8.4))
    for side in range(4):
        clock = drawing([(circle(0.95, 20), STONE), (circle(0.82, 20), WHITE), (rectangle(-0.04, 0, 0.04, 0.62), BLACK),
                         (rectangle(0, -0.04, 0.42, 0.04), BLACK)]).moved(turn=(90, 0, 180)).flat()
        turn = radians(side * 90)
        shape.add(clock, at=(-sin(turn) * (size / 2 + 0.02), 7 + cos(turn) * (size / 2 + 0.02), 7.6), turn=side * 90)
    return shape.add(steps(3, 3), at=(0, 7 + size / 2, 0))


def school():
    w, d, h = 26, 11, 7
    front = windows(w, 2, 9, (1.8, 1.8), storey=3.4, panes=(3, 2), skip={(0, 4), (0, 3), (0, 5)})
    front.append(Opening(0, 0.35, 2.6, 2.7, kind="door", frame=BLUE))
    shape = house(w, d, h, BRICK, front, windows(w, 2, 9, (1.8, 1.8), storey=3.4, panes=(3, 2)), windows(d, 2, 2, storey=3.4),
                  windows(d, 2, 2, storey=3.4), sills=WHITE)
    shape.add(hip_roof(w, d, 3.2, SLATE), at=(0, 0, h))
    gable = house(7, 2, 7.6, CREAM, [Opening(0, 0.35, 2.6, 2.7, kind="door", frame=BLUE), *windows(7, 1, 3, (1.3, 1.8), first=4.2)],
                  base=None)
    shape.add(gable, at=(0, d / 2 + 0.2, 0))
    peak = gable_roof(4, 7, 2.2, SLATE, 0.3).moved(turn=90)
    shape.add(peak, at=(0, d / 2 - 1, 7.6))
    shape.add(Shape([(-3.5, 0, 0), (3.5, 0, 0), (0, 0, 2.2)], [Face([1, 0, 2], CREAM)]).flat(), at=(0, d / 2 + 1.2, 7.6))
    face = drawing([(circle(0.7, 20), WHITE), (rectangle(-0.04, 0, 0.04, 0.5), BLACK), (rectangle(0, -0.04, 0.36, 0.04), BLACK)])
    shape.add(face.moved(turn=(90, 0, 180)).flat(), at=(0, d / 2 + 1.23, 8.3))
    shape.add(signboard("SCHOOL", 5, 0.8, BLUE), at=(0, d / 2 + 1.2, 3.25)).add(steps(4, 2), at=(0, d / 2 + 1.2, 0))
    return shape.add(flagpole(), at=(7, d / 2 + 3, 0))


def flagpole(color=YELLOW):
    flag = loft([[(0, 0, 0), (0, 0, 1.1)], [(0.6, 0.12, -0.03), (0.6, 0.12, 1.07)], [(1.2, -0.08, 0), (1.2, -0.08, 1.1)],
                 [(1.8, 0.06, -0.05), (1.8, 0.06, 1.05)]], color, closed=False)
    both = Shape().add(flag).add(Shape(flag.points, [f._replace(corners=f.corners[::-1]) for f in flag.faces]))
    return cylinder(0.06, 7.5, WHITE, 8).add(ball(0.12, YELLOW, 1), at=(0, 0, 7.55)).add(both, at=(0.06, 0, 6.2))


def fire_station():
    w, d, h = 18, 13, 5.2
    gates = [Opening(x, 0.05, 4.2, 4.0, kind="gate", frame=RED) for x in (-5.8, -0.9, 4.0)]
    gates.append(Opening(7.7, 0.2, 1.1, 2.2, kind="door", frame=WHITE))
    shape = house(w, d, h, BRICK, gates, windows(w, 1, 5, first=1.4), windows(d, 1, 3, first=1.4), windows(d, 1, 3, first=1.4))
    shape.add(flat_roof(w, d, CONCRETE, WHITE, 0.7), at=(0, 0, h)).add(signboard("FIRE STATION", 9, 0.95, RED), at=(0.9, d / 2 + 0.12, h - 0.2))
    chimney_tower = house(3.6, 3.6, 11, BRICK, [Opening(0, 8.6, 1.6, 1.5)], [Opening(0, 8.6, 1.6, 1.5)], [Opening(0, 8.6, 1.6, 1.5)],
                          [Opening(0, 8.6, 1.6, 1.5)])
    chimney_tower.add(hip_roof(3.6, 3.6, 1.4, TILES), at=(0, 0, 11))
    shape.add(chimney_tower, at=(-w / 2 + 2, -d / 2 + 2, 0))
    return shape.add(flagpole(RED), at=(w / 2 - 1, d / 2 + 1.6, 0))


def petrol_station():
    shape = house(11, 6, 3.4, WHITE, [Opening(-1, 0.3, 6.4, 2.4, (5, 1), IRON, "shop"), Opening(3.8, 0.1, 1.5, 2.5, kind="door", frame=IRON)],
                  windows(11, 1, 2)).add(flat_roof(11, 6, CONCRETE, TEAL, 0.6), at=(0, 0, 3.4)).moved((0, -5.5, 0))
    shape.add(signboard("SHOP", 4, 0.7, TEAL), at=(0, -2.4, 3.35))
    roof = box((13, 7.5, 0.7), WHITE, bevel=0.08).add(box((13.1, 7.6, 0.3), TEAL, bevel=0.05), at=(0, 0, 0.2))
    shape.add(roof, at=(0, 3.2, 4.6))
    for x in (-3.6, 3.6):
        shape.add(box((1.2, 5, 0.15), CONCRETE, bevel=0.04), at=(x, 3.2, 0)).add(box((0.35, 0.35, 4.6), WHITE, bevel=0.04), at=(x, 3.2, 0))
        for y in (1.7, 4.7):
            shape.add(pump(), at=(x, y, 0.15), turn=90)
        shape.add(drawing([(rectangle(-0.6, -2.4, 0.6, 2.4), paint("#fff4dd", "NightLamp"))]).moved(turn=(180, 0, 0)), at=(x, 3.2, 4.59))
    shape.add(signboard("FUEL", 3.4, 0.55, TEAL), at=(0, 7.0, 4.68))
    return shape


def pump():
    shape = box((0.75, 0.45, 1.65), WHITE, bevel=0.05).add(box((0.77, 0.47, 0.35), TEAL, bevel=0.04), at=(0, 0, 1.35))
    for y in (1, -1):
        shape.add(box((0.45, 0.02, 0.28), BLACK), at=(0, y * 0.225, 0.98))
        shape.add(box((0.10, 0.07, 0.22), IRON, bevel=0.01), at=(-0.28, y * 0.25, 0.62))
        shape.add(box((0.10, 0.07, 0.22), GREEN, bevel=0.01), at=(0.28, y * 0.25, 0.62))
    return shape


def driving_school():
    """Where every lesson begins."""
    w, d, h = 13, 9, 6.8
    front = [Opening(-2.6, 0.35, 5.6, 2.4, (4, 1), IRON, "shop"), Opening(2.2, 0.1, 1.6, 2.65, kind="door", frame=NAVY),
             Opening(4.9, 0.9, 1.5, 1.8, frame=IRON), *windows(w, 1, 4, (1.7, 1.7), first=4.2, frame=IRON)]
    shape = house(w, d, h, WHITE, front, windows(w, 2, 4), windows(d, 2, 2), windows(d, 2, 2), seed=2)
    shape.add(box((w + 0.15, d + 0.15, 0.5), YELLOW, bevel=0.05), at=(0, 0, 3.3))
    shape.add(signboard("DRIVING SCHOOL", 8.4, 0.95, NAVY), at=(0, d / 2 + 0.08, 3.1))
    shape.add(flat_roof(w, d, CONCRETE, YELLOW, 0.6), at=(0, 0, h)).add(machines(2), at=(3, -1, h))
    board = box((2.3, 0.25, 2.3), NAVY, bevel=0.06).add(lettering("L", 1.4, paint("#ffffff", "NightSign")), at=(0, 0.13, 0.45))
    return shape.add(board, at=(-4.6, d / 2 - 0.4, h + 0.6)).add(steps(2.4, 1), at=(-2.2, d / 2, 0))


def car_park():
    """Three decks beside a ramp. Cars come in on its left side, as seen from the street, and drive up towards -y. Each deck is
    a part of its own, so that what is over a car can be hidden."""
    left, ramp, right, back, front, storey = -14, -7, 11, -22, 18, 3.4
    begin, end = 10, -14  # of the ramps
    middle = (left + ramp) / 2
    edge = rectangle(left, back, right, front)

    def arrow(x, y, way):
        return [([(x - 0.08, y), (x + 0.08, y), (x + 0.08, y + 1.4 * way), (x + 0.4, y + 1.4 * way), (x, y + 2.4 * way),
                  (x - 0.4, y + 1.4 * way), (x - 0.08, y + 1.4 * way)][::way], LINE)]

    def rail(x0, y0, x1, y1, color, height=1.1):
        return box((abs(x1 - x0) + 0.2, abs(y1 - y0) + 0.2, height), color, bevel=0.03).moved(((x0 + x1) / 2, (y0 + y1) / 2, 0))

    def slope(bottom):
        def sheet(x0, x1, y0, y1, surface, above=0.0, flip=1):
            heights = [bottom + above + storey * (begin - y) / (begin - end) for y in (y0, y1)]
            return Shape([(x0, y0, heights[0]), (x1, y0, heights[0]), (x1, y1, heights[1]), (x0, y1, heights[1])],
                         [Face([3, 2, 1, 0][::flip], surface, True)])
        shape = sheet(left, ramp, begin, end, ASPHALT).add(sheet(left, ramp, begin, end, CONCRETE, -0.3, -1))
        for y in range(begin - 1, end + 1, -3):
            shape.add(sheet(middle - 0.07, middle + 0.07, y, y - 1.5, LINE_YELLOW, 0.012))
        wall = [[(x, y, z + up) for x, up in ((left - 0.1, -0.3), (left + 0.1, -0.3), (left + 0.1, 1.1), (left - 0.1, 1.1))]
                for y, z in ((end, bottom + storey), (begin, bottom))]
        return shape.add(loft(wall, YELLOW))

    stalls = [(rectangle(min(x0, x1), y, max(x0, x1), y + 0.12), LINE) for x0, x1 in ((-1, -6.4), (5, 10.4)) for y in range(-11, 11, 3)]
    floor = [(edge, ASPHALT)] + stalls + arrow(2, 2, 1) + arrow(2, -8, 1)
    ground = drawing(floor + arrow(left + 1.8, 15.6, -1) + arrow(ramp - 1.8, 12.5, 1)).moved((0, 0, 0.04))
    ground.add(box((right - left + 0.6, front - back, 0.3), CONCRETE), at=((left + right) / 2, (front + back) / 2, -0.32))
    for x, rows in ((ramp + 0.15, (back + 0.3, end, -6, 2, begin, front - 0.3)), (right - 0.2, (back + 0.3, end, -6, 2, begin, front - 0.3)),
                    (left + 0.1, (back + 0.3, front - 0.3))):
        for y in rows:
            ground.add(box((0.4, 0.4, 2 * storey - 0.3), WHITE), at=(x, y, 0))
    ground.add(rail(ramp, end, ramp, begin, YELLOW)).add(slope(0.04)).add(signboard("CAR PARK", 8, 0.9, BLUE), at=(2, front + 0.25, storey - 0.7))

    parts = {"Ground": ground}
    for deck, color in ((1, WHITE), (2, TEAL)):
        hole = [(rectangle(left - 1, end, ramp, begin), None)]
        under = drawing([(edge, CONCRETE)] + hole).inside_out(0.3)
        shape = drawing(floor + hole).add(under).add(rail(ramp, end, ramp, begin, YELLOW))
        for wall in ((left, back, right, back), (right, back, right, front), (left, front, right, front), (left, back, left, front)):
            shape.add(rail(*wall, color, 1.5), at=(0, 0, -0.4))
        if deck == 2:
            shape.add(rail(left + 0.1, begin, ramp, begin, YELLOW))  # ends in the wall
            shape.add(box((2.6, 0.3, 2.6), BLUE, bevel=0.08).add(lettering("P", 1.7, paint("#ffffff", "NightSign")), at=(0, 0.16, 0.45)),
                      at=(right - 2, front, 1.1))
        parts[f"Deck{deck}"] = shape.moved((0, 0, deck * storey + 0.04)).add(slope(storey + 0.04) if deck == 1 else Shape())
    return parts


BUILDINGS = {
    "Cottage": lambda: cottage(CREAM, TILES, TEAL),
    "CottageSky": lambda: cottage(SKY, SLATE, YELLOW),
    "FamilyHouse": lambda: family_house(WHITE, TILES, RED, BRICK),
    "FamilyHouseMint": lambda: family_house(MINT, SLATE, CORAL, WHITE),
    "ModernHouse": modern_house,
    "TownHouse": lambda: town_house(3, CREAM, TILES, 1, board=GREEN),
    "TownHouseCoral": lambda: town_house(4, CORAL, None, 2, board=NAVY, bay=True),
    "TownHouseSky": lambda: town_house(3, SKY, SLATE, 3, board=RED),
    "Bakery": lambda: town_house(3, APRICOT, TILES, 4, "BAKERY", [ORANGE, WHITE], WOOD_DARK),
    "Cafe": lambda: town_house(3, MINT, None, 5, "CAFE", [GREEN, WHITE], IRON, bay=True),
    "Bookshop": lambda: town_house(4, BRICK, None, 6, "BOOKS", [NAVY, WHITE], NAVY),
    "Pharmacy": lambda: town_house(3, WHITE, SLATE, 7, "PHARMACY", None, GREEN),
    "Market": lambda: town_house(2, SAND, None, 8, "MARKET", [RED, WHITE], RED),
    "Apartments": lambda: apartments(5, SAND, WHITE, [WHITE, TEAL, ORANGE], 1),
    "ApartmentsTall": lambda: apartments(9, LILAC, WHITE, [WHITE, WHITE, YELLOW], 2),
    "Hotel": hotel,
    "OfficeBlock": office_block,
    "OfficeTower": office_tower,
    "GlassTower": glass_tower,
    "Church": church,
    "School": school,
    "FireStation": fire_station,
    "PetrolStation": petrol_station,
    "DrivingSchool": driving_school,
    "CarPark": car_park,
}

if __name__ == "__main__":
    for name, build in BUILDINGS.items():
        if wanted(name):
            model, made = Model(reach=2.5, clearance=0.1, depth=1.6), build()
            for part, shape in (made if isinstance(made, dict) else {name: made}).items():
                model.part(part, shape)
            model.save("Buildings/" + name)
