namespace Duskline.Game;

/// <summary>Wires that hang side by side from their object to <see cref="End"/>.</summary>
public sealed class Wire : BuiltPiece
{
    public Vector3 End = new(0, 0, 15);
    public float Sag = 0.4f;
    public int Count = 1;

    /// <summary>From one to the next, in metres.</summary>
    public Vector3 Gap = new(0.4f, 0, 0);
    public float Thickness = 0.03f;

    protected override void Build(MeshBuilder b) => Hang(b, Thickness);

    /// <summary>Thicker, or they would be rows of dots.</summary>
    protected override void Lighten(Mesh mesh) => mesh.Tiny = Shape(b => Hang(b, Thickness * 1.4f));

    void Hang(MeshBuilder b, float thickness)
    {
        const int parts = 8;
        for (int wire = 0; wire < Count; wire++)
        {
            Vector3 At(int i)
            {
                float t = i / (float)parts;
                return Gap * wire + End * t - new Vector3(0, Sag * 4 * t * (1 - t), 0);
            }
            for (int i = 0; i < parts; i++)
                b.Bar(At(i), At(i + 1), thickness, thickness, 3, 0x25222A, false);
        }
    }
}
