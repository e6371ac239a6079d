"""Draws finished models, to judge them without the game:

    blender -b -P tools/models/look.py -- PICTURE.png Cars/Hatchback [more models] [key=value ...]

Keys: turn (degrees about the model, 0 is its front), tilt, zoom, night=1, parts=A,B (of a kit), lens (mm), size=1280x720.
"""
import os
import sys
from math import cos, radians, sin, sqrt

import bpy
import numpy
from mathutils import Vector

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from model import FOLDER
from palette import linear

numpy.bool = bool  # Blender 3.4 reads models with a name that newer numpy lacks

words = sys.argv[sys.argv.index("--") + 1:]
picture = os.path.abspath(words[0])
options = dict(word.split("=") for word in words[1:] if "=" in word)
models = [word for word in words[1:] if "=" not in word]
night = "night" in options

bpy.ops.wm.read_factory_settings(use_empty=True)
scene = bpy.context.scene
low, high = Vector((1e9,) * 3), Vector((-1e9,) * 3)
place = 0.0
for model in models:
    before = set(scene.objects)
    bpy.ops.import_scene.gltf(filepath=os.path.join(FOLDER, model + ".glb"))
    added = [o for o in scene.objects if o not in before]
    chosen = options["parts"].split(",") if "parts" in options else [o.name for o in added if o.name.split(".")[0] == "Car"]
    groups = [[o, *o.children_recursive] for o in sorted(added, key=lambda o: chosen.index(o.name) if o.name in chosen else 99)
              if o.name in chosen] or [added]
    for o in added:
        if not any(o in group for group in groups):
            bpy.data.objects.remove(o)
    for group in groups:
        bpy.context.view_layer.update()
        corners = [o.matrix_world @ Vector(c) for o in group if o.type == "MESH" for c in o.bound_box]
        start, end = (f(c.x for c in corners) for f in (min, max))
        shift = place - start if len(models) + len(groups) > 2 else 0
        for o in group:
            if not o.parent:
                o.location.x += shift
        for c in corners:
            c.x += shift
            low = Vector(map(min, low, c))
            high = Vector(map(max, high, c))
        place += (end - start) * 1.0 + float(options.get("gap", 0.25 * sqrt(end - start)))

for material in bpy.data.materials:
    if not material.use_nodes:
        continue
    surface = next((n for n in material.node_tree.nodes if n.type == "BSDF_PRINCIPLED"), None)
    if surface and material.name.startswith("Night") and not night:
        surface.inputs["Emission Strength"].default_value = 0

world = bpy.data.worlds.new("World")
world.use_nodes = True
world.node_tree.nodes["Background"].inputs[0].default_value = (*linear("#1a2340" if night else "#bfdcf2"), 1)
world.node_tree.nodes["Background"].inputs[1].default_value = 0.6
scene.world = world
sun = bpy.data.objects.new("Sun", bpy.data.lights.new("Sun", "SUN"))
sun.data.energy = 0.15 if night else 2.5
sun.data.color = linear("#fff0d8")
sun.data.angle = 0.02
sun.rotation_euler = (radians(42), radians(12), radians(-35 + float(options.get("turn", 30))))
scene.collection.objects.link(sun)
if "floor" not in options:
    bpy.ops.mesh.primitive_plane_add(size=600, location=(0, 0, -0.002))
    floor = bpy.data.materials.new("Floor")
    floor.use_nodes = True
    floor.node_tree.nodes["Principled BSDF"].inputs["Base Color"].default_value = (*linear("#b9bcae"), 1)
    floor.node_tree.nodes["Principled BSDF"].inputs["Roughness"].default_value = 1
    bpy.context.object.data.materials.append(floor)

camera = bpy.data.objects.new("Camera", bpy.data.cameras.new("Camera"))
scene.collection.objects.link(camera)
scene.camera = camera
width, height = map(int, options.get("size", "1280x720").split("x"))
camera.data.lens = float(options.get("lens", 50))
turn, tilt = radians(float(options.get("turn", 30))), radians(float(options.get("tilt", 18)))
middle = (low + high) / 2
if "at" in options:
    middle = Vector(map(float, options["at"].split(",")))
away = Vector((sin(turn) * cos(tilt), -cos(turn) * cos(tilt), sin(tilt)))
# As near as the corners allow.
right = Vector((cos(turn), sin(turn), 0))
up = right.cross(-away)
wide = 36 / camera.data.lens / 2
distance = 0
for x in (low.x, high.x):
    for y in (low.y, high.y):
        for z in (low.z, high.z):
            c = Vector((x, y, z)) - middle
            distance = max(distance, abs(c.dot(right)) / wide + c.dot(away),
                           abs(c.dot(up)) / (wide * height / width) + c.dot(away))
distance *= 1.06 / float(options.get("zoom", 1))
camera.location = middle + away * distance
camera.rotation_euler = (-away).to_track_quat("-Z", "Y").to_euler()
camera.data.clip_start = 0.02
camera.data.clip_end = 2000

scene.render.engine = "BLENDER_EEVEE"
scene.eevee.taa_render_samples = int(options.get("samples", 16))
scene.eevee.use_gtao = False
scene.eevee.shadow_cascade_size = "2048"
scene.eevee.use_soft_shadows = True
scene.eevee.use_bloom = night
scene.view_settings.view_transform = "Standard"
scene.view_settings.exposure = 0
scene.render.resolution_x, scene.render.resolution_y = width, height
scene.render.filepath = picture
bpy.ops.render.render(write_still=True)
