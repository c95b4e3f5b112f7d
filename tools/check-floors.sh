#!/usr/bin/env bash
# Names every include that runs up from one floor of src/floors.txt to a higher one, and fails if there is any. Every build begins with it.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/../src"
find . -name '*.h' -o -name '*.cpp' | sed 's,^\./,,' | xargs awk '
function floor_of(path) {  # the longest part of it that has a place
    while (path != "" && !(path in floors)) if (!sub(/\/[^\/]*$/, "", path)) path = ""
    return path
}
FNR == 1 {
    isList = FILENAME == "floors.txt"
    user = floor_of(FILENAME)
    if (!isList && user == "") { print "src/" FILENAME ":1: stands on no floor: give its folder one in src/floors.txt"; failed = 1 }
}
isList {
    if (!/^#/) for (i = 1; i <= NF; i++) floors[$i] = FNR
    next
}
user != "" && /^[ \t]*#[ \t]*include[ \t]*"[^"]*\// {
    split($0, parts, "\"")
    used = floor_of(parts[2])
    if (used != "" && floors[used] <= floors[user]) next
    printf "src/%s:%d: includes %s, but %s.\n", FILENAME, FNR, parts[2],
        used == "" ? "src uses nothing outside of it" : "\"" used "\" stands above \"" user "\" (src/floors.txt)"
    failed = 1
}
END { exit failed }' floors.txt
