"""Two pieces that play in a circle: one for the menus, one to drive to.

A part is written bar by bar. Chords are the notes of the left hand; a melody is "note:beats", with - for a rest; a rhythm
has one sign for each sixteenth: . for nothing, a digit for how hard it is struck.
"""
from instruments import *


class Piece:
    def __init__(self, speed, bars, swing=0.0):
        self.beat = 60 / speed
        self.swing = swing  # how much later every second sixteenth comes, in sixteenths
        length = round(bars * 4 * self.beat * RATE)
        self.dry, self.wet = np.zeros((length, 2)), np.zeros((length, 2))
        self.chance = np.random.default_rng(9)

    def strike(self, samples, beat, gain, side=0.5, share=0.2):
        """At a beat since the beginning; side is 0 on the left, 1 on the right; share goes into the room."""
        if round(beat * 4) % 2: beat += self.swing / 4
        moment = beat * self.beat + self.chance.normal(0, 0.003)
        if samples.ndim == 1:
            samples = samples[:, None] * [np.cos(side * np.pi / 2), np.sin(side * np.pi / 2)]
        add(self.dry, samples, moment, gain)
        add(self.wet, samples, moment, gain * share)

    def note(self, instrument, name, beat, beats, force, gain, **place):
        force = round(np.clip(force + self.chance.normal(0, 0.04), 0.05, 1), 1)
        self.strike(instrument(pitch(name), round(beats * self.beat, 3), force), beat, gain, **place)

    def drum(self, drum, rhythm, first, bars, gain, **place):
        for bar in range(first, first + bars):
            for i, sign in enumerate(rhythm):
                if sign != ".":
                    self.strike(drum(int(sign) / 9), bar * 4 + i / 4, gain, **place)

    def chords(self, instrument, bars, rhythm, first, force, gain, **place):
        """The rhythm has (beat, beats) pairs; a bar with two chords changes in its middle."""
        for i, bar in enumerate(bars):
            halves = [half.split() for half in bar.split("|")]
            for beat, beats in rhythm:
                for name in halves[int(beat * len(halves) / 4)]:
                    self.note(instrument, name, (first + i) * 4 + beat, beats, force, gain, **place)

    def melody(self, instrument, text, first, force, gain, **place):
        beat = first * 4
        for word in text.split():
            name, beats = word.split(":")
            if name != "-":
                self.note(instrument, name, beat, float(beats) * 0.95, force, gain, **place)
            beat += float(beats)
        assert beat % 4 == 0, text

    def bass(self, roots, rhythm, first, gain):
        """The rhythm has (beat, beats, what), where what is 1 for the root, 5 for the fifth, 8 for the octave."""
        steps = {1: 0, 5: 7, 8: 12}
        for i, bar in enumerate(roots.split()):
            halves = bar.split("|")
            for beat, beats, what in rhythm:
                hertz = pitch(halves[int(beat * len(halves) / 4)]) * 2 ** (steps[what] / 12)
                force = 0.9 if beat == 0 else 0.7
                self.strike(bass(hertz, round(beats * self.beat, 3), force), (first + i) * 4 + beat, gain, share=0.02)

    def mixed(self, ring):
        mix = self.dry + room(self.wet, ring, 1.0, color={180: -18, 400: 0, 3000: -2, 7000: -14, 12000: -30}) - self.wet
        mix = filtered(mix, {32: 0, 70: 0, 250: -1.5, 1000: 0, 3000: 3, 9000: 4, 17000: 2})
        return 0.9 * np.tanh(0.13 * mix / mix.std())


@sound("MusicMenu", quality=4)
def music_menu():
    """An evening in the city, the car is parked."""
    piece = Piece(88, 24, swing=0.28)
    verse = ["A3 C4 E4 G4", "G3 Bb3 D4 E4 | G3 Bb3 C#4 F4", "F3 A3 C4 E4", "Eb3 G3 Bb3 D4 | Eb3 G3 A3 D4",
             "D3 F3 A3 C4", "G3 A3 C4 E4 | F#3 A3 C4 E4", "F3 A3 Bb3 D4", "F3 A3 Bb3 D4 | E3 A3 Bb3 D4"]
    bridge = ["A3 C4 D4 F4", "Ab3 C4 Db4 F4 | G3 Bb3 Db4 F4", "G3 A3 C4 E4", "F#3 A3 C4 E4",
              "F3 A3 Bb3 D4", "E3 A3 Bb3 D4", "E3 G3 A3 C4", "F3 G3 Bb3 D4"]
    verse_bass, bridge_bass = "F2 E2|A1 D2 C2|F1 Bb1 A1|D2 G1 C2", "Bb1 Bb1|Eb2 A1 D2 G1 C2 F1 C2"
    chords = verse + verse + bridge

    piece.chords(electric_piano, chords, [(0, 1.4), (1.5, 0.4), (2.5, 1.3)], 0, 0.45, 0.32, side=0.42, share=0.3)
    piece.bass(" ".join([verse_bass, verse_bass, bridge_bass]),
               [(0, 1.3, 1), (1.5, 0.4, 5), (2, 1.2, 1), (3.5, 0.4, 8)], 0, 0.5)
    piece.chords(strings, verse + bridge, [(0, 1.9), (2, 1.9)], 8, 0.4, 0.21, share=0.5)

    first = """-:1 C5:.5 E5:.5 G5:1.5 E5:.5   F5:.5 E5:.5 D5:1 C#5:1 E5:1
               A4:2 -:.5 F4:.5 A4:.5 C5:.5   D5:1.5 C5:.5 A4:1 G4:1
               A4:1.5 C5:.5 F5:1.5 C5:.5   E5:1 C5:.5 A4:.5 F#4:1 A4:1   Bb4:1.5 A4:.5 D5:1 F5:1   """
    piece.melody(vibraphone, first + "D5:1.5 C5:.5 -:2", 0, 0.6, 0.52, side=0.62, share=0.4)
    piece.melody(vibraphone, first + "E5:1 D5:.5 C5:.5 -:1 C5:.5 D5:.5", 8, 0.65, 0.52, side=0.62, share=0.4)
    piece.melody(lead, """D5:2 F5:1 A5:1   Ab5:1.5 F5:.5 Db5:1 Bb4:1   C5:2 E5:1 G5:1   F#5:1.5 E5:.5 C5:1 A4:1
                          Bb4:1 D5:1 F5:1 A5:1   G5:1.5 E5:.5 Bb4:1 A4:1   G4:1 A4:.5 C5:.5 E5:2   D5:1 C5:1 -:2""",
                 16, 0.5, 0.75, side=0.5, share=0.5)
    piece.melody(glockenspiel, """-:3 C6:.5 A5:.5   F5:1 -:3   -:3 G5:.5 E5:.5   C5:1 -:3
                                  -:4   -:4   -:2 G5:.5 C6:.5 E6:1   -:4""",
                 16, 0.4, 0.3, side=0.75, share=0.6)

    piece.drum(kick, "8.....5.6.......", 0, 24, 0.38, share=0.02)
    piece.drum(rim, "....6.......7...", 0, 16, 0.26, side=0.56, share=0.3)
    piece.drum(snare, "....3..1....3..1", 16, 8, 0.45, side=0.5, share=0.3)
    piece.drum(shaker, "6253625362536253", 0, 24, 0.10, side=0.28, share=0.15)
    piece.drum(hat, "..4...4...4...4.", 8, 16, 0.10, side=0.68, share=0.1)
    return piece.mixed(1.9)


@sound("MusicDriving", quality=4)
def music_driving():
    """Green lights all the way."""
    piece = Piece(112, 32, swing=0.1)
    verse = ["F3 A3 C4 E4", "F3 A3 B3 E4", "D3 F3 A3 C4", "F3 G3 Bb3 D4"] * 2
    bridge = ["E3 G3 A3 C4", "D3 G3 B3 E4", "F3 A3 C4 E4", "E3 G3 A3 C4",
              "D3 F3 A3 C4", "C3 E3 G3 A3", "F3 A3 Bb3 D4", "G3 C#4 F4 A4"]
    verse_bass, bridge_bass = "D2 G1 Bb1 C2 " * 2, "F1 E1 D2 A1 Bb1 A1 G1 A1 "
    walk = [(0, 0.6, 1), (0.75, 0.2, 1), (1.5, 0.4, 8), (2, 0.4, 1), (2.75, 0.4, 5), (3.5, 0.4, 8)]

    piece.bass(verse_bass * 2 + bridge_bass + verse_bass, walk, 0, 0.42)
    stabs = [(0.5, 0.2), (1.25, 0.15), (1.5, 0.2), (2.5, 0.2), (3.25, 0.15), (3.75, 0.2)]
    high = [bar.replace("4", "5").replace("3", "4") for bar in verse]
    piece.chords(guitar, high * 2, stabs, 0, 0.55, 0.30, side=0.22, share=0.15)
    piece.chords(guitar, high, stabs, 24, 0.55, 0.30, side=0.22, share=0.15)
    piece.chords(electric_piano, verse * 2 + bridge + verse, [(0, 1.4), (1.5, 1.2), (3, 0.7)],
                 0, 0.5, 0.25, side=0.66, share=0.25)
    piece.chords(strings, verse + bridge + verse, [(0, 3.9)], 8, 0.4, 0.18, share=0.4)

    hook = """-:.5 A4:.5 C5:.5 D5:.5 F5:1 E5:.5 D5:.5   E5:1.5 D5:.5 B4:1 -:1
              -:.5 A4:.5 C5:.5 D5:.5 F5:1 G5:.5 A5:.5   G5:1.5 F5:.5 D5:1 -:1
              -:.5 A4:.5 C5:.5 D5:.5 F5:1 E5:.5 D5:.5   E5:1.5 F5:.5 G5:1 E5:1   F5:1 D5:.5 C5:.5 A4:1 C5:1   """
    piece.melody(lead, hook + "D5:3 -:1", 8, 0.6, 0.65, side=0.5, share=0.4)
    piece.melody(lead, hook + "D5:2 C5:1 -:1", 24, 0.65, 0.55, side=0.5, share=0.4)
    piece.melody(vibraphone, hook + "D5:2 C5:1 -:1", 24, 0.5, 0.35, side=0.7, share=0.4)
    piece.melody(vibraphone, """A5:2 G5:1 E5:1   D5:1.5 E5:.5 G5:2   F5:2 E5:1 C5:1   A4:1.5 C5:.5 E5:2
                                F5:1 D5:1 A5:1 F5:1   E5:1.5 C5:.5 G5:2   F5:1 Bb5:1 A5:1 D5:1   C#5:2 F5:1 G5:1""",
                 16, 0.65, 0.48, side=0.58, share=0.45)

    piece.drum(kick, "9.......9.....3.", 0, 16, 0.40, share=0.02)
    piece.drum(kick, "9.....4.9.......", 16, 8, 0.38, share=0.02)
    piece.drum(kick, "9.......9.....3.", 24, 8, 0.40, share=0.02)
    piece.drum(snare, "....7.......7..2", 0, 32, 0.42, share=0.2)
    piece.drum(clap, "....6.......6...", 8, 24, 0.28, side=0.45, share=0.35)
    piece.drum(hat, "7353735373537353", 0, 32, 0.12, side=0.66, share=0.08)
    piece.drum(lambda force: hat(force, open=True), "..............5.", 0, 32, 0.14, side=0.66, share=0.1)
    piece.drum(shaker, "3636363636363636", 16, 16, 0.08, side=0.3, share=0.1)
    return piece.mixed(1.5)


if __name__ == "__main__":
    make()
