#!/usr/bin/env bash
# build.sh test|run [TARGET...]: configures once, then builds. JOBS limits how many compilers run at a time.
set -euo pipefail
top=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
config=$1
shift
# Checkouts beside each other share the compiler's cache. A precompiled header counts by the sum beside it.
cache="env;CCACHE_BASEDIR=$(dirname "$top");CCACHE_NOHASHDIR=1;CCACHE_MAXSIZE=${CCACHE_MAXSIZE:-20G}"
cache+=";CCACHE_SLOPPINESS=pch_defines,time_macros;CCACHE_PCH_EXTSUM=1"
# What is in the cache needs no core. A folder with a blank in its name can't be named here: its builds don't wait for others.
[[ $top == *" "* ]] || cache+=";CCACHE_PREFIX=$top/tools/core.pl"
cache+=";ccache"
out=$top/build/$config
mkdir -p "$out"
if [ ! -f "$out/build.ninja" ] || ! grep -qF "$cache" "$out/CMakeCache.txt"; then
  options=(-DCMAKE_BUILD_TYPE=None)
  [ "$config" = test ] && options+=(-DSANITIZE=ON -DCMAKE_CXX_FLAGS=-O0) || options+=(-DCMAKE_CXX_FLAGS=-O2)
  # Who compiles everything for the first time does so in tens, which takes half as long.
  [ "$(ccache --print-stats 2>/dev/null | awk '$1 == "files_in_cache" { print $2 }')" = 0 ] && options+=(-DTENS=ON)
  # Linking takes gigabytes: one at a time on this machine.
  cmake -S "$top" -B "$out" -G Ninja "${options[@]}" -DCMAKE_CXX_COMPILER=clang++-19 \
    "-DCMAKE_CXX_COMPILER_LAUNCHER=$cache" "-DCMAKE_CXX_LINKER_LAUNCHER=flock;${TMPDIR:-/tmp}/lantern-road-link.lock" >"$out.log" 2>&1 ||
    { mkdir -p "$out"; cat "$out.log" >&2; rm -f "$out/build.ninja"; exit 1; }
fi
# Whoever has little to do is served first (core.pl). Asked by its own name, the file would first be made anew, and nothing else counted.
echo "include build.ninja" >"$out/count.ninja"
BUILD_STEPS=$(ninja -C "$out" -f count.ninja -n "${@:-all}" 2>/dev/null | wc -l) || BUILD_STEPS=1000  # a file that it knows has gone
export BUILD_STEPS
build() { cmake --build "$out" -j "${JOBS:-$(nproc)}" --target "$@"; }
if [ -d "$out/tens" ]; then
  build "${@:-all}" -- -k 0 || { (cd "$top" && python3 cmake/tens.py --part "$out") && cmake "$out" >/dev/null && build "${@:-all}"; }
else
  build "${@:-all}"
fi
