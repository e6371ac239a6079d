"""What stands along the street. Lamps that shine are parts of their own, to be shown while they do."""
import os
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
    """With two chairs and a parasol."""
    shape = lathe([(0.22, 0), (0.22, 0.03), (0.03, 0.05), (0.03, 0.71), (0.36, 0.72), (0.36, 0.75), (0, 0.75)],
                  [IRON] * 4 + [WHITE] * 2, 14)
    shape.add(cylinder(0.022, 1.75, WHITE, 6), at=(0, 0, 0.75))
    edge = [(x, y, z) for z in (2.12, 1.96) for x, y in circle(1.3, 8)]
    cloth = Shape([(0, 0, 2.55), *edge])
    for i in range(8):
        j = (i + 1) % 8
        for corners in ([0, 1 + i, 1 + j], [9 + i, 9 + j, 1 + j, 1 + i]):
            cloth.faces += [Face(corners, colors[i % 2]), Face(corners[::-1], darker(colors[i % 2]))]
    shape.add(cloth.flat())
    for side in (-1, 1):
        shape.add(chair(TEAL), at=(side * 0.72, 0.05, 0), turn=side * 90 + 12)
    return shape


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


PROPS = {
    "StreetLamp": street_lamp, "ParkLamp": park_lamp,
    "TrafficLight": traffic_light, "TrafficLightArm": lambda: traffic_light(4.6), "WalkLight": walk_light,
    "Bench": bench, "Bin": bin_, "Hydrant": hydrant, "BusStop": bus_stop, "Bollard": bollard, "Cone": cone, "Barrier": barrier,
    "ConcreteBarrier": concrete_barrier, "Fence": fence, "Railing": railing, "Fountain": fountain, "Billboard": billboard,
    "MailBox": mail_box, "SpeedCamera": speed_camera, "ParkingMeter": parking_meter,
    "CafeTable": cafe_table, "Bicycle": bicycle, "MenuBoard": menu_board,
}

if __name__ == "__main__":
    for name, build in PROPS.items():
        if wanted(name):
            made = build()
            model = Model(reach=0.6, clearance=0.01)
            for part, shape in (made if isinstance(made, dict) else {name: made}).items():
                model.part(part, shape)
            model.save("Props/" + name)
