namespace Duskline.Framework;

/// <summary>Places, sizes and re-hangs an object when content asks.</summary>
public class KVR_Transform : Component
{
    public SceneObject? ThisObject;

    /// <summary>Take the other object's turn as well.</summary>
    public bool Rotation;

    SceneObject Moved => ThisObject.OrNull() ?? Object;

    public void MoveHere(Vector3 Value) => Moved.Position = Value;

    public void MoveHerebyTransform(SceneObject Value)
    {
        Moved.Position = Value.Position;
        if (Rotation)
            Moved.Rotation = Value.Rotation;
    }

    /// <summary>Takes the given object, not this one, out of its parent.</summary>
    public void TransformMakeNull(SceneObject Value) => Value.SetParent(null);

    public void TransformMakeParent(SceneObject Value) => Moved.SetParent(Value);

    public void SetScale(float Value) => Moved.LocalScale = new(Value);

    public void SetScaleX(float Value) => Moved.LocalScale = Moved.LocalScale with { X = Value };

    public void SetScaleY(float Value) => Moved.LocalScale = Moved.LocalScale with { Y = Value };

    public void SetScaleZ(float Value) => Moved.LocalScale = Moved.LocalScale with { Z = Value };
}

/// <summary>Moves an object along its own axes, one step per call.</summary>
public class KVR_Translate : Component
{
    public SceneObject? ThisObject;
    public Vector3 Direction;
    public float Speed = 1;

    public void TranslateDirection() =>
        (ThisObject.OrNull() ?? Object).Translate(Direction * (Speed * Clock.Delta));
}
