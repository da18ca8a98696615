#!/usr/bin/env bash
# Loses fight after fight and goes on by every button of the defeat screen, then leaves one by its pause, with a real
# mouse: tools/rounds.sh [ROUNDS]
# Ends with an error if a button does nothing or the game logs one.
here=$(cd "$(dirname "$0")" && pwd)
fall=(wait 2 key F2 see "Fail screen spawned" wait 1.5)
steps=(see "Start Screen Sequence Finished" wait 1)
for _ in $(seq "${1:-10}"); do
  steps+=(click 1020 455 see "In Game spawned" wait 2
    "${fall[@]}" click 640 387 see "Revive() called"
    "${fall[@]}" click 545 487 see "Loading screen closed"
    "${fall[@]}" click 740 487 see "Re-activating Main Menu" see "Loading screen closed" wait 1
    click 1020 455 see "In Game spawned" wait 2
    key Escape wait 1 click 515 597 see "Re-activating Main Menu" see "Loading screen closed" wait 1)
done
exec "$here/walk.sh" --size 1280x720 --quality low -- "${steps[@]}" close
