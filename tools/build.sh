#!/usr/bin/env bash
# build.sh test|run [TARGET...]: configures once, then builds. JOBS limits how many compilers run at a time.
# A new checkout compiles up to ten files as one, which takes half as long; TENS=OFF before the first build is for whoever keeps several
# checkouts beside each other: files that compile alone are found in the cache, whatever their neighbours are.
set -euo pipefail
top=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
config=$1
shift
out=$top/build/$config
if [[ $top == *[][\$\"\\\;*?#\|\<\>]* ]]; then
  echo "CMake can't build where a folder's name has one of \$ \" \\ ; [ ] * ? # | < >. Please rename it: $top" >&2
  exit 1
fi
foreign=$(find "$top/build" "$top"/home* -maxdepth 2 ! -user "$(id -u)" ! -writable -print -quit 2>/dev/null) || true
[ "$foreign" ] || mkdir -p "$out" 2>/dev/null || foreign=$top
if [ "$foreign" ]; then
  echo "$foreign belongs to $(stat -c %U "$foreign"), as after a start with sudo. Please run: sudo chown -R $(id -un) $(printf %q "$top")" >&2
  exit 1
fi
# Two builds in one folder would write the same files.
exec {turn}<>"$out/lock"
flock -w 3 "$turn" || { echo "Another build goes on in build/$config: this one comes next." >&2; flock "$turn"; }
# Checkouts beside each other share the compiler's cache. A precompiled header counts by the sum beside it.
cache="env;CCACHE_BASEDIR=$(dirname "$top");CCACHE_NOHASHDIR=1;CCACHE_MAXSIZE=${CCACHE_MAXSIZE:-20G}"
cache+=";CCACHE_SLOPPINESS=pch_defines,time_macros;CCACHE_PCH_EXTSUM=1"
# What is in the cache needs no core. A folder with a blank in its name can't be named here: its builds don't wait for others.
[[ $top == *" "* ]] || cache+=";CCACHE_PREFIX=$top/tools/core.pl"
cache+=";ccache"
# Compilers take memory by the gigabyte: in large pages, and in one piece, that costs a tenth to a fifth less time.
export GLIBC_TUNABLES=glibc.malloc.hugetlb=1:glibc.malloc.mmap_threshold=1073741824:glibc.malloc.top_pad=16777216
tens=${TENS:-$(sed -n 's/^TENS:BOOL=//p' "$out/CMakeCache.txt" 2>/dev/null || true)}  # as before
# A checkout that was moved or copied is set up anew; its compiled files are found in the cache.
grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$top" "$out/CMakeCache.txt" || rm -rf "$out/CMakeCache.txt" "$out/CMakeFiles"
link="$top/tools/core.pl;--link"
[ "$config" = test ] && sanitize=ON flags=-O1 || sanitize=OFF flags=-O2
if [ ! -f "$out/build.ninja" ] || ! grep -qsF "$cache" "$out/CMakeCache.txt" || ! grep -qsF "$link" "$out/CMakeCache.txt" ||
  ! grep -qsxF "CMAKE_CXX_FLAGS:STRING=$flags" "$out/CMakeCache.txt"; then
  options=(-DCMAKE_BUILD_TYPE=None -DSANITIZE=$sanitize -DCMAKE_CXX_FLAGS=$flags "-DTENS=${tens:-ON}")
  cmake -S "$top" -B "$out" -G Ninja "${options[@]}" -DCMAKE_CXX_COMPILER=clang++-19 \
    "-DCMAKE_CXX_COMPILER_LAUNCHER=$cache" "-DCMAKE_CXX_LINKER_LAUNCHER=$link" >"$out.log" 2>&1 ||
    { mkdir -p "$out"; cat "$out.log" >&2; rm -f "$out/build.ninja"; exit 1; }
fi
# A renewed package leaves its headers' old dates, which is all that ninja looks at: what was compiled from them is made anew.
for compiled in "$out"/*.pch; do
  [ ! -f "$compiled.system" ] || sha256sum --status -c "$compiled.system" 2>/dev/null || rm -f "$compiled"
done
# Whoever has little to do is served first (core.pl). Asked by its own name, the file would first be made anew, and nothing else counted.
echo "include build.ninja" >"$out/count.ninja"
BUILD_STEPS=$(ninja -C "$out" -f count.ninja -n "${@:-all}" 2>/dev/null | wc -l) || BUILD_STEPS=1000  # a file that it knows has gone
export BUILD_STEPS
# Whoever waits reads how far it is and what the compiler says; all else is in the log. "quiet": only how far it is.
targets=("${@:-all}")
build() {
  NINJA_STATUS="[%f/%t] " cmake --build "$out" -j "${JOBS:-$(nproc)}" --target "${targets[@]}" -- -k "$1" 2>&1 | tee "$out.log" |
    NAMES="${targets[*]}" QUIET="${2:-}" perl -ne '
      BEGIN { $| = 1 }
      if (m{^\[(\d+)/(\d+)\] }) {
        my $tenth = int 10 * $1 / $2;
        next if $2 <= 60 || $tenth <= $told;  # few steps are soon over, or only look for new files before the others are counted
        print "Building $ENV{NAMES}: $1 of $2\n";
        $told = $tenth;
      } else {
        print unless $ENV{QUIET} || m{^(ninja: |env |: && |cd |/usr/bin/cmake |-- )};
      }'
}
if [ -d "$out/tens" ]; then
  build 0 quiet && exit
  # A ten that doesn't compile says nothing against its files: each gets another try alone.
  mapfile -t failed < <(sed -nE 's|^FAILED: .*/tens/(\w+)\.cpp\.o.*|\1|p' "$out.log")
  if [ ${#failed[@]} -gt 0 ]; then
    (cd "$top" && python3 cmake/tens.py --part "$out" "${failed[@]}") && cmake "$out" >/dev/null
  fi
fi
build 1 || { echo "The whole log: $out.log" >&2; exit 1; }
