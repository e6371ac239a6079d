"""Writes the item of every level, assets/resources/Level/Level_<n>.asset.json: python3 tools/levels/make_levels.py

What a whole group of levels shares stands here; so does, later, what one level has of its own.
"""
import json
from pathlib import Path

FOLDER = Path(__file__).parents[2] / "assets/resources/Level"

CAREER, CHALLENGES, FREE_DRIVE = range(1, 161), range(161, 201), range(201, 203)

GROUPS = {  # the last level of each
    "Beginner": 6, "Basic": 14, "Rookie": 24, "Easy": 36, "Intermediate": 50, "Hard": 66,
    "Tough": 84, "Advance": 104, "Expert": 126, "Invisible": 150, "Impossible": 174, "Mortal": 200,
}


def level(number):
    item = {"type": "Level", "UnlockWithCoins": False}
    if number in CAREER:
        item |= {"mode": "Campus", "UnlockWithCompletion": True}
    elif number in CHALLENGES:
        item |= {"mode": "Challenge"}  # the career opens them
    else:
        item |= {"mode": "Open_World"}
    if number == CAREER[0] or number in FREE_DRIVE:
        item |= {"StartUnlocked": True}
    group = next((name for name, last in GROUPS.items() if number <= last), None)
    return item | ({"group": group} if group else {})


FOLDER.mkdir(parents=True, exist_ok=True)
for number in [*CAREER, *CHALLENGES, *FREE_DRIVE]:
    (FOLDER / f"Level_{number}.asset.json").write_text(json.dumps(level(number)) + "\n")
