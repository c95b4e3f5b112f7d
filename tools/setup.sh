#!/usr/bin/env bash
# Installs the packages that are missing. Run by ./run and ./test; sourced settings are for every build.
set -euo pipefail
packages=(
  clang-19 clang-format-19 libclang-rt-19-dev llvm-19 mold ccache ninja-build cmake pkg-config python3
  libgtest-dev libgmock-dev libbenchmark-dev
  libsdl2-dev libgles-dev libegl-dev libgl1-mesa-dri
  libfreetype-dev libharfbuzz-dev libfontconfig-dev fonts-noto-cjk fonts-vollkorn fonts-paratype
  libavformat-dev libavcodec-dev libavutil-dev libswscale-dev libswresample-dev
  libcurl4-openssl-dev libssl-dev libsqlite3-dev zlib1g-dev liblzma-dev liblz4-dev libpng-dev libjpeg-dev libwebp-dev librsvg2-dev libpcre2-dev
  libsimdjson-dev libboost-dev libprotobuf-dev protobuf-compiler librecast-dev
)
trap 'exit 130' INT  # else whoever presses ^C while packages are looked for has those installed that weren't seen yet
installed=$(dpkg-query -W -f='|${Package} ${Status}|' "${packages[@]}" 2>/dev/null) || true
missing=()
for package in "${packages[@]}"; do
  [[ $installed == *"|$package install ok installed|"* ]] || missing+=("$package")
done
[ ${#missing[@]} -eq 0 ] && exit 0

as_root=()
if [ "$(id -u)" != 0 ]; then
  if command -v sudo >/dev/null && sudo -n true 2>/dev/null; then
    as_root=(sudo)
  else
    echo "These packages are missing. Please run this line, then try again:" >&2
    echo "  sudo apt-get install ${missing[*]}" >&2
    exit 1
  fi
fi
echo "Installing ${#missing[@]} packages ..."
log=$(mktemp)
if ! { "${as_root[@]}" apt-get update -q && "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends "${missing[@]}"; } >"$log" 2>&1; then
  tail -n 20 "$log" >&2
  exit 1
fi
rm -f "$log"
