"""Things that come to the player, each told by its sound: tags, cartridges, a tin, a bottle, iron, tools."""
from dsp import *
from sfx import *


def clinks(r, d, hits, f, g=1.0):
    """Small pieces of metal that fall against each other. hits: [(time, strength)]"""
    y = np.zeros(n(d))
    for at, v in hits:
        k = f * r.uniform(.86, 1.16)
        body = modal(r, .2, [(k, .03, 1), (k * 1.51, .022, .8), (k * 2.37, .012, .5), (k * 3.1, .007, .3)], .01)
        add(y, body, max(0, at + r.normal(0, .004)), v * g)
    return y


@sound("find_tags", 2, -21)
def _(r):
    """Two thin plates on a chain."""
    y = clinks(r, .6, [(.01, 1), (.055, .5), (.13, .8), (.17, .3)], 4300)
    for i in range(22):  # the chain runs after them
        add(y, modal(r, .04, [(r.uniform(6000, 9500), .004, 1)], 0), .05 + .013 * i, .3 * np.exp(-i / 12))
    return room(r, y, .15, .4)


@sound("find_bullets", 2, -20)
def _(r):
    """A carton, and what rattles in it."""
    y = np.zeros(n(.7))
    add(y, norm(bp(white(r, .2), 140, 1100, 1)) * decay(.2, .022, .001), 0, 1)
    add(y, norm(clinks(r, .5, [(abs(r.normal(.05, .05)), r.uniform(.3, 1)) for _ in range(22)], 2500)), .008, .8)
    add(y, norm(clinks(r, .4, [(abs(r.normal(.04, .03)), r.uniform(.2, .7)) for _ in range(9)], 2700)), .16, .4)
    return room(r, y, .1, .3)


@sound("find_food", 2, -20)
def _(r):
    """A full tin is set down, twice it rocks."""
    y = np.zeros(n(.6))
    k = r.uniform(.94, 1.06)
    for at, g in ((0, 1), (.11, .5), (.19, .25)):
        tin = modal(r, .2, [(f * k, .035 * (520 / f) ** .6, 1) for f in (520, 790, 1240, 1870)], .01)
        add(y, norm(tin) + .5 * norm(bp(white(r, .2), 200, 2500, 1)) * decay(.2, .008), at, g)
    return room(r, y, .12, .35)


@sound("find_water", 2, -20)
def _(r):
    """A bottle that is half full: it swings back and forth in there."""
    y = np.zeros(n(.8))
    add(y, norm(modal(r, .2, [(940, .02, 1), (1630, .014, .6)], .02)), 0, .6)
    for at, g in ((.03, 1), (.21, .7), (.36, .4)):
        for _ in range(9):
            d = r.uniform(.03, .06)
            f = r.uniform(420, 1100)
            drop = tone(np.linspace(f, f * 1.7, n(d)), d) * np.hanning(n(d))
            add(y, drop, at + abs(r.normal(0, .04)), g * r.uniform(.2, .6))
        add(y, norm(bp(white(r, .16), 500, 2600, 1)) * np.hanning(n(.16)), at, g * .3)
    return room(r, y, .1, .3)


@sound("find_first_aid", 2, -20)
def _(r):
    """A canvas bag is thrown down, its zip runs."""
    y = np.zeros(n(.7))
    add(y, norm(lp(white(r, .2), 650)) * decay(.2, .035, .003), 0, 1)
    add(y, norm(bp(white(r, .2), 700, 4000, 1)) * decay(.2, .03, .004), .01, .4)
    d = .24
    teeth = .5 + .5 * signal.sawtooth(2 * np.pi * np.cumsum(curve(d, [(0, 70), (d, 190)])) / SR)
    add(y, norm(bp(white(r, d), 1800, 7500)) * teeth**3 * curve(d, [(0, 0), (.04, .7), (.2, 1), (d, 0)]), .13, .8)
    return room(r, y, .1, .3)


@sound("find_grenade", 2, -19)
def _(r):
    """Heavy iron in the hand; the lever gives a little."""
    y = np.zeros(n(.6))
    k = r.uniform(.94, 1.06)
    iron = modal(r, .3, [(f * k, .05 * (310 / f) ** .5, 1) for f in (310, 690, 1180, 2050)], .01)
    add(y, norm(iron) + .8 * sweep(.3, 150, 75, .02) * decay(.3, .035, .001), 0, 1)
    add(y, norm(clinks(r, .3, [(.0, 1), (.05, .4)], 3300)), .11, .35)
    return room(r, sat(norm(y), 1.2), .12, .35)


@sound("find_tools", 1, -20)
def _(r):
    """Spanners, rolled up in a cloth."""
    y = np.zeros(n(.7))
    add(y, norm(lp(white(r, .2), 800)) * decay(.2, .03, .003), 0, .7)
    hits = [(.01, 1), (.06, .6), (.12, .9), (.19, .35), (.23, .5)]
    add(y, norm(clinks(r, .5, hits, 1450)), .004, .9)
    return room(r, y, .12, .35)
