"""People without a gun: hostages, civilians, soldiers off duty."""
from clips import clip
from stances import OTHER, READY

HANDS = dict(hold=.0, holdR=.0, elbowL=(.6, .5, -1), elbowR=(-.6, .5, -1))
HANG = dict(HANDS, free=(.265, -.045, .90), freeR=(-.265, -.045, .90))
LOOSE = dict(READY, **HANG)


def wait(arm):
    clip(
        arm,
        "stand",
        [
            (0, dict(LOOSE, look=(0, 4, 0))),
            (1.6, dict(look=(-2, 30, 3), free=(.270, -.070, .905))),
            (2.8, dict(look=(-2, 26, 3))),
            (3.9, dict(OTHER, look=(4, -4, 0), freeR=(-.255, -.085, .915))),
            (5.2, dict(look=(2, -32, -3), free=(.262, -.040, .90))),
            (6.2, dict(look=(8, -20, 0))),
            (7.4, dict(READY, look=(0, 0, 0), freeR=HANG["freeR"])),
            (8.4, {}),
        ],
        loop=True,
    )


def talk(arm):
    """Explains something with both hands; the other nods, claps, or dances."""
    clip(
        arm,
        "talk",
        [
            (0, dict(LOOSE, free=(.20, -.30, 1.10), freeR=(-.20, -.28, 1.06), look=(2, 0, 0))),
            (.5, dict(free=(.30, -.36, 1.22), freeR=(-.22, -.30, 1.08), look=(-4, 6, 5), spine=(8, 6, 3))),
            (.9, dict(free=(.26, -.36, 1.14), freeR=(-.28, -.34, 1.18), look=(6, 2, 0))),
            (
                1.5,
                dict(free=(.16, -.32, 1.12), freeR=(-.34, -.34, 1.24), look=(0, -10, -5), spine=(4, -6, 0)),
            ),
            (2.1, dict(OTHER, free=(.12, -.34, 1.18), freeR=(-.10, -.34, 1.16), look=(8, 0, 0))),
            (2.7, dict(free=(.34, -.28, 1.20), freeR=(-.34, -.28, 1.20), look=(-6, 0, 6), shrug=10.0)),
            (3.1, dict(free=(.33, -.28, 1.18), freeR=(-.33, -.28, 1.18), shrug=9.0)),
            (3.8, {**LOOSE, "shrug": .0, "free": (.20, -.30, 1.10), "freeR": (-.20, -.28, 1.06)}),
        ],
        loop=True,
    )
    together = dict(free=(.045, -.36, 1.30), freeR=(-.045, -.36, 1.30))
    apart = dict(free=(.17, -.33, 1.32), freeR=(-.17, -.33, 1.32))
    beats = [(
        .16 * i, dict(together if i % 2 else apart, look=(2 if i % 4 else -4, 6, 3)),
    ) for i in range(1, 8)]
    clip(arm, "clap", [(0, dict(LOOSE, **apart)), *beats, (1.28, {})], loop=True, breath=0)
    left = dict(hips=(.075, -.010, -.085), turn=(2, 12, 7), spine=(4, -14, -12), look=(-2, -10, 6))
    right = dict(hips=(-.075, -.010, -.085), turn=(2, -12, -7), spine=(4, 14, 12), look=(-2, 10, -6))
    middle = dict(hips=(0, 0, -.030), turn=(2, 0, 0), spine=(-2, 0, 0), look=(-4, 0, 0))
    feet = dict(footL=(.165, -.03, .1), footR=(-.165, .02, .1), rotR=(0, -18, 0), kneeL=12.0)
    high, low = dict(
        free=(.32, -.22, 1.52), freeR=(-.26, -.24, 1.06),
    ), dict(free=(.26, -.24, 1.06), freeR=(-.32, -.22, 1.52))
    clip(
        arm,
        "dance",
        [
            (0, dict(LOOSE, **feet) | left | high),
            (.25, dict(middle)),
            (.5, {**right, **low}),
            (.75, dict(middle)),
            (1.0, {**left, **low}),
            (1.25, dict(middle)),
            (1.5, {**right, **high}),
            (1.75, dict(middle)),
            (2.0, {}),
        ],
        loop=True,
        breath=0,
    )


def afraid(arm):
    """Hands beside the head, never quite still, a look for a way out."""
    up = dict(
        HANDS, free=(.30, -.17, 1.70), freeR=(-.30, -.17, 1.70), elbowL=(1, -.15, -.7),
        elbowR=(-1, -.15, -.7), shrug=8.0,
    )
    cowed = dict(
        hips=(0, .03, -.095), turn=(-4, 0, 0), spine=(12, 0, 0), look=(-4, 0, 0), footL=(.125, -.06, .1),
        footR=(-.125, .04, .1),
    )
    clip(
        arm,
        "hands_up",
        [
            (0, {**up, **cowed}),
            (.8, dict(hips=(.018, .03, -.105), look=(2, 26, 4), free=(.31, -.16, 1.67), spine=(14, 5, 0))),
            (1.3, dict(look=(2, 28, 4), shrug=12.0)),
            (
                2.1,
                dict(
                    hips=(-.018, .04, -.090), look=(0, -30, -4), freeR=(-.31, -.16, 1.66), spine=(11, -5, 0),
                    shrug=8.0,
                ),
            ),
            (2.7, dict(look=(16, -12, 0), spine=(17, 0, 0))),
            (3.4, {}),
        ],
        loop=True,
    )
    knees = dict(
        hips=(0, .02, -.46),
        spine=(10, 0, 0),
        footL=(.13, .40, .13),
        footR=(-.13, .40, .13),
        rotL=(62, 6, 0),
        rotR=(62, -6, 0),
        toeL=40.0,
        toeR=40.0,
        kneeL=6.0,
        kneeR=-6.0,
    )
    behind = dict(
        HANDS, free=(.120, .115, 1.62), freeR=(-.120, .115, 1.62), elbowL=(1, -.35, -.1),
        elbowR=(-1, -.35, -.1),
    )
    clip(
        arm,
        "kneel",
        [
            (0, {**behind, **knees, "look": (20, 0, 0)}),
            (1.0, dict(spine=(15, 5, 0), look=(26, 14, 0), hips=(.010, .03, -.465))),
            (1.9, dict(spine=(7, -4, 0), look=(2, -30, 0), hips=(-.010, .02, -.46))),
            (2.5, dict(look=(2, -32, 0))),
            (3.4, {}),
        ],
        loop=True,
    )
    small = dict(
        HANDS,
        hips=(0, .06, -.50),
        turn=(16, 0, 0),
        spine=(38, 0, 0),
        look=(48, 0, 0),
        free=(.075, -.12, 1.72),
        freeR=(-.075, -.12, 1.72),
        elbowL=(.8, -.8, -.4),
        elbowR=(-.8, -.8, -.4),
        footL=(.13, -.10, .1),
        footR=(-.13, .06, .13),
        rotR=(30, -8, 0),
        toeR=30.0,
        kneeL=12.0,
        kneeR=-12.0,
        shrug=10.0,
    )
    clip(
        arm, "cower",
        [
            (0, small), (.5, dict(spine=(41, 2, 0), hips=(.006, .06, -.506))),
            (.9, dict(spine=(36, -3, 0), look=(34, -16, 0))), (1.6, {}),
        ],
        loop=True,
    )


def seat(arm):
    """On a chair or a crate, hands in the lap."""
    sitting = dict(
        HANDS,
        hips=(0, .12, -.46),
        turn=(-6, 0, 0),
        spine=(8, 0, 0),
        footL=(.10, -.32, .1),
        footR=(-.10, -.28, .1),
        free=(.09, -.27, 1.01),
        freeR=(-.09, -.27, 1.01),
        elbowL=(1, .3, -.6),
        elbowR=(-1, .3, -.6),
    )
    clip(
        arm,
        "sit_free",
        [
            (0, dict(sitting, look=(10, 0, 0))),
            (1.5, dict(look=(0, 26, 4), spine=(10, 6, 2))),
            (3.0, dict(look=(22, 0, 0), spine=(16, 0, 0))),
            (4.2, dict(look=(0, -28, -4), spine=(7, -5, -2))),
            (5.6, {}),
        ],
        loop=True,
    )


def library(arm):
    for part in (wait, talk, afraid, seat):
        part(arm)
