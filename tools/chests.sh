#!/usr/bin/env bash
# Opens the first chest with a real mouse, leaves the game and comes back: tools/chests.sh FOLDER
# The pictures in the folder show what came out, and that the player still has it. Ends with an error if the game logs one.
set -e
here=$(cd "$(dirname "$0")" && pwd)
folder=$(mkdir -p "${1:?Where do the pictures go?}" && cd "$1" && pwd)
me=$(mktemp -d)
trap 'rm -rf "$me"' EXIT
common=(--size 1280x720 --quality low --data "$me")
clear=()
for _ in $(seq 12); do clear+=(key F6 wait 2.2); done
tap=(click 640 440 wait 0.7)
"$here/walk.sh" "${common[@]}" --consent yes -- see "Start Screen Sequence Finished" wait 1 click 1020 455 \
  see "In Game spawned" wait 3 "${clear[@]}" see "Level start: Lvl_1_4" wait 3 shot "$folder/found.png" \
  click 740 501 wait 3 "${tap[@]}" "${tap[@]}" "${tap[@]}" "${tap[@]}" wait 3 shot "$folder/opened.png" \
  click 640 653 click 640 653 wait 3 shot "$folder/taken.png" close
WALK_BUILT=1 "$here/walk.sh" "${common[@]}" -- see "Start Screen Sequence Finished" wait 1 click 130 300 wait 2.5 shot "$folder/later.png" close
