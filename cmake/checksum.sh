#!/usr/bin/env bash
# checksum.sh DEPFILE DIR OUT: one sum over the headers below DIR that DEPFILE lists, whatever DIR is called.
set -euo pipefail
tr -d '\\' <"$1" | tr ' ' '\n' | grep -F "$2/" | sort -u | xargs cat | sha256sum >"$3"
