#!/usr/bin/env bash
# One picture of every stop of some levels, seen from behind the soldier in his cover, on one sheet:
#   tools/stops.sh /tmp/yard.png yard_1 yard_2
# OUT=1 lets him lean out. QUALITY=low shows what simple machines draw. ONLY="0 2" leaves the other stops out.
# The log's figures of triangles are printed beside each stop; low quality has to stay below 90,000.
here=$(cd "$(dirname "$0")/.." && pwd)
sheet=$(realpath -m "${1:?usage: tools/stops.sh FILE LEVEL...}")
shift
NEEDS_SCREEN=virtual
source "$here/tools/needs.sh"
command -v montage > /dev/null || { echo "needs ImageMagick" >&2; exit 2; }
dotnet build "$here/src/Desktop" -c Release -v quiet --nologo || exit 1
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
for level in "$@"; do
  road=$level # a harder version has the stops of the one that it begins from
  until grep -q '^  +/Chest:' "$here"/content/levels/*/"$road.yaml"; do
    road=$(sed -n 's/^from: //p' "$here"/content/levels/*/"$road.yaml" 2> /dev/null)
    [ -n "$road" ] || { echo "no level '$level'" >&2; exit 2; }
  done
  stops=$(sed -nE '/^\/\/Stops:/,/^[^ ]/s/^  \+\/([^:]*):.*/\1/p' "$here"/content/levels/*/"$road.yaml" | sed '/^Chest$/q' | wc -l)
  for stop in ${ONLY:-$(seq 0 $((stops - 1)))}; do
    picture="$work/$level-$stop.png"
    log=$(xvfb-run -a -s "-screen 0 1920x1920x24 -noreset" dotnet "$here/src/Desktop/bin/Release/net10.0/Duskline.dll" \
      --data "$work/data" --shot "$picture" --size 1280x720 --quality "${QUALITY:-high}" --stop "$level/$stop${OUT:+/out}" --after "${AFTER:-16}" 2>&1)
    [ -f "$picture" ] || { echo "$log" | tail -n 5 >&2; exit 1; }
    figures=$(grep -oE '[0-9]+ triangles' <<< "$log" | tail -n 1)
    echo "$level/$stop: $figures"
    mv "$picture" "$work/$level-$stop.shot.png"
  done
done
montage "$work"/*.shot.png -tile 2x -geometry 960x540+6+6 -background '#11131D' "$sheet"
