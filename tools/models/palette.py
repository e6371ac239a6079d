"""The colours and materials of the city, written down once.

A surface is a colour on a material. Colours end up in the vertices, so that a whole street shares a few materials. A
region's name, where there is one, tells it from its neighbours while a model is made.
"""
from collections import namedtuple

import textures

Surface = namedtuple("Surface", "color material region", defaults=("Matte", ""))

# How a material looks: roughness and metal 0..1, opacity, light of its own, a tiling picture and its size in metres.
Look = namedtuple("Look", "roughness metal opacity glow texture tile",
                  defaults=(0.85, 0, 1, None, None, 1))

MATERIALS = {
    "Matte": Look(),
    "Asphalt": Look(roughness=0.9, texture=textures.asphalt, tile=5),
    "Gravel": Look(roughness=1, texture=textures.gravel, tile=3),
    "Paving": Look(texture=textures.paving, tile=2),
    "Grass": Look(roughness=1, texture=textures.grass, tile=4),
    "Field": Look(roughness=1, texture=textures.furrows, tile=5),
    "Leaves": Look(roughness=0.87),           # by which the game knows what frost bleaches
    "Brick": Look(texture=textures.bricks, tile=1.6),
    "Tiles": Look(texture=textures.roof_tiles, tile=1),
    "Paint": Look(roughness=0.3),             # a car's body: its colour is the material's, so the game can change it
    "Rims": Look(roughness=0.3, metal=0.7),   # so are the colours of a car's rims, tyres and trim
    "Tyres": Look(roughness=0.95),
    "Trim": Look(roughness=0.6),
    "Chrome": Look(roughness=0.25, metal=0.9),
    "Rubber": Look(roughness=0.95),
    "Glass": Look(roughness=0.08, opacity=0.45),
    "Pane": Look(roughness=0.12, metal=0.2),  # glass that nobody looks through
    "Lamp": Look(roughness=0.2),              # unlit; the others shine
    "LampWhite": Look(roughness=0.2, glow="#fff4dd"),
    "LampRed": Look(roughness=0.2, glow="#ff2a1a"),
    "LampGreen": Look(roughness=0.2, glow="#20ff70"),
    "LampAmber": Look(roughness=0.2, glow="#ff9a1f"),
    "NightWindow": Look(roughness=0.12, glow="#ffc46b"),
    "NightCabin": Look(roughness=0.12, glow="#ffc46b"),  # of a tram, which is lit all night
    "NightLamp": Look(roughness=0.3, glow="#ffdf9e"),
    "NightSign": Look(roughness=0.5, glow="#ffffff"),
}


def paint(color, material="Matte"):
    return Surface(color, material)


# Ground
ASPHALT = paint("#767479", "Asphalt")
ASPHALT_DARK = paint("#636267", "Asphalt")
LINE = paint("#fbf8f0", "Asphalt")
LINE_YELLOW = paint("#fbc23c", "Asphalt")
KERB = paint("#d3ccbd", "Paving")
PAVING = paint("#e6dac4", "Paving")
PAVING_DARK = paint("#cdbfa6", "Paving")
GRASS = paint("#96b867", "Grass")
CROPS = paint("#86aa58", "Field")
EARTH = paint("#9b7653")
WATER = paint("#6fc3d6", "Pane")

# Plants
LEAF = [paint(c, "Leaves") for c in ("#6f9f45", "#86b44e", "#a3c659", "#5d8f4a")]
LEAF_GOLD = [paint(c, "Leaves") for c in ("#bccb4a", "#d2da5e", "#a5ba41")]  # as fresh in May as blossom and green
NEEDLE = [paint(c, "Leaves") for c in ("#3f7a57", "#4f8d62", "#62a070")]
BLOSSOM = [paint(c, "Leaves") for c in ("#f3b6c1", "#f8cdd2", "#e99cae")]
TRUNK = paint("#8b6346")
BIRCH = paint("#ece6da")
FLOWERS = [paint(c) for c in ("#f26d5b", "#f9c74f", "#ffffff", "#c77dff")]

# Walls and roofs
WHITE = paint("#faf6ed")
CREAM = paint("#f6e6c8")
SAND = paint("#ecd0a0")
APRICOT = paint("#f2b98a")
CORAL = paint("#e5826a")
BRICK = paint("#cf7a5f", "Brick")
MINT = paint("#b4d6c2")
SKY = paint("#b3d0de")
LILAC = paint("#cdc3df")
STONE = paint("#cfc8ba")
CONCRETE = paint("#b9b7b1")
TILES = paint("#d4664b", "Tiles")
TILES_DARK = paint("#9c5446", "Tiles")
SLATE = paint("#74808f", "Tiles")
WOOD = paint("#b5804f")
WOOD_DARK = paint("#7d5639")

# Things
STEEL = paint("#9aa1a8")
IRON = paint("#454b55")
BLACK = paint("#2b2d33")
GALVANISED = paint("#bfc4c7")
RED = paint("#dc4136")
ORANGE = paint("#f0802f")
YELLOW = paint("#f8c537")
GREEN = paint("#43a663")
BLUE = paint("#2f74bd")
NAVY = paint("#2c4a72")
TEAL = paint("#2f9c95")

# Shiny and glowing
PANE = paint("#7fa9bd", "Pane")
PANE_DARK = paint("#4c6f86", "Pane")
WINDOW = paint("#8fb4c4", "NightWindow")
CABIN_WINDOW = paint("#8fb4c4", "NightCabin")
GLASS = paint("#4f6e7c", "Glass")
CHROME = paint("#d6dade", "Chrome")
RUBBER = paint("#2d2e33", "Rubber")
BODY = paint("#ffffff", "Paint")


def darker(surface, part=0.86):
    return surface._replace(color="#" + "".join(f"{int(int(surface.color[i:i + 2], 16) * part):02x}" for i in (1, 3, 5)))


def slight(surface):
    """Of something flat that lies on a large face: its shadow would spread over all of that."""
    return surface._replace(region="Slight")


def linear(color):
    """A "#rrggbb" colour as it is added up by light."""
    values = [int(color[i:i + 2], 16) / 255 for i in (1, 3, 5)]
    return [v / 12.92 if v <= 0.04045 else ((v + 0.055) / 1.055) ** 2.4 for v in values]
