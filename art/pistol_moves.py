"""The same poses with a pistol: both arms straight out, the left hand round the right one."""
from clips import clip
from soldier_moves import recoil
from stances import AIM, BASE, FIGHT, OVER, READY


def held(pose):
    """A pose that aims a rifle, with a pistol instead."""
    x, y, z = pose["gun"]
    return {
        **pose,
        "pistol": 1.0,
        "gun": (x + .090, y - .195, z + .025),
        "elbowL": (.55, .1, -1),
        "elbowR": (-.55, .1, -1),
        "look": (5, -2, -3),
    }


def library(arm):
    low = dict(
        FIGHT, pistol=1.0, gun=(-.060, -.330, 1.190), aim=(38, 4, 0), elbowL=(.6, .2, -1),
        elbowR=(-.6, .2, -1),
    )
    clip(
        arm,
        "pistol_ready",
        [
            (0, low),
            (.9, dict(hips=(.010, -.040, -.135), look=(2, 20, 0), spine=(15, 8, 0))),
            (2.0, dict(hips=(-.012, -.015, -.122), look=(3, -18, 0), spine=(13, -5, 0))),
            (3.2, {}),
        ],
        loop=True,
    )
    for name, pose in (("pistol", held(AIM)), ("pistol_crouch", held(OVER))):
        x, y, z = pose["gun"]
        clip(arm, name + "_aim", [(0, pose), (1, dict(gun=(x, y, z - .005))), (2, {})], loop=True)
        recoil(arm, name + "_fire", pose, pose["gun"], (0, 0, 0), kick=7)
    # The magazine falls out, the left hand brings another from the belt and pulls the slide.
    up = dict(
        pistol=1.0, gun=(-.085, -.300, 1.330), aim=(-26, 26, 22), look=(12, 10, 0), spine=(7, 6, 4),
        elbowR=(-.6, .3, -1),
    )
    clip(
        arm,
        "pistol_reload",
        [
            (0, dict(READY, pistol=1.0)),
            (.18, up),
            (.30, dict(hold=.0, free=(.02, -.30, 1.14))),
            (.62, dict(free=(.18, -.12, 1.00), look=(20, 20, 0))),
            (.92, dict(free=(-.02, -.33, 1.10), look=(12, 8, 0))),
            (1.02, dict(free=(-.03, -.35, 1.24), gun=(-.085, -.300, 1.350), shrug=4.0)),
            (1.16, dict(free=(-.05, -.40, 1.36), gun=(-.085, -.300, 1.320), aim=(-10, 16, 60), shrug=.0)),
            (1.30, dict(free=(-.02, -.22, 1.37))),
            (1.46, dict(hold=1.0, aim=(6, 14, 0))),
            (1.70, {**BASE, **READY, "pistol": 1.0}),
        ],
        events=[(.2, "out"), (1.02, "in")],
    )
