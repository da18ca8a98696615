"""python3 art/item_pictures.py   rebuilds content/ui/*_pictures.yaml from content/models/*.glb; art/build.py does it, too.

The pictures on cards are drawn after the models that he holds and finds: same outline, same colours. Needs numpy."""
import glob, json, math, os, struct
import numpy as np
import palette

HERE = os.path.dirname(os.path.abspath(__file__))
MODELS = os.path.join(HERE, "..", "content", "models")
PICTURES = os.path.join(HERE, "..", "content", "ui")
FINE = 10  # samples a unit of the grid
STEP = .03  # of its length: so far behind its neighbour another part begins
SUN = np.array((-.45, .80, .42))  # from the upper left, before the thing
SUN /= np.linalg.norm(SUN)

# picture: model, and how it is turned to the eye: yaw, pitch, roll. Guns point to the right; own_rifle is "rifle".
SIDE, CORNER = (90, 0, 0), (-26, 16, 0)
GUNS = {file[4:-4]: (file[:-4], SIDE) for file in sorted(glob.glob("own_*.glb", root_dir=MODELS))}
THINGS = dict(
    can=("find_food", CORNER),
    bottle=("find_water", CORNER),
    medkit=("find_first_aid", CORNER),
    grenade=("grenade", CORNER),
    heavy_grenade=("grenade_russian", CORNER),
    stick_grenade=("grenade_german", (0, 0, -62)),
    bullets=("find_bullets", CORNER),
    tools=("find_upgrade", CORNER),
    money=("find_money", (-26, 34, 0)),
    tag=("find_tag", (-14, 8, 0)),
    key=("find_key", (0, 72, -62)),
)
CHESTS = dict(
    field=("chest_field", (0, 14, 0)),
    supply=("chest_supply", (0, 14, 0)),
    armoury=("chest_armoury", (0, 14, 0)),
    command=("chest_command", (0, 14, 0)),
    vault=("chest_vault", (0, 14, 0)),
)

# What a colour is where the picture is bone or slate, as in a fight or while a thing is locked.
DARK = "charcoal black rubber soot".split()
LIGHT = "white cream bone steel yellow lensblue lamp".split()


def turned(yaw, pitch, roll):
    y, p, r = (math.radians(a) for a in (yaw, pitch, roll))
    Y = np.array(((math.cos(y), 0, math.sin(y)), (0, 1, 0), (-math.sin(y), 0, math.cos(y))))
    P = np.array(((1, 0, 0), (0, math.cos(p), -math.sin(p)), (0, math.sin(p), math.cos(p))))
    R = np.array(((math.cos(r), -math.sin(r), 0), (math.sin(r), math.cos(r), 0), (0, 0, 1)))
    return R @ P @ Y


def triangles(name):
    """Corners, normals and palette column of a model's triangles; y up, its front to -z."""
    data = open(os.path.join(MODELS, name + ".glb"), "rb").read()
    size = struct.unpack_from("<I", data, 12)[0]
    tree, blob = json.loads(data[20 : 20 + size]), data[28 + size :]

    def read(accessor):
        a = tree["accessors"][accessor]
        view = tree["bufferViews"][a["bufferView"]]
        kind = {5126: "<f4", 5123: "<u2", 5125: "<u4", 5121: "u1"}[a["componentType"]]
        wide = {"SCALAR": 1, "VEC2": 2, "VEC3": 3, "VEC4": 4}[a["type"]]
        start = view.get("byteOffset", 0) + a.get("byteOffset", 0)
        return np.frombuffer(blob, kind, a["count"] * wide, start).reshape(-1, wide)

    found = []

    def walk(node, above):
        n = tree["nodes"][node]
        M = np.eye(4)
        x, y, z, w = n.get("rotation", (0, 0, 0, 1))
        M[:3, :3] = np.array(
            (
                (1 - 2 * (y * y + z * z), 2 * (x * y - z * w), 2 * (x * z + y * w)),
                (2 * (x * y + z * w), 1 - 2 * (x * x + z * z), 2 * (y * z - x * w)),
                (2 * (x * z - y * w), 2 * (y * z + x * w), 1 - 2 * (x * x + y * y)),
            )
        ) * np.array(n.get("scale", (1, 1, 1)))
        M[:3, 3] = n.get("translation", (0, 0, 0))
        M = above @ M
        if "mesh" in n:
            for part in tree["meshes"][n["mesh"]]["primitives"]:
                at = part["attributes"]
                i = read(part["indices"]).ravel().reshape(-1, 3).astype(int)
                points = read(at["POSITION"]) @ M[:3, :3].T + M[:3, 3]
                normals = read(at["NORMAL"]) @ M[:3, :3].T
                column = (read(at["TEXCOORD_0"])[:, 0] * palette.W).astype(int)
                found.append((points[i], normals[i], column[i[:, 0]]))
        for child in n.get("children", ()):
            walk(child, M)

    for root in tree["scenes"][0]["nodes"]:
        walk(root, np.eye(4))
    return [np.concatenate(part) for part in zip(*found)]


def seen(name, turn, grid):
    """What the eye sees of a model: palette columns (-1: nothing) and the light that falls on it."""
    points, normals, column = triangles(name)
    M = turned(*turn)
    points, normals = points @ M.T, normals @ M.T
    low, high = points.reshape(-1, 3).min(0), points.reshape(-1, 3).max(0)
    scale = min((grid[0] - 6) / (high - low)[0], (grid[1] - 6) / (high - low)[1]) * FINE
    middle = (low + high) / 2
    wide, tall = grid[0] * FINE, grid[1] * FINE
    x = (points[..., 0] - middle[0]) * scale + wide / 2
    y = tall / 2 - (points[..., 1] - middle[1]) * scale
    z = points[..., 2]
    depth = np.full((tall, wide), -1e9)
    colour = np.full((tall, wide), -1)
    light = np.zeros((tall, wide))
    for X, Y, Z, N, c in zip(x, y, z, normals, column):
        area = (X[1] - X[0]) * (Y[2] - Y[0]) - (X[2] - X[0]) * (Y[1] - Y[0])
        if abs(area) < 1e-6:
            continue
        left, right = max(0, int(X.min())), min(wide, int(X.max()) + 2)
        top, bottom = max(0, int(Y.min())), min(tall, int(Y.max()) + 2)
        px, py = np.meshgrid(np.arange(left, right) + .5, np.arange(top, bottom) + .5)
        b = ((px - X[0]) * (Y[2] - Y[0]) - (X[2] - X[0]) * (py - Y[0])) / area
        c2 = ((X[1] - X[0]) * (py - Y[0]) - (px - X[0]) * (Y[1] - Y[0])) / area
        a = 1 - b - c2
        d = a * Z[0] + b * Z[1] + c2 * Z[2]
        box = np.s_[top:bottom, left:right]
        nearer = (a >= -1e-6) & (b >= -1e-6) & (c2 >= -1e-6) & (d > depth[box])
        depth[box][nearer] = d[nearer]
        colour[box][nearer] = c
        light[box][nearer] = (a * (N[0] @ SUN) + b * (N[1] @ SUN) + c2 * (N[2] @ SUN))[nearer]
    return colour, light, depth / (high - low).max()


def grown(mask, by):
    """By so many samples to all sides; less than 0 shrinks."""
    if by < 0:
        return ~grown(~mask, -by)
    result = mask.copy()
    for dy in range(-by, by + 1):
        reach = int(math.sqrt(by * by - dy * dy))
        row = np.roll(mask, dy, 0)
        total = np.cumsum(np.pad(row, ((0, 0), (reach + 1, reach))), 1)
        result |= total[:, 2 * reach + 1 :] - total[:, : -2 * reach - 1] > 0
    return result


def clean(mask, by):
    """Without slivers."""
    return grown(grown(mask, -by), by) & mask


def outlines(mask):
    """Its edges as closed loops, solid to one side."""
    m = np.pad(mask, 1).astype(np.int8)
    follows = {}
    right = np.argwhere(np.diff(m, axis=0) != 0)
    for r, c in right:
        a, b = ((c, r + 1), (c + 1, r + 1)) if m[r + 1, c] else ((c + 1, r + 1), (c, r + 1))
        follows.setdefault(a, []).append(b)
    for r, c in np.argwhere(np.diff(m, axis=1) != 0):
        a, b = ((c + 1, r + 1), (c + 1, r)) if m[r, c + 1] else ((c + 1, r), (c + 1, r + 1))
        follows.setdefault(a, []).append(b)
    loops = []
    while follows:
        start = at = next(iter(follows))
        loop = []
        while True:
            ways = follows[at]
            way = ways.pop()
            if not ways:
                del follows[at]
            loop.append(at)
            at = way
            if at == start:
                break
        loops.append(np.array(loop, float) - 1)
    return loops


def straight(points, off):
    """Fewer points, none further off than that."""
    if len(points) < 3:
        return points
    a, b = points[0], points[-1]
    way = b - a
    length = np.hypot(*way)
    away = points - a
    far = np.abs(away[:, 0] * way[1] - away[:, 1] * way[0]) / length if length > 1e-9 else np.hypot(*away.T)
    i = int(far.argmax())
    if far[i] <= off:
        return np.array((a, b))
    return np.concatenate((straight(points[: i + 1], off)[:-1], straight(points[i:], off)))


def drawn(mask, off=1.8, least=2):
    """As text on the grid."""
    parts = []
    for loop in outlines(mask):
        x, y = loop.T
        if abs(np.dot(x, np.roll(y, 1)) - np.dot(y, np.roll(x, 1))) / 2 < least * FINE * FINE:
            continue
        # The middles of the steps' sides lie on the line that they stand for.
        loop = (loop + np.roll(loop, -1, 0)) / 2
        first = int(np.hypot(*(loop - loop.mean(0)).T).argmax())
        loop = np.roll(loop, -first, 0)
        half = int(np.hypot(*(loop - loop[0]).T).argmax())
        if half == 0:
            continue
        loop = np.concatenate((straight(loop[: half + 1], off)[:-1], straight(np.concatenate((loop[half:], loop[:1])), off)[:-1]))
        if len(loop) > 2:
            parts.append("M" + " ".join(f"{v / FINE:.1f}".removesuffix(".0") for v in loop.ravel()) + " Z")
    return "F " + " ".join(parts) if parts else ""


def part(name):
    return "tape" if name == "tape" else "dark" if name in DARK else "light" if name in LIGHT else "body"


def picture(name, turn, grid):
    colour, light, depth = seen(name, turn, grid)
    solid = colour >= 0
    # Where one part stands before another of the same colour.
    steps = np.zeros_like(solid)
    for axis in (0, 1):
        steps |= (np.roll(depth, 1, axis) - depth > STEP) & (np.roll(colour, 1, axis) == colour) & solid
        steps |= (np.roll(depth, -1, axis) - depth > STEP) & (np.roll(colour, -1, axis) == colour) & solid
    yield "edge", drawn(grown(solid, int(.9 * FINE)))
    ids, counts = np.unique(colour[solid], return_counts=True)
    for i in ids[np.argsort(-counts)]:
        kind = palette.NAMES[i]
        text = drawn(clean(colour == i, 2))
        if text:
            yield (part(kind) if kind == "tape" else f"{part(kind)} {palette.C[kind][0]}"), text
    text = drawn(grown(steps, 3), least=2)
    if text:
        yield "holes 11131d", text
    for kind, mask in (("shade", light < .12), ("shine", light > .80)):
        text = drawn(clean(mask & solid, 2))
        if text:
            yield kind, text


def write(file, grid, things):
    with open(os.path.join(PICTURES, file), "w") as out:
        out.write(f"icons: [{grid[0]}, {grid[1]}]\n# Drawn after the models by art/item_pictures.py: change them there. Back to front, each part with its own colour.\n")
        for name, (model, turn) in things.items():
            out.write(f"\n{name}:\n")
            for layer, text in picture(model, turn, grid):
                out.write(f"  {layer}: {text}\n")


def build(want=lambda model: True):
    """Those sheets on which one of these models is seen."""
    for file, grid, things in (
        ("item_pictures.yaml", (240, 92), GUNS),
        ("thing_pictures.yaml", (108, 80), THINGS),
        ("chest_pictures.yaml", (96, 72), CHESTS),
    ):
        if any(want(model) for model, turn in things.values()):
            write(file, grid, things)


if __name__ == "__main__":
    build()
