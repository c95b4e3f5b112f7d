#!/usr/bin/env bash
# checksum.sh DEPFILE DIR OUT [BEFORE]: one sum over the headers below DIR that DEPFILE lists, whatever DIR is called, and over the sum of what comes
# before them. Compiled headers themselves know where they lie, so they don't count.
set -euo pipefail
{ tr -d '\\' <"$1" | tr ' ' '\n' | grep -F "$2/" | grep -v '[.]pch$' | sort -u | xargs cat; [ $# -lt 4 ] || cat "$4.sum"; } | sha256sum >"$3"
