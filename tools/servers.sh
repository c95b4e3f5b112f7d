#!/usr/bin/env bash
# Starts the servers of ./run, if they don't run yet, and says at which ports they are. They go on, and what is saved in content/ is made,
# as long as anybody has a share of the lock build/windows.lock: so all windows of a checkout meet, whichever is closed first.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."
known=build/servers.ports

if [ "${1:-}" = --keep ]; then  # in a session of its own: no terminal ends it
  trap '' PIPE
  trap 'trap "" TERM; kill 0; wait' EXIT
  build/run/sandbox --state build/servers --ports 0 &
  exec >&2
  build/run/content make --watch &
  exec 9<>build/windows.lock
  flock 9  # held until the servers have ended
  rm -f "$known"
  exit
fi

mkdir -p build/servers
exec 7<>build/servers.lock
flock 7  # two windows may be opened together
if flock -n build/servers/lock true; then  # else servers have it
  read -r ports < <(exec setsid tools/servers.sh --keep 7<&-)
  echo "$ports" >"$known"
elif [ ! -f "$known" ]; then
  echo "build/servers is in use by servers that ./run hasn't started: end those first." >&2
  exit 1
fi
cat "$known"
