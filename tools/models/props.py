"""What stands along the street. Lamps that shine are parts of their own, to be shown while they do."""
import os
import random
import sys
from math import cos, sin, tau

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from model import Model, wanted
from palette import *
from shapes import *


SHINE = {"Red": "LampRed", "Yellow": "LampAmber", "Green": "LampGreen", "Stop": "LampRed", "Walk": "LampGreen"}


def street_lamp():
    """Its arm reaches forward, over the road."""
    shape = lathe([(0.17, 0), (0.17, 0.5), (0.10, 0.62), (0.075, 3), (0.055, 6.3)], IRON, 8)
    shape.add(tube([(0, 0, 6.2), (0, 0.12, 6.75), (0, 0.6, 7.0), (0, 1.5, 7.08)], [0.055, 0.05, 0.045, 0.04], IRON, 6))
    shape.add(box((0.34, 0.85, 0.12), IRON, bevel=0.035, top=0.85), at=(0, 1.75, 7.03))
    shape.add(drawing([(rounded(0.26, 0.70, 0.04, 1), paint("#fff1d0", "NightLamp"))]).moved(turn=(180, 0, 0)), at=(0, 1.75, 7.025))
    return shape


def park_lamp():
    shape = lathe([(0.14, 0), (0.14, 0.25), (0.06, 0.4), (0.05, 2.9), (0.12, 3.0), (0.12, 3.08)], IRON, 8)
    shape.add(lathe([(0.10, 0), (0.17, 0.34)], paint("#fff1d0", "NightLamp"), 8), at=(0, 0, 3.08))
    return shape.add(lathe([(0.24, 0), (0.20, 0.07), (0, 0.20)], IRON, 8), at=(0, 0, 3.42))


def lamp_heads(heights, colors, size=0.13):
    """A case with dark lenses, looking forward, and the same lenses lit, by name."""
    low, high = min(heights) - 0.19, max(heights) + 0.19
    case = box((0.36, 0.22, high - low), BLACK, bevel=0.03).moved((0, 0, low))
    lit = {}
    for height, (name, color) in zip(heights, colors):
        face = lathe([(size, 0), (size * 0.8, 0.025), (0, 0.04)], paint(color, "Lamp"), 14).moved(turn=(-90, 0, 0))
        case.add(face.painted(darker(paint(color, "Lamp"), 0.38)), at=(0, 0.11, height))
        lit[name] = face.painted(paint(color, SHINE[name])).moved((0, 0.118, height))
        hood = loft([[(x, y, height + z) for x, z in circle(size * 1.12, 8, -10, 200)] for y in (0.10, 0.27)], BLACK, closed=False)
        case.add(hood).add(Shape(hood.points, [f._replace(corners=f.corners[::-1]) for f in hood.faces]))
    return case, lit


def traffic_light(arm=0.0):
    """Faces the traffic; with an arm it hangs over the lanes on the left of its pole as seen by the drivers."""
    colors = [("Red", "#ff3b30"), ("Yellow", "#ffb520"), ("Green", "#38d97a")]
    case, lit = lamp_heads([3.35, 3.0, 2.65], colors)
    pole = lathe([(0.15, 0), (0.15, 0.3), (0.075, 0.4), (0.065, 6.0 if arm else 3.6), (0, 6.02 if arm else 3.62)], IRON, 8)
    shape = Shape().add(pole, at=(0, -0.17, 0)).add(case)
    parts = {name: Shape().add(lens) for name, lens in lit.items()}
    if arm:
        shape.add(tube([(0, -0.17, 5.7), (arm * 0.5, -0.17, 5.9), (arm + 0.3, -0.17, 5.95)], [0.06, 0.05, 0.045], IRON, 6))
        shape.add(case, at=(arm, -0.02, 2.85))
        board = box((0.62, 0.03, 1.35), BLACK, bevel=0.01).add(drawing(frame_of(0.62, 1.35)).moved(turn=(90, 0, 180)), at=(0, 0.017, 0))
        shape.add(board, at=(arm, -0.06, 5.18))
        for name, lens in lit.items():
            parts[name].add(lens, at=(arm, -0.02, 2.85))
    return {"Pole": shape, **parts}


def frame_of(width, height, line=0.03):
    return [(rectangle(-width / 2, 0, width / 2, height), YELLOW), (rectangle(-width / 2 + line, line, width / 2 - line, height - line), None)]


def walk_light():
    case, lit = lamp_heads([2.55, 2.25], [("Stop", "#ff3b30"), ("Walk", "#38d97a")], 0.11)
    pole = lathe([(0.12, 0), (0.12, 0.25), (0.055, 0.33), (0.05, 2.85), (0, 2.86)], IRON, 8)
    shape = Shape().add(pole, at=(0, -0.15, 0)).add(case)
    return {"Pole": shape.add(box((0.12, 0.08, 0.2), YELLOW, bevel=0.02), at=(0, -0.07, 1.05)), **lit}


def bench():
    shape = Shape()
    for i in range(3):
        shape.add(box((1.7, 0.13, 0.045), WOOD, bevel=0.012), at=(0, -0.15 + i * 0.16, 0.43))
    for i in range(2):
        shape.add(box((1.7, 0.04, 0.14), WOOD, bevel=0.012), at=(0, -0.27 - i * 0.05, 0.60 + i * 0.18), turn=(12, 0, 0))
    for x in (-0.65, 0.65):
        shape.add(tube([(x, 0.2, 0), (x, 0.18, 0.42), (x, -0.2, 0.42), (x, -0.36, 0.92)], 0.022, IRON, 5))
        shape.add(tube([(x, -0.2, 0.42), (x, -0.26, 0)], 0.022, IRON, 5))
    return shape


def bin_():
    shape = lathe([(0.20, 0), (0.23, 0.75), (0.25, 0.76), (0.25, 0.82), (0.19, 0.82), (0.19, 0.6), (0, 0.6)],
                  [TEAL, IRON, IRON, IRON, BLACK, BLACK], 12)
    for i in range(6):
        a = tau * i / 6
        shape.add(box((0.02, 0.06, 0.6), darker(TEAL)), at=(0.222 * cos(a), 0.222 * sin(a), 0.06), turn=i * 60)
    return shape


def hydrant():
    shape = lathe([(0.17, 0), (0.17, 0.06), (0.11, 0.08), (0.11, 0.5), (0.14, 0.52), (0.14, 0.57), (0.11, 0.60), (0.05, 0.70), (0.04, 0.75), (0, 0.76)],
                  RED, 10)
    for turn in (0, 90, -90):
        shape.add(cylinder(0.06, 0.17, RED, 8).add(cylinder(0.072, 0.03, YELLOW, 8), at=(0, 0, 0.15)).moved(turn=(-90, 0, 0)),
                  at=(0, 0, 0.40), turn=turn)
    return shape


def bus_stop():
    """Open towards the road ahead."""
    shape = box((4.2, 1.7, 0.12), TEAL, bevel=0.04).moved((0, 0.05, 2.45))
    for x in (-1.95, 1.95):
        for y in (-0.65, 0.45):
            shape.add(box((0.08, 0.08, 2.45), IRON), at=(x, y, 0))
        shape.add(box((0.03, 1.0, 1.75), GLASS), at=(x, -0.1, 0.35))
    shape.add(box((3.8, 0.03, 1.75), GLASS), at=(0, -0.65, 0.35)).add(box((2.6, 0.36, 0.06), WOOD, bevel=0.015), at=(-0.4, -0.4, 0.45))
    for x in (-1.5, 0.7):
        shape.add(box((0.06, 0.3, 0.45), IRON), at=(x, -0.4, 0))
    poster = drawing([(rectangle(-0.55, 0, 0.55, 1.5), paint("#ffb54a", "NightSign")), (shifted(circle(0.36, 18), 0, 0.9), paint("#fff3dc", "NightSign")),
                      (rectangle(-0.4, 0.15, 0.4, 0.27), paint("#c8553d", "NightSign"))]).moved(turn=(90, 0, 180)).flat()
    shape.add(box((1.2, 0.1, 1.62), IRON, bevel=0.02), at=(1.35, -0.52, 0.40)).add(poster, at=(1.35, -0.465, 0.46))
    return shape.add(signboard("BUS"), at=(0, 0.88, 2.46))


def signboard(text):
    board = box((0.9, 0.05, 0.34), BLUE, bevel=0.015)
    return board.add(lettering(text, 0.19, paint("#ffffff", "NightSign")), at=(0, 0.03, 0.075))


def bollard():
    return lathe([(0.09, 0), (0.085, 0.62), (0.088, 0.63), (0.088, 0.75), (0.08, 0.77), (0.08, 0.85), (0.05, 0.92), (0, 0.93)],
                 [IRON, IRON, YELLOW, YELLOW, IRON, IRON, IRON], 10)


def cone():
    shape = box((0.42, 0.42, 0.04), ORANGE, bevel=0.012)
    return shape.add(lathe([(0.155, 0), (0.118, 0.2), (0.085, 0.38), (0.06, 0.52), (0.03, 0.68), (0, 0.69)],
                           [ORANGE, WHITE, ORANGE, WHITE, ORANGE], 12), at=(0, 0, 0.04))


def stripes(width, height, count, colors=(RED, WHITE), slant=0.5):
    """A striped board, facing forward."""
    layers = [(rectangle(-width / 2, 0, width / 2, height), colors[1])]
    step = width / count
    for i in range(-1, count + 1, 2):
        x = -width / 2 + i * step
        corners = [(x, 0), (x + step, 0), (x + step + slant * height, height), (x + slant * height, height)]
        corners = [(min(width / 2, max(-width / 2, px)), py) for px, py in corners]
        if area(corners) > 0.001:
            layers.append((corners, colors[0]))
    return drawing(layers).moved(turn=(90, 0, 180)).flat()


def barrier():
    shape = Shape()
    for z in (0.78, 0.46):
        shape.add(box((2.0, 0.04, 0.20), WHITE, bevel=0.008), at=(0, 0, z)).add(stripes(1.97, 0.18, 8), at=(0, 0.0215, z + 0.01))
        shape.add(stripes(1.97, 0.18, 8), at=(0, -0.0215, z + 0.01), turn=180)
    for x in (-0.85, 0.85):
        shape.add(box((0.06, 0.05, 1.0), IRON), at=(x, 0, 0)).add(box((0.09, 0.65, 0.06), IRON, bevel=0.012), at=(x, 0, 0))
        shape.add(cylinder(0.07, 0.14, paint("#ffb020", "NightLamp"), 10, bevel=0.02), at=(x, 0, 1.0))
    return shape


def concrete_barrier():
    side = [(-0.32, 0), (0.32, 0), (0.32, 0.08), (0.17, 0.30), (0.10, 0.85), (-0.10, 0.85), (-0.17, 0.30), (-0.32, 0.08)]
    return loft([[(x, y, z) for y, z in side] for x in (-1.5, 1.5)], CONCRETE).bevelled(0.02)


def fence():
    """2.5 m long."""
    shape = Shape()
    for z in (0.28, 0.78):
        shape.add(box((2.5, 0.035, 0.08), WHITE), at=(0, -0.03, z))
    for i in range(10):
        x = -1.125 + i * 0.25
        shape.add(prism([(-0.06, 0), (0.06, 0), (0.06, 0.95), (0, 1.04), (-0.06, 0.95)], 0.03, WHITE).moved(turn=(90, 0, 0)), at=(x, 0.015, 0.06))
    return shape.add(box((0.09, 0.09, 1.12), WHITE), at=(-1.25, 0, 0))


def railing():
    """2.5 m long, along pavements."""
    shape = tube([(-1.25, 0, 0), (-1.25, 0, 1.0), (1.25, 0, 1.0)], 0.028, TEAL, 6).add(tube([(-1.25, 0, 0.25), (1.25, 0, 0.25)], 0.02, TEAL, 5))
    for i in range(1, 10):
        shape.add(tube([(0, 0, 0.25), (0, 0, 1.0)], 0.011, TEAL, 4, caps=False), at=(-1.25 + i * 0.25, 0, 0))
    return shape


def fountain():
    shape = lathe([(3.1, 0), (3.1, 0.45), (3.2, 0.47), (3.2, 0.58), (2.8, 0.58), (2.8, 0.35), (0, 0.35)],
                  [STONE] * 5 + [WATER], 20)
    shape.add(lathe([(0.5, 0), (0.3, 0.2), (0.25, 0.9), (1.2, 1.15), (1.3, 1.28), (1.15, 1.28), (1.0, 1.2), (0, 1.2)],
                    [STONE] * 6 + [WATER], 14), at=(0, 0, 0.3))
    shape.add(lathe([(0.16, 0), (0.12, 0.6), (0.55, 0.74), (0.58, 0.82), (0.5, 0.82), (0, 0.78)], [STONE] * 4 + [WATER], 12), at=(0, 0, 1.45))
    foam = paint("#d8f2f7", "Pane")
    for i in range(8):
        a = tau * i / 8
        shape.add(tube([(0, 0, 2.3), (0.5 * cos(a), 0.5 * sin(a), 2.75), (0.95 * cos(a), 0.95 * sin(a), 2.2), (1.1 * cos(a), 1.1 * sin(a), 1.52)],
                       [0.03, 0.04, 0.05, 0.06], foam, 4, caps=False))
    return shape


def billboard():
    """An advert for the driving school."""
    shape = Shape()
    for x in (-1.8, 1.8):
        shape.add(box((0.2, 0.2, 3.2), IRON), at=(x, -0.15, 0))
    shape.add(box((6.2, 0.25, 3.2), IRON, bevel=0.04), at=(0, 0, 2.9))
    def ink(color):
        return paint(color, "NightSign")
    road = [(-1.1, 0), (1.1, 0), (0.16, 1.75), (-0.16, 1.75)]
    picture = [(rectangle(-3, 0, 3, 3), ink("#ffcf5c")), (shifted(circle(0.75, 24), 0, 1.75), ink("#fff3d6")),
               (rectangle(-3, 0, 3, 1.75), ink("#7fc08a")), ([(-3, 1.2), (-1.9, 2.15), (-0.9, 1.5), (0, 1.2)], ink("#58a06d")),
               ([(3, 1.2), (2.1, 2.3), (1.0, 1.6), (0, 1.2)], ink("#58a06d")), (road, ink("#4b5061"))]
    for y0, y1, w in ((0.1, 0.5, 0.09), (0.72, 1.0, 0.06), (1.15, 1.35, 0.04)):
        picture.append(([(-w, y0), (w, y0), (w * 0.7, y1), (-w * 0.7, y1)], ink("#ffffff")))
    shape.add(drawing(picture).moved(turn=(90, 0, 180)).flat(), at=(0, 0.127, 3.0))
    return shape.add(lettering("LEARN TO DRIVE!", 0.42, ink("#c0392b")), at=(0, 0.135, 5.32))


def mail_box():
    shape = box((0.5, 0.45, 0.95), YELLOW, bevel=0.04).moved((0, 0, 0.25))
    shape.add(cylinder(0.225, 0.5, YELLOW, 14).moved((-0.25, 0, 0), (0, 90, 0)), at=(0, 0, 1.18))
    for x in (-0.18, 0.18):
        shape.add(box((0.06, 0.35, 0.26), IRON), at=(x, 0, 0))
    return shape.add(box((0.34, 0.02, 0.05), BLACK), at=(0, 0.228, 1.05)).add(box((0.26, 0.02, 0.16), WHITE), at=(0, 0.228, 0.72))


def speed_camera():
    shape = lathe([(0.10, 0), (0.07, 0.1), (0.07, 2.5)], GALVANISED, 8)
    shape.add(box((0.42, 0.55, 0.55), YELLOW, bevel=0.04), at=(0, 0.05, 2.45))
    for z, r in ((2.84, 0.09), (2.62, 0.07)):
        shape.add(cylinder(r, 0.05, BLACK, 12).moved(turn=(-90, 0, 0)), at=(0, 0.32, z))
        shape.add(cylinder(r * 0.75, 0.055, PANE, 12).moved(turn=(-90, 0, 0)), at=(0, 0.32, z))
    return shape


def parking_meter():
    shape = lathe([(0.05, 0), (0.035, 0.05), (0.035, 1.05)], IRON, 8).add(box((0.2, 0.14, 0.3), BLUE, bevel=0.04, segments=2), at=(0, 0, 1.0))
    return shape.add(box((0.12, 0.02, 0.09), PANE), at=(0, 0.066, 1.15))


def chair(color):
    """Looks forward."""
    shape = box((0.42, 0.42, 0.04), color, bevel=0.012).moved((0, 0, 0.43))
    shape.add(box((0.42, 0.035, 0.3), color, bevel=0.012), at=(0, -0.21, 0.58), turn=(8, 0, 0))
    for x in (-0.18, 0.18):
        shape.add(tube([(x, 0.18, 0), (x, 0.17, 0.43)], 0.016, IRON, 5)).add(tube([(x, -0.2, 0), (x, -0.18, 0.45), (x, -0.235, 0.85)], 0.016, IRON, 5))
    return shape


def cafe_table(colors=(CORAL, WHITE)):
    """With two chairs; the parasol is a part of its own, for tables that stand under an awning."""
    table = lathe([(0.22, 0), (0.22, 0.03), (0.03, 0.05), (0.03, 0.71), (0.36, 0.72), (0.36, 0.75), (0, 0.75)],
                  [IRON] * 4 + [WHITE] * 2, 14)
    parasol = cylinder(0.022, 1.75, WHITE, 6).moved((0, 0, 0.75))
    edge = [(x, y, z) for z in (2.12, 1.96) for x, y in circle(1.3, 8)]
    cloth = Shape([(0, 0, 2.55), *edge])
    for i in range(8):
        j = (i + 1) % 8
        for corners in ([0, 1 + i, 1 + j], [9 + i, 9 + j, 1 + j, 1 + i]):
            cloth.faces += [Face(corners, colors[i % 2]), Face(corners[::-1], darker(colors[i % 2]))]
    for side in (-1, 1):
        table.add(chair(TEAL), at=(side * 0.72, 0.05, 0), turn=side * 90 + 12)
    return {"Table": table, "Parasol": parasol.add(cloth.flat())}


def umbrella():
    """Open, its handle at the origin. The cloth is "Paint", so that each can have its own colour."""
    shape = cylinder(0.012, 0.98, IRON, 5)
    cloth_paint = paint("#ffffff", "Paint")
    edge = [(x, y, 0.72) for x, y in circle(0.56, 8)]
    ring = [(x, y, 0.89) for x, y in circle(0.32, 8)]
    cloth = Shape([(0, 0, 0.95), *ring, *edge])
    for i in range(8):
        j = (i + 1) % 8
        for corners in ([0, 1 + i, 1 + j], [9 + i, 9 + j, 1 + j, 1 + i]):
            cloth.faces += [Face(corners, cloth_paint), Face(corners[::-1], darker(cloth_paint))]
    return shape.add(cloth.flat())


def bicycle(color=TEAL):
    """On its stand, its front wheel ahead."""
    back, front, pedals, seat, head = (0, -0.52, 0.34), (0, 0.53, 0.34), (0, -0.08, 0.29), (0, -0.22, 0.82), (0, 0.36, 0.86)
    shape = Shape()
    for hub in (back, front):
        wheel = tube([(0, 0.32 * sin(tau * i / 16), 0.32 * cos(tau * i / 16)) for i in range(17)], 0.02, RUBBER, 5, caps=False)
        for i in range(4):
            a = tau * i / 8
            wheel.add(tube([(0, 0.31 * sin(a), 0.31 * cos(a)), (0, -0.31 * sin(a), -0.31 * cos(a))], 0.005, STEEL, 3, caps=False))
        shape.add(wheel, at=hub)
    for a, b in ((back, pedals), (back, seat), (pedals, seat), (pedals, head), (seat, head), (head, front)):
        shape.add(tube([a, b], 0.018, color, 5))
    shape.add(tube([head, (0, 0.32, 1.02), (0, 0.34, 1.04)], 0.014, STEEL, 5)).add(tube([(-0.27, 0.22, 1.03), (0, 0.34, 1.04), (0.27, 0.22, 1.03)], 0.014, IRON, 5))
    shape.add(tube([seat, (0, -0.25, 0.93)], 0.014, STEEL, 5)).add(box((0.15, 0.25, 0.05), WOOD_DARK, bevel=0.02, top=0.8), at=(0, -0.25, 0.92))
    shape.add(tube([(-0.15, -0.08, 0.2), (0.15, -0.08, 0.38)], 0.012, IRON, 4)).add(tube([pedals, (-0.2, -0.15, 0)], 0.01, STEEL, 4))
    basket = box((0.32, 0.24, 0.2), WOOD, top=1.15).add(box((0.28, 0.2, 0.02), WOOD_DARK), at=(0, 0, 0.19))
    return shape.add(basket, at=(0, 0.52, 0.82))


def menu_board():
    """Stands before a shop, to be read from both sides."""
    shape = Shape()
    words = [(rectangle(-0.2, 0.64, 0.2, 0.70), WHITE), (rectangle(-0.15, 0.50, 0.15, 0.53), CREAM), (rectangle(-0.18, 0.40, 0.18, 0.43), CREAM),
             (rectangle(-0.12, 0.30, 0.12, 0.33), YELLOW)]
    side = box((0.6, 0.03, 0.95), WOOD, bevel=0.008)
    side.add(drawing([(rectangle(-0.25, 0.12, 0.25, 0.88), BLACK), *words]).moved(turn=(90, 0, 180)).flat(), at=(0, 0.0165, 0))
    for turn in (0, 180):
        shape.add(side.moved((0, 0.2, 0), (12, 0, 0)), turn=turn)
    return shape


def market_stall(cloth=(RED, WHITE), goods=(RED, ORANGE, GREEN, YELLOW)):
    """Sells forward. Its goods lie in boxes that lean towards the customers."""
    shape = Shape()
    for x in (-1.4, 1.4):
        for y, height in ((-0.85, 2.6), (0.85, 2.25)):
            shape.add(box((0.07, 0.07, height), WOOD), at=(x, y, 0))
    shape.add(box((2.9, 0.9, 0.07), WOOD, bevel=0.015), at=(0, 0.4, 0.78)).add(box((2.8, 0.04, 0.74), cloth[0], bevel=0.01), at=(0, 0.8, 0.04))
    for i in range(8):
        x0, x1 = -1.6 + i * 0.4, -1.2 + i * 0.4
        rim = [(x0, -1.0, 2.62), (x1, -1.0, 2.62), (x1, 1.15, 2.24), (x0, 1.15, 2.24), (x1, 1.18, 2.02), (x0, 1.18, 2.02)]
        band = Shape(rim, [Face([0, 1, 2, 3], cloth[i % 2]), Face([3, 2, 4, 5], cloth[i % 2])])
        shape.add(band.flat()).add(band.flat().inside_out(0.02))
    for i, ware in enumerate(goods):
        crate = box((0.6, 0.62, 0.16), WOOD_DARK, top=1.06)
        for k in range(12):
            crate.add(ball(0.085, ware if (k + i) % 4 else darker(ware), 1), at=(-0.2 + (k % 4) * 0.135, -0.18 + k // 4 * 0.18, 0.17))
        shape.add(crate, at=(-1.05 + i * 0.7, 0.42, 0.87), turn=(-14, 0, 0))
    shape.add(box((0.5, 0.4, 0.3), WOOD, top=1.05), at=(-1.75, 0.5, 0), turn=12)
    return shape.add(box((0.55, 0.4, 0.28), WOOD_DARK, top=1.05), at=(-1.72, 0.5, 0.3), turn=-6)


def lattice(length, width, surface, step):
    """A mast of four bars with crossed ones between them, upwards."""
    half = width / 2
    corners = [(half, half), (-half, half), (-half, -half), (half, -half)]
    shape = Shape()
    for x, y in corners:
        shape.add(box((0.14, 0.14, length), surface), at=(x, y, 0))
    for i in range(int(length / step)):
        for k in range(4):
            a, b = corners[k], corners[(k + 1) % 4]
            a, b = (a, b) if (i + k) % 2 else (b, a)
            shape.add(tube([(*a, i * step), (*b, (i + 1) * step)], 0.05, surface, 4, caps=False))
    return shape


def crane():
    """Stands on a building site and can be seen from the whole city. Its arm reaches forward."""
    shape = box((4.4, 4.4, 0.5), CONCRETE, bevel=0.05).add(lattice(42, 1.7, YELLOW, 2.1), at=(0, 0, 0.5))
    shape.add(box((2.1, 2.1, 0.5), IRON, bevel=0.05), at=(0, 0, 42.4))
    shape.add(lattice(34, 1.2, YELLOW, 1.7).moved(turn=(-90, 0, 0)), at=(0, 0.9, 43.7)).add(lattice(11, 1.2, YELLOW, 1.83).moved(turn=(90, 0, 0)), at=(0, -0.9, 43.7))
    shape.add(box((1.7, 2.6, 2.2), CONCRETE, bevel=0.05), at=(0, -10.6, 41.8)).add(lattice(6.3, 1.1, YELLOW, 1.575), at=(0, 0, 43))
    for y, z in ((25, 44.3), (-11, 44.3)):
        shape.add(tube([(0, 0, 49.3), (0, y, z)], 0.05, IRON, 4, caps=False))
    cabin = box((1.3, 1.7, 1.9), WHITE, bevel=0.08).add(box((1.34, 1.1, 0.9), PANE), at=(0, 0.34, 0.75))
    shape.add(cabin, at=(1.6, 0.6, 42.2)).add(box((0.9, 1.1, 0.35), IRON), at=(0, 23, 42.7))
    shape.add(tube([(0, 23, 42.7), (0, 23, 19)], 0.035, IRON, 4, caps=False)).add(box((0.4, 0.5, 0.8), RED, bevel=0.08), at=(0, 23, 18.3))
    for x in (-1.6, 1.6):
        shape.add(tube([(0, 23, 18.3), (x, 23, 16.8)], 0.02, IRON, 4, caps=False))
    shape.add(box((4.6, 1.2, 0.35), CONCRETE, bevel=0.02), at=(0, 23, 16.4))
    return shape.add(cylinder(0.16, 0.3, paint("#ff3b30", "LampRed"), 8), at=(0, 0, 49.3))


def house_shell():
    """Two storeys are cast, the columns of the third stand, and scaffolding goes round the front."""
    shape = box((17, 12, 0.3), CONCRETE)
    columns = [(x, y) for x in (-8, -2.7, 2.7, 8) for y in (-5.5, 0, 5.5)]
    for floor in range(3):
        for x, y in columns:
            shape.add(box((0.45, 0.45, 3.0 if floor < 2 else 1.6 + (x * y) % 1.3), CONCRETE), at=(x, y, 0.3 + floor * 3.3))
        if floor < 2:
            shape.add(box((17, 12, 0.3), CONCRETE), at=(0, 0, 3.3 + floor * 3.3))
    shape.add(box((0.3, 11, 3.0), BRICK), at=(-8, 0, 0.3)).add(box((10.2, 0.3, 3.0), BRICK), at=(-2.9, -5.5, 0.3)).add(box((0.3, 5.0, 3.0), BRICK), at=(-8, -2.9, 3.6))
    for x in range(7):
        for y in (6.5, 7.4):
            shape.add(box((0.06, 0.06, 8.4), STEEL), at=(-8.7 + x * 2.9, y, 0))
    for z in (2.2, 4.4, 6.6):
        shape.add(box((17.6, 0.95, 0.06), WOOD), at=(0, 6.95, z)).add(box((17.6, 0.05, 0.05), STEEL), at=(0, 7.4, z + 1.0))
    for i in range(6):
        shape.add(tube([(-8.7 + i * 2.9, 7.4, 0 if i % 2 else 6.6), (-5.8 + i * 2.9, 7.4, 6.6 if i % 2 else 0)], 0.025, STEEL, 4, caps=False))
    return shape


def sand_heap():
    shape = lathe([(2.4, 0), (1.9, 0.55), (1.1, 1.15), (0.4, 1.5), (0, 1.55)], paint("#e2c27e"), 11)
    for i, point in enumerate(shape.points):
        point.xy *= 1 + 0.09 * sin(i * 2.3)
    return shape.add(box((1.2, 0.9, 0.75), WOOD), at=(3.1, 0.6, 0), turn=15).add(box((1.1, 0.9, 0.7), BRICK), at=(3.0, -0.9, 0), turn=-8)


def sandbags(rows, length, chance, depth=1):
    """Laid like bricks, the upper rows narrower."""
    jute = [paint(c) for c in ("#d8bd8a", "#cdb07a", "#e0c898", "#c6a872")]
    shape = Shape()
    for row in range(rows):
        count = int(length / 0.62) - row % 2
        for line in range(max(depth - row // 2, 1)):
            for i in range(count):
                bag = box((0.64, 0.40, 0.21), chance.choice(jute), bevel=0.08)
                at = ((i - (count - 1) / 2) * 0.62 + chance.uniform(-0.03, 0.03), (line - (max(depth - row // 2, 1) - 1) / 2) * 0.37 + chance.uniform(-0.03, 0.03), row * 0.18)
                shape.add(bag, at=at, turn=chance.uniform(-7, 7))
    return shape


def sandbag_wall():
    return sandbags(5, 7.4, random.Random(3), depth=2)


def sandbag_load():
    """For a tipper's open body. Around the lorry's middle."""
    chance = random.Random(8)
    shape = Shape()
    for y in (0.1, -0.72, -1.54, -2.36, -3.18):
        shape.add(sandbags(6, 2.3, chance, depth=2), at=(0, y, 1.9))
    return shape


def bunting(length=13.0, height=3.7):
    """Little flags on a line between two poles, for a feast."""
    shape = Shape()
    for x in (-length / 2, length / 2):
        shape.add(tube([(x, 0, 0), (x, 0, height)], 0.045, WHITE, 8)).add(ball(0.09, YELLOW, 1), at=(x, 0, height))
    sag = lambda x: height - 0.08 - 0.55 * (1 - (2 * x / length) ** 2)
    line = [length * (i / 20 - 0.5) for i in range(21)]
    shape.add(tube([(x, 0, sag(x)) for x in line], 0.012, WHITE, 4))
    for i, x in enumerate(line[1:-1]):
        flag = Shape([(x - 0.2, 0, sag(x)), (x + 0.2, 0, sag(x)), (x, 0.04, sag(x) - 0.48)],
                     [Face([0, 1, 2], (RED, YELLOW, BLUE, WHITE, GREEN, ORANGE)[i % 6])])
        shape.add(flag).add(Shape(flag.points, [flag.faces[0]._replace(corners=[2, 1, 0])]), at=(0, 0.004, 0))
    return shape


def hay_load():
    """Bales for a tipper's open body, as high as a house. Around the lorry's middle."""
    chance = random.Random(6)
    hay = [paint(c) for c in ("#e3bd5c", "#d9ae4a", "#ecca70", "#cfa244")]
    shape = Shape()
    for layer, (rows, start) in enumerate(((4, 0.12), (4, 0.12), (4, 0.12), (3, -0.45), (2, -1.05))):
        for row in range(rows):
            for side in (-1, 1):
                at = (side * 0.625 + chance.uniform(-0.04, 0.04), start - row * 1.18 + chance.uniform(-0.03, 0.03), 1.95 + layer * 0.56)
                bale = box((1.22, 1.14, 0.57), chance.choice(hay), bevel=0.07)
                for x in (-0.32, 0.32):
                    bale.add(box((0.03, 1.17, 0.595), WOOD_DARK, bevel=0.01), at=(x, 0, -0.012))
                for _ in range(7):  # stalks
                    x, z = chance.uniform(-0.5, 0.5), chance.uniform(0.1, 0.5)
                    out = side * 0.60
                    bale.add(tube([(out, x, z), (out + side * 0.13, x + chance.uniform(-0.1, 0.1), z - 0.05)], 0.012, hay[2], 3, caps=False))
                shape.add(bale, at=at, turn=chance.uniform(-2.5, 2.5))
    return shape


def furniture_load():
    """A whole flat for a tipper's open body, and its armchair on top. Around the lorry's middle."""
    cardboard, darkwood = paint("#c99a62"), paint("#8a5a3a")
    shape = Shape()
    for x, y, width, length, height in ((-0.62, 0.1, 1.1, 1.1, 0.9), (0.6, 0.15, 1.15, 1.0, 0.75), (-0.6, -3.3, 1.15, 1.2, 0.8), (0.62, -3.35, 1.1, 1.1, 1.0)):
        shape.add(box((width, length, height), cardboard, bevel=0.03), at=(x, y, 1.95)).add(box((0.09, length + 0.01, height + 0.01), SAND), at=(x, y, 1.945))
    for side in (-1, 1):  # a wardrobe, upright
        shape.add(box((0.98, 0.7, 2.3), darkwood if side < 0 else WOOD, bevel=0.03), at=(side * 0.55, -1.1, 1.95))
        shape.add(ball(0.05, YELLOW), at=(side * 0.16, -1.48, 3.1))
    shape.add(box((2.2, 1.05, 0.4), CORAL, bevel=0.1, segments=2), at=(0, -2.2, 1.95)).add(box((2.2, 0.3, 0.95), CORAL, bevel=0.1, segments=2), at=(0, -1.72, 1.95))
    for x in (-1.0, 1.0):
        shape.add(box((0.26, 1.05, 0.65), CORAL, bevel=0.09, segments=2), at=(x, -2.2, 1.95))
    for i, surface in enumerate((WHITE, SKY)):  # mattresses
        shape.add(box((2.1, 3.0, 0.24), surface, bevel=0.07, segments=2), at=(0.04 - 0.08 * i, -1.9, 4.27 + i * 0.25), turn=2 - 5 * i)
    for x, y in ((-0.9, -3.2), (0.9, -3.2)):  # what the mattresses rest on at the back
        shape.add(box((0.1, 0.1, 1.6), darkwood), at=(x, y, 2.7))
    chair = box((0.95, 0.9, 0.45), TEAL, bevel=0.1, segments=2).add(box((0.95, 0.25, 1.05), TEAL, bevel=0.1, segments=2), at=(0, 0.38, 0))
    for x in (-0.45, 0.45):
        chair.add(box((0.2, 0.85, 0.7), TEAL, bevel=0.08, segments=2), at=(x, 0, 0))
    shape.add(chair, at=(-0.3, -2.5, 4.77), turn=12)
    shape.add(lathe([(0.2, 0), (0.27, 0.4), (0, 0.36)], BRICK, 10), at=(0.65, -1.5, 4.77))
    for i in range(7):
        a = tau * i / 7
        shape.add(tube([(0.65, -1.5, 5.1), (0.65 + 0.2 * cos(a), -1.5 + 0.2 * sin(a), 5.6), (0.65 + 0.5 * cos(a), -1.5 + 0.5 * sin(a), 5.65)], [0.05, 0.09, 0.01], GREEN, 4))
    return shape


def swings():
    """Two of them, to swing forward."""
    shape = tube([(-2.1, 0, 2.3), (2.1, 0, 2.3)], 0.055, RED, 8)
    for x in (-2.0, 2.0):
        shape.add(tube([(x, -0.9, 0), (x, 0, 2.3), (x, 0.9, 0)], 0.05, YELLOW, 6))
    for x, y in ((-0.9, 0.35), (0.9, 0)):
        for side in (-0.22, 0.22):
            shape.add(tube([(x + side, 0, 2.3), (x + side, y, 0.5)], 0.012, IRON, 4, caps=False))
        shape.add(box((0.52, 0.2, 0.04), BLUE, bevel=0.012), at=(x, y, 0.47))
    return shape


def slide():
    """One slides down forward."""
    shape = Shape()
    for x in (-0.45, 0.45):
        for y in (-1.0, -0.2):
            shape.add(box((0.09, 0.09, 2.7), WOOD), at=(x, y, 0))
    shape.add(box((1.1, 1.0, 0.08), WOOD), at=(0, -0.6, 1.5))
    roof = prism([(-0.75, 0), (0.75, 0), (0, 0.6)], 1.2, RED).moved((0, 0.6, 0), (90, 0, 0))
    shape.add(roof, at=(0, -0.6, 2.7))
    path = [(-0.2, 1.5), (0.3, 1.35), (1.6, 0.55), (2.2, 0.3), (2.7, 0.28)]
    for x0, x1, z in ((-0.3, 0.3, 0), (-0.36, -0.3, 0.2), (0.3, 0.36, 0.2)):
        rings = [[(x0, y, h - 0.04), (x1, y, h - 0.04), (x1, y, h + z + 0.02), (x0, y, h + z + 0.02)] for y, h in path]
        shape.add(loft(rings, TEAL if z else SKY))
    for i in range(5):
        shape.add(box((0.8, 0.05, 0.05), WOOD_DARK), at=(0, -1.42 + i * 0.08, 0.25 + i * 0.28))
    for x in (-0.42, 0.42):
        shape.add(tube([(x, -1.5, 0), (x, -1.05, 1.6)], 0.035, WOOD, 5))
    return shape


def boat():
    """An excursion boat. It floats: its origin is the water."""
    def ring(y, width, keel, top):
        return [(-width, y, top), (-width * 0.72, y, keel), (width * 0.72, y, keel), (width, y, top)]
    hull = [ring(-7, 1.7, -0.4, 1.0), ring(-3, 2.1, -0.5, 0.9), ring(3, 2.1, -0.5, 0.95), ring(6, 1.3, -0.4, 1.2), ring(7.8, 0.12, 0.2, 1.5)]
    shape = loft(hull, NAVY).add(box((3.6, 11.6, 0.06), WOOD), at=(0, -1.0, 0.86))
    shape.add(box((3.0, 7.6, 1.5), WHITE, bevel=0.08), at=(0, -1.6, 0.9)).add(box((3.06, 6.9, 0.7), PANE), at=(0, -1.6, 1.45))
    shape.add(box((3.4, 8.4, 0.1), CORAL, bevel=0.03), at=(0, -1.6, 2.4)).add(box((1.7, 1.5, 1.3), WHITE, bevel=0.08), at=(0, 1.6, 2.3))
    shape.add(box((1.75, 1.1, 0.55), PANE), at=(0, 1.85, 2.8)).add(box((1.95, 1.8, 0.08), CORAL), at=(0, 1.6, 3.6))
    shape.add(tube([(0, 6.9, 1.3), (0, 6.9, 3.0)], 0.03, WHITE, 5))
    for x in (-1.5, 1.5):
        shape.add(tube([(x, 3.2, 1.0), (x, 3.2, 1.8), (x * 0.75, 5.9, 2.0)], 0.025, WHITE, 5))
    return shape


def rowing_boat(color=TEAL):
    def ring(y, w, lift):
        top, inside, floor = 0.38 + lift, max(w - 0.05, 0.01), 0.04 + lift / 2
        return [(-w, y, top), (-w * 0.6, y, -0.08), (w * 0.6, y, -0.08), (w, y, top),
                (inside, y, top), (inside * 0.6, y, floor), (-inside * 0.6, y, floor), (-inside, y, top)]
    shape = loft([ring(*r) for r in ((-1.6, 0.5, 0.04), (-0.6, 0.68, 0), (0.6, 0.64, 0.02), (1.5, 0.3, 0.1), (1.9, 0.06, 0.18))], color)
    for y in (-0.9, 0.2):
        shape.add(box((1.0, 0.24, 0.04), WOOD), at=(0, y, 0.24))
    return shape.add(tube([(-0.5, -0.7, 0.42), (0.3, 1.3, 0.40)], 0.025, WOOD, 5))


def statue():
    """The first driving instructor, with a steering wheel."""
    bronze = paint("#6f8f7d")
    shape = box((1.5, 1.5, 0.35), STONE, bevel=0.03).add(box((1.05, 1.05, 1.5), STONE, bevel=0.04, top=0.92), at=(0, 0, 0.35))
    for x in (-0.13, 0.13):
        shape.add(tube([(x, 0, 1.85), (x, 0.02, 2.75)], [0.11, 0.12], bronze, 8))
    shape.add(box((0.56, 0.34, 0.8), bronze, bevel=0.1, top=1.12, segments=2), at=(0, 0, 2.65)).add(ball(0.19, bronze, 2), at=(0, 0.02, 3.72))
    shape.add(lathe([(0.26, 0), (0.2, 0.05), (0.19, 0.16), (0, 0.2)], bronze, 10), at=(0, 0, 3.78))
    for x in (-1, 1):
        shape.add(tube([(x * 0.33, 0, 3.35), (x * 0.38, 0.22, 3.02), (x * 0.22, 0.5, 3.1)], 0.075, bronze, 7))
    wheel = tube([(0.25 * cos(tau * i / 14), 0, 0.25 * sin(tau * i / 14)) for i in range(15)], 0.03, bronze, 6, caps=False)
    return shape.add(wheel, at=(0, 0.55, 3.1)).add(lettering("LOOK TWICE", 0.13, IRON), at=(0, 0.512, 1.2))


def tram():
    """Two cars with a bellows between them, 17 m long; drives forward."""
    def car(front, length):
        side = softened([(-1.2, 0.35), (1.2, 0.35), (1.2, 3.0), (0.95, 3.3), (-0.95, 3.3), (-1.2, 3.0)], 0.12, 2)
        ends = [(0, 1, 0), (length - 1.1, 1, 0)] + ([(length - 0.35, 0.93, 0.12), (length, 0.8, 0.3)] if front else [(length, 1, 0)])
        rings = [[(x * scale, y, z + (drop if z < 1 else -drop if z > 2.9 else 0)) for x, z in side[::-1]] for y, scale, drop in ends]
        shape = loft(rings, CREAM)
        shape.add(box((2.46, length - 1.3, 0.75), RED, bevel=0.02), at=(0, (length - 1.3) / 2 + 0.05, 0.4))
        panes = int((length - 1.6) / 1.5)
        for i in range(panes):
            door = i in (1, panes - 2)
            for x in (-1, 1):
                pane = box((0.04, 1.3, 2.2 if door else 1.15), CABIN_WINDOW, bevel=0.012)
                shape.add(pane, at=(x * 1.215, 0.95 + i * 1.5, 0.5 if door else 1.45))
        if front:
            shape.add(box((1.55, 0.04, 1.15), PANE_DARK, bevel=0.012), at=(0, length, 1.35))
            shape.add(drawing([(rectangle(-0.6, 0, 0.6, 0.26), BLACK)]).moved(turn=(90, 0, 180)).flat(), at=(0, length + 0.012, 2.68))
            shape.add(lettering("1 WEST END", 0.15, paint("#ffb54a", "NightSign")), at=(0, length + 0.02, 2.73))
            for x in (-0.7, 0.7):
                shape.add(cylinder(0.14, 0.05, paint("#fff3dc", "NightLamp"), 12).moved(turn=(-90, 0, 0)), at=(x, length - 0.02, 0.95))
        for y in (1.6, length - 2.0):
            shape.add(box((1.7, 1.7, 0.36), IRON, bevel=0.05), at=(0, y, 0.05))
        return shape.add(box((1.5, length * 0.55, 0.22), STEEL, bevel=0.05), at=(0, length * 0.45, 3.28))
    shape = car(True, 8.3).moved((0, 0.35, 0)).add(car(True, 8.3), at=(0, -0.35, 0), turn=180)
    shape.add(box((2.2, 0.8, 2.8), BLACK), at=(0, 0, 0.4))
    return shape.add(tube([(0, 3.2, 3.5), (0, 2.4, 4.3), (0, 3.4, 5.1)], 0.04, IRON, 5)).add(box((1.5, 0.08, 0.05), IRON), at=(0, 3.4, 5.1))


def turntable():
    """What cars on offer stand on."""
    shape = lathe([(4.3, -0.30), (4.3, -0.06), (4.24, 0), (0, 0)], WHITE, 64)
    return shape.add(lathe([(4.32, -0.22), (4.32, -0.14)], YELLOW, 64))


def play_ball():
    """Its origin is its middle, so that it can roll. Its stripe shines at night: so one sees it in time."""
    shape, stripe = ball(0.15, RED, 2), paint("#fffaf0", "NightSign")
    return Shape(shape.points, [face._replace(surface=stripe) if abs(sum(shape.points[i][2] for i in face.corners) / len(face.corners)) < 0.05 else face
                                for face in shape.faces])


def crossing_light(text=None):
    """Of a railway crossing, facing the traffic: a cross, and two red lamps. With a text it has a board in place of the cross."""
    case, lit = lamp_heads([2.0], [("Red", "#ff3b30")], 0.14)
    shape = lathe([(0.12, 0), (0.12, 0.3), (0.055, 0.4), (0.05, 3.1), (0, 3.12)], IRON, 8).moved((0, -0.15, 0))
    if text:
        shape.add(signboard(text), at=(0, 0.02, 2.5))
    for turn in () if text else (45, -45):
        arm = box((1.25, 0.03, 0.17), WHITE, bevel=0.01).moved((0, 0, -0.085))
        arm.add(box((0.3, 0.034, 0.174), RED, bevel=0.01), at=(0.48, 0, -0.087)).add(box((0.3, 0.034, 0.174), RED, bevel=0.01), at=(-0.48, 0, -0.087))
        shape.add(arm.moved(turn=(0, turn, 0)), at=(0, 0.0 if turn > 0 else 0.035, 2.75))
    lamps = Shape()
    for x in (-0.24, 0.24):
        shape.add(case, at=(x, 0, 0))
        lamps.add(lit["Red"], at=(x, 0, 0))
    return {"Pole": shape, "Red": lamps}


def gate_arm(length=5.6):
    """Reaches to the left of whoever drives up to it. Its origin is the hinge; to be turned about the forward axis."""
    shape = Shape()
    step = length / 8
    for i in range(8):
        shape.add(box((step, 0.06, 0.12), RED if i % 2 else WHITE), at=(-0.3 - step * (i + 0.5), 0, -0.06))
    return shape.add(box((0.7, 0.1, 0.3), IRON, bevel=0.03), at=(0.15, 0, -0.15))


def gate_post():
    return box((0.34, 0.34, 1.1), IRON, bevel=0.03).add(box((0.36, 0.36, 0.12), YELLOW, bevel=0.02), at=(0, 0, 0.8))


def rock():
    shape = ball(0.5, STONE, 1)
    points = [(x * (1 + 0.22 * sin(7 * x + 5 * y)), y * (0.85 + 0.2 * cos(6 * z)), z * (0.8 + 0.16 * sin(5 * x))) for x, y, z in shape.points]
    return Shape(points, shape.faces).flat()


def cliff():
    """Steep in front, where it has three ledges, and a meadow behind; 34 m long. It reaches below the ground, for slopes."""
    profile = [(0.6, -4), (0, 0), (-0.5, 1.9), (-1.3, 2.2), (-1.7, 4.3), (-2.7, 4.6), (-3.1, 6.7), (-4.6, 7.3), (-9, 7.8), (-14, 5.6), (-19, 2), (-23, -4)]
    columns, width = 23, 34
    chance = random.Random(7)
    points, faces = [], []
    for i in range(columns):
        along = i / (columns - 1) * 2 - 1
        high = smooth_step((1 - abs(along)) / 0.55) * (1 + 0.12 * sin(9 * along))
        for depth, height in profile:
            rough = 0.45 if -5 < depth < 0.5 and height > 0 else 0
            points.append((along * width / 2 + chance.uniform(-rough, rough), depth * (0.55 + 0.45 * high) + chance.uniform(-rough, rough) - 2.2 * along**2,
                           (height * high if height > 0 else height) + chance.uniform(-rough, rough) * high * 0.6 - 2.6 * (1 - high)))
    tones = [STONE, darker(STONE, 0.92), darker(STONE, 0.84), CONCRETE]
    for i in range(columns - 1):
        for j in range(len(profile) - 1):
            a, b = i * len(profile) + j, (i + 1) * len(profile) + j
            for corners in ((a, a + 1, b), (b, a + 1, b + 1)):
                p, q, r = (Vector(points[c]) for c in corners)
                up = (q - p).cross(r - p).normalized().z
                faces.append(Face(list(corners), paint("#96bf5c") if abs(up) > 0.78 else chance.choice(tones)))
    return Shape(points, faces).flat()


def toll_booth():
    """Its window looks to the left."""
    shape = box((1.5, 2.2, 1.05), TEAL, bevel=0.03).add(box((1.9, 2.6, 0.16), WHITE, bevel=0.04), at=(0, 0, 2.5))
    for x in (-0.7, 0.7):
        for y in (-1.05, 1.05):
            shape.add(box((0.1, 0.1, 1.5), WHITE), at=(x, y, 1.05))
    for y in (-1.05, 1.05):
        shape.add(box((1.3, 0.03, 1.4), GLASS), at=(0, y, 1.08))
    shape.add(box((0.03, 2.0, 1.4), GLASS), at=(0.7, 0, 1.08)).add(box((0.3, 1.2, 0.05), WOOD, bevel=0.01), at=(-0.8, 0, 1.05))
    sign = box((1.5, 0.1, 0.56), BLUE, bevel=0.02)
    for turn in (0, 180):
        price = lettering("10", 0.34, paint("#ffffff", "NightSign")).moved((-0.3, 0.055, 0.11))
        sign.add(price.add(drawing([(circle(0.2, 20), paint("#ffc832", "NightSign")), (circle(0.13, 20), paint("#ffe08a", "NightSign"))]).moved(turn=(90, 0, 180)).flat(),
                           at=(0.38, 0.055, 0.28)), turn=turn)
    return shape.add(sign, at=(0, 0, 2.62))


def bridge_leaf(length=7.97):
    """Half of a street that opens. Its origin is the hinge, in the middle of the road; it reaches forward."""
    shape = drawing([(rectangle(-4, 0, 4, length), ASPHALT), (rectangle(-0.06, 0.5, 0.06, 2.5), LINE),
                     (rectangle(-0.06, 5.5, 0.06, 7.5), LINE), (rectangle(-4, length - 0.3, 4, length), STEEL)])
    shape.add(box((17.2, length, 0.3), IRON), at=(0, length / 2, -0.32))
    for x in (-7, -3, 3, 7):
        shape.add(box((0.4, length, 0.5), STEEL, bevel=0.02), at=(x, length / 2, -0.8))
    for side in (-1, 1):
        shape.add(box((0.25, length, 0.17), KERB, bevel=0.02), at=(side * 4.125, length / 2, -0.02))
        for i in range(16): # planks to walk on
            shape.add(box((4.3, length / 16 - 0.03, 0.15), WOOD), at=(side * 6.4, length * (i + 0.5) / 16, 0))
        shape.add(tube([(side * 8.7, 0, 1.05), (side * 8.7, length, 1.05)], 0.06, RED, 8))
        shape.add(tube([(side * 8.7, 0, 0.6), (side * 8.7, length, 0.6)], 0.04, WHITE, 6))
        for i in range(5):
            shape.add(box((0.1, 0.1, 1.4), WHITE), at=(side * 8.7, 0.15 + i * (length - 0.3) / 4, -0.35))
    return shape


def dark_gate(width=4.2, height=4.0):
    """What one sees through an open gate. Its origin is the middle of its foot."""
    return drawing([(rectangle(-width / 2, 0, width / 2, height), BLACK)]).moved(turn=(90, 0, 180)).flat()


def driveway(width=7.0, length=6.4):
    """Over the pavement and down the kerb, which is its origin."""
    half = width / 2
    shape = drawing([(rectangle(-half, -length, half, 0), ASPHALT)]).edit(lambda mesh, _: sink(mesh, (0, 0, -0.1))).moved((0, 0, 0.06))
    ramp = [(-half, 0, 0.06), (half, 0, 0.06), (half + 0.3, 0.8, -0.16), (-half - 0.3, 0.8, -0.16), (-half - 0.3, 0, -0.16), (half + 0.3, 0, -0.16)]
    return shape.add(Shape(ramp, [Face(corners, KERB, True) for corners in ([0, 1, 2, 3], [0, 3, 4], [1, 5, 2])]))


def sailing_boat():
    shape = boat()
    shape = shape if isinstance(shape, Shape) else next(iter(shape.values()))
    shape.add(tube([(0, 0.4, 0.5), (0, 0.4, 8.6)], [0.07, 0.04], WOOD, 7))
    for side in (1, -1):
        sail = [(0.02 * side, 0.25, 1.5), (0.02 * side, -2.6, 1.7), (0.02 * side, 0.25, 8.3)]
        shape.add(Shape(sail, [Face([0, 1, 2][::side], WHITE)]).flat())
    return shape


def rails(length=200.0):
    """Of a tram that crosses the road. They lie in it, from left to right."""
    shape = Shape()
    for y in (-0.72, 0.72):
        shape.add(box((length, 0.07, 0.04), STEEL), at=(0, y, -0.02)).add(box((length, 0.2, 0.034), IRON), at=(0, y, -0.02))
    return shape


def gravel_ramp(length=54.0, width=7.0, flat=8.0, rise=4.0):
    """Stops whoever has no brakes. Its origin is where it begins, in its middle; it leads forward, at first over the pavement."""
    half, shape = width / 2, Shape()
    height = lambda y: min(0.1 * y - 0.2, 0.03) + rise * min(max(y - flat, 0) / (length - flat - 4), 1)
    gravel = paint("#e4dccb", "Gravel")
    for i in range(14):
        left, right = (-half + width * j / 14 for j in (i, i + 1))
        rows = [[(left, y, -0.4), (right, y, -0.4), (right, y, height(y)), (left, y, height(y))][::-1] for y in (0, 2.3, flat, length - 4, length)]
        shape.add(loft(rows, gravel))
    for y in range(int(flat) + 2, int(length), 6):
        for x in (-half, half):
            shape.add(box((0.16, 0.16, 0.9), RED if y % 12 else WHITE), at=(x, y, height(y)))
    return shape


def key():
    """Its origin is its middle."""
    ring = tube([(0.16 * cos(tau * i / 14), 0, 0.3 + 0.16 * sin(tau * i / 14)) for i in range(15)], 0.045, YELLOW, 6, caps=False)
    ring.add(box((0.08, 0.08, 0.6), YELLOW, bevel=0.02), at=(0, 0, -0.45))
    for z in (-0.42, -0.26):
        ring.add(box((0.2, 0.07, 0.08), YELLOW, bevel=0.015), at=(0.12, 0, z))
    return ring


def puddle(surface, half_width=1.8, half_length=6.0):
    """A film on the road, with a shore of its own."""
    shore = [(cos(a) * half_width * (1 + 0.13 * sin(3 * a + 1) + 0.07 * sin(7 * a)), sin(a) * half_length * (1 + 0.08 * sin(4 * a) + 0.05 * cos(9 * a)))
             for a in (tau * i / 48 for i in range(48))]
    return drawing([(shore, surface)]).flat()


def learner_sign():
    """For the roof of a car, to be read from the front and from behind."""
    shape = box((0.86, 0.2, 0.24), YELLOW, bevel=0.03, top=(0.95, 0.6))
    for turn in (0, 180):
        shape.add(lettering("LEARNER", 0.125, BLACK).moved((0, 0.088, 0.06), (10, 0, 0)), turn=turn)
    return shape


def traffic_island():
    """A policeman stands on it."""
    shape = lathe([(0.62, 0), (0.62, 0.20), (0.58, 0.24), (0, 0.24)], WHITE, 24)
    for i in range(8):
        shape.add(box((0.24, 0.02, 0.17), RED, bevel=0.004).moved((0, 0.61, 0.03)), turn=i * 45)
    return shape


def scale_plate():
    """Its edge is as bright as what the display beside it says."""
    shape = box((3.4, 7.0, 0.03), IRON, bevel=0.01)
    for x in (-1.6, 1.6):
        shape.add(box((0.3, 7.3, 0.035), YELLOW), at=(x, 0, 0))
    for y in (-3.5, 3.5):
        shape.add(box((3.5, 0.3, 0.035), YELLOW), at=(0, y, 0))
    return shape


def scale_display():
    """Tells drivers what they weigh, over the pavement. The game writes it."""
    shape = lathe([(0.16, 0), (0.16, 0.3), (0.09, 0.4), (0.08, 2.5)], IRON, 8).add(box((0.5, 0.35, 1.1), YELLOW, bevel=0.03), at=(0, -0.05, 0))
    return shape.add(box((2.7, 0.16, 1.35), YELLOW, bevel=0.03), at=(0, 0, 2.4)).add(box((2.46, 0.02, 1.11), BLACK), at=(0, 0.08, 2.52))


def wheels(places, radius, width):
    """`places` are those of the right ones."""
    wheel = lathe([(0, 0), (radius * 0.55, 0), (radius * 0.6, width * 0.1), (radius, width * 0.1), (radius, width * 0.9), (0, width)], RUBBER, 18)
    hub = lathe([(radius * 0.5, 0), (radius * 0.42, 0.03), (0, 0.04)], GALVANISED, 12)
    shape = Shape()
    for x, y in places:
        for side in (-1, 1):
            shape.add(wheel.moved(turn=(0, 90 * side, 0)), at=((x - width) * side, y, radius))
            shape.add(hub.moved(turn=(0, 90 * side, 0)), at=((x - 0.01) * side, y, radius))
    return shape


def fire_engine():
    """Drives forward. Its origin lies on the road in the middle."""
    def cab(y, width, low, top):
        return [(-width, y, low), (width, y, low), (width, y, top), (-width, y, top)]
    shape = loft([cab(*r) for r in ((1.5, 1.22, 0.55, 2.95), (3.6, 1.22, 0.55, 2.95), (4.05, 1.18, 0.55, 1.5), (4.1, 1.15, 0.6, 1.45))][::-1], RED)
    shape.add(box((2.5, 5.4, 2.25), RED, bevel=0.05), at=(0, -1.3, 0.6)).add(box((2.46, 8.0, 0.35), IRON, bevel=0.04), at=(0, 0, 0.35))
    shape.add(box((2.54, 8.02, 0.16), YELLOW), at=(0, 0.02, 1.05)).add(box((2.3, 0.1, 0.3), GALVANISED, bevel=0.03), at=(0, 4.12, 0.5))
    windscreen = Shape([(-1.05, 4.0, 1.62), (1.05, 4.0, 1.62), (1.05, 3.66, 2.75), (-1.05, 3.66, 2.75)], [Face([1, 0, 3, 2], PANE_DARK, True)])
    shape.add(windscreen.moved((0, 0.03, 0)))
    for side in (-1, 1):
        for y in (2.0, 3.0):
            shape.add(box((0.03, 0.78, 0.95), PANE_DARK, bevel=0.01), at=(side * 1.225, y, 1.7))
        for i in range(3): # shutters over the tools
            shape.add(box((0.03, 1.4, 1.35), GALVANISED, bevel=0.01), at=(side * 1.255, -3.1 + i * 1.6, 1.3))
        shape.add(box((0.12, 0.3, 0.45), BLACK, bevel=0.03), at=(side * 1.45, 3.5, 1.9))
        shape.add(cylinder(0.13, 0.05, paint("#fff3dc", "NightLamp"), 12).moved(turn=(-90, 0, 0)), at=(side * 0.85, 4.1, 0.95))
        shape.add(box((0.3, 0.04, 0.16), paint("#c62f25", "NightLamp"), bevel=0.01), at=(side * 1.0, -4.02, 0.95))
        shape.add(tube([(side * 0.3, -3.9, 3.15), (side * 0.3, 2.6, 3.3)], 0.05, GALVANISED, 6))
        shape.add(cylinder(0.16, 0.22, paint("#2f5dff", "Pane"), 12, bevel=0.03), at=(side * 0.85, 3.1, 2.95))
    for i in range(17):
        shape.add(tube([(-0.3, -3.7 + i * 0.38, 3.155 + i * 0.0088), (0.3, -3.7 + i * 0.38, 3.155 + i * 0.0088)], 0.025, GALVANISED, 5))
    for y in (-3.4, 1.9):
        shape.add(box((0.8, 0.1, 0.3), IRON), at=(0, y, 2.86))
    sign = lettering("FIRE", 0.42, WHITE)
    return shape.add(sign, at=(0, 4.16, 1.0)).add(wheels([(1.22, 2.75), (1.22, -2.3)], 0.5, 0.34))


def warning_triangle():
    """Twice as large as a real one: it has to be seen from a fast car."""
    outer, inner = [(-0.6, 0), (0.6, 0), (0, 1.04)], [(-0.35, 0.145), (0.35, 0.145), (0, 0.75)]
    shape = drawing([(outer, paint("#e5391f", "NightSign")), (inner, paint("#fff0dc", "NightSign"))]).moved(turn=(90, 0, 0)).flat()
    shape.add(Shape(shape.points, [face._replace(corners=face.corners[::-1]) for face in shape.faces]))
    return shape.moved((0, 0, 0.08)).add(box((1.0, 0.08, 0.05), IRON), at=(0, 0, 0)).add(box((0.08, 0.8, 0.05), IRON), at=(0, 0, 0))


def open_boot():
    """On the hatchback of the traffic: its tailgate stands open, over somebody's luggage."""
    paintwork, dark = paint("#dc3a2a", "Paint"), paint("#191a1f")
    sides = [[(x, y, z) for x in (-0.52, 0.52)] for y, z in ((-2.04, 0.56), (-2.01, 0.93), (-1.63, 1.41))]
    inside = loft([[*ring, (ring[1][0], ring[1][1] + 0.02, ring[1][2]), (ring[0][0], ring[0][1] + 0.02, ring[0][2])] for ring in sides], dark)
    inside.add(box((0.46, 0.2, 0.30), SAND, bevel=0.03), at=(-0.2, -2.02, 0.60)).add(box((0.34, 0.2, 0.22), paint("#2f6f9f"), bevel=0.03), at=(0.24, -2.02, 0.60))
    gate = box((1.18, 0.52, 0.05), paint("#26323c", "Glass"), bevel=0.015).moved((0, -0.28, 0))
    gate.add(box((1.22, 0.44, 0.07), paintwork, bevel=0.02), at=(0, -0.74, -0.01))
    for x in (-0.57, 0.57):
        gate.add(box((0.08, 0.56, 0.07), paintwork, bevel=0.02), at=(x, -0.28, -0.01))
        inside.add(tube([(x * 0.9, -1.82, 1.12), (x * 0.9, -2.12, 1.62)], 0.014, IRON, 6))
    return inside.add(gate.moved(turn=(-24, 0, 0)), at=(0, -1.58, 1.44))


def parcel():
    shape = box((0.42, 0.34, 0.3), WOOD, bevel=0.01)
    return shape.add(box((0.06, 0.345, 0.305), SAND), at=(0, 0, 0)).add(box((0.425, 0.05, 0.305), SAND), at=(0, 0, 0))


def flowers():
    """A bunch for a whole bank, in its pot."""
    shape = lathe([(0.13, 0), (0.19, 0.26), (0.21, 0.26), (0.21, 0.32), (0, 0.32)], CORAL, 12).add(ball(0.27, LEAF[0], 2), at=(0, 0, 0.46), scale=(1, 1, 0.8))
    for i in range(19):  # evenly over the upper half
        z = 1 - i / 19
        out, a = 0.29 * (1 - z * z) ** 0.5, i * 2.4
        shape.add(ball(0.075, FLOWERS[i % 4], 1), at=(out * cos(a), out * sin(a), 0.48 + 0.26 * z))
    return shape.moved(scale=1.6)


def stop_paddle():
    """STOP ahead, GO behind. Its origin is where a hand holds it."""
    shape = cylinder(0.018, 0.62, WHITE, 6).moved((0, 0, -0.12))
    for text, color, turn in (("STOP", RED, 0), ("GO", GREEN, 180)):
        side = prism(circle(0.31, 8, 22.5), 0.012, WHITE).add(prism(circle(0.28, 8, 22.5), 0.004, color), at=(0, 0, 0.012)).moved((0, 0, 0.75), (-90, 0, 0))
        shape.add(side.add(lettering(text, 0.15, WHITE), at=(0, 0.018, 0.675)), turn=turn)
    return shape


def piano():
    """On a trolley, with its stool. Who sits there looks forward; its lid stands open to the right."""
    lacquer, inside = paint("#23232b", "Pane"), paint("#c9973c", "Chrome")
    outline = [(-0.78, -0.72), (0.78, -0.72), (0.78, -0.1), (0.7, 0.16), (0.46, 0.42), (0.34, 0.7), (0.24, 1.06), (0.0, 1.3), (-0.36, 1.36), (-0.66, 1.22), (-0.78, 0.95)]
    shape = prism(outline, 0.32, lacquer, bevel=0.015).moved((0, 0, 0.86)).add(prism(shifted(outline, scale=0.93), 0.01, inside), at=(0, 0, 1.18))
    shape.add(prism(shifted(outline, x=0.78), 0.035, lacquer, bevel=0.01).moved(turn=(0, -38, 0)), at=(-0.78, 0, 1.2))
    shape.add(tube([(0.62, -0.2, 1.18), (0.4, -0.2, 2.08)], 0.018, lacquer, 6))
    shape.add(box((1.56, 0.34, 0.16), lacquer, bevel=0.015), at=(0, -0.87, 0.86)).add(box((1.36, 0.22, 0.03), WHITE), at=(0, -0.92, 1.02))
    for i in range(24):
        if i % 7 not in (2, 6):
            shape.add(box((0.028, 0.13, 0.03), BLACK), at=(-0.64 + i * 0.0545, -0.88, 1.045))
    shape.add(box((0.7, 0.03, 0.3), lacquer, bevel=0.01), at=(0, -0.55, 1.2)).add(box((0.44, 0.02, 0.28), WHITE), at=(0, -0.58, 1.22))
    for x, y in ((-0.64, -0.66), (0.64, -0.66), (-0.2, 1.0)):
        shape.add(lathe([(0.075, 0), (0.055, 0.06), (0.085, 0.62)], lacquer, 10), at=(x, y, 0.26))
    shape.add(box((0.6, 0.36, 0.08), RED, bevel=0.03), at=(0, -1.5, 0.66))
    for x in (-0.24, 0.24):
        shape.add(box((0.05, 0.28, 0.4), lacquer), at=(x, -1.5, 0.26))
    shape.add(box((1.6, 3.2, 0.07), WOOD, bevel=0.01), at=(0, -0.35, 0.2))
    return shape.add(wheels([(0.72, -1.6), (0.72, 0.9)], 0.1, 0.07))


def forklift():
    """Lifts at its front, which looks forward."""
    shape = box((1.0, 1.5, 0.75), ORANGE, bevel=0.08).moved((0, -0.35, 0.3)).add(box((0.9, 0.45, 0.55), IRON, bevel=0.1), at=(0, -0.95, 0.5))
    for x in (-0.45, 0.45):
        for y in (-0.75, 0.3):
            shape.add(box((0.06, 0.06, 1.2), IRON), at=(x, y, 1.0))
        shape.add(box((0.09, 0.12, 2.3), IRON), at=(x * 0.6, 0.62, 0.1)).add(box((0.12, 1.0, 0.05), STEEL), at=(x * 0.6, 1.18, 0.12))
    shape.add(box((1.0, 1.2, 0.06), IRON, bevel=0.02), at=(0, -0.22, 2.18)).add(box((0.5, 0.5, 0.12), BLACK, bevel=0.04), at=(0, -0.35, 1.05))
    shape.add(box((0.5, 0.1, 0.5), BLACK, bevel=0.04), at=(0, -0.6, 1.1))
    return shape.add(wheels([(0.52, 0.25), (0.52, -0.8)], 0.27, 0.2))


def pointing_arrow():
    """Lies flat and points forward."""
    outline = [(-0.12, -0.6), (0.12, -0.6), (0.12, 0.05), (0.36, 0.05), (0, 0.6), (-0.36, 0.05), (-0.12, 0.05)]
    return prism(outline, 0.1, YELLOW, bevel=0.025)


def figure():
    """A child of plywood on a sledge: stands in for one where pupils learn to brake."""
    body = [(-0.2, 0.1), (-0.05, 0.1), (0, 0.5), (0.05, 0.1), (0.2, 0.1), (0.14, 0.62), (0.3, 0.72), (0.27, 0.8), (0.12, 0.85), (0.1, 0.95)]
    body += [(0.14 * cos(a), 1.1 + 0.16 * sin(a)) for a in (radians(-45 + 27 * i) for i in range(11))]
    body += [(-0.1, 0.95), (-0.12, 0.85), (-0.27, 0.8), (-0.3, 0.72), (-0.14, 0.62)]
    shape = prism(body, 0.03, YELLOW).moved(turn=(90, 0, 0)).flat()
    return shape.add(box((0.5, 0.3, 0.08), RED, bevel=0.02), at=(0, -0.015, 0.03))


PROPS = {
    "StreetLamp": street_lamp, "ParkLamp": park_lamp,
    "TrafficLight": traffic_light, "TrafficLightArm": lambda: traffic_light(4.6), "WalkLight": walk_light,
    "Bench": bench, "Bin": bin_, "Hydrant": hydrant, "BusStop": bus_stop, "Bollard": bollard, "Cone": cone, "Barrier": barrier,
    "ConcreteBarrier": concrete_barrier, "Fence": fence, "Railing": railing, "Fountain": fountain, "Billboard": billboard,
    "MailBox": mail_box, "SpeedCamera": speed_camera, "ParkingMeter": parking_meter,
    "CafeTable": cafe_table, "Bicycle": bicycle, "MenuBoard": menu_board,
    "MarketStall": market_stall, "MarketStallGreen": lambda: market_stall((GREEN, WHITE), (YELLOW, CORAL, ORANGE, MINT)),
    "MarketStallBlue": lambda: market_stall((BLUE, WHITE), (SKY, WHITE, CORAL, STEEL)),
    "Crane": crane, "HouseShell": house_shell, "SandHeap": sand_heap, "HayLoad": hay_load, "SandbagWall": sandbag_wall, "SandbagLoad": sandbag_load, "Bunting": bunting, "Swings": swings, "Slide": slide,
    "Boat": boat, "RowingBoat": rowing_boat, "Statue": statue, "Tram": tram, "Umbrella": umbrella,
    "Turntable": turntable, "Ball": play_ball,
    "CrossingLight": crossing_light, "BridgeLight": lambda: crossing_light("BRIDGE"), "RampLight": lambda: crossing_light("RAMP"), "GateArm": gate_arm, "GatePost": gate_post, "Rock": rock, "Cliff": cliff, "TollBooth": toll_booth,
    "BridgeLeaf": bridge_leaf, "SailingBoat": sailing_boat, "Driveway": driveway, "DarkGate": dark_gate,
    "FireEngine": fire_engine, "WarningTriangle": warning_triangle, "OpenBoot": open_boot, "Parcel": parcel, "Flowers": flowers, "StopPaddle": stop_paddle, "Piano": piano, "FurnitureLoad": furniture_load, "Forklift": forklift, "Figure": figure, "PointingArrow": pointing_arrow, "Scale": scale_plate, "ScaleDisplay": scale_display, "Rails": rails, "Key": key, "GravelRamp": gravel_ramp,
    "LearnerSign": learner_sign, "TrafficIsland": traffic_island, "Puddle": lambda: puddle(paint("#86b4cc", "Glass")), "Ice": lambda: puddle(paint("#e6f6ff", "Glass"), 3.7, 5.5),
}

if __name__ == "__main__":
    for name, build in PROPS.items():
        if wanted(name):
            made = build()
            model = Model(reach=0.6, clearance=0.01)
            for part, shape in (made if isinstance(made, dict) else {name: made}).items():
                model.part(part, shape)
            model.save("Props/" + name)
