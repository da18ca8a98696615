"""python3 art/vignette.py   rebuilds content/pictures/danger.png: white that thickens towards the edges.

The game tints it red when the soldier is hit."""
import os, struct, zlib

WIDTH, HEIGHT = 256, 144
OUT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "content", "pictures", "danger.png")


def alpha(x, y):
    """0 in the middle, 1 in the corners; flatter along the long sides, so that the fight stays visible."""
    across, down = abs(2 * (x + 0.5) / WIDTH - 1), abs(2 * (y + 0.5) / HEIGHT - 1)
    edge = (across**5 + 0.8 * down**5) ** 0.8
    return min(0.8, 0.85 * edge)


rows = b"".join(
    b"\0" + b"".join(bytes((255, round(255 * alpha(x, y)))) for x in range(WIDTH)) for y in range(HEIGHT)
)


def chunk(kind, data):
    return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))


with open(OUT, "wb") as file:
    file.write(b"\x89PNG\r\n\x1a\n")
    file.write(chunk(b"IHDR", struct.pack(">IIBBBBB", WIDTH, HEIGHT, 8, 4, 0, 0, 0)))
    file.write(chunk(b"IDAT", zlib.compress(rows, 9)) + chunk(b"IEND", b""))
