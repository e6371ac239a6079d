"""People. Their parts turn about their joints, so that all of them can share their movements (tools/people/movements.py).

Every part ends in a ball around its joint: it stays closed however it bends.
"""
import os
import sys
from collections import namedtuple

sys.path[:0] = [os.path.dirname(os.path.abspath(__file__)), os.path.join(os.path.dirname(os.path.abspath(__file__)), "../people")]
import movements
from model import Model, wanted
from palette import *
from shapes import *

# The joints, in metres above each other.
HIPS, WAIST, NECK, SHOULDERS = 0.93, 0.10, 0.42, 0.315  # the first above the ground, the others above the one before, or the waist
LEGS, THIGH, SHIN, ANKLE = -0.02, 0.43, 0.41, 0.07
UPPER_ARM, FOREARM = 0.27, 0.25

FAIR, TANNED, BROWN, DARK = (paint(c) for c in ("#f4cba8", "#dfa77c", "#b87a52", "#85553a"))
BLOND, GINGER, GREY, CHESTNUT, JET = (paint(c) for c in ("#e8c36a", "#c8703a", "#d4d2cd", "#6b4630", "#2f2b2e"))
DENIM, BEIGE, OLIVE, PLUM, ROSE = (paint(c) for c in ("#4a6a94", "#d9c3a0", "#7d8459", "#7a4a6b", "#e9a3ad"))
LIPS, EYE_WHITE = paint("#b9574c"), paint("#ffffff")

# `wide` and `deep` stretch the body, `belly` and `bust` push it forward, `legs` is "trousers", "shorts" or "skirt".
# `gloves` come with a shining belt: both are to be seen from afar. `wool` is a scarf, a cap and mittens, over a coat as the shirt.
Look = namedtuple("Look", "shirt trousers skin hair style shoes legs sleeves wide deep belly bust head extra jacket tie gloves wool",
                  defaults=("short", WHITE, "trousers", "long", 1, 1, 0, 0, 1.07, (), None, RED, None, None))


def rings(profile, surface, sides=12):
    """An upright body of (height, half its width, half its depth, how far it leans forward)."""
    outline = circle(1, sides)
    return loft([[(x * width, y * depth + ahead, z) for x, y in outline] for z, width, depth, ahead in profile], surface)


def limb(length, thickness, surface, bend=0.0, sides=10):
    """Hangs down from its joint, with a round end about it and about the next one. `thickness` are radii on the way."""
    first, last = thickness[0], thickness[-1]
    steps = len(thickness) - 1
    profile = [(first * 0.90, first * 0.30, first * 0.30, 0), (first * 0.62, first * 0.76, first * 0.76, 0)]
    profile += [(-length * i / steps, r, r, bend * 4 * (i / steps) * (1 - i / steps)) for i, r in enumerate(thickness)]
    profile += [(-length - last * 0.7, last * 0.72, last * 0.72, 0), (-length - last * 0.96, last * 0.28, last * 0.28, 0)]
    return rings(profile[::-1], surface, sides)


def chest(look):
    w, d, cloth = look.wide, look.deep, look.jacket or look.shirt
    female = look.bust > 0
    profile = [(-0.105, 0.158 * w * (1.09 if female else 1), 0.116 * d, look.belly * 0.5), (-0.04, 0.150 * w, 0.110 * d, look.belly * 0.9),
               (0.03, (0.128 if female else 0.143) * w, 0.101 * d, look.belly), (0.10, (0.132 if female else 0.149) * w, 0.103 * d, look.belly * 0.7),
               (0.20, 0.154 * w, 0.112 * d, 0.008 + look.bust), (0.275, 0.166 * w, 0.104 * d, look.bust * 0.5), (0.325, 0.150 * w, 0.090 * d, -0.004),
               (0.365, 0.105 * w, 0.072 * d, -0.008), (0.395, 0.062, 0.058, -0.008)]
    shape = rings(profile, cloth, 16)
    shape.add(rings([(0.35, 0.052, 0.052, -0.006), (0.41, 0.048, 0.051, -0.004)], look.skin, 10))
    if look.gloves:
        for low, high in ((0.0, 0.05), (0.13, 0.18)):
            shape.add(rings([(low, 0.150 * w, 0.110 * d, look.belly), (high, 0.156 * w, 0.114 * d, look.belly)], look.gloves, 16))
    if look.wool:
        shape.add(rings([(0.335, 0.070, 0.066, 0), (0.35, 0.096, 0.092, 0), (0.385, 0.102, 0.098, 0), (0.42, 0.086, 0.084, 0), (0.43, 0.05, 0.05, 0)],
                        look.wool, 12))
        shape.add(box((0.062, 0.022, 0.21), look.wool, bevel=0.008), at=(0.045, 0.112 * d + look.bust + 0.004, 0.17), turn=(-6, 0, 0))
    if look.jacket:  # open over the shirt
        for surface, top, low, out in ((look.shirt, 0.052, 0.020, 0.003), (look.tie or look.shirt, 0.012, 0.016, 0.006)):
            heights = [(0.205, 0.112 * d + 0.008), (0.275, 0.104 * d), (0.325, 0.090 * d - 0.004), (0.362, 0.073 * d - 0.008)]
            edge = lambda side: [(side * (low + (top - low) * i / 3), y + look.belly * 0.12 + out, z) for i, (z, y) in enumerate(heights)]
            shape.add(loft([edge(-1), edge(1)], surface, closed=False).moved(scale=(-1, 1, 1)))
    return shape


def hips(look):
    w, d = look.wide, look.deep
    wide = 1.08 if look.bust else 1
    cloth = look.shirt if look.wool else look.trousers
    return rings([(-0.105, 0.080 * w, 0.070 * d, 0), (-0.075, 0.140 * w, 0.100 * d, -0.004), (-0.02, 0.156 * w * wide, 0.111 * d, -0.004),
                  (0.05, 0.136 * w, 0.098 * d, look.belly * 0.3), (0.10, 0.110 * w, 0.080 * d, look.belly * 0.5)], cloth, 16)


def hair(style, color, skull):
    """Grown on a ball a little larger than the head; open at the face."""
    cap = ball(0.128, color, 3)

    def covers(face):
        middle = sum((cap.points[c] for c in face.corners), Vector()) / 3 / 0.128
        if style == "bald":
            return middle.z < 0.42 and middle.z > -0.3 and middle.y < -0.12
        if middle.z > 0.42 + 0.22 * middle.y:
            return True
        return middle.y < (0.22 if style in ("long", "bob") else 0.05) and middle.z > (-0.75 if style in ("long", "bob", "curls") else -0.38)
    shape = Shape().add(Shape(cap.points, [f for f in cap.faces if covers(f)]).tidy(), at=(0, -0.007, 0.136), scale=(0.91, 1.0, 1.15))
    if style in ("long", "bob"):
        low = -0.10 if style == "long" else 0.02
        shape.add(rings([(low, 0.075, 0.026, -0.055), (low + 0.07, 0.104, 0.042, -0.052), (0.15, 0.112, 0.06, -0.05)], color, 12))
    if style == "bun":
        shape.add(ball(0.052, color, 2), at=(0, -0.10, 0.235))
    if style == "tail":
        shape.add(tube([(0, -0.11, 0.19), (0, -0.175, 0.17), (0, -0.185, 0.08), (0, -0.16, -0.02)], [0.024, 0.036, 0.032, 0.010], color, 8))
    if style == "curls":
        for i, (x, y, z) in enumerate((sin(a * 2.4) * cos(b), cos(a * 2.4) * cos(b), sin(b)) for a, b in
                                      ((k, -0.25 + 0.115 * k) for k in range(16))):
            if y < 0.45 or z > 0.62:
                shape.add(ball(0.044, color, 1), at=(x * 0.098, y * 0.106 - 0.008, 0.135 + z * 0.118))
    if style == "quiff":
        shape.add(ball(0.06, color, 2), at=(0, 0.060, 0.232), scale=(1.45, 0.9, 0.62))
    return shape


def head(look):
    skin = look.skin
    skull = ball(0.118, skin, 3).bent(lambda p: Vector((p.x * (0.90 - 0.10 * max(0, -p.z) / 0.118), p.y * (1.0 if p.y < 0 else 0.96), p.z * 1.16)))
    shape = Shape().add(skull, at=(0, 0, 0.135)).add(rings([(-0.075, 0.046, 0.049, -0.004), (0.07, 0.046, 0.050, 0)], skin, 10))
    shape.add(ball(0.019, skin, 2), at=(0, 0.117, 0.118), scale=(0.85, 1, 1.15))
    for x in (-1, 1):
        shape.add(ball(0.024, skin, 1), at=(x * 0.104, -0.006, 0.132), scale=(0.45, 0.8, 1.2))
        shape.add(ball(0.0185, EYE_WHITE, 2), at=(x * 0.041, 0.093, 0.148), scale=(1.05, 0.6, 0.95))
        shape.add(ball(0.0120, JET, 2), at=(x * 0.040, 0.1005, 0.147), scale=(0.95, 0.55, 1.1))
        shape.add(box((0.036, 0.010, 0.008), darker(look.hair, 0.8), bevel=0.003), at=(x * 0.042, 0.099, 0.172), turn=(12, x * 8, -x * 16))
    shape.add(tube([(-0.026, 0.099, 0.078), (-0.011, 0.1065, 0.0725), (0.011, 0.1065, 0.0725), (0.026, 0.099, 0.078)],
                   [0.0032, 0.0052, 0.0052, 0.0032], LIPS, 6))
    shape.add(hair(look.style, look.hair, skull))
    for more in look.extra:
        shape.add(more(look.hair) if more is beard else more())
    if look.wool:
        shape.add(woolly_hat(look.wool))
    return shape.moved(scale=look.head)


def glasses():
    shape = Shape()
    for x in (-1, 1):
        rim = [(x * 0.043 + px, 0.112, 0.147 + pz) for px, pz in circle(0.029, 12)]
        shape.add(tube(rim + rim[:1], 0.0034, BLACK, 5, caps=False))
        shape.add(tube([(x * 0.072, 0.110, 0.152), (x * 0.106, 0.0, 0.150)], 0.003, BLACK, 5))
    return shape.add(tube([(-0.015, 0.113, 0.152), (0.015, 0.113, 0.152)], 0.003, BLACK, 5))


def straw_hat():
    return lathe([(0.20, -0.005), (0.20, 0.008), (0.124, 0.016), (0.112, 0.10), (0.06, 0.118), (0, 0.12)], BEIGE, 18).moved(at=(0, -0.010, 0.205), turn=(-4, 0, 0))


def cap():
    shape = lathe([(0.121, 0), (0.119, 0.04), (0.085, 0.085), (0, 0.102)], RED, 16).moved(at=(0, -0.006, 0.168))
    return shape.add(box((0.15, 0.12, 0.012), RED, bevel=0.005, top=0.96), at=(0, 0.135, 0.170), turn=(-8, 0, 0))


def peaked_cap():
    shape = lathe([(0.121, 0), (0.122, 0.045), (0.152, 0.085), (0.12, 0.105), (0, 0.112)], WHITE, 18).moved(at=(0, -0.006, 0.175), turn=(-4, 0, 0))
    shape.add(lathe([(0.124, 0), (0.1245, 0.036)], NAVY, 18), at=(0, -0.006, 0.176), turn=(-4, 0, 0))
    return shape.add(box((0.16, 0.09, 0.012), BLACK, bevel=0.005, top=0.9), at=(0, 0.125, 0.172), turn=(-16, 0, 0))


def helmet():
    shape = lathe([(0.146, 0), (0.146, 0.010), (0.128, 0.016), (0.122, 0.07), (0.086, 0.112), (0, 0.126)], YELLOW, 18).moved(at=(0, -0.002, 0.178), turn=(-4, 0, 0))
    return shape.add(box((0.15, 0.07, 0.012), YELLOW, bevel=0.005, top=0.9), at=(0, 0.142, 0.178), turn=(-10, 0, 0))


def woolly_hat(wool):
    rim = lathe([(0.124, 0), (0.134, 0.012), (0.134, 0.044), (0.124, 0.054)], wool, 16)
    top = lathe([(0.127, 0.045), (0.118, 0.092), (0.078, 0.132), (0, 0.146)], darker(wool), 16)
    return rim.add(top).add(ball(0.036, WHITE, 1), at=(0, 0, 0.165)).moved(at=(0, -0.010, 0.176), turn=(-9, 0, 0))


def chef_hat():
    return lathe([(0.116, 0), (0.116, 0.07), (0.150, 0.10), (0.158, 0.16), (0.11, 0.20), (0, 0.21)], WHITE, 16).moved(at=(0, -0.008, 0.195), turn=(-4, 0, 0))


def wizard_hat():
    brim = [(0.22, -0.005), (0.22, 0.008), (0.118, 0.016)]
    return lathe([*brim, (0.070, 0.16), (0.030, 0.28), (0, 0.34)], PLUM, 18).moved(at=(0, -0.010, 0.205), turn=(-8, 0, 0))


def beard(color):
    return ball(0.07, color, 2).moved(at=(0, 0.052, 0.062), scale=(1.12, 0.86, 0.72))


def upper_arm(look):
    thick = 0.055 * (0.5 + look.wide / 2)
    cloth = look.jacket or look.shirt
    if look.sleeves == "long":
        return limb(UPPER_ARM, [thick, thick * 0.92, thick * 0.80], cloth)
    return limb(UPPER_ARM, [thick * 0.84, thick * 0.80, thick * 0.72], look.skin).add(
        rings([(-0.135, thick * 1.04, thick * 1.04, 0), (-0.05, thick * 1.05, thick * 1.05, 0), (0.01, thick * 1.02, thick * 1.02, 0),
               (thick * 0.72, thick * 0.72, thick * 0.72, 0), (thick, thick * 0.28, thick * 0.28, 0)], cloth, 10))


def forearm(side, look):
    thick = 0.044 * (0.5 + look.wide / 2)
    is_long = look.sleeves == "long"
    shape = limb(FOREARM - 0.02, [thick, thick * 0.96, thick * 0.70], (look.jacket or look.shirt) if is_long else look.skin, sides=9)
    skin = look.gloves or look.wool or look.skin
    if look.gloves:
        shape.add(rings([(-FOREARM + 0.01, thick * 0.98, thick * 0.98, 0), (-0.11, thick * 1.22, thick * 1.22, 0)], look.gloves, 10))
    hand = ball(0.040, skin, 2).moved(at=(0, 0.006, -FOREARM - 0.045), scale=(0.62, 0.98, 1.22))
    hand.add(ball(0.030, skin, 1), at=(-side * 0.004, 0.014, -FOREARM - 0.098), scale=(0.62, 1.0, 1.12))  # the fingers
    hand.add(tube([(-side * 0.010, 0.026, -FOREARM - 0.022), (-side * 0.016, 0.048, -FOREARM - 0.062)], [0.014, 0.011], skin, 6))
    return shape.add(hand)


def thigh(side, look):
    thick = 0.080 * (0.4 + 0.6 * look.wide)
    if look.legs == "trousers":
        leg = limb(THIGH, [thick, thick * 0.95, thick * 0.70], look.trousers)
        if look.wool:  # half of the coat's end
            leg.add(rings([(-0.22, thick * 1.34, thick * 1.40, 0), (-0.10, thick * 1.24, thick * 1.34, 0), (0.0, thick * 1.12, thick * 1.22, 0),
                           (thick * 0.8, thick * 0.8, thick * 0.8, 0)], look.shirt, 12), at=(-side * 0.014, 0, 0))
        return leg
    bare = limb(THIGH, [thick * 0.55, thick * 0.86, thick * 0.66], look.skin)
    flare = 1.42 if look.legs == "skirt" else 1.08
    low = -THIGH * (0.93 if look.legs == "skirt" else 0.72)
    inward = -side * 0.016 if look.legs == "skirt" else 0  # its halves overlap
    return bare.add(rings([(low, thick * flare, thick * (flare + 0.1), 0), (-0.12, thick * (1 + flare) / 2, thick * 1.16, 0), (0.0, thick * 1.02, thick * 1.04, 0),
                           (thick * 0.7, thick * 0.72, thick * 0.72, 0), (thick * 0.96, thick * 0.28, thick * 0.28, 0)], look.trousers, 12), at=(inward, 0, 0))


def shin(look):
    thick = 0.056 * (0.5 + look.wide / 2)
    if look.legs == "trousers":
        shape = limb(SHIN - 0.045, [thick, thick * 1.02, thick * 0.92, thick * 0.92], look.trousers, -0.008)
    else:
        shape = limb(SHIN - 0.02, [thick * 0.92, thick * 0.98, thick * 0.66, thick * 0.58], look.skin, -0.010)
    return shape


def foot(look):
    """Around the ankle; the sole lies ANKLE below it."""
    def outline(grown, toe):
        points = [(0.036, -0.062), (0.040, 0.02), (0.047, 0.10), (0.036, toe - 0.02), (0, toe), (-0.036, toe - 0.02), (-0.045, 0.10), (-0.038, 0.02), (-0.036, -0.062), (0, -0.076)]
        return [(x * grown, y) for x, y in points]
    sole = darker(look.shoes, 0.55)
    shape = prism(outline(1.04, 0.186), 0.02, sole, bevel=0.004).moved(at=(0, 0, -ANKLE))
    upper = loft([[(x, y, -ANKLE + 0.018) for x, y in outline(1, 0.180)], [(x, y, -ANKLE + 0.050) for x, y in outline(0.97, 0.168)],
                  [(x * 0.84, min(y * 0.66, 0.085), 0.005) for x, y in outline(0.98, 0.15)],
                  [(x * 0.78, min(y * 0.50, 0.045), 0.035) for x, y in outline(0.98, 0.13)]], look.shoes)
    return shape.add(upper)


def person(look):
    """All parts: a shape, its joint, and the part that it hangs on."""
    lower = shin(look), foot(look)  # the same on both sides
    parts = {"Hips": (hips(look), (0, 0, HIPS), None), "Chest": (chest(look), (0, 0, WAIST), "Hips"), "Head": (head(look), (0, 0, NECK), "Chest")}
    for name, side in (("Left", -1), ("Right", 1)):
        parts |= {"Arm" + name: (upper_arm(look), (side * 0.172 * look.wide, -0.006, SHOULDERS), "Chest"),
                  "Forearm" + name: (forearm(side, look), (0, 0, -UPPER_ARM), "Arm" + name),
                  "Leg" + name: (thigh(side, look), (side * 0.085, 0, LEGS), "Hips"),
                  "Shin" + name: (lower[0], (0, 0, -THIGH), "Leg" + name), "Foot" + name: (lower[1], (0, 0, -SHIN), "Shin" + name)}
    return parts


# ---- the same from far away: one small figure for each moment of a step

STEPS, FAR_TRIANGLES = 6, 240


def figure(parts, pose):
    shape = Shape()
    for name, (part, _, _) in parts.items():
        def place(point, at=name):
            x, y, z = point.x, point.z, point.y  # the game's axes
            while at:
                x, y, z = movements.turned((x, y, z), pose.turns[at])
                jx, jz, jy = parts[at][1]
                if at == "Hips":
                    jx, jy, jz = pose.hips
                x, y, z, at = x + jx, y + jy, z + jz, parts[at][2]
            return Vector((x, z, y))
        shape.add(part.bent(place))
    return simplified(shape, FAR_TRIANGLES)


def simplified(shape, triangles):
    mesh = bpy.data.meshes.new("Fine")
    mesh.from_pydata(shape.points, [], [f.corners for f in shape.faces])
    surfaces = list(dict.fromkeys(f.surface for f in shape.faces))
    mesh.polygons.foreach_set("material_index", [surfaces.index(f.surface) for f in shape.faces])
    fine = bpy.data.objects.new("Fine", mesh)
    bpy.context.scene.collection.objects.link(fine)
    modifier = fine.modifiers.new("Fewer", "DECIMATE")
    modifier.ratio = triangles / sum(len(f.corners) - 2 for f in shape.faces)
    coarse = fine.evaluated_get(bpy.context.evaluated_depsgraph_get()).to_mesh()
    result = Shape([v.co.copy() for v in coarse.vertices], [Face(list(p.vertices), surfaces[p.material_index]) for p in coarse.polygons])
    bpy.data.objects.remove(fine)
    return result


def save(name, look):
    model = Model(reach=0.35, clearance=0.012, ground=False)
    parts = person(look)
    for part, (shape, _, _) in parts.items():
        model.part(part, shape, alone=True)
    model.part("FarStand", figure(parts, movements.stand(0)), alone=True).part("FarSit", figure(parts, movements.sit(0)), alone=True)
    for i in range(STEPS):
        model.part(f"FarWalk{i}", figure(parts, movements.walk(movements.STEP * i / STEPS)), alone=True)
    model.save("People/" + name)


PEOPLE = {
    "Anna": Look(CORAL, DENIM, FAIR, BLOND, "long", WHITE, sleeves="short", wide=0.92, bust=0.012),
    "Ben": Look(NAVY, BEIGE, TANNED, CHESTNUT, "quiff", WOOD_DARK, wide=1.04),
    "Carla": Look(YELLOW, DENIM, TANNED, JET, "bun", WHITE, "skirt", "short", wide=0.94, bust=0.016),
    "David": Look(WHITE, IRON, DARK, JET, "short", BLACK, wide=1.08, jacket=IRON),
    "Emma": Look(TEAL, NAVY, BROWN, JET, "curls", WHITE, wide=0.95, bust=0.014),
    "George": Look(MINT, BEIGE, FAIR, GREY, "bald", WOOD, "trousers", "short", wide=1.14, deep=1.16, belly=0.03, extra=(straw_hat,)),
    "Olga": Look(LILAC, NAVY, FAIR, GINGER, "tail", WHITE, "skirt", "long", wide=0.92, bust=0.012),
    "Paul": Look(ORANGE, DENIM, FAIR, GINGER, "short", BLUE, "shorts", "short", wide=0.94, head=1.3, extra=(cap,)),  # a boy
    "Greta": Look(ROSE, PLUM, FAIR, GREY, "bun", WOOD_DARK, "skirt", "long", wide=1.06, deep=1.12, belly=0.012, bust=0.016, extra=(glasses,)),
    "Viktor": Look(WHITE, NAVY, FAIR, GREY, "short", BLACK, wide=1.08, deep=1.08, belly=0.02, extra=(glasses, beard), jacket=NAVY),
    "Max": Look(GREEN, IRON, TANNED, CHESTNUT, "short", WHITE, wide=0.98, sleeves="short"),  # learns to drive
    "Hana": Look(WHITE, OLIVE, FAIR, JET, "tail", CORAL, sleeves="short", wide=0.90, bust=0.012),
    "Jonas": Look(OLIVE, DENIM, FAIR, BLOND, "quiff", WHITE, "shorts", "short", wide=1.02),
    "Kofi": Look(SKY, NAVY, DARK, JET, "short", WHITE, sleeves="short", wide=1.06),
    "Leila": Look(CORAL, BEIGE, TANNED, CHESTNUT, "long", WOOD, wide=0.94, bust=0.014),
    "Mia": Look(BLUE, ROSE, FAIR, BLOND, "tail", WHITE, "skirt", "short", wide=0.92, head=1.3),  # a girl
    "Nils": Look(BLUE, IRON, FAIR, GINGER, "short", WOOD_DARK, wide=1.04, extra=(beard,)),
    "Rosa": Look(DENIM, PLUM, BROWN, GREY, "curls", WOOD_DARK, wide=1.12, deep=1.14, belly=0.02, bust=0.018),
    "Samuel": Look(MINT, BEIGE, DARK, JET, "bald", WOOD_DARK, wide=1.05, jacket=DENIM, extra=(glasses,)),
    "Yara": Look(RED, IRON, BROWN, JET, "bun", BLACK, "skirt", "long", wide=0.93, bust=0.013),
    # They teach it, and look as in their portraits: tools/pictures/instructors.py.
    "Nora": Look(WHITE, IRON, FAIR, CHESTNUT, "long", WOOD_DARK, wide=0.94, bust=0.013, jacket=BLUE, tie=None),
    "Lea": Look(WHITE, NAVY, BROWN, JET, "bun", WHITE, wide=0.94, bust=0.013, jacket=GREEN, tie=None),
    "Ruth": Look(CREAM, IRON, FAIR, GREY, "short", WOOD_DARK, wide=1.02, deep=1.06, bust=0.016, jacket=paint("#8a5cd6"), tie=None, extra=(glasses,)),
    "Tom": Look(WHITE, DENIM, FAIR, paint("#d39a3a"), "short", WHITE, wide=1.04, jacket=RED, tie=None),
    "Amir": Look(SKY, IRON, BROWN, JET, "short", BLACK, wide=1.05, jacket=NAVY, tie=None, extra=(beard,)),
    "Otto": Look(WHITE, NAVY, FAIR, GREY, "bald", BLACK, wide=1.08, deep=1.1, belly=0.02, jacket=paint("#dc9206"), tie=None, extra=(glasses,)),
    "Chef": Look(WHITE, IRON, TANNED, JET, "short", BLACK, wide=1.10, deep=1.1, belly=0.02, jacket=WHITE, extra=(chef_hat,)),
    "Doctor": Look(MINT, BEIGE, BROWN, JET, "bun", WHITE, wide=0.96, bust=0.012, jacket=WHITE, extra=(glasses,)),
    "Policeman": Look(paint("#e4ee3c"), NAVY, TANNED, CHESTNUT, "short", BLACK, wide=1.06, extra=(peaked_cap,), gloves=WHITE),
    "RoadWorker": Look(paint("#ff6a1a"), NAVY, TANNED, CHESTNUT, "short", WOOD_DARK, wide=1.06, extra=(helmet,), gloves=paint("#eef25a")),
    "Wizard": Look(PLUM, PLUM, FAIR, GREY, "long", BLACK, "skirt", "long", wide=1.04, extra=(wizard_hat, beard)),
}

# Who wears what in the snow: coat, and wool. The game takes these models while snow lies.
IN_SNOW = {
    "Anna": (RED, CREAM), "Ben": (NAVY, ORANGE), "Carla": (PLUM, YELLOW), "David": (IRON, CORAL), "Emma": (TEAL, ROSE), "George": (OLIVE, RED),
    "Olga": (LILAC, NAVY), "Paul": (BLUE, YELLOW), "Greta": (PLUM, MINT), "Hana": (CORAL, TEAL), "Jonas": (ORANGE, NAVY), "Kofi": (DENIM, YELLOW),
    "Leila": (WOOD, CREAM), "Mia": (ROSE, RED), "Nils": (GREEN, BEIGE), "Rosa": (NAVY, CORAL), "Samuel": (BEIGE, BLUE), "Yara": (YELLOW, PLUM),
    "Max": (GREEN, WHITE), "Ruth": (paint("#8a5cd6"), CREAM), "Otto": (paint("#dc9206"), NAVY),
}


BOOTS = paint("#5b4232", "Rubber")  # on which no snow lies


def in_snow(look, coat, wool):
    """The cap lies close, and only glasses and beards stay on."""
    style = look.style if look.style in ("long", "bob", "tail", "bald") else "bob" if look.style == "curls" else "short"
    return look._replace(shirt=coat, wool=wool, style=style, shoes=BOOTS, legs="trousers", sleeves="long", jacket=None, wide=look.wide * 1.08,
                         trousers=IRON if look.trousers.color == coat.color else look.trousers,
                         deep=look.deep * 1.1, extra=tuple(more for more in look.extra if more in (glasses, beard)))


if __name__ == "__main__":
    for name, look in PEOPLE.items():
        if wanted(name):
            save(name, look)
        if name in IN_SNOW and wanted(name + "InSnow"):
            save(name + "InSnow", in_snow(look, *IN_SNOW[name]))
