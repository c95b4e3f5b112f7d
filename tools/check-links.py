#!/usr/bin/env python3
"""check-links.py BUILD: names everything that a file uses although only higher floors of src/floors.txt define it, and fails if there is
any. Includes don't tell: a class may be declared on one floor and written on another. Each floor must link with those below it alone."""

import collections
import concurrent.futures
import os
import re
import subprocess
import sys

build = os.path.abspath(sys.argv[1])
os.chdir(os.path.join(os.path.dirname(os.path.abspath(__file__)), ".."))
floors = {}
with open("src/floors.txt", encoding="utf-8") as lines:
    for number, line in enumerate(lines):
        if not line.startswith("#"):
            floors.update((folder, number) for folder in line.split())


def floor_of(path):
    while path and path not in floors:
        path = os.path.dirname(path)
    return floors.get(path)


def sources_of(made):
    """An object is called like its source, or like a file that includes several (cmake/tens.py)."""
    source = made.split(".dir/", 1)[1][: -len(".o")]
    if source.startswith("src/"):
        return [source] if os.path.exists(source) else []  # it has moved since
    ten = os.path.join(build, source)
    if not source.startswith("tens/") or not os.path.exists(ten):
        return []
    with open(ten, encoding="utf-8") as text:
        return re.findall(r'^#include "(src/[^"]+)"', text.read(), re.M)


def symbols_of(some):
    return subprocess.run(["nm", "-g", "-P", "-A", *some], check=True, capture_output=True, text=True).stdout


objects = {}  # with its lowest and its highest floor: where several were compiled as one nobody knows whose a symbol is
for folder, _, files in os.walk(os.path.join(build, "CMakeFiles")):
    for file in files:
        if file.endswith(".cpp.o") and (sources := sources_of(os.path.join(folder, file))):
            stand = [floor_of(source.removeprefix("src/")) for source in sources]
            objects[os.path.join(folder, file)] = min(stand), max(stand), sources[0] if len(sources) == 1 else "one of " + " ".join(sources)
if len({lowest for lowest, _, _ in objects.values()}) < len(set(floors.values())):
    sys.exit(f"{build} isn't built whole")

defined, needed = {}, collections.defaultdict(list)
paths = list(objects)
with concurrent.futures.ThreadPoolExecutor(os.cpu_count()) as pool:
    for text in pool.map(symbols_of, [paths[i : i + 50] for i in range(0, len(paths), 50)]):
        for line in text.splitlines():
            path, symbol, kind = re.match(r"(.*?): (\S+) (\w)", line).groups()
            lowest, highest, source = objects[path]
            if kind in "Uvw":
                needed[symbol].append((highest, source))
            elif symbol not in defined or lowest < defined[symbol][0]:
                defined[symbol] = lowest, source

wrong = sorted((user, symbol, *defined[symbol]) for symbol, users in needed.items() if symbol in defined
               for floor, user in users if floor < defined[symbol][0])
words = subprocess.run(["c++filt"], input="\n".join(symbol for _, symbol, _, _ in wrong), capture_output=True, text=True).stdout.splitlines()
for (user, _, _, source), name in zip(wrong, words):
    print(f"{user}: uses {name}, which {source} defines on a higher floor (src/floors.txt)")
sys.exit(bool(wrong))
