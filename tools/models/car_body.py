"""The body of a car: a coarse cage that subdivision rounds off, and what clings to its surface.

Each half of the cage is a sheet of columns, from the nose to the tail, and of rows, from the sill to the middle:

    rows     0 sill, 1 upper edge of the sill and of the wheel arches, 2 the widest line, 3 the belt below the windows,
             4 edge of the bonnet and of the roof, 5 half way, 6 the middle
    columns  0, 1 front bumper, 2-8 around the front wheel, 9-11 doors, 12-18 around the rear wheel, 19, 20 rear bumper

Rows 4 to 6 may lie far from the rest of their column. The windscreen is all that lies between the cowl's column, 8 for most
cars, and the next.
"""
from bisect import bisect
from dataclasses import dataclass, field
from math import cos, radians, sin

import bmesh
from mathutils import Euler, Vector
from mathutils.bvhtree import BVHTree

from palette import BLACK, BODY, GLASS
from shapes import Face, Shape, drawing, sink, subdivide

LAST = 20  # column


@dataclass
class Design:
    top: dict                          # the middle line: column -> (y, z)
    belt: list                         # (y, z) from the tail to the nose
    width: list                        # (z, half the width), without mirrors
    taper: list                        # (y, part of that width)
    low: tuple = (0.20, 0.33, 0.62)    # heights of rows 0 to 2 between the wheels
    axle: float = 1.28                 # half the wheelbase
    wheel: float = 0.33                # its radius
    gap: float = 0.07                  # between tyre and arch
    flare: float = 0.025               # of the arches
    cowl: int = 8                      # column of the windscreen's foot
    roof: float = 0.62                 # half the width at its edge
    crown: float = 0.06                # how much lower its edge lies than its middle
    rear_glass: tuple = (17, 19)       # columns of its upper and its lower edge
    side_glass: tuple = (8, 10, 13)    # columns between which the side windows lie
    doors: tuple = (8, 10, 12)
    nose: tuple = (0.10, 0.15, 0.12)   # how far rows 0 to 2 bulge in the middle
    tail: tuple = (0.06, 0.10, 0.08)
    creases: dict = field(default_factory=lambda: {1: 0.6, 3: 0.5, 4: 0.65})  # how sharp a row is, 0..1
    bed: float = 0                     # how deep a load lies behind the cabin
    sill: object = BLACK
    glass: object = GLASS


def along(keys, x):
    """The value at x on straight lines through (x, value) keys."""
    place = min(max(bisect([k[0] for k in keys], x), 1), len(keys) - 1)
    (x0, a), (x1, b) = keys[place - 1], keys[place]
    return a + (b - a) * min(1, max(0, (x - x0) / (x1 - x0)))


class Cage(Shape):
    def __init__(self, design):
        super().__init__()
        self.design = design
        self.at = {}  # (column, row) -> the points of the right and the left half
        self.creases = {}
        for column in range(LAST + 1):
            self.lower_points(column)
            self.upper_points(column)
        for column in range(LAST):
            for row in range(6):
                self.face([(column, row), (column, row + 1), (column + 1, row + 1), (column + 1, row)],
                          self.surface(column, row))
            for row, sharpness in design.creases.items():
                self.crease((column, row), (column + 1, row), sharpness)
        self.close(0, 1, design.nose)
        self.close(LAST, -1, design.tail)

    def put(self, key, x, y, z):
        self.at[key] = [len(self.points), len(self.points) + (x > 0)]
        self.points += [Vector((x, y, z)), Vector((-x, y, z))][:1 + (x > 0)]

    def face(self, corners, surface):
        for side, name in enumerate(("Right", "Left")):
            look = surface._replace(region=surface.region and surface.region + name)
            self.faces.append(Face([self.at[c][side] for c in corners][::1 - 2 * side], look))

    def crease(self, a, b, sharpness):
        for side in (0, 1):
            self.creases[tuple(sorted((self.at[a][side], self.at[b][side])))] = sharpness

    def half(self, y, z):
        return along(self.design.width, z) * along(self.design.taper, y)

    def lower_points(self, column):
        d = self.design
        radius = d.wheel + d.gap
        if 2 <= column <= 8 or 12 <= column <= 18:
            axle = d.axle if column < 9 else -d.axle
            angle = radians((-8, 24, 57, 90, 123, 156, 188)[(column - 2) % 10])
            up = max(0, sin(angle))
            rows = [(axle + radius * cos(angle), max(d.low[0], d.wheel + radius * sin(angle))),
                    (axle + (radius + 0.065) * cos(angle), max(d.low[1] - 0.01, d.wheel + (radius + 0.065) * sin(angle))),
                    (axle + (radius + 0.12) * cos(angle) * (1 - 0.25 * up),
                     d.low[2] + (min(d.wheel + radius + 0.09, along(d.belt, axle) - 0.03) - d.low[2]) * up ** 0.7)]
            flare = (d.flare, d.flare, 0)
        else:
            door = d.axle - radius
            y = {0: d.top[0][0] + 0.05, 1: d.axle + radius + 0.11, 9: door * 0.47, 10: -door * 0.23, 11: -door * 0.82,
                 19: -d.axle - radius - 0.11, 20: d.top[LAST][0] + 0.02}[column]
            rows = [(y, z) for z in d.low]
            flare = (0, 0, 0)
        for row, (y, z) in enumerate(rows):
            self.put((column, row), self.half(y, z) + flare[row], y, z)

    def upper_points(self, column):
        d = self.design
        keys = sorted(d.top)
        y = along([(k, d.top[k][0]) for k in keys], column)
        z = along([(k, d.top[k][1]) for k in keys], column)
        low = self.points[self.at[column, 2][0]].y
        cabin = d.cowl < column < d.rear_glass[1]
        belt = low if cabin else (low + y) / 2
        self.put((column, 3), self.half(belt, along(d.belt, belt)), belt, along(d.belt, belt))
        if cabin:
            narrow = 1 - 0.06 * max(0, abs(y + 0.5) - 0.5)
            self.put((column, 4), d.roof * narrow, y, z - d.crown)
            self.put((column, 5), d.roof * narrow * 0.6, y, z - d.crown * 0.16)
            self.put((column, 6), 0, y, z)
        else:
            taper = along(d.taper, y)
            self.put((column, 4), 0.70 * taper, y - 0.03, z - 0.03)
            self.put((column, 5), 0.38 * taper, y + 0.02, z - 0.008)
            self.put((column, 6), 0, y + 0.04, z)

    def surface(self, column, row):
        """What a face is made of, and the region it belongs to."""
        d = self.design
        if row == 0:
            return d.sill
        if row < 3:
            front, middle, back = d.doors
            name = "DoorFront" if front <= column < middle else "DoorBack" if middle <= column < back else ""
            return BODY._replace(region=name)
        if row == 3:
            front, middle, back = d.side_glass
            if front <= column < back:
                return d.glass._replace(region="WindowFront" if column < middle else "WindowBack")
            return BODY
        if column == d.cowl:
            return d.glass._replace(region="Windscreen")
        if d.rear_glass[0] <= column < d.rear_glass[1]:
            return d.glass._replace(region="RearWindow")
        return BODY._replace(region="Bonnet" if column < d.cowl else "Deck" if d.rear_glass[1] <= column < LAST - 1 else "")

    def close(self, column, way, bulge):
        """The front or the rear: a grid between the column's rows 0 to 3 and its upper edge."""
        grid = {(row, 3): (column, row) for row in range(4)} | {(3, k): (column, k) for k in (4, 5, 6)}
        for row in range(3):
            edge = self.points[self.at[column, row][0]]
            for k, part in ((4, 0.6), (5, 0.92), (6, 1)):
                upper = self.points[self.at[column, k][0]]
                grid[row, k] = column, row, k
                self.put(grid[row, k], upper.x, edge.y + way * bulge[row] * part, edge.z)
        for row in range(3):
            for k in (3, 4, 5):
                corners = [grid[row, k], grid[row, k + 1], grid[row + 1, k + 1], grid[row + 1, k]]
                self.face(corners[::way], self.design.sill if row == 0 else BODY)


class Body:
    """The finished surface, and ways to put things on it."""

    def __init__(self, design, levels=2):
        self.design = design
        self.cage = Cage(design)
        self.shell = self.cage.rounded_off(levels, self.cage.creases)
        self.tree = BVHTree.FromPolygons(self.shell.points, [f.corners for f in self.shell.faces])

    def frame(self, regions, width, surface, depth=0.0):
        """Gives some regions a common rim, such as the gap around a door or the rubber around a window; `depth` raises
        what lies within."""
        def work(mesh, surfaces):
            faces = [f for f in mesh.faces if surfaces[f.material_index].region in regions]
            rim = bmesh.ops.inset_region(mesh, faces=faces, thickness=width, depth=depth, use_boundary=True,
                                         use_even_offset=True)["faces"]
            for face in rim:
                face.material_index = surfaces.index(surface)
        self.shell = self.shell.edit(work, [surface])

    def hollow(self, regions, depth):
        """Lowers some regions between walls, as for a load."""
        def work(mesh, surfaces):
            faces = [f for f in mesh.faces if surfaces[f.material_index].region in regions]
            made = bmesh.ops.extrude_face_region(mesh, geom=faces)["geom"]
            bmesh.ops.delete(mesh, geom=faces, context="FACES")
            bmesh.ops.translate(mesh, verts=[v for v in made if isinstance(v, bmesh.types.BMVert)], vec=(0, 0, -depth))
        self.shell = self.shell.edit(work)

    def cling(self, layers, at, turn, lift=0.008, fine=0.07):
        """A flat drawing, or a flat shape, laid on the surface around the point nearest to `at`. `turn` is where from it is
        seen: 0 the front, 90 the right side, 180 the rear; its x runs to the right of who looks."""
        flat = layers if isinstance(layers, Shape) else drawing(layers)
        flat = flat.edit(lambda mesh, _: subdivide(mesh, fine))
        turned = Euler((radians(90), 0, radians(180 - turn))).to_matrix()
        way = turned @ Vector((0, 0, -1))
        points = []
        for p in flat.points:
            start = turned @ p + Vector(at) - way * 2
            hit = self.tree.ray_cast(start, way)[0]
            points.append(hit - way * lift if hit else start + way * 2)
        return Shape(points, flat.faces).edit(lambda mesh, _: sink(mesh, way * (lift + 0.012)))

    def take(self, regions):
        """Cuts some regions out, to be a part of their own."""
        taken = [f for f in self.shell.faces if f.surface.region in regions]
        self.shell.faces = [f for f in self.shell.faces if f.surface.region not in regions]
        return Shape(self.shell.points, taken).tidy()


def halves(*regions):
    return {region + side for region in regions for side in ("Right", "Left")}
