"""Finds the power with which each car is as fast after ten seconds of full gas as cars.csv wants: python3 tools/models/fit_power.py

Has all cars driven by the fleet's test (./test Fleet builds it), and writes `carPower` there and in CarsPrefab.
"""
import csv
import json
import re
import subprocess
import tempfile
from pathlib import Path

GAME = Path(__file__).resolve().parents[2]
TABLE = GAME / "tools/models/cars.csv"
TEST = "FleetTest.WhatCostsMoreIsBetterInSomethingThatOneFeels"
CLOSE = 0.15  # of the wanted speed, as the speedometer shows it


def measured():
    with tempfile.NamedTemporaryFile(suffix=".json") as file:
        subprocess.run([GAME / "build/test/tests", f"--gtest_filter={TEST}", f"--gtest_output=json:{file.name}"], cwd=GAME, capture_output=True)
        return json.load(file)["testsuites"][0]["testsuite"][0]


def write(cars):
    with TABLE.open("w", newline="") as file:
        table = csv.DictWriter(file, cars[0], lineterminator="\n")
        table.writeheader()
        table.writerows(cars)
    for car in cars:
        path = GAME / f"assets/resources/CarsPrefab/{car['Name']}.template.json"
        path.write_text(re.sub(r'"carPower": [\d.]+', f'"carPower": {car["carPower"]}', path.read_text()))


def main():
    with TABLE.open() as file:
        cars = list(csv.DictReader(file))
    for _ in range(12):
        speeds, off = measured(), []
        for car in cars:
            share = float(car["speed_after_10_s"]) / float(speeds[car["Name"]])
            if abs(float(car["speed_after_10_s"]) - float(speeds[car["Name"]])) > CLOSE:
                off.append(f"{car['Name']} {speeds[car['Name']]}")
                car["carPower"] = round(float(car["carPower"]) * share ** 1.3, 2)
        write(cars)
        print(len(off), "cars are off:", ", ".join(off[:5]))
        if not off:
            break


main()
