"""The guns that the player can own. All carry a strip of his orange tape."""
import guns


def pistol():
    def tape(s):
        s.box((.0375, .050, .020), (0, .030, -.058), "tape", r=(-14, 0, 0), bevel=.003)

    return guns.pistol(tape)


def rifle():
    def tape(s):
        s.box((.0640, .036, .0655), (0, -.235, .050), "tape", bevel=.003)  # over the slots
        s.box((.0425, .030, .078), (0, .215, .030), "tape", r=(4, 0, 0), bevel=.004)

    return guns.rifle(tape)


def sniper():
    def tape(s):
        s.box((.0540, .044, .066), (0, -.405, .030), "tape", r=(4, 0, 0), bevel=.004)
        s.box((.0445, .030, .100), (0, .240, .030), "tape", bevel=.006)

    return guns.sniper(tape, "moss")


ALL = dict(own_pistol=pistol, own_rifle=rifle, own_sniper=sniper)
