#!/usr/bin/env bash
# Formats the C++ files and the rows that have changed since BASE (main), or with --all every one.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."
folders=(src sandbox tools tests bench content/data content/actiondata)
changed=$(mktemp)
trap 'rm -f "$changed"' EXIT
if [ "${1:-}" = --all ]; then
  git ls-files -z -- "${folders[@]}"
else
  { git diff -z --name-only --diff-filter=d "$(git merge-base "${1:-main}" HEAD)" -- "${folders[@]}"
    git ls-files -z --others --exclude-standard -- "${folders[@]}"; }
fi >"$changed"
{ grep -zE '\.(h|cpp)$' "$changed" || true; } | xargs -0r clang-format-19 -i
rows=$(grep -zcE '^content/' "$changed" || true)
[ "$rows" = 0 ] && exit
[ -x build/run/content ] || tools/build.sh run content
grep -zE '^content/' "$changed" | xargs -0 build/run/content format
