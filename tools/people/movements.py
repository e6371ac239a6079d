"""How people move. Writes the AnimatorControllers of assets/resources/People: python3 tools/people/movements.py

A movement answers a pose for each moment: turns of the joints, in degrees, and where the hips and the ankles are, in
metres. The legs follow from these, so that feet stand where they stand. Keys that lie on the way between their neighbours
are left out.
"""
import json
from math import acos, asin, atan2, ceil, cos, degrees, pi, radians, sin, sqrt
from pathlib import Path

FOLDER = Path(__file__).parents[2] / "assets/resources/People"

# The joints, as tools/models/people.py has them.
HIPS, ANKLE, THIGH, SHIN = 0.93, 0.07, 0.43, 0.41
LEG = {"Left": (-0.085, -0.02, 0), "Right": (0.085, -0.02, 0)}  # from the hips
PATHS = {"Hips": "Hips", "Chest": "Hips/Chest", "Head": "Hips/Chest/Head"}
for side in ("Left", "Right"):
    PATHS |= {"Arm" + side: f"Hips/Chest/Arm{side}", "Forearm" + side: f"Hips/Chest/Arm{side}/Forearm{side}",
              "Leg" + side: f"Hips/Leg{side}", "Shin" + side: f"Hips/Leg{side}/Shin{side}",
              "Foot" + side: f"Hips/Leg{side}/Shin{side}/Foot{side}"}


def smooth(t):
    t = min(1, max(0, t))
    return t * t * (3 - 2 * t)


def between(a, b, share):
    return tuple(x + (y - x) * share for x, y in zip(a, b))


def along(keys, time):
    """`keys` are (time, value): eases from one value to the next."""
    for (start, a), (end, b) in zip(keys, keys[1:]):
        if time <= end:
            share = smooth((time - start) / (end - start))
            return between(a, b, share) if isinstance(a, tuple) else a + (b - a) * share
    return keys[-1][1]


def turned(v, angles):
    """Joints turn about z, then x, then y."""
    x, y, z = v
    ax, ay, az = (radians(a) for a in angles)
    x, y = x * cos(az) - y * sin(az), x * sin(az) + y * cos(az)
    y, z = y * cos(ax) - z * sin(ax), y * sin(ax) + z * cos(ax)
    return x * cos(ay) + z * sin(ay), y, -x * sin(ay) + z * cos(ay)


def turned_back(v, angles):
    """A vector as the turned hips see it."""
    x, y, z = v
    ax, ay, az = (radians(-a) for a in angles)
    x, z = x * cos(ay) + z * sin(ay), -x * sin(ay) + z * cos(ay)
    y, z = y * cos(ax) - z * sin(ax), y * sin(ax) + z * cos(ax)
    return x * cos(az) - y * sin(az), x * sin(az) + y * cos(az), z


class Pose:
    """`feet` are the places of the ankles and how far the toes point down."""

    def __init__(self, hips=(0, HIPS - 0.004, 0), feet=None, **turns):
        self.hips = hips
        self.turns = {"Hips": (0, 0, 0), "Chest": (0, 0, 0), "Head": (0, 0, 0), "ArmLeft": (2, 0, -7), "ArmRight": (2, 0, 7),
                      "ForearmLeft": (-14, 0, 0), "ForearmRight": (-14, 0, 0)} | turns
        for side, (place, pitch) in (feet or standing()).items():
            self.stretch(side, place, pitch)

    def stretch(self, side, ankle, pitch):
        turn = self.turns["Hips"]
        x, y, z = (a - b for a, b in zip(turned_back([a - b for a, b in zip(ankle, self.hips)], turn), LEG[side]))
        reach = min(sqrt(x * x + y * y + z * z), THIGH + SHIN - 1e-4)
        knee = acos((reach ** 2 - THIGH ** 2 - SHIN ** 2) / (2 * THIGH * SHIN))
        down, back = THIGH + SHIN * cos(knee), -SHIN * sin(knee)
        out = asin(max(-1, min(1, x / down)))
        thigh = atan2(z, y) - atan2(back, -down * cos(out))
        thigh = (thigh + pi) % (2 * pi) - pi
        self.turns |= {"Leg" + side: (degrees(thigh), 0, degrees(out)), "Shin" + side: (degrees(knee), 0, 0),
                       "Foot" + side: (pitch - turn[0] - degrees(thigh + knee), 0, 0)}


def standing(apart=0.095, ahead=0.0):
    return {"Left": ((-apart, ANKLE, ahead), 0), "Right": ((apart, ANKLE, -ahead), 0)}


# ---- walking

WALK, STEP = 1.3, 1.04  # metres a second; seconds for two steps
TOES, HEEL = 0.115, -0.055  # from the ankle: what the foot rolls over


def rolled(pivot, z, pitch):
    """The ankle of a foot that stands at z and is tipped over its toes or its heel."""
    a = radians(pitch)
    return z + pivot - pivot * cos(a) + ANKLE * sin(a), ANKLE * cos(a) + pivot * sin(a)


def walking_foot(phase, speed=WALK, length=STEP, lift=0.075):
    """Where an ankle is, from one touch of the heel (0) to the next (1)."""
    stance = 0.61
    start = speed * length * stance * 0.47

    def on_ground(share):
        z = start - speed * length * share
        if share < 0.09:
            return *rolled(HEEL, z, -20 * (1 - share / 0.09)), -20 * (1 - share / 0.09)
        pitch = 42 * max(0, (share - 0.36) / (stance - 0.36)) ** 1.5
        return *rolled(TOES, z, pitch), pitch
    if phase < stance:
        return on_ground(phase)
    t = (phase - stance) / (1 - stance)
    (z0, y0, p0), (z1, y1, p1) = on_ground(stance - 1e-6), on_ground(0)
    pace = speed * length * (1 - stance)  # as the foot leaves the ground and touches it, it goes with it
    h = lambda a, b, va, vb: (2 * t**3 - 3 * t**2 + 1) * a + (t**3 - 2 * t**2 + t) * va + (3 * t**2 - 2 * t**3) * b + (t**3 - t**2) * vb
    return h(z0, z1, -pace * 0.6, -pace), h(y0, y1, 0.10, -0.05) + lift * sin(pi * t) ** 2 * 0.6, h(p0, p1, 60, -40)


def walk(time, length=STEP, speed=WALK, swing=1.0):
    phase = time / length % 1
    wave = cos(2 * pi * phase)  # 1 as the left heel touches the ground
    feet = {}
    for side, shift in (("Left", 0), ("Right", 0.5)):
        z, y, pitch = walking_foot((phase + shift) % 1, speed, length)
        feet[side] = ((-0.07 if side == "Left" else 0.07, y, z), pitch)
    sway = 0.018 * sin(2 * pi * phase)
    bob = 0.016 * cos(4 * pi * phase + 0.35)
    arm = 24 * swing
    return Pose(hips=(-sway, HIPS - 0.036 - bob, 0), feet=feet, Hips=(2, 5 * wave, 2 * sin(2 * pi * phase)), Chest=(2, -10 * wave, -2 * sin(2 * pi * phase)),
                Head=(-2, 5 * wave, 0), ArmLeft=(arm * wave + 2, 0, -8), ArmRight=(-arm * wave + 2, 0, 8),
                ForearmLeft=(-20 + 9 * wave, 0, 0), ForearmRight=(-20 - 9 * wave, 0, 0))


def push(time):
    """Something heavy on wheels, at walking pace."""
    pose = walk(time)
    wave = cos(2 * pi * time / STEP)
    pose.turns |= {"Chest": (20, -4 * wave, 0), "Head": (-16, 4 * wave, 0), "ArmLeft": (-92, 0, -5), "ArmRight": (-92, 0, 5), "ForearmLeft": (-12, 0, 0), "ForearmRight": (-12, 0, 0)}
    return pose


RUN, STRIDE = 3.2, 0.62  # as above


def run(time):
    pose = walk(time, STRIDE, RUN * 0.75, 1.9)  # a part of the way he flies
    wave = cos(2 * pi * time / STRIDE)
    x, y, z = pose.hips
    pose.hips = (x, y + 0.03 - 0.03 * cos(4 * pi * time / STRIDE), z)
    pose.turns |= {"Hips": (9, *pose.turns["Hips"][1:]), "Chest": (8, *pose.turns["Chest"][1:]), "Head": (-14, *pose.turns["Head"][1:]),
                   "ForearmLeft": (-78 + 14 * wave, 0, 0), "ForearmRight": (-78 - 14 * wave, 0, 0)}
    return pose


# ---- standing about

def breath(time):
    return sin(2 * pi * time / 4)


def stand(time, **more):
    """Twelve seconds of waiting: the weight goes from one leg to the other, and there is something to see."""
    weight = along([(0, -1.0), (4.6, -1.0), (5.6, 1.0), (10.6, 1.0), (11.8, -1.0), (12, -1.0)], time)
    look = along([(0, (0, 0, 0)), (1.2, (2, 26, 0)), (3.2, (2, 26, 0)), (4.4, (7, -8, 0)), (6.8, (7, -8, 0)), (7.8, (-2, -34, 2)),
                  (9.8, (-2, -34, 2)), (11, (0, 0, 0)), (12, (0, 0, 0))], time)
    turns = dict(Hips=(0, 2 * weight, 2.2 * weight), Chest=(1 + 0.8 * breath(time), look[1] * 0.15, -2.6 * weight), Head=look,
                 ArmLeft=(2 + breath(time), 0, -8 - weight), ArmRight=(2 + breath(time), 0, 8 - weight),
                 ForearmLeft=(-15 - breath(time), 0, 0), ForearmRight=(-15 - breath(time), 0, 0))
    return Pose(hips=(0.022 * weight, HIPS - 0.012, 0), **(turns | more))


LOOK = 1.4


def look(time):
    """Before one crosses: to the left, to the right, and to the left again."""
    turn = along([(0, 0.0), (0.3, -62.0), (0.45, -62.0), (0.8, 58.0), (0.95, 58.0), (1.25, -40.0), (LOOK, -30.0)], time)
    return stand(0, Chest=(1, turn * 0.3, 2.6), Head=(0, turn * 0.7, 0))


def wave(time):
    """Over the head, to somebody who is far away."""
    up = along([(0, 0.0), (0.45, 1.0), (2.0, 1.0), (2.6, 0.0)], time)
    swing = 20 * sin(2 * pi * (time - 0.35) / 0.55) * up
    return Pose(hips=(-0.012 * up, HIPS - 0.008, 0), Hips=(0, 0, -1.5 * up), Chest=(-2 * up, 0, -5 * up), Head=(-3 * up, 4 * up, 3 * up),
                ArmRight=between((2, 0, 7), (-24, 0, 128), up), ForearmRight=between((-14, 0, 0), (-12, 0, 34 + swing), up))


# ---- getting out of the way. The jump takes 0.36 seconds, in which the person moves back

def startle(time):
    down = smooth(time / 0.16)
    return Pose(hips=(0, HIPS - 0.01 - 0.13 * down, -0.05 * down), Hips=(14 * down, 0, 0), Chest=(8 * down, 0, 0), Head=(-16 * down, 0, 0),
                ArmLeft=between((2, 0, -7), (18, 0, -20), down), ArmRight=between((2, 0, 7), (18, 0, 20), down),
                ForearmLeft=(-14 - 30 * down, 0, 0), ForearmRight=(-14 - 30 * down, 0, 0))


def jump(time):
    t = time / 0.36
    high = 4 * t * (1 - t)
    feet = {side: ((x, ANKLE + 0.17 * high, 0.10 * sin(pi * t)), 24 * high) for side, x in (("Left", -0.12), ("Right", 0.12))}
    hips = between((14, 0, 0), (10, 0, 0), t)
    return Pose(hips=(0, HIPS - 0.14 + 0.20 * high, -0.05 - 0.02 * sin(pi * t)), feet=feet, Hips=(hips[0] - 16 * high, 0, 0), Chest=(8 - 6 * high, 0, 0), Head=(-16 + 8 * t, 0, 0),
                ArmLeft=between((18, 0, -20), (-62, 0, -38), smooth(t * 1.4)), ArmRight=between((18, 0, 20), (-62, 0, 38), smooth(t * 1.4)),
                ForearmLeft=(-44 - 26 * high, 0, 0), ForearmRight=(-44 - 26 * high, 0, 0))


def land(time):
    up = smooth(time / 0.75)
    feet = {"Left": ((-0.12 + 0.025 * up, ANKLE, 0), 0), "Right": ((0.12 - 0.025 * up, ANKLE, 0), 0)}
    low = -0.14 - 0.05 * sin(pi * min(1, time / 0.22)) if time < 0.22 else -0.14 + 0.13 * smooth((time - 0.22) / 0.53)
    return Pose(hips=(0, HIPS + low, -0.05 * (1 - up)), feet=feet, Hips=(10 * (1 - up), 0, 0), Chest=(8 * (1 - up), 0, 0), Head=(-8 * (1 - up), 0, 0),
                ArmLeft=between((-62, 0, -38), (2, 0, -7), up), ArmRight=between((-62, 0, 38), (2, 0, 7), up),
                ForearmLeft=(-44 + 30 * up, 0, 0), ForearmRight=(-44 + 30 * up, 0, 0))


# ---- bumped into by a car: nobody is hurt

SEATED = (0, 0.13, -0.5)  # the hips, on the road


def stumble(time):
    """A step back with flailing arms, and down onto the seat of the trousers."""
    hips = along([(0, (0, HIPS - 0.01, 0)), (0.3, (0, 0.84, -0.2)), (0.75, (0, 0.11, -0.5)), (0.9, (0, 0.17, -0.5)), (1.05, SEATED)], time)
    feet = {side: ((x, ANKLE + up * sin(pi * smooth(time / 0.35)), along([(0, 0.0), (0.35, back), (0.5, back), (0.85, ahead)], time)),
                   along([(0, 0), (0.5, 0), (0.85, -65)], time))
            for side, x, up, back, ahead in (("Left", -0.13, 0.1, -0.3, 0.22), ("Right", 0.13, 0, 0.0, 0.27))}
    flail = along([(0, 0.0), (0.25, 1.0), (0.7, 1.0), (1.05, 0.0)], time)
    lean = along([(0, (0, 0, 0)), (0.3, (8, 0, 0)), (0.75, (-20, 0, 0)), (1.05, (-10, 0, 0))], time)
    rest = smooth(time / 1.05)
    return Pose(hips=hips, feet=feet, Hips=lean, Chest=(14 * rest, 0, 0), Head=(10 * flail, 0, 0),
                ArmLeft=between(between((2, 0, -7), (34, 0, -22), rest), (-50, 0, -75), flail),
                ArmRight=between(between((2, 0, 7), (-64, 0, 20), rest), (-50, 0, 75), flail),
                ForearmLeft=(-14 - 10 * flail, 0, 0), ForearmRight=between((-14, 0, 0), (-118, 0, -30), rest * (1 - flail)))


def dazed(time):
    """Sits there, holds his head and shakes it."""
    pose = stumble(2)
    shake = along([(0, 0.0), (0.3, 1.0), (1.9, 1.0), (2.3, 0.0), (3.2, 0.0)], time) * sin(2 * pi * time / 0.55)
    pose.turns |= {"Head": (14, 30 * shake, 0), "Chest": (14 + breath(time), 4 * shake, 0)}
    return pose


# ---- sitting

def sit(time):
    """On a bench or a chair, talking. The seat's middle is the person's place, 0.45 m below the hips' top."""
    talk = along([(0, 0.0), (4, 0.0), (4.8, 1.0), (5.6, 0.6), (6.4, 1.0), (7.6, 0.0), (12, 0.0)], time)
    look = along([(0, (0, 0, 0)), (1.5, (2, 26, 0)), (3.5, (2, 26, 0)), (4.6, (6, -6, 0)), (7, (6, -6, 0)), (8.2, (-2, -30, 0)), (10, (-2, -30, 0)),
                  (11, (0, 0, 0)), (12, (0, 0, 0))], time)
    feet = {"Left": ((-0.11, ANKLE, 0.42), 0), "Right": ((0.10, ANKLE, 0.50), 0)}
    return Pose(hips=(0, 0.54, 0), feet=feet, Hips=(-6, 0, 0), Chest=(5 + breath(time), look[1] * 0.2, 0), Head=look, ArmLeft=(-32, 0, -9),
                ForearmLeft=(-50, 0, 14), ArmRight=between((-32, 0, 9), (-48, 0, 16), talk), ForearmRight=between((-50, 0, -14), (-74, 0, 8), talk))


def play(time):
    """At a piano, with all his heart: four seconds, eight beats. Sits as above."""
    beat, sway = 2 * pi * time * 2, sin(2 * pi * time / 4)
    pose = sit(0)
    pose.turns |= {"Chest": (14 + 5 * sway, 9 * sway, 6 * sway), "Head": (10 - 9 * sway + 3 * sin(beat), 12 * sway, 0)}
    for side, half in (("Left", -1), ("Right", 1)):
        pose.turns |= {"Arm" + side: (-34 + 7 * sin(beat + half), 0, half * (10 + 9 * sway * half)), "Forearm" + side: (-56 - 15 * sin(beat + half), 0, -half * 4)}
    return pose


def ride(time):
    """In a car: the person's place is that of the hips."""
    look = along([(0, (0, 0, 0)), (2, (0, 0, 0)), (3, (1, 30, 0)), (5, (1, 30, 0)), (6, (3, -10, 0)), (8, (3, -10, 0)), (9, (0, 0, 0)), (12, (0, 0, 0))], time)
    return Pose(hips=(0, 0, 0), feet=in_car(), Hips=(-16, 0, 0), Chest=(0.8 * breath(time), 0, 0), Head=(14 + look[0], look[1], 0), ArmLeft=(-14, 0, -8),
                ArmRight=(-14, 0, 8), ForearmLeft=(-58, 0, 16), ForearmRight=(-58, 0, -16))


def in_car():
    return {"Left": ((-0.11, -0.24, 0.60), -18), "Right": ((0.11, -0.24, 0.60), -18)}


def drive(time):
    """The hands are led by the steering wheel."""
    pose = ride(0)
    pose.turns |= {"Chest": (2 + 0.6 * breath(time), 0, 0), "Head": (13, 6 * sin(2 * pi * time / 6), 0), "ArmLeft": (-50, 0, -10), "ArmRight": (-50, 0, 10),
                   "ForearmLeft": (-30, 0, 10), "ForearmRight": (-30, 0, -10)}
    return pose


# ---- into a car and out of it, while the person's place moves from the ground beside the seat to where the hips sit

IN = 1.3


def get_in(time):
    t = time / IN
    seated, upright = ride(0), stand(0)
    duck = sin(pi * smooth(t * 1.15)) if t < 0.87 else 0
    down = smooth((t - 0.12) / 0.72)  # the hips go down
    legs = smooth((t - 0.30) / 0.70)  # and the feet follow them
    pose = Pose()
    pose.hips = between(upright.hips, seated.hips, down)
    for joint, start in upright.turns.items():
        share = legs if joint[:3] in ("Leg", "Shi", "Foo") else down
        pose.turns[joint] = between(start, seated.turns[joint], share)
    bend = lambda joint, x, z=0: pose.turns.__setitem__(joint, (pose.turns[joint][0] + x * duck, pose.turns[joint][1], pose.turns[joint][2] + z * duck))
    bend("Chest", 26)
    bend("Head", 10)
    bend("LegLeft", -24)
    bend("LegRight", -24)
    bend("ShinLeft", 34)
    bend("ShinRight", 34)
    bend("ArmLeft", -22, -12)
    bend("ArmRight", -22, 12)
    return pose


def get_out(time):
    return get_in(IN - time)


# ---- writing

def sampled(movement, length, loop):
    """The tracks of a movement: a key every 25th of a second, without those that nobody would miss."""
    count = ceil(length * 25)
    times = [length * i / count for i in range(count + 1)]
    poses = [movement(0 if loop and i == count else t) for i, t in enumerate(times)]
    tracks = {"Hips/position": thinned(times, [p.hips for p in poses], 0.0012)}
    for joint, path in PATHS.items():
        tracks[path + "/rotation"] = thinned(times, [p.turns[joint] for p in poses], 0.45)
    return tracks


def thinned(times, values, tolerance):
    keys = [0]

    def split(first, last):
        worst, place = tolerance, None
        for i in range(first + 1, last):
            share = (times[i] - times[first]) / (times[last] - times[first])
            error = max(abs(a - b) for a, b in zip(values[i], between(values[first], values[last], share)))
            if error > worst:
                worst, place = error, i
        if place:
            split(first, place)
            split(place, last)
        else:
            keys.append(last)
    split(0, len(times) - 1)
    if all(max(abs(a - b) for a, b in zip(values[k], values[0])) < tolerance for k in keys):
        keys = [0]
    digits = 4 if tolerance < 0.1 else 1
    return [[round(times[k], 3), [round(v, digits) + 0.0 for v in values[k]]] for k in keys]


# ---- on the road

TURN = 0.9  # seconds for one turn of the pedals


def cycle(time, **more):
    """On a Props/Bicycle that stands at the person's place."""
    a = 2 * pi * time / TURN
    feet = {side: ((x, 0.36 + 0.16 * cos(a + half), -0.1 + 0.16 * sin(a + half)), 12 * sin(a + half)) for side, x, half in (("Left", -0.12, 0), ("Right", 0.12, pi))}
    turns = dict(Hips=(24, 0, 2 * sin(a)), Chest=(12, 0, -2 * sin(a)), Head=(-28, 0, 0), ArmLeft=(-78, 0, -12), ArmRight=(-78, 0, 12),
                 ForearmLeft=(-16, 0, 0), ForearmRight=(-16, 0, 0))
    return Pose(hips=(0, 1.03, -0.26), feet=feet, **(turns | more))


def wave_past(time):
    """One foot on the ground, and an arm that says: drive on!"""
    swing = 35 * sin(2 * pi * time / 0.8)
    pose = cycle(0, Hips=(6, 0, -5), Chest=(2, -14, 0), Head=(0, -40, 0), ArmLeft=(-30 + swing, 0, -85), ForearmLeft=(-20, 0, 0))
    pose.stretch("Right", (0.3, ANKLE, -0.2), 0)
    return pose


def halt(time):
    """An arm held up against whoever comes."""
    return stand(time, ArmRight=(-96 + 2 * breath(time), 0, 8), ForearmRight=(-4, 0, 0), Head=(0, 4, 0))


def beckon(time):
    """Sweeps whoever has waited past him."""
    swing = 0.5 + 0.5 * sin(2 * pi * time / 1.2)
    return stand(0, ArmLeft=(-20 - 40 * swing, 0, -75), ForearmLeft=(-20 - 80 * swing, 0, 0), Head=(0, -8, 0), Chest=(1, -10 * swing, 0))


def outstretched(time):
    """A policeman on a crossing: nobody may pass before or behind him. He waves on those at his sides, one after the other."""
    waves = along([(0, 0.0), (0.8, 0.0), (1.2, 1.0), (1.6, 0.1), (2, 1.0), (2.4, 0.1), (2.8, 1.0), (3.4, 0.0), (8, 0.0)], time % 4)
    left = waves if time < 4 else 0
    right = waves - left
    look = along([(0, 0), (0.7, -70), (3.3, -70), (4, 0), (4.7, 70), (7.3, 70), (8, 0)], time)
    return stand(0, ArmLeft=(0, 0, -88), ArmRight=(0, 0, 88), ForearmLeft=(0, 0, -95 * left), ForearmRight=(0, 0, 95 * right), Head=(0, look, 0))


def arm_up(time):
    """All wait: he is about to turn."""
    return stand(0, ArmRight=(-8, 0, 174 + breath(time)), ForearmRight=(-3, 0, 0), ArmLeft=(2, 0, -10), Head=(-4, 0, 0))


def state(name, movement, length, loop=False, **more):
    return {"name": name} | ({"loop": True} if loop else {}) | {"length": length, "tracks": sampled(movement, length, loop)} | more


def way(to, when="", blend=0.2, **more):
    return {"to": to} | ({"when": when} if when else {}) | {"blend": blend} | more


def moving(speed):
    return [{"type": "Striding", "speed": speed}]


STAND = lambda *ways, name="Stand": state(name, stand, 12, True, next=list(ways))
JUMP = [state("Startle", startle, 0.16, next=[way("JumpBack", blend=0.03)]),
        state("JumpBack", jump, 0.36, behaviours=moving(-2.4), next=[way("Land", blend=0.03)]),
        state("Land", land, 0.75, next=[way("Stand", blend=0.25)])]

CONTROLLERS = {
    "Stand": ("Waits and looks around.", [state("Stand", stand, 12, True)]),
    "Walk": (f"Steps on the spot, as fast as a person walks {WALK} metres per second; People/Stroll moves the walker.", [state("Walk", walk, STEP, True)]),
    "Runner": (f"Waits. \"Run\": steps on the spot, as fast as {RUN} metres per second; \"Wave\": stands there and waves.",
               [STAND(way("Run", "Run", 0.15), way("Wave", "Wave", 0.25)), state("Run", run, STRIDE, True, next=[way("Wave", "Wave", 0.2)]),
                state("Wave", wave, 2.6, next=[way("Stand", blend=0.3)])]),
    "Mover": (f"Waits. \"Push\": steps on the spot behind something heavy, as fast as {WALK} metres per second; \"Wave\": stands there and waves.",
              [STAND(way("Push", "Push", 0.3)), state("Push", push, STEP, True, next=[way("Wave", "Wave", 0.3)]), state("Wave", wave, 2.6, next=[way("Stand", blend=0.3)])]),
    "Pianist": ("Sits and plays the piano.", [state("Play", play, 4, True)]),
    "Dazed": ("Stumbles back, sits down on the road and shakes a head.", [state("Stumble", stumble, 1.05, next=[way("Dazed", blend=0.1)]), state("Dazed", dazed, 3.2, True)]),
    "Sit": ("Sits on a chair or a bench, and talks.", [state("Sit", sit, 12, True)]),
    "Wave": ("Waves now and then.", [state("Wave", wave, 2.6, next=[way("Stand", blend=0.3)]), STAND(way("Wave", after=5, blend=0.3))]),
    "Ride": ("Sits in a car. The person's place is that of the hips.", [state("Ride", ride, 12, True)]),
    "Drive": ("Sits at the wheel, which leads the hands: see the car's seats.", [state("Drive", drive, 6, True)]),
    "Pedestrian": (
        "Waits, and walks while \"Walk\" holds. \"Look\", \"Wave\" and \"JumpBack\" are triggers; who jumps back lands 0.9 metres behind.",
        [STAND(way("Startle", "JumpBack", 0.08), way("Walk", "Walk"), way("Look", "Look", 0.15), way("Wave", "Wave", 0.25)),
         state("Look", look, LOOK, next=[way("Startle", "JumpBack", 0.08), way("Walk", "Walk", 0.25), way("Stand", blend=0.3)]),
         state("Walk", walk, STEP, True, behaviours=moving(WALK), next=[way("Startle", "JumpBack", 0.08), way("Stand", "!Walk", 0.25)]),
         state("Wave", wave, 2.6, next=[way("Startle", "JumpBack", 0.08), way("Walk", "Walk"), way("Stand")]), *JUMP]),
    "Cycle": ("Rides a bicycle. \"Wave\": has stopped, and lets others past.",
              [state("Ride", cycle, TURN, True, next=[way("Wave", "Wave", 0.4)]), state("Wave", wave_past, 0.8, True)]),
    "Flagger": ("Holds up whoever comes. \"Go\": beckons him past.",
                [state("Halt", halt, 12, True, next=[way("Beckon", "Go", 0.3)]), state("Beckon", beckon, 1.2, True)]),
    "Policeman": ("Stands on a crossing with his arms stretched out. While \"Warn\" holds, an arm is up.",
                  [state("Stand", outstretched, 8, True, next=[way("Warn", "Warn", 0.5)]), state("Warn", arm_up, 4, True, next=[way("Stand", "!Warn", 0.6)])]),
    "Passenger": (
        "Waits for the car, and waves at it at once after \"Hail\"; gets in when it is told \"EnterCar\", and out again once \"GetOut\" holds.",
        [STAND(way("GetOut", "GetOut", 0), way("SetOff", "EnterCar", 0.15), way("Wave", "Hail", 0.15), way("Wave", after=4, blend=0.3)),
         state("Wave", wave, 2.6, next=[way("GetOut", "GetOut", 0), way("SetOff", "EnterCar", 0.15), way("Stand", blend=0.3)]),
         # Nobody starts at the very moment that he is called.
         state("SetOff", stand, 0.04, speedParameter="Speed", next=[way("Walk", blend=0.2)]),
         state("Walk", walk, STEP, True, behaviours=[{"type": "CharacterEntryTrigger", "_doormaxdist": 3}, {"type": "WalkingToSeat", "speed": WALK}],
               next=[way("GetIn", "Enter and AtDoor", 0.15)]),
         state("GetIn", get_in, IN, behaviours=[{"type": "TakingSeat", "seconds": IN}, {"type": "CharacterGettingIn"}], next=[way("Inside", blend=0)]),
         state("Inside", ride, 12, True, next=[way("GetOut", "GetOut", 0)]),
         state("GetOut", get_out, IN, behaviours=[{"type": "CharacterGettingOut"}, {"type": "LeavingSeat", "seconds": IN}], next=[way("WalkAway", blend=0.15)]),
         state("WalkAway", walk, STEP, True, behaviours=[{"type": "WalkingAway", "speed": WALK}], next=[way("Thanks", after=1.3, blend=0.25)]),
         state("Thanks", wave, 2.6, behaviours=[{"type": "FacingCar"}], next=[way("Outside", blend=0.3)]),
         STAND(name="Outside")]),
}


def written(value, indent=0):
    """JSON with a line for each track."""
    if isinstance(value, dict) and any(isinstance(v, (dict, list)) and len(json.dumps(v)) > 90 for v in value.values()):
        pad = "    " * (indent + 1)
        return "{\n" + ",\n".join(f"{pad}{json.dumps(k)}: {written(v, indent + 1)}" for k, v in value.items()) + "\n" + "    " * indent + "}"
    if isinstance(value, list) and value and isinstance(value[0], dict) and len(json.dumps(value)) > 90:
        pad = "    " * (indent + 1)
        return "[\n" + ",\n".join(pad + written(v, indent + 1) for v in value) + "\n" + "    " * indent + "]"
    return json.dumps(value)


if __name__ == "__main__":
    for name, (words, states) in CONTROLLERS.items():
        text = f"// {words}\n// Written by tools/people/movements.py.\n" + written({"type": "AnimatorController", "states": states}) + "\n"
        (FOLDER / f"{name}.asset.json").write_text(text)
        print(f"{name}: {len(text) / 1024:.0f} KB")
