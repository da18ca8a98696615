"""The freight yard: wagons, containers, the crane, signals, what is left between the rails. Rules as in props.py; long
things lie along y, cover is about 1 m high, rails carry wheels at a height of .20."""
import math
from props import prop, R


@prop(ao=.8)
def freight_container(s):
    """6 m long, doors at +x. Bone, because each gets its colour where it stands. Corrugated in one piece: they are many."""
    ribs = 12
    side = []
    for i in range(ribs):
        x = -2.9 + i * 5.8 / ribs
        side += [(x, 1.17), (x + .10, 1.22), (x + .27, 1.22), (x + .37, 1.17)]
    outline = [(-2.96, 1.17)] + side + [(2.96, 1.17)]
    s.slab(outline + [(x, -y) for x, y in outline[::-1]], 2.34, (0, 0, 1.31), "bone", axis="Z", bevel=0, cap=False)
    for k in (1, -1):
        for z in (.09, 2.54):
            s.box((6.06, .10, .16), (0, 1.20 * k, z), "bone", bevel=0, shade=1)
        for x in (-2.98, 2.98):
            s.box((.14, .14, 2.62), (x, 1.19 * k, 1.31), "bone", bevel=0, shade=1)
    for z in (.12, 2.52):
        s.box((5.98, 2.3, .05), (0, 0, z), "bone", bevel=0, shade=2)
    for y in (-.57, .57):
        s.box((.05, 1.08, 2.26), (2.98, y, 1.31), "bone", bevel=0)
        for d in (-.26, .26):
            s.box((.04, .04, 2.4), (3.03, y + d, 1.31), "steel", bevel=0)
        s.box((.05, .30, .05), (3.05, y, 1.1), "steel", bevel=0)
    s.box((1.5, .02, .42), (-1.6, -1.235, 1.95), "cream", bevel=0)
    s.box((.9, .02, .16), (-1.9, -1.235, 1.55), "cream", bevel=0)


def bogie(s, y):
    """Four wheels on a frame."""
    for k in (1, -1):
        s.box((.10, 1.9, .20), (.86 * k, y, .68), "charcoal", bevel=0)
        for a in (-.72, .72):
            s.cyl(.42, .11, (.74 * k, y + a, .62), "steel", axis="X", n=12, bevel=0)
            s.cyl(.30, .13, (.75 * k, y + a, .62), "rust", axis="X", n=6, bevel=0, shade=2)
            s.box((.12, .22, .20), (.90 * k, y + a, .66), "gunmetal", bevel=0)
    s.box((1.5, .5, .18), (0, y, .78), "charcoal", bevel=0)


def underframe(s, length, top=1.18):
    s.box((2.5, length, .20), (0, 0, top - .10), "charcoal", bevel=.02)
    s.box((.9, length - .4, .20), (0, 0, top - .28), "black", bevel=0)
    for e in (1, -1):
        s.box((2.4, .14, .34), (0, (length / 2 - .02) * e, top - .14), "soot", bevel=.015)
        for x in (-.85, .85):
            s.cyl(.09, .36, (x, (length / 2 + .20) * e, top - .12), "gunmetal", axis="Y", n=8, bevel=0)
            s.cyl(.21, .06, (x, (length / 2 + .40) * e, top - .12), "steel", axis="Y", n=12, bevel=0)
    for y in (-1, 1):
        bogie(s, y * (length / 2 - 1.75))


@prop(ao=.6)
def wagon_flat(s):
    """9.4 m, low sides down, stakes up: whatever it carried lies on it as a thing of its own."""
    underframe(s, 9.4)
    for i in range(10):
        s.box((2.6, .90, .08), (0, -4.23 + i * .94, 1.22), "wood", bevel=0, shade=(0, 2, 0, 0, 2, 0, 1, 0, 2, 0)[i])
    for k in (1, -1):
        s.box((.06, 9.3, .24), (1.33 * k, 0, 1.08), "sage", bevel=.01)
        for i in range(5):
            s.box((.09, .09, 1.1), (1.36 * k, -3.8 + i * 1.9, 1.55), "gunmetal", bevel=0)


@prop(ao=.7)
def wagon_box(s):
    """9.4 m of planks with a sliding door, half open on the left side."""
    underframe(s, 9.4)
    s.box((2.50, 9.2, 2.1), (0, 0, 2.27), "sage", bevel=.03)
    s.slab([(-1.36, 0), (1.36, 0), (1.22, .20), (.72, .38), (0, .46), (-.72, .38), (-1.22, .20)], 9.5, (0, 0, 3.30), "slate", axis="Y", bevel=.02)
    for k in (1, -1):
        for i in range(9):
            y = -4.5 + i * 1.125
            s.box((.07, .10, 2.1), (1.27 * k, y, 2.27), "gunmetal", bevel=0)
        for z in (1.62, 2.27, 2.92):
            s.box((.02, 9.1, .035), (1.26 * k, 0, z), "charcoal", bevel=0)
        s.box((.05, 4.4, .08), (1.33 * k, 1.0, 3.24), "steel", bevel=0)
        s.box((.09, 1.9, 2.0), (1.32 * k, 1.75, 2.25), "sage", bevel=.02, shade=1)
        s.box((.02, .9, .42), (1.275 * k, -2.8, 2.62), "cream", bevel=0)
        s.box((.02, .5, .14), (1.275 * k, -3.0, 2.22), "cream", bevel=0)
    s.box((.10, 1.5, 1.96), (1.25, 0, 2.25), "black", bevel=0)
    s.box((.7, .7, .6), (.95, -.25, 1.55), "wood", bevel=.02)


@prop(ao=.7)
def wagon_tank(s):
    """9.4 m, a cream tank with a walkway and a band that says what was in it."""
    underframe(s, 9.4)
    s.loft(
        [((0, -4.45, 2.42), .55, .55), ((0, -4.25, 2.42), .98, .98), ((0, -4.0, 2.42), 1.16, 1.16), ((0, 4.0, 2.42), 1.16, 1.16), ((0, 4.25, 2.42), .98, .98), ((0, 4.45, 2.42), .55, .55)],
        "cream",
        n=18,
        front=(0, 0, 1),
    )
    for y in (-3.0, 3.0):
        s.loft([((0, y - .07, 2.42), 1.18, 1.18), ((0, y + .07, 2.42), 1.18, 1.18)], "gunmetal", n=18, front=(0, 0, 1), cap=(0, 0))
        s.box((2.0, .30, .5), (0, y, 1.42), "charcoal", bevel=0)
    s.loft([((0, -.35, 2.42), 1.175, 1.175), ((0, .35, 2.42), 1.175, 1.175)], "slate", n=18, front=(0, 0, 1), cap=(0, 0))
    s.cyl(.36, .36, (0, 0, 3.68), "cream", n=12, bevel=.03)
    s.box((.5, 5.2, .05), (0, 0, 3.62), "steel", bevel=0)
    for k in (1, -1):
        for i in range(7):
            s.box((.36, .03, .03), (.95 * k, 1.15, 1.5 + i * .3), "steel", bevel=0) if k > 0 else None
    for y in (.98, 1.32):
        s.box((.04, .04, 2.3), (1.12, y, 2.4), "steel", bevel=0)


@prop(ao=.7)
def shunter(s):
    """The engine that pulled them: 7.6 m, cab behind, its lamps still burning. Front at -y."""
    underframe(s, 7.6, 1.22)
    s.box((1.7, 4.4, 1.35), (0, -1.35, 1.92), "khaki", bevel=.08)
    s.box((2.56, 2.3, 1.2), (0, 2.2, 1.85), "khaki", bevel=.05)
    s.box((2.5, 2.2, 1.0), (0, 2.2, 2.90), "glass", bevel=0)
    for x in (-1.22, 0, 1.22):
        for y in (1.08, 3.3):
            s.box((.16, .12, 1.0), (x, y, 2.92), "khaki", bevel=0)
    for k in (1, -1):
        s.box((.08, .14, 1.0), (1.26 * k, 2.2, 2.92), "khaki", bevel=0)
    s.slab([(-1.45, 0), (1.45, 0), (1.2, .2), (0, .3), (-1.2, .2)], 2.8, (0, 2.2, 3.42), "slate", axis="Y", bevel=.03)
    for i in range(5):
        for k in (1, -1):
            s.box((.03, .5, .75), (.865 * k, -3.1 + i * .72, 1.95), "charcoal", bevel=0)
    s.box((1.2, .04, .8), (0, -3.56, 1.9), "charcoal", bevel=0)
    for x in (-.62, .62):
        s.cyl(.15, .10, (x, -3.62, 2.32), "lamp", axis="Y", n=10, bevel=0)
    s.cyl(.14, .6, (.3, -1.9, 2.8), "soot", n=8, bevel=0)
    for i in range(8):
        s.box((.30, .05, .34), (-1.05 + i * .3, -3.93, 1.08), "yellow" if i % 2 else "charcoal", bevel=0)
    for k in (1, -1):
        s.box((.5, 7.4, .05), (1.05 * k, 0, 1.26), "steel", bevel=0)
        for y in (-3.6, -1.8, 0):
            s.box((.04, .04, .9), (1.27 * k, y, 1.7), "cream", bevel=0)
        s.box((.04, 4.6, .04), (1.27 * k, -1.3, 2.15), "cream", bevel=0)


@prop(ao=1.2)
def gantry_crane(s):
    """The landmark: 19 m between its legs, 13 m high, a frame on ropes that takes containers. The way leads through under it."""
    c = "yellow"
    for k in (1, -1):
        for y in (-3.2, 3.2):
            s.loft([((9.5 * k, y, .9), .38, .38), ((9.2 * k, y * .55, 10.6), .30, .30)], c, n=4, e=4, front=(0, 1, 0))
            s.box((.8, 1.5, .7), (9.5 * k, y, .55), "charcoal", bevel=0)
        s.box((.6, 7.6, .5), (9.5 * k, 0, 1.1), c, bevel=0)
        s.box((.4, 4.9, .4), (9.35 * k, 0, 5.6), c, bevel=0)
        s.loft([((9.45 * k, -2.9, 1.4), .14, .14), ((9.35 * k, 2.3, 5.5), .14, .14)], c, n=4, front=(0, 1, 0))
    for y in (-1.55, 1.55):
        s.box((25, .55, 1.25), (0, y, 11.2), c, bevel=.04)
    for x in (-12.4, 12.4):
        s.box((.4, 3.6, 1.0), (x, 0, 11.2), c, bevel=0)
    s.box((3.0, 3.7, .7), (3.2, 0, 12.15), "slate", bevel=0)
    s.box((1.4, 1.2, .9), (3.0, 0, 12.9), "cream", bevel=0)
    s.box((1.9, 1.8, 1.9), (6.4, -1.4, 9.5), "cream", bevel=0)
    s.box((1.7, .05, 1.0), (6.4, -2.32, 9.6), "glass", bevel=0)
    for x in (2.2, 4.2):
        for y in (-.8, .8):
            s.box((.05, .05, 2.6), (x, y, 10.6), "black", bevel=0)
    s.box((5.6, 2.0, .35), (3.2, 0, 9.2), c, bevel=0)
    for i in range(4):
        s.box((.3, .02, .9), (-11 + i * 7.3, -1.84, 11.2), "charcoal", bevel=0)


@prop(ao=.4)
def signal_mast(s):
    """Two lights with hoods, a ladder, a number. They look to -y."""
    s.box((.5, .5, .3), (0, 0, .15), "cement", bevel=.03)
    s.loft([((0, 0, .25), .09, .09), ((0, 0, 5.4), .065, .065)], "gunmetal", n=6)
    s.box((.56, .08, 1.35), (0, -.12, 4.75), "black", bevel=.05)
    for z, c in ((5.1, "red"), (4.4, "lamp")):
        s.cyl(.13, .05, (0, -.18, z), c, axis="Y", n=10, bevel=0)
        s.box((.34, .26, .03), (0, -.28, z + .18), "black", bevel=0)
    s.box((.40, .04, .30), (0, -.10, 3.55), "cream", bevel=.01)
    for x in (-.16, .16):
        s.box((.03, .03, 4.6), (x, .22, 2.5), "steel", bevel=0)
    for i in range(11):
        s.box((.32, .025, .025), (0, .22, .5 + i * .4), "steel", bevel=0)


@prop(ao=.6)
def signal_bridge(s):
    """Signals over the whole yard: a truss 15 m wide on two legs, something to hang above every way. They look to -y."""
    for k in (1, -1):
        for y in (-.45, .45):
            s.box((.14, .14, 6.9), (7.4 * k, y, 3.45), "slate", bevel=0)
        for i in range(3):
            s.loft([((7.4 * k, -.45, .5 + i * 2.1), .035, .035), ((7.4 * k, .45, 2.6 + i * 2.1), .035, .035)], "slate", n=3, front=(1, 0, 0), cap=(0, 0))
        s.box((.6, 1.4, .4), (7.4 * k, 0, .2), "cement", bevel=0)
    for y in (-.45, .45):
        for z in (6.1, 6.9):
            s.box((15.4, .11, .11), (0, y, z), "slate", bevel=0)
        for i in range(9):
            a = -7.4 + i * 1.644
            s.loft([((a, y, 6.1 if i % 2 else 6.9), .035, .035), ((a + 1.644, y, 6.9 if i % 2 else 6.1), .035, .035)], "slate", n=3, front=(0, 1, 0), cap=(0, 0))
    s.box((14.8, .8, .05), (0, 0, 6.15), "steel", bevel=0)
    for x, lit in ((-4.6, "red"), (-.4, "lamp"), (3.6, "red")):
        s.box((.62, .12, 1.5), (x, -.62, 6.6), "black", bevel=0)
        for z in (7.0, 6.5, 6.05):
            s.cyl(.13, .05, (x, -.70, z), lit if z == (7.0 if lit == "red" else 6.05) else "charcoal", axis="Y", n=6, bevel=0)


@prop(ao=.4)
def yard_mast(s):
    """Light for the whole yard, 11 m up."""
    s.box((.9, .9, .4), (0, 0, .2), "cement", bevel=.04)
    s.loft([((0, 0, .3), .17, .17), ((0, 0, 11), .08, .08)], "gunmetal", n=7)
    s.box((2.4, .10, .10), (0, 0, 10.7), "gunmetal", bevel=0)
    for x in (-1, -.35, .35, 1):
        s.box((.46, .22, .34), (x, -.16, 10.95), "gunmetal", r=(-28, 0, 0), bevel=.02)
        s.box((.38, .02, .26), (x, -.28, 10.90), "lamp", r=(-28, 0, 0), bevel=0)


@prop(ao=.4)
def wire_mast(s):
    """Carries the wire over a track: its arm reaches 2.6 m to +x."""
    s.box((.6, .6, .3), (0, 0, .15), "cement", bevel=.03)
    for y in (-.10, .10):
        s.box((.16, .05, 6.8), (0, y, 3.4), "slate", bevel=0)
    for i in range(8):
        s.box((.10, .2, .05), (0, 0, .6 + i * .82), "slate", bevel=0)
    s.loft([((0, 0, 5.6), .035, .035), ((2.7, 0, 6.4), .035, .035)], "slate", n=4, front=(0, 1, 0))
    s.loft([((0, 0, 6.6), .03, .03), ((2.7, 0, 6.4), .03, .03)], "slate", n=4, front=(0, 1, 0))
    s.box((2.0, .04, .04), (1.7, 0, 5.6), "slate", bevel=0)
    for x, z in ((.35, 5.7), (.35, 6.58)):
        s.cyl(.09, .22, (x, 0, z), "wine", axis="X", n=8, bevel=0)


@prop(ao=.5)
def forklift(s):
    """Its forks carry a pallet half up. Forks at -y."""
    s.box((1.15, 1.7, .55), (0, .35, .62), "yellow", bevel=.07)
    s.box((1.15, .55, .75), (0, 1.05, 1.0), "charcoal", bevel=.08)
    s.box((.60, .50, .14), (0, .40, 1.0), "black", bevel=0)
    s.box((.60, .12, .55), (0, .68, 1.25), "black", r=(-10, 0, 0), bevel=0)
    for k in (1, -1):
        for y, r in ((-.35, .33), (.98, .27)):
            s.cyl(r, .22, (.52 * k, y, r), "rubber", axis="X", n=10, bevel=0)
            s.box((.02, r * .9, r * .9), (.64 * k, y, r), "steel", bevel=0)
        s.box((.07, .07, 1.5), (.50 * k, -.28, 1.45), "charcoal", r=(-8, 0, 0), bevel=0)
        s.box((.07, .07, 1.4), (.50 * k, .95, 1.6), "charcoal", bevel=0)
        s.box((.08, .12, 2.1), (.30 * k, -.72, 1.15), "gunmetal", bevel=0)
        s.box((.12, 1.05, .05), (.27 * k, -1.32, .62), "steel", bevel=0)
    s.box((1.12, 1.45, .06), (0, .35, 2.28), "charcoal", bevel=0)
    s.box((.9, .06, .5), (0, -.80, .85), "gunmetal", bevel=0)
    s.box((.05, .30, .30), (0, -.05, 1.15), "black", r=(-30, 0, 0), bevel=0)


@prop(ao=.5)
def sleeper_stack(s):
    """Cover, 2.6 m long and 1 m high: sleepers that were never laid, every other row across."""
    tar = ("coyote", "slate", "coyote", "cement")
    for row in range(5):
        z = .10 + .20 * row
        if row % 2:
            for i in range(10):
                s.box((.225, .80 * R(.94, 1.02), .185), (-1.13 + i * .251, R(-.02, .02), z), tar[int(R(0, 3.99))], r=(0, R(-1.5, 1.5), 0), bevel=0, shade=2 if R(0, 1) < .4 else 0)
        else:
            for i in range(3):
                s.box((2.6 * R(.96, 1.0), .235, .185), (R(-.04, .04), -.26 + .26 * i, z), tar[int(R(0, 3.99))], r=(0, R(-1, 1), 0), bevel=.02 if row == 4 else 0, shade=2 if R(0, 1) < .3 else 0)


@prop(ao=.5)
def sack_pallet(s):
    """Cover, 2.3 m long and 1 m high: two pallets of cement in sacks, one torn."""
    for k in (-1, 1):
        for x in (-.42, 0, .42):
            s.box((.10, .78, .10), (.59 * k + x, 0, .05), "plank", bevel=0)
        s.box((1.12, .80, .035), (.59 * k, 0, .115), "wood", bevel=0)
        for row in range(5):
            for i in range(2):
                at = (.59 * k - .275 + .55 * i + R(-.02, .02), R(-.02, .02), .215 + row * .165)
                s.box((.54, .76, .16), at, "mortar" if R(0, 1) < .7 else "burlap", r=(0, R(-3, 3), R(-2, 2)), bevel=.05, taper=(.94, .94))
    s.box((.50, .60, .14), (.55, -.03, 1.08), "mortar", r=(0, 24, 0), bevel=.05)


@prop(ao=.5)
def buffer_stop(s):
    """The end of a track, 2.4 m wide and 1.15 m high."""
    for k in (1, -1):
        s.loft([((.74 * k, -.1, 1.0), .07, .07), ((.74 * k, 1.5, .10), .07, .07)], "gunmetal", n=4, front=(1, 0, 0))
        s.box((.14, .14, 1.1), (.74 * k, 0, .55), "gunmetal", bevel=0)
        s.cyl(.20, .16, (.74 * k, -.22, .95), "steel", axis="Y", n=12, bevel=0)
    s.box((2.4, .18, .34), (0, -.05, .95), "wood", bevel=.02)
    for i in range(6):
        s.slab([(-.17, -.16), (.03, -.16), (.17, .16), (-.03, .16)], .02, (-1.0 + i * .4, -.15, .95), "cream" if i % 2 else "soot", axis="Y", bevel=0)


@prop(ao=.9)
def signal_box(s):
    """Where the points were set from: a brick foot, windows all round, a light left on, a stair at +x. It looks to -y."""
    s.box((4.4, 3.0, 3.0), (0, 0, 1.5), "mortar", bevel=0)
    s.box((4.5, 3.1, .18), (0, 0, .3), "cement", bevel=0)
    s.box((4.9, 3.5, .20), (0, 0, 3.08), "cream", bevel=0)
    s.box((4.6, 3.2, .75), (0, 0, 3.52), "sage", bevel=0)
    s.box((4.3, 2.9, 1.2), (0, 0, 4.45), "lamp", bevel=0, shade=2)
    for i in range(5):
        x = -2.22 + i * 1.11
        for y in (-1.53, 1.53):
            s.box((.08, .08, 1.25), (x, y, 4.5), "cream", bevel=0)
    for i in range(1, 3):
        for x in (-2.24, 2.24):
            s.box((.08, .08, 1.25), (x, -1.53 + i * 1.02, 4.5), "cream", bevel=0)
    s.box((4.56, 3.14, .05), (0, 0, 4.6), "cream", bevel=0)
    s.slab([(-2.0, 0), (2.0, 0), (0, .95)], 5.3, (0, 0, 5.12), "slate", axis="X", bevel=0)
    s.box((4.9, 3.5, .14), (0, 0, 5.10), "cream", bevel=0)
    s.box((.5, .5, 1.3), (-1.3, .6, 6.0), "brick", bevel=0)
    for x in (-1.2, .9):
        s.box((.95, .05, 1.3), (x, -1.51, 1.5), "soot", bevel=0)
    s.box((2.0, .05, .42), (0, -1.62, 3.5), "cream", bevel=0)
    for i in range(8):
        s.box((.9, .28, .05), (2.75, 1.25 - i * .36, 2.9 - i * .37), "steel", bevel=0)
    for x in (2.3, 3.2):
        s.loft([((x, 1.4, 3.8), .03, .03), ((x, -1.5, .90), .03, .03)], "slate", n=4, front=(1, 0, 0))
        for y in (1.4, -1.45):
            s.box((.05, .05, .86), (x, y, 2.0 + y), "slate", bevel=0)
        s.loft([((x, 1.4, 3.0), .06, .06), ((x, -1.5, .1), .06, .06)], "slate", n=4, front=(1, 0, 0))


@prop(ao=1.0)
def goods_shed(s):
    """18 m of depot beside the rails: brick piers, sliding doors, a roof over the platform. It looks to -y."""
    s.box((18, 7, 5.6), (0, 3.5, 2.8), "sand", bevel=0, cell=3)
    for i in range(7):
        s.box((.55, .35, 5.6), (-9 + i * 3, -.10, 2.8), "tan", bevel=.03)
    s.box((18.6, .5, .35), (0, -.05, 5.7), "cream", bevel=.04)
    s.slab([(-.3, 0), (7.3, 0), (3.5, 1.7)], 18.6, (0, 0, 5.85), "slate", axis="X", bevel=.04)
    for i in range(6):
        x = -7.5 + i * 3
        if i in (1, 4):
            s.box((2.3, .06, 3.0), (x, -.03, 2.5), "sage", bevel=.01)
            for k in (-.6, 0, .6):
                s.box((.06, .05, 2.9), (x + k, -.08, 2.5), "slate", bevel=0)
        elif i == 2:
            s.box((2.3, .05, 3.0), (x, -.02, 2.5), "black", bevel=0)
            s.box((1.1, .08, 3.0), (x + .9, -.09, 2.5), "sage", bevel=.01)
        else:
            s.box((1.7, .05, 1.3), (x, -.02, 3.2), "lamp" if i == 3 else "glass", bevel=0, shade=2 if i == 3 else 0)
            for z in (2.85, 3.2, 3.55):
                s.box((1.7, .04, .05), (x, -.06, z), "cream", bevel=0)
            for k in (-.4, 0, .4):
                s.box((.05, .04, 1.3), (x + k, -.06, 3.2), "cream", bevel=0)
            s.box((2.0, .16, .14), (x, -.06, 2.45), "cream", bevel=.02)
    s.slab([(-3.0, 0), (0, .55), (0, .70), (-3.0, .14)], 18.4, (0, 0, 4.35), "slate", axis="X", bevel=0)
    for i in range(4):
        s.loft([((-8.5 + i * 5.67, -2.6, 4.4), .05, .05), ((-8.5 + i * 5.67, -.1, 3.4), .05, .05)], "soot", n=4, front=(1, 0, 0))
    s.box((18, 2.2, .95), (0, -1.0, .475), "cement", bevel=.04, cell=3)
    s.box((18, .16, .16), (0, -2.06, .93), "cream", bevel=.02)


@prop(ao=.4)
def watch_hut(s):
    """A guard's hut, 2.4 m wide: the panes of its window at -y are set in where it stands."""
    s.box((2.4, 1.7, .10), (0, 0, .05), "cement", bevel=.01)
    s.box((2.4, .10, 1.02), (0, -.80, .56), "sage", bevel=.01)
    s.box((2.4, .10, .42), (0, -.80, 2.24), "sage", bevel=.01)
    for k in (1, -1):
        s.box((.30, .12, 2.4), (1.06 * k, -.80, 1.22), "sage", bevel=.01)
        s.box((.08, .5, 2.4), (1.17 * k, -.55, 1.22), "sage", bevel=.01)
        s.box((.10, .10, 2.4), (1.16 * k, .80, 1.22), "cream", bevel=0)
        s.box((.06, 1.6, .08), (1.17 * k, 0, 2.35), "cream", bevel=0)
    s.box((2.0, .24, .06), (0, -.84, 1.07), "cream", bevel=.01)
    s.box((2.0, .14, .06), (0, -.82, 2.06), "cream", bevel=0)
    s.box((2.8, 2.2, .12), (0, 0, 2.50), "slate", bevel=.03)
    s.box((1.2, .04, .24), (0, -.87, 2.26), "cream", bevel=0)


@prop(ao=.4)
def wheelsets(s):
    """Five axles left in a row."""
    for i in range(5):
        y = -1.9 + i * .95 + R(-.05, .05)
        for k in (1, -1):
            s.cyl(.42, .11, (.72 * k, y, .42), "steel", axis="X", n=14, bevel=0)
            s.cyl(.32, .13, (.72 * k, y, .42), "rust", axis="X", n=10, bevel=0, shade=2)
        s.cyl(.09, 1.7, (0, y, .42), "rust", axis="X", n=8, bevel=0)
