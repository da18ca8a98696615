namespace Duskline.Framework;

/// <summary>Lets content set and push a body. Each freeze replaces the one before.</summary>
public class KVR_RigidbodyControl : Component
{
    public Body? CurrentRigidbody;

    public void SetCurrentRigidbody(SceneObject obj) => CurrentRigidbody = obj.GetInChildren<Body>();

    public void SetKinematic(bool flag) => Change(body => body.IsKinematic = flag);

    public void SetGravity(bool flag) => Change(body => body.UseGravity = flag);

    public void SetDrag(float value) => Change(body => body.Drag = value);

    public void SetAngularDrag(float value) => Change(body => body.AngularDrag = value);

    public void AddForce(Vector3 value) => Change(body => body.AddForce(value));

    public void FreezeAllOrNone(bool flag) => Freeze(flag ? Axes.All : Axes.None);

    public void FreezeRotate() => Freeze(Axes.Turn);

    public void FreezePosition() => Freeze(Axes.Move);

    /// <summary>0, 1, 2: along x, y, z.</summary>
    public void FreezePositionCoordinate(int i) => FreezeOne(Axes.MoveX, i);

    /// <summary>0, 1, 2: about x, y, z.</summary>
    public void FreezeRotationCoordinate(int i) => FreezeOne(Axes.TurnX, i);

    public void VelocityZero() => VelocitySet(Vector3.Zero);

    public void VelocitySet(Vector3 value) => Change(body => body.Velocity = value);

    public void AngularSpeedSet(Vector3 value) => Change(body => body.AngularVelocity = value);

    public void AngularSpeedReset() => AngularSpeedSet(Vector3.Zero);

    void FreezeOne(Axes first, int i)
    {
        if (i is >= 0 and <= 2)
            Freeze((Axes)((int)first << i));
    }

    void Freeze(Axes axes) => Change(body => body.FreezeAxes = axes);

    void Change(Action<Body> change)
    {
        if (CurrentRigidbody.Alive())
            change(CurrentRigidbody);
    }
}
