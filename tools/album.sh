#!/usr/bin/env bash
# album.sh FOLDER [NAME...]: photographs every screen, tab and popup in both languages, or those that are named, and lays them on sheets:
# look at them after a change of what many share. Takes a quarter of an hour.
set -euo pipefail
folder=$(mkdir -p "$1" && cd "$1" && pwd)
shift
cd "$(dirname "${BASH_SOURCE[0]}")/.."
tools/build.sh run client content sandbox
build/run/content make
coproc servers { exec build/run/sandbox --state "$folder/servers" --ports 0; }
trap 'kill "$servers_PID"' EXIT
read -r ports <&"${servers[0]}"
for language in en kr; do
  printf '%s\n' "signin workbench $language" "sleep 2" house "album $folder/$language @tools/popups.txt $*" quit >"$folder/script.txt"
  SDL_VIDEODRIVER=offscreen build/run/client --servers "$ports" --home "$folder/home-$language" --size 960x540 --drive "$folder/script.txt"
  find "$folder/$language" -name '*.png' | sort | split -l 20 --numeric-suffixes --filter \
    "xargs build/run/content sheet '$folder/$language-'\$FILE.png 4" - ""
done
