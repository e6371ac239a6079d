"""Models: named parts, shaded by what stands around them, saved as .glb files for the game."""
import os
import sys
from collections import namedtuple
from math import cos, pi, sin, sqrt

import bpy
from mathutils import Vector
from mathutils.bvhtree import BVHTree

from glb import Writer
from palette import MATERIALS, linear

ROOT = os.path.dirname(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
FOLDER = os.path.join(ROOT, "assets/resources/Models")


def sphere_directions(count):
    golden = pi * (3 - sqrt(5))
    for i in range(count):
        z = 1 - (2 * i + 1) / count
        r = sqrt(1 - z * z)
        yield Vector((cos(golden * i) * r, sin(golden * i) * r, z))


DIRECTIONS = list(sphere_directions(96))


Part = namedtuple("Part", "name shape at alone tilt parent")


class Model:
    """`reach` is how far, in metres, things darken each other; what is nearer than `clearance` does not. `ground`: it stands
    on something. The greater the `depth`, the darker corners get. `colors` are the base colours of materials, such as
    {"Paint": "#dc4136"}."""

    def __init__(self, reach=1.5, clearance=0.004, ground=True, depth=1, colors={}):
        self.parts = []
        self.reach = reach
        self.clearance = clearance
        self.ground = ground
        self.depth = depth
        self.colors = colors

    def part(self, name, shape=None, at=(0, 0, 0), alone=False, tilt=0, parent=None):
        """The shape is given around the part's origin; without one the part marks a place. One that moves a lot stands
        `alone`: others don't darken it; it may be tilted, in degrees about x. What shows its parent shows it too."""
        self.parts.append(Part(name, shape, Vector(at), alone, tilt, parent))
        return self

    def save(self, path):
        writer = Writer()
        materials = {name: self.material(writer, name) for name in self.colors}  # these come first
        meshes = {}
        numbers = {None: None}
        everything = obstacles([part for part in self.parts if not stands_apart(part)])
        for part in self.parts:
            shape = part.shape
            if shape and id(shape) not in meshes:
                others = obstacles([part]) if stands_apart(part) else everything
                surfaces = []
                for material, corners in self.corners(shape, part.at, others, self.ground and not part.alone):
                    if material not in materials:
                        materials[material] = self.material(writer, material)
                    surfaces.append((materials[material], corners))
                meshes[id(shape)] = writer.mesh(part.name, surfaces)
            numbers[part.name] = writer.part(part.name, meshes.get(id(shape)), game_axes(part.at), part.tilt, numbers[part.parent])
        file = os.path.join(FOLDER, path + ".glb")
        os.makedirs(os.path.dirname(file), exist_ok=True)
        writer.save(file)
        triangles = sum(len(face.corners) - 2 for part in self.parts if part.shape for face in part.shape.faces)
        print(f"{path}: {triangles} triangles, {os.path.getsize(file) / 1024:.0f} KB")

    def corners(self, shape, at, others, ground):
        """For each material its triangles' corners, as the writer wants them."""
        mesh = finished_mesh(shape)
        shades = {}
        tables = {}
        for triangle in mesh.loop_triangles:
            face = shape.faces[triangle.polygon_index]
            polygon = mesh.polygons[triangle.polygon_index]
            look = MATERIALS[face.surface.material]
            base = linear(face.surface.color)
            for loop in triangle.loops:
                corner = mesh.loops[loop].vertex_index
                point = shape.points[corner]
                normal = (face.facing or face.normals and face.normals[loop - polygon.loop_start]
                          or mesh.loops[loop].normal)
                key = corner, tuple(round(n, 2) for n in normal)
                if key not in shades:
                    # A little towards the middle of its face, out of what touches its edge.
                    inward = polygon.center - point
                    inward *= min(0.1, 0.02 / max(inward.length, 1e-6))
                    shades[key] = self.light(point + inward + at, normal, others, ground)
                light = shades[key]
                # Shadows lean towards blue, as under a sky.
                row = [*game_axes(point), *game_axes(normal),
                       base[0] * light ** 1.15, base[1] * light, base[2] * light ** 0.85, 1]
                if face.uv:
                    row += face.uv[loop - polygon.loop_start]
                elif look.texture:
                    row += (c / look.tile for c in flattened(point, polygon.normal))
                tables.setdefault(face.surface.material, []).append(row)
        bpy.data.meshes.remove(mesh)
        return tables.items()

    def light(self, point, normal, others, ground):
        """How much of the sky and the surroundings a point sees, 0..1."""
        seen = total = 0.0
        start = point + normal * self.clearance
        for direction in DIRECTIONS:
            weight = direction.dot(normal)
            if weight <= 0.02:
                continue
            total += weight
            distance = others.ray_cast(start, direction, self.reach)[3] if others else None
            if ground and direction.z < 0:
                down = max(start.z, 0) / -direction.z
                distance = down if distance is None else min(distance, down)
            seen += weight * (1 if distance is None else min(1, distance / self.reach) ** 0.7)
        return 0.25 + 0.75 * (seen / total) ** self.depth if total else 1.0

    def material(self, writer, name):
        look = MATERIALS[name]
        surface = {"baseColorFactor": [*linear(self.colors.get(name, "#ffffff")), look.opacity],
                   "metallicFactor": look.metal, "roughnessFactor": look.roughness}
        if look.texture:
            surface["baseColorTexture"] = {"index": writer.picture(look.texture())}
        more = {}
        if look.opacity < 1:
            more["alphaMode"] = "BLEND"
        if look.glow:
            more["emissiveFactor"] = linear(look.glow)
        return writer.material(name=name, pbrMetallicRoughness=surface, **more)


def game_axes(v):
    """The file's axes: x to the left, y up, z forward."""
    return -v[0], v[2], v[1]


def flattened(point, normal):
    """Metres on the nearest of the three planes, for tiling pictures."""
    size = [abs(n) for n in normal]
    across = size.index(max(size))
    return (point.y, -point.z) if across == 0 else (point.x, -point.z) if across == 1 else (point.x, point.y)


def stands_apart(part):
    """It darkens no other, nor do others darken it. "Far" is shown in place of them: here and there it lies over their skin."""
    return part.alone or part.name == "Far"


def obstacles(parts):
    points, faces = [], []
    for part in parts:
        if part.shape:
            first = len(points)
            points += [p + part.at for p in part.shape.points]
            faces += [[c + first for c in f.corners] for f in part.shape.faces if blocks_light(f.surface)]
    return BVHTree.FromPolygons(points, faces) if faces else None


def blocks_light(surface):
    look = MATERIALS[surface.material]
    return surface.region != "Slight" and look.opacity == 1 and not look.glow


def finished_mesh(shape):
    """The shape with its normals: big faces keep their direction, and the bevels between them bend the light."""
    mesh = bpy.data.meshes.new("Shape")
    mesh.from_pydata(shape.points, [], [f.corners for f in shape.faces])
    mesh.polygons.foreach_set("use_smooth", [not f.flat for f in shape.faces])
    mesh.use_auto_smooth = True
    mesh.auto_smooth_angle = 0.9
    part = bpy.data.objects.new("Shape", mesh)
    bpy.context.scene.collection.objects.link(part)
    part.modifiers.new("Normals", "WEIGHTED_NORMAL").keep_sharp = True
    finished = bpy.data.meshes.new_from_object(part.evaluated_get(bpy.context.evaluated_depsgraph_get()))
    bpy.data.objects.remove(part)
    bpy.data.meshes.remove(mesh)
    finished.calc_normals_split()
    finished.calc_loop_triangles()
    return finished


def wanted(name):
    """Scripts build everything, or only what is named after "--"."""
    names = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else []
    return not names or name in names
