"""What enemies do besides running and shooting: patrol, rest, be startled, hold somebody."""
from clips import BASE, clip, swap

READY = dict(turn=(2, -20, 0), spine=(5, 4, 0), look=(0, 0, 0))
# The right hand alone on the gun, the left hangs.
ONE_HAND = dict(hold=.0, free=(.265, -.045, .92), elbowL=(.6, .5, -1))


def walk(arm):
    """An easy step of 1.4 m/s, the gun low across the body."""
    contact = dict(hips=(0, 0, -.052), turn=(3, -8, 0), spine=(4, 9, 0), footL=(.085, -.30, .105), rotL=(-16, 0, 0))
    contact |= dict(toeL=.0, footR=(-.085, .30, .155), rotR=(34, 0, 0), toeR=26.0, kneeL=4.0, kneeR=-4.0)
    down = dict(hips=(.014, 0, -.060), turn=(3, -4, 1), spine=(4, 5, 0), footL=(.085, -.125, .1), rotL=(0, 0, 0))
    down |= dict(toeL=.0, footR=(-.085, .20, .24), rotR=(46, 0, 0), toeR=4.0)
    passing = dict(hips=(.012, 0, -.030), turn=(2, 1, 1), spine=(4, -2, 0), footL=(.085, .05, .1), rotL=(0, 0, 0))
    passing |= dict(toeL=.0, footR=(-.090, -.06, .175), rotR=(14, 0, 0), toeR=.0)
    push = dict(hips=(.006, 0, -.040), turn=(3, 6, 0), spine=(4, -7, 0), footL=(.085, .215, .112), rotL=(14, 0, 0))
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


def recoil(arm, name, pose, gun, aim):
    """One shot from a pose that is held: a hard kick, then back onto the target."""
    x, y, z = gun
    pitch, yaw, roll = aim
    clip(
        arm,
        name,
        [
            (0, {**pose, "gun": gun, "aim": aim}),
            (.034, dict(gun=(x, y + .032, z + .007), aim=(pitch - 3.2, yaw + .5, roll))),
            (.10, dict(gun=(x, y + .008, z + .003), aim=(pitch - 1, yaw, roll))),
            (.20, dict(gun=gun, aim=aim)),
        ],
        events=[(0, "shot")],
    )


def alarm(arm):
    clip(
        arm,
        "surprise",
        [
            (0, READY),
            (
                .12,
                dict(
                    hips=(0, .07, -.07),
                    spine=(-10, 2, 0),
                    look=(-8, 0, 0),
                    gun=(-.10, -.22, 1.30),
                    aim=(-4, 44, 0),
                    footR=(-.15, .20, .1),
                ),
            ),
            (.40, dict(hips=(0, .05, -.09), spine=(8, 6, 0), look=(6, 10, 0), gun=(-.10, -.25, 1.27), aim=(6, 40, 0))),
            (1.0, dict(look=(6, 26, 0), spine=(9, 12, 0))),
            (1.7, dict(look=(6, -26, 0), spine=(9, -8, 0))),
            (2.3, dict(look=(4, 0, 0), spine=(7, 2, 0))),
            (3.0, {**BASE, **READY}),
        ],
    )
    clip(
        arm,
        "look_around",
        [
            (0, dict(READY, gun=(-.095, -.25, 1.25), aim=(10, 40, 0))),
            (.35, dict(look=(0, 44, 0), spine=(6, 20, 0), hips=(0, 0, -.07))),
            (.80, {}),
            (1.20, dict(look=(0, -48, 0), spine=(6, -18, 0))),
            (1.60, {}),
            (2.0, dict(look=(0, 0, 0), spine=(5, 4, 0))),
        ],
    )


def rest(arm):
    seat = dict(
        ONE_HAND,
        holdR=.0,
        hips=(0, .10, -.46),
        turn=(-4, 0, 0),
        spine=(16, 0, 0),
        footL=(.15, -.34, .1),
        footR=(-.15, -.32, .1),
        free=(.17, -.36, .98),
        freeR=(-.17, -.36, .98),
        elbowL=(1, .2, -.4),
        elbowR=(-1, .2, -.4),
    )
    clip(
        arm,
        "sit",
        [
            (0, dict(seat, look=(14, 10, 0))),
            (1.4, dict(spine=(19, 2, 0), look=(18, 14, 0))),
            (2.8, dict(spine=(15, -2, 0), look=(6, -20, 0))),
            (4.0, {}),
        ],
        loop=True,
    )
    call = dict(
        ONE_HAND,
        holdR=.0,
        turn=(0, -4, 0),
        spine=(3, 4, 0),
        free=(.135, -.085, 1.66),
        elbowL=(1, -.2, -1),
        freeR=(-.265, -.045, .92),
        elbowR=(-.6, .5, -1),
    )
    clip(
        arm,
        "phone",
        [
            (0, dict(call, look=(6, 10, 6))),
            (1.1, dict(freeR=(-.26, -.34, 1.18), look=(2, -8, 6), hips=(.02, 0, -.04))),
            (1.8, dict(freeR=(-.34, -.30, 1.10), look=(10, 4, 6))),
            (2.9, dict(freeR=(-.265, -.045, .92), hips=(-.02, 0, -.04), look=(4, 18, 6))),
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
        free=(.15, -.48, 1.40),
        elbowL=(1, -.3, -.5),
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


def pistol(arm):
    """Both arms straight: the hand pose is the rifle's right one, the left one closes round it."""
    aim = dict(
        turn=(2, -14, 0),
        spine=(7, 2, 0),
        look=(4, -2, -4),
        hold=.0,
        free=(-.02, -.42, 1.385),
        elbowL=(.7, .1, -1),
        follow=.0,
        gun=(-.06, -.50, 1.44),
        aim=(0, 0, 0),
        elbowR=(-.7, .2, -1),
        footL=(.13, -.16, .1),
        footR=(-.15, .14, .1),
        hips=(0, -.01, -.07),
    )
    clip(arm, "pistol_aim", [(0, aim), (1, dict(hips=(0, -.01, -.074))), (2, {})], loop=True)
    recoil(arm, "pistol_fire", aim, aim["gun"], aim["aim"])


def library(arm, over, right, left):
    walk(arm)
    recoil(arm, "crouch_fire", over, over["gun"], (0, 0, 0))
    recoil(arm, "lean_right_fire", right, right["gun"], right["aim"])
    recoil(arm, "lean_left_fire", left, left["gun"], left["aim"])
    alarm(arm)
    rest(arm)
    hostage(arm)
    pistol(arm)
