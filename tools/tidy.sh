#!/usr/bin/env bash
# Looks for likely faults in the C++ files that have changed since BASE (main), with the rules of .clang-tidy. Slow, so not part of ./test.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."
command -v clang-tidy-19 >/dev/null || { echo "Please run: sudo apt-get install clang-tidy-19" >&2; exit 1; }
[ -f build/test/compile_commands.json ] || { echo "Please build first: ./test" >&2; exit 1; }
folders=(src sandbox tools tests bench)
{ git diff -z --name-only --diff-filter=d "$(git merge-base "${1:-main}" HEAD)" -- "${folders[@]}"
  git ls-files -z --others --exclude-standard -- "${folders[@]}"; } | { grep -z '\.cpp$' || true; } |
  xargs -0r -n 1 -P "${JOBS:-3}" clang-tidy-19 -p build/test --quiet
