namespace Duskline.Engine;

/// <summary>
/// What rises around the player, seen from above: it darkens corners and the ground beside walls.
/// </summary>
public sealed class HeightView
{
    public const float Size = 96;
    public Matrix4x4 FromAbove;

    /// <summary>Where the picture begins, relative to the main view's origin.</summary>
    public Vector2 Corner;

    /// <summary>Grows when it must be drawn again from <see cref="Batches"/>.</summary>
    public int Version;
    public readonly List<Batch> Batches = new(256);
}

public sealed partial class PictureSystem
{
    public readonly HeightView Heights = new();
    Vector3 heightCentre = new(float.MaxValue);
    int heightCount;

    void LookFromAbove(View view)
    {
        var ahead = new Vector3(view.Forward.X, 0, view.Forward.Z) * 24;
        var wish = view.Eye + ahead + view.Origin;
        if (Vector3.Distance(wish, heightCentre) < 18 && Math.Abs(stillCount - heightCount) < 60)
            return;
        (heightCentre, heightCount) = (wish, stillCount);
        var middle = wish - view.Origin;
        Heights.Version++;
        Heights.Corner = new Vector2(middle.X, middle.Z) - new Vector2(HeightView.Size / 2);
        Heights.FromAbove =
            Matrix4x4.CreateLookAtLeftHanded(
                new(middle.X, 100, middle.Z),
                new(middle.X, 0, middle.Z),
                Vector3.UnitZ
            ) * Lens.Flat(HeightView.Size, HeightView.Size, 1, 200);
        Heights.Batches.Clear();
        var frustum = new Frustum(Heights.FromAbove);
        foreach (var group in order)
            if (group.Count > 0 && group.Mesh.Radius > 0.2f)
                Collect(group, Heights.Batches, frustum, view, Wanted.StillHeights);
    }
}
