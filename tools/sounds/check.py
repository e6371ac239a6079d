"""Figures of finished sounds, to judge them without ears: tools/sounds/check.py [names]

Loudness and peak in decibels below full; the seam is the step from a loop's end to its beginning, against its usual steps;
the colour is the middle of its spectrum in hertz, and the share that lies below 200 and above 5000.
"""
from synth import *


def decoded(file):
    raw = subprocess.run(["sox", file, "-t", "raw", "-e", "floating-point", "-b", "32", "-r", str(RATE), "-c", "1", "-"],
                         check=True, capture_output=True).stdout
    return np.frombuffer(raw, "<f4").astype(float)


def figures(samples):
    steps = np.abs(np.diff(samples))
    power = np.abs(np.fft.rfft(samples)) ** 2
    hertz = np.fft.rfftfreq(len(samples), 1 / RATE)
    share = np.cumsum(power) / power.sum()
    below, above = share[np.searchsorted(hertz, 200)], 1 - share[np.searchsorted(hertz, 5000)]
    return (len(samples) / RATE, loudness(samples), 20 * np.log10(np.abs(samples).max()),
            abs(samples[0] - samples[-1]) / np.sqrt((steps ** 2).mean()), hertz[np.searchsorted(share, 0.5)], 100 * below, 100 * above)


print(f"{'':18} seconds  loudness  peak  seam  colour  low%  high%")
for file in sorted(FOLDER.glob("*.ogg")):
    if not sys.argv[1:] or file.stem in sys.argv[1:]:
        print("{:18} {:7.2f} {:9.1f} {:5.1f} {:5.1f} {:7.0f} {:5.0f} {:6.0f}".format(file.stem, *figures(decoded(file))))
