#!/usr/bin/env python3
"""Draws gift boxes, crates and what else the store has, each as a box and its lid: assets/resources/UI/Pictures/Gifts."""
from pathlib import Path

FOLDER = Path(__file__).parents[2] / "assets/resources/UI/Pictures/Gifts"
WIDTH, HEIGHT = 320, 320

# Paper and ribbon, each light and dark.
PAPERS = {
    "Red": ("#ff6b70", "#d8343b", "#fff1c9", "#ffd166"),
    "Blue": ("#5a9dff", "#2466d6", "#ffffff", "#cfe2ff"),
    "Green": ("#3fd587", "#159a55", "#fff1c9", "#ffd166"),
    "Purple": ("#b07cf5", "#7a45cc", "#ffffff", "#e6d6ff"),
    "Yellow": ("#ffd75e", "#f2a413", "#ff7d82", "#d8343b"),
}
# Boards, metal, its edge, and the emblem.
CRATES = {
    "Free": ("#e0a868", "#b87a3d", "#8d5a29", "#6f8bb3", "#48628a", "#2f80ff"),
    "Vip": ("#8f5be0", "#6235b0", "#46228a", "#ffd75e", "#dc9206", "#ffc933"),
}


def picture(name, shapes, gradients):
    stops = "".join(f'<linearGradient id="{key}" gradientUnits="userSpaceOnUse" x1="0" y1="{top}" x2="0" y2="{bottom}">'
                    f'<stop offset="0" stop-color="{light}"/><stop offset="1" stop-color="{dark}"/></linearGradient>'
                    for key, (light, dark, top, bottom) in gradients.items())
    (FOLDER / f"{name}.svg").write_text(
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{WIDTH}" height="{HEIGHT}" viewBox="0 0 {WIDTH} {HEIGHT}">'
        f"<defs>{stops}</defs>{shapes}</svg>\n")


def rect(x, y, width, height, radius, fill, more=""):
    return f'<rect x="{x}" y="{y}" width="{width}" height="{height}" rx="{radius}" fill="{fill}"{more}/>'


def inside(x, width, y=126):
    """What is seen of it once the lid has gone."""
    return (f'<path d="M{x} {y + 26} L{x + 16} {y} H{x + width - 16} L{x + width} {y + 26} Z" fill="#1b2a41"/>'
            f'<path d="M{x + 10} {y + 26} L{x + 23} {y + 5} H{x + width - 23} L{x + width - 10} {y + 26} Z" fill="#0d1b2a"/>')


def gift(name, paper, deep, ribbon, shade):
    box = {"p": (paper, deep, 150, 296), "r": (ribbon, shade, 150, 296)}
    picture(f"{name}Box", f'<ellipse cx="160" cy="296" rx="122" ry="15" fill="#0d1b2a" fill-opacity="0.16"/>'
            + inside(52, 216) + rect(52, 150, 216, 144, 16, "url(#p)") + rect(52, 150, 216, 20, 0, deep, ' fill-opacity="0.45"')
            + rect(138, 150, 44, 144, 0, "url(#r)"), box)
    loops = "".join(
        f'<path d="M160 92 C{160 + s * 30} 30 {160 + s * 104} 22 {160 + s * 98} 62 C{160 + s * 94} 92 {160 + s * 40} 96 160 92 Z" fill="url(#b)"/>'
        f'<path d="M160 90 C{160 + s * 36} 54 {160 + s * 80} 46 {160 + s * 78} 64 C{160 + s * 76} 82 {160 + s * 40} 88 160 90 Z" fill="{shade}"/>'
        for s in (-1, 1))
    picture(f"{name}Lid", loops + rect(38, 96, 244, 60, 14, "url(#p)") + rect(136, 96, 48, 60, 0, "url(#r)")
            + rect(38, 96, 244, 16, 8, "#ffffff", ' fill-opacity="0.25"') + f'<circle cx="160" cy="88" r="19" fill="{ribbon}"/>'
            f'<circle cx="160" cy="91" r="13" fill="{shade}"/>',
            {"p": (paper, deep, 80, 176), "r": (ribbon, shade, 84, 170), "b": (ribbon, shade, 30, 110)})


def bolts(points, colour):
    return "".join(f'<circle cx="{x}" cy="{y}" r="6" fill="{colour}"/>' for x, y in points)


def star(x, y, size, fill):
    from math import cos, pi, sin
    points = " ".join(f"{x + (size if i % 2 == 0 else size * 0.48) * sin(pi * i / 5):.1f},"
                      f"{y - (size if i % 2 == 0 else size * 0.48) * cos(pi * i / 5):.1f}" for i in range(10))
    return f'<polygon points="{points}" fill="{fill}" stroke="{fill}" stroke-width="7" stroke-linejoin="round"/>'


def crate(name, light, board, gap, metal, edge, emblem):
    left, width = 32, 256
    boards = "".join(rect(left, y, width, 3.5, 0, gap, ' fill-opacity="0.75"') for y in (196, 240))
    posts = "".join(rect(x, 148, 44, 148, 10, "url(#m)") for x in (left - 6, left + width - 38))
    badge = (f'<circle cx="160" cy="222" r="47" fill="{edge}"/><circle cx="160" cy="219" r="47" fill="url(#m)"/>'
             f'<circle cx="160" cy="219" r="36" fill="#ffffff"/>' + star(160, 221, 23, emblem))
    picture(f"{name}Box", f'<ellipse cx="160" cy="297" rx="146" ry="15" fill="#0d1b2a" fill-opacity="0.18"/>' + inside(left, width, 122)
            + rect(left, 148, width, 146, 12, "url(#w)") + boards + rect(left, 148, width, 16, 0, gap, ' fill-opacity="0.5"')
            + posts + bolts([(x, y) for x in (left + 16, left + width - 16) for y in (172, 276)], edge) + badge,
            {"w": (light, board, 148, 296), "m": (metal, edge, 130, 330)})
    picture(f"{name}Lid", rect(20, 88, 280, 68, 14, "url(#w)") + rect(20, 121, 280, 3.5, 0, gap, ' fill-opacity="0.75"')
            + rect(20, 88, 280, 14, 7, "#ffffff", ' fill-opacity="0.22"')
            + "".join(rect(x, 84, 48, 76, 10, "url(#m)") for x in (18, 254))
            + bolts([(x, y) for x in (42, 278) for y in (102, 142)], edge)
            + rect(134, 138, 52, 34, 9, "url(#m)") + rect(150, 149, 20, 10, 5, edge),
            {"w": (light, board, 80, 170), "m": (metal, edge, 80, 190)})


def ticket():
    """A scratch card with a corner rubbed free; its stub tears off."""
    edge = lambda y: "".join(f'<circle cx="{x}" cy="{y}" r="7" fill="#1b2a41" fill-opacity="0.16"/>' for x in range(58, 270, 20))
    found = "".join(f'<circle cx="{x}" cy="236" r="21" fill="#ffffff"/>' + star(x, 238, 11, "#ffc933") for x in (104, 160, 216))
    picture("TicketBox", f'<ellipse cx="160" cy="299" rx="126" ry="13" fill="#0d1b2a" fill-opacity="0.16"/>'
            + rect(38, 128, 244, 166, 22, "url(#c)") + rect(56, 178, 208, 98, 16, "#b3452b")
            + found + f'<path d="M56 194 q0 -16 16 -16 h176 q16 0 16 16 v18 q-16 10 -28 -2 q-14 14 -30 2 q-18 12 -34 0 q-16 16 -34 4 '
            'q-20 12 -36 -2 q-16 14 -46 -2 z" fill="url(#f)"/>' + edge(144),
            {"c": ("#ff9a5c", "#f0603a", 128, 296), "f": ("#e3eaf4", "#a9b8ce", 176, 220)})
    picture("TicketLid", rect(38, 48, 244, 92, 22, "url(#c)") + rect(38, 48, 244, 20, 10, "#ffffff", ' fill-opacity="0.25"')
            + star(160, 98, 27, "#fff1c9") + star(92, 100, 15, "#fff1c9") + star(228, 100, 15, "#fff1c9"),
            {"c": ("#ffb074", "#ff8a4f", 48, 140)})


def coin(x, y):
    return (f'<g transform="translate({x} {y})"><circle cx="0" cy="7" r="62" fill="#d98200"/><circle r="62" fill="#ffc933"/>'
            f'<circle r="48" fill="#e89a0c"/><circle cy="2" r="46" fill="url(#g)"/>' + star(0, 4, 25, "#fff8dc") + "</g>")


def coins():
    """More of them for larger prizes."""
    heaps = [[(160, 160)], [(112, 190), (208, 190), (160, 118)], [(92, 216), (228, 216), (160, 228), (116, 138), (204, 138), (160, 86)],
             [(76, 232), (244, 232), (160, 246), (100, 160), (220, 160), (160, 176), (126, 94), (194, 94), (160, 66)]]
    for i, heap in enumerate(heaps):
        picture(f"Coins{i + 1}", "".join(coin(x, y) for x, y in heap), {"g": ("#ffe27a", "#ffb81f", -46, 48)})


def awning():
    """Over the shelves of the store."""
    width, stripe = 1920, 120
    stripes = ""
    for i in range(width // stripe):
        light, dark = (("#ffffff", "#dfe6ef"), ("#f4484e", "#c9313a"))[i % 2]
        x = i * stripe
        stripes += (f'<rect x="{x}" width="{stripe}" height="112" fill="{light}"/>'
                    f'<path d="M{x} 112 h{stripe} v14 a{stripe / 2} 44 0 0 1 -{stripe} 0 z" fill="{dark}"/>')
    (FOLDER / "Awning.svg").write_text(
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="180" viewBox="0 0 {width} 180">{stripes}</svg>\n')


def rays():
    """Light that turns behind a prize."""
    from math import cos, pi, sin
    middle, shapes = WIDTH / 2, ""
    for i in range(12):
        a, b = (2 * pi * (i + share) / 12 for share in (-0.21, 0.21))
        shapes += (f'<path d="M{middle} {middle} L{middle + 158 * sin(a):.1f} {middle - 158 * cos(a):.1f} '
                   f'L{middle + 158 * sin(b):.1f} {middle - 158 * cos(b):.1f} Z" fill="url(#g)"/>')
    (FOLDER / "Rays.svg").write_text(
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{WIDTH}" height="{HEIGHT}" viewBox="0 0 {WIDTH} {HEIGHT}"><defs>'
        f'<radialGradient id="g" gradientUnits="userSpaceOnUse" cx="{middle}" cy="{middle}" r="158"><stop offset="0" stop-color="#ffffff"/>'
        f'<stop offset="0.45" stop-color="#ffffff" stop-opacity="0.55"/><stop offset="1" stop-color="#ffffff" stop-opacity="0"/>'
        f"</radialGradient></defs>{shapes}</svg>\n")


FOLDER.mkdir(parents=True, exist_ok=True)
for kind, colours in PAPERS.items():
    gift(kind, *colours)
for kind, colours in CRATES.items():
    crate(kind, *colours)
rays()
ticket()
coins()
awning()
