"""The skin of a car: a formula that says how far a point lies outside of it, the mesh that follows from it, and the knife that
cuts windows, doors and lamps out.

The hull is what lies below the windows: a bar with a profile for its nose, its tail and its top, and a width for each height.
The cabin stands on it. Each is an intersection of a few surfaces whose edges are rounded off; together they melt into one.
"""
from dataclasses import dataclass, field
from math import hypot

import bmesh
import bpy
import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree
from mathutils.geometry import delaunay_2d_cdt

from palette import BODY
from shapes import Face, Shape, subdivide

STEP = 0.04  # metres between the points of the first mesh


@dataclass
class Form:
    """Lines are lists of corners, which get rounded off. They are given in the middle of the car, as seen from the side."""
    front: list                    # (z, y) up the nose
    rear: list                     # (z, y) up the tail
    top: list                      # (y, z) from the tail to the nose: boot, belt line, bonnet
    width: list                    # (z, half the width)
    screen: tuple                  # (y, z) of the windscreen's foot and of its upper edge
    back: tuple                    # (y, z) of the rear window's upper edge and of its foot
    roof: list                     # (y, z)
    cabin: tuple                   # half its width at the belt and at the roof
    axle: float = 1.29             # half the wheelbase
    wheel: float = 0.335           # radius
    arch: float = 0.045            # between tyre and arch
    flare: float = 0.02            # of the arches
    fade: float = 0.075            # how far from them it ends: a high one that ends soon looks like a dent
    clear: float = 0.19            # between the floor and the road
    sweep: tuple = (0.17, 0.10)    # how far the corners of nose and tail lie behind their middle
    corner: tuple = (0.24, 0.20)   # and how round they are
    edge: float = 0.10             # roundness of the bonnet's and the boot's sides
    bow: tuple = (0.16, 0.12)      # how curved the windscreen and the rear window are
    soft: float = 0.12             # roundness of the cabin's edges
    crown: tuple = (0.05, 0.05)    # how much higher the middle of the bonnet and of the roof is than their sides
    narrow: float = 0.04           # how much the cabin tapers to the rear
    root: float = 0.10             # how far the cabin reaches into the hull


def soft_line(corners, radius):
    """Straight from corner to corner, rounded off over so many metres; goes straight on beyond its ends."""
    at, value = (np.array(v, float) for v in zip(*corners))
    for end, inner, far in ((0, 1, -9), (-1, -2, 9)):
        slope = (value[end] - value[inner]) / (at[end] - at[inner])
        extra = at[end] + far, value[end] + far * slope
        at, value = (np.insert(v, 0 if end == 0 else len(v), e) for v, e in zip((at, value), extra))
    steps = np.linspace(-1, 1, 11)
    weights = (1 - steps ** 2) / (1 - steps ** 2).sum()

    def line(x):
        x = np.asarray(x, float)
        return sum(w * np.interp(x + s * radius, at, value) for s, w in zip(steps, weights) if w > 0)
    return line


def both(a, b, radius):
    """What lies in both, with a round edge."""
    return np.maximum(a, b) + np.maximum(radius - abs(a - b), 0) ** 2 / (4 * radius)


def either(a, b, radius):
    return -both(-a, -b, radius)


class Solid:
    """The formula. Its arguments are arrays of points."""

    def __init__(self, form):
        self.form = f = form
        self.front, self.rear = soft_line(f.front, 0.09), soft_line(f.rear, 0.09)
        self.top, self.roof = soft_line(f.top, 0.16), soft_line(f.roof, 0.30)
        self.width = soft_line(f.width, 0.05)
        self.half = max(w for _, w in f.width)

    def side(self, y, z):
        """Half the width of the hull."""
        f = self.form
        out = self.width(z)
        for axle in (f.axle, -f.axle):
            away = np.hypot(y - axle, z - f.wheel) - (f.wheel + f.arch)
            out = out + f.flare * np.exp(-(np.maximum(away, 0) / f.fade) ** 2) * (away > -0.2)
        return out

    def cabin_side(self, y, z):
        f = self.form
        low, high = float(self.top(0.0)), f.roof[len(f.roof) // 2][1]
        part = np.clip((z - low) / (high - low), 0, 1.3)
        width = f.cabin[0] + (f.cabin[1] - f.cabin[0]) * part ** 1.35
        return width * (1 - f.narrow * np.clip((f.screen[0][0] - 0.6 - y) / 2, 0, 2) ** 1.5)

    def __call__(self, points):
        f = self.form
        x, y, z = abs(points[:, 0]), points[:, 1], points[:, 2]
        out = x / self.half
        hull = both(x - self.side(y, z), z - self.top(y) + f.crown[0] * out ** 2, f.edge)
        hull = both(hull, y - self.front(z) + f.sweep[0] * out ** 2.4, f.corner[0])
        hull = both(hull, self.rear(z) - y + f.sweep[1] * out ** 2.4, f.corner[1])
        hull = both(hull, f.clear - z, 0.06)
        cabin = both(x - self.cabin_side(y, z), z - self.roof(y) + f.crown[1] * out ** 2, f.soft * 1.3)
        for (y0, z0), (y1, z1), bow, way in ((*f.screen, f.bow[0], 1), (*f.back[::-1], f.bow[1], -1)):
            run, rise = (y0 - y1) * way, z1 - z0
            plane = ((y - y0) * way * rise + (z - z0) * run) / np.hypot(run, rise)
            cabin = both(cabin, plane + bow * x ** 2, f.soft)
        cabin = both(cabin, self.rear(z) - y + f.sweep[1] * out ** 2.4, f.soft)
        cabin = both(cabin, self.top(y) - f.root - z, 0.02)
        cabin = both(cabin, y - f.screen[0][0] - 0.25, 0.02)  # below a steep bonnet it would come out at the nose
        return either(hull, cabin, 0.05)

    def normals(self, points):
        steps = np.eye(3) * 0.004
        slope = np.stack([self(points + s) - self(points - s) for s in steps], 1) / 0.008
        return slope

    def normal(self, point):
        return Vector(self.normals(np.array([tuple(point)]))[0]).normalized()

    def pane_normal(self, point, is_rear):
        """Of glass that goes on beyond its frame: with the cabin's round edges in it, a glint of the sun would have teeth."""
        f = self.form
        (y0, z0), (y1, z1) = f.back if is_rear else f.screen
        length, height = abs(y1 - y0), abs(z1 - z0)
        arch = 0.45 * (point.z - (z0 + z1) / 2)  # curved upright, too: a glint ends before the frame
        out, up = height - arch * length, length + arch * height
        return Vector((2 * f.bow[is_rear] * point.x * hypot(length, height), -out if is_rear else out, up)).normalized()

    def settle(self, points, way=None, rounds=6):
        """The nearest points of the surface, or those in one direction."""
        points = np.array(points, float)
        for _ in range(rounds):
            slope = self.normals(points)
            off = self(points)
            if way is None:
                points -= slope * (off / np.maximum((slope ** 2).sum(1), 1e-6))[:, None]
            else:
                along = slope @ way
                points -= np.clip(off / np.where(abs(along) < 0.05, 0.05, along), -0.05, 0.05)[:, None] * way
        return points


def net(solid, low, high, step=STEP):
    """The surface as squares: one point in each cell that it passes through."""
    axes = [np.arange(a, b, step) for a, b in zip(low, high)]
    grid = np.stack(np.meshgrid(*axes, indexing="ij"), -1)
    value = solid(grid.reshape(-1, 3)).reshape(grid.shape[:3])
    size = [n - 1 for n in value.shape]
    total, count = np.zeros((*size, 3)), np.zeros(size)

    def part(array, i, j, k):
        return array[i:i + size[0], j:j + size[1], k:k + size[2]]
    for axis in range(3):
        for a in (0, 1):
            for b in (0, 1):
                start = [a, b]
                start.insert(axis, 0)
                end = [a, b]
                end.insert(axis, 1)
                v0, v1 = part(value, *start), part(value, *end)
                crossed = (v0 < 0) != (v1 < 0)
                share = np.where(crossed, v0 / np.where(crossed, v0 - v1, 1), 0)[..., None]
                total += np.where(crossed[..., None], part(grid, *start) * (1 - share) + part(grid, *end) * share, 0)
                count += crossed
    used = count > 0
    number = np.full(size, -1)
    number[used] = np.arange(used.sum())
    points = total[used] / count[used][:, None]
    faces = []
    for axis in range(3):
        one, two = (1, 2) if axis == 0 else (2, 0) if axis == 1 else (0, 1)
        along = np.eye(3, dtype=int)
        v0 = value[tuple(slice(0, -1) if a == axis else slice(None) for a in range(3))]
        v1 = value[tuple(slice(1, None) if a == axis else slice(None) for a in range(3))]
        for cell in np.argwhere((v0 < 0) != (v1 < 0)):
            if not (0 < cell[one] < size[one] and 0 < cell[two] < size[two]):
                continue
            around = [tuple(cell - along[one] * a - along[two] * b) for a, b in ((0, 0), (1, 0), (1, 1), (0, 1))]
            face = [int(number[c]) for c in around]
            faces.append(face if v0[tuple(cell)] < 0 else face[::-1])
    return points, faces


class Skin:
    """The right half of a car's surface. What is cut out of it gets a surface of its own; its region tells it apart."""

    def __init__(self, form, triangles=1500, step=STEP):
        self.form = form
        self.solid = Solid(form)
        self.size = step / STEP  # of its details
        ends = form.rear + form.front
        tall = max(z for _, z in form.roof + form.top) + 0.2
        points, faces = net(self.solid, (-1.5 * step, min(y for _, y in ends) - 0.15, form.clear - 0.1),
                            (self.solid.half + 0.15, max(y for _, y in ends) + 0.15, tall), step)
        points, faces = self.plainer(self.solid.settle(points), faces, triangles, step)
        shape = Shape(points, [Face(f, BODY) for f in faces])
        if triangles >= 300:  # on a bus's roof one could be as long as the bus, and be shaded like it
            shape = shape.edit(lambda mesh, _: subdivide(mesh, 2))
        self.points, self.faces = self.settled(shape.points), shape.faces

    def plainer(self, points, faces, triangles, step):
        """The half with so many triangles: few where it is flat."""
        mesh = bpy.data.meshes.new("Skin")
        mesh.from_pydata(points.tolist(), [], faces)
        half = bmesh.new()
        half.from_mesh(mesh)
        bmesh.ops.delete(half, geom=[v for v in half.verts if v.co.x < -step / 2], context="VERTS")
        bmesh.ops.triangulate(half, faces=half.faces)
        ratio = triangles / len(half.faces)
        half.to_mesh(mesh)
        half.free()
        thing = bpy.data.objects.new("Skin", mesh)
        bpy.context.scene.collection.objects.link(thing)
        thing.modifiers.new("Fewer", "DECIMATE").ratio = min(1, ratio)
        fewer = thing.evaluated_get(bpy.context.evaluated_depsgraph_get()).to_mesh()
        result = [v.co.copy() for v in fewer.vertices], [list(p.vertices) for p in fewer.polygons]
        bpy.data.objects.remove(thing)
        return result

    def settled(self, points, way=None):
        middle = [abs(p[0]) < 0.004 for p in points]
        points = np.array([tuple(p) for p in points])
        settled = self.solid.settle(points, way)
        lost = (abs(self.solid(settled)) > 0.001) | (np.linalg.norm(settled - points, axis=1) > 0.06)
        if way is not None and lost.any():
            settled[lost] = self.solid.settle(points[lost])
        settled[middle, 0] = 0
        return [Vector(p) for p in settled]

    def finer(self, length, chosen):
        """With no longer edges than this where the function says, so that what is dropped there leaves no teeth."""
        def work(mesh, _):
            subdivide(mesh, length, lambda edge: all(chosen(v.co) for v in edge.verts))
        shape = Shape(self.points, self.faces).edit(work)
        self.points, self.faces = shape.points, shape.faces

    def band(self, height, way=(0, 0, 1)):
        """Cuts all around at one height, so that what lies below may get another surface; or across another way."""
        def work(mesh, _):
            bmesh.ops.bisect_plane(mesh, geom=mesh.verts[:] + mesh.edges[:] + mesh.faces[:], plane_co=Vector(way) * height,
                                   plane_no=way)
            bmesh.ops.triangulate(mesh, faces=mesh.faces)
            bmesh.ops.dissolve_degenerate(mesh, edges=mesh.edges, dist=0.002)
            bmesh.ops.triangulate(mesh, faces=mesh.faces)
        shape = Shape(self.points, self.faces).edit(work)
        self.points, self.faces = shape.points, shape.faces

    def paint(self, surface, chosen):
        """Another surface for all faces whose middle the function chooses."""
        for i, f in enumerate(self.faces):
            if chosen(sum((self.points[c] for c in f.corners), Vector()) / len(f.corners)):
                self.faces[i] = f._replace(surface=surface)

    def cut(self, outline, surface, turn, fine=0.12, only=None, deep=99):
        """Draws a closed outline on the skin. `turn` is where from it is seen: 0 the front, 90 the right side, 180 the rear,
        "top"; x runs to the right of who looks. `only` names regions that may change, and `deep` is how many metres behind the
        car's end the drawing may reach. A surface without a region takes the old one's."""
        right, up, way = view(turn)
        space = np.array([tuple(p) for p in self.points])
        flat = space @ np.array([right, up]).T
        ring = np.array(finer(plainer(outline, 0.0015 * self.size), fine * self.size))
        corners = np.array([f.corners for f in self.faces])
        a, b, c = (space[corners[:, k]] for k in range(3))
        facing = np.cross(b - a, c - a)
        seen = facing @ np.array(way) > np.maximum(1e-10, 0.17 * np.linalg.norm(facing, axis=1))
        near = (flat[corners].min(1) < ring.max(0)).all(1) & (flat[corners].max(1) > ring.min(0)).all(1)
        away = space @ np.array(way)
        near &= away[corners].max(1) > away.max() - deep
        if only is not None:  # new points elsewhere would only bend what is drawn there, such as a door's gap
            near &= [f.surface.region in only for f in self.faces]
        knife = Knife(flat, corners, np.flatnonzero(seen & near), ring)
        first = len(self.points)
        self.points += [Vector(space[list(c)].T @ np.array(w)) for c, w in knife.fresh]
        if knife.fresh:
            self.points[first:] = self.settled(self.points[first:], np.array(way))
        faces, touched = [], set()
        for i, f in enumerate(self.faces):
            pieces = knife.pieces(i)
            new = surface if surface.region else surface._replace(region=f.surface.region)
            for triangle, inside in pieces:
                inside = inside and (only is None or f.surface.region in only)
                faces.append(f._replace(corners=triangle, surface=new if inside else f.surface))
                if inside or len(pieces) > 1:
                    touched.update(triangle)
        self.faces = faces
        self.calm(touched)

    def calm(self, touched, bend=0.0025, straight=0.0012):
        """Takes points away again that neither the form nor a border needs, in metres of error."""
        normals, points = self.normals(), self.points
        bend, straight = bend * self.size, straight * self.size
        faces = dict(enumerate(self.faces))
        around = {}
        for i, f in faces.items():
            for c in f.corners:
                around.setdefault(c, set()).add(i)

        def neighbours(v):
            """Each with the faces on both sides."""
            found = {}
            for i in around[v]:
                for c in faces[i].corners:
                    if c != v:
                        found.setdefault(c, []).append(faces[i].surface)
            return found

        def fits(v, u):
            longest = max(0.5 * self.size, max((points[k] - points[v]).length for k in neighbours(v)))
            for i in around[v]:
                corners = faces[i].corners
                if u in corners:
                    continue
                a, b, c = (points[u if k == v else k] for k in corners)
                way = (b - a).cross(c - a)
                size = way.length
                if size < 1e-8 or abs((points[v] - points[u]).dot(way)) > bend * size:
                    return False
                if any(way.dot(normals[u if k == v else k]) < 0.6 * size for k in corners):
                    return False
                if max((a - b).length, (b - c).length, (c - a).length) > longest:
                    return False
            return True

        for v in sorted(touched) * 2:
            if v not in around:
                continue
            near = neighbours(v)
            border = [u for u, sides in near.items() if len(sides) == 1 or sides[0] != sides[1]]
            if len(border) == 2:
                way = points[border[1]] - points[border[0]]
                if (points[v] - points[border[0]]).cross(way).length > straight * way.length:
                    continue
            elif border:
                continue
            for u in sorted(border or near, key=lambda u: (points[u] - points[v]).length):
                # Two triangles share the edge; more common neighbours would fold the skin.
                if len(set(neighbours(u)) & set(near)) == len(near[u]) and fits(v, u):
                    for i in around.pop(v):
                        corners = [u if k == v else k for k in faces[i].corners]
                        if len(set(corners)) == 3:
                            faces[i] = faces[i]._replace(corners=corners)
                            around[u].add(i)
                        else:
                            for k in set(corners):
                                around[k].discard(i)
                            del faces[i]
                    break
        self.faces = list(faces.values())

    def frame(self, outline, width, rim, surface, turn, **more):
        """A cut with a rim, such as the gap around a door or the rubber around a window."""
        self.cut(grown(outline, width / 2), rim, turn, **more)
        self.cut(grown(outline, -width / 2), surface, turn, **more)

    def drop(self, chosen):
        """Removes the faces whose middle the function chooses."""
        self.faces = [f for f in self.faces if not chosen(sum((self.points[c] for c in f.corners), Vector()) / len(f.corners))]

    def walls(self, regions, way, surface):
        """From the edge of some regions to as far behind it as `way` says, to be seen from inside the hole."""
        edges, others = {}, set()
        for f in self.faces:
            for a, b in zip(f.corners, f.corners[1:] + f.corners[:1]):
                if f.surface.region in regions:
                    edges[a, b] = True
                else:
                    others.add((b, a))
        rim = [e for e in edges if e in others]
        points = [p for a, b in rim for p in (self.points[a], self.points[b], self.points[b] + way, self.points[a] + way)]
        return Shape(points, [Face(list(range(i, i + 4)), surface) for i in range(0, len(points), 4)]).welded()

    def sink(self, region, way, wall):
        """Moves a region behind walls."""
        sides = self.walls({region}, way, wall)
        return self.take(region).moved(way).add(sides)

    def normals(self):
        slopes = self.solid.normals(np.array([tuple(p) for p in self.points]))
        return [Vector(s).normalized() for s in slopes]

    def region(self, *names):
        """A part of the skin, shaded as smoothly as the formula is."""
        return self.shape([f for f in self.faces if f.surface.region in names])

    def take(self, *names):
        taken = self.region(*names)
        self.faces = [f for f in self.faces if f.surface.region not in names]
        return taken

    def shape(self, faces=None):
        slopes = self.normals()
        faces = self.faces if faces is None else faces

        def normal(corner, region):
            if region in ("Windscreen", "RearWindow"):
                return self.solid.pane_normal(self.points[corner], region == "RearWindow")
            return slopes[corner]
        return Shape(self.points, [f._replace(normals=tuple(normal(c, f.surface.region) for c in f.corners)) for f in faces]).tidy()

    def tree(self):
        whole = Shape(self.points, self.faces).both_sides()
        return BVHTree.FromPolygons(whole.points, [f.corners for f in whole.faces])


def view(turn):
    """Right, up and the way to who looks."""
    if turn == "top":
        return Vector((1, 0, 0)), Vector((0, 1, 0)), Vector((0, 0, 1))
    angle = np.radians(turn)
    way = Vector((np.sin(angle), np.cos(angle), 0))
    return Vector((-way.y, way.x, 0)), Vector((0, 0, 1)), way


class Knife:
    """Where a closed line runs through flat triangles. New points are given by old ones and their shares."""
    CLOSE = 0.0015  # metres; an old point so near takes the place of a new one

    def __init__(self, flat, corners, patch, ring):
        self.flat, self.corners, self.ring = flat, corners, ring
        self.places = list(flat)
        self.fresh, self.on_edges, self.within, self.lines = [], {}, {}, {}
        self.patch = patch
        self.seen = set(patch.tolist())
        edges = np.unique(np.sort(corners[patch][:, [[0, 1], [1, 2], [2, 0]]].reshape(-1, 2), axis=1), axis=0)
        stops = [[(0.0, self.corner(p))] for p in ring]  # along each stretch of the line
        a, b = flat[edges[:, 0]][:, None], flat[edges[:, 1]][:, None]
        p, q = ring[None], np.roll(ring, -1, 0)[None]
        size = cross(b - a, q - p)
        with np.errstate(divide="ignore", invalid="ignore"):
            t, s = cross(p - a, q - p) / size, cross(p - a, b - a) / size
        for e, r in np.argwhere((abs(size) > 1e-12) & (t >= 0) & (t <= 1) & (s >= 0) & (s <= 1)):
            point = self.crossing(tuple(edges[e].tolist()), float(t[e, r]))
            stops[r].append((float(s[e, r]), point))
        pairs = []
        for r, on in enumerate(stops):
            on = [n for _, n in sorted(on)] + [stops[(r + 1) % len(stops)][0][1]]
            on = [n for n in on if n is not None]
            pairs += [pair for pair in zip(on, on[1:]) if pair[0] != pair[1]]
        users = {}  # the triangles that a point belongs to
        for face in patch.tolist():
            x, y, z = corners[face].tolist()
            for n in (x, y, z, *self.along(x, y), *self.along(y, z), *self.along(z, x), *self.within.get(face, ())):
                users.setdefault(n, set()).add(face)
        for m, n in pairs:
            shared = users.get(m, set()) & users.get(n, set())
            if len(shared) == 1:  # else it runs along an edge
                self.lines.setdefault(shared.pop(), []).append((m, n))

    def owner(self, points):
        """The triangles that points lie in; -1 for none."""
        a, b, c = (self.flat[self.corners[self.patch][:, k]][None] for k in range(3))
        p = points[:, None]
        inside = np.minimum(np.minimum(cross(b - a, p - a), cross(c - b, p - b)), cross(a - c, p - c))
        best = inside.argmax(1)
        return np.where(inside.max(1) > -1e-9, self.patch[best], -1)

    def add(self, place, corners, shares):
        self.places.append(place)
        self.fresh.append((corners, shares))
        return len(self.places) - 1

    def corner(self, p):
        owner = int(self.owner(p[None])[0]) if len(self.patch) else -1
        if owner < 0:
            return None
        ends = self.corners[owner]
        a, b, c = self.flat[ends]
        for n, end in zip(ends.tolist(), (a, b, c)):
            if np.hypot(*(p - end)) < self.CLOSE:
                return n
        size = cross(b - a, c - a)
        shares = cross(c - b, p - b) / size, cross(a - c, p - c) / size, cross(b - a, p - a) / size
        heights = [share * size / np.hypot(*edge) for share, edge in zip(shares, (c - b, a - c, b - a))]
        k = int(np.argmin(heights))
        if heights[k] < self.CLOSE:  # as good as on the edge opposite to corner k
            m, n = sorted((int(ends[(k + 1) % 3]), int(ends[(k + 2) % 3])))
            along = self.flat[n] - self.flat[m]
            return self.crossing((m, n), float((p - self.flat[m]) @ along / (along @ along)))
        point = self.add(p, ends.tolist(), shares)
        self.within.setdefault(owner, []).append(point)
        return point

    def crossing(self, edge, t):
        a, b = edge
        length = np.hypot(*(self.flat[b] - self.flat[a]))
        if t * length < self.CLOSE:
            return a
        if (1 - t) * length < self.CLOSE:
            return b
        known = self.on_edges.setdefault(edge, [])
        for u, n in known:
            if abs(u - t) * length < self.CLOSE:
                return n
        point = self.add(self.flat[a] * (1 - t) + self.flat[b] * t, [a, b], (1 - t, t))
        known.append((t, point))
        return point

    def along(self, a, b):
        """The new points from one corner to the next."""
        known = sorted(self.on_edges.get((min(a, b), max(a, b)), ()))
        return [n for _, n in (known if a < b else known[::-1])]

    def pieces(self, face):
        """What becomes of a triangle, and whether it lies within the line."""
        a, b, c = self.corners[face].tolist()
        sides = [[a, *self.along(a, b), b], [b, *self.along(b, c), c], [c, *self.along(c, a), a]]
        border = sides[0][:-1] + sides[1][:-1] + sides[2][:-1]
        if face not in self.seen:
            return [(t, False) for t in self.fan(a, b, c)] if len(border) > 3 else [([a, b, c], False)]
        if face in self.lines or face in self.within:
            used = border + self.within.get(face, [])
            for pair in self.lines.get(face, ()):
                used += [n for n in pair if n not in used]
            number = {n: i for i, n in enumerate(used)}
            lines = [(number[m], number[n]) for m, n in self.lines.get(face, ())]
            points = [Vector(self.places[n]) for n in used]
            made, _, faces, origins, _, _ = delaunay_2d_cdt(points, lines, [list(range(len(border)))], 1, 1e-7, True)
            names = [used[o[0]] if o else None for o in origins]
            triangles = [[names[i] for i in f] for f in faces]
            triangles = [t for t in triangles if None not in t and not any(set(t) <= set(side) for side in sides)]
        else:
            triangles = self.fan(a, b, c)
        middles = np.array([sum(self.places[n] for n in t) / 3 for t in triangles])
        return list(zip(triangles, self.inside(middles).tolist())) if triangles else []

    def fan(self, a, b, c):
        for a, b, c in ((a, b, c), (b, c, a), (c, a, b)):
            between = self.along(a, b)
            if between:
                stops = [a, *between, b]
                return [t for p, q in zip(stops, stops[1:]) for t in self.fan(p, q, c)]
        return [[a, b, c]]

    def inside(self, points):
        p, q = self.ring[None], np.roll(self.ring, -1, 0)[None]
        x, y = points[:, None, 0], points[:, None, 1]
        with np.errstate(divide="ignore", invalid="ignore"):
            border = p[..., 0] + (q[..., 0] - p[..., 0]) * (y - p[..., 1]) / (q[..., 1] - p[..., 1])
        over = ((p[..., 1] > y) != (q[..., 1] > y)) & (x < border)
        return over.sum(1) % 2 == 1


def cross(a, b):
    return a[..., 0] * b[..., 1] - a[..., 1] * b[..., 0]


def finer(outline, length):
    """With more points on long stretches."""
    result = []
    for (x0, y0), (x1, y1) in zip(outline, [*outline[1:], outline[0]]):
        count = max(1, int(np.ceil(np.hypot(x1 - x0, y1 - y0) / length)))
        result += [(x0 + (x1 - x0) * k / count, y0 + (y1 - y0) * k / count) for k in range(count)]
    return result


def grown(outline, more):
    """Wider by so many metres on all sides."""
    points = [Vector(p) for p in outline]
    turns = sum(a.x * b.y - b.x * a.y for a, b in zip(points, points[1:] + points[:1]))
    result = []
    for i, p in enumerate(points):
        before, after = (p - points[i - 1]).normalized(), (points[(i + 1) % len(points)] - p).normalized()
        way = before + after
        way = Vector((way.y, -way.x)).normalized() * (1 if turns > 0 else -1)
        bend = max(0.5, abs(way.dot(Vector((before.y, -before.x)))))
        result.append(tuple(p + way * (more / bend)))
    return result


def plainer(outline, tolerance=0.004):
    """Without points that lie on the line between their neighbours."""
    result = list(outline)
    i = 0
    while i < len(result) and len(result) > 3:
        a, b, c = (Vector(result[(i + k) % len(result)]) for k in (-1, 0, 1))
        way = (c - a).normalized()
        if abs((b - a).x * way.y - (b - a).y * way.x) < tolerance and (c - a).length < 0.4:
            result.pop(i)
        else:
            i += 1
    return result
