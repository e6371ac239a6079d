"""What the game's sounds are made of: waves, filters, rooms, and the way into assets/resources/Sounds.

A sound is a numpy array of samples from -1 to 1, with two columns where it is stereo. Filters and rooms work in a circle:
what rings beyond the end comes in again at the beginning. That makes every loop seamless; a sound that is no loop gets
silence behind it first.

Needs numpy, and sox to write the files. Playing and testing the game need neither.
"""
import subprocess
import sys
from pathlib import Path

import numpy as np

RATE = 44100
FOLDER = Path(__file__).resolve().parents[2] / "assets/resources/Sounds"


def time(seconds):
    return np.arange(round(seconds * RATE)) / RATE


def sine(frequency, t, phase=0.0):
    """The frequency may change with time."""
    if np.ndim(frequency):
        return np.sin(2 * np.pi * np.cumsum(frequency) / RATE + phase)
    return np.sin(2 * np.pi * frequency * t + phase)


def noise(seconds, seed, channels=1):
    samples = np.random.default_rng(seed).normal(0, 0.3, (round(seconds * RATE), channels))
    return samples[:, 0] if channels == 1 else samples


def wander(seconds, hertz, seed, channels=1):
    """Drifts about 0, mostly within -1..1, with changes as quick as the frequency."""
    drift = filtered(noise(seconds, seed, channels), {0.01: 0, hertz / 2: 0, hertz: -6, hertz * 2: -60})
    drift = drift - drift.mean(axis=0)
    return drift / (2 * drift.std(axis=0))


def turning(frequency):
    """A sine of changing frequency that ends where it began."""
    turns = np.cumsum(frequency) / RATE
    return np.sin(2 * np.pi * turns * round(turns[-1]) / turns[-1])


def fade(t, seconds):
    """Falls by 60 decibels in so many seconds."""
    return np.exp(-6.91 * np.maximum(t, 0) / seconds)


def swell(t, start, end):
    """From 0 to 1 between two moments, without corners."""
    x = np.clip((t - start) / (end - start), 0, 1)
    return x * x * (3 - 2 * x)


def struck(t, modes):
    """Something hard that was hit: a list of (hertz, seconds that it rings, loudness)."""
    return sum(loudness * sine(hertz, t) * fade(t, ring) for hertz, ring, loudness in modes)


def filtered(samples, curve):
    """The curve gives decibels at some frequencies. Between them it runs straight on a logarithmic scale; beyond them it
    falls by 24 decibels an octave."""
    low, high = min(curve), max(curve)
    curve = {low / 16: curve[low] - 96, **curve, high * 16: curve[high] - 96}
    spectrum = np.fft.rfft(samples, axis=0)
    hertz = np.maximum(np.fft.rfftfreq(len(samples), 1 / RATE), 0.01)
    decibels = np.interp(np.log(hertz), np.log(list(curve)), list(curve.values()))
    gain = 10 ** (decibels / 20)
    return np.fft.irfft(spectrum * (gain[:, None] if samples.ndim == 2 else gain), len(samples), axis=0)


def convolved(samples, response):
    """In a circle; the response is as long as the sound or shorter."""
    padded = np.zeros((len(samples),) + response.shape[1:])
    padded[:len(response)] = response[:len(samples)]
    return np.fft.irfft(np.fft.rfft(samples, axis=0) * np.fft.rfft(padded, axis=0), len(samples), axis=0)


def room(samples, seconds, share, seed=1, color=None):
    """Adds the sound's own echo from a room that rings so long."""
    t = time(seconds)
    channels = 1 if samples.ndim == 1 else 2
    echo = noise(seconds, seed, channels) * (fade(t, seconds) * swell(t, 0, 0.012)).reshape(
        (-1,) if channels == 1 else (-1, 1))
    echo = filtered(echo, color or {100: -30, 250: 0, 2500: 0, 9000: -14, 16000: -30})
    return samples + share * convolved(samples, echo / np.sqrt((echo ** 2).sum(axis=0)))


def quiet(seconds):
    return np.zeros(round(seconds * RATE))


def add(target, samples, at, gain=1.0):
    """Mixes samples in from a moment on, around the end where they are longer."""
    where = (round(at * RATE) + np.arange(len(samples))) % len(target)
    np.add.at(target, where, gain * samples)


def loud(samples, peak):
    """So that the highest peak lies at so many decibels below full."""
    return samples * 10 ** (peak / 20) / np.abs(samples).max()


def loudness(samples):
    """In decibels below full, as the ear weighs it: of the loudest 0.4 seconds."""
    mono = samples if samples.ndim == 1 else samples.mean(axis=1)
    power = filtered(mono, {20: -24, 50: -6, 100: 0, 900: 0, 2000: 3.5, 4000: 4, 18000: 4}) ** 2
    length = min(len(power), round(0.4 * RATE))
    sums = np.cumsum(np.concatenate([[0], power]))
    return 10 * np.log10(max((sums[length:] - sums[:-length]).max() / length, 1e-12))


def levelled(samples, target, peak=-1):
    """As loud as all others of this target. Peaks beyond the limit are bent, not cut."""
    top = 10 ** (peak / 20)
    for _ in range(4):
        samples = samples * 10 ** ((target - loudness(samples)) / 20)
        if np.abs(samples).max() <= top:
            break
        samples = top * np.tanh(samples / top)
    return samples


def turned_to_rest(samples):
    """A loop that begins where it is stillest, so that what the file format changes at its ends can't be heard."""
    mono = samples if samples.ndim == 1 else samples.mean(axis=1)
    width = round(0.002 * RATE)
    around = np.concatenate([mono[-width:], mono, mono[:width]])
    unrest = np.convolve(around ** 2 + 40 * np.gradient(around) ** 2, np.ones(2 * width + 1), "valid")
    return np.roll(samples, -int(np.argmin(unrest)), axis=0)


def ended(samples, seconds=0.01):
    """Without a click at the end."""
    count = round(seconds * RATE)
    ramp = np.ones(len(samples))
    ramp[-count:] = np.linspace(1, 0, count)
    return samples * (ramp if samples.ndim == 1 else ramp[:, None])


SOUNDS = {}


def sound(name, quality=5, level=None):
    """Marks a function that makes the sound of this name. With a level it comes out at that loudness."""
    def mark(function):
        SOUNDS[name] = (function if level is None else lambda: levelled(function(), level), quality)
        return function
    return mark


def save(name, samples, quality):
    assert np.isfinite(samples).all() and np.abs(samples).max() < 1, name + " is too loud"
    channels = 1 if samples.ndim == 1 else 2
    raw = ["-t", "raw", "-e", "signed", "-b", "16", "-r", str(RATE), "-c", str(channels), "-"]
    subprocess.run(["sox", *raw, "-C", str(quality), FOLDER / (name + ".ogg")], check=True,
                   input=(samples * 32767).round().astype("<i2").tobytes())


def make():
    """Makes the sounds that the command line names, or all of the script."""
    FOLDER.mkdir(parents=True, exist_ok=True)
    for name, (function, quality) in SOUNDS.items():
        if not sys.argv[1:] or name in sys.argv[1:]:
            save(name, function(), quality)
            print(name)
