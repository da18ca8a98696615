"""What only the player's soldier does: sprint, lean round a standing corner, throw, get up again."""
from clips import clip
from pistol_moves import held
from stances import AIM, BASE, LOW, READY, TALL


def corners(arm, aim=AIM, tall=TALL):
    """Out of cover in a quarter of a second; what follows is held."""
    right = dict(
        aim,
        hips=(-.35, -.02, -.10),
        turn=(5, -30, 6),
        spine=(10, -6, 9),
        footR=(-.52, .02, .1),
        rotR=(0, -30, 0),
        footL=(-.06, .05, .11),
        rotL=(14, 6, 0),
        toeL=14.0,
        kneeR=-24.0,
        gun=(-.43, -.42, 1.405),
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
    for side, k, rifle in (("right", -1, right), ("left", 1, left)):
        half = dict(hips=(.14 * k, 0, -.08), aim=(-24, 10, 0), gun=(-.11 + .09 * k, -.27, 1.32), follow=.4)
        for name, out in ((f"corner_{side}", rifle), (f"pistol_corner_{side}", held(rifle))):
            back = {**out, "hips": (out["hips"][0] * .97, -.02, -.105)}
            start = {**tall, "pistol": out.get("pistol", .0)}
            clip(
                arm, name + "_aim", [(0, start), (.10, half), (.25, out), (.36, back), (.6, out)],
                events=[(.25, "aimed")],
            )
            x, y, z = out["gun"]
            breath = {**out, "gun": (x, y, z - .004), "hips": (out["hips"][0], -.02, -.104)}
            clip(arm, name + "_hold", [(0, out), (1, breath), (2, {})], loop=True)


def blade(arm):
    """From behind: the left arm round his neck, the right hand with the knife; and a kick at a door."""
    grab = dict(
        hips=(-.05, .02, -.06),
        turn=(2, -8, 0),
        spine=(4, 0, 6),
        look=(4, -4, 10),
        hold=.0,
        holdR=.0,
        free=(-.02, -.54, 1.42),
        freeR=(-.40, -.06, 1.60),
        elbowL=(1, -.2, -.5),
        elbowR=(-1, .3, -.5),
        footL=(.14, -.20, .1),
        footR=(-.16, .16, .1),
        rotR=(0, -34, 0),
    )
    clip(
        arm, "grab",
        [
            (0, grab), (.5, dict(spine=(7, 8, 8), hips=(-.03, .02, -.08))),
            (1.0, dict(spine=(2, -6, 3), hips=(-.07, .02, -.065))), (1.5, {}),
        ],
        loop=True,
    )
    clip(
        arm,
        "stab",
        [
            (0, grab),
            (.18, dict(freeR=(-.42, .06, 1.74), spine=(-2, -26, 4), shrug=10.0)),
            (.30, dict(freeR=(-.24, -.40, 1.36), spine=(14, 18, 6), hips=(-.05, -.01, -.10), shrug=.0)),
            (.44, dict(freeR=(-.24, -.38, 1.33))),
            (.70, grab),
        ],
    )
    clip(
        arm,
        "kick",
        [
            (0, READY),
            (
                .22,
                dict(
                    hips=(.05, .04, -.08), turn=(-8, -10, 2), spine=(14, 6, 0), footR=(-.10, -.30, .62),
                    rotR=(-10, -6, 0), footL=(.10, .02, .1),
                ),
            ),
            (
                .34,
                dict(
                    hips=(.05, -.08, -.06), turn=(-18, -4, 2), spine=(10, 8, 0), footR=(-.09, -.78, .80),
                    rotR=(-62, 0, 0), gun=(-.10, -.20, 1.27),
                ),
            ),
            (.42, dict(footR=(-.09, -.74, .78))),
            (.60, dict(hips=(0, -.06, -.10), turn=(4, -20, 0), footR=(-.12, -.30, .22), rotR=(-8, -10, 0))),
            (.80, {**BASE, **READY}),
        ],
    )


def charges(arm):
    """On one knee: his left hand sets down one charge, then a second beside it."""
    low = dict(LOW, hold=.0, gun=(-.14, -.16, 1.16), aim=(34, 40, 0), spine=(22, 4, 0), look=(16, 0, 0))
    bag = dict(free=(.26, .16, 1.16), elbowL=(1, -.4, -.3), spine=(14, 22, 0), look=(10, 12, 0))
    clip(
        arm,
        "plant",
        [
            (0, READY),
            (.35, {**low, **bag}),
            (.70, dict(free=(.10, -.56, .98), spine=(34, -10, 0), look=(22, 4, 0))),
            (.85, dict(free=(.10, -.55, .97))),
            (1.20, bag),
            (1.55, dict(free=(-.10, -.56, .98), spine=(34, -18, 0), look=(22, -6, 0))),
            (1.75, dict(free=(-.10, -.55, .97))),
            (2.10, {**BASE, **low, "free": (.16, -.30, 1.14), "spine": (18, 0, 0), "look": (0, 0, 0)}),
            (2.50, {**BASE, **READY}),
        ],
        events=[(.78, "first"), (1.64, "second")],
    )


def library(arm, stride):
    # 7 m/s: the same reach as a run, but the foot leaves the ground after a tenth of a second.
    stride(
        arm, "sprint", dict(gun=(-.06, -.225, 1.17), aim=(20, 56, 0), look=(4, 0, 0)), T=.5,
        q=(0, .035, .10, .16),
    )
    corners(arm)
    blade(arm)
    charges(arm)
    # One shot as long as a second: played at the gun's rate of fire, on top of whatever he does.
    x, y, z = AIM["gun"]
    clip(
        arm,
        "shot",
        [
            (0, AIM),
            (.08, dict(gun=(x, y + .045, z + .010), aim=(-4, .6, 0), spine=(10.5, -1, 0), shrug=5.0)),
            (.40, dict(gun=(x, y + .020, z + .004), aim=(-1.6, .2, 0), spine=(12.6, -.4, 0), shrug=1.0)),
            (1.0, {**AIM, "shrug": .0}),
        ],
        events=[(.03, "shot")],
    )
    clip(
        arm,
        "throw",
        [
            (0, READY),
            (
                .12,
                dict(
                    hold=.0, free=(.28, .10, 1.24), gun=(-.17, -.21, 1.14), aim=(34, 34, 0), spine=(0, 26, 4),
                    look=(0, -10, 0), elbowL=(1, -.4, -.3),
                ),
            ),
            (
                .26,
                dict(
                    free=(.32, .24, 1.58), spine=(-12, 44, 10), look=(-6, -8, 0), elbowL=(1, .4, -.3),
                    shrug=6.0,
                ),
            ),
            (.38, dict(free=(.12, -.44, 1.66), spine=(18, -24, -6), look=(2, 0, 0), shrug=.0)),
            (.50, dict(free=(-.06, -.46, 1.20), spine=(26, -32, -8))),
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
        elbowL=(1, -.4, -.3),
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
    crouched = dict(
        hips=(0, .04, -.40), turn=(16, -18, 0), spine=(18, 4, 0), footL=(.15, -.16, .1),
        footR=(-.15, .14, .1),
    )
    crouched |= dict(hold=.5, free=(.16, -.34, 1.04), gun=(-.10, -.28, 1.16), aim=(30, 46, 0))
    crouched["elbowL"] = BASE["elbowL"]
    clip(
        arm,
        "get_up",
        [(0, lying), (.40, sitting), (.80, {**crouched, "look": (0, 0, 0)}), (1.2, {**BASE, **READY})],
    )
