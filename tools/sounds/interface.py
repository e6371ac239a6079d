"""Buttons, coins, stars and the jingles at the end of a level. All are in F, like the music beneath them."""
from instruments import *


def phrase(seconds, notes, instrument, ring=0.9, share=0.25):
    """Notes as (name, moment, force), in a small room."""
    samples = quiet(seconds)
    for name, at, force in notes:
        add(samples, instrument(pitch(name), 0.3, force), at)
    return ended(room(samples, ring, share), 0.15)


@sound("ButtonClick")
def button_click():
    t = time(0.09)
    tap = struck(t, [(720, 0.045, 0.6), (1830, 0.02, 0.3), (3900, 0.008, 0.2)]) * swell(t, 0, 0.001)
    return loud(ended(tap), -9)


@sound("Toggle")
def toggle():
    samples = quiet(0.16)
    for at, hertz, force in ((0, 610, 0.7), (0.055, 920, 1)):
        t = time(0.07)
        add(samples, force * struck(t, [(hertz, 0.035, 0.6), (hertz * 2.6, 0.014, 0.35)]) * swell(t, 0, 0.001), at)
    return loud(ended(samples), -9)


@sound("Coin")
def coin():
    """A coin that falls on others."""
    samples = quiet(0.9)
    for at, force, turn in ((0, 1, 1), (0.075, 0.6, 1.035), (0.135, 0.35, 0.985)):
        t = time(0.6)
        ring = struck(t, [(2093 * turn, 0.45, 0.34), (3322 * turn, 0.4, 0.4), (5274 * turn, 0.3, 0.32),
                          (7180 * turn, 0.18, 0.16), (10020 * turn, 0.08, 0.1)])
        add(samples, force * ring * swell(t, 0, 0.001), at)
    return loud(ended(room(samples, 0.5, 0.12), 0.1), -8)


@sound("Reward")
def reward():
    rise = [(name, 0.075 * i, 0.55 + 0.05 * i) for i, name in enumerate("F5 A5 C6 E6 G6 A6 C7".split())]
    return loud(phrase(2.0, rise + [("F6", 0.56, 0.9), ("A5", 0.56, 0.6)], glockenspiel, 1.3), -6)


@sound("GiftShake")
def gift_shake():
    """Something in a box that wants to get out: knocks on wood, faster and harder."""
    samples = quiet(1.1)
    for i, at in enumerate((0, 0.16, 0.31, 0.45, 0.57, 0.67, 0.76, 0.84)):
        t = time(0.18)
        wood = struck(t, [(190 + 22 * (i % 3), 0.12, 1), (410 + 30 * (i % 2), 0.07, 0.5), (1150, 0.03, 0.25)])
        add(samples, (0.45 + 0.07 * i) * wood * swell(t, 0, 0.002), at)
        add(samples, shaker(0.5 + 0.06 * i), at + 0.02, 0.5)
    return loud(ended(room(samples, 0.25, 0.15), 0.1), -8)


@sound("Scratch")
def scratch():
    """A coin on foil: short strokes to and fro."""
    samples = quiet(0.42)
    for i, at in enumerate((0, 0.1, 0.2, 0.3)):
        stroke = filtered(noise(0.12, 40 + i), {700: -30, 2600: -4, 5200: 0, 9000: -8, 15000: -24})
        t = time(0.12)
        add(samples, stroke * swell(t, 0, 0.03) * fade(t, 0.06), at, 0.8 if i % 2 else 1)
    return loud(ended(samples), -14)


@sound("GiftOpen")
def gift_open():
    """The lid pops off, and light comes out."""
    samples = quiet(1.7)
    t = time(0.3)
    add(samples, sine(170 + 900 * swell(t, 0, 0.07), t) * fade(t, 0.22) * swell(t, 0, 0.003), 0, 0.9)
    t = time(1.4)
    air = filtered(noise(1.4, 31), {900: -30, 3500: -6, 8000: 0, 15000: -10}) * swell(t, 0, 0.06) * fade(t, 1.1)
    add(samples, air, 0.02, 0.28)
    for i, name in enumerate("F5 C6 F6 A6 C7 F7".split()):
        add(samples, glockenspiel(pitch(name), 0.3, 0.55), 0.06 + 0.05 * i, 0.45)
    return loud(ended(room(samples, 1.1, 0.25), 0.2), -6)


@sound("Penalty")
def penalty():
    """Low and short: heard in traffic, and no insult."""
    notes = [("Db4", 0, 0.9), ("F3", 0, 0.8), ("C4", 0.15, 1), ("E3", 0.15, 0.9)]
    return loud(phrase(0.75, notes, marimba, 0.4, 0.15), -6)


@sound("Star")
def star():
    samples = phrase(1.3, [("C6", 0, 0.7), ("F6", 0.06, 1), ("C7", 0.12, 0.5)], glockenspiel, 1.2, 0.35)
    t = np.arange(len(samples)) / RATE
    dust = filtered(noise(1.3, 21), {3000: -50, 7000: -4, 10000: 0, 15000: -12}) * fade(t, 0.5) * swell(t, 0, 0.04)
    return loud(ended(samples + 0.05 * dust, 0.1), -7)


def brass(hertz, held, force):
    """Opens up as it is blown."""
    t = time(held + 0.25)
    vibrato = 0.004 * swell(t, 0.2, 0.5) * np.sin(2 * np.pi * 5 * t)
    turn = 2 * np.pi * hertz * np.cumsum(1 + vibrato - 0.012 * fade(t, 0.08)) / RATE
    bright = 500 + 2300 * force * swell(t, 0, 0.07) * (0.55 + 0.45 * fade(t, 0.9))
    tone = sum(np.sin((i + 1) * turn) / (i + 1) ** 0.7 * np.exp(-(hertz * (i + 1) / bright) ** 1.5) for i in range(20))
    return released(0.3 * force * tone * swell(t, 0, 0.03), held, 0.2)


@sound("Win")
def win():
    samples = quiet(3.4)
    chords = [("F4 A4 C5", 0, 0.14), ("F4 A4 C5", 0.18, 0.14), ("G4 Bb4 D5", 0.36, 0.3), ("A4 C5 F5", 0.72, 1.5)]
    for names, at, held in chords:
        for name in names.split():
            add(samples, brass(pitch(name), held, 0.8), at, 0.55)
        add(samples, kick(), at, 0.5)
    for name, at in (("F2", 0), ("F2", 0.18), ("Bb2", 0.36), ("F2", 0.72)):
        add(samples, bass(pitch(name), 0.3 if at < 0.7 else 1.4, 0.9), at, 0.9)
    for i, name in enumerate("F5 A5 C6 F6 A6 C7 F7".split()):
        add(samples, glockenspiel(pitch(name), 0.3, 0.6), 0.74 + 0.07 * i, 0.5)
    t = time(2.2)
    cymbal = filtered(noise(2.2, 22), {1500: -40, 4500: -8, 9000: 0, 16000: -8}) * fade(t, 1.9) * swell(t, 0, 0.003)
    add(samples, cymbal, 0.72, 0.22)
    return loud(ended(room(samples, 1.4, 0.22), 0.4), -4)


@sound("Lose")
def lose():
    samples = quiet(2.8)
    for names, at, held in (("F4 A4", 0, 0.4), ("E4 G4", 0.42, 0.4), ("D4 F4", 0.84, 0.4), ("Bb3 Db4 F4", 1.26, 1.0)):
        for name in names.split():
            add(samples, electric_piano(pitch(name), held, 0.55), at)
            add(samples, marimba(pitch(name), held, 0.4), at, 0.5)
    add(samples, bass(pitch("Bb1"), 1.0, 0.7), 1.26, 0.8)
    return loud(ended(room(samples, 1.2, 0.2), 0.4), -5)


@sound("CountdownBeep")
def countdown_beep():
    t = time(0.2)
    return loud(ended((sine(698.5, t) + 0.25 * sine(1397, t)) * swell(t, 0, 0.004) * (1 - swell(t, 0.12, 0.2))), -14)


@sound("CountdownGo")
def countdown_go():
    t = time(0.65)
    tone = sine(1397, t) + 0.3 * sine(2794, t) + 0.4 * sine(698.5, t)
    return loud(ended(tone * swell(t, 0, 0.004) * (1 - swell(t, 0.3, 0.65))), -12)


if __name__ == "__main__":
    make()
