namespace Duskline.Game;

/// <summary>Half of a steel door: it reaches from its hinge, where the object lies, along +x.</summary>
public sealed class DoorLeaf : BuiltPiece
{
    public float Width = 1.48f;
    public float Height = 2.66f;
    public Color Paint = new(0.44f, 0.5f, 0.42f);
    const uint Iron = 0x3E4650;

    protected override void Build(MeshBuilder b)
    {
        float middle = Width / 2;
        b.Box(new(middle, Height / 2, 0), new(Width, Height, 0.07f), Rgb(Paint), 0.02f, 0.03f);
        foreach (float y in (ReadOnlySpan<float>)[0.5f, 1.35f, 2.2f])
            b.Box(new(middle, y, 0), new(Width - 0.16f, 0.1f, 0.12f), Iron, 0.02f, 0.03f);
        b.Box(new(Width - 0.12f, 1.1f, 0), new(0.06f, 0.3f, 0.2f), 0xD8AE45, 0.02f, 0.02f);
    }
}
