#!/usr/bin/env python3
"""check-events.py: names events that are told and that nobody hears, and fails if there is any. What stands in content/layout/unsaid.txt is
known, with its reason; an event there that somebody hears by now is named, too."""

import glob
import os
import re
import sys

os.chdir(os.path.join(os.path.dirname(os.path.abspath(__file__)), ".."))


def read(pattern):
    for path in glob.glob(pattern, recursive=True):
        with open(path, encoding="utf-8", errors="replace") as text:
            yield path, text.read()


sources = dict(read("src/**/*.h")) | dict(read("src/**/*.cpp"))
code = "\n".join(sources.values())
# Who listens says event.Add(...), hands it to a helper beside what shall happen, or is a layout.
heard = set(re.findall(r"\b(\w+)(?:\(\))?(?:\.Add\(|, \[)", code))
for _, layout in read("content/layout/**/*.json"):
    heard.update(re.findall(r'"(\w+)"', layout))

unheard = {}
for path, text in sources.items():
    if not path.endswith(".h") or path.startswith("src/engine/"):  # a toolkit offers what any game may need
        continue
    for declared in re.findall(r"\bEvent<(?:[^;{}()]|\([^)]*\))*?>&?\s+((?:\w+\s*,\s*)*\w+)\s*(?:\(\))?\s*;", text):
        for name in re.split(r"\s*,\s*", declared):
            if name not in heard:
                unheard[f"{os.path.basename(path)}:{name}"] = path

known = set()
with open("content/layout/unsaid.txt", encoding="utf-8") as lines:
    for header, names in re.findall(r"^ +(\w+\.h): (.+)$", lines.read(), re.M):
        known.update(f"{header}:{name}" for name in names.split(", "))
for name in sorted(unheard.keys() - known):
    print(f"{unheard[name]}: nobody hears {name.split(':')[1]}")
for name in sorted(known - unheard.keys()):
    print(f"content/layout/unsaid.txt: somebody hears {name} by now, or it is gone")
sys.exit(unheard.keys() != known)
