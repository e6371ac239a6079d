"""Finds the power of each car's engine and brakes with which it does what cars.csv wants, after ten seconds of full gas and from a
speed of 50 to rest: python3 tools/models/fit_power.py

Has all cars driven by the fleet's tests (./test Fleet builds them), and writes `carPower` and `brakePower` there and in CarsPrefab.
"""
import csv
import json
import re
import subprocess
import tempfile
from pathlib import Path

GAME = Path(__file__).resolve().parents[2]
TABLE = GAME / "tools/models/cars.csv"
TESTS = "EveryCarStandsDrivesOffAndBrakes", "WhatCostsMoreIsBetterInSomethingThatOneFeels"
CLOSE = 0.15  # as the speedometer shows it; of metres too

# What is sought, what it is to reach, and how much more of the one the other asks for.
SOUGHT = (("carPower", "speed_after_10_s", 1.3), ("brakePower", "metres_50_0", -1.5))


def measured():
    figures = {}
    for test in TESTS:
        with tempfile.NamedTemporaryFile(suffix=".json") as file:
            subprocess.run([GAME / "build/test/tests", f"--gtest_filter=FleetTest.{test}", f"--gtest_output=json:{file.name}"], cwd=GAME, capture_output=True)
            figures |= json.load(file)["testsuites"][0]["testsuite"][0]
    return figures


def write(cars):
    with TABLE.open("w", newline="") as file:
        table = csv.DictWriter(file, cars[0], lineterminator="\n")
        table.writeheader()
        table.writerows(cars)
    for car in cars:
        path = GAME / f"assets/resources/CarsPrefab/{car['Name']}.template.json"
        text = path.read_text()
        for power, _, _ in SOUGHT:
            text = re.sub(rf'"{power}": [\d.]+', f'"{power}": {car[power]}', text)
        path.write_text(text)


def main():
    with TABLE.open() as file:
        cars = list(csv.DictReader(file))
    for _ in range(20):
        figures, off = measured(), []
        for car in cars:
            for power, goal, more in SOUGHT:
                wanted, reached = float(car[goal]), float(figures[f"{car['Name']}.{goal}"])
                if abs(wanted - reached) > CLOSE:
                    off.append(f"{car['Name']} {reached}")
                    found = float(car[power]) * (wanted / reached) ** more
                    car[power] = round(found) if power == "brakePower" else round(found, 2)
        write(cars)
        print(len(off), "figures are off:", ", ".join(off[:5]))
        if not off:
            break


main()
