"""People without a gun: hostages, civilians, soldiers off duty."""
from clips import clip

HANDS = dict(hold=.0, holdR=.0, elbowL=(.6, .5, -1), elbowR=(-.6, .5, -1))
HANG = dict(HANDS, free=(.265, -.045, .90), freeR=(-.265, -.045, .90))


def library(arm):
    clip(
        arm,
        "stand",
        [
            (0, dict(HANG, turn=(0, -4, 0), spine=(2, 4, 0))),
            (1.3, dict(hips=(.012, 0, -.04), spine=(3, 5, -1), look=(0, 12, 0), free=(.268, -.05, .905))),
            (2.7, dict(hips=(-.010, 0, -.036), spine=(2, 2, 1), look=(2, -14, 0), freeR=(-.268, -.05, .905))),
            (3.6, {}),
        ],
        loop=True,
    )
    up = dict(HANDS, free=(.33, -.10, 1.66), freeR=(-.33, -.10, 1.66), elbowL=(1, .1, -.7), elbowR=(-1, .1, -.7))
    clip(
        arm,
        "hands_up",
        [
            (0, dict(up, spine=(-2, 0, 0))),
            (.9, dict(hips=(.01, .01, -.05), look=(4, 16, 0), free=(.335, -.10, 1.64))),
            (1.9, dict(hips=(-.01, .01, -.04), look=(2, -18, 0), freeR=(-.335, -.10, 1.64))),
            (2.8, {}),
        ],
        loop=True,
    )
    knees = dict(
        hips=(0, .02, -.46),
        spine=(4, 0, 0),
        footL=(.13, .40, .13),
        footR=(-.13, .40, .13),
        rotL=(62, 6, 0),
        rotR=(62, -6, 0),
        toeL=40.0,
        toeR=40.0,
        kneeL=6.0,
        kneeR=-6.0,
    )
    clip(
        arm,
        "kneel",
        [
            (0, {**up, **knees}),
            (1.1, dict(spine=(9, 4, 0), look=(12, 14, 0), free=(.335, -.11, 1.63))),
            (2.2, dict(spine=(5, -3, 0), look=(4, -18, 0))),
            (3.0, {}),
        ],
        loop=True,
    )
