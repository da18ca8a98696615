"""The factory hall: machines, the crane, a furnace, what hangs and what was left. Rules as in props.py; cover is 1 m high."""
import math
from props import prop, R


def stripes(s, wide, at, n=6, axis=0, tall=.12):
    """Yellow and black along an edge that people run into."""
    for i in range(n):
        p = list(at)
        p[axis] += (i - (n - 1) / 2) * wide / n
        size = [.02, .02, tall]
        size[axis] = wide / n
        s.box(size, p, "yellow" if i % 2 else "charcoal", bevel=0)


@prop(ao=.5)
def lathe(s):
    """Low cover, 2.6 m long: a closed bed, headstock on the left, the carriage with its wheels towards the worker."""
    s.box((2.6, .72, .16), (0, 0, .08), "charcoal", bevel=0)
    s.box((2.5, .62, .50), (0, 0, .41), "sage", bevel=.03)
    s.box((2.56, .70, .08), (0, 0, .68), "steel", bevel=.015)
    s.box((.74, .66, .30), (.90, 0, .86), "sage", bevel=.05)
    s.box((.36, .50, .24), (-1.05, 0, .83), "sage", bevel=.04)
    s.cyl(.17, .10, (.48, 0, .86), "steel", axis="X", n=10, bevel=0)
    s.cyl(.05, 1.34, (-.20, 0, .86), "gunmetal", axis="X", n=8, bevel=0)
    s.box((.34, .78, .18), (-.25, 0, .77), "slate", bevel=0)
    for x in (-.25, .72):
        s.cyl(.11, .04, (x, -.40, .60), "cream", axis="Y", n=10, bevel=0)
    s.box((.50, .01, .22), (.90, -.335, .86), "cream", bevel=0)
    stripes(s, 2.5, (0, -.32, .24), 10)


@prop(ao=.7)
def press(s):
    """A power press, high enough to stand behind. Its mouth is at -y, the flywheel on its left."""
    s.box((1.9, 1.5, .30), (0, 0, .15), "charcoal", bevel=0)
    s.box((1.7, 1.2, .70), (0, 0, .62), "sage", bevel=.05)
    for k in (1, -1):
        s.box((.34, 1.2, 1.45), (.68 * k, 0, 1.65), "sage", bevel=.05)
    s.box((1.7, 1.3, .95), (0, 0, 2.80), "sage", bevel=.07)
    s.box((1.0, .50, .55), (0, -.15, 2.10), "steel", bevel=0)
    s.box((.90, .70, .12), (0, -.10, 1.03), "steel", bevel=0)
    s.box((1.0, .04, 1.3), (0, .45, 1.65), "cement", bevel=0)
    s.cyl(.62, .20, (1.02, .05, 2.75), "yellow", axis="X", n=16, bevel=0)
    s.cyl(.16, .28, (1.04, .05, 2.75), "charcoal", axis="X", n=8, bevel=0)
    s.box((.50, .30, .40), (-.30, .2, 3.42), "slate", bevel=0)
    s.box((.34, .02, .34), (-.45, -.66, 2.85), "cream", bevel=0)
    stripes(s, 1.7, (0, -.61, .90), 10)


@prop(ao=1.2)
def great_press(s):
    """The landmark at the end of the line: 7 m of cast iron, a white-hot block on its anvil. The mouth is at -y."""
    s.box((5.4, 2.8, .5), (0, 0, .25), "charcoal", bevel=.05)
    s.box((3.2, 2.2, .9), (0, 0, .95), "slate", bevel=.06)
    for k in (1, -1):
        s.slab([(-1.1, 0), (1.1, 0), (.95, 3.4), (.8, 5.2), (-.8, 5.2), (-.95, 3.4)], .9, (1.95 * k, 0, .5), "sage", bevel=.08)
        s.cyl(.20, 4.4, (1.28 * k, -.75, 3.2), "steel", n=10, bevel=0)
        s.box((.94, .04, .5), (1.95 * k, -1.08, 1.1), "yellow", r=(0, 0, 0), bevel=0)
        s.cyl(.32, .5, (1.95 * k, 0, 6.35), "cream", n=10, bevel=.03)
    s.box((5.2, 2.1, 1.3), (0, 0, 5.85), "sage", bevel=.12)
    s.box((5.3, .05, .26), (0, -1.06, 5.85), "cream", bevel=.01)
    s.box((2.1, 1.7, .9), (0, -.1, 3.55), "slate", bevel=.06)
    s.cyl(.55, 1.4, (0, 0, 4.6), "steel", n=14, bevel=0)
    s.cyl(1.05, .34, (0, -1.16, 5.85), "yellow", axis="Y", n=20, bevel=.03)
    s.cyl(.30, .44, (0, -1.18, 5.85), "charcoal", axis="Y", n=10, bevel=0)
    s.box((1.5, 1.0, .55), (0, -.35, 1.68), "heat", bevel=.06)
    stripes(s, 5.3, (0, -1.41, .32), 18, tall=.2)
    for i in range(4):
        s.box((.5, .3, .05), (-2.9, -.9 + i * .5, .7 + i * .5), "steel", bevel=0)


@prop(ao=.8)
def furnace(s):
    """Brick with iron bands and a mouth that glows; the flue goes up through the roof. The mouth is at -y."""
    s.box((3.0, 2.6, 3.0), (0, 0, 1.5), "brick", bevel=.06, shade=0)
    for z in (.25, 1.95, 2.85):
        s.box((3.1, 2.7, .16), (0, 0, z), "gunmetal", bevel=0)
    for x in (-1.46, 1.46):
        s.box((.16, 2.72, 3.0), (x, 0, 1.5), "gunmetal", bevel=.02)
    s.slab([(-.75, 0), (.75, 0), (.75, .55), (.45, .9), (-.45, .9), (-.75, .55)], .10, (0, -1.34, .80), "heat", axis="Y", bevel=0)
    s.box((1.9, .20, .16), (0, -1.40, .74), "steel", bevel=.02)
    s.box((1.7, .12, .60), (0, -1.40, 2.25), "slate", bevel=.03)
    s.box((2.2, 1.9, .5), (0, 0, 3.25), "cement", bevel=.05, taper=(.6, .6))
    s.cyl(.45, 7.5, (0, .1, 7.1), "rust", n=10, bevel=0)
    for z in (5, 7.5):
        s.cyl(.50, .14, (0, .1, z), "gunmetal", n=10, bevel=0)
    s.cyl(.16, 1.5, (1.75, -.6, .75), "yellow", n=8, bevel=.02)


@prop(ao=.5)
def conveyor(s):
    """Low cover, 4 m long: closed sides, a rubber belt, some castings that never arrived."""
    s.box((4.0, .82, .62), (0, 0, .50), "slate", bevel=.03)
    s.box((4.1, .90, .12), (0, 0, .82), "cream", bevel=.02)
    s.box((4.0, .66, .06), (0, 0, .88), "rubber", bevel=0)
    for x in (-1.7, -.55, .55, 1.7):
        s.box((.16, .88, .30), (x, 0, .15), "charcoal", bevel=0)
        s.box((.10, .90, .60), (x, 0, .50), "steel", bevel=0)
    for k in (1, -1):
        s.cyl(.12, .70, (2.0 * k, 0, .80), "steel", axis="Y", n=8, bevel=0)
    for x in (-1.35, -.4, .9):
        s.box((.40, .36, .14), (x, R(-.08, .08), .97), "steel", r=(0, R(-20, 20), 0), bevel=.03)


@prop(ao=.4)
def lockers(s):
    """Five lockers in a row, one still open with somebody's jacket in it."""
    s.box((2.4, .46, 1.85), (0, .02, 1.0), "slate", bevel=.015)
    s.box((2.4, .46, .10), (0, .02, .05), "charcoal", bevel=0)
    for i in range(5):
        x = -.96 + i * .48
        if i == 3:
            s.box((.42, .02, 1.74), (x, -.205, 1.0), "black", bevel=0)
            s.box((.30, .08, .80), (x, -.20, 1.2), "navy", bevel=.03)
            s.box((.02, .44, 1.74), (x + .22, -.43, 1.0), "steel", bevel=0)
            continue
        s.box((.44, .03, 1.76), (x, -.22, 1.0), ("tile", "tile", "steel")[i % 3], bevel=.01)
        s.box((.03, .03, .12), (x + .15, -.245, 1.05), "charcoal", bevel=0)
        for z in (1.56, 1.64, 1.72):
            s.box((.24, .01, .025), (x, -.238, z), "charcoal", bevel=0)


@prop(ao=.4)
def workbench(s):
    s.box((2.0, .74, .09), (0, 0, .90), "wood", bevel=.015)
    s.box((1.9, .60, .10), (0, 0, .25), "plank", bevel=0)
    s.box((1.92, .05, .70), (0, .28, .50), "plank", bevel=0)
    for x in (-.9, .9):
        s.box((.10, .62, .86), (x, 0, .43), "charcoal", bevel=0)
    s.box((.22, .30, .14), (.62, -.22, 1.01), "blue", bevel=.02)
    s.box((.20, .06, .12), (.62, -.40, 1.01), "steel", bevel=0)
    s.box((.48, .24, .22), (-.50, .05, 1.05), "red", bevel=.02, shade=2)
    s.cyl(.05, .11, (.1, .1, 1.0), "cream", n=8, bevel=0)


@prop(ao=.5)
def pipes(s):
    """Low cover: pipes on a rack, 3 m long, 1 m high."""
    for k in (1, -1):
        s.box((.12, 1.06, .10), (1.0 * k, 0, .05), "charcoal", bevel=0)
        for y in (-.52, .52):
            s.box((.10, .08, 1.0), (1.0 * k, y, .50), "yellow", bevel=.01)
    for row, n in enumerate((3, 2, 3, 2)):
        for i in range(n):
            x = R(-.10, .10)
            s.cyl(.145, 3.0, (x, (i - (n - 1) / 2) * .30, .25 + row * .225), ("rust", "steel", "cement")[(row + i) % 3], axis="X", n=8, bevel=0)
            for k in (1, -1):
                s.cyl(.10, .01, (x + 1.5 * k, (i - (n - 1) / 2) * .30, .25 + row * .225), "black", axis="X", n=8, bevel=0)


@prop(ao=.4)
def cable_drum(s):
    """A wooden drum on its rims, 1 m high."""
    for k in (1, -1):
        s.cyl(.50, .09, (.38 * k, 0, .50), "wood", axis="X", n=14, bevel=.015)
        s.cyl(.12, .02, (.435 * k, 0, .50), "charcoal", axis="X", n=8, bevel=0)
        s.box((.02, .9, .09), (.43 * k, 0, .50), "plank", r=(35, 0, 0), bevel=0)
    s.cyl(.38, .68, (0, 0, .50), "charcoal", axis="X", n=12, bevel=0)


@prop(ao=.3, floor=None)
def bridge_crane(s):
    """Spans the hall, its wheels at height 0. The hook hangs 4 m below."""
    for y in (-.7, .7):
        s.box((20.8, .36, .80), (0, y, .30), "yellow", bevel=.04)
        s.box((20.8, .42, .10), (0, y, .72), "cream", bevel=0)
    for k in (1, -1):
        s.box((.50, 2.6, .46), (10.25 * k, 0, .05), "charcoal", bevel=.04)
    s.box((1.7, 2.0, .70), (-2.4, 0, 1.05), "slate", bevel=.06)
    s.cyl(.32, 1.3, (-2.4, 0, 1.2), "steel", axis="X", n=10, bevel=0)
    for x in (-2.55, -2.25):
        s.cyl(.022, 3.6, (x, 0, -1.1), "charcoal", n=4, bevel=0)
    s.box((.50, .30, .56), (-2.4, 0, -3.1), "yellow", bevel=.05)
    s.box((.52, .32, .10), (-2.4, 0, -3.1), "charcoal", bevel=0)
    s.loft(
        [((-2.4, 0, -3.3), .05, .05), ((-2.4, 0, -3.6), .06, .06), ((-2.18, 0, -3.85), .07, .07), ((-2.42, 0, -4.05), .07, .07), ((-2.66, 0, -3.85), .03, .03)],
        "steel",
        n=6,
        front=(0, 1, 0),
    )
    s.box((1.7, 1.3, 1.5), (7.6, 1.6, -.70), "cream", bevel=.05)
    s.box((1.74, 1.0, .66), (7.6, 1.6, -.45), "glass", bevel=0)
    s.box((1.3, 1.34, .66), (7.6, 1.6, -.45), "glass", bevel=0)


@prop(ao=.2, floor=None)
def hall_lamp(s):
    """An enamel lamp on its cable; the origin is where it hangs."""
    s.cyl(.012, 2.2, (0, 0, -1.1), "charcoal", n=4, bevel=0)
    s.lathe([(.05, -2.2), (.09, -2.32), (.12, -2.4), (.38, -2.62), (.40, -2.66)], col="green", n=12)
    s.cyl(.33, .02, (0, 0, -2.67), "lamp", n=12, bevel=0)


@prop(ao=.1, floor=None)
def alarm_lamp(s):
    """A red warning light under its tin shade; the origin is where it hangs."""
    s.cyl(.012, 2.2, (0, 0, -1.1), "charcoal", n=4, bevel=0)
    s.lathe([(.05, -2.2), (.22, -2.26), (.24, -2.32)], col="yellow", n=12)
    s.lathe([(.17, -2.32), (.19, -2.40), (.17, -2.56), (.10, -2.64), (.01, -2.67)], col="red", n=12)


@prop(ao=.2)
def light_post(s):
    """One end of a light barrier; its lens looks towards -y, 0.92 m above the floor."""
    s.box((.26, .26, .03), (0, 0, .015), "charcoal", bevel=0)
    for i in range(4):
        s.cyl(.034, .19, (0, 0, .125 + i * .19), "yellow" if i % 2 else "charcoal", n=8, bevel=0)
    s.box((.13, .15, .24), (0, 0, .90), "yellow", bevel=.015)
    s.box((.10, .02, .19), (0, -.08, .90), "charcoal", bevel=0)
    s.cyl(.033, .02, (0, -.095, .92), "redlens", axis="Y", n=10, bevel=0)
    s.box((.15, .17, .02), (0, 0, 1.03), "charcoal", bevel=0)


@prop(ao=.1, floor=None)
def chain_hook(s):
    """A chain with a hook; the origin is where it hangs."""
    for i in range(17):
        s.box((.075 if i % 2 else .028, .028 if i % 2 else .075, .17), (0, 0, -.1 - i * .15), "gunmetal", bevel=0)
    s.loft(
        [((0, 0, -2.65), .03, .03), ((.12, 0, -2.82), .04, .04), ((0, 0, -2.98), .04, .04), ((-.13, 0, -2.86), .02, .02)], "yellow", n=5, front=(0, 1, 0)
    )


@prop(ao=.4, floor=None)
def catwalk(s):
    """6 m of steel deck along a wall, which is at +y; the origin lies on the deck's level."""
    s.box((6.0, 1.3, .08), (0, 0, -.04), "slate", bevel=0)
    s.box((6.0, .05, .22), (0, -.66, -.06), "yellow", bevel=0)
    for z in (.52, 1.0):
        s.box((6.0, .045, .045), (0, -.64, z), "yellow", bevel=0)
    for i in range(4):
        s.box((.05, .05, 1.0), (-2.97 + i * 1.98, -.64, .5), "yellow", bevel=0)
    for x in (-2.9, 2.9):
        s.box((.08, 1.65, .10), (x, .02, -.58), "gunmetal", r=(40, 0, 0), bevel=0)


@prop(ao=.4)
def steel_stairs(s):
    """Up to a catwalk at 3.6 m, rising towards +x."""
    for y in (-.5, .5):
        s.box((5.3, .05, .24), (0, y, 1.75), "slate", r=(0, 0, -43.5), bevel=0)
        s.box((5.2, .045, .045), (0, y, 2.75), "yellow", r=(0, 0, -43.5), bevel=0)
        for i in range(4):
            x = -1.75 + i * 1.17
            s.box((.045, .045, 1.0), (x, y, 2.25 + x * .95), "yellow", bevel=0)
    for i in range(13):
        s.box((.26, 1.0, .04), (-1.82 + i * .3, 0, .14 + i * .285), "steel", bevel=0)


@prop(ao=.3)
def gear(s):
    """A big cogwheel leaning on something, 1.5 m across."""
    s.cyl(.62, .16, (0, 0, .75), "steel", axis="Y", n=18, bevel=.02)
    s.cyl(.50, .18, (0, 0, .75), "gunmetal", axis="Y", n=14, bevel=0)
    s.cyl(.17, .26, (0, 0, .75), "steel", axis="Y", n=10, bevel=.01)
    for i in range(14):
        a = i * math.tau / 14
        s.box((.15, .15, .17), (.67 * math.cos(a), 0, .75 + .67 * math.sin(a)), "steel", r=(0, 0, -math.degrees(a)), bevel=0)
    for i in range(5):
        s.box((.10, .20, .34), (.32 * math.sin(i * math.tau / 5), 0, .75 + .32 * math.cos(i * math.tau / 5)), "steel", r=(0, 0, i * 72), bevel=0)


@prop(ao=.3)
def hot_billets(s):
    """Steel blocks on a trolley, still glowing."""
    s.box((1.7, .9, .12), (0, 0, .36), "gunmetal", bevel=.02)
    for x in (-.6, .6):
        for y in (-.42, .42):
            s.cyl(.15, .08, (x, y, .15), "charcoal", axis="Y", n=8, bevel=0)
    for i, (x, y, z) in enumerate(((-.45, 0, .54), (.05, 0, .54), (.52, 0, .54), (-.2, 0, .80), (.3, 0, .80))):
        s.box((.40, .74, .24), (x, y, z), "heat" if i != 2 else "maroon", r=(0, R(-4, 4), 0), bevel=.03)


@prop(ao=.4)
def glass_screen(s):
    """Between two workshops: sheet metal to the hip, three panes above. Cover until somebody shoots."""
    s.box((3.2, .16, .92), (0, 0, .46), "sage", bevel=.02)
    s.box((3.28, .24, .08), (0, 0, .95), "cream", bevel=.015)
    for x in (-1.6, -.535, .535, 1.6):
        s.box((.09, .10, 2.3), (x, 0, 1.15), "slate", bevel=0)
    s.box((3.3, .12, .10), (0, 0, 2.3), "slate", bevel=0)
    stripes(s, 3.1, (0, -.085, .12), 10)
    stripes(s, 3.1, (0, .085, .12), 10)


@prop(ao=0, floor=None)
def screen_pane(s):
    """One cannot see glass, only what shines on it, and the paper strips that should hold it together."""
    for k in (1, -1):
        s.box((.05, .008, 1.5), (0, 0, 0), "cream", r=(0, 0, 39 * k), bevel=0)
    for x, wide in ((-.22, .10), (-.06, .04)):
        s.box((wide, .004, .8), (x, .004, .10), "tile", r=(0, 0, 24), bevel=0)


@prop(ao=0, floor=None)
def pane_piece(s):
    s.slab([(-.15, -.12), (.17, -.05), (.05, .20)], .012, axis="Y", col="tile", bevel=0)


@prop(ao=.5)
def dock(s):
    """A loading dock, 0.8 m high and 5 m long, with steps at its left end."""
    s.box((5.0, 2.4, .72), (0, 0, .36), "cement", bevel=.02)
    s.box((5.1, 2.5, .10), (0, 0, .75), "concrete", bevel=.02)
    stripes(s, 5.0, (0, -1.255, .75), 18, tall=.1)
    for i in range(2):
        s.box((.6, 1.4, .27 * (2 - i)), (2.85 + i * .6, 0, .135 * (2 - i)), "cement", bevel=.015)
    for x in (-1.5, 0, 1.5):
        s.box((.34, .10, .40), (x, -1.22, .42), "rubber", bevel=.02)
