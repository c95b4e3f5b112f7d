"""maker_hashes.py OUT.cpp SOURCE...: hashes the code of each maker of content, so that a changed maker makes its part anew, and of whoever
takes pictures that are kept.

A maker's code is its file, what the content tool's files include from each other, and what these call directly in the game.
Whatever lies deeper in the game rarely changes what is made, and would remake all pictures every day.
"""
import hashlib
import os
import re
import sys

TOOL = "tools/content/"
FRAME = (TOOL + "Command.h", TOOL + "Command.cpp")  # calls the makers
WORDS = TOOL + "made/PlayWords.h"  # whoever registers a word there is code of those who read it


def read(path, known={}):
    if path not in known:
        with open(path, "rb") as file:
            known[path] = file.read()
    return known[path]


def digest(path):
    """Without comments, and without includes: moved files are the same code."""
    return hashlib.sha256(re.sub(rb'^(\s*//|#include ").*\n', b"", read(path), flags=re.M)).digest()


def writers(known={}):
    """Which files write the members of a class: a large one has several."""
    if not known:
        for source in sys.argv[2:]:
            for name in set(re.findall(rb"^\w.*?\b(\w+)::~?\w+\(", read(source), re.M)):
                known.setdefault(name, []).append(source)
    return known


def code_of(path):
    seen, todo = set(), [path]
    while todo:
        path = todo.pop()
        if path in seen or path in FRAME:
            continue
        seen.add(path)
        if not path.startswith(TOOL):
            continue
        for name in re.findall(rb"^(?:class|struct) (\w+)", read(path), re.M) if path.endswith(".h") else ():
            todo += writers().get(name, [])
        if path == WORDS:
            todo += [source for source in sys.argv[2:] if re.search(rb"^const Play(Word|Mode) ", read(source), re.M)]
        for name in re.findall(rb'^#include "([^"]+)"', read(path), re.M):
            header = name.decode()
            for found in (header, "src/" + header):
                for file in (found, found.removesuffix(".h") + ".cpp"):
                    if os.path.exists(file):
                        todo.append(file)
    return seen


out, sources = sys.argv[1], sys.argv[2:]
lines, used = [], set()
for source in sorted(sources):
    if not re.search(rb"^(static )?const Maker \w+\(|\bTakenPictures::Take\(|\bPhotographed\(", read(source), re.M):
        continue
    code = code_of(source)
    used |= code
    whole = hashlib.sha256(b"".join(sorted(digest(path) for path in code))).hexdigest()
    lines.append('    {"%s", "%s"},\n' % (source, whole[:32]))

with open(out + ".d", "w") as file:  # as seen from there: ninja reads no names that have a "'"
    file.write(": ".join(" ".join(os.path.relpath(path, os.path.dirname(out)) for path in paths) for paths in ([out], sorted(used))) + "\n")
text = ('#include "tools/content/Command.h"\n\nconst content::MakerCode content::makerCodes[] = {\n' + "".join(lines) + "    {nullptr, nullptr},\n};\n")
if not os.path.exists(out) or open(out).read() != text:
    with open(out, "w") as file:
        file.write(text)
