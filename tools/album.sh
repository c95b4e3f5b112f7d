#!/usr/bin/env bash
# album.sh FOLDER [NAME...]: photographs every screen, tab and popup in both languages, or those that are named, and lays them on sheets:
# look at them after a change of what many share. Takes a quarter of an hour.
set -euo pipefail
folder=$(mkdir -p "$1" && cd "$1" && pwd)
shift
names=("$@")
cd "$(dirname "${BASH_SOURCE[0]}")/.."
tools/build.sh run client content sandbox
build/run/content make
coproc servers { exec build/run/sandbox --state "$folder/servers" --ports 0; }
trap 'kill "$servers_PID"' EXIT
read -r ports <&"${servers[0]}"
# As if the player had been about: the camp's dots then tell what is new.
visits=$(printf 'tap %s\nsleep 2\nkey escape\nsleep 2\n' Heroes Bag Forge Market Stage Packages)
take_pictures() {  # LANGUAGE
  local script="$folder/script-$1.txt"
  printf '%s\n' "signin workbench-$1 $1" "sleep 2" "$visits" house "album $folder/$1 @tools/popups.txt ${names[*]}" quit >"$script"
  SDL_VIDEODRIVER=offscreen build/run/client --servers "$ports" --home "$folder/home-$1" --size 960x540 --drive "$script"
  find "$folder/$1" -name '*.png' | sort | split -l 20 --numeric-suffixes --filter \
    "xargs build/run/content sheet '$folder/$1-'\$FILE.png 4" - ""
}
take_pictures en &
english=$!
take_pictures kr
wait "$english"
