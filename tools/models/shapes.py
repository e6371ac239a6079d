"""Shapes to build models from.

Axes: x right, y forward, z up, in metres; the game's x, z, y. Angles are degrees. A shape is plain data: its points, and
faces with a surface each, whose corners run anticlockwise seen from outside. Shapes are put together with `add`:

    bench = Shape()
    bench.add(box((1.6, 0.4, 0.05), WOOD, bevel=0.01), at=(0, 0, 0.45))
"""
from collections import namedtuple
from math import cos, pi, radians, sin, tau

import bmesh
import bpy
from mathutils import Euler, Matrix, Vector
from mathutils.geometry import delaunay_2d_cdt

# `flat` faces keep their edges hard; `uv` holds a picture's point for each corner; a face that takes its light from `facing`
# is shaded as if it lay in a surface that looks there, and one with `normals` has a direction for each corner.
Face = namedtuple("Face", "corners surface flat uv facing normals", defaults=(False, None, None, None))


class Shape:
    def __init__(self, points=(), faces=()):
        self.points = [Vector(p) for p in points]
        self.faces = list(faces)

    def add(self, other, at=(0, 0, 0), turn=0, scale=1):
        """Adds a copy of a shape. `turn` is about z, or three angles; a negative scale mirrors."""
        angles = turn if isinstance(turn, tuple) else (0, 0, turn)
        scale = Vector(scale if isinstance(scale, tuple) else (scale,) * 3)
        matrix = Matrix.LocRotScale(Vector(at), Euler([radians(a) for a in angles]), scale)
        first = len(self.points)
        self.points += [matrix @ p for p in other.points]
        step = -1 if matrix.determinant() < 0 else 1
        turned = matrix.to_3x3().inverted_safe().transposed()
        for face in other.faces:
            self.faces.append(face._replace(corners=[c + first for c in face.corners][::step],
                                            uv=face.uv and list(face.uv)[::step],
                                            facing=face.facing and (turned @ face.facing).normalized(),
                                            normals=face.normals and [(turned @ n).normalized() for n in face.normals][::step]))
        return self

    def moved(self, at=(0, 0, 0), turn=0, scale=1):
        return Shape().add(self, at, turn, scale)

    def both_sides(self):
        """The shape and its mirror image, left and right."""
        return Shape().add(self).add(self, scale=(-1, 1, 1))

    def painted(self, surface):
        return Shape(self.points, [face._replace(surface=surface) for face in self.faces])

    def flat(self):
        return Shape(self.points, [face._replace(flat=True) for face in self.faces])

    def bent(self, bend):
        """Every point moved by a function of it."""
        return Shape([bend(p) for p in self.points], self.faces)

    def tidy(self):
        """Without points that no face uses."""
        used = sorted({c for f in self.faces for c in f.corners})
        place = {old: new for new, old in enumerate(used)}
        return Shape([self.points[i] for i in used],
                     [f._replace(corners=[place[c] for c in f.corners]) for f in self.faces])

    def inside_out(self, thickness=0.0):
        """The back of a sheet, some metres behind it."""
        normals = [Vector() for _ in self.points]
        for f in self.faces:
            a, b, c = (self.points[i] for i in f.corners[:3])
            for corner in f.corners:
                normals[corner] += (b - a).cross(c - a).normalized()
        return Shape([p - n.normalized() * thickness for p, n in zip(self.points, normals)],
                     [f._replace(corners=f.corners[::-1]) for f in self.faces])

    def bounds(self):
        return [(min(p[i] for p in self.points), max(p[i] for p in self.points)) for i in range(3)]

    # To Blender's editable mesh and back, for what it does best.
    def edit(self, work, more=()):
        """`work` gets the mesh and the surfaces that its faces' materials count; `more` adds some."""
        mesh = bmesh.new()
        surfaces = list(dict.fromkeys([*more, *(f.surface for f in self.faces)]))
        points = [mesh.verts.new(p) for p in self.points]
        for face in self.faces:
            try:
                made = mesh.faces.new([points[c] for c in face.corners])
            except ValueError:  # the same face twice
                continue
            made.material_index = surfaces.index(face.surface)
            made.smooth = not face.flat
        mesh.normal_update()
        work(mesh, surfaces)
        mesh.verts.index_update()
        result = Shape([v.co for v in mesh.verts],
                       [Face([v.index for v in f.verts], surfaces[f.material_index], not f.smooth) for f in mesh.faces])
        mesh.free()
        return result

    def bevelled(self, width, segments=1, angle=30):
        """Rounds the edges that are sharper than the angle."""
        def work(mesh, _):
            edges = [e for e in mesh.edges if e.is_manifold and e.calc_face_angle() > radians(angle)]
            bmesh.ops.bevel(mesh, geom=edges, offset=width, segments=segments, profile=0.5, affect="EDGES",
                            clamp_overlap=True, material=-1)
        return self.edit(work) if width else self

    def rounded_off(self, levels, creases={}):
        """Catmull-Clark subdivision. `creases` keep edges sharp: pairs of points to 0..1."""
        mesh = bpy.data.meshes.new("Cage")
        mesh.from_pydata(self.points, [], [f.corners for f in self.faces])
        surfaces = list(dict.fromkeys(f.surface for f in self.faces))
        mesh.polygons.foreach_set("material_index", [surfaces.index(f.surface) for f in self.faces])
        for edge in mesh.edges:
            edge.crease = creases.get(tuple(sorted(edge.vertices)), 0)
        cage = bpy.data.objects.new("Cage", mesh)
        bpy.context.scene.collection.objects.link(cage)
        cage.modifiers.new("Smooth", "SUBSURF").levels = levels
        fine = cage.evaluated_get(bpy.context.evaluated_depsgraph_get()).to_mesh()
        shape = Shape([v.co.copy() for v in fine.vertices],
                      [Face(list(p.vertices), surfaces[p.material_index]) for p in fine.polygons])
        bpy.data.objects.remove(cage)
        return shape

    def welded(self, distance=0.0005):
        return self.edit(lambda mesh, _: bmesh.ops.remove_doubles(mesh, verts=mesh.verts, dist=distance))


def box(size, surface, bevel=0.0, top=1.0, segments=1):
    """Stands on its origin. `top` narrows the upper end: a number, or one for x and one for y."""
    x, y, z = size[0] / 2, size[1] / 2, size[2]
    tx, ty = top if isinstance(top, tuple) else (top, top)
    points = [(-x, -y, 0), (x, -y, 0), (x, y, 0), (-x, y, 0),
              (-x * tx, -y * ty, z), (x * tx, -y * ty, z), (x * tx, y * ty, z), (-x * tx, y * ty, z)]
    faces = [(3, 2, 1, 0), (4, 5, 6, 7), (0, 1, 5, 4), (1, 2, 6, 5), (2, 3, 7, 6), (3, 0, 4, 7)]
    return Shape(points, [Face(list(f), surface) for f in faces]).bevelled(bevel, segments)


def circle(radius, sides, start=0.0, turn=360.0):
    """Points on a circle, anticlockwise from the x axis. An arc includes its end."""
    count = sides if turn == 360 else sides + 1
    return [(radius * cos(radians(start + turn * i / sides)), radius * sin(radians(start + turn * i / sides)))
            for i in range(count)]


def rounded(width, depth, radius, steps=3):
    """The outline of a rectangle with round corners, in its middle."""
    x, y = width / 2 - radius, depth / 2 - radius
    outline = []
    for cx, cy, start in ((x, y, 0), (-x, y, 90), (-x, -y, 180), (x, -y, 270)):
        outline += [(cx + px, cy + py) for px, py in circle(radius, steps, start, 90)]
    return outline


def softened(outline, radius, steps=3):
    """An outline with its corners rounded off."""
    outline = [Vector(p) for p in outline]
    result = []
    for i, corner in enumerate(outline):
        ways = [(other - corner) * min(1, radius / (other - corner).length, 0.48)
                for other in (outline[i - 1], outline[(i + 1) % len(outline)])]
        result += [tuple(corner + ways[0] * (1 - t) ** 2 + ways[1] * t ** 2) for t in (k / steps for k in range(steps + 1))]
    return result


def shifted(outline, x=0, y=0, scale=1):
    return [(px * scale + x, py * scale + y) for px, py in outline]


def prism(outline, height, surface, bevel=0.0, segments=1, top=None):
    """An outline in the ground's plane, raised. `top` is another surface for the upper face."""
    count = len(outline)
    points = [(x, y, 0) for x, y in outline] + [(x, y, height) for x, y in outline]
    sides = [Face([i, (i + 1) % count, (i + 1) % count + count, i + count], surface) for i in range(count)]
    ends = [Face(list(range(count))[::-1], surface), Face(list(range(count, 2 * count)), top or surface)]
    return Shape(points, sides + ends).bevelled(bevel, segments, 40)


def cylinder(radius, height, surface, sides=12, bevel=0.0, top=1.0, segments=1):
    """Stands on its origin; `top` narrows the upper end."""
    shape = prism(circle(radius, sides), height, surface)
    for point in shape.points[sides:]:
        point.xy *= top
    return shape.bevelled(bevel, segments, 50)


def lathe(profile, surface, sides=16):
    """Turns a line of (radius, height) about z. The line runs upwards to face outwards. `surface` may be a list with one
    for each stretch of the line."""
    points, rings = [], []
    for radius, height in profile:
        if radius < 1e-6:
            rings.append([len(points)] * sides)
            points.append((0, 0, height))
        else:
            rings.append(range(len(points), len(points) + sides))
            points += [(x, y, height) for x, y in circle(radius, sides)]
    faces = []
    for ring, (low, high) in enumerate(zip(rings, rings[1:])):
        look = surface[ring] if isinstance(surface, list) else surface
        for i in range(sides):
            j = (i + 1) % sides
            corners = [low[i], low[j], high[j], high[i]]
            faces.append(Face(list(dict.fromkeys(corners)), look))
    return Shape(points, faces)


def ball(radius, surface, detail=2):
    """A sphere of even triangles around its origin."""
    mesh = bmesh.new()
    bmesh.ops.create_icosphere(mesh, subdivisions=detail, radius=radius)
    shape = Shape([v.co for v in mesh.verts], [Face([v.index for v in f.verts], surface) for f in mesh.faces])
    mesh.free()
    return shape


def loft(rings, surface, closed=True, caps=True):
    """Joins outlines with the same number of points, given in space, anticlockwise seen from the last one."""
    count = len(rings[0])
    points = [p for ring in rings for p in ring]
    faces = []
    for r in range(len(rings) - 1):
        for i in range(count if closed else count - 1):
            j = (i + 1) % count
            faces.append(Face([r * count + i, r * count + j, (r + 1) * count + j, (r + 1) * count + i], surface))
    if caps and closed:
        faces.append(Face(list(range(count))[::-1], surface))
        faces.append(Face(list(range(len(points) - count, len(points))), surface))
    return Shape(points, faces)


def tube(path, radius, surface, sides=8, caps=True):
    """A round bar along points in space. `radius` may be a list with one for each point."""
    path = [Vector(p) for p in path]
    radii = radius if isinstance(radius, list) else [radius] * len(path)
    rings, side = [], None
    for i, point in enumerate(path):
        way = (path[min(i + 1, len(path) - 1)] - path[max(i - 1, 0)]).normalized()
        if side is None:
            side = way.orthogonal().normalized()
        side = (side - way * side.dot(way)).normalized()
        other = way.cross(side)
        rings.append([point + (side * cos(a) + other * sin(a)) * radii[i] for a in (tau * k / sides for k in range(sides))])
    return loft(rings, surface, caps=caps)


def area(outline):
    """Below 0 for one that runs clockwise."""
    return sum(a[0] * b[1] - b[0] * a[1] for a, b in zip(outline, [*outline[1:], outline[0]])) / 2


def drawing(layers, epsilon=1e-5):
    """Flat polygons, facing up. `layers` are (outline, surface); a later one covers what lies below it, and None cuts a
    hole. Everything ends up in one plane, so nothing flickers."""
    points, faces = [], []
    for outline, _ in layers:
        corners = list(range(len(points), len(points) + len(outline)))
        faces.append(corners if area(outline) > 0 else corners[::-1])
        points += [Vector(p) for p in outline]
    cut, _, triangles, _, _, origins = delaunay_2d_cdt(points, [], faces, 1, epsilon, True)
    shape = Shape([(p.x, p.y, 0) for p in cut])
    for triangle, origin in zip(triangles, origins):
        surface = layers[max(origin)][1] if origin else None
        if surface:
            a, b, c = (cut[i] for i in triangle)
            upwards = (b - a).cross(c - a) > 0
            shape.faces.append(Face(list(triangle) if upwards else list(triangle)[::-1], surface))
    return shape


def lettering(text, height, surface):
    """Words in capitals `height` metres high, upright, to be read from the front (+y), around the middle of their foot."""
    return flat_lettering(text, height, surface).moved(turn=(90, 0, 180)).flat()


def flat_lettering(text, height, surface):
    """The same on the ground, to be read from above."""
    curve = bpy.data.curves.new("Text", "FONT")
    curve.font = bpy.data.fonts.load("/usr/share/fonts/truetype/noto/NotoSans-Bold.ttf", check_existing=True)
    curve.body = text
    curve.size = height / 0.714  # of a capital in this font
    curve.align_x = "CENTER"
    curve.resolution_u = 2
    words = bpy.data.objects.new("Text", curve)
    bpy.context.scene.collection.objects.link(words)
    mesh = words.evaluated_get(bpy.context.evaluated_depsgraph_get()).to_mesh()
    shape = Shape([v.co.copy() for v in mesh.vertices], [Face(list(p.vertices), surface) for p in mesh.polygons])
    bpy.data.objects.remove(words)
    return shape


def sink(mesh, way):
    """Walls from the edge of a sheet down into what it lies on."""
    made = bmesh.ops.extrude_edge_only(mesh, edges=[e for e in mesh.edges if e.is_boundary])["geom"]
    bmesh.ops.translate(mesh, verts=[v for v in made if isinstance(v, bmesh.types.BMVert)], vec=way)


def subdivide(mesh, length, chosen=lambda edge: True):
    for _ in range(5):
        long = [e for e in mesh.edges if e.calc_length() > length and chosen(e)]
        if not long:
            return
        bmesh.ops.subdivide_edges(mesh, edges=long, cuts=1)
        bmesh.ops.triangulate(mesh, faces=[f for f in mesh.faces if len(f.verts) > 3])


def strip(path, width):
    """The outline of a band along flat points."""
    path = [Vector(p) for p in path]
    left, right = [], []
    for i, point in enumerate(path):
        before = (point - path[i - 1]).normalized() if i else None
        after = (path[i + 1] - point).normalized() if i + 1 < len(path) else None
        way = ((before or after) + (after or before)).normalized()
        side = Vector((-way.y, way.x)) * (width / 2 / max(0.3, way.dot(before or after)))
        left.append(point + side)
        right.append(point - side)
    return [tuple(p) for p in right + left[::-1]]


def rectangle(x0, y0, x1, y1):
    return [(x0, y0), (x1, y0), (x1, y1), (x0, y1)]


def smooth_step(t):
    return (1 - cos(pi * min(1, max(0, t)))) / 2
