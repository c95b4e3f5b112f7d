#!/usr/bin/env python3
"""Names circles of modules that include each other where nobody could take one out alone, and fails if there is any. Every build begins
with it. A module is a header with its source."""

import os
import re
import sys

MOST = 17  # modules in one circle; pages of different subjects aren't in one at all

os.chdir(os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "src"))
uses = {}
for folder, _, files in os.walk("."):
    for file in files:
        module, kind = os.path.splitext(os.path.relpath(os.path.join(folder, file)))
        if kind in (".h", ".cpp"):
            with open(module + kind, encoding="utf-8") as lines:
                included = re.findall(r'^#include "(.+)\.h"', lines.read(), re.M)
            uses.setdefault(module, set()).update(set(included) - {module})


def circles():
    """Each as a list, by Tarjan's algorithm."""
    order, lowest, open_ones = {}, {}, []
    for root in sorted(uses):
        if root in order:
            continue
        order[root] = lowest[root] = len(order)
        open_ones.append(root)
        way = [(root, iter(sorted(uses[root])))]
        while way:
            module, rest = way[-1]
            for used in rest:
                if used not in uses:
                    continue
                if used not in order:
                    order[used] = lowest[used] = len(order)
                    open_ones.append(used)
                    way.append((used, iter(sorted(uses[used]))))
                    break
                if used in open_ones:
                    lowest[module] = min(lowest[module], order[used])
            else:
                way.pop()
                if way:
                    lowest[way[-1][0]] = min(lowest[way[-1][0]], lowest[module])
                if lowest[module] == order[module]:
                    at = open_ones.index(module)
                    yield open_ones[at:]
                    del open_ones[at:]


def subject(module):
    parts = module.split("/")
    if parts[0] != "screens":
        return ""
    return "/".join(parts[1:3] if parts[1] == "parts" else parts[1:2])


failed = False
for circle in circles():
    if len(circle) > MOST or len({subject(module) for module in circle}) > 1:
        failed = True
        print(f"src/{circle[0]}.h:1: {len(circle)} modules include each other in a circle; let one of them tell an event or ask a hook:")
        for module in sorted(circle):
            print(f"    {module} includes {', '.join(sorted(uses[module] & set(circle)))}")
sys.exit(failed)
