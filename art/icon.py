"""python3 art/icon.py   rebuilds src/Desktop/icon.png, .ico and .icns: the sun sinks behind a line, in a tag of the game's.

Also readable at 16 pixels: four colours, nothing thinner than a twentieth."""
import os, struct, zlib

SIZE, FINE = 256, 4
OUT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "src", "Desktop", "icon")
INK, BONE, FLARE, VIOLET = (17, 19, 29), (244, 236, 221), (255, 106, 43), (74, 60, 110)
HORIZON, SUN, CUT = 0.64, 0.29, 0.2


def mix(a, b, share):
    share = min(1, max(0, share))
    return tuple(p + (q - p) * share for p, q in zip(a, b))


def colour(x, y):
    """0..1 from the top left; none outside the tag, whose corners are cut top left and bottom right."""
    if x + y < CUT or x + y > 2 - CUT:
        return None
    away = ((x - 0.5) ** 2 + (y - HORIZON) ** 2) ** 0.5
    if y > HORIZON:
        # The sun's light lies on the ground in strips that get shorter.
        strip = (y - HORIZON - 0.055) / 0.095
        lit = 0 <= strip < 3 and strip % 1 < 0.5 and abs(x - 0.5) < SUN * (0.8 - 0.25 * int(strip))
        return FLARE if lit else INK
    if away < SUN:
        # Cut as the sight of a gun is.
        return INK if abs(x - 0.5) < 0.025 and away > SUN * 0.42 else BONE
    return mix(FLARE, VIOLET, (away - SUN) / 0.45)


def pixel(column, row):
    found = []
    for i in range(FINE * FINE):
        at = colour((column + (i % FINE + 0.5) / FINE) / SIZE, (row + (i // FINE + 0.5) / FINE) / SIZE)
        if at:
            found.append(at)
    if not found:
        return bytes(4)
    return bytes(round(sum(part) / len(found)) for part in zip(*found)) + bytes(
        (round(255 * len(found) / FINE**2),)
    )


def chunk(kind, data):
    return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))


rows = b"".join(b"\0" + b"".join(pixel(x, y) for x in range(SIZE)) for y in range(SIZE))
png = b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", SIZE, SIZE, 8, 6, 0, 0, 0))
png += chunk(b"IDAT", zlib.compress(rows, 9)) + chunk(b"IEND", b"")
with open(OUT + ".png", "wb") as file:
    file.write(png)
with open(OUT + ".ico", "wb") as file:  # for Windows: the same picture behind a head of 22 bytes; 0 = 256
    file.write(struct.pack("<HHH", 0, 1, 1) + struct.pack("<BBBBHHII", 0, 0, 0, 0, 1, 32, len(png), 22) + png)
with open(OUT + ".icns", "wb") as file:  # for macOS: ic08 is a picture of 256 pixels
    file.write(b"icns" + struct.pack(">I", len(png) + 16) + b"ic08" + struct.pack(">I", len(png) + 8) + png)
