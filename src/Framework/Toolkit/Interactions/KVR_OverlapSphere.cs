namespace Duskline.Framework;

/// <summary>Hands on what lies around an object, as to <see cref="KVR_RaycastAreaSelector.Check"/>.</summary>
public class KVR_OverlapSphere : Component
{
    /// <summary>Metres.</summary>
    public float Radius = 1;
    public Layers OnlyCollideThisLayers;
    public SceneEvent<Collider[]> SelectedColliders = new();

    public void SelectRadius(SceneObject center) =>
        SelectedColliders.Raise(Around(center.Position, Radius, OnlyCollideThisLayers));

    internal static Collider[] Around(Vector3 center, float radius, Layers layers)
    {
        var found = new Collider?[64];
        int count = Physics.OverlapSphere(center, radius, layers, ref found);
        return found[..count]!;
    }
}
