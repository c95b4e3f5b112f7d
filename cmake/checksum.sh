#!/usr/bin/env bash
# checksum.sh DEPFILE DIR NAME.sum [BEFORE]: one sum over the headers that DEPFILE lists, the system's and those below DIR, whatever DIR is called, and over
# the sum of what comes before them. Compiled headers themselves know where they lie, so they don't count. NAME.system has the system's, for sha256sum -c.
set -euo pipefail
export LC_ALL=C
# In DEPFILE a blank inside a name is "\ ", a dollar "$$".
names() { sed 's/\\$//; s/\\ /\x01/g; s/\$\$/$/g; s/\\#/#/g' "$1" | tr ' \001' '\n ' | grep '^/' | grep -v '[.]pch$' | sort -u; }
names "$1" | grep -vF "$2/" | tr '\n' '\0' | xargs -0 sha256sum >"${3%.sum}.system"
{
  cat "${3%.sum}.system"
  names "$1" | grep -F "$2/" | tr '\n' '\0' | xargs -0 cat
  [ $# -lt 4 ] || cat "$4.sum"
} | sha256sum >"$3"
# Ninja reads DEPFILE next, and no names that have a "'": ours are told as seen from here.
perl -pi -e 'BEGIN { ($top, $seen) = splice @ARGV, 0, 2; $top =~ s/([ #])/\\$1/g } s/\Q$top\E/$seen/g' "$2" "$(realpath --relative-to=. "$2")" "$1"
