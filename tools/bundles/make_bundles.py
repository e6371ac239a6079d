#!/usr/bin/env python3
"""Makes bundles: files with a few of the game's resources each, for a game that ships without them.

    tools/bundles/make_bundles.py FOLDER [TABLE.csv ...]

The bundles go into FOLDER, to be served. What the game must know of them goes into assets/: run it again when you add a car that is to
be downloaded, or have changed one, and ship both together: the game takes no other bundles than those that it knows.
src/content/bundles/asset_bundle.cpp says what a bundle looks like.

With tables of texts, it makes bundles of these alone, and prints what the remote value "loc_assets" must list.
"""

import hashlib
import json
import pathlib
import struct
import sys
import zlib

ASSETS = pathlib.Path(__file__).resolve().parents[2] / "assets"
RESOURCES = ASSETS / "resources"
PLATFORM = "Linux"
PACKAGE = "DLC_CARS"

# The cars with these bodies are downloaded. Nothing else may need them, such as the opponent of a race: it is read before they come.
BODIES = ["Armoured", "Classic", "HotRod"]


def files_of(resource):
    """All files that a resource path means, whatever their endings."""
    path = RESOURCES / resource
    found = sorted(file for file in path.parent.glob(path.name + ".*"))
    if not found:
        sys.exit(f"there is no resource {resource}")
    return found


def pack(files):
    """The bytes of a bundle with these (path, content) in it."""
    index = json.dumps({"files": [{"path": path, "size": len(content)} for path, content in files]}).encode()
    rest = struct.pack("<I", len(index)) + index + b"".join(content for _, content in files)
    return b"BUNDLE1\n" + struct.pack("<I", zlib.crc32(rest)) + rest


def car_bundles():
    """Of each bundle its resources, and of each the bundles that it needs."""
    resources, needs = {}, {}
    for body in BODIES:
        resources["body_" + body.lower()] = [f"Cars/{body}", f"Models/Cars/{body}"]
        needs["body_" + body.lower()] = []
    for template in sorted((RESOURCES / "CarsPrefab").glob("*.template.json")):
        car, text = template.name.split(".")[0], template.read_text()
        for body in BODIES:
            if f'"Cars/{body}"' in text:
                resources[car] = [f"CarsPrefab/{car}"]
                needs[car] = ["body_" + body.lower()]
    check_nothing_else_needs([path for paths in resources.values() for path in paths])
    return resources, needs


def check_nothing_else_needs(paths):
    downloaded = {file for path in paths for file in files_of(path)}
    for file in set(ASSETS.rglob("*.json")) - downloaded:
        text = file.read_text()
        for path in paths:
            if f'{path}"' in text:
                sys.exit(f"{path} can't be downloaded: {file.relative_to(ASSETS)} needs it")


def write(path, content):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_bytes(content)


def make(folder):
    resources, needs = car_bundles()
    listed = {}
    for bundle, paths in resources.items():
        files = [(str(file.relative_to(RESOURCES)), file.read_bytes()) for path in paths for file in files_of(path)]
        content = pack(files)
        write(folder / PLATFORM / bundle, content)
        listed[bundle] = {"needs": needs[bundle], "size": len(content), "sha256": hashlib.sha256(content).hexdigest()}

    manifest = json.dumps(listed, indent=1).encode()
    write(ASSETS / "AssetBundles" / PLATFORM / PLATFORM, pack([("AssetBundleManifest.json", manifest)]))
    cars = [bundle for bundle in needs if needs[bundle]]
    lines = ",\n        ".join(json.dumps({"assetName": car, "bundleName": car}) for car in cars)
    names = ", ".join(f'"{bundle}"' for bundle in resources)
    write(RESOURCES / PLATFORM / "Configs" / "BundlePackages" / (PACKAGE + ".asset.json"), f"""\
// Written by tools/bundles/make_bundles.py, again and again.
{{
    "type": "BundlePackageConfig", "packageName": "{PACKAGE}", "downloadLocation": "REMOTE",
    "bundleNames": [{names}],
    "assetNameBundleNamePair": [
        {lines}
    ]
}}
""".encode())
    return resources


def make_texts(folder, tables):
    """Each table becomes a bundle of its name."""
    for table in tables:
        write(folder / table.stem, pack([(table.name, table.read_bytes())]))
    return {"assets": [{"ver": 1, "type": 0, "name": table.stem, "url": f"https://.../{table.stem}"} for table in tables]}


if __name__ == "__main__":
    if len(sys.argv) < 2 or sys.argv[1].startswith("-"):
        sys.exit(__doc__)
    folder, *tables = map(pathlib.Path, sys.argv[1:])
    print(json.dumps(make_texts(folder, tables), indent=1) if tables else f"{len(make(folder))} bundles")
