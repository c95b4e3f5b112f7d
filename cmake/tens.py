#!/usr/bin/env python3
"""tens.py OUT FILE...: puts source files together, up to ten in one, and prints what is to be compiled in place of them.
tens.py --part FOLDER: after a build that failed, takes apart those of its tens that didn't compile. Exit code 1: there are none.

Most of the time that a file takes goes into headers, which ten files read only once. Two files come together only when the later one never
mentions a name that the earlier one declares for itself: so each means the same as alone. Who edits a file wants to compile that one only:
it leaves its ten for good, and new files join none."""
import glob
import os
import re
import sys

MOST = 10


def read(path):
    with open(path, encoding="utf-8") as file:
        return file.read()


def write(path, text):
    if not os.path.exists(path) or read(path) != text:
        with open(path, "w", encoding="utf-8") as file:
            file.write(text)


def types_of_headers():
    types = set()
    for path in glob.glob("src/**/*.h", recursive=True):
        types.update(re.findall(r"^(?:struct|class|enum class) (\w+)", read(path), re.M))
    return types


def names(path):
    """What a file declares in its first column, where declarations of a namespace begin, and all that it mentions."""
    text = re.sub(r'R"(\w*)\(.*?\)\1"', '""', read(path), flags=re.S)
    text = re.sub(r'"(\\.|[^"\\\n])*"|//[^\n]*|/\*.*?\*/', "", text, flags=re.S)
    declared = set(re.findall(r"^#define\s+(\w+)", text, re.M))
    declared.update(re.findall(r"^(?:struct|class|enum class|enum|union|using)\s+(\w+)(?!::)\b", text, re.M))
    declared.update(re.findall(r"^(?!namespace|using|struct|class)[A-Za-z_][^;{=(\n]*?(?<!:)\b([A-Za-z_]\w*)\s*[({=;\[]", text, re.M))
    opens = re.search(r"^using (enum|namespace)\b", text, re.M) is not None  # names that aren't written here
    return declared, set(re.findall(r"[A-Za-z_]\w*", text)), opens


def pack(files):
    tens, types = [], types_of_headers()
    for file in files:
        declared, mentioned, opens = names(file)
        if declared & types:  # the others' headers may mean another thing by that name
            continue
        for ten in tens:
            if len(ten["files"]) < MOST and not ten["ended"] and not ten["declared"] & mentioned:
                break
        else:
            ten = {"files": [], "declared": set()}
            tens.append(ten)
        ten["files"].append(file)
        ten["declared"] |= declared
        ten["ended"] = opens
    return [ten["files"] for ten in tens]


def put_together(out, files):
    known = out + ".txt"  # the tens as they were made first
    if not os.path.exists(known):
        os.makedirs(os.path.dirname(out), exist_ok=True)
        write(known, "".join(" ".join(ten) + "\n" for ten in pack(files)))
    made = os.path.getmtime(known)
    alone = set(files)
    for number, line in enumerate(read(known).splitlines()):
        ten = [file for file in line.split() if file in alone and os.path.getmtime(file) <= made]
        if len(ten) < 2:
            continue
        alone -= set(ten)
        path = f"{out}_{number}.cpp"
        write(path, "".join(f'#include "{file}"\n' for file in ten))
        print(path)
    for file in files:
        if file in alone:
            print(file)


def part(folder):
    parted = 0
    for known in glob.glob(folder + "/tens/*.txt"):
        name = os.path.basename(known)[:-4]
        made, lines = os.stat(known), read(known).splitlines()
        for number in range(len(lines)):
            ten = f"{folder}/tens/{name}_{number}.cpp"
            if lines[number] and os.path.exists(ten) and not os.path.exists(f"{folder}/CMakeFiles/code_{name}.dir/tens/{name}_{number}.cpp.o"):
                lines[number] = ""
                os.remove(ten)
                parted += 1
        write(known, "".join(line + "\n" for line in lines))
        os.utime(known, ns=(made.st_atime_ns, made.st_mtime_ns))
    return parted


if sys.argv[1] == "--part":
    count = part(sys.argv[2])
    if count:
        print(f"{count} groups of files can't be compiled together: each compiles alone")
    sys.exit(0 if count else 1)
put_together(sys.argv[1], sys.argv[2:])
