"""The car: engine, horn, blinker, tyres, doors, crashes.

Each engine loop was made at one speed of the engine; played at pitch p it sounds like p times that speed:

    EngineIdle 800/min, EngineLow 1300, EngineMedium 2300, EngineHigh 4200

The ones with Off at the end are the same engine with no gas. Two neighbours at the same engine speed crossfade without a
seam.
"""
from synth import *

CYLINDERS = 4


# What is left of a push behind the pipe and the silencer, of the air that is drawn in, of the gas that rushes, and of
# valves and chains.
PIPE = {20: -60, 35: -14, 60: -6, 95: -1, 140: -3, 210: 4, 300: 1, 420: 7, 600: 3, 900: 6, 1500: 2, 2600: -2, 4500: -12,
        9000: -34}
AIRBOX = {80: -40, 250: -8, 480: 2, 800: 0, 1300: 2, 3000: -8, 8000: -36}
RUSH = {150: -30, 500: -6, 1200: 0, 2600: -3, 5000: -12, 12000: -34}
METAL = {900: -40, 2200: 0, 4200: 2, 7000: -8, 14000: -30}


def level(samples):
    return np.sqrt((samples ** 2).mean())


def pulses(length, moments, spread, generator):
    """One push for each moment, in samples. No cylinder is like the next, and no push like the one before."""
    train = np.zeros(length)
    own = generator.normal(1, 0.08, CYLINDERS)
    for i, at in enumerate(moments):
        whole, part = divmod(at, 1)
        force = own[i % CYLINDERS] * generator.normal(1, spread)
        train[int(whole) % length] += force * (1 - part)
        train[int(whole + 1) % length] += force * part
    return train


def push(seconds):
    """The pressure of one push: a steep rise, then a suck."""
    t = time(0.05)
    return t / seconds * np.exp(1 - t / seconds) - 0.45 * t / (3 * seconds) * np.exp(1 - t / (3 * seconds))


def running(length, moments, gas, generator):
    """An engine whose cylinders fire at these moments."""
    moments = np.asarray(moments)
    gap = length / len(moments)
    spread = 0.05 if gas else 0.16
    jitter = generator.normal(0, spread / 12 * gap, len(moments))
    exhaust = convolved(pulses(length, moments + jitter, spread, generator), push(0.0011 if gas else 0.0019))
    exhaust /= level(exhaust)
    intake = convolved(pulses(length, moments + 0.4 * gap, spread, generator), push(0.0007))
    rush = generator.normal(0, 1, length) * (0.35 + np.abs(filtered(exhaust, {1: 0, 200: 0, 400: -30})))
    metal = filtered(pulses(length, np.concatenate([moments, moments + gap / 2]), 0.3, generator), METAL)
    mix = (filtered(exhaust, PIPE) + (0.55 if gas else 0.12) * filtered(intake / level(intake), AIRBOX)
           + (0.10 if gas else 0.05) * filtered(rush, RUSH) + 0.03 * metal / level(metal))
    mix = np.tanh(0.55 * mix / level(mix))
    return mix - mix.mean()


def engine(speed, gas, volume, seed):
    cycle = 120 / speed * RATE
    cycles = round(2.6 * RATE / cycle)
    length = round(cycles * cycle)
    moments = np.arange(cycles * CYLINDERS) / (cycles * CYLINDERS) * length
    mix = running(length, moments, gas, np.random.default_rng(seed))
    return mix * 10 ** (volume / 20) / level(mix)


@sound("EngineIdle")
def engine_idle(): return engine(800, False, -21, 11)


@sound("EngineLow")
def engine_low(): return engine(1300, True, -18, 12)


@sound("EngineMedium")
def engine_medium(): return engine(2300, True, -17, 13)


@sound("EngineHigh")
def engine_high(): return engine(4200, True, -16, 14)


@sound("EngineLowOff")
def engine_low_off(): return engine(1300, False, -22, 15)


@sound("EngineMediumOff")
def engine_medium_off(): return engine(2300, False, -21, 16)


@sound("EngineHighOff")
def engine_high_off(): return engine(4200, False, -20, 17)


@sound("EngineStart")
def engine_start():
    """The starter turns it over, it catches, revs up and settles at idle."""
    t = time(2.5)
    speed = 230 + 1350 * swell(t, 0.82, 1.15) - 780 * swell(t, 1.3, 2.1)
    turned = np.cumsum(speed / 120 * CYLINDERS) / RATE
    moments = np.searchsorted(turned, np.arange(1, turned[-1]))
    fired = running(len(t), moments, False, np.random.default_rng(31)) * swell(t, 0.78, 0.95)
    # Each cylinder that is pressed together holds the starter up.
    strain = 1 - 0.12 * np.cos(2 * np.pi * turned)
    whirr = sum(np.sin(2 * np.pi * k * np.cumsum(410 * strain) / RATE) / k ** 0.8 for k in (1, 2, 3, 5))
    grind = filtered(noise(2.5, 32), {200: -20, 700: 0, 2500: -2, 6000: -14})
    starter = (0.16 * whirr + 0.5 * grind) * (0.65 - 0.35 * np.cos(2 * np.pi * turned)) * swell(t, 0, 0.03)
    starter = filtered(starter, {60: -20, 200: -4, 800: 0, 3000: -6, 9000: -26}) * (1 - swell(t, 0.85, 1.0))
    return loud((fired + 0.8 * starter) * (1 - swell(t, 2.0, 2.5)), -7)


@sound("GearChange")
def gear_change():
    t = time(0.22)
    lever = struck(t, [(170, 0.06, 0.7), (430, 0.05, 0.4), (1250, 0.03, 0.25), (2900, 0.015, 0.2)]) * swell(t, 0, 0.002)
    return loud(ended(lever + 0.5 * np.roll(lever, round(0.05 * RATE)) * (t > 0.05)), -10)


@sound("Horn")
def horn():
    """Two horns, a third apart."""
    t = time(0.62)
    tone = 0
    for hertz in (415, 521):
        turn = 2 * np.pi * np.cumsum(hertz * (1 - 0.03 * fade(t, 0.05))) / RATE
        tone += sum(np.sin(k * turn + k * k) * np.exp(-((np.log2(k * hertz / 1150)) / 1.6) ** 2) for k in range(1, 16))
    tone *= swell(t, 0, 0.012) * (1 - swell(t, 0.52, 0.6))
    return loud(ended(room(tone, 0.35, 0.12)), -5)


@sound("BlinkerTick")
def blinker_tick():
    t = time(0.07)
    relay = struck(t, [(950, 0.018, 0.5), (2350, 0.014, 0.6), (4600, 0.008, 0.4)]) * swell(t, 0, 0.0005)
    return loud(ended(relay), -10)


@sound("TyreSkid")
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
    return loud(np.tanh(0.5 * squeal * rough + 1.3 * rubber), -9)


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


@sound("CollisionSoft")
def collision_soft():
    t = time(0.55)
    thump = sine(62 + 60 * fade(t, 0.1), t) * fade(t, 0.3) * swell(t, 0, 0.003)
    plastic = crumple(0.55, 14, 240, 1300, 0.09, 0.09, 71)
    scrape = filtered(noise(0.55, 72), {100: -10, 500: 0, 1800: -8, 6000: -28}) * fade(t, 0.18)
    return loud(ended(thump + 0.45 * plastic + 0.5 * scrape, 0.1), -5)


@sound("CollisionHard")
def collision_hard():
    t = time(1.7)
    thump = sine(45 + 90 * fade(t, 0.12), t) * fade(t, 0.5) * swell(t, 0, 0.002)
    metal = crumple(1.7, 90, 180, 3200, 0.32, 0.2, 73)
    glass = crumple(1.7, 60, 3300, 8200, 1.0, 0.12, 74)
    burst = filtered(noise(1.7, 75), {60: -4, 300: 0, 1500: -4, 6000: -16}) * fade(t, 0.35)
    mix = np.tanh(1.6 * (thump + 0.8 * metal + 0.9 * burst)) + 0.22 * glass
    return loud(ended(room(mix, 0.7, 0.12), 0.3), -3)


@sound("Door")
def door():
    t = time(0.5)
    shut = sine(70 + 50 * fade(t, 0.06), t) * fade(t, 0.2) * swell(t, 0, 0.003)
    panel = struck(t, [(148, 0.16, 0.5), (236, 0.12, 0.35), (395, 0.07, 0.2)])
    rubber = filtered(noise(0.5, 81), {80: -6, 250: 0, 900: -10, 3000: -30}) * fade(t, 0.12)
    mix = shut + panel * swell(t, 0, 0.002) + 0.8 * rubber
    latch = struck(t, [(1350, 0.03, 0.5), (2700, 0.02, 0.4), (5200, 0.01, 0.2)])
    samples = quiet(0.55)
    add(samples, latch[:round(0.1 * RATE)], 0, 0.35)
    add(samples, mix[:round(0.48 * RATE)], 0.018)
    add(samples, latch[:round(0.1 * RATE)], 0.05, 0.2)
    return loud(ended(samples, 0.1), -6)


@sound("SeatBelt")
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
    return loud(ended(samples, 0.05), -8)


@sound("RoadNoise")
def road_noise():
    """A loop: tyres on asphalt, from inside."""
    seconds = 4
    rumble = filtered(noise(seconds, 91, 2), {25: -30, 55: -3, 95: 0, 170: -3, 260: -6, 700: -17, 1400: -20, 4000: -40})
    return loud(rumble * (1 + 0.12 * wander(seconds, 3, 92, 2)), -9)


if __name__ == "__main__":
    make()
