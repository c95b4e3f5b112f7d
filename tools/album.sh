#!/usr/bin/env bash
# album.sh [--wide] FOLDER [NAME...]: photographs every screen, tab, popup, battle and report in both languages, or those that are named,
# and lays them on sheets: look at them after a change of what many share. With --wide also in a window as wide as they ever fill, on
# sheets of their own; narrow ones show the usual picture between dark bars. Takes a quarter of an hour. Fails when a page is missing, and
# names it.
set -euo pipefail
windows=960x540
[ "$1" != --wide ] || { windows="960x540 1170x540"; shift; }
folder=$(mkdir -p "$1" && cd "$1" && pwd)
shift
names=("$@")
cd "$(dirname "${BASH_SOURCE[0]}")/.."
tools/build.sh run client content sandbox
build/run/content make
rm -f "$folder"/{en,kr}/pages.txt
coproc servers { exec build/run/sandbox --state "$folder/servers" --ports 0; }
trap 'kill $(jobs -p) 2>/dev/null || true' EXIT
read -r ports <&"${servers[0]}"
# As if the player had been about: the camp's dots then tell what is new.
visits=$(printf 'tap %s\nsleep 2\nkey escape\nsleep 2\n' Heroes Bag Forge Market Stage Packages)
take_share() {  # LANGUAGE SHARE/OF
  local home="$folder/home-$1-${2%/*}"
  printf '%s\n' "signin workbench-$1-${2%/*} $1" "sleep 2" "$visits" house "album $folder/$1 @tools/popups.txt $windows $2 ${names[*]}" quit \
    >"$home.txt"
  SDL_VIDEODRIVER=offscreen exec build/run/client --servers "$ports" --home "$home" --drive "$home.txt"
}
taking=()
for language in en kr; do
  for share in 1/3 2/3 3/3; do
    take_share $language $share &
    taking+=($!)
  done
done
whole=true
for taker in "${taking[@]}"; do
  wait "$taker" || whole=false
done
for pictures in "$folder"/{en,kr}{,-*x*}/; do
  [ -d "$pictures" ] || continue
  find "$pictures" -name '*.png' | sort | split -l 20 --numeric-suffixes --filter \
    "xargs build/run/content sheet '${pictures%/}-'\$FILE.png 4" - ""
done
for language in en kr; do
  while read -r page; do
    [ ! -f "$folder/$language/$page.png" ] || continue
    echo "missing: $language/$page.png" >&2
    whole=false
  done <"$folder/$language/pages.txt"
done
$whole || { echo "the album isn't whole: the clients have said why" >&2; exit 1; }
