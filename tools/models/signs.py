"""Traffic signs: their faces, drawn once, go into the model of all signs and as pictures to the interface."""
import io
import os
import sys
from math import cos, radians, sin

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from PIL import Image, ImageDraw, ImageFont

import palette
from model import Model, ROOT
from palette import *
from shapes import *

RED, BLUE, GREEN, YELLOW, BLACK, WHITE, ORANGE, GREY = \
    "#d42b2b", "#1f62b5", "#1f8a4c", "#fbc02d", "#22242a", "#ffffff", "#f57c1f", "#8d949c"
SIZE = 256   # pixels of a face
SMOOTH = 4   # drawn this much larger
COLUMNS = 8


class Picture:
    """A picture from -1, -1 (lower left) to 1, 1."""

    def __init__(self):
        self.image = Image.new("RGBA", (SIZE * SMOOTH,) * 2, (255, 255, 255, 0))
        self.draw = ImageDraw.Draw(self.image)

    def at(self, x, y):
        half = SIZE * SMOOTH / 2
        return half + x * half, half - y * half

    def fill(self, points, color):
        self.draw.polygon([self.at(*p) for p in points], fill=color)
        return self

    def disc(self, x, y, radius, color):
        (x0, y0), (x1, y1) = self.at(x - radius, y + radius), self.at(x + radius, y - radius)
        self.draw.ellipse((x0, y0, x1, y1), fill=color)
        return self

    def line(self, points, width, color, round_ends=True):
        for a, b in zip(points, points[1:]):
            length = ((a[0] - b[0]) ** 2 + (a[1] - b[1]) ** 2) ** 0.5 or 1
            nx, ny = (b[1] - a[1]) / length * width / 2, (a[0] - b[0]) / length * width / 2
            self.fill([(a[0] + nx, a[1] + ny), (b[0] + nx, b[1] + ny), (b[0] - nx, b[1] - ny), (a[0] - nx, a[1] - ny)], color)
        for x, y in points if round_ends else points[1:-1]:
            self.disc(x, y, width / 2, color)
        return self

    def arrow(self, points, width, color, head=2.3):
        """Along a line, with its tip at the last point."""
        (ax, ay), (bx, by) = points[-2:]
        length = ((bx - ax) ** 2 + (by - ay) ** 2) ** 0.5
        ux, uy = (bx - ax) / length, (by - ay) / length
        size = width * head
        foot = (bx - ux * size, by - uy * size)
        self.line([*points[:-1], foot], width, color, round_ends=False)
        return self.fill([(bx, by), (foot[0] - uy * size * 0.72, foot[1] + ux * size * 0.72),
                          (foot[0] + uy * size * 0.72, foot[1] - ux * size * 0.72)], color)

    def text(self, words, height, color, x=0, y=0, wide=1.7):
        """Capitals so high, made smaller where they are wider than `wide`."""
        size = height * SIZE * SMOOTH / 2 / 0.714
        font = ImageFont.truetype("/usr/share/fonts/truetype/noto/NotoSans-Bold.ttf", int(size))
        wanted = wide * SIZE * SMOOTH / 2
        if font.getlength(words) > wanted:
            font = ImageFont.truetype(font.path, int(size * wanted / font.getlength(words)))
        left, top, right, bottom = self.draw.textbbox((0, 0), words, font=font)
        px, py = self.at(x, y)
        self.draw.text((px - (left + right) / 2, py - (top + bottom) / 2), words, font=font, fill=color)
        return self

    def finished(self):
        return self.image.resize((SIZE, SIZE), Image.LANCZOS)


# Plates: an outline within -1..1, and the colours from the rim inwards.

def ring(sides, radius=0.97, start=90.0, y=0.0):
    return [(radius * cos(radians(start + i * 360 / sides)), y + radius * sin(radians(start + i * 360 / sides))) for i in range(sides)]


def soft(points, radius=0.12):
    return softened(points, radius, 4)


ROUND = ring(32)
OCTAGON = ring(8, 1.02, 22.5)
TRIANGLE = soft(ring(3, 1.18, 90, -0.27), 0.16)
YIELD = [(x, -y) for x, y in reversed(TRIANGLE)]
SQUARE = soft([(-0.95, -0.95), (0.95, -0.95), (0.95, 0.95), (-0.95, 0.95)], 0.14)
TALL = soft([(-0.72, -0.97), (0.72, -0.97), (0.72, 0.97), (-0.72, 0.97)], 0.12)


def scaled(outline, part, y=0.0):
    return [(px * part, (py - y) * part + y) for px, py in outline]


def plate(outline, *colors, rim=0.10, middle=0.0):
    face = Picture()
    part = 1.0
    for i, color in enumerate(colors):
        face.fill(scaled(outline, part, middle), color)
        part -= 0.05 if i == 0 and len(colors) > 2 else rim * 2
    return face


def forbidden(draw, slash=True):
    face = plate(ROUND, WHITE, RED, WHITE, rim=0.09)
    draw(face)
    if slash:
        face.line([(-0.52, 0.52), (0.52, -0.52)], 0.13, RED)
    return face


def ordered(draw):
    face = plate(ROUND, WHITE, BLUE, rim=0.035)
    draw(face)
    return face


def warning(draw):
    face = plate(TRIANGLE, WHITE, RED, WHITE, rim=0.115, middle=-0.30)
    draw(face)
    return face


def notice(color, draw, outline=SQUARE):
    face = plate(outline, *((BLACK, WHITE) if color == WHITE else (WHITE, color)), rim=0.035)
    draw(face)
    return face


# Pictures

def car(f, x, y, s, color, glass=WHITE):
    """From behind."""
    f.fill(soft([(x - 0.30 * s, y - 0.16 * s), (x + 0.30 * s, y - 0.16 * s), (x + 0.30 * s, y + 0.06 * s), (x + 0.20 * s, y + 0.26 * s),
                 (x - 0.20 * s, y + 0.26 * s), (x - 0.30 * s, y + 0.06 * s)], 0.05 * s), color)
    f.fill([(x - 0.20 * s, y + 0.07 * s), (x + 0.20 * s, y + 0.07 * s), (x + 0.14 * s, y + 0.20 * s), (x - 0.14 * s, y + 0.20 * s)], glass)
    for side in (-1, 1):
        f.fill(rectangle(x + side * 0.22 * s - 0.06 * s, y - 0.27 * s, x + side * 0.22 * s + 0.06 * s, y - 0.1 * s), color)
        f.disc(x + side * 0.21 * s, y - 0.03 * s, 0.035 * s, glass)


def truck(f, x, y, s, color):
    """From the side, driving left."""
    f.fill(rectangle(x - 0.12 * s, y - 0.12 * s, x + 0.45 * s, y + 0.28 * s), color)
    f.fill([(x - 0.45 * s, y - 0.12 * s), (x - 0.16 * s, y - 0.12 * s), (x - 0.16 * s, y + 0.18 * s), (x - 0.34 * s, y + 0.18 * s), (x - 0.45 * s, y + 0.02 * s)], color)
    for wx in (-0.3, 0.08, 0.3):
        f.disc(x + wx * s, y - 0.15 * s, 0.085 * s, color)


def walker(f, x, y, s, color):
    f.disc(x, y + 0.42 * s, 0.095 * s, color)
    f.line([(x, y + 0.24 * s), (x - 0.02 * s, y - 0.04 * s)], 0.17 * s, color)
    f.line([(x - 0.02 * s, y - 0.04 * s), (x + 0.14 * s, y - 0.24 * s), (x + 0.18 * s, y - 0.48 * s)], 0.085 * s, color)
    f.line([(x - 0.04 * s, y - 0.04 * s), (x - 0.10 * s, y - 0.26 * s), (x - 0.26 * s, y - 0.46 * s)], 0.085 * s, color)
    f.line([(x + 0.03 * s, y + 0.25 * s), (x + 0.18 * s, y + 0.08 * s), (x + 0.28 * s, y + 0.12 * s)], 0.065 * s, color)
    f.line([(x - 0.03 * s, y + 0.25 * s), (x - 0.17 * s, y + 0.10 * s), (x - 0.20 * s, y - 0.04 * s)], 0.065 * s, color)


def bicycle(f, x, y, s, color):
    for side in (-1, 1):
        f.disc(x + side * 0.33 * s, y - 0.12 * s, 0.24 * s, color)
        f.disc(x + side * 0.33 * s, y - 0.12 * s, 0.18 * s, BLUE)
    f.line([(x - 0.33 * s, y - 0.12 * s), (x - 0.12 * s, y + 0.22 * s), (x + 0.22 * s, y + 0.22 * s), (x, y - 0.12 * s), (x - 0.33 * s, y - 0.12 * s)], 0.055 * s, color)
    f.line([(x, y - 0.12 * s), (x - 0.15 * s, y + 0.32 * s)], 0.055 * s, color).line([(x - 0.24 * s, y + 0.33 * s), (x - 0.06 * s, y + 0.33 * s)], 0.065 * s, color)
    f.line([(x + 0.33 * s, y - 0.12 * s), (x + 0.19 * s, y + 0.38 * s), (x + 0.34 * s, y + 0.40 * s)], 0.055 * s, color)


def bus(f, x, y, s, color, glass):
    f.fill(soft(rectangle(x - 0.5 * s, y - 0.22 * s, x + 0.5 * s, y + 0.32 * s), 0.07 * s), color)
    for i in range(4):
        f.fill(rectangle(x - 0.44 * s + i * 0.225 * s, y + 0.04 * s, x - 0.26 * s + i * 0.225 * s, y + 0.24 * s), glass)
    for side in (-1, 1):
        f.disc(x + side * 0.28 * s, y - 0.22 * s, 0.10 * s, color).disc(x + side * 0.28 * s, y - 0.22 * s, 0.045 * s, glass)


def uturn(f, color, w=0.14):
    arc = [(0.24 * cos(radians(a)), 0.12 + 0.24 * sin(radians(a))) for a in range(0, 181, 15)]
    f.arrow([(0.24, -0.48), *arc, (-0.24, -0.42)], w, color)


def turn_arrow(f, side, color, w=0.15):
    f.arrow([(-0.22 * side, -0.48), (-0.22 * side, 0.16), (0.50 * side, 0.16)], w, color)


def roundabout(f):
    for k in range(3):
        arc = [(0.42 * cos(radians(a + k * 120)), 0.42 * sin(radians(a + k * 120))) for a in range(95, -1, -12)]
        f.arrow(arc, 0.13, WHITE, 2.0)


def children(f):
    walker(f, -0.18, -0.32, 0.62, BLACK)
    walker(f, 0.22, -0.36, 0.50, BLACK)


def tracks(f):
    f.fill(soft([(-0.30, -0.50), (0.30, -0.50), (0.30, -0.02), (0.18, 0.18), (-0.18, 0.18), (-0.30, -0.02)], 0.06), BLACK)
    f.fill(rectangle(-0.2, -0.18, 0.2, 0.06), WHITE).disc(-0.18, -0.34, 0.055, WHITE).disc(0.18, -0.34, 0.055, WHITE)
    f.line([(-0.42, -0.66), (0.42, -0.66)], 0.06, BLACK, False)


def lights(f):
    f.fill(soft(rectangle(-0.15, -0.68, 0.15, 0.22), 0.06), BLACK)
    for y, color in ((0.07, RED), (-0.23, YELLOW), (-0.53, "#2fb45f")):
        f.disc(0, y, 0.105, color)


def skid(f):
    car(f, 0, 0.02, 0.75, BLACK)
    for side in (-1, 1):
        f.line([(side * 0.16 + 0.07 * sin(i * 0.9), -0.26 - i * 0.055) for i in range(8)], 0.05, BLACK)


def works(f):
    f.disc(-0.02, 0.16, 0.095, BLACK).line([(-0.03, 0.02), (-0.16, -0.25)], 0.16, BLACK)
    f.line([(-0.16, -0.25), (0.0, -0.42), (-0.04, -0.64)], 0.085, BLACK).line([(-0.17, -0.25), (-0.30, -0.64)], 0.085, BLACK)
    f.line([(0.0, 0.0), (0.16, -0.20)], 0.06, BLACK).line([(-0.06, -0.10), (0.36, -0.42)], 0.045, BLACK)
    f.fill([(0.18, -0.66), (0.62, -0.66), (0.40, -0.42)], BLACK)


def curve(f, side):
    f.arrow([(-0.12 * side, -0.66), (-0.12 * side, -0.25), (0.18 * side, -0.02), (0.18 * side, 0.32)], 0.13, BLACK, 2)


def narrow(f):
    for side in (-1, 1):
        f.line([(side * 0.40, -0.64), (side * 0.36, -0.38), (side * 0.14, -0.16), (side * 0.14, 0.18)], 0.10, BLACK)


def merge(f):
    f.arrow([(0, -0.66), (0, 0.28)], 0.13, BLACK, 2).line([(0.36, -0.62), (0.34, -0.42), (0.05, -0.16)], 0.10, BLACK)


def crossroads(f):
    f.line([(0, -0.66), (0, 0.24)], 0.15, BLACK, False).line([(-0.42, -0.34), (0.42, -0.34)], 0.15, BLACK, False)


def overtaking(f):
    car(f, 0.31, -0.02, 0.95, BLACK)
    car(f, -0.31, -0.02, 0.95, RED)


def horn(f):
    f.fill([(-0.42, 0.10), (-0.10, 0.10), (0.38, 0.36), (0.38, -0.36), (-0.10, -0.10), (-0.42, -0.10)], BLACK).disc(-0.46, 0, 0.13, BLACK)


def crossing(f):
    f.fill(scaled(TRIANGLE, 0.84, -0.02), WHITE)
    for i in range(4):
        x = -0.42 + i * 0.24
        f.fill([(x, -0.54), (x + 0.13, -0.54), (x * 0.8 + 0.11, -0.40), (x * 0.8, -0.40)], BLACK)
    walker(f, 0, -0.06, 0.68, BLACK)


def camera(f):
    f.fill(soft(rectangle(-0.48, -0.30, 0.48, 0.28), 0.08), WHITE).fill(rectangle(-0.16, 0.24, 0.16, 0.40), WHITE)
    f.disc(0, -0.02, 0.22, BLUE).disc(0, -0.02, 0.13, WHITE)


def pump(f):
    f.fill(soft(rectangle(-0.34, -0.55, 0.16, 0.55), 0.06), WHITE).fill(rectangle(-0.24, 0.16, 0.06, 0.42), BLUE)
    f.line([(0.16, 0.1), (0.34, 0.0), (0.34, -0.36), (0.44, -0.36), (0.44, 0.22), (0.28, 0.40)], 0.065, WHITE)


def dead_end(f):
    f.fill(rectangle(-0.13, -0.62, 0.13, 0.30), WHITE).fill(rectangle(-0.50, 0.26, 0.50, 0.54), RED)


def escape_lane(f):
    """The road bends left, and gravel leads straight on."""
    f.arrow([(0.26, -0.74), (0.26, -0.24), (-0.66, 0.44)], 0.26, WHITE, 1.9)
    for row in range(6):
        for column in range(3):
            x, y = 0.02 + column * 0.16, -0.2 + row * 0.16
            f.fill(rectangle(x, y, x + 0.161, y + 0.161), (RED, WHITE)[(row + column) % 2])


def rocks(f):
    f.fill([(0.62, -0.66), (0.02, -0.66), (0.1, -0.36), (0.04, -0.1), (0.2, 0.1), (0.24, 0.02)], BLACK)
    for x, y, size in ((-0.04, 0.26, 0.075), (-0.16, -0.02, 0.09), (-0.14, -0.34, 0.1), (-0.4, -0.56, 0.115)):
        f.fill([(x + px * size, y + py * size) for px, py in ring(6, 1.1, 10)], BLACK)


def opening_bridge(f):
    for side in (-1, 1):
        f.line([(side * 0.56, -0.28), (side * 0.34, -0.28), (side * 0.14, 0.12)], 0.11, BLACK, False)
        f.fill(rectangle(side * 0.4 - 0.07, -0.62, side * 0.4 + 0.07, -0.28), BLACK)
    f.line([(-0.26 + i * 0.065, -0.52 + 0.04 * sin(i * 1.57)) for i in range(9)], 0.06, BLACK)


def tunnel(f):
    arch = [(0.56 * cos(radians(a)), 0.08 + 0.56 * sin(radians(a))) for a in range(0, 181, 12)]
    f.fill([(0.56, -0.56), *arch, (-0.56, -0.56)], WHITE)
    f.fill([(x * 0.72, (y + 0.56) * 0.76 - 0.56) for x, y in [(0.56, -0.56), *arch, (-0.56, -0.56)]], BLACK)
    f.fill([(-0.26, -0.56), (0.26, -0.56), (0.06, -0.1), (-0.06, -0.1)], WHITE)


def uphill(f):
    f.fill([(-0.64, -0.64), (0.62, -0.64), (0.46, -0.24)], BLACK)
    f.text("12%", 0.2, BLACK, x=-0.02, y=-0.12, wide=0.5)


def lane_only(f, way):
    f.text("ONLY", 0.24, BLACK, y=-0.68, wide=1.2)
    if way == "Left":
        f.arrow([(0.26, -0.36), (0.26, 0.24), (-0.46, 0.24)], 0.15, BLACK)
    elif way == "Right":
        f.arrow([(-0.26, -0.36), (-0.26, 0.24), (0.46, 0.24)], 0.15, BLACK)
    else:
        for side in (-1, 1):  # a lane in the middle from which both directions turn
            f.arrow([(side * 0.24, -side * 0.42 + 0.12), (side * 0.24, side * 0.05 + 0.12), (-side * 0.20, side * 0.30 + 0.12)], 0.11, BLACK, 2)


def car_pool(f):
    f.fill([(x * 0.24, y * 0.34 + 0.60) for x, y in ring(4, 1)], BLACK)
    f.fill([(x * 0.13, y * 0.19 + 0.60) for x, y in ring(4, 1)], WHITE)
    f.text("HOV 2+", 0.25, BLACK, y=0.05, wide=1.2).text("ONLY", 0.22, BLACK, y=-0.34, wide=1.1).arrow([(0, -0.52), (0, -0.86)], 0.09, BLACK, 1.9)


def loading(f):
    truck(f, 0, 0.24, 1.1, WHITE)
    f.text("LOADING", 0.20, WHITE, y=-0.38, wide=1.5).text("ZONE", 0.20, WHITE, y=-0.68, wide=1.5)


def weighing(f):
    truck(f, 0, 0.22, 1.35, WHITE)
    f.fill(rectangle(-0.72, -0.22, 0.72, -0.12), YELLOW).fill([(-0.16, -0.62), (0.16, -0.62), (0, -0.22)], YELLOW)
    f.line([(-0.5, -0.66), (0.5, -0.66)], 0.1, YELLOW)


def speed(limit):
    return lambda: forbidden(lambda f: f.text(str(limit), 0.66, BLACK, wide=1.12), slash=False)


def no_parking(f, cross):
    for way in (1, -1)[:1 + cross]:
        f.line([(-0.50, 0.50 * way), (0.50, -0.50 * way)], 0.14, RED)


def blue_with_red(cross):
    face = plate(ROUND, WHITE, RED, BLUE, rim=0.09)
    no_parking(face, cross)
    return face


def end_of_limit():
    face = plate(ROUND, WHITE, GREY, WHITE, rim=0.03)
    for i in (0, 0.1, 0.2):
        face.line([(-0.60 + i, -0.5 - i), (0.5 + i, 0.60 - i)], 0.045, BLACK)
    return face


# Name -> (outline, face). The order is that of the pictures in the model.
SIGNS = {
    "Stop": (OCTAGON, lambda: plate(OCTAGON, WHITE, RED, rim=0.035).text("STOP", 0.56, WHITE, wide=1.5)),
    "Yield": (YIELD, lambda: plate(YIELD, WHITE, RED, WHITE, rim=0.13, middle=0.30)),
    **{f"Speed{limit}": (ROUND, speed(limit)) for limit in (20, 30, 40, 50, 60, 80, 100)},
    "MinimumSpeed30": (ROUND, lambda: ordered(lambda f: f.text("30", 0.66, WHITE, wide=1.2))),
    "MinimumSpeed50": (ROUND, lambda: ordered(lambda f: f.text("50", 0.66, WHITE, wide=1.2))),
    "EndOfLimit": (ROUND, end_of_limit),
    "NoEntry": (ROUND, lambda: plate(ROUND, WHITE, RED, rim=0.035).fill(rectangle(-0.64, -0.15, 0.64, 0.15), WHITE)),
    "NoParking": (ROUND, lambda: blue_with_red(False)),
    "NoStopping": (ROUND, lambda: blue_with_red(True)),
    "NoUTurn": (ROUND, lambda: forbidden(lambda f: uturn(f, BLACK))),
    "NoLeftTurn": (ROUND, lambda: forbidden(lambda f: turn_arrow(f, -1, BLACK))),
    "NoRightTurn": (ROUND, lambda: forbidden(lambda f: turn_arrow(f, 1, BLACK))),
    "NoPassing": (ROUND, lambda: forbidden(overtaking, slash=False)),
    "NoHonking": (ROUND, lambda: forbidden(horn)),
    "NoTrucks": (ROUND, lambda: forbidden(lambda f: truck(f, 0, 0, 1.25, BLACK), slash=False)),
    "KeepRight": (ROUND, lambda: ordered(lambda f: f.arrow([(-0.42, 0.42), (0.44, -0.44)], 0.20, WHITE))),
    "StraightOnly": (ROUND, lambda: ordered(lambda f: f.arrow([(0, -0.60), (0, 0.64)], 0.20, WHITE))),
    "LeftOnly": (ROUND, lambda: ordered(lambda f: turn_arrow(f, -1, WHITE, 0.19))),
    "RightOnly": (ROUND, lambda: ordered(lambda f: turn_arrow(f, 1, WHITE, 0.19))),
    "Roundabout": (ROUND, lambda: ordered(roundabout)),
    "BikeLane": (ROUND, lambda: ordered(lambda f: bicycle(f, 0, 0, 1.05, WHITE))),
    "OneWay": (SQUARE, lambda: notice(BLUE, lambda f: f.arrow([(0, -0.42), (0, 0.78)], 0.30, WHITE, 2.2).text("ONE WAY", 0.26, WHITE, y=-0.66, wide=1.6))),
    "Crossing": (SQUARE, lambda: notice(BLUE, crossing)),
    "Parking": (SQUARE, lambda: notice(BLUE, lambda f: f.text("P", 1.1, WHITE))),
    "Hospital": (SQUARE, lambda: notice(BLUE, lambda f: f.text("H", 1.1, WHITE))),
    "BusStop": (SQUARE, lambda: notice(BLUE, lambda f: bus(f, 0, 0.05, 1.35, WHITE, BLUE))),
    "Fuel": (SQUARE, lambda: notice(BLUE, pump)),
    "SpeedCamera": (SQUARE, lambda: notice(BLUE, camera)),
    "DeadEnd": (SQUARE, lambda: notice(BLUE, dead_end)),
    "LoadingZone": (SQUARE, lambda: notice(GREEN, loading)),
    "School": (TRIANGLE, lambda: warning(children)),
    "RailCrossing": (TRIANGLE, lambda: warning(tracks)),
    "SignalAhead": (TRIANGLE, lambda: warning(lights)),
    "Slippery": (TRIANGLE, lambda: warning(skid)),
    "RoadWorks": (TRIANGLE, lambda: warning(works)),
    "CurveLeft": (TRIANGLE, lambda: warning(lambda f: curve(f, -1))),
    "CurveRight": (TRIANGLE, lambda: warning(lambda f: curve(f, 1))),
    "NarrowRoad": (TRIANGLE, lambda: warning(narrow)),
    "Merge": (TRIANGLE, lambda: warning(merge)),
    "Crossroads": (TRIANGLE, lambda: warning(crossroads)),
    "CarPool": (TALL, lambda: notice(WHITE, car_pool, TALL)),
    "LeftLane": (SQUARE, lambda: notice(WHITE, lambda f: lane_only(f, "Left"))),
    "RightLane": (SQUARE, lambda: notice(WHITE, lambda f: lane_only(f, "Right"))),
    "CenterLane": (SQUARE, lambda: notice(WHITE, lambda f: lane_only(f, "Center"))),
    "EscapeLane": (SQUARE, lambda: notice(BLUE, escape_lane)),
    "Tunnel": (SQUARE, lambda: notice(BLUE, tunnel)),
    "FallingRocks": (TRIANGLE, lambda: warning(rocks)),
    "OpeningBridge": (TRIANGLE, lambda: warning(opening_bridge)),
    "Uphill": (TRIANGLE, lambda: warning(uphill)),
    "BusLane": (ROUND, lambda: ordered(lambda f: bus(f, 0, 0, 1.15, WHITE, BLUE))),
    "WeighingStation": (SQUARE, lambda: notice(BLUE, weighing)),
}


class Smaller:
    """Draws into another picture."""

    def __init__(self, face, part, x, y):
        self.face, self.part, self.x, self.y = face, part, x, y

    def fill(self, points, color):
        self.face.fill([(px * self.part + self.x, py * self.part + self.y) for px, py in points], color)
        return self

    def line(self, points, width, color):
        self.face.line([(px * self.part + self.x, py * self.part + self.y) for px, py in points], width * self.part, color)
        return self

    def disc(self, x, y, radius, color):
        self.face.disc(x * self.part + self.x, y * self.part + self.y, radius * self.part, color)
        return self


def deer(f):
    f.fill([(-0.40, -0.10), (0.14, -0.02), (0.28, 0.14), (0.30, 0.02), (0.20, -0.22), (-0.30, -0.32), (-0.42, -0.22)], BLACK)
    f.line([(0.20, -0.06), (0.32, 0.16), (0.46, 0.12)], 0.10, BLACK).line([(0.31, 0.18), (0.22, 0.36), (0.30, 0.42)], 0.035, BLACK)
    f.line([(0.33, 0.18), (0.38, 0.38), (0.32, 0.46)], 0.035, BLACK)
    for legs in ([(0.14, -0.18), (0.34, -0.28), (0.46, -0.20)], [(0.08, -0.20), (0.26, -0.40), (0.40, -0.40)],
                 [(-0.32, -0.26), (-0.44, -0.46), (-0.58, -0.56)], [(-0.24, -0.28), (-0.28, -0.50), (-0.42, -0.64)]):
        f.line(legs, 0.055, BLACK)


def duck(f, x, y, s):
    f.fill([(x - 0.50 * s, y + 0.22 * s), (x - 0.30 * s, y), (x + 0.26 * s, y), (x + 0.32 * s, y - 0.16 * s), (x + 0.10 * s, y - 0.32 * s), (x - 0.26 * s, y - 0.30 * s)], BLACK)
    f.line([(x + 0.22 * s, y - 0.08 * s), (x + 0.26 * s, y + 0.20 * s)], 0.17 * s, BLACK).disc(x + 0.28 * s, y + 0.28 * s, 0.14 * s, BLACK)
    f.fill([(x + 0.38 * s, y + 0.34 * s), (x + 0.56 * s, y + 0.24 * s), (x + 0.38 * s, y + 0.20 * s)], BLACK)
    f.line([(x - 0.04 * s, y - 0.26 * s), (x - 0.04 * s, y - 0.50 * s), (x + 0.10 * s, y - 0.50 * s)], 0.05 * s, BLACK)


def ducks(f):
    duck(f, 0.20, -0.16, 0.78)
    duck(f, -0.38, -0.42, 0.40)


def open_door(f):
    car(f, 0.18, -0.16, 1.0, BLACK)
    f.fill([(-0.14, -0.30), (-0.52, -0.36), (-0.52, -0.20), (-0.14, -0.08)], BLACK)


def siren(f):
    car(f, 0, -0.26, 1.15, BLACK)
    f.fill(soft(rectangle(-0.11, 0.05, 0.11, 0.17), 0.03), BLUE)
    for side in (-1, 1):
        f.line([(side * 0.19, 0.12), (side * 0.34, 0.16)], 0.045, BLUE).line([(side * 0.13, 0.22), (side * 0.24, 0.34)], 0.045, BLUE)


def ball(f):
    f.disc(0.36, -0.50, 0.14, RED)
    walker(f, -0.12, -0.26, 0.76, BLACK)


# For the interface alone: nobody has put these up in the streets.
PICTURES = {
    "Deer": lambda: warning(lambda f: deer(Smaller(f, 0.72, -0.06, -0.19))),
    "Ducks": lambda: warning(lambda f: ducks(Smaller(f, 0.74, -0.08, -0.21))),
    "OpenDoor": lambda: warning(lambda f: open_door(Smaller(f, 0.9, -0.06, -0.17))),
    "Siren": lambda: warning(lambda f: siren(Smaller(f, 0.8, 0, -0.15))),
    "Ball": lambda: warning(lambda f: ball(Smaller(f, 0.82, -0.04, -0.14))),
}


def board(outline, index, rows, size=0.38, height=2.45):
    """A plate on its pole, facing forward."""
    column, row = index % COLUMNS, index // COLUMNS
    face = [(x * size, y * size) for x, y in outline]
    front = Shape([(-x, 0.013, y) for x, y in face], [])
    uv = [((column + 0.5 + x * 0.5) / COLUMNS, (row + 0.5 - y * 0.5) / rows) for x, y in outline]
    front.faces.append(Face(list(range(len(outline))), paint("#ffffff", "Sign"), True, uv))
    back = prism([(x * size, y * size) for x, y in outline], 0.02, GALVANISED).moved((0, 0.012, 0), (90, 0, 0))
    del back.faces[-2]  # right behind the front: from some metres away, depths are too coarse to tell which is nearer
    low = min(y for _, y in face)
    shape = Shape().add(back, at=(0, 0, height)).add(front, at=(0, 0, height))
    return shape.add(lathe([(0.032, 0), (0.032, height + 0.2), (0, height + 0.2)], GALVANISED, 8), at=(0, -0.05, 0))


def main():
    faces = {name: draw().finished() for name, (_, draw) in SIGNS.items()}
    rows = -(-len(faces) // COLUMNS)
    atlas = Image.new("RGBA", (COLUMNS * SIZE, rows * SIZE), (255, 255, 255, 0))
    folder = os.path.join(ROOT, "assets/resources/Pictures/Signs")
    os.makedirs(folder, exist_ok=True)
    for i, face in enumerate(faces.values()):
        atlas.paste(face, (i % COLUMNS * SIZE, i // COLUMNS * SIZE))
    for name, face in (faces | {name: draw().finished() for name, draw in PICTURES.items()}).items():
        face.quantize(48, method=Image.Quantize.FASTOCTREE).save(os.path.join(folder, name + ".png"), optimize=True)
    opaque = Image.new("RGB", atlas.size, "#b9bec4")
    opaque.paste(atlas, mask=atlas.getchannel("A"))
    out = io.BytesIO()
    opaque.quantize(64, dither=Image.Dither.NONE).save(out, "PNG", optimize=True)
    palette.MATERIALS["Sign"] = palette.Look(roughness=0.75, texture=out.getvalue)  # by which the game knows them
    model = Model(reach=0.5, clearance=0.02)
    for i, (name, (outline, _)) in enumerate(SIGNS.items()):
        model.part(name, board(outline, i, rows), alone=True)
    model.save("Signs")


if __name__ == "__main__":
    main()
