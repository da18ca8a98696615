"""What stands about in the street: wrecks, barricades, trees, things that people left behind. Rules as in props.py."""
import math, random
from props import prop, wheel, R


@prop(ao=.5)
def car(s, c="bone"):
    """A small car with a flat tyre. Front at -y."""
    s.slab(
        [(2.05, .34), (2.10, .62), (2.02, .84), (.95, .90), (-1.00, .90), (-1.95, .80), (-2.10, .62), (-2.05, .34)],
        1.70,
        col=c,
        bevel=.05,
    )
    s.slab([(1.55, .88), (1.10, 1.34), (.95, 1.40), (-.20, 1.40), (-.38, 1.35), (-.98, .88)], 1.46, col=c, bevel=.05)
    s.slab([(1.38, .92), (1.02, 1.31), (-.28, 1.31), (-.80, .92)], 1.49, col="glass", bevel=.01)
    s.box((1.24, .04, .56), (0, -.72, 1.13), "glass", r=(-50, 0, 0), bevel=.01)
    s.box((1.24, .04, .50), (0, 1.36, 1.13), "glass", r=(46, 0, 0), bevel=.01)
    for k in (1, -1):
        s.box((.04, .08, .46), (.745 * k, .32, 1.12), c, bevel=0)
        s.box((.34, .06, .15), (.58 * k, -2.07, .66), "cream", bevel=.02)
        s.box((.28, .05, .13), (.62 * k, 2.08, .68), "red", bevel=.02)
        s.box((.12, .08, .11), (.90 * k, -.62, .98), "charcoal", bevel=.02)
        s.box((.012, .015, .44), (.855 * k, .30, .64), "black", bevel=0)
        s.box((.012, .015, .44), (.855 * k, -.72, .64), "black", bevel=0)
        wheel(s, .78 * k, -1.30, .32)
        wheel(s, .78 * k, 1.28, .32)
    s.box((1.66, .16, .16), (0, -2.10, .42), "charcoal", bevel=.04)
    s.box((1.66, .16, .16), (0, 2.10, .42), "charcoal", bevel=.04)


@prop(ao=.6)
def bus(s):
    """The landmark at a street's end: a yellow bus, standing across. Front at -y."""
    c = "yellow"
    s.box((2.4, 8.6, 1.0), (0, 0, .87), c, bevel=.08)
    s.box((2.43, 8.62, .20), (0, 0, .66), "cream", bevel=.02)
    s.box((2.4, 8.6, .30), (0, 0, 2.64), c, bevel=.10)
    s.box((2.2, 8.3, .08), (0, 0, 1.34), "black", bevel=0)
    for i in range(8):
        for k in (1, -1):
            s.box((.10, .14, 1.2), (1.14 * k, -4.2 + 1.2 * i, 1.92), c, bevel=.01)
    for i in range(7):
        for k in (1, -1):
            if (i + k * 3) % 3:  # the others are broken
                s.box((.03, 1.06, 1.1), (1.10 * k, -3.6 + 1.2 * i, 1.92), "glass", bevel=0)
            if i % 2:
                s.box((.42, .40, .55), (.62 * k, -3.6 + 1.2 * i, 1.62), "maroon", bevel=.04)
    s.box((2.1, .05, 1.05), (0, -4.22, 1.92), "glass", bevel=0)
    s.box((2.1, .05, 1.05), (0, 4.22, 1.92), "glass", bevel=0)
    s.box((1.5, .06, .24), (0, -4.30, 2.62), "black", bevel=.02)
    for k in (1, -1):
        s.box((.30, .06, .18), (.85 * k, -4.31, .95), "cream", bevel=.03)
        s.box((.18, .05, .28), (.98 * k, 4.31, 1.0), "red", bevel=.02)
        wheel(s, 1.04 * k, -2.6, .48)
        wheel(s, 1.04 * k, 2.6, .48)
    s.box((2.42, .18, .22), (0, -4.32, .48), "charcoal", bevel=.04)


@prop()
def hedgehog(s):
    """Three rusty beams against tanks: cover that one can see through."""
    for yaw in (15, 135, 255):

        def beam():
            for x in (-.07, .07):
                s.box((.025, .17, 1.95), (x, 0, 0), "plank", bevel=.004, shade=2)
            s.box((.13, .03, 1.95), (0, 0, 0), "plank", bevel=0, shade=3)

        s.at((0, 0, .64), (50, yaw, 0), beam)


@prop(ao=.1, floor=None)
def cone(s):
    """Hollow: the door that he kicks in throws some over, and one looks into them. No triangle more, or simple machines
    would draw a lighter one."""
    edge, wide, hole = (side * 2 ** .5 for side in (.18, .14, .095))
    # Rubber above, orange below: lying on its side, a black foot would look like a hole in the ground.
    foot = [(wide, 0, "orange"), (edge, 0, "rubber"), (edge, .028), (edge - .012, .036), (hole, .036, "orange"), (wide, 0)]
    s.lathe(foot, n=4, cap=(0, 0))
    outside = [(.135, .03), (.10, .21, "white"), (.067, .37, "red"), (.025, .56, "orange")]
    s.lathe(outside + [(.13, .03)], col="red", n=10, cap=(0, 0))


@prop(ao=.3)
def bare_tree(s):
    """No leaf left; its branches draw the evening sky."""

    def branch(p, d, length, r, level):
        e = tuple(p[i] + d[i] * length for i in range(3))
        s.loft([(p, r, r), (e, r * .68, r * .68)], "plank", n=6 if level > 2 else 4, shade=2, cap=(0, level == 0))
        for _ in range(3 if level > 1 else 2):
            if level:
                n = [d[0] + R(-.75, .75), d[1] + R(-.75, .75), d[2] + R(-.05, .5)]
                size = math.sqrt(sum(x * x for x in n))
                branch(e, [x / size for x in n], length * R(.58, .8), r * .62, level - 1)

    branch((0, 0, 0), (.05, 0, 1), 2.1, .15, 4)


@prop()
def slab_broken(s):
    """A piece of a floor that came down, its iron rods bent."""
    s.slab([(-1.2, -.8), (.9, -.85), (1.25, -.2), (1.0, .75), (-.3, .9), (-1.15, .6)], .22, (0, 0, .11), "concrete", axis="Z", bevel=.03)
    for i in range(4):
        y = -.55 + i * .33
        s.loft([((1.0, y, .11), .016, .016), ((1.5, y + R(-.1, .1), .16), .016, .016), ((1.85, y, R(.1, .5)), .014, .014)], "rust", n=4)


@prop()
def chair(s):
    """Somebody sat here in the evening sun."""
    for x in (-.19, .19):
        s.box((.035, .035, .45), (x, -.19, .225), "teal", bevel=.006)
        s.box((.035, .035, .90), (x, .19, .45), "teal", bevel=.006, r=(-4, 0, 0))
    s.box((.44, .44, .035), (0, 0, .46), "wood", bevel=.01)
    for z in (.66, .82):
        s.box((.40, .025, .09), (0, .215, z), "wood", bevel=.008)


@prop()
def bicycle(s):
    """Leans on a wall; wheels along y."""
    for y in (-.52, .52):
        for i in range(16):
            a, b = i * math.pi / 8, (i + 1) * math.pi / 8
            p = lambda t: (0, y + .32 * math.cos(t), .34 + .32 * math.sin(t))
            s.loft([(p(a), .018, .018), (p(b), .018, .018)], "rubber", n=4, front=(1, 0, 0), cap=(0, 0))
        for i in range(4):
            s.box((.006, .006, .62), (0, y, .34), "steel", r=(i * 45, 0, 0), bevel=0)
    tube = lambda a, b, c="red", r=.018: s.loft([(a, r, r), (b, r, r)], c, n=5, front=(1, 0, 0))
    tube((0, .52, .34), (0, .06, .32))
    tube((0, .06, .32), (0, .20, .84))
    tube((0, .20, .76), (0, -.34, .80))
    tube((0, .06, .32), (0, -.34, .74))
    tube((0, .52, .34), (0, .18, .74))
    tube((0, -.52, .34), (0, -.36, .95))
    tube((-.26, -.33, .97), (.26, -.33, .97), "charcoal")
    s.box((.14, .26, .05), (0, .22, .89), "charcoal", bevel=.02)
    s.cyl(.09, .03, (0, .06, .32), "steel", axis="X", n=10)


@prop()
def rubble_heap(s):
    """What is left of a wall: stones and bricks on a heap, low enough to look over."""
    for i in range(34):
        a, r = R(0, 6.28), abs(R(-1, 1)) ** .8 * 1.25
        h = max(0, .42 * (1 - r / 1.25)) + .04
        size = R(.14, .42) * (1.2 - r * .4)
        c = random.choice(("concrete", "concrete", "cement", "brick", "mortar"))
        if c == "brick":
            s.box((.24, .12, .10), (r * math.cos(a) * 1.3, r * math.sin(a), h), c, r=(R(-40, 40), R(0, 360), R(-40, 40)), bevel=.008, shade=2)
        else:
            s.box((size, size * R(.6, 1), size * R(.5, .8)), (r * math.cos(a) * 1.3, r * math.sin(a), h), c, r=(R(-30, 30), R(0, 360), R(-30, 30)), bevel=.02, taper=(R(.6, .9), R(.6, .9)))
