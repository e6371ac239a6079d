"""Weather, the bell of a level crossing, the camera, and what one meets on the road."""
from instruments import *


@sound("Rain")
def rain():
    """A loop: a curtain of drops, and the near ones one by one."""
    seconds = 5
    generator = np.random.default_rng(3)
    curtain = filtered(noise(seconds, 4, 2), {150: -34, 600: -12, 2200: -2, 5000: 0, 9000: -4, 16000: -16})
    samples = 0.5 * curtain * (1 + 0.08 * wander(seconds, 5, 5, 2))
    t = time(0.05)
    for _ in range(1500):
        hertz = 500 * 14 ** generator.random()
        drop = struck(t, [(hertz, 0.012 + 6 / hertz, 1), (hertz * 1.7, 0.008, 0.5)]) * swell(t, 0, 0.0006)
        side = generator.random()
        add(samples, np.outer(drop, [1 - side, side]), generator.uniform(0, seconds), 0.5 * generator.random() ** 3)
    return loud(samples, -7)


AROUND = -24  # decibels: what is heard all the time, and nobody listens to


def chirp(notes, force=1.0):
    """A bird's call: a list of (from hertz, to hertz, seconds, pause after it)."""
    parts = []
    for start, end, seconds, pause in notes:
        t = time(seconds)
        bend = start * (end / start) ** (t / seconds)
        call = sine(bend, t) + 0.12 * sine(bend * 2, t)
        parts += [call * swell(t, 0, seconds * 0.25) * swell(seconds - t, 0, seconds * 0.45), quiet(pause)]
    return force * np.concatenate(parts)


@sound("Birds", quality=3, level=AROUND)
def birds():
    """A loop: a blackbird, tits and sparrows in the gardens, some of them far away."""
    seconds, generator = 20, np.random.default_rng(21)
    calls = [
        [(2300, 2900, 0.12, 0.03), (2800, 2100, 0.16, 0.05), (2500, 3300, 0.1, 0.02), (3300, 2600, 0.2, 0.1)],  # blackbird
        [(4800, 4600, 0.09, 0.05), (3700, 3600, 0.11, 0.06)] * 3,                                              # tit
        [(3900, 4700, 0.05, 0.09)] * 4,                                                                         # sparrow
        [(3300, 5200, 0.06, 0.03), (5100, 4200, 0.07, 0.04), (4300, 5600, 0.05, 0.05)] * 2]
    samples = np.zeros((round(seconds * RATE), 2))
    for i in range(17):
        call, side, near = chirp(calls[generator.integers(len(calls))]), generator.random(), generator.uniform(0.08, 0.7) ** 1.5
        add(samples, np.outer(call, [1 - side, side]), i * seconds / 17 + generator.uniform(0, 0.9), near)
    leaves = filtered(noise(seconds, 22, 2), {200: -30, 900: -8, 2600: 0, 6000: -8, 12000: -26}) * (1 + 0.5 * wander(seconds, 0.4, 23, 2))
    return turned_to_rest(room(samples, 1.1, 0.35) + 0.035 * leaves)


@sound("Crickets", quality=3, level=AROUND)
def crickets():
    """A loop: a summer's night in the grass."""
    seconds, samples = 6, np.zeros((6 * RATE, 2))
    for hertz, rate, side, near in ((4350, 2, 0.25, 0.8), (4080, 5 / 3, 0.75, 0.6), (4720, 2.5, 0.5, 0.25)):
        t = time(0.3)
        song = sine(hertz, t) * (0.5 - 0.5 * np.cos(2 * np.pi * 36 * t)) * swell(t, 0, 0.05) * swell(0.3 - t, 0, 0.08)
        for i in range(round(seconds * rate)):
            add(samples, np.outer(song, [1 - side, side]), i / rate, near)
    air = filtered(noise(seconds, 25, 2), {80: -16, 300: -4, 900: 0, 2500: -12, 8000: -34})
    return turned_to_rest(room(samples, 0.7, 0.2) + 0.05 * air)


@sound("Town", quality=3, level=AROUND)
def town():
    """A loop: streets behind the houses, and somebody who drives by there."""
    seconds = 16
    hum = filtered(noise(seconds, 26, 2), {40: -14, 90: 0, 220: -2, 600: -9, 1500: -17, 5000: -36})
    samples = hum * (1 + 0.25 * wander(seconds, 0.3, 27, 2))
    t = time(6)
    for i, (at, way) in enumerate(((1, 1), (6.5, -1), (11, 1))):
        tyres = filtered(noise(6, 28 + i), {90: -14, 300: -3, 800: 0, 1700: -8, 5000: -30}) * swell(t, 0, 3) * swell(6 - t, 0, 3)
        side = 0.5 + 0.4 * way * np.tanh((t - 3) / 1.2)
        add(samples, tyres[:, None] * np.stack([1 - side, side], 1), at, 0.5)
    return turned_to_rest(samples)


@sound("TrainBell")
def train_bell():
    """A loop: a hammer on a bell, five times in two seconds."""
    samples = quiet(2)
    generator = np.random.default_rng(6)
    t = time(1.6)
    for strike in range(5):
        force = generator.uniform(0.85, 1)
        bell = struck(t, [(694, 1.1, 0.5), (1385, 0.9, 0.42), (1662, 0.75, 0.5), (2094, 0.5, 0.24),
                          (2790, 0.4, 0.3 * force), (4180, 0.22, 0.2 * force), (5730, 0.1, 0.14 * force)])
        hammer = filtered(noise(1.6, 7), {800: -20, 3000: 0, 8000: -10}) * fade(t, 0.015)
        add(samples, force * (bell * swell(t, 0, 0.001) + 0.3 * hammer), strike * 0.4)
    return loud(room(samples, 0.6, 0.08), -5)


@sound("Fountain", quality=4)
def fountain():
    """A loop: water falls from bowl to bowl."""
    seconds, generator = 4, np.random.default_rng(31)
    fall = filtered(noise(seconds, 32), {180: -26, 500: -8, 1400: 0, 3500: -3, 8000: -12, 15000: -26})
    samples = 0.6 * fall * (1 + 0.15 * wander(seconds, 3, 33))
    t = time(0.09)
    for _ in range(420):  # bubbles rise in pitch as they close
        low = 350 * 5 ** generator.random()
        bubble = sine(low * (1 + 2.2 * t), t) * fade(t, 0.07) * swell(t, 0, 0.004)
        add(samples, bubble, generator.uniform(0, seconds), 0.25 * generator.random() ** 2)
    return loud(samples, -8)


@sound("Tram", quality=4)
def tram():
    """A loop: steel wheels on rails, their joints, and the hum of the motors."""
    seconds = 4
    t = time(seconds)
    samples = filtered(noise(seconds, 41), {50: -8, 130: 0, 400: -5, 1200: -12, 3200: -16, 9000: -34}) * (1 + 0.2 * wander(seconds, 2, 42))
    samples += 0.10 * (turning(np.full_like(t, 186.0)) + 0.5 * turning(np.full_like(t, 372.0)))
    short = time(0.25)
    joint = struck(short, [(95, 0.16, 1), (410, 0.07, 0.35), (1280, 0.04, 0.2)]) * swell(short, 0, 0.002)
    for at in range(4):  # two wheels follow each other
        add(samples, joint, at + 0.1, 0.9)
        add(samples, joint, at + 0.27, 0.75)
    return loud(samples, -6)


@sound("CameraShutter")
def camera_shutter():
    samples = quiet(0.3)
    t = time(0.1)
    slap = filtered(noise(0.1, 8), {300: -16, 1200: 0, 4000: -2, 9000: -8, 15000: -20})
    slap *= fade(t, 0.035) * swell(t, 0, 0.001)
    slap += 0.5 * struck(t, [(240, 0.04, 0.6), (1750, 0.02, 0.4), (3900, 0.012, 0.3)])
    for at, force in ((0, 1), (0.022, 0.4), (0.105, 0.8), (0.13, 0.3)):
        add(samples, slap, at, force)
    return loud(ended(samples, 0.04), -7)


@sound("Splash")
def splash():
    """A car drives through a puddle too fast."""
    seconds = 1.3
    t = time(seconds)
    sheet = filtered(noise(seconds, 11, 2), {100: -24, 350: -4, 1200: 0, 4000: -5, 10000: -18})
    samples = sheet * (swell(t, 0, 0.06) * fade(t, 0.28))[:, None]
    generator = np.random.default_rng(12)
    for _ in range(160):
        hertz = 400 * 10 ** generator.random()
        short = time(0.06)
        drop = struck(short, [(hertz, 0.02, 1)]) * swell(short, 0, 0.001)
        side = generator.random()
        add(samples, np.outer(drop, [1 - side, side]), 0.2 + 0.9 * generator.random(), 0.12 * generator.random())
    return loud(ended(samples, 0.1), -5)


@sound("Quack")
def quack():
    """A mother duck, three times."""
    samples = quiet(1.5)
    for at, force, length in ((0, 1, 0.22), (0.42, 0.9, 0.2), (0.8, 0.75, 0.3)):
        t = time(length)
        pitch = 255 - 70 * t / length
        phase = 2 * np.pi * np.cumsum(pitch) / RATE
        reed = sum(np.sin(phase * k) / k ** 0.5 for k in range(1, 22))
        voice = filtered(reed + 0.15 * noise(length, 9), {200: -14, 700: -3, 1150: 3, 1700: -6, 2700: 0, 4200: -14, 8000: -34})
        add(samples, voice * swell(t, 0, 0.015) * fade(t, 0.11), at, force)
    return loud(ended(samples, 0.05), -6)


@sound("Piano")
def rag():
    """A loop of four bars: somebody tries the piano, out in the street."""
    beat, samples = 0.5, quiet(8)
    chords = (("C3", "E4 G4 C5"), ("A2", "E4 G4 C#5"), ("D3", "F#4 A4 C5"), ("G2", "F4 G4 B4"))
    for bar, (low, high) in enumerate(chords):
        for i in range(4):
            for name in (low if i % 2 == 0 else high).split():
                add(samples, piano(pitch(name), 0.3, 0.6 if i % 2 == 0 else 0.35), (bar * 4 + i) * beat)
    tune = ("E5 1 G5 1 E5 .5 C6 1.5 | B5 .5 A5 1 G5 .5 E5 1 C#5 1 | D5 .5 F#5 1 A5 .5 C6 1 A5 1 | B5 1 G5 .5 D5 .5 F5 1 D5 1").replace("| ", "").split()
    at = 0
    for name, beats in zip(tune[::2], map(float, tune[1::2])):
        add(samples, piano(pitch(name), beats * beat * 0.9, 0.85), at * beat)
        at += beats
    return loud(room(samples, 0.8, 0.15), -5)


if __name__ == "__main__":
    make()
