#!/usr/bin/env bash
# Writes a picture of the running game: tools/shot.sh FILE [game options]
#   tools/shot.sh /tmp/menu.png --size 1280x720 --quality high --after 3
# Without --data the player is new, but has agreed to the privacy policy already.
# Runs on a virtual screen of its own, so it never touches yours.
here=$(cd "$(dirname "$0")/.." && pwd)
file=$(realpath -m "${1:?usage: tools/shot.sh FILE [game options]}")
shift
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
# Never the player's own folder: he may be playing.
[[ " $* " = *" --data "* ]] || set -- --data "$work" --consent yes "$@"
NEEDS_SCREEN=virtual
source "$here/tools/needs.sh"
dotnet build "$here/src/Desktop" -c Release -v quiet --nologo || exit 1
# Without -noreset the server resets when its last window closes, and the next window crashes.
xvfb-run -a -s "-screen 0 2560x1920x24 -noreset" \
  dotnet "$here/src/Desktop/bin/Release/net10.0/Duskline.dll" --shot "$file" "$@"
