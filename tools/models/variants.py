"""What tells the garage's cars of one body apart: python3 tools/models/variants.py

Reads cars.csv beside it. Writes CarsPrefab/<id>, for cars of two colours the picture Pictures/Paint/<id>, and the figures in
Garage/Cars.json, and the names in Localisation.csv.
"""
import csv
import json
import math
import os
import random

from PIL import Image, ImageDraw

HERE = os.path.dirname(os.path.abspath(__file__))
ASSETS = os.path.join(HERE, "../../assets/resources")
SIZE = 512
CLEAR = "#00000000"  # what patterns and decals are on: any paint
PAINTS = ("DC3A2A", "F2792B", "F4C62F", "9CCB2E", "2D6444", "6FC9AC", "1F6F7C", "3F8FD6", "23407E", "7A5BC4", "7A2B52", "EF6A55", "7A4630",
          "C99A3C", "F2E6CF", "4A505A", "1C2129")
ALIKE = 20  # below this difference, nobody would pay for another paint
ON_THE_ROOF = "Hatchback", "CityCar", "Estate", "Suv"  # where a spoiler stands there
OPTIONS = {"ColorPrc": 1, "DecalPrc": 2, "RimPrc": 4, "SplrPrc": 8, "NeonPrc": 16}  # their bits in Cust_Op
# Not faster in the end, but away from a light before others: for each 500 revolutions.
PULLS_EARLY = {"VehicleControl.efficiencyTableStep": 500, "VehicleControl.efficiencyTable": [3.2, 2.9, 2.5, 2.1, 1.75, 1.55, 1.35, 1.3]}
ROOFS = "Rack", "Luggage", "Boards", "Lights", "Cooler"

# Of a body, as parts of its height, length and width: the windows' lower edge, the roof from the rear window to the windscreen, and
# how wide that is: beyond it the shoulders below the windows are seen from above, too.
SHAPES = {"CityCar": (0.61, 0.12, 0.62, 0.775), "Hatchback": (0.61, 0.11, 0.57, 0.775), "Sedan": (0.62, 0.29, 0.57, 0.75),
          "Estate": (0.61, 0.10, 0.57, 0.775), "Classic": (0.66, 0.28, 0.61, 0.765), "Suv": (0.64, 0.10, 0.62, 0.775),
          "Crossover": (0.66, 0.30, 0.59, 0.705), "Offroader": (0.64, 0.04, 0.66, 0.865), "Coupe": (0.66, 0.31, 0.52, 0.67),
          "Muscle": (0.66, 0.30, 0.51, 0.69), "SportsCar": (0.68, 0.35, 0.53, 0.61), "Hypercar": (0.75, 0.38, 0.55, 0.55),
          "Concept": (0.64, 0.36, 0.59, 0.685), "Limousine": (0.62, 0.21, 0.69, 0.745), "Vintage": (0.65, 0.16, 0.61, 0.84),
          "Pickup": (0.63, 0.375, 0.66, 0.795), "Van": (0.59, 0.02, 0.75, 0.87)}


LONG, HIGH, BROAD = 4.6, 1.45, 1.85  # metres: what a round dot is made for


class Paint:
    """A picture that runs from the tail to the nose. Its middle half is the car from above, the rest are the flanks, down to the road."""

    def __init__(self, color):
        self.scale = 4 * SIZE
        self.picture = Image.new("RGBA" if color == CLEAR else "RGB", (self.scale, self.scale), color)
        self.draw = ImageDraw.Draw(self.picture)

    def outline(self, points, color):
        self.draw.polygon([(x * self.scale, y * self.scale) for x, y in points], fill=color)

    def top(self, rear, front, inner, outer, color):
        """On both sides of the middle, in parts of half the width."""
        for side in (-1, 1):
            a, b = (0.5 + side * part / 4 for part in (inner, outer))
            self.outline([(rear, a), (front, a), (front, b), (rear, b)], color)

    def flank(self, points, color):
        """(along the car, up the car)"""
        for side in (-1, 1):
            self.outline([(x, 0.5 + side * (0.5 - up / 4)) for x, up in points], color)

    def save(self, path, size=SIZE):
        os.makedirs(os.path.dirname(path), exist_ok=True)
        self.picture.resize((size, size), Image.LANCZOS).quantize(32).save(path, optimize=True)


def strip(low, high, rear=0.19, front=0.81):
    """From wheel to wheel: beyond them the flank turns into the bumpers, which show the car from above."""
    return [(rear, low), (front, low), (front, high), (rear, high)]


def painted(pattern, first, second, third, belt=0.63, rear=0.32, front=0.56, wide=0.75):
    paint = Paint(first)
    if pattern == "Stripes":
        paint.top(0, 1, 0.07, 0.27, second)
    elif pattern == "Stripe":
        paint.top(0, 1, 0, 0.16, second)
        paint.top(0, 1, 0.20, 0.23, second)
    elif pattern == "Ribbon":  # seen on any paint
        paint.top(0, 1, 0, 0.34, second)
        paint.top(0, 1, 0.09, 0.26, third)
    elif pattern == "Roof":
        paint.top(rear - 0.02, front + 0.02, 0, wide, second)
        end = rear - 0.02 if rear > 0.29 else 0  # beside a flat rear window its posts are seen half from above
        paint.flank(strip(belt + 0.035, 1, end, 1), second)
    elif pattern == "Belt":
        paint.flank(strip(0, belt * 0.62), second)
        paint.flank(strip(belt * 0.64, belt * 0.67), third)
    elif pattern == "Band":
        paint.flank(strip(belt * 0.58, belt * 0.80), second)
        paint.flank(strip(belt * 0.50, belt * 0.54), second)
    elif pattern == "Slash":
        for at, width in ((0.30, 0.10), (0.43, 0.035)):
            paint.flank([(at, 0), (at + width, 0), (at + width + 0.16, 1), (at + 0.16, 1)], second)
            for up, inner, outer in ((belt, wide, 1), (1, 0, wide)):  # the shoulders, the roof
                paint.top(at + 0.16 * up, at + 0.16 * up + width, inner, outer, second)
    elif pattern == "Checks":
        for i in range(7, 19):  # between the wheels
            for row in (0, 1):
                low = belt * (0.52 + 0.13 * row)
                paint.flank(strip(low, low + belt * 0.13, i / 26, (i + 1) / 26), (second, third)[(i + row) % 2])
    elif pattern == "Flames":
        tongues = [(1, 0.15), (1, 0.62), (0.86, 0.60), (0.70, 0.63), (0.80, 0.53), (0.58, 0.55), (0.44, 0.50), (0.62, 0.47), (0.72, 0.43),
                   (0.52, 0.40), (0.38, 0.33), (0.58, 0.34), (0.74, 0.33), (0.60, 0.26), (0.80, 0.24), (0.86, 0.15)]
        paint.top(0.96, 1, 0, 1, second)  # all around the nose, where flanks and bonnet meet
        paint.flank(tongues, second)
        paint.flank([(1 - (1 - x) * 0.6, 0.38 + (up - 0.38) * 0.7) for x, up in tongues], third)
        for x, end in ((0.15, 0.70), (0.42, 0.74), (0.68, 0.72)):
            for side in (-1, 1):
                paint.outline([(1, 0.5 + side * (x - 0.15) / 4), (1, 0.5 + side * (x + 0.15) / 4), (end, 0.5 + side * x / 4)], second)
    elif pattern == "Dots":
        # Round on the car, and clear of the edges beyond which they would be drawn out.
        chance, dots = random.Random(4), []
        for _ in range(6000):
            size, x, flank = chance.uniform(0.045, 0.085), chance.uniform(0.1, 0.9) * LONG, chance.random() < 0.5
            if flank:
                up, side = chance.uniform(0.22, belt * 0.88), chance.choice((-1, 1))
                y, metres = 0.5 + side * (0.5 - up / 4), 4 * HIGH
            else:
                y, metres = 0.5 + chance.uniform(-1, 1) * (wide - 0.1) / 4, 2 * BROAD
            near = [d for d in dots if d[3] == metres and math.hypot(x - d[0], (y - d[1]) * metres) < size + d[2] + 0.1]
            if near:
                continue
            dots.append((x, y, size, metres))
            paint.draw.ellipse([(x - size) / LONG * paint.scale, (y - size / metres) * paint.scale,
                                (x + size) / LONG * paint.scale, (y + size / metres) * paint.scale],
                               fill=chance.choice((second, second, third)))
    return paint


def template(car):
    name, has_roof = car["Name"], car["extra"] in ROOFS
    fields = {"Cars.carName": name, "CarModel.paint": car["paint"], "CarModel.rims": car["rims_colour"]}
    if car["pattern"]:
        fields["CarModel.pattern"] = "Pictures/Paint/" + name
    for key in ("wheelSize", "lift"):
        if float(car[key]) != (key == "wheelSize"):
            fields["CarModel." + key] = float(car[key])
    if float(car["lift"]):
        fields["Body/Shadow/position"] = [0, -float(car["lift"]), 0]
    if car["extra"]:
        place = "Roof/Load/MeshRenderer." if has_roof else "Spoiler/Load/MeshRenderer."
        fields[place + "model"] = "Models/Cars/" + ("Roofs" if has_roof else "Spoilers")
        fields[place + "part"] = car["extra"]
        if car["body"] in ON_THE_ROOF and not has_roof:
            fields["Spoiler/Load/scale"] = [0.62, 0.85, 0.9]  # the roof is narrower than a boot
        if not has_roof:
            lined = car["pattern"] in ("Stripes", "Stripe", "Checks", "Slash", "Flames")
            fields[place + "colors"] = {"Paint": car["second" if lined else "paint"]}
            fields["Wing/active"] = False
    if car["slogan"]:
        fields["Slogan/MeshRenderer.part"] = car["slogan"]
    if car["driven"] != "front":
        fields["VehicleControl.carWheels"] = {"wheels": {"backWheelDrive": True} | ({"frontWheelDrive": False} if car["driven"] == "rear" else {})}
    if car["early"] == "1":
        fields |= PULLS_EARLY
    fields["VehicleControl.carSetting"] = {"LimitForwardSpeed": int(car["Spd"]), "carPower": float(car["carPower"]),
                                           "brakePower": int(car["brakePower"]), "stiffness": float(car["stiffness"])}
    lines = ",\n        ".join(f"{json.dumps(key)}: {json.dumps(value)}" for key, value in fields.items())
    return f'{{\n    "name": "{name}", "template": "Cars/{car["body"]}",\n    "set": {{\n        {lines}\n    }}\n}}\n'


def difference(one, other):
    """Of two colours, as eyes see it: 100 lies between black and white."""
    def seen(color):
        linear = [(c / 12.92 if c <= 0.04045 else ((c + 0.055) / 1.055) ** 2.4) for c in (int(color[i:i + 2], 16) / 255 for i in (0, 2, 4))]
        x, y, z = (sum(a * b for a, b in zip(row, linear)) ** (1 / 3) for row in
                   ((0.4339, 0.3762, 0.1899), (0.2126, 0.7152, 0.0722), (0.0177, 0.1095, 0.8729)))
        return 116 * y - 16, 500 * (x - y), 200 * (y - z)
    return math.dist(seen(one), seen(other))


def choose_paints(prices, car):
    """Each differs from the car's own colour, from its pattern and from the others; one that doesn't gives way."""
    taken = [car["paint"][1:], *([car["second"][1:]] if car["pattern"] else [])]
    is_new = lambda color: all(difference(color, other) >= ALIKE for other in taken)
    wanted = [price["Col"][:6] for price in prices[1:]]
    first = int(car["No"]) * 5 % len(PAINTS)  # so that not all cars sell the same
    for price in prices[1:]:
        color = price["Col"][:6]
        if not is_new(color):
            color = next(paint for paint in PAINTS[first:] + PAINTS[:first] if is_new(paint) and paint not in wanted)
            price["Col"] = color + "FF"
        taken.append(color)


def list_car(catalogue, car):
    """Puts the car's figures into the catalogue. Prices stay; a kind of option that is new on it costs what it costs on its shelf."""
    entry = catalogue[car["Name"]]
    entry |= {"A_name": car["body"], "Typ": car["Typ"], "Spd": int(car["Spd"]), "Hlth": int(car["Hlth"]), "Cust_Op": int(car["Cust_Op"])}
    entry["ColorPrc"][0]["Col"] = car["paint"][1:].upper() + "FF"
    choose_paints(entry["ColorPrc"], car)
    for kind, bit in OPTIONS.items():
        prices = entry.pop(kind, None)
        if entry["Cust_Op"] & bit:
            entry[kind] = prices or next(one[kind] for one in catalogue.values() if one["Catgry"] == entry["Catgry"] and kind in one)


def written(entry):
    figures = json.dumps({key: value for key, value in entry.items() if key not in OPTIONS})[:-1]
    return ",\n         ".join([figures] + [f'"{kind}": {json.dumps(entry[kind])}' for kind in OPTIONS if kind in entry]) + "}"


def name_cars(path, titles):
    """A car's name is the text whose key is its id. It is the same in all languages."""
    with open(path) as file:
        rows = [row for row in file.read().splitlines() if row.split(",")[0] not in titles]
    place = next(i for i, row in enumerate(rows) if row.startswith("UnlockPopup.NewCar.Text,")) + 1
    rows[place:place] = [id + f",{title}" * rows[0].count(",") for id, title in titles.items()]
    with open(path, "w") as file:
        file.write("\n".join(rows) + "\n")


if __name__ == "__main__":
    path = os.path.join(ASSETS, "Garage/Cars.json")
    with open(path) as file:
        cars = json.load(file)
    catalogue = {entry["Name"]: entry for entry in cars["Cardata"]}
    titles = {}
    with open(os.path.join(HERE, "cars.csv")) as table:
        for car in csv.DictReader(table):
            titles[car["Name"]] = car["title"]
            with open(os.path.join(ASSETS, "CarsPrefab", car["Name"] + ".template.json"), "w") as file:
                file.write(template(car))
            list_car(catalogue, car)
            if car["pattern"]:
                picture = painted(car["pattern"], CLEAR, car["second"], car["third"] or car["second"], *SHAPES[car["body"]])
                picture.save(os.path.join(ASSETS, "Pictures/Paint", car["Name"] + ".png"))
    name_cars(os.path.join(ASSETS, "Localisation.csv"), titles)
    with open(path, "w") as file:
        file.write('{\n    "Name": "YVB",\n    "Version": %s,\n    "Cardata": [\n        ' % cars["Version"])
        file.write(",\n        ".join(map(written, catalogue.values())) + "\n    ]\n}\n")
    for name, look in {"Ribbon": ("Ribbon", "#24437e", "#f4f1ea"), "Fire": ("Flames", "#f2792b", "#f8c537"),
                       "Finish": ("Checks", "#1c2129", "#f4f1ea"), "Confetti": ("Dots", "#ef6a55", "#f8c537")}.items():
        painted(look[0], CLEAR, *look[1:]).save(os.path.join(ASSETS, "Pictures/Decals", name + ".png"), 2 * SIZE)
