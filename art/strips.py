"""python3 art/strips.py clip[:who[:yaw]] ...   A scene that shows each clip as a row of seven moments;
tools/clips.sh takes its picture. who: hero, raider or civilian; yaw: 200 shows the front, 250 the side."""
import json, math, os, sys

ROOT = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
INFO = json.load(open(os.path.join(ROOT, "content/models/human_clips.json")))
HELD = "at: [0.0329, 0.0991, 0.0496], turn: [288.78, 342.09, 198.43]"
FREE = "stand run_free talk clap dance hands_up kneel cower sit_free sit phone held".split()
FREE += ["grab", "stab", "seized", "stabbed"]
MOMENTS, WIDE, HIGH, FAR = 7, 1.35, 2.25, 22


def gun(clip, who):
    if clip in FREE or who == "civilian":
        return ""
    model = "pistol" if "pistol" in clip or "hostage" in clip else "rifle"
    return f", //hand.R: {{ +/Gun: {{ model: {model}, {HELD} }} }}"


def row(clip, who="hero", yaw="200", up=0.0):
    yield f"/Floor {clip} {yaw}: {{ model: hall_floor, at: [0, {up:.2f}, 0], scale: [2.6, 1, 0.35] }}", None
    for i in range(MOMENTS):
        part = i / MOMENTS if INFO[clip]["loop"] else min(.999, i / (MOMENTS - 1))
        name = f"strip_{clip}_{i}"
        state = f"{{ clip: {clip}, loop: true, speed: 0.0001, offsetBy: Part, fade: 0 }}"
        layers = f"layers: {{ Body: {{ states: {{ Only: {state} }} }} }}"
        moves = f"{name}: {{ clips: human_clips, parameters: {{ Part: {part:.4f} }}, {layers} }}"
        at = f"at: [{(i - (MOMENTS - 1) / 2) * WIDE:.2f}, {up:.2f}, 0], turn: {yaw}"
        extra = ", //Woman: { active: false }" if who == "civilian" else ""
        extra += gun(clip, who)
        body = f"model: {who}, {at}, Outline: , Animator: {{ controller: {name} }}{extra}"
        yield f"/{clip} {yaw} {i}: {{ {body} }}", moves


rows = [a.split(":") for a in sys.argv[1:]]
high = len(rows) * HIGH
fov = math.degrees(2 * math.atan(max(high, MOMENTS * WIDE * 9 / 16) / 2 / FAR)) * 1.03
scene = ["scene: Strip", "/Sun: { turn: [30, 40, 0], Light: }"]
eye = f"at: [0, {high / 2 + 1.2:.2f}, -{FAR}], turn: [3.3, 0, 0]"
scene.append(f"/Camera: {{ tag: MainCamera, {eye}, Camera: {{ fov: {fov:.1f} }} }}")
moves = {"assets: AnimationController": 0}
for i, r in enumerate(rows):
    for thing, move in row(*r, up=(len(rows) - 1 - i) * HIGH):
        scene.append(thing)
        if move:
            moves[move] = 0
for name, lines in (("strip", scene), ("strip_moves", moves)):
    open(os.path.join(ROOT, "content/scenes", name + ".yaml"), "w").write("\n".join(lines) + "\n")
