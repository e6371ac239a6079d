"""The car: engines, horns, blinker, tyres, doors, rain on its roof, crashes. Within each of three
levels all are equally loud.

An engine has three loops: Idle at its slowest, Low at cruising speed without gas, High at the same speed with gas, so that the
two crossfade without a seam. Played at pitch p they sound like p times that speed.
"""
from dataclasses import dataclass

from synth import *

INSIDE, RUNNING, ALARM = -28, -20, -15  # decibels: what only the driver hears; what goes on and on; what must be heard

# What is left of a push behind the pipe and the silencer, of the air that is drawn in, of the gas that rushes, and of
# valves and chains.
PIPE = {20: -60, 35: -14, 60: -6, 95: -1, 140: -3, 210: 4, 300: 1, 420: 7, 600: 3, 900: 6, 1500: 2, 2600: -2, 4500: -12,
        9000: -34}
AIRBOX = {80: -40, 250: -8, 480: 2, 800: 0, 1300: 2, 3000: -8, 8000: -36}
RUSH = {150: -30, 500: -6, 1200: 0, 2600: -3, 5000: -12, 12000: -34}
METAL = {900: -40, 2200: 0, 4200: 2, 7000: -8, 14000: -30}


@dataclass
class Engine:
    cylinders: int
    idle: float           # turns a minute
    cruise: float         # of the other two loops
    size: float = 1       # of its pipes: 2 sounds an octave lower
    rough: float = 1      # how unlike each other its pushes are
    intake: float = 0.55
    metal: float = 0.03   # valves and chains; the knocking of a diesel
    bite: float = 0.55    # how hard it is driven into distortion


ENGINES = {
    "Small": Engine(4, 800, 1300),
    "Big": Engine(6, 700, 1200, size=1.2, rough=0.7, intake=0.45),
    "Sports": Engine(8, 900, 1700, size=1.1, rough=1.2, intake=0.9, metal=0.05, bite=1.1),
    "Diesel": Engine(6, 600, 950, size=1.25, rough=1.5, intake=0.3, metal=0.40, bite=0.9)}


def level(samples):
    return np.sqrt((samples ** 2).mean())


def pulses(length, moments, spread, generator, cylinders):
    """One push for each moment, in samples. No cylinder is like the next, and no push like the one before."""
    train = np.zeros(length)
    own = generator.normal(1, 0.08, cylinders)
    for i, at in enumerate(moments):
        whole, part = divmod(at, 1)
        force = own[i % cylinders] * generator.normal(1, spread)
        train[int(whole) % length] += force * (1 - part)
        train[int(whole + 1) % length] += force * part
    return train


def push(seconds):
    """The pressure of one push: a steep rise, then a suck."""
    t = time(0.05)
    return t / seconds * np.exp(1 - t / seconds) - 0.45 * t / (3 * seconds) * np.exp(1 - t / (3 * seconds))


def running(length, moments, gas, generator, kind=ENGINES["Small"]):
    """An engine whose cylinders fire at these moments."""
    moments = np.asarray(moments)
    gap = length / len(moments)
    spread = (0.05 if gas else 0.16) * kind.rough
    jitter = generator.normal(0, spread / 12 * gap, len(moments))

    def train(at, unevenness, through):
        return filtered(pulses(length, at, unevenness, generator, kind.cylinders), through) if through else \
            pulses(length, at, unevenness, generator, kind.cylinders)
    exhaust = convolved(train(moments + jitter, spread, None), push((0.0011 if gas else 0.0019) * kind.size))
    exhaust /= level(exhaust)
    intake = convolved(train(moments + 0.4 * gap, spread, None), push(0.0007))
    rush = generator.normal(0, 1, length) * (0.35 + np.abs(filtered(exhaust, {1: 0, 200: 0, 400: -30})))
    metal = train(np.concatenate([moments, moments + gap / 2]), 0.3, METAL)
    pipe = {hertz / kind.size: gain for hertz, gain in PIPE.items()}
    mix = (filtered(exhaust, pipe) + kind.intake * (1 if gas else 0.22) * filtered(intake / level(intake), AIRBOX)
           + (0.10 if gas else 0.05) * filtered(rush, RUSH) + kind.metal * metal / level(metal))
    mix = np.tanh(kind.bite * mix / level(mix))
    return mix - mix.mean()


def engine(kind, speed, gas, seed):
    cycle = 120 / speed * RATE
    cycles = round(2.6 * RATE / cycle)
    length = round(cycles * cycle)
    moments = np.arange(cycles * kind.cylinders) / (cycles * kind.cylinders) * length
    return turned_to_rest(running(length, moments, gas, np.random.default_rng(seed), kind))


for number, (name, kind) in enumerate(ENGINES.items()):
    for loop, speed, gas in (("Idle", kind.idle, False), ("Low", kind.cruise, False), ("High", kind.cruise, True)):
        sound(f"Engine{name}{loop}", level=RUNNING)(lambda kind=kind, speed=speed, gas=gas, seed=11 + number * 3: engine(kind, speed, gas, seed))


@sound("EngineStart", level=RUNNING)
def engine_start():
    """The starter turns it over, it catches, revs up and settles at idle."""
    t = time(2.5)
    speed = 230 + 1350 * swell(t, 0.82, 1.15) - 780 * swell(t, 1.3, 2.1)
    turned = np.cumsum(speed / 120 * 4) / RATE
    moments = np.searchsorted(turned, np.arange(1, turned[-1]))
    fired = running(len(t), moments, False, np.random.default_rng(31)) * swell(t, 0.78, 0.95)
    # Each cylinder that is pressed together holds the starter up.
    strain = 1 - 0.12 * np.cos(2 * np.pi * turned)
    whirr = sum(np.sin(2 * np.pi * k * np.cumsum(410 * strain) / RATE) / k ** 0.8 for k in (1, 2, 3, 5))
    grind = filtered(noise(2.5, 32), {200: -20, 700: 0, 2500: -2, 6000: -14})
    starter = (0.16 * whirr + 0.5 * grind) * (0.65 - 0.35 * np.cos(2 * np.pi * turned)) * swell(t, 0, 0.03)
    starter = filtered(starter, {60: -20, 200: -4, 800: 0, 3000: -6, 9000: -26}) * (1 - swell(t, 0.85, 1.0))
    return (fired + 0.8 * starter) * (1 - swell(t, 2.0, 2.5))


@sound("GearChange", level=INSIDE)
def gear_change():
    t = time(0.22)
    lever = struck(t, [(170, 0.06, 0.7), (430, 0.05, 0.4), (1250, 0.03, 0.25), (2900, 0.015, 0.2)]) * swell(t, 0, 0.002)
    return ended(lever + 0.5 * np.roll(lever, round(0.05 * RATE)) * (t > 0.05))


def horn(tones, seconds, color, bend):
    """Horns that sound together. Their sound swells around the colour, in hertz."""
    t = time(seconds + 0.1)
    tone = 0
    for hertz in tones:
        turn = 2 * np.pi * np.cumsum(hertz * (1 - bend * fade(t, 0.08))) / RATE
        tone += sum(np.sin(k * turn + k * k) * np.exp(-((np.log2(k * hertz / color)) / 1.6) ** 2) for k in range(1, 18))
    tone *= swell(t, 0, 0.012) * (1 - swell(t, seconds - 0.08, seconds))
    return ended(room(tone, 0.35, 0.12))


@sound("Horn", level=ALARM)
def horn_of_a_car(): return horn((415, 521), 0.60, 1150, 0.03)


@sound("HornTruck", level=ALARM)
def horn_of_a_truck(): return horn((147, 185, 220), 1.1, 620, 0.07)


@sound("Siren", level=ALARM)
def siren():
    """A loop: a fourth up and down again."""
    t = time(2)
    hertz = np.where(t < 1, 435, 580)  # whole turns in each second, so that no seam is heard
    turn = 2 * np.pi * np.cumsum(hertz) / RATE
    return sum(np.sin(k * turn + k * k) * np.exp(-((np.log2(k * hertz / 1300)) / 1.3) ** 2) for k in range(1, 14))


@sound("BlinkerTick", level=INSIDE)
def blinker_tick():
    t = time(0.07)
    relay = struck(t, [(950, 0.018, 0.5), (2350, 0.014, 0.6), (4600, 0.008, 0.4)]) * swell(t, 0, 0.0005)
    return ended(relay)


@sound("TyreSkid", level=RUNNING)
def tyre_skid():
    """A loop. Rubber that grips and slips, hundreds of times a second."""
    length = 1.8
    squeal = 0
    for i, (hertz, force) in enumerate([(820, 1), (1090, 0.7), (1430, 0.35)]):
        turn = hertz * (1 + 0.05 * wander(length, 6, 41 + i) + 0.05 * wander(length, 45, 45 + i))
        own = force * (0.75 + 0.35 * wander(length, 11, 51 + i))
        squeal += own * (turning(turn) + 0.35 * turning(2 * turn) + 0.16 * turning(3 * turn))
    rough = 1 + 0.4 * wander(length, 70, 61)
    rubber = filtered(noise(length, 62), {120: -16, 350: -2, 900: 0, 2500: -6, 7000: -24})
    return turned_to_rest(np.tanh(0.5 * squeal * rough + 1.3 * rubber))


def crumple(seconds, pieces, low, high, over, ring, seed):
    """Many small things that break one after the other."""
    samples = quiet(seconds)
    generator = np.random.default_rng(seed)
    for _ in range(pieces):
        hertz = low * (high / low) ** generator.random()
        t = time(0.25)
        piece = struck(t, [(hertz * k, ring * generator.uniform(0.4, 1.2), 1 / k) for k in (1, 1.47, 2.09, 2.56)])
        add(samples, piece * swell(t, 0, 0.0008), generator.random() ** 2 * over, generator.uniform(0.2, 1))
    return samples / np.abs(samples).max()


@sound("CrashMetal", level=ALARM)
def crash_metal():
    """Sheets that bend and scrape."""
    t = time(1.4)
    sheets = crumple(1.4, 70, 140, 1900, 0.5, 0.35, 76)
    scrape = filtered(noise(1.4, 77), {300: -14, 1100: 0, 2600: 0, 6000: -14}) * fade(t, 0.8) * (0.6 + 0.4 * np.abs(wander(1.4, 60, 78)))
    return ended(room(np.tanh(1.5 * sheets + 0.6 * scrape * swell(t, 0, 0.01)), 0.5, 0.1), 0.2)


@sound("CrashGlass", level=ALARM)
def crash_glass():
    """It bursts, and the pieces fall."""
    burst = filtered(noise(1.5, 79), {1500: -18, 4000: 0, 9000: -2, 15000: -12}) * fade(time(1.5), 0.12)
    return ended(room(crumple(1.5, 160, 2400, 9800, 1.1, 0.09, 80) + 0.9 * burst, 0.4, 0.1), 0.2)


@sound("CollisionSoft", level=RUNNING)
def collision_soft():
    t = time(0.55)
    thump = sine(62 + 60 * fade(t, 0.1), t) * fade(t, 0.3) * swell(t, 0, 0.003)
    plastic = crumple(0.55, 14, 240, 1300, 0.09, 0.09, 71)
    scrape = filtered(noise(0.55, 72), {100: -10, 500: 0, 1800: -8, 6000: -28}) * fade(t, 0.18)
    return ended(thump + 0.45 * plastic + 0.5 * scrape, 0.1)


@sound("CollisionHard", level=ALARM)
def collision_hard():
    t = time(1.7)
    thump = sine(45 + 90 * fade(t, 0.12), t) * fade(t, 0.5) * swell(t, 0, 0.002)
    metal = crumple(1.7, 90, 180, 3200, 0.32, 0.2, 73)
    glass = crumple(1.7, 60, 3300, 8200, 1.0, 0.12, 74)
    burst = filtered(noise(1.7, 75), {60: -4, 300: 0, 1500: -4, 6000: -16}) * fade(t, 0.35)
    mix = np.tanh(1.6 * (thump + 0.8 * metal + 0.9 * burst)) + 0.22 * glass
    return ended(room(mix, 0.7, 0.12), 0.3)


def latch():
    return struck(time(0.1), [(1350, 0.03, 0.5), (2700, 0.02, 0.4), (5200, 0.01, 0.2)])


@sound("DoorOpen", level=INSIDE)
def door_open():
    """The handle, the latch, and the rubber that lets go."""
    t = time(0.45)
    hinge = filtered(noise(0.45, 83), {200: -24, 500: -6, 1400: 0, 3500: -16}) * swell(t, 0.10, 0.2) * (1 - swell(t, 0.22, 0.42))
    pop = struck(t, [(105, 0.07, 0.8), (210, 0.05, 0.4)]) * swell(t, 0, 0.002)
    samples = 0.12 * hinge
    add(samples, latch(), 0.0, 0.5)
    add(samples, latch(), 0.07, 0.9)
    add(samples, pop[:round(0.3 * RATE)], 0.075, 0.7)
    return ended(samples, 0.05)


@sound("DoorShut", level=RUNNING)
def door_shut():
    t = time(0.5)
    shut = sine(70 + 50 * fade(t, 0.06), t) * fade(t, 0.2) * swell(t, 0, 0.003)
    panel = struck(t, [(148, 0.16, 0.5), (236, 0.12, 0.35), (395, 0.07, 0.2)])
    rubber = filtered(noise(0.5, 81), {80: -6, 250: 0, 900: -10, 3000: -30}) * fade(t, 0.12)
    mix = shut + panel * swell(t, 0, 0.002) + 0.8 * rubber
    samples = quiet(0.55)
    add(samples, latch(), 0, 0.35)
    add(samples, mix[:round(0.48 * RATE)], 0.018)
    add(samples, latch(), 0.05, 0.2)
    return ended(samples, 0.1)


@sound("SeatBelt", level=INSIDE)
def seat_belt():
    """The strap runs out, the buckle snaps in."""
    t = time(0.85)
    strap = filtered(noise(0.85, 82), {400: -30, 1500: -4, 3500: 0, 8000: -12})
    strap *= swell(t, 0, 0.12) * (1 - swell(t, 0.3, 0.46))
    strap *= 0.7 + 0.3 * np.sign(np.sin(2 * np.pi * np.cumsum(70 + 90 * t) / RATE))
    snap = struck(time(0.2), [(620, 0.05, 0.5), (1480, 0.035, 0.6), (3150, 0.03, 0.5), (6200, 0.012, 0.3)])
    samples = 0.3 * strap
    add(samples, snap, 0.54, 0.55)
    add(samples, snap, 0.575, 0.9)
    return ended(samples, 0.05)


@sound("RoadNoise", level=RUNNING)
def road_noise():
    """A loop: tyres on asphalt, from inside."""
    seconds = 4
    rumble = filtered(noise(seconds, 91, 2), {25: -30, 55: -3, 95: 0, 170: -3, 260: -6, 700: -17, 1400: -20, 4000: -40})
    return turned_to_rest(rumble * (1 + 0.12 * wander(seconds, 3, 92, 2)))


@sound("Wind", level=RUNNING)
def wind():
    """A loop: the air around a fast car."""
    seconds = 5
    rush = filtered(noise(seconds, 96, 2), {60: -22, 180: -6, 420: 0, 900: -5, 2200: -15, 6000: -34})
    gusts = 1 + 0.22 * wander(seconds, 1.2, 97, 2) + 0.08 * wander(seconds, 7, 98, 2)
    return turned_to_rest(rush * gusts)


@sound("RainOnRoof", level=RUNNING)
def rain_on_roof():
    """A loop: drops on sheet metal, from inside."""
    seconds, generator = 4, np.random.default_rng(94)
    samples = filtered(noise(seconds, 95, 2), {90: -26, 260: -8, 700: -10, 2200: -16, 7000: -30})
    for _ in range(900):
        t = time(0.06)
        hertz = generator.uniform(190, 620)
        drop = struck(t, [(hertz, 0.035, 1), (hertz * 2.3, 0.02, 0.5), (hertz * 5.1, 0.008, 0.3)]) * swell(t, 0, 0.001)
        where = (round(generator.random() * seconds * RATE) + np.arange(len(drop))) % len(samples)
        side = generator.random()
        samples[where] += 0.30 * generator.random() ** 3 * drop[:, None] * np.sqrt([side, 1 - side])
    return turned_to_rest(samples)


if __name__ == "__main__":
    make()
