"""The road kit: one model whose parts fit together on a grid.

Every part fills a cell of 20 m by 20 m around its origin; the roundabout fills 3 by 3. A road runs along the middle of its
cells, forward, and is turned in steps of 90 degrees. Cars keep to the right.

    street   two lanes of 4 m: their middles lie 2 m from the cell's, kerbs at 4 m
    avenue   four lanes of 4 m: 2 m and 6 m, kerbs at 8 m

Kerbs, pavements and plots are 0.15 m high; a meadow for the rest of the world lies a little below the roads. An approach has
its junction ahead of it, at +y (the game's +z); the open sides of a junction lie behind it, then to its right, its left, and
ahead; a bend joins the road behind with the one to its right. Driveways and paths lead 6 m back from the front of a plot.
"""
import os
import sys
from math import atan2, sqrt

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import bmesh
from model import Model
from palette import *
from shapes import *

HALF = 10.0
STREET, AVENUE = 4.0, 8.0
HEIGHT = 0.15


def straight(width, start=-HALF, end=HALF):
    """The outline of a road, `more` metres wider on each side. Every road's shape is such a function."""
    return lambda more: [rectangle(-width - more, start, width + more, end)]


def turned(road, degrees):
    turn = radians(degrees)
    return lambda more: [[(x * cos(turn) - y * sin(turn), x * sin(turn) + y * cos(turn)) for x, y in outline]
                         for outline in road(more)]


def joined(*roads):
    return lambda more: [outline for road in roads for outline in road(more)]


def corner(ahead, across):
    """Fills the corner between a road ahead and one to the right, up to a quarter of an ellipse around the cell's corner."""
    def outline(more):
        x, y = HALF - ahead - more, HALF - across - more
        return [[(-1, -1), (HALF, -1)] + [(HALF - x * cos(a), HALF - y * sin(a)) for a in
                                       (radians(90 - 7.5 * i) for i in range(13))] + [(-1, HALF)]]
    return outline


def crossing(ahead, across):
    corners = [turned(corner(*((ahead, across) if quarter % 2 == 0 else (across, ahead))), quarter * 90)
               for quarter in range(4)]
    return joined(*corners)


def junction(ahead, across):
    """Closed on the far side of the road across."""
    return joined(turned(corner(across, ahead), -90), turned(corner(ahead, across), 180),
                  turned(straight(across), 90))


def bend(width):
    def outline(more):
        arc = [radians(90 + 6 * i) for i in range(16)]
        return [[(HALF + r * cos(a), -HALF + r * sin(a)) for r, way in ((HALF - width - more, 1), (HALF + width + more, -1))
                 for a in arc[::way]]]
    return outline


def disc(radius, x=0, y=0):
    return lambda more: [shifted(circle(radius + more, 48), x, y)]


def neck(width, radius, fillet):
    """Where a road from behind flows into a disc."""
    def outline(more):
        x, r = width + fillet, fillet - more
        y = sqrt((radius + fillet) ** 2 - x * x)
        side = [(x - r * cos(a), y - r * sin(a)) for a in (atan2(y, x) * i / 8 for i in range(9))]
        return [[(px, -py) for px, py in side] + [(-px, -py) for px, py in side[::-1]]]
    return outline


def area_of(x0, y0, x1, y1):
    return lambda more: [rectangle(x0 - more, y0 - more, x1 + more, y1 + more)]


def ground(road, markings, verge=None, half=HALF, islands=(), park=False):
    """A cell with its road. `verge` is where grass grows between kerb and pavement; islands rise out of the road; in a
    park the pavement is a path along the road."""
    edge = rectangle(-half, -half, half, half)
    layers = [(edge, GRASS)] + [(o, PAVING) for o in road(6)] if park else [(edge, PAVING)]
    layers += [(o, GRASS) for o in verge(2.0)] if verge else []
    layers += [(o, KERB) for o in road(0.25)] + [(o, None) for o in road(0)]
    for island in islands:
        layers += [(o, KERB) for o in island(0)] + [(o, GRASS) for o in island(-0.25)]
    raised = drawing(clipped(layers, half)).edit(lambda mesh, _: kerbs(mesh, half))
    # The inner outline keeps the kerb's shade at the kerb.
    surface = drawing(clipped([(o, ASPHALT) for more in (0.05, -0.5) for o in road(more)] + markings, half))
    return surface.add(raised, at=(0, 0, HEIGHT))


def cell(layers):
    return drawing(layers).edit(lambda mesh, _: kerbs(mesh, HALF)).moved((0, 0, HEIGHT))


def clipped(layers, half):
    """Roads widened past the cell's border end at it."""
    def inside(outline):
        return [(min(half, max(-half, x)), min(half, max(-half, y))) for x, y in outline]
    return [(inside(outline), surface) for outline, surface in layers]


def kerbs(mesh, half):
    """Down to the road, and a little deeper where the cell ends."""
    inner, outer = [], []
    for edge in mesh.edges:
        if edge.is_boundary:
            a, b = (v.co for v in edge.verts)
            ends = any(abs(abs(a[axis]) - half) < 0.001 and abs(a[axis] - b[axis]) < 0.001 for axis in (0, 1))
            (outer if ends else inner).append(edge)
    for edges, depth in ((inner, HEIGHT), (outer, HEIGHT * 2)):
        made = bmesh.ops.extrude_edge_only(mesh, edges=edges)["geom"]
        bmesh.ops.translate(mesh, verts=[v for v in made if isinstance(v, bmesh.types.BMVert)], vec=(0, 0, -depth))
    bmesh.ops.bevel(mesh, geom=[e for e in inner if e.is_valid], offset=0.03, segments=1, affect="EDGES", profile=0.5)


def line(x, start, end, color=LINE, width=0.12):
    return [(rectangle(x - width / 2, start, x + width / 2, end), color)]


def dashes(x, start, end, color=LINE, length=2.0, gap=3.0):
    """Whole cells of it join without a jump."""
    layers = []
    at = start + gap / 2
    while at + length <= end + 0.01:
        layers += line(x, at, at + length, color)
        at += length + gap
    return layers


def double_line(start, end):
    return line(-0.12, start, end, LINE_YELLOW) + line(0.12, start, end, LINE_YELLOW)


def edges(width, start=-HALF, end=HALF):
    return line(-width + 0.35, start, end) + line(width - 0.35, start, end)


def zebra(width, y, depth=3.0):
    return [(rectangle(-width + i + 0.25, y - depth / 2, -width + i + 0.75, y + depth / 2), LINE) for i in range(int(width * 2))]


def stop_line(width, y):
    return [(rectangle(0.25, y - 0.2, width - 0.25, y + 0.2), LINE)]


def drain(x, y):
    return [(rectangle(x - 0.25, y - 0.4, x + 0.25, y + 0.4), ASPHALT_DARK)] + \
           [(rectangle(x - 0.19, y - 0.32 + i * 0.14, x + 0.19, y - 0.25 + i * 0.14), IRON) for i in range(5)]


def manhole(x, y):
    return [(shifted(circle(0.42, 16), x, y), ASPHALT_DARK), (shifted(circle(0.34, 16), x, y), IRON)]


def bay(x0, y0, x1, y1):
    """A place to park, open on the side of x0."""
    w = 0.12
    return [(rectangle(x0, y - w / 2, x1, y + w / 2), LINE) for y in (y0, y1)] + [(rectangle(x1 - w, y0, x1, y1), LINE)]


def lanes(kind, start=-HALF, end=HALF):
    if kind == STREET:
        return dashes(0, start, end, LINE_YELLOW) + edges(STREET, start, end)
    return double_line(start, end) + dashes(-4, start, end) + dashes(4, start, end) + edges(AVENUE, start, end)


def approach(width):
    """Zebra stripes and a stop line before a junction ahead."""
    markings = double_line(-HALF, 4) + edges(width, -HALF, 4) + zebra(width, 7) + stop_line(width, 4.3)
    if width == AVENUE:
        markings += line(4, -HALF, 4) + dashes(-4, -HALF, 5)
    return ground(straight(width), markings, straight(width, -HALF, 2) if width == STREET else None)


def car_park():
    """A street from behind widens to a court."""
    def outline(more):
        slant = more * 0.414
        side = [(STREET + more, -HALF), (STREET + more, -7 - slant), (8 + more, -3 - slant), (8 + more, 9.4 + more)]
        return [side + [(-x, y) for x, y in side[::-1]]]
    return outline


def stalls(middles, y0, y1, width=2.8, gap=1.2):
    """Places to park ahead, open behind, with hatched strips between them for opening doors."""
    layers = []
    for x in middles:
        layers += [(rectangle(x + side - 0.06, y0, x + side + 0.06, y1), LINE) for side in (-width / 2, width / 2)]
    for a, b in zip(middles, middles[1:]):
        left, right = a + width / 2 + 0.14, b - width / 2 - 0.14
        y = y0 + 0.2
        while y + 1.1 < y1:
            layers.append(([(left, y), (right, y + 0.8), (right, y + 1.0), (left, y + 0.2)], LINE_YELLOW))
            y += 0.9
    return layers


def parking_lot():
    """Lies on the plot beside a street: places on both sides of an aisle. The way in, from behind, leads down to the street,
    whose kerb is 18.4 m from the middle."""
    lot = [(-9.8, -11), (-4, -11), (-4, -18.4), (4, -18.4), (4, -11), (9.8, -11), (9.8, 12), (-9.8, 12)]
    boxes = [box for i in range(5) for x in (4, -4) for box in bay(x, -10 + i * 4, x * 2.4, -6 + i * 4)]
    arrows = [([(x - 0.08, y), (x + 0.08, y), (x + 0.08, y + 1.2 * way), (x + 0.35, y + 1.2 * way), (x, y + 2 * way),
                (x - 0.35, y + 1.2 * way), (x - 0.08, y + 1.2 * way)][::way], LINE) for x, y, way in ((2, -17, 1), (-2, -13, -1))]
    surface = drawing([(lot, ASPHALT)] + boxes + arrows).edit(lambda mesh, _: sink(mesh, (0, 0, -0.1))).moved((0, 0, 0.04))
    ramp = [(-4, -18.4, 0.04), (4, -18.4, 0.04), (4.6, -19.2, -0.17), (-4.6, -19.2, -0.17), (-4.6, -18.4, -0.17), (4.6, -18.4, -0.17)]
    return surface.add(Shape(ramp, [Face(corners, KERB, True) for corners in ([0, 3, 2, 1], [0, 4, 3], [1, 2, 5])]))


def roundabout():
    arms = joined(straight(STREET, -30, 30), turned(straight(STREET, -30, 30), 90))
    necks = joined(*(turned(neck(STREET, 17.5, 8), quarter * 90) for quarter in range(4)))
    markings = []
    for quarter in range(4):
        sides = double_line(-30, -26) + edges(STREET, -30, -26) + zebra(STREET, -24.2)
        sides += [(rectangle(0.25 + i * 0.9, -19.2, 0.8 + i * 0.9, -18.8), LINE) for i in range(4)]
        markings += [(turned(lambda more: [outline], quarter * 90)(0)[0], surface) for outline, surface in sides]
    return ground(joined(arms, disc(17.5), necks), markings, half=30, islands=[disc(9)], park=True)


def parts():
    street, avenue = straight(STREET), straight(AVENUE)
    yield "Street", ground(street, lanes(STREET) + drain(3.72, 6), street)
    yield "StreetPaved", ground(street, lanes(STREET) + drain(-3.72, 3))
    yield "StreetNoPassing", ground(street, double_line(-HALF, HALF) + edges(STREET), street)
    yield "StreetApproach", approach(STREET)
    yield "StreetZebra", ground(street, lanes(STREET, -HALF, -5) + lanes(STREET, 5, HALF) + zebra(STREET, 0)
                                + stop_line(STREET, -2.6) + [(rectangle(-3.75, 2.4, -0.25, 2.8), LINE)])
    yield "StreetBend", ground(bend(STREET), bend_lines(), bend(STREET))
    yield "StreetCrossing", ground(crossing(STREET, STREET), manhole(0.6, 0.8))
    yield "StreetJunction", ground(junction(STREET, STREET), manhole(-0.5, 1))
    yield "StreetEnd", ground(joined(straight(STREET, -HALF, 0), disc(8), neck(STREET, 8, 3)), [])

    along = joined(street, area_of(-6.4, -9, 6.4, 9))
    boxes = [box for i in range(3) for x in (4, -4) for box in bay(x, -9 + i * 6, x * 1.6, -3 + i * 6)]
    yield "StreetBays", ground(along, dashes(0, -HALF, HALF, LINE_YELLOW) + boxes)
    boxes = [box for i in range(6) for box in bay(4, -9 + i * 3, 9, -6 + i * 3)]
    yield "StreetParking", ground(joined(street, area_of(3, -9, 9, 9)), dashes(0, -HALF, HALF, LINE_YELLOW) + boxes)

    court = car_park()
    yield "CarPark", ground(court, dashes(0, -HALF, -6, LINE_YELLOW) + stalls((-6, -2, 2, 6), 3.7, 9.2))

    yield "ParkingLot", parking_lot()

    yield "Avenue", ground(avenue, lanes(AVENUE) + drain(7.72, 6) + drain(-7.72, -6))
    yield "AvenueApproach", approach(AVENUE)
    yield "AvenueCrossing", ground(crossing(AVENUE, AVENUE), manhole(2, 3))
    yield "AvenueStreetCrossing", ground(crossing(AVENUE, STREET), manhole(2, 1))
    yield "AvenueStreetJunction", ground(turned(junction(STREET, AVENUE), 0), manhole(-2, 1))
    yield "AvenueBend", ground(bend(AVENUE), [])
    yield "Roundabout", roundabout()

    plot = rectangle(-HALF, -HALF, HALF, HALF)
    yield "Lawn", cell([(plot, GRASS)])
    yield "Field", cell([(plot, CROPS)])
    yield "Plaza", cell([(plot, PAVING_DARK), (rectangle(-8, -8, 8, 8), PAVING)])
    yield "Driveway", box((3.2, 6, 0.04), PAVING_DARK).moved((0, -3, 0))
    yield "Path", box((1.2, 6, 0.04), PAVING_DARK).moved((0, -3, 0))
    yield "Meadow", drawing([(rectangle(-600, -600, 600, 600), GRASS)]).moved((0, 0, -0.08))


def bend_lines():
    def arc(radius, start, end, width=0.12):
        angles = [radians(start + (end - start) * i / 8) for i in range(9)]
        return [(HALF + r * cos(a), -HALF + r * sin(a)) for r, way in ((radius - width / 2, 1), (radius + width / 2, -1))
                for a in angles[::way]]
    middle = [(arc(10 + side, 90, 180), LINE_YELLOW) for side in (-0.12, 0.12)]
    return middle + [(arc(radius, 90, 180), LINE) for radius in (6.35, 13.65)]


if __name__ == "__main__":
    model = Model(reach=0.6, ground=False)
    for name, shape in parts():
        model.part(name, shape, alone=True)
    model.save("Roads")
