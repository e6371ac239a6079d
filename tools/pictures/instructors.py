#!/usr/bin/env python3
"""Draws the instructors that speak to the driver, happy and stern: assets/resources/Pictures/Instructors."""
from pathlib import Path

FOLDER = Path(__file__).parents[2] / "assets/resources/Pictures/Instructors"

# Name: skin, hair, its shape, jacket, shirt, background, glasses.
PEOPLE = {
    "Nora": ("#f2c3a0", "#6b3f22", "long", "#2f80ff", "#ffffff", "#d7e9ff", False),
    "Lea": ("#c98d63", "#24160f", "bun", "#1fb866", "#ffffff", "#d5f5e4", False),
    "Ruth": ("#f4cfb2", "#c9ccd4", "short", "#8a5cd6", "#fff3c9", "#e9defa", True),
    "Tom": ("#f0bd97", "#d39a3a", "short", "#f4484e", "#ffffff", "#ffe0e0", False),
    "Amir": ("#b97e55", "#1d1410", "beard", "#1e3050", "#cfeaf8", "#dbe4f2", False),
    "Otto": ("#f2c9ab", "#dfe3ea", "bald", "#dc9206", "#ffffff", "#fff0cc", True),
}


def hair(shape, colour):
    """What lies behind the head, and what lies on it."""
    top = f'<path d="M60 92 Q56 38 100 38 Q144 38 140 92 Q134 66 112 62 Q84 74 60 92 Z" fill="{colour}"/>'
    behind = {
        "long": f'<path d="M54 96 Q50 32 100 32 Q150 32 146 96 L150 152 Q130 164 100 164 Q70 164 50 152 Z" fill="{colour}"/>',
        "bun": f'<circle cx="100" cy="32" r="19" fill="{colour}"/><path d="M58 104 Q52 36 100 36 Q148 36 142 104 Z" fill="{colour}"/>',
        "bald": f'<path d="M56 84 Q50 112 62 120 L138 120 Q150 112 144 84 Z" fill="{colour}"/>',
    }.get(shape, "")
    beard = f'<path d="M62 102 Q64 146 100 148 Q136 146 138 102 Q130 120 118 118 Q100 110 82 118 Q70 120 62 102 Z" fill="{colour}"/>'
    return behind, {"bald": "", "beard": top + beard}.get(shape, top)


def face(happy, glasses):
    brows = ("M72 84 Q81 77 90 82 M110 82 Q119 77 128 84" if happy else "M71 79 L91 88 M129 79 L109 88")
    mouth = ('<path d="M80 118 Q100 142 120 118 Z" fill="#ffffff" stroke="#8f2f2f" stroke-width="4" stroke-linejoin="round"/>'
             if happy else '<path d="M84 130 Q100 118 116 130" fill="none" stroke="#8f2f2f" stroke-width="5" stroke-linecap="round"/>')
    frame = ('<circle cx="81" cy="96" r="14" fill="#ffffff" fill-opacity="0.3" stroke="#1b2a41" stroke-width="4"/>'
             '<circle cx="119" cy="96" r="14" fill="#ffffff" fill-opacity="0.3" stroke="#1b2a41" stroke-width="4"/>'
             '<path d="M95 95 h10" stroke="#1b2a41" stroke-width="4"/>' if glasses else "")
    return (f'<circle cx="81" cy="97" r="5.5" fill="#1b2a41"/><circle cx="119" cy="97" r="5.5" fill="#1b2a41"/>'
            f'<path d="{brows}" fill="none" stroke="#3b2a20" stroke-width="5" stroke-linecap="round"/>'
            f'<path d="M99 100 Q104 112 98 113" fill="none" stroke="#1b2a41" stroke-opacity="0.3" stroke-width="4" stroke-linecap="round"/>'
            + mouth + frame)


def portrait(look, happy):
    skin, colour, shape, jacket, shirt, background, glasses = look
    behind, top = hair(shape, colour)
    return (
        '<svg xmlns="http://www.w3.org/2000/svg" width="200" height="200" viewBox="0 0 200 200">'
        f'<circle cx="100" cy="100" r="100" fill="{background if happy else "#ffd9d4"}"/>{behind}'
        f'<path d="M84 130 h32 v32 h-32 Z" fill="{skin}"/>'
        f'<path d="M36 177 Q44 152 82 148 L100 170 L118 148 Q156 152 164 177 Q137 200 100 200 Q63 200 36 177 Z" fill="{jacket}"/>'
        f'<path d="M84 147 L100 178 L116 147 L100 160 Z" fill="{shirt}"/>'
        f'<path d="M62 90 Q60 52 100 52 Q140 52 138 90 Q138 144 100 146 Q62 144 62 90 Z" fill="{skin}"/>'
        f'{top}{face(happy, glasses)}</svg>\n')


FOLDER.mkdir(parents=True, exist_ok=True)
for name, look in PEOPLE.items():
    for mood in ("Happy", "Stern"):
        (FOLDER / f"{name}{mood}.svg").write_text(portrait(look, mood == "Happy"))
