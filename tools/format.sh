#!/usr/bin/env bash
# Formats the C++ files that have changed since BASE (main), or with --all every one.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."
folders=(src sandbox tools tests bench)
if [ "${1:-}" = --all ]; then
  git ls-files -z -- "${folders[@]}"
else
  { git diff -z --name-only --diff-filter=d "$(git merge-base "${1:-main}" HEAD)" -- "${folders[@]}"
    git ls-files -z --others --exclude-standard -- "${folders[@]}"; }
fi | { grep -zE '\.(h|cpp)$' || true; } | xargs -0r clang-format-19 -i
