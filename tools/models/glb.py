"""Writes .glb files. Blender 3.4's own exporter mixes up colours that differ between the corners of a vertex."""
import json
import struct
from math import cos, radians, sin

import numpy as np

FLOAT, BYTE, SIGNED, SHORT, INT = 5126, 5121, 5122, 5123, 5125


class Writer:
    def __init__(self):
        self.data = b""
        self.json = {"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": []}], "nodes": [], "meshes": [],
                     "accessors": [], "bufferViews": [], "materials": [],
                     "extensionsUsed": ["KHR_mesh_quantization"], "extensionsRequired": ["KHR_mesh_quantization"]}

    def view(self, data, **more):
        self.json["bufferViews"].append({"buffer": 0, "byteOffset": len(self.data), "byteLength": len(data), **more})
        self.data += data + bytes(-len(data) % 4)
        return len(self.json["bufferViews"]) - 1

    def numbers(self, values, kind, **more):
        width = {1: "SCALAR", 2: "VEC2", 3: "VEC3", 4: "VEC4"}[values.shape[1]]
        stride = {}
        if kind == SIGNED:  # a corner's values begin at a multiple of four bytes
            values = np.pad(values, ((0, 0), (0, -values.shape[1] % 2)))
            stride["byteStride"] = values.shape[1] * 2
        self.json["accessors"].append({"bufferView": self.view(values.tobytes(), **stride), "componentType": kind,
                                       "count": len(values), "type": width, **more})
        return len(self.json["accessors"]) - 1

    def picture(self, png):
        for key in ("images", "textures", "samplers"):
            self.json.setdefault(key, [])
        self.json["samplers"] = [{"wrapS": 10497, "wrapT": 10497, "minFilter": 9987, "magFilter": 9729}]
        self.json["images"].append({"bufferView": self.view(png), "mimeType": "image/png"})
        self.json["textures"].append({"source": len(self.json["images"]) - 1, "sampler": 0})
        return len(self.json["textures"]) - 1

    def material(self, **fields):
        self.json["materials"].append(fields)
        return len(self.json["materials"]) - 1

    def mesh(self, name, surfaces):
        """`surfaces` are (material, corners): three rows make a triangle, each with place, normal, colour and perhaps the
        texture's point; equal rows become one vertex."""
        primitives = []
        for material, corners in surfaces:
            corners = np.ascontiguousarray(corners, np.float32).round(5)
            vertices, indices = np.unique(corners, axis=0, return_inverse=True)
            indices = indices.reshape(-1, 1)
            places = vertices[:, 0:3]
            attributes = {
                "POSITION": self.numbers(places, FLOAT, min=places.min(0).tolist(), max=places.max(0).tolist()),
                "NORMAL": self.numbers((vertices[:, 3:6] * 32767).round().astype(np.int16), SIGNED, normalized=True),
                "COLOR_0": self.numbers((vertices[:, 6:10] * 255).round().astype(np.uint8), BYTE, normalized=True)}
            if vertices.shape[1] > 10:
                attributes["TEXCOORD_0"] = self.numbers(vertices[:, 10:12], FLOAT)
            small = len(vertices) < 65536
            primitives.append({"attributes": attributes, "material": material,
                               "indices": self.numbers(indices.astype(np.uint16 if small else np.uint32),
                                                       SHORT if small else INT)})
        self.json["meshes"].append({"name": name, "primitives": primitives})
        return len(self.json["meshes"]) - 1

    def part(self, name, mesh=None, position=(0, 0, 0), tilt=0, parent=None):
        """`tilt` lifts its front, in degrees. Answers its number, for parts below it."""
        node = {"name": name}
        if mesh is not None:
            node["mesh"] = mesh
        if any(position):
            node["translation"] = [round(x, 5) for x in position]
        if tilt:
            node["rotation"] = [-sin(radians(tilt) / 2), 0, 0, cos(radians(tilt) / 2)]
        self.json["nodes"].append(node)
        number = len(self.json["nodes"]) - 1
        if parent is None:
            self.json["scenes"][0]["nodes"].append(number)
        else:
            self.json["nodes"][parent].setdefault("children", []).append(number)
        return number

    def save(self, file):
        self.json["buffers"] = [{"byteLength": len(self.data)}]
        text = json.dumps(self.json, separators=(",", ":")).encode()
        text += b" " * (-len(text) % 4)
        with open(file, "wb") as out:
            out.write(struct.pack("<III", 0x46546C67, 2, 28 + len(text) + len(self.data)))
            out.write(struct.pack("<II", len(text), 0x4E4F534A) + text)
            out.write(struct.pack("<II", len(self.data), 0x004E4942) + self.data)
