#!/bin/bash
# Installs the missing ones of the listed Debian packages:  install.sh LIST...
set -euo pipefail
cd "$(dirname "$0")"
if ! command -v apt-get >/dev/null; then  # on another system, users install the matching packages themselves
  [ -f ../../build/build.ninja ] || cat <<END
This system has no apt. Please install what is missing of these packages yourself:
  $(sed 's/-19$//' "${@:-packages}" | xargs)
These are Debian's names. Elsewhere, instead of -dev they often end in -devel, or headers come with the library itself.

END
  exit 0
fi
installed=$(dpkg-query -W -f '${Package} ${db:Status-Status}\n' | sed -n 's/ installed$//p')
missing=($(cat "${@:-packages}" | grep -vxFf <(echo "$installed") || true))
[ ${#missing[@]} = 0 ] && exit 0
echo "Installing: ${missing[*]}"
admin=()
if [ "$(id -u)" != 0 ]; then
  command -v sudo >/dev/null || { echo "Please install these packages as the administrator, then start again."; exit 1; }
  admin=(sudo)
fi
"${admin[@]}" apt-get update -qq
"${admin[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
