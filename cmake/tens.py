#!/usr/bin/env python3
"""tens.py OUT FILE...: puts source files together, up to ten in one, and prints what is to be compiled in place of them.
tens.py --part FOLDER TEN...: takes apart those that didn't compile together.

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


def headers_of(path, known={}):
    """Every header that a file reads, and what those declare."""
    if path in known:
        return known[path]
    text = read(path)
    seen = known[path] = set()
    for name in re.findall(r'^#include "([^"]+)"', text, re.M):
        for header in ("src/" + name, name):
            if os.path.exists(header):
                seen.add(header)
                seen |= headers_of(header)
                break
    return seen


def declared_by(header, known={}):
    if header not in known:
        text = plain(read(header))
        known[header] = declarations(text) | set(re.findall(r"^namespace (\w+)", text, re.M))
    return known[header]


def plain(text):
    """Without comments, literals and attributes."""
    text = re.sub(r'R"(\w*)\(.*?\)\1"', '""', text, flags=re.S)
    return re.sub(r'"(\\.|[^"\\\n])*"|//[^\n]*|/\*.*?\*/|\[\[\w+\]\] ?', "", text, flags=re.S)


def declarations(text):
    """The names declared in the first column, where declarations of a namespace begin; of several in one line each."""
    found = set(re.findall(r"^#define\s+(\w+)", text, re.M))
    found.update(re.findall(r"^(?:struct|class|enum class|enum|union|using)\s+(?!namespace|enum)(\w+)(?!::)\b", text, re.M))
    found.update(re.findall(r"^(?!namespace|using|struct|class|enum)[A-Za-z_][^;{=(\n]*?(?<!:)\b([A-Za-z_]\w*)\s*[({=;\[]", text, re.M))
    found.update(re.findall(r"^\} (?:const )?(\w+);", text, re.M))
    for line in re.findall(r"^(?:static |inline )*(?:constexpr|const) [^\n(]*?=[^\n]*", text, re.M):
        found.update(re.findall(r", \*?(\w+) =", line))
    return found


def names(path):
    """What a file declares, what of it is its own alone, and all that it mentions."""
    text = plain(read(path).replace("}  // namespace\n", "} end\n"))
    own = "\n".join(re.findall(r"^namespace \{\n(.*?)^\} end$", text, re.M | re.S) + re.findall(r"^(?:static|using \w+ =) [^\n]*", text, re.M))
    opens = set(re.findall(r"^using (?:enum|namespace) [^;]+", text, re.M))  # names that aren't written here
    return declarations(text), declarations(own), set(re.findall(r"[A-Za-z_]\w*", text)), opens


def floor_of(file, known={}):
    """The line of src/floors.txt on which it stands: tools/check-links.py looks at each floor's objects."""
    if not known:
        for number, line in enumerate(read("src/floors.txt").splitlines()):
            known.update(("src/" + folder, number) for folder in line.split())
    while file and file not in known:
        file = os.path.dirname(file)
    return known.get(file)


def pack(files):
    tens = []
    known = {file: names(file) for file in files}
    for file in sorted(files, key=lambda file: sorted(known[file][3])):  # those after which a ten takes only their like come last
        floor = floor_of(file)
        declared, own, mentioned, opens = known[file]
        headers = headers_of(file)
        seen = set().union(*map(declared_by, headers))
        for ten in tens:
            if ten["floor"] != floor or len(ten["files"]) >= MOST or not ten["opens"] <= opens or ten["declared"] & mentioned:
                continue
            # What one file calls its own may be something else in a header that only the other reads.
            if not own & ten["seen"] and not ten["own"] & seen:
                break
        else:
            ten = {"floor": floor, "files": [], "opens": set(), "declared": set(), "own": set(), "seen": set()}
            tens.append(ten)
        ten["files"].append(file)
        ten["declared"] |= declared
        ten["own"] |= own
        ten["seen"] |= seen
        ten["opens"] |= opens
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


def part(folder, names):
    """A ten is named after the library and its line in the library's list."""
    for ten in names:
        library, number = ten.rsplit("_", 1)
        known = f"{folder}/tens/{library}.txt"
        made, lines = os.stat(known), read(known).splitlines()
        lines[int(number)] = ""
        write(known, "".join(line + "\n" for line in lines))
        os.utime(known, ns=(made.st_atime_ns, made.st_mtime_ns))
        os.remove(f"{folder}/tens/{ten}.cpp")


if sys.argv[1] == "--part":
    part(sys.argv[2], sys.argv[3:])
    sys.exit(0)
put_together(sys.argv[1], sys.argv[2:])
