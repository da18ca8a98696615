"""What only the player's soldier does: sprint, lean round a standing corner, throw, get up again."""
from clips import BASE, clip

READY = dict(turn=(2, -20, 0), spine=(5, 4, 0), look=(0, 0, 0))


def corners(arm, aim, tall):
    """Out of cover in a quarter of a second; what follows is held."""
    right = dict(
        aim,
        hips=(-.25, -.02, -.10),
        turn=(5, -30, 6),
        spine=(10, -6, 9),
        footR=(-.42, .02, .1),
        rotR=(0, -30, 0),
        footL=(.03, .05, .11),
        rotL=(14, 6, 0),
        toeL=14.0,
        kneeR=-24.0,
        gun=(-.33, -.42, 1.405),
        aim=(0, 0, -3),
    )
    # The gun stays at the right shoulder, so the whole body goes further.
    left = dict(
        aim,
        hips=(.43, -.03, -.11),
        turn=(5, -24, -8),
        spine=(11, -6, -12),
        footL=(.62, -.10, .1),
        rotL=(0, 22, 0),
        footR=(.16, .14, .11),
        rotR=(16, -30, 0),
        toeR=16.0,
        kneeL=18.0,
        gun=(.36, -.44, 1.375),
        aim=(0, 0, 3),
    )
    for name, out, side in (("corner_right_aim", right, -1), ("corner_left_aim", left, 1)):
        half = dict(hips=(.14 * side, 0, -.08), aim=(-24, 10, 0), gun=(-.11 + .09 * side, -.27, 1.32), follow=.4)
        clip(
            arm,
            name,
            [(0, tall), (.10, half), (.25, out), (.36, {**out, "hips": (out["hips"][0] * .97, -.02, -.105)}), (.6, out)],
            events=[(.25, "aimed")],
        )
        x, y, z = out["gun"]
        breath = {**out, "gun": (x, y, z - .004), "hips": (out["hips"][0], -.02, -.104)}
        clip(arm, name.replace("aim", "hold"), [(0, out), (1, breath), (2, {})], loop=True)


def library(arm, aim, tall, stride):
    # 7 m/s: the same reach as a run, but the foot leaves the ground after a tenth of a second.
    stride(arm, "sprint", dict(gun=(-.06, -.225, 1.17), aim=(20, 56, 0), look=(4, 0, 0)), T=.5, q=(0, .035, .10, .16))
    corners(arm, aim, tall)
    # One shot as long as a second: played at the gun's rate of fire, on top of whatever he does.
    x, y, z = aim["gun"]
    clip(
        arm,
        "shot",
        [
            (0, aim),
            (.08, dict(gun=(x, y + .045, z + .010), aim=(-4, .6, 0), spine=(7.5, -5, 0))),
            (.40, dict(gun=(x, y + .020, z + .004), aim=(-1.6, .2, 0), spine=(9.8, -4.4, 0))),
            (1.0, aim),
        ],
        events=[(.03, "shot")],
    )
    clip(
        arm,
        "throw",
        [
            (0, READY),
            (.12, dict(hold=.0, free=(.26, .10, 1.30), gun=(-.16, -.22, 1.12), aim=(30, 30, 0), spine=(0, 26, 0))),
            (.26, dict(free=(.30, .16, 1.62), spine=(-6, 34, 0))),
            (.40, dict(free=(.08, -.46, 1.55), spine=(16, -22, 0))),
            (.54, dict(free=(-.02, -.44, 1.20), spine=(18, -24, 0))),
            (.80, {**BASE, **READY}),
        ],
    )
    lying = dict(
        hips=(.04, .42, -.835),
        turn=(-86, -12, -2),
        spine=(-5, 0, 0),
        look=(-86, -26, -4),
        hold=.0,
        free=(.55, .02, 1.30),
        gun=(-.45, -.03, 1.08),
        aim=(60, 30, 70),
        footL=(.28, -.40, .09),
        footR=(-.24, -.16, .1),
        rotL=(-22, 38, 0),
        rotR=(0, -30, 0),
        kneeL=30.0,
        kneeR=-34.0,
    )
    sitting = dict(
        hips=(.02, .24, -.72),
        turn=(-20, -14, -2),
        spine=(26, 0, 0),
        look=(4, -10, 0),
        free=(.30, .12, 1.05),
        gun=(-.24, -.22, 1.05),
        aim=(30, 40, 20),
        footL=(.20, -.24, .1),
        rotL=(0, 14, 0),
    )
    crouched = dict(hips=(0, .04, -.40), turn=(16, -18, 0), spine=(18, 4, 0), footL=(.15, -.16, .1), footR=(-.15, .14, .1))
    clip(
        arm,
        "get_up",
        [(0, lying), (.40, sitting), (.80, {**crouched, "look": (0, 0, 0)}), (1.2, {**BASE, **READY})],
    )
