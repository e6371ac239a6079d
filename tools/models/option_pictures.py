"""What the garage's palettes show of decals, rims and spoilers: blender -b -P tools/models/option_pictures.py

Writes Pictures/Options/<name>.png from the models that the game shows itself.
"""
import os
import sys
from math import radians

import bpy
import numpy
from mathutils import Vector

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from model import ROOT, wanted

numpy.bool = bool  # Blender's own reader of models still asks for it
ASSETS = os.path.join(ROOT, "assets/resources")
SIZE = 256
RIMS = {"Turbine": "#e4e7ea", "Mesh": "#d9ae4e", "Propeller": "#5a5f69", "Moon": "#f1f0ea", "Sport": "#2b2d33"}  # as in Cars/Rims


def linear(text):
    return [((int(text[i:i + 2], 16) / 255 + 0.055) / 1.055) ** 2.4 for i in (1, 3, 5)] + [1]


def load(model):
    bpy.ops.import_scene.gltf(filepath=os.path.join(ASSETS, "Models", model + ".glb"))
    return list(bpy.context.selected_objects)


def material(name):
    return [m for m in bpy.data.materials if m.name.split(".")[0] == name]


def colour(name, value):
    """In place of the material's own; what the model's corners say of shadows stays."""
    for each in material(name):
        for node in each.node_tree.nodes:
            if node.type == "BSDF_PRINCIPLED":
                tree = each.node_tree
                mixed, shade = tree.nodes.new("ShaderNodeMixRGB"), tree.nodes.new("ShaderNodeVertexColor")
                mixed.blend_type, mixed.inputs[0].default_value = "MULTIPLY", 1
                tree.links.new(mixed.inputs[1], value(tree).outputs[0])
                tree.links.new(mixed.inputs[2], shade.outputs[0])
                tree.links.new(node.inputs["Base Color"], mixed.outputs[0])


def plain(text):
    def make(tree):
        node = tree.nodes.new("ShaderNodeRGB")
        node.outputs[0].default_value = linear(text)
        return node
    return make


def decorated(text, path):
    def make(tree):
        decal, node = tree.nodes.new("ShaderNodeTexImage"), tree.nodes.new("ShaderNodeMixRGB")
        decal.image = bpy.data.images.load(path)
        node.inputs[1].default_value = linear(text)
        tree.links.new(node.inputs[0], decal.outputs["Alpha"])
        tree.links.new(node.inputs[2], decal.outputs["Color"])
        return node
    return make


def lamp(place, power, size):
    light = bpy.data.lights.new("Lamp", "AREA")
    light.energy, light.size = power, size
    lamp_ = bpy.data.objects.new("Lamp", light)
    lamp_.location = place
    lamp_.rotation_euler = (-Vector(place)).to_track_quat("-Z", "Y").to_euler()
    bpy.context.scene.collection.objects.link(lamp_)


def shoot(name, way, parts, fill=1.0):
    """The parts from that side, as large as they fit."""
    scene = bpy.context.scene
    corners = [part.matrix_world @ Vector(corner) for part in parts if part.type == "MESH" for corner in part.bound_box]
    middle = sum(corners, Vector()) / len(corners)
    camera = bpy.data.objects.new("Camera", bpy.data.cameras.new("Camera"))
    scene.collection.objects.link(camera)
    camera.data.type = "ORTHO"
    turn = (-Vector(way)).to_track_quat("-Z", "Y")
    camera.rotation_euler = turn.to_euler()
    camera.location = middle + Vector(way).normalized() * 20
    seen = [turn.inverted() @ (corner - middle) for corner in corners]
    camera.data.ortho_scale = 2.08 * fill * max(max(abs(p.x), abs(p.y)) for p in seen)
    scene.camera = camera
    scene.render.filepath = os.path.join(ASSETS, "Pictures/Options", name + ".png")
    bpy.ops.render.render(write_still=True)


def begin():
    bpy.ops.wm.read_factory_settings(use_empty=True)
    scene = bpy.context.scene
    scene.render.engine, scene.cycles.samples, scene.cycles.use_denoising = "CYCLES", 48, False
    scene.render.resolution_x = scene.render.resolution_y = SIZE
    scene.render.film_transparent = True
    scene.view_settings.view_transform = "Standard"
    scene.world = bpy.data.worlds.new("Sky")
    scene.world.use_nodes = True
    scene.world.node_tree.nodes["Background"].inputs[0].default_value = (0.75, 0.85, 1, 1)
    scene.world.node_tree.nodes["Background"].inputs[1].default_value = 0.7
    lamp((-6, -5, 9), 900, 4)
    lamp((7, 4, 5), 450, 4)


def only(parts, name):
    for part in parts:
        part.hide_render = part.name.split(".")[0] != name
    return [part for part in parts if not part.hide_render]


for style, paint in RIMS.items():
    if wanted(style):
        begin()
        parts = load("Cars/Rims")
        colour("Rims", plain(paint))
        shoot(style, (-1, -0.22, 0.12), only(parts, style))
for style in ("Lip", "TallWing", "DoubleWing", "Fin", "Bow"):
    if wanted(style):
        begin()
        parts = load("Cars/Spoilers")
        colour("Paint", plain("#d23b2e"))
        shoot(style, (0.55, 1, 0.55), only(parts, style))
for decal in ("Ribbon", "Fire", "Finish", "Confetti"):
    if wanted(decal):
        begin()
        parts = load("Traffic/Coupe")
        for part in parts:
            part.hide_render = part.name.split(".")[0] == "Far"
        colour("Paint", decorated("#4a8fd6", os.path.join(ASSETS, "Pictures/Decals", decal + ".png")))
        shoot(decal, (-1, -1.25, 0.70), [part for part in parts if not part.hide_render])
