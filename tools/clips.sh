#!/usr/bin/env bash
# A picture of movements, each as a row of seven moments: tools/clips.sh FILE clip[:who[:yaw]] ...
#   tools/clips.sh /tmp/clips.png idle:hero reload:raider aim:raider:250 talk:civilian
# The clips' names stand in content/models/human_clips.json. Up to four rows are good to read.
here=$(cd "$(dirname "$0")/.." && pwd)
file=$(realpath -m "${1:?usage: tools/clips.sh FILE clip[:who[:yaw]] ...}")
shift
trap 'rm -f "$here"/content/scenes/strip.yaml "$here"/content/scenes/strip_moves.yaml' EXIT
python3 "$here/art/strips.py" "$@" || exit 1
"$here/tools/shot.sh" "$file" --scene strip --size 1600x900 --quality high --after 0.6
