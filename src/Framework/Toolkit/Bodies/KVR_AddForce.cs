namespace Duskline.Framework;

/// <summary>Pushes a body, as long as an object is chosen.</summary>
public class KVR_AddForce : Component
{
    public float Speed;
    public SceneObject? ForcedObject;
    public Body? rb;
    public Vector3 _Direction;

    public void AddForceThis() => AddForceWithDirection(_Direction);

    public void AddForceWithDirection(Vector3 value)
    {
        if (ForcedObject.Alive())
            rb.OrNull()?.AddForce(value * Speed);
    }

    public void SetDirection(Vector3 value) => _Direction = value;

    public void SetSpeed(float value) => Speed = value;

    public void SetObject(SceneObject value) => ForcedObject = value;

    public void SetRigidbody(Body value) => rb = value;
}
