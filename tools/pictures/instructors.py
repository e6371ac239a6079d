#!/usr/bin/env python3
"""Draws the instructors that speak to the driver, happy, stern and calm, and the passengers of the free drive:
assets/resources/Pictures/Instructors and Passengers."""
from pathlib import Path

PICTURES = Path(__file__).parents[2] / "assets/resources/Pictures"

# Name: skin, hair, its shape, jacket, shirt, background, glasses.
PEOPLE = {
    "Nora": ("#f2c3a0", "#6b3f22", "long", "#2f80ff", "#ffffff", "#d7e9ff", False),
    "Lea": ("#c98d63", "#24160f", "bun", "#1fb866", "#ffffff", "#d5f5e4", False),
    "Ruth": ("#f4cfb2", "#c9ccd4", "short", "#8a5cd6", "#fff3c9", "#e9defa", True),
    "Tom": ("#f0bd97", "#d39a3a", "short", "#f4484e", "#ffffff", "#ffe0e0", False),
    "Amir": ("#b97e55", "#1d1410", "beard", "#1e3050", "#cfeaf8", "#dbe4f2", False),
    "Otto": ("#f2c9ab", "#dfe3ea", "bald", "#dc9206", "#ffffff", "#fff0cc", True),
}

# The same, and what they wear on the head. They look as their models do: tools/models/people.py.
PASSENGERS = {
    "TouristGuy": ("#f4cba8", "#d4d2cd", "bald", "#a6e3cd", "#ffffff", "#d7e9ff", False, "straw"),
    "PinkGirl": ("#f4cba8", "#d4d2cd", "bun", "#e9a3ad", "#ffffff", "#e9defa", True, ""),
    "Butler": ("#85553a", "#2f2b2e", "short", "#3a4150", "#ffffff", "#dbe4f2", False, "tie"),
    "ProfParking": ("#85553a", "#2f2b2e", "bald", "#4a6a94", "#a6e3cd", "#fff0cc", True, ""),
    "ZooKeeper": ("#f4cba8", "#e8c36a", "short", "#7d8459", "#ffffff", "#d5f5e4", False, ""),
    "FunkyGuy": ("#85553a", "#2f2b2e", "short", "#b3d0de", "#ffffff", "#fff0cc", False, ""),
    "Trainer": ("#b87a52", "#2f2b2e", "curls", "#1fa3a3", "#d5f5e4", "#fff0cc", False, ""),
    "Inspector": ("#f4cba8", "#c8703a", "beard", "#2f80ff", "#d7e9ff", "#fff0cc", False, ""),
    "Stewerdess": ("#b87a52", "#2f2b2e", "bun", "#f4484e", "#ffffff", "#dbe4f2", False, ""),
    "TouristGirl": ("#f4cba8", "#2f2b2e", "long", "#f7f7f4", "#7d8459", "#d5f5e4", False, ""),
    "BlueGirl": ("#b87a52", "#d4d2cd", "curls", "#4a6a94", "#d7e9ff", "#ffe0e0", False, ""),
    "Chef": ("#dfa77c", "#2f2b2e", "short", "#f7f7f4", "#d5dae3", "#ffe0e0", False, "chef"),
    "Doctor": ("#b87a52", "#2f2b2e", "bun", "#f7f7f4", "#a6e3cd", "#d7e9ff", True, ""),
    "Wizard": ("#f4cba8", "#d4d2cd", "beard", "#7a4a6b", "#b58bd0", "#e9defa", False, "wizard"),
}

# The brows, the mouth, and what is behind the head in place of the own background.
MOODS = {
    "Happy": ("M72 84 Q81 77 90 82 M110 82 Q119 77 128 84",
              '<path d="M80 118 Q100 142 120 118 Z" fill="#ffffff" stroke="#8f2f2f" stroke-width="4" stroke-linejoin="round"/>', None),
    "Stern": ("M71 79 L91 88 M129 79 L109 88",
              '<path d="M84 130 Q100 118 116 130" fill="none" stroke="#8f2f2f" stroke-width="5" stroke-linecap="round"/>', "#ffd9d4"),
    "Calm": ("M72 85 Q80 80 90 79 M128 85 Q120 80 110 79",
             '<path d="M87 124 Q100 130 113 124" fill="none" stroke="#8f2f2f" stroke-width="5" stroke-linecap="round"/>', None),
}

WORN = {
    "straw": '<ellipse cx="100" cy="62" rx="66" ry="14" fill="#e2b75c"/><path d="M64 60 Q64 24 100 24 Q136 24 136 60 Z" fill="#f1cf7e"/>'
             '<path d="M64 60 L64 50 Q100 60 136 50 L136 60 Q100 70 64 60 Z" fill="#8f5a34"/>',
    "chef": '<path d="M66 66 L64 44 Q44 34 56 20 Q68 6 82 14 Q100 0 118 14 Q132 6 144 20 Q156 34 136 44 L134 66 Q100 74 66 66 Z" '
            'fill="#ffffff" stroke="#d5dae3" stroke-width="3"/>',
    "wizard": '<path d="M66 64 Q84 30 112 2 Q118 34 134 64 Z" fill="#7a4a6b"/><ellipse cx="100" cy="64" rx="62" ry="12" fill="#65395a"/>'
              '<path d="M102 34 l3 7 7 1 -5 5 1 7 -6 -4 -6 4 1 -7 -5 -5 7 -1 Z" fill="#ffc933"/>',
    "tie": '<path d="M94 162 h12 l-3 9 7 24 -10 5 -10 -5 7 -24 Z" fill="#d23b41"/>',
}


def hair(shape, colour):
    """What lies behind the head, and what lies on it."""
    top = f'<path d="M60 92 Q56 38 100 38 Q144 38 140 92 Q134 66 112 62 Q84 74 60 92 Z" fill="{colour}"/>'
    behind = {
        "long": f'<path d="M54 96 Q50 32 100 32 Q150 32 146 96 L150 152 Q130 164 100 164 Q70 164 50 152 Z" fill="{colour}"/>',
        "bun": f'<circle cx="100" cy="32" r="19" fill="{colour}"/><path d="M58 104 Q52 36 100 36 Q148 36 142 104 Z" fill="{colour}"/>',
        "curls": f'<path d="M48 96 Q30 84 44 66 Q38 44 62 42 Q72 20 100 26 Q128 20 138 42 Q162 44 156 66 Q170 84 152 96 Q154 116 138 120 L62 120 Q46 116 48 96 Z" fill="{colour}"/>',
        "bald": f'<path d="M56 84 Q50 112 62 120 L138 120 Q150 112 144 84 Z" fill="{colour}"/>',
    }.get(shape, "")
    beard = f'<path d="M62 102 Q64 146 100 148 Q136 146 138 102 Q130 120 118 118 Q100 110 82 118 Q70 120 62 102 Z" fill="{colour}"/>'
    return behind, {"bald": "", "beard": top + beard}.get(shape, top)


def face(brows, mouth, glasses):
    frame = ('<circle cx="81" cy="96" r="14" fill="#ffffff" fill-opacity="0.3" stroke="#1b2a41" stroke-width="4"/>'
             '<circle cx="119" cy="96" r="14" fill="#ffffff" fill-opacity="0.3" stroke="#1b2a41" stroke-width="4"/>'
             '<path d="M95 95 h10" stroke="#1b2a41" stroke-width="4"/>' if glasses else "")
    return (f'<circle cx="81" cy="97" r="5.5" fill="#1b2a41"/><circle cx="119" cy="97" r="5.5" fill="#1b2a41"/>'
            f'<path d="{brows}" fill="none" stroke="#3b2a20" stroke-width="5" stroke-linecap="round"/>'
            f'<path d="M99 100 Q104 112 98 113" fill="none" stroke="#1b2a41" stroke-opacity="0.3" stroke-width="4" stroke-linecap="round"/>'
            + mouth + frame)


def portrait(look, mood):
    brows, mouth, backdrop = MOODS[mood]
    skin, colour, shape, jacket, shirt, background, glasses, *worn = look
    behind, top = hair(shape, colour)
    return (
        '<svg xmlns="http://www.w3.org/2000/svg" width="200" height="200" viewBox="0 0 200 200">'
        f'<circle cx="100" cy="100" r="100" fill="{backdrop or background}"/>{behind}'
        f'<path d="M84 130 h32 v32 h-32 Z" fill="{skin}"/>'
        f'<path d="M36 177 Q44 152 82 148 L100 170 L118 148 Q156 152 164 177 Q137 200 100 200 Q63 200 36 177 Z" fill="{jacket}"/>'
        f'<path d="M84 147 L100 178 L116 147 L100 160 Z" fill="{shirt}"/>'
        f'<path d="M62 90 Q60 52 100 52 Q140 52 138 90 Q138 144 100 146 Q62 144 62 90 Z" fill="{skin}"/>'
        f'{top}{face(brows, mouth, glasses)}{"".join(WORN.get(thing, "") for thing in worn)}</svg>\n')


def nobody():
    return ('<svg xmlns="http://www.w3.org/2000/svg" width="200" height="200" viewBox="0 0 200 200">'
            '<circle cx="100" cy="100" r="100" fill="#dbe4f2"/><path d="M62 90 Q60 52 100 52 Q140 52 138 90 Q138 144 100 146 Q62 144 62 90 Z" '
            'fill="#9aa7bc"/><path d="M36 177 Q44 152 82 148 L118 148 Q156 152 164 177 Q137 200 100 200 Q63 200 36 177 Z" fill="#9aa7bc"/></svg>\n')


for folder in ("Instructors", "Passengers"):
    (PICTURES / folder).mkdir(parents=True, exist_ok=True)
for name, look in PEOPLE.items():
    for mood in MOODS:
        (PICTURES / f"Instructors/{name}{mood}.svg").write_text(portrait(look, mood))
for name, look in PASSENGERS.items():
    (PICTURES / f"Passengers/{name}.svg").write_text(portrait(look, "Happy"))
(PICTURES / "Passengers/None.svg").write_text(nobody())
