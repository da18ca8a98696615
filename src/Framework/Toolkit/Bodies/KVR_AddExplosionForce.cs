namespace Duskline.Framework;

/// <summary>Throws loose things away from an object and up. One with several colliders is pushed by each.</summary>
public class KVR_AddExplosionForce : Component
{
    /// <summary>The push comes from this many metres below the centre.</summary>
    const float Up = 3;

    /// <summary>Metres.</summary>
    public float radius = 1;
    public float power = 10;
    public Collider[] colliders = [];
    public string TagSelection = "";

    public void AddExplosionForce(SceneObject center) => Push(center, Around(center));

    public void AddExplosionForceOnlyTheseColliders(SceneObject center) => Push(center, colliders);

    /// <summary>Only bodies whose own object has the tag.</summary>
    public void AddExplosionForceOnlyTag(SceneObject center) =>
        Push(center, Array.FindAll(Around(center), part => part.Body?.Object.Tag == TagSelection));

    public void SetRadius(float value) => radius = value;

    public void SetPower(float value) => power = value;

    Collider[] Around(SceneObject center) => KVR_OverlapSphere.Around(center.Position, radius, Layers.All);

    void Push(SceneObject center, Collider[] parts)
    {
        foreach (var part in parts)
            if (part.Alive())
                part.Body?.AddExplosionForce(power, center.Position, radius, Up);
    }
}
