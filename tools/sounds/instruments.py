"""Instruments for the jingles and the music. Each takes hertz, the seconds that the note is held, and its force, 0..1."""
from functools import cache

from synth import *

STEPS = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}


def pitch(name):
    """"A4", "F#3", "Bb5"."""
    step = STEPS[name[0]] + name.count("#") - name.count("b", 1) + 12 * int(name[-1])
    return 440 * 2 ** ((step - 57) / 12)


def released(samples, held, seconds):
    """Let go after the time that it is held."""
    t = np.arange(len(samples)) / RATE
    return samples * np.where(t < held, 1, fade(t - held, seconds))


def partials(hertz, t, levels, ring):
    """A tone from its overtones; those that lie high ring shorter."""
    return sum(level * sine(hertz * (i + 1), t) * fade(t, ring / (1 + 0.45 * i))
               for i, level in enumerate(levels) if level and hertz * (i + 1) < 15000)


@cache
def glockenspiel(hertz, held, force):
    t = time(1.5)
    return force * (struck(t, [(hertz, 1.4, 0.5), (hertz * 2.76, 0.5, 0.16 * force), (hertz * 5.4, 0.16, 0.10 * force)])
                    * swell(t, 0, 0.0015))


@cache
def marimba(hertz, held, force):
    t = time(0.9)
    return force * (struck(t, [(hertz, 0.75, 0.6), (hertz * 3.95, 0.2, 0.14 * force), (hertz * 9.2, 0.06, 0.07 * force)])
                    * swell(t, 0, 0.002))


@cache
def vibraphone(hertz, held, force):
    t = time(held + 1.2)
    tone = struck(t, [(hertz, 4.5, 0.5), (hertz * 4, 1.2, 0.10 * force), (hertz * 9.9, 0.18, 0.05 * force)])
    return released(force * tone * swell(t, 0, 0.003) * (1 - 0.22 * np.cos(2 * np.pi * 4.6 * t)), held, 0.8)


@cache
def piano(hertz, held, force):
    """Three strings that a removal has put out of tune."""
    t = time(held + 0.4)
    levels = [force ** (i / 5) / (i + 1) ** 1.2 for i in range(9)]
    tone = sum(partials(hertz * off, t, levels, 1.3 * (262 / hertz) ** 0.5) for off in (1, 1.0022, 0.9975))
    knock = 0.12 * force * struck(t, [(190, 0.03, 1), (420, 0.015, 0.6)])
    return released(0.16 * force * tone * swell(t, 0, 0.003) + knock, held, 0.25)


@cache
def electric_piano(hertz, held, force):
    """A tine before a pickup: the harder it is struck, the more it barks."""
    t = time(held + 0.5)
    bark = (0.35 + 1.5 * force ** 1.5) * fade(t, 1.5) * min(1, 330 / hertz) + 0.2
    tine = 0.16 * force * fade(t, 0.3) * sine(hertz * 14, t) * min(1, 260 / hertz)
    tone = np.sin(2 * np.pi * hertz * t + bark * sine(hertz, t) + tine)
    return released(0.5 * force * tone * fade(t, 7 * (220 / hertz) ** 0.4) * swell(t, 0, 0.004), held, 0.35)


@cache
def bass(hertz, held, force):
    """A finger on a string."""
    t = time(held + 0.12)
    tone = partials(hertz, t, [1, 0.62 * force, 0.38 * force, 0.2 * force ** 2, 0.12 * force ** 2, 0.07 * force ** 2], 3.2)
    return released(0.55 * force * tone * swell(t, 0, 0.006), held, 0.09)


@cache
def guitar(hertz, held, force):
    """Plucked near the bridge, damped by the hand."""
    t = time(held + 0.25)
    levels = [abs(np.sin(np.pi * (i + 1) * 0.19)) / (i + 1) ** (1.7 - 0.5 * force) for i in range(18)]
    return released(0.5 * force * partials(hertz, t, levels, 1.3) * swell(t, 0, 0.002), held, 0.12)


@cache
def strings(hertz, held, force):
    """Three players who are never quite together; stereo."""
    t = time(held + 1.2)
    left, right = 0, 0
    for player, (detune, side) in enumerate([(-0.0023, 0.15), (0.0004, 0.5), (0.0026, 0.85)]):
        vibrato = 0.0022 * swell(t, 0.3, 0.9) * np.sin(2 * np.pi * (4.7 + 0.3 * player) * t + player)
        turn = 2 * np.pi * np.cumsum(hertz * (1 + detune + vibrato)) / RATE
        tone = sum(np.sin((i + 1) * turn + player * i) / (i + 1) ** 1.25 * np.exp(-(hertz * (i + 1) / 2600) ** 2)
                   for i in range(24) if hertz * (i + 1) < 6000)
        left, right = left + (1 - side) * tone, right + side * tone
    envelope = 0.25 * force * swell(t, 0, 0.35)
    return np.stack([released(left * envelope, held, 1.1), released(right * envelope, held, 1.1)], axis=1)


@cache
def lead(hertz, held, force):
    """A soft whistle with a reed in it."""
    t = time(held + 0.3)
    vibrato = 1 + 0.005 * swell(t, 0.18, 0.5) * np.sin(2 * np.pi * 5.3 * t)
    turn = 2 * np.pi * np.cumsum(hertz * vibrato) / RATE
    tone = sum(level * np.sin((i + 1) * turn) for i, level in enumerate([1, 0.28, 0.34, 0.1, 0.13, 0.04, 0.05]))
    return released(0.3 * force * tone * swell(t, 0, 0.02) * (0.8 + 0.2 * fade(t, 0.5)), held, 0.16)


# Drums have their highest peak at their force.

@cache
def kick(force=1.0):
    t = time(0.32)
    skin = sine(48 + 95 * fade(t, 0.11), t) * fade(t, 0.34) * swell(t, 0, 0.001)
    beater = filtered(noise(0.32, 3), {900: -10, 2500: 0, 6000: -12}) * fade(t, 0.02)
    return force * loud(skin + 0.5 * beater, 0)


@cache
def snare(force=1.0):
    t = time(0.3)
    wires = filtered(noise(0.3, 4), {700: -10, 1500: -3, 4000: 0, 9000: -2, 15000: -10}) * fade(t, 0.17 + 0.08 * force)
    skin = struck(t, [(186, 0.13, 0.42), (331, 0.09, 0.2)])
    return force * loud((wires + skin) * swell(t, 0, 0.001), 0)


@cache
def rim(force=1.0):
    t = time(0.09)
    return force * loud(struck(t, [(480, 0.05, 0.3), (1680, 0.035, 0.4), (2450, 0.02, 0.2)]) * swell(t, 0, 0.0005), 0)


@cache
def hat(force=1.0, open=False):
    ring = 0.34 if open else 0.05
    t = time(ring + 0.05)
    metal = sum(np.sign(sine(hertz, t)) for hertz in (3170, 4213, 5397, 6011, 7549, 8363)) / 9
    metal = filtered(metal + noise(ring + 0.05, 6), {5000: -16, 6500: -8, 9500: 0, 17000: -8})
    return force * loud(metal * fade(t, ring), 0)


@cache
def shaker(force=1.0):
    t = time(0.11)
    beads = filtered(noise(0.11, 7), {3500: -12, 5500: -4, 8500: 0, 16000: -10})
    return force * loud(beads * swell(t, 0, 0.025) * fade(t, 0.1), 0)


@cache
def clap(force=1.0):
    t = time(0.3)
    hands = sum(fade(t - at, length) * (t >= at) for at, length in ((0, 0.02), (0.011, 0.02), (0.023, 0.16)))
    return force * loud(hands * filtered(noise(0.3, 8), {700: -8, 1000: 0, 2200: -3, 7000: -14}), 0)
