"""What enemies do besides running and shooting: patrol, rest, be startled, hold somebody."""
from clips import clip, swap
from stances import BASE, FIGHT, LEFT, OTHER, OVER, READY, RIGHT

# The right hand alone on the gun, the left hangs.
ONE_HAND = dict(hold=.0, free=(.265, -.045, .92), elbowL=(.6, .5, -1))


def walk(arm):
    """An easy step of 1.4 m/s, the gun low across the body."""
    contact = dict(
        hips=(0, 0, -.052), turn=(3, -8, 0), spine=(4, 9, 0), footL=(.085, -.30, .105), rotL=(-16, 0, 0),
    )
    contact |= dict(toeL=.0, footR=(-.085, .30, .155), rotR=(34, 0, 0), toeR=26.0, kneeL=4.0, kneeR=-4.0)
    down = dict(
        hips=(.014, 0, -.060), turn=(3, -4, 1), spine=(4, 5, 0), footL=(.085, -.125, .1), rotL=(0, 0, 0),
    )
    down |= dict(toeL=.0, footR=(-.085, .20, .24), rotR=(46, 0, 0), toeR=4.0)
    passing = dict(
        hips=(.012, 0, -.030), turn=(2, 1, 1), spine=(4, -2, 0), footL=(.085, .05, .1), rotL=(0, 0, 0),
    )
    passing |= dict(toeL=.0, footR=(-.090, -.06, .175), rotR=(14, 0, 0), toeR=.0)
    push = dict(
        hips=(.006, 0, -.040), turn=(3, 6, 0), spine=(4, -7, 0), footL=(.085, .215, .112), rotL=(14, 0, 0),
    )
    push |= dict(toeL=14.0, footR=(-.088, -.26, .150), rotR=(-14, 0, 0), toeR=.0)
    steps = [contact, down, passing, push]
    low = dict(gun=(-.085, -.225, 1.12), aim=(38, 58, 0), look=(0, 0, 0))
    first = [{**low, **steps[0]}, *steps[1:]]
    second = [swap(step) for step in steps]
    times = [0, .10, .25, .40]
    clip(
        arm,
        "walk",
        [(t, k) for t, k in zip(times, first)] + [(.5 + t, k) for t, k in zip(times, second)] + [(1.0, {})],
        loop=True,
        events=[(.02, "step"), (.52, "step")],
    )


def recoil(arm, name, pose, gun, aim, kick=3.2):
    """One shot from a pose that is held: a hard kick, then back onto the target."""
    x, y, z = gun
    pitch, yaw, roll = aim
    clip(
        arm,
        name,
        [
            (0, {**pose, "gun": gun, "aim": aim}),
            (.034, dict(gun=(x, y + .032, z + .007), aim=(pitch - kick, yaw + .5, roll), shrug=4.0)),
            (.10, dict(gun=(x, y + .008, z + .003), aim=(pitch - kick / 3, yaw, roll), shrug=1.0)),
            (.20, dict(gun=gun, aim=aim, shrug=.0)),
        ],
        events=[(0, "shot")],
    )


def alarm(arm):
    """He starts back, looks for whoever it was, and is ready to fight."""
    clip(
        arm,
        "surprise",
        [
            (0, READY),
            (
                .13,
                dict(
                    hips=(-.01, .10, -.10),
                    turn=(-6, -16, 0),
                    spine=(-12, 2, 0),
                    look=(-12, 0, 0),
                    gun=(-.11, -.23, 1.32),
                    aim=(-8, 44, 0),
                    footR=(-.17, .24, .1),
                    shrug=12.0,
                ),
            ),
            (.30, dict(look=(-8, 4, 0), shrug=9.0)),
            (.62, dict(FIGHT, look=(4, 20, 0), gun=(-.12, -.29, 1.29), aim=(10, 34, 0), shrug=.0)),
            (1.1, dict(look=(4, 34, 0), spine=(14, 14, 0))),
            (1.8, dict(look=(4, -36, 0), spine=(15, -14, 0), aim=(10, -14, 0), hips=(0, -.03, -.14))),
            (2.4, dict(look=(3, -4, 0), spine=(14, 0, 0), aim=(14, 10, 0))),
            (3.0, FIGHT),
        ],
    )
    clip(
        arm,
        "look_around",
        [
            (0, dict(FIGHT, aim=(12, 20, 0))),
            (.35, dict(look=(-2, 52, 0), spine=(10, 24, 0), hips=(.03, -.01, -.12))),
            (.80, {}),
            (1.20, dict(look=(-2, -56, 0), spine=(10, -24, 0), aim=(12, -16, 0), hips=(-.03, -.01, -.12))),
            (1.60, {}),
            (2.0, FIGHT),
        ],
    )


def rest(arm):
    """Seated on something half a metre high, elbows on his knees; and on the telephone."""
    seat = dict(
        ONE_HAND,
        holdR=.0,
        hips=(0, .12, -.46),
        turn=(-2, 0, 0),
        spine=(30, 0, 0),
        footL=(.19, -.34, .1),
        footR=(-.17, -.24, .1),
        rotL=(0, 18, 0),
        rotR=(0, -14, 0),
        kneeL=16.0,
        kneeR=-16.0,
        free=(.07, -.40, 1.02),
        freeR=(-.07, -.40, .99),
        elbowL=(1, -.1, -.6),
        elbowR=(-1, -.1, -.6),
    )
    clip(
        arm,
        "sit",
        [
            (0, dict(seat, look=(26, 6, 0))),
            (1.2, dict(spine=(33, 2, 0), look=(30, 10, 0))),
            (2.3, dict(spine=(24, -4, 0), look=(4, -30, 0))),
            (3.4, dict(look=(4, -34, 0), free=(.10, -.38, 1.04))),
            (4.5, dict(spine=(20, 4, 2), look=(0, 24, 0), freeR=(-.12, -.37, 1.00))),
            (6.0, {}),
        ],
        loop=True,
    )
    call = {**READY, **ONE_HAND, "holdR": .0, "free": (.220, -.030, 1.625), "elbowL": (1, -.5, -1)}
    call |= dict(freeR=(-.265, -.045, .92), elbowR=(-.6, .5, -1))
    clip(
        arm,
        "phone",
        [
            (0, dict(call, look=(6, 10, 8))),
            (.7, dict(freeR=(-.24, -.36, 1.20), look=(2, -8, 6), hips=(-.02, 0, -.05))),
            (1.1, dict(freeR=(-.36, -.30, 1.12), look=(8, -10, 6))),
            (1.5, dict(freeR=(-.22, -.38, 1.22), look=(2, -4, 8))),
            (2.2, dict(OTHER, freeR=(-.265, -.045, .92), look=(16, 24, 8))),
            (3.2, dict(look=(14, 28, 8))),
            (4.0, {}),
        ],
        loop=True,
    )


def hostage(arm):
    # The left arm lies round the neck of somebody who stands a foot ahead, the pistol at his temple.
    # His head looks past the shoulder: that is what the player has to hit.
    grip = dict(
        hips=(-.19, .03, -.05),
        turn=(4, 10, 0),
        spine=(6, 6, -8),
        look=(4, -4, 4),
        hold=.0,
        free=(.16, -.485, 1.485),
        elbowL=(1, -.1, .7),
        follow=.0,
        gun=(-.36, -.47, 1.57),
        aim=(0, 70, 0),
        elbowR=(-1, .3, -.5),
        footL=(.02, -.06, .1),
        footR=(-.36, .12, .1),
    )
    clip(
        arm,
        "hostage_hold",
        [
            (0, grip),
            (.9, dict(look=(2, 14, 4), spine=(7, 8, -8), hips=(-.18, .03, -.062))),
            (2.0, dict(look=(4, -20, 4), spine=(5, 3, -8), hips=(-.20, .03, -.055))),
            (3.0, {}),
        ],
        loop=True,
    )
    clip(
        arm,
        "hostage_threat",
        [
            (0, grip),
            (.25, dict(gun=(-.31, -.47, 1.60), look=(2, 0, 2), spine=(8, 8, -7), hips=(-.17, .01, -.07))),
            (1.2, dict(gun=(-.305, -.47, 1.605))),
            (1.5, dict(gun=(-.32, -.47, 1.60))),
        ],
    )
    # Who is held clutches the arm at his neck and bends back.
    clip(
        arm,
        "held",
        [
            (
                0,
                dict(
                    hold=.0,
                    holdR=.0,
                    hips=(0, .05, -.05),
                    turn=(-5, 0, 0),
                    spine=(-6, 0, 3),
                    look=(-10, 8, 6),
                    free=(.10, -.21, 1.41),
                    freeR=(-.13, -.20, 1.38),
                    elbowL=(1, .1, -.8),
                    elbowR=(-1, .1, -.8),
                    footL=(.11, -.05, .1),
                    footR=(-.12, .04, .1),
                ),
            ),
            (.7, dict(spine=(-8, 5, 2), look=(-12, -10, 4), hips=(.015, .05, -.06))),
            (1.5, dict(spine=(-5, -4, 4), look=(-8, 14, 6), hips=(-.015, .05, -.05))),
            (2.2, {}),
        ],
        loop=True,
    )


def seized(arm):
    """Somebody has him by the neck from behind: he claws at the arm, and then the knife."""
    caught = dict(
        hold=.0,
        holdR=.0,
        hips=(.02, -.02, -.13),
        turn=(2, 0, 0),
        spine=(2, 0, -5),
        look=(-8, 10, -14),
        free=(.10, -.23, 1.44),
        freeR=(-.12, -.22, 1.41),
        elbowL=(1, -.1, -.6),
        elbowR=(-1, -.1, -.6),
        footL=(.15, -.12, .1),
        footR=(-.16, .02, .1),
        shrug=8.0,
    )
    clip(
        arm,
        "seized",
        [
            (0, caught),
            (
                .35,
                dict(spine=(-2, 12, -4), look=(-14, -8, -12), hips=(.05, -.02, -.16), footL=(.17, -.18, .16)),
            ),
            (
                .75,
                dict(spine=(6, -10, -6), look=(-2, 20, -16), hips=(-.01, -.02, -.13), footL=(.15, -.12, .1)),
            ),
            (1.2, {}),
        ],
        loop=True,
    )
    clip(
        arm,
        "stabbed",
        [
            (0, caught),
            (.28, caught),
            (
                .34,
                dict(
                    spine=(-16, 0, -4), look=(-26, 0, -10), hips=(.02, -.08, -.08), free=(.42, -.22, 1.30),
                    freeR=(-.42, -.22, 1.30), shrug=14.0,
                ),
            ),
            (
                .70,
                dict(
                    spine=(4, 0, 0), look=(20, 10, 0), hips=(0, .04, -.16), free=(.26, -.10, 1.05),
                    freeR=(-.26, -.10, 1.05), shrug=.0,
                ),
            ),
        ],
    )


def library(arm):
    walk(arm)
    recoil(arm, "crouch_fire", OVER, OVER["gun"], (0, 0, 0))
    recoil(arm, "lean_right_fire", RIGHT, RIGHT["gun"], RIGHT["aim"])
    recoil(arm, "lean_left_fire", LEFT, LEFT["gun"], LEFT["aim"])
    alarm(arm)
    rest(arm)
    hostage(arm)
    seized(arm)
